/*
 * Checks invoicing in both directions: what suppliers issue to a shop's business, and what buyers
 * apply for on their orders. Expectations are worked out from the world's own records, then
 * compared with what direct calls and routes answer as different members. All tests but one share
 * a single server, so each picks rows that still suit it and leaves its invoices and refunds
 * behind for the next. World amounts are cents, while route amounts are yuan, hence the divisions
 * by 100.
 */
import { expect, test } from 'vitest'
import type { InvoiceApply, SupplyInvoice } from '../src/types/invoices'
import type { PageResult } from '../src/types/request'
import { createServer } from './app'
import { callsTo } from './testing'
import { persona } from './world/roles'
import { pictureNamed } from './world/pictureSamples'

const server = createServer()
const { ask, refused } = callsTo(server)
const { people, suppliedInvoices } = server.world
const [promoter, brand, regional, admin, marketing] = ['03', '06', '08', '09', '10'].map(end =>
  people.byPhone(`138000000${end}`)!,
)
const billContent = pictureNamed('papers/invoice')

test('an order is invoiced once by each supplier, and nobody reads or issues what is not his', async () => {
  const { issue, waiting, headerOf, issued } = suppliedInvoices
  const [{ sellerId }, { businessId }, { adminId }] = [promoter, brand, admin].map(({ roleIds }) => roleIds)
  const bankId = headerOf(businessId)!.bankId!
  // An empty `sns` stands for everything that still waits, which the end of this test relies on.
  const send = (supplier: number, sns: string[], bank = bankId) =>
    issue(supplier, businessId, { bankId: bank, sns, content: billContent })
  const sn = waiting(sellerId, businessId)[0].supplies[0].sn
  // Read before the administrator issues, because the amount of `sn` is needed later for the
  // outdated total.
  const { supplies } = waiting(adminId, businessId)[0]
  send(sellerId, [sn])
  expect(() => send(sellerId, [sn])).toThrow('所选订单不能开票')
  // The seller's invoice does not use up the administrator's share of the same order. This refusal
  // comes from the bank id alone, and it leaves the order open for the next call.
  expect(() => send(adminId, [sn], bankId + 1)).toThrow('开票信息已变更')
  send(adminId, [sn])
  // What a second administrator read before counts no more.
  const rest = waiting(adminId, businessId)[0].supplies
  const billAmount = rest.reduce((sum, { amount }) => sum + amount, 0) / 100
  const whole = { receiverAdminId: businessId, bankId, billContent, role: 'admin' }
  // The total as it stood before `sn` was invoiced. With 12000 cents left and 3000 just issued,
  // the form would send 150 while the server expects 120 and names ￥120.00 in its refusal.
  const stale = billAmount + supplies.find(supply => supply.sn === sn)!.amount / 100
  expect(await refused(admin, 'POST', '/mall/bill/supply/bill', { ...whole, billAmount: stale })).toBe(
    `开票金额已变为￥${billAmount.toFixed(2)}，请核对后再开票`,
  )
  expect(
    await ask(admin, 'GET', `/mall/bill/receiver/admin/bill/info?receiverAdminId=${businessId}&role=admin`),
  ).toMatchObject({ billAmount })
  const detail = `/mall/bill/receive/bill/detail/${issued[0].id}`
  await refused(promoter, 'GET', detail)
  await ask(brand, 'GET', detail)
  // Being the receiver lets the brand read the invoice, but not write to it.
  await refused(brand, 'POST', '/mall/bill/supply/bill', { billId: issued[0].id, billContent, role: 'admin' })
  send(sellerId, [])
  expect(waiting(sellerId, businessId)).toEqual([])
  // Who still has the form open reads that it is done.
  expect(() => send(sellerId, [])).toThrow('已全部开票')
  const info = `/mall/bill/receiver/admin/bill/info?receiverAdminId=${businessId}&role=seller`
  expect(await ask(promoter, 'GET', info)).toMatchObject({ bankId, billStatus: 1 })
})

test('administrators of every kind invoice for the platform, to those whom they look after', async () => {
  // 200 is the largest page `Call.page` gives, so the filter below compares whole lists only while
  // there are no more rows than that.
  const list = async (member = admin) =>
    (await ask<PageResult<SupplyInvoice>>(member, 'GET', '/mall/bill/supply/bills?role=admin&pageSize=200')).list
  const all = await list()
  expect(await list(marketing)).toEqual(all)
  const isNear = ({ receiverAdminId }: SupplyInvoice) =>
    server.world.oversight.oversees(regional, persona(people, receiverAdminId)!)
  expect(await list(regional)).toEqual(all.filter(isNear))

  // The loop takes the bank id from the header, so receivers without one cannot serve as examples.
  const ready = all.filter(({ receiverAdminId }) => suppliedInvoices.headerOf(receiverAdminId))
  for (const row of [ready.find(isNear)!, ready.find(row => !isNear(row))!]) {
    const { receiverAdminId } = row
    const { bankId } = suppliedInvoices.headerOf(receiverAdminId)!
    // The same three calls must all pass for the receiver he looks after and all fail for the
    // other, reading as well as issuing.
    const call = isNear(row) ? ask : refused
    await call(regional, 'GET', `/mall/bill/select/bill/orders?role=admin&receiverAdminId=${receiverAdminId}`)
    await call(regional, 'GET', `/mall/bill/receiver/admin/bill/info?receiverAdminId=${receiverAdminId}`)
    await call(regional, 'POST', '/mall/bill/supply/bill', { receiverAdminId, bankId, billContent, role: 'admin' })
  }
})

test('an order is invoiced over what its buyer has paid and not got back', async () => {
  const { orders, afterSales, invoices } = server.world
  // More than one line is needed, so that something is left to invoice once the first has gone
  // back.
  const { order } = invoices.applications.find(({ status, order }) => status === 2 && order.lines.length > 1)!
  const buyer = people.byId(order.memberId)
  const [line] = order.lines
  const application = orders.fileAfterSale(order, line, '不想要了', '')
  for (const _ of [1, 2]) afterSales.agree(application, buyer.addresses[0])
  expect(line.refunded).toBe(true)
  const read = () => ask<InvoiceApply>(buyer, 'GET', `/mall/order/apply/bill/detail/${order.invoiceId}`)
  const { billAmount, productNames } = await read()
  // `order.pay` keeps the original sum after a refund: with 30000 paid and a line of 10000
  // returned, the route must answer 200.
  expect(billAmount).toBe((order.pay - line.pay) / 100)
  expect(productNames).toBe(
    order.lines
      .slice(1)
      .map(({ name }) => name)
      .join('、'),
  )

  // Whoever has read the amount before goods went back would issue too much.
  const send = [people.byId(order.shop.memberId), 'POST', `/mall/order/apply/bill/update/${order.invoiceId}`] as const
  await refused(...send, { billContent, billAmount: order.pay / 100 })
  await ask(...send, { billContent, billAmount })

  // What was issued stands, with what went back afterwards beside it.
  const [, next] = order.lines
  const later = orders.fileAfterSale(order, next, '不想要了', '')
  for (const _ of [1, 2]) afterSales.agree(later, buyer.addresses[0])
  // Only the second line counts as returned here, since the first was already taken off before
  // issuing. If it cost 5000 cents, `billAmount` stays 200 and `returnedAmount` is 50.
  expect(await read()).toMatchObject({ billAmount, productNames, returnedAmount: next.pay / 100 })
})

test('who has left neither gets invoices nor is asked for any', async () => {
  // A world of its own, because the brand's departure would otherwise reach the tests that share
  // the server.
  const { people, orders, invoices, suppliedInvoices, departures } = createServer().world
  const [shopper, brand, admin] = ['01', '06', '09'].map(end => people.byPhone(`138000000${end}`)!)
  const isOwed = () =>
    suppliedInvoices.waiting(admin.roleIds.adminId).some(({ receiverId }) => receiverId === brand.roleIds.businessId)
  const { id: orderId, sn: orderSn } = orders.all.find(
    ({ shop, memberId, status, invoiceId }) =>
      shop.memberId === brand.id && memberId === shopper.id && status === 3 && !invoiceId,
  )!
  // Without this check, the `false` after the departure would prove nothing.
  expect(isOwed()).toBe(true)
  departures.leave(brand)
  expect(isOwed()).toBe(false)
  const { billId } = invoices.of(shopper)[0]
  expect(() => invoices.apply(shopper, { orderId, orderSn, billId })).toThrow('店主已注销')
})

test('nobody is asked to invoice an order that was given back whole', () => {
  const { orders, afterSales, invoices } = server.world
  // Freight could leave an amount to invoice after all goods are back, and a line with an earlier
  // application could not be taken through a fresh one, so both are ruled out.
  const application = invoices.applications.find(
    ({ status, order }) => status === 2 && !order.freight && order.lines.every(({ application }) => !application),
  )!
  for (const line of application.order.lines) {
    // Checked before each refund: with three lines the status is 2 all three times, and turns 0
    // only after the last has gone back.
    expect(application.status).toBe(2)
    const refund = orders.fileAfterSale(application.order, line, '不想要了', '')
    for (const _ of [1, 2]) afterSales.agree(refund, brand.addresses[0])
  }
  expect(application.status).toBe(0)
})
