// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import {
  ServiceFlowCode as Flow,
  ServiceOrderStatus as Status,
  ServiceOrderType as Type,
} from '../../types/serviceOrders'
import { serviceActions, type OrderSide } from './actions'

// Vitest hoists these mocks above the imports, so `./actions` loads without the real API, request
// and store modules. The cases only read labels and never run an action, which is why empty
// modules are enough.
vi.mock('../../api/serviceOrders', () => ({}))
vi.mock('../../core/outcome', () => ({}))
vi.mock('../../core/request', () => ({}))
vi.mock('../../core/navigation', () => ({ useNavigation: vi.fn() }))
vi.mock('../../store/payment', () => ({ usePayment: vi.fn() }))

/**
 * The base under each case: nobody holds the order, and it has no refunds, comments or offers. It
 * has no `orderStatus` and no `flows`; a case must bring the status itself, and leaving out
 * `flows` is part of what is tested.
 */
const order = {
  orderId: 1,
  orderType: Type.SERVICE_TYPE_GRAB,
  orderFee: 100,
  tenderLimit: '0,0',
  workmanId: 0,
  commentCounts: 0,
  offerStatus: 0,
  appointStatus: 0,
  secondServeStatus: 0,
  isRefundable: false,
  refunds: [],
}
/**
 * Any id other than the base's 0 makes the order one that a workman holds.
 */
const held = { workmanId: 7 }
const paid = { isRefundable: true }
const bidding = { orderType: Type.SERVICE_TYPE_BIDDING, orderStatus: Status.SERVICE_WAIT_OFFER }
/**
 * Has no `mayJudge`; the administrator's cases add it, since his right to decide on an appeal
 * depends on it.
 */
const refund = { applyId: 3 }
const flow = (curFlow: Flow) => ({ flows: [{ curFlow }] })
/**
 * An order whose steps are given. The same order can differ by this alone: a workman's with a
 * refund applied for has no buttons without it, and '拒绝 同意退款 售后详情' with it. It can also take one
 * away: a customer's finished order with two comments loses '查看评价'.
 */
const full = flow(Flow.FLOW_PUBLISHED)

// An empty string expects no buttons. For bids the pair in `tenderLimit` decides: '3,3' offers
// nothing, while '9,12' and '40,0' still allow a quote, so a second number of 0 does not close the
// bidding. Whoever has already made an offer can view it even at '3,3'. Once an appeal is raised,
// the workman keeps only the details, and an administrator decides only where `mayJudge` is true.
test.each<[OrderSide, object, string]>([
  ['workman', { orderStatus: Status.SERVICE_WAIT_ACCEPT }, '不感兴趣 接单'],
  ['workman', { orderStatus: Status.SERVICE_WAIT_ACCEPT, appointStatus: 1 }, '拒接 接单'],
  ['workman', { orderStatus: Status.SERVICE_WAIT_ACCEPT, orderType: Type.SERVICE_TYPE_BIDDING }, ''],
  ['workman', { orderStatus: Status.SERVICE_WAIT_ACCEPT, orderType: Type.SERVICE_TYPE_BIDDING, ...full }, '接单'],
  ['workman', { ...bidding, tenderLimit: '3,3' }, ''],
  ['workman', { ...bidding, tenderLimit: '9,12', appointStatus: 1 }, '拒接 去报价'],
  ['workman', { ...bidding, tenderLimit: '40,0' }, '去报价'],
  ['workman', { ...bidding, tenderLimit: '3,3', offerStatus: 1 }, '查看报价'],
  ['workman', { ...held, orderStatus: Status.SERVICE_IN_PROGRESS }, '二次服务 服务完成'],
  ['workman', { ...held, orderStatus: Status.SERVICE_IN_PROGRESS, hasStopped: true }, '服务完成'],
  ['workman', { ...held, orderStatus: Status.SERVICE_FINISHED, commentCounts: 1 }, '查看评价'],
  ['workman', { ...held, orderStatus: Status.SERVICE_REFUND_APPLIED, refunds: [refund] }, ''],
  [
    'workman',
    { ...held, orderStatus: Status.SERVICE_REFUND_APPLIED, refunds: [refund], ...full },
    '拒绝 同意退款 售后详情',
  ],
  [
    'workman',
    { ...held, orderStatus: Status.SERVICE_REFUND_APPLIED, refunds: [refund], ...flow(Flow.FLOW_APPEAL_RAISED) },
    '售后详情',
  ],
  [
    'admin',
    {
      ...held,
      orderStatus: Status.SERVICE_REFUND_APPLIED,
      refunds: [{ ...refund, mayJudge: false }],
      ...flow(Flow.FLOW_APPEAL_RAISED),
    },
    '售后详情',
  ],
  [
    'admin',
    {
      ...held,
      orderStatus: Status.SERVICE_REFUND_APPLIED,
      refunds: [{ ...refund, mayJudge: true }],
      ...flow(Flow.FLOW_APPEAL_RAISED),
    },
    '拒绝 同意退款 售后详情',
  ],
  ['admin', { ...held, orderStatus: Status.SERVICE_WAIT_BOOK, ...full }, ''],
  ['customer', { orderStatus: Status.SERVICE_WAIT_PAY }, '取消需求 去支付'],
  ['customer', { ...held, orderStatus: Status.SERVICE_WAIT_PAY, orderFee: 0 }, '无须付款, 请确认'],
  ['customer', { ...held, orderStatus: Status.SERVICE_WAIT_BOOK }, ''],
  ['customer', { ...held, ...paid, orderStatus: Status.SERVICE_WAIT_BOOK, ...full }, '申请退款'],
  ['customer', { ...held, isRefundable: undefined, orderStatus: Status.SERVICE_WAIT_BOOK, ...full }, '申请退款'],
  [
    'customer',
    { ...held, ...paid, orderStatus: Status.SERVICE_WAIT_PAY, secondServeStatus: 1, ...full },
    '服务完成 去支付 申请退款',
  ],
  ['customer', { ...held, ...paid, orderStatus: Status.SERVICE_IN_PROGRESS, ...full }, '申请退款'],
  ['customer', { ...held, ...paid, orderStatus: Status.SERVICE_WORK_SUBMITTED, ...full }, '申请退款 确认完成'],
  ['customer', { ...held, orderStatus: Status.SERVICE_BOOKED, orderFee: undefined }, '取消需求'],
  ['customer', { ...held, orderStatus: Status.SERVICE_BOOKED, orderFee: 0, secondServeStatus: 1 }, ''],
  ['customer', bidding, '取消需求 报价详情'],
  ['customer', { ...held, orderStatus: Status.SERVICE_SECOND_PROPOSED }, '服务完成 确认二次服务'],
  ['customer', { ...held, orderStatus: Status.SERVICE_WORK_SUBMITTED }, '确认服务完成'],
  ['customer', { ...held, orderStatus: Status.SERVICE_FINISHED, commentCounts: 2 }, '查看评价'],
  ['customer', { ...held, orderStatus: Status.SERVICE_FINISHED, commentCounts: 1, ...full }, '追加评价'],
  ['customer', { ...held, orderStatus: Status.SERVICE_FINISHED, commentCounts: 2, ...full }, ''],
  [
    'customer',
    { ...held, orderStatus: Status.SERVICE_FINISHED, refunds: [refund], ...flow(Flow.FLOW_REFUND_APPLIED) },
    '售后详情',
  ],
])('%s: %o can do %s', (side, given, labels) => {
  // `given` comes last, so even an explicit undefined replaces the base value: `isRefundable:
  // undefined` is tested as unknown, not as false, and still offers the refund.
  const actions = serviceActions({ ...order, ...given } as unknown as Parameters<typeof serviceActions>[0], side)
  // Joining the labels makes their order count as well as their presence, so moving a button
  // breaks a case.
  expect(actions.map(({ label }) => label).join(' ')).toBe(labels)
})
