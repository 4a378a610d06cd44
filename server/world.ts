/** Everything the platform knows, in memory, linked by ids of one number space; `samples.ts` fills it. */
import { randomBytes } from 'node:crypto'
import { Ids } from './ids'
import { createApplications } from './world/applications'
import { createAfterSales } from './world/afterSales'
import { createActivities } from './world/activities'
import type { AuditDesks } from './world/audits'
import { createBills } from './world/bills'
import { createBroadcasts } from './world/broadcasts'
import { createCarts } from './world/carts'
import { createChats } from './world/chats'
import { createCodes } from './world/codes'
import { createContracts } from './world/contracts'
import { createCoupons } from './world/coupons'
import { createDepartures } from './world/departures'
import { createDeposits } from './world/deposits'
import { createFollows } from './world/follows'
import { createForms } from './world/forms'
import { createFreights } from './world/freights'
import { createGoods } from './world/goods'
import { createInvoices } from './world/invoices'
import { createLedger } from './world/ledger'
import { createLocalPosts } from './world/localPosts'
import { createLogins } from './world/logins'
import { createMall } from './world/mall'
import { createMemberships } from './world/memberships'
import { createNotices } from './world/notices'
import { createOrders } from './world/orders'
import type { World } from './world/parts'
import { createPeople } from './world/people'
import { createPrices } from './world/prices'
import { createPromoters } from './world/promoters'
import { createQualifications } from './world/qualifications'
import { createRefunds } from './world/refunds'
import { createRegions } from './world/regions'
import { createReviews } from './world/reviews'
import { createSchool } from './world/school'
import { createSearches } from './world/searches'
import { createServiceOrders } from './world/serviceOrders'
import { createServeTypes } from './world/serviceTable'
import { createServices } from './world/services'
import { createShops } from './world/shops'
import { createSuppliedInvoices } from './world/suppliedInvoices'
import { createUploads } from './world/uploads'
import { createVisits } from './world/visits'
import { createAttributeSets } from './world/attributeSets'
import { createTickets } from './world/tickets'
import { createWarehouses } from './world/warehouses'
import { createWithdrawals } from './world/withdrawals'
import { createWorkmen } from './world/workmen'

export type { World }

export interface WorldOptions {
  /** Signs the login tokens; the same key keeps logins alive across restarts. */
  sessionKey?: string
  /** Where text messages go that a phone would receive. */
  sendSms?: (phone: string, text: string) => void
}

export function createWorld({
  sessionKey = randomBytes(24).toString('hex'),
  sendSms = () => {},
}: WorldOptions = {}): World {
  const ids = new Ids()
  const regions = createRegions()
  const people = createPeople(ids, regions, sessionKey)
  const logins = createLogins()
  const codes = createCodes(sessionKey, sendSms)
  const bills = createBills(ids, people)
  const notices = createNotices()
  const desks: AuditDesks = new Map()
  const follows = createFollows()
  const warehouses = createWarehouses(regions)
  const types = createServeTypes()
  const workmen = createWorkmen(people, regions, follows, types)
  const qualifications = createQualifications({ ids, people, desks, notices, workmen })
  const coupons = createCoupons(ids, desks, notices)
  const memberships = createMemberships(ids, bills)
  const deposits = createDeposits({ ids, people, bills, desks, notices })
  const forms = createForms()
  const activities = createActivities({ ids, people, types, forms, coupons, desks, notices })
  const chats = createChats(ids)
  const shops = createShops({ ids, people, desks, notices, qualifications })
  const goods = createGoods(ids, desks, notices, qualifications)
  const mall = createMall(ids, goods, desks, notices)
  const attributeSets = createAttributeSets(ids)
  const reviews = createReviews(ids, people)
  const freights = createFreights(ids, goods)
  const prices = createPrices(people, coupons)
  const carts = createCarts(ids, people, goods)
  const searches = createSearches(ids)
  const visits = createVisits()
  const ledger = createLedger(people)
  const afterSales = createAfterSales(ids, desks, ledger)
  const refunds = createRefunds({ ids, people, bills, deposits, ledger })
  const services = createServices({ ids, types, workmen, qualifications, desks, notices, regions, shops })
  const serviceOrders = createServiceOrders({
    ids,
    bills,
    services,
    workmen,
    forms,
    desks,
    qualifications,
    ledger,
    coupons,
    refunds,
    regions,
    people,
  })
  const orders = createOrders({
    ids,
    shops,
    goods,
    prices,
    freights,
    coupons,
    carts,
    bills,
    afterSales,
    ledger,
    refunds,
    serviceOrders,
  })
  const promoters = createPromoters(people, goods, orders, ledger)
  const localPosts = createLocalPosts({ ids, types, forms, follows, qualifications })
  const invoices = createInvoices(ids, people, orders)
  const suppliedInvoices = createSuppliedInvoices({ ids, people, ledger, orders, serviceOrders, qualifications })
  const withdrawals = createWithdrawals(ids, ledger, qualifications)
  const school = createSchool(ids, desks, notices, qualifications)
  const broadcasts = createBroadcasts(ids, desks, notices, qualifications)
  const uploads = createUploads()
  const contracts = createContracts(uploads)
  const applications = createApplications({ qualifications, shops, contracts, school, deposits })
  const world = {
    ids,
    applications,
    contracts,
    logins,
    broadcasts,
    school,
    ledger,
    promoters,
    refunds,
    withdrawals,
    localPosts,
    visits,
    searches,
    workmen,
    services,
    serviceOrders,
    shops,
    goods,
    mall,
    attributeSets,
    reviews,
    freights,
    prices,
    carts,
    afterSales,
    orders,
    regions,
    people,
    codes,
    tickets: createTickets(),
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
    suppliedInvoices,
    types,
    forms,
    activities,
    uploads,
  }
  return { ...world, departures: createDepartures(world) }
}
