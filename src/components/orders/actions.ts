/** What a buyer can do with an order, on its card in a list as on its own page. */
import { reactive, ref } from 'vue'
import { cartAddBatch, cartList } from '../../api/cart'
import { buyAgain, cancelOrder, confirmOrder, deleteOrder, userOrderDetail, userOrderList } from '../../api/orders'
import { useNavigation } from '../../core/navigation'
import { accepted, payload, useBusy } from '../../core/outcome'
import type { Reply } from '../../core/request'
import { showConfirmModal } from '../../kit/sheets/modal'
import { usePayment } from '../../store/payment'
import type { CartLine } from '../../types/cart'
import {
  MallOrderStatus,
  OrderListFilter,
  type BuyAgainLine,
  type BuyAgainReply,
  type MallOrder,
} from '../../types/orders'

/** Some goods of a past order are sold out: `toast-popup` asks what to do. */
export interface SoldOut extends Pick<MallOrder, 'adminId' | 'shopId'> {
  noSaleCounts: BuyAgainReply['noSaleCounts']
  list: BuyAgainLine[]
  /** What can still be bought. */
  addCarList: CartLine[]
}

/** How many pieces of these goods lie in the cart. */
async function inCart(lines: CartLine[]) {
  const groups = await payload(cartList())
  const isMeant = (skuId: number) => lines.some(line => line.skuId === skuId)
  return groups
    ?.flatMap(({ items }) => items)
    .reduce((sum, { sku, quantity }) => sum + (isMeant(sku.skuId) ? quantity : 0), 0)
}

export type OrderStep = 'pay' | 'cancel' | 'receive' | 'remove'

/**
 * `after` hears of each step and whether it was taken: after a refusal or a lost answer the order may stand otherwise
 * than it is shown. A payment counts as taken, paid or not.
 */
export function useOrderActions(order: () => MallOrder, after: (step: OrderStep, taken: boolean) => unknown) {
  const { route } = useNavigation()
  const { busy, run } = useBusy()
  const payBill = usePayment(() => after('pay', true))
  /** Whether the order has reached a state; one that was deleted is gone from its buyer's list. */
  async function isNow(state: MallOrderStatus | 'gone', { billOrderId, id }: MallOrder) {
    if (state !== 'gone') return (await payload(userOrderDetail(billOrderId, id)))?.status === state
    const rest = await payload(userOrderList(OrderListFilter.all, 1, billOrderId))
    return !!rest && !rest.list.some(order => order.id === id)
  }
  const step =
    (
      name: OrderStep,
      question: string | ((order: MallOrder) => string),
      call: (order: MallOrder) => Promise<Reply<number>>,
      then: MallOrderStatus | 'gone',
    ) =>
    () =>
      run(async () => {
        const asked = order()
        const content = typeof question === 'string' ? question : question(asked)
        if (!(await showConfirmModal({ title: '注意', content }))) return
        await after(name, await accepted(call(asked), () => isNow(then, asked)))
      })

  const soldOut = ref<SoldOut>()
  const isAsking = ref(false)
  async function addToCart(lines: CartLine[]) {
    const before = await inCart(lines)
    // Tapped again after a lost answer, they would be in the cart twice.
    const stands = async () => before !== undefined && ((await inCart(lines)) ?? 0) > before
    if (!(await accepted(cartAddBatch(lines), stands))) return
    isAsking.value = false
    await route({ url: '/packages/mall/cart/cart' })
  }

  return reactive({
    busy,
    pay: () => run(async () => payBill(order().billOrderId)),
    cancel: step(
      'cancel',
      // All orders of its bill go with it.
      ({ togetherAmount }) => (togetherAmount ? '一起支付的其他订单也会取消，确认取消?' : '确认取消该订单?'),
      ({ billOrderId }) => cancelOrder(billOrderId),
      MallOrderStatus.ORDER_CLOSED,
    ),
    receive: step('receive', '确认收货?', ({ id }) => confirmOrder(id), MallOrderStatus.ORDER_DONE),
    remove: step('remove', '确认删除该订单？', ({ billOrderId, id }) => deleteOrder(billOrderId, id), 'gone'),

    soldOut,
    isAsking,
    buyAgain: () =>
      run(async () => {
        const { adminId, shopId, orderSn } = order()
        const { noSaleCounts, list = [] } = (await payload(buyAgain(orderSn))) ?? {}
        if (!noSaleCounts) return
        const addCarList = list
          .filter(({ isSaleable }) => isSaleable)
          .map(({ productId, skuId }) => ({ productId, quantity: 1, sellerId: null, skuId }))
        if (noSaleCounts === '0') return addToCart(addCarList)
        soldOut.value = {
          noSaleCounts,
          list: list.filter(({ isSaleable }) => !isSaleable),
          addCarList,
          adminId,
          shopId,
        }
        isAsking.value = true
      }),
    /** Puts what is left of the order into the cart, or nothing of it. */
    handle: (_: boolean, lines?: CartLine[]) =>
      run(async () => (lines ? addToCart(lines) : void (isAsking.value = false))),
  })
}
