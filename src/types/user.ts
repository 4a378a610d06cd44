/** The numeric roles that travel with requests and records. */
export enum UserType {
  member = -1,
  admin = 0,
  regionAdmin = 1,
  business = 2,
  seller = 3,
  designer = 4,
  workman = 5,
  vip = 6,
  merchant = 7,
}

/** Partners have applied for their role and earn in it; the last two look after a region, or the whole platform. */
type RoleKind = 'buyer' | 'partner' | 'region' | 'platform'
interface RoleTraits {
  name: string
  type: UserType
  kind: RoleKind
  /** Customers order services from him. */
  serves?: true
  keepsShop?: true
}

/** All roles. For a new one the type check then names the other tables that have to know it. */
export const roleTable = {
  member: { name: '用户', type: UserType.member, kind: 'buyer' },
  vip: { name: '会员', type: UserType.vip, kind: 'buyer' },
  seller: { name: '创客', type: UserType.seller, kind: 'partner' },
  workman: { name: '服务商', type: UserType.workman, kind: 'partner', serves: true },
  designer: { name: '设计师', type: UserType.designer, kind: 'partner' },
  business: { name: '品牌商', type: UserType.business, kind: 'partner', keepsShop: true },
  merchant: { name: '本地商家', type: UserType.merchant, kind: 'partner', serves: true, keepsShop: true },
  regionAdmin: { name: '区域管理员', type: UserType.regionAdmin, kind: 'region' },
  admin: { name: '超级管理员', type: UserType.admin, kind: 'platform' },
  marketAdmin: { name: '运营管理员', type: UserType.admin, kind: 'platform' },
} satisfies Record<string, RoleTraits>

export type RoleName = keyof typeof roleTable
type RoleWith<Traits extends Partial<RoleTraits>> = {
  [Role in RoleName]: (typeof roleTable)[Role] extends Traits ? Role : never
}[RoleName]
export type AppliedRole = RoleWith<{ kind: 'partner' }>
export type ServingRole = RoleWith<{ serves: true }>
export type ShopRole = RoleWith<{ keepsShop: true }>
/** In these somebody works here, and keeps a deposit. */
export type WorkingRole = Exclude<RoleName, RoleWith<{ kind: 'buyer' }>>

export const roleNames = Object.keys(roleTable) as RoleName[]
const rolesOf = (kind: RoleKind) => roleNames.filter(role => roleTable[role].kind === kind)
/** Whose rights don't end at a region. */
export const platformRoles = rolesOf('platform')
export const administrators = [...platformRoles, ...rolesOf('region')]
export const workingRoles = roleNames.filter((role): role is WorkingRole => roleTable[role].kind !== 'buyer')
const bears =
  <Trait extends 'serves' | 'keepsShop'>(trait: Trait) =>
  (role: string | undefined): role is RoleWith<Record<Trait, true>> =>
    roleNames.some(one => one === role && trait in roleTable[one])
export const isServing = bears('serves')
export const keepsShop = bears('keepsShop')
export const servingRoles = roleNames.filter(isServing)
/** In these he comes to his customers, and looks for work among their needs: who serves in his own shop does neither. */
export const visitingRoles = servingRoles.filter(role => !keepsShop(role))
export const isVisiting = (role: string | undefined) => visitingRoles.some(one => one === role)
/** In these he keeps a shop of the mall; whoever serves in his shop has a local one. */
export const sellsGoods = (role: string | undefined) => keepsShop(role) && !isServing(role)
/** The first role that bears a number. */
export const roleOfType = (type: number | undefined) => roleNames.find(role => roleTable[role].type === type)

/** The badge of a role beside a user's name. */
export interface RoleBadge {
  icon: string
  text: string
  color?: string
  backgroundColor?: string
}

export interface UserInfo {
  id: number
  memberId: number
  nickname: string
  icon: string
  gender: number
  email: string
  phone: string
  /** 0 not proven, 1 proven, 2 in review. */
  realIdentify: number
  isVip: boolean
  isSeller: boolean
  isWorkman: boolean
  isAdmin: boolean
  roles: RoleName[]
  /** The user's id in each of the roles, under keys such as `sellerId` or `regionAdminId`. */
  roleIds: Record<string, number>
  /** What he has earned is still on his account, whatever roles he holds by now. */
  hasEarnings: boolean
}

/** The user as the app keeps him, with the badges of his roles. */
export interface CurrentUser extends UserInfo {
  auths: RoleBadge[]
}

export interface UserCount {
  cartCounts: number
  /** Tips of the mall home, separated by commas. */
  mallTips: string
  points: number
  waitReceiveCoupon: number
  messageCounts: number
  learnProgressRate: number
  orderCounts: number
  orderWaitPayCounts: number
  orderDoingCounts: number
  orderDoneCounts: number
  orderRefundCounts: number
  depositFee: number
  /** What he has written in roles that he no longer holds. */
  formerPosts: number
  /** The roles that he no longer holds and in which he has orders to see through. */
  formerTrades: RoleName[]
}

export interface LoginResult {
  tokenHead: string
  token: string
}

/** A picture whose characters the user types before a text message is sent. */
export interface CheckCode {
  base64Str: string
}

export interface AppVersion {
  version: string
  downloadUrl: string
  /** "00" both systems, "01" Android, "02" iOS. */
  deviceOs: '00' | '01' | '02'
  isForce: boolean
  desc: string
}

export interface UserAddress {
  addressId: number
  name: string
  phone: string
  /** The server's code of the district. */
  region: string
  /** Province, city and district, separated by commas. */
  regionCh: string
  /** The street inside the district, 0 without one. */
  town: number
  townCh: string
  /** District, street and what the user typed, run together. */
  detailAddress: string
  defaultStatus: boolean
}
