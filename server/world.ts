/** The sample world: everything the platform knows, in memory, linked by ids of one number space. */
import { randomBytes } from 'node:crypto'
import { Ids } from './ids'
import { createApplications } from './world/applications'
import { fillApplications } from './world/applicationSamples'
import { createAfterSales } from './world/afterSales'
import { createActivities } from './world/activities'
import type { AuditDesks } from './world/audits'
import { createBills } from './world/bills'
import { createBroadcasts } from './world/broadcasts'
import { createCarts } from './world/carts'
import { createChats } from './world/chats'
import { fillChats } from './world/chatSamples'
import { createCodes } from './world/codes'
import { createContracts } from './world/contracts'
import { createCoupons } from './world/coupons'
import { fillCoupons } from './world/couponSamples'
import { createDeposits } from './world/deposits'
import { fillDeposits } from './world/depositSamples'
import { createFollows } from './world/follows'
import { createForms } from './world/forms'
import { createFreights } from './world/freights'
import { createGoods } from './world/goods'
import { fillGoods } from './world/goodsSamples'
import { createInvoices } from './world/invoices'
import { createLedger } from './world/ledger'
import { fillLedger } from './world/ledgerSamples'
import { createLocalPosts } from './world/localPosts'
import { createLogins } from './world/logins'
import { createMall } from './world/mall'
import { fillMall } from './world/mallSamples'
import { createMemberships } from './world/memberships'
import { fillMemberships } from './world/membershipSamples'
import { createNotices } from './world/notices'
import { fillNotices } from './world/noticeSamples'
import { createOrders } from './world/orders'
import { fillOrders } from './world/orderSamples'
import { createPeople } from './world/people'
import { fillPeople } from './world/peopleSamples'
import { createPrices } from './world/prices'
import { createQualifications } from './world/qualifications'
import { fillQualifications } from './world/qualificationSamples'
import { createRegions } from './world/regions'
import { createReviews } from './world/reviews'
import { fillReviews } from './world/reviewSamples'
import { fillSellers } from './world/sellerSamples'
import { fillShoppers } from './world/shopperSamples'
import { createSchool } from './world/school'
import { createSearches } from './world/searches'
import { fillServiceOrders } from './world/serviceOrderSamples'
import { createServiceOrders } from './world/serviceOrders'
import { createServeTypes } from './world/serviceTable'
import { fillServices } from './world/serviceSamples'
import { createServices } from './world/services'
import { createShops } from './world/shops'
import { appointShopOwners, fillShops } from './world/shopSamples'
import { createUploads } from './world/uploads'
import { createVisits } from './world/visits'
import { createAttributeSets } from './world/attributeSets'
import { createWarehouses } from './world/warehouses'
import { createWithdrawals } from './world/withdrawals'
import { fillWorkmen, hireWorkmen } from './world/workmanSamples'
import { createWorkmen } from './world/workmen'

export interface WorldOptions {
  /** Signs the login tokens; the same key keeps logins alive across restarts. */
  sessionKey?: string
  /** Where text messages go that a phone would receive. */
  sendSms?: (phone: string, text: string) => void
}

export function createWorld({ sessionKey = randomBytes(24).toString('hex'), sendSms = () => {} }: WorldOptions = {}) {
  const ids = new Ids()
  const regions = createRegions()
  const people = createPeople(ids, regions, sessionKey)
  fillPeople(people, regions)
  const shopOwners = appointShopOwners(ids, people)
  hireWorkmen(people)
  const codes = createCodes(sessionKey, sendSms)
  const bills = createBills(ids, people)
  const notices = createNotices()
  const desks: AuditDesks = new Map()
  const follows = createFollows(people)
  const warehouses = createWarehouses(regions)
  const types = createServeTypes()
  const workmen = createWorkmen(people, regions, follows, types)
  fillWorkmen(ids, people, types, workmen)
  // After whatever adds members or gives them roles.
  const qualifications = createQualifications(ids, people, desks, notices)
  fillQualifications(ids, people, warehouses, qualifications)
  const coupons = createCoupons(ids, desks, notices)
  fillCoupons(ids, people, coupons)
  const memberships = createMemberships(ids, regions, bills)
  fillMemberships(people, bills, memberships)
  const deposits = createDeposits(ids, people, bills, desks, notices)
  fillDeposits(people, bills, deposits)
  const forms = createForms(types)
  const activities = createActivities(ids, people, types, forms, coupons, desks, notices)
  const chats = createChats(ids)
  const shops = createShops(ids, people, desks, notices, qualifications)
  const sellers = fillShops(ids, people, regions, qualifications, shops, shopOwners)
  const goods = createGoods(ids, desks, notices, qualifications)
  fillGoods(ids, qualifications, goods, sellers)
  const mall = createMall(goods)
  fillMall(ids, people, goods, mall)
  const attributeSets = createAttributeSets(ids)
  const reviews = createReviews(ids, people)
  fillReviews(ids, people, goods, reviews)
  const freights = createFreights(ids, goods)
  fillSellers(ids, people, shops, goods, attributeSets, freights)
  const prices = createPrices(people, coupons)
  const carts = createCarts(ids, people, goods)
  const searches = createSearches(ids)
  const visits = createVisits()
  fillShoppers(people, goods, carts, searches, visits)
  const afterSales = createAfterSales(ids, desks)
  const ledger = createLedger(people)
  const orders = createOrders(ids, shops, goods, prices, freights, coupons, carts, bills, afterSales, ledger)
  fillOrders(people, goods, bills, afterSales, reviews, orders)
  const services = createServices(ids, types, workmen, qualifications)
  fillServices(ids, types, workmen, qualifications, services)
  const serviceOrders = createServiceOrders(ids, bills, services, workmen, forms, desks, qualifications, ledger)
  fillServiceOrders(serviceOrders, people, workmen, bills, types, services, forms)
  fillNotices(people, notices, goods, orders)
  fillChats(people, goods, orders, chats)
  const localPosts = createLocalPosts(ids, people, types, forms, follows, qualifications)
  const invoices = createInvoices(ids, people, orders)
  const withdrawals = createWithdrawals(ids, ledger, qualifications)
  fillLedger(people, qualifications, orders, afterSales, ledger, withdrawals)
  const school = createSchool(
    ids,
    people,
    desks,
    notices,
    goods.forSale().map(({ id }) => id),
  )
  const broadcasts = createBroadcasts(ids, people, desks, notices)
  const uploads = createUploads()
  const contracts = createContracts(ids, uploads)
  const applications = createApplications(qualifications, shops, contracts, school, deposits)
  fillApplications(ids, people, qualifications, shops, services, goods, types, contracts, school, applications)
  return {
    ids,
    applications,
    contracts,
    logins: createLogins(people),
    broadcasts,
    school,
    ledger,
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
    types,
    forms,
    activities,
    uploads,
  }
}
export type World = ReturnType<typeof createWorld>
