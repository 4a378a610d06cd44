/*
 * Sends requests to the mall's routes as various members and checks who may change, read and audit
 * what, and that boards, follows and posts agree with the records behind them. Before each test a
 * new server is made, and the members and helpers come from it. Requests and direct changes of its
 * world meet in the same records, so a test can arrange a rare case by hand or work out an
 * expected sum for itself.
 */
import { beforeEach, expect, test } from 'vitest'
import type { BusinessBoard } from '../src/types/boards'
import type { FollowEntry } from '../src/types/follow'
import type { Company } from '../src/types/onboarding'
import type { PageResult } from '../src/types/request'
import type { Article } from '../src/types/school'
import { createServer, type PlatformServer } from './app'
import { callsTo, type Calls } from './testing'
import type { Member } from './world/people'

let server: PlatformServer
let send: Calls['send']
let ask: Calls['ask']
let refused: Calls['refused']
let people: PlatformServer['world']['people']
let buyer: Member
let owner: Member
let admin: Member
let regionAdmin: Member

beforeEach(() => {
  server = createServer()
  ;({ send, ask, refused } = callsTo(server))
  people = server.world.people
  ;[buyer, owner, regionAdmin, admin] = ['01', '06', '08', '09'].map(end => people.byPhone(`138000000${end}`)!)
})

/**
 * sendSms takes the answer to a picture, so a picture is made first under the same device name.
 * The code is then read from the server's own store, in place of a phone.
 */
const smsCode = (phone: string) => {
  const { codes } = server.world
  codes.picture('device')
  codes.sendSms(phone, codes.answerOf('device')!, 'device')
  return codes.smsCodeOf(phone)!
}

// The first try has a code that went to another phone, the second a right code but a password of
// digits alone. After the change the token that made it still works, while the buyer's second
// token gets 401, and only the new password logs in.
test('a new password needs the code sent to the own phone and ends all other logins', async () => {
  const [token, other] = [people.token(buyer), people.token(buyer)]
  const path = '/mall/user/updatePassword'
  await refused(token, 'POST', path, { passwordNew: 'new456', smsCode: smsCode(owner.phone) })
  await refused(token, 'POST', path, { passwordNew: '123456', smsCode: smsCode(buyer.phone) })
  expect(await ask(token, 'POST', path, { passwordNew: 'new456', smsCode: smsCode(buyer.phone) })).toBe(1)
  await ask(token, 'GET', '/mall/user/ssoinfo')
  expect(await send(other, 'GET', '/mall/user/ssoinfo')).toMatchObject({ code: 401 })
  await refused(undefined, 'POST', '/mall/login/byPass', { username: buyer.phone, password: 'abc123' })
  await ask(undefined, 'POST', '/mall/login/byPass', { username: buyer.phone, password: 'new456' })
})

// The helper keeps the number asked for apart from the number that got the code. A code on the old
// phone proves nothing about the new one, and the owner's number fails although the code went
// there, because it is taken.
test('a phone is changed only to a proven one that nobody else uses', async () => {
  const change = (phone: string, provenPhone: string) =>
    [buyer, 'PUT', '/mall/user/update/phone', { phone, smsCode: smsCode(provenPhone), checkCode: '' }] as const
  await refused(...change('13711112222', buyer.phone))
  await refused(...change(owner.phone, owner.phone))
  expect(await ask(...change('13711112222', '13711112222'))).toBe(1)
  expect(buyer.phone).toBe('13711112222')
})

test('a company waits for its audit, and its owner hears the verdict', async () => {
  // The form claims status 1, which is passed, yet the server has to store 2, waiting: a status
  // sent by the applicant must not count.
  const company = {
    qualiName: '长沙测试商贸有限公司',
    qualificationNo: '91430100MA4TEST01X',
    artificialPerson: '张三',
    qualificationPic: '/a.png',
    bankPic: '/b.png',
    verifyStatus: 1,
  }
  const list = async <T>(member: Member, path: string) => (await ask<PageResult<T>>(member, 'GET', path)).list
  // The owner has other companies in the samples, so this relies on the list putting the newest
  // first.
  const first = async () => (await list<Company>(owner, '/mall/user/my/company?pageNum=1'))[0]

  expect(await ask(owner, 'POST', '/mall/user/add/company', company)).toBe(1)
  const { qualiId, verifyStatus } = await first()
  expect(verifyStatus).toBe(2)
  const [waiting] = await list(admin, '/mall/user/my/audit?pageNum=1&type=QUALIFICATION')
  expect(waiting).toMatchObject({ orderId: qualiId, memberId: owner.id })

  // The owner can't rule on his own case, and a rejection without remarks is refused, since the
  // remarks are what he reads as the reason.
  const verdict = { type: 'QUALIFICATION', memberId: owner.id, orderId: qualiId }
  await refused(owner, 'POST', '/mall/user/audit', { ...verdict, agree: 1 })
  await refused(admin, 'POST', '/mall/user/audit', { ...verdict, agree: 0 })
  expect(await ask(admin, 'POST', '/mall/user/audit', { ...verdict, agree: 0, remarks: '照片模糊' })).toBe(1)
  expect(await first()).toMatchObject({ verifyStatus: 0, rejectDescribe: '照片模糊' })
  const [notice] = await list(owner, '/mall/user/message/system?pageNum=1')
  expect(notice).toMatchObject({ messageType: 'QUALIFICATION', verifyStatus: 0, readTime: '' })

  // Sending the form again with its id reopens the same record: the status goes from 0 back to 2
  // and the old reason is emptied.
  await ask(owner, 'POST', '/mall/user/add/company', { ...company, qualiId })
  expect(await first()).toMatchObject({ qualiId, verifyStatus: 2, rejectDescribe: '' })
  await ask(admin, 'POST', '/mall/user/audit', { ...verdict, agree: 1 })
  expect(await first()).toMatchObject({ verifyStatus: 1 })
})

test('nobody reads or changes the records of others, whatever role or id a request names', async () => {
  const { companies, accounts } = server.world.qualifications
  const company = companies.records.find(({ memberId }) => memberId === owner.id)!
  const account = accounts.records.find(({ memberId }) => memberId === owner.id)!
  // The paths point at records of others or at boards for administrators, and some claim a role
  // that the buyer doesn't hold. The company and the account exist, so a refusal can't come from
  // an unknown id.
  for (const [method, path] of [
    ['GET', `/mall/user/my/company?memberId=${owner.id}&role=admin`],
    ['GET', `/mall/user/bank/info?1=1&bankId=${account.id}`],
    ['GET', `/mall/user/real/info?1=1&memberId=${owner.id}&role=admin`],
    ['GET', `/mall/user/roles?memberId=${owner.id}`],
    ['POST', `/mall/user/del/company/${company.id}`],
    ['GET', `/mall/user/message/detail/${admin.id}?pageNum=1&receiverId=${owner.id}`],
    ['GET', `/mall/order/status/group?adminId=${owner.id}&role=admin`],
    ['GET', '/mall/user/platform/board'],
    ['GET', '/mall/user/my/audit?pageNum=1'],
  ])
    await refused(buyer, method, path)
  const count = async (member: Member, path: string) =>
    (await ask<PageResult<unknown>>(member, 'GET', `/mall/user/${path}`)).total
  expect(await count(buyer, 'my/company?role=admin')).toBe(0)
  expect(await count(admin, `my/company?memberId=${owner.id}&role=admin`)).toBeGreaterThan(20)

  const shopId = owner.roleIds.businessId
  const face = (member: Member) => ask<object>(member, 'GET', `/mall/user/basic/info?1=1&adminId=${shopId}`)
  expect(await face(buyer)).toMatchObject({ adminId: shopId, memberId: owner.id, nickName: owner.nickname, tel: '' })
  expect(await face(admin)).toMatchObject({ adminId: shopId, tel: owner.phone })

  const [inRegion, everywhere] = [await count(regionAdmin, 'my/users'), await count(admin, 'my/users')]
  expect(inRegion).toBeGreaterThan(0)
  expect(inRegion).toBeLessThan(everywhere)

  const { carts, serviceOrders } = server.world
  const workman = people.byPhone('13800000004')!
  const customers = serviceOrders.customersOf(workman).map(({ member }) => member)
  // He must have goods in his cart, or the empty answer further down would prove nothing.
  const stranger = people.members.find(({ id }) => carts.of(id).length && !customers.some(member => member.id === id))!
  // To choose him makes nobody his customer.
  const chosen = serviceOrders.all().find(need => need.workman?.member === workman && need.status === 4)!
  // The order keeps its workman but loses fees and start, so all that links the stranger to him is
  // the choice.
  Object.assign(chosen, { member: stranger, fees: [], startTime: undefined })
  const cart = ({ id }: Member) => ask<object[]>(workman, 'GET', `/mall/cart?1=1&workmanId=${id}`)
  expect(customers).toContain(buyer)
  expect(await cart(buyer)).not.toEqual([])
  expect(await cart(stranger)).toEqual([])
})

test('every role gets the boards and counters of its centre', async () => {
  const paths: Record<string, string[]> = {
    '13800000003': ['seller/board', 'seller/statistic', 'board'],
    '13800000004': ['workman/board', 'workman/statistic', 'board'],
    '13800000006': ['business/board', 'business/statistic', 'business/metrics/board?selectType=ONE_MONTH', 'board'],
    '13800000008': ['region/board', 'admin/statistic', 'board'],
    '13800000009': ['platform/board', 'admin/statistic', 'board'],
  }
  for (const [phone, boards] of Object.entries(paths))
    for (const path of boards) await ask(people.byPhone(phone), 'GET', `/mall/user/${path}`)

  const { income } = await ask<BusinessBoard>(owner, 'GET', '/mall/user/business/board')
  const { orders, refunds } = server.world
  // The expected income is worked out from the orders in cents: what paid orders brought, less the
  // refunds that belong to one of their lines and have this owner as seller. 12000 paid and 2000
  // returned must show as 100 on the board.
  const paid = orders.all.filter(({ shop, bill }) => shop.memberId === owner.id && bill.status === 'paid')
  const returned = refunds.all.filter(({ seller, applyId }) =>
    paid.some(({ lines }) => seller?.memberId === owner.id && lines.some(line => line.application?.id === applyId)),
  )
  const kept = paid.reduce((sum, { pay }) => sum + pay, 0) - returned.reduce((sum, { amount }) => sum + amount, 0)
  expect(income).toBe(kept / 100)
})

test('authors and fans are followed in the role in which they were seen, and their posts stand on its home page', async () => {
  const { school, follows } = server.world
  const followedLast = async () =>
    (await ask<PageResult<FollowEntry>>(buyer, 'GET', '/mall/user/follows/follow')).list[0]
  const posts = school.articles.filter(({ isPublic, verifyStatus }) => isPublic && verifyStatus === 1)
  for (const [index, role] of (['designer', 'merchant', 'admin', 'seller'] as const).entries()) {
    const member = people.members.find(({ roles }) => roles.includes(role))!
    // Puts an existing post under the wanted author and role, so that the article's route gives
    // the id and type for that role. Unfollowing next makes sure that the entry read back is one
    // this round has made.
    const post = Object.assign(posts[index], { member, role })
    follows.unfollow(buyer.id, member.id)
    const { userId, userType, nickname } = await ask<Article>(
      buyer,
      'GET',
      `/mall/college/article?articleId=${post.id}`,
    )
    await ask(buyer, 'POST', '/mall/artisan/workman/follow', { workmanId: userId })
    expect(await followedLast()).toMatchObject({ memberId: userId, userType, userName: nickname })
    const written = `/mall/college/pub/articles?role=${role}&verifyStatus=1&adminId=${userId}&pageSize=200`
    const { list } = await ask<PageResult<Article>>(undefined, 'GET', written)
    expect(list.map(({ articleId }) => articleId)).toContain(post.id)
  }

  // The other direction: a seller follows the buyer, who follows back with the id shown in his
  // list of fans. The workman id goes first where the row has one.
  const fan = people.members.findLast(({ roles }) => roles.includes('seller'))!
  follows.unfollow(buyer.id, fan.id)
  follows.follow(fan.id, buyer.id, buyer.id)
  const { list } = await ask<PageResult<FollowEntry>>(buyer, 'GET', '/mall/user/follows/followed')
  await ask(buyer, 'POST', '/mall/artisan/workman/follow', { workmanId: list[0].workmanId || list[0].memberId })
  expect(await followedLast()).toMatchObject({ userName: list[0].userName, typeCh: list[0].typeCh })
})
