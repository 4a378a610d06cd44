/*
 * Checks what moves money: bills, coupons, cards, withdrawals, invoices and the refusal of
 * impossible input. Requests go through send, which returns the whole answer with its code, so a
 * refusal can be examined like a success, while the coupon rules are tested on server.world
 * directly, where a refusal is thrown. Bills and coupon lines hold cents, whereas forms state
 * yuan. A server is created for each test, and many steps build on the ones before them, such as a
 * bill that must be paid before a second payment can fail.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createServer, type PlatformServer } from './app'
import { callsTo, type Calls } from './testing'
import type { Member } from './world/people'

let server: PlatformServer
let send: Calls['send']
let buyer: Member
let other: Member

beforeEach(() => {
  server = createServer()
  ;({ send } = callsTo(server))
  const { people } = server.world
  buyer = people.byPhone('13800000001')!
  other = people.byPhone('13800000002')!
})

test('a bill is paid once, by its payer only, and not after it was cancelled', async () => {
  // Raised by onPaid, so it shows how often a payment took effect and not merely how often a
  // request succeeded.
  let paid = 0
  const open = () => {
    const { bills } = server.world
    // The amount is in cents: 1250 is shown to the payer as '12.50'.
    const what = { amount: () => 1250, title: () => '测试', onPaid: () => paid++ }
    return bills.open({ memberId: buyer.id, type: 'V', ...what }).billOrderId
  }
  const bill = open()
  // Without a caller the answer is 401; another member can neither pay the bill nor ask for its
  // state. The counter is still 0 afterwards, so neither attempt set off onPaid.
  expect(await send(undefined, 'POST', `/pages/pay/bill?orderId=${bill}`)).toMatchObject({ code: 401 })
  expect(await send(other, 'POST', `/pages/pay/bill?orderId=${bill}`)).not.toMatchObject({ code: 200 })
  expect(await send(other, 'GET', `/mall/order/orderStatus?billOrderId=${bill}`)).not.toMatchObject({ code: 200 })
  expect(await send(buyer, 'GET', `/pages/pay/bill?orderId=${bill}`)).toMatchObject({ data: { totalAmount: '12.50' } })
  expect(paid).toBe(0)
  expect(await send(buyer, 'POST', `/pages/pay/bill?orderId=${bill}`)).toMatchObject({ data: { status: 'paid' } })
  expect(await send(buyer, 'POST', `/pages/pay/bill?orderId=${bill}`)).not.toMatchObject({ code: 200 })
  expect(paid).toBe(1)

  const cancelled = open()
  // The failed attempt has to leave the bill open, since the payer's own cancellation succeeds
  // right after it. The counter stays at 1 from the first bill.
  expect(await send(other, 'POST', '/mall/bill/cancel', { billOrderId: cancelled })).not.toMatchObject({ code: 200 })
  expect(await send(buyer, 'POST', '/mall/bill/cancel', { billOrderId: cancelled })).toMatchObject({ code: 200 })
  expect(await send(buyer, 'POST', `/pages/pay/bill?orderId=${cancelled}`)).not.toMatchObject({ code: 200 })
  expect(paid).toBe(1)
})

test('a coupon takes off what it says, once, by its holder only, and comes back when given back', () => {
  const { coupons } = server.world
  const admin = server.world.people.byPhone('13800000009')!
  // Stated in yuan: sales 100 becomes a threshold of 10000 cents, and discount 10 takes off 1000.
  const form = { name: '满100减10', type: 2, sales: 100, discount: 10, role: 'admin' } as const
  const issued = coupons.issue(admin, { ...form, availScope: '{"product":"7,8"}', validEndDate: '2099-01-01 00:00:00' })
  coupons.receive(buyer, issued.id)
  const [held] = coupons.heldOf(issued)
  const line = (productId: number, amount: number) => ({ productId, amount, ownerId: other.id })

  // 9999 misses the threshold by one cent. In the second case product 9 brings 50000 but lies
  // outside the scope, which leaves only the 5000 of product 7 to count.
  for (const [what, lines] of Object.entries({
    'below the threshold': [line(7, 9999)],
    'other goods': [line(7, 5000), line(9, 50000)],
  }))
    expect(() => coupons.use(buyer, [held.id], lines), what).toThrow('不可用')
  const enough = [line(7, 5000), line(8, 5000)]
  expect(() => coupons.use(other, [held.id], enough)).toThrow('不可用')
  // The id is given twice, yet 1000 comes off and not 2000: a duplicate counts as one coupon.
  expect(coupons.use(buyer, [held.id, held.id], enough)).toBe(1000)
  expect(() => coupons.use(buyer, [held.id], enough)).toThrow('不可用')
  coupons.giveBack([held.id])
  expect(coupons.usable(buyer, enough)).toContain(held)
})

test("a shop's coupon is good in its owner's shops only, and waits for an audit", () => {
  const { coupons, people, shops } = server.world
  const owner = people.byPhone('13800000006')!
  // Has to keep at least one shop, so that the refusal below is about whose shop it is and not
  // about a member without any.
  const foreign = people.members.find(({ id }) => id !== owner.id && shops.of(id).length)!
  const form = { name: '店铺券', type: 1, discount: 5, role: 'business', availScope: '{"product":"All"}' } as const
  const issued = coupons.issue(owner, { ...form, validEndDate: '2099-01-01 00:00:00' })
  // The same call succeeds once the COUPON desk has passed the coupon.
  expect(() => coupons.receive(buyer, issued.id)).toThrow()
  server.world.desks.get('COUPON')!.verdict!.decide(issued.id, true, '')
  coupons.receive(buyer, issued.id)
  const [held] = coupons.heldOf(issued)
  expect(() => coupons.use(buyer, [held.id], [{ amount: 900, ownerId: foreign.id }])).toThrow('不可用')
  // The 500 cents are spread over the owner's two lines of 400, which gives 250 each, while the
  // other shop's line gets 0.
  const lines = [foreign, owner, owner].map(({ id }) => ({ amount: 400, ownerId: id }))
  expect(coupons.discount(buyer, [held.id], lines)).toEqual([0, 250, 250])
  // Two of them take off more than the shop's goods cost: no other shop pays for that.
  coupons.receive(buyer, issued.id)
  const both = coupons.heldOf(issued).map(({ id }) => id)
  expect(() => coupons.discount(buyer, both, lines)).toThrow('请少选一张')
  // Two coupons are worth 1000 against 800 of the owner's goods. With the foreign line in the bill
  // that is refused; without it each line is capped at its price of 400.
  expect(coupons.discount(buyer, both, lines.slice(1))).toEqual([400, 400])
  // A single coupon is capped as well: 500 off goods for 300 takes off 300, so the price does not
  // fall below zero.
  expect(coupons.use(buyer, [held.id], [{ amount: 300, ownerId: owner.id }])).toBe(300)
})

test('a discount that its promoter has switched off stays off when he changes it', () => {
  const { coupons, people } = server.world
  const promoter = people.byPhone('13800000003')!
  const form = { name: '让利', discount: 8, role: 'seller', validEndDate: '2099-01-01 00:00:00' } as const
  const issued = coupons.issue(promoter, form)
  expect(coupons.isOpen(issued)).toBe(true)
  // Setting userStatus to true is what switches the discount off here.
  issued.userStatus = true
  // The id makes this a change of the discount already issued. The change must not clear
  // userStatus, or the discount would open again behind its promoter's back.
  coupons.issue(promoter, { ...form, id: issued.id, discount: 7 })
  expect(coupons.isOpen(issued)).toBe(false)
})

test('a paid card makes its buyer a member, and a second one lasts a year longer', async () => {
  const { data: offer } = await send(buyer, 'GET', '/mall/user/vip/skus')
  const form = { skuId: offer.skus[0].skuId, region: '430102', position: '430102' }
  const ends: string[] = []
  // In the first round ends is empty, so merely applying must not have made him a member. In the
  // second he already is one through the first card.
  for (const _ of [1, 2]) {
    const { data: bill } = await send(buyer, 'POST', '/mall/user/apply/vip', form)
    expect(buyer.roles.includes('vip')).toBe(ends.length > 0)
    await send(buyer, 'POST', `/pages/pay/bill?orderId=${bill}`)
    ends.push((await send(buyer, 'GET', '/mall/user/vip/skus')).data.openVip[0].expireTime)
  }
  // Compares only the leading four characters, the year: an end in 2031 after one in 2030 gives 1.
  expect(Number(ends[1].slice(0, 4)) - Number(ends[0].slice(0, 4))).toBe(1)
})

test('a withdrawal names what is missing, takes what is earned once, and a bill is shared without losing a cent', async () => {
  const { people, ledger, bills, orders } = server.world
  const seller = people.byPhone('13800000006')!
  const account = server.world.qualifications.accountOf(seller.id)!
  // The account has to pass first, so that the signing, set to -1 on the next line, is the one
  // thing left to name.
  account.verifyStatus = 1
  seller.signStatus = -1
  const refusal = await send(seller, 'POST', '/mall/user/profit/add', { bankId: account.id })
  expect(refusal.data).toEqual([{ key: 'LABOR' }])
  seller.signStatus = 1
  const identity = server.world.qualifications.identityOf(seller.id)!
  for (const [record, name] of [
    [account, '结算账户'],
    [identity, '实名信息'],
  ] as const) {
    // Puts one record at a time to 2, which is waiting, and back to 1 at the end of the round, so
    // each message can name just that one.
    record.verifyStatus = 2
    // False only in the round for the identity, so that in the round for the account nothing else
    // stands in the way.
    seller.realIdentify = record !== identity
    const waiting = await send(seller, 'POST', '/mall/user/profit/add', { bankId: account.id })
    expect(waiting.message).toBe(`${name}正在审核，通过后就能提现`)
    record.verifyStatus = 1
  }
  // The identity round left this false, and the withdrawal below has to succeed.
  seller.realIdentify = true
  // Read before the withdrawal, because afterwards nothing is left to apply for. The newest entry
  // of the history must show the same sum.
  const { applyMount } = (await send(seller, 'GET', '/mall/user/profit')).data
  expect(applyMount).toBeGreaterThan(0)
  expect(await send(seller, 'POST', '/mall/user/profit/add', { bankId: account.id })).toMatchObject({ data: 1 })
  expect((await send(seller, 'GET', '/mall/user/profit/history')).data.list[0].profit).toBe(applyMount)
  expect((await send(seller, 'GET', '/mall/user/profit')).data.applyMount).toBe(0)

  // Takes a paid bill without refunded lines, so that no refund enters the sum. The shares must
  // add up to the bill exactly, whatever rounding the division needs.
  const { bill } = orders.all.find(({ bill, lines }) => bill.status === 'paid' && lines.every(line => !line.refunded))!
  const shares = ledger.entries.filter(({ billOrderId }) => billOrderId === bill.billOrderId)
  expect(shares.reduce((sum, { amount }) => sum + amount, 0)).toBe(bills.byId(bill.billOrderId).amount)
})

test('an invoice is applied for once, issued by the seller only, and can be applied for again once withdrawn', async () => {
  const { orders, invoices, people } = server.world
  // An order that already had an invoice would make the first application fail, so one in status 3
  // without any is picked.
  const order = orders.all.find(one => one.memberId === buyer.id && one.status === 3 && !one.invoiceId)!
  const form = { orderId: order.id, orderSn: order.sn, billId: invoices.of(buyer)[0].billId }
  const apply = () => send(buyer, 'PUT', '/mall/order/apply/bill', form)
  const { data: first } = await apply()
  expect(await apply()).not.toMatchObject({ code: 200 })
  // The answer to an application is its id. Withdrawing it frees the order, and the next
  // application gets an id of its own, which the calls below use.
  expect(await send(buyer, 'PUT', `/mall/order/apply/bill/del/${first}`)).toMatchObject({ code: 200 })
  const { data: second } = await apply()
  // Sends as the given member: the buyer is refused although the application is his, while the
  // keeper of the order's shop succeeds.
  const issue = (member?: Member) =>
    send(member, 'POST', `/mall/order/apply/bill/update/${second}`, { billContent: '/pictures/invoice.webp' })
  expect(await issue(buyer)).not.toMatchObject({ code: 200 })
  const shop = people.byId(order.shop.memberId)
  expect(await issue(shop)).toMatchObject({ code: 200 })
  // Another phone of the shop still shows it as waiting.
  const late = { billContent: '/pictures/other.webp', billStatus: 2 }
  // A late answer must change nothing, so the buyer still finds status 1 and the first picture.
  expect((await send(shop, 'POST', `/mall/order/apply/bill/update/${second}`, late)).message).toContain('已开具')
  expect((await send(buyer, 'GET', `/mall/order/apply/bill/detail/${second}`)).data).toMatchObject({
    billStatus: 1,
    billContent: '/pictures/invoice.webp',
  })
})

test('amounts that nobody means, regions that are none and texts that cannot be read are refused with a reason', async () => {
  // Keeps what the refusals may log out of the test output until the spy is restored at the end.
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { people, services } = server.world
  const [admin, workman, seller, promoter] = ['09', '04', '06', '03'].map(end => people.byPhone(`138000000${end}`)!)
  const { serviceId } = services.all().find(({ memberId }) => memberId === workman.id)!
  const address = { name: '小雨', phone: buyer.phone, detailAddress: '八一路1号', region: '430102' }
  const freight = { name: '加价', regions: '430102', fee: 5 }
  const transfer = { fee: 100, role: 'business', waterNo: '1', time: '2025-01-01', proofPic: '/a.webp' }
  const fee = { adminId: seller.roleIds.businessId, depositType: 1, deposit: 100 }
  const need = { orderType: 3, serveType: 26, needsTitle: '大扫除', regionCode: 430102, contactPhone: buyer.phone }
  const wanted = { ...need, name: '小雨', validDate: '2099-01-01', orderFee: 100 }
  const coupon = {
    name: '券',
    type: 1,
    discount: 5,
    role: 'admin',
    validEndDate: '2099-01-01',
    availScope: '{"product":"All"}',
  }
  // Bad for each amount they are tried on, from one cent above a million to texts. Single cases
  // add their own: a deposit refuses 12.5, although 9.9 is a good price for a service.
  const tooMuch = [1e300, 1_000_000.01, -1, '1e3', 'x', '']
  // The first two are codes above the level of a district such as 430102. The word constructor is
  // a key that plain objects inherit, so a careless lookup would find something under it.
  const noDistrict = ['430100', '430000', 'constructor', '']
  // Each case holds the caller, the path, a form that is good as it stands and, for single fields,
  // the values that spoil it.
  const cases: [Member, string, object, wrong: Record<string, unknown[]>][] = [
    [buyer, 'user/address/add', address, { region: noDistrict }],
    [seller, 'product/shop/add/freight', freight, { regions: noDistrict, fee: tooMuch }],
    [workman, 'service/publish/sku', { serviceId, skuData: '一次', price: 9.9 }, { price: tooMuch }],
    [seller, 'bill/manual/deposit', transfer, { fee: tooMuch }],
    [admin, 'user/deposit/add', fee, { deposit: [...tooMuch, 0, 12.5] }],
    [buyer, 'artisan/needs/publish', wanted, { orderFee: tooMuch, regionCode: noDistrict }],
    [admin, 'service/add/coupon', coupon, { discount: [...tooMuch, 0, 4.5], validStartDate: ['x'] }],
    [admin, 'service/add/coupon', coupon, { availScope: ['{', '{}', '{"product":""}'], role: ['member', 'vip'] }],
    [admin, 'service/add/coupon', coupon, { getLimit: [-3, 1.5], amountLimit: [-1, 'x'] }],
    [promoter, 'service/add/coupon', { ...coupon, role: 'seller', discount: 8.5 }, { discount: [0, 10, 0.55] }],
  ]
  const post = (member: Member, path: string, body: object) => send(member, 'POST', `/mall/${path}`, body)
  for (const [member, path, right, wrong] of cases) {
    for (const [key, values] of Object.entries(wrong))
      for (const value of values) {
        const { code, message } = await post(member, path, { ...right, [key]: value })
        // Path, field and value stand on both sides so that a failure shows which case it belongs
        // to. The message must not fall back on 开小差 but give a reason.
        expect([path, key, value, code === 200, message]).toEqual([
          path,
          key,
          value,
          false,
          expect.not.stringContaining('开小差'),
        ])
      }
    // Sent after the spoilt ones, the untouched form has to pass, which shows that the replaced
    // value was what got them refused.
    expect(await post(member, path, right), path).toMatchObject({ code: 200 })
  }
  // The text 'null' is valid JSON and is refused all the same, while '{}' passes, so being
  // parsable is not enough for remarks.
  const offer = { orderId: server.world.serviceOrders.all()[0].orderId, offerPrice: 80 }
  for (const more of [{ remarks: '没有格式' }, { remarks: 'null' }, { offerPrice: 1e9 }])
    expect((await post(workman, 'artisan/needs/offerPrice', { ...offer, ...more })).message).toMatch(/格式|100万/)
  expect(await post(workman, 'artisan/needs/offerPrice', { ...offer, remarks: '{}' })).toMatchObject({ data: 1 })
  log.mockRestore()
})
