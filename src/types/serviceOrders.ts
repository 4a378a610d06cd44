import type { AfterSaleStatus } from './afterSales'
import type { KeyValueRow } from './options'
import type { MallOrderItem } from './orders'
import type { TemplateAnswers } from './template'

export enum ServiceOrderStatus {
  SERVICE_CANCELLED = -1,
  SERVICE_INACTIVE = 0,
  SERVICE_WAIT_ACCEPT = 1,
  SERVICE_WAIT_OFFER = 2,
  SERVICE_WAIT_BOOK = 3,
  SERVICE_WAIT_PAY = 4,
  SERVICE_BOOKED = 5,
  SERVICE_IN_PROGRESS = 6,
  SERVICE_SECOND_PROPOSED = 7,
  SERVICE_WORK_SUBMITTED = 8,
  SERVICE_FINISHED = 9,
  SERVICE_REFUND_APPLIED = 10,
  SERVICE_APPEAL_RAISED = 11,
}

/** What a state is called. */
export const serviceStatusWords: Record<ServiceOrderStatus, string> = {
  [ServiceOrderStatus.SERVICE_CANCELLED]: '已取消',
  [ServiceOrderStatus.SERVICE_INACTIVE]: '未生效',
  [ServiceOrderStatus.SERVICE_WAIT_ACCEPT]: '待接单',
  [ServiceOrderStatus.SERVICE_WAIT_OFFER]: '待报价',
  [ServiceOrderStatus.SERVICE_WAIT_BOOK]: '待预约',
  [ServiceOrderStatus.SERVICE_WAIT_PAY]: '待付款',
  [ServiceOrderStatus.SERVICE_BOOKED]: '待上门',
  [ServiceOrderStatus.SERVICE_IN_PROGRESS]: '服务中',
  [ServiceOrderStatus.SERVICE_SECOND_PROPOSED]: '二次服务待确认',
  [ServiceOrderStatus.SERVICE_WORK_SUBMITTED]: '待验收',
  [ServiceOrderStatus.SERVICE_FINISHED]: '已完成',
  [ServiceOrderStatus.SERVICE_REFUND_APPLIED]: '退款中',
  [ServiceOrderStatus.SERVICE_APPEAL_RAISED]: '申诉中',
}

export enum ServiceOrderType {
  SERVICE_TYPE_APPOINTED = 1,
  SERVICE_TYPE_GRAB = 2,
  SERVICE_TYPE_BIDDING = 3,
}

export enum ServiceFlowCode {
  FLOW_CANCEL = -1,
  FLOW_PUBLISHED = 101,
  FLOW_ORDER_SUBMITTED = 102,
  FLOW_BOOKED = 103,
  FLOW_PAID = 104,
  FLOW_ON_SITE = 105,
  FLOW_SECOND_SERVICE = 106,
  FLOW_SECOND_CONFIRMED = 107,
  FLOW_WORK_PHOTOS = 108,
  FLOW_USER_FINISHED = 109,
  FLOW_REFUND_APPLIED = 110,
  FLOW_REFUND_AGREED = 111,
  FLOW_REFUND_REJECTED = 112,
  FLOW_APPEAL_RAISED = 113,
  FLOW_APPEAL_RESULT = 114,
}

/** What the timeline calls a step. */
export const serviceFlowWords: Record<ServiceFlowCode, string> = {
  [ServiceFlowCode.FLOW_CANCEL]: '订单取消',
  [ServiceFlowCode.FLOW_PUBLISHED]: '发布需求',
  [ServiceFlowCode.FLOW_ORDER_SUBMITTED]: '提交订单',
  [ServiceFlowCode.FLOW_BOOKED]: '预约上门',
  [ServiceFlowCode.FLOW_PAID]: '支付成功',
  [ServiceFlowCode.FLOW_ON_SITE]: '到场登记',
  [ServiceFlowCode.FLOW_SECOND_SERVICE]: '二次服务报价',
  [ServiceFlowCode.FLOW_SECOND_CONFIRMED]: '确认二次服务',
  [ServiceFlowCode.FLOW_WORK_PHOTOS]: '提交服务结果',
  [ServiceFlowCode.FLOW_USER_FINISHED]: '确认完成',
  [ServiceFlowCode.FLOW_REFUND_APPLIED]: '申请退款',
  [ServiceFlowCode.FLOW_REFUND_AGREED]: '同意退款',
  [ServiceFlowCode.FLOW_REFUND_REJECTED]: '拒绝退款',
  [ServiceFlowCode.FLOW_APPEAL_RAISED]: '发起申诉',
  [ServiceFlowCode.FLOW_APPEAL_RESULT]: '申诉结果',
}

/** One step of an order's timeline. */
export interface FlowStep {
  curFlow: ServiceFlowCode
  curFlowCh: string
  createTime: string
  /** Plain text, or JSON text of an object with `remarks` and what else the step tells (`time`, `offerPrice` …). */
  remarks: string
  /** Picture addresses, joined by commas. */
  pic: string
}

export interface ServiceOrderGoods {
  goodsName: string
  /** JSON text of a `KeyValue` list. */
  goodsSku: string
  goodsNum: number
  goodsPic: string
  /** What one of it cost, in yuan; absent where a price is named for the whole order. */
  goodsPrice?: number
  /** Set for goods of a mall order. */
  productId?: number
  relServiceId?: number
  relOrderId?: string
  /** Their buyer has got his money back. */
  isRefunded?: boolean
}

/** The workman who holds an order. */
export interface OrderWorkman {
  workmanId: number
  nickname: string
  icon: string
  tel: string
  score: number
  identify: number
  /** The local shop from whose menu it was ordered. */
  shopId?: number
}

/** Where a workman fetches the goods that he delivers. */
interface PickUp {
  regionText: string
  address: string
  lal: string
}

/** The customer of an order, or the shop whose goods are delivered. */
export interface OrderCustomer {
  memberId: number
  nickname: string
  icon: string
  tel: string
  address: string
  lal: string
  pickUp?: PickUp
}

/** A refund application as its order shows it. */
export interface OrderRefund {
  applyId: number
  applyStatus: AfterSaleStatus
  applyStatusCh: string
  /** It was agreed to, and the money is still on its way. */
  refundDue?: boolean
  applyFee: number
  /** Who asks may decide on it as an administrator. */
  mayJudge?: boolean
  /** It was refused, and its customer can appeal. */
  isAppealable: boolean
}

/** What a need or service order tells in lists and in full. */
interface ServiceOrderBase {
  orderId: number
  orderStatus: ServiceOrderStatus
  orderStatusCh: string
  orderType: ServiceOrderType
  title: string
  /** In yuan; 0 when there is nothing to pay, absent while no price is known. */
  orderFee?: number
  billOrderId?: number
  /** The offers made and the most that are taken (0 without a limit), joined by a comma. */
  tenderLimit: string
  validDateCh: string
  /** How long the workman has been at it; empty before. */
  orderServeTimeCh: string
  /** 0 while nobody holds the order. */
  workmanId: number
  commentCounts: number
  /** Of the viewing workman: not 0 once an offer was made. */
  offerStatus: number
  /** Of the viewing workman: not 0 when the customer named him. */
  appointStatus: number
  secondServeStatus: number
  /** Its workman has lost the role in which he took it: he ends it, and sells nothing new. */
  hasStopped?: boolean
  /** Its customer, who reads it, can ask for money that he has paid. */
  isRefundable?: boolean
  /** JSON text of a list of `OrderRefund`. */
  returnApplies?: string
}

/** A need or service order in full. */
export interface ServiceOrder extends ServiceOrderBase {
  remarks: string
  serveType: number
  serveTypeCh: string
  regionCode: string
  regionText: string
  address: string
  lal: string
  tel: string
  receiverName: string
  /** 1 any time, 2 workdays, 3 weekends. */
  expectServeTime: number
  validDate: string
  createTimeCh: string
  /** JSON text of an `OrderWorkman`; absent while nobody holds the order. */
  workman?: string
  /** JSON text of an `OrderCustomer`. */
  user: string
  followStatus: 0 | 1
  /** JSON text of a list of {value, name}: the workmen whom the customer named. */
  appointWorkmans?: string
  /** JSON text of a list of `ServiceOrderGoods`. */
  goods?: string
  /** JSON text of a list of `FlowStep`, oldest first. */
  flows: string
  datas: TemplateAnswers<KeyValueRow>[]
}

/**
 * A service order by which goods are delivered. It has a bill while that waits to be paid; what costs nothing is
 * confirmed in place of it.
 */
export type DeliveryOrder = Pick<
  ServiceOrder,
  'orderId' | 'title' | 'serveTypeCh' | 'orderStatus' | 'orderStatusCh' | 'orderFee' | 'billOrderId'
>

/** A need or service order as lists show it. */
export interface ServiceOrderRow extends ServiceOrderBase {
  serveTypeName: string
  orderTime: string
  orderTimeCh: string
  range?: string
  userPhoto: string
  userName: string
  workmanPhoto: string
  workmanName: string
  appointWorkmanCounts: number
  /** The entries that come from mall orders. */
  products: ServiceOrderGoods[]
  goods: ServiceOrderGoods[]
}

/** What a customer publishes. */
export interface NeedForm {
  orderType: ServiceOrderType
  serveType: number | null
  needsTitle: string
  needsRemarks: string
  regionCode: number | string
  address: string
  lal: string
  contactPhone: string
  name: string
  tenderLimit: number | string
  validDate: string
  orderFee: number | string | null
  goods: ServiceOrderGoods[]
  /** Ids of the named workmen, joined by commas. */
  appointWorkman: string | null
  relOrderId?: string
  relOrders?: Pick<LinkedOrderItem, 'id'>[]
  budgetLimit: number
  expectedServeTime: number
}

/** An item of a mall order that can be tied to a need. */
export interface LinkedOrderItem extends MallOrderItem {
  orderSn: string
}

export interface OfferFeeItem {
  title: string
  number: string
  /** The unit price. */
  sku: string
  /** The subtotal as typed. */
  price: string
  collapsed?: boolean
}

export interface OfferRemarks {
  /** "1" online, "2" to be agreed between the two. */
  payWay: '1' | '2'
  payType: string
  remarks: string
  offerPrice: string | number
  /** The day, in the proposal of a second service. */
  time?: string
}

/** A workman's offer as it is sent. */
export interface OfferForm {
  orderId: number
  offerPrice: string | number
  /** JSON text of `OfferRemarks`. */
  remarks: string
  feeList: OfferFeeItem[]
}

/** A workman's offer as it is read. */
export interface Offer {
  workmanId: number
  workmanName: string
  workmanPhoto: string
  score: number
  identify: number
  offerPrice: number
  createTime: string
  createTimeCh: string
  /** JSON text of a list of `OfferFeeItem`. */
  feeList: string
  /** JSON text of `OfferRemarks`. */
  remarks: string
}

/** What a workman whom the customer named has said. */
export enum AppointmentReply {
  APPOINTMENT_REFUSED = 0,
  APPOINTMENT_ACCEPTED = 1,
  APPOINTMENT_OPEN = 2,
}

/** A workman whom the customer named, and his answer. */
export interface AppointedWorkman {
  workmanId: number
  workmanName: string
  workmanPhoto: string
  score: number
  identify: number
  accepted: AppointmentReply
  fee?: number
  remarks?: string
}

/** A workman's answer to a need that names him; a refusal gives the reason. */
export interface AppointmentAnswer {
  orderId: number
  accepted: AppointmentReply.APPOINTMENT_REFUSED | AppointmentReply.APPOINTMENT_ACCEPTED
  remarks?: string
}

export interface VisitBooking {
  orderId: number
  /** The day of the visit. */
  time: string
  remarks: string
}

/** What a workman reports from the place: on arrival `remarks` is the JSON text of his position, with his note in it. */
export interface SiteReport {
  orderId: number
  remarks: string
  /** Picture addresses, joined by commas. */
  pic: string
}

/** An application to refund one fee. A ruling names the customer, the application and the role instead of a reason. */
export interface FeeRefundForm {
  orderId: number
  refundFeeId: number
  remarks?: string
  pic?: string
  memberId?: number
  applyId?: number
  role?: 'admin'
}

export interface ServiceAppeal {
  orderId: number
  applyId: number
  remarks: string
  pic: string
}

export interface ServiceAppealRuling {
  orderId: number
  memberId: number
  remarks: string
  isRefund: boolean
  applyId: number
  /** The fees that go back with it. */
  refundFeeIds?: number[]
}

/** A fee that the customer has paid. */
export interface OrderFee {
  id: number
  orderFee: number
  successTime: string
}

/** The counters above a workman's orders. */
export interface TaskOverview {
  matchNeedsNum: number
  deliveryNeedsNum: number
  historyTasksNum: number
}

export interface ServiceReviewForm {
  orderId: number
  workmanId: number
  /** Picture addresses, joined by commas. */
  pic: string
  /** Names of at most four tags, joined by commas. */
  tag: string
  content: string
  score: number
  anonymous: boolean
}
