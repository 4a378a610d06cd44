import type { VerifyStatus } from './options'
import type { UserType } from './user'

/** What waits for an administrator. The server may list further kinds, which are decided like `MEMBER_REAL`. */
export type AuditType =
  | 'MEMBER_REAL'
  | 'BANK'
  | 'ROLE_REGISTER'
  | 'ARTISAN_WORKMAN'
  | 'SHOP'
  | 'PRODUCT'
  | 'SERVICE'
  | 'BRAND'
  | 'QUALIFICATION'
  | 'PROMISE'
  | 'DEPOSIT_MANUAL'
  | 'COUPON'
  | 'GIFT'
  | 'ENROLL'
  | 'SUBJECT'
  | 'COLLEGE_ARTICLE'
  | 'MEMBER_LIVE'
  | 'SERVICE_ORDER_REFUND'
  | 'PRODUCT_ORDER_REFUND'
  | 'SERVICE_ORDER_APPEAL'
  | 'ORDER_APPEAL'

export interface AuditDecision {
  type: AuditType
  agree: 0 | 1
  /** The id of the audited record. */
  orderId: number
  memberId: number
  /** The reason of a refusal, which the applicant gets as a message. */
  remarks?: string
  /** Which state of the record was read; where it has changed since, the verdict is refused. */
  revision?: number
}

/** How a record stands on which a verdict is given. */
export interface VerdictBasis {
  /** The state that is shown: it goes back with the verdict. */
  revision?: number
  /** What has passed of it counts, also while a change waits or was refused. */
  hasPassed?: boolean
  /** A verdict has ended it after it had passed, and its owner has written something else since. */
  hasEnded?: boolean
}

/** How the audit of a record stands, as its owner reads it. */
export interface AuditState extends Pick<VerdictBasis, 'hasPassed'> {
  verifyStatus: VerifyStatus
  /** Why it was refused. */
  rejectDescribe?: string
}

export interface AuditItem extends VerdictBasis {
  type: AuditType
  orderId: number | string
  memberId: number
  nickname: string
  icon: string
  followStatus: 0 | 1
  tag: string
  tagColor: string
  createTimeCh: string
  /** Its goods were sent back: it can only be agreed to. */
  isBack?: boolean
  /** The record's own page, with its query. */
  url: string
  /** JSON text of {`key`, `value`}. */
  values: string
}

/** A member who registered for a role, as administrators list them. */
export interface ManagedUser {
  userId: number
  adminId: number
  userType: UserType
  typeCh: string
  userName: string
  userPhoto: string
  /** Name and picture once more, for the lists from which a user is chosen. */
  nickName: string
  icon: string
  createTime: string
  verifyStatus: VerifyStatus
  adminStatus: number
  followStatus: 0 | 1
}

/** One record of a registration: how many there are, and the state and id of the one to be audited. */
export interface UserOverview extends VerdictBasis {
  type: string
  counts: number
  verifyStatus: VerifyStatus
  orderId: number
}
