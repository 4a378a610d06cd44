/** Who may change, see and decide what. */
import { beforeEach, expect, test, vi } from 'vitest'
import { VerifyStatus } from '../src/types/options'
import type { RoleName } from '../src/types/user'
import { createServer, type PlatformServer } from './app'
import { callsTo, type Calls } from './testing'
import type { Audited } from './world/audits'
import type { Member } from './world/people'
import { asPerson } from './world/roles'
import { asWritten } from './world/shelves'

const { VERIFY_FAILED, VERIFY_PASSED, VERIFY_PENDING } = VerifyStatus
/**
 * Set anew before each test. Tests overwrite records and roles directly through `server.world`, so
 * a server shared between them would let the order of the tests decide what each one finds.
 */
let server: PlatformServer
let calls: Calls
/**
 * Destructuring an empty array leaves all five undefined until `beforeEach` has filled them. They
 * can be used inside a test, or in a function that a test calls, but not while the module is being
 * loaded.
 */
let [regional, platform, marketing, inside, outside]: Member[] = []

beforeEach(() => {
  server = createServer()
  calls = callsTo(server)
  // The statement after this one opens with a bracket, hence the semicolon in front of it: without
  // that, the bracket would be read as an index on `server.world`. The endings complete the phone
  // numbers, so '08' gives 13800000008, the regional administrator.
  const { people, oversight } = server.world
  ;[regional, platform, marketing] = ['08', '09', '10'].map(end => people.byPhone(`138000000${end}`)!)
  const workmen = people.members.filter(({ roles }) => roles.includes('workman'))
  // Asked for the role of a workman and not for the person, since the base that counts is that of
  // the role. The first workman whom the regional administrator oversees becomes `inside`, the
  // first whom he does not becomes `outside`. The seeded people have to include one of each.
  const isInside = ({ id }: Member) => oversight.oversees(regional, { memberId: id, role: 'workman' })
  inside = workmen.find(isInside)!
  outside = workmen.find(member => !isInside(member))!
})

const article = (subjectId: number) => ({ name: '换季收纳', content: '<p>分类放好</p>', subjectId, role: 'workman' })
const live = { name: '直播间', profile: '口令', platformId: 1 }

// Both owners go through the same calls by the same administrator. For `outside` each call has to
// be refused and for `inside` each has to succeed, so a refusal can't come from a malformed path
// or body: the other pass would fail on it.
test('a regional administrator changes only what belongs to his base, and what he writes waits for an audit', async () => {
  const { services, school, broadcasts, types } = server.world
  const service = {
    serviceName: '擦窗',
    albumPics: '/a.webp',
    serveTypeId: types[''][0].childs![0].id,
    description: '',
  }
  const subjectId = school.labels[0].subjectId
  for (const [owner, call] of [
    [outside, calls.refused],
    [inside, calls.ask],
  ] as const) {
    // What follows uses two keys of a saved service: the paths and the form of the sku take
    // `serviceId`, while the audit at the end of the test takes `id`.
    const serviceId = services.save(owner, service as never).serviceId
    const articleId = school.save(owner, article(subjectId) as never).id
    broadcasts.saveLive(owner, live as never)
    broadcasts.saveAdvert(owner, { name: '广告', pic: '/a.webp' } as never)
    // The live and the advert just saved are read from the front of their lists, so the test
    // counts on new records being put there. With another order the calls below would aim at
    // somebody else's record.
    const [{ id: liveId }, { adId }] = [broadcasts.lives.records[0], broadcasts.adverts[0]]
    // The order matters: the deletions come last, because the calls before them need the service,
    // the article and the live still to be there.
    for (const [method, path, body] of [
      ['PUT', `/mall/service/putoff/${serviceId}`],
      ['POST', '/mall/service/publish/sku', { serviceId, skuData: '一次', price: 1 }],
      ['POST', '/mall/college/add/article', { ...article(subjectId), articleId }],
      ['POST', `/mall/college/pub/article/${articleId}/0`],
      ['PUT', `/mall/user/ad/${adId}/status/0`],
      ['POST', '/mall/user/add/live', { ...live, id: liveId }],
      ['PUT', `/mall/service/del/${serviceId}`],
      ['PUT', `/mall/college/del/article/${articleId}`],
      ['POST', `/mall/user/del/live/${liveId}`],
    ] as const) {
      await call(regional, method, path, body)
      // Checked after every call, not just after those on the article. A refused call must not
      // have moved its status, and neither may a permitted one let it pass, not even the one that
      // publishes. Once the article is deleted `find` gives undefined, and the fallback lets the
      // check hold for the calls that remain.
      expect(school.articles.find(({ id }) => id === articleId)?.verifyStatus ?? VERIFY_PENDING).toBe(VERIFY_PENDING)
    }
  }
  // The paths handed in already carry a query, so the page size is joined with `&`. The large page
  // is there to get the whole list in one answer; an owner on a second page would go unchecked.
  const owners = async (path: string, key: string) => {
    const { list } = await calls.ask<{ list: Record<string, number>[] }>(regional, 'GET', `${path}&pageSize=200`)
    return new Set(list.map(row => row[key]))
  }
  // The ids in these lists are resolved with `byRoleId` before the person's own id is compared. An
  // id that belongs to nobody makes the test throw instead of being passed over.
  const isOurs = (id: number) =>
    server.world.oversight.mayChange(regional, asPerson(server.world.people.byRoleId(id)!.id))
  for (const [path, key] of [
    ['/mall/service/pub/list?role=admin', 'memberId'],
    ['/mall/college/pub/articles?role=admin', 'userId'],
  ])
    expect(
      [...(await owners(path, key))].filter(id => !isOurs(id)),
      path,
    ).toEqual([])
  // The service is saved while the body is built, so it is new and waits for its verdict. The
  // refusal therefore comes from whose it is, not from its having been decided already.
  await calls.refused(regional, 'POST', '/mall/user/audit', {
    type: 'SERVICE',
    agree: 1,
    orderId: services.save(outside, service as never).id,
  })
})

test('a post for its region is read there and by its author, under the role in which he wrote it', async () => {
  const { school, people, qualifications } = server.world
  const { region } = qualifications.registration(inside.id, 'workman')!
  // The two readers differ in the region of their address alone: the first, 13911110000, lives in
  // the region of the author's registration, the second, 13911110001, in 110105. What one may read
  // and the other may not is thus decided by the region.
  const readers = [region, '110105'].map((region, index) => {
    const reader = people.addMember(`1391111000${index}`, '读者')
    people.saveAddress(reader, { name: '读者', phone: reader.phone, region, detailAddress: '1号' })
    return reader
  })
  const form = { ...article(school.labels[0].subjectId), productIds: '5,6' }
  const post = school.save(inside, form as never)
  // Written straight into the record to skip the audit. Passed but not public is the state in
  // which the region decides; a post still waiting could be hidden for that reason instead.
  Object.assign(post, { verifyStatus: VERIFY_PASSED, isPublic: false })
  // Tells whether the post is in the author's list as this reader gets it. A reader without a
  // login is served the list too, just without the post, whereas the single article further down
  // answers him with 401.
  const reads = async (reader: Member | undefined, role = 'workman') => {
    const path = `/mall/college/pub/articles?role=${role}&adminId=${inside.id}&pageSize=200`
    const { list } = await calls.ask<{ list: { articleId: number }[] }>(reader, 'GET', path)
    return list.some(({ articleId }) => articleId === post.id)
  }
  expect(await Promise.all([inside, ...readers, undefined].map(reader => reads(reader)))).toEqual([
    true,
    true,
    false,
    false,
  ])
  // The author comments first so that there is a comment whose replies can be asked for. Without
  // it the lookup of `parentId` below would find nothing and throw.
  await calls.ask(inside, 'POST', '/mall/college/article/comment', { articleId: post.id, content: '欢迎提问' })
  for (const path of [
    `article?articleId=${post.id}`,
    `article/comments?articleId=${post.id}`,
    `article/comment/reply?parentId=${school.comments.find(({ articleId }) => articleId === post.id)!.id}`,
  ]) {
    await calls.ask(readers[0], 'GET', `/mall/college/${path}`)
    await calls.refused(readers[1], 'GET', `/mall/college/${path}`)
    // `send` is used here since the code itself is of interest: a guest has to be told to log in,
    // which is something other than the refusal that a member from another region gets.
    expect((await calls.send(undefined, 'GET', `/mall/college/${path}`)).code, path).toBe(401)
  }
  expect(await reads(inside, 'seller')).toBe(false)

  // Goods that are taken off it are gone; a form that does not know them leaves them.
  for (const [productIds, left] of [
    [undefined, [5, 6]],
    ['6', [6]],
    ['', []],
  ] as const) {
    // The three rounds build on each other. The form without `productIds` has to come first, while
    // both goods are still on the post: it leaves 5 and 6, '6' then leaves 6 alone, and the empty
    // list takes that one off as well.
    await calls.ask(inside, 'POST', '/mall/college/add/article', { ...form, articleId: post.id, productIds })
    expect(asWritten(post).goodsIds).toEqual(left)
  }
})

// `own` is the regional administrator who looks after the seller, and `regional` the one who looks
// after `inside`. Each record is first tried by the wrong one of the two and then changed by the
// right one, so both the refusal and the permission are shown with the same body.
test('a regional administrator keeps the records of members of his base, and what he saves waits for an audit', async () => {
  const { qualifications, shops, goods, people } = server.world
  const seller = people.byPhone('13800000006')!
  const own = people.byPhone('13800000012')!
  const { identities, accounts, companies, brands, promises, experiences } = qualifications
  // The first record of a member on a shelf. The assertion at its end means that the seeded seller
  // has to own one of each kind asked for below.
  const of = <Record extends { memberId: number }>({ records }: { records: Record[] }, { id }: Member) =>
    records.find(({ memberId }) => memberId === id)!
  const [shop, one, brand] = [of(shops, seller), of(goods, seller), of(brands, seller)]
  const [company, account, identity] = [of(companies, seller), of(accounts, seller), of(identities, seller)]
  const promise = promises.save(seller, { type: 'PRODUCT_SERVE_PROMISE', role: 'business', status: 1 } as never)
  const experience = of(experiences, inside)
  const codes = { deviceNo: '', checkCode: '' }
  // The check of the picture code is replaced by one that does nothing, so that forms for a bank
  // account can be sent without a code having been drawn and read.
  vi.spyOn(server.world.codes, 'checkPicture').mockImplementation(() => {})
  // The forms name the record they change by a key of their own, such as `bankId` or `shopId`.
  // Mind the spelling of the company: the bank account takes `relQualId`, the shop takes
  // `relQualiId`.
  const paid = { ...account, ...codes, type: 1, bankId: account.id, relQualId: company.id }
  const shown = { ...shop, shopId: shop.id, relQualiId: company.id, relBrandIds: `${brand.id}` }
  const sold = { productId: one.id, productName: '换了名字', shopId: one.shop.id, categoryId: one.category.id }

  for (const [keeper, record, method, path, body] of [
    [own, brand, 'POST', '/mall/user/add/brand', { ...brand, brandId: brand.id, proxy: 0 }],
    [own, company, 'POST', '/mall/user/add/company', { ...company, qualiId: company.id }],
    [own, identity, 'PUT', '/mall/user/apply/real', { ...identity, realId: identity.id }],
    [own, account, 'POST', '/mall/user/apply/bank', paid],
    [own, promise, 'POST', '/mall/user/add/dict', { ...promise, name: '七天无理由', describe: '不影响再次销售' }],
    [own, shop, 'POST', '/mall/user/add/shop', { ...shown, relCategoryIds: shop.categoryIds.join() }],
    [own, one, 'POST', '/mall/product/add', { ...sold, albumPics: one.pic, detailHtml: one.pic }],
    [regional, experience, 'POST', '/mall/user/apply/experience', { ...experience, experId: experience.id }],
  ] as const) {
    const other = keeper === own ? regional : own
    // Set to passed before each round, because a change from passed to pending is what shows that
    // the save asked for an audit. After the refused call it still has to be passed.
    record.verifyStatus = VERIFY_PASSED
    expect(await calls.refused(other, method, path, body), path).toBe('没有权限')
    expect(record.verifyStatus, path).toBe(VERIFY_PASSED)
    await calls.ask(keeper, method, path, body)
    // Read through `asWritten`, which gives the record with the change that waits. The `memberId`
    // is compared as well: the record stays with the seller or with `inside`, and does not go over
    // to the administrator who saved it.
    expect(asWritten<object>(record), path).toMatchObject({
      verifyStatus: VERIFY_PENDING,
      memberId: (keeper === own ? seller : inside).id,
    })
  }
  await calls.ask(own, 'POST', `/mall/user/update/dict/${promise.id}/0`)
  expect(promise.status).toBe(0)
  // A company of some other member. Not even the platform may tie the seller's account to it, so
  // this refusal is about records that don't belong together and not about the rights of the
  // caller.
  const foreign = companies.records.find(({ memberId }) => memberId !== seller.id)!
  await calls.refused(platform, 'POST', '/mall/user/apply/bank', { ...paid, relQualId: foreign.id })
  // What others rest on stays until they have something else.
  const deletions = [`brand/${brand.id}`, `company/${company.id}`].map(path => `/mall/user/del/${path}`)
  for (const path of deletions) expect(await calls.refused(own, 'POST', path)).toContain('正在使用')
  // Lets through whatever waits on the four shelves whose records are changed in this test. It
  // reads the status through `asWritten`, so that a change waiting behind a record that has passed
  // is found too.
  const passAll = () => {
    for (const shelf of [companies, shops, goods, accounts])
      for (const record of shelf.records)
        if (asWritten<Audited>(record).verifyStatus === VERIFY_PENDING) shelf.decide(record.id, true)
  }
  passAll()
  // Every use is given up in turn: the shops let go of the company and the brand, the goods of the
  // brand, the account of the company. The deletions are still refused after that, until `passAll`
  // has let these changes through.
  for (const one of shops.of(seller.id)) shops.save(seller, { ...one, companyId: 0, brandIds: [] }, one.id)
  for (const one of goods.records)
    if (one.brandId === brand.id) goods.save(seller, { ...one, brandId: undefined }, one.id)
  accounts.save(seller, { ...account, relQualId: undefined }, account.id)
  // A change away from it waits, and what had passed still counts.
  expect(await calls.refused(own, 'POST', deletions[0])).toContain('正在使用')
  passAll()
  for (const path of deletions) {
    // The wrong administrator has to try first. After a successful deletion the record would be
    // gone, and his refusal would no longer show that he lacks the right.
    await calls.refused(regional, 'POST', path)
    await calls.ask(own, 'POST', path)
  }
  expect(brands.records).not.toContain(brand)
  expect(companies.records).not.toContain(company)
})

test('the base of an administrator is changed by the platform alone', async () => {
  const { qualifications, warehouses } = server.world
  const own = qualifications.registration(regional.id, 'regionAdmin')!
  const { region } = warehouses.find(base => base.region !== own.region)!
  const { id, nickName, icon, tel, address, position } = own
  const form = { id, nickName, icon, tel, address: `${address}2楼`, position, userType: 5 }
  // The same form is sent three times and differs in the region alone. With another region it is
  // refused to the regional administrator, with his own it goes through, and from the platform the
  // other region is taken. So the refusal rests on the region and not on the rest of the form.
  await calls.refused(regional, 'POST', '/mall/user/apply/basic', { ...form, region })
  await calls.ask(regional, 'POST', '/mall/user/apply/basic', { ...form, region: own.region })
  await calls.ask(platform, 'POST', '/mall/user/apply/basic', { ...form, region })
  expect(own).toMatchObject({ region, address: form.address, role: 'regionAdmin' })
})

test('nobody decides on what waits of his own, and only what waits can be decided', async () => {
  const { qualifications, deposits, activities, coupons, forms } = server.world
  // Gives the arguments of a call, to be spread into `ask` or `refused`. Remarks go along when the
  // verdict is a no.
  const verdict = (member: Member, type: string, orderId: number, agree = 1) =>
    [member, 'POST', '/mall/user/audit', { type, orderId, agree, remarks: agree ? '' : '资料不符' }] as const
  const company = {
    qualiName: '测试',
    qualificationNo: 'x'.repeat(18),
    artificialPerson: '张三',
    qualificationPic: '/a',
    bankPic: '/b',
  }
  const transfer = { fee: 100, role: 'admin', time: '2025-01-01', proofPic: '/a.webp' }
  const answers = { contact: '小雨', phone: '13800000001', people: 1, gender: '1' }
  const { id: couponId } = coupons.issued[0]

  for (const owner of [regional, platform]) {
    // The `templateId` of an activity can hold several ids joined by commas. One with a single id
    // is picked because it is handed to `forms.submit` as it stands.
    const activity = activities.records.find(one => one.memberId === owner.id && !one.templateId.includes(','))!
    const { id: serviceId, templateId } = activity
    forms.submit(owner.id, { templateId, serviceId, form: answers } as never)
    const gift = { name: '谢礼', serviceId: activity.id, couponId, memberIds: String(owner.id) }
    activities.give(owner, gift as never)
    deposits.topUp(owner, { ...transfer, waterNo: owner.phone } as never)
    // The gift and the deposit just made are taken from the front of their lists. The check on
    // `memberId` and status in the loop below would catch it if they were somebody else's.
    const waiting = { GIFT: activities.gifts[0], DEPOSIT_MANUAL: deposits.movements[0] }
    // The owner has given the coupon to himself, but holds none while the gift waits for its
    // audit.
    expect(coupons.heldOf(coupons.byId(couponId), owner.id)).toEqual([])
    const more = owner === regional ? { QUALIFICATION: qualifications.companies.save(owner, company as never) } : {}
    for (const [type, record] of Object.entries({ ...waiting, ...more })) {
      expect(record, type).toMatchObject({ memberId: owner.id, verifyStatus: VERIFY_PENDING })
      expect(await calls.refused(...verdict(owner, type, record.id)), type).toContain('自己')
      // The same verdict given twice is accepted, so a repeated request does no harm, while the
      // opposite one afterwards is refused as already decided and leaves the record passed. The
      // owner is tried before that, as long as there is still something to decide.
      for (const _ of [1, 2]) await calls.ask(...verdict(marketing, type, record.id))
      expect(await calls.refused(...verdict(marketing, type, record.id, 0)), type).toContain('已审批')
      expect(record.verifyStatus, type).toBe(VERIFY_PASSED)
    }
  }
})

// The platform's administrator is the buyer here, and the order goes the whole way: paid, return
// applied for, rejected by the seller, appealed, resolved. Each step needs the one before it, so
// the refused attempts are placed where the step itself would be due.
test('an administrator decides neither on refunds and appeals of his own nor on those against himself', async () => {
  const { goods, orders, bills, serviceOrders, people } = server.world
  const seller = people.byPhone('13800000006')!
  const one = goods.forSale().find(({ memberId, skus }) => memberId === seller.id && skus[0].stock > 5)!
  const { bill, placed } = orders.place(
    platform,
    [{ goods: one, sku: one.skus[0], quantity: 1 }],
    platform.addresses[0],
  )
  bills.pay(bill.billOrderId, platform)
  const [{ sn: orderSn, lines }] = placed
  const orderItemId = lines[0].id
  // `body` is spread last, so a step can add fields or replace the common ones. Both the item and
  // the order number go along each time, whichever of them a path reads.
  const order = (member: Member, path: string, body: object) =>
    [member, 'POST', `/mall/order/${path}`, { orderItemId, orderSn, remarks: '说明', ...body }] as const
  const applyId = await calls.ask(...order(platform, 'return/apply', { reason: '不想要了' }))
  const ownDesk = () => calls.ask<{ list: object[] }>(platform, 'GET', '/mall/user/my/audit?pageSize=200')
  const others = () => calls.ask<{ list: object[] }>(marketing, 'GET', '/mall/user/my/audit?pageSize=200')
  // Matches the refund by its buyer and by the id of the order item, which the desk lists as
  // `orderId`. The buyer's own desk leaves it out, while that of another administrator shows it.
  const item = expect.objectContaining({ memberId: platform.id, orderId: orderItemId })
  expect((await ownDesk()).list).not.toContainEqual(item)
  expect((await others()).list).toContainEqual(item)
  for (const verdict of ['refund/agree', 'refund/reject']) await calls.refused(...order(platform, verdict, {}))
  await calls.ask(...order(seller, 'refund/reject', {}))
  await calls.ask(...order(platform, 'apply/appeal', { applyId }))
  // Whoever sells is a side too.
  seller.roles.push('admin')
  // The seller has just been made an administrator, so that what keeps him out is his part in the
  // dispute and not a missing role. The platform is the buyer and is kept out for the same reason.
  for (const side of [platform, seller]) await calls.refused(...order(side, 'resolve/appeal', { applyId, isRefund: 1 }))
  await calls.ask(...order(marketing, 'resolve/appeal', { applyId, isRefund: 1 }))
  await calls.refused(...order(platform, 'return/apply', { role: 'admin' }))
  await calls.ask(...order(marketing, 'return/apply', { role: 'admin' }))

  const need = serviceOrders.all().find(({ hold }) => hold === 11)!
  const rule = { orderId: need.orderId, remarks: '支持', isRefund: true }
  // The same for a service order: its buyer and its workman both get the role of an administrator
  // and are refused all the same. An administrator who is neither then settles it with the same
  // body.
  for (const side of [need.member, need.workman!.member]) {
    side.roles.push('admin')
    await calls.refused(side, 'POST', '/mall/artisan/resolve/appeal', rule)
  }
  await calls.ask(marketing, 'POST', '/mall/artisan/resolve/appeal', rule)
})

test('who looks after the seller decides about money, and the platform alone where nobody has sold yet', async () => {
  const { afterSales, serviceOrders, oversight, qualifications, people } = server.world
  const seller = people.byPhone('13800000006')!
  const buyer = people.members.find(({ id }) => oversight.oversees(regional, asPerson(id)))!
  const { region } = qualifications.registration(regional.id, 'regionAdmin')!
  const { id: applyId, order, line } = afterSales.all.find(({ status }) => status === 2)!
  // The buyer is one whom the regional administrator oversees, so that the region of the seller
  // alone is left to make the difference. The shop is copied before its `memberId` is changed;
  // otherwise the change would reach everything that shares the shop object.
  Object.assign(order, { memberId: buyer.id, shop: { ...order.shop, memberId: seller.id } })
  const registration = qualifications.registration(seller.id, 'business')!
  const detail = `/mall/order/return/apply/${applyId}`
  const mayJudge = async (viewer: Member) => (await calls.ask<{ mayJudge: boolean }>(viewer, 'GET', detail)).mayJudge
  const refuse = ['POST', '/mall/order/refund/reject', { orderItemId: line.id, remarks: '不符合条件' }] as const

  // With the seller's registration in another region the regional administrator can still open the
  // application, but `mayJudge` is false and his verdict is refused. Once the region is his, the
  // very same call goes through. The flag and the verdict have to agree, before and after.
  registration.region = 'elsewhere'
  expect([await mayJudge(regional), await mayJudge(platform)], 'he only reads it').toEqual([false, true])
  await calls.refused(regional, ...refuse)
  registration.region = region
  expect(await mayJudge(regional)).toBe(true)
  await calls.ask(regional, ...refuse)

  const need = serviceOrders.all().find(({ hold, workman }) => hold === 10 && workman)!
  // Without a workman there is no seller whose base could count. That the buyer belongs to the
  // regional administrator does not put him in the seller's place, so the platform has to agree to
  // the refund.
  Object.assign(need, { member: buyer, workman: undefined })
  const agree = ['POST', '/mall/artisan/refund/agree', { orderId: need.orderId }] as const
  await calls.refused(regional, ...agree)
  await calls.ask(platform, ...agree)
})

test('nobody ends a role that may do more than his own, and the platform is never without its administrator', async () => {
  const { qualifications, people, departures } = server.world
  // Builds the call that ends a role, with the revision that the registration has at this moment,
  // or 0 where it has none yet. It has to be built anew for each attempt, since a verdict refers
  // to the state that was read.
  const end = (member: Member, role: RoleName) => {
    const { id: orderId, revision = 0 } = qualifications.registration(member.id, role)!
    return [
      'POST',
      '/mall/user/audit',
      { type: 'ROLE_REGISTER', agree: 0, orderId, remarks: '停用', revision },
    ] as const
  }
  expect(await calls.refused(marketing, ...end(platform, 'admin'))).toContain('权限')
  await calls.refused(platform, ...end(platform, 'admin'))
  // Whether the platform's administrator is held back from leaving because he is the last one. As
  // soon as `marketing` has the role as well, the obstacle is gone, his role can be ended, and
  // `people.platform()` answers with `marketing`.
  const isBound = () => departures.obstacles(platform).join().includes('超级管理员')
  expect(isBound()).toBe(true)
  await calls.ask(marketing, ...end(regional, 'regionAdmin'))
  marketing.roles.push('admin')
  expect(isBound()).toBe(false)
  await calls.ask(marketing, ...end(platform, 'admin'))
  expect(people.platform()).toBe(marketing)
})

test('nobody reaches records of others by naming their ids', async () => {
  const { orders, qualifications, people, deposits } = server.world
  const seller = people.byPhone('13800000006')!
  // An order that the seller has neither bought nor sold. The address sent along is one of his
  // own, so the refusal is about the order and not about the address.
  const sold = orders.all.find(
    ({ memberId, shop, status }) => ![memberId, shop.memberId].includes(seller.id) && status === 1,
  )!
  const [{ addressId }] = seller.addresses
  await calls.refused(seller, 'POST', '/mall/order/update/receiverInfo', { orderId: sold.id, addressId })

  // Other administrators are looked after by the platform alone.
  const region = qualifications.registration(regional.id, 'regionAdmin')!.region
  const other = qualifications.registration(marketing.id, 'marketAdmin')!
  // Puts the registration of `marketing` into the region of the regional administrator. Without
  // this the refusals below could be explained by the region, and would not show that the role of
  // an administrator is out of his reach.
  other.region = region
  const verdict = { type: 'ROLE_REGISTER', orderId: other.id, agree: 0, remarks: '停用' }
  await calls.refused(regional, 'POST', '/mall/user/audit', verdict)
  expect(marketing.roles).toContain('marketAdmin')
  await calls.refused(regional, 'GET', `/mall/user/real/info?memberId=${marketing.id}&role=admin`)

  // What stands on his desk he can open.
  deposits.topUp(inside, { fee: 100, role: 'workman', waterNo: '1', time: '2025-01-01', proofPic: '/a.webp' } as never)
  const detail = `/mall/user/deposit/detail/${deposits.movements[0].id}`
  await calls.ask(regional, 'GET', detail)
  await calls.refused(outside, 'GET', detail)
  // Reads the total and does not expect a refusal: somebody who looks after none of these tasks
  // gets an empty history. The platform has to see more than 0 first, or the 0 of the regional
  // administrator would prove nothing.
  const history = async (member: Member, { id }: Member) =>
    (await calls.ask<{ total: number }>(member, 'GET', `/mall/artisan/task/history?userId=${id}`)).total
  const busy = people.byPhone('13800000011')!
  expect(await history(platform, busy)).toBeGreaterThan(0)
  expect(await history(regional, busy)).toBe(0)
})

test('an administrator reads the fees and the record of the one whom he asks about, whatever that one is', async () => {
  const { deposits, qualifications, people } = server.world
  const fees = (viewer: Member, { id }: Member) =>
    calls.ask<{ total: number }>(viewer, 'GET', `/mall/user/deposits?pageNum=1&adminId=${id}`)
  const charged = people.byId(deposits.fees[0].memberId)
  // Somebody without a single fee. His total has to be 0; an answer that ignored `adminId`, or
  // fell back on the fees of everybody, would count those of the others.
  const free = people.members.find(({ id }) => !deposits.fees.some(({ memberId }) => memberId === id))!
  expect((await fees(platform, charged)).total).toBe(
    deposits.fees.filter(({ memberId }) => memberId === charged.id).length,
  )
  expect((await fees(platform, free)).total).toBe(0)
  await calls.refused(inside, 'GET', `/mall/user/deposits?pageNum=1&adminId=${charged.id}`)

  for (const [member, userType] of [
    [platform, 0],
    [marketing, 0],
    [regional, 1],
  ] as const) {
    // Two of the members share `userType` 0, so the number alone can't tell whose record is meant.
    // What is read is sent back with a new name, and it has to land in the registration of the
    // member asked about, not in that of the platform who sends it.
    const path = `/mall/user/basic/info?userType=${userType}&memberId=${member.id}`
    const basics = await calls.ask<Record<string, string>>(platform, 'GET', path)
    expect(basics.id).toBe(qualifications.registrationsOf(member.id)[0].id)
    await calls.ask(platform, 'POST', '/mall/user/apply/basic', { ...basics, userType, nickName: '新名称' })
    expect(qualifications.registrationsOf(member.id)[0].nickName).toBe('新名称')
    expect(await calls.ask(platform, 'GET', `/mall/user/contract?userType=${userType}`)).toEqual([])
  }
})

test('where a member is paid is changed by two administrators, and he hears of it', async () => {
  const { accounts } = server.world.qualifications
  const account = accounts.records.find(({ memberId, type }) => memberId === outside.id && type === 2)!
  account.verifyStatus = VERIFY_PASSED
  // Kept because the owner goes back to this number at the end, which is what lets `marketing`
  // decide again.
  const { bankNo } = account
  vi.spyOn(server.world.codes, 'checkPicture').mockImplementation(() => {})
  const notices = async () => (await calls.ask<{ list: object[] }>(outside, 'GET', '/mall/user/message/system')).list
  const form = { ...account, bankId: account.id, bankNo: '6222000000000000000' }
  await calls.ask(marketing, 'POST', '/mall/user/apply/bank', form)
  expect(asWritten(account)).toMatchObject({ bankNo: form.bankNo, verifyStatus: VERIFY_PENDING })
  // The notice carries a status of its own: it says failed, while the account that it points to by
  // `relId` is pending.
  const told = {
    content: expect.stringContaining('管理员修改了您的结算账户'),
    relId: account.id,
    verifyStatus: VERIFY_FAILED,
  }
  expect((await notices())[0]).toMatchObject(told)

  const verdict = { type: 'BANK', orderId: account.id, agree: 1 }
  // The desk has to agree with the verdict: the account is missing from the list of the
  // administrator who wrote the number, and is on that of the other one. It is filtered by type
  // and read as one large page.
  const waits = async (member: Member) =>
    (await calls.ask<{ list: object[] }>(member, 'GET', '/mall/user/my/audit?type=BANK&pageSize=200')).list
  const item = expect.objectContaining({ orderId: account.id })
  expect(await waits(marketing)).not.toContainEqual(item)
  expect(await waits(platform)).toContainEqual(item)
  expect(await calls.refused(marketing, 'POST', '/mall/user/audit', verdict)).toContain('其他管理员')
  // Handed on by the owner, the number is still that of who wrote it; once it is another one, he can decide again.
  await calls.ask(outside, 'POST', '/mall/user/apply/bank', { ...form, bankTel: '13900000000' })
  expect(await calls.refused(marketing, 'POST', '/mall/user/audit', verdict)).toContain('其他管理员')
  expect(await waits(marketing)).not.toContainEqual(item)
  await calls.ask(platform, 'POST', '/mall/user/audit', { ...verdict, agree: 0, remarks: '卡号有误' })
  await calls.ask(outside, 'POST', '/mall/user/apply/bank', { ...form, bankNo })
  await calls.ask(marketing, 'POST', '/mall/user/audit', verdict)
  // Read from the account itself and no longer through `asWritten`: after the verdict the earlier
  // number is the one that holds.
  expect(account).toMatchObject({ bankNo, verifyStatus: VERIFY_PASSED })
})

test('a login fits nobody but the person for whom it was made, also once the server has started again', () => {
  // Two servers with the same session key stand for one before and one after a restart. Each gives
  // its first newcomer the same id, although the phones differ. A login resting on the id alone
  // would therefore let the former into the account of the newcomer, whereas a seeded person, the
  // same in both, keeps his login.
  const [before, after] = ['first', 'second'].map(() => createServer({ sessionKey: 'kept' }).world.people)
  const tokenOf = (people: typeof before, phone: string) => people.token(people.byPhone(phone)!)
  const former = before.register('13700000001', '')
  const newcomer = after.register('13700000002', '')
  expect(newcomer.id).toBe(former.id)
  expect(after.byToken(before.token(former))).toBeUndefined()
  expect(after.byToken(after.token(newcomer))).toBe(newcomer)
  expect(after.byToken(tokenOf(before, '13800000001'))?.phone).toBe('13800000001')
})

test('a message is deleted by who has sent it', async () => {
  const { id } = server.world.chats.send(inside.id, outside.id, '您好')
  await calls.refused(outside, 'PUT', `/mall/user/message/del/${id}`)
  await calls.ask(inside, 'PUT', `/mall/user/message/del/${id}`)
})

test('who was sent an order by its buyer sees what was bought, and not where it goes', async () => {
  const { orders, people, chats } = server.world
  // `outside` is neither buyer nor seller of this order, so the message in the chat is the one
  // thing that can open it to him.
  const order = orders.all.find(({ memberId, shop }) => ![memberId, shop.memberId].includes(outside.id))!
  const { bill, id, sn } = order
  const detail = `/mall/order/detail?billOrderId=${bill.billOrderId}&id=${id}`
  const items = `/mall/order/detail/items?orderSn=${sn}`
  const content = `<order>${bill.billOrderId},${id}</order>`
  // Nobody opens it to himself or to a friend.
  chats.send(inside.id, outside.roleIds.workmanId, content)
  for (const path of [detail, items]) await calls.refused(outside, 'GET', path)

  chats.send(people.byId(order.memberId).id, outside.roleIds.workmanId, content)
  // The buyer's message has the same content as the one that opened nothing, so the sender
  // decides. The order and its items can now be read, the name and phone of the receiver come
  // empty, and the notes stay closed.
  expect(await calls.ask(outside, 'GET', detail)).toMatchObject({ orderSn: sn, receiverName: '', receiverPhone: '' })
  expect(await calls.ask(outside, 'GET', items)).toMatchObject({ total: order.lines.length })
  await calls.refused(outside, 'GET', `/mall/order/detail/notes?orderSn=${sn}`)
})

test('who has two roles in two bases is looked after in each for what belongs to its role, while he has it', async () => {
  const { people, qualifications, shops, services } = server.world
  const other = people.byPhone('13800000012')!
  const [here, there] = [regional, other].map(({ id }) => qualifications.registration(id, 'regionAdmin')!.region)
  const owner = people.byPhone('13800000023')!
  const registration = (role: RoleName) => qualifications.registration(owner.id, role)!
  // The role of a merchant goes to one base and the others to the second. Every role but merchant
  // and workman is disabled, so that the lists below can hold no more than these two.
  for (const { role } of qualifications.registrationsOf(owner.id)) {
    registration(role).region = role === 'merchant' ? here : there
    if (!['merchant', 'workman'].includes(role)) qualifications.disable(registration(role))
  }
  const shop = shops.applied(owner.id, 'merchant')!
  const form = { albumPics: '/a.webp', detailHtml: '', description: '', servicePlace: 1 }
  const [serveTypeId] = shop.categoryIds
  const offer = (serviceName: string, role: RoleName) =>
    services.save(owner, { ...form, serviceName, serveTypeId, role } as never)
  const [dish, cleaning] = [offer('牛肉粉', 'merchant'), offer('擦窗', 'workman')]
  const experience = qualifications.experienceOf(owner.id, 'workman')!
  // Set to pending by hand so that each role has two things waiting: the shop and the dish for the
  // merchant, the experience and the cleaning for the workman.
  for (const record of [shop, experience]) record.verifyStatus = VERIFY_PENDING

  // What a viewer gets to see of this owner in three lists: his desk, the users and the services.
  // Each path ends in `?` or `&`, as the page size is put right behind it. The waiting items are
  // sorted, since their order on the desk is not the point.
  const sees = async (viewer: Member) => {
    const list = async (path: string) =>
      (await calls.ask<{ list: Record<string, unknown>[] }>(viewer, 'GET', `${path}pageSize=200`)).list
    const waiting = (await list('/mall/user/my/audit?')).filter(({ memberId }) => memberId === owner.id)
    const users = (await list('/mall/user/my/users?')).filter(({ userId }) => userId === owner.id)
    const offered = (await list('/mall/service/pub/list?role=admin&')).filter(({ memberId }) => memberId === owner.id)
    return {
      waiting: waiting.map(({ type, orderId }) => `${type} ${orderId}`).sort(),
      users: users.map(({ typeCh }) => typeCh),
      offered: offered.map(({ serviceName }) => serviceName),
    }
  }
  // Written in the order that `sort` yields, as the arrays are compared item by item: SERVICE
  // comes before SHOP, and ARTISAN_WORKMAN before SERVICE. For the same reason the MEMBER_REAL
  // item stands in front further down.
  const ofShop = [`SERVICE ${dish.id}`, `SHOP ${shop.id}`]
  const ofWorkman = [`ARTISAN_WORKMAN ${experience.id}`, `SERVICE ${cleaning.id}`]
  expect(await sees(regional)).toEqual({ waiting: ofShop, users: ['本地商家'], offered: ['牛肉粉'] })
  expect(await sees(other)).toEqual({ waiting: ofWorkman, users: ['服务商'], offered: ['擦窗'] })
  for (const [viewer, type, { id: orderId }] of [
    [regional, 'SERVICE', cleaning],
    [regional, 'ARTISAN_WORKMAN', experience],
    [other, 'SERVICE', dish],
    [other, 'SHOP', shop],
  ] as const)
    expect(await calls.refused(viewer, 'POST', '/mall/user/audit', { type, orderId, agree: 1 })).toBe('没有权限')

  // Taken away, the role comes back by no other record; whoever looked after it alone has nothing more to do with him.
  qualifications.registrations.decide(
    registration('workman').id,
    false,
    '不再上门服务',
    registration('workman').revision ?? 0,
  )
  const identity = qualifications.identityOf(owner.id)!
  await calls.ask(owner, 'PUT', '/mall/user/apply/real', { ...identity, name: '新名字' })
  const real = `MEMBER_REAL ${identity.id}`
  expect(await sees(regional)).toEqual({ waiting: [real, ...ofShop], users: ['本地商家'], offered: ['牛肉粉'] })
  expect(await sees(other)).toEqual({ waiting: [], users: [], offered: [] })
  await calls.refused(other, 'GET', `/mall/user/real/info?memberId=${owner.id}`)
})

test('a verdict on a role holds: no card buys it back, and no correction by others asks for it again', async () => {
  const { people, qualifications, bills } = server.world
  const promoter = people.byPhone('13800000003')!
  const registration = qualifications.registration(promoter.id, 'seller')!
  const card = { skuId: 3, region: '430102', position: '430102' }
  // Ordered before the verdict and left unpaid. `isKeptOut` tries this bill as well as a new card,
  // since either could otherwise bring the role back.
  const bill = await calls.ask(promoter, 'POST', '/mall/user/apply/vip', card)
  // Reads the revision when it is called, not when it is defined, because the saves in between can
  // change the registration.
  const decide = (agree: number) => {
    const { id: orderId, revision } = registration
    const verdict = { type: 'ROLE_REGISTER', orderId, agree, remarks: '违规', revision }
    return calls.ask(platform, 'POST', '/mall/user/audit', verdict)
  }
  const save = (editor: Member) => calls.ask(editor, 'POST', '/mall/user/apply/basic', { ...registration, userType: 3 })
  const isKeptOut = async () => {
    expect(await calls.refused(promoter, 'POST', '/mall/user/apply/vip', card)).toContain('未通过审核')
    expect(() => bills.pay(bill, promoter)).toThrow('已取消')
    expect(promoter.roles).not.toContain('seller')
  }

  await decide(0)
  await isKeptOut()
  vi.spyOn(server.world.codes, 'checkPicture').mockImplementation(() => {})
  const account = { ...qualifications.accountOf(promoter.id, 'seller')!, type: 2, bankNo: '6222' }
  await calls.ask(promoter, 'POST', '/mall/user/apply/bank', { ...account, bankId: account.id })
  expect(registration.verifyStatus, 'he only says where his last money goes').toBe(VERIFY_FAILED)
  await save(platform)
  expect(registration.verifyStatus, 'it waits for its owner').toBe(VERIFY_FAILED)
  await save(promoter)
  expect(registration.verifyStatus).toBe(VERIFY_PENDING)
  // Asking again is not enough: while the registration waits, the card is still refused. After the
  // approval the very bill that threw before can be paid.
  await isKeptOut()
  await decide(1)
  bills.pay(bill, promoter)
})

test('a regional administrator reads of a member what belongs to the roles that he looks after, also where none is named', async () => {
  const { people, qualifications, deposits, freights } = server.world
  const owner = people.byPhone('13800000011')!
  const { region } = qualifications.registration(regional.id, 'regionAdmin')!
  // The workman's role lies in the region of the regional administrator and every other role of
  // the owner in 430104. One fee is then charged to each of two roles, so that a total counting
  // both would differ from the one he may see.
  for (const registration of qualifications.registrationsOf(owner.id))
    registration.region = registration.role === 'workman' ? region : '430104'
  for (const role of ['workman', 'business'] as const) {
    const adminId = String(owner.roleIds[`${role}Id`])
    deposits.charge({ adminId, depositType: '2', deposit: '100', comment: role } as never)
  }
  freights.save(owner, { id: 0, name: '偏远', regions: ['430102'], fee: 8 })
  const account = (viewer: Member, query = '') =>
    calls.ask<{ bankId: number; role: string } | null>(
      viewer,
      'GET',
      `/mall/user/bank/info?memberId=${owner.id}${query}`,
    )
  const fees = async (viewer: Member) => {
    const path = `/mall/user/deposits?adminId=${owner.id}&pageSize=99`
    return (await calls.ask<{ total: number }>(viewer, 'GET', path)).total
  }

  expect(await account(regional, '&role=workman')).toMatchObject({ role: 'workman' })
  // Where no role is named he gets nothing and is not refused; where a role of another base is
  // named he is refused. The platform, asked the same way about fees, counts those of all roles.
  expect(await account(regional), 'that of a role is not his as a person').toBeFalsy()
  await calls.refused(regional, 'GET', `/mall/user/bank/info?memberId=${owner.id}&role=business`)
  expect(await fees(regional)).toBe(
    deposits.fees.filter(fee => fee.memberId === owner.id && fee.role === 'workman').length,
  )
  expect(await fees(platform)).toBe(deposits.fees.filter(fee => fee.memberId === owner.id).length)
  const templates = `/mall/product/shop/freight?memberId=${owner.id}`
  await calls.refused(regional, 'GET', templates)
  await calls.ask(platform, 'GET', templates)

  // His own one as a person is beside those of his roles, and overwrites none.
  vi.spyOn(server.world.codes, 'checkPicture').mockImplementation(() => {})
  const { accounts, accountOf } = qualifications
  const { bankNo, ...form } = accountOf(owner.id, 'workman')!
  const count = accounts.records.length
  // Two saves with different numbers add one account together: the first creates it and the second
  // changes it. The number of the workman's account stays as it was, although the form was copied
  // from that one.
  for (const number of ['1', '2'])
    await calls.ask(owner, 'POST', '/mall/user/apply/bank', { ...form, type: 2, role: '', bankNo: number })
  expect(accounts.records).toHaveLength(count + 1)
  expect(accountOf(owner.id, 'workman')).toMatchObject({ bankNo })
  expect(await account(owner)).toMatchObject({ bankNo: '2', role: 'member' })
})

test('what an administrator adds is offered to those whom he looks after', async () => {
  const { qualifications, people } = server.world
  const { region } = qualifications.registration(regional.id, 'regionAdmin')!
  const [here, there] = ['13800000006', '13800000011'].map(phone => people.byPhone(phone)!)
  // Every role of a member is moved, so that `here` is wholly in the base of the regional
  // administrator and `there` wholly outside it.
  for (const [owner, base] of [
    [here, region],
    [there, '430104'],
  ] as const)
    for (const registration of qualifications.registrationsOf(owner.id)) registration.region = base
  const type = 'PRODUCT_SERVE_PROMISE'
  for (const author of [regional, marketing]) {
    const form = { type, role: 'admin', name: author.nickname, describe: '说到做到' }
    await calls.ask(author, 'POST', '/mall/user/add/dict', form)
  }
  // Answers with a pair: whether the promise of `regional` and whether that of `marketing` is
  // offered to this reader. They are told apart by name, which is why each author used his
  // nickname. So [false, true] means that just the one of `marketing` is there.
  const offered = async (reader: Member, role = 'business') => {
    const path = `/mall/user/my/dict?type=${type}&role=${role}&pageSize=200`
    const { list } = await calls.ask<{ list: { name: string }[] }>(reader, 'GET', path)
    return [regional, marketing].map(({ nickname }) => list.some(({ name }) => name === nickname))
  }
  expect(await offered(here), 'it waits').toEqual([false, true])
  const { promises } = qualifications
  const promise = promises.records.find(({ memberId }) => memberId === regional.id)!
  promises.decide(promise.id, true)
  expect(await offered(here)).toEqual([true, true])
  const counted = () => calls.ask(here, 'GET', `/mall/user/promise/verify/group?type=${type}&role=business`)
  const before = await counted()
  // Saved again, the promise has a change that waits. The count for `here` has to stay the same,
  // as a record waiting with the administrator is not one of the reader's own.
  promises.save(regional, { ...promise, describe: '假一赔百' }, promise.id)
  expect(await counted(), 'what waits is not his').toEqual(before)
  expect(await offered(there)).toEqual([false, true])
  expect(await offered(regional, 'admin')).toEqual([true, true])
})
