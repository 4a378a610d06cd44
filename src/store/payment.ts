import { orderResult } from '../api/cart'
import { useNavigation } from '../core/navigation'
import { answer } from '../core/outcome'
import { usePage, useScreen } from '../core/page'
import { Refusal, type Reply } from '../core/request'
import { topScreen } from '../core/stack'
import { openPayPage } from '../platform/miniProgram'
import { toast } from '../platform/prompts'
import type { BillOrderId, BillStatus } from '../types/bills'
import { setLoading } from './page'
import { useUserStore } from './user'

const second = 1000
const pause = (time: number) => new Promise(resolve => setTimeout(resolve, time))

/**
 * Asks how a bill stands, and again until the server has said it, for as long as the page is seen; 0 ends that. `late`
 * hears when it takes longer than a second.
 */
export function useBillStatus(said: (status: Reply<BillStatus>) => unknown, late: () => unknown = () => {}) {
  const screen = useScreen()
  let latest = 0
  return async (billOrderId: BillOrderId) => {
    const turn = ++latest
    const isWanted = () => turn === latest && !!billOrderId && screen === topScreen.value
    const waiting = setTimeout(() => isWanted() && late(), second)
    for (; isWanted(); await pause(3 * second)) {
      const status = await answer(orderResult(billOrderId))
      if (!status || !isWanted()) continue
      clearTimeout(waiting)
      return said(status)
    }
  }
}

/**
 * The way to pay a bill and back: `const pay = usePayment(after)`, then `pay(billOrderId)`. A second after the user is back
 * he is told how the bill stands, and `where` its order is; `after` gets it: paid or not. While the server does not say, he
 * reads that. Without `after` nobody asks.
 */
export function usePayment(after?: (bill: BillStatus) => unknown, where = '') {
  const user = useUserStore()
  const screen = useScreen()
  const { back } = useNavigation()
  let paying: BillOrderId = 0
  const ask = useBillStatus(
    status => {
      setLoading(false)
      paying = 0
      if (status instanceof Refusal) return toast(status.message)
      toast(status.statusCh + where)
      after?.(status)
    },
    () => {
      setLoading(false)
      toast(`支付结果还没有收到，请稍候${where}`, 3000)
    },
  )
  usePage({
    async onShow() {
      if (!paying || !after) return
      setLoading(true)
      await pause(second)
      void ask(paying)
    },
  })
  return (billOrderId: BillOrderId | undefined) => {
    void ask(0)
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
