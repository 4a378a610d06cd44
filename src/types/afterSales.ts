export enum AfterSaleStatus {
  AFTERSALE_REVIEWING = 2,
  AFTERSALE_APPROVED = 3,
  AFTERSALE_DONE = 4,
  AFTERSALE_REFUSED = 5,
  AFTERSALE_APPEALING = 11,
  AFTERSALE_APPEAL_DONE = 12,
}

export const afterSaleWords: Record<AfterSaleStatus, string> = {
  [AfterSaleStatus.AFTERSALE_REVIEWING]: '审核中',
  [AfterSaleStatus.AFTERSALE_APPROVED]: '待退货',
  [AfterSaleStatus.AFTERSALE_DONE]: '退款成功',
  [AfterSaleStatus.AFTERSALE_REFUSED]: '已拒绝',
  [AfterSaleStatus.AFTERSALE_APPEALING]: '申诉中',
  [AfterSaleStatus.AFTERSALE_APPEAL_DONE]: '申诉完成',
}

/** What kind of order an application is about. */
export enum AfterSaleOrderType {
  AFTERSALE_GOODS = 1,
  AFTERSALE_SERVICE = 3,
}

/** Whether the goods go back before the refund. */
export enum AfterSaleKind {
  AFTERSALE_RETURN_AND_REFUND = 0,
  AFTERSALE_REFUND_ONLY = 1,
}

export type AfterSaleApplyType = 'APPLY_PROD_ORDER' | 'APPLY_SERV_ORDER'

/** An application to refund an order line or a service order. */
export interface AfterSaleApply {
  id: number
  applyStatus: AfterSaleStatus
  applyStatusCh: string
  refundStatus?: number
  /** It was agreed to, and the money is still on its way. */
  refundDue?: boolean
  refundStatusCh: string
  timeCh: string
  /** Why it was refused, or the appeal against that turned down. */
  refundReason: string
  /** It has been through an appeal: one that was granted can't be refused any more. */
  appealStatus?: number
  /** His appeal was turned down. */
  isDenied?: boolean
  /** Nobody but an administrator decides on it any more. */
  isForPlatform?: boolean
  /** Who asks may decide on it as an administrator. */
  mayJudge?: boolean
  /** The latest application for the same goods, by which a refund goes on that was granted or asked for anew. */
  nextApplyId?: number
  /** The applicant may appeal. */
  isAppeal?: boolean
  /** The last day on which he may; none while the seller has both goods and money. */
  appealUntil?: string
  /** It is over, and the applicant may ask for his money once more. */
  mayApplyAgain?: boolean
  type: AfterSaleKind
  orderType: AfterSaleOrderType
  /** JSON text of an `AfterSaleItem`. */
  orderItem: string
  orderItemId?: number
  /** The order number; of a service order its id. */
  orderSn: string
  orderId: number
  billOrderId?: number
  /** In yuan. */
  applyFee: number
  /** How much of it is freight. */
  freightFee?: number
  reason: string
  /** May be JSON text whose `remarks` is the description. */
  description: string
  createTime: string
  /** Separated by commas. */
  proofPics: string
  /** JSON text of the steps taken so far. */
  flows: string
  userPhoto: string
  userName: string
  /** Where returned goods go. */
  receiverName?: string
  receiverPhone?: string
  receiverAddress?: string
  logisticsName?: string
  expressCode?: string
}

export interface AfterSaleRow extends Pick<
  AfterSaleApply,
  | 'userPhoto'
  | 'userName'
  | 'timeCh'
  | 'orderItem'
  | 'applyFee'
  | 'applyStatus'
  | 'applyStatusCh'
  | 'refundDue'
  | 'reason'
> {
  applyId: number
  orderTypeCh: string
  refundFee?: number
}

export interface AfterSaleItem {
  图片?: string
  名称: string
  数量?: number
  /** JSON text of a `KeyValue` list. */
  SKU?: string
}

/** An application as it is filed; an administrator's ruling names the buyer and the role. */
export interface AfterSaleForm {
  orderType: AfterSaleOrderType.AFTERSALE_GOODS
  orderItemId: number
  orderSn: string
  reason?: string
  description: string
  /** Separated by commas. */
  proofPic?: string
  memberId?: number
  role?: 'admin'
}

export interface AfterSaleReason {
  id: number
  name: string
}

/** What is decided on: how it stands on the page lets the server refuse a page that is out of date. */
interface RefundDecision {
  orderItemId: number
  orderSn?: string
  applyStatus?: AfterSaleStatus
}
export interface RefundAgreement extends RefundDecision {
  /** What was read: the server refuses another sum, and to pay for goods that have left meanwhile. */
  applyFee?: number | string
  type?: AfterSaleKind
  /** Where returned goods go. */
  addressId?: number
}

export interface RefundRejection extends RefundDecision {
  remarks: string
}

export interface GoodsAppeal {
  remarks: string
  /** Separated by commas. */
  pic: string
  orderSn: string
  applyId: number
  orderItemId: number
}

export interface AppealRuling {
  orderSn: string
  memberId: number
  remarks: string
  isRefund: 0 | 1 | boolean
  applyId: number
  orderItemId: number
}
