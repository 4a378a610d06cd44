/** Service orders as screens read them: the texts of lists inside the record become lists, once, when it arrives. */
import type { StepItem } from '../../kit/details/steps.vue'
import { Memory } from '../../platform/storage'
import type { KeyValue, KeyValueRow } from '../../types/options'
import {
  ServiceFlowCode as Flow,
  ServiceOrderStatus as Status,
  ServiceOrderType as Type,
  type FlowStep,
  type Offer,
  type OfferFeeItem,
  type OfferRemarks,
  type OrderCustomer,
  type OrderRefund,
  type OrderWorkman,
  type ServiceOrder,
  type ServiceOrderGoods,
  type ServiceOrderRow,
} from '../../types/serviceOrders'
import { isFromToday } from '../../utils/dates'
import { isJSON, parseJson, parseRows } from '../../utils/json'
import { splitList } from '../../utils/text'

/** The offers made and the most that are taken, 0 without a limit. */
export function offersOf({ tenderLimit }: { tenderLimit?: string }) {
  const [made = 0, limit = 0] = String(tenderLimit ?? '')
    .split(',')
    .map(part => Number(part) || 0)
  return { made, limit, isOpen: limit === 0 || made < limit }
}

const refundsOf = ({ returnApplies }: { returnApplies?: string }) => parseRows<OrderRefund>(returnApplies)

interface TimelineStep extends StepItem {
  curFlow: Flow
  /** For which the workman has announced himself. */
  day?: string
}
interface StepRemarks {
  remarks?: string
  time?: string
  offerPrice?: number | string
  payWay?: OfferRemarks['payWay']
}
/** The steps that say something beyond their name. */
const told = [
  Flow.FLOW_CANCEL,
  Flow.FLOW_ON_SITE,
  Flow.FLOW_WORK_PHOTOS,
  Flow.FLOW_REFUND_APPLIED,
  Flow.FLOW_REFUND_AGREED,
  Flow.FLOW_REFUND_REJECTED,
  Flow.FLOW_APPEAL_RAISED,
  Flow.FLOW_APPEAL_RESULT,
]
function timelineStep({ curFlow, curFlowCh, createTime, remarks: text, pic }: FlowStep): TimelineStep {
  const said: StepRemarks = isJSON(text) ? parseJson(text, {}) : { remarks: text }
  const { remarks, time, offerPrice, payWay } = said
  const isSecond = curFlow === Flow.FLOW_SECOND_SERVICE
  const booking = curFlow === Flow.FLOW_BOOKED && time && `预约时间: ${time}, 备注: ${remarks ?? ''}`
  const visit = isSecond && time && [`服务时间: ${time}`, remarks && `备注: ${remarks}`].filter(Boolean).join(', ')
  return {
    curFlow,
    name: curFlowCh,
    time: createTime,
    day: time,
    desc: booking || visit || (told.includes(curFlow) ? remarks : undefined),
    secondOfferPrice: isSecond ? (payWay === '2' ? '面议' : offerPrice) : undefined,
    pic: splitList(pic),
  }
}

/** Goods of a need, with the values of their SKU in one text. */
export interface NeedGoods extends ServiceOrderGoods {
  sku: string
}
const needGoods = (entry: ServiceOrderGoods): NeedGoods => ({
  ...entry,
  sku: parseRows<KeyValue>(entry.goodsSku)
    .map(({ value }) => value)
    .join(','),
})

export type FullOrder = ReturnType<typeof readOrder>
export const readOrder = ({ flows, user, workman, goods, appointWorkmans, datas, ...order }: ServiceOrder) => {
  const entries = parseRows<ServiceOrderGoods>(goods).map(needGoods)
  return {
    ...order,
    /** The newest step comes first. */
    flows: parseRows<FlowStep>(flows).map(timelineStep).reverse(),
    customer: parseJson<Partial<OrderCustomer>>(user, {}),
    workman: parseJson<Partial<OrderWorkman>>(workman, {}),
    refunds: refundsOf(order),
    /** Goods of mall orders, and what the customer described himself. */
    linkedGoods: entries.filter(({ productId }) => productId),
    ownGoods: entries.filter(({ productId }) => !productId),
    named: parseRows<{ value: number; name: string }>(appointWorkmans),
    answers: (datas ?? []).map(({ templateName, dataValues }) => ({
      templateName,
      rows: (dataValues ?? []) as KeyValueRow[],
    })),
  }
}
export type CardOrder = ReturnType<typeof readRow>
export const readRow = (row: ServiceOrderRow) => ({ ...row, refunds: refundsOf(row) })

/** Only the order's own page knows its timeline. */
export type Order = CardOrder | FullOrder
export const inFull = (order: Order): order is FullOrder => 'flows' in order
/** The latest step of that kind. */
export const stepOf = (order: Order, code: Flow) =>
  inFull(order) ? order.flows.find(({ curFlow }) => curFlow === code) : undefined

/** The day of the second visit, or the one that the customer has booked, if it is still to come. */
export function expectedDay(order: FullOrder) {
  const booked = order.answers.flatMap(({ rows }) => rows).find(({ key }) => key === '预约时间')?.value
  const day = String(stepOf(order, Flow.FLOW_SECOND_SERVICE)?.day ?? booked).slice(0, 10)
  return isFromToday(day) ? day : undefined
}

const isBidding = ({ orderType, orderStatus }: Order) =>
  orderType === Type.SERVICE_TYPE_BIDDING && orderStatus === Status.SERVICE_WAIT_OFFER
/** While workmen still bid, each reads the customer's budget until he has bid himself. */
export const tellsBudget = (order: Order) => isBidding(order) && !order.offerStatus
/** What the sum beside the title is. */
export const feeName = (order: Order) => (tellsBudget(order) ? '服务预算' : isBidding(order) ? '我的报价' : '服务费用')

/** The card that was tapped last: the order's page shows what it told until the server tells the rest. */
const tapped = new Memory<'last', CardOrder>()
export const noteOrder = (order: CardOrder) => tapped.set('last', order)
export function seenOrder(orderId: number) {
  const order = tapped.get('last')
  return order?.orderId === orderId ? order : undefined
}

/** A workman's offer, with what he said about it. */
export const readOffer = ({ feeList, remarks, ...offer }: Offer) => {
  const told = parseJson<Partial<OfferRemarks>>(remarks, {})
  return {
    ...offer,
    fees: parseRows<OfferFeeItem>(feeList),
    payWay: told.payWay === '1' ? '线上交易' : '面议',
    payType: told.payType ?? '',
    remarks: told.remarks ?? '',
  }
}
