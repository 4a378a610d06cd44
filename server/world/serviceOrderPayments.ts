/** What a service order costs: its bills, who earns them, and how money and order end. */
import { AfterSaleStatus } from '../../src/types/afterSales'
import {
  AppointmentReply,
  ServiceFlowCode as Flow,
  ServiceOrderStatus as Status,
  ServiceOrderType as Type,
} from '../../src/types/serviceOrders'
import { minute, now } from '../clock'
import { timeText, yuan } from '../format'
import { Refused } from '../refused'
import { isUndecided } from './afterSales'
import type { World } from './parts'
import { goodsOf, linesOf, piecesOf, siteOf, type Need, type PaidFee, type Refund } from './serviceOrderRecords'
import { flowStep, type OrderRegister } from './serviceOrderRegister'
import type { WorkmanRecord } from './workmen'

export function createOrderPayments({ take }: OrderRegister, world: World) {
  const { ids, bills, services, coupons, ledger, refunds } = world
  /** A fee is earned by the workman who has the order, and by none before. */
  function earn(need: Need, { id, billOrderId, amount }: PaidFee) {
    const pic = goodsOf(need)[0]?.goodsPic || (services.kinds.get(need.serveType)?.icon ?? '')
    const sale = { itemId: id, orderId: need.orderId, billOrderId, name: need.title, pic, buyerId: need.member.id }
    ledger.earn({ ...sale, type: 'S' }, amount, need.workman!)
  }
  /** What he is to bring is what is left of it now. */
  function fixGoods(need: Need) {
    if (need.delivery) need.delivery.lineIds = linesOf(need).map(({ id }) => id)
  }
  /** From now on the order is his. */
  function engage(need: Need, workman: WorkmanRecord) {
    fixGoods(need)
    const { name, photo } = workman
    Object.assign(need, { workman, workmanFace: { name, photo }, engageTime: now() })
  }
  /** Nothing is left to pay: the workman who was booked or chosen has the order now. */
  function settle(need: Need) {
    const { booking, meal, startTime } = need
    fixGoods(need)
    if (need.type === Type.SERVICE_TYPE_APPOINTED && !need.workman) {
      const [booked] = need.named
      booked.accepted = AppointmentReply.APPOINTMENT_ACCEPTED
      engage(need, booked.workman)
    }
    // A second visit sells nothing more.
    if (!startTime) services.sell((booking ?? meal)?.lines ?? [])
    const status = need.workman ? Status.SERVICE_WAIT_BOOK : Status.SERVICE_WAIT_ACCEPT
    Object.assign(need, { due: undefined, bill: undefined, status })
    if (!meal || need.bookingTime) return
    need.bookingTime = timeText(+now() + meal.minutes * minute).slice(0, 16)
    take('book', need, { time: need.bookingTime, remarks: `约${meal.minutes}分钟` })
  }

  /** The customer doesn't pay: who was chosen isn't any more, a second visit is only proposed, and all else ends. */
  function leaveUnpaid(need: Need) {
    if (need.startTime) Object.assign(need, { status: Status.SERVICE_SECOND_PROPOSED, due: undefined, bill: undefined })
    else if (need.workman) reopen(need)
    else end(need, '账单已取消')
  }
  /** The customer chooses anew; `reason` is what he reads on the bill of who was chosen. */
  function reopen(need: Need, reason?: string) {
    if (need.bill) bills.lapse(need.bill, reason)
    const nobody = { workman: undefined, workmanFace: undefined, engageTime: undefined }
    Object.assign(need, { ...nobody, status: Status.SERVICE_WAIT_OFFER, due: need.budget, bill: undefined })
  }
  /** A second visit that nobody has paid for doesn't come: the first one goes on. */
  function dropProposal(need: Need, reason: string) {
    if (need.bill) bills.lapse(need.bill, reason)
    need.flows.push({ ...flowStep(Flow.FLOW_CANCEL, reason), curFlowCh: '二次服务取消' })
    Object.assign(need, { status: Status.SERVICE_IN_PROGRESS, due: undefined, bill: undefined })
  }
  /** Takes back the bill for what its customer doesn't want any more. */
  function dropUnpaid(need: Need, reason: string) {
    if (!need.bill) return
    bills.lapse(need.bill, reason)
    leaveUnpaid(need)
  }
  /** What is to be paid next. */
  function charge(need: Need, due: number) {
    Object.assign(need, { due, bill: undefined })
    if (!due) return
    const bill = bills.open({
      memberId: need.member.id,
      amount: () => due,
      title: () => need.title,
      type: 'S',
      lines: () => [
        {
          orderId: need.orderId,
          billOrderId: bill.billOrderId,
          productPic: services.kinds.get(need.serveType)?.icon ?? '',
          productName: need.title,
          payAmount: yuan(due),
          productQuantity: piecesOf(need),
        },
      ],
      onPaid({ billOrderId }) {
        const fee = { id: ids.next(), billOrderId, amount: due, time: now() }
        need.fees.push(fee)
        need.flows.push(flowStep(Flow.FLOW_PAID))
        settle(need)
        if (need.workman) earn(need, fee)
      },
      onCancelled: () => leaveUnpaid(need),
    })
    need.bill = bill
  }

  /** Gives a fee back, for which an application was agreed to or a ruling granted it. */
  function payBack(need: Need, { id }: Pick<Refund, 'id'>, fee: PaidFee) {
    if (fee.refundTime) throw new Refused('该费用已退款')
    fee.refundTime = now()
    return refunds.file({
      applyId: id,
      billOrderId: fee.billOrderId,
      memberId: need.member.id,
      amount: fee.amount,
      shares: ledger.refund(fee.id),
      seller: need.workman,
    })
  }
  /** Files an application to get a fee back. */
  function fileRefund(need: Need, fee: PaidFee, reason: string, pic = '') {
    const refund: Refund = {
      id: ids.next(),
      fee,
      status: AfterSaleStatus.AFTERSALE_REVIEWING,
      reason,
      pic,
      time: now(),
      refusal: '',
      isGranted: false,
      flows: [],
    }
    need.refunds.push(refund)
    return refund
  }
  /** Nobody has to ask for the money of an order that has ended; an application that waits for it is agreed to. */
  function payBackUnasked(need: Need, fee: PaidFee, reason: string) {
    const asked = need.refunds.find(refund => refund.fee === fee && isUndecided(refund))
    const refund = asked ?? fileRefund(need, fee, reason)
    refund.status = AfterSaleStatus.AFTERSALE_DONE
    refund.flows.push(flowStep(Flow.FLOW_REFUND_AGREED, { remarks: `退款￥${yuan(fee.amount)}` }))
    payBack(need, refund, fee)
  }

  /** From now on it stays as it was. */
  const close = (need: Need) => void Object.assign(need, { site: siteOf(need), endTime: now() })
  /** Cancels an order: whatever was paid goes back, and what is still to be paid falls away. */
  function end(need: Need, reason: string) {
    const { bill, fees, meal, delivery, startTime } = need
    const paid = fees.filter(fee => !fee.refundTime)
    for (const fee of paid) payBackUnasked(need, fee, reason)
    if (!fees.length && meal) coupons.giveBack(meal.couponIds)
    need.flows.push(flowStep(Flow.FLOW_CANCEL, paid.length ? `${reason}（已付费用已退回）` : reason))
    // What nobody has paid for keeps the price that it had.
    const due = fees.length ? undefined : need.due
    close(need)
    Object.assign(need, { status: Status.SERVICE_CANCELLED, hold: undefined, due, bill: undefined })
    if (bill) bills.lapse(bill, `${reason}，订单已取消`)
    if (delivery && !startTime) world.orders.keepBack(delivery.order, need.orderId)
  }

  return { earn, engage, settle, charge, dropUnpaid, dropProposal, reopen, fileRefund, payBack, close, end }
}
export type OrderPayments = ReturnType<typeof createOrderPayments>
