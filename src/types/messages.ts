import type { VerifyStatus } from './options'
import type { MallOrderItem } from './orders'
import type { ServiceFlowCode } from './serviceOrders'
import type { RoleName, UserType } from './user'

/**
 * What a message can carry instead of plain text, between `<tag>` and `</tag>`: addresses of pictures, labels,
 * product ids, the name of an emoji, or the bill id and the id of an order; lists are separated by commas.
 */
export type ChatTag = 'images' | 'tags' | 'shareProducts' | 'enjoy' | 'order'

/** A message from one user to another. */
export interface ChatMessage {
  toId: number | string
  /** Plain text or one tagged payload. */
  content: string
  /** The id under which the user takes part: as a member, or in one of the user's roles. */
  senderId: number | string
}

/** A question about a piece of local information or an activity, to the one who published it. */
export interface Consultation {
  memberId?: number | string
  adminId?: number | string
  content: string
  /** 11 local information, 20 an activity. */
  messageType: 11 | 20
  id: number | string
}

/** A message of a conversation's history. */
export interface ChatRow {
  id: number
  senderId: number
  memberId: number
  content: string
  createTime: string
  /** What the question is about, as long as it is there. */
  about?: { name: string; pic: string; url: string }
}

export interface Conversation {
  /** The other one, and the user, under the ids with which they talk. */
  senderId: number
  receiverId: number
  userName: string
  userPhoto: string
  receiverPhoto: string
  role?: RoleName
  type: UserType
  content: string
  timeCh: string
  unReadCounts: number
}

export interface MessageCounters {
  sysCounts: number
  interCounts: number
  ordCounts: number
}

export interface UserPublicInfo {
  icon: string
  nickName: string
  type: UserType
  /** The user's id in the shown role. */
  adminId: number
  ext: { shopId?: number; fans: boolean; loyal: boolean; fansCounts: number; viewCounts: number }
  tag: string[]
}

export type SystemMessageType =
  | 'BANK'
  | 'SERVICE_PUBLISH'
  | 'LOCAL_SERVICE_PUBLISH'
  | 'ROLE_REGISTER'
  | 'MEMBER_REAL'
  | 'BRAND'
  | 'DESIGNER_WORKMAN'
  | 'ARTISAN_WORKMAN'
  | 'PRODUCT_PUBLISH'
  | 'SHOP'
  | 'QUALIFICATION'
  | 'COLLEGE_ARTICLE'
  | 'ENROLL'
  | 'DEPOSIT_MANUAL'
  | 'MEMBER_LIVE'

export interface SystemNotice {
  messageType: SystemMessageType | 'info'
  /** The role that it concerns. */
  rel?: string
  /** The record that it is about, and how that is called. */
  relId?: number
  relName?: string
  content: string
  userName: string
  userPhoto: string
  timeCh: string
  /** Empty while unread. */
  readTime: string
  /** Failed: still to be handled. Passed: dealt with, or good news from the start. */
  verifyStatus?: VerifyStatus
}

export type InteractionType = 'FOLLOW' | 'FAVORITE' | 'THUMBUP' | 'COMMENT' | 'SHARE' | 'ENROLL'

/** What several users did with the same thing. */
export interface InteractionNotice {
  messageType: InteractionType
  /** Addresses, separated by commas. */
  userPhoto: string
  userName: string
  userCounts: number
  content: string
  timeCh: string
  /** Empty while unread. */
  readTime: string
}

export interface InteractionCounters {
  followedCounts: number
  thumbupCounts: number
  commentCounts: number
  favoriteCounts: number
  shareCounts: number
  activeCounts: number
}

export type InteractionDetailType = 'THUMBUP' | 'COMMENT' | 'FAVORITE' | 'SHARE' | 'ACTIVE'

export interface InteractionDetailRow {
  id: number
  userPhoto: string
  userName: string
  timeCh: string
  /** Picture and name of the thing acted on. */
  messageRelPhoto: string
  messageRelName: string
}

export enum GoodsOrderEvent {
  GOODS_EVENT_CANCELLED = -1,
  GOODS_EVENT_UNPAID = 100,
  GOODS_EVENT_PAID = 101,
  GOODS_EVENT_SHIPPED = 102,
  GOODS_EVENT_INVOICE_SUBMITTED = 103,
  GOODS_EVENT_ORDER_MODIFIED = 104,
  GOODS_EVENT_INVOICE_APPLIED = 105,
  GOODS_EVENT_RETURN_APPLIED = 106,
  GOODS_EVENT_RETURN_SENT = 107,
  GOODS_EVENT_RECEIVER_MODIFIED = 108,
  GOODS_EVENT_FEE_MODIFIED = 109,
  GOODS_EVENT_REMARK = 110,
}

type OrderNoticeItem = Pick<MallOrderItem, 'productPic' | 'productName' | 'productAttr' | 'productQuantity'> &
  // Absent as long as nobody has named a price.
  Partial<Pick<MallOrderItem, 'totalAmount'>>

interface OrderNoticeBase {
  userType: UserType
  userName: string
  userPhoto: string
  orderStatus: number
  orderStatusCh: string
  createTimeCh: string
  orderItemCounts: number
  orderItems: OrderNoticeItem[]
}
interface OrderNoticeFlow<Event> {
  status: Event
  statusCh: string
  createTimeCh: string
}

/** What happened to an order. */
export type OrderNotice = OrderNoticeBase &
  (
    | {
        orderType: 'PRODUCT'
        id: number
        /** The bill that pays for the order. */
        orderId: number
        /** How its refunds went is told as for services. */
        orderFlows: OrderNoticeFlow<GoodsOrderEvent | ServiceFlowCode>[]
      }
    // What is no step of its timeline has the status 0.
    | { orderType: 'SERVICE'; id?: number; orderId: number; orderFlows: OrderNoticeFlow<ServiceFlowCode | 0>[] }
  )

export interface OrderCounters {
  orderCounts: number
  productOrderCounts: number
  serviceOrderCounts: number
}

export type VisitorAction = 'VIEW' | 'FAVORITE' | 'SHARE'

/** Goods that the user looked at, keeps as a favourite or shared. */
export interface ActionRow {
  id: number
  productId: number
  productPic: string
  productName: string
  price: number
}
