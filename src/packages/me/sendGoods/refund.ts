import { AfterSaleStatus as Status } from '../../../types/afterSales'
import type { WaitingItem } from '../../../types/orders'

const undecided = [Status.AFTERSALE_REVIEWING, Status.AFTERSALE_APPROVED, Status.AFTERSALE_APPEALING]

/** The buyer wants his money back, and may yet get it. */
export const inRefund = ({ refundStatus }: WaitingItem) => undecided.includes(Number(refundStatus))
