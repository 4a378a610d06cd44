/** From the cart to the placed order. */
import { always, asking, get, loading, opening, post, put, toasting } from '../core/operation'
import type { BillOrderId, BillStatus } from '../types/bills'
import type { CartChange, CartGroup, CartLine, ShareProfits } from '../types/cart'
import type { Coupon } from '../types/coupons'
import type { OrderPreview, OrderSubmit } from '../types/orders'
import type { PageResult } from '../types/request'

export const cartList = (workmanId?: number | string, shopId?: number, memberId?: number, keywords?: string) =>
  get<CartGroup[]>('/mall/cart', { ...opening, workmanId, shopId, memberId, keywords })
/** Answers the id of the cart line. */
export const addCart = (line: CartLine) => post('/mall/cart/add', line, { ...loading, ...toasting })
export const cartAddBatch = (lines: CartLine[]) => post('/mall/cart/add/batch', lines)
export const updateCart = (change: CartChange, options?: { showLoading?: boolean; successToast?: boolean }) =>
  put('/mall/cart/update', change, { ...loading, ...options })
export const deleteCart = (cartIds: number[]) => put('/mall/cart/del', { cartIds }, loading)
/** `cartIds` are separated by commas. */
export const getShareProfits = (cartIds: string) => get<ShareProfits>('/mall/cart/profit', { cartIds: always(cartIds) })
export const getCoupon = (cartIds: number[], pageNum: number) =>
  post<PageResult<Coupon>>('/mall/service/available/coupon', { cartIds, pageNum }, { ...asking, paramUrl: 'cartIds' })

/** What an order of these lines would come to; without an address the server chooses one. */
export const confirmOrder = (cartIds: number[], couponId?: number, addressId?: number) =>
  post<OrderPreview>('/mall/order/confirm', { cartIds, couponId, addressId }, asking)
/** Answers the id of the bill to pay. */
export const submitOrder = (order: OrderSubmit) => post<BillOrderId>('/mall/order/add', order)
export const orderResult = (billOrderId: BillOrderId) =>
  get<BillStatus>('/mall/order/orderStatus', { billOrderId: always(billOrderId) }, { quiet: true })
