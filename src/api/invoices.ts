/** Invoices from both sides: buyers with their headers and applications, and those who issue them. */
import { at, get, loading, opening, post, put } from '../core/operation'
import type { BillOrderId } from '../types/bills'
import type {
  InvoiceableOrder,
  InvoiceApply,
  InvoiceApplyForm,
  InvoiceApplyRow,
  InvoiceDetail,
  InvoiceHeader,
  InvoiceHeaderForm,
  ReceivedInvoice,
  ReceiverInvoiceInfo,
  SupplyInvoice,
  SupplyInvoiceForm,
} from '../types/invoices'
import type { SelectOption } from '../types/options'
import type { PageResult } from '../types/request'
import type { RoleName } from '../types/user'

/** The user's headers, or the one `billId`. */
export const getBills = (billId?: number) => get<InvoiceHeader[]>('/mall/user/bills', { billId })
/**
 * Takes an `InvoiceHeaderForm`, not the `InvoiceHeader` that `getBills` returns, so an editor has
 * to convert a loaded header before saving it.
 */
export const userBillAdd = (header: InvoiceHeaderForm) => post('/mall/user/bill/add', header, loading)
/**
 * `billId` is the id of a header here, the one `getBills` filters by.
 */
export const delBill = (billId: number) => put(at`/mall/user/bill/del/${billId}`)

/**
 * Applies for orders, while `depositApplyBill` below applies for a payment bill through a path of
 * its own. Both use `put`, although they create something.
 */
export const applyBill = (form: InvoiceApplyForm) => put('/mall/order/apply/bill', form)
/**
 * The two ids mean different things: `billOrderId` is the payment bill to be invoiced, and
 * `billId` is a separate plain number.
 */
export const depositApplyBill = (form: { billOrderId: BillOrderId; billId: number }) =>
  put('/mall/deposit/apply/bill', form)
/**
 * `applyBillId` is part of the path and required; `role` is an optional query field.
 */
export const applyBillDetail = (applyBillId: number, role?: RoleName) =>
  get<InvoiceApply>(at`/mall/order/apply/bill/detail/${applyBillId}`, { role })
/** Puts the picture of the invoice on an application, which stands and comes to what was read. */
export const applyBillUpdate = (
  billId: number,
  form: { billContent: string } & Partial<Pick<InvoiceApply, 'billAmount' | 'billStatus'>>,
) => post(at`/mall/order/apply/bill/update/${billId}`, form)
/**
 * By its path this removes an application, so `billId` is the id that `applyBillUpdate` takes.
 * `delBill` also takes a number called `billId`, but there it is a header's; exchanging the two
 * compiles and targets the wrong record.
 */
export const applyBillDel = (billId: number) => put(at`/mall/order/apply/bill/del/${billId}`)
/**
 * `role`, `paramUrl` and `keywords` have the same order in `supplyBills` and `receiveBills`, so
 * the three lists can be called alike, though their row types differ.
 */
export const orderBillList = (pageNum: number, role?: RoleName, paramUrl?: string, keywords?: string) =>
  get<PageResult<InvoiceApplyRow>>('/mall/order/apply/bill/list', { pageNum, role, keywords }, { paramUrl })
export const billStatusSelect = (role?: RoleName) => get<SelectOption[]>('/mall/order/bill/status/select', { role })

/**
 * Sends the invoice as one form; `selectBillOrders` supplies the orders it can cover, so that list
 * should be read again after a successful call.
 */
export const billSupplyBill = (form: SupplyInvoiceForm) => post('/mall/bill/supply/bill', form)
export const supplyBills = (pageNum: number, role?: RoleName, paramUrl?: string, keywords?: string) =>
  get<PageResult<SupplyInvoice>>('/mall/bill/supply/bills', { pageNum, role, keywords }, { paramUrl })
/**
 * Options for the `supplyBills` list; `billStatusSelect` serves applications and reads another
 * path. Pass the same `role` as to the list so that both concern the same side.
 */
export const supplyBillStatusSelect = (role?: RoleName) =>
  get<SelectOption[]>('/mall/bill/supply/bills/status/select', { role })
/** 0 where an account has not said how its invoices are made out. */
export const receiverBillInfo = (receiverAdminId?: number, role?: RoleName) =>
  get<ReceiverInvoiceInfo | 0>('/mall/bill/receiver/admin/bill/info', { ...opening, receiverAdminId, role })
/** The orders that can still be invoiced to an account. */
export const selectBillOrders = (pageNum: number, receiverAdminId?: number, role?: RoleName) =>
  get<PageResult<InvoiceableOrder>>('/mall/bill/select/bill/orders', { pageNum, receiverAdminId, role })
/**
 * Pages through the orders of one existing invoice, whose id is in the path. The rows have the
 * same type as those of `selectBillOrders`, so one table can show both.
 */
export const billDetailOrders = (pageNum: number, billId: number, role?: RoleName) =>
  get<PageResult<InvoiceableOrder>>(at`/mall/bill/receive/bill/detail/orders/${billId}`, { pageNum, role })
export const receiveBills = (pageNum: number, role?: RoleName, paramUrl?: string, keywords?: string) =>
  get<PageResult<ReceivedInvoice>>('/mall/bill/receive/bills', { pageNum, role, keywords }, { paramUrl })
/**
 * Reads an invoice from the receiving side as `InvoiceDetail`; `applyBillDetail` also takes an
 * `applyBillId` but returns an `InvoiceApply` from the order side.
 */
export const receiverBillDetail = (applyBillId: number, role?: RoleName) =>
  get<InvoiceDetail>(at`/mall/bill/receive/bill/detail/${applyBillId}`, { role })
