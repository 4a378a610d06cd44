import type { VerifyStatus } from './options'
import type { RoleName } from './user'

export enum CouponType {
  /** Takes off a fixed amount. */
  COUPON_FIXED = 1,
  /** Takes it off once the spend reaches a threshold. */
  COUPON_THRESHOLD = 2,
}

/** What a coupon is good for: for each kind "All", or the ids of the chosen items separated by commas. */
export type CouponScope = Partial<Record<'shop' | 'product' | 'service', string>>

/** 1 goods, 2 shops, 3 services. */
type CouponScopeKind = 1 | 2 | 3

interface CouponFields {
  /** 0 when a coupon is added. */
  id: number
  name: string
  type: CouponType
  /** The threshold, in yuan. */
  sales: number
  /** In yuan; of a commission discount how many tenths of the commission go to the buyer. */
  discount: number
  validStartDate: string
  validEndDate: string
  /** The centre that issues it; "seller" marks a commission discount. */
  role: RoleName
  /** How many one user may receive; 0 without limit. */
  getLimit: number
  /** How many are issued in all; 0 without limit. */
  amountLimit: number
  /** The kind of scope that was chosen last. */
  availType: CouponScopeKind
  /** JSON text of a `CouponScope`. */
  availScope: string
}

export interface Coupon extends CouponFields {
  verifyStatus: VerifyStatus
  /** Why it was refused. */
  rejectDescribe?: string
  typeCh: string
  /** The shop in which alone it counts; absent where it is the platform's. */
  shopName?: string
  /** 0 once it has expired. */
  validStatus: 0 | 1
  /** True when its owner has switched it off. */
  userStatus: boolean
  /** The id to receive it by, on the user's own coupons and those waiting for the user. */
  couponId?: number
  /** On the user's own coupons: whether it has been used. */
  usedStatus?: boolean
  /** On the coupons offered to a buyer: how many more the buyer may receive. */
  availGetLimit?: number
  /** On the coupons offered to a buyer: whether the buyer holds it. */
  received?: boolean
  /** On those that can be used for an order: marked until the buyer chooses others, since they can be used together. */
  isSuggested?: boolean
  /** On the user's own coupons: why it can't be used, in an order or at all. */
  reason?: string
}
/** The server sets the start of a commission discount. */
export type CouponForm = Partial<CouponFields>

export interface CouponReceiver {
  icon: string
  nickname: string
  usedStatus: boolean
}

/** The tabs of the wallet: not used, used, about to expire, expired. */
export type CouponFilter = 'UNUSE' | 'USED' | 'INVALIDING' | 'INVALID'

/** Those for an order come in groups, of which one coupon each counts: by their place on a page of ten. */
export const couponGroup = (place: number) => (place < 2 ? 0 : place < 5 ? 1 : 2)
