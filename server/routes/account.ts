/*
 * Lets people in by password, text message or an outside provider, and lets them close their
 * account. The ways in differ in their proof but all end in `login`, which notes the visit and
 * hands out the token. Those notes are what administrators later read as the login log.
 */
import type { LoginRecord } from '../../src/types/account'
import { administrators } from '../../src/types/user'
import { timeText } from '../format'
import type { Call, Routes } from '../kit'
import { Refused } from '../refused'
import { homeDistrict, type Member } from '../world/people'
import { asPerson } from '../world/roles'

function login({ world }: Call, member: Member) {
  world.logins.note(member)
  return { tokenHead: 'Bearer', token: world.people.token(member) }
}

/** A provider's account logs in as the member it is bound to; the first time a proven phone binds it. */
function outsideLogin(
  call: Call,
  provider: string,
  { openid, authResult, phone, smsCode, shareCode }: Record<string, string>,
) {
  const { people, codes } = call.world
  // Comes before any lookup. Its result is not used, so only a throw stops the login here.
  codes.checkAuthorization(provider, openid, authResult)
  let member = people.members.find(member => member.outside[provider] === openid)
  if (!member) {
    codes.checkSms(phone, smsCode, true)
    // A phone that already has an account is bound to it, so that nobody ends up with two; only an
    // unknown one is registered.
    member = people.byPhone(phone) ?? people.register(phone, shareCode)
    member.outside[provider] = openid
  }
  return login(call, member)
}

export const accountRoutes: Routes = {
  'POST /mall/login/byPass': call => {
    const member = call.world.people.byPhone(String(call.body.username || call.body.phone))
    // An unknown phone and a wrong password get the same answer, which does not tell whether the
    // number is registered.
    if (!member || !call.world.people.hasPassword(member, String(call.body.password)))
      throw new Refused('手机号码或密码不正确')
    return login(call, member)
  },
  'POST /mall/login/bySms': call => {
    const { people, codes } = call.world
    const { phone, smsCode, shareCode } = call.body
    codes.checkSms(phone, smsCode, true)
    return login(call, people.byPhone(phone) ?? people.register(phone, shareCode))
  },
  'POST /mall/login/weixin': call => outsideLogin(call, 'weixin', call.body),
  'POST /mall/login/apple': call => outsideLogin(call, 'apple', { ...call.body, ...call.body.appleInfo }),
  'POST /mall/login/third/isFirstLogin': ({ world, body }) =>
    world.people.members.some(member => Object.values(member.outside).includes(body.openId)) ? { bound: true } : null,
  'POST /mall/message/sendLog': () => 1,
  'GET /mall/checkcode': call => ({ base64Str: call.world.codes.picture(call.text('deviceNo')) }),
  'GET /mall/smscode': call => {
    call.world.codes.sendSms(call.text('phone'), call.text('checkCode'), call.text('deviceNo'))
    return 1
  },
  'POST /mall/check/smscode': ({ world, body }) => {
    world.codes.checkSms(body.phone, body.smsCode)
    return 1
  },
  'POST /mall/login/destroyed': ({ world, me }) => {
    // Leaving comes only after the list of obstacles is empty; otherwise all of them are named in
    // one refusal.
    const obstacles = world.departures.obstacles(me)
    if (obstacles.length) throw new Refused(`暂时不能注销：您有${obstacles.join('、')}`)
    world.departures.leave(me)
    return 1
  },
  'POST /mall/login/device/loc/add': () => 1,
  'GET /mall/user/login/log': call => {
    call.need(...administrators)
    // Filtered before the pages are cut, so a page holds only members the caller oversees.
    const logins = call.world.logins.all.filter(({ member }) => call.oversees(asPerson(member.id)))
    return call.pageOf(logins, ({ member, time }): LoginRecord => ({
      memberId: member.id,
      icon: member.icon,
      nickname: member.nickname,
      username: member.phone,
      loc: call.world.regions.path(homeDistrict(member), ''),
      createTime: timeText(time),
    }))
  },
}
