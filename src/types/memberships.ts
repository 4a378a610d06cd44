import type { Keyed } from './request'
import type { UserType } from './user'

export interface VipEquity {
  id: number
  icon: string
  text: string
  subText?: string
  description: string
}

/** A card that makes its buyer a member or a promoter for a year. */
export interface VipSku {
  skuId: number
  price: number
  oldPrice: number
  equity: VipEquity[]
}

export interface VipOffer {
  /** First the member card, then the promoter card. */
  skus: VipSku[]
  /** The cards that the user holds. */
  openVip: { type: UserType.vip | UserType.seller; expireTime: string }[]
  /** The cloud warehouse that serves the user, and the user's own district; empty until chosen. */
  region: string
  position: string
  userPhoto: string
  userName: string
}

export interface VipApply extends Keyed {
  region: string
  position: string
  skuId: number
}

/** One paid card. */
export interface OpenHistoryEntry {
  type: UserType
  totalAmount: number
  payTime: string
  expireTime: string
  billOrderId: number
}
