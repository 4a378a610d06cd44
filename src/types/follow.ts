import type { UserType } from './user'

/** Someone whom the user follows or who follows the user. */
export interface FollowEntry {
  id: number
  /** Set when the other one is a workman. */
  workmanId?: number
  memberId: number
  userType: UserType
  typeCh: string
  userPhoto: string
  userName: string
  /** The user follows the other one. */
  followStatus: boolean
  /** The other one follows the user. */
  followedStatus: boolean
}

export interface FollowCounts {
  followCounts: number
  followedCounts: number
}
