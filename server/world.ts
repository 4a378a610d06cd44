/** The sample world: everything the platform knows, in memory, linked by ids of one number space. */
import { randomBytes } from 'node:crypto'
import { createBills } from './world/bills'
import { createCodes } from './world/codes'
import { createPeople } from './world/people'
import { createRegions } from './world/regions'

export interface WorldOptions {
  /** Signs the login tokens; the same key keeps logins alive across restarts. */
  sessionKey?: string
  /** Where text messages go that a phone would receive. */
  sendSms?: (phone: string, text: string) => void
}

/** Hands out the ids of members, shops, goods, orders and everything else. */
export class Ids {
  private last = 1000
  next = () => ++this.last
}

export function createWorld({ sessionKey = randomBytes(24).toString('hex'), sendSms = () => {} }: WorldOptions = {}) {
  const ids = new Ids()
  const regions = createRegions()
  const people = createPeople(ids, regions, sessionKey)
  const codes = createCodes(sessionKey, sendSms)
  const bills = createBills(ids, people)
  return { ids, regions, people, codes, bills }
}
export type World = ReturnType<typeof createWorld>
