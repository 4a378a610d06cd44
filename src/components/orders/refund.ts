import type { MallOrderItem } from '../../types/orders'
import { isUndecided } from './states'

/** The buyer wants his money back, and may yet get it. */
export const inRefund = ({ refundStatus }: MallOrderItem) => isUndecided(refundStatus)
/** Whether there is something to be said about it: what was refunded before it left never reached its buyer. */
export const isReviewable = (item: MallOrderItem) => !!item.logisticsId && !inRefund(item)
