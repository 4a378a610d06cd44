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
  timeCh: string
  /** 1 when the user follows the other one. */
  followStatus: 0 | 1
  /** 1 when the other one follows the user. */
  followedStatus: 0 | 1
}

export interface FollowCounts {
  followCounts: number
  followedCounts: number
}
