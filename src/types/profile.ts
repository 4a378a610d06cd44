import type { UserInfo } from './user'

/** What a user changes on the own profile. */
export type ProfileEdit = Pick<UserInfo, 'nickname' | 'icon' | 'gender' | 'email' | 'realIdentify'>

/** What a member's public page shows of one of the member's roles. */
export interface ExtendInfo {
  viewCounts: number
  orderCounts: number
}

export interface Feedback {
  content: string
  /** Addresses of pictures, separated by commas. */
  pic: string
}
