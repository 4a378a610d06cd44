/** Who has logged in when. */
import { now } from '../clock'
import type { Member } from './people'

interface Login {
  member: Member
  time: Date
}

export function createLogins() {
  /** Newest first. */
  const all: Login[] = []
  return { all, note: (member: Member) => void all.unshift({ member, time: now() }) }
}
export type Logins = ReturnType<typeof createLogins>
