/** Earnings, withdrawals, fees, deposits and figures. Amounts are in yuan. */
import type { AfterSaleRow } from './afterSales'
import type { BillSplitItem } from './bills'
import type { SignStatus } from './onboarding'
import { type KeyValueRow, VerifyStatus } from './options'
import type { UserType } from './user'

/** One amount booked to a member. */
export interface BillWaterItem {
  productPic: string
  productName: string
  /** When it was booked; `billTime` stands in where it is missing. */
  createTime?: string
  billTime: string
  profit: number
  billType: string
  /** The buyer's picture. */
  userPhoto: string
  orderType: string
  orderItemId: number
  /** JSON text of a `KeyValueRow` list. */
  dataValues?: string
}

/** The earnings of one day. A page of groups counts these in its `total`. */
export interface BillWaterGroup {
  time: string
  bills: BillWaterItem[]
}

/** What a member earned in one role. */
export interface RoleTotal {
  adminId: number
  userTypeCh: string
  profit: number
}

/** Posts waiting earnings out to a member's earnings; none chosen means all of them. */
export interface PostOutForm {
  memberId: number
  adminId?: number
  profitOrders: Pick<BillWaterItem, 'orderType' | 'orderItemId'>[]
  /** What it came to when it was read: another sum is refused. */
  profit?: number
}

interface Payee {
  memberId: number
  userPhoto: string
  userName: string
}

export interface UserBillTotal extends Payee {
  profit: number
}

/** A member's sum in one of the lists of the cash-out desk. */
export interface ProfitGroupRow extends UserBillTotal {
  signStatus: SignStatus
  signStatusCh: string
  profitCounts?: number
}

/** What has become of an application at the payout channel. */
export enum PayoutStatus {
  PAYOUT_SETTLED = 1,
  PAYOUT_WAITING = 2,
  PAYOUT_FAILED = 3,
}

/** An application to withdraw earnings. */
export interface ProfitApply extends Payee {
  /** Sent as `profitId`. */
  id: number
  signStatus: SignStatus
  signStatusCh: string
  profit: number
  /** In per cent. */
  feeRate: number
  /** What is paid out after the fee. */
  settlement: number
  createTime: string
  /** 1 once the transfer is confirmed. */
  verifyStatus: VerifyStatus
  /** Whatever the app doesn't know has failed. */
  payStatus: PayoutStatus
  /** The payout channel's last answer. */
  response?: string
  bankInfo: { bankOwner: string; bankName: string; bankTypeCh: string; bankNo: string }
}
/** How it stands, in a word. */
export function payoutWord({ payStatus, verifyStatus }: Pick<ProfitApply, 'payStatus' | 'verifyStatus'>) {
  const { PAYOUT_SETTLED, PAYOUT_WAITING } = PayoutStatus
  if (![PAYOUT_SETTLED, PAYOUT_WAITING].includes(payStatus)) return '付款失败'
  if (verifyStatus === VerifyStatus.VERIFY_FAILED) return '已撤回'
  if (payStatus === PAYOUT_WAITING) return '待结算'
  return verifyStatus === VerifyStatus.VERIFY_PASSED ? '已转账' : '待确认转账'
}
export type PayoutWord = ReturnType<typeof payoutWord>
export interface ProfitApplyKey {
  memberId: number
  profitId: number
}

export interface CashDeskTile {
  key: 'total' | 'wait' | 'verify' | 'order' | 'sign'
  value: { name: string; count: number; allCounts?: number; profit?: number }
}

/** A member and how far it is with signing up for payouts. */
export interface SignUser {
  memberId: number
  userPhoto?: string
  icon: string
  userName?: string
  nickName: string
  signStatus: SignStatus
  signStatusCh: string
  /** JSON text of a `SignUserRole` list. */
  roles?: string
}
export interface SignUserRole {
  adminId: number
  userType: UserType
  userTypeCh: string
  verifyStatus: VerifyStatus
}

/** A fee as an administrator charges it. */
export interface DepositFeeForm {
  /** 0 for a new fee. */
  id: number
  comment: string
  /** Who is charged. */
  adminId: number | string
  depositType: number | string
  depositTypeName: string
  userName: string
  /** A whole number, as typed. */
  deposit: number | string
}

export enum FeeStatus {
  FEE_UNPAID = 0,
  FEE_PAID = 1,
  FEE_CANCELLED = 2,
}

/** A fee charged to a role holder and paid through its bill. */
export interface DepositFee {
  userPhoto: string
  userName: string
  timeCh: string
  fee: number
  typeCh: string
  /** Absent as long as it is unpaid, with some servers. */
  payStatus?: FeeStatus
  payStatusCh: string
  addDate: string
  billOrderId: number
  /** Nobody has paid it yet, and who asks can take it back: he has charged it, or is the platform's. */
  isRevocable?: boolean
}

/** Movements of a deposit; the server names further kinds in words. */
export enum DepositKind {
  DEPOSIT_ONLINE = 1,
  /** Taken for the refund of a sale. */
  DEPOSIT_REFUND = 2,
  /** A bank transfer that its sender reported and an administrator audits. */
  DEPOSIT_OFFLINE = 10,
}

export interface DepositRecord {
  id: number
  feeUsed: DepositKind | number
  feeUsedCh: string
  deposit: number
  /** Of an offline top-up three parts separated by commas, the last one its `VerifyStatus`. */
  comment: string
  rejectDescribe?: string
  timeCh: string
  userPhoto: string
  userName: string
}

export interface DepositDetail {
  userPhoto: string
  userName: string
  depositFee: number
  feeUsedCh: string
  dataValues: KeyValueRow[]
}

/** The report of a bank transfer into a deposit. */
export interface DepositTopUp {
  /** The bank's serial number of the transfer. */
  waterNo: string
  fee: string
  /** The picture of the receipt. */
  proofPic: string
  time: string
  role: string
  memberId: number
}

/** The deposit balance of a regional administrator. */
export interface AreaDeposit {
  adminId: number
  userPhoto: string
  userName: string
  userTypeCh: string
  deposits: number
}

/** A refund of a payment bill, which lists also show like the after-sale application behind it. */
export interface BillRefund extends AfterSaleRow {
  refundNo: string
  refundStatus: 'SUCCESS' | 'WAIT' | 'DEPOSIT' | 'FAIL' | ''
  refundDesc: string
  /** "X" needs its related bill paid first. */
  refundType: string
  refundTypeCh: string
  refundFee: number
  /** 1 once the related bill is paid. */
  refundRelBillStatus?: 0 | 1
  refundRelBillOrderId?: number
  billItems: BillSplitItem[]
  createTimeCh: string
}

/** What a chart draws; of a pie or ring one series of slices. */
export interface ChartData<Value = number> {
  categories?: string[]
  series: { name?: string; data: Value[] }[]
}
export interface ChartSlice {
  name: string
  value: number
  /** The role account behind the slice, where there is one. */
  adminId?: number
}

export interface MetricItem {
  label: string
  unit?: string
  value: number | string
  /** The change within the period; shown from 0 on. */
  today?: number
  /** The relative change; one with "-" marks a fall. */
  range?: string
}

export type StatPeriod = 'ALL' | 'SEVEN_DAYS' | 'ONE_MONTH' | 'ONE_YEAR'
/** The periods of the dashboards: today, 7 days, 30 days, or from a start to an end. */
export type TimeScope = 1 | 2 | 3 | 4
