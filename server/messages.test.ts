/*
 * Exercises messages, notices and favourites through the requests that members make, with a server
 * created for each test. The members are found by phone, requests go out through the shared calls
 * helper, and some tests reach into server.world to prepare or check records directly. Reading
 * changes state here: opening a talk or a page of notices marks it as read, so the order of calls
 * within a test decides which counts it sees.
 */
import { beforeEach, expect, test } from 'vitest'
import type { ChatRow, Conversation, MessageCounters, SystemNotice, UserPublicInfo } from '../src/types/messages'
import type { PageResult } from '../src/types/request'
import type { UserCount } from '../src/types/user'
import { createServer, type PlatformServer } from './app'
import { callsTo, type Calls } from './testing'
import type { Member } from './world/people'

let server: PlatformServer
let customer: Member
let owner: Member
let both: Member
let calls: Calls

beforeEach(() => {
  server = createServer()
  calls = callsTo(server)
  ;[customer, owner, both] = ['01', '06', '11'].map(end => server.world.people.byPhone(`138000000${end}`)!)
})
/**
 * Joins the page number with & where the path already has a query and with ? otherwise:
 * 'my/message' ends in '?pageNum=1', 'message/system?a=1' would end in '&pageNum=1'.
 */
const page = <Row>(member: Member, path: string, pageNum = 1) =>
  calls.ask<PageResult<Row>>(member, 'GET', `/mall/user/${path}${path.includes('?') ? '&' : '?'}pageNum=${pageNum}`)
const unread = async (member: Member) =>
  (await calls.ask<UserCount>(member, 'GET', '/mall/user/statistic')).messageCounts

test('a message arrives under the id it was sent to and is unread until its conversation is opened', async () => {
  const shopId = owner.roleIds.businessId
  const history = () => page<ChatRow>(owner, `message/detail/${customer.id}?receiverId=${shopId}`)
  // Opening the talk first clears what may be unread in it, so before counts other things only and
  // can be reached again exactly at the end.
  await history()
  const before = await unread(owner)
  const message = { toId: String(shopId), content: '在吗？<5元的', senderId: customer.id }
  expect(await calls.ask(customer, 'POST', '/mall/user/sendMessage', message)).toBe(1)
  // Each override spoils one field: a sender other than the caller, content that is no string,
  // empty content, and the sender himself as receiver. None of them may raise the unread count
  // checked next.
  for (const wrong of [{ senderId: both.id }, { content: { text: 1 } }, { content: '' }, { toId: customer.id }])
    await calls.refused(customer, 'POST', '/mall/user/sendMessage', { ...message, ...wrong })
  expect(await unread(owner)).toBe(before + 1)

  // Conversations are expected with the newest first, the messages within one with the newest
  // last. Listing does not open a talk, so unReadCounts is still 1.
  const [conversation] = (await page<Conversation>(owner, 'my/message')).list
  const shown = { senderId: customer.id, receiverId: shopId, content: message.content, unReadCounts: 1 }
  expect(conversation).toMatchObject(shown)
  expect((await history()).list.at(-1)).toMatchObject({ senderId: customer.id, content: message.content })
  expect(await unread(owner)).toBe(before)
})

test('who has read everything has nothing unread, and a list says what was new while it is read', async () => {
  const notices = (pageNum: number) => page<SystemNotice>(both, 'message/system', pageNum)
  // Has to be asked before the first page of notices, because fetching a page marks its notices as
  // read.
  const { sysCounts } = await calls.ask<MessageCounters>(both, 'GET', '/mall/user/message/statistic')
  const { list: news, totalPage } = await notices(1)
  for (let pageNum = 2; pageNum <= totalPage!; pageNum++) news.push(...(await notices(pageNum)).list)
  expect(news.filter(({ readTime }) => !readTime)).toHaveLength(sysCounts)
  expect(sysCounts).toBeGreaterThan(0)
  expect((await notices(1)).list.every(({ readTime }) => readTime)).toBe(true)
  // One of each kind that concerns his roles, besides announcements.
  expect(new Set(news.map(({ messageType }) => messageType)).size).toBe(13)

  for (const kind of ['interaction', 'order']) await page(both, `message/${kind}`)
  const { total } = await page(both, 'my/message')
  // Each talk has to be opened by itself. The loop counts on ten conversations a page, so 23 of
  // them would take three rounds.
  for (let pageNum = 1; pageNum <= Math.ceil(total / 10); pageNum++)
    for (const { senderId, receiverId } of (await page<Conversation>(both, 'my/message', pageNum)).list)
      await page(both, `message/detail/${senderId}?receiverId=${receiverId}`)
  expect(await unread(both)).toBe(0)
})

test('a notice leads to its record under the name that this bears now', async () => {
  const { goods } = server.world
  const item = goods.records.find(({ memberId }) => memberId === owner.id)!
  // The record is saved and refused under both names, so the older notice still quotes 旧名 while
  // relName has to follow the record.
  for (const name of ['旧名', '新名']) {
    goods.save(owner, { ...item, name }, item.id)
    goods.decide(item.id, false, '请补充')
  }
  const { list } = await page<SystemNotice>(owner, 'message/system')
  const former = list.find(({ content }) => content.includes('「旧名」'))
  expect(former).toMatchObject({ verifyStatus: 0, relName: '新名' })
})

test('a shopkeeper stands for the shop only under its id, and talks hold all that a message can carry', async () => {
  const card = (id: number) => calls.ask<UserPublicInfo>(customer, 'GET', `/mall/user/info/${id}`)
  const shopId = owner.roleIds.businessId
  expect(await card(shopId)).toMatchObject({ type: 2, adminId: shopId, ext: { shopId: expect.any(Number) } })
  const asCustomer = await card(owner.id)
  expect(asCustomer.type).toBe(-1)
  expect(asCustomer.ext).not.toHaveProperty('shopId')

  const { list, total } = await page<ChatRow>(customer, `message/detail/${shopId}?receiverId=${customer.id}`)
  expect(total).toBeGreaterThan(30)
  for (const tag of ['order', 'images', 'shareProducts', 'tags', 'enjoy'])
    expect(
      list.some(({ content }) => content.includes(`<${tag}>`)),
      tag,
    ).toBe(true)
})

test('a question leads to the activity or post that it is about, as long as that is there', async () => {
  const { activities, localPosts } = server.world
  // The post must be somebody else's, since a message to oneself is refused.
  const [activity, post] = [activities.records[0], localPosts.all().find(({ member }) => member !== customer)!]
  for (const [messageType, id, memberId, page] of [
    [20, activity.id, activity.memberId, 'activityUserDetail'],
    [11, post.id, post.member.id, 'localhostDetail'],
  ] as const) {
    await calls.ask(customer, 'POST', '/mall/user/sendMessage', { messageType, id, memberId, content: '还有位置吗？' })
    const talk = `/mall/user/message/detail/${memberId}?receiverId=${customer.id}&pageNum=1`
    const asked = async () => (await calls.ask<PageResult<ChatRow>>(customer, 'GET', talk)).list.at(-1)
    expect(await asked()).toMatchObject({ content: '还有位置吗？', about: { url: expect.stringContaining(page) } })
    // What a question is about depends on what exists when the talk is read: with the post
    // removed, the row comes without about.
    if (messageType === 11) {
      localPosts.remove(post.member, id)
      expect((await asked())?.about).toBeUndefined()
    }
  }
})

test('who keeps a post of the local board is told to its owner once, and while he does', async () => {
  const post = server.world.localPosts.all().find(({ member }) => member === both || member === owner)!
  const told = () =>
    server.world.notices.interactionsOf(post.member.id).filter(({ actorId }) => actorId === customer.id).length
  const before = told()
  // The second number is what is expected on top of before: keeping twice tells once, cancelling
  // takes the notice back, and keeping again tells anew.
  for (const [way, more] of [
    ['', 1],
    ['', 1],
    ['cancel/', 0],
    ['', 1],
  ] as const) {
    await calls.ask(customer, 'POST', `/mall/service/${way}favorite/local/${post.id}`)
    expect(told()).toBe(before + more)
  }
})
