import { AfterSaleStatus as Status } from '../../types/afterSales'
import type { MallOrderItem } from '../../types/orders'

const undecided = [Status.AFTERSALE_REVIEWING, Status.AFTERSALE_APPROVED, Status.AFTERSALE_APPEALING]

/** The buyer wants his money back, and may yet get it. */
export const inRefund = ({ refundStatus }: MallOrderItem) => undecided.includes(Number(refundStatus))
/** Whether there is something to be said about it: what was refunded before it left never reached its buyer. */
export const isReviewable = (item: MallOrderItem) => !!item.logisticsId && !inRefund(item)
