/** What the states of goods orders and of refunds mean for the screens; their words stand in `types/`. */
import { AfterSaleStatus, type AfterSaleRow } from '../../types/afterSales'
import type { StateTone } from '../../types/options'
import { MallOrderStatus } from '../../types/orders'

const tones: Record<MallOrderStatus, StateTone> = {
  [MallOrderStatus.ORDER_UNPAID]: 'wait',
  [MallOrderStatus.ORDER_PAID]: 'going',
  [MallOrderStatus.ORDER_SHIPPED]: 'going',
  [MallOrderStatus.ORDER_DONE]: 'done',
  [MallOrderStatus.ORDER_CLOSED]: 'over',
}
export const orderTone = (status: MallOrderStatus) => tones[status] ?? 'over'
/** Its buyer has paid, and the goods are on their way or his. */
export const isBought = ({ status }: { status: MallOrderStatus }) => ['going', 'done'].includes(orderTone(status))

/** For those who send or have recommended the goods, what is paid stands out. */
export const saleColours: Record<MallOrderStatus, string> = {
  [MallOrderStatus.ORDER_UNPAID]: '#999999',
  [MallOrderStatus.ORDER_PAID]: '#E03E36',
  [MallOrderStatus.ORDER_SHIPPED]: '#e09636',
  [MallOrderStatus.ORDER_DONE]: '#22bb69',
  [MallOrderStatus.ORDER_CLOSED]: 'var(--text)',
}

/** An application waits until it is decided whether the money goes back. */
const refundTones: Record<AfterSaleStatus, StateTone> = {
  [AfterSaleStatus.AFTERSALE_REVIEWING]: 'wait',
  [AfterSaleStatus.AFTERSALE_APPROVED]: 'wait',
  [AfterSaleStatus.AFTERSALE_DONE]: 'done',
  [AfterSaleStatus.AFTERSALE_REFUSED]: 'over',
  [AfterSaleStatus.AFTERSALE_APPEALING]: 'wait',
  [AfterSaleStatus.AFTERSALE_APPEAL_DONE]: 'over',
}
export const isUndecided = (status?: AfterSaleStatus) => !!status && refundTones[status] === 'wait'
/** How an application for a refund stands; one that was agreed to is done once the money is back. */
export const refundTone = ({ applyStatus, refundDue }: Pick<AfterSaleRow, 'applyStatus' | 'refundDue'>) =>
  refundDue ? 'going' : refundTones[applyStatus]
