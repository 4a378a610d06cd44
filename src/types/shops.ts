import type { VerdictBasis } from './audit'
import type { ProductCard } from './goods'
import type { ShopBrand } from './onboarding'
import type { VerifyStatus } from './options'
import type { UserType } from './user'

/** The figures of a shop, each shown as it comes. */
export interface ShopFigures {
  score: number
  fansCounts: number
  viewCounts: number
  /** In yuan; only the owner and administrators get it. */
  income?: number
  /** A short label. */
  tag: string
  /** How many per cent of the shops it outranks. */
  scorePercent: number
}

/** A shop: rows of lists and the shop in full carry the fields that concern them. */
export interface ShopInfo extends VerdictBasis {
  id: number
  shopId: number
  name: string
  tel: string
  address: string
  /** "latitude,longitude" */
  lal: string | null
  photo: string
  /** The company behind it, 0 without one. */
  relQualiId: number
  shopStatus: VerifyStatus
  /** Who runs it: a brand sells goods, a local merchant services. */
  userType?: UserType
  memberId: number
  /** The owner's id in the role that runs the shop. */
  adminId: number
  regionCh: string
  /** JSON texts of lists of records {id: name}, one member each. */
  relCategories: string
  relBrands: string
  relCategoryCh: string
  /** The shop of an application has them whole. */
  brands: ({ id: number; name: string } & Partial<ShopBrand>)[]
  rejectDescribe: string
  createTime: string
  /** Certification: 0 none, 1 certified, 2 in review. */
  identify: 0 | 1 | 2
  ext: ShopFigures
  /** 1 when the asking user follows the owner. */
  followStatus: 0 | 1
  /** JSON text of `ShopCategory` records. */
  categoriesAndCounts: string
  qualiName?: string
  qualificationNo?: string
  qualiAddress?: string
  artificialPerson?: string
  qualificationPic?: string
  bankPic?: string
  organization?: number | string
  /** Tied to the record for which a picker asks. */
  checked?: boolean
}

export interface ShopCategory {
  categoryId: number
  /** The names on the way down to it, separated by "/". */
  categoryCh: string
  productCounts: number
}

/** What the shop form sends: the loaded shop, if any, with the form's fields over it. */
export type ShopForm = Partial<ShopInfo> &
  Pick<ShopInfo, 'shopId' | 'name' | 'tel' | 'address' | 'lal' | 'photo' | 'relQualiId'> & {
    /** Ids, separated by commas. */
    relCategoryIds: string
    relBrandIds: string
  }

/** A shop found by a search. */
export interface ShopRow extends Pick<ShopInfo, 'id' | 'shopId' | 'adminId' | 'name' | 'photo'> {
  score: number
  fansCounts: number
  viewCounts: number
}

export interface RecommendedShop {
  shopId: number
  adminId: number
  shopName: string
  shopPhoto: string
  products: ProductCard[]
  /** How many of the promoters recommend it, such as "12%"; empty without any. */
  favoriteUserRate: string
}

export interface ShopSaleState {
  isSaleAble: boolean
  /** Why it does not sell at the moment. */
  reason?: string
}
