import { AfterSaleStatus, type AfterSaleRow } from '../../types/afterSales'
import type { StateTone } from '../../types/options'

const tones: Record<number, StateTone> = { 0: 'wait', 1: 'going', 2: 'going', 3: 'done' }

/** How a goods order stands, by its status; what is cancelled or closed is over. */
export const orderTone = (status: number): StateTone => tones[status] ?? 'over'

const refundTones: Partial<Record<AfterSaleStatus, StateTone>> = {
  [AfterSaleStatus.AFTERSALE_REVIEWING]: 'wait',
  [AfterSaleStatus.AFTERSALE_APPROVED]: 'wait',
  [AfterSaleStatus.AFTERSALE_APPEALING]: 'wait',
  [AfterSaleStatus.AFTERSALE_DONE]: 'done',
}
/** How an application for a refund stands; one that was agreed to is done once the money is back. */
export const refundTone = ({ applyStatus, refundDue }: Pick<AfterSaleRow, 'applyStatus' | 'refundDue'>) =>
  refundDue ? 'going' : refundTones[applyStatus]
