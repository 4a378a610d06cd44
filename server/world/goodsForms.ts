/** What the forms of goods and of their SKUs tell. */
import type { ProductForm, ProductSku } from '../../src/types/goods'
import { typedAmount } from '../amounts'
import { idList, textList } from '../lists'
import { Refused, found } from '../refused'
import { keyValues } from '../shapes'
import type { Goods, GoodsForm, Sku } from './goods'
import type { World } from './parts'
import type { Shop } from './shops'

/**
 * Reads one SKU and returns a fresh record without writing to `old`. The first check that fails
 * throws.
 */
export function readSku({ ids }: World, given: Partial<ProductSku>, old?: Sku): Sku {
  const [price, cost] = [typedAmount(given.price ?? 0, '价格'), typedAmount(given.costPrice ?? 0, '成本价')]
  // A stock that nobody touched is not sent: what was sold meanwhile stays sold.
  const isKept = !!old && given.stock === undefined
  // For a new SKU without a stock this gives NaN, which the whole-number check below refuses.
  const stock = isKept ? old.stock : Number(given.stock)
  const data = keyValues(given.skuData)
  if (!data.length) throw new Refused('请配置商品规格')
  // Written as `!(price > 0)` so that NaN is refused too, which `price <= 0` would let pass.
  if (!(price > 0) || !(cost > 0)) throw new Refused('价格必须大于0')
  if (cost > price) throw new Refused('销售价必须大于等于成本价')
  // A typed stock runs from 1 to 1,000,000. A kept one skips this, since it may have sold down to
  // 0.
  if (!isKept && (!Number.isInteger(stock) || stock <= 0 || stock > 1_000_000))
    throw new Refused('库存必须是大于0的正整数')
  if (!given.pic) throw new Refused('请上传图片')
  // Drawn only after the checks, so a refused SKU uses up no id; an old one keeps its id and so
  // its sign.
  const id = old?.id ?? ids.next()
  const name = data.map(({ value }) => value).join('/')
  return {
    id,
    name,
    data,
    extra: keyValues(given.spuData),
    price,
    cost,
    stock,
    pic: String(given.pic),
    sign: `ST${id}`,
  }
}

/** Buyers choose a SKU by its name. */
export function checkDistinct(skus: Sku[]) {
  // A set drops repeats: three SKUs with two different names give 2 < 3 and are refused.
  if (new Set(skus.map(({ name }) => name)).size < skus.length) throw new Refused('已有相同的商品规格')
}

export function readGoods(world: World, form: ProductForm, shop: Shop, old?: Goods): GoodsForm {
  const [album, details] = [textList(form.albumPics), textList(form.detailHtml)]
  if (!album.length || !details.length || !String(form.productName ?? '').trim()) throw new Refused('请完善商品信息')
  const { brands } = world.qualifications
  const isBrand = ({ id, memberId }: { id: number; memberId: number }) =>
    id === Number(form.brandId) && memberId === shop.memberId
  const brand = form.brandId ? found(brands.records.find(isBrand), '品牌') : undefined
  // With `old` its SKUs are taken over as they are, and those in the form are not read.
  const skus = old?.skus ?? (form.skus ?? []).map(sku => readSku(world, sku))
  if (!old && !skus.length) throw new Refused('请配置商品规格')
  checkDistinct(skus)
  return {
    shop,
    category: found(world.goods.category(Number(form.categoryId)), '分类'),
    name: String(form.productName).trim().slice(0, 50),
    description: String(form.description ?? '').slice(0, 200),
    pic: album[0],
    album,
    details,
    brandId: brand?.id,
    promiseIds: idList(form.serviceIds),
    skus,
  }
}
