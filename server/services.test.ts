import { beforeEach, expect, test } from 'vitest'
import { AfterSaleStatus } from '../src/types/afterSales'
import type { MessageCounters, OrderNotice } from '../src/types/messages'
import { VerifyStatus, type KeyValue } from '../src/types/options'
import type { RoleServiceOrder } from '../src/types/orders'
import type { PageResult } from '../src/types/request'
import {
  AppointmentReply,
  ServiceFlowCode as Flow,
  ServiceOrderStatus as Status,
  ServiceOrderType as Type,
  type NeedForm,
  type Offer,
  type ServiceOrder,
  type ServiceOrderRow,
} from '../src/types/serviceOrders'
import { ServicePlace, type ServeType, type ServiceProduct } from '../src/types/services'
import type { Workman } from '../src/types/workman'
import { createServer, type PlatformServer } from './app'
import { at, day, hour, minute } from './clock'
import { dayText } from './format'
import { callsTo, type Calls } from './testing'
import type { Member } from './world/people'
import type { Service } from './world/services'
import { stateOf } from './world/serviceOrderSteps'
import { distanceFrom, positionOf } from './world/places'

let server: PlatformServer
let send: Calls['send']
let ask: Calls['ask']
let refused: Calls['refused']
let customer: Member
let workman: Member
let rival: Member

beforeEach(() => {
  server = createServer()
  ;({ send, ask, refused } = callsTo(server))
  const account = (phone: string) => server.world.people.byPhone(phone)!
  customer = account('13800000002')
  workman = account('13800000004')
  rival = account('13800000011')
})

const detailPath = (orderId: number) => `/mall/artisan/order/detail?orderId=${orderId}`
const detail = (orderId: number, member = customer) => ask<ServiceOrder>(member, 'GET', detailPath(orderId))
const pay = async (orderId: number) =>
  ask(customer, 'POST', `/pages/pay/bill?orderId=${(await detail(orderId)).billOrderId}`)

const tomorrow = dayText(Date.now() + day)
const need: NeedForm = {
  orderType: Type.SERVICE_TYPE_GRAB,
  serveType: 26,
  needsTitle: '厨房大扫除',
  needsRemarks: '',
  regionCode: 430102,
  address: '湖南省长沙市芙蓉区八一路1号',
  lal: '28.193,112.989',
  contactPhone: '13800000002',
  name: '周子涵',
  tenderLimit: 0,
  validDate: tomorrow,
  orderFee: '120.50',
  goods: [],
  appointWorkman: null,
  budgetLimit: 0,
  expectedServeTime: 1,
}
const report = { remarks: '{}', pic: '/pictures/services/house-cleaning.webp' }

test('a need is published, paid, grabbed once and carried out until its customer accepts the work', async () => {
  expect(await send(undefined, 'POST', '/mall/artisan/needs/publish', need)).toMatchObject({ code: 401 })
  // Workmen would read one district, and go to another.
  await refused(customer, 'POST', '/mall/artisan/needs/publish', { ...need, regionCode: 430104 })
  const orderId = await ask(customer, 'POST', '/mall/artisan/needs/publish', need)
  const take = { orderId, accepted: AppointmentReply.APPOINTMENT_ACCEPTED }
  await refused(workman, 'POST', '/mall/artisan/needs/appointAccept', take)
  await pay(orderId)
  expect(await detail(orderId)).toMatchObject({ orderStatus: Status.SERVICE_WAIT_ACCEPT, orderFee: 120.5 })

  // Before a workman has the order he is not told where the customer lives.
  expect(await detail(orderId, workman)).toMatchObject({ address: '', tel: '138****0002' })
  await refused(customer, 'POST', '/mall/artisan/needs/appointAccept', take)
  expect(await ask(workman, 'POST', '/mall/artisan/needs/appointAccept', take)).toBe(1)
  await refused(rival, 'POST', '/mall/artisan/needs/appointAccept', take)
  await refused(rival, 'GET', detailPath(orderId))
  expect(await detail(orderId, workman)).toMatchObject({ address: need.address, tel: need.contactPhone })

  const visit = { orderId, time: tomorrow, remarks: '' }
  await refused(rival, 'POST', '/mall/artisan/order/flow/timeBook', visit)
  await refused(workman, 'POST', '/mall/artisan/order/flow/submitwork', { orderId, ...report })
  await ask(workman, 'POST', '/mall/artisan/order/flow/timeBook', visit)
  await ask(workman, 'POST', '/mall/artisan/order/flow/locateCheckIn', { orderId, ...report })

  // A second service is paid on its own; then the workman comes again.
  const second = { orderId, offerPrice: '30', remarks: '{"payWay":"1"}', feeList: [], time: tomorrow }
  await ask(workman, 'POST', '/mall/artisan/order/flow/secondService', second)
  await ask(customer, 'POST', '/mall/artisan/order/flow/secondServiceSure', { orderId })
  expect(await detail(orderId)).toMatchObject({ orderStatus: Status.SERVICE_WAIT_PAY, orderFee: 30 })
  await pay(orderId)
  expect(await detail(orderId)).toMatchObject({ orderStatus: Status.SERVICE_WAIT_BOOK, orderFee: 150.5 })
  await ask(workman, 'POST', '/mall/artisan/order/flow/timeBook', visit)
  await ask(workman, 'POST', '/mall/artisan/order/flow/locateCheckIn', { orderId, ...report })

  await ask(workman, 'POST', '/mall/artisan/order/flow/submitwork', { orderId, ...report })
  await refused(workman, 'POST', '/mall/artisan/order/flow/submitworkSure', { orderId })
  expect(await ask(customer, 'POST', '/mall/artisan/order/flow/submitworkSure', { orderId })).toBe(1)
  const done = await detail(orderId)
  expect(done).toMatchObject({ orderStatus: Status.SERVICE_FINISHED, orderFee: 150.5 })
  const flows = JSON.parse(done.flows) as { curFlow: number }[]
  expect(flows.map(flow => flow.curFlow)).toEqual([
    Flow.FLOW_PUBLISHED,
    Flow.FLOW_PAID,
    Flow.FLOW_BOOKED,
    Flow.FLOW_ON_SITE,
    Flow.FLOW_SECOND_SERVICE,
    Flow.FLOW_SECOND_CONFIRMED,
    Flow.FLOW_PAID,
    Flow.FLOW_BOOKED,
    Flow.FLOW_ON_SITE,
    Flow.FLOW_WORK_PHOTOS,
    Flow.FLOW_USER_FINISHED,
  ])
})

test('a bidding need shows all offers to its customer alone, who pays the price of the one he chose', async () => {
  const orderId = await ask(customer, 'POST', '/mall/artisan/needs/publish', {
    ...need,
    orderType: Type.SERVICE_TYPE_BIDDING,
    tenderLimit: 2,
  })
  const offer = (offerPrice: string) => ({ orderId, offerPrice, remarks: '{"payWay":"1"}', feeList: [] })
  expect(await ask(workman, 'POST', '/mall/artisan/needs/offerPrice', offer('80'))).toBe(1)
  await refused(workman, 'POST', '/mall/artisan/needs/offerPrice', offer('70'))
  await refused(rival, 'POST', '/mall/artisan/needs/offerPrice', offer('-1'))
  expect(await ask(rival, 'POST', '/mall/artisan/needs/offerPrice', offer('90'))).toBe(1)

  const offers = (member: Member) => ask<Offer[]>(member, 'GET', `/mall/artisan/order/tenderWorkman?orderId=${orderId}`)
  expect((await offers(customer)).map(one => one.offerPrice)).toEqual([80, 90])
  expect((await offers(rival)).map(one => one.offerPrice)).toEqual([90])

  const choice = { orderId, workmanId: (await offers(customer))[1].workmanId }
  await refused(workman, 'POST', '/mall/artisan/order/tenderWorkmanChoose', choice)
  expect(await ask(customer, 'POST', '/mall/artisan/order/tenderWorkmanChoose', choice)).toBe(2)
  expect(await detail(orderId)).toMatchObject({
    orderStatus: Status.SERVICE_WAIT_PAY,
    orderFee: 90,
    workmanId: choice.workmanId,
  })
  await pay(orderId)
  // What the other one gets stays between him and the customer.
  expect(await detail(orderId, workman)).toMatchObject({
    orderStatus: Status.SERVICE_INACTIVE,
    workmanId: 0,
    orderFee: 80,
  })
})

test.each([
  ['a merchant', '07'],
  ['who is a workman and a merchant', '11'],
])('%s quotes for what his shop offers, and has the order for his shop', async (_, end) => {
  const { services, shops, serviceOrders, people } = server.world
  const owner = people.byPhone(`138000000${end}`)!
  const [serveTypeId] = shops.applied(owner.id, 'merchant')!.categoryIds
  const form = { serviceName: '定制宴席', albumPics: '/a.webp', serveTypeId, servicePlace: 1, isTending: 1 }
  const { serviceId, skus } = Object.assign(services.save(owner, { ...form, role: 'merchant' } as never), {
    verifyStatus: VerifyStatus.VERIFY_PASSED,
  })
  services.saveSku(owner, { serviceId, skuData: '一桌', price: 100 } as never)
  await ask(customer, 'POST', '/mall/service/generate/order', {
    serviceId,
    skus: [{ skuId: skus[0].skuId, quantity: 1 }],
  })
  const [{ orderId, named }] = serviceOrders.all()
  const path = '/mall/service/order/list?role=merchant'
  const listed = async () => (await ask<PageResult<RoleServiceOrder>>(owner, 'GET', path)).list[0]
  expect(await listed()).toMatchObject({ orderId, orderStatusCh: '待报价' })
  // As a workman he has nothing to do with it.
  if (end === '11')
    expect(JSON.stringify(await ask(owner, 'GET', '/mall/artisan/needs/delivery'))).not.toContain('定制宴席')
  const offer = { orderId, offerPrice: '880', remarks: '{}', feeList: [] }
  expect(await ask(owner, 'POST', '/mall/artisan/needs/offerPrice', offer)).toBe(1)
  expect(await listed()).toMatchObject({ orderFee: 880, orderStatusCh: '已报价' })
  const { workmanId } = named[0].workman
  expect(await ask(customer, 'POST', '/mall/artisan/order/tenderWorkmanChoose', { orderId, workmanId })).toBe(2)
  expect(serviceOrders.byId(orderId).workman!.role).toBe('merchant')
  if (end === '11')
    expect(JSON.stringify(await ask(owner, 'GET', '/mall/artisan/task/doing'))).not.toContain('定制宴席')
})

test('nobody takes a step that is not his, nor one for which the order is not ready', async () => {
  const { serviceOrders, people } = server.world
  const [shopper, administrator] = ['13800000001', '13800000009'].map(phone => people.byPhone(phone)!)
  const everyone = { shopper, workman, rival, stranger: customer, administrator }
  const offer = { offerPrice: '50', remarks: '{"payWay":"1"}', feeList: [], time: tomorrow }
  /** Each call with what it needs to be taken, and in which states it is whose turn. */
  const turns: [path: string, body: object, who: Partial<Record<keyof typeof everyone, number[]>>][] = [
    ['order/cancel', { remarks: '计划有变' }, { shopper: [Status.SERVICE_WAIT_OFFER] }],
    ['order/tenderWorkmanChoose', { workmanId: workman.roleIds.workmanId }, { shopper: [Status.SERVICE_WAIT_OFFER] }],
    ['needs/offerPrice', offer, { workman: [Status.SERVICE_WAIT_OFFER], rival: [Status.SERVICE_WAIT_OFFER] }],
    [
      'needs/appointAccept',
      { accepted: AppointmentReply.APPOINTMENT_ACCEPTED },
      { workman: [Status.SERVICE_WAIT_ACCEPT], rival: [Status.SERVICE_WAIT_ACCEPT] },
    ],
    ['needs/appointAccept', { accepted: AppointmentReply.APPOINTMENT_REFUSED, remarks: '没空' }, {}],
    ['order/flow/timeBook', { time: tomorrow }, { workman: [Status.SERVICE_WAIT_BOOK] }],
    ['order/flow/locateCheckIn', report, { workman: [Status.SERVICE_BOOKED] }],
    ['order/flow/secondService', offer, { workman: [Status.SERVICE_IN_PROGRESS] }],
    ['order/flow/submitwork', report, { workman: [Status.SERVICE_IN_PROGRESS] }],
    ['order/flow/secondServiceSure', {}, { shopper: [Status.SERVICE_SECOND_PROPOSED] }],
    ['order/flow/submitworkSure', {}, { shopper: [Status.SERVICE_SECOND_PROPOSED, Status.SERVICE_WORK_SUBMITTED] }],
    ['order/comment', { score: 5, content: '好' }, { shopper: [Status.SERVICE_FINISHED] }],
    [
      'apply/refund',
      { remarks: '不需要了' },
      {
        shopper: [
          Status.SERVICE_WAIT_ACCEPT,
          Status.SERVICE_WAIT_BOOK,
          Status.SERVICE_BOOKED,
          Status.SERVICE_IN_PROGRESS,
          Status.SERVICE_SECOND_PROPOSED,
          Status.SERVICE_WORK_SUBMITTED,
        ],
      },
    ],
    ['refund/agree', {}, { workman: [Status.SERVICE_REFUND_APPLIED], administrator: [Status.SERVICE_REFUND_APPLIED] }],
    [
      'refund/reject',
      { remarks: '已出发' },
      { workman: [Status.SERVICE_REFUND_APPLIED], administrator: [Status.SERVICE_REFUND_APPLIED] },
    ],
    ['resolve/appeal', { remarks: '支持', isRefund: true }, { administrator: [Status.SERVICE_APPEAL_RAISED] }],
    ['apply/refund', { role: 'admin' }, {}],
  ]
  const needs = serviceOrders.all().filter(need => need.member === shopper)
  for (const status of Object.values(Status).filter(value => typeof value === 'number')) {
    const need = needs.find(
      need =>
        stateOf(need) === status &&
        (status < Status.SERVICE_WAIT_BOOK ? !need.named.length : need.workman?.member === workman),
    )!
    const { orderId } = need
    for (const [path, body, who] of turns)
      for (const [name, member] of Object.entries(everyone)) {
        if (who[name as keyof typeof everyone]?.includes(status)) continue
        const refundFeeId = need.fees[0]?.id
        const { code } = await send(member, 'POST', `/mall/artisan/${path}`, { orderId, refundFeeId, ...body })
        expect([name, path, status, code]).toEqual([name, path, status, 500])
      }
    expect(stateOf(need)).toBe(status)
  }
})

/** The workman has been paid for the work, and for coming a second time. */
const orderWithTwoFees = () =>
  server.world.serviceOrders
    .all()
    .find(need => need.workman?.member === workman && need.status === Status.SERVICE_WAIT_BOOK && need.fees[1])!

test('a refund gives back one fee; an order ends when none is left, unless the work was done', async () => {
  const administrator = server.world.people.byPhone('13800000009')!
  const need = orderWithTwoFees()
  const { orderId, member: shopper } = need
  const state = () => detail(orderId, shopper)
  const post = (member: Member, path: string, body: object) =>
    ask(member, 'POST', `/mall/artisan/${path}`, { orderId, ...body })
  const fees = (all: boolean) =>
    ask<{ id: number }[]>(shopper, 'GET', `/mall/artisan/latest/order/fee?orderId=${orderId}&all=${all}`)

  const [second, first] = await fees(true)
  expect(await fees(false)).toEqual([second])
  await post(shopper, 'apply/refund', { refundFeeId: first.id, remarks: '不用再来了' })
  expect(await state()).toMatchObject({ orderStatus: Status.SERVICE_REFUND_APPLIED })
  await post(workman, 'refund/agree', {})
  const left = need.fees[1].amount / 100
  expect(await state()).toMatchObject({ orderStatus: Status.SERVICE_WAIT_BOOK, orderFee: left })
  const notices = await ask<PageResult<OrderNotice>>(shopper, 'GET', '/mall/user/message/order?orderType=SERVICE')
  // Of what happened within one second any can stand first.
  const notice = notices.list.find(notice => notice.orderId === orderId)
  expect(notice).toMatchObject({ orderItems: [{ totalAmount: left }] })

  await post(shopper, 'apply/refund', { refundFeeId: second.id, remarks: '没有做好' })
  await post(workman, 'refund/reject', { remarks: '已按约定完成' })
  const [{ applyId }] = JSON.parse((await state()).returnApplies!)
  const application = () => ask(shopper, 'GET', `/mall/order/return/apply/${applyId}`)
  expect(await application()).toMatchObject({
    applyStatus: AfterSaleStatus.AFTERSALE_REFUSED,
    isAppeal: true,
    refundReason: '已按约定完成',
  })
  await post(shopper, 'apply/appeal', { applyId, remarks: '地面还是脏的' })
  expect(await state()).toMatchObject({ orderStatus: Status.SERVICE_APPEAL_RAISED })

  const refund = { orderId, refundFeeId: second.id, role: 'admin', applyId }
  await refused(administrator, 'POST', '/mall/artisan/apply/refund', refund)
  const ruling = { applyId, remarks: '支持退款', isRefund: true, refundFeeIds: [second.id] }
  expect(await post(administrator, 'resolve/appeal', ruling)).toBe(1)
  expect([await application(), await state()]).toMatchObject([
    { applyStatus: AfterSaleStatus.AFTERSALE_APPEAL_DONE, applyStatusCh: '申诉成功', applyFee: left },
    { orderStatus: Status.SERVICE_CANCELLED },
  ])
  // The page of the ruling asks for each fee once more: it goes back once.
  await refused(rival, 'POST', '/mall/artisan/apply/refund', refund)
  expect(await post(administrator, 'apply/refund', refund)).toBe(1)
  expect(server.world.refunds.amountOf(applyId)).toBe(need.fees[1].amount)
})

test('a second visit whose fee goes back is only proposed again, and the work of the first can be accepted', () => {
  const { serviceOrders, ledger } = server.world
  const need = orderWithTwoFees()
  const { orderId, member: shopper } = need
  const [first, second] = need.fees
  serviceOrders.applyRefund(shopper, { orderId, refundFeeId: second.id, remarks: '不用再来了', pic: '' })
  serviceOrders.decideRefund(workman, { orderId, applyId: 0 }, true)
  expect(need.status).toBe(Status.SERVICE_SECOND_PROPOSED)
  serviceOrders.accept(shopper, orderId)
  const earned = ledger.entries.filter(entry => entry.orderId === orderId)
  expect(earned.map(({ itemId, place }) => [itemId, place])).toEqual(Array(2).fill([first.id, 'waiting']))
})

test('a visit that costs nothing still comes when the fee of an earlier one goes back', () => {
  const { serviceOrders: orders } = server.world
  const { orderId, fees, member } = orderWithTwoFees()
  orders.book(workman, { orderId, time: tomorrow, remarks: '' })
  orders.checkIn(workman, { orderId, ...report })
  orders.proposeSecond(workman, { orderId, offerPrice: '', remarks: '{"payWay":"2"}', feeList: [], time: tomorrow })
  orders.confirmSecond(member, orderId)
  orders.applyRefund(member, { orderId, refundFeeId: fees[1].id, remarks: '没有做好', pic: '' })
  orders.decideRefund(workman, { orderId, applyId: 0 }, true)
  expect(orders.byId(orderId).status).toBe(Status.SERVICE_WAIT_BOOK)
})

test('a second visit whose fee goes back is proposed again too where the first was paid on the spot', async () => {
  const { serviceOrders: orders, workmen, bills } = server.world
  const { orderId } = orders.publish(customer, { ...need, orderType: Type.SERVICE_TYPE_BIDDING })
  const onTheSpot = { offerPrice: '', remarks: JSON.stringify({ payWay: '2' }), feeList: [], time: tomorrow }
  orders.offer(workman, { ...onTheSpot, orderId })
  orders.choose(customer, orderId, workmen.of(workman).workmanId)
  orders.confirmFree(customer, orderId)
  orders.book(workman, { orderId, time: tomorrow, remarks: '' })
  orders.checkIn(workman, { orderId, ...report })
  at(Date.now() + minute, () => {
    orders.proposeSecond(workman, { orderId, offerPrice: '80', remarks: '', feeList: [], time: tomorrow })
    orders.confirmSecond(customer, orderId)
    const order = orders.byId(orderId)
    bills.pay(order.bill!.billOrderId, customer)
    orders.applyRefund(customer, { orderId, refundFeeId: order.fees[0].id, remarks: '不用再来了', pic: '' })
    orders.decideRefund(workman, { orderId, applyId: 0 }, true)
  })
  // What has gone back is no price any more.
  expect(await detail(orderId)).toMatchObject({ orderStatus: Status.SERVICE_SECOND_PROPOSED, orderFee: 0 })
})

test('a merchant whose shop was closed ends what was paid, and asks for nothing more', () => {
  const { serviceOrders: orders, shops, people } = server.world
  const merchant = people.byPhone('13800000007')!
  const { orderId } = orders
    .all()
    .find(({ workman: holder, status }) => holder?.member === merchant && status === Status.SERVICE_IN_PROGRESS)!
  const isInvited = () => orders.all().some(order => orders.isOpenTo(order, merchant))
  expect(isInvited()).toBe(true)
  const { id, revision = 0 } = shops.applied(merchant.id, 'merchant')!
  shops.decide(id, false, '售假', revision)
  expect(isInvited()).toBe(false)
  const named = { ...need, appointWorkman: String(merchant.roleIds.merchantId) }
  expect(() => orders.publish(customer, named)).toThrow('已停止服务')
  const more = { orderId, offerPrice: '5000', remarks: '', feeList: [], time: tomorrow }
  expect(() => orders.proposeSecond(merchant, more)).toThrow('您已停止接单')
  orders.submitWork(merchant, { orderId, ...report })
})

test('a need that nobody came for by its last day ends with its money back; offers can still be chosen', async () => {
  const { serviceOrders } = server.world
  const publish = async (orderType: number) => {
    const orderId = await ask(customer, 'POST', '/mall/artisan/needs/publish', { ...need, orderType })
    return serviceOrders.byId(orderId)
  }
  const [grabbed, bid, askedBack] = [await publish(2), await publish(3), await publish(2)]
  const { refunds } = server.world
  await pay(askedBack.orderId)
  const { orderId, fees } = askedBack
  serviceOrders.applyRefund(customer, { orderId, refundFeeId: fees[0].id, remarks: '改主意了', pic: '' })
  askedBack.validDate = dayText(Date.now() - day)
  // Nobody has to decide any more on what he has asked back.
  expect(await detail(orderId)).toMatchObject({ orderStatus: Status.SERVICE_CANCELLED })
  expect(refunds.all[0]).toMatchObject({ applyId: askedBack.refunds[0].id, status: 'SUCCESS' })
  const before = refunds.points(customer)
  await pay(grabbed.orderId)
  expect(refunds.points(customer)).toBeGreaterThan(before)
  const offer = { orderId: bid.orderId, offerPrice: '80', remarks: '{}', feeList: [] }
  expect(await ask(workman, 'POST', '/mall/artisan/needs/offerPrice', offer)).toBe(1)

  grabbed.validDate = bid.validDate = dayText(Date.now() - day)
  await refused(workman, 'POST', '/mall/artisan/needs/appointAccept', {
    orderId: grabbed.orderId,
    accepted: AppointmentReply.APPOINTMENT_ACCEPTED,
  })
  expect(await detail(grabbed.orderId)).toMatchObject({ orderStatus: Status.SERVICE_CANCELLED })
  const [{ amount, billOrderId }] = grabbed.fees
  expect(refunds.all[0]).toMatchObject({ amount, billOrderId, memberId: customer.id, status: 'SUCCESS' })
  expect(refunds.points(customer)).toBe(before)
  await refused(rival, 'POST', '/mall/artisan/needs/offerPrice', offer)
  const { workmanId } = server.world.workmen.of(workman)
  expect(
    await ask(customer, 'POST', '/mall/artisan/order/tenderWorkmanChoose', { orderId: bid.orderId, workmanId }),
  ).toBe(2)
  expect(await detail(bid.orderId)).toMatchObject({ orderStatus: Status.SERVICE_WAIT_PAY, validDateCh: '' })
})

test('only whom the customer named sees his need; it ends, and the money goes back, when all have refused', async () => {
  const named = [workman, rival].map(member => member.roleIds.workmanId)
  const orderId = await ask(customer, 'POST', '/mall/artisan/needs/publish', { ...need, appointWorkman: named.join() })
  const isTold = async () => {
    const news = await ask<PageResult<OrderNotice>>(workman, 'GET', '/mall/user/message/order?pageNum=1')
    return news.list.some(notice => notice.orderId === orderId)
  }
  expect(await isTold()).toBe(false)
  await pay(orderId)
  expect(await isTold()).toBe(true)
  const other = server.world.workmen
    .all()
    .find(({ kinds, member }) => kinds.includes(26) && !named.includes(member.roleIds.workmanId))!
  await refused(other.member, 'GET', detailPath(orderId))
  const refusal = { orderId, accepted: AppointmentReply.APPOINTMENT_REFUSED, remarks: '约满了' }
  expect(await ask(workman, 'POST', '/mall/artisan/needs/appointAccept', refusal)).toBe(1)
  expect(await isTold()).toBe(false)
  expect(await detail(orderId)).toMatchObject({ orderStatus: Status.SERVICE_WAIT_ACCEPT })
  expect(await ask(rival, 'POST', '/mall/artisan/needs/appointAccept', refusal)).toBe(1)
  expect(await detail(orderId)).toMatchObject({ orderStatus: Status.SERVICE_CANCELLED })
  expect(await ask(customer, 'GET', `/mall/artisan/latest/order/fee?orderId=${orderId}&all=true`)).toEqual([])
  // What went back is no matter of who has refused.
  const told = async (member: Member) => (await detail(orderId, member)).returnApplies
  expect([await told(customer), await told(workman)]).toEqual([expect.any(String), undefined])
})

test('a customer hears of each offer and of who has taken his need, and a workman that he was chosen', async () => {
  const { serviceOrders, notices, bills } = server.world
  const earlier = (orderType: number) =>
    at(Date.now() - hour, () => serviceOrders.publish(customer, { ...need, orderType }))
  const [bid, grabbed] = [earlier(3), earlier(2)]
  at(Date.now() - hour, () => bills.pay(grabbed.bill!.billOrderId, customer))
  const news = async (member: Member) =>
    (await ask<MessageCounters>(member, 'GET', '/mall/user/message/statistic')).ordCounts
  for (const { id } of [customer, workman]) at(Date.now() - minute, () => notices.read(id, 'orders'))
  const before = await news(workman)

  expect(await news(customer)).toBe(0)
  await ask(workman, 'POST', '/mall/artisan/needs/offerPrice', { orderId: bid.orderId, offerPrice: '80', feeList: [] })
  expect(await news(customer)).toBe(1)
  await ask(rival, 'POST', '/mall/artisan/needs/appointAccept', {
    orderId: grabbed.orderId,
    accepted: AppointmentReply.APPOINTMENT_ACCEPTED,
  })
  expect(await news(customer)).toBe(2)
  const { workmanId } = server.world.workmen.of(workman)
  await ask(customer, 'POST', '/mall/artisan/order/tenderWorkmanChoose', { orderId: bid.orderId, workmanId })
  expect(await news(workman)).toBe(before + 1)
})

test('a workman reads how far a customer is from where he serves, and nobody else does', async () => {
  const far = { ...need, lal: '28.235,112.931', appointWorkman: String(workman.roleIds.workmanId) }
  const orderId = await ask(customer, 'POST', '/mall/artisan/needs/publish', far)
  await pay(orderId)
  const rangeIn = async (member: Member, path: string) => {
    const { list } = await ask<PageResult<ServiceOrderRow>>(member, 'GET', `/mall/artisan/needs/${path}?pageNum=1`)
    return list.find(row => row.orderId === orderId)!.range
  }
  expect(await rangeIn(workman, 'delivery')).toBe('7.3km')
  expect(await rangeIn(customer, 'doing')).toBeUndefined()

  const within = (region: string, lal: string) => distanceFrom(region, { region, lal })
  expect(within('430102', positionOf('430102')), 'only the district is known').toBeUndefined()
  expect(within('430407', '26.903,112.601'), 'nobody knows where that district lies').toBeUndefined()
})

/** How a room is booked: no year, and no leading zeros. */
const room = (day: string, hour: string) => `${day.split('-').slice(1).map(Number).join('-')} 周二-${hour}`

test('the nearest workmen come first, also those of other districts', async () => {
  const path = '/mall/artisan/workman/search?pageNum=1&pageSize=99&sortType=LATEST&regionCode=430104'
  const { list } = await ask<PageResult<Workman>>(customer, 'GET', path)
  const districts = list.map(({ workmanId }) => server.world.workmen.byId(workmanId).region)
  expect([...new Set(districts)].slice(0, 2)).toEqual(['430104', '430105'])
})

test('a booked service has its price, a time that is free, and its workman once it is paid', async () => {
  const { services, forms, serviceOrders } = server.world
  const service = services.all().find(({ isCombination }) => isCombination)!
  const [sku, another] = service.skus
  const { serviceId, serveTypeId } = service
  const skus = [sku, another].map(({ skuId }) => ({ skuId, quantity: 2, price: 0.01 }))
  const path = '/mall/service/generate/order'
  const order = (bookingTime: string, given = {}) =>
    ask<{ billOrderId: number }>(customer, 'POST', path, { serviceId, skus, bookingTime, ...given })
  const refusal = (bookingTime: string, given = {}) =>
    refused(customer, 'POST', path, { serviceId, skus, bookingTime, ...given })
  const free = `${dayText(Date.now() + 20 * day)},09:00`
  await refusal(free) // Nothing has been answered yet.

  const answers = { contact: '周子涵', phone: '13800000002', address: '岳麓区八一路1号', floor: '6', lift: '1' }
  const [measured] = [{ title: '书柜', chang: '120', kuan: '40', gao: '200', remark: '' }]
  service.templateId += ',form-every-field'
  const every = {
    title: '书房',
    area: '12',
    house: '1',
    time: '随时',
    rooms: ['1'],
    count: 1,
    plan: [{ url: '/a.webp' }],
  }
  for (const templateId of service.templateId.split(',')) {
    const form = { ...answers, ...every, furniture: [{ url: '/b.webp' }], customize: [measured] }
    const submission = { serviceType: 'ORDER', templateId, serviceId, serveTypeId, form }
    await ask(customer, 'POST', '/mall/activeform/submit', submission)
  }
  const check = `/mall/service/booking/check?serviceId=${serviceId}&skuId=${sku.skuId}`
  const isFree = (time: string) => ask<boolean>(customer, 'GET', `${check}&bookingTime=${time}`)
  const yesterday = dayText(Date.now() - day)
  for (const time of ['', `${tomorrow},09:00`, `${yesterday},09:00`, `${tomorrow},03:00`, '2030-02-31,09:00', 'x']) {
    expect([time, await isFree(time)]).toEqual([time, false])
    await refusal(time)
  }
  expect(await isFree(free)).toBe(true)
  // Two lines of one don't get round its limit.
  sku.limitNum = 3
  await refusal(free, { skus: [sku, sku].map(({ skuId }) => ({ skuId, quantity: 2 })) })

  const appointment = { name: '周父', phone: '13900000000', type: 2, carId: 'E123', age: 60, sex: 0, isMatrimony: true }
  // Who has read another price pays none.
  await refusal(free, { appointment, payAmount: sku.price })
  // Who has not paid by the last day leaves it to others.
  await order(free, { appointment })
  expect(await isFree(free)).toBe(false)
  server.world.serviceOrders.all()[0].validDate = yesterday
  expect(await isFree(free)).toBe(true)
  const { billOrderId } = await order(free, { appointment })
  expect(server.world.bills.byId(billOrderId).amount).toBe(Math.round((sku.price + another.price) * 200))
  await ask(customer, 'POST', `/pages/pay/bill?orderId=${billOrderId}`)

  // The workman reads the answers as they stood at the order.
  forms.submit(customer.id, {
    ...forms.submitted('form-entry', serviceId, customer.id)!,
    form: { ...answers, floor: '9' },
  })
  const { orderId } = server.world.serviceOrders.all()[0]
  const { datas, ...rest } = await detail(orderId, workman)
  expect(rest).toMatchObject({ orderStatus: Status.SERVICE_WAIT_BOOK, workmanId: workman.roleIds.workmanId })
  expect(datas).toHaveLength(1)
  const rows = Object.fromEntries(datas[0].dataValues.map(({ key, value }) => [key, value]))
  expect(rows).toMatchObject({ 预约时间: free.replace(',', ' '), 楼层: '6', 护照: 'E123', 婚否: '已婚' })
  // A typed address holds, though nobody has marked it on the map.
  expect([rows.服务地址, rows.位置, rest.regionText]).toEqual([answers.address, undefined, '湖南省-长沙市-岳麓区'])
  expect(rows.书柜).toContain('长(cm)：120')
  await order(room(tomorrow, '10:30'))
  await refusal(room(dayText(Date.now()), '0:00'))

  // A visit moves to the same hour of another day, if that is free, and leaves its own to others.
  expect(await isFree(free)).toBe(false)
  const [later, taken] = [21, 22].map(days => dayText(Date.now() + days * day))
  await order(`${taken},09:00`)
  const move = '/mall/artisan/order/flow/timeBook'
  await refused(workman, 'POST', move, { orderId, time: taken, remarks: '' })
  const placed = serviceOrders.byId(orderId)
  placed.bookingTime = `${later},00:00`
  // That hour is over.
  await refused(workman, 'POST', move, { orderId, time: dayText(Date.now()), remarks: '' })
  placed.bookingTime = free
  await ask(workman, 'POST', move, { orderId, time: later, remarks: '' })
  expect([await isFree(free), await isFree(`${later},09:00`)]).toEqual([true, false])
  const moved = await detail(orderId, workman)
  expect(moved.datas[0].dataValues[0]).toEqual({ key: '预约时间', value: `${later} 09:00` })
  expect(moved.remarks).toContain(`预约时间：${later}`)
})

test('a booking that nobody has paid ends with its hour, and so does its bill', async () => {
  const { services, serviceOrders, bills } = server.world
  const service = services.all().find(service => services.isOffered(service) && services.isOf(service, 'KTV'))!
  const { billOrderId } = await ask<{ billOrderId: number }>(customer, 'POST', '/mall/service/generate/order', {
    serviceId: service.serviceId,
    skus: [{ skuId: service.skus[0].skuId, quantity: 1 }],
    bookingTime: room(tomorrow, '10:30'),
  })
  expect(bills.byId(billOrderId).status).toBe('wait')
  const [placed] = serviceOrders.all()
  expect(placed.validDate, 'until when he can pay').toBe(tomorrow)
  const isFree = (time: string) => serviceOrders.isFree(service, [service.skus[0].skuId], time)
  expect([room(tomorrow, '10:30'), `${tomorrow},10:30`, room(tomorrow, '11:00')].map(isFree)).toEqual([
    false,
    false,
    true,
  ])
  placed.bookingTime = room(dayText(Date.now()), '0:00')
  await refused(customer, 'POST', `/pages/pay/bill?orderId=${billOrderId}`)
  expect([placed.status, bills.byId(billOrderId).status]).toEqual([Status.SERVICE_CANCELLED, 'cancelled'])
})

test('a time is taken for a room, and for the workman who comes to his customers; other places receive several', async () => {
  const { services, serviceOrders: orders } = server.world
  const isBookable = (service: Service) =>
    services.isOffered(service) && !service.templateId && !service.isTending && !service.workman.closedFor
  const offered = services.all().filter(service => isBookable(service) && service.booking?.configDates)
  const at = (place: ServicePlace) => offered.filter(({ servicePlace }) => servicePlace === place)
  const bookingTime = `${dayText(Date.now() + 20 * day)},09:00`
  const take = ({ serviceId, skus: [{ skuId }] }: Service) =>
    orders.submit(customer, { serviceId, bookingTime, skus: [{ skuId, quantity: 1 }] })
  const isFree = (service: Service, sku = service.skus[0]) => orders.isFree(service, [sku.skuId], bookingTime)

  const [hotel, hall] = [true, false].map(isRoom =>
    at(ServicePlace.inShop).find(one => services.isRoom(one) === isRoom && one.skus[1] && isFree(one))!,
  )
  take(hall)
  expect(take(hall).status, 'there is more than one seat').toBe(Status.SERVICE_WAIT_PAY)
  // What costs nothing is agreed as soon as it is ordered, and can be called off.
  hotel.skus[0].price = 0
  const free = take(hotel)
  expect(free).toMatchObject({ status: Status.SERVICE_WAIT_BOOK, workman: hotel.workman, bill: undefined })
  expect([isFree(hotel), isFree(hotel, hotel.skus[1])]).toEqual([false, true])
  const [seen, own] = await Promise.all([hotel.workman.member, customer].map(one => detail(free.orderId, one)))
  expect([seen.tel, JSON.stringify(seen).includes(customer.phone)], 'he was promised that').toEqual(['', false])
  expect(own.tel).toBe(customer.phone)
  orders.cancel(customer, free.orderId, '改天再来')
  expect(isFree(hotel)).toBe(true)
  // Who slept there yesterday is noted today, when the room is somebody else's.
  const [yesterday, today] = [-1, 0].map(days => dayText(Date.now() + days * day))
  const [gone, here] = [yesterday, today].map(bookingTime => Object.assign(take(hotel), { bookingTime }))
  orders.book(hotel.workman.member, { orderId: gone.orderId, time: today, remarks: '' })
  expect([gone, here].map(({ bookingTime }) => bookingTime)).toEqual([yesterday, today])

  const visits = at(ServicePlace.atCustomer).filter(service => isFree(service))
  const visit = visits.find(one => visits.some(other => other !== one && other.workman === one.workman))!
  const late = take(visit)
  const { booking } = visit
  visit.booking = { ...booking!, configTimes: '08:00' }
  orders.passTime()
  expect([late.status, isFree(visit)], 'he does not work at that hour any more').toEqual([
    Status.SERVICE_CANCELLED,
    false,
  ])
  visit.booking = booking
  const unpaid = take(visit)
  expect(visits.filter(service => isFree(service) === (service.workman === visit.workman))).toEqual([])
  // Who is expected on a day, at no hour, is nowhere else on it.
  const whole = visits.find(({ workman }) => workman !== visit.workman)!
  whole.booking!.configTimes = ''
  orders.submit(rival, {
    serviceId: whole.serviceId,
    bookingTime: bookingTime.slice(0, 10),
    skus: [{ skuId: whole.skus[0].skuId, quantity: 1 }],
  })
  expect(visits.filter(service => service.workman === whole.workman && isFree(service))).toEqual([])
  services.remove(visit.workman.member, visit.id)
  orders.passTime()
  expect(unpaid.status, 'nobody can pay for what is sold no more').toBe(Status.SERVICE_CANCELLED)
})

test('a bed is let by the date, to who pays first, one at a time, and is free again once its guest has called off', () => {
  const { services, serviceOrders: orders, bills } = server.world
  const offered = services
    .all()
    .filter(
      service =>
        services.isOffered(service) &&
        services.isOf(service, '酒店民宿') &&
        service.booking &&
        !service.workman.closedFor,
    )
  const isByHour = ({ serviceName }: Service) => serviceName.includes('钟点')
  const [bed, byHour] = [false, true].map(wanted => offered.find(service => isByHour(service) === wanted)!)
  const configDates = Array.from({ length: 31 }, (_, day) => day + 1).join()
  for (const service of [bed, byHour]) service.booking = { configDates, configTimes: '09:00,10:30,14:00,19:00' }
  const on = (days: number, hour: string) => `${dayText(Date.now() + days * day)},${hour}`
  const order = ({ serviceId, skus: [{ skuId }] }: Service, bookingTime: string, quantity = 1) =>
    orders.submit(customer, { serviceId, bookingTime, skus: [{ skuId, quantity }] })

  expect(() => order(bed, on(3, '10:30'), 2)).toThrow('限购1件')
  const [late, first] = ['09:00', '10:30'].map(hour => order(bed, on(3, hour)))
  const pay = ({ bill }: typeof first) => bills.pay(bill!.billOrderId, customer)
  pay(first)
  expect(() => order(bed, on(3, '19:00'))).toThrow('预约已满')
  const [sku] = bed.skus
  const { skuData } = sku
  sku.skuData = '钟点'
  expect(() => order(bed, on(3, '19:00')), 'its guest has booked the night').toThrow('预约已满')
  sku.skuData = skuData
  expect(orders.bookedDates(bed, bed.skus[0])).toEqual([dayText(Date.now() + 3 * day)])
  const lapsed = late.bill!
  orders.passTime()
  expect([late.status, lapsed.reason]).toEqual([Status.SERVICE_CANCELLED, '这一天已有人预订并付款，订单已取消'])
  pay(order(byHour, on(3, '10:30'), 2))
  order(byHour, on(3, '19:00'))
  expect(orders.bookedDates(byHour, byHour.skus[0])).toEqual([])

  // A guest comes on another day, where that is free.
  const second = order(bed, on(4, '14:00'))
  pay(second)
  const move = (days: number) =>
    orders.book(bed.workman.member, { orderId: first.orderId, time: dayText(Date.now() + days * day), remarks: '' })
  function giveBack({ orderId, fees }: typeof first) {
    orders.applyRefund(customer, { orderId, refundFeeId: fees[0].id, remarks: '不去了' })
    orders.decideRefund(bed.workman.member, { orderId, applyId: 0 }, true)
  }
  expect(() => move(4)).toThrow('预约已满')
  giveBack(second)
  move(4)
  expect([3, 4].map(days => orders.isFree(bed, [bed.skus[0].skuId], on(days, '09:00')))).toEqual([true, false])
  giveBack(first)
  expect(orders.bookedDates(bed, bed.skus[0])).toEqual([])
})

test('a service at home is paid for once there is an address to come to', async () => {
  const { services, serviceOrders } = server.world
  const service = services
    .all()
    .find(
      service =>
        services.isOffered(service) &&
        service.servicePlace === ServicePlace.atCustomer &&
        !service.templateId &&
        !service.isBooking &&
        !service.workman.closedFor,
    )!
  const order = { serviceId: service.serviceId, skus: [{ skuId: service.skus[0].skuId, quantity: 1 }] }
  const [home, office] = customer.addresses
  const [{ orderId: latest }] = serviceOrders.all()
  customer.addresses = []
  await refused(customer, 'POST', '/mall/service/generate/order', order)
  customer.addresses = [home]
  // The other one is gone.
  await refused(customer, 'POST', '/mall/service/generate/order', { ...order, addressId: office.addressId })
  expect(serviceOrders.all()[0].orderId).toBe(latest)

  customer.addresses = [home, { ...office, name: '周母', phone: '13900000000' }]
  await ask(customer, 'POST', '/mall/service/generate/order', { ...order, addressId: office.addressId })
  const { site } = serviceOrders.all()[0]
  expect(site).toMatchObject({ address: office.detailAddress, receiverName: '周母', tel: '13900000000' })
})

test('a local post is published once, and changed by its author or an administrator alone', async () => {
  const kind = server.world.types.LOCAL[0].childs![0]
  const form = { serviceName: '自家橘子', description: '很甜', albumPics: [{ url: '/a.webp' }], phone: '13800000002' }
  const submission = { serviceType: 'LOCAL', serveTypeId: kind.id, templateId: kind.templateId, serviceId: '', form }
  const serviceId = await ask(customer, 'POST', '/mall/activeform/submit', submission)
  const changed = { ...submission, serviceId, form: { ...form, serviceName: '自家橙子' } }
  await refused(workman, 'POST', '/mall/activeform/submit', changed)
  expect(await ask(customer, 'POST', '/mall/activeform/submit', changed)).toBe(serviceId)
  const own = (role = '') =>
    ask<{ total: number; list: object[] }>(customer, 'GET', `/mall/service/local/pub/list?pageNum=1&role=${role}`)
  expect((await own('admin')).list[0]).toMatchObject({ serviceId, serviceName: '自家橙子' })
  expect((await own('admin')).total).toBe((await own()).total)
  const administrator = server.world.people.byPhone('13800000009')!
  const template = `/mall/activeform/template/${kind.templateId}?serviceId=${serviceId}`
  expect(JSON.stringify(await ask(administrator, 'GET', template))).toContain('自家橙子')
  expect(JSON.stringify(await ask(workman, 'GET', template))).not.toContain('自家橙子')
})

test('a service is on sale once it has passed, unless its owner took it off; orders outlive it', async () => {
  const { services, serviceOrders, people } = server.world
  const [regional, elsewhere] = [people.byPhone('13800000008')!, people.byPhone('13800000003')!]
  const groups = await ask<ServeType[]>(regional, 'GET', '/mall/user/my/serve/types?userType=5&role=1')
  const form = {
    serviceName: '阳台花园设计',
    albumPics: '/a.webp',
    serveTypeId: groups[0].childs![0].id,
    servicePlace: ServicePlace.inShop,
  }
  const serviceId = await ask(workman, 'POST', '/mall/service/publish', form)
  // It is offered where it lies, wherever its workman does.
  const inZhuzhou = { ...form, address: '湖南省株洲市天元区长江北路1号' }
  const away = await ask(workman, 'POST', '/mall/service/publish', inZhuzhou)
  expect([serviceId, away].map(id => services.byId(id).place.region)).toEqual([
    services.byId(serviceId).workman.region,
    '430211',
  ])
  const isSold = async () =>
    (await ask<ServiceProduct>(workman, 'GET', `/mall/service/pub/detail/${serviceId}`)).publishStatus
  const judge = (agree: 0 | 1) =>
    ask(regional, 'POST', '/mall/user/audit', { type: 'SERVICE', orderId: serviceId, agree, remarks: '图片模糊' })

  await refused(customer, 'GET', `/mall/service/pub/detail/${serviceId}`)
  await refused(workman, 'PUT', `/mall/service/puton/${serviceId}`)
  await judge(0)
  await refused(workman, 'PUT', `/mall/service/puton/${serviceId}`)
  // Who looks after the workman may change it too, and what he changes waits like everything else.
  await refused(elsewhere, 'POST', '/mall/service/publish', { ...form, serviceId })
  expect(await ask(regional, 'POST', '/mall/service/publish', { ...form, serviceId })).toBe(serviceId)
  expect(await isSold()).toBe(false)
  await judge(1)
  expect(await isSold()).toBe(true)

  await ask(workman, 'PUT', `/mall/service/putoff/${serviceId}`)
  await ask(workman, 'POST', '/mall/service/publish', { ...form, serviceId })
  await judge(1)
  expect(await isSold()).toBe(false)
  await ask(workman, 'PUT', `/mall/service/puton/${serviceId}`)

  // Nobody can name a day where none is offered: the workman settles it with his customer.
  Object.assign(services.byId(serviceId), { isBooking: true, booking: { configDates: '', configTimes: '' } })
  const sku = { serviceId, skuId: 0, skuData: '小阳台', price: 380 }
  await ask(workman, 'POST', '/mall/service/publish/sku', sku)
  await refused(workman, 'POST', '/mall/service/publish/sku', { ...sku, skuId: 1 })
  const skus = services.byId(serviceId).skus.map(({ skuId }) => ({ skuId, quantity: 1 }))
  await ask(customer, 'POST', '/mall/service/generate/order', { serviceId, skus })
  const [{ orderId }] = serviceOrders.all()
  const attention = () => ask<KeyValue[]>(customer, 'GET', `/mall/service/detail/attention?orderId=${orderId}`)
  const told = await attention()
  expect(told[0].key).toBe('使用须知')
  await ask(workman, 'PUT', `/mall/service/del/${serviceId}`)
  expect(await attention()).toEqual(told)
})
