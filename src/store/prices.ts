/**
 * What the user himself pays. Prices that are asked for at the same moment, as for the cards of a page, go in one call.
 */
import { productUserPrice } from '../api/mall'
import { payload } from '../core/outcome'
import type { UserPrice } from '../types/goods'

interface Wanted {
  productId: number
  /** Without one any SKU stands for the goods. */
  skuId?: number
  /** The promoter through whom the user came. */
  sellerId?: number
}
/** Null: the server knows none, so the list price holds. Undefined: it has not answered. */
type Known = UserPrice | null | undefined
type Asked = Wanted & { tell: (price: Known) => void }
// eslint-disable-next-line no-restricted-syntax -- sent before anything else happens
let asked: Asked[] = []

export const userPrice = (wanted: Wanted) =>
  new Promise<Known>(tell => {
    if (!asked.length) queueMicrotask(send)
    asked.push({ ...wanted, tell })
  })

function send() {
  const all = asked
  asked = []
  for (const sellerId of new Set(all.map(one => one.sellerId)))
    void askTogether(
      all.filter(one => one.sellerId === sellerId),
      sellerId,
    )
}

async function askTogether(all: Asked[], sellerId?: number) {
  if (all.length === 1) return askAlone(all[0])
  const ids = new Set(all.map(({ productId }) => productId))
  const prices = await payload(productUserPrice(undefined, [...ids].join(), undefined, sellerId))
  for (const one of all) {
    const price = prices?.find(
      ({ productId, skuId }) => productId === one.productId && (!one.skuId || skuId === one.skuId),
    )
    // The answer speaks of one SKU for each of the goods, which need not be the one that is wanted.
    if (price || !prices) one.tell(price)
    else void askAlone(one)
  }
}

async function askAlone({ productId, skuId, sellerId, tell }: Asked) {
  const prices = await payload(productUserPrice(productId, undefined, skuId, sellerId))
  tell(prices && (prices[0] ?? null))
}
