/** The road of a need or service order: who takes which step, in which states, and where it leads. */
import { ServiceFlowCode as Flow, ServiceOrderStatus as Status } from '../../src/types/serviceOrders'

const {
  SERVICE_CANCELLED: cancelled,
  SERVICE_WAIT_ACCEPT: waitsForWorkman,
  SERVICE_WAIT_OFFER: waitsForOffers,
  SERVICE_WAIT_BOOK: waitsForBooking,
  SERVICE_WAIT_PAY: waitsForPayment,
  SERVICE_BOOKED: booked,
  SERVICE_IN_PROGRESS: working,
  SERVICE_SECOND_PROPOSED: secondProposed,
  SERVICE_WORK_SUBMITTED: workSubmitted,
  SERVICE_FINISHED: finished,
  SERVICE_REFUND_APPLIED: refundApplied,
  SERVICE_APPEAL_RAISED: appealRaised,
} = Status

/**
 * `invited` are the workmen who may take or bid for a need, `named` those whom its customer chose and who have not
 * answered yet; `holder` is the workman who has the order, `judge` whoever decides about a refund.
 */
export type Side = 'customer' | 'invited' | 'named' | 'holder' | 'judge' | 'administrator'

export interface Step {
  by: Side
  from: Status[]
  /**
   * Absent where the order stays as it is; `paid` is a workman's turn, or everybody's where none has the order yet;
   * `former` is the state in which a refund or an appeal stopped the order.
   */
  to?: Status | 'paid' | 'former'
  /** What the timeline records. */
  flow?: Flow
}

const row = (by: Side, from: Status[], to?: Step['to'], flow?: Flow): Step => ({ by, from, to, flow })

const refundable = [waitsForWorkman, waitsForBooking, booked]
const underWay = [...refundable, waitsForPayment, working, secondProposed, workSubmitted, finished]

export const steps = {
  refuse: row('named', [waitsForWorkman, waitsForOffers]),
  offer: row('invited', [waitsForOffers]),
  choose: row('customer', [waitsForOffers], waitsForPayment),
  confirmFree: row('customer', [waitsForPayment], 'paid', Flow.FLOW_PAID),
  take: row('invited', [waitsForWorkman], waitsForBooking),
  cancel: row('customer', [waitsForOffers, waitsForPayment], cancelled, Flow.FLOW_CANCEL),

  book: row('holder', [waitsForBooking], booked, Flow.FLOW_BOOKED),
  checkIn: row('holder', [booked], working, Flow.FLOW_ON_SITE),
  proposeSecond: row('holder', [working], secondProposed, Flow.FLOW_SECOND_SERVICE),
  confirmSecond: row('customer', [secondProposed], waitsForPayment, Flow.FLOW_SECOND_CONFIRMED),
  submitWork: row('holder', [working], workSubmitted, Flow.FLOW_WORK_PHOTOS),
  accept: row('customer', [secondProposed, workSubmitted], finished, Flow.FLOW_USER_FINISHED),
  review: row('customer', [finished]),

  applyRefund: row('customer', refundable, refundApplied, Flow.FLOW_REFUND_APPLIED),
  agreeRefund: row('judge', [refundApplied], 'former', Flow.FLOW_REFUND_AGREED),
  refuseRefund: row('judge', [refundApplied], 'former', Flow.FLOW_REFUND_REJECTED),
  appeal: row('customer', underWay, appealRaised, Flow.FLOW_APPEAL_RAISED),
  rule: row('administrator', [appealRaised], 'former', Flow.FLOW_APPEAL_RESULT),
} satisfies Record<string, Step>
export type StepName = keyof typeof steps

export const flowNames: Record<Flow, string> = {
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
