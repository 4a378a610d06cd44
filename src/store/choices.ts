/** The lists from which forms choose records: what each is asked with, and how its rows show themselves. */
import { getBrands, myBrands, myCompanys, myDict, myUsers } from '../api/audit'
import { regionLib } from '../api/mall'
import { feeSelect } from '../api/finance'
import { activityParticipantInfo, admingetActivitys, collectProduct, getCoupons } from '../api/marketing'
import { getWarehouse } from '../api/profile'
import { getPostLabelContent, getPostLabels } from '../api/school'
import { getServiceSku, serviceList } from '../api/services'
import { getAttributeCategory, getFreights, getProduct, myShops } from '../api/shopkeeping'
import { adapt } from '../core/outcome'
import type { Reply } from '../core/request'
import type { Choice, ChoiceQuery } from '../kit/choose/choices'
import { CouponType } from '../types/coupons'
import type { KeyValue } from '../types/options'
import type { ShowcaseItem } from '../types/promotion'
import type { PageResult } from '../types/request'
import type { ShopInfo } from '../types/shops'
import type { RoleName } from '../types/user'
import { parseJson } from '../utils/json'

/**
 * The filters of a `ChoiceQuery` with page and keywords made certain, so that an entry can pass
 * both on without checking them.
 */
type Asked = ChoiceQuery & { pageNum: number; keywords: string }
/** How a row shows itself. */
type Shown = Omit<Choice, 'notes' | 'checked'> & { note?: string }

/**
 * Builds one entry of `kinds`: `ask` sends the query, `show` picks what a row displays. The type
 * of a row is inferred from what `ask` answers, so `show` can read only the fields that the api
 * call declares.
 */
const from =
  <Row extends object>(ask: (query: Asked) => Promise<Reply<PageResult<Row> | Row[]>>, show: (row: Row) => Shown) =>
  (query: Asked) =>
    adapt(ask(query), reply => {
      // Some calls answer with a page, others with a bare array, as do entries that have nothing
      // to ask for. An array counts as the complete list: 3 rows give a total of 3, an empty one
      // gives 0.
      const { list, total } = Array.isArray(reply) ? { list: reply, total: reply.length } : reply
      // The raw row goes along with its shown form, because `choice` reads the remarks, the
      // description and the tick from it, which `show` does not pass on.
      return { total, list: list.map(row => choice(row, show(row))) }
    })

/**
 * Takes `note` out before the spread: a `Choice` has `notes` instead, and the single text must not
 * stay beside them.
 */
function choice(row: { remarks?: string; describe?: string; checked?: boolean }, { note, ...shown }: Shown): Choice {
  // An empty array disappears in `flatMap`, so missing and empty texts leave no gap. A note "运费：5"
  // without remarks or description gives just ["运费：5"]. The row's own note comes first.
  const notes = [note, row.remarks, row.describe].flatMap(text => text || [])
  return { ...shown, notes, checked: !!row.checked }
}

/**
 * Three places in the order in which the api calls take them, undefined where the query has none.
 * `as const` makes it a tuple; TypeScript refuses to spread an array of unknown length among
 * positional arguments.
 */
const tie = (query: ChoiceQuery) => [query.checkType, query.checkFlag, query.checkTypeId] as const

/** The free attributes of goods; what can't be read is left out. */
function attributes(text?: string) {
  // The type is only an expectation: JSON can also parse to an object or hold nulls, hence the
  // array check and `pair?.` in the next step.
  const pairs = parseJson<(KeyValue | null)[]>(text, [])
  // Pairs without a value are dropped. A colour "红", a null and a size with no value give "颜色：红";
  // two complete pairs would stand side by side, parted by a full-width space.
  return Array.isArray(pairs) ? pairs.flatMap(pair => (pair?.value ? `${pair.key}：${pair.value}` : [])).join('　') : ''
}

/**
 * The role is fixed by the kind of list; one that comes in the query is not passed on, since `tie`
 * reads its three fields only. `memberId` is taken out because it has a place of its own in the
 * call.
 */
const promises = (type: 'PRODUCT_SERVE_PROMISE' | 'SERVICE_SERVE_PROMISE', role: RoleName) =>
  from(
    ({ pageNum, keywords, memberId, ...query }) =>
      myDict(type, pageNum, undefined, memberId, undefined, keywords, undefined, ...tie(query), role),
    ({ id, name }) => ({ id, name }),
  )

/**
 * Stands apart because two kinds use it. `favoriteProduct` hands over the whole query, while
 * `shareProduct` passes page and keywords alone, so that `tie` yields three times undefined and
 * the showcase is not narrowed by them.
 */
const showcase = ({ pageNum, keywords, ...query }: Asked) =>
  collectProduct(pageNum, undefined, keywords, undefined, undefined, undefined, ...tie(query))

const showcaseRow = ({ productId, productName, pic, price, spuData }: ShowcaseItem): Shown => ({
  id: productId,
  name: productName,
  picture: pic,
  price,
  note: attributes(spuData),
})

/**
 * Keeps the long calls of `myShops` readable. Each one holds a place: leaving one out would shift
 * all arguments after it.
 */
const none = undefined
const shopRow = ({ id, name, photo }: ShopInfo): Shown => ({ id, name, picture: photo })

/**
 * Each key is a kind that a form can ask for, each value the function that fetches its rows. An
 * entry hands on only the filters it names, so a new filter has no effect until the entry passes
 * it. `participant` and `skuService` belong to one service: without a `serviceId` they give an
 * empty list and send nothing. A coupon's type is compared as a number, as it may come as text: a
 * fixed one of 5 reads "无门槛-5", another with sales 100 and discount 10 reads "100-10".
 */
export const kinds = {
  activity: from(
    ({ pageNum, keywords }) => admingetActivitys(pageNum, 10, keywords),
    ({ serviceId, serviceName, pic }) => ({ id: serviceId, name: serviceName, picture: pic }),
  ),
  /** Who signed up for an activity. */
  participant: from(
    async ({ serviceId, pageNum, keywords, ...query }) =>
      serviceId ? activityParticipantInfo(serviceId, pageNum, keywords, ...tie(query)) : [],
    ({ memberId, nickname, icon }) => ({ id: memberId, name: nickname, picture: icon }),
  ),
  coupon: from(
    ({ pageNum, keywords }) => getCoupons('admin', pageNum, undefined, keywords, undefined, 1),
    ({ id, name, type, sales, discount }) => ({
      id,
      name,
      note: Number(type) === CouponType.COUPON_FIXED ? `无门槛-${discount}` : `${sales}-${discount}`,
    }),
  ),

  post: from(
    ({ pageNum, keywords }) => getPostLabelContent(pageNum, undefined, keywords),
    ({ articleId, name, icon }) => ({ id: articleId, name, picture: icon }),
  ),
  postLabels: from(
    ({ pageNum, keywords }) => getPostLabels(pageNum, keywords),
    ({ subjectId, name }) => ({ id: subjectId, name }),
  ),

  product: from(
    ({ pageNum, keywords, shopIds, role, ...query }) =>
      getProduct(pageNum, undefined, keywords, shopIds, ...tie(query), undefined, role),
    ({ id, name, pic, price, spuData }) => ({ id, name, picture: pic, price, note: attributes(spuData) }),
  ),
  /** What promoters keep in their showcase. */
  favoriteProduct: from(showcase, showcaseRow),
  shareProduct: from(({ pageNum, keywords }) => showcase({ pageNum, keywords }), showcaseRow),
  brand: from(
    ({ pageNum, keywords, memberId, role }) =>
      myBrands(pageNum, undefined, memberId, undefined, keywords, role || undefined),
    ({ brandId, name, logo }) => ({ id: brandId, name, picture: logo }),
  ),
  /** Brands that anybody may sell. */
  poolBrand: from(
    ({ pageNum, keywords }) => getBrands(pageNum, undefined, keywords),
    ({ brandId, name, logo }) => ({ id: brandId, name, picture: logo }),
  ),
  regionLib: from(
    ({ pageNum, keywords }) => regionLib(pageNum, keywords),
    ({ libId, name, icon }) => ({ id: libId, name, picture: icon }),
  ),

  service: from(
    ({ pageNum, keywords, ...query }) => serviceList(pageNum, undefined, keywords, ...tie(query)),
    ({ serviceId, serviceName, pic }) => ({ id: serviceId, name: serviceName, picture: pic }),
  ),
  skuService: from(
    async ({ serviceId, pageNum, keywords }) =>
      serviceId ? getServiceSku(serviceId, pageNum, undefined, keywords) : [],
    ({ skuId, skuData, spuData, pic, price }) => ({ id: skuId, name: skuData, note: spuData, picture: pic, price }),
  ),
  PRODUCT_SERVE_PROMISE: promises('PRODUCT_SERVE_PROMISE', 'business'),
  SERVICE_SERVE_PROMISE: promises('SERVICE_SERVE_PROMISE', 'workman'),

  shop: from(
    ({ pageNum, keywords, adminId, role, ...query }) =>
      myShops(pageNum, none, none, none, keywords, ...tie(query), none, adminId, role),
    shopRow,
  ),
  /** Those that can sell goods now. */
  sellingShop: from(
    ({ pageNum, keywords, role }) =>
      myShops(pageNum, none, none, none, keywords, none, none, none, 'isSaleable=1', none, role),
    shopRow,
  ),
  freight: from(
    ({ pageNum, keywords, memberId, ...query }) => getFreights(pageNum, undefined, keywords, ...tie(query), memberId),
    ({ id, name, fee }) => ({ id, name, note: `运费：${fee}` }),
  ),
  /** A seller's own sets of attributes. */
  specs: from(
    ({ pageNum, keywords }) => getAttributeCategory(pageNum, 80, undefined, keywords),
    ({ categoryId, name }) => ({ id: categoryId, name }),
  ),
  company: from(
    ({ pageNum, keywords, memberId, role }) =>
      myCompanys(pageNum, undefined, memberId, undefined, keywords, role || undefined),
    ({ qualiId, qualiName }) => ({ id: qualiId, name: qualiName }),
  ),
  user: from(
    ({ pageNum, keywords }) => myUsers(pageNum, undefined, undefined, keywords),
    ({ adminId, nickName, icon, typeCh }) => ({ id: adminId, name: nickName, picture: icon, note: typeCh }),
  ),
  /** The bases from which areas are served, known by the code of their region. */
  warehouse: from(
    ({ pageNum, keywords }) => getWarehouse(pageNum, keywords),
    ({ region, userName, userPhoto, name }) => ({ id: region, name: userName, picture: userPhoto, note: name }),
  ),
  fee: from(feeSelect, ({ value, name }) => ({ id: value, name })),
}

/**
 * Merges into the interface that the chooser declares, so the path must lead to that very module.
 */
declare module '../kit/choose/choices' {
  interface ChoiceLists {
    /**
     * Follows the table: a new entry is a valid kind at once, and a removed one fails to compile
     * wherever it is still asked for.
     */
    kind: keyof typeof kinds
  }
}
