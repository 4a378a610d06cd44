/**
 * Needs and service orders on their way from publishing to the review. Each function is a step that one side takes;
 * it refuses whoever may not take it and whatever the order's state does not allow.
 */
import type { CommentReply } from '../../src/types/comment'
import type { ServiceOrderSubmit } from '../../src/types/services'
import {
  AppointmentReply,
  ServiceFlowCode as Flow,
  ServiceOrderStatus as Status,
  ServiceOrderType as Type,
  type AppointmentAnswer,
  type NeedForm,
  type OfferForm,
  type OfferRemarks,
  type ServiceOrderGoods,
  type ServiceReviewForm,
  type SiteReport,
  type VisitBooking,
} from '../../src/types/serviceOrders'
import { now } from '../clock'
import { expectRead, typedAmount } from '../amounts'
import { dayText, realDay, timeText } from '../format'
import { Refused, found, movedOn } from '../refused'
import { keyValues, parsed, plainRows, words } from '../shapes'
import { idList, textList } from '../lists'
import { createDeliveries } from './deliveries'
import { createLocalOrders } from './localOrders'
import type { World } from './parts'
import type { Member } from './people'
import { district } from './regions'
import {
  bookingAnswers,
  bookingSite,
  chosenSkus,
  isSameDay,
  isTimeUp,
  orderedGoods,
  priceOf,
  readBookingTime,
  takesBookings,
} from './serviceBookings'
import { createEndings } from './serviceEndings'
import { createOrderPayments } from './serviceOrderPayments'
import { isRefusedByAll, isUnpaid, namedIn, type Need, type StoredOffer } from './serviceOrderRecords'
import { createOrderRegister, flowStep } from './serviceOrderRegister'
import { createServiceRefunds } from './serviceRefunds'
import { createSeats } from './serviceSeats'
import type { WorkmanRecord } from './workmen'

/**
 * Today itself passes, since only a day text smaller than today's is refused. The texts are
 * compared as strings, which works as long as `realDay` and `dayText` write the day in the same
 * form.
 */
function dayFromToday(typed: string, now: Date) {
  const day = realDay(typed)
  if (!day) throw new Refused('请选择时间')
  if (day < dayText(now)) throw new Refused('时间不能早于当前时间')
  return day
}

/**
 * A step asks `turn` for the order, which lets the member through or refuses him, then makes its
 * own checks, and lets `take` record the step and move the order. Checks belong before `take`, so
 * that a refusal leaves the order as it was. `register` holds the orders and `payments` what is
 * due for them; the parts spread in below work on the same two, so all of them see one set of
 * orders.
 */
export function createServiceOrders(world: World) {
  const { ids, services, workmen, forms, ledger, people, regions } = world
  const register = createOrderRegister(world)
  const payments = createOrderPayments(register, world)
  const { all, byId, isOpenTo, add, turn, take } = register
  const { earn, engage, settle, charge, dropUnpaid, close, end } = payments
  const seats = createSeats(register, world)
  const { isBed, isOccupied } = seats

  // The object has a name because some methods need others of it: `review` calls
  // `orders.reviewsOf`, and `checkIn` calls `orders.setOut`, which comes from one of the spread
  // parts. A key that is written twice goes to the later one, so the order of the spreads matters
  // if names ever collide.
  const orders = {
    all,
    byId,
    isOpenTo,
    held: register.held,
    oversees: register.oversees,
    /**
     * The latest order of each customer whom somebody has served, in all his roles or in one; to be chosen by one is not
     * enough.
     */
    customersOf(server: Member, role?: string) {
      // An order without fees counts once it has a `startTime`, which `checkIn` sets; otherwise
      // customers served for nothing would be missing.
      const served = all().filter(
        ({ member, workman, fees, startTime }) =>
          workman?.member === server &&
          (!role || workman.role === role) &&
          (fees.length > 0 || startTime) &&
          !people.hasLeft(member.id),
      )
      // Keeps the first order found for each customer. That is the latest one only as long as
      // `all` lists new orders first.
      return served.filter(({ member }, place) => served.findIndex(need => need.member === member) === place)
    },
    ...createLocalOrders(register, payments, world),
    ...createServiceRefunds(register, payments, world),
    ...createEndings(register, payments, seats, world),
    ...createDeliveries(register, payments, world),

    /** Tells workmen of a need; what its customer has bought can be `linked` to it. */
    publish(member: Member, form: NeedForm, linked: ServiceOrderGoods[] = [], delivery?: Need['delivery']) {
      // A published need has to name a fee above zero, while an offer may come to nothing. For a
      // bidding need this amount is just the budget, and `choose` later charges the price of the
      // offer instead.
      const due = typedAmount(form.orderFee)
      if (!due) throw new Refused('服务费用必须大于0')
      const kind = found(services.kinds.get(Number(form.serveType)), '服务类型')
      const isBidding = Number(form.orderType) === Type.SERVICE_TYPE_BIDDING
      const named = idList(form.appointWorkman).map(id => ({
        workman: workmen.byId(id),
        accepted: AppointmentReply.APPOINTMENT_OPEN,
      }))
      if (!named.every(({ workman }) => services.isInBusiness(workman))) throw new Refused('该用户已停止服务')
      if (named.length > 5) throw new Refused('最多选择5人')
      if (named.some(({ workman }) => workman.member.id === member.id)) throw new Refused('不能指派自己')
      const regionCode = district(form.regionCode, '请选择所在区域')
      const address = String(form.address ?? '')
      if (!delivery && !regions.mayHold(regionCode, address)) throw new Refused('详细地址不在所选区域，请重新选择')
      // The whole argument is evaluated before `add` runs, so a missing title or phone, or a valid
      // date in the past, still refuses the form without leaving a half-made order. `tenderLimit`
      // depends on the type: a bidding need takes the typed number, rounded and not below 0, the
      // other kind the count of named workmen.
      const need = add({
        member,
        type: isBidding ? Type.SERVICE_TYPE_BIDDING : Type.SERVICE_TYPE_GRAB,
        status: isBidding ? Status.SERVICE_WAIT_OFFER : Status.SERVICE_WAIT_PAY,
        title: words(form.needsTitle, '请用一句话说清楚您的需求'),
        remarks: String(form.needsRemarks ?? '').slice(0, 200),
        serveType: kind.id,
        site: {
          regionCode,
          address,
          lal: String(form.lal ?? ''),
          tel: words(form.contactPhone, '请填写联系人信息'),
          receiverName: words(form.name, '请填写联系人信息'),
        },
        delivery,
        expectServeTime: Number(form.expectedServeTime) || 1,
        validDate: dayFromToday(form.validDate, now()),
        tenderLimit: isBidding ? Math.max(0, Math.round(Number(form.tenderLimit) || 0)) : named.length,
        due,
        named,
        goods: [
          ...plainRows<NeedForm['goods'][number]>(form.goods).map(({ goodsName, goodsSku, goodsNum, goodsPic }) => ({
            goodsName: String(goodsName ?? ''),
            goodsSku: JSON.stringify(keyValues(goodsSku)),
            goodsNum: Number(goodsNum),
            goodsPic: String(goodsPic ?? ''),
          })),
          ...linked,
        ],
      })
      need.flows.push(flowStep(Flow.FLOW_PUBLISHED))
      // A bidding need has no price until an offer is chosen, so `charge` waits for `choose`; the
      // other kind is charged its fee at once.
      if (!isBidding) charge(need, due)
      return need
    },

    /** Orders SKUs of a service product from its workman; he quotes a price first where there is no fixed one. */
    submit(member: Member, form: ServiceOrderSubmit) {
      // Nothing in this method awaits, so within this process no other order can take the place
      // between the check by `isFree` and the call of `add`.
      const service = services.byId(Number(form.serviceId))
      const { workman } = service
      if (!services.isPublic(service)) throw new Refused('服务已下架')
      if (workman.closedFor) throw new Refused(workman.closedFor)
      if (workman.member.id === member.id) throw new Refused('不能购买自己的服务')
      const typedTime = String(form.bookingTime ?? '')
      const bookingTime = readBookingTime(typedTime)
      const chosen = chosenSkus(service, form.skus, sku => seats.limitOf(service, sku))
      const lines = chosen.map(line => ({ ...line, isBed: isBed(service, line.sku) }))
      // The price is worked out here from the chosen SKUs. The amount in the form is merely held
      // against it, and `charge` below gets this price, not the typed one.
      const price = priceOf(lines)
      expectRead(form.payAmount, price, '请重新下单')
      if (!typedTime && takesBookings(service)) throw new Refused('请先预约时间')
      const skuIds = lines.map(({ sku }) => sku.skuId)
      if (bookingTime && isTimeUp(bookingTime)) throw new Refused('预约时间已过，请重新选择')
      if (typedTime && !seats.isFree(service, skuIds, typedTime)) throw new Refused('预约已满，请重新选择')

      // Where `isTending` is set, the order waits for a quote: its workman is the one who is
      // named, and a `tenderLimit` of 1 means that his offer fills it. Otherwise it goes straight
      // to payment.
      const need = add({
        member,
        type: service.isTending ? Type.SERVICE_TYPE_BIDDING : Type.SERVICE_TYPE_APPOINTED,
        status: service.isTending ? Status.SERVICE_WAIT_OFFER : Status.SERVICE_WAIT_PAY,
        title: service.serviceName,
        remarks: lines.map(({ sku }) => sku.skuData).join('，'),
        serveType: service.serveTypeId,
        site: bookingSite(world, service, member, Number(form.addressId)),
        named: [{ workman, accepted: AppointmentReply.APPOINTMENT_OPEN }],
        tenderLimit: 1,
        goods: orderedGoods(lines),
        booking: { service, lines },
        servicePlace: service.servicePlace,
        bookingTime,
        answers: bookingAnswers(forms, service, member, form.appointment),
      })
      need.flows.push(flowStep(Flow.FLOW_ORDER_SUBMITTED))
      // Without a quote there is nothing to charge yet; `choose` does that later.
      if (service.isTending) return need
      charge(need, price)
      // A price of 0 leaves no payment to wait for, so the order is settled in the same call.
      if (!need.due) settle(need)
      return need
    },
    isFree: seats.isFree,
    bookedDates: seats.bookedDates,
    limitOf: seats.limitOf,

    /** A workman takes a need or, where the customer named him, refuses it. */
    answer(member: Member, { orderId, accepted, remarks }: AppointmentAnswer) {
      // The answer is turned into a number first, so the text '0' refuses just as 0 does; a
      // missing answer gives NaN and refuses too.
      if (Number(accepted)) {
        const { workman, status } = byId(orderId)
        // Asked before `turn`, so that whoever comes second hears that a colleague was faster, not
        // merely that the step is closed. The workman who has the order himself passes on to
        // `turn`.
        if (workman && workman.member !== member) throw movedOn('手慢了，订单已被其他师傅接走', status)
        const need = turn('take', member, orderId)
        const named = namedIn(need, member)
        if (named) named.accepted = AppointmentReply.APPOINTMENT_ACCEPTED
        // A named workman takes the order in the role he was named for; anybody else in the role
        // that `workmen.doing` finds for this kind of service. Fees paid while nobody had the
        // order are handed to `earn` after that, when it is settled who gets it.
        engage(need, named?.workman ?? workmen.doing(member, need.serveType))
        for (const fee of need.fees) earn(need, fee)
        return take('take', need)
      }
      const need = turn('refuse', member, orderId)
      // The `!` rests on `turn`, since `refuse` belongs to the side `named`. The reason is read
      // before anything is assigned, so a refusal without one leaves the answer open.
      Object.assign(namedIn(need, member)!, {
        accepted: AppointmentReply.APPOINTMENT_REFUSED,
        remarks: words(remarks, '请输入拒绝原因'),
      })
      if (isRefusedByAll(need)) end(need, `师傅已拒接：${remarks}`)
    },
    hide: (member: Member, id: number) => byId(id).hiddenFrom.add(member.id),

    // An offer leaves the order's status alone, because more may follow while it waits; that is
    // why `take` is not called here.
    offer(member: Member, form: OfferForm) {
      const need = turn('offer', member, form.orderId)
      if (need.offers.some(offer => offer.workman.member.id === member.id))
        throw movedOn('您已报价', need.offers.length)
      // A limit of 0 means no limit. With a limit of 3, the offer that finds three others is
      // refused.
      if (need.tenderLimit && need.offers.length >= need.tenderLimit) throw movedOn('报价人数已满', need.offers.length)
      const named = namedIn(need, member)
      need.offers.push(readOffer(named?.workman ?? workmen.doing(member, need.serveType), form, false))
      // Set after `readOffer`, so an offer that cannot be read does not count as an acceptance.
      if (named) named.accepted = AppointmentReply.APPOINTMENT_ACCEPTED
    },
    choose(member: Member, id: number, workmanId: number) {
      const need = turn('choose', member, id)
      const offer = found(
        need.offers.find(({ workman }) => workman.workmanId === Number(workmanId)),
        '报价',
      )
      take('choose', need)
      engage(need, offer.workman)
      // Keeps the amount that the customer published before `charge` is given the price of the
      // offer. An offer of 0 is not settled here: the customer still has to confirm it through
      // `confirmFree`.
      need.budget = need.due
      charge(need, offer.price)
    },
    /** The customer confirms an order that costs nothing. */
    confirmFree(member: Member, id: number) {
      const need = turn('confirmFree', member, id)
      if (need.due) throw new Refused('请先支付服务费用')
      // The step is recorded under the flow code for a payment, so the text of its timeline entry
      // is replaced, as nothing was paid. It has no target status; `settle` carries the order on.
      take('confirmFree', need).curFlowCh = '确认订单'
      settle(need)
    },
    cancel(member: Member, id: number, reason: string) {
      const need = turn('cancel', member, id)
      // An order that no workman has can be called off without further conditions. `due` is
      // compared with undefined, so even a due of 0 stops the cancelling once somebody has the
      // order.
      const { workman, bill, due, fees, startTime } = need
      // An offer that was chosen and not paid goes back with its bill.
      const refusal =
        bill?.status === 'wait' ? '报价已选定，在“我的”的待支付中点账单旁的“×”即可退回' : '师傅已接单，不能取消'
      // What was agreed for nothing can be called off until somebody has come; what was paid is asked back.
      if (workman && (due !== undefined || fees.length || startTime)) throw movedOn(refusal, need.status)
      // The reason is read before `end` runs, so an empty one leaves the order standing.
      end(need, words(reason, '请输入取消的原因或说明'))
    },

    // The workman picks a day, and the booked hour goes with it: `slice(10)` is what follows the
    // ten characters of the day, such as ' 14:00'. Without a booked time, or on the same day,
    // `moved` stays undefined and the checks for a full or past time do not apply.
    book(member: Member, { orderId, time, remarks = '' }: VisitBooking) {
      const need = turn('book', member, orderId)
      const day = dayFromToday(time, now())
      const { bookingTime, booking } = need
      // It moves with its hour, to one that is free; what it leaves is free for others.
      const moved = bookingTime && !isSameDay(bookingTime, day) ? day + bookingTime.slice(10) : undefined
      const skuIds = booking?.lines.map(({ sku }) => sku.skuId)
      const isFull = !!moved && !!booking && isOccupied(booking.service, skuIds!, moved, need)
      const isPossible = !!moved && !isFull && !isTimeUp(moved)
      // Who has been there already can be noted afterwards, which takes no place from today's guests.
      const isNote = isTimeUp(bookingTime ?? '') && day === dayText(now())
      if (moved && !isPossible && !isNote) throw new Refused(`${isFull ? '预约已满' : '预约时间已过'}，请重新选择`)
      // Where a past visit is noted today and its hour cannot be had, the old booking time stays.
      // Then `agreed` lies on another day, and the timeline gets the bare day instead of a day
      // with an hour.
      if (isPossible) need.bookingTime = moved
      const agreed = need.bookingTime ?? ''
      take('book', need, { time: isSameDay(agreed, day) ? agreed : day, remarks })
    },
    checkIn(member: Member, { orderId, remarks, pic }: SiteReport) {
      const need = turn('checkIn', member, orderId)
      take('checkIn', need, remarks, words(pic, '请拍摄凭证'))
      // A second visit is checked in too and gets its timeline entry, but `startTime` stays that
      // of the first visit and `setOut` does not run again.
      if (need.startTime) return
      need.startTime = now()
      orders.setOut(need)
    },
    proposeSecond(member: Member, form: OfferForm & { time: string }) {
      const need = turn('proposeSecond', member, form.orderId)
      if (!services.isInBusiness(need.workman!)) throw new Refused('您已停止接单，请完成客户已付款的服务')
      // Called for its refusal alone: the day it returns is not used, and this method does not
      // store the typed time.
      dayFromToday(form.time, now())
      // Marked as a second offer, by which the refunds later tell the fee of this visit from
      // earlier ones.
      const offer = readOffer(need.workman!, form, true)
      need.offers.push(offer)
      take('proposeSecond', need, offer.remarks)
    },
    /** The workman comes again: at once where that costs nothing, else once it is paid. */
    confirmSecond(member: Member, id: number) {
      const need = turn('confirmSecond', member, id)
      take('confirmSecond', need)
      // The last offer is the proposal, because `proposeSecond` pushed it and `offer` is closed by
      // then. `take` comes first, since it sets the status to waiting for payment, and `settle`
      // has to carry a free visit on from there.
      charge(need, need.offers.at(-1)!.price)
      if (!need.due) settle(need)
    },
    submitWork(member: Member, { orderId, remarks, pic }: SiteReport) {
      // Arguments are evaluated from left to right: first whether the member may take the step,
      // then whether there is a photo, and `take` runs once both have passed.
      take('submitWork', turn('submitWork', member, orderId), remarks, words(pic, '请拍摄现场图'))
    },
    accept(member: Member, id: number) {
      // This is open while a second visit is proposed or waits for payment as well, so a customer
      // can finish without it. What is unpaid is dropped before the order is closed.
      const need = turn('accept', member, id)
      if (isUnpaid(need)) throw movedOn('请先支付服务费用', need.status)
      dropUnpaid(need, '服务已完成')
      take('accept', need)
      close(need)
      ledger.finish(need.orderId)
    },

    reviewsOf: (need: Need) => workmen.reviews.filter(review => review.orderId === need.orderId),
    review(member: Member, form: ServiceReviewForm) {
      const need = turn('review', member, form.orderId)
      // An order can have two reviews; the third is refused.
      if (orders.reviewsOf(need).length >= 2) throw new Refused('您已评价过该订单')
      const score = Number(form.score)
      // Written as a negation so that NaN is refused as well, since it fails both comparisons.
      // Fractions such as 4.5 pass.
      if (!(score >= 1 && score <= 5)) throw new Refused('请评分')
      // New reviews go to the front. An anonymous one hides name and picture, but `memberId` still
      // records who wrote it.
      workmen.reviews.unshift({
        id: ids.next(),
        workmanId: need.workman!.workmanId,
        memberId: member.id,
        serviceId: need.booking?.service.serviceId,
        orderId: need.orderId,
        userPhoto: form.anonymous ? '/static/logo.png' : member.icon,
        userName: form.anonymous ? '匿名用户' : member.nickname,
        score,
        createTime: timeText(now()),
        content: words(form.content, '请输入评价').slice(0, 200),
        pic: textList(form.pic),
        tag: textList(form.tag).slice(0, 4).join(','),
        replyContent: '',
      })
    },
    reply(member: Member, { id, content }: CommentReply) {
      const review = found(
        workmen.reviews.find(review => review.id === Number(id)),
        '评价',
      )
      // The review holds the id of a role, so the member behind that role is looked up and
      // compared. An empty `replyContent` is what marks a review as unanswered.
      if (people.byRoleId(review.workmanId) !== member) throw new Refused('只能回复对自己的评价')
      if (review.replyContent) throw new Refused('您已回复过该评价')
      review.replyContent = words(content, '请输入评价').slice(0, 200)
    },
  }

  // Reads the form of a first or second offer. With `payWay` '2' the typed price is not even
  // looked at and the offer costs 0. The price is kept in hundredths, while the stored remarks
  // carry it in whole units: 12050 becomes an `offerPrice` of 120.5, replacing whatever the
  // remarks said.
  function readOffer(workman: WorkmanRecord, form: OfferForm, isSecond: boolean): StoredOffer {
    const [remarks] = plainRows<Partial<OfferRemarks>>([form.remarks ? parsed(form.remarks) : {}])
    const price = remarks.payWay === '2' ? 0 : typedAmount(form.offerPrice)
    const text = JSON.stringify({ ...remarks, offerPrice: price / 100 })
    return { workman, price, time: now(), remarks: text, feeList: JSON.stringify(plainRows(form.feeList)), isSecond }
  }
  return orders
}
export type ServiceOrders = ReturnType<typeof createServiceOrders>
