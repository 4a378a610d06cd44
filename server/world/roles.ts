/** What members may do by their roles, and who stands behind an id. */
import { administrators, platformRoles, workingRoles, type RoleName } from '../../src/types/user'
import type { Member, People } from './people'

/** Whose something is, and the role to which it belongs; as a "member" he has what belongs to him as a person. */
export interface Owned {
  memberId: number
  role: RoleName
}

export const asPerson = (memberId: number): Owned => ({ memberId, role: 'member' })

export const isWorking = (role: string) => workingRoles.some(one => one === role)
/** The role under which somebody's settlement account stands: who only buys is paid as a person. */
export const payeeRole = (role: RoleName) => (isWorking(role) ? role : 'member')
export const isAdministrator = ({ roles }: Pick<Member, 'roles'>) => roles.some(role => administrators.includes(role))
export const isPromoter = ({ roles }: Member) => roles.includes('seller')
export const isForPlatform = ({ roles }: Member) => roles.some(role => platformRoles.includes(role))

/** How much an administrator's role may do, the most first; after them come all others. */
const rankOf = (role: RoleName) => administrators.indexOf(role) + 1 || Infinity
/** Whether a member has a role that may do less than this one. */
export const isBelow = ({ roles }: Member, role: RoleName) => Math.min(...roles.map(rankOf)) > rankOf(role)

/** As what a member acts when he names a role: "admin" is the administrator's role that he holds, whichever kind. */
export const heldRole = ({ roles }: Member, named: string) =>
  (named === 'admin' ? administrators : [named]).find((role): role is RoleName => roles.includes(role as RoleName))
/** The name by which the app knows a role: all administrators have one centre. */
export const centreOf = (role: RoleName) => (administrators.includes(role) ? 'admin' : role)

/** The role by which a member is known to others. */
export const mainRole = (member: Member) => member.roles.find(isWorking) ?? 'member'

/** Under which id a member acts in a role; a role not held gives the member's own. */
export const idInRole = (member: Member, role: RoleName) => member.roleIds[`${role}Id`] ?? member.id

/** The promoter whom an id means, his own or that of any of his roles. Nobody else earns on what others sell. */
export function promoterOf(people: People, id: number | undefined) {
  const member = id ? people.byRoleId(id) : undefined
  return member && isPromoter(member) ? member : undefined
}

function inRole(member: Member, id: number) {
  const key = Object.keys(member.roleIds).find(key => member.roleIds[key] === id)
  return { id, member, memberId: member.id, role: (key?.replace(/Id$/, '') ?? 'member') as RoleName }
}
/**
 * Who takes part under an id, and as what: a role that he may have applied for, or lost. Somebody who has closed his
 * account is only found if he is given.
 */
export const persona = (people: People, id: number, member = people.byRoleId(id)) => member && inRole(member, id)
/** The same where somebody has to be there. */
export const namedPersona = (people: People, id: number) => inRole(people.named(id), id)

/** The same as others see him: a role counts while he holds it, and who has left has neither name nor picture. */
export function publicPersona(people: People, id: number) {
  const known = persona(people, id, people.everByRoleId(id))
  return known && { ...known, role: known.member.roles.includes(known.role) ? known.role : ('member' as const) }
}
