/** What members leave behind when they close their account or lose a role: nothing to pay for, and nobody's money. */
import { beforeEach, expect, test } from 'vitest'
import type { ManagedUser } from '../src/types/audit'
import type { ProfitBoard } from '../src/types/boards'
import type { Company } from '../src/types/onboarding'
import { DepositKind } from '../src/types/finance'
import type { Conversation } from '../src/types/messages'
import type { PageResult } from '../src/types/request'
import {
  ServiceOrderStatus as Status,
  type NeedForm,
  type OfferForm,
  type ServiceOrder,
} from '../src/types/serviceOrders'
import { VerifyStatus } from '../src/types/options'
import type { UserCount, UserInfo } from '../src/types/user'
import { createServer, type PlatformServer } from './app'
import { day } from './clock'
import { dayText, yuan } from './format'
import { callsTo, type Calls } from './testing'
import type { Goods } from './world/goods'
import { wasPaid } from './world/orderSteps'
import type { Member } from './world/people'

let server: PlatformServer
let calls: Calls
/**
 * The cast gives the names their type while they hold undefined. They have values from beforeEach
 * on, so the helpers below work inside a test and not while the file is loaded.
 */
let [customer, workman, brand, merchant, admin] = [] as Member[]

beforeEach(() => {
  server = createServer()
  calls = callsTo(server)
  ;[customer, workman, brand, merchant, admin] = ['01', '04', '06', '07', '09'].map(end =>
    server.world.people.byPhone(`138000000${end}`)!,
  )
})

/** Takes a role, or gives it back. */
const endRole = (member: Member, role: string, agree = 0) => {
  // The registration is looked up at each call, so its revision is the current one and the same
  // role can be taken and given back in turn. A member without a registration for the role makes
  // the lookup fail.
  const { id, revision = 0 } = server.world.qualifications.registrationsOf(member.id).find(one => one.role === role)!
  return calls.ask(admin, 'POST', '/mall/user/audit', {
    type: 'ROLE_REGISTER',
    agree,
    orderId: id,
    remarks: '资质过期',
    revision,
  })
}

/**
 * Gives a valid need of the customer, which is open for bids as it stands. Fields in given come
 * last and win. The fee of 100 is in yuan, while the need counts in cents, so a test finds it as
 * 10000.
 */
function publish(given: Partial<NeedForm> = {}) {
  const { serviceOrders, services } = server.world
  return serviceOrders.publish(customer, {
    orderType: 3,
    serveType: [...services.kinds.keys()][0],
    needsTitle: '擦窗',
    needsRemarks: '',
    regionCode: '430102',
    address: '五一大道1号',
    lal: '',
    name: '晓雨',
    contactPhone: customer.phone,
    expectedServeTime: 1,
    validDate: dayText(Date.now() + day),
    orderFee: 100,
    tenderLimit: 0,
    budgetLimit: 0,
    appointWorkman: null,
    goods: [],
    ...given,
  })
}
/** A need for which these workmen bid, and what each asks. */
function tender(bidders: Member[]) {
  const { serviceOrders, workmen } = server.world
  const need = publish()
  for (const [place, bidder] of bidders.entries()) {
    // Kind and region are written straight into the workman's trade, so that he fits the need. The
    // region has to equal the regionCode in publish.
    Object.assign(workmen.of(bidder), { kinds: [need.serveType], region: '430102' })
    // The bids differ by their place: the first workman asks 80 and the second 81. Later amounts
    // are worked out from the 80 of the first.
    const offer: OfferForm = { orderId: need.orderId, offerPrice: 80 + place, remarks: '{}', feeList: [] }
    serviceOrders.offer(bidder, offer)
  }
  return need
}

test.each(['leaves', 'loses his role'])('a workman who %s can be paid no more, but by who has paid him', async how => {
  const { serviceOrders, services, bills, people, workmen, departures } = server.world
  const rival = workmen.all().find(({ member }) => member !== workman)!.member
  const chosen = tender([workman, rival])
  serviceOrders.choose(customer, chosen.orderId, workmen.of(workman).workmanId)
  // Three more needs cover the other positions a workman can be in: he has bid and nobody is
  // chosen, he is chosen and paid, or he has bid and another was chosen. The one called chosen
  // stays unpaid.
  const [open, paid, lost] = [tender([workman]), tender([workman]), tender([workman, rival])]
  serviceOrders.choose(customer, lost.orderId, workmen.of(rival).workmanId)
  serviceOrders.choose(customer, paid.orderId, workmen.of(workman).workmanId)
  bills.pay(paid.bill!.billOrderId, customer)
  // The conditions leave a service of his that is ordered directly, so that submit gives an order
  // with a bill at once.
  const service = services
    .all()
    .find(
      one =>
        one.workman.member === workman &&
        services.isOffered(one) &&
        !one.isBooking &&
        !one.isTending &&
        !one.templateId,
    )!
  const booked = serviceOrders.submit(customer, {
    serviceId: service.serviceId,
    addressId: customer.addresses[0].addressId,
    skus: [{ skuId: service.skus[0].skuId, quantity: 1 }],
  })
  // The two bills that are open when he goes. Their ids are taken now, because the need takes the
  // bill of a chosen workman off itself later.
  const due = [chosen, booked].map(({ bill }) => bill!.billOrderId)

  if (how === 'leaves') {
    // obstacles tells what stands against leaving but does not prevent it: leave goes through
    // right after, and the rest of the test depends on that.
    expect(departures.obstacles(workman).join()).toContain('笔服务订单未完成')
    departures.leave(workman)
  } else await endRole(workman, 'workman')

  for (const bill of due)
    expect(await calls.refused(customer, 'POST', `/pages/pay/bill?orderId=${bill}`)).toMatch(/^师傅已/)
  // An order for his own service has nobody else who could do it, so it is cancelled. The need
  // that was paid stays as it was and waits for its appointment.
  expect(booked.status).toBe(Status.SERVICE_CANCELLED)
  expect(paid.status).toBe(Status.SERVICE_WAIT_BOOK)
  // Who has bid beside him can still be chosen.
  expect(chosen).toMatchObject({ status: Status.SERVICE_WAIT_OFFER, due: 10_000, workman: undefined })
  // His bids vanish from all three needs while those of the rival stay. The need for which he
  // alone had bid is left with none.
  const bidders = [chosen, open, lost].map(({ offers }) => offers.map(({ workman }) => workman.member))
  expect(bidders).toEqual([[rival], [], [rival]])
  // The rival was chosen here and waits for his money. That a losing bidder goes must not touch
  // this bill.
  expect(lost).toMatchObject({ status: Status.SERVICE_WAIT_PAY, bill: { status: 'wait' } })
  expect(people.members.includes(workman)).toBe(how !== 'leaves')
})

test('a customer who leaves takes along what he has chosen and not paid', () => {
  const { serviceOrders, workmen, departures, bills } = server.world
  const need = tender([workman])
  serviceOrders.choose(customer, need.orderId, workmen.of(workman).workmanId)
  // Read before he leaves, so that the bill can be looked up by its id whatever the need holds
  // afterwards.
  const { billOrderId } = need.bill!
  departures.leave(customer)
  expect(need.status).toBe(Status.SERVICE_CANCELLED)
  expect(bills.byId(billOrderId).status).toBe('cancelled')
})

test('a seller stays until nothing can be returned any more, nor is owed by him', () => {
  const { orders, ledger, invoices, refunds, afterSales, departures, deposits, goods, bills, withdrawals } =
    server.world
  // He begins anew.
  const sales = [orders.all, ledger.entries, invoices.applications, refunds.all, afterSales.all]
  // Setting the length empties each array in place. The world keeps working with the same arrays,
  // which assigning new ones would not achieve.
  for (const past of [...sales, deposits.fees, withdrawals.all]) past.length = 0
  const told = () => departures.obstacles(brand)
  // He has sent money that nobody has found yet.
  expect(told()).toEqual(['1笔保证金充值未审核'])
  deposits.movements.length = 0
  expect(told()).toEqual([])

  // Asks for a stock above 1, so that the purchase does not use up the goods.
  const one = goods.forSale().find(({ shop, skus }) => shop.memberId === brand.id && skus[0].stock > 1)!
  const { bill, placed } = orders.place(
    customer,
    [{ goods: one, sku: one.skus[0], quantity: 1 }],
    customer.addresses[0],
  )
  bills.pay(bill.billOrderId, customer)
  const [order] = placed
  expect(told()[0]).toBe('1笔商品订单未完成')
  orders.ship(order, [order.lines[0].id], { type: 1, deliveryCompany: '顺丰速运', deliverySn: 'SF1' })
  orders.receive(order)
  // Marks his earnings as paid out, so that money he has yet to receive is no obstacle and the
  // open return is the one that remains.
  for (const entry of ledger.entries) entry.place = 'paid'
  expect(told()).toEqual([`1笔已售订单仍可退货（至${dayText(+order.createTime + 30 * day)}）`])
  // Moves the order 31 days back, one day past the 30 in which it can be returned. Its parcels
  // move along, so that no later delivery keeps the time for returns open.
  order.createTime = new Date(+order.createTime - 31 * day)
  for (const parcel of order.parcels) parcel.time = order.createTime
  expect(told()).toEqual([])

  const adminId = brand.roleIds.businessId
  // A charge of type 1 that is not paid does not keep him.
  deposits.charge({ adminId, depositType: 1, deposit: 300, comment: '' })
  expect(told()).toEqual([])
  // A charge of type 5 does keep him. The 200 is given in yuan, as the text shows, and the unpaid
  // 300 from before is not added to it.
  deposits.charge({ adminId, depositType: 5, deposit: 200, comment: '' })
  expect(told()).toEqual(['￥200.00费用未缴纳'])
})

test('a promoter stays while his commission can go back, is on its way, or shops wait for his invoice', () => {
  const {
    orders,
    ledger,
    departures,
    goods,
    bills,
    people,
    withdrawals,
    qualifications,
    suppliedInvoices,
    afterSales,
  } = server.world
  // A member who has the role seller, which is the promoter in these tests.
  const promoter = people.byPhone('13800000003')!
  for (const past of [orders.all, ledger.entries, withdrawals.all, suppliedInvoices.issued]) past.length = 0
  const told = () => departures.obstacles(promoter).join()
  const one = goods
    .forSale()
    .find(({ shop, skus, commissionRate }) => shop.memberId === brand.id && skus[0].stock > 1 && commissionRate)!
  // The promoterId on the wanted line is what gives him a commission from the sale. The goods need
  // a commissionRate for it, hence the condition above.
  const wanted = { goods: one, sku: one.skus[0], quantity: 1, promoterId: promoter.id }
  const { bill, placed } = orders.place(customer, [wanted], customer.addresses[0])
  bills.pay(bill.billOrderId, customer)
  const [order] = placed
  const [line] = order.lines
  orders.ship(order, [line.id], { type: 1, deliveryCompany: '顺丰速运', deliverySn: 'SF1' })
  orders.receive(order)
  ledger.postOut(promoter, [])
  withdrawals.apply(promoter, qualifications.accountOf(promoter.id)!.id)
  const [withdrawal] = withdrawals.all
  // Settling sends the money off, and confirming says that it has arrived. Between the two the
  // withdrawal still keeps him.
  withdrawals.settle(withdrawal)
  expect(told()).toContain('1笔提现未到账')
  withdrawals.confirm(withdrawal)
  expect(told()).toContain('1笔已售订单仍可退货')
  expect(told()).toContain('1家店铺的佣金发票未开具')
  // The id of the shop that waits for an invoice and the account on its header come from the world
  // itself, so issue gets what belongs together.
  const { receiverId } = suppliedInvoices.waiting(promoter.roleIds.sellerId)[0]
  const { bankId } = suppliedInvoices.headerOf(receiverId)!
  suppliedInvoices.issue(promoter.roleIds.sellerId, receiverId, { bankId, content: '/a.webp' })
  expect(told()).not.toContain('发票')

  // The time for returns is over; what was refused can still be appealed against, and only for 30 days.
  const refused = orders.fileAfterSale(order, line, '破损', '')
  afterSales.reject(refused, '请联系快递')
  // With the order 31 days old, returning it is no longer possible. What keeps him now is the
  // refusal, which was made just now and can be appealed against.
  order.createTime = new Date(+order.createTime - 31 * day)
  for (const parcel of order.parcels) parcel.time = order.createTime
  expect(told()).toContain('1笔已售订单仍可退货')
  // By the time the check runs, at least 30 full days have passed since the refusal. The appeal
  // below must then fail for the same limit, or he could leave while one can still come.
  refused.changeTime = new Date(Date.now() - 30 * day)
  expect(told()).not.toContain('退货')
  expect(() => afterSales.appeal(refused, '快递不赔', '')).toThrow('30天')

  // What the shop has again can be appealed about without an end, which keeps nobody until that is done.
  line.isBack = true
  // Looks for the single character 退, which also covers refunds and not just returns.
  expect(told()).not.toContain('退')

  // An invoice says what went back since.
  afterSales.appeal(refused, '快递不赔', '')
  expect(told()).toContain('1笔退款未处理完')
  // The order had this one line, and the whole withdrawal came from it. What went back since the
  // invoice is therefore equal to the amount withdrawn.
  ledger.refund(line.id)
  const [invoice] = suppliedInvoices.issued
  expect(suppliedInvoices.returned(invoice)).toBe(withdrawal.amount)
})

test('a buyer stays until his refund is decided, and who wins his appeal after the seller has left is paid by the platform', async () => {
  const { orders, ledger, invoices, refunds, afterSales, departures, deposits, goods, bills } = server.world
  for (const past of [orders.all, ledger.entries, invoices.applications, refunds.all, afterSales.all, deposits.fees])
    past.length = 0
  const one = goods.forSale().find(({ shop, skus }) => shop.memberId === brand.id && skus[0].stock > 1)!
  const wanted = { goods: one, sku: one.skus[0], quantity: 1 }
  const { bill, placed } = orders.place(customer, [wanted], customer.addresses[0])
  bills.pay(bill.billOrderId, customer)
  const [order] = placed
  orders.ship(order, [order.lines[0].id], { type: 1, deliveryCompany: '顺丰速运', deliverySn: 'SF1' })
  orders.receive(order)
  // Keeps just the texts about refunds, since the customer may have other obstacles from the
  // samples that are of no interest here.
  const told = () => departures.obstacles(customer).filter(text => text.includes('笔退款未处理完'))
  const refused = orders.fileAfterSale(order, order.lines[0], '破损', '')
  expect(told()).toHaveLength(1)
  afterSales.reject(refused, '请联系快递')
  // A refusal is a decision, so the buyer is free to go, though he can still appeal.
  expect(told()).toEqual([])

  // Clears away the seller's open earnings and deposits before he leaves. There is then nothing of
  // his left from which the later refund could be taken.
  for (const entry of ledger.entries) entry.place = 'paid'
  deposits.movements.length = 0
  departures.leave(brand)
  afterSales.appeal(refused, '快递不赔', '')
  orders.rule(refused, admin, '退款', true)
  const [granted] = afterSales.all
  // The seller is gone and has no address to send to, so the goods go to the administrator who
  // made the ruling.
  expect(granted.returnTo).toBe(admin.addresses[0])
  orders.sendBack(granted, '顺丰速运', 'SF2')
  const { line, status: applyStatus } = granted
  // The status is read after the goods were sent back. An earlier one would not be what the
  // administrator has before him when he agrees.
  await calls.ask(admin, 'POST', '/mall/order/refund/agree', { orderItemId: line.id, applyStatus })
  const [slip] = refunds.all
  // The refund cannot run yet, because the money for it is missing. It waits with a bill over the
  // full price of the line.
  expect(slip).toMatchObject({ status: 'WAIT', amount: order.lines[0].pay })
  bills.pay(slip.bill!.billOrderId, admin)
  // Paying the bill does not finish the refund by itself in this test; the retry runs it again
  // with the money there.
  refunds.retry(slip)
  expect(slip.status).toBe('SUCCESS')
})

test('who has lost a role is led to what others still wait for', async () => {
  const trades = async (member: Member) =>
    (await calls.ask<UserCount>(member, 'GET', '/mall/user/statistic')).formerTrades
  for (const [member, role] of [
    [workman, 'workman'],
    [brand, 'business'],
  ] as const) {
    // Checked before the role ends too, so that the entry is shown to come from losing it and not
    // from the samples.
    expect(await trades(member)).toEqual([])
    await endRole(member, role)
    expect(await trades(member)).toEqual([role])
  }
})

test('what was earned and deposited in a role stands when it ends, and pays for the refunds of its sales', async () => {
  const { deposits, refunds, ledger, serviceOrders, workmen, bills } = server.world
  const need = tender([workman])
  serviceOrders.choose(customer, need.orderId, workmen.of(workman).workmanId)
  bills.pay(need.bill!.billOrderId, customer)
  // Marks what he earned as paid out. A refund can then no longer be taken from open earnings and
  // has to fall back on his deposits.
  for (const entry of ledger.of(workman)) entry.place = 'paid'
  const adminId = workman.roleIds.workmanId
  const due = deposits.charge({ adminId, depositType: 1, deposit: 100, comment: '' })
  await endRole(workman, 'workman')
  // What was charged for the role and not paid lapses with it, unlike the money that he has
  // already deposited.
  expect(due.status).toBe('cancelled')
  const asked = async () => (await calls.ask<UserInfo>(workman, 'GET', '/mall/user/ssoinfo')).hasEarnings
  expect(await asked()).toBe(true)

  // He has got 95 % of ￥80, and holds ￥50 as a workman and ￥40 in another role.
  deposits.movements.length = 0
  // Adds a passed deposit straight to the list, in cents. The amount serves as its id as well, so
  // two deposits in this test must not have the same amount.
  const pay = (role: 'workman' | 'business', amount: number) =>
    deposits.movements.push({
      id: amount,
      memberId: workman.id,
      role,
      feeUsed: DepositKind.DEPOSIT_ONLINE,
      amount,
      verifyStatus: VerifyStatus.VERIFY_PASSED,
      rejectDescribe: '',
      createTime: new Date(),
    })
  pay('workman', 5000)
  pay('business', 4000)
  // He still sees what he has paid for a role that is gone.
  const seen = await calls.ask<PageResult<object>>(workman, 'GET', '/mall/user/deposit/list?role=workman')
  // One of the two deposits belongs to the role asked for, so the total also shows that the list
  // is kept apart by role.
  expect(seen.total).toBe(1)
  // The statistic answers in yuan: the 5000 cents of the workman come out as 50, without the 4000
  // of the other role.
  expect(await calls.ask(workman, 'GET', '/mall/user/workman/statistic?role=workman')).toMatchObject({ deposits: 50 })
  const [fee] = need.fees
  // The steps have to come in this order: the request is refused, the refusal appealed against,
  // the appeal ruled on, and then the ruling is carried out. The id of the application is read
  // from the need once it is wanted for the ruling.
  serviceOrders.applyRefund(customer, { orderId: need.orderId, refundFeeId: fee.id, remarks: '没有来', pic: '' })
  serviceOrders.decideRefund(admin, { orderId: need.orderId, applyId: 0, remarks: '请与师傅协商' }, false)
  serviceOrders.appeal(customer, { orderId: need.orderId, applyId: 0, remarks: '联系不上', pic: '' })
  const applyId = need.refunds[0].id
  serviceOrders.rule(admin, { orderId: need.orderId, applyId, memberId: customer.id, remarks: '退款', isRefund: true })
  serviceOrders.refundByRuling(admin, { orderId: need.orderId, applyId, refundFeeId: fee.id, remarks: '', pic: '' })
  const slip = refunds.all.find(slip => slip.applyId === applyId)!
  // His share was 95 % of 8000 cents, which is 7600. All of it can come out of his deposits, so
  // nothing is advanced. The refund still fails at first, until the administrator has paid its
  // bill.
  expect(slip).toMatchObject({ status: 'FAIL', cover: { ofDeposit: 7600, advance: 0 } })
  bills.pay(refunds.billFor(slip).billOrderId, admin)
  // The deposit of the role concerned goes first: its 5000 are used up, and the missing 2600 come
  // from the 4000 of the other role, which leaves 1400.
  expect([deposits.balance(workman, 'workman'), deposits.balance(workman, 'business')]).toEqual([0, 1400])
})

test('who owes something for a role that has ended can pay it, and then leave', async () => {
  const { ledger, deposits, departures } = server.world
  const [sale] = ledger.of(workman)
  await endRole(workman, 'workman')
  // Replaces all entries in place by one, made from a real sale so that its other fields are
  // valid. It says that he owes 7600 cents, the ￥76.00 below.
  ledger.entries.splice(0, Infinity, { ...sale, amount: -7600, place: 'open' })
  const report = { role: 'workman', fee: 100, waterNo: '1', time: '2025-01-01', proofPic: '/a.webp' }
  // What he has deposited covers it.
  await calls.refused(workman, 'POST', '/mall/bill/manual/deposit', report)
  // Without deposits nothing covers the debt any more, so he may report a transfer, which was
  // refused a moment ago.
  deposits.movements.length = 0
  const owes = expect.arrayContaining([expect.stringContaining('￥76.00退款欠款')])
  expect(departures.obstacles(workman)).toEqual(owes)
  // The debt belongs to his work as a workman, and a transfer reported for another role is turned
  // down.
  await calls.refused(workman, 'POST', '/mall/bill/manual/deposit', { ...report, role: 'business' })
  const told = ['workman', 'business'].map(role => calls.ask(workman, 'GET', `/mall/user/${role}/statistic`))
  expect(await Promise.all(told), 'only where he can pay it').toMatchObject([{ debt: 76 }, { debt: 0 }])
  await calls.ask(workman, 'POST', '/mall/bill/manual/deposit', report)
  // The list was emptied above, so its first entry is the transfer that he has just reported.
  const [{ id: orderId }] = deposits.movements
  await calls.ask(admin, 'POST', '/mall/user/audit', { type: 'DEPOSIT_MANUAL', agree: 1, orderId })
  // The 100 yuan count once an administrator has passed them, and they are more than the 76 he
  // owes.
  expect(departures.obstacles(workman)).not.toEqual(owes)
})

test('who has lost his role reads and answers what is said of his last work in it', async () => {
  const { serviceOrders, workmen, bills } = server.world
  const need = tender([workman])
  // Taken while he still has the role, because the comment and its list are addressed by this id
  // later.
  const { workmanId } = workmen.of(workman)
  const { orderId } = need
  serviceOrders.choose(customer, orderId, workmanId)
  bills.pay(need.bill!.billOrderId, customer)
  await endRole(workman, 'workman')
  const report = { orderId, remarks: '', pic: '/a.webp' }
  // His role has already ended, yet he finishes the paid work step by step. A comment can follow
  // once the customer has accepted it, so none of these steps may be left out or moved.
  serviceOrders.book(workman, { orderId, time: dayText(Date.now()), remarks: '' })
  serviceOrders.checkIn(workman, report)
  serviceOrders.submitWork(workman, report)
  serviceOrders.accept(customer, orderId)
  await calls.ask(customer, 'POST', '/mall/artisan/order/comment', { orderId, workmanId, score: 5, content: '很干净' })
  const path = `/mall/artisan/workman/comments?workmanId=${workmanId}&orderId=${orderId}`
  const { list } = await calls.ask<PageResult<{ id: number }>>(workman, 'GET', path)
  // The id comes from the list that he reads himself, so the test covers both finding the comment
  // and answering it.
  await calls.ask(workman, 'POST', '/mall/artisan/comment/reply', { id: list[0].id, content: '谢谢' })
})

test('what a customer has asked back is agreed to when its workman goes, and waits on no desk', async () => {
  const { serviceOrders, workmen, bills, desks, refunds } = server.world
  // A need that names its workman has a bill as soon as it is published, without any bids. That is
  // why it can be paid in the next line.
  const need = publish({ orderType: 2, appointWorkman: String(workmen.of(workman).workmanId) })
  bills.pay(need.bill!.billOrderId, customer)
  const [{ id: refundFeeId, amount }] = need.fees
  serviceOrders.applyRefund(customer, { orderId: need.orderId, refundFeeId, remarks: '不需要了', pic: '' })
  await endRole(workman, 'workman')
  expect(need.refunds).toHaveLength(1)
  // Losing the role settles the request that was already there instead of adding another. The
  // whole fee goes back, and no administrator has to agree to it.
  expect(refunds.all[0]).toMatchObject({ applyId: need.refunds[0].id, amount, status: 'SUCCESS' })
  const waiting = desks.get('SERVICE_ORDER_REFUND')!.waiting()
  expect(waiting).not.toContainEqual(expect.objectContaining({ orderId: need.orderId }))
})

test('who is no promoter any more earns nothing on what is ordered from then on', async () => {
  const { carts, goods, orders, bills, ledger, people } = server.world
  const promoter = people.byPhone('13800000003')!
  const { id: goodsId, skus } = goods.forSale().find(one => one.commissionRate && !one.warehouse && one.skus[0].stock)!
  const wanted = { goodsId, skuId: skus[0].id, quantity: 1, promoterId: promoter.id }
  // The line is put in the cart while the promoter still has his role and keeps his id. The test
  // shows that the time of the order decides, not that of the cart.
  const line = carts.add(customer.id, wanted)
  await endRole(promoter, 'seller')
  // Counts entries instead of expecting none, since the samples may have left him some from
  // earlier sales.
  const before = ledger.of(promoter).length
  const bill = orders.submit(customer, [line.id], customer.addresses[0].addressId, {})
  bills.pay(bill.billOrderId, customer)
  expect(ledger.of(promoter)).toHaveLength(before)
})

test('a role that is given back finds all as it was: coupons, discounts, what is due for it, and the trade', async () => {
  const { coupons, deposits, bills, people } = server.world
  const promoter = people.byPhone('13800000003')!
  const form = { name: '券', type: 1, discount: 5, availScope: '{"shop":"All"}', validEndDate: '2099-01-01' } as const
  const [open, off] = [1, 2].map(() => coupons.issue(brand, { ...form, role: 'business' }))
  // Passes both coupons through the verdict of their desk, as they would not be open before that.
  // The promoter's discount below is open without this step.
  for (const { id } of [open, off]) server.world.desks.get('COUPON')!.verdict!.decide(id, true, '')
  // Switches one coupon off before the role ends. It must stay off when the role comes back, or
  // the return would open more than was open before.
  off.userStatus = true
  coupons.receive(customer, open.id)
  const discount = coupons.issue(promoter, { ...form, role: 'seller' })
  const due = deposits.charge({ adminId: brand.roleIds.businessId, depositType: 1, deposit: 300, comment: '' })
  const lines = [{ amount: 900, ownerId: brand.id }]
  // A function, so that it reads the state anew before the roles end, after that, and once they
  // are back.
  const stands = () => ({
    open: [open, off, discount].map(coupons.isOpen),
    isOfPlatform: coupons.issued.some(coupon => coupon.role === 'admin' && coupons.isOpen(coupon)),
    isUsable: coupons.usable(customer, lines).some(({ coupon }) => coupon === open),
    waits: bills.waitingFor(brand).includes(due),
  })
  const before = { open: [true, false, true], isOfPlatform: true, isUsable: true, waits: true }
  expect(stands()).toEqual(before)

  await endRole(brand, 'business')
  await endRole(promoter, 'seller')
  // An administrator loses his role too, but the coupons of the platform stay open. He does not
  // get it back below, and the last comparison still holds.
  people.endRole(people.byPhone('13800000010')!, 'marketAdmin')
  expect(stands()).toEqual({ open: [false, false, false], isOfPlatform: true, isUsable: false, waits: false })
  expect(() => coupons.use(customer, [coupons.heldOf(open)[0].id], lines)).toThrow('不可用')
  // The bill for the deposit is neither listed nor payable while the role is gone. It is not lost,
  // as waits turns true again afterwards.
  await calls.refused(brand, 'POST', `/pages/pay/bill?orderId=${due.billOrderId}`)

  await endRole(brand, 'business', 1)
  await endRole(promoter, 'seller', 1)
  expect(stands()).toEqual(before)

  // Copies the trade before the role ends. Without the copy, a record changed in place would be
  // compared with itself.
  const trade = { ...server.world.workmen.of(workman, 'workman') }
  for (const agree of [0, 1]) await endRole(workman, 'workman', agree)
  expect(server.world.workmen.of(workman, 'workman')).toEqual(trade)
})

test('who buys from two shops pays for the one that is left, once he has read what that comes to', async () => {
  const { orders, goods, coupons, people } = server.world
  const isBrands = ({ shop }: Goods) => shop.memberId === brand.id
  const wares = goods.forSale().filter(({ skus }) => skus[0].stock > 1 && skus[0].price > 1000)
  // The ware of the brand comes first and one of another shop second. All that follows relies on
  // this order, as placed and the amounts are taken by position.
  const wanted = [wares.find(isBrands)!, wares.find(one => !isBrands(one))!].map(one => ({
    goods: one,
    sku: one.skus[0],
    quantity: 1,
  }))
  const form = { name: '券', type: 1, discount: 5, validEndDate: '2099-01-01' } as const
  // One coupon counts for the brand's shop alone, the other for goods of both shops. They part
  // ways when one of the two orders falls away.
  const ofShop = coupons.issue(brand, { ...form, role: 'business', availScope: '{"shop":"All"}' })
  const ofBoth = coupons.issue(admin, { ...form, role: 'admin', availScope: '{"product":"All"}' })
  for (const coupon of [ofShop, ofBoth]) coupons.grant(coupon, customer.id)
  const held = [ofShop, ofBoth].map(coupon => coupons.heldOf(coupon)[0])
  // Read before the order takes its piece, to check at the end that the piece has come back.
  const { stock } = wanted[0].sku
  const couponIds = held.map(({ id }) => id)
  const { bill, placed } = orders.place(customer, wanted, customer.addresses[0], { couponIds })
  const [gone, left] = placed
  // The sum for both orders as the customer has seen it. Sending it after one of them is gone must
  // fail, so that nobody pays an amount he has not read.
  const read = yuan(bill.amount)
  expect(bill.amount).toBe(gone.pay + left.pay)

  await endRole(brand, 'business')
  // The brand's order goes to 4, while the other stays at 0 and can still be paid through the same
  // bill.
  expect(placed.map(({ status }) => status)).toEqual([4, 0])
  expect(gone.events.at(-1)!.told).toContain('停止营业')
  // What was taken off for both stays as it was divided.
  expect(held.map(({ used }) => used)).toEqual([false, true])
  const pay = `/pages/pay/bill?orderId=${bill.billOrderId}&payAmount=`
  expect(await calls.refused(customer, 'POST', pay + read)).toContain('新的金额')
  const shown = { title: left.lines[0].name, totalAmount: yuan(left.pay), status: 'wait' }
  // Asked without an amount, the bill shows what is left: the name of the other goods and their
  // price alone. The customer then pays with exactly this sum.
  expect(await calls.ask(customer, 'GET', pay)).toMatchObject(shown)
  await calls.ask(customer, 'POST', pay + shown.totalAmount)
  expect(placed.map(({ status }) => status)).toEqual([4, 1])
  // Both orders hang on one bill, but the one that fell away must not count as paid when the bill
  // is.
  expect(placed.map(wasPaid)).toEqual([false, true])
  expect(wanted[0].sku.stock).toBeGreaterThanOrEqual(stock)

  await endRole(brand, 'business', 1)
  // Places the same goods again with the brand's coupon, which is free because its first order was
  // ended unpaid.
  const again = orders.place(customer, wanted, customer.addresses[0], { couponIds: couponIds.slice(0, 1) })
  await endRole(brand, 'business')
  // Spent anew, it stays spent, whatever becomes of the rest.
  held[0].used = true
  // Now the other shop closes as well, so neither order on the bill is left.
  people.endRole(people.byId(left.shop.memberId), 'business')
  expect(again.placed.map(({ status }) => status)).toEqual([4, 4])
  // With its last order gone the bill is cancelled. It keeps the amount that it had after the
  // first one fell away, and the coupon is not handed back a second time.
  expect([again.bill.status, again.bill.amount, held[0].used]).toEqual(['cancelled', again.placed[1].pay, true])
})

test('a local shop sells while it has passed its audit and its owner is a merchant', async () => {
  const { services, shops } = server.world
  const offered = () => services.all().filter(one => one.memberId === merchant.id && services.isOffered(one)).length
  expect(offered()).toBeGreaterThan(0)
  const shop = shops.applied(merchant.id, 'merchant')!
  shop.verifyStatus = VerifyStatus.VERIFY_FAILED
  expect(offered()).toBe(0)
  shop.verifyStatus = VerifyStatus.VERIFY_PASSED
  // A further role takes nothing away from the merchant's offers.
  merchant.roles.push('workman')
  expect(offered()).toBeGreaterThan(0)
  await endRole(merchant, 'merchant')
  // He is still a workman at this point, so it is the lost role of merchant that takes his
  // services off, not the lack of any role.
  expect(offered()).toBe(0)
})

test('who has left is in no list, and who has lost a role is met without it', async () => {
  const { localPosts, broadcasts, school, chats, departures, people, serviceOrders } = server.world
  // Borrows the answers of a post from the samples, so that the workman's own post is complete.
  // The empty serviceId keeps it from pointing to somebody else's service.
  const { answers } = localPosts.all()[0]
  localPosts.publish(workman, { ...answers, serviceId: '' })
  const users = async () =>
    (await calls.ask<PageResult<ManagedUser>>(admin, 'GET', '/mall/user/my/users?pageSize=200&role=workman')).list
  const isListed = async () => (await users()).some(({ userId }) => userId === workman.id)
  expect(await isListed()).toBe(true)
  const { workmanId } = workman.roleIds
  // Sends under the id of his role and not that of the member, so the conversation shows him as a
  // workman as long as he is one.
  chats.send(workmanId, customer.id, '您好')
  const partner = async () =>
    (await calls.ask<PageResult<Conversation>>(customer, 'GET', '/mall/user/my/message')).list[0]
  expect(await partner()).toMatchObject({ senderId: workmanId, role: 'workman' })
  await endRole(workman, 'workman')
  expect((await partner()).role).toBeUndefined()
  const profile = `/mall/user/basic/info?userType=5&adminId=${workmanId}`
  // The old id of the role still leads to him, but as a plain member: adminId is that of the
  // member, and nothing of the trade is shown.
  expect(await calls.ask(customer, 'GET', profile)).toMatchObject({ adminId: workman.id, id: 0, describe: '' })

  const papers = async () =>
    (await calls.ask<PageResult<Company>>(admin, 'GET', '/mall/user/my/company?role=admin&pageSize=200')).list
  // The rows are matched by his picture. The count above zero before he leaves shows that the
  // match finds him, so the zero afterwards means something.
  const hisPapers = async () => (await papers()).filter(({ userPhoto }) => userPhoto === workman.icon).length
  expect(await hisPapers()).toBeGreaterThan(0)
  departures.leave(workman)
  expect([await isListed(), await hisPapers()]).toEqual([false, 0])
  // Posts and articles are looked through together, as both carry their member. His own post from
  // above would turn up here if leaving did not remove it.
  const left = [localPosts.all(), school.articles].flat().filter(({ member }) => member === workman)
  expect([...left, ...broadcasts.lives.of(workman)]).toEqual([])
  expect(await calls.refused(customer, 'GET', profile)).toBe('该用户已注销账号')
  const earned = await calls.ask<ProfitBoard>(admin, 'GET', `/mall/user/profit?memberId=${workman.id}`)
  expect(earned.historyMount, 'it stays in the books').toBeGreaterThan(0)
  // Needs an order from the samples that he has done for this customer. It must outlast him,
  // because the customer still reads it.
  const served = serviceOrders.all().find(need => need.member === customer && need.workman?.member === workman)!
  const order = await calls.ask<ServiceOrder>(customer, 'GET', `/mall/artisan/order/detail?orderId=${served.orderId}`)
  // The order carries its workman as a JSON text. The name is replaced and the telephone emptied
  // there, so the order stays readable without giving him away.
  expect(JSON.parse(order.workman!)).toMatchObject({ nickname: '已注销用户', tel: '' })
  // His record can still be found by id, which the books and old orders depend on, but he is left
  // with the role of a member alone.
  expect(people.byId(workman.id).roles).toEqual(['member'])
})
