/*
 * Answers requests about payment bills: their status, the lists and details for administrators,
 * cancelling, and the page on which a bill is paid. Handlers that show one bill fetch it through
 * visibleBill and then shape it with status, payPage or billDetail. Cancelling and paying hand the
 * id and the user to world.bills instead. Amounts stay in cents while they are reckoned with and
 * become yuan only in the answer.
 */
import { readFileSync } from 'node:fs'
import type { BillSplitItem, BillStatus, PaymentBill } from '../../src/types/bills'
import { roleTable } from '../../src/types/user'
import { cents, timeText, yuan } from '../format'
import type { Call, Routes } from '../kit'
import { Refused } from '../refused'
import { matches } from '../search'
import { groupsOf, sum } from '../sums'
import { billStatusNames, billTypeNames, billWords, type Bill } from '../world/bills'
import { sumOf, type Entry } from '../world/ledger'

/** A bill that the user may pay or ask about: the payer's own, and any for an administrator. */
function visibleBill(call: Call, billOrderId: number | undefined): Bill {
  // A missing id is looked up as 0. An unknown bill and one of another member end in the same
  // refusal, so the answer does not tell whether the number exists.
  const bill = call.world.bills.find(billOrderId ?? 0)
  if (!bill || (bill.memberId !== call.me.id && !call.has('admin'))) throw new Refused('账单不存在')
  return bill
}

const status = (bill: Bill): BillStatus => ({
  billOrderId: bill.billOrderId,
  status: bill.status,
  statusCh: billWords(bill),
  totalAmount: yuan(bill.amount),
})
const payPage = (bill: Bill) => ({ ...status(bill), title: bill.title })

/** What each one has of some money; who gave all of it back has no part in it any more. */
export const splitOf = (entries: Entry[]) =>
  groupsOf(entries, ({ adminId }) => adminId)
    .filter(sumOf)
    .map((group): BillSplitItem => {
      // The first entry can speak for the whole group, as grouping went by adminId. Groups that
      // sum to 0 are gone by now: entries of 500 and -500 drop out, while a negative sum is truthy
      // and stays.
      const [{ member, role, adminId }] = group
      return {
        userPhoto: member.icon,
        userName: member.nickname,
        merNo: `M${adminId}`,
        userTypeCh: roleTable[role].name,
        profit: yuan(sumOf(group)),
      }
    })

function billDetail({ world }: Call, bill: Bill): PaymentBill {
  // Not every bill has a function for its lines; without one the goods count as 0.
  const goods = sum(bill.lines?.() ?? [], ({ payAmount }) => cents(payAmount))
  // Freight is not read from the bill but is what a type D bill asks beyond its goods: an amount
  // of 10800 with goods of 10000 leaves 800. At 0 the row for it is left out below.
  const freight = bill.type === 'D' ? bill.amount - goods : 0
  const values = [
    { key: '支付编号', value: String(bill.billOrderId) },
    { key: '支付内容', value: bill.title },
    ...(freight ? [{ key: '其中运费', value: `￥${yuan(freight)}` }] : []),
    { key: '支付状态', value: billStatusNames[bill.status] },
    ...(bill.payTime ? [{ key: '支付时间', value: timeText(bill.payTime) }] : []),
  ]
  // What a deposit has paid back is no share of this money.
  const entries = world.ledger.entries.filter(
    ({ billOrderId, isForgiven }) => billOrderId === bill.billOrderId && !isForgiven,
  )
  // The row is spread first, so dataValues and billItems win over fields of the same name in it.
  return { ...world.bills.row(bill), dataValues: JSON.stringify(values), billItems: splitOf(entries) }
}

export const billRoutes: Routes = {
  'GET /mall/order/orderStatus': call => status(visibleBill(call, call.number('billOrderId'))),
  'GET /mall/bill/wait/pay': ({ world, me }) => world.bills.waitingFor(me).map(world.bills.row),
  'POST /mall/bill/cancel': ({ world, me, body }) => {
    world.bills.cancel(Number(body.billOrderId), me)
    return 1
  },

  'GET /mall/bill/list': call => {
    call.need('admin')
    const [type, keywords] = [call.text('billType'), call.text('keywords')]
    const { bills, people } = call.world
    // Without a billType every type passes. The payer's nickname and the bill number as text are
    // searched along with the title.
    const found = bills
      .all()
      .filter(bill => (!type || bill.type === type) && call.within(bill.createTime))
      .filter(bill => matches(keywords, bill.title, people.byId(bill.memberId).nickname, String(bill.billOrderId)))
    return call.pageOf(found, bills.row)
  },
  // Who earns what on a buyer is no matter of his.
  'GET /mall/bill/detail/:id': call => {
    // visibleBill alone would let the payer in, hence the role is asked for first.
    call.need('admin')
    return { data: billDetail(call, visibleBill(call, call.id())) }
  },
  'GET /mall/bill/order/list': call => {
    call.need('admin')
    const lines = visibleBill(call, call.number('billOrderId')).lines?.() ?? []
    return call.page(lines.filter(line => matches(call.text('keywords'), line.productName)))
  },
  'GET /mall/bill/order/type/select': () => Object.entries(billTypeNames).map(([value, name]) => ({ name, value })),

  'GET /pages/pay/pay': () =>
    new Response(readFileSync(new URL('../pages/pay.html', import.meta.url)), {
      headers: { 'Content-Type': 'text/html; charset=utf-8', 'Content-Security-Policy': "frame-ancestors 'self'" },
    }),
  'GET /pages/pay/bill': call => payPage(visibleBill(call, call.number('orderId'))),
  'POST /pages/pay/bill': call =>
    payPage(call.world.bills.pay(call.number('orderId') ?? 0, call.me, call.number('payAmount'))),
}
