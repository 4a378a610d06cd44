/** The roles of members: their names, their numbers, and who stands behind an id. */
import { UserType, type RoleName } from '../../src/types/user'
import type { Member, People } from './people'

export const roleNames: Record<RoleName, string> = {
  member: '用户',
  vip: '会员',
  seller: '创客',
  workman: '服务商',
  designer: '设计师',
  business: '品牌商',
  merchant: '本地商家',
  regionAdmin: '区域管理员',
  admin: '超级管理员',
  marketAdmin: '运营管理员',
}
export const administrators: RoleName[] = ['admin', 'marketAdmin', 'regionAdmin']
/** Members and VIPs only buy; in every other role somebody works here, and keeps a deposit. */
export const isWorking = (role: string) => role !== 'member' && role !== 'vip'
export const isAdministrator = ({ roles }: Pick<Member, 'roles'>) => roles.some(role => administrators.includes(role))
export const isPromoter = ({ roles }: Member) => roles.includes('seller')
/** Whose rights don't end at a region. */
export const isForPlatform = ({ roles }: Member) => roles.includes('admin') || roles.includes('marketAdmin')

/** As what a member acts when he names a role: "admin" is the administrator's role that he holds, whichever kind. */
export const heldRole = ({ roles }: Member, named: string) =>
  (named === 'admin' ? administrators : [named]).find((role): role is RoleName => roles.includes(role as RoleName))
/** The name by which the app knows a role: all administrators have one centre. */
export const centreOf = (role: RoleName) => (administrators.includes(role) ? 'admin' : role)

export const typeOfRole = (role: RoleName) => (role === 'marketAdmin' ? UserType.admin : UserType[role])
export const roleOfType = (type: number | undefined) =>
  type === undefined ? undefined : (UserType[type] as RoleName | undefined)

/** The role by which a member is known to others. */
export const mainRole = (member: Member) => member.roles.find(isWorking) ?? 'member'

/** Under which id a member acts in a role; a role not held gives the member's own. */
export const idInRole = (member: Member, role: RoleName) => member.roleIds[`${role}Id`] ?? member.id

/** The promoter whom an id means, his own or that of any of his roles. Nobody else earns on what others sell. */
export function promoterOf(people: People, id: number | undefined) {
  const member = id ? people.byRoleId(id) : undefined
  return member && isPromoter(member) ? member : undefined
}

/** Who takes part under an id, and as what. */
export function persona(people: People, id: number) {
  const member = people.byRoleId(id)
  if (!member) return undefined
  const key = Object.keys(member.roleIds).find(key => member.roleIds[key] === id)
  return { id, member, role: (key?.replace(/Id$/, '') ?? 'member') as RoleName }
}
