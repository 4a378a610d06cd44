import { AfterSaleStatus } from '../../types/afterSales'
import type { MallOrderItem } from '../../types/orders'
import { isUndecided } from './states'

/** The buyer wants his money back, and may yet get it. */
export const inRefund = ({ refundStatus }: MallOrderItem) => isUndecided(refundStatus)
/** Whether there is something to be said about it: what was refunded before it left never reached its buyer. */
export const isReviewable = (item: MallOrderItem) => !!item.logisticsId && !inRefund(item)
/** What follows from agreeing to a return: it is paid once the goods are back, or when somebody decides so before. */
export const returnQuestion = (status?: AfterSaleStatus) =>
  status === AfterSaleStatus.AFTERSALE_APPROVED
    ? '买家还没有寄回商品，确认直接退款?'
    : '确认同意退货? 买家寄回商品后再退款'
