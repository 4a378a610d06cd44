/** The dashboards and the lists of figures; single figures and charts are in `finance.ts`. */
import type { MetricItem } from './finance'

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
