import type { Ref } from 'vue'
import { updateCart } from '../../api/cart'
import { answer } from '../../core/outcome'
import { toast } from '../../platform/prompts'
import type { Line } from './lines'

/** More than this is not put in by hand, unless it lay in the cart already. */
const mostByHand = 50
export const most = ({ sku, saved }: Line) => Math.min(sku.stock, Math.max(saved, mostByHand))

/** Quantities change on the screen at once, and on the server when the taps have paused. */
export function useQuantities(lines: Ref<Line[]>, askAgain: () => Promise<unknown>) {
  let timer = 0
  let saving = Promise.resolve(true)

  /** The field reports whatever is being typed, which need not be a number yet. */
  function setQuantity(line: Line, quantity: number | string) {
    const count = Number(quantity)
    if (!line.isSaleable || !Number.isInteger(count) || count < 1 || count > most(line)) return
    // The field lowers by itself what is no longer in stock.
    if (line.quantity > line.sku.stock) toast(`${line.product.productName}仅剩${line.sku.stock}件`)
    line.quantity = count
    clearTimeout(timer)
    timer = window.setTimeout(save, 400)
  }

  /** Saves what has changed, one line after the other; false when the server refused some of it. */
  const save = () => (saving = saving.then(saveChanged))
  async function saveChanged() {
    clearTimeout(timer)
    let accepted = true
    let lost = false
    for (const line of lines.value.filter(({ quantity, saved }) => quantity !== saved)) {
      const { cartId, product, sku, quantity } = line
      const reply = await answer(updateCart({ cartId, productId: product.productId, skuId: sku.skuId, quantity }))
      if (Number(reply) > 0) {
        line.saved = quantity
      } else {
        line.quantity = line.saved
        accepted = false
        lost ||= reply === undefined
      }
    }
    // What became of a change without an answer, only the server knows.
    if (lost) await askAgain()
    return accepted
  }

  return { setQuantity, save }
}
