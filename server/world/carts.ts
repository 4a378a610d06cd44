/** What members have put into their carts. */
import { Refused, found, without } from '../refused'
import type { Goods, Sku } from './goods'
import { promoterOf } from './roles'
import type { World } from './parts'

export interface CartLine {
  id: number
  memberId: number
  goods: Goods
  sku: Sku
  quantity: number
  /** The promoter through whom the buyer came, always by his id as a promoter. */
  promoterId?: number
  /** In cents, when the line was added. */
  priceThen: number
  /** It was put in to be ordered at once, beside what of the same lies in the cart. */
  isAtOnce?: boolean
}

interface Wanted {
  goodsId: number
  skuId: number
  quantity: number
  /** Any id of who has recommended it. */
  promoterId?: number
  isAtOnce?: boolean
}

export function createCarts({ ids, people, goods: shelf }: World) {
  let lines: CartLine[] = []

  /** Goods and SKU as they can be put into a cart now. */
  function available(goodsId: number, skuId: number, quantity: number) {
    const goods = shelf.byId(goodsId)
    const sku = found(
      goods.skus.find(({ id }) => id === skuId),
      '商品规格',
    )
    if (!shelf.isSaleable(goods)) throw new Refused('商品已下架')
    if (!Number.isInteger(quantity) || quantity < 1) throw new Refused('购买数量不正确')
    if (quantity > sku.stock) throw new Refused(sku.stock ? `库存不足，仅剩${sku.stock}件` : '商品无货')
    return { goods, sku }
  }

  const put = (memberId: number, goods: Goods, sku: Sku, quantity: number, promoterId?: number) => {
    const line = { id: ids.next(), memberId, goods, sku, quantity, promoterId, priceThen: sku.price }
    lines.unshift(line)
    return line
  }

  const isSame = (one: Pick<CartLine, 'memberId' | 'sku' | 'promoterId'>, other: CartLine) =>
    one.memberId === other.memberId && one.sku === other.sku && one.promoterId === other.promoterId
  /** What is ordered at once doesn't show beside what of the same lies in the cart. */
  const isBeside = (line: CartLine, other: CartLine) => !!line.isAtOnce && !other.isAtOnce && isSame(line, other)

  /** Puts in all of them, or none where one cannot be bought; what lies there already is counted up. */
  function addAll(memberId: number, wanted: Wanted[]) {
    const chosen = wanted.map(({ goodsId, skuId, quantity, promoterId: id, isAtOnce = false }) => {
      const { goods, sku } = available(goodsId, skuId, quantity)
      const promoterId = promoterOf(people, id)?.roleIds.sellerId
      const same = lines.filter(line => isSame({ memberId, sku, promoterId }, line))
      const there = same.find(line => !!line.isAtOnce === isAtOnce) ?? (isAtOnce ? undefined : same[0])
      const total = isAtOnce || !there ? quantity : there.quantity + quantity
      available(goodsId, skuId, total)
      return { there, goods, sku, total, promoterId, isAtOnce }
    })
    return chosen.map(({ there, goods, sku, total: quantity, promoterId, isAtOnce }) => {
      const line = there ?? put(memberId, goods, sku, quantity, promoterId)
      lines = [line, ...lines.filter(other => other !== line)]
      return Object.assign(line, { quantity, isAtOnce })
    })
  }

  return {
    /** Newest first. */
    of: (memberId: number) =>
      lines.filter(line => line.memberId === memberId && !lines.some(other => isBeside(line, other))),
    /** Puts a line in as it is, on sale or not. */
    put,
    add: (memberId: number, wanted: Wanted) => addAll(memberId, [wanted])[0],
    addAll,
    /** The member's own lines with these ids, in their order; refuses when one is missing. */
    pick: (memberId: number, cartIds: number[]) =>
      [...new Set(cartIds)].map(id =>
        found(
          lines.find(line => line.id === id && line.memberId === memberId),
          '购物车商品',
        ),
      ),
    change(line: CartLine, skuId: number, quantity: number) {
      const { sku } = available(line.goods.id, skuId, quantity)
      Object.assign(line, { sku, quantity, priceThen: sku === line.sku ? line.priceThen : sku.price })
    },
    remove(memberId: number, cartIds: number[]) {
      const gone = lines.filter(line => line.memberId === memberId && cartIds.includes(line.id))
      lines = without(lines, line => gone.some(other => line === other || isBeside(line, other)), '购物车商品')
    },
  }
}
export type Carts = ReturnType<typeof createCarts>
