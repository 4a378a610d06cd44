/** Goods with their SKUs, the category tree, and how the mall finds and ranks them. */
import type { ProductSearch, SortType } from '../../src/types/goods'
import { type KeyValue, VerifyStatus } from '../../src/types/options'
import { Refused } from '../refused'
import { matches } from '../search'
import type { Attribute } from './attributeSets'
import { isPassed, type Audited } from './audits'
import { createShelf, inAudit } from './shelves'
import type { Member } from './people'
import type { Shop } from './shops'
import type { World } from './parts'

export interface Category {
  id: number
  name: string
  icon: string
  parent?: Category
  children: Category[]
  /** Attributes that each SKU in this category has to tell. */
  attributes?: Attribute[]
}

export interface Sku {
  id: number
  name: string
  /** What tells it from the other SKUs, and further attributes. */
  data: KeyValue[]
  extra: KeyValue[]
  /** Both in cents. */
  price: number
  cost: number
  pic: string
  stock: number
  sign: string
}

/** All that their form writes. */
export interface GoodsForm {
  shop: Shop
  category: Category
  name: string
  pic: string
  album: string[]
  details: string[]
  description: string
  brandId: number | undefined
  promiseIds: number[]
  skus: Sku[]
}
interface GoodsData extends GoodsForm {
  keywords: string
  /** Its seller wants it sold; whether buyers find it is up to its audit too. */
  onSale: boolean
  /** Offered to everybody, else only to buyers of the shop's district. */
  isPublic: boolean
  recommended: boolean
  libraryId?: number
  freightId?: number
  /** What a promoter earns, in per cent of the price. */
  commissionRate: number
  /** An outside warehouse delivers it, which has stock in some places only. */
  warehouse: boolean
  sold: number
  buyers: number
  buyersAgain: number
  views: number
  /** For how many days it has not been cheaper. */
  lowestDays: number
}
export type Goods = Audited & GoodsData

/** Goods that a member keeps. What a promoter keeps is his showcase, of which he pins and recommends some. */
export interface Favourite {
  id: number
  goodsId: number
  isTop: boolean
  isRecommended: boolean
}

/** What an outside warehouse has for a district: 0 nothing, 1 the goods, 2 it is buying them and takes orders. */
export const stockAt = ({ warehouse }: Goods, region = '') =>
  !warehouse || !region ? 1 : region === '430104' ? 0 : region.startsWith('43') ? 1 : 2

export function createGoods({
  ids,
  desks,
  notices,
  oversight: { mayChange },
  qualifications: { brands, runs },
}: World) {
  const categories: Category[] = []
  const shelf = createShelf<GoodsData>(ids, desks, notices, {
    type: 'PRODUCT',
    name: '商品',
    notice: 'PRODUCT_PUBLISH',
    role: () => 'business',
    mayChange,
    url: goods => `/packages/mall/goodsDetail/goodsDetail?id=${goods.id}`,
    title: ({ name }) => name,
    values: goods => [
      { key: '商品名称', value: goods.name },
      { key: '店铺', value: goods.shop.name },
      { key: '品牌', value: brandName(goods) ?? '' },
      { key: '图片', value: goods.pic },
    ],
  })
  const all = shelf.records
  brands.isUsedBy(({ id }) =>
    shelf.restingOn(({ brandId }) => brandId === id).map(({ name }) => ({ name: `商品「${name}」`, role: 'business' })),
  )
  const brandOf = (id?: number) => brands.find(id)
  const brandName = ({ brandId }: Pick<Goods, 'brandId'>) => brandOf(brandId)?.name
  const kept = new Map<number, Map<number, Favourite>>()
  /** By the ids of their goods, the oldest first. */
  const favourites = (memberId: number) => kept.get(memberId) ?? kept.set(memberId, new Map()).get(memberId)!

  /** The SKU with which the page of some goods opens, and for which their cards speak. */
  const firstSku = ({ skus }: Goods) => skus.find(({ stock }) => stock > 0) ?? skus.at(0)
  /** All of them, that one first. */
  function cardSkus(goods: Goods) {
    const first = firstSku(goods)
    return goods.skus.toSorted((one, other) => Number(other === first) - Number(one === first))
  }
  /** 0 while there is no SKU. */
  const price = (goods: Goods) => firstSku(goods)?.price ?? 0
  const orders: Partial<Record<SortType | 'HOT', (one: Goods, other: Goods) => number>> = {
    SALE: (one, other) => other.sold - one.sold,
    HOT: (one, other) => other.sold - one.sold,
    NEW: (one, other) => +other.createTime - +one.createTime,
    PRICEUP: (one, other) => price(one) - price(other),
    PRICEDOWN: (one, other) => price(other) - price(one),
  }

  /** What keeps goods out of the mall, whatever their seller wants. */
  function obstacle(goods: Goods) {
    const { shop, brandId, skus } = goods
    const { verifyStatus } = inAudit(goods)
    if (verifyStatus === VerifyStatus.VERIFY_PENDING) return '商品审核中，通过后自动上架'
    if (verifyStatus !== VerifyStatus.VERIFY_PASSED) return '商品未通过审核，请修改后重新提交'
    if (!isPassed(shop)) return '店铺审核通过后才能上架'
    if (!runs(shop)) return '店铺已停止营业'
    const brand = brandOf(brandId)
    if (brand?.barred)
      return inAudit(brand).verifyStatus === VerifyStatus.VERIFY_PENDING
        ? '品牌审核中，通过后恢复销售'
        : '品牌未通过审核，请修改品牌后重新提交'
    return skus.length ? undefined : '请先添加商品规格'
  }
  /** Buyers find it. */
  const isSaleable = (goods: Goods) => goods.onSale && !obstacle(goods)
  const sorted = (rows: Goods[], order?: string) => {
    const compare = orders[order as SortType]
    return compare ? rows.toSorted(compare) : rows
  }
  const isOfferedIn = ({ isPublic, shop }: Goods, region: string) => isPublic || shop.region === region
  /** What can be bought, for buyers in general or those of a district. */
  const forSale = (region = '') => all.filter(goods => isSaleable(goods) && isOfferedIn(goods, region))
  const rank = (goods: Goods, among: Goods[]) => 1 + among.filter(other => other.sold > goods.sold).length

  return {
    ...shelf,
    remove(member: Member, id: number) {
      const goods = shelf.own(member, id)
      // Carts that hold it see that it is gone.
      goods.onSale = false
      all.splice(all.indexOf(goods), 1)
    },
    putOn(goods: Goods) {
      const reason = obstacle(goods)
      if (reason) throw new Refused(reason)
      goods.onSale = true
    },
    categories,
    brandName,
    isSaleable,
    firstSku,
    cardSkus,
    price,
    sorted,
    /** What a barcode belongs to. */
    findBySign: (sign: string) => all.find(({ skus }) => skus.some(sku => sku.sign === sign)),
    in: (shop: Shop) => all.filter(goods => goods.shop === shop),
    category: (id: number) =>
      categories.flatMap(category => [category, ...category.children]).find(category => category.id === id),
    sku(id: number) {
      for (const goods of all) {
        const sku = goods.skus.find(sku => sku.id === id)
        if (sku) return { goods, sku }
      }
    },
    forSale,
    search({ keywords, category, shopId, libId, region, position, sortType, hotSearch }: ProductSearch) {
      const place = position || region || ''
      const rows = all.filter(
        goods =>
          isSaleable(goods) &&
          (!!shopId || isOfferedIn(goods, place)) &&
          (!shopId || goods.shop.id === Number(shopId)) &&
          (!libId || goods.libraryId === Number(libId)) &&
          (!category || goods.category.id === Number(category) || goods.category.parent?.id === Number(category)) &&
          (!keywords ||
            matches(
              keywords,
              goods.name,
              goods.keywords,
              goods.category.name,
              goods.category.parent?.name,
              goods.shop.name,
              brandName(goods),
            )),
      )
      // What bears the name comes before what only lies in a category, or in a shop, of that name.
      const named = (goods: Goods) => Number(matches(keywords ?? '', goods.name))
      rows.sort((one, other) => named(other) - named(one))
      return sorted(rows, Number(hotSearch) === 1 ? 'HOT' : sortType)
    },
    /** The place among all goods on sale and among those of the same kind, by how much was sold. */
    ranks(goods: Goods) {
      const rivals = forSale()
      const alike = rivals.filter(({ category }) => category === goods.category)
      return { all: rank(goods, rivals), kind: rank(goods, alike) }
    },
    favourites,
    keep(memberId: number, goodsId: number) {
      const own = favourites(memberId)
      if (!own.has(goodsId)) own.set(goodsId, { id: ids.next(), goodsId, isTop: false, isRecommended: false })
    },
  }
}
export type GoodsShelf = ReturnType<typeof createGoods>
