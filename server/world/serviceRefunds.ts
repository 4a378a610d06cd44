/** Refunds of service orders: one fee at a time, with an appeal against a refusal. */
import { AfterSaleStatus } from '../../src/types/afterSales'
import {
  ServiceOrderStatus as Status,
  type FeeRefundForm,
  type FlowStep,
  type ServiceAppeal,
  type ServiceAppealRuling,
} from '../../src/types/serviceOrders'
import type { KeyValue } from '../../src/types/options'
import { yuan } from '../format'
import { idList } from '../lists'
import { Refused, found, movedOn } from '../refused'
import { words } from '../shapes'
import { appealValues } from './audits'
import type { World } from './parts'
import type { Member } from './people'
import type { OrderPayments } from './serviceOrderPayments'
import { canBeAppealed, refundableFees, type Need, type Refund } from './serviceOrderRecords'
import type { OrderRegister } from './serviceOrderRegister'
import { isOver } from './serviceOrderSteps'
import { workmanStopped } from './workmen'

const { AFTERSALE_REVIEWING, AFTERSALE_DONE, AFTERSALE_REFUSED, AFTERSALE_APPEALING, AFTERSALE_APPEAL_DONE } =
  AfterSaleStatus

/**
 * An application has a status of its own beside that of the order. A step therefore moves two
 * things: `take` sets or releases the hold on the order, and `move` changes the application.
 * Creating this part also registers two desks, on which refunds and appeals wait for a decision.
 */
export function createServiceRefunds(
  { all, byId, turn, take, judges }: OrderRegister,
  { fileRefund, payBack, dropProposal, end }: OrderPayments,
  { desks, services }: World,
) {
  /**
   * What follows once a fee has gone back: a second visit that was paid with it and has not begun is only proposed
   * again, unless the first one was given back too. An unfinished order ends with its last fee.
   */
  function followRefund(need: Need) {
    // An appeal can still be raised on a finished order. Its money goes back, but the order stays
    // finished.
    if (isOver(need)) return
    const visit = need.offers.findLast(({ isSecond }) => isSecond)
    // Fees older than the latest second offer belong to the visits before it; without such an
    // offer all fees do.
    const first = need.fees.filter(({ time }) => !visit || time < visit.time)
    // What was agreed on the spot costs nothing here.
    const isServed = visit && (!first.length || first.some(fee => !fee.refundTime))
    const isToCome = need.status === Status.SERVICE_WAIT_BOOK || need.status === Status.SERVICE_BOOKED
    const last = need.fees.at(-1)!
    // Say fee A paid the first visit and fee B the second. If B goes back before the second visit
    // begins and A was kept, the visit is merely proposed again. If A had gone back too, every fee
    // is returned and the order ends. If A alone goes back, neither branch applies and the order
    // runs on.
    if (isServed && isToCome && last.refundTime && !first.includes(last)) {
      need.status = Status.SERVICE_SECOND_PROPOSED
      // A workman who is no longer in business cannot come again, so his proposal is dropped
      // instead of waiting for the customer.
      if (!services.isInBusiness(need.workman!)) dropProposal(need, workmanStopped)
    } else if (need.fees.every(fee => fee.refundTime)) end(need, '已同意退回全部费用')
  }
  // Searches the fees of this order alone, so the id of another order's fee is refused.
  const feeOf = ({ fees }: Need, id: unknown) =>
    found(
      fees.find(fee => fee.id === Number(id)),
      '可退费用',
    )
  /** The application that is meant, or the one that waits for the step, in the state that it needs. */
  function refundOf(need: Need, applyId: number, status: AfterSaleStatus) {
    // An `applyId` of 0, or one that is no number, picks the first application with the wanted
    // status. One that is given must exist and have that status, or the caller hears that it was
    // already dealt with.
    const refund = need.refunds.find(refund =>
      Number(applyId) ? refund.id === Number(applyId) : refund.status === status,
    )
    if (found(refund, '退款申请').status !== status) throw movedOn('该申请已处理，请刷新后查看', refund!.status)
    return refund!
  }
  function move(refund: Refund, status: AfterSaleStatus, flow: FlowStep) {
    refund.status = status
    refund.flows.push(flow)
  }
  // Returns a function, so the list is built anew whenever a desk is asked and needs no upkeep
  // when an application moves on.
  const onDesk = (wanted: AfterSaleStatus, values: (refund: Refund, about: KeyValue[]) => KeyValue[]) => () =>
    all().flatMap(need =>
      need.refunds
        .filter(({ status }) => status === wanted)
        .map(refund => ({
          orderId: need.orderId,
          memberId: need.member.id,
          owner: need.workman,
          createTime: refund.time,
          url: `/packages/me/afterSalesDetail/afterSalesDetail?applyId=${refund.id}`,
          values: values(refund, [
            { key: '服务', value: need.title },
            { key: '退款金额', value: `￥${yuan(refund.fee.amount)}` },
          ]),
        })),
    )
  desks.set('SERVICE_ORDER_REFUND', {
    name: '服务退款',
    waiting: onDesk(AFTERSALE_REVIEWING, ({ id, reason, pic }, about) => [
      ...about,
      { key: 'applyId', value: String(id) },
      { key: '退款原因', value: reason },
      { key: '图片', value: pic },
    ]),
  })
  desks.set('SERVICE_ORDER_APPEAL', {
    name: '服务申诉',
    waiting: onDesk(AFTERSALE_APPEALING, ({ id, refusal, flows }, about) => {
      // The last entry is the appeal itself, because `appeal` pushes it together with this status.
      // Its remarks are parsed as JSON, which relies on `appeal` handing `take` an object and not
      // a bare text.
      const { remarks, pic } = flows.at(-1)!
      return appealValues({ applyId: id }, about, { remarks: JSON.parse(remarks).remarks, refusal, pic })
    }),
  })

  return {
    /** Every application for a refund with its order, newest first. */
    refunds: () =>
      all()
        .flatMap(need => need.refunds.map(refund => ({ need, refund })))
        .sort((one, other) => +other.refund.time - +one.refund.time),
    applyRefund(member: Member, form: FeeRefundForm) {
      const need = turn('applyRefund', member, form.orderId)
      const fee = feeOf(need, form.refundFeeId)
      if (!refundableFees(need).includes(fee))
        throw movedOn('该费用已退款或已申请退款，可在售后详情中申诉', need.status)
      const reason = words(form.remarks, '请输入申请原因')
      const pic = String(form.pic ?? '')
      // `fileRefund` runs before `take`, as the target of a call is evaluated before its
      // arguments. The entry for the order's timeline thus becomes the first step that this method
      // adds to the application.
      fileRefund(need, fee, reason, pic).flows.push(take('applyRefund', need, { remarks: reason }, pic))
    },
    /** The workman who has the order or an administrator agrees or, with a reason, refuses. */
    decideRefund(
      member: Member,
      { orderId, applyId, remarks = '' }: Pick<ServiceAppeal, 'orderId' | 'applyId'> & { remarks?: string },
      agree: boolean,
    ) {
      const name = agree ? 'agreeRefund' : 'refuseRefund'
      const need = turn(name, member, orderId)
      const refund = refundOf(need, applyId, AFTERSALE_REVIEWING)
      if (agree) {
        move(refund, AFTERSALE_DONE, take(name, need, { remarks: `退款￥${yuan(refund.fee.amount)}` }))
        // The money goes back before `followRefund`, which decides by the `refundTime` of the
        // fees.
        payBack(need, refund, refund.fee)
        return followRefund(need)
      }
      // Kept on the application for the appeal desk, which shows it beside the customer's reasons.
      refund.refusal = words(remarks, '请输入拒绝原因')
      move(refund, AFTERSALE_REFUSED, take(name, need, { remarks }))
    },
    appeal(member: Member, { orderId, applyId, remarks, pic = '' }: ServiceAppeal) {
      const need = turn('appeal', member, orderId)
      const refund = refundOf(need, applyId, AFTERSALE_REFUSED)
      // Being refused is not enough: the fee must not have gone back by another way, and the time
      // for an appeal must not have run out.
      if (!canBeAppealed(refund)) throw movedOn('该费用已退款，或已超过30天申诉期', refund.status)
      const reason = words(remarks, '请输入申请原因')
      move(refund, AFTERSALE_APPEALING, take('appeal', need, { remarks: reason }, pic))
    },
    /** Ends an appeal, and gives back the fees that it names. */
    rule(member: Member, { orderId, applyId, remarks, isRefund, refundFeeIds }: ServiceAppealRuling) {
      const need = turn('rule', member, orderId)
      const refund = refundOf(need, applyId, AFTERSALE_APPEALING)
      // Ids are made unique, or a fee named twice would be paid back twice. They may name other
      // fees of the order than the one applied for. All are looked up and checked before anything
      // changes, so one bad id stops the whole ruling.
      const fees = isRefund ? [...new Set(idList(refundFeeIds))].map(id => feeOf(need, id)) : []
      if (fees.some(({ refundTime }) => refundTime)) throw new Refused('该费用已退款')
      move(refund, AFTERSALE_APPEAL_DONE, take('rule', need, words(remarks, '请详细说明处理结果')))
      // `isGranted` is what lets `refundByRuling` give back a fee later, for instance where the
      // ruling named none.
      Object.assign(refund, isRefund ? { isGranted: true } : { refusal: remarks })
      for (const fee of fees) payBack(need, refund, fee)
      // Has to follow `take`, which releases the hold: `isOver` reads a hold before the status, so
      // under one a finished order would not count as over and could be ended again.
      followRefund(need)
    },
    refundByRuling(member: Member, { orderId, applyId = 0, refundFeeId }: FeeRefundForm) {
      const need = byId(orderId)
      // This does not go through `turn`, because the ruling has released the hold and the order
      // may be in any state; the right to decide is therefore checked directly.
      if (!judges(need, member)) throw new Refused('没有权限')
      const refund = refundOf(need, applyId, AFTERSALE_APPEAL_DONE)
      if (!refund.isGranted) throw new Refused('该申诉未支持退款')
      const fee = feeOf(need, refundFeeId)
      // The ruling itself has given it back, where it names its fees.
      if (fee.refundTime) return
      payBack(need, refund, fee)
      followRefund(need)
    },
  }
}
