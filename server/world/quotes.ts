/** What goods cost a buyer who has them sent somewhere: prices, coupons and freight, each shop by itself. */
import { sum } from '../sums'
import type { CartLine } from './carts'
import type { Goods } from './goods'
import type { World } from './parts'
import type { Member } from './people'

export type Wanted = Pick<CartLine, 'goods' | 'sku' | 'quantity' | 'promoterId'>
/** Some goods and what they cost; amounts in cents, for the whole quantity. */
export interface QuotedLine extends Wanted {
  /** At the list price, of which members, promoters and coupons take something off. */
  total: number
  vip: number
  promoted: number
  coupon: number
  pay: number
  commission: number
  /** What its delivery costs by itself. */
  freight: number
}

/** What delivery costs: the most that one of these goods asks for. */
export const freightOf = (lines: Pick<QuotedLine, 'freight'>[]) => Math.max(0, ...lines.map(({ freight }) => freight))

export function createQuotes({ prices, freights, coupons }: World) {
  /** What delivery to a district costs for these goods alone, in cents. */
  function freightTo(region: string | undefined, { freightId }: Goods) {
    const freight = freights.find(freightId)
    return freight?.regions.includes(region ?? '') ? freight.fee * 100 : 0
  }

  /** What these lines cost a buyer who has them sent to a district. */
  function quote(buyer: Member, wanted: Wanted[], region: string | undefined, couponIds: number[]) {
    const priced = wanted.map(line => ({ ...line, ...prices(line.goods, line.sku, buyer, line.promoterId) }))
    const couponLines = priced.map(({ goods, price, quantity }) => ({
      productId: goods.id,
      shopId: goods.shop.id,
      ownerId: goods.shop.memberId,
      amount: price * quantity,
    }))
    const parts = coupons.discount(buyer, couponIds, couponLines)
    const lines = priced.map(({ goods, sku, quantity, promoterId, price, kind, commission }, place): QuotedLine => {
      const saving = (sku.price - price) * quantity
      return {
        goods,
        sku,
        quantity,
        promoterId,
        total: sku.price * quantity,
        vip: kind === 'vip' ? saving : 0,
        promoted: kind === 'promoter' ? saving : 0,
        coupon: parts[place],
        pay: price * quantity - parts[place],
        commission: promoterId ? commission * quantity : 0,
        freight: freightTo(region, goods),
      }
    })
    const groups = [...new Set(lines.map(({ goods }) => goods.shop))].map(shop => {
      const own = lines.filter(({ goods }) => goods.shop === shop)
      const freight = freightOf(own)
      return { shop, lines: own, freight, pay: sum(own, ({ pay }) => pay) + freight }
    })
    return { groups, lines, couponLines }
  }

  return { freightTo, quote }
}
export type Quotes = ReturnType<typeof createQuotes>
