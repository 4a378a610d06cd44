/** How a refund slip stands: passed, waiting or failed, each with its sign. */
import type { BillRefund } from '../../types/finance'

type Status = BillRefund['refundStatus']

/**
 * DEPOSIT counts as ended just like SUCCESS, although `signs` shows it with the red sign of a
 * failure.
 */
export const hasEnded = ({ refundStatus }: BillRefund) => refundStatus === 'SUCCESS' || refundStatus === 'DEPOSIT'

interface RefundSign {
  name: string
  color: string
  text: string
}
const failed = { name: 'clear', color: 'var(--red)', text: '退款失败' }
/**
 * Partial, because a status without an entry falls back to `failed` in `refundSign`: a new one
 * reads 退款失败 until it is added here.
 */
const signs: Partial<Record<Status, RefundSign>> = {
  SUCCESS: { name: 'checked', color: 'var(--green)', text: '已退款' },
  WAIT: { name: 'clock', color: 'var(--text-3)', text: '等待退款' },
  DEPOSIT: { ...failed, text: '保证金退款' },
}
export const refundSign = ({ refundStatus }: BillRefund) => signs[refundStatus] ?? failed
