/*
 * Runs shop, goods, service and order scenarios against a server built in memory, partly through
 * its routes and partly by calling the stores of its world directly. Each test creates a server of
 * its own, so what one changes never reaches the next. Requests go through the helpers of callsTo:
 * ask hands back the answer, refused expects the call to fail and hands back the message. A
 * typical test takes accounts by phone, changes a shop or its goods, lets a verdict fall, and then
 * compares what different readers are told. Stores hand out live records, so a shop fetched early
 * shows later changes, and old values are copied first.
 */
import { expect, test } from 'vitest'
import type { UserOverview } from '../src/types/audit'
import type { ProductSearch } from '../src/types/goods'
import { VerifyStatus, type SelectOption } from '../src/types/options'
import { MallOrderStatus } from '../src/types/orders'
import type { PageResult } from '../src/types/request'
import { ServiceOrderStatus, type ServiceOrder } from '../src/types/serviceOrders'
import type { ShopInfo } from '../src/types/shops'
import { createServer } from './app'
import { callsTo } from './testing'
import type { Goods } from './world/goods'
import { sumOf } from './world/ledger'
import type { Member } from './world/people'
import type { Shop } from './world/shops'

const { ORDER_CLOSED, ORDER_PAID, ORDER_UNPAID } = MallOrderStatus

test("a branch lies where its address says, sells its owner's brands alone, and is his business until it has passed", async () => {
  const server = createServer()
  const { people, shops, qualifications, goods } = server.world
  // The two digits complete the phone number: '06' gives 13800000006.
  const account = (end: string) => people.byPhone(`138000000${end}`)!
  const [shopper, brand, elsewhere, own] = ['01', '06', '08', '12'].map(account)
  const { ask, refused } = callsTo(server)
  // The comparison with isOwn turns one search into two: for true it finds the first brand record
  // of this member, for false the first one of somebody else.
  const [mine, foreign] = [true, false].map(
    isOwn => qualifications.brands.records.find(({ memberId }) => (memberId === brand.id) === isOwn)!.id,
  )
  // Both brand ids are sent on purpose. The saved shop must keep mine and drop foreign without the
  // whole form being refused.
  const form = {
    name: '湘味坊梅溪湖店',
    tel: brand.phone,
    address: '长沙市开福区芙蓉中路88号',
    photo: '/p.png',
    relCategoryIds: goods.categories[0].children.map(({ id }) => id).join(),
    relBrandIds: `${mine},${foreign}`,
  }
  // Each case spoils one thing in a form that is accepted unchanged further down, so a refusal can
  // be put down to that one change: the caller, the brands, the category or the phone.
  for (const [caller, changes] of [
    [shopper, {}],
    [brand, { relBrandIds: String(foreign) }],
    [brand, { relCategoryIds: '1' }],
    [brand, { tel: '12345' }],
  ] as const)
    await refused(caller, 'POST', '/mall/user/add/shop', { ...form, ...changes })

  // Taken before the branch exists, to prove afterwards that adding one does not replace the main
  // shop, although the new shop comes first in the owner's list.
  const first = shops.mainOf(brand.id)
  expect(await ask(brand, 'POST', '/mall/user/add/shop', form)).toBe(1)
  const [shop] = shops.of(brand.id)
  expect(shop).toMatchObject({ name: form.name, region: '430105', brandIds: [mine], verifyStatus: 2 })
  expect(shops.mainOf(brand.id)).toBe(first)

  // Counts the shops of this name in the caller's administrator list, so 0 means that the branch
  // lies outside what he looks after.
  const listed = async (caller: Member) =>
    (await ask<PageResult<ShopInfo>>(caller, 'GET', `/mall/user/my/shops?role=admin&keywords=${form.name}`)).total
  const sold = goods.in(first).find(goods.isSaleable)!
  // The goods go into the cart while they still belong to the first shop. Moving them to the
  // waiting branch afterwards shows that the cart checks the shop when it is read, not just when
  // something is added.
  await ask(shopper, 'POST', '/mall/cart/add', { productId: sold.id, skuId: sold.skus[0].id, quantity: 1 })
  sold.shop = shop
  expect(JSON.stringify(await ask(shopper, 'GET', '/mall/cart?1=1'))).not.toContain(form.name)
  // The shop page and the page of goods sold there must follow the same rule: the administrator
  // whose list holds the branch may open both, the other one neither.
  for (const page of [`user/shop/info?shopId=${shop.id}`, `product/detail/${sold.id}`]) {
    await ask(own, 'GET', `/mall/${page}`)
    await refused(elsewhere, 'GET', `/mall/${page}`)
  }
  expect([await listed(own), await listed(elsewhere)]).toEqual([1, 0])

  // A number of its own in the same street is no move; a point on the map tells what the words leave out.
  for (const [changes, region] of [
    [{ name: '湘味坊北店' }, '430105'],
    [{ address: '芙蓉中路90号' }, '430105'],
    [{ address: '五一广场', lal: '28.193,112.989' }, '430102'],
    [{ address: '湘潭市雨湖区建设路1号' }, '430302'],
  ] as const) {
    // Read anew in each turn, because the save before has changed this same record. The third
    // address names no district, so the point has to decide: 430102. The fourth sends along
    // whatever point the shop then holds, and the words must still win: 430302.
    const { id: shopId, lal, address } = shop
    await ask(brand, 'POST', '/mall/user/add/shop', { ...form, lal, address, ...changes, shopId })
    expect(shop.region, JSON.stringify(changes)).toBe(region)
  }
})

test('those who look after a shop read what it has sold and not paid back, meals and services included', async () => {
  const server = createServer()
  const { people, shops, ledger, oversight } = server.world
  const { ask } = callsTo(server)
  const account = (end: string) => people.byPhone(`138000000${end}`)!
  for (const [owner, kind] of [
    [account('06'), 'D'],
    [account('07'), 'S'],
  ] as const) {
    // What the pages should add up to, taken straight from the ledger: trade of one type whose
    // seller is this owner.
    const sold = ledger.trade().filter(({ type, seller }) => type === kind && seller.memberId === owner.id)
    // Without any sales the comparison below could agree on zero and prove nothing.
    expect(sold.length).toBeGreaterThan(0)
    for (const viewer of ['01', '08', '09', '10', '12'].map(account).concat(owner)) {
      // Added up in whole cents, since sums of fractions drift: 12.34 becomes 1234. A page that
      // leaves the income out contributes NaN, which turns the whole sum into NaN.
      let income = 0
      for (const { id, verifyStatus } of shops.of(owner.id)) {
        // A shop in another state is not open to all of these viewers, so asking for it could fail
        // the test for a different reason.
        if (verifyStatus !== 1) continue
        const { ext, identify } = await ask<ShopInfo>(viewer, 'GET', `/mall/user/shop/info?shopId=${id}`)
        income += Math.round((ext.income ?? NaN) * 100)
        expect(identify).toBe(verifyStatus)
      }
      // toBe compares with Object.is, so NaN equals NaN here: a viewer without the right to change
      // the shop must not be told an income, and a plain 0 would fail.
      expect(income, viewer.nickname).toBe(oversight.mayChange(viewer, shops.mainOf(owner.id)) ? sumOf(sold) : NaN)
    }
  }
})

test('who has two shops and a trade is met under each id in what belongs to that role', async () => {
  const server = createServer()
  const calls = callsTo(server)
  const { people, shops, services } = server.world
  const owner = people.byPhone('13800000011')!
  const { businessId, merchantId } = owner.roleIds
  // Opens a shop by the id of a role rather than of a shop. The reader is simply the first member,
  // as the name is open to others.
  const opened = async (id: number) =>
    (await calls.ask<ShopInfo>(people.members[0], 'GET', `/mall/user/shop/info?adminId=${id}`)).name
  const local = shops.applied(owner.id, 'merchant')!
  // Moves the merchant's shop to the front of the records: when one is local the result is -1. A
  // lookup by businessId that took the owner's first shop whatever its role would now give the
  // wrong name.
  shops.records.sort((one, other) => Number(other === local) - Number(one === local))
  expect(await opened(merchantId)).toBe(local.name)
  expect(await opened(businessId)).not.toBe(local.name)

  const platform = people.byPhone('13800000009')!
  const ofBrand = shops.of(owner.id).filter(({ role }) => role === 'business')
  for (const [id, own] of [
    [merchantId, [local]],
    [businessId, ofBrand],
  ] as const) {
    // The id is appended as the last parameter, so each path has to end in ? or &.
    const asked = <Answer>(path: string) => calls.ask<Answer>(platform, 'GET', `/mall/user/${path}adminId=${id}`)
    // List, first entry of the status groups and overview are asked separately, and all have to
    // count the shops of this one role, not everything the owner has.
    expect((await asked<PageResult<ShopInfo>>('my/shops?role=admin&')).total).toBe(own.length)
    expect((await asked<SelectOption<number>[]>('shop/verify/group?role=admin&'))[0].value).toBe(own.length)
    const overview = await asked<UserOverview[]>('stat/overview?')
    expect(overview.find(({ type }) => type === 'SHOP')!.counts).toBe(own.length)
  }

  const form = { serviceName: '擦窗', albumPics: '/a.webp', serveTypeId: local.categoryIds[0], address: '' }
  // The same form is saved under both roles. As a merchant the service takes the address of his
  // shop, as a workman it keeps the one in the form.
  const offered = (role: string) => services.save(owner, { ...form, role } as never)
  expect(offered('merchant').place.address).toBe(local.address)
  expect(offered('workman').place.address).toBe('')
})

test('an attribute is deleted, and does not come back by what another phone still shows', async () => {
  const server = createServer()
  const { ask, refused } = callsTo(server)
  const brand = server.world.people.byPhone('13800000006')!
  const [set] = server.world.attributeSets.of(brand.id)
  // The rest pattern copies the remaining attributes into a new array, so the deletion below
  // cannot alter what is expected.
  const [{ id: attrId, name }, ...others] = set.attributes
  // What a page opened before the deletion would still send. It carries the old attrId, and that
  // must not let the add route create the attribute again.
  const shown = { attrId, categoryId: set.id, name, inputList: '红色' }
  await ask(brand, 'POST', '/mall/product/del/attribute', shown)
  await refused(brand, 'POST', '/mall/product/add/attribute/category/attr', shown)
  expect(set.attributes).toEqual(others)
})

test('goods keep their freight when the template that was chosen is gone, and are not published without it', async () => {
  const server = createServer()
  const { people, goods, freights } = server.world
  const { ask, refused } = callsTo(server)
  const brand = people.byPhone('13800000006')!
  const one = goods.records.find(({ shop, skus }) => shop.memberId === brand.id && skus.length)!
  // The owner needs at least two templates: one that stays on the goods and one that is removed
  // before it is chosen.
  const [kept, gone] = freights.of(brand.id)
  one.freightId = kept.id
  freights.remove(brand, gone.id)
  const choose = (freightIds: number | '') => ({ productId: one.id, freightIds })
  // The refusal has to come before anything is written, which the next check proves: the goods
  // still hold the template they had.
  expect(await refused(brand, 'POST', '/mall/product/update/freight', choose(gone.id))).toBe('运费模板不存在')
  expect(one.freightId).toBe(kept.id)

  const form = {
    productName: '桂花糕',
    shopId: one.shop.id,
    categoryId: one.category.id,
    albumPics: '/p.png',
    detailHtml: '/p.png',
    skus: [
      {
        name: '一盒',
        skuData: '[{"key":"规格","value":"一盒"}]',
        spuData: '[]',
        pic: '/p.png',
        price: 20,
        costPrice: 9,
        stock: 5,
      },
    ],
  }
  expect(await refused(brand, 'POST', '/mall/product/add', { ...form, freightIds: gone.id })).toBe('运费模板不存在')
  // The same form passes once no template is named, so the refusal above was due to the removed id
  // and not to another field.
  await ask(brand, 'POST', '/mall/product/add', { ...form, freightIds: null })

  // Choosing no template is allowed and clears the field, unlike choosing one that is gone.
  await ask(brand, 'POST', '/mall/product/update/freight', choose(''))
  expect(one.freightId).toBeUndefined()
})

test('others read a shop, and find what is served there, as it has passed last', async () => {
  const server = createServer()
  const { people, shops, services, serviceOrders, desks } = server.world
  const { ask } = callsTo(server)
  const [guest, owner] = ['01', '07'].map(end => people.byPhone(`138000000${end}`)!)
  const shop = shops.applied(owner.id, 'merchant')!
  // The service has to point to this very shop record, so that its order takes the address from
  // there.
  const offered = services.all().find(one => one.place === shop && services.isOffered(one) && !one.templateId)!
  Object.assign(offered, { servicePlace: 1, isTending: false, isBooking: false })
  const order = { serviceId: offered.id, skus: [{ skuId: offered.skus[0].skuId, quantity: 1 }] }
  offered.skus[0].price = 0
  const { orderId } = serviceOrders.submit(guest, order as never)
  // Gives the address on the shop page as the reader sees it, and then the one on the order, which
  // is read as the guest whoever the reader is.
  const told = async (reader: Member) => {
    const { address } = await ask<ShopInfo>(reader, 'GET', `/mall/user/shop/info?shopId=${shop.id}`)
    const { address: place } = await ask<ServiceOrder>(guest, 'GET', `/mall/artisan/order/detail?orderId=${orderId}`)
    return [address, place]
  }
  // The old address is copied before the save, because the shop record itself takes the new one at
  // once.
  const [before, after] = [shop.address, '长沙市岳麓区麓山南路2号']
  shops.save(owner, { ...shop, address: after }, shop.id)
  const { verdict } = desks.get('SHOP')!
  // Three stages of one change: undefined is the time before any verdict, then it is refused, then
  // passed. Others read the old address in the first two and the new one in the third.
  for (const agree of [undefined, false, true]) {
    if (agree !== undefined) verdict!.decide(shop.id, agree, '地址不符', shop.revision)
    const counts = agree ? after : before
    expect([agree, ...(await told(guest))]).toEqual([agree, counts, counts])
    // The owner sees his own latest text throughout, while the order keeps to the address that
    // counts for others.
    expect(await told(owner)).toEqual([after, counts])
  }
})

test('a name that has not passed stands on no order, and nothing is found by it', async () => {
  const { people, shops, goods, orders, notices } = createServer().world
  const shop = shops.mainOf(people.byPhone('13800000006')!.id)
  const [sold] = goods.search({ shopId: shop.id } as ProductSearch)
  const buyer = people.byPhone('13800000001')!
  const before = shop.name
  const found = (keywords: string) => goods.search({ keywords } as ProductSearch)
  shops.save(people.byId(shop.memberId), { ...shop, name: '央视官方旗舰店' }, shop.id)
  // The first turn checks the name while it waits, the second after it has been refused. In both,
  // new orders and the search must keep to the old name.
  for (const agree of [undefined, false]) {
    if (agree === false) shops.decide(shop.id, agree, '冒用名称', shop.revision)
    const { placed } = orders.place(buyer, [{ goods: sold, sku: sold.skus[0], quantity: 1 }], buyer.addresses[0])
    expect(placed[0].shopName).toBe(before)
    expect(found('央视官方')).toEqual([])
    expect(found(before)).toContain(sold)
  }
  // Nor does a shop that was closed take another name before whoever still has an order there.
  shops.decide(shop.id, false, '售假，关闭店铺', shop.revision)
  // Renaming a closed shop leaves a change waiting. The next refusal falls on that change, and it
  // takes a further, agreeing verdict to open the shop again under its old name.
  shops.save(people.byId(shop.memberId), { ...shop, name: '央视官方旗舰店' }, shop.id)
  expect(shop.name).toBe(before)
  shops.decide(shop.id, false, '冒用名称', shop.revision)
  shops.decide(shop.id, true, '', shop.revision)
  expect(shop, 'open again, as it was').toMatchObject({ name: before, verifyStatus: VerifyStatus.VERIFY_PASSED })
  // The notice has to quote the name that passed, not the one that was refused.
  const told = notices.platformOf(shop.memberId).map(({ content }) => content)
  expect(told).toContain(`您的店铺「${before}」已通过审核`)
})

test('a shop that a verdict closes takes its unpaid orders and its coupons along; what is paid goes on', async () => {
  const server = createServer()
  const { people, shops, goods, orders, coupons, bills, services, serviceOrders } = server.world
  const { ask } = callsTo(server)
  const [buyer, brand, merchant] = ['01', '06', '07'].map(end => people.byPhone(`138000000${end}`)!)
  // A refusal given to a shop that is running closes it. The revision is read at the call, so that
  // the verdict refers to the shop as it stands; one without a revision counts as 0.
  const close = (shop: Shop) => shops.decide(shop.id, false, '售假，关闭店铺', shop.revision ?? 0)
  const buy = (among: Goods[]) => {
    const wanted = among.map(one => ({ goods: one, sku: one.skus[0], quantity: 1 }))
    return orders.place(buyer, wanted, buyer.addresses[0])
  }
  // Two running shops are needed, because the coupon must outlive the closing of the first.
  const [shop, branch] = shops.of(brand.id).filter(shops.isRun)
  const sold = goods.forSale().find(one => one.shop === shop)!
  const elsewhere = goods.forSale().find(one => one.shop.memberId !== brand.id)!
  // The first purchase spans two sellers and becomes two orders under one bill, so closing one
  // shop can be seen to leave the other order standing.
  const [unpaid, paid] = [buy([sold, elsewhere]), buy([sold])]
  bills.pay(paid.bill.billOrderId, buyer)
  // Read after both purchases. Closing gives back the piece of the unpaid order but not that of
  // the paid one: 10 left here would become 11, not 12.
  const stock = sold.skus[0].stock
  const issued = coupons.issued.filter(({ memberId, role }) => memberId === brand.id && role === 'business')
  const open = issued.find(coupons.isOpen)!

  close(shop)
  expect(unpaid.placed.map(({ status }) => status)).toEqual([ORDER_CLOSED, ORDER_UNPAID])
  expect(sold.skus[0].stock).toBe(stock + 1)
  // The bill must shrink to the order that is left, or the buyer would pay for the closed one too.
  expect(unpaid.bill.amount).toBe(unpaid.placed[1].pay)
  expect(paid.placed[0].status).toBe(ORDER_PAID)
  // It counts in his other shop, as long as that runs.
  expect(coupons.isOpen(open)).toBe(true)
  const offered = (id: number) => ask<unknown[]>(buyer, 'GET', `/mall/service/product/available/coupon?shopId=${id}`)
  expect(await offered(shop.id)).toEqual([])
  expect(await offered(branch.id)).not.toEqual([])
  // The list is filtered anew, so the shop closed above is left out. With no shop running, nothing
  // backs the coupon; reopening one makes it usable again, so closing must not end it for good.
  for (const other of shops.of(brand.id).filter(shops.isRun)) close(other)
  expect(coupons.isBacked(open)).toBe(false)
  shops.decide(shop.id, true, '', shop.revision)
  expect(coupons.isOpen(open)).toBe(true)

  const local = shops.applied(merchant.id, 'merchant')!
  const dish = services
    .all()
    .find(one => one.memberId === merchant.id && services.isOnMenu(one) && services.isPublic(one))!
  const lines = [{ serviceId: dish.serviceId, skuId: dish.skus[0].skuId, quantity: 1 }]
  // Each call submits a fresh order, which gives one meal to leave unpaid and one to pay.
  const order = () => serviceOrders.submitLocal(buyer, { lines, address: '自取', couponIds: [] } as never)
  const [meal, paidMeal] = [order(), order()]
  bills.pay(paidMeal.bill!.billOrderId, buyer)
  // Copied before the shop closes, so that the later check compares with the state payment had led
  // to.
  const { status } = paidMeal
  close(local)
  expect(meal.status).toBe(ServiceOrderStatus.SERVICE_CANCELLED)
  expect(paidMeal.status).toBe(status)
  // Whoever waits for his meal still finds whose it is.
  const { name } = await ask<ShopInfo>(buyer, 'GET', `/mall/user/shop/info?shopId=${local.id}`)
  expect(name).toBe(local.name)
})

test('a shop passes once its company has, and buyers read neither company nor brand before', async () => {
  const server = createServer()
  const { people, shops, qualifications, desks } = server.world
  const { ask } = callsTo(server)
  const [guest, owner, platform] = ['01', '06', '09'].map(end => people.byPhone(`138000000${end}`)!)
  const { companies, brands } = qualifications
  const shop = shops.mainOf(owner.id)
  const pics = { qualificationPic: '/licence.png', bankPic: '/permit.png' }
  const papers = { qualificationNo: '91430102MA4L00062Y', qualiAddress: '长沙', artificialPerson: '李然', ...pics }
  const company = companies.save(owner, { qualiName: '新公司', ...papers })
  const logo = { logo: '/logo.png', qualificationPic: '' }
  const brand = brands.save(owner, { proxy: 0, relBrandId: undefined, name: '新品牌', ...logo })
  // The new brand is added to a copy of the list, so the shop's own brands stay as they are until
  // the change is saved.
  const change = { ...shop, companyId: company.id, brandIds: [...shop.brandIds, brand.id] }
  // Looks the shop up among the waiting entries on every call, as its first value changes with the
  // state of the company. It is undefined when the shop is not waiting.
  const hint = () =>
    desks
      .get('SHOP')!
      .waiting()
      .find(({ orderId }) => orderId === shop.id)?.values[0].value
  // What a guest is told: the company's name and whether the new brand is shown.
  const read = async () => {
    const info = await ask<ShopInfo>(guest, 'GET', `/mall/user/shop/info?shopId=${shop.id}`)
    return [info.qualiName, info.brands?.some(({ name }) => name === '新品牌')]
  }
  const [before] = await read()
  // An administrator's own change waits for it as well.
  for (const editor of [owner, platform]) {
    shops.save(editor, change, shop.id)
    expect(hint()).toContain('请先通过公司信息「新公司」')
    expect(() => shops.decide(shop.id, true)).toThrow('请先通过公司信息「新公司」')
  }
  // A refused company turns the advice round: instead of waiting for it, the desk is told to
  // refuse the shop as well.
  companies.decide(company.id, false, '执照过期')
  expect(hint()).toContain('请选择“不通过”')
  expect(await read()).toEqual([before, false])
  // Its owner sends the form back as it was, and the company waits once more.
  const carried = brands.records.filter(({ id }) => change.brandIds.includes(id))
  const form = { ...shop, ...papers, qualiName: '新公司', shopId: shop.id, categories: shop.categoryIds }
  await ask(owner, 'POST', '/mall/user/apply/shop', {
    ...form,
    brands: carried.map(one => ({ ...one, brandId: one.id })),
  })
  expect(hint()).toContain('请先通过')
  // The company has to come first, since deciding the shop before it throws, as seen above.
  companies.decide(company.id, true)
  shops.decide(shop.id, true)
  // The brand has had no verdict of its own, so it stays hidden even though the shop that lists it
  // has passed.
  expect(await read()).toEqual(['新公司', false])
})
