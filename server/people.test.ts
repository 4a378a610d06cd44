import { beforeEach, expect, test } from 'vitest'
import type { FollowEntry } from '../src/types/follow'
import type { PageResult } from '../src/types/request'
import type { Article } from '../src/types/school'
import { createServer, type PlatformServer } from './app'
import { callsTo } from './testing'
import type { Member } from './world/people'

let server: PlatformServer
let people: PlatformServer['world']['people']
let buyer: Member
let owner: Member
let admin: Member
let regionAdmin: Member

beforeEach(() => {
  server = createServer()
  people = server.world.people
  ;[buyer, owner, regionAdmin, admin] = ['01', '06', '08', '09'].map(end => people.byPhone(`138000000${end}`)!)
})

async function call(member: Member | string | undefined, method: string, path: string, body?: unknown) {
  const token = typeof member === 'object' ? people.token(member) : member
  const headers = { 'Content-Type': 'application/json', Authorization: token ? `Bearer ${token}` : '' }
  const request = new Request(`http://server${path}`, {
    method,
    headers,
    body: body ? JSON.stringify(body) : undefined,
  })
  return (await server.fetch(request)).json()
}
const smsCode = (phone: string) => {
  const { codes } = server.world
  codes.picture('device')
  codes.sendSms(phone, codes.answerOf('device')!, 'device')
  return codes.smsCodeOf(phone)!
}

test('a new password needs the code sent to the own phone and ends all other logins', async () => {
  const [token, other] = [people.token(buyer), people.token(buyer)]
  const change = (code: string, passwordNew = 'new456') =>
    call(token, 'POST', '/mall/user/updatePassword', { passwordNew, smsCode: code })

  expect(await change(smsCode(owner.phone))).toMatchObject({ code: 500 })
  expect(await change(smsCode(buyer.phone), '123456')).toMatchObject({ code: 500 })
  expect(await change(smsCode(buyer.phone))).toMatchObject({ code: 200, data: 1 })
  expect(await call(token, 'GET', '/mall/user/ssoinfo')).toMatchObject({ code: 200 })
  expect(await call(other, 'GET', '/mall/user/ssoinfo')).toMatchObject({ code: 401 })
  const login = (password: string) => call('', 'POST', '/mall/login/byPass', { username: buyer.phone, password })
  expect(await login('abc123')).toMatchObject({ code: 500 })
  expect(await login('new456')).toMatchObject({ code: 200 })
})

test('a phone is changed only to a proven one that nobody else uses', async () => {
  const change = (phone: string, code: string) =>
    call(buyer, 'PUT', '/mall/user/update/phone', { phone, smsCode: code, checkCode: '' })
  expect(await change('13711112222', smsCode(buyer.phone))).toMatchObject({ code: 500 })
  expect(await change(owner.phone, smsCode(owner.phone))).toMatchObject({ code: 500 })
  expect(await change('13711112222', smsCode('13711112222'))).toMatchObject({ data: 1 })
  expect(buyer.phone).toBe('13711112222')
})

test('a company waits for its audit, and its owner hears the verdict', async () => {
  const company = {
    qualiName: '长沙测试商贸有限公司',
    qualificationNo: '91430100MA4TEST01X',
    artificialPerson: '张三',
    qualificationPic: '/a.png',
    bankPic: '/b.png',
    verifyStatus: 1,
  }
  const first = async () => (await call(owner, 'GET', '/mall/user/my/company?pageNum=1')).data.list[0]
  const audit = (member: Member, decision: object) =>
    call(member, 'POST', '/mall/user/audit', { type: 'QUALIFICATION', memberId: owner.id, ...decision })
  const notices = async () => (await call(owner, 'GET', '/mall/user/message/system?pageNum=1')).data.list

  expect(await call(owner, 'POST', '/mall/user/add/company', company)).toMatchObject({ data: 1 })
  const { qualiId, verifyStatus } = await first()
  expect(verifyStatus).toBe(2)
  const desk = (await call(admin, 'GET', '/mall/user/my/audit?pageNum=1&type=QUALIFICATION')).data.list
  expect(desk[0]).toMatchObject({ orderId: qualiId, memberId: owner.id })

  expect(await audit(owner, { agree: 1, orderId: qualiId })).toMatchObject({ code: 500 })
  expect(await audit(admin, { agree: 0, orderId: qualiId })).toMatchObject({ code: 500 })
  expect(await audit(admin, { agree: 0, orderId: qualiId, remarks: '照片模糊' })).toMatchObject({ data: 1 })
  expect(await first()).toMatchObject({ verifyStatus: 0, rejectDescribe: '照片模糊' })
  expect((await notices())[0]).toMatchObject({ messageType: 'QUALIFICATION', verifyStatus: 0, readTime: '' })

  await call(owner, 'POST', '/mall/user/add/company', { ...company, qualiId })
  expect(await first()).toMatchObject({ qualiId, verifyStatus: 2, rejectDescribe: '' })
  await audit(admin, { agree: 1, orderId: qualiId })
  expect(await first()).toMatchObject({ verifyStatus: 1 })
})

test('nobody reads or changes the records of others, whatever role or id a request names', async () => {
  const { companies, accounts } = server.world.qualifications
  const company = companies.records.find(({ memberId }) => memberId === owner.id)!
  const account = accounts.records.find(({ memberId }) => memberId === owner.id)!
  const refused = [
    ['GET', `/mall/user/my/company?memberId=${owner.id}&role=admin`],
    ['GET', `/mall/user/bank/info?1=1&bankId=${account.id}`],
    ['GET', `/mall/user/real/info?1=1&memberId=${owner.id}&role=admin`],
    ['GET', `/mall/user/roles?memberId=${owner.id}`],
    ['POST', `/mall/user/del/company/${company.id}`],
    ['GET', `/mall/user/message/detail/${admin.id}?pageNum=1&receiverId=${owner.id}`],
    ['GET', `/mall/order/status/group?adminId=${owner.id}&role=admin`],
    ['GET', '/mall/user/platform/board'],
    ['GET', '/mall/user/my/audit?pageNum=1'],
  ]
  for (const [method, path] of refused) expect(await call(buyer, method, path), path).toMatchObject({ code: 500 })
  expect(await call(buyer, 'GET', '/mall/user/my/company?role=admin')).toMatchObject({ data: { total: 0 } })
  expect(
    (await call(admin, 'GET', `/mall/user/my/company?memberId=${owner.id}&role=admin`)).data.total,
  ).toBeGreaterThan(20)

  const shopId = owner.roleIds.businessId
  const face = async (member: Member) => (await call(member, 'GET', `/mall/user/basic/info?1=1&adminId=${shopId}`)).data
  expect(await face(buyer)).toMatchObject({ adminId: shopId, memberId: owner.id, nickName: owner.nickname, tel: '' })
  expect(await face(admin)).toMatchObject({ adminId: shopId, tel: owner.phone })

  const seen = async (member: Member) => (await call(member, 'GET', '/mall/user/my/users?pageNum=1')).data.total
  expect(await seen(regionAdmin)).toBeGreaterThan(0)
  expect(await seen(regionAdmin)).toBeLessThan(await seen(admin))

  const { carts, serviceOrders } = server.world
  const workman = people.byPhone('13800000004')!
  const customers = serviceOrders.customersOf(workman).map(({ member }) => member)
  const stranger = people.members.find(({ id }) => carts.of(id).length && !customers.some(member => member.id === id))!
  // To choose him makes nobody his customer.
  const chosen = serviceOrders.all().find(need => need.workman?.member === workman && need.status === 4)!
  Object.assign(chosen, { member: stranger, fees: [], startTime: undefined })
  const cart = async ({ id }: Member) => (await call(workman, 'GET', `/mall/cart?1=1&workmanId=${id}`)).data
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
    for (const path of boards)
      expect(await call(people.byPhone(phone)!, 'GET', `/mall/user/${path}`), path).toMatchObject({ code: 200 })

  const board = (await call(owner, 'GET', '/mall/user/business/board')).data
  const { orders, refunds } = server.world
  const paid = orders.all.filter(({ shop, bill }) => shop.memberId === owner.id && bill.status === 'paid')
  const returned = refunds.all.filter(({ seller, applyId }) =>
    paid.some(({ lines }) => seller?.memberId === owner.id && lines.some(line => line.application?.id === applyId)),
  )
  const kept = paid.reduce((sum, { pay }) => sum + pay, 0) - returned.reduce((sum, { amount }) => sum + amount, 0)
  expect(board.income).toBe(kept / 100)
})

test('authors and fans are followed in the role in which they were seen, and their posts stand on its home page', async () => {
  const { school, follows } = server.world
  const { ask } = callsTo(server)
  const followedLast = async () =>
    (await ask<PageResult<FollowEntry>>(buyer, 'GET', '/mall/user/follows/follow')).list[0]
  const posts = school.articles.filter(({ isPublic, verifyStatus }) => isPublic && verifyStatus === 1)
  for (const [index, role] of (['designer', 'merchant', 'admin', 'seller'] as const).entries()) {
    const member = people.members.find(({ roles }) => roles.includes(role))!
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

  const fan = people.members.findLast(({ roles }) => roles.includes('seller'))!
  follows.unfollow(buyer.id, fan.id)
  follows.follow(fan.id, buyer.id, buyer.id)
  const { list } = await ask<PageResult<FollowEntry>>(buyer, 'GET', '/mall/user/follows/followed')
  await ask(buyer, 'POST', '/mall/artisan/workman/follow', { workmanId: list[0].workmanId || list[0].memberId })
  expect(await followedLast()).toMatchObject({ userName: list[0].userName, typeCh: list[0].typeCh })
})
