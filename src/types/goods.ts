/** Goods as the mall shows them and as their sellers keep them. Amounts are in yuan. */
import type { AuditState } from './audit'
import type { FreightTemplate } from './freight'
import type { Commission } from './promotion'
import type { UserAddress } from './user'

export interface ProductSku {
  /** 0 when a SKU is added. */
  skuId: number
  productId: number
  name?: string
  /** JSON text of a `KeyValue` list: what tells it from the other SKUs. */
  skuData: string
  /** JSON text of a `KeyValue` list: free attributes. */
  spuData: string
  price: number
  /** Only its seller sees it. */
  costPrice?: number
  pic: string
  stock: number
  /** The seller's own sign for it, printed as a barcode; the server sets it. */
  sellerGoodsSign?: string
}

/** One goods item in a list of the mall. */
export interface ProductCard {
  productId: number
  productName: string
  pic: string
  price: number
  /** A short selling line. */
  keywords: string
  /** What a promoter earns on it. */
  commission: number
  skus: ProductSku[]
  /** JSON text of a `KeyValue` list: free attributes. */
  spuData?: string
  shop: { shopId: number; adminId: number; shopName?: string }
  /** The promoter in whose showcase it stands. */
  sellerId?: number
  /** What each SKU brings its promoter; the first stands for the goods. */
  commissionExt: Commission[]
  /** The user keeps it among the favourites. */
  favoriteStatus: boolean
  tag: { type: StatisticType }[]
  /** These the app asks for once the list has come; a card shows them as soon as they are here. */
  statisticGroup?: ProductStatistic
  discounPrice?: UserPrice
  /** Whether its shop sells at the moment, and why not. */
  shopIssaleable?: boolean
  reason?: string
}

export type StatisticGroup = 'COUNT' | 'LATEST' | 'TOP' | 'TAG'
export type StatisticType =
  | 'TIME_LOWER'
  | 'PAY_USERS'
  | 'VIEW_USERS'
  | 'SALE'
  | 'PAY_AGAIN_USERS'
  | 'LATEST_BUYER'
  | 'LATEST_COMMENT'
  | 'TOP'
  | 'CATE_TOP'
  | 'NEW'

export interface StatisticTag<Value = number | string> {
  type: StatisticType
  /** A count, a number of days or a rank; in the group LATEST the JSON text of a `LatestEvent`. */
  value: Value
}

/** Who bought last, or what was said last. */
export interface LatestEvent {
  userPhoto?: string
  timeCh?: string
  comment?: string
}

export type ProductStatistic = Partial<Record<StatisticGroup, StatisticTag[]>>

/** What the asking user pays for a goods item or one of its SKUs. */
export interface UserPrice {
  productId: number
  skuId: number
  price: number
  /** The name of the price kind, and its badge. */
  discountTypeCh: string
  icon: string
  /** In tenths: 8.5 is 15 % off. */
  discountRate: number
  /** What the user saves or, as a promoter, earns. */
  reducePrice: number
  validTimeCh: string
  /** What a membership would save. */
  savingPrice: number
}

export interface ProductCategory {
  id: number
  name: string
  icon: string
  children?: ProductCategory[]
}

/** 0 out of stock, 1 in stock, 2 being purchased. */
export type StockStatus = 0 | 1 | 2

/** The stock of an outside warehouse at a delivery address. */
export interface WarehouseStock {
  address?: UserAddress
  stockStatus: StockStatus
}

/** One goods item in full. Lists of pictures, ids and names are texts, separated by commas. */
export interface Product extends AuditState {
  productId: number
  productName: string
  description: string
  keywords: string
  pic: string
  category: { categoryId: number; categoryName: string }
  brand?: { brandId: number; brandName: string }
  shop?: ProductCard['shop']
  albumPics: string
  detailHtml: string
  /** The detail pictures as the mall shows them. */
  detailWeApp: string
  /** JSON texts of the file lists with which the picture areas of the goods form start. */
  albumPicsUpload?: string
  detailHtmlUpload?: string
  /** The promises: their ids, their names, and JSON text of {`name`, `desc`} records. */
  labelIds: string
  labels: string
  labelIdsCh: string
  freights: FreightTemplate[]
  freightCh: string
  skus: ProductSku[]
  favoriteStatus: boolean
  isSaleable: boolean
  publishStatus: boolean
  commission: number
  /** Only goods that an outside warehouse delivers have it. */
  stockJD?: WarehouseStock
}

/** What the goods form sends: the loaded goods item, if any, with the form's fields over it. */
export interface ProductForm extends Partial<Omit<Product, 'skus'>> {
  /** 0 for a new one. */
  productId: number
  productName: string
  description: string
  categoryId: number | null
  /** Empty text where loaded goods have none. */
  brandId: number | '' | null
  shopId: number | '' | null
  albumPics: string
  detailHtml: string
  serviceIds: string
  freightIds?: number | null
  skuName?: string
  /** Empty when an existing item is edited: its SKUs are kept one by one. */
  skus: Partial<ProductSku>[]
}

/** One goods item in its seller's list. */
export interface ManagedProduct extends AuditState {
  id: number
  name: string
  pic: string
  price: number
  spuData: string
  productCategoryName: string
  /** The region library that holds it. */
  libId?: number
  libName?: string
  shopId: number
  shopName: string
  shopPhoto: string
  /** On sale. */
  publishStatus: boolean
  /** Offered to everybody, not in its own region only. */
  pubStatus: boolean
  recommendStatus: boolean
  freightIds: string
  /** Tied to the record for which a picker asks. */
  checked?: boolean
}

/** A tab above the list of managed goods: how many there are (`value`) of a kind (`selectType`). */
export interface ProductTab {
  name: string
  value: number
  selectType: string
}

/** A seller's own set of attributes from which SKUs are built. */
export interface AttributeCategory {
  /** 0 for a new one. */
  categoryId: number
  name: string
}

export interface CategoryAttr {
  /** 0 for a new one. */
  attrId: number
  categoryId: number
  name: string
  /** The values, separated by commas. */
  inputList: string
  inputType: number
}

/** How a list is ordered; which of these a list knows is up to it. */
export type SortType =
  | 'AUTO' // 综合
  | 'NEW' // 上新
  | 'SALE' // 销量
  | 'PRICEUP' // 价格, rising
  | 'PRICEDOWN' // 价格, falling
  | 'LATEST' // 离我最近
  | 'SCORE' // 好评最多
  // Promoters' lists
  | 'TIME' // 时间
  | 'DISCOUNT' // 折扣
  | 'VIEW_COUNTS' // 浏览量
  | 'SHARE_COUNTS' // 推广销量
  | 'SELLER_PROFIT_RATE' // 佣金比例
  | 'SELLER_PROFIT' // 佣金
  | 'INCOME' // 交易额
  | 'COUNTS' // 交易量
export type RecommendType = 'NEW' | 'HOT' | 'CART' | 'SELL' | 'VIP' | 'RECOMMEND'

/** A page of a list for an area: the located district, or a city the user chose. */
export interface AreaQuery {
  pageNum: number
  region?: string | null
  position?: string | null
  dictCode?: string | null
}

export interface ProductSearch extends AreaQuery {
  pageSize?: number
  keywords?: string
  /** 0 the mall's goods, 1 those of shops. */
  type?: 0 | 1
  category?: number | null
  shopId?: number | null
  libId?: number | null
  sortType?: SortType
  /** 1 asks for what others search for most. */
  hotSearch?: 0 | 1
}

export interface SearchEntry {
  id: number
  keywords: string
  /** 0 a search for goods, 1 one for shops. */
  type: 0 | 1
  /** The id of the shop that was searched. */
  ext1?: string
}

/** Goods put together under one topic. */
export interface Subject {
  subjectId: number
  subjectName: string
  subjectPic: string
  subjectTag: string
  products: ProductCard[]
}

/** A subject as it stands among goods. */
export type SubjectCard = Omit<Subject, 'products'>

/** A local mall: the goods that sellers have placed in the library of a region. */
export interface RegionLibrary {
  libId: number
  name: string
  icon: string
  /** A goods item that stands for it. */
  productPic: string
  productName: string
  /** 0 while it is not open yet. */
  favoriteCounts: number
}

export interface RegionLibraryCategory {
  categoryId: number
  name: string
  icon: string
}
