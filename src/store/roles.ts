import { UserType, type RoleBadge, type RoleName } from '../types/user'

const picture = (name: string) => `/static/me/auth_${name}.png`

/** The badge that stands beside the name of who holds a role. Members and VIPs have none. */
export const authDict: Partial<Record<RoleName, RoleBadge>> = {
  designer: { icon: picture('sjs'), text: '设计师', color: '#AE8CFF', backgroundColor: '#F7F2FF' },
  workman: { icon: picture('gj'), text: '服务商', color: '#FF78B8', backgroundColor: '#FFEBFB' },
  business: { icon: picture('sj'), text: '品牌商', color: '#FFC971', backgroundColor: '#FFFBF0' },
  seller: { icon: picture('mj'), text: '创客', color: '#FFA863', backgroundColor: '#FFECD8' },
  admin: { icon: picture('admin'), text: '超级管理员' },
  regionAdmin: { icon: picture('regionAdmin'), text: '区域管理员', color: '#737373', backgroundColor: '#F7F7F7' },
  merchant: { icon: picture('localService'), text: '本地商家', color: '#1661FF', backgroundColor: '#EFF4FF' },
  marketAdmin: { icon: picture('marketAdmin'), text: '运营管理员', color: '', backgroundColor: '' },
}

const byType: Partial<Record<UserType, [name: string, icon: string]>> = {
  [UserType.business]: ['品牌商', picture('sj')],
  [UserType.seller]: ['创客', picture('mj')],
  [UserType.workman]: ['服务商', picture('gj')],
  [UserType.regionAdmin]: ['管理员', picture('regionAdmin')],
  [UserType.admin]: ['管理员', picture('regionAdmin')],
  [UserType.merchant]: ['本地商', picture('localService')],
}
export const getRoleCh = (type: UserType) => byType[type]?.[0]
export const getRoleIcon = (type: UserType) => byType[type]?.[1]
