/** Visits of the last weeks: before each sale some had looked and not bought. */
import { at, hour } from '../clock'
import { seeded } from '../random'
import type { World } from './parts'

export function fillVisits({ ledger, visits }: World) {
  const chance = seeded(61)
  for (const { seller, time } of ledger.trade())
    for (let count = chance.between(6, 30); count; count--)
      at(+time - chance.between(0, 8) * hour, () => visits.count(seller.memberId))
}
