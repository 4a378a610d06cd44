/** Who has logged in when. */
import type { Member, People } from './people'

interface Login {
  member: Member
  time: Date
}

export function createLogins(people: People) {
  /** Newest first. */
  const all = people.members.map((member, index): Login => ({
    member,
    time: new Date(Date.now() - index * 47 * 60_000),
  }))
  return { all, note: (member: Member) => void all.unshift({ member, time: new Date() }) }
}
