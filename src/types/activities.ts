import type { AuditState } from './audit'
import type { TemplateAnswers } from './template'

export enum ActivityStatus {
  ACTIVITY_ENDED = 0,
  ACTIVITY_RUNNING = 1,
  ACTIVITY_WAITING = 2,
}

/** What the publisher of an activity fills in. Ids and addresses are separated by commas. */
export interface ActivityForm {
  /** Empty when an activity is added. */
  serviceId: number | ''
  serviceName: string
  /** HTML. */
  description: string
  address: string
  /** "latitude,longitude", or empty. */
  lal: string
  serveTypeId: number | null
  /** The forms that a participant fills in. */
  templateId: string
  /** The first one is the poster picture. */
  albumPics: string
  /** Addresses of pictures, no HTML. */
  detailHtml: string
  /** The welfare goods. */
  productIds: string
}

/** An event that users sign up for. */
export interface Activity extends ActivityForm, AuditState {
  serviceId: number
  serveTypeCh: string
  /** JSON texts of the upload rows of the two picture fields. */
  albumPicsUpload?: string
  detailHtmlUpload?: string
  /** Pictures of the welfare goods, separated by commas. */
  pics?: string
  pic: string
  onlineStatus: ActivityStatus
  signUps: number
  viewCounts: number
  /** 1 when the asking user has joined. */
  enrollStatus?: 0 | 1
  giftProduct?: { remarks: string; list: { productId: number; pic: string; name: string }[] }
  /** The publisher. */
  adminId: number
  workmanId: number
  icon: string
  nickname: string
  skus?: { price: number }[]
}

export interface ActivitySignUp {
  memberId: number
  icon: string
  nickname: string
  /** The answers, form by form. */
  datas: TemplateAnswers[]
  /** Given the gift for which a picker asks. */
  checked?: boolean
}

/** Only coupons are given, and only to participants of an activity. */
export interface GiftForm {
  /** 0 when a gift is added. */
  giftId: number
  name: string
  /** 1 a gift of an activity. */
  type: 1
  /** 1 a coupon. */
  giftType: 1
  serviceId: number
  couponId: number
  /** Who gets it, separated by commas. */
  memberIds: string
}

export interface Gift extends GiftForm, AuditState {
  serviceName: string
  couponName: string
  typeCh: string
  giftTypeCh: string
}
