/** Members with their roles, logins and addresses. */
import { createHmac, randomUUID, scryptSync, timingSafeEqual } from 'node:crypto'
import { SignStatus } from '../../src/types/onboarding'
import { isVisiting, type RoleName, type UserAddress, type UserInfo } from '../../src/types/user'
import { day, now } from '../clock'
import { Refused, found } from '../refused'
import { isMobile } from '../shapes'
import { isSame } from './audits'
import { picture } from './pictureSamples'
import { district } from './regions'
import { isAdministrator } from './roles'
import type { World } from './parts'

export interface Member extends Omit<
  UserInfo,
  'isVip' | 'isSeller' | 'isWorkman' | 'isAdmin' | 'realIdentify' | 'hasEarnings'
> {
  /** The identity has passed its audit. */
  realIdentify: boolean
  signStatus: SignStatus
  /** How often others have looked at the member. */
  views: number
  passwordHash: string
  /** Accounts of other providers that log in as this member, by provider. */
  outside: Record<string, string>
  createTime: Date
  /** Who has brought the member here. */
  referrerId?: number
  addresses: UserAddress[]
}

/** An address of the member's book by its id, as calls name it. */
export const addressOf = ({ addresses }: Member, id: unknown) =>
  addresses.find(({ addressId }) => addressId === Number(id))
/** The address that the member usually takes. */
export const usualAddress = ({ addresses }: Member) =>
  addresses.find(({ defaultStatus }) => defaultStatus) ?? addresses[0]
/** In which district the member lives, as far as anybody knows. */
export const homeDistrict = ({ addresses }: Member) => addresses[0]?.region ?? '430102'

export const hash = (password: string) => scryptSync(password, 'sample-world', 32, { N: 1024 }).toString('hex')

export function createPeople({ ids, regions }: World, sessionKey: string) {
  const members: Member[] = []
  /** Who has closed the account; what others share with them keeps a name. */
  const former: Member[] = []
  const everybody = new Map<number, Member>()

  /** What a login names beside the member's id, which may be somebody else's once the server has started again. */
  const identities = new Map<Member, string>()

  function addMember(phone: string, nickname: string, roles: RoleName[] = []): Member {
    const id = ids.next()
    const member: Member = {
      id,
      memberId: id,
      phone,
      nickname,
      icon: picture('avatars', members.length),
      // Not told yet.
      gender: 0,
      email: '',
      realIdentify: roles.length > 0,
      signStatus: roles.length > 0 ? SignStatus.SIGN_DONE : SignStatus.SIGN_NONE,
      roles: ['member', ...roles],
      roleIds: Object.fromEntries(roles.map(role => [`${role}Id`, ids.next()])),
      views: (id * 7919) % 3000,
      passwordHash: '',
      outside: {},
      createTime: new Date(+now() - (members.length + 3) * day),
      addresses: [],
    }
    members.push(member)
    identities.set(member, phone)
    everybody.set(id, member)
    return member
  }

  function saveAddress(member: Member, given: Partial<UserAddress>): UserAddress {
    const text = (key: 'name' | 'phone' | 'region' | 'detailAddress') => String(given[key] ?? '').trim()
    if (!text('name') || !text('detailAddress')) throw new Refused('请填写完整的收货地址')
    const region = district(text('region'), '请选择所在地区')
    if (!isMobile(text('phone'))) throw new Refused('手机号码格式不正确')
    const place = {
      name: text('name').slice(0, 20),
      phone: text('phone'),
      region,
      regionCh: regions.path(region),
      town: Number(given.town ?? 0),
      townCh: regions.towns(region).find(town => town.id === Number(given.town))?.name ?? '',
      detailAddress: text('detailAddress').slice(0, 200),
    }
    // Sent again after a lost answer, an address is no second one.
    const old = member.addresses.find(other =>
      given.addressId ? other.addressId === given.addressId : isSame(place, other),
    )
    const defaultStatus = !!given.defaultStatus || member.addresses.every(other => other === old)
    const address: UserAddress = { addressId: old?.addressId ?? ids.next(), ...place, defaultStatus }
    if (address.defaultStatus) member.addresses.forEach(other => (other.defaultStatus = false))
    // Whom the old one was told keeps it: a return or a parcel to be fetched stays where it was.
    if (old) member.addresses[member.addresses.indexOf(old)] = address
    else member.addresses.push(address)
    return address
  }

  const isKnownBy = (id: number) => (member: Member) => member.id === id || Object.values(member.roleIds).includes(id)
  /** By it others register through a member. */
  const shareCode = ({ id }: Member) => `S${id.toString(36).toUpperCase().padStart(5, '0')}`

  const isOfPlatform = ({ roles }: Member) => roles.includes('admin')

  const losses: ((member: Member, role: RoleName) => void)[] = []
  /** The one way in which a role ends. */
  function endRole(member: Member, role: RoleName) {
    if (!member.roles.includes(role)) return
    for (const end of losses) end(member, role)
    member.roles = member.roles.filter(held => held !== role)
  }

  let lastLogin = 0
  /** Signs a login with the member's password too, so that a changed password ends all former logins. */
  const sign = (member: Member, login: string) =>
    createHmac('sha256', sessionKey)
      .update([member.id, identities.get(member), login, member.passwordHash].join(':'))
      .digest('base64url')
  /** The login by which each member has changed his password last: it stays valid. */
  const goingOn = new Map<Member, string>()

  return {
    members,
    addMember,
    saveAddress,
    shareCode,
    /** A first login with a proven phone. */
    register(phone: string, code: unknown) {
      const referrer = members.find(member => shareCode(member) === code)
      const member = addMember(phone, `用户${phone.slice(-4)}`)
      identities.set(member, randomUUID())
      return Object.assign(member, { createTime: now(), views: 0, referrerId: referrer?.id })
    },
    /** Who has registered with a member's code, newest first. */
    referredBy: ({ id }: Member) =>
      members.filter(({ referrerId }) => referrerId === id).sort((one, other) => +other.createTime - +one.createTime),
    /** The member whose id a record holds, also if he has closed his account since; then he has no name any more. */
    byId: (id: number) => found(everybody.get(id), '用户'),
    hasLeft: (id: number) => former.some(member => member.id === id),
    /** The platform's own account. */
    platform: () => found(members.find(isOfPlatform), '超级管理员'),
    /** Without him the platform's share of each payment would be nobody's. */
    isLastAdministrator: (member: Member) => isOfPlatform(member) && members.filter(isOfPlatform).length === 1,
    byPhone: (phone: string) => members.find(member => member.phone === phone),
    /** Whose id in any role this is; a member's own id counts too. */
    byRoleId: (id: number) => members.find(isKnownBy(id)),
    /** The same with former members. */
    everByRoleId: (id: number) => [...members, ...former].find(isKnownBy(id)),
    /** The member whose id in any role somebody names; who has left is told from who never was. */
    named(id: number) {
      const member = members.find(isKnownBy(id))
      if (!member && former.some(isKnownBy(id))) throw new Refused('该用户已注销账号', 404)
      return found(member, '用户')
    },
    endRole,
    /** Adds what has to be done when somebody loses a role; he still holds it then. */
    uponLoss: (end: (typeof losses)[number]) => void losses.push(end),
    remove(member: Member) {
      for (const role of member.roles) if (role !== 'member') endRole(member, role)
      members.splice(members.indexOf(member), 1)
      const nobody = {
        nickname: '已注销用户',
        icon: '/static/logo.png',
        phone: '',
        email: '',
        passwordHash: '',
        realIdentify: false,
      }
      former.push(Object.assign(member, nobody, { outside: {}, addresses: [] }))
    },
    /** Ends all logins but the one by which the password is changed. */
    setPassword(member: Member, password: string, token = '') {
      member.passwordHash = hash(password)
      goingOn.set(member, token)
    },
    hasPassword: (member: Member, password: string) => !!member.passwordHash && member.passwordHash === hash(password),
    token(member: Member) {
      const login = String(++lastLogin)
      return `${member.id}.${login}.${sign(member, login)}`
    },
    byToken(token: string) {
      const [id, login = ''] = token.split('.')
      const member = members.find(member => member.id === Number(id))
      if (!member) return undefined
      const isRight = (right: string) => {
        const [given, expected] = [Buffer.from(token), Buffer.from(right)]
        return given.length === expected.length && timingSafeEqual(given, expected)
      }
      const isKnown = isRight(`${id}.${login}.${sign(member, login)}`) || isRight(goingOn.get(member) ?? '')
      return isKnown ? member : undefined
    },
  }
}
export type People = ReturnType<typeof createPeople>

/** The record that a member's own app holds; `realIdentify` is how far the audit of the identity is. */
export function userInfo(
  { passwordHash, outside, createTime, referrerId, addresses, signStatus, views, ...member }: Member,
  realIdentify = member.realIdentify ? 1 : 0,
  hasEarnings = false,
): UserInfo {
  const holds = (role: RoleName) => member.roles.includes(role)
  return {
    ...member,
    realIdentify,
    hasEarnings,
    isVip: holds('vip'),
    isSeller: holds('seller'),
    isWorkman: member.roles.some(isVisiting),
    isAdmin: isAdministrator(member),
  }
}
