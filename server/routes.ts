import type { Routes } from './kit'
import { accountRoutes } from './routes/account'
import { activityRoutes } from './routes/activities'
import { auditRoutes } from './routes/audit'
import { billRoutes } from './routes/bills'
import { boardRoutes } from './routes/boards'
import { couponRoutes } from './routes/coupons'
import { depositRoutes } from './routes/deposits'
import { earningRoutes } from './routes/earnings'
import { invoiceRoutes } from './routes/invoices'
import { membershipRoutes } from './routes/memberships'
import { messageRoutes } from './routes/messages'
import { localPostRoutes } from './routes/localPosts'
import { neighbourRoutes } from './routes/neighbours'
import { peopleRoutes } from './routes/people'
import { profileRoutes } from './routes/profile'
import { qualificationRoutes } from './routes/qualifications'
import { serviceOrderRoutes } from './routes/serviceOrders'
import { serviceRoutes } from './routes/services'

export const routes: Routes = {
  ...accountRoutes,
  ...activityRoutes,
  ...auditRoutes,
  ...billRoutes,
  ...boardRoutes,
  ...couponRoutes,
  ...neighbourRoutes,
  ...depositRoutes,
  ...earningRoutes,
  ...invoiceRoutes,
  ...membershipRoutes,
  ...messageRoutes,
  ...peopleRoutes,
  ...profileRoutes,
  ...qualificationRoutes,
  ...localPostRoutes,
  ...serviceOrderRoutes,
  ...serviceRoutes,
}
