/** The figures of centres and dashboards; the boards that come with a login are in `profile.ts`. */
import { always, get, opening } from '../core/operation'
import type { UserOverview } from '../types/audit'
import type { RoleStatistic } from '../types/boards'
import type { ChartData, ChartSlice, MetricItem, StatPeriod, TimeScope } from '../types/finance'
import type { BoardType, DashboardGroup, ProductTopRow, StatisticGroup, TrendType } from '../types/statistics'
import type { RoleName } from '../types/user'

export const userBoard = () => get<StatisticGroup[]>('/mall/user/board')
/**
 * Takes no argument, which is why `roleStatistics` can hold this function itself instead of
 * wrapping it.
 */
export const userSellerStatistic = () => get<RoleStatistic>('/mall/user/seller/statistic')
export const userBusinessStatistic = () => get<RoleStatistic>('/mall/user/business/statistic')
/** Of a workman, or in the role of a local merchant. */
export const userWorkmanStatistic = (role?: RoleName) => get<RoleStatistic>('/mall/user/workman/statistic', { role })
/**
 * Not an entry of `roleStatistics`, so code that goes through that table does not reach these
 * figures and has to call this directly.
 */
export const userAdminStatistic = () => get<RoleStatistic>('/mall/user/admin/statistic')
/** Of each role that somebody has applied for, also once he has lost it. */
export const roleStatistics = {
  seller: userSellerStatistic,
  business: userBusinessStatistic,
  // Workman and merchant share one endpoint and differ only in the `role` sent. The arrow fixes
  // that role, so the entry can be called without arguments like its neighbours; the bare function
  // would then send `role` as undefined.
  workman: () => userWorkmanStatistic('workman'),
  merchant: () => userWorkmanStatistic('merchant'),
}
/**
 * Without `selectType` the field is handed over as undefined, which leaves the period unspecified.
 */
export const metricsBoard = (selectType?: StatPeriod) =>
  get<MetricItem[]>('/mall/user/business/metrics/board', { selectType })
/** What a member's registration `adminId` holds, by kind. */
export const userStatOverview = (adminId: number) =>
  get<UserOverview[]>('/mall/user/stat/overview', { adminId: always(adminId) })

/**
 * `opening` is spread first, so the fields named after it win over equal keys in it, even when
 * their value is undefined. `region` comes after `paramUrl` in the parameters but belongs to the
 * query.
 */
export const daGeneralBoard = (timeScope?: TimeScope, dataType?: BoardType, paramUrl?: string, region?: string) =>
  get<DashboardGroup[]>('/mall/da/general/board', { ...opening, timeScope, dataType, region }, { paramUrl })
/**
 * `selectType` is required and comes first, which moves `timeScope` and `dataType` one place to
 * the right compared with `daGeneralBoard`. There is no `region` here.
 */
export const daGeneralTrend = (selectType: TrendType, timeScope?: TimeScope, dataType?: BoardType, paramUrl?: string) =>
  get<ChartData>('/mall/da/general/trend', { selectType: always(selectType), timeScope, dataType }, { paramUrl })

/**
 * The pie is typed with `ChartSlice` and takes no `paramUrl`, unlike the line and the bar below,
 * which return the default `ChartData` shape.
 */
export const orderStatisticsPie = (adminId?: number, role?: RoleName) =>
  get<ChartData<ChartSlice>>('/mall/order/status/group', { adminId, role })
export const orderStatisticsLine = (adminId?: number, role?: RoleName, paramUrl?: string) =>
  get<ChartData>('/mall/order/time/group', { adminId, role }, { paramUrl })
export const orderStatisticsBar = (adminId?: number, role?: RoleName, paramUrl?: string) =>
  get<ChartData>('/mall/order/product/top/group', { adminId, role }, { paramUrl })
/**
 * Returns rows instead of chart data, from a path that lacks the `/group` ending of
 * `orderStatisticsBar`. It also spreads `opening` into the query, which the three chart calls
 * above do not.
 */
export const orderProducTop = (adminId?: number, role?: RoleName, paramUrl?: string) =>
  get<ProductTopRow[]>('/mall/order/product/top', { ...opening, adminId, role }, { paramUrl })

/**
 * Mirrors `orderStatisticsPie` in arguments and result, but reads service orders. A page can swap
 * one set of calls for the other without changing how it draws the chart.
 */
export const serverOrderStatisticsPie = (adminId?: number, role?: RoleName) =>
  get<ChartData<ChartSlice>>('/mall/service/order/status/group', { adminId, role })
export const serverOrderStatisticsLine = (adminId?: number, role?: RoleName, paramUrl?: string) =>
  get<ChartData>('/mall/service/order/time/group', { adminId, role }, { paramUrl })
/** The categories are the ids of the services. */
export const serverOrderStatisticsBar = (adminId?: number, role?: RoleName, paramUrl?: string) =>
  get<ChartData>('/mall/service/order/top/group', { adminId, role }, { paramUrl })
