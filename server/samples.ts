/** The sample world: people, shops and goods, and what has happened among them so far. */
import { fillActivities, fillActivityNews } from './world/activitySamples'
import { fillApplications } from './world/applicationSamples'
import { fillBroadcasts } from './world/broadcastSamples'
import { fillChats } from './world/chatSamples'
import { fillContracts } from './world/contractSamples'
import { fillCouponNews, fillCoupons } from './world/couponSamples'
import { fillDeposits } from './world/depositSamples'
import { fillForms } from './world/formSamples'
import { fillGoods } from './world/goodsSamples'
import { fillInvoices } from './world/invoiceSamples'
import { fillLedger } from './world/ledgerSamples'
import { fillLocalPosts } from './world/localPostSamples'
import { fillLocalOrders, fillLocalShop } from './world/localShopSamples'
import { fillMall } from './world/mallSamples'
import { fillMemberships } from './world/membershipSamples'
import { fillNotices } from './world/noticeSamples'
import { fillOrders } from './world/orderSamples'
import { fillFollows, fillLogins, fillPeople } from './world/peopleSamples'
import { fillShowcases, invitePromoters } from './world/promoterSamples'
import { fillQualifications } from './world/qualificationSamples'
import { fillRefunds } from './world/refundSamples'
import { fillReviews } from './world/reviewSamples'
import { fillSchool } from './world/schoolSamples'
import { fillSellers } from './world/sellerSamples'
import { fillServiceOrders } from './world/serviceOrderSamples'
import { fillServices } from './world/serviceSamples'
import { fillShoppers } from './world/shopperSamples'
import { appointShopOwners, fillShops } from './world/shopSamples'
import { fillWorkmen, hireWorkmen } from './world/workmanSamples'
import { fillVisits } from './world/visitSamples'
import { createWorld, type World, type WorldOptions } from './world'

/** Each line builds on those above it. */
export function createSampleWorld(options?: WorldOptions): World {
  const world = createWorld(options)
  const { ids, people, regions, follows, workmen, types, forms, qualifications, coupons, bills, shops, goods } = world
  const { orders, services, serviceOrders, afterSales, reviews, notices, ledger, school, contracts } = world

  fillPeople(people, regions)
  const shopOwners = appointShopOwners(ids, people)
  hireWorkmen(people)
  invitePromoters(people)
  fillFollows(people, follows)
  fillWorkmen(ids, people, types, workmen)
  fillQualifications(ids, people, world.warehouses, workmen, qualifications)
  fillCoupons(ids, people, coupons)
  fillMemberships(people, bills, world.memberships)
  fillDeposits(people, bills, world.deposits)
  fillForms(types, forms)
  fillActivities(ids, people, types, forms, coupons, world.activities)

  const sellers = fillShops(ids, people, regions, qualifications, shops, shopOwners)
  fillGoods(ids, qualifications, goods, sellers)
  fillMall(ids, people, goods, world.mall)
  fillReviews(ids, people, goods, reviews)
  fillSellers(ids, people, shops, goods, world.attributeSets, world.freights)
  fillShoppers(people, goods, world.carts, world.searches, world.visits)
  fillShowcases(people, goods, coupons)
  fillOrders(people, goods, bills, afterSales, reviews, orders)

  fillServices(ids, types, workmen, qualifications, services)
  fillServiceOrders(serviceOrders, people, workmen, bills, types, services, forms)
  fillChats(people, goods, orders, world.chats)
  fillLocalPosts(people, types, world.localPosts)
  fillNotices(people, notices, goods, services, world.localPosts, world.activities)
  fillInvoices(people, orders, qualifications, world.invoices, world.suppliedInvoices)
  fillLedger(people, qualifications, ledger, world.withdrawals)
  fillRefunds(
    people,
    goods,
    orders,
    afterSales,
    serviceOrders,
    bills,
    ledger,
    world.refunds,
    world.withdrawals,
    qualifications,
  )
  fillSchool(ids, people, goods, school)
  fillBroadcasts(ids, people, world.broadcasts)
  fillContracts(ids, contracts)
  fillApplications(ids, people, qualifications, shops, services, goods, types, contracts, school, world.applications)
  fillLocalShop(ids, people, workmen, services, shops)
  fillLocalOrders(serviceOrders, people, bills, services)
  fillLogins(people, world.logins)
  fillCouponNews(ids, people, coupons)
  fillActivityNews(people, types, goods, coupons, world.desks, world.activities)
  fillVisits(ledger, world.visits)
  return world
}
