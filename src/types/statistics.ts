/** One figure on a card. */
export interface MetricItem {
  label: string
  unit?: string
  value: number | string
  /** The change within the chosen period. */
  today?: number
  /** The relative change; a text with "-" marks a fall. */
  range?: string
}

/** The periods of a business's figures. */
export type StatPeriod = 'ALL' | 'SEVEN_DAYS' | 'ONE_MONTH' | 'ONE_YEAR'

/** The periods of the dashboards; without one they show the totals of all time. */
export enum TimeScope {
  today = 1,
  sevenDays = 2,
  oneMonth = 3,
  /** From `startTime` to `endTime`. */
  range = 4,
}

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

/** Figures along categories, or the slices of a ring in its one series. */
export interface ChartData<Datum = number> {
  categories?: string[]
  series: { name?: string; data: Datum[] }[]
}
export interface ChartSlice {
  name: string
  value: number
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
