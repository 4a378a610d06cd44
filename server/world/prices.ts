/** What a buyer pays for goods: the list price, a member's price, or one that a promoter shares the commission for. */
import { hasBegun } from './coupons'
import type { Goods, Sku } from './goods'
import type { Member } from './people'
import { promoterOf } from './roles'
import type { World } from './parts'

/** The part of the list price that members pay. */
export const vipRate = 0.95

export interface Price {
  /** All in cents. */
  price: number
  vipPrice: number
  /** What a promoter earns on one piece, less what he gives up. */
  commission: number
  kind: 'list' | 'vip' | 'promoter'
  until?: string
}

export function createPrices({ people, coupons }: World) {
  /** The discount on these goods that a promoter pays from his commission. */
  function promotion(goods: Goods, promoterId: number | undefined) {
    const promoter = promoterOf(people, promoterId)
    return (
      promoter &&
      coupons.issued.find(
        offer =>
          offer.role === 'seller' &&
          offer.memberId === promoter.id &&
          coupons.isOpen(offer) &&
          hasBegun(offer) &&
          (offer.scope.product === 'All' || offer.scope.product?.split(',').includes(String(goods.id))),
      )
    )
  }

  return (goods: Goods, sku: Sku, buyer?: Member, promoterId?: number): Price => {
    const commission = Math.round((sku.price * goods.commissionRate) / 100)
    const vipPrice = Math.round(sku.price * vipRate)
    const base = { vipPrice, commission }
    const offer = promotion(goods, promoterId)
    // A promoter gives up tenths of his commission, and the buyer pays so much less.
    const given = offer ? Math.round((commission * offer.discount) / 10) : 0
    const promoted = sku.price - given
    const isVip = buyer?.roles.includes('vip')
    if (promoted < (isVip ? vipPrice : sku.price))
      return { ...base, commission: commission - given, price: promoted, kind: 'promoter', until: offer!.validEndDate }
    return isVip ? { ...base, price: vipPrice, kind: 'vip' } : { ...base, price: sku.price, kind: 'list' }
  }
}
export type Prices = ReturnType<typeof createPrices>
