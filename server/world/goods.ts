/** Goods with their SKUs, the category tree, and how the mall finds and ranks them. */
import type { ProductSearch, SortType } from '../../src/types/goods'
import { type KeyValue, VerifyStatus } from '../../src/types/options'
import { cents } from '../format'
import { matches } from '../search'
import { seeded } from '../random'
import type { Ids } from '../ids'
import { createShelf, type Audited, type AuditDesks } from './audits'
import { goodsTable } from './goodsTable'
import type { Notices } from './notices'
import { pictureNamed } from './pictures'
import type { Qualifications } from './qualifications'
import type { Shop, Shops } from './shops'

export interface Category {
  id: number
  name: string
  icon: string
  parent?: Category
  children: Category[]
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

interface GoodsData {
  shop: Shop
  category: Category
  name: string
  pic: string
  album: string[]
  details: string[]
  keywords: string
  description: string
  brandId?: number
  skus: Sku[]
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

const day = 86400000
const sellingLines = ['当季热卖', '产地直发 新鲜到家', '老顾客回购多', '限时尝鲜价', '店长推荐', '']

/** "颜色: 白色 黑色; 尺码: M L*1.2" as dimensions with their values and price factors. */
const readChoices = (text: string) =>
  text.split(';').map(dimension => {
    const [name, values] = dimension.split(':')
    const choices = values.trim().split(/ +(?=\S)/)
    return {
      name: name.trim(),
      values: choices.map(choice => choice.split('*')).map(([value, factor = '1']) => ({ value, factor: +factor })),
    }
  })

export function createGoods(
  ids: Ids,
  shops: Shops,
  desks: AuditDesks,
  notices: Notices,
  { brands, promises, promisesOf }: Qualifications,
) {
  const random = seeded(23)
  const categories: Category[] = []
  const shelf = createShelf<GoodsData>(ids, desks, notices, {
    type: 'PRODUCT',
    name: '商品',
    notice: 'PRODUCT_PUBLISH',
    url: goods => `/packages/mall/goodsDetail/goodsDetail?id=${goods.id}`,
    values: goods => [
      { key: '商品名称', value: goods.name },
      { key: '店铺', value: goods.shop.name },
      { key: '图片', value: goods.pic },
    ],
  })
  const all = shelf.records
  const favourites = new Map<number, Set<number>>()
  const samplePromises = promises.records
    .filter(({ type, verifyStatus, status }) => type === 'PRODUCT_SERVE_PROMISE' && verifyStatus === 1 && status)
    // Nobody promises the same thing twice.
    .filter(({ describe }, index, all) => all.findIndex(other => other.describe === describe) === index)

  function sampleSkus(choices: ReturnType<typeof readChoices>, price: number, pic: string): Sku[] {
    const key = choices.map(({ name }) => name).join('+')
    const combinations = choices.reduce<{ values: string[]; factor: number }[]>(
      (built, { values }) =>
        built.flatMap(one =>
          values.map(({ value, factor }) => ({ values: [...one.values, value], factor: one.factor * factor })),
        ),
      [{ values: [], factor: 1 }],
    )
    return combinations.map(({ values, factor }) => {
      const id = ids.next()
      const cost = Math.round(price * factor)
      return {
        id,
        name: values.join('/'),
        data: values.map(value => ({ key, value })),
        extra: [{ key: '产地', value: '湖南' }],
        price: cost,
        cost: Math.round(cost * 0.6),
        pic,
        stock: random.between(0, 9) ? random.between(5, 300) : 0,
        sign: `ST${id}`,
      }
    })
  }

  let top: Category | undefined
  let group: Category | undefined
  let choices: ReturnType<typeof readChoices> = []
  let groupId = 500
  for (const line of goodsTable.split('\n').filter(Boolean)) {
    const [mark, first, ...rest] = line.split(' ')
    if (mark === '#') {
      top = { id: Number(first), name: rest[0], icon: '', children: [] }
      categories.push(top)
    } else if (mark === '##') {
      group = { id: ++groupId, name: first, icon: '', parent: top, children: [] }
      top!.children.push(group)
      choices = readChoices(line.split('|')[1])
    } else {
      const pic = pictureNamed(`goods/${mark}`)
      top!.icon ||= pic
      group!.icon ||= pic
      for (const name of rest.join(' ').split(' / ')) {
        const number = all.length
        const sellers = shops.byGroup.get(group!.name)!
        const shop = number % 2 ? sellers[0] : sellers[1 + ((number / 2) % (sellers.length - 1))]
        const id = ids.next()
        if (!shop.categoryIds.includes(group!.id)) shop.categoryIds.push(group!.id)
        promisesOf.set(
          `PRODUCT:${id}`,
          samplePromises.filter((_, index) => (number + index) % 3).map(promise => promise.id),
        )
        const sold = random.between(20, 9000)
        all.push({
          id,
          memberId: shop.memberId,
          verifyStatus:
            number % 41 === 16
              ? VerifyStatus.VERIFY_FAILED
              : number % 41 === 33
                ? VerifyStatus.VERIFY_PENDING
                : VerifyStatus.VERIFY_PASSED,
          rejectDescribe: number % 41 === 16 ? '主图不清晰，请重新上传' : '',
          createTime: new Date(Date.now() - random.between(1, 300) * day),
          shop,
          category: group!,
          name,
          pic,
          album: [pic, shop.photo],
          details: [pic, shop.photo],
          keywords: random.pick(sellingLines),
          description: `${name}，${shop.tag}，支持本地配送。`,
          brandId: shop.brandIds[0],
          skus: sampleSkus(choices, cents(first), pic),
          onSale: number % 17 !== 16,
          isPublic: number % 31 !== 30,
          recommended: number % 4 === 0,
          commissionRate: number % 6 ? random.between(3, 15) : 0,
          warehouse: number % 12 === 5,
          sold,
          buyers: Math.round(sold * 0.8),
          buyersAgain: Math.round(sold * 0.15),
          views: sold * random.between(5, 30),
          lowestDays: random.between(7, 420),
        })
      }
    }
  }
  for (const [index, goods] of all.entries()) {
    if (index % 29 === 28) goods.skus.forEach(sku => (sku.stock = 0))
    else if (goods.skus.every(sku => !sku.stock)) goods.skus[0].stock = 12
  }
  // Mixed, as the mall shows them when nothing else orders them.
  all.sort((one, other) => ((one.id * 7919) % 1009) - ((other.id * 7919) % 1009))

  const groups = categories.flatMap(category => category.children)
  /** The lowest; 0 while there is no SKU. */
  const price = ({ skus }: Goods) => (skus.length ? Math.min(...skus.map(sku => sku.price)) : 0)
  const orders: Partial<Record<SortType | 'HOT', (one: Goods, other: Goods) => number>> = {
    SALE: (one, other) => other.sold - one.sold,
    HOT: (one, other) => other.sold - one.sold,
    NEW: (one, other) => +other.createTime - +one.createTime,
    PRICEUP: (one, other) => price(one) - price(other),
    PRICEDOWN: (one, other) => price(other) - price(one),
  }

  /** Passed and on sale in a shop that has passed. */
  const isSaleable = (goods: Goods) =>
    goods.onSale &&
    goods.verifyStatus === VerifyStatus.VERIFY_PASSED &&
    goods.shop.verifyStatus === VerifyStatus.VERIFY_PASSED &&
    goods.skus.length > 0
  const sorted = (rows: Goods[], order?: string) => {
    const compare = orders[order as SortType]
    return compare ? rows.toSorted(compare) : rows
  }
  /** What can be bought, for buyers in general or those of a district. */
  const forSale = (region = '') =>
    all.filter(goods => isSaleable(goods) && (goods.isPublic || goods.shop.region === region))
  const rank = (goods: Goods, among: Goods[]) => 1 + among.filter(other => other.sold > goods.sold).length

  const brandName = ({ brandId }: Goods) => brands.records.find(brand => brand.id === brandId)?.name

  return {
    ...shelf,
    categories,
    brandName,
    isSaleable,
    price,
    sorted,
    byId: (id: number) => all.find(goods => goods.id === id),
    in: (shop: Shop) => all.filter(goods => goods.shop === shop),
    category: (id: number) => [...categories, ...groups].find(category => category.id === id),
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
          (goods.isPublic || !!shopId || goods.shop.region === place) &&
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
    favourites: (memberId: number) => favourites.get(memberId) ?? favourites.set(memberId, new Set()).get(memberId)!,
  }
}
export type GoodsShelf = ReturnType<typeof createGoods>
