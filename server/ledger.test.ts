/*
 * Follows the money a seller earns through its stations: counted when the order is paid, waiting
 * once the goods are received, open when it is posted out, under way while an application runs,
 * and paid after the transfer is confirmed. Steps of orders and returns are taken directly on
 * `server.world`, steps of money mostly by calls to the platform, so that permissions and refusals
 * are tested as well. `sums` reads all figures in cents and is taken before and after a step,
 * since the samples already hold earnings and only differences can be foretold. Each test gets a
 * server of its own.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { ProfitBoard } from '../src/types/boards'
import {
  PayoutStatus,
  type BillWaterGroup,
  type CashDeskTile,
  type ProfitApply,
  type ProfitGroupRow,
} from '../src/types/finance'
import { VerifyStatus } from '../src/types/options'
import type { PageResult } from '../src/types/request'
import { createServer, type PlatformServer } from './app'
import { callsTo, type Calls } from './testing'
import type { Order } from './world/orderSteps'
import type { Member } from './world/people'

let server: PlatformServer
let calls: Calls
/**
 * The cast of an empty list only gives the five names their type; they are undefined until
 * `beforeEach` has looked the members up, so nothing outside a test or a helper may read them.
 */
let [buyer, brand, admin, marketAdmin, regionAdmin] = [] as Member[]

// Tests change accounts, entries and even `buyer` itself, so server and members are made anew for
// each one. The order of the phone endings has to match the order of the names on the left.
beforeEach(() => {
  server = createServer()
  calls = callsTo(server)
  ;[buyer, brand, admin, marketAdmin, regionAdmin] = ['01', '06', '09', '10', '08'].map(end =>
    server.world.people.byPhone(`138000000${end}`)!,
  )
})

/** A paid order of one shop, with freight. */
function buy(seller: Member, quantity = 1): Order {
  const { goods, orders, bills } = server.world
  // The stock must exceed the quantity, not just equal it, so one piece at least is left after the
  // purchase. If no goods of the seller qualify, `one` is undefined and the next line throws.
  const [one] = goods.forSale().filter(({ shop, skus }) => shop.memberId === seller.id && skus[0].stock > quantity)
  // Goods of a single seller are placed, so the one order wanted is the first of `placed`.
  const { bill, placed } = orders.place(buyer, [{ goods: one, sku: one.skus[0], quantity }], buyer.addresses[0])
  bills.pay(bill.billOrderId, buyer)
  return placed[0]
}
/**
 * Sends all lines in one shipment and confirms their receipt. Afterwards the earnings of the order
 * stand in `waiting`, from where they can be posted out.
 */
function receive(order: Order) {
  const { orders } = server.world
  const lineIds = order.lines.map(({ id }) => id)
  orders.ship(order, lineIds, { type: 1, deliveryCompany: '顺丰速运', deliverySn: 'SF1' })
  orders.receive(order)
}
/**
 * Returns the first line only. The first agreement names the address the goods go back to; an
 * order that has parcels takes a second one, without an address, before the refund is through.
 */
function giveBack(order: Order) {
  const { orders, afterSales } = server.world
  const application = orders.fileAfterSale(order, order.lines[0], '质量问题', '')
  afterSales.agree(application, brand.addresses[0])
  if (order.parcels.length) afterSales.agree(application)
}
/**
 * Rounding is needed because yuan are fractions: 0.29 * 100 gives 28.999999999999996, which has to
 * count as 29. Whole cents can then be added and compared exactly.
 */
const cents = (yuan: number) => Math.round(yuan * 100)

/** What each place tells of a member: his board, and the rows of the desk. */
async function sums(member: Member) {
  const { allMount, applyMount, historyMount } = await calls.ask<ProfitBoard>(member, 'GET', '/mall/user/profit')
  // The desk is read as `marketAdmin`, whoever the member is. Somebody without a row counts as 0,
  // and the large page is there so that his row is not missed on a later one.
  const rowOf = async (path: string) => {
    const { list } = await calls.ask<PageResult<ProfitGroupRow>>(marketAdmin, 'GET', `${path}?pageSize=200`)
    return cents(list.find(({ memberId }) => memberId === member.id)?.profit ?? 0)
  }
  // These checks run on every call of `sums`, so each step of a test also proves that the member's
  // own board and the desk agree.
  expect(await rowOf('/mall/bill/water/user/group')).toBe(cents(allMount))
  expect(await rowOf('/mall/bill/profit/group')).toBe(cents(applyMount))
  expect(await rowOf('/mall/bill/profit/history/group')).toBe(cents(historyMount))
  // `waiting` comes from the desk alone, as the board is not asked for it here.
  return {
    all: cents(allMount),
    open: cents(applyMount),
    paid: cents(historyMount),
    waiting: await rowOf('/mall/bill/profit/order/group'),
  }
}
const desk = '/mall/bill/profit'
const applications = async (member: Member) =>
  (await calls.ask<PageResult<ProfitApply>>(member, 'GET', '/mall/user/profit/history')).list
/** Applies for all that can be withdrawn; answers what administrators name the application by. */
async function withdraw(member: Member, bankId = server.world.qualifications.accountOf(member.id)!.id) {
  // No `profit` is sent along, so there is no expected sum to compare and the whole open amount is
  // applied for.
  await calls.ask(member, 'POST', '/mall/user/profit/add', { bankId })
  // Relies on the newest application being the first of the list.
  const [{ id, payStatus, verifyStatus }] = await applications(member)
  expect({ payStatus, verifyStatus }).toEqual({
    payStatus: PayoutStatus.PAYOUT_WAITING,
    verifyStatus: VerifyStatus.VERIFY_PENDING,
  })
  return { memberId: member.id, profitId: id }
}

// Walks the whole way once, and tries each step too early or twice to see it refused. Since the
// sums are compared exactly, a refused call that moved money after all would show in the next
// figures.
test('earnings go from the paid order to the confirmed transfer, and every figure tells where they are', async () => {
  const before = await sums(brand)
  const order = buy(brand)
  const [{ id: orderItemId, pay }] = order.lines
  // Five percent are kept back from the price of the goods, rounded to a cent: of 9999 the fee is
  // 499.95, so 500, and the share 9499. Freight goes to the seller without a deduction.
  const share = pay - Math.round(pay * 0.05)
  const { freight } = order
  // Payment alone raises `all` and nothing else; `toEqual` also holds the other three figures to
  // their old values.
  expect(await sums(brand)).toEqual({ ...before, all: before.all + share + freight })
  receive(order)
  // Receipt is what lets the earnings wait at the desk; they are not open to withdrawal yet.
  const waiting = before.waiting + share + freight
  expect(await sums(brand)).toMatchObject({ open: before.open, waiting })

  // Only the line of goods is named, not the freight. That is why `waiting` falls by `share` below
  // and the freight stays in it.
  const items = [{ orderType: 'D', orderItemId }]
  const out = { memberId: brand.id, profitOrders: items }
  // Two wrong requests come first: one names the seller as the administrator although `admin`
  // sends it, the other names the buyer as owner of the seller's line.
  await calls.refused(admin, 'POST', `${desk}/order/out`, { ...out, adminId: brand.id })
  await calls.refused(admin, 'POST', `${desk}/order/out`, { ...out, memberId: buyer.id })
  await calls.ask(admin, 'POST', `${desk}/order/out`, out)
  // The same line can't be posted out a second time, or the share would be open twice.
  await calls.refused(admin, 'POST', `${desk}/order/out`, out)
  const open = before.open + share
  expect(await sums(brand)).toMatchObject({ open, waiting: waiting - share })

  // More may have been posted out since he has read the sum.
  const stale = { bankId: server.world.qualifications.accountOf(brand.id)!.id, profit: (open - 1) / 100 }
  // The sum sent is one cent below what is open, and even that is enough for a refusal: a sum that
  // is given has to match exactly.
  expect(await calls.refused(brand, 'POST', '/mall/user/profit/add', stale)).toContain('已有变化')
  const application = await withdraw(brand)
  // While the application runs its money is in neither figure: no longer open, so it can't be
  // applied for again, and not paid before the transfer is confirmed.
  expect(await sums(brand)).toMatchObject({ open: 0, paid: before.paid })
  await calls.refused(brand, 'POST', '/mall/user/profit/add', { bankId: 1 })
  // The order is fixed: an audit before the payment is refused, and so is a second payment or a
  // second audit. Only the confirmed audit moves the sum into `paid`.
  await calls.refused(admin, 'POST', `${desk}/audit`, application)
  await calls.ask(admin, 'POST', '/mall/rezo/pay', application)
  await calls.refused(admin, 'POST', '/mall/rezo/pay', application)
  await calls.ask(admin, 'POST', `${desk}/audit`, application)
  await calls.refused(admin, 'POST', `${desk}/audit`, application)
  expect(await sums(brand)).toMatchObject({ open: 0, paid: before.paid + open })

  // The goods come back: what was paid for them is owed, as nothing is left that could be called back.
  const { withdrawals } = server.world
  // Settles what the samples and this test have left unsettled. `filter` builds a list of its own,
  // so settling may change `all` meanwhile; `isUnsettled` is handed over detached and has to work
  // without being called on `withdrawals`.
  for (const one of withdrawals.all.filter(withdrawals.isUnsettled)) withdrawals.settle(one)
  giveBack(order)
  // The open sum may fall below zero: it was 0, so a returned share of 9500 leaves -9500. What was
  // paid stays paid, and the freight remains earned, as only the line was given back.
  expect(await sums(brand)).toMatchObject({ open: -share, paid: before.paid + open, all: before.all + freight })
  const { id: bankId } = server.world.qualifications.accountOf(brand.id)!
  // The account is the one that was paid to before; with a debt instead of earnings there is
  // nothing to apply for.
  await calls.refused(brand, 'POST', '/mall/user/profit/add', { bankId })
})

test('a refund before the money was posted out leaves nothing of it', async () => {
  const before = await sums(brand)
  const order = buy(brand)
  receive(order)
  giveBack(order)
  // All four figures are compared: the share has to vanish from `waiting` and from `all`, and must
  // not turn up as a debt in `open`.
  expect(await sums(brand)).toEqual(before)
})

test('the money for goods waits while their return is undecided, wherever it is', async () => {
  const { orders, afterSales } = server.world
  const order = buy(brand)
  receive(order)
  const [line] = order.lines
  const share = line.pay - Math.round(line.pay * 0.05)
  // Measured after receipt, so `before.waiting` already includes the share and filing the return
  // has to lower it.
  const before = await sums(brand)
  const application = orders.fileAfterSale(order, line, '质量问题', '')
  // The share is held back, not lost: `all` stays as it was while nobody has decided.
  expect(await sums(brand)).toEqual({ ...before, waiting: before.waiting - share })
  const out = { memberId: brand.id, profitOrders: [{ orderType: 'D', orderItemId: line.id }] }
  // The same request is refused now and accepted after the rejection, so only the undecided return
  // stood in its way.
  await calls.refused(admin, 'POST', `${desk}/order/out`, out)
  afterSales.reject(application, '已拆封')
  await calls.ask(admin, 'POST', `${desk}/order/out`, out)
  expect(await sums(brand)).toMatchObject({ open: before.open + share })

  // Posted out and not withdrawn yet, it waits once more, and is there to be given back.
  afterSales.appeal(application, '没有拆封', '')
  // The appeal reopens the case and takes the share out of the open sum again, so it can't be
  // withdrawn in the meantime.
  expect(await sums(brand)).toMatchObject({ open: before.open })
  orders.rule(application, admin, '支持退款', true)
  // The ruling for the buyer moves no money by itself; `all` falls only after the agreement that
  // follows.
  expect(await sums(brand)).toMatchObject({ open: before.open })
  afterSales.agree(line.application!)
  expect(await sums(brand)).toMatchObject({ open: before.open, all: before.all - share })
  // The buyer gets the full price back, while the seller's total falls by his share alone: for
  // 10000 paid, 10000 are refunded and 9500 leave the earnings.
  expect(server.world.refunds.all[0]).toMatchObject({ status: 'SUCCESS', amount: line.pay })
})

test('a payment that fails gives the money back, and leaves the desk', async () => {
  const { open } = await sums(brand)
  const application = await withdraw(brand)
  const account = server.world.qualifications.accountOf(brand.id)!
  // Set only after the application was made, so that applying succeeds and the failure comes up at
  // the payment.
  account.verifyStatus = 2
  expect((await calls.send(admin, 'POST', '/mall/rezo/pay', application)).message).toContain('付款失败')
  // The whole sum is open again, as if nothing had been applied for, and the failed application
  // can no longer be confirmed.
  expect(await sums(brand)).toMatchObject({ open })
  await calls.refused(admin, 'POST', `${desk}/audit`, application)
  const failed = (await applications(brand)).find(({ id }) => id === application.profitId)
  expect(failed).toMatchObject({
    payStatus: PayoutStatus.PAYOUT_FAILED,
    verifyStatus: VerifyStatus.VERIFY_FAILED,
    response: expect.stringContaining('失败'),
  })
})

// An account keeps the number that passed last beside a correction that waits or was refused. The
// test checks which of the two is shown, paid to, and used after each decision.
test('while a corrected account waits nothing is withdrawn; once it is refused, what had passed is paid', async () => {
  const { codes, qualifications } = server.world
  // Replaces the picture check by nothing, so the corrections below need no code from a picture.
  // It belongs to this test's server and is gone with it.
  vi.spyOn(codes, 'checkPicture').mockImplementation(() => {})
  const account = qualifications.accountOf(brand.id)!
  // The number is taken out now, as `account` is the live record and changes with the corrections;
  // `revision` is read from it later for the same reason.
  const { id: bankId, bankNo } = account
  const correct = (wrong: string) =>
    calls.ask(marketAdmin, 'POST', '/mall/user/apply/bank', { ...account, bankId, bankNo: wrong })
  // `admin` decides on what `marketAdmin` has corrected, since nobody may pass his own correction.
  const decide = (agree: number) =>
    calls.ask(admin, 'POST', '/mall/user/audit', { type: 'BANK', orderId: bankId, agree, remarks: '卡号有误' })
  const payTo = async () => (await calls.ask<{ bankNo: string }[]>(brand, 'GET', '/mall/user/banks'))[0].bankNo

  await correct('6222')
  expect(await calls.refused(brand, 'POST', '/mall/user/profit/add', { bankId })).toContain('正在审核')
  await decide(0)
  // The page for mending the account shows the refused number with its reason, while the list of
  // accounts below still gives the number that is paid to.
  expect(await calls.ask(brand, 'GET', `/mall/user/bank/info?bankId=${bankId}`)).toMatchObject({
    bankNo: '6222',
    rejectDescribe: '卡号有误',
  })
  expect(await payTo()).toBe(bankNo)
  const application = await withdraw(brand)
  await calls.ask(admin, 'POST', '/mall/rezo/pay', application)
  expect((await applications(brand))[0]).toMatchObject({ payStatus: PayoutStatus.PAYOUT_SETTLED, bankInfo: { bankNo } })

  // What has been replaced by a number that passed doesn't come back with that one's refusal.
  await correct('6223')
  await decide(1)
  expect(await payTo()).toBe('6223')
  // Read after the second correction has passed, so the refusal below is aimed at the state the
  // account has now.
  const { revision } = account
  await calls.ask(admin, 'POST', '/mall/user/audit', {
    type: 'BANK',
    orderId: bankId,
    agree: 0,
    remarks: '冒用',
    revision,
  })
  // After 6223 has passed, the older number is no fallback any more. Refusing 6223 leaves no
  // number to pay to, so the member has to complete his account first.
  expect(await calls.refused(brand, 'POST', '/mall/user/profit/add', { bankId })).toContain('完善提现资料')
})

test('a corrected account is left to one who can pass it: another administrator corrects nothing beside', async () => {
  const { codes, qualifications } = server.world
  vi.spyOn(codes, 'checkPicture').mockImplementation(() => {})
  const account = qualifications.accountOf(brand.id)!
  const { id } = account
  // Both helpers return the arguments of a call instead of making it, so the same request can be
  // spread into `ask` or `refused`. `as const` keeps them tuples, which the spread needs for its
  // types.
  const correct = (editor: Member, change: object) =>
    [editor, 'POST', '/mall/user/apply/bank', { ...account, bankId: id, ...change }] as const
  const pass = (member: Member) =>
    [member, 'POST', '/mall/user/audit', { type: 'BANK', orderId: id, agree: 1 }] as const
  await calls.ask(...correct(marketAdmin, { bankNo: '6221' }))
  // Had `admin` a part in the waiting correction, he couldn't pass it any more. He is kept out,
  // and reads in `isReserved` why.
  expect(await calls.refused(...correct(admin, { bankTel: '13812345678' }))).toContain('其他管理员')
  const read = { isReserved: true, bankNo: '6221' }
  expect(await calls.ask(admin, 'GET', `/mall/user/bank/info?bankId=${id}`)).toMatchObject(read)
  // Whoever made the correction may go on changing it, but that doesn't allow him to pass it.
  await calls.ask(...correct(marketAdmin, { bankNo: '6222' }))
  expect(await calls.refused(...pass(marketAdmin))).toContain('其他管理员')
  await calls.ask(...pass(admin))
  expect(account).toMatchObject({ bankNo: '6222', verifyStatus: 1 })
  // Once it has passed, the account is free for corrections by others again.
  await calls.ask(...correct(admin, { bankTel: '13812345678' }))
})

test('others see and move no earnings but the administrators of the platform, and these pay nothing to themselves', async () => {
  const { qualifications, ledger } = server.world
  for (const path of [
    `/mall/user/profit?memberId=${brand.id}`,
    `/mall/user/profit/item?memberId=${brand.id}`,
    `/mall/bill/water/list?memberId=${brand.id}`,
    `${desk}/order?memberId=${brand.id}`,
    `${desk}/history`,
    `${desk}/statistics`,
    `${desk}/group`,
    '/mall/bill/water/user/group',
    '/mall/bill/sign/users',
  ]) {
    // The same path is then asked for by `marketAdmin`: a mistyped one would fail there and not be
    // taken for a proper refusal.
    for (const member of [buyer, regionAdmin]) await calls.refused(member, 'GET', path)
    await calls.ask(marketAdmin, 'GET', path)
  }
  const application = await withdraw(brand)
  for (const path of ['/mall/rezo/pay', `${desk}/audit`]) await calls.refused(regionAdmin, 'POST', path, application)

  // An empty list of lines posts out everything that waits for the member, which the empty result
  // two lines down confirms.
  const own = { memberId: admin.id, profitOrders: [] }
  await calls.ask(admin, 'POST', `${desk}/order/out`, own)
  expect(ledger.in('waiting', admin)).toEqual([])
  // Gives the administrator an account by copying the seller's, as he needs one to apply for a
  // payout at all.
  const account = { ...qualifications.accountOf(brand.id)!, id: 1, memberId: admin.id }
  qualifications.accounts.records.push(account)
  const payout = await withdraw(admin, account.id)
  // Only the payment is barred to the one who receives it. After a colleague has paid, he may
  // confirm the transfer himself.
  await calls.refused(admin, 'POST', '/mall/rezo/pay', payout)
  await calls.ask(marketAdmin, 'POST', '/mall/rezo/pay', payout)
  await calls.ask(admin, 'POST', `${desk}/audit`, payout)
})

test('the samples show every state of an application, of companies and of persons', () => {
  // Each sample becomes account type, pay state and verify state in one text, such as "2 3 0".
  // Eight combinations must be there; further ones do no harm.
  const shown = server.world.withdrawals.all.map(({ account, payStatus, verifyStatus }) =>
    [account.type, payStatus, verifyStatus].join(' '),
  )
  for (const type of [1, 2])
    expect(shown).toEqual(expect.arrayContaining(['1 2', '2 2', '3 0', '1 1'].map(state => `${type} ${state}`)))
})

test('the tiles of the desk add up what their lists hold, and a page of entries can end within a day', async () => {
  const { data: tiles } = await calls.ask<{ data: CashDeskTile[] }>(admin, 'GET', `${desk}/statistics`)
  // Each path ends in "?" or "&", so the page size can be appended as it is. The keys are those of
  // the tiles.
  const lists = {
    total: `${desk}/history/group?`,
    wait: `${desk}/group?`,
    verify: `${desk}/history?verifyStatus=2&`,
    order: `${desk}/order/group?`,
  }
  for (const [key, path] of Object.entries(lists)) {
    const { list, total } = await calls.ask<PageResult<ProfitGroupRow>>(admin, 'GET', `${path}pageSize=200`)
    // Added in cents and divided once at the end, so the sum doesn't drift from the tile's value.
    // It covers one page of 200, so the lists must not grow beyond that.
    const profit = list.reduce((sum, row) => sum + cents(row.profit), 0) / 100
    expect(tiles.find(tile => tile.key === key)!.value, key).toMatchObject({ count: total, profit })
    expect(total, key).toBeGreaterThan(10)
  }

  const pages = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10].map(pageNum =>
    calls.ask<PageResult<BillWaterGroup>>(brand, 'GET', `/mall/bill/water/list?pageNum=${pageNum}&pageSize=20`),
  )
  const days = (await Promise.all(pages)).map(({ list }) => list.map(({ time }) => time))
  // A day is split when the last group of one page and the first group of the next have the same
  // `time`. The last page has no successor, hence the `?.`.
  expect(days.some((page, index) => page.at(-1) === days[index + 1]?.[0])).toBe(true)
})

test('nobody closes his account while an order is under way or money waits for him; a membership keeps nobody', async () => {
  const { people, memberships, bills, ledger } = server.world
  const leave = (member: Member) => [member, 'POST', '/mall/login/destroyed'] as const
  const { addresses } = buyer
  // `buy` orders for whoever `buyer` is, so the variable itself is replaced by a new member who
  // has no older orders. He needs an address and takes over one, without its id so that it is
  // saved as new.
  buyer = people.register('13911112222', '')
  people.saveAddress(buyer, { ...addresses[0], addressId: undefined })
  const card = { skuId: memberships.cards[0].skuId, region: '430102', position: '430102' }
  // A paid membership is in place before anything else, so the closing at the end proves that it
  // holds nobody back.
  bills.pay(memberships.apply(buyer, card).billOrderId, buyer)
  // Marks all earlier earnings of the seller as paid, so the amount in his refusal comes from this
  // one order.
  for (const entry of ledger.of(brand)) entry.place = 'paid'

  const order = buy(brand)
  expect(await calls.refused(...leave(buyer))).toBe('暂时不能注销：您有1笔商品订单未完成')
  receive(order)
  // `order.pay` includes the freight, which bears no fee: of 11000 with 1000 freight, 10000 are
  // goods, 500 are kept back, and 10500 are earned.
  const goods = order.pay - order.freight
  const earned = goods - Math.round(goods * 0.05) + order.freight
  expect(await calls.refused(...leave(brand))).toContain(`￥${(earned / 100).toFixed(2)}收益未提现到账`)
  await calls.ask(...leave(buyer))
  expect(people.members).not.toContain(buyer)
})
