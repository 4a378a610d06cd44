/** How an application to withdraw earnings stands, and what an administrator does with it next. */
import { profitAuditSure, rezoPay } from '../../api/finance'
import type { Reply } from '../../core/request'
import { payoutWord, type PayoutWord, type ProfitApply, type ProfitApplyKey } from '../../types/finance'
import type { StateTone } from '../../types/options'

interface PayoutState {
  tone: StateTone
  next?: {
    action: string
    question: string
    call: (key: ProfitApplyKey) => Promise<Reply<number>>
    /** Nothing is left to do afterwards, and no money moves by it: who is paid may say so himself. */
    isLast?: boolean
  }
}

const states: Record<PayoutWord, PayoutState> = {
  付款失败: { tone: 'over' },
  已撤回: { tone: 'over' },
  待结算: { tone: 'wait', next: { action: '结算', question: '是否确认结算?', call: rezoPay } },
  待确认转账: {
    tone: 'going',
    next: { action: '确认已转账', question: '是否确认已转账?', call: profitAuditSure, isLast: true },
  },
  已转账: { tone: 'done' },
}
export const payoutState = (apply: ProfitApply) => states[payoutWord(apply)]
