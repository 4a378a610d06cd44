/**
 * What a bill pays for: a goods order, a service order, a membership, a fee or deposit, or a refund whose money the platform
 * has to advance.
 */
export type BillType = 'D' | 'S' | 'V' | 'F' | 'R'

/** The name of a bill, which only the server reads: in an address and in a message it is text. */
export type BillOrderId = number | string

/** The unit of payment: whatever a user pays is gathered into one bill, named by its `billOrderId`. */
export interface PaymentBill {
  billOrderId: number
  billType: BillType
  billTypeCh: string
  /** In yuan. */
  totalAmount: string
  timeCh: string
  /** The payer. */
  user?: { userPhoto: string; userName: string; memberId: number }
  /** JSON text of labelled values {`key`, `value`}; only the detail carries it. */
  dataValues?: string
  /** Who shares the money; only the detail carries it. */
  billItems?: BillSplitItem[]
}

/** One payee's share of a bill. */
export interface BillSplitItem {
  userPhoto: string
  userName: string
  /** The payee's merchant number. */
  merNo: string
  userTypeCh: string
  profit: string
}

/** A goods or service order that a bill pays for. */
export interface BillOrderLine {
  orderId: number
  billOrderId: number
  productPic: string
  productName: string
  /** JSON text of a list of {`key`, `value`}. */
  productAttr?: string
  payAmount: string
  productQuantity: number
}

export interface BillStatus {
  billOrderId: number
  status: 'wait' | 'paid' | 'cancelled'
  statusCh: string
  /** In yuan: less than was ordered where one of several shops can't sell any more. */
  totalAmount?: string
}
