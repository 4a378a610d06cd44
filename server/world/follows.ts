/** Who follows whom. */
import type { People } from './people'
import { idInRole, mainRole } from './roles'

interface Follow {
  followerId: number
  memberId: number
  /** The id under which the member is followed: its own or one of its roles. */
  followedId: number
  time: Date
}

export function createFollows(people: People) {
  let follows: Follow[] = []
  const isFollowing = (followerId: number | undefined, memberId: number) =>
    follows.some(follow => follow.followerId === followerId && follow.memberId === memberId)

  // Each sample account follows more people than two pages hold, and half of them follow back.
  const [accounts, others] = [people.members.slice(0, 11), people.members.slice(11)]
  accounts.forEach((account, index) =>
    others.slice(0, 46).forEach((other, place) => {
      const time = new Date(Date.now() - (place * 7 + index) * 3600_000)
      if (place % 2 === 0 || place % 5 === 0)
        follows.push({ followerId: account.id, memberId: other.id, followedId: idInRole(other, mainRole(other)), time })
      if (place % 2 === 1 || place % 4 === 0)
        follows.push({ followerId: other.id, memberId: account.id, followedId: account.id, time })
    }),
  )

  return {
    isFollowing,
    /** Newest first. */
    followedBy: (memberId: number) => follows.filter(follow => follow.followerId === memberId),
    followersOf: (memberId: number) => follows.filter(follow => follow.memberId === memberId),
    follow(followerId: number, memberId: number, followedId: number) {
      if (!isFollowing(followerId, memberId)) follows.unshift({ followerId, memberId, followedId, time: new Date() })
    },
    unfollow(followerId: number, memberId: number) {
      follows = follows.filter(follow => follow.followerId !== followerId || follow.memberId !== memberId)
    },
  }
}
export type Follows = ReturnType<typeof createFollows>
