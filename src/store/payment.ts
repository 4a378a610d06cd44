import { orderResult } from '../api/cart'
import { waitPay } from '../api/finance'
import { useNavigation } from '../core/navigation'
import { answer, payload } from '../core/outcome'
import { usePage, useScreen } from '../core/page'
import { Refusal, type Reply } from '../core/request'
import { topScreen } from '../core/stack'
import { openPayPage } from '../platform/miniProgram'
import { toast } from '../platform/prompts'
import type { BillStatus } from '../types/bills'
import { setLoading } from './page'
import { useUserStore } from './user'

const second = 1000

/**
 * What became of a bill, asked once, a second after the user is back from paying. Fails without a reason when
 * the answer takes longer than another second.
 */
async function getPayResult(billOrderId: number) {
  setLoading(true)
  try {
    await new Promise(resolve => setTimeout(resolve, second))
    const late = new Promise<never>((_, reject) => setTimeout(reject, second))
    return await Promise.race([orderResult(billOrderId).catch(() => late), late])
  } finally {
    setLoading(false)
  }
}

/**
 * The way to pay a bill and back: `const pay = usePayment(after)`, then `pay(billOrderId)`. Once the user is back
 * he is told how the bill stands, and `after` gets it: paid or not. It hears nothing where the server did not say.
 * Without `after` nobody asks.
 */
export function usePayment(after?: (bill: BillStatus) => unknown) {
  const user = useUserStore()
  const screen = useScreen()
  const { back } = useNavigation()
  let paying = 0
  usePage({
    async onShow() {
      const bill = paying
      paying = 0
      if (!bill || !after) return
      try {
        const state = await getPayResult(bill)
        if (state instanceof Refusal) return toast(state.message)
        toast(state.statusCh)
        after(state)
      } catch {
        toast()
      }
    },
  })
  return (billOrderId: number | string | undefined) => {
    paying = Number(billOrderId) || 0
    if (!paying) return toast('订单未生成')
    // Who has gone on while the order was being placed finds its bill on the me tab.
    if (screen !== topScreen.value) {
      paying = 0
      toast('订单已提交，请在“我的”中支付', 3000)
      void user.getUserStatistic()
      return back()
    }
    return openPayPage(paying, user.token)
  }
}

/**
 * Places an order so that it is neither forgotten nor placed twice: `const place = usePlacing()`, then
 * `await place(() => submitOrder(order))` ends as `answer` does, with the id of the bill. Where only the answer was
 * lost, that bill is found among those that wait to be paid.
 */
export function usePlacing() {
  let before: number[] | undefined
  let lost = false
  const waiting = async () => (await payload(waitPay()))?.map(({ billOrderId }) => billOrderId)
  const remember = async () => (before ??= await waiting())
  /** The bill that has come since; 0 for none, undefined while the server does not say. */
  const placed = async () => {
    const bills = await waiting()
    return bills && (bills.find(id => !before!.includes(id)) ?? 0)
  }
  usePage({ onLoad: remember })

  return async (send: () => Promise<Reply<number>>): Promise<Reply<number> | undefined> => {
    if (!(await remember())) return undefined
    const earlier = lost ? await placed() : 0
    if (earlier !== 0) return earlier
    const reply = await answer(send())
    lost = reply === undefined
    return lost ? (await placed()) || undefined : reply
  }
}
