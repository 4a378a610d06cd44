/*
 * Checks where the money of a refund comes from and who may move it. A return draws on what the
 * shop has earned and not yet got, then on its deposit, and what neither covers the platform
 * advances. Later tests turn to who reads bills, how transfers into a deposit count, and who
 * charges or takes back a fee. A new server is made before each test; the helpers read and pay
 * through its routes, while some steps change its world directly.
 */
import { beforeEach, expect, test } from 'vitest'
import type { AfterSaleApply } from '../src/types/afterSales'
import type { PaymentBill } from '../src/types/bills'
import type { ProfitBoard, RoleStatistic } from '../src/types/boards'
import { PayoutStatus, type BillRefund, type DepositFee, type DepositRecord } from '../src/types/finance'
import { VerifyStatus } from '../src/types/options'
import type { PageResult } from '../src/types/request'
import { createServer, type PlatformServer } from './app'
import { cents, yuan } from './format'
import { callsTo, type Calls } from './testing'
import { sumOf } from './world/ledger'
import type { Member } from './world/people'

let server: PlatformServer
let calls: Calls
let [buyer, brand, regional, admin, marketing] = [] as Member[]

beforeEach(() => {
  server = createServer()
  calls = callsTo(server)
  ;[buyer, brand, regional, admin, marketing] = ['01', '06', '08', '09', '10'].map(end =>
    server.world.people.byPhone(`138000000${end}`)!,
  )
})

/**
 * In yuan, and below zero when the shop owes: a refund of 80 after everything was paid out reads
 * as -80.
 */
const earned = async () => (await calls.ask<ProfitBoard>(brand, 'GET', '/mall/user/profit')).applyMount
const slipOf = async (billOrderId: number) =>
  (await calls.ask<PageResult<BillRefund>>(admin, 'GET', `/mall/bill/refund?billOrderId=${billOrderId}`)).list[0]
const payPage = (billOrderId: number) => `/pages/pay/bill?orderId=${billOrderId}`
const balance = () => server.world.deposits.balance(brand, 'business') / 100

/** The buyer returns goods, whose money the shop still has to be given, has applied for, or has got with all else. */
function returnGoods(money: 'waits' | 'applied' | 'paid') {
  const { goods, orders, bills, ledger, afterSales, withdrawals, qualifications } = server.world
  // Freight stays with the shop.
  const [one] = goods
    .forSale()
    .filter(({ shop, skus, freightId }) => shop.memberId === brand.id && skus[0].stock && !freightId)
  const { bill, placed } = orders.place(buyer, [{ goods: one, sku: one.skus[0], quantity: 1 }], buyer.addresses[0])
  bills.pay(bill.billOrderId, buyer)
  const [order] = placed
  const [line] = order.lines
  orders.ship(order, [line.id], { type: 1, deliveryCompany: '顺丰速运', deliverySn: 'SF1' })
  orders.receive(order)
  // For "applied" and "paid" the earnings are released and withdrawn; only "paid" also settles
  // each open withdrawal of this shop, older ones included. Otherwise the refund could still be
  // taken from money that hasn't been sent.
  if (money !== 'waits') {
    ledger.postOut(brand, [line.id])
    withdrawals.apply(brand, qualifications.accountOf(brand.id)!.id)
    if (money === 'paid')
      for (const one of withdrawals.all.filter(one => one.member === brand && withdrawals.isUnsettled(one)))
        withdrawals.settle(one)
  }
  const application = orders.fileAfterSale(order, line, '质量问题', '')
  // Agreeing twice carries the return through to its refund, whose slip the callers look up by the
  // bill.
  for (const _ of [1, 2]) afterSales.agree(application, brand.addresses[0])
  return { billOrderId: bill.billOrderId, applyId: application.id }
}

test('money that the shop has withdrawn comes out of its deposit, once, and reaches the buyer only then', async () => {
  const { billOrderId, applyId } = returnGoods('paid')
  const word = async () =>
    (await calls.ask<AfterSaleApply>(buyer, 'GET', `/mall/order/return/apply/${applyId}`)).refundStatusCh
  const slip = await slipOf(billOrderId)
  expect(slip).toMatchObject({ refundStatus: 'FAIL', applyStatus: 4, applyId })
  expect(await word()).toBe('退款中')
  // All earnings were paid out, so the amount below zero is this refund alone; share turns it
  // positive.
  const share = -(await earned())
  expect(share).toBeGreaterThan(0)

  const form = { refundNo: slip.refundNo }
  const ask = () => calls.ask<{ data: number }>(admin, 'POST', '/mall/bill/refund/byDeposit', form)
  await calls.refused(admin, 'POST', '/mall/pay/refund', form)
  // Asking twice gives one and the same bill, or the deposit could be charged twice for one
  // refund. The bill can't be cancelled and stays off the administrator's list of bills to pay.
  const { data: bill } = await ask()
  expect((await ask()).data).toBe(bill)
  await calls.refused(admin, 'POST', '/mall/bill/cancel', { billOrderId: bill })
  expect(await calls.ask(admin, 'GET', '/mall/bill/wait/pay')).not.toContainEqual(
    expect.objectContaining({ billOrderId: bill }),
  )
  // Read after the bill is drawn up, so the difference shows what its payment takes from the
  // deposit.
  const before = balance()
  // The right to pay hangs on the role at the time of the request, not on who asked for the bill:
  // the same member is refused, then let through once he is an administrator. Another payment must
  // fail, since the deposit has already been charged.
  await calls.refused(marketing, 'POST', payPage(bill))
  marketing.roles.push('admin')
  await calls.ask(marketing, 'POST', payPage(bill))
  await calls.refused(admin, 'POST', payPage(bill))

  expect(await slipOf(billOrderId)).toMatchObject({ refundStatus: 'DEPOSIT' })
  expect(await word()).toBe('退款成功')
  expect(balance()).toBeCloseTo(before - share)
  expect(await earned()).toBe(0)
  // Nobody has a part in money that went back.
  const { data: paid } = await calls.ask<{ data: PaymentBill }>(admin, 'GET', `/mall/bill/detail/${billOrderId}`)
  expect(paid.billItems).toEqual([])
  for (const path of ['/mall/pay/refund', '/mall/bill/refund/byDeposit']) await calls.refused(admin, 'POST', path, form)
  const { list } = await calls.ask<PageResult<DepositRecord>>(brand, 'GET', '/mall/user/deposit/list?role=business')
  expect(list[0]).toMatchObject({ feeUsedCh: '售后退款扣除', deposit: -share })
  const detail = await calls.ask<{ dataValues: object[] }>(brand, 'GET', `/mall/user/deposit/detail/${list[0].id}`)
  expect(detail.dataValues).toContainEqual(expect.objectContaining({ value: slip.refundNo }))
})

test('a refund goes through at once where the money is there, and by a retry once the shop has earned it again', async () => {
  expect(await slipOf(returnGoods('waits').billOrderId)).toMatchObject({ refundStatus: 'SUCCESS' })

  const { billOrderId } = returnGoods('paid')
  const { refundNo } = await slipOf(billOrderId)
  // The bill on the deposit is drawn up but left unpaid, so that the retry overtakes it. postOut
  // then releases the shop's waiting earnings, which gives the retry something to draw on.
  const { data: bill } = await calls.ask<{ data: number }>(admin, 'POST', '/mall/bill/refund/byDeposit', { refundNo })
  server.world.ledger.postOut(brand, [])
  const before = balance()
  await calls.ask(admin, 'POST', '/mall/pay/refund', { refundNo })
  expect(await slipOf(billOrderId)).toMatchObject({ refundStatus: 'SUCCESS' })
  // Its bill has nothing to pay for any more.
  await calls.refused(admin, 'POST', payPage(bill))
  expect(balance()).toBe(before)
})

test('a refund that was ruled on is paid by the deposit like any other', async () => {
  const { refunds, deposits, people } = server.world
  const slips = () =>
    calls.ask<PageResult<BillRefund>>(admin, 'GET', '/mall/bill/refund?pageSize=200&refundStatus=FAIL')
  const { refundNo } = (await slips()).list.find(slip => refunds.byNo(slip.refundNo).seller!.role === 'workman')!
  const { cover, seller } = refunds.byNo(refundNo)
  const workman = people.byId(seller!.memberId)
  const before = deposits.balance(workman, seller!.role)
  // The refusal must leave the slip as it was, still open to being paid by the deposit.
  expect(await calls.refused(admin, 'POST', '/mall/pay/refund', { refundNo })).toContain('保证金')
  expect((await slips()).list.find(slip => slip.refundNo === refundNo)).toMatchObject({
    applyStatus: 4,
    refundType: 'O',
  })
  const { data: bill } = await calls.ask<{ data: number }>(admin, 'POST', '/mall/bill/refund/byDeposit', { refundNo })
  await calls.ask(admin, 'POST', payPage(bill))
  expect(refunds.byNo(refundNo)).toMatchObject({ status: 'DEPOSIT' })
  expect(deposits.balance(workman, seller!.role)).toBe(before - cover.ofDeposit)
})

test('what neither earnings nor deposit cover the platform advances, and the shop goes on owing it', async () => {
  const { deposits, ledger, withdrawals, qualifications, refunds } = server.world
  // Leaves 100 cents in the deposit, and does so before the return, because the slip is already
  // split between deposit and advance when returnGoods ends.
  deposits.deduct(brand, 'business', deposits.balance(brand) - 100, '')
  const { billOrderId, applyId } = returnGoods('paid')
  const share = -(await earned())
  const row = await slipOf(billOrderId)
  const { refundNo, refundRelBillOrderId } = row
  expect(row).toMatchObject({ refundStatus: 'WAIT', refundType: 'X', applyStatus: 4, refundRelBillStatus: 0 })
  expect(row.refundDesc).toContain(`￥${yuan(cents(share) - 100)}`)
  await calls.refused(admin, 'POST', '/mall/pay/refund', { refundNo })
  // Paying the related bill brings in the advance but doesn't send the refund: the slip stays WAIT
  // until the request for the refund is made again.
  await calls.ask(admin, 'POST', payPage(refundRelBillOrderId!))
  expect(await slipOf(billOrderId)).toMatchObject({ refundStatus: 'WAIT', refundRelBillStatus: 1 })
  await calls.ask(admin, 'POST', '/mall/pay/refund', { refundNo })
  expect(await slipOf(billOrderId)).toMatchObject({ refundStatus: 'SUCCESS', refundType: 'X' })
  expect(refunds.isDue(applyId)).toBe(false)
  // The deposit is empty and the shop still owes what it didn't cover: for a share of 80 that is 1
  // - 80 = -79.
  expect([balance(), await earned()]).toEqual([0, 1 - share])
  // What he has earned since gives it back first.
  const { id } = qualifications.accountOf(brand.id)!
  const waits = sumOf(ledger.in('waiting', brand))
  ledger.postOut(brand, [])
  // In cents: with 20000 waiting and a share of 8000 the withdrawal is 20000 - 8000 + 100 = 12100,
  // the 100 being what the deposit has paid already.
  expect(withdrawals.apply(brand, id).amount).toBe(waits - cents(share) + 100)
})

test('a refund calls back a withdrawal that is still to be settled, and its shop reads what is left of it', async () => {
  const { withdrawals, notices } = server.world
  const before = await earned()
  const { billOrderId } = returnGoods('applied')
  const [{ amount, payStatus, verifyStatus }] = withdrawals.all
  expect(await slipOf(billOrderId)).toMatchObject({ refundStatus: 'SUCCESS' })
  expect([payStatus, verifyStatus]).toEqual([PayoutStatus.PAYOUT_WAITING, VerifyStatus.VERIFY_FAILED])
  const rest = await earned()
  // The sale and its refund cancel out, and what else was in the withdrawal must be free again, so
  // the shop can't end below where it started.
  expect(rest).toBeGreaterThanOrEqual(before)
  const [{ content }] = notices.platformOf(brand.id)
  for (const sum of [amount, cents(rest)]) expect(content).toContain(`￥${yuan(sum)}`)
})

test('what a workman owes for one fee stands while an appeal about another one runs', () => {
  const { serviceOrders, services, bills, ledger, people } = server.world
  const workman = people.byPhone('13800000004')!
  const { serviceId, skus } = services
    .all()
    .find(one => one.workman.member === workman && services.isOffered(one) && !one.isBooking && !one.templateId)!
  services.byId(serviceId).isTending = false
  const need = serviceOrders.submit(buyer, { serviceId, skus: [{ skuId: skus[0].skuId, quantity: 1 }] })
  const { orderId } = need
  // Looks up the bill when called: the first call pays the order, the second the bill that stands
  // after the second offer was confirmed.
  const pay = () => bills.pay(need.bill!.billOrderId, buyer)
  const visit = () => {
    serviceOrders.book(workman, { orderId, time: need.validDate, remarks: '' })
    serviceOrders.checkIn(workman, { orderId, remarks: '', pic: 'door.jpg' })
  }
  pay()
  visit()
  const offer = { orderId, offerPrice: 50, remarks: '{}', feeList: [], time: need.validDate }
  serviceOrders.proposeSecond(workman, offer)
  serviceOrders.confirmSecond(buyer, orderId)
  pay()
  // The order now has two fees. The buyer asks for both back and the workman declines both, which
  // leaves two refunds to appeal about.
  for (const { id: refundFeeId } of need.fees) {
    serviceOrders.applyRefund(buyer, { orderId, refundFeeId, remarks: '没修好', pic: '' })
    serviceOrders.decideRefund(workman, { orderId, applyId: 0, remarks: '已修好' }, false)
  }
  visit()
  serviceOrders.submitWork(workman, { orderId, remarks: '', pic: 'done.jpg' })
  serviceOrders.accept(buyer, orderId)
  // Marks the workman's entries as paid out directly, with no withdrawal, so a refund ruled on now
  // has to show as a debt in "open".
  for (const entry of ledger.of(workman)) entry.place = 'paid'

  const [first, second] = need.refunds
  const appeal = ({ id: applyId }: typeof first) =>
    serviceOrders.appeal(buyer, { orderId, applyId, remarks: '还在漏水', pic: '' })
  const owed = () => ledger.in('open', workman).map(({ amount }) => amount)
  appeal(first)
  const ruling = { orderId, applyId: first.id, memberId: buyer.id, remarks: '退款', isRefund: true }
  serviceOrders.rule(admin, { ...ruling, refundFeeIds: [first.fee.id] })
  const debt = owed()
  expect(debt).toHaveLength(1)
  // This appeal concerns the other fee, so the debt from the first ruling must stay with its
  // amount unchanged.
  appeal(second)
  expect(owed()).toEqual(debt)
})

test('the samples show slips in every state, and a bill with more than a page of them', async () => {
  const slips = await calls.ask<PageResult<BillRefund>>(admin, 'GET', '/mall/bill/refund?pageSize=200')
  const shown = slips.list.map(({ refundStatus, refundType, applyStatus }) => [refundStatus, refundType, applyStatus])
  for (const state of [
    ['SUCCESS', 'O', 4],
    ['FAIL', 'O', 4],
    ['DEPOSIT', 'O', 4],
    ['WAIT', 'X', 4],
  ])
    expect(shown).toContainEqual(state)
  // refundFee is a number of slips here, not a sum of money.
  const { refundFee } = await calls.ask<RoleStatistic>(admin, 'GET', '/mall/user/admin/statistic')
  expect(refundFee).toBe(slips.total)
  // Holds bill numbers, one for each slip, so a bill stands in it as often as it has slips: [7, 8,
  // 7] would give two for 7.
  const counts = slips.list.map(({ refundNo }) => server.world.refunds.byNo(refundNo).billOrderId)
  const [large] = counts.filter(id => counts.filter(other => other === id).length > 10)
  const lines = await calls.ask<PageResult<object>>(admin, 'GET', `/mall/bill/order/list?billOrderId=${large}`)
  expect(lines.total).toBeGreaterThan(10)
})

test('bills and refunds are read by administrators of the platform alone, not even by who paid', async () => {
  const { billOrderId } = returnGoods('waits')
  for (const path of [
    `/mall/bill/detail/${billOrderId}`,
    `/mall/bill/order/list?billOrderId=${billOrderId}`,
    `/mall/bill/refund?billOrderId=${billOrderId}`,
    '/mall/bill/list',
  ]) {
    // The buyer who paid, the shop that was paid, the region's administrator and the marketing
    // member are all refused; the request by the platform's administrator shows that the path
    // itself works.
    for (const member of [buyer, brand, regional, marketing]) await calls.refused(member, 'GET', path)
    await calls.ask(admin, 'GET', path)
  }
  const { refundNo } = await slipOf(billOrderId)
  for (const path of ['/mall/pay/refund', '/mall/bill/refund/byDeposit'])
    await calls.refused(brand, 'POST', path, { refundNo })
  // Deposits follow another rule: marketing may read them, a region's administrator may not.
  await calls.ask(marketing, 'GET', '/mall/user/admin/deposits')
  await calls.refused(regional, 'GET', '/mall/user/admin/deposits')
})

test('a transfer counts once it has passed, and each serial number once', async () => {
  const report = { fee: '500', time: '2026-01-05', proofPic: '/a.webp' }
  const send = (member: Member, waterNo: string, role: string) =>
    [member, 'POST', '/mall/bill/manual/deposit', { ...report, waterNo, role }] as const
  const audit = (agree: 0 | 1) => {
    // The first movement has to be the transfer just reported, which holds only if refused reports
    // leave none behind.
    const { id: orderId } = server.world.deposits.movements[0]
    return calls.ask(admin, 'POST', '/mall/user/audit', { type: 'DEPOSIT_MANUAL', orderId, agree, remarks: '未到账' })
  }
  const before = balance()
  // A1 is taken while its report waits, also for another member and role, and spaces don't make it
  // a new number. A rejection sets it free, and passing takes it for good. The deposit moves only
  // then, by 500.
  await calls.ask(...send(brand, 'A1', 'business'))
  await calls.refused(...send(brand, ' A 1 ', 'business'))
  await calls.refused(...send(regional, 'A1', 'admin'))
  expect(balance()).toBe(before)
  await audit(0)
  await calls.ask(...send(brand, 'A1', 'business'))
  await audit(1)
  await calls.refused(...send(brand, 'A1', 'business'))
  expect(balance()).toBe(before + 500)

  // What an administrator calls "admin" is the role that he holds.
  const deposits = async () => (await calls.ask<RoleStatistic>(regional, 'GET', '/mall/user/admin/statistic')).deposits
  const own = await deposits()
  expect(own).toBeGreaterThan(0)
  // B1 is refused for roles that don't fit the sender and can still be sent afterwards, so a
  // refused report doesn't take up its number.
  await calls.refused(...send(regional, 'B1', 'business'))
  await calls.refused(...send(buyer, 'B1', 'member'))
  await calls.ask(...send(regional, 'B1', 'admin'))
  await audit(1)
  expect(await deposits()).toBe(own! + 500)
  const path = '/mall/user/deposit/list?role=admin'
  expect((await calls.ask<PageResult<DepositRecord>>(regional, 'GET', path)).list[0].deposit).toBe(500)
  expect(server.world.notices.platformOf(regional.id)[0]).toMatchObject({ messageType: 'DEPOSIT_MANUAL', rel: 'admin' })
})

test('administrators of every kind charge those whom they look after, and a fee can only be paid', async () => {
  const { oversight, deposits, people } = server.world
  const isInside = ({ id }: Member) => oversight.oversees(regional, { memberId: id, role: 'business' })
  const inside = people.members.find(isInside)!
  const form = (member: Member) => ({ adminId: member.roleIds.businessId, depositType: 5, deposit: '300', comment: '' })
  for (const member of [regional, admin, marketing]) {
    await calls.ask(member, 'POST', '/mall/user/deposit/add', form(inside))
    // The first fee is the one just charged. Each kind of administrator has to find it in his own
    // list, and the member charged can't cancel it to get out of paying.
    const [{ bill }] = deposits.fees
    const fees = await calls.ask<PageResult<object>>(member, 'GET', '/mall/user/deposits?pageSize=200')
    expect(fees.list).toContainEqual(expect.objectContaining({ billOrderId: bill.billOrderId, fee: 300 }))
    await calls.refused(inside, 'POST', '/mall/bill/cancel', { billOrderId: bill.billOrderId })
  }
  // He must have a business id as well, or the refusal could be due to the missing id and not to
  // the region.
  const outside = people.members.find(member => member.roleIds.businessId && !isInside(member))!
  await calls.refused(regional, 'POST', '/mall/user/deposit/add', form(outside))
  await calls.refused(regional, 'GET', `/mall/user/deposits?adminId=${outside.roleIds.businessId}`)
  await calls.refused(buyer, 'POST', '/mall/user/deposit/add', form(inside))
  // Who only buys keeps no deposit.
  await calls.refused(admin, 'POST', '/mall/user/deposit/add', { ...form(inside), adminId: buyer.id })
})

test('a fee is taken back by who has charged it, or by the platform', async () => {
  const { oversight, deposits, people, bills } = server.world
  const colleague = people.addMember('13800000099', '同事', ['regionAdmin'])
  const region = server.world.qualifications.registration(regional.id, 'regionAdmin')
  // Copies the registration under another member, so two administrators look after the same
  // region. This has to come before the next line, which looks for a member whom the colleague
  // oversees.
  server.world.qualifications.registrations.records.push({ ...region!, id: 1, memberId: colleague.id })
  const member = people.members.find(({ id }) => oversight.oversees(colleague, { memberId: id, role: 'business' }))!
  const adminId = member.roleIds.businessId!
  const form = { adminId, depositType: 5, deposit: '300', comment: '' }
  const charge = async (by?: Member) => {
    if (by) await calls.ask(by, 'POST', '/mall/user/deposit/add', form)
    else deposits.charge(form)
    return deposits.fees[0].bill.billOrderId
  }
  const read = async (reader: Member, billOrderId: number) =>
    (await calls.ask<PageResult<DepositFee>>(reader, 'GET', `/mall/user/deposits?adminId=${adminId}`)).list.find(
      fee => fee.billOrderId === billOrderId,
    )
  // Each row names who charged, who must not take the fee back, and who may. Sharing a region
  // isn't enough, and neither is being the one charged; the platform's side may also take back
  // fees charged by others or by nobody.
  for (const [author, others, taker] of [
    [regional, [colleague, member], regional],
    [regional, [colleague], marketing],
    [admin, [regional], marketing],
    [undefined, [regional], admin],
  ] as const) {
    const billOrderId = await charge(author)
    for (const other of others) {
      expect(await read(other, billOrderId)).toMatchObject({ isRevocable: false })
      await calls.refused(other, 'POST', '/mall/user/deposit/revoke', { billOrderId })
    }
    expect(await read(taker, billOrderId)).toMatchObject({ isRevocable: true })
    await calls.ask(taker, 'POST', '/mall/user/deposit/revoke', { billOrderId })
    expect(await read(member, billOrderId)).toMatchObject({ isRevocable: false, payStatusCh: '已撤回' })
    expect(() => bills.pay(billOrderId, member)).toThrow('已撤回')
  }
})
