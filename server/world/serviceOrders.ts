/**
 * Needs and service orders on their way from publishing to acceptance. Each function is a step that one side takes;
 * it refuses whoever may not take it and whatever the order's state does not allow.
 */
import { AfterSaleStatus } from '../../src/types/afterSale'
import type { AuditType } from '../../src/types/audit'
import type { CommentReply } from '../../src/types/comment'
import type { ServiceOrderSubmit } from '../../src/types/service'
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
} from '../../src/types/serviceOrder'
import { cents, dayText, timeText, yuan } from '../format'
import { Refused, found } from '../kit'
import type { Ids } from '../world'
import type { AuditDesks } from './audits'
import type { Bill, Bills } from './bills'
import type { Forms } from './forms'
import type { Member } from './people'
import { administrators } from './roles'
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
  flows: FlowStep[]
}
export interface Need {
  orderId: number
  member: Member
  type: Type
  status: Status
  /** Where the order goes on when a refund or appeal ends without a refund. */
  resumeAt: Status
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
}

const flowNames: Record<Flow, string> = {
  [Flow.FLOW_CANCEL]: '订单取消',
  [Flow.FLOW_PUBLISHED]: '发布需求',
  [Flow.FLOW_ORDER_SUBMITTED]: '提交订单',
  [Flow.FLOW_BOOKED]: '预约上门',
  [Flow.FLOW_PAID]: '支付成功',
  [Flow.FLOW_ON_SITE]: '到场登记',
  [Flow.FLOW_SECOND_SERVICE]: '二次服务报价',
  [Flow.FLOW_SECOND_CONFIRMED]: '确认二次服务',
  [Flow.FLOW_WORK_PHOTOS]: '提交服务结果',
  [Flow.FLOW_USER_FINISHED]: '确认完成',
  [Flow.FLOW_REFUND_APPLIED]: '申请退款',
  [Flow.FLOW_REFUND_AGREED]: '同意退款',
  [Flow.FLOW_REFUND_REJECTED]: '拒绝退款',
  [Flow.FLOW_APPEAL_RAISED]: '发起申诉',
  [Flow.FLOW_APPEAL_RESULT]: '申诉结果',
}
const { AFTERSALE_REVIEWING, AFTERSALE_DONE, AFTERSALE_REFUSED, AFTERSALE_APPEALING, AFTERSALE_APPEAL_DONE } =
  AfterSaleStatus
const refundable = [Status.SERVICE_WAIT_ACCEPT, Status.SERVICE_WAIT_BOOK, Status.SERVICE_BOOKED]
/** Where an order can be when its customer appeals against a refused refund. */
const underWay = [...refundable, Status.SERVICE_IN_PROGRESS, Status.SERVICE_WORK_SUBMITTED, Status.SERVICE_FINISHED]

const words = (text: unknown, message: string) => {
  if (!String(text ?? '').trim()) throw new Refused(message)
  return String(text)
}
/** An amount that a user typed, in cents. */
function amount(typed: number | string | null) {
  if (!/^\d+(\.\d{0,2})?$/.test(String(typed))) throw new Refused('金额不正确')
  return cents(typed!)
}
/** A day as the pickers write it, with or without leading zeros. */
function dayFromToday(typed: string, now: Date) {
  const [year, month, day] = String(typed).split(/\D/).map(Number)
  const text = [year, String(month).padStart(2, '0'), String(day).padStart(2, '0')].join('-')
  if (!day || text < dayText(now)) throw new Refused('时间不能早于当前时间')
  return text
}

export const isAdministrator = (member: Member) => member.roles.some(role => administrators.includes(role))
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
  /** Set while the sample orders are made, which lie in the past. */
  let sampleTime: Date | undefined
  const now = () => sampleTime ?? new Date()

  const step = (curFlow: Flow, remarks: unknown = '', pic = ''): FlowStep => ({
    curFlow,
    curFlowCh: flowNames[curFlow],
    createTime: timeText(now()),
    remarks: typeof remarks === 'string' ? remarks : JSON.stringify(remarks),
    pic,
  })

  function add(given: Partial<Need> & Pick<Need, 'member' | 'type' | 'status' | 'title' | 'serveType'>): Need {
    const need: Need = {
      orderId: ids.next(),
      resumeAt: given.status,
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
      ...given,
    }
    needs.set(need.orderId, need)
    return need
  }

  const byId = (id: number) => found(needs.get(Number(id)), '订单')
  /** The member's own order, in one of the states in which he may take the step. */
  function owned(member: Member, id: number, ...states: Status[]) {
    const need = byId(id)
    if (need.member.id !== member.id) throw new Refused('订单不存在')
    return inState(need, states)
  }
  function held(member: Member, id: number, ...states: Status[]) {
    const need = byId(id)
    if (need.workman?.member.id !== member.id) throw new Refused('这不是您的订单')
    return inState(need, states)
  }
  function inState(need: Need, states: Status[]) {
    if (!states.includes(need.status)) throw new Refused('订单状态已变化，请刷新后重试')
    return need
  }

  /** Whether a workman may take or bid for a need: named ones only, else whoever does such work in that city. */
  function isOpenTo(need: Need, member: Member) {
    const isWaiting = need.status === Status.SERVICE_WAIT_ACCEPT || need.status === Status.SERVICE_WAIT_OFFER
    if (!isWaiting || need.member.id === member.id || need.hiddenFrom.has(member.id)) return false
    if (need.named.length)
      return need.named.some(({ workman, accepted }) => workman.member.id === member.id && accepted)
    const { kinds, region } = workmen.of(member)
    return kinds.includes(need.serveType) && region.slice(0, 4) === need.regionCode.slice(0, 4)
  }

  /** Lets the customer pay, or confirm where nothing is to be paid; then the order goes on. */
  function charge(need: Need, due: number, next: Status, cancelled: () => void) {
    Object.assign(need, { status: Status.SERVICE_WAIT_PAY, resumeAt: next, due, bill: undefined })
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
        need.flows.push(step(Flow.FLOW_PAID))
        settle(need)
      },
      onCancelled: cancelled,
      createTime: now(),
    })
  }
  const settle = (need: Need) => Object.assign(need, { status: need.resumeAt, due: undefined, bill: undefined })

  function giveBack(fee: PaidFee) {
    if (fee.refundTime) throw new Refused('该费用已退款')
    fee.refundTime = now()
  }
  function end(need: Need, reason: string) {
    if (need.status === Status.SERVICE_CANCELLED) return
    need.fees.filter(fee => !fee.refundTime).forEach(giveBack)
    need.flows.push(step(Flow.FLOW_CANCEL, reason))
    Object.assign(need, { status: Status.SERVICE_CANCELLED, due: undefined, bill: undefined, endTime: now() })
  }
  /** The application that is meant, or the latest, in the state that the next step needs. */
  function refundOf(need: Need, applyId: number, status: AfterSaleStatus) {
    const refund = applyId ? need.refunds.find(({ id }) => id === Number(applyId)) : need.refunds.at(-1)
    if (found(refund, '退款申请').status !== status) throw new Refused('该申请已处理，请刷新后查看')
    return refund!
  }
  function move(need: Need, refund: Refund, status: AfterSaleStatus, flow: FlowStep) {
    refund.status = status
    refund.flows.push(flow)
    need.flows.push(flow)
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
    all: () => [...needs.values()].reverse(),
    byId,
    /** Every application for a refund with its order, newest first. */
    refunds: () =>
      [...needs.values()]
        .flatMap(need => need.refunds.map(refund => ({ need, refund })))
        .sort((one, other) => +other.refund.time - +one.refund.time),
    isOpenTo,
    /** Runs the steps as of a time in the past. */
    at<T>(time: Date, steps: () => T) {
      sampleTime = time
      try {
        return steps()
      } finally {
        sampleTime = undefined
      }
    },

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
        status: Status.SERVICE_WAIT_OFFER,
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
      need.flows.push(step(Flow.FLOW_PUBLISHED))
      if (!isBidding) charge(need, due, Status.SERVICE_WAIT_ACCEPT, () => end(need, '账单已取消'))
      return need
    },

    /** Orders SKUs of a service product from its workman; he quotes a price first where there is no fixed one. */
    submit(member: Member, form: ServiceOrderSubmit) {
      const service = services.byId(Number(form.serviceId))
      const { workman } = service
      if (!services.isPublic(service)) throw new Refused('服务已下架')
      if (workman.closedFor) throw new Refused(workman.closedFor)
      if (workman.member.id === member.id) throw new Refused('不能购买自己的服务')
      const lines = (form.skus ?? []).map(({ skuId, quantity }) => {
        const sku = found(
          service.skus.find(sku => sku.skuId === Number(skuId)),
          '服务规格',
        )
        if (!Number.isInteger(quantity) || quantity < 1) throw new Refused('请选择购买数量')
        if (sku.limitNum && quantity > sku.limitNum) throw new Refused(`限购${sku.limitNum}件`)
        return { sku, quantity }
      })
      if (!lines.length) throw new Refused('请选择下单商品')
      if (lines.length > 1 && !service.isCombination) throw new Refused('该服务每次只能选择一个规格')
      const unanswered = service.templateId
        .split(',')
        .some(id => id && !forms.submitted(id, service.serviceId, member.id))
      if (unanswered) throw new Refused('请先填写申请信息')
      const bookingTime = String(form.bookingTime ?? '')
      if (bookingTime && !orders.isFree(service.serviceId, bookingTime)) throw new Refused('预约已满，请重新选择')

      const address = member.addresses.find(address => address.defaultStatus)
      const need = add({
        member,
        type: service.isTending ? Type.SERVICE_TYPE_BIDDING : Type.SERVICE_TYPE_APPOINTED,
        status: Status.SERVICE_WAIT_OFFER,
        title: service.serviceName,
        remarks: [bookingTime && `预约时间：${bookingTime}`, ...lines.map(({ sku }) => sku.skuData)]
          .filter(Boolean)
          .join('，'),
        serveType: service.serveTypeId,
        regionCode: service.region,
        address: address?.detailAddress ?? '',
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
      })
      need.flows.push(step(Flow.FLOW_ORDER_SUBMITTED))
      const total = lines.reduce((sum, { sku, quantity }) => sum + cents(sku.price) * quantity, 0)
      if (!service.isTending) charge(need, total, Status.SERVICE_WAIT_ACCEPT, () => end(need, '账单已取消'))
      return need
    },
    /** Whether a service can still be booked for a day, or for a day and a time of it joined by a comma. */
    isFree(serviceId: number, bookingTime: string) {
      const { booking } = services.byId(serviceId)
      const [date, time] = bookingTime.split(',')
      const day = Number(date.split('-')[2])
      if (day && !booking?.configDates?.split(',').map(Number).includes(day)) return false
      if (time && !booking?.configTimes?.split(',').includes(time)) return false
      return ![...needs.values()].some(
        need =>
          need.serviceId === serviceId && need.bookingTime === bookingTime && need.status !== Status.SERVICE_CANCELLED,
      )
    },

    /** A workman takes a need or, where the customer named him, refuses it. */
    answer(member: Member, { orderId, accepted, remarks }: AppointmentAnswer) {
      const need = byId(orderId)
      const named = need.named.find(({ workman }) => workman.member.id === member.id)
      if (Number(accepted)) {
        if (need.workman) throw new Refused('手慢了，订单已被其他师傅接走')
        inState(need, [Status.SERVICE_WAIT_ACCEPT])
        if (!isOpenTo(need, member)) throw new Refused('您不能接这个订单')
        if (named) named.accepted = 1
        return Object.assign(need, { workman: workmen.of(member), status: Status.SERVICE_WAIT_BOOK })
      }
      if (!named || !isOpenTo(need, member)) throw new Refused('您没有被指派这个订单')
      Object.assign(named, { accepted: 0, remarks: words(remarks, '请输入拒绝原因') })
      if (need.named.every(({ accepted }) => accepted === 0)) end(need, `师傅已拒接：${remarks}`)
      return need
    },
    hide: (member: Member, id: number) => byId(id).hiddenFrom.add(member.id),

    offer(member: Member, form: OfferForm) {
      const need = inState(byId(form.orderId), [Status.SERVICE_WAIT_OFFER])
      if (!isOpenTo(need, member)) throw new Refused('您不能为这个需求报价')
      if (need.offers.some(offer => offer.workman.member.id === member.id)) throw new Refused('您已报价')
      if (need.tenderLimit && need.offers.length >= need.tenderLimit) throw new Refused('报价人数已满')
      need.offers.push(readOffer(workmen.of(member), form, false))
      const named = need.named.find(({ workman }) => workman.member.id === member.id)
      if (named) named.accepted = 1
    },
    choose(member: Member, id: number, workmanId: number) {
      const need = owned(member, id, Status.SERVICE_WAIT_OFFER)
      const offer = found(
        need.offers.find(({ workman }) => workman.workmanId === Number(workmanId)),
        '报价',
      )
      const budget = need.due
      need.workman = offer.workman
      charge(need, offer.price, Status.SERVICE_WAIT_BOOK, () =>
        Object.assign(need, { status: Status.SERVICE_WAIT_OFFER, workman: undefined, due: budget, bill: undefined }),
      )
    },
    /** The customer confirms an order that costs nothing. */
    confirmFree(member: Member, id: number) {
      const need = owned(member, id, Status.SERVICE_WAIT_PAY)
      if (need.due) throw new Refused('请先支付服务费用')
      settle(need)
    },
    cancel(member: Member, id: number, reason: string) {
      const need = owned(member, id, Status.SERVICE_WAIT_OFFER, Status.SERVICE_WAIT_PAY)
      if (need.workman) throw new Refused('师傅已接单，不能取消')
      const { bill } = need
      end(need, words(reason, '请输入取消的原因或说明'))
      if (bill) bills.cancel(bill.billOrderId, member)
    },

    book(member: Member, { orderId, time, remarks = '' }: VisitBooking) {
      const need = held(member, orderId, Status.SERVICE_WAIT_BOOK)
      need.flows.push(step(Flow.FLOW_BOOKED, { time: dayFromToday(time, now()), remarks }))
      need.status = Status.SERVICE_BOOKED
    },
    checkIn(member: Member, { orderId, remarks, pic }: SiteReport) {
      const need = held(member, orderId, Status.SERVICE_BOOKED)
      need.flows.push(step(Flow.FLOW_ON_SITE, remarks, words(pic, '请拍摄凭证')))
      Object.assign(need, { status: Status.SERVICE_IN_PROGRESS, startTime: now() })
    },
    proposeSecond(member: Member, form: OfferForm) {
      const need = held(member, form.orderId, Status.SERVICE_IN_PROGRESS)
      const offer = readOffer(need.workman!, form, true)
      need.offers.push(offer)
      need.flows.push(step(Flow.FLOW_SECOND_SERVICE, offer.remarks))
      need.status = Status.SERVICE_SECOND_PROPOSED
    },
    confirmSecond(member: Member, id: number) {
      const need = owned(member, id, Status.SERVICE_SECOND_PROPOSED)
      need.flows.push(step(Flow.FLOW_SECOND_CONFIRMED))
      charge(need, need.offers.at(-1)!.price, Status.SERVICE_IN_PROGRESS, () => settle(need))
      if (!need.due) settle(need)
    },
    submitWork(member: Member, { orderId, remarks, pic }: SiteReport) {
      const need = held(member, orderId, Status.SERVICE_IN_PROGRESS)
      need.flows.push(step(Flow.FLOW_WORK_PHOTOS, remarks, words(pic, '请拍摄现场图')))
      need.status = Status.SERVICE_WORK_SUBMITTED
    },
    accept(member: Member, id: number) {
      const need = owned(member, id, Status.SERVICE_SECOND_PROPOSED, Status.SERVICE_WORK_SUBMITTED)
      need.flows.push(step(Flow.FLOW_USER_FINISHED))
      Object.assign(need, { status: Status.SERVICE_FINISHED, endTime: now() })
    },

    applyRefund(member: Member, form: FeeRefundForm) {
      const need = owned(member, form.orderId, ...refundable)
      const fee = found(
        need.fees.find(fee => fee.id === Number(form.refundFeeId) && !fee.refundTime),
        '可退费用',
      )
      const reason = words(form.remarks, '请输入申请原因')
      const pic = String(form.pic ?? '')
      const refund = {
        id: ids.next(),
        fee,
        status: AFTERSALE_REVIEWING,
        reason,
        pic,
        time: now(),
        refusal: '',
        flows: [],
      }
      need.refunds.push(refund)
      move(need, refund, AFTERSALE_REVIEWING, step(Flow.FLOW_REFUND_APPLIED, { remarks: reason }, pic))
      Object.assign(need, { resumeAt: need.status, status: Status.SERVICE_REFUND_APPLIED })
    },
    /** The workman who has the order or an administrator agrees or, with a reason, refuses. */
    decideRefund(member: Member, id: number, applyId: number, agree: boolean, remarks = '') {
      const need = isAdministrator(member)
        ? inState(byId(id), [Status.SERVICE_REFUND_APPLIED])
        : held(member, id, Status.SERVICE_REFUND_APPLIED)
      const refund = refundOf(need, applyId, AFTERSALE_REVIEWING)
      if (agree) {
        giveBack(refund.fee)
        move(need, refund, AFTERSALE_DONE, step(Flow.FLOW_REFUND_AGREED, { remarks: '款项已原路退回' }))
        end(need, '已退款')
      } else {
        refund.refusal = words(remarks, '请输入拒绝原因')
        move(need, refund, AFTERSALE_REFUSED, step(Flow.FLOW_REFUND_REJECTED, { remarks }))
        need.status = need.resumeAt
      }
    },
    appeal(member: Member, { orderId, applyId, remarks, pic = '' }: ServiceAppeal) {
      const need = owned(member, orderId, ...underWay)
      const refund = refundOf(need, applyId, AFTERSALE_REFUSED)
      const reason = words(remarks, '请输入申请原因')
      move(need, refund, AFTERSALE_APPEALING, step(Flow.FLOW_APPEAL_RAISED, { remarks: reason }, pic))
      Object.assign(need, { resumeAt: need.status, status: Status.SERVICE_APPEAL_RAISED })
    },
    /** Ends an appeal; the fees that a ruling gives back are named one by one afterwards. */
    rule({ orderId, applyId, remarks, isRefund }: ServiceAppealRuling) {
      const need = inState(byId(orderId), [Status.SERVICE_APPEAL_RAISED])
      const refund = refundOf(need, applyId, AFTERSALE_APPEALING)
      move(need, refund, AFTERSALE_APPEAL_DONE, step(Flow.FLOW_APPEAL_RESULT, words(remarks, '请详细说明处理结果')))
      if (isRefund) Object.assign(need, { status: Status.SERVICE_CANCELLED, endTime: now() })
      else need.status = need.resumeAt
    },
    refundByRuling(id: number, feeId: number) {
      const need = inState(byId(id), [Status.SERVICE_CANCELLED])
      giveBack(
        found(
          need.fees.find(fee => fee.id === Number(feeId)),
          '可退费用',
        ),
      )
    },

    reviewsOf: (need: Need) => workmen.reviews.filter(review => review.orderId === need.orderId),
    review(member: Member, form: ServiceReviewForm) {
      const need = owned(member, form.orderId, Status.SERVICE_FINISHED)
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
