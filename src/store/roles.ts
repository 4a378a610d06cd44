import { roleTable, UserType, workingRoles, type RoleBadge, type RoleName, type WorkingRole } from '../types/user'

const picture = (name: string) => `/static/me/auth_${name}.png`

const looks: Record<WorkingRole, Omit<RoleBadge, 'text'>> = {
  designer: { icon: picture('sjs'), color: '#AE8CFF', backgroundColor: '#F7F2FF' },
  workman: { icon: picture('gj'), color: '#FF78B8', backgroundColor: '#FFEBFB' },
  business: { icon: picture('sj'), color: '#FFC971', backgroundColor: '#FFFBF0' },
  seller: { icon: picture('mj'), color: '#FFA863', backgroundColor: '#FFECD8' },
  admin: { icon: picture('admin') },
  regionAdmin: { icon: picture('regionAdmin'), color: '#737373', backgroundColor: '#F7F7F7' },
  merchant: { icon: picture('localService'), color: '#1661FF', backgroundColor: '#EFF4FF' },
  marketAdmin: { icon: picture('marketAdmin'), color: '', backgroundColor: '' },
}
/** The badge that stands beside the name of who holds a role. Members and VIPs have none. */
export const authDict: Partial<Record<RoleName, RoleBadge>> = Object.fromEntries(
  workingRoles.map(role => [role, { ...looks[role], text: roleTable[role].name }]),
)

/** What stands under the portrait of who speaks in a role: a short word and a badge, or nothing. */
const underPortraits: Record<UserType, [name: string, icon: string] | undefined> = {
  [UserType.member]: undefined,
  [UserType.vip]: undefined,
  [UserType.designer]: undefined,
  [UserType.business]: [roleTable.business.name, looks.business.icon],
  [UserType.seller]: [roleTable.seller.name, looks.seller.icon],
  [UserType.workman]: [roleTable.workman.name, looks.workman.icon],
  [UserType.merchant]: ['本地商', looks.merchant.icon],
  [UserType.regionAdmin]: ['管理员', looks.regionAdmin.icon],
  [UserType.admin]: ['管理员', looks.regionAdmin.icon],
}
export const getRoleCh = (type: UserType) => underPortraits[type]?.[0]
export const getRoleIcon = (type: UserType) => underPortraits[type]?.[1]
