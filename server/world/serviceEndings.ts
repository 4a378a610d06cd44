/** Which service orders end by themselves, and what becomes of those whose customer or workman goes. */
import { AppointmentReply, ServiceOrderStatus as Status, ServiceOrderType as Type } from '../../src/types/serviceOrders'
import type { RoleName } from '../../src/types/user'
import type { World } from './parts'
import type { Member } from './people'
import { isTimeUp } from './serviceBookings'
import type { OrderPayments } from './serviceOrderPayments'
import { isAgreed, isRefusedByAll, isUnpaid, linesToBring, type Need } from './serviceOrderRecords'
import { isPast, type OrderRegister } from './serviceOrderRegister'
import { isOver } from './serviceOrderSteps'
import type { Seats } from './serviceSeats'
import type { WorkmanRecord } from './workmen'

const isAwaited = ({ status }: Need) => [Status.SERVICE_WAIT_ACCEPT, Status.SERVICE_WAIT_OFFER].includes(status)
/** Its last day is over and nobody has it; offers can still be chosen. */
const isLeft = (need: Need) => isPast(need) && !need.workman && !need.offers.length
/** The hour that was booked has come, and nobody has been there. */
const isMissed = ({ bookingTime, startTime }: Need) => !!bookingTime && !startTime && isTimeUp(bookingTime)

/** Whether this is the workman who goes. */
type IsMeant = (workman: WorkmanRecord) => boolean

const isPaid = ({ fees }: Need) => fees.some(({ refundTime }) => !refundTime)
/** A workman has offered or was named or booked, and nobody has the order yet. */
const isOpenWith = (need: Need, isMeant: IsMeant) =>
  (!need.workman || isUnpaid(need)) && [...need.named, ...need.offers].some(({ workman }) => isMeant(workman))

/** He has been there, and wants to be paid for coming again. */
const isSecondUnpaid = ({ status, startTime }: Need) =>
  !!startTime && [Status.SERVICE_SECOND_PROPOSED, Status.SERVICE_WAIT_PAY].includes(status)

export function createEndings(
  { all }: OrderRegister,
  { reopen, dropProposal, end }: OrderPayments,
  { isBedGone, isOffered }: Seats,
  { services }: World,
) {
  /** What is off sale, or of another size now; who has quoted a price for it stands by that. */
  const soldOut = ({ type, meal, booking }: Need) =>
    type !== Type.SERVICE_TYPE_APPOINTED
      ? undefined
      : (meal ?? booking)?.lines.find(
          ({ service, sku }) => services.isWithdrawn(service) || !service.skus.includes(sku),
        )
  /** Its hour is offered no more. */
  const isClosed = ({ type, booking, bookingTime }: Need) =>
    type === Type.SERVICE_TYPE_APPOINTED && booking && bookingTime && !isOffered(booking.service, bookingTime)
  /** What its customer reads, and when; what was paid goes back. */
  const endings: [reason: string | ((need: Need) => string), isTime: (need: Need) => unknown][] = [
    ['预约时间已过，没有师傅报价', need => isAwaited(need) && isMissed(need) && !need.offers.length],
    ['预约时间已过，没有付款', need => (isAwaited(need) || isUnpaid(need)) && isMissed(need)],
    [need => `${soldOut(need)!.service.serviceName}已售完`, need => isUnpaid(need) && soldOut(need)],
    ['该时间已停止预约', need => isUnpaid(need) && isClosed(need)],
    ['这一天已有人预订并付款', isBedGone],
    ['截止时间已过，没有付款', need => isUnpaid(need) && isLeft(need)],
    ['截止时间已过，没有师傅接单', need => isAwaited(need) && isLeft(need)],
    ['商品已退款或已发货，无需配送', need => need.delivery && !isAgreed(need) && !linesToBring(need).length],
  ]
  const running = () => all().filter(need => !isOver(need))

  /** Takes back what a workman has offered, and what he was named for. */
  function withdraw(need: Need, isMeant: IsMeant, reason: string) {
    if (need.workman && isMeant(need.workman)) reopen(need, reason)
    need.offers = need.offers.filter(({ workman }) => !isMeant(workman))
    const named = need.named.find(({ workman }) => isMeant(workman))
    if (named) Object.assign(named, { accepted: AppointmentReply.APPOINTMENT_REFUSED, remarks: reason })
    if (named && isRefusedByAll(need)) end(need, reason)
  }

  return {
    /** Ends what has waited for too long, or for what can't come any more. */
    passTime() {
      for (const need of running()) {
        const [reason] = endings.find(([, isTime]) => isTime(need)) ?? []
        if (reason) end(need, typeof reason === 'string' ? reason : reason(need))
      }
    },
    /** The orders that a member has to see through, or that others do for him. */
    binding: (member: Member) =>
      running().filter(need =>
        need.member === member ? isPaid(need) : need.workman?.member === member && !isUnpaid(need),
      ),
    /** Ends what a workman could still be paid for, in one of his roles or in all. */
    releaseWorkman(member: Member, reason: string, role?: RoleName) {
      const isMeant: IsMeant = workman => workman.member === member && (!role || workman.role === role)
      for (const need of running()) {
        if (isOpenWith(need, isMeant)) withdraw(need, isMeant, reason)
        else if (need.workman && isMeant(need.workman) && isSecondUnpaid(need)) dropProposal(need, reason)
      }
    },
    /** Ends what a customer has published, chosen or ordered. */
    releaseCustomer(customer: Member, reason: string) {
      for (const need of running()) if (need.member === customer) end(need, reason)
    },
  }
}
