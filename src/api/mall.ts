/** The mall as its visitors read it: goods, categories, searches, prices, statistics, reviews and shops. */
import { always, asking, at, get, loading, opening, positive, post, put } from '../core/operation'
import type { Advert } from '../types/broadcasts'
import type { Comment, CommentFilter, CommentStatistic } from '../types/comment'
import type {
  AreaQuery,
  Product,
  ProductCard,
  ProductCategory,
  ProductSearch,
  ProductSku,
  ProductStatistic,
  RecommendType,
  RegionLibrary,
  RegionLibraryCategory,
  SearchEntry,
  StockStatus,
  Subject,
  UserPrice,
} from '../types/goods'
import type { PageResult } from '../types/request'
import type { RecommendedShop, ShopRow, ShopSaleState } from '../types/shops'
import type { AppliedRole } from '../types/user'

/**
 * Region and position both pass through `always` here, while `getRecommendProducts` hands its own
 * on bare: an advert is asked for by a named place, so the signature makes both required.
 */
export const getMallAd = (region: string, position: string) =>
  get<Advert[]>('/mall/ad', { region: always(region), position: always(position) })

/**
 * A call without arguments asks for `/mall/categories/0`. The default stands in for undefined
 * alone, so to filter by `dictCode` from the same start, pass 0 or undefined first.
 */
export const getCategories = (parentId = 0, dictCode?: string) =>
  get<ProductCategory[]>(at`/mall/categories/${parentId}`, { dictCode })
/** With a shop the shelves of its menu instead. */
export const getTreeCategories = (dictCode?: string, shopId?: number) =>
  get<ProductCategory[]>('/mall/product/category', { dictCode, shopId })

/**
 * The area is taken apart field by field, so whatever else a caller's object holds is not sent.
 * Region, position and `dictCode` may be missing; `pageNum` alone goes through `always`.
 */
export const getRecommendProducts = ({ pageNum, region, position, dictCode }: AreaQuery, selectType?: RecommendType) =>
  get<PageResult<ProductCard>>('/mall/product/recommend', {
    pageNum: always(pageNum),
    region,
    position,
    dictCode,
    selectType,
  })
/**
 * Takes the same area type as `getRecommendProducts` but does not read its `dictCode`: one in the
 * object has no effect here.
 */
export const shopRecommend = ({ pageNum, region, position }: AreaQuery) =>
  get<PageResult<RecommendedShop>>('/mall/product/shop/recommend', { pageNum: always(pageNum), region, position })
/**
 * There is no page to choose, and the answer is a bare list. `dictCode` has to come as the second
 * argument: the area type admits it too, but just region and position are read from that object.
 */
export const getFixedSubjects = ({ region, position }: Omit<AreaQuery, 'pageNum'>, dictCode?: string) =>
  get<Subject[]>('/mall/subject/fixed', { region: always(region), position, dictCode })
/**
 * The empty default lets `getTopSubjects(1)` work: without it, destructuring a missing area would
 * throw. To filter by a code alone, write `getTopSubjects(1, {}, code)`.
 */
export const getTopSubjects = (
  pageNum: number,
  { region, position }: Omit<AreaQuery, 'pageNum'> = {},
  dictCode?: string,
) => get<PageResult<Subject>>('/mall/subject/top', { pageNum: always(pageNum), region, position, dictCode })
/**
 * No default is set for `pageNum`, so a call without it leaves the choice of the page to the
 * server; the answer is a page of products either way.
 */
export const mallSubject = (subjectId: number, pageNum?: number) =>
  get<PageResult<ProductCard>>(at`/mall/subject/${subjectId}`, { pageNum })

/**
 * The whole search object is the body of the POST, so a field added to `ProductSearch` is sent
 * without a change here.
 */
export const mallSearch = (search: ProductSearch) =>
  post<PageResult<ProductCard>>('/mall/product/search', search, asking)
export const searchHistory = () => get<SearchEntry[]>('/mall/product/search/history')
/** Without an id the whole history goes. */
export const delSearchHistory = (form: { id?: number }) => put('/mall/product/search/history/del', form)

/**
 * Goods by their id, or by the sign that the barcode of one of their SKUs holds. A refusal is told where they were to stand,
 * not as a message.
 */
export const goodsDetail = (productId: number | string) =>
  get<Product>(at`/mall/product/detail/${productId}`, undefined, { quiet: true })
/**
 * `showLoading` has to stand in the third argument, among the options; in the second it would
 * become a query field.
 */
export const goodsSkus = (productId: number, skuId?: number) =>
  get<ProductSku[]>('/mall/product/sku', { productId: always(productId), skuId }, { showLoading: false })
/** What the user pays; `productIds` are separated by commas, `sellerId` is the promoter through whom the user came. */
export const productUserPrice = (productId?: number, productIds?: string, skuId?: number, sellerId?: number | string) =>
  get<UserPrice[]>('/mall/product/user/price', { ...opening, productId, productIds, skuId, sellerId })
/**
 * Uses the same `quiet` option as `goodsDetail`, so a caller should deal with a refusal at the
 * place where the figures are shown.
 */
export const productStatistic = (productId: number, skuId?: number) =>
  get<ProductStatistic>(at`/mall/product/detail/${productId}/statistic`, { skuId }, { quiet: true })
export const addressIdJdStock = (productId: number, addressId?: number) =>
  get<{ stockStatus: StockStatus }>(at`/mall/product/detail/${productId}/jd/stock`, { addressId }, loading)

export const commentStatistic = (productId: number) =>
  get<CommentStatistic>('/mall/product/comment/statistic', { productId: always(productId) })
/**
 * The optional filters are positional, so asking for one order needs a placeholder:
 * `getProductComments(1, 42, undefined, orderSn, 7)` reads page 1 for product 42 without a
 * `selectType`.
 */
export const getProductComments = (
  pageNum: number,
  productId: number,
  selectType?: CommentFilter,
  orderSn?: string,
  orderItemId?: number,
) =>
  get<PageResult<Comment>>('/mall/product/comments', {
    pageNum: always(pageNum),
    productId: always(productId),
    selectType,
    orderSn,
    orderItemId,
  })

/**
 * Setting and clearing are two paths rather than one toggle, so the caller must know the present
 * state to choose between this and `unfavorite`. school.ts exports both names for articles: a
 * module that imports them from both files needs an alias.
 */
export const favorite = (productId: number) => post(at`/mall/product/favorite/${productId}`)
export const unfavorite = (productId: number) => post(at`/mall/product/cancel/favorite/${productId}`)
export const productRecommend = (pageNum: number, selectType?: RecommendType) =>
  get<PageResult<ProductCard>>('/mall/user/product/recommend', { pageNum: always(pageNum), selectType })
export const productNotIntention = (productId: number) => post(at`/mall/user/product/notIntention/${productId}`)

/**
 * Region, position and `libId` admit null, so a caller can hand on unset values without converting
 * them. The answer is a plain list, with no page to ask for.
 */
export const getShop = (keywords?: string, region?: string | null, position?: string | null, libId?: number | null) =>
  get<ShopRow[]>('/mall/shops', { keywords: always(keywords), region, position, libId: positive(libId) })
export const shopIssaleable = (shopId?: number) => get<ShopSaleState>('/mall/product/shop/issaleable', { shopId })
/** An owner may have several shops. */
export const getShopQr = (adminId?: number, shopId?: number) =>
  get<{ qrcode: string }>('/mall/user/shop/qrcode', { adminId, shopId }, loading)

/**
 * The libraries come in pages; the categories of one of them come from `regionLibCategories` as a
 * plain list, by the id of the library.
 */
export const regionLib = (pageNum: number, keywords?: string) =>
  get<PageResult<RegionLibrary>>('/mall/region/lib', { pageNum: always(pageNum), keywords })
export const regionLibCategories = (libId: number) =>
  get<RegionLibraryCategory[]>(at`/mall/region/lib/category/${libId}`)

/** The ids of the articles that introduce each role to those who might register for it. */
export const relArticle = () => get<Record<`REGISTER_${Uppercase<AppliedRole>}`, number>>('/mall/rel/article')
