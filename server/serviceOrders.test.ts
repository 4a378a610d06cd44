/*
 * Follows orders for services from the published need to the accepted work, with payment, offers,
 * refunds and appeals on the way. The tests send requests as a customer, a workman, a rival or an
 * administrator, and check who may take a step, in which state, and what each side then reads.
 * Where the road to a state is long they call `server.world` directly or pick an order from the
 * sample world that already stands there. An order holds a list of fees, one for each payment, and
 * most of the refund cases turn on which of them is left.
 */
import { beforeEach, expect, test } from 'vitest'
import { AfterSaleStatus } from '../src/types/afterSales'
import type { MessageCounters, OrderNotice } from '../src/types/messages'
import { VerifyStatus } from '../src/types/options'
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
import { createServer, type PlatformServer } from './app'
import { at, day, hour, minute } from './clock'
import { dayText } from './format'
import { callsTo, type Calls } from './testing'
import type { Member } from './world/people'
import { stateOf } from './world/serviceOrderSteps'
import { distanceFrom, positionOf } from './world/places'

let server: PlatformServer
let send: Calls['send']
let ask: Calls['ask']
let refused: Calls['refused']
let customer: Member
let workman: Member
let rival: Member

// Steps change the orders for good, so each test starts from a fresh sample world and looks its
// members up there.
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
/**
 * The bill is read anew for each payment, because a second visit brings a bill of its own.
 */
const pay = async (orderId: number) =>
  ask(customer, 'POST', `/pages/pay/bill?orderId=${(await detail(orderId)).billOrderId}`)

const tomorrow = dayText(Date.now() + day)
/**
 * The common form, from which tests vary single fields. The fee is typed text here, and comes back
 * as the number 120.5.
 */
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
/**
 * Serves both for checking in at the customer's and for handing in the work, which take the same
 * fields.
 */
const report = { remarks: '{}', pic: '/pictures/services/house-cleaning.webp' }

test('a need is published, paid, grabbed once and carried out until its customer accepts the work', async () => {
  // `send` hands back the answer with its code and does not expect success, so the 401 can be
  // read.
  expect(await send(undefined, 'POST', '/mall/artisan/needs/publish', need)).toMatchObject({ code: 401 })
  // Workmen would read one district, and go to another.
  await refused(customer, 'POST', '/mall/artisan/needs/publish', { ...need, regionCode: 430104 })
  const orderId = await ask(customer, 'POST', '/mall/artisan/needs/publish', need)
  const take = { orderId, accepted: AppointmentReply.APPOINTMENT_ACCEPTED }
  // An unpaid need cannot be taken. The same call succeeds further down, once the fee is paid and
  // a workman sends it.
  await refused(workman, 'POST', '/mall/artisan/needs/appointAccept', take)
  await pay(orderId)
  expect(await detail(orderId)).toMatchObject({ orderStatus: Status.SERVICE_WAIT_ACCEPT, orderFee: 120.5 })

  // Before a workman has the order he is not told where the customer lives.
  expect(await detail(orderId, workman)).toMatchObject({ address: '', tel: '138****0002' })
  // The need is his own, so he cannot take it himself.
  await refused(customer, 'POST', '/mall/artisan/needs/appointAccept', take)
  expect(await ask(workman, 'POST', '/mall/artisan/needs/appointAccept', take)).toBe(1)
  await refused(rival, 'POST', '/mall/artisan/needs/appointAccept', take)
  // Before it was taken a workman could read it with the address left out; now it is closed to the
  // others altogether.
  await refused(rival, 'GET', detailPath(orderId))
  expect(await detail(orderId, workman)).toMatchObject({ address: need.address, tel: need.contactPhone })

  const visit = { orderId, time: tomorrow, remarks: '' }
  await refused(rival, 'POST', '/mall/artisan/order/flow/timeBook', visit)
  // The work cannot be handed in yet: a day has to be agreed first, and then he has to check in.
  await refused(workman, 'POST', '/mall/artisan/order/flow/submitwork', { orderId, ...report })
  await ask(workman, 'POST', '/mall/artisan/order/flow/timeBook', visit)
  await ask(workman, 'POST', '/mall/artisan/order/flow/locateCheckIn', { orderId, ...report })

  // A second service is paid on its own; then the workman comes again.
  const second = { orderId, offerPrice: '30', remarks: '{"payWay":"1"}', feeList: [], time: tomorrow }
  await ask(workman, 'POST', '/mall/artisan/order/flow/secondService', second)
  await ask(customer, 'POST', '/mall/artisan/order/flow/secondServiceSure', { orderId })
  // While the second fee is unpaid the order shows that fee alone, 30. Once it is paid the order
  // shows the sum, 120.5 + 30 = 150.5.
  expect(await detail(orderId)).toMatchObject({ orderStatus: Status.SERVICE_WAIT_PAY, orderFee: 30 })
  await pay(orderId)
  expect(await detail(orderId)).toMatchObject({ orderStatus: Status.SERVICE_WAIT_BOOK, orderFee: 150.5 })
  // The second visit goes through the same steps as the first, from agreeing on a day.
  await ask(workman, 'POST', '/mall/artisan/order/flow/timeBook', visit)
  await ask(workman, 'POST', '/mall/artisan/order/flow/locateCheckIn', { orderId, ...report })

  await ask(workman, 'POST', '/mall/artisan/order/flow/submitwork', { orderId, ...report })
  // He cannot accept his own work; that is up to the customer.
  await refused(workman, 'POST', '/mall/artisan/order/flow/submitworkSure', { orderId })
  expect(await ask(customer, 'POST', '/mall/artisan/order/flow/submitworkSure', { orderId })).toBe(1)
  const done = await detail(orderId)
  expect(done).toMatchObject({ orderStatus: Status.SERVICE_FINISHED, orderFee: 150.5 })
  const flows = JSON.parse(done.flows) as { curFlow: number }[]
  // The payment, the day and the arrival stand there twice, once for each visit. That the workman
  // took the need leaves no entry of its own.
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
  // A workman has one offer. The second does not replace the first, which still reads 80 below.
  await refused(workman, 'POST', '/mall/artisan/needs/offerPrice', offer('70'))
  // An offer below zero is refused and does not use up his turn, so his 90 is accepted next.
  await refused(rival, 'POST', '/mall/artisan/needs/offerPrice', offer('-1'))
  expect(await ask(rival, 'POST', '/mall/artisan/needs/offerPrice', offer('90'))).toBe(1)

  const offers = (member: Member) => ask<Offer[]>(member, 'GET', `/mall/artisan/order/tenderWorkman?orderId=${orderId}`)
  expect((await offers(customer)).map(one => one.offerPrice)).toEqual([80, 90])
  expect((await offers(rival)).map(one => one.offerPrice)).toEqual([90])

  // The second of the two offers, the rival's 90. The choice is not bound to the cheapest.
  const choice = { orderId, workmanId: (await offers(customer))[1].workmanId }
  // Somebody who made an offer cannot choose for the customer.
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
  // The service has to be of a kind for which his shop has applied, so the first of those is used.
  const [serveTypeId] = shops.applied(owner.id, 'merchant')!.categoryIds
  const form = { serviceName: '定制宴席', albumPics: '/a.webp', serveTypeId, servicePlace: 1, isTending: 1 }
  // Passed by hand, since the customer could not order it while it waits. `skus` is taken here and
  // read after `saveSku`, so it has to be the list that the service itself holds.
  const { serviceId, skus } = Object.assign(services.save(owner, { ...form, role: 'merchant' } as never), {
    verifyStatus: VerifyStatus.VERIFY_PASSED,
  })
  // The price of 100 is not what the customer will pay: the service is quoted for, and 880 is
  // offered below.
  services.saveSku(owner, { serviceId, skuData: '一桌', price: 100 } as never)
  await ask(customer, 'POST', '/mall/service/generate/order', {
    serviceId,
    skus: [{ skuId: skus[0].skuId, quantity: 1 }],
  })
  // The newest order is the one just placed. `named` holds the merchant from whom the quote is
  // asked.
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
  // The order goes to him as a merchant. The role decides in which of his lists it stands.
  expect(serviceOrders.byId(orderId).workman!.role).toBe('merchant')
  if (end === '11')
    expect(JSON.stringify(await ask(owner, 'GET', '/mall/artisan/task/doing'))).not.toContain('定制宴席')
})

test('nobody takes a step that is not his, nor one for which the order is not ready', async () => {
  const { serviceOrders, people } = server.world
  const [shopper, administrator] = ['13800000001', '13800000009'].map(phone => people.byPhone(phone)!)
  // The customer of the other tests is a stranger here, since the needs below were published by
  // the shopper.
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
  // The needs come from the sample world, which has to hold one in each state; `find` below relies
  // on that.
  const needs = serviceOrders.all().filter(need => need.member === shopper)
  // A numeric enum also lists its names among its values, and the filter keeps the numbers.
  for (const status of Object.values(Status).filter(value => typeof value === 'number')) {
    // Before a day can be agreed the need must name nobody, so that either workman could have a
    // turn. Later it must be held by `workman`, whose turns the table lists.
    const need = needs.find(
      need =>
        stateOf(need) === status &&
        (status < Status.SERVICE_WAIT_BOOK ? !need.named.length : need.workman?.member === workman),
    )!
    const { orderId } = need
    for (const [path, body, who] of turns)
      for (const [name, member] of Object.entries(everyone)) {
        // The allowed calls are left out because they would move the order on. In
        // `SERVICE_WAIT_OFFER` that is 4 of the 85, two of the shopper and one of each workman,
        // and 81 have to fail.
        if (who[name as keyof typeof everyone]?.includes(status)) continue
        // A real fee where there is one, so that a refund is refused for the member or the state
        // and not for an unknown fee.
        const refundFeeId = need.fees[0]?.id
        const { code } = await send(member, 'POST', `/mall/artisan/${path}`, { orderId, refundFeeId, ...body })
        // Name, path and state are repeated on both sides so that a failure tells which call went
        // through.
        expect([name, path, status, code]).toEqual([name, path, status, 500])
      }
    // A refused call must leave no trace either. Had one changed the state, the calls after it
    // would have been tried in the wrong one.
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

  // This list has the newest fee first, whereas `need.fees` has the oldest first: `first` is
  // `need.fees[0]` and `second` is `need.fees[1]`.
  const [second, first] = await fees(true)
  // Without `all` the answer holds the latest fee alone.
  expect(await fees(false)).toEqual([second])
  await post(shopper, 'apply/refund', { refundFeeId: first.id, remarks: '不用再来了' })
  expect(await state()).toMatchObject({ orderStatus: Status.SERVICE_REFUND_APPLIED })
  await post(workman, 'refund/agree', {})
  // Fees are kept in hundredths, and the order shows whole units. The fee that went back stays in
  // the list, so index 1 is still the second one.
  const left = need.fees[1].amount / 100
  // One fee is left, so the order returns to the state it had before the application.
  expect(await state()).toMatchObject({ orderStatus: Status.SERVICE_WAIT_BOOK, orderFee: left })
  const notices = await ask<PageResult<OrderNotice>>(shopper, 'GET', '/mall/user/message/order?orderType=SERVICE')
  // Of what happened within one second any can stand first.
  const notice = notices.list.find(notice => notice.orderId === orderId)
  expect(notice).toMatchObject({ orderItems: [{ totalAmount: left }] })

  await post(shopper, 'apply/refund', { refundFeeId: second.id, remarks: '没有做好' })
  await post(workman, 'refund/reject', { remarks: '已按约定完成' })
  // The applications come as JSON text with the newest first, so this is the refused one and not
  // the one granted before.
  const [{ applyId }] = JSON.parse((await state()).returnApplies!)
  const application = () => ask(shopper, 'GET', `/mall/order/return/apply/${applyId}`)
  expect(await application()).toMatchObject({
    applyStatus: AfterSaleStatus.AFTERSALE_REFUSED,
    isAppeal: true,
    refundReason: '已按约定完成',
  })
  // A refusal by the workman is not the end: the customer can take it to the administrator, and
  // the order waits meanwhile.
  await post(shopper, 'apply/appeal', { applyId, remarks: '地面还是脏的' })
  expect(await state()).toMatchObject({ orderStatus: Status.SERVICE_APPEAL_RAISED })

  const refund = { orderId, refundFeeId: second.id, role: 'admin', applyId }
  // The administrator cannot send money back of his own accord while the appeal is open; the
  // ruling has to come first.
  await refused(administrator, 'POST', '/mall/artisan/apply/refund', refund)
  const ruling = { applyId, remarks: '支持退款', isRefund: true, refundFeeIds: [second.id] }
  expect(await post(administrator, 'resolve/appeal', ruling)).toBe(1)
  // With the second fee gone none is left, and the work was not done, so the order ends.
  expect([await application(), await state()]).toMatchObject([
    { applyStatus: AfterSaleStatus.AFTERSALE_APPEAL_DONE, applyStatusCh: '申诉成功', applyFee: left },
    { orderStatus: Status.SERVICE_CANCELLED },
  ])
  // The page of the ruling asks for each fee once more: it goes back once.
  await refused(rival, 'POST', '/mall/artisan/apply/refund', refund)
  // The repeated call is answered with success but moves no money, as the amount below shows: one
  // fee, not two.
  expect(await post(administrator, 'apply/refund', refund)).toBe(1)
  expect(server.world.refunds.amountOf(applyId)).toBe(need.fees[1].amount)
})

test('a second visit whose fee goes back is only proposed again, and the work of the first can be accepted', () => {
  const { serviceOrders, ledger } = server.world
  const need = orderWithTwoFees()
  const { orderId, member: shopper } = need
  const [first, second] = need.fees
  serviceOrders.applyRefund(shopper, { orderId, refundFeeId: second.id, remarks: '不用再来了', pic: '' })
  // An `applyId` of 0 is enough here, since one application is open on this order.
  serviceOrders.decideRefund(workman, { orderId, applyId: 0 }, true)
  // The fee for the first visit remains, so the order does not end. It falls back to the proposal,
  // from which the customer may also accept the work.
  expect(need.status).toBe(Status.SERVICE_SECOND_PROPOSED)
  serviceOrders.accept(shopper, orderId)
  const earned = ledger.entries.filter(entry => entry.orderId === orderId)
  // Two entries, both of them for the first fee and both still waiting. The fee that went back
  // earns nobody anything.
  expect(earned.map(({ itemId, place }) => [itemId, place])).toEqual(Array(2).fill([first.id, 'waiting']))
})

// Unlike in the test before, the fee that goes back does not belong to the visit still to come, so
// that visit is not put in question.
test('a visit that costs nothing still comes when the fee of an earlier one goes back', () => {
  const { serviceOrders: orders } = server.world
  const { orderId, fees, member } = orderWithTwoFees()
  orders.book(workman, { orderId, time: tomorrow, remarks: '' })
  orders.checkIn(workman, { orderId, ...report })
  // An empty price with a `payWay` of 2 leaves nothing to pay through the platform, so the
  // customer's consent leads straight on without a bill.
  orders.proposeSecond(workman, { orderId, offerPrice: '', remarks: '{"payWay":"2"}', feeList: [], time: tomorrow })
  orders.confirmSecond(member, orderId)
  orders.applyRefund(member, { orderId, refundFeeId: fees[1].id, remarks: '没有做好', pic: '' })
  orders.decideRefund(workman, { orderId, applyId: 0 }, true)
  // The free visit still needs a day. The order is neither ended nor thrown back to the proposal.
  expect(orders.byId(orderId).status).toBe(Status.SERVICE_WAIT_BOOK)
})

test('a second visit whose fee goes back is proposed again too where the first was paid on the spot', async () => {
  const { serviceOrders: orders, workmen, bills } = server.world
  // Published by a direct call, which hands back the order itself and not just its number as the
  // request does.
  const { orderId } = orders.publish(customer, { ...need, orderType: Type.SERVICE_TYPE_BIDDING })
  const onTheSpot = { offerPrice: '', remarks: JSON.stringify({ payWay: '2' }), feeList: [], time: tomorrow }
  orders.offer(workman, { ...onTheSpot, orderId })
  orders.choose(customer, orderId, workmen.of(workman).workmanId)
  // Nothing is to be paid here for the first visit, so this consent takes the place of a payment
  // and opens the way to `book`.
  orders.confirmFree(customer, orderId)
  orders.book(workman, { orderId, time: tomorrow, remarks: '' })
  orders.checkIn(workman, { orderId, ...report })
  // A minute after the check-in, so that the times of the second visit differ from those of the
  // first.
  at(Date.now() + minute, () => {
    orders.proposeSecond(workman, { orderId, offerPrice: '80', remarks: '', feeList: [], time: tomorrow })
    orders.confirmSecond(customer, orderId)
    const order = orders.byId(orderId)
    bills.pay(order.bill!.billOrderId, customer)
    // The first visit left no fee, so the one at index 0 belongs to the second.
    orders.applyRefund(customer, { orderId, refundFeeId: order.fees[0].id, remarks: '不用再来了', pic: '' })
    orders.decideRefund(workman, { orderId, applyId: 0 }, true)
  })
  // What has gone back is no price any more.
  expect(await detail(orderId)).toMatchObject({ orderStatus: Status.SERVICE_SECOND_PROPOSED, orderFee: 0 })
})

test('a merchant whose shop was closed ends what was paid, and asks for nothing more', () => {
  const { serviceOrders: orders, shops, people } = server.world
  const merchant = people.byPhone('13800000007')!
  // An order that is already under way, to see what a closed shop may still do with it.
  const { orderId } = orders
    .all()
    .find(({ workman: holder, status }) => holder?.member === merchant && status === Status.SERVICE_IN_PROGRESS)!
  const isInvited = () => orders.all().some(order => orders.isOpenTo(order, merchant))
  // He has to be invited while the shop is open, or the `false` below would prove nothing.
  expect(isInvited()).toBe(true)
  const { id, revision = 0 } = shops.applied(merchant.id, 'merchant')!
  // The decision names the revision it was made on, which counts as 0 where the shop has none.
  shops.decide(id, false, '售假', revision)
  expect(isInvited()).toBe(false)
  const named = { ...need, appointWorkman: String(merchant.roleIds.merchantId) }
  // A customer can no longer name him either, so no new order reaches him on that way.
  expect(() => orders.publish(customer, named)).toThrow('已停止服务')
  const more = { orderId, offerPrice: '5000', remarks: '', feeList: [], time: tomorrow }
  expect(() => orders.proposeSecond(merchant, more)).toThrow('您已停止接单')
  // The paid work can be handed in, and the test passes if this does not throw. A second visit
  // would be new business and was refused just above.
  orders.submitWork(merchant, { orderId, ...report })
})

test('a need that nobody came for by its last day ends with its money back; offers can still be chosen', async () => {
  const { serviceOrders } = server.world
  // Hands back the order itself, so that its last day can be moved into the past below.
  const publish = async (orderType: number) => {
    const orderId = await ask(customer, 'POST', '/mall/artisan/needs/publish', { ...need, orderType })
    return serviceOrders.byId(orderId)
  }
  // Type 2 is grabbed and type 3 is bid for. The third need is one whose money is asked back
  // before its day is over.
  const [grabbed, bid, askedBack] = [await publish(2), await publish(3), await publish(2)]
  const { refunds } = server.world
  await pay(askedBack.orderId)
  const { orderId, fees } = askedBack
  serviceOrders.applyRefund(customer, { orderId, refundFeeId: fees[0].id, remarks: '改主意了', pic: '' })
  askedBack.validDate = dayText(Date.now() - day)
  // Nobody has to decide any more on what he has asked back.
  expect(await detail(orderId)).toMatchObject({ orderStatus: Status.SERVICE_CANCELLED })
  expect(refunds.all[0]).toMatchObject({ applyId: askedBack.refunds[0].id, status: 'SUCCESS' })
  // Paying earns points. They are counted so that the refund can be shown to take them away again.
  const before = refunds.points(customer)
  await pay(grabbed.orderId)
  expect(refunds.points(customer)).toBeGreaterThan(before)
  const offer = { orderId: bid.orderId, offerPrice: '80', remarks: '{}', feeList: [] }
  // Made in time, before the last day is moved; this offer stays good afterwards.
  expect(await ask(workman, 'POST', '/mall/artisan/needs/offerPrice', offer)).toBe(1)

  // Both needs have now run out. The paid one ends with a refund, while the one with an offer
  // lives on.
  grabbed.validDate = bid.validDate = dayText(Date.now() - day)
  await refused(workman, 'POST', '/mall/artisan/needs/appointAccept', {
    orderId: grabbed.orderId,
    accepted: AppointmentReply.APPOINTMENT_ACCEPTED,
  })
  expect(await detail(grabbed.orderId)).toMatchObject({ orderStatus: Status.SERVICE_CANCELLED })
  const [{ amount, billOrderId }] = grabbed.fees
  // The newest refund stands first. It gives back the whole fee on the same bill.
  expect(refunds.all[0]).toMatchObject({ amount, billOrderId, memberId: customer.id, status: 'SUCCESS' })
  expect(refunds.points(customer)).toBe(before)
  // No new offer is taken after the last day, but the customer may still choose the one he has.
  await refused(rival, 'POST', '/mall/artisan/needs/offerPrice', offer)
  const { workmanId } = server.world.workmen.of(workman)
  expect(
    await ask(customer, 'POST', '/mall/artisan/order/tenderWorkmanChoose', { orderId: bid.orderId, workmanId }),
  ).toBe(2)
  // Once he has chosen, the last day has no meaning any more and is shown as empty.
  expect(await detail(bid.orderId)).toMatchObject({ orderStatus: Status.SERVICE_WAIT_PAY, validDateCh: '' })
})

test('only whom the customer named sees his need; it ends, and the money goes back, when all have refused', async () => {
  // The customer names workmen by their numbers, joined with commas in one text.
  const named = [workman, rival].map(member => member.roleIds.workmanId)
  const orderId = await ask(customer, 'POST', '/mall/artisan/needs/publish', { ...need, appointWorkman: named.join() })
  const isTold = async () => {
    const news = await ask<PageResult<OrderNotice>>(workman, 'GET', '/mall/user/message/order?pageNum=1')
    return news.list.some(notice => notice.orderId === orderId)
  }
  // The workman hears nothing until the need is paid, as an unpaid one cannot be taken.
  expect(await isTold()).toBe(false)
  await pay(orderId)
  expect(await isTold()).toBe(true)
  // He serves the same kind of work, 26, and would see the need if it were open to all. Being left
  // out is therefore owed to the names alone.
  const other = server.world.workmen
    .all()
    .find(({ kinds, member }) => kinds.includes(26) && !named.includes(member.roleIds.workmanId))!
  await refused(other.member, 'GET', detailPath(orderId))
  const refusal = { orderId, accepted: AppointmentReply.APPOINTMENT_REFUSED, remarks: '约满了' }
  expect(await ask(workman, 'POST', '/mall/artisan/needs/appointAccept', refusal)).toBe(1)
  expect(await isTold()).toBe(false)
  // One of the two has refused, and the need still waits for the other. His refusal below ends it.
  expect(await detail(orderId)).toMatchObject({ orderStatus: Status.SERVICE_WAIT_ACCEPT })
  expect(await ask(rival, 'POST', '/mall/artisan/needs/appointAccept', refusal)).toBe(1)
  expect(await detail(orderId)).toMatchObject({ orderStatus: Status.SERVICE_CANCELLED })
  // The fee went back with the last refusal, so even the full list is empty.
  expect(await ask(customer, 'GET', `/mall/artisan/latest/order/fee?orderId=${orderId}&all=true`)).toEqual([])
  // What went back is no matter of who has refused.
  const told = async (member: Member) => (await detail(orderId, member)).returnApplies
  expect([await told(customer), await told(workman)]).toEqual([expect.any(String), undefined])
})

test('a customer hears of each offer and of who has taken his need, and a workman that he was chosen', async () => {
  const { serviceOrders, notices, bills } = server.world
  // Published an hour ago, so that these needs are older than the moment up to which both have
  // read their news.
  const earlier = (orderType: number) =>
    at(Date.now() - hour, () => serviceOrders.publish(customer, { ...need, orderType }))
  const [bid, grabbed] = [earlier(3), earlier(2)]
  at(Date.now() - hour, () => bills.pay(grabbed.bill!.billOrderId, customer))
  const news = async (member: Member) =>
    (await ask<MessageCounters>(member, 'GET', '/mall/user/message/statistic')).ordCounts
  // Read as of a minute ago: what happened an hour ago is old, and each step below counts as new.
  for (const { id } of [customer, workman]) at(Date.now() - minute, () => notices.read(id, 'orders'))
  // The workman may have other news, so his count is compared with this one and not with 0.
  const before = await news(workman)

  expect(await news(customer)).toBe(0)
  await ask(workman, 'POST', '/mall/artisan/needs/offerPrice', { orderId: bid.orderId, offerPrice: '80', feeList: [] })
  // One for the offer; taking the other need adds the second below.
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
  // The workman is named so that the need reaches him, and its point on the map lies away from the
  // one in the common form.
  const far = { ...need, lal: '28.235,112.931', appointWorkman: String(workman.roleIds.workmanId) }
  const orderId = await ask(customer, 'POST', '/mall/artisan/needs/publish', far)
  await pay(orderId)
  const rangeIn = async (member: Member, path: string) => {
    const { list } = await ask<PageResult<ServiceOrderRow>>(member, 'GET', `/mall/artisan/needs/${path}?pageNum=1`)
    // The row has to be in the list, or reading `range` would throw. An undefined range below thus
    // means a row that shows no distance.
    return list.find(row => row.orderId === orderId)!.range
  }
  expect(await rangeIn(workman, 'delivery')).toBe('7.3km')
  expect(await rangeIn(customer, 'doing')).toBeUndefined()

  const within = (region: string, lal: string) => distanceFrom(region, { region, lal })
  // The point equals the one kept for the district itself. It would give a distance of 0, which
  // says nothing about where the customer lives, so none is shown.
  expect(within('430102', positionOf('430102')), 'only the district is known').toBeUndefined()
  expect(within('430407', '26.903,112.601'), 'nobody knows where that district lies').toBeUndefined()
})
