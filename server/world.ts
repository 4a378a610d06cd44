/** The sample world: everything the platform knows, in memory, linked by ids of one number space. */
import { randomBytes } from 'node:crypto'
import type { AuditDesks } from './world/audits'
import { createBills } from './world/bills'
import { createChats } from './world/chats'
import { createCodes } from './world/codes'
import { createCoupons } from './world/coupons'
import { createDeposits } from './world/deposits'
import { createFollows } from './world/follows'
import { createInvoices } from './world/invoices'
import { createMemberships } from './world/memberships'
import { createNotices } from './world/notices'
import { createPeople } from './world/people'
import { createQualifications } from './world/qualifications'
import { createRegions } from './world/regions'
import { createWarehouses } from './world/warehouses'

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
  const notices = createNotices()
  const desks: AuditDesks = new Map()
  const follows = createFollows(people)
  const warehouses = createWarehouses(regions)
  // After whatever adds members or gives them roles.
  const qualifications = createQualifications(ids, people, desks, notices, warehouses)
  const coupons = createCoupons(ids, people, desks, notices)
  const memberships = createMemberships(ids, people, regions, bills)
  const deposits = createDeposits(ids, people, bills, desks, notices)
  const invoices = createInvoices(ids, people)
  const chats = createChats(ids, people)
  return {
    ids,
    regions,
    people,
    codes,
    bills,
    notices,
    desks,
    follows,
    warehouses,
    qualifications,
    chats,
    coupons,
    memberships,
    deposits,
    invoices,
  }
}
export type World = ReturnType<typeof createWorld>
