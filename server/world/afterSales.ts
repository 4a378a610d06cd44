/** Applications to refund goods, and the way each of them goes. */
import { AfterSaleKind, AfterSaleStatus } from '../../src/types/afterSales'
import { ServiceFlowCode as Flow, type FlowStep } from '../../src/types/serviceOrders'
import type { UserAddress } from '../../src/types/user'
import { day, now } from '../clock'
import { timeText, yuan } from '../format'
import { Refused, lookup, movedOn } from '../refused'
import { appealValues } from './audits'
import type { Order, OrderLine } from './orderSteps'
import type { World } from './parts'
import { freightOf } from './quotes'

interface Filing {
  order: Order
  line: OrderLine
  kind: AfterSaleKind
  reason: string
  description: string
  proofPics: string
  /** The parcel that had brought what it is about; none as long as that had not left when he asked. */
  parcel?: number
  /** A ruling grants it. */
  isRuled: boolean
}

type ReturnPlace = Pick<UserAddress, 'name' | 'phone' | 'regionCh' | 'detailAddress'>

export interface Application extends Filing {
  id: number
  status: AfterSaleStatus
  refusal: string
  appealed: boolean
  /** The application by which his refund goes on, since a ruling on his appeal has granted it. */
  granted?: Application
  flows: FlowStep[]
  returnTo?: ReturnPlace
  carrier?: string
  trackingNumber?: string
  createTime: Date
  changeTime: Date
}

const { AFTERSALE_REVIEWING, AFTERSALE_APPROVED, AFTERSALE_DONE, AFTERSALE_REFUSED } = AfterSaleStatus
const { AFTERSALE_APPEALING, AFTERSALE_APPEAL_DONE } = AfterSaleStatus

type Step = [to: AfterSaleStatus, flow: Flow, name: string]
/** Every step of an application: where it leads, and how the timeline tells it. */
const steps = {
  file: [AFTERSALE_REVIEWING, Flow.FLOW_REFUND_APPLIED, '申请退款'],
  takeBack: [AFTERSALE_APPROVED, Flow.FLOW_REFUND_AGREED, '同意退货'],
  leave: [AFTERSALE_REVIEWING, Flow.FLOW_REFUND_APPLIED, '商品已发出，改为退货退款'],
  stay: [AFTERSALE_REVIEWING, Flow.FLOW_REFUND_APPLIED, '商品未发出，改为仅退款'],
  sendBack: [AFTERSALE_APPROVED, Flow.FLOW_REFUND_APPLIED, '买家已寄回商品'],
  refund: [AFTERSALE_DONE, Flow.FLOW_REFUND_AGREED, '同意退款'],
  refuse: [AFTERSALE_REFUSED, Flow.FLOW_REFUND_REJECTED, '拒绝退款'],
  appeal: [AFTERSALE_APPEALING, Flow.FLOW_APPEAL_RAISED, '发起申诉'],
  rule: [AFTERSALE_APPEAL_DONE, Flow.FLOW_APPEAL_RESULT, '申诉结果'],
} satisfies Record<string, Step>
type StepName = keyof typeof steps
const open: Record<AfterSaleStatus, StepName[]> = {
  [AFTERSALE_REVIEWING]: ['file', 'takeBack', 'leave', 'stay', 'refund', 'refuse'],
  [AFTERSALE_APPROVED]: ['sendBack', 'refund', 'refuse'],
  [AFTERSALE_DONE]: [],
  [AFTERSALE_REFUSED]: ['appeal'],
  [AFTERSALE_APPEALING]: ['rule'],
  [AFTERSALE_APPEAL_DONE]: [],
}
/** It has never left, or is back. */
export const isWithShop = ({ parcel, isBack }: OrderLine) => !parcel || !!isBack
/** Somebody has yet to decide whether the money goes back. */
export const isUndecided = ({ status }: Pick<Application, 'status'>) =>
  open[status].some(step => ['refund', 'rule'].includes(step))
/**
 * A refusal can be appealed against for 30 days, and stands then; without an end as long as the seller has both the money
 * and the goods.
 */
export const appealableUntil = ({ changeTime }: Pick<Application, 'changeTime'>) => +changeTime + 30 * day
export const isAppealable = (
  application: Pick<Application, 'status' | 'changeTime'> & Partial<Pick<Application, 'line'>>,
) =>
  application.status === AFTERSALE_REFUSED &&
  ((!!application.line && isWithShop(application.line)) || +now() < appealableUntil(application))
/** The seller has to decide: on what was asked for, and once returned goods are on their way to him. */
export const isSellersTurn = ({ status, carrier }: Pick<Application, 'status' | 'carrier'>) =>
  status === AFTERSALE_REVIEWING || (status === AFTERSALE_APPROVED && !!carrier)

/** In cents: in the end its buyer has paid for delivery what that of the goods he keeps costs. */
export function refundOf({ order, line }: Pick<Application, 'order' | 'line'>) {
  const kept = order.lines.filter(other => other !== line && !other.refunded)
  return line.pay + freightOf([...kept, line]) - freightOf(kept)
}

export function createAfterSales(world: World) {
  const { ids, desks } = world
  const all: Application[] = []

  function take(application: Application, step: StepName, remarks: string, pic = '') {
    const [to, curFlow, curFlowCh]: Step = steps[step]
    if (!open[application.status].includes(step)) throw movedOn('售后申请已处理，请刷新后查看', application.status)
    application.status = to
    application.changeTime = now()
    application.flows.push({ curFlow, curFlowCh, remarks, pic, createTime: timeText(now()) })
  }

  function onDesk(application: Application, orderId: number | string) {
    const { id, order, line, status, changeTime } = application
    const fee = refundOf(application)
    return {
      orderId,
      memberId: order.memberId,
      owner: order.shop,
      createTime: changeTime,
      revision: status,
      url: `/packages/me/afterSalesDetail/afterSalesDetail?applyId=${id}`,
      values: [
        { key: '商品', value: line.name },
        { key: '退款金额', value: `￥${yuan(fee)}` },
        ...(fee > line.pay ? [{ key: '其中运费', value: `￥${yuan(fee - line.pay)}` }] : []),
      ],
    }
  }
  desks.set('PRODUCT_ORDER_REFUND', {
    name: '商品退款',
    waiting: () =>
      // Until it is paid or refused: a parcel may be lost, and who has his money granted may keep the goods.
      all
        .filter(({ status }) => open[status].includes('refund'))
        .map(application => {
          const { kind, order, line, reason, proofPics, carrier, trackingNumber, flows } = application
          const agreed = flows.findLast(({ curFlow }) => curFlow === Flow.FLOW_REFUND_AGREED)
          const { values, ...item } = onDesk(application, line.id)
          return {
            ...item,
            isBack: !!carrier,
            values: [
              ...values,
              { key: 'orderSn', value: order.sn },
              { key: '退款原因', value: reason },
              { key: '退款方式', value: kind === AfterSaleKind.AFTERSALE_REFUND_ONLY ? '仅退款' : '退货退款' },
              ...(agreed ? [{ key: '同意退货时间', value: agreed.createTime }] : []),
              ...(carrier ? [{ key: '退货物流', value: `${carrier} ${trackingNumber}` }] : []),
              { key: '图片', value: proofPics },
            ],
          }
        }),
  })
  desks.set('ORDER_APPEAL', {
    name: '商品申诉',
    waiting: () =>
      all
        .filter(({ status }) => status === AFTERSALE_APPEALING)
        .map(application => {
          const { id, order, line, refusal, flows } = application
          const { values, ...item } = onDesk(application, order.sn)
          const { remarks, pic } = flows.at(-1)!
          return {
            ...item,
            values: appealValues({ applyId: id, orderItemId: line.id }, values, { remarks, refusal, pic }),
          }
        }),
  })

  function payBack(application: Application, why = '') {
    take(application, 'refund', `${why}退款￥${yuan(refundOf(application))}`)
    world.orders.payBack(application)
  }

  return {
    /** Newest first. */
    all,
    ...lookup(all, '售后申请'),
    file(given: Filing): Application {
      const application: Application = {
        ...given,
        id: ids.next(),
        status: AFTERSALE_REVIEWING,
        refusal: '',
        appealed: given.isRuled,
        flows: [],
        createTime: now(),
        changeTime: now(),
      }
      all.unshift(application)
      take(application, 'file', given.reason, given.proofPics)
      return application
    },
    /** The goods were sent although their money was asked back: now they have to come back before it. */
    leave(application: Application) {
      const { kind, status } = application
      if (kind === AfterSaleKind.AFTERSALE_RETURN_AND_REFUND || status !== AFTERSALE_REVIEWING) return
      application.kind = AfterSaleKind.AFTERSALE_RETURN_AND_REFUND
      take(application, 'leave', '请在商家同意退货后寄回商品')
    },
    /** The goods never left after all: nothing has to come back, and a refund that was agreed to is paid. */
    stay(application: Application) {
      const { kind, status } = application
      Object.assign(application, { kind: AfterSaleKind.AFTERSALE_REFUND_ONLY, parcel: undefined })
      if (kind === AfterSaleKind.AFTERSALE_RETURN_AND_REFUND && status === AFTERSALE_REVIEWING)
        take(application, 'stay', '无需寄回商品')
      if (status === AFTERSALE_APPROVED) payBack(application, '商品未发出，')
    },
    /** Goods that were shipped first come back; agreeing once more, or to a refund alone, pays the money back. */
    agree(application: Application, returnTo?: ReturnPlace) {
      const { kind, status } = application
      if (kind === AfterSaleKind.AFTERSALE_RETURN_AND_REFUND && status === AFTERSALE_REVIEWING) {
        application.returnTo = returnTo
        return take(application, 'takeBack', '请买家寄回商品')
      }
      payBack(application)
    },
    /** Of what the platform has granted the seller can only refuse what was sent back; all else it ends itself. */
    reject(application: Application, remarks: string, isByPlatform = false) {
      const { isRuled, carrier, status } = application
      if (isByPlatform && carrier) throw movedOn('买家已寄回商品，不能拒绝', status)
      if (!isByPlatform && isRuled && !carrier) throw movedOn('平台已判定退款，不能拒绝', status)
      take(application, 'refuse', remarks)
      application.refusal = remarks
    },
    sendBack(application: Application, carrier: string, trackingNumber: string) {
      if (application.kind !== AfterSaleKind.AFTERSALE_RETURN_AND_REFUND) throw new Refused('该申请无需寄回商品')
      take(application, 'sendBack', `${carrier} ${trackingNumber}`)
      Object.assign(application, { carrier, trackingNumber })
    },
    appeal(application: Application, remarks: string, pic: string) {
      if (application.status === AFTERSALE_REFUSED && !isAppealable(application))
        throw movedOn('已超过30天申诉期，不能再申诉', application.status)
      take(application, 'appeal', remarks, pic)
      application.appealed = true
    },
    rule(application: Application, remarks: string, isGranted: boolean) {
      take(application, 'rule', remarks)
      if (!isGranted) application.refusal = remarks
    },
  }
}
export type AfterSales = ReturnType<typeof createAfterSales>
