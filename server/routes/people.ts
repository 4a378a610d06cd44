/** Members as others see them, whom they follow, and what they change on themselves. */
import type { FollowEntry } from '../../src/types/follow'
import type { UserPublicInfo } from '../../src/types/messages'
import { ApplyFlowStep, type BasicInfo, type RoleRegistration } from '../../src/types/onboarding'
import type { ExtendInfo } from '../../src/types/profile'
import type { CityGroup, Region } from '../../src/types/regions'
import { roleOfType, roleTable, type RoleName } from '../../src/types/user'
import { timeText } from '../format'
import type { Call, Routes } from '../kit'
import { Refused, found } from '../refused'
import { matches } from '../search'
import { wasPaid } from '../world/orderSteps'
import type { Member } from '../world/people'
import { faceOf, isFilledIn } from '../world/qualifications'
import type { Regions } from '../world/regions'
import { asPerson, idInRole, isBelow, mainRole, namedPersona, publicPersona } from '../world/roles'
import { verdictBasis } from '../world/shelves'

/** The member that a call is about: the asking one unless it names another. */
export function subject(call: Call, key = 'memberId'): Member {
  // A missing id and the id 0 both fall back to the asking member. The key lets a route name the
  // member by another field, such as adminId or workmanId.
  const id = call.number(key)
  return id ? call.world.people.named(id) : call.me
}

/** The same for what only the member may read, and administrators who look after him in a role. */
export function overseen(call: Call, role: RoleName = 'member'): Member {
  // Members are compared as objects, not by id. Whoever asks about himself skips the check; for
  // anyone else the role decides, so the same asker may be let through for one role and refused
  // for another.
  const member = subject(call)
  if (member !== call.me && !call.oversees({ memberId: member.id, role })) throw new Refused('没有权限')
  return member
}

/**
 * Reads call.member, which is undefined for a visitor, and not call.me, so basicInfo can also
 * answer somebody who is not signed in.
 */
const follows = ({ world, member }: Call, other: Member) => (world.follows.isFollowing(member?.id, other.id) ? 1 : 0)

/**
 * The id is that of a role, not of the member: publicPersona finds the role behind it, and name,
 * picture and type all follow from that role. One member can therefore look different in two
 * entries.
 */
function followEntry(call: Call, other: Member, id: number, time: Date): FollowEntry {
  const { role } = found(publicPersona(call.world.people, id))
  const { icon, nickName } = call.world.qualifications.face(other, role)
  return {
    id,
    workmanId: role === 'workman' ? id : undefined,
    // By it he is followed, and seen, in the same role.
    memberId: id,
    userType: roleTable[role].type,
    typeCh: role === 'member' ? '' : roleTable[role].name,
    userPhoto: icon,
    userName: nickName,
    timeCh: timeText(time),
    followStatus: follows(call, other),
    followedStatus: call.world.follows.isFollowing(other.id, call.me.id) ? 1 : 0,
  }
}

/** The public face of a member in a role; contact data only for the member and for administrators. */
function basicInfo(call: Call): BasicInfo {
  // The adminId wins over the memberId when both are sent. It then serves twice: to find the
  // member, and to pick the one registration with that id.
  const { world } = call
  const adminId = call.number('adminId')
  const member = subject(call, adminId ? 'adminId' : 'memberId')
  const userType = call.number('userType')
  const registrations = world.qualifications.registrationsOf(member.id).filter(isFilledIn)
  // The exact id comes first and the type of role only second. Without a match asked stays
  // undefined, and the answer is built from the member alone.
  const asked =
    registrations.find(record => record.id === adminId) ??
    registrations.find(record => roleTable[record.role].type === userType)
  // This read has a side effect: each visit by somebody else adds one view, a visitor's too, while
  // a member's look at himself does not count.
  if (member.id !== call.member?.id) member.views++
  // Oversight is judged on the registration that was asked for, and on the member as a person only
  // when there is none.
  const isPrivate = member.id !== call.member?.id && !call.oversees(asked ?? asPerson(member.id))
  // Others see him in a role while he holds it.
  const role = asked?.role ?? roleOfType(userType) ?? mainRole(member)
  // A stranger who asks for a workman registration after the role was lost gets isShown false. The
  // registration is then dropped, so id and status become 0 and adminId falls back to the member's
  // id.
  const isShown = !isPrivate || member.roles.includes(role)
  const registration = isShown ? asked : undefined
  const region = registration?.region ?? ''
  return {
    id: registration?.id ?? 0,
    memberId: member.id,
    adminId: registration?.id ?? (isShown ? idInRole(member, role) : member.id),
    ...faceOf(member, registration),
    tel: isPrivate ? '' : (registration?.tel ?? ''),
    address: isPrivate ? '' : (registration?.address ?? ''),
    position: registration?.position ?? '',
    positionCh: registration ? world.regions.path(registration.position, '-') : '',
    region,
    regionCh: world.warehouses.find(base => base.region === region)?.userName ?? '',
    status: registration?.verifyStatus ?? 0,
    rejectDescribe: isPrivate ? '' : registration?.rejectDescribe,
    describe: registration?.describe ?? '',
    followStatus: follows(call, member),
  }
}

/**
 * The popular cities form the first group, followed by one group for each top region with its
 * direct children.
 */
function cityList(regions: Regions): CityGroup[] {
  const cities = (province: string) =>
    regions.children(province).map(({ name, region }) => ({ cityName: name, position: region }))
  // The order here is the order shown. Names are looked up by code, so a code that regions.names
  // lacks would lose its cityName in the JSON.
  const popular = ['430100', '110100', '310100', '440100', '440300', '510100', '420100', '330100']
  return [
    { city: '热门城市', cityChild: popular.map(position => ({ cityName: regions.names[position], position })) },
    ...regions.children().map(({ name, region }) => ({ city: name, cityChild: cities(region) })),
  ]
}

/**
 * Without a parent it starts at the top. A code ending in 00, such as 430100, is opened further;
 * one such as 430104 gets no children, which is what ends the recursion.
 */
const regionTree = (regions: Regions, parent?: string): Region[] =>
  regions.children(parent).map(region => ({
    ...region,
    children: region.region.endsWith('00') ? regionTree(regions, region.region) : undefined,
  }))

export const peopleRoutes: Routes = {
  'PUT /mall/user/update/info': ({ me, body }) => {
    // Trimmed before the tests, so a name of spaces counts as empty. All checks come before the
    // assignment, and a refusal leaves the member as he was.
    const nickname = String(body.nickname ?? '').trim()
    if (!nickname) throw new Refused('请输入昵称')
    if (nickname.length > 20) throw new Refused('昵称最多20个字')
    if (![1, 2].includes(Number(body.gender))) throw new Refused('请设置性别')
    // The two defaults differ: a missing icon keeps the present one, while a missing email is
    // stored as empty text. A form that wants to keep the email has to send it again.
    const { icon = me.icon, email = '' } = body
    Object.assign(me, { nickname, gender: Number(body.gender), icon: String(icon), email: String(email ?? '') })
    return 1
  },
  'PUT /mall/user/update/phone': ({ world, me, body }) => {
    // The code is checked against the new number, and before the look-up. The look-up does not
    // leave out the asking member, so his own present number is refused as taken as well.
    const phone = String(body.phone)
    world.codes.checkSms(phone, String(body.smsCode), true)
    if (world.people.byPhone(phone)) throw new Refused('该手机号已绑定其他账号')
    me.phone = phone
    return 1
  },
  'POST /mall/user/updatePassword': ({ world, me, body, token }) => {
    const password = String(body.passwordNew)
    // The two lookaheads demand a letter and a digit, and the class admits nothing else: abc123
    // passes, abcdef lacks a digit and abc_123 fails on the underscore. Capitals count as letters.
    if (!/^(?=.*[a-z])(?=.*\d)[a-z\d]{6,12}$/i.test(password)) throw new Refused('密码格式为6-12位，由字母和数字组成')
    // Here the code belongs to the number on record, never to one from the body.
    world.codes.checkSms(me.phone, String(body.smsCode), true)
    world.people.setPassword(me, password, token)
    return 1
  },
  /** Reaches the platform's administrator as a message, where it can be answered. */
  'POST /mall/feedback': ({ world, me, body }) => {
    const content = String(body.content ?? '')
    if (!content || content.length > 2000) throw new Refused('请输入内容')
    const service = world.people.platform()
    const adminId = idInRole(service, 'admin')
    // A picture travels as a second message of its own, so one feedback makes one or two messages.
    const messages = [`反馈建议：${content}`, ...(body.pic ? [`<images>${body.pic}</images>`] : [])]
    // Sent again after a lost answer, it is no second one.
    const latest = world.chats.between(me.id, adminId).slice(0, messages.length)
    // Only as many messages of the chat are compared as would be sent now. Each is tested on its
    // own: if the text arrived but the picture did not, a second try sends just the picture.
    for (const message of messages)
      if (!latest.some(({ content }) => content === message)) world.chats.send(me.id, adminId, message)
    return 1
  },

  'GET /mall/user/follow': call => {
    const { id } = subject(call)
    // Both functions are taken off their object and called alone, so they must work without
    // "this".
    const { followedBy, followersOf } = call.world.follows
    return { followCounts: followedBy(id).length, followedCounts: followersOf(id).length }
  },
  'GET /mall/user/follows/:direction': call => {
    const { people, follows } = call.world
    // Only "followed" asks for the followers; any other direction lists whom the user follows.
    const isFans = call.path.direction === 'followed'
    const list = isFans ? follows.followersOf(call.me.id) : follows.followedBy(call.me.id)
    const entries = list.flatMap(({ followerId, memberId, followedId, time }) => {
      // A relation whose other side can no longer be found is left out. A follower appears in his
      // main role, a followed member in the role that was chosen when following.
      const other = people.byRoleId(isFans ? followerId : memberId)
      return other ? followEntry(call, other, isFans ? idInRole(other, mainRole(other)) : followedId, time) : []
    })
    return call.page(entries.filter(({ userName }) => matches(call.text('keywords'), userName)))
  },
  'GET /mall/artisan/workman/followGet': call => ({ followStatus: follows(call, subject(call, 'workmanId')) }),
  'POST /mall/artisan/workman/follow': ({ world, me, body }) => {
    const followed = namedPersona(world.people, Number(body.workmanId))
    // Compares the members behind the ids, so nobody can follow himself by way of another of his
    // roles.
    if (followed.member === me) throw new Refused('不能关注自己')
    world.follows.follow(me.id, followed.member.id, followed.id)
    return 1
  },
  'POST /mall/artisan/workman/cancelFollow': ({ world, me, body }) => {
    // Following stores the id of the role as well, but ending it takes only the member's id, so
    // any id that leads to the member will do.
    world.follows.unfollow(me.id, world.people.named(Number(body.workmanId)).id)
    return 1
  },

  'GET /mall/user/basic/info': basicInfo,
  'GET /mall/user/info/:id': call => {
    const { world, path } = call
    const { id, member, role } = found(publicPersona(world.people, Number(path.id)), '用户')
    // Paid orders of this member in the asking member's own shops. Loyal needs more than one: a
    // single paid order gives false, two give true.
    const bought = world.orders.all.filter(
      order => order.memberId === member.id && order.shop.memberId === call.me.id && wasPaid(order),
    )
    // Talking as a customer, a shopkeeper stands for no shop.
    const shop = role === 'business' ? world.shops.mainOf(member.id, role) : undefined
    const info: UserPublicInfo = {
      ...world.qualifications.face(member, role),
      type: roleTable[role].type,
      adminId: id,
      ext: {
        shopId: shop?.id,
        fans: world.follows.isFollowing(member.id, call.me.id),
        loyal: bought.length > 1,
        fansCounts: world.follows.followersOf(member.id).length,
        viewCounts: (shop ?? member).views,
      },
      tag: [],
    }
    return info
  },
  'GET /mall/user/extend/info': (call): ExtendInfo => {
    const member = subject(call)
    const role = roleOfType(call.number('userType')) ?? mainRole(member)
    const { ledger, promoters } = call.world
    // A seller's orders come from the sold lines he recommended, those of other roles from the
    // ledger entries booked to that role. One order can occur several times, hence the set: the
    // ids 7, 7 and 9 count as 2.
    const orders =
      role === 'seller'
        ? promoters.recommended(member).flatMap(({ isSold, order }) => (isSold ? order.id : []))
        : ledger.of(member).flatMap(entry => (entry.role === role ? entry.billOrderId : []))
    return { viewCounts: member.views, orderCounts: new Set(orders).size }
  },
  'GET /mall/user/roles': call => {
    const member = subject(call)
    // With a buyer from elsewhere an administrator has to do as soon as a shop of his base sells to him.
    if (member !== call.me && !call.oversees(asPerson(member.id))) throw new Refused('该用户由其他区域管理')
    // Registrations still being filled in are hidden even from their owner. For others, oversight
    // is tested again on each record, since reaching the person does not mean reaching all his
    // roles.
    return call.world.qualifications
      .registrationsOf(member.id)
      .filter(({ step }) => step !== ApplyFlowStep.STEP_FILL)
      .filter(record => member === call.me || call.oversees(record))
      .map((record): RoleRegistration => {
        // Name and picture are taken from each record, so a member with two roles may show two
        // faces in this list.
        const { nickName: userName, icon: userPhoto } = faceOf(member, record)
        return {
          ...verdictBasis(record),
          adminId: record.id,
          type: roleTable[record.role].type,
          typeCh: roleTable[record.role].name,
          status: record.verifyStatus,
          userName,
          userPhoto,
          memberId: member.id,
          isAbove: isBelow(call.me, record.role),
        }
      })
  },

  'GET /mall/yuncang': ({ world }) => JSON.stringify(cityList(world.regions)),
  'GET /mall/yuncang/online': call =>
    call.page(call.world.warehouses.filter(base => matches(call.text('keywords'), base.name, base.userName))),
  'GET /mall/region': ({ world }) => regionTree(world.regions),
}
