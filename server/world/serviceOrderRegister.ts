/**
 * The records of needs and service orders, and what moves them: the check whose turn it is, the step to the next state,
 * payments and the end.
 */
import { AfterSaleStatus } from '../../src/types/afterSales'
import type { KeyValueRow } from '../../src/types/options'
import { ServicePlace } from '../../src/types/services'
import {
  ServiceFlowCode as Flow,
  ServiceOrderStatus as Status,
  ServiceOrderType as Type,
  serviceFlowWords,
  type AppointedWorkman,
  type FlowStep,
  type ServiceOrderGoods,
} from '../../src/types/serviceOrders'
import { day, minute, now } from '../clock'
import { dayText, timeText, yuan } from '../format'
import { Refused, found, movedOn } from '../refused'
import { sum } from '../sums'
import { isUndecided } from './afterSales'
import type { Bill } from './bills'
import type { World } from './parts'
import type { Member } from './people'
import { isSameCity } from './places'
import { asPerson, type Owned } from './roles'
import { bookedFor } from './serviceBookings'
import { canTake, steps, type Side, type Step, type StepName } from './serviceOrderSteps'
import type { Shop } from './shops'
import type { WorkmanRecord } from './workmen'

export interface StoredOffer {
  workman: WorkmanRecord
  /** In cents. */
  price: number
  time: Date
  remarks: string
  feeList: string
  /** A second service, proposed during the first. */
  isSecond: boolean
}
interface PaidFee {
  id: number
  billOrderId: number
  /** In cents. */
  amount: number
  time: Date
  refundTime?: Date
}
/** An application to get a fee back. */
export interface Refund {
  id: number
  fee: PaidFee
  status: AfterSaleStatus
  reason: string
  /** Picture addresses, joined by commas. */
  pic: string
  time: Date
  /** Why it was refused. */
  refusal: string
  /** An appeal against the refusal was upheld. */
  isGranted: boolean
  flows: FlowStep[]
}
export interface Need {
  orderId: number
  member: Member
  type: Type
  status: Status
  /** The state in which a refund or an appeal stopped the order. */
  former: Status
  title: string
  remarks: string
  serveType: number
  regionCode: string
  address: string
  lal: string
  tel: string
  receiverName: string
  expectServeTime: number
  validDate: string
  createTime: Date
  startTime?: Date
  endTime?: Date
  /** The most offers that are taken; 0 without a limit. */
  tenderLimit: number
  /** The customer's price or budget, then what is to be paid next; in cents. */
  due?: number
  /** What the customer had thought to pay, while he has chosen an offer and not paid for it. */
  budget?: number
  bill?: Bill
  workman?: WorkmanRecord
  /** What he was called when he got the order: it keeps that, whatever he calls himself later. */
  workmanFace?: Pick<WorkmanRecord, 'name' | 'photo'>
  /** Since when he has it, or is chosen. */
  engageTime?: Date
  /** The local shop from whose menu it was ordered: its customer knows no workman but this. */
  shop?: Shop
  /** The workmen whom the customer named, with their answers. */
  named: (Pick<AppointedWorkman, 'accepted' | 'remarks'> & { workman: WorkmanRecord })[]
  /** Members who do not want to see it. */
  hiddenFrom: Set<number>
  offers: StoredOffer[]
  fees: PaidFee[]
  refunds: Refund[]
  goods: ServiceOrderGoods[]
  flows: FlowStep[]
  serviceId?: number
  /** Of a booked service, which may be gone by now. */
  servicePlace?: ServicePlace
  bookingTime?: string
  /** How long after the payment a dish or the like is there, for which no time is booked. */
  minutes?: number
  /** Counts what was ordered, once it is paid for or agreed on. */
  sold?: () => void
  /** Why nobody could make any more what is still to be paid, such as a dish that is sold out. */
  soldOut?: () => string | undefined
  /** What goes back when it ends before anything was paid. */
  unpaid?: () => void
  /** What the customer answered to the forms of a booked service, as it stood then. */
  answers: KeyValueRow[]
}

export const words = (text: unknown, message: string) => {
  if (!String(text ?? '').trim()) throw new Refused(message)
  return String(text)
}
/** How many services or dishes were ordered at once. */
export const piecesOf = ({ goods }: Need) =>
  sum(goods, ({ relServiceId, goodsNum }) => (relServiceId ? goodsNum : 0)) || 1
export const namedIn = ({ named }: Need, member: Member) => named.find(({ workman }) => workman.member.id === member.id)
/**
 * Who serves, or the merchant who is asked to and hasn't refused: he finds requests among his orders, while workmen look
 * through what is open to them.
 */
export function serverOf(need: Need) {
  if (need.workman) return need.workman
  const asked = need.named.find(({ workman, accepted }) => workman.role === 'merchant' && accepted)
  return asked && (asked.accepted === 1 || isOffered(need)) ? asked.workman : undefined
}
/** Whose service or meal was ordered, also before he has the order; for a need that is nobody until one is chosen. */
export const orderedFrom = ({ workman, serviceId, shop, named }: Need) =>
  workman ?? (serviceId || shop ? named[0].workman : undefined)
/** Workmen can take it or bid for it. */
const isOffered = (need: Pick<Need, 'status'>) => canTake('take', need) || canTake('offer', need)
/** Who has ordered, and who serves him or is asked to. */
export const sidesOf = (need: Need): Owned[] => [asPerson(need.member.id), serverOf(need) ?? []].flat()
/** A refund or an appeal has to be decided before the order goes on. */
const isStopped = ({ status }: Need) => [Status.SERVICE_REFUND_APPLIED, Status.SERVICE_APPEAL_RAISED].includes(status)
export const wasAppealed = ({ flows }: Need) => flows.some(({ curFlow }) => curFlow === Flow.FLOW_APPEAL_RAISED)

export function createOrderRegister({ ids, bills, services, workmen, qualifications, ledger, refunds }: World) {
  const needs = new Map<number, Need>()

  const record = (curFlow: Flow, remarks: unknown = '', pic = ''): FlowStep => ({
    curFlow,
    curFlowCh: serviceFlowWords[curFlow],
    createTime: timeText(now()),
    remarks: typeof remarks === 'string' ? remarks : JSON.stringify(remarks),
    pic,
  })

  function add(given: Partial<Need> & Pick<Need, 'member' | 'type' | 'status' | 'title' | 'serveType'>): Need {
    const [week, { bookingTime }] = [dayText(+now() + 7 * day), given]
    const booked = bookingTime ? bookedFor(bookingTime, now()).slice(0, 10) : week
    const need: Need = {
      orderId: ids.next(),
      former: given.status,
      remarks: '',
      regionCode: '',
      address: '',
      lal: '',
      tel: given.member.phone,
      receiverName: given.member.nickname,
      expectServeTime: 1,
      validDate: booked < week ? booked : week,
      createTime: now(),
      tenderLimit: 0,
      named: [],
      hiddenFrom: new Set(),
      offers: [],
      fees: [],
      refunds: [],
      goods: [],
      flows: [],
      answers: [],
      ...given,
    }
    needs.set(need.orderId, need)
    return need
  }

  const isPast = ({ validDate }: Need) => validDate < dayText(now())
  /** The hour that was booked has come, and nothing is agreed on and paid. */
  const isMissed = ({ status, bookingTime, createTime, startTime, fees }: Need) =>
    [Status.SERVICE_WAIT_PAY, Status.SERVICE_WAIT_OFFER].includes(status) &&
    !!bookingTime &&
    !startTime &&
    !fees.length &&
    bookedFor(bookingTime, createTime) <= timeText(now())
  /**
   * By its last day nobody came for a need, or nobody paid: it ends, what was paid goes back, and the time that was
   * booked is free again, also while its customer waits for a verdict on getting it back. Offers can still be chosen.
   */
  function lapse(need: Need) {
    if (isMissed(need)) {
      const waitsForPrice = need.status === Status.SERVICE_WAIT_OFFER && !need.offers.length
      end(need, `预约时间已过，没有${waitsForPrice ? '师傅报价' : '付款'}`)
    }
    const soldOut = need.status === Status.SERVICE_WAIT_PAY && !need.fees.length && need.soldOut?.()
    if (soldOut) end(need, soldOut)
    if (!isPast(need) || need.workman || need.offers.length) return need
    const status = isStopped(need) ? need.former : need.status
    if (status === Status.SERVICE_WAIT_PAY) end(need, '截止时间已过，没有付款')
    else if (isOffered({ status })) end(need, '截止时间已过，没有师傅接单')
    return need
  }
  const byId = (id: number) => lapse(found(needs.get(Number(id)), '订单'))
  /** Whether a workman may take or bid for a need: named ones only, else whoever does such work in that city. */
  function isOpenTo(need: Need, member: Member) {
    if (!isOffered(need) || isPast(need) || need.member.id === member.id || need.hiddenFrom.has(member.id)) return false
    if (need.named.length) return !!namedIn(need, member)?.accepted
    const { kinds, region } = workmen.of(member)
    return kinds.includes(need.serveType) && isSameCity(region, need.regionCode)
  }

  /** Whether an administrator looks after one of the two sides. */
  const oversees = (need: Need, administrator: Member) =>
    sidesOf(need).some(side => qualifications.oversees(administrator, side))
  /** Whether an administrator decides between the two sides. */
  const judges = (need: Need, administrator: Member) => qualifications.mayJudge(administrator, ...sidesOf(need))
  const isHolder = ({ workman }: Need, member: Member) => workman?.member.id === member.id
  const sides: Record<Side, [test: (need: Need, member: Member) => boolean, refusal: string]> = {
    customer: [(need, member) => need.member.id === member.id, '订单不存在'],
    invited: [isOpenTo, '您不能接这个订单'],
    named: [(need, member) => namedIn(need, member)?.accepted === 2, '您没有被指派这个订单'],
    holder: [isHolder, '这不是您的订单'],
    // After an appeal only administrators decide.
    judge: [(need, member) => judges(need, member) || (isHolder(need, member) && !wasAppealed(need)), '没有权限'],
    administrator: [judges, '没有权限'],
  }
  /** The order, for the member whose turn this step is. */
  function turn(name: StepName, member: Member, id: number) {
    const need = byId(id)
    const [isAllowed, refusal] = sides[steps[name].by]
    // Whom an order does not concern learns nothing of its state.
    if (steps[name].by !== 'invited' && !isAllowed(need, member)) throw new Refused(refusal)
    if (!canTake(name, need)) throw movedOn('订单状态已变化，请刷新后查看', need.status)
    if (!isAllowed(need, member)) throw new Refused(refusal)
    return need
  }
  /** Takes the step, and answers what the timeline now says of it. */
  function take(name: StepName, need: Need, remarks?: unknown, pic?: string) {
    const { to, flow }: Step = steps[name]
    const said = flow && record(flow, remarks, pic)
    if (said && name === 'book' && need.servicePlace === ServicePlace.inShop) said.curFlowCh = '预约到店'
    if (said) need.flows.push(said)
    if (to === Status.SERVICE_REFUND_APPLIED || to === Status.SERVICE_APPEAL_RAISED) need.former = need.status
    if (to === 'paid') settle(need)
    else if (to === 'former') need.status = need.former
    else if (to !== undefined) need.status = to
    // What has gone back is no money any more that could, but a debt that stands.
    const kept = need.fees.filter(({ refundTime }) => !refundTime)
    ledger.hold(
      kept.map(({ id }) => id),
      isStopped(need),
    )
    return said!
  }
  /** Moves an order on. While a refund or an appeal holds it, the new state shows once that is decided. */
  function proceed(need: Need, status: Status) {
    need[isStopped(need) ? 'former' : 'status'] = status
  }

  /** A fee is earned by the workman who has the order, and by none before. */
  function earn(need: Need, { id, billOrderId, amount }: PaidFee) {
    const pic = need.goods[0]?.goodsPic || (services.kinds.get(need.serveType)?.icon ?? '')
    const sale = { itemId: id, orderId: need.orderId, billOrderId, name: need.title, pic, buyerId: need.member.id }
    ledger.earn({ ...sale, type: 'S' }, amount, need.workman!)
  }
  /** What is to be paid next; the bill can be cancelled instead. */
  function charge(need: Need, due: number, cancelled: () => void) {
    Object.assign(need, { due, bill: undefined })
    if (!due) return
    const bill = bills.open({
      memberId: need.member.id,
      amount: due,
      title: need.title,
      type: 'S',
      orderSns: [String(need.orderId)],
      checkTime: () => lapse(need),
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
        need.flows.push(record(Flow.FLOW_PAID))
        settle(need)
        if (need.workman) earn(need, fee)
      },
      // An order that has ended has no bill any more, and needs nothing done.
      onCancelled: () => need.bill && cancelled(),
    })
    need.bill = bill
  }
  /** The customer chooses anew. */
  const reopen = (need: Need) =>
    void Object.assign(need, {
      status: Status.SERVICE_WAIT_OFFER,
      workman: undefined,
      due: need.budget,
      bill: undefined,
    })
  /** From now on the order is his. */
  function engage(need: Need, workman: WorkmanRecord) {
    const { name, photo } = workman
    Object.assign(need, { workman, workmanFace: { name, photo }, engageTime: now() })
  }
  /** Nothing is left to pay: the workman who was booked or chosen has the order now. */
  function settle(need: Need) {
    if (need.type === Type.SERVICE_TYPE_APPOINTED && !need.workman) {
      const [booked] = need.named
      booked.accepted = 1
      engage(need, booked.workman)
    }
    need.sold?.()
    Object.assign(need, { due: undefined, bill: undefined, sold: undefined })
    proceed(need, need.workman ? Status.SERVICE_WAIT_BOOK : Status.SERVICE_WAIT_ACCEPT)
    if (!need.minutes || need.bookingTime) return
    need.bookingTime = timeText(+now() + need.minutes * minute).slice(0, 16)
    take('book', need, { time: need.bookingTime, remarks: `约${need.minutes}分钟` })
  }

  /** Gives a fee back, for which an application was agreed to or a ruling granted it. */
  function payBack(need: Need, { id }: Pick<Refund, 'id'>, fee: PaidFee, isAdvanced = false) {
    if (fee.refundTime) throw new Refused('该费用已退款')
    fee.refundTime = now()
    return refunds.file({
      applyId: id,
      billOrderId: fee.billOrderId,
      memberId: need.member.id,
      amount: fee.amount,
      shares: ledger.refund(fee.id),
      seller: need.workman,
      isAdvanced,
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
    refund.flows.push(record(Flow.FLOW_REFUND_AGREED, { remarks: `退款￥${yuan(fee.amount)}` }))
    payBack(need, refund, fee)
  }
  /** Cancels an order: whatever was paid goes back, and what is still to be paid falls away. */
  function end(need: Need, reason: string) {
    const { bill } = need
    const paid = need.fees.filter(fee => !fee.refundTime)
    for (const fee of paid) payBackUnasked(need, fee, reason)
    if (!need.fees.length) need.unpaid?.()
    need.flows.push(record(Flow.FLOW_CANCEL, paid.length ? `${reason}（已付费用已退回）` : reason))
    // What nobody has paid for keeps the price that it had.
    const due = need.fees.length ? undefined : need.due
    Object.assign(need, { status: Status.SERVICE_CANCELLED, due, bill: undefined, endTime: now() })
    if (bill?.status === 'wait') bills.cancel(bill.billOrderId, need.member)
  }

  return {
    /** Newest first. */
    all: () =>
      [...needs.values()]
        .map(lapse)
        .reverse()
        .sort((one, other) => +other.createTime - +one.createTime),
    byId,
    isOpenTo,
    oversees,
    judges,
    record,
    add,
    turn,
    take,
    proceed,
    earn,
    charge,
    reopen,
    engage,
    settle,
    fileRefund,
    payBack,
    end,
  }
}
export type OrderRegister = ReturnType<typeof createOrderRegister>
