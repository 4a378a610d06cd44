export const roleNames = [
  'member',
  'vip',
  'seller',
  'workman',
  'designer',
  'business',
  'merchant',
  'regionAdmin',
  'admin',
  'marketAdmin',
] as const
export type RoleName = (typeof roleNames)[number]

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
