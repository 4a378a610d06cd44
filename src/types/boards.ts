import type { SignStatus } from './onboarding'
import type { VerifyStatus } from './options'

/** A member's earnings, in yuan. */
export interface ProfitBoard {
  /** All that was ever booked to the member. */
  allMount: number
  /** What this month is expected to bring. */
  mouthMount: number
  /** What can be withdrawn now. */
  applyMount: number
  /** What has been withdrawn so far. */
  historyMount: number
  /** What a withdrawal costs, in per cent. */
  feeRate: number
  bankVerifyStatus: VerifyStatus
  /** Absent until the identity was filled in. */
  realVerifyStatus?: VerifyStatus
  signStatus: SignStatus
}

/** A promoter's successes. */
export interface SellerBoard {
  income: number
  /** All that were placed, paid or not. */
  orderCounts: number
  todayOrderCounts: number
  /** Members, promoters and brands that came with this promoter's code. */
  vipCounts: number
  sellerCounts: number
  businessCounts: number
  /** Goods in the showcase. */
  windowCounts: number
  mouthMount: number
  /** The share of promoters who have earned less, such as "87%". */
  topRate: string
}

export interface WorkmanBoard {
  /** How many orders the workman has had. */
  history: number
}

/** The trade of a brand; of a region or the whole platform on the administrators' boards. */
export interface BusinessBoard {
  income: number
  order: number
  putoff: number
  puton: number
  storage: number
}

/** The boards that are loaded for the roles of a user, by the name under which the login state keeps them. */
export interface RoleBoards {
  profit: ProfitBoard
  promotion: SellerBoard
  order: WorkmanBoard
  adminBoard: BusinessBoard
  regionAdminBoard: BusinessBoard
  businessBoard: BusinessBoard
}
export type BoardName = keyof RoleBoards

/** One loaded board. */
export type BoardEntry = { [Name in BoardName]: { key: Name; data: RoleBoards[Name] } }[BoardName]

/** The counters on the menu of a role's centre; each role gets those that concern it. */
export interface RoleStatistic {
  products?: number
  myShops?: number
  myBrands?: number
  attributeCategories?: number
  services?: number
  locals?: number
  serviceOrders?: number
  myOrders?: number
  returnApplies?: number
  /** Invoices for which buyers wait, or those on whose sales a promoter has earned. */
  openInvoices?: number
  qualiCounts?: number
  loginCounts?: number
  servePromise?: number
  refundFee?: number
  /** The deposit balance, in yuan. */
  deposits?: number
  /** What refunds have left the user owing, in yuan: a deposit covers it. */
  debt?: number
}
