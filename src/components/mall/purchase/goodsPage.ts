import { ref } from 'vue'
import { goodsDetail, shopIssaleable } from '../../../api/mall'
import { answer, payload } from '../../../core/outcome'
import { usePage } from '../../../core/page'
import { Refusal } from '../../../core/request'
import { login } from '../../../store/user'
import type { Product } from '../../../types/goods'
import { useGoodsPurchase, type PurchaseOptions } from './purchase'

/** The goods item that a page is about, loaded once, and its purchase. */
export function useGoodsPage(productId: number, options?: PurchaseOptions) {
  const goods = ref<Product & { shopIssaleable?: boolean; reason?: string }>()
  const failed = ref(false)
  /** Why it can't be seen now, though orders and messages still lead here: its shop has taken it away, or changes it. */
  const gone = ref<string>()
  const purchase = useGoodsPurchase(options)

  async function load() {
    failed.value = false
    const reply = await answer(goodsDetail(productId))
    const found = reply instanceof Refusal ? undefined : reply
    gone.value = reply instanceof Refusal && reply.code === 404 ? reply.message : undefined
    goods.value = found ?? goods.value
    failed.value = !goods.value
    if (!goods.value || !found) return
    purchase.choose(goods.value)
    if (!login()) return
    const state = await payload(shopIssaleable(goods.value.shop?.shopId))
    // Without an answer the order's own page will tell.
    Object.assign(goods.value, { shopIssaleable: state?.isSaleAble ?? true, reason: state?.reason })
  }
  usePage({ init: load })

  return { goods, failed, gone, purchase, load }
}
