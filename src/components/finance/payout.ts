/** How an application to withdraw earnings stands, and what an administrator does with it next. */
import { profitAuditSure, rezoPay } from '../../api/finance'
import type { Reply } from '../../core/request'
import type { ProfitApply, ProfitApplyKey } from '../../types/finance'
import { VerifyStatus, verifyWords, type StateTone } from '../../types/options'

interface PayoutState {
  is: (apply: ProfitApply) => boolean
  mark: string
  tone: StateTone
  next?: {
    action: string
    question: string
    call: (key: ProfitApplyKey) => Promise<Reply<number>>
    /** Nothing is left to do afterwards. */
    isLast?: boolean
  }
}

/** The first that fits holds. */
const states: PayoutState[] = [
  { is: ({ payStatus }) => payStatus !== 1 && payStatus !== 2, mark: '付款失败', tone: 'over' },
  {
    is: ({ verifyStatus }) => verifyStatus === VerifyStatus.VERIFY_FAILED,
    mark: verifyWords[VerifyStatus.VERIFY_FAILED],
    tone: 'over',
  },
  {
    is: ({ payStatus }) => payStatus === 2,
    mark: '待结算',
    tone: 'wait',
    next: { action: '结算', question: '是否确认结算?', call: rezoPay },
  },
  {
    is: ({ verifyStatus }) => verifyStatus !== VerifyStatus.VERIFY_PASSED,
    mark: '待确认转账',
    tone: 'going',
    next: { action: '确认已转账', question: '是否确认已转账?', call: profitAuditSure, isLast: true },
  },
  { is: () => true, mark: '已转账', tone: 'done' },
]
export const payoutState = (apply: ProfitApply) => states.find(({ is }) => is(apply))!
