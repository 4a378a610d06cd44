/** Orders as their buyers follow them, and as those who sell fulfil them. */
import { always, at, get, loading, post, toasting } from '../core/operation'
import type { BillOrderId } from '../types/bills'
import type { CommentReply, OrderComment } from '../types/comment'
import type { SelectOption } from '../types/options'
import type {
  BuyAgainReply,
  LogisticsPackage,
  MallOrder,
  MallOrderItem,
  OrderListFilter,
  OrderNote,
  ReceiverChange,
  RoleServiceOrder,
  SellerOrder,
  ShipmentSubmit,
  WaitingItem,
} from '../types/orders'
import type { PageResult } from '../types/request'
import type { DeliveryOrder } from '../types/serviceOrders'

/**
 * Just `status` and `pageNum` are required. The rest is positional, so a search by words alone
 * needs placeholders: `userOrderList(status, 1, undefined, undefined, undefined, 'lamp')`.
 */
export const userOrderList = (
  status: OrderListFilter,
  pageNum: number,
  billOrderId?: BillOrderId,
  shopId?: number,
  memberId?: number,
  keywords?: string,
) =>
  get<PageResult<MallOrder>>('/mall/order/list', {
    status: always(status),
    pageNum: always(pageNum),
    billOrderId,
    shopId,
    memberId,
    keywords,
  })
/** One order of a bill; its first without an `id`. */
export const userOrderDetail = (billOrderId: BillOrderId, id?: number) =>
  get<MallOrder>('/mall/order/detail', { billOrderId: always(billOrderId), id })
/**
 * Buys nothing and lists no orders: it pages through the items of one order. That order is named
 * by its `orderSn`, not by the `billOrderId` which `userOrderDetail` takes, so the two keys must
 * not be swapped.
 */
export const buyOrders = (pageNum: number, orderSn: string) =>
  get<PageResult<MallOrderItem>>('/mall/order/detail/items', { pageNum: always(pageNum), orderSn: always(orderSn) })
/**
 * Pages through packages, not items, so its page numbers have nothing to do with those of
 * `buyOrders` for the same order.
 */
export const buyOrdersLogistics = (pageNum: number, orderSn: string) =>
  get<PageResult<LogisticsPackage>>('/mall/order/detail/logistics', {
    pageNum: always(pageNum),
    orderSn: always(orderSn),
  })
export const orderDetailNotes = (orderSn: string) =>
  get<OrderNote[]>('/mall/order/detail/notes', { orderSn: always(orderSn) })

/**
 * Sends the `billOrderId` alone, with no order id to narrow it as `deleteOrder` has. Mind that
 * `confirmOrder` uses the same field for the id of an order: the value that is right here is not
 * the one to pass there.
 */
export const cancelOrder = (billOrderId: BillOrderId) => post('/mall/order/cancelUserOrder', { billOrderId }, loading)
/** Without an `id` all orders of the bill go. */
export const deleteOrder = (billOrderId: BillOrderId, id: number | null = null) =>
  post('/mall/order/deleteOrder', { billOrderId, id }, loading)
/** The buyer has received the order with this id, whatever the field is called. */
export const confirmOrder = (billOrderId: BillOrderId) =>
  post('/mall/order/confirmReceiveOrder', { billOrderId }, loading)
/**
 * The address holds no id, so `ReceiverChange` has to name the order as well as the new receiver
 * data.
 */
export const userUpdateReceiverInfo = (form: ReceiverChange) => post('/mall/order/update/receiverInfo', form, loading)
/**
 * A GET with the `orderSn` in the path, although the name sounds like an action. The caller has to
 * read the reply to learn the outcome.
 */
export const buyAgain = (orderSn: string) => get<BuyAgainReply>(at`/mall/order/buy/again/${orderSn}`)

export const userOrderComment = (comment: OrderComment) => post('/mall/order/comment', comment, loading)
/**
 * A reply has a form and a path of its own; it cannot be sent through `userOrderComment`.
 */
export const commentReply = (form: CommentReply) => post('/mall/order/comment/reply', form, loading)

export const ordersStatus = (role?: string) => get<SelectOption[]>('/mall/user/order/select', { role })
/**
 * The seller's side of `userOrderList`. The page values come in an object, the filters after it by
 * position. `paramUrl` belongs to the options in the third argument; placed among the query fields
 * it would be sent as a field called `paramUrl`.
 */
export const myOrders = (
  { pageNum, pageSize }: { pageNum: number; pageSize?: number },
  paramUrl?: string,
  role?: string,
  keywords?: string,
) =>
  get<PageResult<SellerOrder>>(
    '/mall/order/sell/order',
    { pageNum: always(pageNum), pageSize, role, keywords },
    { paramUrl },
  )
/**
 * Sends no goods: this GET lists the items of an order that still wait to be sent. `toSendGood`
 * then posts the shipment, so call this one first to know what can go into it.
 */
export const sendGood = ({ billOrderId, orderId }: { billOrderId: BillOrderId; orderId: number }) =>
  get<PageResult<WaitingItem>>('/mall/order/wait/send', { billOrderId: always(billOrderId), orderId: always(orderId) })
/**
 * The step that really records a shipment. The items listed by `sendGood` may be out of date after
 * it, so load them again before preparing the next package.
 */
export const toSendGood = (shipment: ShipmentSubmit) =>
  post('/mall/order/send/out', shipment, { ...loading, ...toasting })
/** The service orders that can deliver a goods order. */
export const getDispathSn = (orderSn: string) =>
  get<DeliveryOrder[]>('/mall/order/rel/dispatch', { orderSn: always(orderSn) })

/** `paramUrl` carries the chosen state, `searchParamUrl` the range of time. */
export const serviceOrders = (
  pageNum: number,
  paramUrl?: string,
  role?: string,
  keywords?: string,
  searchParamUrl?: string,
) =>
  get<PageResult<RoleServiceOrder>>(
    '/mall/service/order/list',
    { pageNum: always(pageNum), role, keywords },
    { paramUrl: [paramUrl, searchParamUrl].filter(Boolean).join('&') },
  )
