/*
 * Plays the course of a purchase over the routes, from search, cart, coupons and order to payment,
 * delivery, review and refund, and then what sellers and administrators may do with goods,
 * promises and brands. beforeEach creates a server and picks a buyer, a stranger, a seller and
 * goods of that seller; addToCart, read, order and buy build on these. The picked records are
 * those the server works with, so a test can set a price or a stock on them and see the next
 * request follow it. Prices are hundredths in the records and divided by 100 in the answers.
 */
import { beforeEach, expect, test } from 'vitest'
import type { AfterSaleApply, AfterSaleReason } from '../src/types/afterSales'
import type { CartGroup } from '../src/types/cart'
import { couponGroup, type Coupon, type CouponForm } from '../src/types/coupons'
import type { ManagedProduct, Product, ProductCard, ProductStatistic, UserPrice } from '../src/types/goods'
import type { DictEntry } from '../src/types/onboarding'
import { VerifyStatus } from '../src/types/options'
import type { MallOrder, MallOrderItem, OrderPreview } from '../src/types/orders'
import type { PageResult } from '../src/types/request'
import type { ServicePromise } from '../src/types/services'
import type { ShopInfo } from '../src/types/shops'
import type { UserCount } from '../src/types/user'
import { createServer, type PlatformServer } from './app'
import { sum } from './sums'
import { callsTo, type Calls } from './testing'
import type { Goods } from './world/goods'
import type { Member } from './world/people'

let server: PlatformServer
let buyer: Member
let stranger: Member
let seller: Member
let goods: Goods
let send: Calls['send']
let ask: Calls['ask']
let refused: Calls['refused']

beforeEach(() => {
  server = createServer()
  ;({ send, ask, refused } = callsTo(server))
  const { people, goods: shelf, shops } = server.world
  buyer = people.byPhone('13800000002')!
  stranger = people.byPhone('13800000003')!
  seller = people.byPhone('13800000006')!
  // The goods must bear what the tests do to them: an open shop of the seller, no warehouse, and
  // more than five of the first SKU, as some tests order more than once.
  goods = shelf
    .forSale()
    .find(one => one.shop.memberId === seller.id && !one.warehouse && !shops.closed(one.shop) && one.skus[0].stock > 5)!
})

const addToCart = (quantity = 2, isAtOnce = false) => {
  const line = { productId: goods.id, skuId: goods.skus[0].id, quantity, sellerId: '', isAtOnce }
  return ask(buyer, 'POST', '/mall/cart/add', line)
}
/** What the buyer reads of an order before he places it. */
function read(cartId: number) {
  // Quotes without coupons and for the region of the buyer's first address, the same address that
  // order sends.
  const { quotes, carts } = server.world
  const { groups } = quotes.quote(buyer, carts.pick(buyer.id, [cartId]), buyer.addresses[0].region, [])
  // Pay of the lines plus the freight of each group, in hundredths: two at 4750 without freight
  // give 95.
  return sum(groups, ({ lines, freight }) => sum(lines, ({ pay }) => pay) + freight) / 100
}
/**
 * The fields in more come last and win over those above. read(cartId) runs even where payAmount is
 * replaced, and its result is then dropped.
 */
const order = (cartId: number, more: object = {}) => ({
  addressId: buyer.addresses[0].addressId,
  sourceType: 1,
  note: { [goods.shop.id]: '请包装好' },
  cartIds: [cartId],
  couponIds: [],
  payAmount: read(cartId),
  ...more,
})
async function buy() {
  const billOrderId = await ask(buyer, 'POST', '/mall/order/add', order(await addToCart()))
  await ask(buyer, 'POST', `/pages/pay/bill?orderId=${billOrderId}`)
  return server.world.orders.all.find(({ bill }) => bill.billOrderId === billOrderId)!
}

test('goods found by a search are put into the cart, ordered, paid, shipped, received and reviewed', async () => {
  const counters = () => ask<UserCount>(buyer, 'GET', '/mall/user/statistic')
  const before = await counters()
  const [sku] = goods.skus
  const stock = sku.stock

  const search = { pageNum: 1, pageSize: 10, keywords: goods.name, type: 0, sortType: 'AUTO' }
  const found = await ask<PageResult<ProductCard>>(buyer, 'POST', '/mall/product/search', search)
  expect(found.list.map(({ productId }) => productId)).toContain(goods.id)
  const detail = await ask<Product>(buyer, 'GET', `/mall/product/detail/${goods.id}`)
  expect(JSON.parse(detail.skus[0].skuData)[0]).toHaveProperty('value')

  const cartId = await addToCart()
  // Counts lines and not pieces: two pieces raise it by one.
  expect((await counters()).cartCounts).toBe(before.cartCounts + 1)
  const [group] = await ask<CartGroup[]>(buyer, 'GET', '/mall/cart?1=1')
  expect(group.items[0]).toMatchObject({ cartId, quantity: 2, product: { productId: goods.id } })

  const { fee } = await ask<OrderPreview>(buyer, 'POST', '/mall/order/confirm', { cartIds: [cartId] })
  // The confirmed payAmount is still the list price of both pieces; what a VIP saves is told apart
  // in vipAmount.
  expect(fee.payAmount).toBe((sku.price * 2) / 100)
  expect(fee.vipAmount).toBeGreaterThan(0)
  const billOrderId = await ask(buyer, 'POST', '/mall/order/add', order(cartId))
  expect(sku.stock).toBe(stock - 2)
  const unpaid = await ask<PageResult<MallOrder>>(buyer, 'GET', '/mall/order/list?status=1&pageNum=1')
  // The filter and the field number the states differently: status=1 in the query finds orders
  // whose status is 0.
  expect(unpaid.list[0]).toMatchObject({ billOrderId, status: 0, totalQuantity: 2 })
  const { id, orderSn, payAmount } = unpaid.list[0]
  // Close rather than equal, because sums of decimal fractions carry rounding errors, as 0.1 + 0.2
  // does.
  expect(payAmount).toBeCloseTo(fee.payAmount - fee.vipAmount - fee.discountAmount + fee.freightAmount, 5)

  await ask(buyer, 'POST', `/pages/pay/bill?orderId=${billOrderId}`)
  expect(await ask(buyer, 'GET', `/mall/order/orderStatus?billOrderId=${billOrderId}`)).toMatchObject({
    status: 'paid',
  })
  const after = await counters()
  // The order has used up its cart line and the payment has moved it from waiting to doing, so two
  // counters stand where they began and two are one higher.
  expect(after).toMatchObject({
    cartCounts: before.cartCounts,
    orderCounts: before.orderCounts + 1,
    orderWaitPayCounts: before.orderWaitPayCounts,
    orderDoingCounts: before.orderDoingCounts + 1,
  })

  const toSell = await ask<PageResult<MallOrder>>(seller, 'GET', '/mall/order/sell/order?pageNum=1&role=business')
  expect(toSell.list[0]).toMatchObject({ orderSn, userName: buyer.nickname })
  const items = await ask<PageResult<MallOrderItem>>(
    buyer,
    'GET',
    `/mall/order/detail/items?pageNum=1&orderSn=${orderSn}`,
  )
  const orderItemId = items.list[0].id
  const parcel = { orderSn, orderItemIds: String(orderItemId), type: 4, deliveryCompany: '顺丰', deliverySn: 'SF1' }
  await ask(seller, 'POST', '/mall/order/send/out', parcel)
  // Takes the id of the order as listed, under the name billOrderId; the payment above took the
  // number of the bill.
  await ask(buyer, 'POST', '/mall/order/confirmReceiveOrder', { billOrderId: id })
  const content = '很好吃<images>/pictures/a.webp,/pictures/b.webp</images>'
  await ask(buyer, 'POST', '/mall/order/comment', { orderItemId, orderSn, tag: '', content, score: 5, anonymous: true })
  const reviews = await ask(buyer, 'GET', `/mall/product/comments?pageNum=1&productId=${goods.id}&orderSn=${orderSn}`)
  // The images tag at the end of the text is cut off, and its two addresses come back as pic.
  expect(reviews).toMatchObject({ total: 1, list: [{ content: '很好吃', pic: { length: 2 } }] })
  expect(JSON.stringify(reviews)).not.toContain(buyer.nickname)
})

test('an order is refused when it is not the own, not in stock or paid with a spent coupon, and changes nothing', async () => {
  const cartId = await addToCart()
  const [sku] = goods.skus
  const stock = sku.stock
  const { coupons } = server.world
  const admin = server.world.people.byPhone('13800000009')!
  const form = { name: '新人券', type: 1, discount: 1, role: 'admin', validEndDate: '2099-01-01 00:00:00' } as const
  const issued = coupons.issue(admin, { ...form, availScope: '{"product":"All"}' })
  coupons.receive(buyer, issued.id)
  const [coupon] = coupons.heldOf(issued)
  // read knows nothing of coupons, so the coupon's discount of 1 comes off here.
  const withCoupon = (cartId: number) => order(cartId, { couponIds: [coupon.id], payAmount: read(cartId) - 1 })
  // Spends the coupon on one piece bought at once. The line in cartId stays as it is for the
  // refusals, and the stock falls by one.
  const spent = await ask(buyer, 'POST', '/mall/order/add', withCoupon(await addToCart(1, true)))

  // The bodies are built here, before the first of them is sent, so each total belongs to the cart
  // as it stands now.
  const refusals: [string, Member | undefined, 'GET' | 'POST' | 'PUT', string, unknown][] = [
    ['a visitor', undefined, 'POST', '/mall/order/add', order(cartId)],
    [
      "somebody else's address",
      buyer,
      'POST',
      '/mall/order/add',
      order(cartId, { addressId: stranger.addresses[0].addressId }),
    ],
    [
      "somebody else's cart",
      stranger,
      'POST',
      '/mall/order/add',
      order(cartId, { addressId: stranger.addresses[0].addressId }),
    ],
    ['nothing', buyer, 'POST', '/mall/order/add', order(cartId, { cartIds: [], payAmount: 0 })],
    ['a spent coupon', buyer, 'POST', '/mall/order/add', withCoupon(cartId)],
    ['another total than was read', buyer, 'POST', '/mall/order/add', order(cartId, { payAmount: read(cartId) + 1 })],
    ['more than there is', buyer, 'PUT', '/mall/cart/update', { cartId, skuId: sku.id, quantity: stock + 1 }],
    ['a fraction', buyer, 'POST', '/mall/cart/add', { productId: goods.id, skuId: sku.id, quantity: 0.5 }],
    ["somebody else's order", stranger, 'GET', `/mall/order/detail?billOrderId=${spent}`, undefined],
  ]
  for (const [what, member, method, path, body] of refusals) {
    const reply = await send(member, method, path, body)
    // A visitor gets 401, a member whose request is turned down 500. The name of the case is the
    // message if it fails.
    expect(reply.code, what).toBe(member ? 500 : 401)
  }
  expect(sku.stock).toBe(stock - 1)

  // Cancelling returns the piece, and the coupon as well: the order after it uses the same one.
  await ask(buyer, 'POST', '/mall/order/cancelUserOrder', { billOrderId: spent })
  expect(sku.stock).toBe(stock)
  // The total that was read may be left out.
  await ask(buyer, 'POST', '/mall/order/add', { ...withCoupon(cartId), payAmount: undefined })
})

test('a coupon that an order cannot use says why, by what its holder pays', async () => {
  const { coupons, people } = server.world
  const admin = people.byPhone('13800000009')!
  const other = server.world.goods.forSale().find(one => one.shop.memberId !== seller.id)!
  // At 50 each, two pieces reach 100 by list price, but the buyer pays 95. The first case needs
  // this gap of 5.
  goods.skus[0].price = 5000
  const form = { name: '券', discount: 1, validEndDate: '2099-01-01 00:00:00' } as const
  const cases: [issuer: Member, form: Partial<CouponForm>, reason: string][] = [
    // Two at 47.5: a VIP is short of what the list price reaches.
    [admin, { type: 2, sales: 100, role: 'admin', availScope: '{"product":"All"}' }, '实付满100可用，还差￥5'],
    [admin, { role: 'admin', availScope: `{"product":"${other.id}"}` }, `仅限「${other.name}」`],
    [admin, { role: 'admin', availScope: `{"shop":"${other.shop.id}"}` }, `仅限「${other.shop.name}」`],
    [admin, { role: 'admin', availScope: '{"service":"All"}' }, '仅限服务'],
    [
      seller,
      { role: 'business', availScope: '{"product":"All"}', validStartDate: '2098-12-31 00:00:00' },
      '2098-12-31起可用',
    ],
  ]
  const cartId = await addToCart()
  for (const [issuer, more] of cases) {
    const issued = coupons.issue(issuer, { type: 1, ...form, ...more })
    coupons.grant(issued, buyer.id)
  }
  const path = `/mall/service/my/coupon?pageNum=1&cartIds=${cartId}&availStatus=0`
  const { list } = await ask<PageResult<Coupon>>(buyer, 'GET', path)
  // The coupon granted last comes first, so the expected reasons are reversed. slice leaves out
  // others the buyer may hold.
  expect(list.slice(0, cases.length).map(({ reason }) => reason)).toEqual(cases.map(([, , reason]) => reason).reverse())
})

test('the coupons that are marked can be used together', async () => {
  const { coupons, people } = server.world
  // Two pieces cost the VIP 95. After 60 off, 35 are left: 50 would be too much, 20 fits.
  goods.skus[0].price = 5000
  // Two of the first group, then one that would be too much, and one that fits.
  for (const discount of [60, 60, 50, 20, 20, 5])
    coupons.grant(
      coupons.issue(people.byPhone('13800000009')!, {
        type: 1,
        name: '券',
        discount,
        role: 'admin',
        availScope: `{"product":"${goods.id}"}`,
        validEndDate: '2099-01-01 00:00:00',
      }),
      buyer.id,
    )
  const cartId = await addToCart()
  const path = `/mall/service/my/coupon?pageNum=1&cartIds=${cartId}&availStatus=1`
  const { list } = await ask<PageResult<Coupon>>(buyer, 'GET', path)
  const marked = list.filter(({ isSuggested }) => isSuggested)
  expect(marked.slice(0, 2).map(coupon => [coupon.discount, couponGroup(list.indexOf(coupon))])).toEqual([
    [60, 0],
    [20, 1],
  ])
  const saving = sum(marked, ({ discount }) => discount)
  const couponIds = marked.map(({ id }) => id)
  // The proof of the marks: an order with all of them at once must go through, at the total less
  // their sum.
  await ask(buyer, 'POST', '/mall/order/add', order(cartId, { couponIds, payAmount: read(cartId) - saving }))
})

test('what lies in the cart is counted up, and what is bought at once stands beside it', async () => {
  const { carts } = server.world
  // One quantity for each line of these goods; the empty array makes flatMap leave out the rest.
  // So [1, 1] would mean two lines.
  const inCart = () => carts.of(buyer.id).flatMap(line => (line.goods === goods ? line.quantity : []))
  // Clears these goods from the cart whether or not it held some: adding joins a line that is
  // there and gives its id, which is then removed.
  carts.remove(buyer.id, [await addToCart()])
  const ordered = () => carts.pick(buyer.id, [left]).map(({ quantity }) => quantity)
  let left = await addToCart(2, true)
  // The second purchase at once takes the place of the first: 1, and not 2 + 1.
  left = await addToCart(1, true)
  expect([inCart(), ordered()]).toEqual([[1], [1]])
  // These do add up with the piece that is there: 1 + 1 + 1 = 3 on a single line.
  for (const _ of [1, 2]) await addToCart(1)
  expect(inCart()).toEqual([3])
  // With an ordinary line present, the piece bought at once stands apart: the cart keeps its 3 and
  // the id in left picks 1.
  left = await addToCart(1, true)
  expect([inCart(), ordered()]).toEqual([[3], [1]])
  // The whole stock is too much, since the 3 in the cart count as well.
  await expect(addToCart(goods.skus[0].stock)).rejects.toThrow('库存不足')
  carts.remove(
    buyer.id,
    carts.of(buyer.id).map(({ id }) => id),
  )
  expect(inCart()).toEqual([])
})

test('a buyer reads the reasons of the platform, and of the region that looks after the shop', async () => {
  const { people, oversight, qualifications } = server.world
  const { lines } = await buy()
  const regions = people.members.filter(({ roles }) => roles.includes('regionAdmin'))
  for (const one of regions) {
    // The nickname as name tells later whose reason a buyer was shown.
    const reason = { type: 'RETURN_REASON', name: one.nickname, describe: '', status: 1, role: 'regionAdmin' } as const
    qualifications.promises.decide(qualifications.promises.save(one, reason).id, true, '')
  }
  const reasons = await ask<AfterSaleReason[]>(
    buyer,
    'GET',
    `/mall/order/return/apply/reason?orderItemId=${lines[0].id}`,
  )
  const named = regions.filter(({ nickname }) => reasons.some(({ name }) => name === nickname))
  expect(named).toEqual(regions.filter(one => oversight.oversees(one, goods.shop)))
  // Guards the comparison above: some region has to be missing, and the next check wants reasons
  // beyond those of the regions.
  expect(named.length).toBeLessThan(regions.length)
  expect(reasons.length).toBeGreaterThan(named.length)
})

test('a refund goes from the application over a refusal and an appeal to the money', async () => {
  const { sn: orderSn, lines } = await buy()
  const orderItemId = lines[0].id
  const apply = { orderType: 1, orderItemId, orderSn, reason: '不想要了', description: '', proofPic: '' }
  expect((await send(stranger, 'POST', '/mall/order/return/apply', apply)).code).toBe(500)
  const applyId = await ask(buyer, 'POST', '/mall/order/return/apply', apply)
  // The same application again is refused while the first is open, and the buyer can't agree to
  // his own refund.
  expect((await send(buyer, 'POST', '/mall/order/return/apply', apply)).code).toBe(500)
  expect((await send(buyer, 'POST', '/mall/order/refund/agree', { orderItemId })).code).toBe(500)

  await ask(seller, 'POST', '/mall/order/refund/reject', { orderItemId, orderSn, remarks: '已经打包' })
  const detail = () => ask<AfterSaleApply>(buyer, 'GET', `/mall/order/return/apply/${applyId}`)
  expect(await detail()).toMatchObject({ applyStatus: 5, refundReason: '已经打包', isAppeal: true })
  await ask(buyer, 'POST', '/mall/order/apply/appeal', {
    applyId,
    orderItemId,
    orderSn,
    remarks: '还没有发货',
    pic: '',
  })

  const admin = server.world.people.byPhone('13800000009')!
  const ruling = { orderSn, memberId: buyer.id, remarks: '支持退款', isRefund: true, applyId, orderItemId }
  expect((await send(seller, 'POST', '/mall/order/resolve/appeal', ruling)).code).toBe(500)
  await ask(admin, 'POST', '/mall/order/resolve/appeal', ruling)
  // The ruling is followed by an application the administrator files for the buyer, whom memberId
  // names. After it the buyer's first application stands at 12 and the line is refunded, without
  // the seller's consent.
  const filing = { orderType: 1, orderItemId, orderSn, memberId: buyer.id, role: 'admin', description: '支持退款' }
  await ask(admin, 'POST', '/mall/order/return/apply', filing)
  expect(await detail()).toMatchObject({ applyStatus: 12 })
  // What was never sent is paid with the ruling; refusing is over.
  expect((await send(seller, 'POST', '/mall/order/refund/reject', { orderItemId, remarks: '不行' })).code).toBe(500)
  expect(server.world.orders.bySn(orderSn)).toMatchObject({ status: 4, lines: [{ refunded: true }] })
})

test('sellers keep their own goods only, which buyers find once they have passed, unless they were taken off', async () => {
  const sku = {
    skuData: '[{"key":"净重","value":"2斤"}]',
    spuData: '[]',
    price: 19.9,
    costPrice: 10,
    stock: 8,
    pic: '/a.webp',
  }
  const { brands } = server.world.qualifications
  // Finds a brand of the seller's with true and one of somebody else's with false, by comparing
  // the outcome of the ownership test with isOwn.
  const brandId = (isOwn: boolean) =>
    brands.records.find(({ memberId }) => (memberId === goods.shop.memberId) === isOwn)!.id
  const form = {
    productId: 0,
    productName: '新品黄桃',
    description: '',
    categoryId: goods.category.id,
    brandId: brandId(true),
    shopId: goods.shop.id,
    albumPics: '/a.webp',
    detailHtml: '/b.webp',
    serviceIds: '',
    skus: [sku],
  }
  await refused(stranger, 'POST', '/mall/product/add', form)
  expect(await refused(seller, 'POST', '/mall/product/add', { ...form, brandId: brandId(false) })).toBe('品牌不存在')
  const id = await ask(seller, 'POST', '/mall/product/add', form)
  const search = () => ask<PageResult<ProductCard>>(undefined, 'POST', '/mall/product/search', { keywords: '新品黄桃' })
  const managed = async (query: string) =>
    (await ask<PageResult<ManagedProduct>>(seller, 'GET', `/mall/product/list?role=business&pageNum=1&${query}`))
      .list[0]
  const switchTo = (state: 'puton' | 'putoff') => `/mall/product/${state}/${id}`

  expect((await search()).total).toBe(0)
  expect(await managed('selectType=VERIFY')).toMatchObject({ id, publishStatus: false })
  expect(await refused(seller, 'POST', switchTo('puton'))).toContain('审核中')
  // Who decides sees it, nobody else does.
  for (const phone of ['13800000009', '13800000010'])
    await ask(server.world.people.byPhone(phone), 'GET', `/mall/product/detail/${id}`)
  await refused(buyer, 'GET', `/mall/product/detail/${id}`)
  server.world.goods.decide(id, false, '主图模糊')
  expect(await managed('verifyStatus=0&status=0&keywords=黄桃')).toMatchObject({ id, rejectDescribe: '主图模糊' })
  await refused(seller, 'POST', switchTo('puton'))

  // An empty list of skus keeps those saved before: the price of 19.9 is still found afterwards.
  // The change itself has to be passed again.
  const change = () => ask(seller, 'POST', '/mall/product/add', { ...form, productId: id, skus: [] })
  await change()
  server.world.goods.decide(id, true)
  // Passing puts the goods on sale although the seller's puton was refused, because he hasn't
  // taken them off.
  expect((await search()).list).toMatchObject([{ productId: id, price: 19.9 }])
  expect(await managed('selectType=PUTON')).toMatchObject({ id, publishStatus: true })

  for (const path of [`putoff/${id}`, `del/${id}`, `recommend/${id}/1`])
    await refused(stranger, 'POST', `/mall/product/${path}`)
  // Taken off by the seller, the goods stay off through a change and a pass, until he calls puton.
  await ask(seller, 'POST', switchTo('putoff'))
  await change()
  server.world.goods.decide(id, true)
  expect((await search()).total).toBe(0)
  await ask(seller, 'POST', switchTo('puton'))
  expect((await search()).total).toBe(1)

  // What was refused of its brand is not sold while that waits again; once it has passed, only a change can be refused.
  const offered = async () => (await search()).total
  const kept = { proxy: 0, relBrandId: undefined, logo: '/logo.png', qualificationPic: '' } as const
  const brand = brands.save(seller!, { ...kept, name: '黄桃人家' })
  server.world.goods.byId(id).brandId = brand.id
  // Each row gives the verdict, then how many are found while the brand waits and after it is
  // decided. A brand that waits for the first time doesn't stop the sale, its refusal does (1, 0);
  // waiting again keeps it stopped until it passes (0, 1); after that a refused change alters
  // nothing (1, 1).
  for (const [agree, whileWaiting, decided] of [
    [false, 1, 0],
    [true, 0, 1],
    [false, 1, 1],
  ] as const) {
    brands.save(seller!, { ...kept, name: '黄桃之家' }, brand.id)
    expect(await offered()).toBe(whileWaiting)
    brands.decide(brand.id, agree, '商标已过期')
    expect(await offered()).toBe(decided)
  }
})

test('buyers read a promise, a company and a brand as they have passed, their owner reads what waits', async () => {
  const { promises, companies, brands } = server.world.qualifications
  const promise = promises.byId(goods.promiseIds[0])
  const company = companies.byId(goods.shop.companyId)
  const brand = brands.byId(goods.brandId!)
  const before = [promise.describe, company.qualiName, brand.name]
  // Collects the three texts from two pages: the promise out of the JSON in the goods' labelIdsCh,
  // company and brand from the shop. The promise is looked up by name, which stays, while its
  // describe changes.
  const read = async (member: Member) => {
    const { labelIdsCh } = await ask<Product>(member, 'GET', `/mall/product/detail/${goods.id}`)
    const shop = await ask<ShopInfo>(member, 'GET', `/mall/user/shop/info?shopId=${goods.shop.id}`)
    const promised = (JSON.parse(labelIdsCh) as ServicePromise[]).find(({ name }) => name === promise.name)
    return [promised?.desc, shop.qualiName, shop.brands?.find(({ id }) => id === brand.id)?.name]
  }
  promises.save(seller, { ...promise, describe: '新承诺' }, promise.id)
  companies.save(seller, { ...company, qualiName: '新公司' }, company.id)
  brands.save(seller, { ...brand, name: '新品牌' }, brand.id)
  expect(await read(buyer)).toEqual(before)
  expect(await read(seller)).toEqual(['新承诺', '新公司', '新品牌'])
  // A refused change leaves buyers with the text that passed before; the seller still finds his
  // own words, marked as failed beside hasPassed.
  promises.decide(promise.id, false)
  expect(await read(buyer)).toEqual(before)
  const kept = `/mall/user/my/dict?type=PRODUCT_SERVE_PROMISE&role=business&id=${promise.id}`
  const { list } = await ask<{ list: DictEntry[] }>(seller, 'GET', kept)
  expect(list).toMatchObject([{ describe: '新承诺', verifyStatus: VerifyStatus.VERIFY_FAILED, hasPassed: true }])
  companies.decide(company.id, true)
  brands.decide(brand.id, true)
  expect((await read(buyer)).slice(1)).toEqual(['新公司', '新品牌'])
  // Switched off on the record itself, the promise drops out of what buyers read, so find yields
  // nothing and the first entry is undefined.
  promise.status = 0
  expect((await read(buyer))[0]).toBeUndefined()
})

test('a regional administrator does with the goods of his base what his desk offers, and with no others', async () => {
  const { goods: shelf, people, oversight, mall } = server.world
  const regional = people.byPhone('13800000008')!
  const one = (isOurs: boolean) => shelf.forSale().find(({ shop }) => oversight.oversees(regional, shop) === isOurs)!
  // Runs the same calls twice: with goods of another base each must be refused, with his own each
  // must be answered.
  for (const [item, call] of [
    [one(false), refused],
    [one(true), ask],
  ] as const) {
    const { id, skus } = item
    // While goods wait, their page is open to those who decide on them, so this is what tells his
    // goods from others. The calls after it are made on goods that have passed.
    item.verifyStatus = VerifyStatus.VERIFY_PENDING
    await call(regional, 'GET', `/mall/product/detail/${id}`)
    item.verifyStatus = VerifyStatus.VERIFY_PASSED
    const sku = { productId: id, skuId: skus[0].id, skuData: '[{"key":"净重","value":"1斤"}]', spuData: '[]' }
    // The order matters: puton follows putoff, and del comes last because the others need the
    // goods.
    for (const [path, body] of [
      [`recommend/${id}/1`],
      [`pub/${id}/0`],
      [`addRegionLib/${id}`, { libId: mall.libraries[0].id }],
      ['add/sku', { ...sku, price: 9, costPrice: 5, stock: 3, pic: '/a.webp' }],
      [`putoff/${id}`],
      [`puton/${id}`],
      [`del/${id}`],
    ] as const)
      await call(regional, 'POST', `/mall/product/${path}`, body)
  }
})

test('searches begin with what is named so, ranks count what is on sale, and unwanted goods stay away', async () => {
  const list = async (path: string, body?: unknown) =>
    (await ask<PageResult<ProductCard>>(buyer, body ? 'POST' : 'GET', path, body)).list
  const found = await list('/mall/product/search', { keywords: '鞋', pageSize: 100 })
  const named = found.map(({ productName }) => productName.includes('鞋'))
  // toSorted returns a new list with the matches in front. found must be in that order already:
  // [true, false, true] would become [true, true, false] and fail.
  expect(named).toEqual(named.toSorted((one, other) => Number(other) - Number(one)))

  const hot = () => list('/mall/product/recommend?selectType=HOT')
  const [first, , , fourth] = await hot()
  // The fourth of the hot list has to be told the same place, 4, on its own page.
  const { TOP } = await ask<ProductStatistic>(buyer, 'GET', `/mall/product/detail/${fourth.productId}/statistic`)
  expect(TOP![0]).toEqual({ type: 'TOP', value: 4 })

  await ask(buyer, 'POST', `/mall/user/product/notIntention/${first.productId}`)
  expect((await hot()).map(({ productId }) => productId)).not.toContain(first.productId)
})

test('a card has the price of the first SKU in stock, with which its page opens', async () => {
  const { id, name, skus } = server.world.goods.forSale().find(({ skus }) => skus.length > 1 && skus[1].stock > 0)!
  skus.forEach((sku, index) => (sku.price = 1000 * (index + 1)))
  const card = async () => {
    const search = { keywords: name, pageSize: 100 }
    const { list } = await ask<PageResult<ProductCard>>(buyer, 'POST', '/mall/product/search', search)
    const [own] = await ask<UserPrice[]>(buyer, 'GET', `/mall/product/user/price?productId=${id}`)
    return [list.find(({ productId }) => productId === id)?.price, own.price]
  }
  skus[0].stock = 9
  // The card has the list price and the second value is what the VIP pays, 5% less: 10 and 9.5,
  // then 20 and 19 when the first SKU has run out.
  expect(await card()).toEqual([10, 9.5])
  skus[0].stock = 0
  expect(await card()).toEqual([20, 19])
})

test('who keeps goods is not counted among those who have looked at them', async () => {
  const keepers = ['06', '09'].map(end => server.world.people.byPhone(`138000000${end}`)!)
  const one = server.world.goods.forSale().find(({ memberId }) => memberId === keepers[0].id)!
  const { views } = one
  for (const member of [...keepers, buyer]) await ask(member, 'GET', `/mall/product/detail/${one.id}`)
  // Three members have opened the page and the count is one higher, for the buyer.
  expect(one.views).toBe(views + 1)
})

test('goods have each of their sizes once', async () => {
  const [item] = server.world.goods.forSale().filter(({ skus }) => skus.length > 1)
  const owner = server.world.people.byId(item.memberId)
  const settings = { productId: item.id, spuData: '[]', price: 9, costPrice: 5, stock: 3, pic: '/a.webp' }
  // Builds the arguments that refused and ask share: the data of the SKU at place, saved under
  // skuId. as const keeps them a tuple, which the spread needs.
  const save = (skuId: number, place: number) =>
    [
      owner,
      'POST',
      '/mall/product/add/sku',
      { ...settings, skuId, skuData: JSON.stringify(item.skus[place].data) },
    ] as const
  await refused(...save(0, 0))
  // The second SKU can't take the data of the first, but in the last call it may keep its own: its
  // own entry doesn't count as a double.
  await refused(...save(item.skus[1].id, 0))
  await ask(...save(item.skus[1].id, 1))
})
