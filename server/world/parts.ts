/** The parts of the world by name. `server/world.ts` builds them; each says in its `create…` on which others it stands. */
import type { Ids } from '../ids'
import type { Activities } from './activities'
import type { AfterSales } from './afterSales'
import type { Applications } from './applications'
import type { AttributeSets } from './attributeSets'
import type { AuditDesks } from './audits'
import type { Bills } from './bills'
import type { Broadcasts } from './broadcasts'
import type { Carts } from './carts'
import type { Chats } from './chats'
import type { Codes } from './codes'
import type { Contracts } from './contracts'
import type { Coupons } from './coupons'
import type { Departures } from './departures'
import type { Deposits } from './deposits'
import type { Follows } from './follows'
import type { Forms } from './forms'
import type { Freights } from './freights'
import type { GoodsShelf } from './goods'
import type { Invoices } from './invoices'
import type { Ledger } from './ledger'
import type { LocalPosts } from './localPosts'
import type { Logins } from './logins'
import type { Mall } from './mall'
import type { Memberships } from './memberships'
import type { Notices } from './notices'
import type { Orders } from './orders'
import type { Oversight } from './oversight'
import type { People } from './people'
import type { Prices } from './prices'
import type { Promoters } from './promoters'
import type { Qualifications } from './qualifications'
import type { Quotes } from './quotes'
import type { Refunds } from './refunds'
import type { Regions } from './regions'
import type { Reviews } from './reviews'
import type { School } from './school'
import type { Searches } from './searches'
import type { ServiceOrders } from './serviceOrders'
import type { ServeTypes } from './serveTypes'
import type { Services } from './services'
import type { Shops } from './shops'
import type { SuppliedInvoices } from './suppliedInvoices'
import type { Tickets } from './tickets'
import type { Uploads } from './uploads'
import type { Visits } from './visits'
import type { Warehouse } from './warehouses'
import type { Withdrawals } from './withdrawals'
import type { Workmen } from './workmen'

/**
 * `createPeople` and `createOversight` are handed this whole object, so the order of building
 * counts. The first takes `ids` and `regions` out of it at once, the second `people`: a part put
 * in later would stay undefined for them. What a method reads through `world.` when it is called,
 * as oversight reads `qualifications`, need only be there by the first call.
 */
export interface World {
  activities: Activities
  afterSales: AfterSales
  applications: Applications
  attributeSets: AttributeSets
  bills: Bills
  broadcasts: Broadcasts
  carts: Carts
  chats: Chats
  codes: Codes
  contracts: Contracts
  coupons: Coupons
  departures: Departures
  deposits: Deposits
  desks: AuditDesks
  follows: Follows
  forms: Forms
  freights: Freights
  goods: GoodsShelf
  /**
   * Members and their roles draw ids from the same counter. Lookups such as `byRoleId` compare a
   * number with both kinds, so a second counter could make one number name two members.
   */
  ids: Ids
  invoices: Invoices
  ledger: Ledger
  localPosts: LocalPosts
  logins: Logins
  mall: Mall
  memberships: Memberships
  notices: Notices
  orders: Orders
  oversight: Oversight
  /**
   * A closed account leaves `members` but is still found by `byId`, so an id that another part has
   * kept still leads to a record, though one without its former name.
   */
  people: People
  prices: Prices
  promoters: Promoters
  /**
   * Oversight asks here at every question and keeps no answer, so a changed base or a registration
   * that is no longer current counts from the next call on.
   */
  qualifications: Qualifications
  quotes: Quotes
  refunds: Refunds
  regions: Regions
  reviews: Reviews
  school: School
  searches: Searches
  serviceOrders: ServiceOrders
  services: Services
  shops: Shops
  suppliedInvoices: SuppliedInvoices
  tickets: Tickets
  types: ServeTypes
  uploads: Uploads
  visits: Visits
  warehouses: Warehouse[]
  withdrawals: Withdrawals
  workmen: Workmen
}
