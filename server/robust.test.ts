/** What no operation may do, whatever it is asked. */
import { beforeEach, expect, test, vi } from 'vitest'
import { AfterSaleStatus } from '../src/types/afterSales'
import type { Conversation } from '../src/types/messages'
import type { PageResult } from '../src/types/request'
import type { UserCount } from '../src/types/user'
import { createServer, type PlatformServer } from './app'
import { routes } from './routes'
import { callsTo, type Calls } from './testing'
import type { Member } from './world/people'
import { asPerson } from './world/roles'
import { isSampleAccount } from './world/peopleSamples'

/**
 * Filled anew before each test, so a test may empty goods or remove people without spoiling the
 * next one. The helpers look at `server` when they are called, not when they are defined.
 */
let server: PlatformServer
let send: Calls['send']
let ask: Calls['ask']
let refused: Calls['refused']
/**
 * The last two digits complete a phone number: `account('01')` is the member with 13800000001. The
 * `!` is for the type checker alone; an end that nobody has gives undefined.
 */
const account = (end: string) => server.world.people.byPhone(`138000000${end}`)!

beforeEach(() => {
  server = createServer()
  ;({ send, ask, refused } = callsTo(server))
})

/**
 * Reads the operations from the routing table itself, so that a new route is tried without a
 * change here. The key 'GET /mall/checkcode' becomes the pair of 'GET' and '/mall/checkcode';
 * placeholders such as `:id` are still in the path.
 */
const operations = (isMeant: (method: string, path: string) => boolean) =>
  Object.keys(routes)
    .map(key => key.split(' ') as [string, string])
    .filter(([method, path]) => isMeant(method, path))

test('no list breaks when the partner of a record is gone', { timeout: 60_000 }, async () => {
  // Paths with a placeholder are left out, since they need an id, and so are those that end in
  // `region`.
  const lists = operations((method, path) => method === 'GET' && !/:|region$/.test(path))
  // Notes the code of each list under account and path. The codes themselves are not judged: a
  // list that refuses an account may go on refusing, as long as the answer is the same after the
  // removals.
  const answers = async () => {
    const codes: Record<string, number> = {}
    for (const [end, role] of [
      ['11', ''],
      ['08', 'admin'],
      ['10', 'admin'],
    ])
      for (const [method, path] of lists)
        codes[`${end} ${path}`] = (await send(account(end), method, `${path}?pageNum=1&pageSize=200&role=${role}`)).code
    return codes
  }
  // The platform is never without an administrator: another one goes on.
  account('10').roles.push('admin')
  // Taken after the role was given, so that the two rounds differ only by what is removed in
  // between.
  const before = await answers()
  const { people, goods, shops } = server.world
  const seller = account('06')
  // Records meet both kinds of loss: the first 40 goods stay but have no variants left, and the 20
  // after them, indexes 40 to 59, are gone altogether.
  for (const one of goods.records.slice(0, 40)) one.skus = []
  goods.records.splice(40, 20)
  for (const end of ['01', '04', '06', '09']) server.world.departures.leave(account(end))
  // `filter` makes a list of its own, so removing people during the loop skips nobody. It takes
  // the odd indexes from 11 on: 11, 13, 15 and so forth.
  for (const member of people.members.filter((_, index) => index > 10 && index % 2)) people.remove(member)
  expect(shops.closed(shops.of(seller.id)[0])).toContain('注销')
  expect(await answers()).toEqual(before)
})

test('what cannot be read is refused with a reason, and nothing that does not exist is deleted', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const member = account('11')
  // Operations with `destroyed` in the path are left out because they can close the account that
  // the remaining rounds still need.
  for (const [method, path] of operations(
    (method, path) => method !== 'GET' && path.startsWith('/mall/') && !path.includes('destroyed'),
  )) {
    const place = path.replace(/:\w+/g, '999999')
    if (path !== '/mall/oss/upload') {
      // This text breaks off inside a key, so it is no JSON.
      expect((await send(member, method, place, '{"a')).code, path).toBe(400)
      // A Proxy without traps acts like the empty object it wraps: readable, but with every field
      // missing.
      const { message } = await send(member, method, place, new Proxy({}, {}))
      expect(message, path).not.toContain('开小差')
    }
    // The word boundary lets `/del` and `/delete` match, but not `/delivery`. The id 999999 stands
    // in the path and in the body, wherever the operation looks for it.
    if (/\/del(ete)?\b/.test(path)) expect((await send(member, method, place, { id: 999999 })).code, path).not.toBe(200)
  }
  const profile = { nickname: '小雨', gender: 1 }
  // A wrong type, a name of 30 characters and one of two million, which is about 6 MB in UTF-8.
  // The rest of the profile stays the same.
  for (const nickname of [{ a: 1 }, '雨'.repeat(30), '雨'.repeat(2_000_000)])
    expect((await send(member, 'PUT', '/mall/user/update/info', { ...profile, nickname })).code).not.toBe(200)
  expect(member.nickname).toContain('赵全能')
  log.mockRestore()
})

test('a regional administrator decides and reads only within the own base', async () => {
  const { orders, afterSales, oversight, qualifications, people } = server.world
  const [regional, platform] = [account('08'), account('09')]
  // Asks the server's own rule who belongs to the base, so the test need not know where the sample
  // people live.
  const reaches = (id: number) => oversight.oversees(regional, asPerson(id))
  const outside = people.members.find(({ id, roles }) => !reaches(id) && roles.includes('workman'))!
  const inside = people.members.find(({ id, roles }) => reaches(id) && roles.includes('workman'))!
  const application = afterSales.all.find(({ status }) => status === AfterSaleStatus.AFTERSALE_REVIEWING)!
  for (const path of [
    ({ id }: Member) => `real/info?memberId=${id}&role=admin`,
    ({ id }: Member) => `bank/info?bankId=${qualifications.accountOf(id)!.id}`,
    ({ id }: Member) => `my/company?memberId=${id}`,
  ]) {
    await ask(regional, 'GET', `/mall/user/${path(inside)}`)
    await refused(regional, 'GET', `/mall/user/${path(outside)}`)
    // The same record opens for the platform's administrator, so the regional one was refused for
    // the base and not because the record is missing.
    await ask(platform, 'GET', `/mall/user/${path(outside)}`)
  }

  const { order, line } = application
  // Buyer and shop owner both have to be outside, or one of them could still tie the order to the
  // base. The shop is copied, so the new owner is written to this order's shop alone.
  Object.assign(order, { memberId: outside.id, shop: { ...order.shop, memberId: outside.id } })
  const refuse = { orderItemId: line.id, remarks: '不符合条件' }
  expect(await refused(regional, 'POST', '/mall/order/refund/reject', refuse)).toBe('没有权限')
  // Works on the same application as the refused call, which shows that the refusal left it
  // undecided.
  await ask(platform, 'POST', '/mall/order/refund/reject', refuse)
  const { sn } = orders.all.find(({ memberId, shop }) => !reaches(memberId) && !reaches(shop.memberId))!
  await refused(regional, 'GET', `/mall/order/detail/items?orderSn=${sn}`)
})

test('the badge of the message tab is gone once everything was read', async () => {
  for (const member of server.world.people.members.filter(isSampleAccount)) {
    const read = <T>(path: string) => ask<T>(member, 'GET', `/mall/user/${path}`)
    for (const kind of ['system', 'interaction', 'order']) await read(`message/${kind}?pageNum=1`)
    const { list } = await read<PageResult<Conversation>>('my/message?pageNum=1&pageSize=200')
    // Opens each conversation, as the lists alone do not show its messages; the count is asked for
    // only after that.
    for (const { senderId, receiverId } of list) await read(`message/detail/${senderId}?receiverId=${receiverId}`)
    const { messageCounts } = await read<UserCount>('statistic')
    expect(messageCounts, member.nickname).toBe(0)
  }
})

test('an address is whole or refused, and a change keeps what it does not name', async () => {
  const member = account('01')
  const [address] = member.addresses
  // A copy, because an update that changes the address in place would otherwise be compared with
  // itself.
  const before = { ...address }
  await refused(member, 'POST', '/mall/user/address/add', {})
  const { addressId, ...place } = address
  const added = { ...place, detailAddress: '新家', defaultStatus: false }
  // Adding the same address twice must leave one entry, not two.
  for (const _ of [1, 2]) await ask(member, 'POST', '/mall/user/address/add', added)
  expect(member.addresses.filter(({ detailAddress }) => detailAddress === '新家')).toHaveLength(1)
  await ask(member, 'POST', '/mall/user/address/update', { addressId })
  expect(member.addresses[0]).toEqual(before)
})

test('what is refused leaves carts and stock as they were', async () => {
  const { goods, carts, orders, shops } = server.world
  const member = account('01')
  const [one, other] = goods.forSale().filter(({ skus, shop }) => skus[0].stock > 9 && !shops.closed(shop))
  const line = { productId: one.id, skuId: one.skus[0].id, quantity: 1 }
  const count = carts.of(member.id).length
  // The first line could be had, the second asks for 99999. The batch has to fail as a whole, so
  // the good line must not stay in the cart either.
  const lines = [line, { ...line, productId: other.id, skuId: other.skus[0].id, quantity: 99999 }]
  await refused(member, 'POST', '/mall/cart/add/batch', lines)
  expect(carts.of(member.id)).toHaveLength(count)

  const { id } = carts.add(member.id, { goodsId: one.id, skuId: one.skus[0].id, quantity: 1 })
  const { stock } = one.skus[0]
  // A price without end lets the order get as far as its amount to pay and fail there. `stock` was
  // read before as a plain number, so it shows whether anything was taken.
  one.skus[0].price = Infinity
  expect(() => orders.submit(member, [id], member.addresses[0].addressId, {})).toThrow('支付金额')
  expect(one.skus[0].stock).toBe(stock)
})

test('what is too long is refused before anything works on it, also when it comes in pieces', async () => {
  const member = account('09')
  const { id } = server.world.school.articles.find(article => server.world.school.isOpenTo(article))!
  const article = { name: '换季收纳', subjectId: server.world.school.labels[0].subjectId }
  // Each row is too long in its own way: search words, a comment, an article, a list of order
  // numbers. The article has 200001 characters, one more than the call after the loop gets
  // through.
  for (const [method, path, body] of [
    ['GET', `/mall/college/rules?keywords=${'湘 '.repeat(101)}`],
    ['POST', '/mall/college/article/comment', { articleId: id, content: '好'.repeat(20_001) }],
    ['POST', '/mall/college/add/article', { ...article, content: '<'.repeat(200_001) }],
    ['PUT', '/mall/order/apply/bill', { orderSn: Array(2001).fill(1) }],
  ] as const)
    expect((await send(member, method, path, body)).code, path).toBe(413)
  await ask(member, 'POST', '/mall/college/add/article', { ...article, content: '<'.repeat(200_000) })

  let sent = 0
  // `pull` runs when the stream wants more, so `sent` tells how much was really fetched. All 100
  // pieces would be 10 MB; fewer than 20 means that reading stopped before 2 MB.
  const pieces = new ReadableStream({
    pull: stream => (sent < 100 ? (sent++, stream.enqueue(new Uint8Array(100_000))) : stream.close()),
  })
  // A request whose body is a stream must say `duplex: 'half'`, or the constructor throws.
  const endless = { method: 'POST', body: pieces, duplex: 'half' }
  const reply = await server.fetch(new Request('http://server/mall/feedback', endless))
  expect((await reply.json()).code).toBe(413)
  expect(sent).toBeLessThan(20)
  expect(server.log).toEqual([])
})

test('a list, a text or a file of another shape is refused when it is saved', async () => {
  const { localPosts, services } = server.world
  const member = account('01')
  const { answers } = localPosts.all()[0]
  const [kind] = services.kinds.keys()
  const need = { orderType: 3, serveType: kind, needsTitle: '擦窗', regionCode: '430102', orderFee: 100 }
  const contact = { name: '小雨', contactPhone: member.phone, validDate: '2099-01-01' }
  const window = { goodsName: '玻璃', goodsSku: '[]', goodsNum: 1, goodsPic: '' }
  const post = (form: object) =>
    ['/mall/activeform/submit', { ...answers, serviceId: '', form: { ...answers.form, ...form } }] as const
  const publish = (goods: unknown) => ['/mall/artisan/needs/publish', { ...need, ...contact, goods }] as const
  // The unchanged forms must pass first; only then does a 400 below come from the one field that
  // was replaced.
  for (const [path, body] of [post({}), publish([window])]) await ask(member, 'POST', path, body)
  // Text that merely looks like a list, such as '[]' for the pictures, is refused too. `goodsSku`
  // is the other way round: it is text that must hold a list, so '[]' passes and '{}' does not.
  for (const [path, body] of [
    ...['abc', '[]', {}, ['abc'], [{ url: {} }]].map(albumPics => post({ albumPics })),
    ...[{}, [{}]].map(serviceName => post({ serviceName })),
    ...['abc', {}, [null], [{ ...window, goodsPic: {} }], [{ ...window, goodsSku: '{}' }]].map(publish),
  ])
    expect((await send(member, 'POST', path, body)).code, JSON.stringify(body)).toBe(400)
})
