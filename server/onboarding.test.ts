/*
 * Takes members through applying for a role, from the empty application over the administrator's
 * verdict to its effects on shops, services and search. Requests go through send to a server
 * created for each test, and the helpers save, stepOf and passRecords act for the shared variable
 * member, which some tests reassign before calling them. Order matters: papers, contracts and
 * required rules come before the application counts as handed in, and the identity must have
 * passed before the role can be given. The tests rely on accounts that the world already holds,
 * picked by the last digits of their phones.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { AuditItem } from '../src/types/audit'
import type { RoleName } from '../src/types/user'
import { createServer, type PlatformServer } from './app'
import { callsTo, type Calls } from './testing'
import type { Member } from './world/people'

let server: PlatformServer
let send: Calls['send']
let member: Member
/**
 * Reads server at the time of the call, so it works only once beforeEach has run. The digits '09'
 * lead to 13800000009, the administrator of these tests.
 */
const account = (end: string) => server.world.people.byPhone(`138000000${end}`)!

beforeEach(() => {
  server = createServer()
  ;({ send } = callsTo(server))
  member = account('01')
})

/**
 * Sends as whoever member is at that moment. Data must be 1 as well as the code 200, and a failure
 * names the path.
 */
const save = async (path: string, body: unknown, method: 'POST' | 'PUT' = 'POST') =>
  expect(await send(member, method, `/mall/user/${path}`, body), path).toMatchObject({ code: 200, data: 1 })
/**
 * The last entry of the flows tells the present step: 0 while something is missing, 1 once all is
 * handed in, 2 after an administrator has listed it, 3 when passed and 4 when refused. The default
 * is evaluated at each call, so it follows a reassigned member.
 */
const stepOf = async (userType: number, of = member) =>
  (await send(of, 'GET', `/mall/user/apply/flows?userType=${userType}`)).data.at(-1).step

/**
 * Puts the text straight into the uploads and returns its path. Its first characters matter,
 * because contracts tell a PDF from a GIF by them.
 */
const stored = (content: string) => `/mall/oss/${server.world.uploads.store(Buffer.from(content), false)}`
const basics = {
  nickName: '小雨',
  icon: '/i.png',
  tel: '13800000001',
  address: '八一路',
  position: '430102',
  region: '430102',
}
const papers = { qualificationPic: '/a.png', bankPic: '/b.png' }
const company = {
  qualiName: '长沙测试有限公司',
  qualificationNo: '91430100MA4TEST01X',
  artificialPerson: '张三',
  ...papers,
}
const shop = {
  name: '测试小店',
  address: '八一路1号',
  photo: '/p.png',
  ...company,
  qualiAddress: '八一路',
}

/**
 * Each row names a role, its userType and the one paper peculiar to it. The forms are functions
 * because they read server and member, set only in beforeEach, and kinds, which is declared
 * further down.
 */
const roles: [RoleName, number, item?: [path: string, form: () => object]][] = [
  ['workman', 5, ['apply/experience', () => ({ serveTypes: kinds(2), workYears: 3, detail: '细心', photo: '/p.png' })]],
  [
    'business',
    2,
    [
      'apply/shop',
      () => ({
        ...shop,
        tel: member.phone,
        categories: [server.world.goods.categories[0].children[0].id],
        brands: [
          { proxy: '1', relBrandId: server.world.qualifications.brandPool[3].brandId, qualificationPic: '/q.png' },
          { proxy: '0', name: '自家品牌', logo: '/l.png', qualificationPic: '/q.png' },
        ],
      }),
    ],
  ],
  ['merchant', 7, ['apply/shop', () => ({ ...shop, tel: member.phone, userType: 7, categories: kinds(1).split(',') })]],
]
/**
 * Joins the ids of the first few kinds of service with commas. Callers that need them singly split
 * the text again, as with kinds(3).split(',').
 */
const kinds = (count: number) =>
  server.world.types.REGISTER[0]
    .childs!.slice(0, count)
    .map(({ id }) => id)
    .join()

test.each(roles)('a member becomes a %s once everything is filled in and has passed', async (role, userType, item) => {
  const status = async () => (await send(member, 'GET', `/mall/user/apply/status?userType=${userType}`)).data
  expect(await stepOf(userType)).toBe(0)
  // An item reads 0 as long as it is not filled in; the list of what is left, further down, relies
  // on this too.
  expect((await status()).BASIC).toBe(0)
  await save('apply/basic', { ...basics, userType })
  expect((await status()).BASIC).not.toBe(0)
  await save(
    'apply/real',
    { name: '林晓雨', idcardNo: '430102199003074515', idcardPicF: '/f', idcardPicB: '/b' },
    'PUT',
  )
  // Sent again after a lost answer, an item brings nothing along twice.
  for (const _ of [1, 2]) await save(item![0], { ...item![1](), ...(role !== 'business' && { userType }) })
  const { codes, qualifications } = server.world
  // The business form names two brands and was sent twice, so there must be two records and not
  // four.
  const brought = qualifications.brands.records.filter(({ memberId }) => memberId === member.id)
  expect(brought).toHaveLength(role === 'business' ? 2 : 0)

  // The picture has to be requested before its answer can be read. A code serves one request: the
  // same form sent again is refused because of it.
  codes.picture('phone')
  const bank = {
    bankOwner: '林晓雨',
    bankNo: '62170029',
    bankName: '中国银行',
    bankAddress: '芙蓉支行',
    bankTel: member.phone,
  }
  const form = { type: 2, ...bank, role, deviceNo: 'phone', checkCode: codes.answerOf('phone') }
  await save('apply/bank', form)
  expect((await send(member, 'POST', '/mall/user/apply/bank', form)).message, 'a spent code').toContain('验证码')

  // Contracts with a type are finished with a PDF and flowStatus 13, the others with a GIF and 11.
  for (const { contractId, type } of (await send(member, 'GET', `/mall/user/contract?userType=${userType}`)).data) {
    const write = { contractId, userType, flowStatus: type ? 13 : 11 }
    // Swaps the two kinds of file while everything else stays right, so the refusal comes from the
    // content of the upload.
    const wrong = { ...write, remarks: stored(type ? 'GIF89a0000000000' : '%PDF-1.7 00000000') }
    expect((await send(member, 'POST', '/mall/user/contract/write', wrong)).code).toBe(500)
    // Read twice, the contract still has two flows after the writing, so the repeated reading
    // added none.
    for (const _ of [1, 2]) await save('contract/read', { contractId, userType })
    await save('contract/write', { ...write, remarks: stored(type ? '%PDF-1.7 00000000' : 'GIF89a0000000000') })
    const flows = (await send(member, 'GET', `/mall/user/contract/${contractId}/detail?userType=${userType}`)).data
    expect(flows).toHaveLength(2)
  }
  expect(await stepOf(userType)).toBe(0)
  // All papers and contracts are in and the step is still 0, because the required rules are
  // unread. Fetching the detail of a rule counts as reading it.
  const rules = `/mall/college/rules?pageNum=1&pageSize=100&selectType=NEED&role=${role}`
  for (const { id } of (await send(member, 'GET', rules)).data.list)
    await send(member, 'GET', `/mall/college/rule/detail/${id}`)
  expect(await stepOf(userType)).toBe(1)
  const shown = (await status()) as Record<string, number>
  // These two may stay open without holding up the application, which has already reached step 1.
  expect(Object.keys(shown).filter(key => !shown[key])).toEqual(['LABOR', 'DEPOSIT'])

  const admin = account('09')
  // Listing the desk moves the application from step 1 to 2, so this request has to stay between
  // the two checks.
  const desk = (await send(admin, 'GET', '/mall/user/my/audit?pageNum=1&type=ROLE_REGISTER')).data.list
  const { orderId } = desk.find(({ memberId }: { memberId: number }) => memberId === member.id)
  expect(await stepOf(userType)).toBe(2)
  const decide = (agree: number) =>
    send(admin, 'POST', '/mall/user/audit', { type: 'ROLE_REGISTER', orderId, agree, remarks: '电话有误' })
  await decide(0)
  const basicInfo = `/mall/user/basic/info?userType=${userType}&memberId=${member.id}`
  // The reason for a refusal is shown to the applicant, whereas another member who asks for the
  // same record gets an empty text.
  expect((await send(member, 'GET', basicInfo)).data.rejectDescribe).toBe('电话有误')
  expect((await send(account('02'), 'GET', basicInfo)).data.rejectDescribe).toBe('')
  const [{ contractId }] = (await send(member, 'GET', `/mall/user/contract?userType=${userType}`)).data
  await save('contract/read', { contractId, userType })
  expect(await stepOf(userType), 'to read is not to mend').toBe(4)
  // These are the same values as in the first saving. Handing them in again is enough to bring the
  // refused application back to step 1.
  await save('apply/basic', { ...basics, userType, region: '430102' })
  expect(await stepOf(userType)).toBe(1)
  // Agreeing fails until the identity has passed, and the failed verdict must leave the
  // application waiting.
  expect((await decide(1)).message, 'nobody knows yet who he is').toContain('实名信息')
  expect(await stepOf(userType)).toBe(1)
  // Leaves the application itself alone, so the verdict on the next line is what gives the role.
  await passRecords()
  await decide(1)
  expect(await stepOf(userType)).toBe(3)
  // A change made after passing shows at once and costs neither the role nor the status of 1.
  await save('apply/basic', { ...basics, nickName: '小雨家', userType, region: '430102' })
  expect(member.roles).toContain(role)
  expect((await send(member, 'GET', `/mall/user/basic/info?userType=${userType}`)).data).toMatchObject({
    nickName: '小雨家',
    status: 1,
  })
})

/** An administrator passes what the member has filled in, except his application. */
async function passRecords() {
  // Counts on 500 rows being enough to hold everything that waits, since no second page is
  // fetched.
  const { list } = (await send(account('09'), 'GET', '/mall/user/my/audit?pageNum=1&pageSize=500')).data
  // A shop passes once its company has.
  const isLast = ({ type }: AuditItem) => Number(type === 'SHOP')
  // Shops weigh 1 and the rest 0, so 1 - 0 moves a shop behind the others, while rows of equal
  // weight keep their order.
  const items = (list as AuditItem[]).sort((one, other) => isLast(one) - isLast(other))
  // Each verdict is awaited before the next is sent; sent together, a shop could be judged before
  // its company.
  for (const { type, orderId, memberId } of items)
    if (memberId === member.id && type !== 'ROLE_REGISTER')
      await send(account('09'), 'POST', '/mall/user/audit', { type, orderId, agree: 1 })
}

test('who has passed finds work and is found by what he filled in, and by a change once that has passed', async () => {
  // The right side is evaluated from left to right, so customer keeps the old member before member
  // becomes account 23, for whom save and passRecords then act.
  const [customer, workman] = [member, (member = account('23'))]
  // The workman serves the first kind already and the third not yet, which is why only one of the
  // two orders is in his hall at the start.
  const [first, , third] = kinds(3).split(',')
  const need = {
    ...{
      orderType: 3,
      orderFee: 80,
      needsTitle: '打扫',
      regionCode: '430102',
      name: '林',
      contactPhone: '13800000001',
    },
    validDate: '2099-01-01',
  }
  const publish = async (serveType: string) =>
    (await send(customer, 'POST', '/mall/artisan/needs/publish', { ...need, serveType })).data
  const hall = async () => (await send(workman, 'GET', '/mall/artisan/needs/matching?pageNum=1&pageSize=99')).data.list
  const found = async (type: string) =>
    (await send(customer, 'GET', `/mall/artisan/workman/search?pageNum=1&pageSize=99&serveTypeCode=${type}`)).data.list
  const isHim = expect.objectContaining({ workmanId: workman.roleIds.workmanId, identity: 1 })
  const profile = `/mall/artisan/workman/basic?workmanId=${workman.roleIds.workmanId}`

  const [cleaning, other] = [await publish(first), await publish(third)]
  expect(await hall()).toContainEqual(expect.objectContaining({ orderId: cleaning, orderFee: 80 }))
  expect(await found(first)).toContainEqual(isHim)
  expect((await send(customer, 'GET', profile)).data).toMatchObject({
    regionCode: '430102',
    detail: expect.stringContaining('从业八年'),
  })

  // The new paper names the third kind alone. Until it has passed, the old one goes on counting.
  await save('apply/experience', { serveTypes: third, workYears: 9, detail: '改做月嫂', photo: '/p.png', userType: 5 })
  expect(await hall(), 'it waits').not.toContainEqual(expect.objectContaining({ orderId: other }))
  // Passing replaces the old paper as a whole: the third kind is gained, and a search for the
  // first no longer finds him.
  await passRecords()
  expect(await hall()).toContainEqual(expect.objectContaining({ orderId: other }))
  expect(await found(first)).not.toContainEqual(isHim)
  expect((await send(customer, 'GET', profile)).data).toMatchObject({ serveTypes: third, detail: '改做月嫂' })
})

test('what somebody sells is off sale while his role is taken from him, whichever of his shops was closed', async () => {
  const { shops, goods, services, qualifications, notices } = server.world
  const [brand, workman] = [account('06'), account('04')]
  const offered = goods.forSale().find(({ memberId }) => memberId === brand.id)!
  const service = services.all().find(service => service.memberId === workman.id && services.isPublic(service))!
  // Looks up the registration at each call, so that every verdict carries the revision it has by
  // then.
  const decide = ([owner, role]: readonly [Member, RoleName], agree: number) => {
    const { id: orderId, revision } = qualifications.registration(owner.id, role)!
    const verdict = { type: 'ROLE_REGISTER', orderId, agree, remarks: '违规', revision }
    return send(account('09'), 'POST', '/mall/user/audit', verdict)
  }
  await decide([brand, 'business'], 0)
  await decide([workman, 'workman'], 0)
  expect(notices.platformOf(brand.id)[0].content).toBe('您的入驻身份「品牌商」未通过审核：违规')
  // Neither the goods nor the service was touched. Losing the role takes both out of sale, and the
  // goods return with it below.
  expect(goods.isSaleable(offered)).toBe(false)
  expect(shops.closed(offered.shop)).toBeTruthy()
  expect(services.isPublic(service)).toBe(false)

  // Has to be another shop than that of the goods, or refusing it would itself keep them off sale
  // after the role is back.
  const first = shops.applied(brand.id, 'business')!
  expect(first).not.toBe(offered.shop)
  shops.decide(first.id, false, '售假', first.revision ?? 0)
  expect((await decide([brand, 'business'], 1)).code).toBe(200)
  expect(goods.isSaleable(offered)).toBe(true)
})

test('each step of an application has an account, whose shop is its own matter until it has passed', async () => {
  // Accounts 20 to 25 stand for the steps 0 to 5, each in all five user types, which makes 30
  // checks.
  for (const step of [0, 1, 2, 3, 4, 5])
    for (const userType of [2, 3, 4, 5, 7]) expect(await stepOf(userType, account(`2${step}`))).toBe(step)
  const [waiting, passed] = ['21', '23'].map(account)
  const shopOf = async (viewer: Member, { id }: Member, userType = 7) =>
    (await send(viewer, 'GET', `/mall/user/shop/info?memberId=${id}&userType=${userType}`)).data
  // A stranger gets null for a shop whose application is waiting, and one that has passed comes
  // without its bank papers. The applicant himself sees them even while he waits.
  expect(await shopOf(member, waiting)).toBeNull()
  expect(await shopOf(member, passed)).not.toHaveProperty('bankPic')
  const refused = account('24')
  const { experiences, experienceOf } = server.world.qualifications
  // The application of account 24 stays refused, so even the experience passed here reads identify
  // 0 for him, open to be mended. The administrator gets 2 for the shop meanwhile.
  experiences.decide(experienceOf(refused.id, 'workman')!.id, true)
  const papers = ['real/info?role=workman', 'experience/info?userType=5', 'shop/info?userType=7']
  for (const paper of papers)
    expect((await send(refused, 'GET', `/mall/user/${paper}`)).data, 'to be mended').toMatchObject({ identify: 0 })
  expect(await shopOf(account('09'), refused)).toMatchObject({ identify: 2 })
  expect(await shopOf(waiting, waiting, 2)).toMatchObject({ identify: 2, organization: 1, bankPic: expect.any(String) })
  expect((await shopOf(account('09'), waiting, 2)).brands[0]).toMatchObject({ proxy: 1, logo: expect.any(String) })
  expect(await shopOf(member, member)).toBeNull()
})

test('what a merchant serves in his shop goes with it to its new address', async () => {
  member = account('07')
  const served = server.world.services.all().filter(({ memberId }) => memberId === member.id)
  const away = served[0]
  // Gives one service an address of its own, to tell it from those served in the shop. A new
  // object is assigned, so a place shared with other services would not move along.
  away.place = { ...away.place, address: '橘子洲头1号' }
  const form = { ...shop, tel: member.phone, userType: 7, categories: kinds(1).split(',') }
  await save('apply/shop', { ...form, address: '湖南省长沙市岳麓区麓山南路2号' })
  expect(away.place.address).toBe('橘子洲头1号')
  const merchantShop = server.world.shops.applied(member.id, 'merchant')!
  expect(served[1].place.address, 'the old one counts meanwhile').not.toContain('麓山')
  // An empty text means that the shop is not closed: a change that waits for its verdict must not
  // shut it.
  expect(server.world.shops.closed(merchantShop)).toBe('')
  server.world.shops.decide(merchantShop.id, true)
  // The form held no region for the new address. 岳麓区 in the text leads to 430104, and the services
  // follow together with the address.
  for (const { address, region } of served.slice(1).map(({ place }) => place))
    expect([address, region]).toEqual([expect.stringContaining('麓山'), '430104'])

  // The same from the list of shops, where an administrator puts it right.
  const { id: shopId, categoryIds, name, photo, tel } = server.world.shops.applied(member.id, 'merchant')!
  const corrected = { shopId, name, photo, tel, address: '长沙市雨花区韶山路3号', relCategoryIds: categoryIds.join() }
  // A correction by the administrator counts at once, without a verdict, and 雨花区 leads to region
  // 430111.
  expect((await send(account('09'), 'POST', '/mall/user/add/shop', corrected)).code).toBe(200)
  expect(served[1].place).toMatchObject({ address: corrected.address, region: '430111' })
})

test('an administrator who edits a record leaves it with its owner', async () => {
  const [owner, admin] = [account('06'), account('09')]
  const real = (await send(admin, 'GET', `/mall/user/real/info?memberId=${owner.id}&role=admin`)).data
  // The fetched record is sent back with the administrator as caller, yet it must stay the
  // owner's. The identify of 0 in the form does not undo that it has passed.
  await send(admin, 'PUT', '/mall/user/apply/real', { ...real, name: '新名字', identify: 0 })
  expect(server.world.qualifications.identityOf(owner.id)).toMatchObject({ name: '新名字', verifyStatus: 1 })
  expect(server.world.qualifications.identityOf(admin.id)?.name).not.toBe('新名字')
  // The same record sent by an ordinary member is refused, so knowing its contents does not let
  // him change it.
  expect((await send(member, 'PUT', '/mall/user/apply/real', { ...real, name: '别人' })).code).toBe(500)
})

test('the payment channel goes on by itself once an administrator has begun a signing', async () => {
  // Fakes setTimeout alone, so the pauses of the channel can be skipped without holding up the
  // other timers.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const sign = (caller: Member) => send(caller, 'POST', '/mall/bill/sign/add', { memberId: member.id })
  const state = async () => (await send(member, 'GET', '/mall/user/getLaborDispatch?1=1')).data
  expect((await sign(member)).code).toBe(500)
  expect(await sign(account('09'))).toMatchObject({ data: 1 })
  // The status goes from 0 to 2 and then to 1, one step for every 4000 ms. It has to be asked
  // before the clock moves, or the first state would be missed.
  for (const status of [0, 2, 1]) {
    const { response, ...shown } = await state()
    expect(shown).toEqual({ status })
    expect(JSON.parse(response).msg).toBeTruthy()
    vi.advanceTimersByTime(4000)
  }
  // Without this, tests that run later would go on with the faked setTimeout.
  vi.useRealTimers()
})

test('who applies for a role that he had by its card first tells where he is, and proves who he is', async () => {
  const { qualifications, applications } = server.world
  // Gives the roles directly, without any of the papers that an application needs.
  qualifications.grant(member, 'vip')
  qualifications.grant(member, 'seller')
  const self = { userName: member.nickname, userPhoto: member.icon }
  const [desk, page] = ['my/users', `roles?memberId=${member.id}`].map(path => `/mall/user/${path}`)
  const managed = (await send(account('09'), 'GET', `${desk}?pageNum=1&keywords=${member.nickname}`)).data.list
  // Two roles still make one row in the list of users, which shows 创客 for them.
  expect(managed).toEqual([expect.objectContaining({ ...self, typeCh: '创客' })])
  // The second entry is the role that the verdict goes to, with its adminId serving as orderId.
  // Taking out the revision as read leaves that name free for the later one.
  const [, { adminId: orderId, revision: read, ...shown }] = (await send(account('09'), 'GET', page)).data
  expect(shown).toMatchObject(self)
  const verdict = { type: 'ROLE_REGISTER', orderId, revision: read, agree: 0, remarks: '刷单' }
  expect(await send(account('09'), 'POST', '/mall/user/audit', verdict)).toMatchObject({ data: 1 })
  // The refusal turns the granted role into an application with nothing filled in, so the basics
  // have to be saved before anything else can pass.
  expect(applications.status(member, 'seller').BASIC).toBe(0)
  await save('apply/basic', { ...basics, userType: 3 })
  // Fetched again after the saving, so that the verdict refers to the present state and is refused
  // for the missing identity.
  const { revision } = qualifications.registration(member.id, 'seller')!
  const pass = await send(account('09'), 'POST', '/mall/user/audit', { ...verdict, revision, agree: 1 })
  expect(pass.message).toContain('实名信息')
})

test('an application with a refused item reads as failed until that is mended', async () => {
  const applicant = account('21')
  const { experiences, experienceOf } = server.world.qualifications
  // One refused item turns the whole application of type 5 to step 4, while the same member's
  // application of type 7 stays at 1.
  experiences.decide(experienceOf(applicant.id, 'workman')!.id, false, '照片不清楚')
  expect(await stepOf(5, applicant)).toBe(4)
  expect(await stepOf(7, applicant)).toBe(1)
  // The values go back unchanged: handing the item in again is what counts as mending, and the
  // step returns to 1.
  const { serveTypes, workYears, detail, photo } = experienceOf(applicant.id, 'workman')!
  // Needed because save sends as member and takes no other caller.
  member = applicant
  await save('apply/experience', { serveTypes, workYears, detail, photo, userType: 5 })
  expect(await stepOf(5, applicant)).toBe(1)
})
