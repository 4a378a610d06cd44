/** Which goods members have looked at, and whose goods and services were looked at when. */
import { now } from '../clock'
import type { Goods } from './goods'

const kept = 100

export function createVisits() {
  const visits = new Map<number, Goods[]>()
  const all: { ownerId: number; time: Date }[] = []
  const of = (memberId: number) => visits.get(memberId) ?? []

  return {
    all,
    /** Somebody, known or not, looks at what this member sells. */
    count: (ownerId: number) => void all.push({ ownerId, time: now() }),
    /** Latest first, each once. */
    of,
    note(memberId: number, seen: Goods) {
      visits.set(memberId, [seen, ...of(memberId).filter(other => other !== seen)].slice(0, kept))
    },
  }
}
export type Visits = ReturnType<typeof createVisits>
