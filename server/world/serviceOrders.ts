/**
 * Needs and service orders on their way from publishing to acceptance. Each function is a step that one side takes;
 * it refuses whoever may not take it and whatever the order's state does not allow.
 */
import { AfterSaleStatus } from '../../src/types/afterSales'
import type { AuditType } from '../../src/types/audit'
import type { CommentReply } from '../../src/types/comment'
import type { KeyValueRow } from '../../src/types/options'
import { ServicePlace, type ServiceOrderSubmit } from '../../src/types/services'
import {
  ServiceFlowCode as Flow,
  ServiceOrderStatus as Status,
  ServiceOrderType as Type,
  type AppointedWorkman,
  type AppointmentAnswer,
  type FeeRefundForm,
  type FlowStep,
  type NeedForm,
  type OfferForm,
  type OfferRemarks,
  type ServiceAppeal,
  type ServiceAppealRuling,
  type ServiceOrderGoods,
  type ServiceReviewForm,
  type SiteReport,
  type VisitBooking,
} from '../../src/types/serviceOrders'
import { now } from '../clock'
import { cents, dayText, realDay, timeText, yuan } from '../format'
import { Refused, found } from '../kit'
import type { Ids } from '../world'
import type { AuditDesks } from './audits'
import type { Bill, Bills } from './bills'
import type { Forms } from './forms'
import type { Member } from './people'
import { positionOf } from './places'
import { administrators } from './roles'
import { bookingAnswers, chosenSkus, isOffered, isRoomLabel, priceOf } from './serviceBookings'
import { flowNames, steps, type Side, type Step, type StepName } from './serviceOrderSteps'
import type { Services } from './services'
import type { WorkmanRecord, Workmen } from './workmen'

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
  bill?: Bill
  workman?: WorkmanRecord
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
  bookingTime?: string
  /** What the customer answered to the forms of a booked service, as it stood then. */
  answers: KeyValueRow[]
}

const { AFTERSALE_REVIEWING, AFTERSALE_DONE, AFTERSALE_REFUSED, AFTERSALE_APPEALING, AFTERSALE_APPEAL_DONE } =
  AfterSaleStatus

const words = (text: unknown, message: string) => {
  if (!String(text ?? '').trim()) throw new Refused(message)
  return String(text)
}
/** An amount that a user typed, in cents. */
function amount(typed: number | string | null) {
  if (!/^\d+(\.\d{0,2})?$/.test(String(typed))) throw new Refused('金额不正确')
  return cents(typed!)
}
function dayFromToday(typed: string, now: Date) {
  const day = realDay(typed)
  if (!day) throw new Refused('请选择时间')
  if (day < dayText(now)) throw new Refused('时间不能早于当前时间')
  return day
}

export const isAdministrator = (member: Member) => member.roles.some(role => administrators.includes(role))
const namedIn = ({ named }: Need, member: Member) => named.find(({ workman }) => workman.member.id === member.id)
const wasAppealed = ({ flows }: Need) => flows.some(({ curFlow }) => curFlow === Flow.FLOW_APPEAL_RAISED)
export const mayAppeal = ({ status }: Need) => steps.appeal.from.includes(status)
export const offersMade = (need: Need) => need.offers.filter(offer => !offer.isSecond)

export function createServiceOrders(
  ids: Ids,
  bills: Bills,
  services: Services,
  workmen: Workmen,
  forms: Forms,
  desks: AuditDesks,
) {
  const needs = new Map<number, Need>()

  const record = (curFlow: Flow, remarks: unknown = '', pic = ''): FlowStep => ({
    curFlow,
    curFlowCh: flowNames[curFlow],
    createTime: timeText(now()),
    remarks: typeof remarks === 'string' ? remarks : JSON.stringify(remarks),
    pic,
  })

  function add(given: Partial<Need> & Pick<Need, 'member' | 'type' | 'status' | 'title' | 'serveType'>): Need {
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
      validDate: dayText(new Date(+now() + 7 * 864e5)),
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

  const byId = (id: number) => found(needs.get(Number(id)), '订单')
  /** Whether a workman may take or bid for a need: named ones only, else whoever does such work in that city. */
  function isOpenTo(need: Need, member: Member) {
    const isWaiting = need.status === Status.SERVICE_WAIT_ACCEPT || need.status === Status.SERVICE_WAIT_OFFER
    if (!isWaiting || need.member.id === member.id || need.hiddenFrom.has(member.id)) return false
    if (need.named.length) return !!namedIn(need, member)?.accepted
    const { kinds, region } = workmen.of(member)
    return kinds.includes(need.serveType) && region.slice(0, 4) === need.regionCode.slice(0, 4)
  }

  const isHolder = ({ workman }: Need, member: Member) => workman?.member.id === member.id
  const sides: Record<Side, [test: (need: Need, member: Member) => boolean, refusal: string]> = {
    customer: [(need, member) => need.member.id === member.id, '订单不存在'],
    invited: [isOpenTo, '您不能接这个订单'],
    named: [(need, member) => namedIn(need, member)?.accepted === 2, '您没有被指派这个订单'],
    holder: [isHolder, '这不是您的订单'],
    // After an appeal the workman has no say any more.
    judge: [(need, member) => isAdministrator(member) || (isHolder(need, member) && !wasAppealed(need)), '没有权限'],
    administrator: [(_, member) => isAdministrator(member), '没有权限'],
  }
  /** The order, for the member whose turn this step is. */
  function turn(name: StepName, member: Member, id: number) {
    const need = byId(id)
    const { by, from }: Step = steps[name]
    const [isAllowed, refusal] = sides[by]
    // Whom an order does not concern learns nothing of its state.
    if (by !== 'invited' && !isAllowed(need, member)) throw new Refused(refusal)
    if (!from.includes(need.status)) throw new Refused('订单状态已变化，请刷新后重试')
    if (!isAllowed(need, member)) throw new Refused(refusal)
    return need
  }
  /** Takes the step, and answers what the timeline now says of it. */
  function take(name: StepName, need: Need, remarks?: unknown, pic?: string) {
    const { to, flow }: Step = steps[name]
    const said = flow && record(flow, remarks, pic)
    if (said) need.flows.push(said)
    if (to === Status.SERVICE_REFUND_APPLIED || to === Status.SERVICE_APPEAL_RAISED) need.former = need.status
    if (to === 'paid') settle(need)
    else if (to === 'former') need.status = need.former
    else if (to !== undefined) need.status = to
    return said!
  }
  /** Moves an order on; while a refund or an appeal holds it, that shows once it is decided. */
  function proceed(need: Need, status: Status) {
    const isStopped = [Status.SERVICE_REFUND_APPLIED, Status.SERVICE_APPEAL_RAISED].includes(need.status)
    need[isStopped ? 'former' : 'status'] = status
  }

  /** What is to be paid next; the bill can be cancelled instead. */
  function charge(need: Need, due: number, cancelled: () => void) {
    Object.assign(need, { due, bill: undefined })
    if (!due) return
    need.bill = bills.open({
      memberId: need.member.id,
      amount: due,
      title: need.title,
      type: 'S',
      orderSns: [String(need.orderId)],
      lines: () => [
        {
          orderId: need.orderId,
          billOrderId: need.bill!.billOrderId,
          productPic: services.kinds.get(need.serveType)?.icon ?? '',
          productName: need.title,
          payAmount: yuan(due),
          productQuantity: 1,
        },
      ],
      onPaid() {
        need.fees.push({ id: ids.next(), amount: due, time: now() })
        need.flows.push(record(Flow.FLOW_PAID))
        settle(need)
      },
      onCancelled: () => need.bill && cancelled(),
    })
  }
  /** Nothing is left to pay: who booked a service has its workman, and a chosen one has the order. */
  function settle(need: Need) {
    if (need.type === Type.SERVICE_TYPE_APPOINTED && !need.workman) {
      const [booked] = need.named
      booked.accepted = 1
      need.workman = booked.workman
    }
    Object.assign(need, { due: undefined, bill: undefined })
    proceed(need, need.workman ? Status.SERVICE_WAIT_BOOK : Status.SERVICE_WAIT_ACCEPT)
  }

  function giveBack(fee: PaidFee) {
    if (fee.refundTime) throw new Refused('该费用已退款')
    fee.refundTime = now()
  }
  /** Cancels an order: whatever was paid goes back, and what is still to be paid falls away. */
  function end(need: Need, reason: string) {
    const { bill } = need
    need.fees.filter(fee => !fee.refundTime).forEach(giveBack)
    need.flows.push(record(Flow.FLOW_CANCEL, reason))
    Object.assign(need, { status: Status.SERVICE_CANCELLED, due: undefined, bill: undefined, endTime: now() })
    if (bill?.status === 'wait') bills.cancel(bill.billOrderId, need.member)
  }
  /** An unfinished order ends when all its money has gone back. */
  function endIfRefunded(need: Need) {
    const isOver = [Status.SERVICE_FINISHED, Status.SERVICE_CANCELLED].includes(need.status)
    if (!isOver && need.fees.every(fee => fee.refundTime)) end(need, '费用已全部退回')
  }
  /** The application that is meant, or the one that waits for the step, in the state that it needs. */
  function refundOf(need: Need, applyId: number, status: AfterSaleStatus) {
    const refund = need.refunds.find(refund =>
      Number(applyId) ? refund.id === Number(applyId) : refund.status === status,
    )
    if (found(refund, '退款申请').status !== status) throw new Refused('该申请已处理，请刷新后查看')
    return refund!
  }
  function move(refund: Refund, status: AfterSaleStatus, flow: FlowStep) {
    refund.status = status
    refund.flows.push(flow)
  }
  const waits: [AuditType, string, AfterSaleStatus][] = [
    ['SERVICE_ORDER_REFUND', '服务订单退款', AFTERSALE_REVIEWING],
    ['SERVICE_ORDER_APPEAL', '服务订单申诉', AFTERSALE_APPEALING],
  ]
  for (const [type, name, status] of waits)
    desks.set(type, {
      name,
      waiting: () =>
        [...needs.values()].flatMap(({ orderId, member, title, refunds }) =>
          refunds
            .filter(refund => refund.status === status)
            .map(({ id, time, fee, reason, pic }) => ({
              orderId,
              memberId: member.id,
              createTime: time,
              url: `/packages/me/afterSalesDetail/afterSalesDetail?applyId=${id}&role=admin`,
              values: [
                { key: '名称', value: title },
                { key: '退款金额', value: `￥${yuan(fee.amount)}` },
                { key: '原因', value: reason },
                { key: '图片', value: pic },
                { key: 'applyId', value: String(id) },
              ],
            })),
        ),
    })

  const orders = {
    /** Newest first. */
    all: () => [...needs.values()].reverse().sort((one, other) => +other.createTime - +one.createTime),
    byId,
    /** Every application for a refund with its order, newest first. */
    refunds: () =>
      [...needs.values()]
        .flatMap(need => need.refunds.map(refund => ({ need, refund })))
        .sort((one, other) => +other.refund.time - +one.refund.time),
    isOpenTo,

    publish(member: Member, form: NeedForm) {
      const due = amount(form.orderFee)
      if (!due) throw new Refused('服务费用必须大于0')
      const kind = found(services.kinds.get(Number(form.serveType)), '服务类型')
      const isBidding = Number(form.orderType) === Type.SERVICE_TYPE_BIDDING
      const named = String(form.appointWorkman ?? '')
        .split(',')
        .filter(Boolean)
        .map(id => ({ workman: workmen.byId(Number(id)), accepted: 2 as const }))
      if (named.length > 5) throw new Refused('最多选择5人')
      if (named.some(({ workman }) => workman.member.id === member.id)) throw new Refused('不能指派自己')
      const need = add({
        member,
        type: isBidding ? Type.SERVICE_TYPE_BIDDING : Type.SERVICE_TYPE_GRAB,
        status: isBidding ? Status.SERVICE_WAIT_OFFER : Status.SERVICE_WAIT_PAY,
        title: words(form.needsTitle, '请用一句话说清楚您的需求'),
        remarks: String(form.needsRemarks ?? '').slice(0, 200),
        serveType: kind.id,
        regionCode: words(form.regionCode, '请选择所在区域'),
        address: String(form.address ?? ''),
        lal: String(form.lal ?? ''),
        tel: words(form.contactPhone, '请填写联系人信息'),
        receiverName: words(form.name, '请填写联系人信息'),
        expectServeTime: Number(form.expectedServeTime) || 1,
        validDate: dayFromToday(form.validDate, now()),
        tenderLimit: isBidding ? Math.max(0, Math.round(Number(form.tenderLimit) || 0)) : named.length,
        due,
        named,
        goods: [
          ...(form.goods ?? []).map(({ goodsName, goodsSku, goodsNum, goodsPic }) => ({
            goodsName,
            goodsSku,
            goodsNum: Number(goodsNum),
            goodsPic,
          })),
          ...(form.relOrders ?? []).map(item => ({
            goodsName: item.productName,
            goodsSku: item.productAttr || '[]',
            goodsNum: item.productQuantity,
            goodsPic: item.productPic,
            productId: item.productId,
            relOrderId: item.orderSn,
          })),
        ],
      })
      need.flows.push(record(Flow.FLOW_PUBLISHED))
      if (!isBidding) charge(need, due, () => end(need, '账单已取消'))
      return need
    },

    /** Orders SKUs of a service product from its workman; he quotes a price first where there is no fixed one. */
    submit(member: Member, form: ServiceOrderSubmit) {
      const service = services.byId(Number(form.serviceId))
      const { workman } = service
      if (!services.isPublic(service)) throw new Refused('服务已下架')
      if (workman.closedFor) throw new Refused(workman.closedFor)
      if (workman.member.id === member.id) throw new Refused('不能购买自己的服务')
      const lines = chosenSkus(service, form.skus)
      const bookingTime = String(form.bookingTime ?? '')
      if (!bookingTime && service.isBooking && service.booking) throw new Refused('请先预约时间')
      if (bookingTime && !isRoomLabel(bookingTime) && !orders.isFree(service.serviceId, bookingTime))
        throw new Refused('预约已满，请重新选择')
      const isAtCustomer = service.servicePlace === ServicePlace.atCustomer
      const address = member.addresses.find(address => address.defaultStatus)

      const need = add({
        member,
        type: service.isTending ? Type.SERVICE_TYPE_BIDDING : Type.SERVICE_TYPE_APPOINTED,
        status: service.isTending ? Status.SERVICE_WAIT_OFFER : Status.SERVICE_WAIT_PAY,
        title: service.serviceName,
        remarks: [bookingTime && `预约时间：${bookingTime}`, ...lines.map(({ sku }) => sku.skuData)]
          .filter(Boolean)
          .join('，'),
        serveType: service.serveTypeId,
        regionCode: isAtCustomer && address ? address.region : service.region,
        address: isAtCustomer ? (address?.detailAddress ?? '') : service.address,
        lal: isAtCustomer ? positionOf(address?.region ?? '') : service.lal,
        named: [{ workman, accepted: 2 }],
        tenderLimit: 1,
        goods: lines.map(({ sku, quantity }) => ({
          goodsName: service.serviceName,
          goodsSku: JSON.stringify([{ key: '规格', value: sku.skuData }]),
          goodsNum: quantity,
          goodsPic: sku.pic,
          relServiceId: service.serviceId,
        })),
        serviceId: service.serviceId,
        bookingTime,
        answers: bookingAnswers(forms, service, member, form.appointment),
      })
      need.flows.push(record(Flow.FLOW_ORDER_SUBMITTED))
      if (!service.isTending) charge(need, priceOf(lines), () => end(need, '账单已取消'))
      return need
    },
    /** Whether nobody has a day, or a time of it, that the service offers. */
    isFree: (serviceId: number, bookingTime: string) =>
      isOffered(services.byId(serviceId), bookingTime, now()) &&
      ![...needs.values()].some(
        need =>
          need.serviceId === serviceId && need.bookingTime === bookingTime && need.status !== Status.SERVICE_CANCELLED,
      ),

    /** A workman takes a need or, where the customer named him, refuses it. */
    answer(member: Member, { orderId, accepted, remarks }: AppointmentAnswer) {
      if (Number(accepted)) {
        if (byId(orderId).workman) throw new Refused('手慢了，订单已被其他师傅接走')
        const need = turn('take', member, orderId)
        const named = namedIn(need, member)
        if (named) named.accepted = 1
        need.workman = workmen.of(member)
        return take('take', need)
      }
      const need = turn('refuse', member, orderId)
      Object.assign(namedIn(need, member)!, { accepted: 0, remarks: words(remarks, '请输入拒绝原因') })
      if (need.named.every(({ accepted }) => accepted === 0)) end(need, `师傅已拒接：${remarks}`)
    },
    hide: (member: Member, id: number) => byId(id).hiddenFrom.add(member.id),

    offer(member: Member, form: OfferForm) {
      const need = turn('offer', member, form.orderId)
      if (need.offers.some(offer => offer.workman.member.id === member.id)) throw new Refused('您已报价')
      if (need.tenderLimit && need.offers.length >= need.tenderLimit) throw new Refused('报价人数已满')
      need.offers.push(readOffer(workmen.of(member), form, false))
      const named = namedIn(need, member)
      if (named) named.accepted = 1
    },
    choose(member: Member, id: number, workmanId: number) {
      const need = turn('choose', member, id)
      const offer = found(
        need.offers.find(({ workman }) => workman.workmanId === Number(workmanId)),
        '报价',
      )
      const budget = need.due
      take('choose', need)
      need.workman = offer.workman
      charge(need, offer.price, () =>
        Object.assign(need, { status: Status.SERVICE_WAIT_OFFER, workman: undefined, due: budget, bill: undefined }),
      )
    },
    /** The customer confirms an order that costs nothing. */
    confirmFree(member: Member, id: number) {
      const need = turn('confirmFree', member, id)
      if (need.due) throw new Refused('请先支付服务费用')
      take('confirmFree', need).curFlowCh = '确认订单'
    },
    cancel(member: Member, id: number, reason: string) {
      const need = turn('cancel', member, id)
      if (need.workman) throw new Refused('师傅已接单，不能取消')
      end(need, words(reason, '请输入取消的原因或说明'))
    },

    book(member: Member, { orderId, time, remarks = '' }: VisitBooking) {
      const need = turn('book', member, orderId)
      take('book', need, { time: dayFromToday(time, now()), remarks })
    },
    checkIn(member: Member, { orderId, remarks, pic }: SiteReport) {
      const need = turn('checkIn', member, orderId)
      take('checkIn', need, remarks, words(pic, '请拍摄凭证'))
      need.startTime ??= now()
    },
    proposeSecond(member: Member, form: OfferForm & { time: string }) {
      const need = turn('proposeSecond', member, form.orderId)
      dayFromToday(form.time, now())
      const offer = readOffer(need.workman!, form, true)
      need.offers.push(offer)
      take('proposeSecond', need, offer.remarks)
    },
    /** The workman comes again: at once where that costs nothing, else once it is paid. */
    confirmSecond(member: Member, id: number) {
      const need = turn('confirmSecond', member, id)
      take('confirmSecond', need)
      charge(need, need.offers.at(-1)!.price, () => {
        Object.assign(need, { due: undefined, bill: undefined })
        proceed(need, Status.SERVICE_SECOND_PROPOSED)
      })
      if (!need.due) settle(need)
    },
    submitWork(member: Member, { orderId, remarks, pic }: SiteReport) {
      take('submitWork', turn('submitWork', member, orderId), remarks, words(pic, '请拍摄现场图'))
    },
    accept(member: Member, id: number) {
      const need = turn('accept', member, id)
      take('accept', need)
      need.endTime = now()
    },

    applyRefund(member: Member, form: FeeRefundForm) {
      const need = turn('applyRefund', member, form.orderId)
      const fee = found(
        need.fees.find(fee => fee.id === Number(form.refundFeeId) && !fee.refundTime),
        '可退费用',
      )
      const reason = words(form.remarks, '请输入申请原因')
      const pic = String(form.pic ?? '')
      need.refunds.push({
        id: ids.next(),
        fee,
        status: AFTERSALE_REVIEWING,
        reason,
        pic,
        time: now(),
        refusal: '',
        isGranted: false,
        flows: [take('applyRefund', need, { remarks: reason }, pic)],
      })
    },
    /** The workman who has the order or an administrator agrees or, with a reason, refuses. */
    decideRefund(member: Member, id: number, applyId: number, agree: boolean, remarks = '') {
      const name = agree ? 'agreeRefund' : 'refuseRefund'
      const need = turn(name, member, id)
      const refund = refundOf(need, applyId, AFTERSALE_REVIEWING)
      if (agree) {
        giveBack(refund.fee)
        move(refund, AFTERSALE_DONE, take(name, need, { remarks: `已退款￥${yuan(refund.fee.amount)}` }))
        return endIfRefunded(need)
      }
      refund.refusal = words(remarks, '请输入拒绝原因')
      move(refund, AFTERSALE_REFUSED, take(name, need, { remarks }))
    },
    appeal(member: Member, { orderId, applyId, remarks, pic = '' }: ServiceAppeal) {
      const need = turn('appeal', member, orderId)
      const refund = refundOf(need, applyId, AFTERSALE_REFUSED)
      const reason = words(remarks, '请输入申请原因')
      move(refund, AFTERSALE_APPEALING, take('appeal', need, { remarks: reason }, pic))
    },
    /** Ends an appeal; the fees that a ruling gives back are named one by one afterwards. */
    rule(member: Member, { orderId, applyId, remarks, isRefund }: ServiceAppealRuling) {
      const need = turn('rule', member, orderId)
      const refund = refundOf(need, applyId, AFTERSALE_APPEALING)
      move(refund, AFTERSALE_APPEAL_DONE, take('rule', need, words(remarks, '请详细说明处理结果')))
      refund.isGranted = !!isRefund
    },
    refundByRuling(member: Member, { orderId, applyId = 0, refundFeeId }: FeeRefundForm) {
      if (!isAdministrator(member)) throw new Refused('没有权限')
      const need = byId(orderId)
      if (!refundOf(need, applyId, AFTERSALE_APPEAL_DONE).isGranted) throw new Refused('该申诉未支持退款')
      const fee = need.fees.find(fee => fee.id === Number(refundFeeId))
      giveBack(found(fee, '可退费用'))
      endIfRefunded(need)
    },

    reviewsOf: (need: Need) => workmen.reviews.filter(review => review.orderId === need.orderId),
    review(member: Member, form: ServiceReviewForm) {
      const need = turn('review', member, form.orderId)
      if (orders.reviewsOf(need).length >= 2) throw new Refused('您已评价过该订单')
      const score = Number(form.score)
      if (!(score >= 1 && score <= 5)) throw new Refused('请评分')
      workmen.reviews.unshift({
        id: ids.next(),
        workmanId: need.workman!.workmanId,
        memberId: member.id,
        serviceId: need.serviceId,
        orderId: need.orderId,
        userPhoto: form.anonymous ? '/static/logo.png' : member.icon,
        userName: form.anonymous ? '匿名用户' : member.nickname,
        score,
        createTime: timeText(now()),
        content: words(form.content, '请输入评价').slice(0, 200),
        pic: String(form.pic ?? '')
          .split(',')
          .filter(Boolean),
        tag: String(form.tag ?? '')
          .split(',')
          .slice(0, 4)
          .join(','),
        replyContent: '',
      })
    },
    reply(member: Member, { id, content }: CommentReply) {
      const review = found(
        workmen.reviews.find(review => review.id === Number(id)),
        '评价',
      )
      if (workmen.byId(review.workmanId).member.id !== member.id) throw new Refused('只能回复对自己的评价')
      if (review.replyContent) throw new Refused('您已回复过该评价')
      review.replyContent = words(content, '请输入评价').slice(0, 200)
    },
  }

  function readOffer(workman: WorkmanRecord, form: OfferForm, isSecond: boolean): StoredOffer {
    const remarks = JSON.parse(form.remarks || '{}') as Partial<OfferRemarks>
    const price = remarks.payWay === '2' ? 0 : amount(form.offerPrice)
    const text = JSON.stringify({ ...remarks, offerPrice: price / 100 })
    return { workman, price, time: now(), remarks: text, feeList: JSON.stringify(form.feeList ?? []), isSecond }
  }
  return orders
}
export type ServiceOrders = ReturnType<typeof createServiceOrders>
