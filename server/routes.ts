/*
 * Joins the routes of all subjects into one table, from a method and path such as 'GET
 * /mall/smscode' to the function that answers it. It decides nothing itself: a caller looks up the
 * key and hands the function a `Call`, which carries the world, the member and what was sent.
 * Tests also read the keys to try many operations in turn.
 */
import type { Routes } from './kit'
import { accountRoutes } from './routes/account'
import { activityRoutes } from './routes/activities'
import { afterSaleRoutes } from './routes/afterSales'
import { applicationRoutes } from './routes/applications'
import { auditRoutes } from './routes/audit'
import { billRoutes } from './routes/bills'
import { boardRoutes } from './routes/boards'
import { cartRoutes } from './routes/cart'
import { cashDeskRoutes } from './routes/cashDesk'
import { broadcastRoutes } from './routes/broadcasts'
import { couponRoutes } from './routes/coupons'
import { dashboardRoutes } from './routes/dashboards'
import { depositRoutes } from './routes/deposits'
import { deviceLoginRoutes } from './routes/deviceLogins'
import { earningRoutes } from './routes/earnings'
import { invoiceRoutes } from './routes/invoices'
import { mallRoutes } from './routes/mall'
import { membershipRoutes } from './routes/memberships'
import { messageRoutes } from './routes/messages'
import { localPostRoutes } from './routes/localPosts'
import { neighbourRoutes } from './routes/neighbours'
import { orderRoutes } from './routes/orders'
import { peopleRoutes } from './routes/people'
import { profileRoutes } from './routes/profile'
import { promotionRoutes } from './routes/promotions'
import { qualificationRoutes } from './routes/qualifications'
import { refundRoutes } from './routes/refunds'
import { schoolRoutes } from './routes/school'
import { serviceOrderRoutes } from './routes/serviceOrders'
import { serviceRoutes } from './routes/services'
import { shareCodeRoutes } from './routes/shareCodes'
import { shopkeepingRoutes } from './routes/shopkeeping'
import { shopRoutes } from './routes/shops'
import { showcaseRoutes } from './routes/showcase'
import { statisticRoutes } from './routes/statistics'
import { suppliedInvoiceRoutes } from './routes/suppliedInvoices'
import { uploadRoutes } from './routes/uploads'

/**
 * A group counts only once it is both imported and spread here. Keys must be unique across the
 * groups: when two share one, the later spread wins without an error at run time. If the first and
 * the last group both had 'GET /mall/x', the function of the last would answer. The order has no
 * other effect on a lookup by key.
 */
export const routes: Routes = {
  ...shopRoutes,
  ...shopkeepingRoutes,
  ...orderRoutes,
  ...mallRoutes,
  ...cartRoutes,
  ...afterSaleRoutes,
  ...accountRoutes,
  ...activityRoutes,
  ...applicationRoutes,
  ...auditRoutes,
  ...billRoutes,
  ...broadcastRoutes,
  ...boardRoutes,
  ...dashboardRoutes,
  ...statisticRoutes,
  ...cashDeskRoutes,
  ...couponRoutes,
  ...neighbourRoutes,
  ...depositRoutes,
  ...deviceLoginRoutes,
  ...earningRoutes,
  ...invoiceRoutes,
  ...membershipRoutes,
  ...messageRoutes,
  ...peopleRoutes,
  ...profileRoutes,
  ...promotionRoutes,
  ...qualificationRoutes,
  ...localPostRoutes,
  ...refundRoutes,
  ...schoolRoutes,
  ...serviceOrderRoutes,
  ...serviceRoutes,
  ...shareCodeRoutes,
  ...showcaseRoutes,
  ...suppliedInvoiceRoutes,
  ...uploadRoutes,
}
