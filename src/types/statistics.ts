/** The dashboards and the lists of figures; single figures and charts are in `finance.ts`. */
import type { MetricItem } from './finance'
import type { AppliedRole } from './user'

export enum BoardType {
  goods = 1,
  orders = 2,
  users = 3,
}

export interface DashboardGroup {
  dataType: BoardType
  props: MetricItem[]
}

export enum TrendType {
  income = 1,
  orders = 2,
  visits = 3,
  conversion = 4,
  registrations = 5,
  business = 6,
  workman = 7,
  merchant = 8,
  seller = 9,
  vip = 10,
}
/** The trends of how many hold a role; designers stand in none. */
export const roleTrends: Record<Exclude<AppliedRole, 'designer'> | 'vip', TrendType> = {
  business: TrendType.business,
  workman: TrendType.workman,
  merchant: TrendType.merchant,
  seller: TrendType.seller,
  vip: TrendType.vip,
}

/** Some of a user's figures under one heading. */
export interface StatisticGroup {
  name: string
  value: StatisticRow[]
}
export interface StatisticRow {
  title: string
  subtitle?: string
  value: number | string
  format?: 'money'
  /** The page that the row opens. */
  url?: string
}

export interface ProductTopRow {
  /** Its rank, from 1. */
  row_r: number
  productId: number
  productPic: string
  productName: string
  quantityCounts: number
  income: number
}
