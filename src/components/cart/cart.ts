/** A cart: which of its lines are chosen, what they come to, and what can be done with them. */
import { computed, reactive, ref } from 'vue'
import { deleteCart } from '../../api/cart'
import { useNavigation } from '../../core/navigation'
import { done, useBusy } from '../../core/outcome'
import { useLive, usePage } from '../../core/page'
import { toast } from '../../platform/prompts'
import { showConfirmModal } from '../../kit/sheets/modal'
import { useUserStore } from '../../store/user'
import { cents, yuan } from '../../utils/money'
import { check, isForSale, useLines, type Line, type ShopLines } from './lines'
import { useQuantities } from './quantities'

/** What sets one cart apart from another. */
export interface CartOffers {
  /** Stands over a line that is off sale. */
  offSale: string
  /** Lines of shops that don't sell at the moment are only there to be deleted. */
  saleCheck?: boolean
  /** Prices are this user's own, not those of the list. */
  userPrice?: boolean
  /** Says what a membership would save, and a promoter earn. */
  profit?: boolean
  skuChange?: boolean
  /** Promoters share the chosen lines. */
  share?: boolean
  recommendations?: boolean
  coupons?: boolean
  /** Lines lead to their goods and their shop. */
  links?: boolean
}

export const idsOf = (lines: Line[]) => lines.map(({ cartId }) => cartId).join()

export function useCart(offers: CartOffers) {
  const user = useUserStore()
  const { run } = useBusy()
  const { route } = useNavigation()
  const { list, lines } = useLines(offers)
  const { setQuantity, save } = useQuantities(lines, list.reload)

  const selectedGoods = computed(() => lines.value.filter(({ checked }) => checked))
  const total = (price: (line: Line) => number) =>
    yuan(selectedGoods.value.reduce((sum, line) => sum + cents(price(line)) * line.quantity, 0))

  /** Lines are managed to be deleted, and otherwise to be bought. */
  const managing = ref(false)
  function manage(on: boolean) {
    managing.value = on
    if (!on) check(lines.value, false)
  }

  const sells = ({ shopIsSaleAble }: ShopLines) => shopIsSaleAble !== false
  function choose(shop: ShopLines, some: Line[], checked: boolean) {
    if (managing.value || sells(shop)) return check(some, checked)
    check(shop.items, false)
    toast(shop.reason)
  }
  /** What is off sale is only cleared out as a whole; what is sold out can be ticked to be deleted. */
  const canChoose = (line: Line) => (managing.value ? line.isSaleable : isForSale(line))
  const choosable = computed(() => list.rows.filter(sells).flatMap(({ items }) => items.filter(canChoose)))
  const chooseAll = (checked: boolean) => check(choosable.value, checked)
  /** Whether there are chosen lines; says so when there are none. */
  function hasChosen() {
    if (!selectedGoods.value.length) toast('至少选择一个商品')
    return selectedGoods.value.length > 0
  }

  async function load() {
    await save()
    // Other pages show how much lies in the cart.
    await Promise.all([list.reload(), user.getUserStatistic()])
    check(
      lines.value.filter(line => !canChoose(line)),
      false,
    )
  }
  let loading: Promise<void> | undefined
  const refresh = () => (loading ??= load().finally(() => (loading = undefined)))
  // The other phone fills it too, and goods sell out.
  useLive()
  usePage({
    init: refresh,
    onHide: save,
    onUnload: save,
  })

  async function remove(some: Line[], question: string) {
    if (!(await showConfirmModal({ title: '注意', content: question }))) return
    await run(async () => {
      const ids = some.map(({ cartId }) => cartId)
      const areGone = () =>
        list.reload().then(() => !list.failed && !lines.value.some(({ cartId }) => ids.includes(cartId)))
      // The other phone may have been quicker.
      if (!(await done(deleteCart(ids), areGone))) return list.reload()
      await load()
      manage(false)
    })
  }

  return reactive({
    offers,
    list,
    lines,
    choosable,
    selectedGoods,
    /** Everything that can be is ticked, though other lines may be left. */
    allChecked: computed(() => choosable.value.length > 0 && choosable.value.every(({ checked }) => checked)),
    othersLeft: computed(() => lines.value.some(({ checked }) => !checked)),
    totalPrice: computed(() => total(({ sku }) => sku.price)),
    totalNewPrice: computed(() => total(({ sku, newPrice }) => newPrice ?? sku.price)),
    managing,
    manage,
    canChoose,
    choose,
    chooseAll,
    hasChosen,
    setQuantity,
    save,
    load,
    /** The order is made of what the server knows, so all quantities must have got there. */
    settle: () =>
      run(async () => {
        if (!hasChosen() || !(await save())) return
        await route({ url: '/packages/mall/orderConfirm/orderConfirm', params: { ids: idsOf(selectedGoods.value) } })
      }),
    removeChosen: () => void (hasChosen() && remove(selectedGoods.value, '确认删除?')),
    removeInvalid() {
      const invalid = lines.value.filter(({ isSaleable }) => !isSaleable)
      if (invalid.length) void remove(invalid, '确认删除失效商品?')
      else toast('没有失效商品')
    },
  })
}
export type Cart = ReturnType<typeof useCart>
