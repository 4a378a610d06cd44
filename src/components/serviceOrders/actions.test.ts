// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { serviceActions, type OrderSide } from './actions'

vi.mock('../../api/serviceOrders', () => ({}))
vi.mock('../../core/outcome', () => ({}))
vi.mock('../../core/request', () => ({}))
vi.mock('../../core/navigation', () => ({ useNavigation: vi.fn() }))
vi.mock('../../store/payment', () => ({ usePayment: vi.fn() }))

const order = {
  orderId: 1,
  orderType: 2,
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
const held = { workmanId: 7 }
const paid = { isRefundable: true }
const bidding = { orderType: 3, orderStatus: 2 }
const refund = { applyId: 3 }
const flow = (curFlow: number) => ({ flows: [{ curFlow }] })
const full = flow(101)

test.each<[OrderSide, object, string]>([
  ['workman', { orderStatus: 1 }, '不感兴趣 接单'],
  ['workman', { orderStatus: 1, appointStatus: 1 }, '拒接 接单'],
  ['workman', { orderStatus: 1, orderType: 3 }, ''],
  ['workman', { orderStatus: 1, orderType: 3, ...full }, '接单'],
  ['workman', { ...bidding, tenderLimit: '3,3' }, ''],
  ['workman', { ...bidding, tenderLimit: '9,12', appointStatus: 1 }, '拒接 去报价'],
  ['workman', { ...bidding, tenderLimit: '40,0' }, '去报价'],
  ['workman', { ...bidding, tenderLimit: '3,3', offerStatus: 1 }, '查看报价'],
  ['workman', { ...held, orderStatus: 6 }, '二次服务 服务完成'],
  ['workman', { ...held, orderStatus: 9, commentCounts: 1 }, '查看评价'],
  ['workman', { ...held, orderStatus: 10, refunds: [refund] }, ''],
  ['workman', { ...held, orderStatus: 10, refunds: [refund], ...full }, '拒绝 同意退款 售后详情'],
  ['workman', { ...held, orderStatus: 10, refunds: [refund], ...flow(113) }, '售后详情'],
  ['admin', { ...held, orderStatus: 10, refunds: [{ ...refund, mayJudge: false }], ...flow(113) }, '售后详情'],
  [
    'admin',
    { ...held, orderStatus: 10, refunds: [{ ...refund, mayJudge: true }], ...flow(113) },
    '拒绝 同意退款 售后详情',
  ],
  ['admin', { ...held, orderStatus: 3, ...full }, ''],
  ['customer', { orderStatus: 4 }, '取消需求 去支付'],
  ['customer', { ...held, orderStatus: 4, orderFee: 0 }, '无须付款, 请确认'],
  ['customer', { ...held, orderStatus: 3 }, ''],
  ['customer', { ...held, ...paid, orderStatus: 3, ...full }, '申请退款'],
  ['customer', { ...held, isRefundable: undefined, orderStatus: 3, ...full }, '申请退款'],
  ['customer', { ...held, ...paid, orderStatus: 4, secondServeStatus: 1, ...full }, '服务完成 去支付 申请退款'],
  ['customer', { ...held, ...paid, orderStatus: 6, ...full }, '申请退款'],
  ['customer', { ...held, ...paid, orderStatus: 8, ...full }, '申请退款 确认完成'],
  ['customer', { ...held, orderStatus: 5, orderFee: undefined }, '取消需求'],
  ['customer', { ...held, orderStatus: 5, orderFee: 0, secondServeStatus: 1 }, ''],
  ['customer', bidding, '取消需求 报价详情'],
  ['customer', { ...held, orderStatus: 7 }, '服务完成 确认二次服务'],
  ['customer', { ...held, orderStatus: 8 }, '确认服务完成'],
  ['customer', { ...held, orderStatus: 9, commentCounts: 2 }, '查看评价'],
  ['customer', { ...held, orderStatus: 9, commentCounts: 1, ...full }, '追加评价'],
  ['customer', { ...held, orderStatus: 9, commentCounts: 2, ...full }, ''],
  ['customer', { ...held, orderStatus: 9, refunds: [refund], ...flow(110) }, '售后详情'],
])('%s: %o can do %s', (side, given, labels) => {
  const actions = serviceActions({ ...order, ...given } as unknown as Parameters<typeof serviceActions>[0], side)
  expect(actions.map(({ label }) => label).join(' ')).toBe(labels)
})
