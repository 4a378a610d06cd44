/** After-sales, for buyers and for those who decide them. */
import { always, at, get, loading, post, put, toasting } from '../core/operation'
import type {
  AfterSaleApply,
  AfterSaleForm,
  AfterSaleReason,
  AfterSaleRow,
  AppealRuling,
  GoodsAppeal,
  RefundAgreement,
  RefundRejection,
} from '../types/afterSales'
import type { SelectOption } from '../types/options'
import type { PageResult } from '../types/request'

/**
 * `role`, `paramUrl` and `keywords` are three optional strings in a row, so the compiler accepts
 * them in the wrong order. `role` and `keywords` become query fields, while `paramUrl` travels
 * apart in the options object.
 */
export const userAfterSalesList = (pageNum: number, role?: string, paramUrl?: string, keywords?: string) =>
  get<PageResult<AfterSaleRow>>(
    '/mall/order/return/applies',
    { pageNum: always(pageNum), role, keywords },
    { paramUrl },
  )
export const getuserAfterSalesStatus = (role?: string) => get<SelectOption[]>('/mall/order/refund/select', { role })
export const getApplyTypes = () => get<SelectOption[]>('/mall/order/refund/apply/select')
/**
 * Takes the id of an order item, not the application id that `userAfterSalesDetail` puts into its
 * path; both are plain numbers, so a mix-up compiles.
 */
export const userAfterSalesReason = (orderItemId: number) =>
  get<AfterSaleReason[]>('/mall/order/return/apply/reason', { orderItemId })
export const userAfterSalesInfo = (apply: AfterSaleForm) => post('/mall/order/return/apply', apply, loading)
export const userAfterSalesDetail = (applyId: number, role?: string) =>
  get<AfterSaleApply>(at`/mall/order/return/apply/${applyId}`, { role })
/**
 * The body's keys come from the parameter names through shorthand properties, so renaming a
 * parameter changes the request. `id` and `orderItemId` are both numbers at opposite ends of the
 * list.
 */
export const userAfterSalesSend = (
  id: number,
  logisticsName: string,
  expressCode: string,
  orderItemId: number,
  orderSn: string,
) => put('/mall/order/return/apply/send', { id, logisticsName, expressCode, orderItemId, orderSn })

export const agreeRefund = (form: RefundAgreement) =>
  post('/mall/order/refund/agree', form, { ...loading, ...toasting })
export const rejectRefund = (form: RefundRejection) =>
  post('/mall/order/refund/reject', form, { ...loading, ...toasting })
/**
 * Passes no options, unlike `agreeRefund` and `rejectRefund`, which merge `loading` and
 * `toasting`.
 */
export const applyAppeal = (form: GoodsAppeal) => post('/mall/order/apply/appeal', form)
export const resolveAppeal = (form: AppealRuling) => post('/mall/order/resolve/appeal', form)
