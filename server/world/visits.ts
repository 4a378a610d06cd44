/** Which goods members have looked at. */
import type { Goods } from './goods'

const kept = 100

export function createVisits() {
  const visits = new Map<number, Goods[]>()
  const of = (memberId: number) => visits.get(memberId) ?? []

  return {
    /** Latest first, each once. */
    of,
    note(memberId: number, seen: Goods) {
      visits.set(memberId, [seen, ...of(memberId).filter(other => other !== seen)].slice(0, kept))
    },
  }
}
export type Visits = ReturnType<typeof createVisits>
