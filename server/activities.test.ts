/** What becomes of an activity, and of the gifts for those who took part. */
import { beforeEach, expect, test } from 'vitest'
import { ActivityStatus } from '../src/types/activities'
import { VerifyStatus } from '../src/types/options'
import { createServer, type PlatformServer } from './app'
import { callsTo, type Calls } from './testing'
import type { Member } from './world/people'
import { asWritten } from './world/shelves'

/**
 * Replaced before each test, so what one test publishes, passes or disables can't reach the next.
 * The helpers below read these variables when they are called and not when they are defined.
 */
let server: PlatformServer
let calls: Calls
let [shopper, brand, regional, platform]: Member[] = []
beforeEach(() => {
  server = createServer()
  calls = callsTo(server)
  ;[shopper, brand, regional, platform] = ['01', '06', '08', '09'].map(end =>
    server.world.people.byPhone(`138000000${end}`)!,
  )
})

/**
 * The least a new activity needs, built on the first kind of activity that the world offers. Its
 * templateId can name several forms, separated by a comma; the first test relies on there being
 * two.
 */
const form = ({ types }: PlatformServer['world']) => {
  const [{ id: serveTypeId, templateId }] = types.ENROLL[0].childs!
  return {
    serviceName: '读书会',
    description: '<p>一起读</p>',
    serveTypeId,
    templateId,
    albumPics: '/a',
    detailHtml: '/b',
  }
}
/**
 * Returns the arguments of a call instead of making it, so that the same request can be spread
 * into calls.ask or calls.refused. Fields in "more" win over the form; a serviceId there changes
 * that activity instead of adding one.
 */
const publish = (member: Member, more = {}) =>
  [member, 'POST', '/mall/service/publish/enroll', { ...form(server.world), ...more }] as const
const turn = (member: Member, way: 'puton' | 'putoff', id: number) =>
  [member, 'PUT', `/mall/service/enroll/${way}/${id}`] as const

// Follows one activity through its life: waiting, passed, changed, started, joined and ended. Each
// step depends on the state that the one before has left, so the order matters.
test('an activity passes, runs and ends; only then and there it is changed, started and joined', async () => {
  const { activities, desks, notices } = server.world
  await calls.refused(...publish(brand))
  await calls.refused(...publish(regional, { templateId: 'form-unknown' }))
  await calls.ask(...publish(regional, { address: '上海市浦东新区世纪大道1号' }))
  const [activity] = activities.records
  const { id, templateId } = activity
  const detail = [shopper, 'GET', `/mall/service/enroll/detail/${id}`] as const
  const answers = { contact: '小雨', phone: '13800000001', people: 1, relative: '家人', relativePhone: '13800000002' }
  // Signs the shopper up with one form. The kind of service can be set wrongly on purpose, to see
  // that an activity can't be joined as an order.
  const send = (templateId: string, serviceType = 'ENROLL') =>
    [shopper, 'POST', '/mall/activeform/submit', { serviceType, serviceId: id, templateId, form: answers }] as const
  const [first, second] = templateId.split(',')

  const isListedIn = async (region: string) =>
    (await calls.ask<{ list: object[] }>(shopper, 'GET', `/mall/service/enroll/list?region=${region}`)).list.some(
      one => 'serviceId' in one && one.serviceId === id,
    )
  // Until the verdict falls, a guest can't open the activity and its organiser can't start it.
  await calls.refused(...detail)
  expect(await calls.refused(...turn(regional, 'puton', id))).toContain('审核')
  desks.get('ENROLL')!.verdict!.decide(id, true, '')
  // Passed is not yet started: nobody can join, whichever kind of service the request claims.
  for (const kind of ['ENROLL', 'ORDER']) expect(await calls.refused(...send(first, kind))).toContain('不能报名')
  // A passed activity is listed before it starts. Its address is in Pudong, yet another district
  // of Shanghai (310104) shows it, while Changsha (430102) does not.
  expect([await isListedIn('310104'), await isListedIn('430102')]).toEqual([true, false])
  await calls.refused(...turn(brand, 'puton', id))
  // A refused change is his to mend until it starts.
  const own = [regional, 'GET', `/mall/service/enroll/detail/${id}`] as const
  // Saving over a passed activity writes a new version that needs its own verdict. The organiser
  // sees that version with the reason for its refusal, while hasPassed tells that the earlier one
  // still counts.
  await calls.ask(...publish(regional, { serviceId: id, serviceName: '茶话会' }))
  desks.get('ENROLL')!.verdict!.decide(id, false, '离题')
  expect(await calls.ask(...own)).toMatchObject({ serviceName: '茶话会', rejectDescribe: '离题', hasPassed: true })
  // Starting after the refusal puts the passed version on: the name is 读书会 again and the reason is
  // gone. From then on no change is accepted.
  await calls.ask(...turn(regional, 'puton', id))
  expect(await calls.ask(...own)).toMatchObject({ serviceName: '读书会', rejectDescribe: '' })
  expect(await calls.refused(...publish(regional, { serviceId: id }))).toContain('不能修改')

  // The activity asks for two forms. After the first the shopper is not enrolled yet (enrollStatus
  // 0); only the second makes it 1 and counts one sign-up, and the organiser is told. A form that
  // the activity doesn't name is refused in between.
  await calls.ask(...send(first))
  expect(await calls.ask(...detail)).toMatchObject({ enrollStatus: 0 })
  expect(await calls.refused(...send('form-entry'))).toContain('没有这份表单')
  await calls.ask(...send(second))
  expect(await calls.ask(...detail)).toMatchObject({ enrollStatus: 1, signUps: 1 })
  expect(notices.platformOf(regional.id)[0].content).toContain('读书会')
  await calls.ask(...turn(regional, 'putoff', id))
  // Ending is final: it can be neither started again nor ended twice, and a form that was accepted
  // before is now refused.
  for (const way of ['puton', 'putoff'] as const) await calls.refused(...turn(regional, way, id))
  expect(activity.onlineStatus).toBe(ActivityStatus.ACTIVITY_ENDED)
  await calls.refused(...send(first))
})

test('a gift is one of the platform’s open coupons for guests of an own activity, and each of them gets it once', async () => {
  const { activities, coupons, desks } = server.world
  // Needs an activity of the regional member's own with at least ten participants, since the steps
  // below use three different guests.
  const activity = activities.records.find(
    one => one.memberId === regional.id && activities.participants(one).length > 9,
  )!
  const guests = activities.participants(activity).map(({ id }) => id)
  const { list } = await calls.ask<{ list: { id: number }[] }>(
    regional,
    'GET',
    '/mall/service/coupon/list?role=admin&status=1&pageSize=200',
  )
  const coupon = coupons.issued.find(({ name }) => name.startsWith('今日福利'))!
  expect(list).toContainEqual(expect.objectContaining({ id: coupon.id }))
  // A giftId of 0 asks for a new gift, an existing one changes that gift. The members travel as
  // one text, joined by commas.
  const give = (memberIds: number[], more = {}) => {
    const gift = { giftId: 0, name: '谢礼', serviceId: activity.id, couponId: coupon.id, memberIds: memberIds.join() }
    return [regional, 'POST', '/mall/service/add/gift', { ...gift, ...more }] as const
  }
  // How many of the coupon each given guest holds, in the order asked: [1, 1, 0] means that the
  // third has none.
  const held = (...members: number[]) => members.map(id => coupons.heldOf(coupon, id).length)
  const others = activities.records.find(({ memberId }) => memberId === platform.id)!
  const closed = coupons.issued.find(({ name }) => name.startsWith('春季'))!
  const ofShop = coupons.issued.find(({ role }) => role === 'business')!
  // Each round spoils one thing in an otherwise good gift: an activity of somebody else, though
  // with a real participant of it; a coupon that is closed; a coupon of a shop; and a member who
  // is no guest.
  for (const more of [
    { serviceId: others.id, memberIds: activities.participants(others)[0].id },
    { couponId: closed.id },
    { couponId: ofShop.id },
    { memberIds: server.world.people.members.at(-1)!.id },
  ])
    await calls.refused(...give(guests.slice(0, 2), more))

  await calls.ask(...give(guests.slice(0, 2)))
  const [gift] = activities.gifts
  // Reads the gift's id at each call, so it can pass the same gift again after every change.
  const pass = () => desks.get('GIFT')!.verdict!.decide(gift.id, true, '')
  // Sending a gift in hands out nothing; the coupons arrive with the verdict.
  expect(held(...guests.slice(0, 3))).toEqual([0, 0, 0])
  pass()
  expect(held(...guests.slice(0, 3))).toEqual([1, 1, 0])
  // Nobody may hold two of this coupon.
  expect(await calls.refused(...give(guests.slice(0, 1)))).toContain('不能再领取')
  // The gift now names guests 1 and 2, counted from 0. Guest 1 already has the coupon from this
  // very gift, so naming him again is allowed, where a new gift for guest 0 was refused.
  await calls.ask(...give(guests.slice(1, 3), { giftId: gift.id }))
  // A coupon can be disabled between request and verdict. Passing then throws and must leave the
  // gift pending, so that the same verdict succeeds once the coupon is back.
  coupon.userStatus = true
  expect(pass).toThrow('已停用')
  expect(asWritten(gift).verifyStatus).toBe(VerifyStatus.VERIFY_PENDING)
  coupon.userStatus = false
  pass()
  // Only guest 2 gains a coupon; guest 1 stays at one, and guest 0 keeps his although the gift no
  // longer names him.
  expect(held(...guests.slice(0, 3))).toEqual([1, 1, 1])

  // With another coupon the gift reaches them once more, and each coupon once.
  const second = coupons.issued.find(one => one !== coupon && one.role === 'admin' && coupons.left(one, guests[1]))!
  // Counted before the loop: the first round adds two coupons, and the second, with the same
  // coupon and guests, adds none, so both rounds expect before + 2.
  const before = coupons.heldOf(second).length
  for (const _ of [1, 2]) {
    await calls.ask(...give(guests.slice(1, 3), { giftId: gift.id, couponId: second.id }))
    pass()
    expect(coupons.heldOf(second).length).toBe(before + 2)
  }
  // Lists those whom the gift names now: two, although three guests have received something
  // through it.
  const receivers = `/mall/service/enroll/detail/signup/${activity.id}?checkType=GIFT&checkFlag=1&checkTypeId=${gift.id}`
  expect(await calls.ask(regional, 'GET', receivers)).toMatchObject({ total: 2 })

  // The coupon of a gift that still waits can be deleted; the list of gifts stands that.
  const unused = coupons.issued.find(one => coupons.isOpen(one) && one.role === 'admin' && !coupons.heldOf(one).length)!
  // This gift is left without a verdict, so its coupon has no holder when the platform removes it.
  await calls.ask(...give(guests.slice(0, 1), { couponId: unused.id }))
  coupons.remove(platform, unused.id)
  const gifts = await calls.ask<{ list: object[] }>(regional, 'GET', '/mall/service/gift/list')
  expect(gifts.list[0]).toMatchObject({ couponName: '优惠券已删除' })
})
