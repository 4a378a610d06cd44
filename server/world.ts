/** Everything the platform knows, in memory, linked by ids of one number space; `samples.ts` fills it. */
import { randomBytes } from 'node:crypto'
import { Ids } from './ids'
import { createApplications } from './world/applications'
import { createAfterSales } from './world/afterSales'
import { createActivities } from './world/activities'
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
import { createOversight } from './world/oversight'
import type { World } from './world/parts'
import { createPeople } from './world/people'
import { createPrices } from './world/prices'
import { createPromoters } from './world/promoters'
import { createQualifications } from './world/qualifications'
import { createQuotes } from './world/quotes'
import { createRefunds } from './world/refunds'
import { createRegions } from './world/regions'
import { createReviews } from './world/reviews'
import { createSchool } from './world/school'
import { createSearches } from './world/searches'
import { createServiceOrders } from './world/serviceOrders'
import { createServeTypes } from './world/serveTypes'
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

/**
 * Without a key each call draws a new one of 24 random bytes, so that tokens signed in one world
 * mean nothing to the next. Without `sendSms` the texts go nowhere.
 */
export function createWorld({
  sessionKey = randomBytes(24).toString('hex'),
  sendSms = () => {},
}: WorldOptions = {}): World {
  // The mapped type asks for exactly one builder for each part of `World`, with the type of that
  // part, so that a part added there but forgotten here does not compile. The order of the entries
  // need not follow who depends on whom.
  const parts: { [Name in keyof World]: (world: World) => World[Name] } = {
    ids: () => new Ids(),
    regions: createRegions,
    people: world => createPeople(world, sessionKey),
    logins: createLogins,
    // Codes get the session key and the way to send texts, but not the world, so they cannot reach
    // other parts.
    codes: () => createCodes(sessionKey, sendSms),
    bills: createBills,
    notices: createNotices,
    // Starts empty, and the parts enter their own desks while they are built, as
    // `createAfterSales` does with 'PRODUCT_ORDER_REFUND'. A desk can therefore be missing while
    // the world is still being built.
    desks: () => new Map(),
    follows: createFollows,
    warehouses: createWarehouses,
    types: createServeTypes,
    workmen: createWorkmen,
    oversight: createOversight,
    qualifications: createQualifications,
    coupons: createCoupons,
    memberships: createMemberships,
    deposits: createDeposits,
    forms: createForms,
    activities: createActivities,
    chats: createChats,
    shops: createShops,
    goods: createGoods,
    mall: createMall,
    attributeSets: createAttributeSets,
    reviews: createReviews,
    freights: createFreights,
    prices: createPrices,
    carts: createCarts,
    searches: createSearches,
    visits: createVisits,
    ledger: createLedger,
    afterSales: createAfterSales,
    refunds: createRefunds,
    services: createServices,
    serviceOrders: createServiceOrders,
    quotes: createQuotes,
    orders: createOrders,
    promoters: createPromoters,
    localPosts: createLocalPosts,
    invoices: createInvoices,
    suppliedInvoices: createSuppliedInvoices,
    withdrawals: createWithdrawals,
    school: createSchool,
    broadcasts: createBroadcasts,
    uploads: createUploads,
    contracts: createContracts,
    applications: createApplications,
    tickets: createTickets,
    departures: createDepartures,
  }
  // Each part is built as soon as another one takes it.
  const world = {} as World
  for (const [name, create] of Object.entries(parts)) {
    let part: unknown
    // The first reading builds the part and later ones give the same object. When
    // `createActivities` takes `people` out of its argument, the people are built right then if
    // they were not yet. Two parts that take each other while being built would call each other
    // without end, since `part` is set only after `create` returns; one of them has to keep
    // `world` and read the other later, as `payBack` in the after-sales does with `world.orders`.
    Object.defineProperty(world, name, { enumerable: true, get: () => (part ??= create(world)) })
  }
  // Spreading reads every getter, which builds whatever nobody has taken so far and leaves plain
  // properties. It needs them to be enumerable. Parts that kept the inner `world` still find the
  // same objects there.
  return { ...world }
}
