/** Goods orders, from the checkout to the parcel. Amounts are in yuan. */
import type { AfterSaleStatus } from './afterSales'
import type { CartGroup } from './cart'
import type { Keyed } from './request'
import type { UserAddress } from './user'

export enum MallOrderStatus {
  ORDER_UNPAID = 0,
  ORDER_PAID = 1,
  ORDER_SHIPPED = 2,
  ORDER_DONE = 3,
  ORDER_CLOSED = 4,
}

export const orderStatusWords: Record<MallOrderStatus, string> = {
  [MallOrderStatus.ORDER_UNPAID]: '待付款',
  [MallOrderStatus.ORDER_PAID]: '待发货',
  [MallOrderStatus.ORDER_SHIPPED]: '待收货',
  [MallOrderStatus.ORDER_DONE]: '已完成',
  [MallOrderStatus.ORDER_CLOSED]: '已关闭',
}

/** Which of the buyer's orders a list asks for; not a `MallOrderStatus`. */
export enum OrderListFilter {
  all = 0,
  unpaid = 1,
  doing = 2,
  done = 3,
}

export interface OrderAmounts {
  /** The price of the goods. */
  payAmount: number
  /** What the prices for members save. */
  vipAmount: number
  discountAmount: number
  couponAmount: number
  freightAmount: number
}

/** An order before it is placed, as the server works it out. */
export interface OrderPreview {
  carts: CartGroup[]
  address?: UserAddress
  fee: OrderAmounts
}

export interface OrderSubmit extends Keyed {
  addressId: number
  sourceType: 1
  /** The notes to the shops, by shop id. */
  note: Record<string, string>
  cartIds: number[]
  couponIds: number[]
  /** What the buyer has read that it comes to: another total is refused. */
  payAmount: number
}

/** The goods that one shop has to deliver out of one checkout. */
export interface MallOrder {
  id: number
  /** The bill it is paid with, which may hold the orders of several shops. */
  billOrderId: number
  orderSn: string
  status: MallOrderStatus
  statusCh: string
  /** The buyer. */
  memberId: number
  /** The shop's owner. */
  adminId: number
  shopId: number
  shopName: string
  receiverName: string
  receiverPhone: string
  regionCh: string
  receiverDetailAddress: string
  /** Its shop has something to send, or to send once more. */
  isSendable?: boolean
  /** Whoever asks can't send it elsewhere any more. */
  isReceiverFixed?: boolean
  totalAmount: number
  freightAmount: number
  vipAmount: number
  discountAmount: number
  payAmount: number
  /** What its bill comes to, while that waits to be paid for other orders too. */
  togetherAmount?: number
  totalQuantity: number
  createTime: string
  /** "shipped/all"; empty while nothing has been shipped. */
  logisticNum: string
  /** 1 once an invoice has been applied for. */
  applyBillStatus: 0 | 1
  applyBillId?: number
  billAmount: number
  /** Only in lists. */
  orderItems?: MallOrderItem[]
}

/** An order in a list of those who sell. */
export interface SellerOrder extends MallOrder {
  userPhoto: string
  userName: string
  timeCh: string
  productCounts: number
  /** Separated by commas. */
  productPics: string
}

/** A service order in a list of those who work, own or manage. */
export interface RoleServiceOrder {
  id: number
  orderId: number
  userPhoto: string
  userName: string
  timeCh: string
  pic: string
  productCounts: number
  /** Absent until a price was named. */
  orderFee?: number
  orderStatusCh: string
  /** Separated by commas. */
  productPics: string
}

export interface MallOrderItem {
  id: number
  productId: number
  productPic: string
  productName: string
  /** JSON text of a `KeyValue` list. */
  productAttr: string
  payAmount: number
  totalAmount: number
  productQuantity: number
  /** The parcel that carries it. */
  logisticsId?: number
  refundStatus?: AfterSaleStatus
  refundStatusCh?: string
  returnApplyId?: number
  createTime: string
  /** Until when it can be returned; unless told, for thirty days after the order. */
  returnableUntil?: string
  /** 1 reviewed, 2 reviewed and followed up. */
  commentCounts: number
  /** Its shop has replied to that. */
  isAnswered?: boolean
}

/** A line that can be shipped. */
export interface WaitingItem extends MallOrderItem {
  orderItemId: number
  orderSn: string
  /** It has been shipped before. */
  sendStatus: boolean
}

/** One parcel of an order. */
export interface LogisticsPackage {
  id: number
  typeCh: string
  /** JSON text of a `KeyValueRow` list. */
  datas: string
  /** Separated by commas. */
  pics: string
  orderItemIds: string
}

export interface OrderNote {
  note: string
  createTime: string
  /** Separated by commas. */
  productPics: string
}

export interface BuyAgainLine {
  productId: number
  skuId: number
  isSaleable: 0 | 1
  productPic: string
  productName: string
}

export interface BuyAgainReply {
  /** How many lines can't be bought any more: none, one, several or all. */
  noSaleCounts: '0' | '1' | 'N' | 'A'
  list: BuyAgainLine[]
}

export interface ReceiverChange {
  addressId: number
  orderSn: string
  orderId: number
}

export enum ShipWay {
  SHIP_MERCHANT = 1,
  SHIP_PROVIDER = 2,
  SHIP_PICKUP = 3,
  SHIP_EXPRESS = 4,
}

/** Where an order goes. */
export type OrderReceiver = Pick<MallOrder, 'receiverName' | 'receiverPhone' | 'regionCh' | 'receiverDetailAddress'>

export interface ShipmentSubmit {
  orderSn: string
  /** Separated by commas, as are the names. */
  orderItemIds: string
  orderItemNames: string
  type: ShipWay
  /** As the seller has read it. */
  receiver?: OrderReceiver
  /** Of which items the seller has read that they went before, or that their buyer wants his money back. */
  knownItemIds?: string
  /** SHIP_PROVIDER: the service order that delivers. */
  dispatchOrderId?: number
  /** SHIP_PICKUP */
  addressId?: number
  /** SHIP_EXPRESS */
  deliveryCompany?: string
  deliverySn?: string
  pic?: string
}
