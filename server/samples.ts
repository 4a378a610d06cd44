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
  // The options reach `createWorld` alone. The calls below fill this one object in place, one
  // after another, and nothing is awaited between them.
  const world = createWorld(options)

  fillPeople(world)
  // Two later steps take these owners, `fillQualifications` and `fillShops`, so they have to be
  // appointed above both.
  const shopOwners = appointShopOwners(world)
  hireWorkmen(world)
  invitePromoters(world)
  fillFollows(world)
  fillWorkmen(world)
  fillQualifications(world, shopOwners)
  fillCoupons(world)
  fillMemberships(world)
  fillDeposits(world)
  fillForms(world)
  fillActivities(world)

  // The shops hand back their sellers, whom `fillGoods` takes. Goods can therefore not be filled
  // ahead of shops.
  const sellers = fillShops(world, shopOwners)
  fillGoods(world, sellers)
  // From here on a step is given nothing but the world, and has to find there what earlier steps
  // have left. The compiler notices when `sellers` is used too early, but not when two of these
  // lines change places, so a new line belongs below whatever it reads.
  fillMall(world)
  fillReviews(world)
  fillSellers(world)
  fillShoppers(world)
  fillShowcases(world)
  fillOrders(world)

  // A step that needs orders, goods or people can count on those put in above. One that is moved
  // up sees a world with less in it.
  fillServices(world)
  fillServiceOrders(world)
  fillChats(world)
  fillLocalPosts(world)
  fillInvoices(world)
  fillLedger(world)
  fillRefunds(world)
  fillSchool(world)
  fillBroadcasts(world)
  fillContracts(world)
  fillApplications(world)
  fillLocalShop(world)
  fillLocalOrders(world)
  fillNotices(world)
  fillLogins(world)
  fillCouponNews(world)
  fillActivityNews(world)
  fillVisits(world)
  // The same object that was created at the top, now filled.
  return world
}
