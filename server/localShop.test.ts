/*
 * Tests a shop whose dishes are ordered together, from its menu to the paid order. The helpers
 * build on each other: `line` finds a size in `dishes`, `order` makes a complete request of two
 * dishes, and `place` or `refusal` sends it with the few fields a test wants different. Most tests
 * place an order, change something on the server, and then pay by posting to `billPage`, because
 * selling is checked when ordering and once more when paying. Prices in requests are yuan, amounts
 * of bills cents.
 */
import { beforeEach, expect, test } from 'vitest'
import type { Coupon } from '../src/types/coupons'
import type { Comment } from '../src/types/comment'
import type { PageResult } from '../src/types/request'
import type { ServiceOrder } from '../src/types/serviceOrders'
import type {
  LocalOrderSubmit,
  ServeType,
  ServiceGroup,
  ServiceProduct,
  ServiceProductForm,
} from '../src/types/services'
import type { ShopInfo } from '../src/types/shops'
import type { ProductCategory } from '../src/types/goods'
import { createServer, type PlatformServer } from './app'
import { callsTo, type Calls } from './testing'
import type { Member } from './world/people'
import { siteOf } from './world/serviceOrderRecords'

let server: PlatformServer
let ask: Calls['ask']
let refused: Calls['refused']
let guest: Member
let owner: Member
let dishes: ServiceProduct[]
// Everything is made anew for each test, as they delete dishes, spend coupons and change the shop.
// `dishes` is a copy of the menu from this moment: later changes don't show in it, so tests that
// need the present state call `menu` again.
beforeEach(async () => {
  server = createServer()
  ;({ ask, refused } = callsTo(server))
  guest = server.world.people.byPhone('13800000001')!
  owner = server.world.people.byPhone('13800000007')!
  dishes = (await menu()).flatMap(({ services = [] }) => services)
})

const menu = async (shopId = 562) => {
  const path = `/mall/service/recommend?pageNum=1&shopId=${shopId}`
  return (await ask<PageResult<ServiceGroup>>(undefined, 'GET', path)).list
}
const dish = (name: string) => dishes.find(({ serviceName }) => serviceName === name)!
/**
 * Names a size by its words instead of its id. An unknown dish or size throws here, before
 * anything is sent.
 */
const line = (name: string, size: string, quantity: number, note = '') => {
  const { serviceId, skus } = dish(name)
  return { serviceId, skuId: skus.find(({ skuData }) => skuData === size)!.skuId, quantity, note }
}
/**
 * The standard meal costs 2 × 28 + 9 = 65 for the dishes, 67 when it is fetched and 67.9 when
 * delivered. `given` comes last, so a field set to undefined there also takes the default away.
 */
const order = (given: Partial<LocalOrderSubmit>): LocalOrderSubmit => ({
  lines: [line('双拼饭', '大份', 2, '少放辣'), line('番茄蛋花汤', '一碗', 1)],
  address: guest.addresses[0].addressId,
  couponIds: [],
  payAmount: 67.9,
  ...given,
})
const place = (given: Partial<LocalOrderSubmit>, member = guest) =>
  ask<{ billOrderId: number }>(member, 'POST', '/mall/service/generate/order', order(given))
/** The words in which an order is refused. */
const refusal = (given: Partial<LocalOrderSubmit>, member = guest) =>
  refused(member, 'POST', '/mall/service/generate/order', order(given))
const billPage = (billOrderId: number) => `/pages/pay/bill?orderId=${billOrderId}`
/** What the guest can use for the meal that `order` names. */
const usableCoupons = async () => {
  // What a coupon is good for depends on the meal, so the lines travel along as JSON in the query.
  const query = new URLSearchParams({ pageNum: '1', availStatus: '1', lines: JSON.stringify(order({}).lines) })
  return (await ask<PageResult<Coupon>>(guest, 'GET', `/mall/service/my/coupon?${query}`)).list
}

test('a shop tells its shelves and what stands on them, as its owner sells it now', async () => {
  const shelves = await ask<ProductCategory[]>(undefined, 'GET', '/mall/product/category?shopId=562')
  const groups = await menu()
  expect(shelves.slice(0, 3).map(({ name }) => name)).toEqual(['热销', '推荐', '招牌'])
  // The menu has just the shelves, in their order, with no group for dishes that stand on none;
  // the passed dish further down adds one.
  expect(groups.map(({ name }) => name)).toEqual(shelves.map(({ name }) => name))
  // A dish that isn't on sale still stands on the menu, marked by its `publishStatus`.
  expect(dishes.filter(({ publishStatus }) => !publishStatus)).toHaveLength(1)
  expect(await refused(undefined, 'GET', '/mall/service/recommend?pageNum=1&shopId=1')).toBe('店铺不存在')

  // The menu is searched by words, and its dishes lead to the shop; lists of what there is leave it out.
  const found = async (query: string) => {
    const path = `/mall/service/list?pageNum=1&region=430102&${query}`
    return (await ask<PageResult<ServiceProduct>>(undefined, 'GET', path)).list
  }
  expect(await found('keywords=双拼饭')).toMatchObject([{ serviceName: '双拼饭', shopId: 562 }])
  // A search for the shop's name finds its dishes, ten to a page, all leading to the same shop.
  expect((await found('keywords=巷口小馆')).map(({ shopId }) => shopId)).toEqual(Array(10).fill(562))
  // The large page makes sure that a dish of the shop can't just be hidden on a later one.
  expect((await found('serveTypeName=美食&pageSize=200')).filter(({ shopId }) => shopId)).toEqual([])
  const kinds = await ask<ServeType[]>(owner, 'GET', '/mall/user/my/serve/types?userType=5&role=1')
  expect(kinds.flatMap(({ childs }) => childs!).map(({ serveTypeName }) => serveTypeName)).toContain('美食')

  // What stands on no shelf comes after them, however old it is.
  const fish = server.world.services.all().find(({ serviceName }) => serviceName === '招牌剁椒鱼头')!
  // Passes the audit on behalf of an administrator, which puts the dish on sale. As no shelf holds
  // it, it appears in a last group named after its type.
  server.world.desks.get('SERVICE')!.verdict!.decide(fish.id, true, '')
  expect((await menu()).map(({ name }) => name)).toEqual([...shelves.map(({ name }) => name), '美食'])

  const { skus, serviceId } = dish('柴火米饭')
  // The size keeps its `skuId` through the spread, so its price is changed and no second size is
  // added.
  await ask(owner, 'POST', '/mall/service/publish/sku', { ...skus[0], serviceId, price: 3 })
  const [now] = (await menu()).flatMap(({ services = [] }) => services.filter(one => one.serviceId === serviceId))
  expect(now.skus[0].price).toBe(3)
})

test('what a new merchant brings stands on the menu of his shop, and what needs an appointment does not', async () => {
  const newcomer = server.world.people.byPhone('13800000023')!
  const shop = server.world.shops.applied(newcomer.id, 'merchant')!
  // Publishes a service, lets it pass its audit at once and returns what the public sees. The new
  // service is taken as the first of `all()`, so nothing else may be published in between.
  const publish = async (serviceName: string, given: object) => {
    const form = { serviceName, serveTypeId: 126, servicePlace: 2, albumPics: '/a.png', isBooking: 0, isTending: 0 }
    await ask(newcomer, 'POST', '/mall/service/publish', { ...form, ...given })
    const service = server.world.services.all()[0]
    server.world.desks.get('SERVICE')!.verdict!.decide(service.id, true, '')
    return ask<ServiceProduct>(undefined, 'GET', `/mall/service/pub/detail/${service.id}`)
  }
  // No address was given, so the one of the shop is used.
  expect(await publish('牛肉粉', {})).toMatchObject({ shopId: shop.id, address: shop.address })
  // Each of the three needs is enough by itself to keep a service off the menu and without a
  // `shopId`.
  for (const needs of [{ isBooking: 1 }, { isCombination: 1 }, { templateId: 'form-126' }])
    expect(await publish('上门宴席', needs), 'has a page of its own').not.toHaveProperty('shopId')
  // This one is given an address other than the shop's, so the check of the pickup place below can
  // tell the two apart.
  const { serviceId } = await publish('米豆腐', { address: '湖南省长沙市岳麓区' })
  const size = { serviceId, skuData: '一碗', price: 8, pic: '/a.png', unit: 'time' }
  await ask(newcomer, 'POST', '/mall/service/publish/sku', size)
  expect(
    (await menu(shop.id)).map(({ services }) => services!.map(({ serviceName }) => serviceName)),
    'what has no size yet can not be ordered',
  ).toEqual([['米豆腐']])
  const [{ skuId }] = server.world.services.byId(serviceId).skus
  const lines = [{ serviceId, skuId, quantity: 1, note: '' }]
  // One dish of 8 comes to 10 when fetched, the same 2 on top that make 65 into 67 in the standard
  // meal.
  const { billOrderId } = await place({ lines, address: '自取', payAmount: 10 })
  // `lines` is a function that gives the orders of the bill; all dishes together make one.
  const [{ orderId }] = server.world.bills.byId(billOrderId).lines!()
  expect(siteOf(server.world.serviceOrders.byId(orderId)).address, 'fetched where the shop is').toBe(shop.address)
  await ask(guest, 'POST', billPage(billOrderId))
  const { orderStatusCh } = await ask<ServiceOrder>(guest, 'GET', `/mall/artisan/order/detail?orderId=${orderId}`)
  expect(orderStatusCh).toBe('待到店')
})

test('the reviews of a shop are those of its owner', async () => {
  // The shop's `adminId` serves as the `workmanId` of the reviews: they are kept with the person,
  // not with the shop.
  const { adminId, ext } = await ask<ShopInfo>(undefined, 'GET', '/mall/user/shop/info?shopId=562')
  const reviews = `/mall/artisan/workman/comments?workmanId=${adminId}`
  const { total } = await ask<PageResult<Comment>>(undefined, 'GET', reviews)
  expect(total).toBeGreaterThan(10)
  expect(ext.score).toBeGreaterThan(4)
})

test('several dishes are one order with one bill, which its shop has once it is paid', async () => {
  const [coupon] = await usableCoupons()
  // `discount` is in yuan like the total, and the request has to name the total after the
  // deduction. Rounding below removes what the subtraction of fractions leaves over.
  const payAmount = 67.9 - coupon.discount
  const { billOrderId } = await place({ couponIds: [coupon.id], payAmount })
  const bill = server.world.bills.byId(billOrderId)
  expect(bill.amount).toBe(Math.round(payAmount * 100))
  // The coupon is used up by placing the order, not by paying for it, so it can't serve two unpaid
  // orders.
  expect(await refusal({ couponIds: [coupon.id], payAmount }), 'it is spent').toContain('优惠券不可用')

  const [{ orderId }] = bill.lines!()
  const waiting = await ask<ServiceOrder>(guest, 'GET', `/mall/artisan/order/detail?orderId=${orderId}`)
  // `workman` and `goods` are texts that hold JSON, so they are parsed before they are compared.
  expect(JSON.parse(waiting.workman!), 'its guest reads from whom he gets it').toMatchObject({ shopId: 562 })
  expect(JSON.parse(waiting.goods!)).toMatchObject([
    { goodsPrice: 28, goodsNum: 2 },
    { goodsPrice: 9, goodsNum: 1 },
  ])
  const seen = () => ask<ServiceOrder>(owner, 'GET', `/mall/artisan/order/detail?orderId=${orderId}`)
  // Gives two counters, the dish's own and the shop's total, which comes as text. Both are read
  // afresh at each call.
  const sold = async () => [
    (await menu()).flatMap(({ services = [] }) => services).find(({ serviceName }) => serviceName === '双拼饭')!
      .orderCounts!,
    Number((await ask<ShopInfo>(undefined, 'GET', '/mall/user/shop/info?shopId=562')).ext.tag),
  ]
  const [rice, all] = await sold()
  await ask(guest, 'POST', billPage(billOrderId))
  // Portions are counted and not lines: 2 of the rice raise its counter by 2, and with 1 soup the
  // shop's by 3. Nothing is counted before the payment, as the first reading was taken with the
  // order already placed.
  expect(await sold()).toEqual([rice + 2, all + 3])
  const { orderStatus, goods, remarks } = await seen()
  expect(orderStatus, 'booked').toBe(5)
  expect(JSON.parse(goods!)).toHaveLength(2)
  // The note is put behind the name of its dish; the soup has none and is left out.
  expect(remarks).toBe('双拼饭：少放辣')
})

test('an order that ends unpaid gives its coupons back', async () => {
  const wallet = () => server.world.coupons.wallet(guest).length
  const before = wallet()
  const lines = order({}).lines
  // Asks the world directly, which reckons in cents, so the deduction is divided by 100 before it
  // is taken off the 67.9.
  const [coupon] = server.world.coupons.usable(guest, server.world.serviceOrders.couponLines(lines))
  const off = server.world.coupons.takesOff(coupon, server.world.serviceOrders.couponLines(lines)) / 100
  const placed = await place({ couponIds: [coupon.id], payAmount: 67.9 - off })
  expect(wallet()).toBe(before - 1)
  // Cancelling the bill is enough to bring the coupon back into the wallet; the count had fallen
  // by one on placing.
  server.world.bills.cancel(placed.billOrderId, guest)
  expect(wallet()).toBe(before)
})

test('a coupon for some shops counts for the meals of these alone', () => {
  const { coupons, people, serviceOrders, shops } = server.world
  // Issues a coupon limited to one shop, hands it to the guest and asks whether it fits the
  // standard meal. It is looked for by identity, because the guest has other coupons, and on the
  // second call also the one issued first.
  const counts = (shopId: number) => {
    const form = { name: '本店专用', type: 1, discount: 9, role: 'admin', validEndDate: '2099-01-01' } as const
    const issued = coupons.issue(people.platform(), { ...form, availScope: `{"shop":"${shopId}"}` })
    coupons.receive(guest, issued.id)
    const usable = coupons.usable(guest, serviceOrders.couponLines(order({}).lines))
    return usable.some(({ coupon }) => coupon === issued)
  }
  const other = shops.records.find(({ id, role }) => role === 'merchant' && id !== 562)!
  // The meal is from shop 562, so the coupon for that shop counts and the one for the other
  // merchant doesn't.
  expect([562, other.id].map(counts)).toEqual([true, false])
})

test('an order that is sent twice with its key is placed once, and no other one under that key', async () => {
  const first = await place({ orderKey: 'a' })
  // The second sending answers with the first bill, so a request repeated after a lost reply
  // doesn't order twice.
  expect(await place({ orderKey: 'a' })).toEqual(first)
  // The key stands for the content as well: with another address and total it is refused instead
  // of answering with the wrong bill.
  expect(await refusal({ orderKey: 'a', address: '自取', payAmount: 67 })).toContain('已生成')
  const other = server.world.people.byPhone('13800000002')!
  const address = other.addresses[0].addressId
  // Keys belong to a member. A new key of the guest and the same key "a" from somebody else both
  // give bills of their own.
  for (const placed of [await place({ orderKey: 'b' }), await place({ orderKey: 'a', address }, other)]) {
    expect(placed).toHaveProperty('billOrderId')
    expect(placed).not.toEqual(first)
  }
})

test('what can not be ordered is refused in words', async () => {
  const soldOut = dishes.find(({ publishStatus }) => !publishStatus)!
  // Two sizes of the same dish, where each line alone could be ordered.
  const twice = [line('剁椒蒸鱼块', '大份', 1), line('剁椒蒸鱼块', '小份', 1)]
  // What somebody can book for a day is no meal.
  const { serviceId, skus } = server.world.services
    .all()
    .find(service => service.isBooking && server.world.services.isOffered(service))!
  const room = { serviceId, skuId: skus[0].skuId, quantity: 1, note: '' }
  const far = { ...guest.addresses[0], addressId: 1, region: '110105' }
  // Put directly into the guest's addresses, so that the distance to the shop is the only thing
  // wrong with it.
  guest.addresses.push(far)
  // Each case changes one thing in the standard order. Where only the lines change, `payAmount`
  // stays at 67.9 and would be wrong too, so the expected words also prove that dishes and
  // quantities are checked before the total. Fetching for 67.9 is refused because without delivery
  // the meal costs 67.
  const cases: [Partial<LocalOrderSubmit>, string, Member?][] = [
    [{ lines: [] }, '请选择下单商品'],
    [{ address: 0 }, '请选择配送地址'],
    [{ address: far.addressId }, '不在店铺所在的城市'],
    [{ address: '自取' }, '价格有变化'],
    [{ payAmount: 60 }, '价格有变化'],
    [{ lines: [line('剁椒蒸鱼块', '大份', 5)] }, '限购2件'],
    [{ lines: [line('番茄蛋花汤', '一碗', 1e15)] }, '购买数量太大'],
    [{ lines: twice }, '只能选择一次'],
    [{ lines: [line(soldOut.serviceName, soldOut.skus[0].skuData, 1)] }, '已下架'],
    [{ lines: [room] }, '已下架'],
    [{}, '不能购买自己的服务', owner],
  ]
  // Where a case names no member, undefined lets the default step in and the guest orders.
  for (const [given, words, member] of cases) expect(await refusal(given, member)).toContain(words)
  // The total that was read may be left out.
  expect(await place({ address: '自取', payAmount: undefined })).toHaveProperty('billOrderId')
  expect(await place({ address: '自取', payAmount: 67 }), 'without a delivery fee').toHaveProperty('billOrderId')
})

test('a meal of which a dish is sold out before it is paid for ends, and its coupon is free again', async () => {
  const { services, serviceOrders } = server.world
  const { lines } = order({})
  const [coupon] = await usableCoupons()
  const payAmount = 67.9 - coupon.discount
  const { billOrderId } = await place({ couponIds: [coupon.id], payAmount })
  // Taken off sale between ordering and paying, which is the gap that the second check at payment
  // covers.
  services.putOnSale(owner, dish('番茄蛋花汤').serviceId, false)
  // One missing dish ends the whole order; the rest is not delivered alone. The reason is kept in
  // the last step of its history, too.
  expect(await refused(guest, 'POST', billPage(billOrderId))).toBe('番茄蛋花汤已售完，订单已取消')
  expect(serviceOrders.all()[0].flows.at(-1)!.remarks).toBe('番茄蛋花汤已售完')
  services.putOnSale(owner, dish('番茄蛋花汤').serviceId, true)
  // The same coupon is offered first again, unchanged, so ending the order has released it.
  expect((await usableCoupons())[0]).toEqual(coupon)

  // A new text or phone number waits for its audit: who has ordered before still gets his meal.
  const before = [await place({}), await place({})]
  const { desks, shops } = server.world
  const [changed, shop] = [services.byId(lines[0].serviceId), shops.byId(562)]
  // Saving a new text sends the dish back to its audit. New orders are refused from now on, while
  // the two placed before can still be paid.
  services.save(owner, { ...services.view(changed), description: '更辣' } as unknown as ServiceProductForm)
  shops.save(owner, { ...shop, tel: '400' }, shop.id)
  expect(await refusal({})).toContain('已下架')
  for (const { billOrderId } of before)
    expect(await ask(guest, 'POST', billPage(billOrderId))).toMatchObject({ status: 'paid' })
  // Once that is refused it is sold as before, and its owner finds what he has to mend.
  desks.get('SERVICE')!.verdict!.decide(changed.id, false, '太辣')
  // The public view is back at the text that had passed; `dishes` still has it, as it was read
  // before the change.
  expect(services.view(changed)).toMatchObject({
    publishStatus: true,
    description: dish(changed.serviceName).description,
  })
  // The last argument asks for the owner's view: the refused text with its reason, and `hasPassed`
  // to tell that an earlier state is on sale.
  expect(services.view(changed, '', true)).toMatchObject({
    description: '更辣',
    rejectDescribe: '太辣',
    hasPassed: true,
  })

  // Whoever deletes a size or a dish sells it no more, either.
  const { serviceId, skus } = dish('番茄蛋花汤')
  // First a single size is deleted, then a whole dish. The order matters, as the second round
  // can't use the standard meal any more.
  const gone = [
    () => services.removeSku(owner, lines[0].serviceId, lines[0].skuId),
    () => services.remove(owner, serviceId),
  ]
  for (const [index, remove] of gone.entries()) {
    // The first round orders the standard meal, whose rice loses its size. In the second that size
    // is gone, so the soup is ordered alone. The total is left out because it differs between the
    // two.
    const only = index ? [{ serviceId, skuId: skus[0].skuId, quantity: 1, note: '' }] : lines
    const placed = await place({ lines: only, payAmount: undefined })
    remove()
    expect(await refused(guest, 'POST', billPage(placed.billOrderId))).toContain('已售完')
  }
})
