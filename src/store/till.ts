/** Where an order is placed and paid: a page knows what was placed from it, however often it is loaded again. */
import { computed, reactive, ref } from 'vue'
import { waitPay } from '../api/finance'
import { useNavigation } from '../core/navigation'
import { firstRows } from '../core/newcomer'
import { answer } from '../core/outcome'
import { usePage, usePageNote } from '../core/page'
import type { PageUrl } from '../core/pages'
import { Refusal, type Reply } from '../core/request'
import type { BillOrderId, BillStatus, BillType, PaymentBill } from '../types/bills'
import type { PageResult } from '../types/request'
import { newId } from '../utils/ids'
import { cents } from '../utils/money'
import { useBillStatus, usePayment } from './payment'

/** The list in which an order shows once it is placed, newest first or the whole list, and how it is known there. */
interface Traces<Row> {
  load: () => Promise<Reply<Row[] | PageResult<Row>>>
  id: keyof Row
  /** The user may order something else on another phone meanwhile. */
  mark: (row: Row) => string
}
export const billMark = (type: BillType, amount: number | string) => `${type}${cents(amount)}`
/** An order that is paid by a bill is found among the bills that wait. */
export const billTraces: Traces<PaymentBill> = {
  load: waitPay,
  id: 'billOrderId',
  mark: ({ billType, totalAmount }) => billMark(billType, totalAmount),
}

/** Where such an order is found later, as the user reads it, and the page that shows it. */
interface Whereabouts {
  text: string
  url: PageUrl
}
export const serviceOrderPlace: Whereabouts = {
  text: '订单在“我的”的服务订单中',
  url: '/packages/service/dispatchOrder/dispatchOrder',
}

interface Sent {
  /** The server places one order for it, though the page was loaded again and sends it a second time. */
  orderKey: string
  mark: string
  amount: number
  /** What the list had held. */
  before: unknown[]
  /** The bill, once the server has said so; 0 where nothing is to be paid yet. */
  billOrderId?: BillOrderId
}

/**
 * Places an order so that it is neither forgotten nor placed twice, and pays it: `const till = useTill(billTraces, where)`,
 * then `till.order({ mark, amount, send })`, which ends with the refusal if there was one. Where only the answer was lost,
 * the order is found by its traces. `<till-frame :till="till">` shows it in place of the page. Once the user is back and has
 * read how the bill stands, `after` hears it; by itself the page closes, unless it has to say why the order has ended.
 */
export function useTill<Row extends { billOrderId?: BillOrderId }>(
  { load, id, mark }: Traces<Row>,
  where: Whereabouts,
  after?: (bill: BillStatus) => unknown,
) {
  const { back } = useNavigation()
  const note = usePageNote<Sent>('till')
  const sent = ref(note.read())
  const keep = (now?: Sent) => note.write((sent.value = now))
  const isPlaced = computed(() => sent.value?.billOrderId !== undefined)

  const rows = () => firstRows(load)
  let before: unknown[] | undefined
  const remember = async () => (before ??= (await rows())?.map(row => row[id]))

  /** Whether it is known what became of an order that was sent. */
  const isSure = ref(!sent.value || isPlaced.value)
  const failed = ref(false)
  /** Looks for an order whose answer never came; false while the server does not say. */
  async function look() {
    if (!sent.value || isPlaced.value) return true
    failed.value = false
    const list = await rows()
    const order = sent.value
    failed.value = !list
    if (!list) return false
    const found = list.find(row => !order.before.includes(row[id]) && mark(row) === order.mark)
    if (found) keep({ ...order, billOrderId: found.billOrderId ?? 0 })
    isSure.value = true
    check()
    return true
  }

  /** How the bill stands, as far as the server has said since it was handed over. */
  const status = ref<BillStatus>()
  let isPaying = false
  const ask = useBillStatus(reply => {
    if (!(reply instanceof Refusal)) status.value = reply
  })
  const check = () => void (isPaying || ask(sent.value?.billOrderId ?? 0))
  const payBill = usePayment(bill => {
    isPaying = false
    status.value = bill
    if (after) after(bill)
    else if (bill.status !== 'cancelled') setTimeout(back, 1000)
  }, `，${where.text}`)
  function pay() {
    status.value = undefined
    isPaying = true
    void ask(0)
    return payBill(sent.value?.billOrderId)
  }
  usePage({
    onLoad: () => void (sent.value ? look() : remember()),
    onShow: check,
  })

  interface Order {
    /** How the order will be known among its traces. */
    mark: string
    amount: number
    send: (orderKey: string) => Promise<Reply<BillOrderId>>
  }
  async function order({ mark, amount, send }: Order): Promise<Refusal | undefined> {
    if (!(await look())) return undefined
    // He has just read another amount than that of the order which was found: he sees it before he pays.
    if (isPlaced.value && sent.value?.amount !== amount) return undefined
    if (!isPlaced.value) {
      if (!(await remember())) return undefined
      const { orderKey = newId() } = sent.value ?? {}
      const order = { orderKey, mark, amount, before: before! }
      // Noted first: the page may be gone when the answer comes.
      keep(order)
      const reply = await answer(send(orderKey))
      if (reply instanceof Refusal) {
        keep()
        return reply
      }
      if (reply === undefined) await look()
      else keep({ ...order, billOrderId: reply })
    }
    if (sent.value?.billOrderId) await pay()
    return undefined
  }

  return reactive({
    where,
    sent,
    status,
    /** Whether the page can still be ordered from; undefined while that is unknown. */
    isOpen: computed(() => (isSure.value ? !isPlaced.value : undefined)),
    failed,
    look,
    order,
    pay,
    /** Lets the page order anew. */
    clear: () => keep(),
  })
}
export type Till = ReturnType<typeof useTill>
