/** 0 a person, 1 an enterprise. */
type InvoiceOrganization = 0 | 1
/** 1 a special VAT invoice, 2 an ordinary one. */
type InvoiceType = 1 | 2

export enum InvoiceStatus {
  INVOICE_WITHDRAWN = 0,
  INVOICE_ISSUED = 1,
  INVOICE_WAITING = 2,
}

/** The party an invoice is made out to. */
export interface InvoiceHeader {
  /** 0 when a header is added. */
  billId: number
  organization: InvoiceOrganization
  billType: InvoiceType
  billHeader: string
  /** The tax number of an enterprise. */
  billInfo: string
  billReceiverPhone: string
  billReceiverEmail: string
  /** 1 for the user's default. */
  defaultStatus: 0 | 1
}
/** A person has no tax number. */
export type InvoiceHeaderForm = Omit<InvoiceHeader, 'defaultStatus' | 'billInfo'> &
  Partial<Pick<InvoiceHeader, 'defaultStatus' | 'billInfo'>> & {
    /** What an invoice lists: "明细". */
    content?: string
  }

/** The orders that were chosen for an invoice. */
export interface OrderSelection {
  /** Separated by commas. */
  orderSns: string
  count: number
  /** With two decimals. */
  amount: string
  /** How many there are to choose from. */
  tatolList: number
}

export interface InvoiceApplyForm {
  orderId: number
  orderSn: string
  /** The id of the header. */
  billId: number
}

/** What the detail of an application and that of a supplied invoice have in common. */
export interface InvoiceDetail {
  billId: number
  billStatus: InvoiceStatus
  billHeader: string
  billType: InvoiceType
  billInfo: string
  billReceiverEmail: string
  /** The picture of the invoice; empty until it is issued. */
  billContent: string
  billAmount: number
  /** What went back after it was issued. */
  returnedAmount?: number
  productNames: string
  orderItemCounts: number
  createTime: string
}

interface InvoicedOrder {
  orderId: number
  billOrderId: number
  orderSn: string
  createTime: string
  userPhoto: string
  userName: string
}

/** A buyer's application for an invoice on an order. */
export interface InvoiceApply extends InvoiceDetail {
  updateTime: string
  orderInfo: InvoicedOrder
}

export interface InvoiceApplyRow {
  id: number
  /** The id of the application. */
  billId: number
  billStatus: InvoiceStatus
  billStatusCh: string
  billAmount: number
  returnedAmount?: number
  createTime: string
  updateTime: string
  orderInfo: InvoicedOrder & { productNames: string; itemCounts: number }
}

/** An invoice that the platform or a promoter issues to another account for a set of orders, as its receiver sees it. */
export interface ReceivedInvoice {
  billId: number
  providerName: string
  providerPhoto: string
  productNames: string
  orderItemCounts: number
  billAmount: number
  returnedAmount?: number
  createTime: string
}

/** The same as its issuer sees it, and accounts whose orders wait for one. */
export interface SupplyInvoice {
  billId: number
  billStatus: InvoiceStatus
  billStatusCh: string
  receiverAdminId: number
  receiverName: string
  receiverPhoto: string
  orderItemCounts: number
  billAmount: number
  returnedAmount?: number
  dataValues: { key: string; value: string }[]
  createTime: string
}

/** Issues an invoice for chosen orders, or replaces the picture of an issued one. */
export type SupplyInvoiceForm =
  | {
      billContent: string
      receiverAdminId: number
      /** Separated by commas; without them the invoice covers all that wait. */
      orderSns?: string
      role: string
      bankId: number
      /** Over what it is, as its issuer has read it. */
      billAmount?: number
    }
  | { billContent: string; billId: number; role: string }

/** How invoices to an account are made out. */
export interface ReceiverInvoiceInfo {
  bankId: number
  /** 1 a company's account. */
  bankType: number
  billHeader: string
  billInfo: string
  billType: InvoiceType
  billReceiverEmail?: string
  /** For who issues them: what waits to be invoiced to the account. */
  billAmount?: number
  /** Issued, once nothing waits any more. */
  billStatus?: InvoiceStatus
}

export interface InvoiceableOrder {
  id: number
  orderSn: string
  productNames: string
  orderItemCounts: number
  billAmount: number
  createTime: string
}
