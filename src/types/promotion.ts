/** What a promoter recommends, and what the recommendations bring. */
import type { ProductCard } from './goods'
import type { MallOrderStatus } from './orders'

/** What one SKU brings its promoter. */
export interface Commission {
  price: number
  /** Before the discount. */
  sellerProfit: number
  /** What the buyer gets off, paid out of the commission. */
  reducePrice: number
  sellerProfitRate: string
  validTimeCh: string
}

/** Goods in a promoter's showcase. */
export interface ShowcaseItem extends ProductCard {
  favoriteId: number
  sellerId: number
  /** False once the goods can no longer be bought. */
  isSaleable: boolean
  topStatus: 0 | 1
  recommendStatus: 0 | 1
  /** How many promoters recommend the goods. */
  favoriteCounts: number
  orderCounts: number
  income: number
  /** Tied to the record for which a picker asks. */
  checked?: boolean
}

/** A row of a promoter's best goods, categories or shops. */
export interface SellerTopItem {
  productId?: number
  shopId?: number
  pic?: string
  productName?: string
  shopName?: string
  categoryName?: string
  /** The share of promoters that this row beats. */
  winRate: string
  typeCounts: number
  orderCounts: number
  income: number
}

/** An order that a buyer placed through the user's shares. */
export interface PromotionOrder {
  userPhoto: string
  userName: string
  createTime: string
  status: MallOrderStatus
  statusCh: string
  productPic: string
  productName: string
  productId: number
  profit: number
}

export interface ReferredUser {
  userPhoto: string
  userName: string
  /** When the user registered. */
  creatTime: string
}

export interface ReferralCode {
  /** A picture. */
  qrcode: string
  userShareCode: string
}
