/** Who follows whom. */
import { now } from '../clock'

interface Follow {
  followerId: number
  /**
   * The member behind followedId, and what all lookups compare.
   */
  memberId: number
  /** The id under which the member is followed: its own or one of its roles. */
  followedId: number
  time: Date
}

export function createFollows() {
  // Replaced as a whole by unfollow(), so the functions below read the variable anew on each call.
  let follows: Follow[] = []
  // A visitor without an id follows nobody.
  const isFollowing = (followerId: number | undefined, memberId: number) =>
    follows.some(follow => follow.followerId === followerId && follow.memberId === memberId)

  return {
    isFollowing,
    /** Newest first. */
    followedBy: (memberId: number) => follows.filter(follow => follow.followerId === memberId),
    followersOf: (memberId: number) => follows.filter(follow => follow.memberId === memberId),
    follow(followerId: number, memberId: number, followedId: number) {
      // Checked by member, so following someone under a second role adds nothing and keeps the
      // first followedId.
      if (!isFollowing(followerId, memberId)) follows.unshift({ followerId, memberId, followedId, time: now() })
    },
    unfollow(followerId: number, memberId: number) {
      // Keeps whatever differs in either id; without such a follow nothing changes.
      follows = follows.filter(follow => follow.followerId !== followerId || follow.memberId !== memberId)
    },
  }
}
export type Follows = ReturnType<typeof createFollows>
