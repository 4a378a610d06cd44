/*
 * Takes orders through payment, shipping, refunds, appeals, deliveries and reviews, mostly by
 * requests to the server, and reaches into its world where time has to pass or a record has to
 * change. `beforeEach` builds the server and picks the members, which the helpers read from the
 * variables below. `buy` gives a paid order, `ship` sends lines of it and `file` prepares a
 * request for their money, both by the places of the lines. The order that `buy` returns is the
 * live record, so a test can compare it with what the pages show after each request.
 */
import { beforeEach, expect, test } from 'vitest'
import type { AfterSaleApply, AfterSaleRow } from '../src/types/afterSales'
import type { RoleStatistic } from '../src/types/boards'
import type { OrderNotice } from '../src/types/messages'
import type { SelectOption } from '../src/types/options'
import type { LogisticsPackage, MallOrder, SellerOrder, WaitingItem } from '../src/types/orders'
import type { PageResult } from '../src/types/request'
import { ServiceOrderStatus, type DeliveryOrder, type ServiceOrder } from '../src/types/serviceOrders'
import { createServer, type PlatformServer } from './app'
import { at, day } from './clock'
import { dayText } from './format'
import { callsTo, type Calls } from './testing'
import type { Order } from './world/orderSteps'
import type { Member } from './world/people'

let server: PlatformServer
let buyer: Member
let seller: Member
let stranger: Member
let admin: Member
let calls: Calls

// Tests rewrite goods, freight and addresses in place, so each one gets a world of its own.
// `calls` is bound to one server and has to be made anew with it.
beforeEach(() => {
  server = createServer()
  calls = callsTo(server)
  ;[buyer, seller, stranger, admin] = ['02', '06', '03', '09'].map(end =>
    server.world.people.byPhone(`138000000${end}`)!,
  )
})

/** A paid order for some goods of one shop. */
function buy(count: number, daysAgo = 0): Order {
  const { goods, orders, bills } = server.world
  // More than 5 in stock leaves enough for tests that buy the same goods again.
  const [first, ...others] = goods
    .forSale()
    .filter(({ memberId, warehouse, skus }) => memberId === seller.id && !warehouse && skus[0].stock > 5)
  // All goods come from the shop of the first, so that one order results and `placed[0]` is the
  // whole purchase. If that shop has fewer goods than `count`, the order is silently shorter.
  const wanted = [first, ...others.filter(({ shop }) => shop === first.shop)].slice(0, count)
  // Placing and paying both happen at the shifted time: with `daysAgo` 40 the order was placed and
  // paid 40 days ago.
  return at(Date.now() - daysAgo * day, () => {
    const lines = wanted.map(one => ({ goods: one, sku: one.skus[0], quantity: 1 }))
    const { bill, placed } = orders.place(buyer, lines, buyer.addresses[0])
    bills.pay(bill.billOrderId, buyer)
    return placed[0]
  })
}
/**
 * Places count from 0. If the second and third line have the ids 7 and 8, `ids(order, 1, 2)` gives
 * `7,8`, the form in which `orderItemIds` is sent.
 */
const ids = ({ lines }: Order, ...places: number[]) => places.map(place => lines[place].id).join()
/**
 * Type 4 is used because it depends on nothing but a company and a number, unlike the ways that
 * need an address or a paid delivery.
 */
const ship = (order: Order, ...places: number[]) => {
  const shipment = { orderSn: order.sn, orderItemIds: ids(order, ...places), type: 4 }
  return calls.ask(seller, 'POST', '/mall/order/send/out', { ...shipment, deliveryCompany: '顺丰', deliverySn: 'SF1' })
}
const detail = ({ id, bill }: Order) =>
  calls.ask<MallOrder>(buyer, 'GET', `/mall/order/detail?billOrderId=${bill.billOrderId}&id=${id}`)
/**
 * Builds the body and sends nothing. `orderType` is 1 whether or not the goods have left; the
 * server works out the kind of the application, as the `type` it shows later proves.
 */
const file = (order: Order, place: number) => ({
  orderType: 1,
  orderItemId: order.lines[place].id,
  orderSn: order.sn,
  reason: '不想要了',
  description: '',
  proofPic: '',
})

test('an order goes out in parcels, is received once all has left, and is counted where it stands', async () => {
  // Turns the options into a map from status to count, so that two moments can be compared.
  const tabs = async () => {
    const options = await calls.ask<SelectOption[]>(seller, 'GET', '/mall/user/order/select?role=business')
    return Object.fromEntries(options.map(({ value, count }) => [value, count!]))
  }
  const order = buy(3)
  // Read after buying, so the new order is already counted under status 1.
  const before = await tabs()
  const listed = (status: number) =>
    calls.ask<PageResult<SellerOrder>>(seller, 'GET', `/mall/order/sell/order?pageNum=1&orderStatus=${status}`)
  for (const status of [0, 1, 2, 3, 4]) {
    const { total, list } = await listed(status)
    // The rows are reduced to their distinct statuses. An empty list would leave the total alone
    // and fail, so this also demands that each of the five tabs has something to show.
    expect([total, ...new Set(list.map(row => row.status))]).toEqual([before[status], status])
  }

  expect(await detail(order)).toMatchObject({ status: 1, logisticNum: '' })
  await ship(order, 0)
  // One line of three has left. The status stays 1 until the others have gone too.
  expect(await detail(order)).toMatchObject({ status: 1, logisticNum: '1/3' })
  // The field is called `billOrderId`, but what it takes here is the id of the order, not that of
  // its bill.
  const receipt = { billOrderId: order.id }
  await calls.refused(buyer, 'POST', '/mall/order/confirmReceiveOrder', receipt)
  const waiting = await calls.ask<PageResult<WaitingItem>>(
    seller,
    'GET',
    `/mall/order/wait/send?billOrderId=${order.bill.billOrderId}&orderId=${order.id}`,
  )
  expect(waiting.list.map(({ sendStatus }) => sendStatus)).toEqual([true, false, false])

  await ship(order, 1, 2)
  expect(await tabs()).toMatchObject({ 1: before[1] - 1, 2: before[2] + 1 })
  const parcels = await calls.ask<PageResult<LogisticsPackage>>(
    buyer,
    'GET',
    `/mall/order/detail/logistics?pageNum=1&orderSn=${order.sn}`,
  )
  // One entry for each shipment, in the order of sending, with the lines that went together.
  expect(parcels.list.map(({ orderItemIds }) => orderItemIds)).toEqual([ids(order, 0), ids(order, 1, 2)])

  // The stranger tries while the order can be received. After the buyer's receipt a refusal could
  // come from the status and would prove nothing about who may do it.
  await calls.refused(stranger, 'POST', '/mall/order/confirmReceiveOrder', receipt)
  await calls.ask(buyer, 'POST', '/mall/order/confirmReceiveOrder', receipt)
  expect(await tabs()).toMatchObject({ 2: before[2], 3: before[3] + 1 })
})

test('an order names what was bought, also once its seller has changed or deleted the goods', async () => {
  const order = buy(1)
  const [{ goods, sku }] = order.lines
  // Collects what six pages say about the order, so that whole answers can be compared before and
  // after the goods change. The detail is read first because the invoice page needs its
  // `applyBillId`.
  const read = async () => {
    const { applyBillId } = await detail(order)
    const pages = [
      calls.ask(buyer, 'GET', `/mall/order/detail/items?pageNum=1&orderSn=${order.sn}`),
      calls.ask(seller, 'GET', `/mall/order/sell/order?pageNum=1&keywords=${order.sn}`),
      calls.ask(buyer, 'GET', `/mall/order/buy/again/${order.sn}`).then(({ list }: any) => list[0].productName),
      calls.ask(buyer, 'GET', `/mall/order/apply/bill/detail/${applyBillId}`),
      calls.ask(buyer, 'GET', '/mall/user/message/order?pageNum=1').then(({ list }: any) => list[0].orderItems),
      calls.ask(admin, 'GET', `/mall/bill/order/list?pageNum=1&billOrderId=${order.bill.billOrderId}`),
    ]
    return Promise.all(pages)
  }
  await ship(order, 0)
  await calls.ask(buyer, 'POST', '/mall/order/confirmReceiveOrder', { billOrderId: order.id })
  const { billId } = server.world.invoices.of(buyer)[0]
  // The invoice is applied for before the first reading, which follows it to its page.
  await calls.ask(buyer, 'PUT', '/mall/order/apply/bill', { orderSn: order.sn, billId })
  const bought = await read()
  // Makes sure that the answers name the goods at all; otherwise they could stay equal simply
  // because they say nothing.
  expect(JSON.stringify(bought)).toContain(goods.name)

  // `goods` and `sku` are the live records of the shop, so this has the effect of the seller
  // editing them after the sale.
  Object.assign(goods, { name: '别的商品', pic: '/other.webp' })
  Object.assign(sku, { pic: '/other.webp', price: 1, data: [{ key: '规格', value: '别的规格' }] })
  expect(await read()).toEqual(bought)
  server.world.goods.remove(seller, goods.id)
  expect(await read()).toEqual(bought)
  // An application filed after the goods are gone has to take its names from the order as well.
  // The text searched for below is the beginning of both the changed name and the changed size.
  const applyId = await calls.ask(buyer, 'POST', '/mall/order/return/apply', file(order, 0))
  const application = await calls.ask(buyer, 'GET', `/mall/order/return/apply/${applyId}`)
  expect(JSON.stringify(application)).not.toContain('别的')
})

test('an order whose unsent goods are refunded has left, and can be received', async () => {
  const order = buy(3)
  await ship(order, 0)
  for (const place of [1, 2]) {
    await calls.ask(buyer, 'POST', '/mall/order/return/apply', file(order, place))
    // One agreement is enough here, because goods that never left don't have to come back.
    await calls.ask(seller, 'POST', '/mall/order/refund/agree', { orderItemId: order.lines[place].id })
  }
  // Refunded lines drop out of both numbers, so 1/3 becomes 1/1. With nothing left to send, the
  // order counts as sent.
  expect(await detail(order)).toMatchObject({ status: 2, logisticNum: '1/1' })
  await calls.ask(buyer, 'POST', '/mall/order/confirmReceiveOrder', { billOrderId: order.id })
})

test('what waits for a shop is counted until it is done, and the buyer hears how his refund went', async () => {
  const waiting = async () => {
    const { myOrders, returnApplies } = await calls.ask<RoleStatistic>(seller, 'GET', '/mall/user/business/statistic')
    return [myOrders ?? 0, returnApplies ?? 0]
  }
  // The sample world may already have work waiting for this shop, so the test compares with these
  // numbers instead of with zero.
  const [orders, refunds] = await waiting()
  const order = buy(1)
  await calls.ask(buyer, 'POST', '/mall/order/return/apply', file(order, 0))
  // The same order raises both counts: it is still to be sent, and its refund is still to be
  // decided.
  expect(await waiting()).toEqual([orders + 1, refunds + 1])

  await calls.ask(seller, 'POST', '/mall/order/refund/agree', { orderItemId: order.lines[0].id })
  // Refunding its only line settles both at once.
  expect(await waiting()).toEqual([orders, refunds])
  const { list } = await calls.ask<PageResult<OrderNotice>>(buyer, 'GET', '/mall/user/message/order?pageNum=1')
  expect(list.find(({ id }) => id === order.id)?.orderFlows[0]).toMatchObject({ statusCh: '同意退款' })
})

test('a return waits for the goods at an address of the shop, and only its two sides take part', async () => {
  const order = buy(2)
  await ship(order, 0, 1)
  const { id: orderItemId } = order.lines[0]
  const applyId = await calls.ask(buyer, 'POST', '/mall/order/return/apply', file(order, 0))
  const application = () => calls.ask<AfterSaleApply>(buyer, 'GET', `/mall/order/return/apply/${applyId}`)
  // Type 0 is a return, since the goods are with the buyer. For unsent goods the same request
  // gives type 1.
  expect(await application()).toMatchObject({ applyStatus: 2, type: 0 })

  // The address belongs to a stranger on purpose. When the administrator agrees with it, the
  // application still shows the address of the shop.
  const agreement = { orderItemId, orderSn: order.sn, addressId: stranger.addresses[0].addressId }
  for (const member of [buyer, stranger]) await calls.refused(member, 'POST', '/mall/order/refund/agree', agreement)
  const parcel = { id: applyId, logisticsName: '中通', expressCode: 'ZT1', orderItemId, orderSn: order.sn }
  // The same parcel is accepted further down: it can't be announced before the return is agreed
  // to.
  await calls.refused(buyer, 'PUT', '/mall/order/return/apply/send', parcel)
  await calls.ask(admin, 'POST', '/mall/order/refund/agree', agreement)
  expect(await application()).toMatchObject({ applyStatus: 3, receiverAddress: seller.addresses[0].detailAddress })

  // An other phone still shows the application as it was.
  const late = { ...agreement, applyStatus: 2, remarks: '不同意' }
  // Both verdicts carry status 2, while the application has moved on to 3. Without that
  // comparison, a page left open could overturn a decision.
  for (const verdict of ['agree', 'reject']) await calls.refused(seller, 'POST', `/mall/order/refund/${verdict}`, late)
  expect(await application()).toMatchObject({ applyStatus: 3 })

  // The audit desk keeps it until it is paid or refused, which is over once the goods are on their way.
  const waits = () => server.world.desks.get('PRODUCT_ORDER_REFUND')!.waiting()
  expect(waits()).toContainEqual(expect.objectContaining({ orderId: orderItemId, isBack: false }))
  // A second agreement would pay. Here it is refused to the administrator, while the test on
  // freight below lets the seller give it with nothing sent back.
  await calls.refused(admin, 'POST', '/mall/order/refund/agree', { orderItemId, orderSn: order.sn })
  await calls.refused(stranger, 'PUT', '/mall/order/return/apply/send', parcel)
  await calls.ask(buyer, 'PUT', '/mall/order/return/apply/send', parcel)
  expect(waits()).toContainEqual(expect.objectContaining({ orderId: orderItemId, isBack: true }))
  // Once a parcel is announced, the platform can no longer end the return by saying that nothing
  // was sent.
  await calls.refused(admin, 'POST', '/mall/order/refund/reject', { ...agreement, applyStatus: 3, remarks: '没寄' })
  expect(await application()).toMatchObject({ applyStatusCh: '待商家收货' })
  await calls.ask(seller, 'POST', '/mall/order/refund/agree', agreement)
  expect(await application()).toMatchObject({ applyStatus: 4, expressCode: 'ZT1' })
  // After the payment in status 4 the seller can't go back on it.
  await calls.refused(seller, 'POST', '/mall/order/refund/reject', { ...agreement, remarks: '反悔' })
})

test('in the end a buyer has paid for delivery what that of the goods he keeps costs', async () => {
  // Works in two steps: the call files the application, and the function it returns agrees to it.
  // This way both applications are open before either is paid.
  const refund = async (order: Order, place: number) => {
    const applyId = await calls.ask(buyer, 'POST', '/mall/order/return/apply', file(order, place))
    return async () => {
      const shown = await calls.ask<AfterSaleApply>(buyer, 'GET', `/mall/order/return/apply/${applyId}`)
      const verdict = { orderItemId: order.lines[place].id, applyStatus: shown.applyStatus }
      // A return is agreed to first; then the seller may refund before the goods are back.
      await calls.ask(seller, 'POST', '/mall/order/refund/agree', verdict)
      // A return is in status 3 after the first agreement, so the second one has to name that
      // status.
      if (!shown.type) await calls.ask(seller, 'POST', '/mall/order/refund/agree', { ...verdict, applyStatus: 3 })
      // The fee is what the page showed before the agreement. Rounding is needed since 19.99 * 100
      // comes out slightly below 1999.
      return Math.round(shown.applyFee * 100)
    }
  }
  // Once with both things unsent, and once with the cheap one sent, which makes its refund a
  // return.
  for (const sent of [false, true]) {
    const order = buy(2)
    const [cheap, dear] = order.lines
    Object.assign(cheap, { freight: 500 })
    Object.assign(dear, { freight: 5000 })
    if (sent) await ship(order, 0)
    const applications = [await refund(order, 0), await refund(order, 1)]
    // The dear one is settled first, against the order in which they were filed.
    const fees = [await applications[1](), await applications[0]()]
    // Delivery cost 5000, that of the dearer thing. Without it the rest would have cost 500, so
    // 4500 goes back with it; the last refund brings the remaining 500.
    expect(fees).toEqual([dear.pay + 4500, cheap.pay + 500])
    expect(await detail(order)).toMatchObject({ status: 4, billAmount: 0 })
  }
})

test('goods that leave while their money is asked back are a return, and nothing but the sum that was read is paid', async () => {
  const order = buy(2)
  for (const line of order.lines) line.freight = 700
  const applications = [0, 1].map(place => calls.ask(buyer, 'POST', '/mall/order/return/apply', file(order, place)))
  const [sent, kept] = await Promise.all(applications)
  const read = (applyId: unknown) => calls.ask<AfterSaleApply>(buyer, 'GET', `/mall/order/return/apply/${applyId}`)
  // Sends back the status, the kind and the sum exactly as the page showed them, so that the
  // server can notice if one of them is out of date.
  const agreement = ({ orderItemId, applyStatus, type, applyFee }: AfterSaleApply) =>
    [seller, 'POST', '/mall/order/refund/agree', { orderItemId, applyStatus, type, applyFee }] as const
  // Both pages are read before anything is decided. At this moment neither sum contains the
  // freight, as the other thing would still have to be delivered.
  const [first, second] = [await read(sent), await read(kept)]

  // With the last goods the freight goes back, which the open page doesn't know yet.
  await calls.ask(...agreement(second))
  // The first application has become the last one, so its sum has risen by the 700 of freight. The
  // seller agreed to the smaller sum and is refused, with the new one in the message.
  expect(await calls.refused(...agreement(first))).toContain(`${(order.lines[0].pay + 700) / 100}`)
  expect(await read(sent)).toMatchObject({ applyStatus: 2, type: 1, applyFee: (order.lines[0].pay + 700) / 100 })

  // Read again with the right sum, so that the refusal after shipping comes from the goods having
  // left and not from the amount.
  const unsent = await read(sent)
  // Who has not read that the money is asked back, or that they have gone, does not send them by mistake.
  const unread = { orderSn: order.sn, orderItemIds: ids(order, 0), type: 1, knownItemIds: '' }
  const sendUnread = () => calls.refused(seller, 'POST', '/mall/order/send/out', unread)
  expect(await sendUnread()).toContain('已申请退款')
  await ship(order, 0)
  expect(await sendUnread()).toContain('已发货')
  expect(await calls.refused(...agreement(unsent))).toContain('已发出')
  expect(await read(sent)).toMatchObject({ applyStatus: 2, type: 0, applyFee: (order.lines[0].pay + 700) / 100 })
  // The kind is now a return, so this agreement approves it and pays nothing yet.
  await calls.ask(...agreement(await read(sent)))
  expect(await read(sent)).toMatchObject({ applyStatus: 3 })
  expect(order.lines[0].refunded).toBe(false)
})

test('what is paid is sent on only to where it costs no more, and what is not asks for the freight to there', async () => {
  const { freights, people } = server.world
  const change = (order: Order, region: string) => {
    // The old id is taken off, so that the copy isn't saved under the address it was made from.
    const { addressId } = people.saveAddress(buyer, { ...buyer.addresses[0], addressId: undefined, region })
    // Returns the arguments instead of making the request, so that each caller can choose between
    // `ask` and `refused`.
    return [buyer, 'POST', '/mall/order/update/receiverInfo', { orderId: order.id, addressId }] as const
  }
  const [near, same] = [buy(1), buy(1)]
  // Charges 5 for this one region, which makes it dearer than the others in this test.
  freights.records.unshift({ id: 1, memberId: seller.id, name: '加价', regions: ['430111'], fee: 5 })
  near.lines[0].goods.freightId = 1
  expect(await calls.refused(...change(near, '430111'))).toContain('运费')
  await calls.ask(...change(near, '430105'))
  // This order counts 500 as paid for delivery, as much as the dearer region asks, so it may go
  // there.
  same.lines[0].freight = 500
  await calls.ask(...change(same, '430111'))

  const [{ goods }] = near.lines
  const { bill, placed } = server.world.orders.place(
    buyer,
    [{ goods, sku: goods.skus[0], quantity: 1 }],
    buyer.addresses[0],
  )
  // Copied before the change, because `bill` is the live record and its amount rises.
  const { amount } = bill
  await calls.ask(...change(placed[0], '430111'))
  // An unpaid order isn't refused. The fee of 5 is added to its bill as 500 cents.
  expect([bill.amount, placed[0].freight]).toEqual([amount + 500, 500])
})

test('the shop corrects where an order goes until it has left, and the buyer reads of it', async () => {
  const order = buy(2)
  const change = (member: Member, place: number) => {
    const { addressId } = member.addresses[place]
    return [member, 'POST', '/mall/order/update/receiverInfo', { orderId: order.id, addressId }] as const
  }
  await calls.refused(...change(stranger, 0))
  // The seller may correct the address repeatedly, while the buyer has a single change, as a later
  // test shows. The last change decides what the buyer reads.
  for (const place of [1, 0]) await calls.ask(...change(seller, place))
  expect(await detail(order)).toMatchObject({ receiverPhone: seller.addresses[0].phone })
  const { list } = await calls.ask<PageResult<OrderNotice>>(buyer, 'GET', '/mall/user/message/order?pageNum=1')
  // `toMatchObject` also compares the length of arrays, so the empty objects demand exactly four
  // entries, with the latest one first.
  expect(list[0]).toMatchObject({ id: order.id, orderFlows: [{ statusCh: '商家已改地址' }, {}, {}, {}] })
  await ship(order, 0)
  expect(await calls.refused(...change(seller, 1))).toContain('已发货')
})

/**
 * Publishes a delivery for the lines at `places` and returns its id. An empty list means that
 * nothing is ticked. The fee of 20 is in yuan and the last day is tomorrow.
 */
const publishDelivery = ({ sn, lines }: Order, places = [0]) =>
  calls.ask(seller, 'POST', '/mall/artisan/needs/publish', {
    orderType: 2,
    serveType: server.world.types.DISPATCH[0].childs![0].id,
    needsTitle: '送货上门',
    regionCode: 430102,
    contactPhone: seller.phone,
    name: seller.nickname,
    validDate: dayText(Date.now() + day),
    orderFee: 20,
    relOrderId: sn,
    relOrders: places.map(place => ({ id: lines[place].id })),
  })

test('a delivery goes where its order goes until a workman has taken it; then its goods go by him alone', async () => {
  const { serviceOrders, bills, people, workmen } = server.world
  const order = buy(2)
  const sendTo = (member: Member, place: number) => {
    const { addressId } = member.addresses[place]
    return [member, 'POST', '/mall/order/update/receiverInfo', { orderId: order.id, addressId }] as const
  }
  // With nothing ticked it takes all that waits.
  const need = serviceOrders.byId(await publishDelivery(order, []))
  const { orderId, serveType } = need
  const read = () => calls.ask<ServiceOrder>(seller, 'GET', `/mall/artisan/order/detail?orderId=${orderId}`)
  bills.pay(need.bill!.billOrderId, seller)
  // The delivery is paid for but not taken, so the buyer can still change the address, and the
  // delivery follows.
  await calls.ask(...sendTo(buyer, 1))
  const { address, goods = '' } = await read()
  expect(address).toBe(buyer.addresses[1].detailAddress)
  expect(JSON.parse(goods)).toMatchObject(order.lines.map(({ name }) => ({ goodsName: name })))

  const workman = people.byPhone('13800000004')!
  // The workman has to offer this kind of work before he accepts, so it is added to his kinds
  // first.
  workmen.of(workman).kinds.push(serveType)
  serviceOrders.answer(workman, { orderId, accepted: 1 })
  // From here on the address is fixed for the seller too, since the workman relies on it.
  expect(await calls.refused(...sendTo(seller, 0))).toContain('配送师傅已接单')
  expect(await detail(order)).toMatchObject({ isReceiverFixed: true })

  const byOther = { orderSn: order.sn, orderItemIds: ids(order, 0), type: 1 }
  // The goods are promised to the workman. Sending them another way would let him come for
  // nothing.
  expect(await calls.refused(seller, 'POST', '/mall/order/send/out', byOther)).toContain('只能由他配送')
  await expect(publishDelivery(order)).rejects.toThrow('已派单')
  await calls.ask(buyer, 'POST', '/mall/order/return/apply', file(order, 0))
  await calls.ask(seller, 'POST', '/mall/order/refund/agree', { orderItemId: order.lines[0].id })
  // A refund is still possible. The line stays on his list, marked as refunded, so that he can see
  // what not to take.
  expect(JSON.parse((await read()).goods!)).toMatchObject([{ isRefunded: true }, { goodsName: order.lines[1].name }])

  // He has fetched the rest, and nobody has said that it was sent.
  serviceOrders.book(workman, { orderId, time: dayText(Date.now()), remarks: '' })
  // Checking in creates the parcel by itself. It contains the second line alone, and as the first
  // is refunded, nothing is left to send and the status becomes 2.
  serviceOrders.checkIn(workman, { orderId, remarks: '', pic: '/static/logo.png' })
  expect(order).toMatchObject({ status: 2, parcels: [{ dispatchOrderId: orderId, lineIds: [order.lines[1].id] }] })
})

test('a delivery that nobody has taken ends with its money back when there is nothing left to bring', async () => {
  const { serviceOrders, bills, refunds } = server.world
  const order = buy(2)
  const need = serviceOrders.byId(await publishDelivery(order, []))
  bills.pay(need.bill!.billOrderId, seller)
  await ship(order, 0)
  const read = () => calls.ask<ServiceOrder>(seller, 'GET', `/mall/artisan/order/detail?orderId=${need.orderId}`)
  // With no workman yet, a line that went another way simply leaves the list.
  expect(JSON.parse((await read()).goods!)).toMatchObject([{ goodsName: order.lines[1].name }])
  await ship(order, 1)
  expect(await read()).toMatchObject({ orderStatus: ServiceOrderStatus.SERVICE_CANCELLED })
  // The publishing fee of 20 yuan is given back to the shop as 2000 cents.
  expect(refunds.all[0]).toMatchObject({ memberId: seller.id, amount: 2000, status: 'SUCCESS' })

  const other = buy(2)
  other.lines[0].refunded = true
  // The refunded line is named explicitly. It must not be treated like an empty choice, which
  // would take all that waits.
  const again = () => serviceOrders.deliveryOf(seller, other, [other.lines[0].id])
  expect(again, 'nothing else goes in its place').toThrow('已退款')
})

test('each way of sending asks for what it needs', async () => {
  const order = buy(3)
  // `way` is spread last, so it adds to the common fields or replaces them.
  const send = (place: number, way: object) => {
    const shipment = { orderSn: order.sn, orderItemIds: ids(order, place), orderItemNames: '', ...way }
    return [seller, 'POST', '/mall/order/send/out', shipment] as const
  }
  // What is missing, in turn: a type, the delivery for type 2, an address of the shop itself for
  // type 3, and the company for type 4.
  const incomplete = [
    {},
    { type: 2 },
    { type: 3, addressId: buyer.addresses[0].addressId },
    { type: 4, deliverySn: '1' },
  ]
  for (const way of incomplete) await calls.refused(...send(0, way))
  // A valid way doesn't help if no line is named.
  await calls.refused(seller, 'POST', '/mall/order/send/out', { orderSn: order.sn, orderItemIds: '', type: 1 })

  const dispatchOrderId = await publishDelivery(order)
  const related = await calls.ask<DeliveryOrder[]>(seller, 'GET', `/mall/order/rel/dispatch?orderSn=${order.sn}`)
  expect(related).toMatchObject([{ orderId: dispatchOrderId, title: '送货上门' }])
  // Nobody comes for them before that.
  expect(await calls.refused(...send(0, { type: 2, dispatchOrderId }))).toContain('付款后再发货')
  // The same shipment that was refused above goes through once the delivery is paid for.
  server.world.bills.pay(related[0].billOrderId!, seller)
  await calls.ask(...send(0, { type: 2, dispatchOrderId }))
  await calls.ask(...send(1, { type: 3, addressId: seller.addresses[0].addressId }))
  await calls.ask(...send(2, { type: 1 }))
  expect(order.parcels.map(({ type }) => type)).toEqual([2, 3, 1])

  const parcels = async () => {
    const path = `/mall/order/detail/logistics?orderSn=${order.sn}`
    return (await calls.ask<PageResult<LogisticsPackage>>(buyer, 'GET', path)).list.map(({ typeCh }) => typeCh)
  }
  expect(await parcels()).toEqual(['服务商配送', '客户自提', '商家配送'])
  // Nobody has come for them in time: they are still with the shop.
  server.world.serviceOrders.byId(dispatchOrderId).validDate = dayText(Date.now() - day)
  // The last day of the delivery is now yesterday and nobody has fetched the goods, so their
  // parcel is gone from the list.
  expect(await parcels()).toEqual(['客户自提', '商家配送'])
  // The order waits for sending again. The other two parcels keep their numbers 2 and 3 instead of
  // moving up.
  expect(order).toMatchObject({ status: 1, lines: [{ parcel: undefined }, { parcel: 2 }, { parcel: 3 }] })
})

/**
 * As a fraction of a day, since the table below counts in days.
 */
const minute = 1 / 24 / 60
// The columns are days since the order, days since it left, and whether asking is in time. The 30
// days run from the order, even if the goods left 29 days ago. Goods that left later than that, as
// on day 35 of 65, get 30 days from leaving; unsent goods have no limit after 40 days either.
test.each([
  ['ordered almost 30 days ago', 30 - minute, 29, true],
  ['ordered 30 days ago', 30 + minute, 29, false],
  ['never sent', 40, undefined, true],
  ['that left after more than 30 days, almost 30 days ago', 65, 30 - minute, true],
  ['that left after more than 30 days, 30 days ago', 65, 30 + minute, false],
])('what was %s: can its money be asked back?', async (_, ordered, left, isInTime) => {
  const order = buy(1, ordered)
  const shipment = { type: 4, deliveryCompany: '顺丰', deliverySn: 'SF1' }
  // Shipped in the past through the world itself, because a request would be made at the present
  // time. What was never sent has no `left`.
  if (left) at(Date.now() - left * day, () => server.world.orders.ship(order, [order.lines[0].id], shipment))
  const { code, message } = await calls.send(buyer, 'POST', '/mall/order/return/apply', file(order, 0))
  // A refusal also has to name the time limit, or one for some other reason would pass as correct.
  expect([code === 200, message.includes('时效')]).toEqual([isInTime, !isInTime])
})

test('who was refused before his goods left can return them once they arrive; the appeal he wins files his refund', async () => {
  const order = buy(2)
  const [line] = order.lines
  for (const each of order.lines) each.freight = 700
  const apply = () => calls.ask(buyer, 'POST', '/mall/order/return/apply', file(order, 0))
  const refuse = () =>
    calls.ask(seller, 'POST', '/mall/order/refund/reject', { orderItemId: line.id, remarks: '已经打包' })
  const read = (id: number) => calls.ask<AfterSaleApply>(buyer, 'GET', `/mall/order/return/apply/${id}`)
  const early = await apply()
  await refuse()
  // While the goods are still in the shop, a refused buyer can't simply ask again.
  await calls.refused(buyer, 'POST', '/mall/order/return/apply', file(order, 0))
  await ship(order, 0)
  // Shipping opens a new application for the same line, now about goods that he has.
  const late = await apply()
  await refuse()
  const appeal = (applyId: number) => ({ applyId, remarks: '收到时已破损', pic: '' })
  // The later application has taken the place of the early one, so an appeal is possible against
  // the later one alone.
  await calls.refused(buyer, 'POST', '/mall/order/apply/appeal', appeal(early))
  await calls.ask(buyer, 'POST', '/mall/order/apply/appeal', appeal(late))

  const ruling = { applyId: late, remarks: '凭证有效', isRefund: true }
  await calls.ask(admin, 'POST', '/mall/order/resolve/appeal', ruling)
  expect(await read(late)).toMatchObject({ applyStatusCh: '申诉成功，待退货', refundDue: true })
  // Winning puts a new application on the line. Its description is the reason of the ruling, while
  // `late` keeps its own id and tells how the matter goes on.
  const ruled = line.application!
  expect(ruled).toMatchObject({ isRuled: true, description: '凭证有效' })
  // The other line is still kept, so its 700 of freight stays paid and isn't part of this sum.
  expect(await read(ruled.id)).toMatchObject({ applyFee: line.pay / 100 })
  // The page of the ruling asks for it once more, and gets the same.
  const asked = { ...file(order, 0), role: 'admin', memberId: buyer.id }
  expect(await calls.ask(admin, 'POST', '/mall/order/return/apply', asked)).toBe(ruled.id)

  // Nothing was sent back, and he wins once more.
  await calls.ask(admin, 'POST', '/mall/order/refund/reject', { orderItemId: line.id, applyStatus: 3, remarks: '没寄' })
  // The status of the older application follows the ruled one: it ends when that ends and comes
  // back to life when the next appeal is won.
  expect(await read(late)).toMatchObject({ applyStatusCh: '申诉成功，未退货，已结束', refundDue: false })
  await calls.ask(buyer, 'POST', '/mall/order/apply/appeal', appeal(ruled.id))
  await calls.ask(admin, 'POST', '/mall/order/resolve/appeal', { ...ruling, applyId: ruled.id })
  expect(await read(late)).toMatchObject({ applyStatusCh: '申诉成功，待退货', refundDue: true })
  // Taken from the line again instead of from `ruled`, since a won appeal can put another
  // application there.
  server.world.afterSales.agree(line.application!)
  expect(await read(late)).toMatchObject({ applyStatusCh: '申诉成功', refundDue: false })

  // The freight goes back with the last goods, and not with what he had asked for before.
  await calls.ask(buyer, 'POST', '/mall/order/return/apply', file(order, 1))
  server.world.afterSales.agree(order.lines[1].application!)
  // The second line was the last one and took the freight with it. The three older applications
  // must still show the sum without the 700.
  for (const id of [early, late, ruled.id]) expect(await read(id)).toMatchObject({ applyFee: line.pay / 100 })
})

test('goods that came back are sent once more when their buyer has lost, and what was sent can be returned at once', async () => {
  const { orders } = server.world
  const order = buy(1)
  const [line] = order.lines
  // The status has to match the step: 2 for the first decision, 3 once the return is agreed to.
  const verdict = (applyStatus: number) => ({ orderItemId: line.id, applyStatus, remarks: '已拆封' })
  const apply = () => calls.ask(buyer, 'POST', '/mall/order/return/apply', file(order, 0))
  await ship(order, 0)
  await calls.ask(buyer, 'POST', '/mall/order/confirmReceiveOrder', { billOrderId: order.id })
  expect(await detail(order)).toMatchObject({ isSendable: false })
  const applyId = await apply()
  await calls.ask(seller, 'POST', '/mall/order/refund/agree', verdict(2))
  // The return is agreed to, but the goods are not back, so there is nothing the shop could send.
  await calls.refused(seller, 'POST', '/mall/order/send/out', { orderSn: order.sn, orderItemIds: line.id, type: 1 })
  await calls.ask(buyer, 'PUT', '/mall/order/return/apply/send', {
    id: applyId,
    logisticsName: '中通',
    expressCode: '1',
  })
  const read = () => calls.ask<AfterSaleApply>(buyer, 'GET', `/mall/order/return/apply/${applyId}`)
  await calls.ask(seller, 'POST', '/mall/order/refund/reject', verdict(3))
  // 99 days would be far beyond a time limit. The buyer can appeal all the same, with no last day
  // shown, because the shop has his goods and his money.
  line.application!.changeTime = new Date(Date.now() - 99 * day)
  const refused = await read()
  expect([refused.isAppeal, refused.appealUntil, refused.mayApplyAgain], 'as long as the shop has them').toEqual([
    true,
    undefined,
    false,
  ])
  await calls.ask(buyer, 'POST', '/mall/order/apply/appeal', { applyId, remarks: '没有拆封', pic: '' })
  // `false` decides against the buyer. The goods are in the shop and now belong to him, so they
  // have to be sent once more.
  orders.rule(line.application!, admin, '维持', false)
  expect(await read()).toMatchObject({ applyStatusCh: '申诉未通过', mayApplyAgain: true })

  // The order stays received; that its goods can be sent again is told by `isSendable` alone.
  expect(await detail(order)).toMatchObject({ status: 3, isSendable: true })
  await ship(order, 0)
  expect(await detail(order)).toMatchObject({ status: 3, isSendable: false })
  // The second parcel can be returned with an application of its own, although the first one was
  // lost.
  expect(await apply()).not.toBe(applyId)
})

test('an item has two reviews and one reply, an order one change of its receiver', async () => {
  const order = buy(1)
  const change = { orderId: order.id, orderSn: order.sn, addressId: buyer.addresses[1].addressId }
  await calls.ask(buyer, 'POST', '/mall/order/update/receiverInfo', change)
  await calls.refused(buyer, 'POST', '/mall/order/update/receiverInfo', change)

  const review = { orderItemId: order.lines[0].id, orderSn: order.sn, tag: '', content: '好', score: 5 }
  // The same review is accepted below, once the goods have been received.
  await calls.refused(buyer, 'POST', '/mall/order/comment', review)
  await ship(order, 0)
  await calls.ask(buyer, 'POST', '/mall/order/confirmReceiveOrder', { billOrderId: order.id })
  // Two reviews go through and the third is refused. The functions are called without `calls` in
  // front, so they must not depend on `this`.
  for (const call of [calls.ask, calls.ask, calls.refused]) await call(buyer, 'POST', '/mall/order/comment', review)
  const { goods } = order.lines[0]
  // The latest review comes first in the list.
  const [followUp, first] = server.world.reviews.of(goods.id)
  // Another size of the same goods has its own.
  for (const [itemId, count] of [
    [review.orderItemId, 2],
    [-1, 0],
  ]) {
    const query = `pageNum=1&productId=${goods.id}&orderSn=${order.sn}&orderItemId=${itemId}`
    const { list } = await calls.ask<{ list: object[] }>(seller, 'GET', `/mall/product/comments?${query}`)
    expect(list).toHaveLength(count)
  }
  // The reply is written after the goods are deleted, so it can't depend on them still being for
  // sale.
  server.world.goods.remove(seller, goods.id)
  await calls.refused(stranger, 'POST', '/mall/order/comment/reply', { id: first.id, content: '谢谢' })
  await calls.ask(seller, 'POST', '/mall/order/comment/reply', { id: first.id, content: '谢谢' })
  // The first review has the one reply already, and the follow-up doesn't get another.
  await calls.refused(seller, 'POST', '/mall/order/comment/reply', { id: followUp.id, content: '谢谢' })
})

test('the sample world shows every state of orders and refunds, and nothing that is still to come', async () => {
  const { orders, afterSales, serviceOrders, people } = server.world
  const first = people.byPhone('13800000001')!
  const own = orders.all.filter(({ memberId }) => memberId === first.id)
  // All five statuses have to occur among the orders of this single buyer.
  expect(new Set(own.map(({ status }) => status)).size).toBe(5)
  expect(own.some(({ lines, parcels }) => lines.length === 6 && parcels.length === 2)).toBe(true)
  expect(own.some(({ lines, parcels, status }) => lines.length === 3 && parcels.length === 1 && status === 1)).toBe(
    true,
  )
  expect(own.some(({ bill, pay }) => bill.status === 'wait' && bill.amount > pay)).toBe(true)

  const rows = (member: Member, role: string, status: string | number) =>
    calls.ask<PageResult<AfterSaleRow>>(
      member,
      'GET',
      `/mall/order/return/applies?pageNum=1&role=${role}&orderStatus=${status}`,
    )
  for (const status of [2, 3, 4, 5, 11, 12]) {
    const kinds = afterSales.all
      .filter(one => one.order.memberId === first.id && one.status === status)
      .map(one => one.kind)
    // Goods that were never sent can't be awaited.
    expect(new Set(kinds).size, `${status}`).toBe(status === 3 ? 1 : 2)
    expect((await rows(seller, 'business', status)).total, `${status}`).toBeGreaterThan(0)
  }
  const served = await calls.ask(
    people.byPhone('13800000007'),
    'GET',
    '/mall/service/order/list?pageNum=1&role=merchant',
  )
  expect(served).toMatchObject({ list: { length: 10 } })

  // Order events and the flows of refunds and service orders keep their times in different fields,
  // so both are turned into milliseconds before the latest is compared with now.
  const times = [
    ...orders.all.flatMap(({ events }) => events.map(({ time }) => +time)),
    ...[...afterSales.all, ...serviceOrders.all()].flatMap(({ flows }) => flows.map(one => +new Date(one.createTime))),
  ]
  expect(Math.max(...times)).toBeLessThanOrEqual(Date.now())
})
