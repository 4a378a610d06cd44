/** What administrators decide, and that they decide on what they have read. */
import { beforeEach, expect, test } from 'vitest'
import type { AuditItem, AuditType, UserOverview } from '../src/types/audit'
import type { ManagedProduct, Product } from '../src/types/goods'
import type { ActionRow } from '../src/types/messages'
import type { RoleRegistration } from '../src/types/onboarding'
import type { PageResult } from '../src/types/request'
import type { ServeType } from '../src/types/services'
import type { ShopInfo } from '../src/types/shops'
import { createServer, type PlatformServer } from './app'
import { callsTo, type Calls } from './testing'
import { isPassed } from './world/audits'
import type { Member } from './world/people'

/**
 * Both are set anew before each test, because the tests decide on records, change their fields and
 * end with a world that no other test could start from.
 */
let server: PlatformServer
let calls: Calls
/**
 * Destructuring an empty array gives the three names the type Member but no value. They are
 * undefined until beforeEach has run, so nothing outside a test or hook may read them.
 */
let [platform, another, regional]: Member[] = []
beforeEach(() => {
  server = createServer()
  calls = callsTo(server)
  ;[platform, another, regional] = ['09', '20', '12'].map(end => server.world.people.byPhone(`138000000${end}`)!)
  // Replaces the whole list of roles, so whatever this member was in the samples is gone and he
  // acts as a marketAdmin alone. The tests need him as a second administrator beside platform.
  another.roles = ['marketAdmin']
})

/**
 * Reads the cards of one type as this administrator sees them, so two administrators may get
 * different lists. The page of 200 keeps a card from being missed because it stands on a later
 * page. Several tests take the first card for the one that was changed last.
 */
async function desk(administrator: Member, type: AuditType) {
  const path = `/mall/user/my/audit?type=${type}&pageSize=200`
  return (await calls.ask<PageResult<AuditItem>>(administrator, 'GET', path)).list
}
const remarks = '资料与实际不符'
/** The call that decides on a card, one way or the other. */
function verdict({ type, orderId, memberId, revision, url }: AuditItem, agree: boolean) {
  // The application's id stands nowhere on the card but in the query of its url. The base address
  // lets a relative url be parsed and has no other use. Without the parameter applyId is null,
  // which does no harm to the types that go to user/audit.
  const applyId = new URL(url, 'http://app').searchParams.get('applyId')
  const decision = agree ? 'agree' : 'reject'
  // An appeal has one path for both outcomes, so isRefund carries the decision in the body. For
  // the two refund types it is the last part of the path that says agree or reject.
  const ruling = { applyId, remarks, isRefund: agree }
  // These four types have routes of their own, and a type that is missing here falls through to
  // user/audit below. What the administrator has read goes along under different names: a goods
  // refund sends the card's revision as applyStatus.
  const calls: Partial<Record<AuditType, [path: string, body: object]>> = {
    PRODUCT_ORDER_REFUND: [`order/refund/${decision}`, { orderItemId: orderId, applyStatus: revision, remarks }],
    SERVICE_ORDER_REFUND: [`artisan/refund/${decision}`, { orderId, applyId, remarks }],
    ORDER_APPEAL: ['order/resolve/appeal', ruling],
    SERVICE_ORDER_APPEAL: ['artisan/resolve/appeal', { ...ruling, orderId }],
  }
  // The revision is what ties the verdict to the state that was read, so a test that wants a stale
  // verdict passes an old card. The route takes agree as 1 or 0, and the remarks are filled in for
  // a refusal alone.
  const audit = { type, orderId, memberId, revision, agree: Number(agree), remarks: agree ? '' : remarks }
  const [path, body] = calls[type] ?? ['user/audit', audit]
  // The const assertion keeps this a tuple of three, which lets a test spread it into ask, refused
  // or send right after the member who calls.
  return ['POST', `/mall/${path}`, body] as const
}

test('of two desks that decide at once one way and the other, the first holds, whatever it is about', async () => {
  // Takes the types from the world's own desks, so a type that is added there is tested as well.
  // Its samples must then hold at least two cards that both administrators see.
  for (const [type, { verdict: audited }] of server.world.desks) {
    const others = await desk(another, type)
    // A card that one of the two cannot see would be refused for that reason and prove nothing
    // about who came first. The url serves as the identity of a card across both lists.
    const cards = (await desk(platform, type)).filter(({ url }) => others.some(card => card.url === url))
    expect(cards.length, type).toBeGreaterThan(1)
    // One card is agreed to and another refused, so that each outcome is once the first and once
    // the late one. With two cards or more, the last and the first are never the same.
    for (const [card, agree] of [
      [cards.at(-1)!, true],
      [cards[0], false],
    ] as const) {
      await calls.ask(platform, ...verdict(card, agree))
      // The second administrator sends the very card that the first has decided on, with the
      // opposite answer. The pattern allows several wordings, since the desks do not refuse with
      // one common text.
      expect(await calls.refused(another, ...verdict(card, !agree)), type).toMatch(/已|变化|通过后/)
      // Not every desk has a verdict with records behind it. Where there is one, the record must
      // show the first decision, 1 for agreed and 0 for refused, which proves that the refused
      // call changed nothing.
      const record = audited?.byId(Number(card.orderId))
      if (record) expect(record.verifyStatus, type).toBe(Number(agree))
      // A return that was agreed to waits on, as such.
      expect(await desk(another, type), type).not.toContainEqual(card)
    }
  }
})

test('what has changed since it was read is refused, and so is a verdict that a card turns round', async () => {
  const { people, qualifications, services, school, broadcasts, types } = server.world
  const owner = people.byPhone('13800000004')!
  const promise = { type: 'SERVICE_SERVE_PROMISE', describe: '说到做到' }
  const service = { albumPics: '/a.webp', serveTypeId: types[''][0].childs![0].id, description: '' }
  const article = { content: '<p>分类放好</p>', subjectId: school.labels[0].subjectId, role: 'workman' }
  const basics = qualifications.registration(people.byPhone('13800000022')!.id, 'workman')!
  /** Each of them keeps its records in its own way. */
  const saved: Partial<Record<AuditType, (name: string, id?: number) => Promise<unknown>>> = {
    // Called without an id this makes a new record, and with one it changes that record. The loop
    // below relies on this for the first and the second save.
    PROMISE: (name, id) => calls.ask(owner, 'POST', '/mall/user/add/dict', { ...promise, id, name }),
    SERVICE: async (serviceName, serviceId) => services.save(owner, { ...service, serviceName, serviceId } as never),
    COLLEGE_ARTICLE: async (name, articleId) => school.save(owner, { ...article, name, articleId } as never),
    MEMBER_LIVE: async (name, id) => broadcasts.saveLive(owner, { name, id, profile: '口令', platformId: 1 } as never),
    // The id is left out here: a registration is found by its member and role, so saving it a
    // second time changes the same record.
    ROLE_REGISTER: async nickName =>
      qualifications.register(people.byId(basics.memberId), { ...basics, nickName } as never),
  }
  // Object.entries gives plain strings as keys, so the cast restores the audit types that desk
  // needs.
  for (const [type, save] of Object.entries(saved) as [AuditType, (name: string, id?: number) => unknown][]) {
    await save('免费上门')
    // The card must be read between the two saves. It then holds the revision of the first text,
    // and the verdict on it has to fail once the second text is saved.
    const read = (await desk(platform, type)).find(({ values }) => values.includes('免费上门'))!
    await save('收费上门', Number(read.orderId))
    expect(await calls.refused(platform, ...verdict(read, false)), type).toContain('已修改')
    const shown = (await desk(platform, type)).find(({ orderId }) => orderId === read.orderId)!
    expect(shown.values, type).toContain('收费上门')
    // Sent again after a lost answer it counts once; another one needs who has read the first.
    for (const _ of [1, 2]) await calls.ask(platform, ...verdict(shown, false))
    // The card still carries the revision from before the refusal. Turning the verdict round with
    // it is refused, although repeating the same verdict was accepted.
    await calls.refused(platform, ...verdict(shown, true))
  }
})

test("a verdict is turned round from its user's page, by who has read it there", async () => {
  const { people } = server.world
  const brand = people.byPhone('13800000006')!
  const [role] = await calls.ask<RoleRegistration[]>(platform, 'GET', `/mall/user/roles?memberId=${brand.id}`)
  // The overview names its rows differently from the audits, so REAL becomes MEMBER_REAL and BANK
  // stays. A row of another type gets undefined, which the filter below drops.
  const overview = async () =>
    (await calls.ask<UserOverview[]>(platform, 'GET', `/mall/user/stat/overview?adminId=${role.adminId}`)).map(
      ({ type, ...row }) => ({ ...row, type: ({ REAL: 'MEMBER_REAL', BANK: 'BANK' } as const)[type]! }),
    )
  const shops = `/mall/user/my/shops?pageNum=1&role=admin&adminId=${role.adminId}`
  const [shop] = (await calls.ask<PageResult<ShopInfo>>(platform, 'GET', shops)).list
  const passed = [
    ...(await overview()).filter(({ type }) => type),
    { ...role, type: 'ROLE_REGISTER' as const, orderId: role.adminId },
    { ...shop, type: 'SHOP' as const, orderId: shop.shopId },
  ]
  // Two rows of the overview, the role and the shop. The count guards the loop: if a row went
  // missing, its type would go untested without a failure.
  expect(passed).toHaveLength(4)
  for (const { type, orderId, revision } of passed) {
    const read = { type, orderId, revision, memberId: brand.id, url: 'http://app' } as AuditItem
    // A verdict that does not say what was read is refused. The undefined revision does not reach
    // the server at all, since JSON leaves such a field out.
    await calls.refused(platform, ...verdict({ ...read, revision: undefined }, false))
    await calls.ask(platform, ...verdict(read, false))
    // The other administrator sends the revision from before the refusal, so he has not read what
    // he would turn round.
    expect(await calls.refused(another, ...verdict(read, true)), type).toMatch(/已审批|通过后/)
  }
  // What its owner changes of a role counts at once: no refused change is left behind when that comes back.
  const [ended] = await calls.ask<RoleRegistration[]>(platform, 'GET', `/mall/user/roles?memberId=${brand.id}`)
  expect(ended).toMatchObject({ hasPassed: false, hasEnded: false })
})

test('a refused change leaves what had passed; refused once more that ends, and only that comes back', async () => {
  const { people, shops, qualifications } = server.world
  const brand = people.byPhone('13800000006')!
  const shop = shops.of(brand.id).find(shops.isRun)!
  // Kept as a plain value before anything changes, because shop is the live record and would
  // otherwise be compared with itself. The same goes for bankNo.
  const { tel } = shop
  const account = qualifications.payoutAccounts(brand.id).find(isPassed)!
  const { bankNo } = account
  const changed = [
    { type: 'SHOP', record: shop, change: () => shops.save(brand, { ...shop, tel: '400' }, shop.id) },
    {
      type: 'BANK',
      record: account,
      change: () => qualifications.accounts.save(brand, { ...account, bankNo: '400' }, account.id),
    },
  ] as const
  const shown = () => [shop.tel, qualifications.payoutAccounts(brand.id).find(({ id }) => id === account.id)!.bankNo]
  for (const { type, record, change } of changed) {
    change()
    // The default is evaluated at each call, so decide without a revision acts on the record as it
    // is at that moment. A revision that is passed in stands for what was read earlier.
    const decide = (agree: boolean, revision = record.revision) =>
      calls.ask(platform, ...verdict({ type, orderId: record.id, revision, url: 'http://app' } as AuditItem, agree))
    const [card] = await desk(platform, type)
    expect(card).toMatchObject({ orderId: record.id, hasPassed: true })
    await decide(false)
    // With the call before, the same refusal goes out three times. If a repeat counted as a new
    // verdict, it would end what had passed, and the next check would fail.
    for (const _ of [1, 2]) await decide(false, card.revision)
    expect([isPassed(record), ...shown()], type).toEqual([true, tel, bankNo])
    // This revision is read after the first refusal, so the next one is a verdict of its own and
    // ends what had passed. Sent twice, it again counts once.
    const { revision } = record
    for (const _ of [1, 2]) await decide(false, revision)
    expect(isPassed(record), type).toBe(false)
    await decide(true)
    // Agreeing now brings back the old telephone and bank number. The refused value 400 is not
    // revived by it.
    expect([isPassed(record), ...shown()], type).toEqual([true, tel, bankNo])
  }
})

test('nobody passes what he has written of an account; once another has, both can end it', async () => {
  const { accounts } = server.world.qualifications
  const account = accounts.records.find(isPassed)!
  // Uses send, since the answers are compared by their code and one of them is a failure. The
  // revision is read at each call, so none of the three fails for being stale. Without a url,
  // verdict parses the word undefined as a path and finds no applyId.
  const decide = (by: Member, agree: boolean) =>
    calls.send(by, ...verdict({ type: 'BANK', orderId: account.id, revision: account.revision } as AuditItem, agree))
  accounts.save(platform, { ...account, bankNo: '400' }, account.id)
  // The order matters, and the awaits keep it: the writer fails to pass his own change, another
  // administrator passes it, and after that the writer may refuse it.
  const decided = [await decide(platform, true), await decide(another, true), await decide(platform, false)]
  expect(decided.map(({ code }) => code)).toEqual([500, 200, 200])
})

test('goods whose change was refused sell on as they had passed, and their seller mends what he wrote', async () => {
  const { people, goods, shops, carts, orders } = server.world
  const [brand, buyer] = ['06', '01'].map(end => people.byPhone(`138000000${end}`)!)
  const one = goods.records.find(one => goods.isSaleable(one) && shops.byId(one.shop.id).memberId === brand.id)!
  const { id, name } = one
  const read = (member: Member) => calls.ask<Product>(member, 'GET', `/mall/product/detail/${id}`)
  // Starts from what the seller himself reads, which is his latest wording and not what buyers
  // see. The nested category, brand and shop are taken out of the form and sent as ids. Leaving
  // serviceIds empty removes the labels in his version, which the checks below tell apart from the
  // buyer's.
  const rename = async (productName: string, serviceIds = '') => {
    const { category, brand: own, shop, ...form } = await read(brand)
    const ids = { categoryId: category.categoryId, brandId: own?.brandId, shopId: shop!.shopId }
    return calls.ask(brand, 'POST', '/mall/product/add', { ...form, ...ids, productName, serviceIds, skus: [] })
  }
  await calls.ask(buyer, 'POST', `/mall/product/favorite/${id}`)
  const { labelIds } = await read(buyer)
  // Put in the cart while the goods are still on sale, so that the order fails because of the
  // change that waits and not because of the cart.
  const cart = carts.add(buyer.id, { goodsId: id, skuId: goods.firstSku(one)!.id, quantity: 1 })
  await rename('全网最低')
  // While the change waits the goods cannot be ordered, and the message names them as they had
  // passed. The unaudited name must not reach a buyer this way either.
  expect(() => orders.submit(buyer, [cart.id], buyer.addresses[0].addressId, {})).toThrow(`${name}已下架`)
  expect(await calls.refused(buyer, 'GET', `/mall/product/detail/${id}`)).toContain('暂停销售')
  const seen = await calls.ask<PageResult<ActionRow>>(
    buyer,
    'GET',
    '/mall/user/vfs/actions?actionType=FAVORITE&pageSize=200',
  )
  expect(seen.list.find(row => row.productId === id)).toMatchObject({ productName: name })
  const [card] = await desk(platform, 'PRODUCT')
  // The second call is a repeat and must not count as a second refusal, which would take the goods
  // off sale.
  for (const _ of [1, 2]) await calls.ask(platform, ...verdict(card, false))
  expect(await read(buyer)).toMatchObject({ productName: name, labelIds, isSaleable: true })
  const refusal = { verifyStatus: 0, rejectDescribe: remarks, hasPassed: true }
  // The seller gets his refused text together with the reason, while hasPassed tells him that an
  // earlier version still stands.
  expect(await read(brand)).toMatchObject({ productName: '全网最低', labelIds: '', ...refusal })
  const rows = `/mall/product/list?role=business&verifyStatus=0&keywords=全网最低`
  const refused = await calls.ask<PageResult<ManagedProduct>>(brand, 'GET', rows)
  expect(refused.list).toMatchObject([{ id, ...refusal, publishStatus: true }])
  const offered = `/mall/product/list?pageSize=200&keywords=${encodeURIComponent(name)}`
  const choice = await calls.ask<PageResult<ManagedProduct>>(buyer, 'GET', offered)
  // In the list of goods to choose from, a buyer finds them under the old name, as passed and
  // without a reason. The refusal is the seller's business.
  expect(choice.list.find(row => row.id === id)).toMatchObject({ name, verifyStatus: 1, rejectDescribe: '' })

  await rename('新包装')
  const [mended] = await desk(platform, 'PRODUCT')
  await calls.ask(platform, ...verdict(mended, true))
  // Once the mended text has passed there is one version again, so both readers must get the same.
  for (const reader of [buyer, brand])
    expect(await read(reader)).toMatchObject({ productName: '新包装', verifyStatus: 1 })
})

test('an owner reads on his own pages what he has written, also while that waits, and others of it nothing', async () => {
  const { shops, goods, qualifications, services, people, types } = server.world
  const [brand, workman] = ['06', '04'].map(end => people.byPhone(`138000000${end}`)!)
  const one = goods.forSale().find(({ memberId }) => memberId === brand.id)!
  const to = shops.of(brand.id).find(shop => shop !== one.shop)!
  goods.save(brand, { ...one, shop: to }, one.id)
  const rows = `/mall/product/list?role=business&shopId=${to.id}&keywords=${one.name}`
  // toMatchObject also compares the length of an array, so the goods must be listed once under the
  // new shop, though the move has not been audited.
  expect((await calls.ask<PageResult<ManagedProduct>>(brand, 'GET', rows)).list).toMatchObject([{ shopId: to.id }])

  const serveTypes = String(types[''].at(-1)!.childs![0].id)
  const experience = qualifications.experienceOf(workman.id, 'workman')!
  qualifications.experiences.save(workman, { ...experience, serveTypes }, experience.id)
  const offered = await calls.ask<ServeType[]>(workman, 'GET', '/mall/user/my/serve/types')
  expect(offered.flatMap(({ childs }) => childs!.map(({ id }) => String(id)))).toContain(serveTypes)

  const identity = qualifications.identityOf(workman.id)!
  qualifications.identities.save(workman, { ...identity, name: '王二' }, identity.id)
  expect(await calls.ask(workman, 'GET', '/mall/user/profit')).toMatchObject({ realVerifyStatus: 2 })
  // The refused change of name leaves the identity that had passed, so ssoinfo still reports 1.
  qualifications.identities.decide(identity.id, false, '照片不清楚')
  expect(await calls.ask(workman, 'GET', '/mall/user/ssoinfo'), 'he is proven').toMatchObject({ realIdentify: 1 })

  // He has chosen a promise of somebody else for his service.
  const promise = qualifications.promises.records.find(({ memberId }) => memberId === brand.id)!
  const service = services.all().find(({ memberId }) => memberId === workman.id)!
  // Written straight into the record, so that no change of the service itself waits here, but only
  // the change of the promise in the next step.
  service.serviceIds = String(promise.id)
  qualifications.promises.save(brand, { ...promise, describe: '假一赔百' }, promise.id)
  expect(services.view(service, '', true).serviceIdsCh).toContain(promise.describe)
})

test("a refund and an appeal wait for the administrator of the seller's base too", async () => {
  const { people, orders, afterSales } = server.world
  const brand = people.byPhone('13800000006')!
  const order = orders.all.find(
    ({ shop, status, lines }) => shop.memberId === brand.id && status === 3 && !lines[0].application,
  )!
  const application = orders.fileAfterSale(order, order.lines[0], '质量问题', '')
  // Compares the end of the url, because a mere search for applyId=1 would also find applyId=12.
  const isThere = async (type: AuditType) =>
    (await desk(regional, type)).some(({ url }) => url.endsWith(`applyId=${application.id}`))
  expect(await isThere('PRODUCT_ORDER_REFUND')).toBe(true)
  // An appeal goes against a refusal, so the application has to be rejected before it can reach
  // the second desk.
  afterSales.reject(application, '已拆封')
  afterSales.appeal(application, '没有拆封', '')
  expect(await isThere('ORDER_APPEAL')).toBe(true)
})

test('an album of a regional administrator is found once the platform has passed it; his goods are on sale', async () => {
  const { goods, mall } = server.world
  const top = () => calls.ask<PageResult<{ subjectName: string }>>(another, 'GET', '/mall/subject/top?pageNum=1')
  const isFirst = async () => (await top()).list[0].subjectName === '岳麓山下'
  const album = { subjectId: 0, subjectName: '岳麓山下', productIds: String(goods.forSale()[0].id) }
  await calls.ask(regional, 'POST', '/mall/user/add/subject', album)
  expect(await isFirst()).toBe(false)
  // Goods in an album that still waits are not held up by it.
  expect(goods.isSaleable(goods.byId(Number(album.productIds)))).toBe(true)
  const [card] = await desk(platform, 'SUBJECT')
  // The regional administrator sees to his album but cannot pass it himself, so the card is still
  // undecided for the platform's verdict.
  await calls.refused(regional, ...verdict(card, true))
  await calls.ask(platform, ...verdict(card, true))
  expect(await isFirst()).toBe(true)

  await calls.ask(regional, 'POST', '/mall/user/add/subject', {
    ...album,
    subjectId: card.orderId,
    subjectName: '山上',
  })
  // The album is still listed under the name that had passed, as the change to 山上 waits. After its
  // refusal the old name remains.
  expect(await isFirst()).toBe(true)
  const [change] = await desk(platform, 'SUBJECT')
  await calls.ask(platform, ...verdict(change, false))
  expect(await isFirst()).toBe(true)
  const hidden = goods.records.find(one => !goods.isSaleable(one))!
  await calls.refused(platform, 'POST', '/mall/user/add/subject', { ...album, productIds: String(hidden.id) })
  expect(mall.subjects()[0].goodsIds).not.toContain(hidden.id)

  // What its seller has deleted is in it no more, for who keeps it either.
  const [gone, left] = goods.forSale().slice(1)
  const chosen = { subjectId: card.orderId, subjectName: '山上', productIds: `${gone.id},${left.id}` }
  await calls.ask(platform, 'POST', '/mall/user/add/subject', chosen)
  goods.remove(platform, gone.id)
  const path = `/mall/user/subjects?pageNum=1&subjectId=${card.orderId}`
  const [kept] = (await calls.ask<PageResult<typeof chosen>>(platform, 'GET', path)).list
  expect(kept.productIds).toBe(String(left.id))
  // The form still names the deleted goods, yet saving it again is accepted, unlike the album
  // above that named goods not on sale.
  await calls.ask(platform, 'POST', '/mall/user/add/subject', chosen)
})

test('who waits hears that an administrator has let his record pass by saving it, and that a new transfer settles a refused one', async () => {
  const { people, qualifications, deposits, notices } = server.world
  const brand = people.byPhone('13800000006')!
  const latest = () => notices.platformOf(brand.id)[0]
  const { companies } = qualifications
  const company = companies.records.find(({ memberId, verifyStatus }) => memberId === brand.id && verifyStatus === 2)!
  // The second save meets a company that has passed already, so it must not tell the owner again.
  // The check below expects a single notice.
  for (const _ of [1, 2])
    await calls.ask(platform, 'POST', '/mall/user/add/company', { ...company, qualiId: company.id })
  const told = notices.platformOf(brand.id).filter(({ relId }) => relId === company.id)
  expect(told.map(({ content }) => content)).toEqual([`您的公司信息「${company.qualiName}」已通过审核`])

  const transfer = (waterNo: string) =>
    deposits.topUp(brand, { role: 'business', fee: '100', time: '2026-01-01', proofPic: '/p', waterNo } as never)
  const { id: orderId, revision } = transfer('1')
  const refusal = { type: 'DEPOSIT_MANUAL', orderId, revision, agree: 0, remarks }
  await calls.ask(platform, 'POST', '/mall/user/audit', refusal)
  // The notice holds its state as a function, which is kept from this one notice and called again
  // later. It gives 0 after the refusal and 1 once the second transfer has been sent.
  const { state } = latest()
  expect(state!()).toBe(0)
  transfer('2')
  expect(state!()).toBe(1)
})
