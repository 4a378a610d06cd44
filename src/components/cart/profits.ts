import { computed, reactive, ref, watch } from 'vue'
import { getShareProfits } from '../../api/cart'
import { payload } from '../../core/outcome'
import type { ShareProfits } from '../../types/cart'
import type { Cart } from './cart'

/** What the chosen lines, or all that can be while none is, save a new VIP member and earn a promoter who shares them. */
export function useProfits(cart: Cart) {
  const profits = ref<ShareProfits>()
  const lines = computed(() => (cart.selectedGoods.length ? cart.selectedGoods : cart.choosable))
  let latest = 0

  watch(
    [
      () => cart.managing,
      () => cart.list.rows,
      () => lines.value.map(({ cartId, saved }) => `${cartId} ${saved}`).join(),
    ],
    async () => {
      // Lines that are loaded anew may have been bought in the meantime: those that come are asked for.
      if (!cart.offers.profit || !lines.value.length || cart.managing || cart.list.loading) return
      const turn = ++latest
      const answer = await payload(getShareProfits(lines.value.map(({ cartId }) => cartId).join()))
      if (turn === latest) profits.value = answer
    },
  )

  return reactive({
    vipProfit: computed(() => profits.value?.vipProfit ?? 0),
    shareList: computed(() =>
      cart.selectedGoods.flatMap(({ cartId, product, skuName }) =>
        (profits.value?.items ?? [])
          .filter(item => item.cartId === cartId)
          .map(item => ({ ...item, productName: product.productName, skuName })),
      ),
    ),
  })
}
export type Profits = ReturnType<typeof useProfits>
