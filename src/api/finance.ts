/** Earnings and withdrawals, fees and deposits, payment bills and their refunds. */
import { always, at, checkFlag, get, loading, opening, post, present, put, toasting } from '../core/operation'
import type { BillOrderId, BillOrderLine, BillType, PaymentBill } from '../types/bills'
import type {
  AreaDeposit,
  BillRefund,
  BillWaterGroup,
  CashDeskTile,
  ChartData,
  ChartSlice,
  DepositDetail,
  DepositFee,
  DepositFeeForm,
  DepositRecord,
  DepositTopUp,
  PostOutForm,
  ProfitApply,
  ProfitApplyKey,
  ProfitGroupRow,
  RoleTotal,
  SignUser,
  UserBillTotal,
} from '../types/finance'
import type { SignStatus } from '../types/onboarding'
import type { SelectOption } from '../types/options'
import type { PageResult } from '../types/request'
import type { RoleName, UserType } from '../types/user'

/**
 * Returns the same row type as `applyProfit`, but from the user's own path and without a member
 * filter.
 */
export const getProfitData = (pageNum: number, paramUrl?: string) =>
  get<PageResult<ProfitApply>>('/mall/user/profit/history', { pageNum }, { paramUrl })
/** Withdraws all earnings, if they come to what was read; a refusal's `data` lists what the user still has to do first. */
export const handleProfit = (form: { bankId?: number; profit?: number }) =>
  post('/mall/user/profit/add', form, { ...loading, ...toasting })
/**
 * `profitId` and `memberId` are neighbouring optional numbers. To filter by member alone, pass
 * undefined first: `getIncomeDetails(1, undefined, 7)` asks for member 7, while
 * `getIncomeDetails(1, 7)` asks for withdrawal record 7.
 */
export const getIncomeDetails = (
  pageNum: number,
  profitId?: number,
  memberId?: number,
  paramUrl?: string,
  keywords?: string,
) => get<PageResult<BillWaterGroup>>('/mall/user/profit/item', { pageNum, profitId, memberId, keywords }, { paramUrl })
/**
 * The period comes as two separate strings instead of a `paramUrl`. All four filters follow
 * `...opening`, so they replace equal keys in it even when they are undefined.
 */
export const profitItemAdminGroup = (profitId?: number, memberId?: number, startTime?: string, endTime?: string) =>
  get<RoleTotal[]>('/mall/user/profit/item/admin/group', { ...opening, profitId, memberId, startTime, endTime })

/**
 * The tiles sit under `data` in the declared result, so a caller reads `result.data` and not the
 * result itself as the array.
 */
export const profitStatistics = () => get<{ data: CashDeskTile[] }>('/mall/bill/profit/statistics')
/** What members have withdrawn. */
export const profitHistory = (pageNum: number, paramUrl?: string) =>
  get<PageResult<ProfitGroupRow>>('/mall/bill/profit/history/group', { pageNum }, { paramUrl })
/** What members can withdraw. */
export const waitProfit = (pageNum: number, paramUrl?: string) =>
  get<PageResult<ProfitGroupRow>>('/mall/bill/profit/group', { pageNum }, { paramUrl })
/**
 * The application list across members; `memberId` narrows it to one of them. It comes before
 * `paramUrl`, so a call that only has a `paramUrl` must pass undefined in between.
 */
export const applyProfit = (pageNum: number, memberId?: number, paramUrl?: string, keywords?: string) =>
  get<PageResult<ProfitApply>>('/mall/bill/profit/history', { pageNum, memberId, keywords }, { paramUrl })
/** What waits to be posted out to the earnings of members. */
export const waitProfitBill = (pageNum: number, paramUrl?: string) =>
  get<PageResult<ProfitGroupRow>>('/mall/bill/profit/order/group', { pageNum }, { paramUrl })
/**
 * Its rows are single groups of bill entries, while `waitProfitBill` gives one `ProfitGroupRow`
 * per group. Passing a `memberId` leads from such a row to what lies behind it.
 */
export const waitProfitBillDetail = (pageNum: number, memberId?: number, paramUrl?: string) =>
  get<PageResult<BillWaterGroup>>('/mall/bill/profit/order', { pageNum, memberId }, { paramUrl })
/**
 * The first argument is `memberId`, whereas `profitItemAdminGroup` begins with `profitId`. Both
 * are optional numbers, so arguments copied from one call to the other compile but filter by the
 * wrong id.
 */
export const profitOrderAdminGroup = (memberId?: number, startTime?: string, endTime?: string) =>
  get<RoleTotal[]>('/mall/bill/profit/order/admin/group', { memberId, startTime, endTime })
/**
 * Posts out what `waitProfitBill` and `waitProfitBillDetail` list as waiting, so lists read before
 * this call can be out of date after it.
 */
export const profitOrderOut = (form: PostOutForm) =>
  post('/mall/bill/profit/order/out', form, { ...loading, ...toasting })
/** Confirms that the money has been transferred. */
export const profitAuditSure = (form: ProfitApplyKey) =>
  post('/mall/bill/profit/audit', form, { ...loading, ...toasting })
/** Pays an application out through the payout channel. */
export const rezoPay = (form: ProfitApplyKey) => post('/mall/rezo/pay', form, { ...loading, ...toasting })

/**
 * `signStatus` has the type that `signSelect` uses for its options, so a chosen option fits the
 * filter. Left out, it is handed over as undefined.
 */
export const signUsers = (pageNum: number, signStatus?: SignStatus, paramUrl?: string) =>
  get<PageResult<SignUser>>('/mall/bill/sign/users', { pageNum, signStatus }, { paramUrl })
/**
 * Identifies the member by id alone; everything else needed for signing has to be known to the
 * server already.
 */
export const signAdd = (form: { memberId: number }) => post('/mall/bill/sign/add', form, { ...loading, ...toasting })
export const signSelect = () => get<SelectOption<SignStatus>[]>('/mall/bill/sign/select')

/**
 * `userType` passes through `present` before it enters the query, while the other filters are
 * handed over as they are. Keep that wrapper when adding fields or reordering them.
 */
export const getDeposits = (
  pageNum: number,
  userType?: UserType,
  adminId?: number,
  paramUrl?: string,
  keywords?: string,
) =>
  get<PageResult<DepositFee>>(
    '/mall/user/deposits',
    { pageNum, userType: present(userType), adminId, keywords },
    { paramUrl },
  )
/**
 * Returns `DepositRecord` rows, not the `DepositFee` rows of `getDeposits`. `adminId` is the third
 * argument in both, but the second is a `RoleName` here and a `UserType` there.
 */
export const userDepositList = (pageNum: number, role?: RoleName, adminId?: number, paramUrl?: string) =>
  get<PageResult<DepositRecord>>('/mall/user/deposit/list', { pageNum, role, adminId }, { paramUrl })
/**
 * `depositId` selects the record through the path; `role` and `feeUsed` only accompany it as query
 * fields and may be left out.
 */
export const depositDetail = (depositId: number, role?: RoleName, feeUsed?: number) =>
  get<DepositDetail>(at`/mall/user/deposit/detail/${depositId}`, { role, feeUsed })
/** Charges a fee to a role holder. */
export const addDeposit = (fee: DepositFeeForm) => post('/mall/user/deposit/add', fee, loading)
/**
 * Identified by the id of a bill, not by the `depositId` that `depositDetail` takes. Both are
 * plain numbers, so the compiler does not tell them apart.
 */
export const revokeDeposit = (form: { billOrderId: number }) =>
  post('/mall/user/deposit/revoke', form, { ...loading, ...toasting })
/** The platform's account for transfers: its bank, its number and its owner. */
export const depositfeeInfo = () => get<{ label: string; value: string }[]>('/mall/depositfee/info')
export const manualDeposit = (form: DepositTopUp) =>
  post('/mall/bill/manual/deposit', form, { ...loading, ...toasting })
/**
 * Lists deposits by area despite the name: the rows are `AreaDeposit` and the path ends in
 * `deposits`.
 */
export const getAreaProfit = (pageNum: number, paramUrl?: string, keywords?: string) =>
  get<PageResult<AreaDeposit>>('/mall/user/admin/deposits', { pageNum, keywords }, { paramUrl })
export const feeSelect = () => get<SelectOption[]>('/mall/user/fee/select')

/** The server has no paths for these three yet. */
export const getFeeType = (
  pageNum?: number,
  pageSize?: number,
  keywords?: string,
  checkType?: string,
  checkedFlag?: 0 | 1,
  checkTypeId?: number,
) =>
  get<PageResult<SelectOption>>('/mall/user/my/xx', {
    pageNum,
    pageSize,
    keywords,
    checkType,
    checkFlag: checkFlag(checkedFlag),
    checkTypeId,
  })
export const getUser = getFeeType
export const delFeeInfo = (id: number) => put(at`/mall/user/del/xx/${id}`)

export const blllList = (pageNum: number, paramUrl?: string) =>
  get<PageResult<PaymentBill>>('/mall/bill/list', { pageNum }, { paramUrl })
/**
 * The bill is wrapped in `data`, whereas `blllList` and `waitPay` hand out `PaymentBill` entries
 * directly. Code that shows a bill from either source has to unwrap this one first.
 */
export const getbillDetails = (billOrderId: BillOrderId) =>
  get<{ data: PaymentBill }>(at`/mall/bill/detail/${billOrderId}`)
/**
 * Lists the order lines of a single bill, so `billOrderId` is required and wrapped in `always`;
 * `keywords` searches within that bill.
 */
export const billOrderList = (pageNum: number, billOrderId: BillOrderId, keywords?: string) =>
  get<PageResult<BillOrderLine>>('/mall/bill/order/list', { pageNum, billOrderId: always(billOrderId), keywords })
export const orderTypeSelect = () => get<SelectOption<BillType>[]>('/mall/bill/order/type/select')
/** The user's unpaid bills. */
export const waitPay = () => get<PaymentBill[]>('/mall/bill/wait/pay')
/**
 * Sends only the bill's id and asks for `loading` without `toasting`, unlike most of the
 * money-moving calls in this module.
 */
export const billCancel = (form: { billOrderId: BillOrderId }) => post('/mall/bill/cancel', form, loading)

export const billTimeSelect = () => get<SelectOption[]>('/mall/bill/time/select')
/**
 * `memberId` comes last, after `paramUrl`, the reverse of `applyProfit`. For one member without
 * further filters, call `billWaterList(1, undefined, 7)`.
 */
export const billWaterList = (pageNum: number, paramUrl?: string, memberId?: number) =>
  get<PageResult<BillWaterGroup>>('/mall/bill/water/list', { pageNum, memberId }, { paramUrl })
/**
 * The period is given as `startTime` and `endTime`, while `billWaterColumn` takes a `paramUrl`. A
 * page that shows both charts for one period has to supply it in both forms.
 */
export const billWaterPie = (memberId?: number, startTime?: string, endTime?: string) =>
  get<ChartData<ChartSlice>>('/mall/bill/water/admin/group', { ...opening, memberId, startTime, endTime })
export const billWaterColumn = (paramUrl?: string, memberId?: number) =>
  get<ChartData>('/mall/bill/water/time/group', { ...opening, memberId }, { paramUrl })
/**
 * Returns totals per user, typed `UserBillTotal`, from the bill entries; withdrawals are read by
 * `getProfitData` instead.
 */
export const getProfit = (pageNum: number, paramUrl?: string) =>
  get<PageResult<UserBillTotal>>('/mall/bill/water/user/group', { pageNum }, { paramUrl })

/**
 * Without `billOrderId` the list is not tied to one bill. It is the last argument, so reaching it
 * means passing a `paramUrl` or undefined before it.
 */
export const refundDepositlist = (pageNum: number, paramUrl?: string, billOrderId?: BillOrderId) =>
  get<PageResult<BillRefund>>('/mall/bill/refund', { pageNum, billOrderId }, { paramUrl })
export const getRefundType = () => get<SelectOption[]>('/mall/bill/refund/type/select')
export const getRefundStatus = () => get<SelectOption[]>('/mall/bill/refund/select')
/** Answers, as `data`, the id of the bill that has to be paid for the refund. */
export const RefundbyDeposit = (form: { refundNo: string }) =>
  post<{ data: BillOrderId }>('/mall/bill/refund/byDeposit', form, { ...loading, ...toasting })
/**
 * Takes the same `refundNo` form as `RefundbyDeposit` but declares no result, so a caller gets no
 * bill id to go on with from here.
 */
export const payRefund = (form: { refundNo: string }) => post('/mall/pay/refund', form, { ...loading, ...toasting })
