/** What sellers keep: shops, goods, SKUs and the attributes they are built from, freight templates. */
import { always, at, checkFlag, del, get, loading, post, toasting } from '../core/operation'
import type { FreightTemplate } from '../types/freight'
import type {
  AttributeCategory,
  CategoryAttr,
  ManagedProduct,
  ProductCategory,
  ProductForm,
  ProductSku,
  ProductTab,
} from '../types/goods'
import type { SelectOption } from '../types/options'
import type { PageResult } from '../types/request'
import type { ShopForm, ShopInfo } from '../types/shops'

/**
 * The forms in which callers may hold a filter's flag. The lists below pass it through the
 * imported `checkFlag` function, whose name differs from this type only in its first letter.
 */
type CheckFlag = number | string | boolean | null

/**
 * Shared by the writing calls below, except `productAddRegionLib`, which passes no options.
 */
const saving = { ...loading, ...toasting }

/**
 * Every argument is optional and positional, so one shop is asked for with `myShops(undefined,
 * undefined, 7)`; it still comes as a page with a list. `checkedFlag` is converted and sent as
 * `checkFlag`, and `paramUrl` goes into the request options instead of the query.
 */
export const myShops = (
  pageNum?: number,
  pageSize?: number,
  shopId?: number,
  region?: string,
  keywords?: string,
  checkType?: string,
  checkedFlag?: CheckFlag,
  checkTypeId?: number,
  paramUrl?: string,
  adminId?: number,
  role?: string,
) =>
  get<PageResult<ShopInfo>>(
    '/mall/user/my/shops',
    {
      pageNum,
      pageSize,
      shopId,
      region,
      keywords,
      checkType,
      checkFlag: checkFlag(checkedFlag),
      checkTypeId,
      adminId,
      role,
    },
    { paramUrl },
  )
export const addShops = (shop: ShopForm) => post('/mall/user/add/shop', shop, saving)
/**
 * `role` comes first here, while `myShops` takes `adminId` before `role`.
 */
export const shopVerifyGroup = (role?: string, adminId?: number) =>
  get<SelectOption<number>[]>('/mall/user/shop/verify/group', { role, adminId })
/** The goods counters as filter tabs; each count comes as the `value`. */
export const shopStatistic = (role?: string, shopId?: number) =>
  get<ProductTab[]>('/mall/user/shop/statistic', { role, shopId })

export const goodType = () => get<ProductCategory[]>('/mall/user/my/product/category')
/**
 * `shopIds` is text and `shopId` a number: they are separate fields of the query, and giving one
 * doesn't fill the other.
 */
export const getProduct = (
  pageNum: number,
  pageSize?: number,
  keywords?: string,
  shopIds?: string,
  checkType?: string,
  checkedFlag?: CheckFlag,
  checkTypeId?: number,
  paramUrl?: string,
  role?: string,
  shopId?: number,
) =>
  get<PageResult<ManagedProduct>>(
    '/mall/product/list',
    {
      pageNum: always(pageNum),
      pageSize,
      keywords,
      shopIds,
      checkType,
      checkFlag: checkFlag(checkedFlag),
      checkTypeId,
      role,
      shopId,
    },
    { paramUrl },
  )
export const addProduct = (product: ProductForm) => post('/mall/product/add', product, saving)
/**
 * The id is part of the path, so there is no body. The `undefined` keeps its place: without it
 * `saving` would be sent as the body instead of serving as the options. The same holds for the
 * other calls written this way.
 */
export const delGood = (productId: number) => post(at`/mall/product/del/${productId}`, undefined, saving)
/** A SKU that is there already keeps its stock where none is told. */
export const addGoodsSku = (sku: Omit<ProductSku, 'stock'> & { stock?: number }) =>
  post('/mall/product/add/sku', sku, saving)
/**
 * Both ids travel in the body, unlike `delGood`, which puts its id in the path.
 */
export const delGoodSku = (form: { productId: number; skuId: number }) => post('/mall/product/del/sku', form, saving)
export const goodPuton = (productId: number) => post(at`/mall/product/puton/${productId}`, undefined, saving)
export const goodPutoff = (productId: number) => post(at`/mall/product/putoff/${productId}`, undefined, saving)
/** 1 offers the goods to everybody, 0 to its own region only. */
export const upDownGood = (productId: number, status: 0 | 1) =>
  post(at`/mall/product/pub/${productId}/${status}`, undefined, saving)
/**
 * The status is the last part of the path: goods 12 with status 1 post to
 * `/mall/product/recommend/12/1`. One function thus serves both directions, where `goodPuton` and
 * `goodPutoff` are two.
 */
export const upDownRecommandGood = (productId: number, status: 0 | 1) =>
  post(at`/mall/product/recommend/${productId}/${status}`, undefined, saving)
/** A `libId` of 0 takes the goods out of their library. */
export const productAddRegionLib = (params: { productId: number; libId: number }) =>
  post(at`/mall/product/addRegionLib/${params.productId}`, params)

/**
 * Here `paramUrl` comes before `keywords`, the reverse of `getProduct`. Both are text, so swapped
 * arguments compile.
 */
export const getAttributeCategory = (pageNum: number, pageSize?: number, paramUrl?: string, keywords?: string) =>
  get<PageResult<AttributeCategory>>(
    '/mall/product/attribute/category',
    { pageNum: always(pageNum), pageSize, keywords },
    { paramUrl },
  )
/**
 * Takes the type that `getAttributeCategory` lists, so an entry from there fits as the form.
 */
export const addCategory = (form: AttributeCategory) => post('/mall/product/add/attribute/category', form, saving)
export const delAttributeCategory = (categoryId: number) =>
  post(at`/mall/product/del/attribute/category/${categoryId}`, undefined, saving)
/** The attributes of a seller's own set; with `type` 1 those that come with a category of the mall. */
export const getCategoryAttr = (categoryId: number, attrId?: number, type?: 1) =>
  get<PageResult<CategoryAttr>>('/mall/product/attribute/category/attr', {
    categoryId: always(categoryId),
    attrId,
    type,
  })
export const addCategoryAttr = (form: CategoryAttr) => post('/mall/product/add/attribute/category/attr', form, saving)
/**
 * Deletes one attribute and needs its category too; `delAttributeCategory` has a similar path but
 * deletes the category itself.
 */
export const delCategoryAttr = (form: { attrId: number; categoryId: number }) =>
  post('/mall/product/del/attribute', form, saving)

/**
 * The second argument is a template's id, not a page size as in the other lists here; the page
 * size can't be chosen.
 */
export const getFreights = (
  pageNum: number,
  freightId?: number,
  keywords?: string,
  checkType?: string,
  checkedFlag?: CheckFlag,
  checkTypeId?: number,
  memberId?: number,
) =>
  get<PageResult<FreightTemplate>>('/mall/product/shop/freight', {
    pageNum: always(pageNum),
    freightId,
    keywords,
    checkType,
    checkFlag: checkFlag(checkedFlag),
    checkTypeId,
    memberId,
  })
/**
 * `Pick` restricts the fields at compile time only. A whole template held in a variable is
 * accepted too, and its other fields are then posted along with these four.
 */
export const addFreights = (form: Pick<FreightTemplate, 'id' | 'name' | 'regions' | 'fee'>) =>
  post('/mall/product/shop/add/freight', form, saving)
/** Binds one template to goods; empty text unbinds it. */
export const upFreight = (form: { productId: number; freightIds: number | string }) =>
  post('/mall/product/update/freight', form, saving)
/**
 * Uses `del` where the other deletions here use `post`; the `undefined` again keeps `saving` in
 * third place.
 */
export const delFreight = (freightId: number) => del(at`/mall/product/shop/del/freight/${freightId}`, undefined, saving)
