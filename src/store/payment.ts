import { orderResult } from '../api/cart'
import { waitPay } from '../api/finance'
import { useNavigation } from '../core/navigation'
import { firstRows } from '../core/newcomer'
import { answer } from '../core/outcome'
import { usePage, useScreen } from '../core/page'
import { Refusal, type Reply } from '../core/request'
import { topScreen } from '../core/stack'
import { openPayPage } from '../platform/miniProgram'
import { toast } from '../platform/prompts'
import type { BillOrderId, BillStatus, BillType, PaymentBill } from '../types/bills'
import type { PageResult } from '../types/request'
import { cents } from '../utils/money'
import { setLoading } from './page'
import { useUserStore } from './user'

const second = 1000

/**
 * What became of a bill, asked once, a second after the user is back from paying. Fails without a reason when
 * the answer takes longer than another second.
 */
async function getPayResult(billOrderId: BillOrderId) {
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
 * he is told how the bill stands, and `where` its order is; `after` gets it: paid or not. It hears nothing where the
 * server did not say. Without `after` nobody asks.
 */
export function usePayment(after?: (bill: BillStatus) => unknown, where = '') {
  const user = useUserStore()
  const screen = useScreen()
  const { back } = useNavigation()
  let paying: BillOrderId = 0
  usePage({
    async onShow() {
      const bill = paying
      paying = 0
      if (!bill || !after) return
      try {
        const state = await getPayResult(bill)
        if (state instanceof Refusal) return toast(state.message)
        toast(state.statusCh + where)
        after(state)
      } catch {
        toast()
      }
    },
  })
  return (billOrderId: BillOrderId | undefined) => {
    paying = billOrderId || 0
    if (!paying) return toast('订单未生成')
    // A user who has left the page while the order was being placed finds its bill on the me tab.
    if (screen !== topScreen.value) {
      paying = 0
      toast('订单已提交，请在“我的”中支付', 3000)
      void user.getUserStatistic()
      return back()
    }
    return openPayPage(paying, user.token)
  }
}

/** The list in which an order shows once it is placed: newest first, or the whole list. */
interface Traces<Row> {
  load: () => Promise<Reply<Row[] | PageResult<Row>>>
  id: keyof Row
  /** Whether a row can be this order: the user may order something else on another phone meanwhile. */
  isOurs: (row: Row) => boolean
}
/** An order that is paid by a bill is found among the bills that wait. */
export const billTraces = (type: BillType, amount: () => number): Traces<PaymentBill> => ({
  load: waitPay,
  id: 'billOrderId',
  isOurs: ({ billType, totalAmount }) => billType === type && cents(totalAmount) === cents(amount()),
})

/** The bill that `usePlacing` has ended with, if any. */
export const billOf = (reply?: Reply<BillOrderId>) => (reply instanceof Refusal ? 0 : reply || 0)

/**
 * Places an order so that it is neither forgotten nor placed twice: `const place = usePlacing(billTraces('V', amount))`,
 * then `await place(() => openVip(card))` ends as `answer` does, with the id of the bill, 0 without one. Where only
 * the answer was lost, the order is found by its traces.
 */
export function usePlacing<Row extends { billOrderId?: BillOrderId }>({ load, id, isOurs }: Traces<Row>) {
  const rows = () => firstRows(load)
  let before: Set<unknown> | undefined
  let lost = false
  const remember = async () => (before ??= await rows().then(list => list && new Set(list.map(row => row[id]))))
  /** The order that has come since, or nothing; undefined while the server does not say. */
  const placed = async () => {
    const list = await rows()
    return list && (list.find(row => !before!.has(row[id]) && isOurs(row)) ?? null)
  }
  usePage({ onLoad: remember })

  return async (send: () => Promise<Reply<BillOrderId>>): Promise<Reply<BillOrderId> | undefined> => {
    if (!(await remember())) return undefined
    const earlier = lost ? await placed() : null
    if (earlier === undefined) return undefined
    if (earlier) return earlier.billOrderId ?? 0
    const reply = await answer(send())
    lost = reply === undefined
    const found = lost && (await placed())
    return found ? (found.billOrderId ?? 0) : reply
  }
}
