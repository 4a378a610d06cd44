/** Applications of members to get their earnings, and the steps by which administrators pay them out. */
import { PayoutStatus } from '../../src/types/finance'
import { SignStatus } from '../../src/types/onboarding'
import { VerifyStatus } from '../../src/types/options'
import { now } from '../clock'
import { timeText, yuan } from '../format'
import { Refused, checkRead, movedOn } from '../refused'
import type { Audited } from './audits'
import { sumOf, type Entry, type Place } from './ledger'
import type { Member } from './people'
import type { AccountData } from './qualifications'
import type { World } from './parts'
import { inAudit } from './shelves'

/** In per cent: what a withdrawal costs. */
export const feeRate = 6

const { VERIFY_PENDING, VERIFY_PASSED, VERIFY_FAILED } = VerifyStatus
const { PAYOUT_SETTLED, PAYOUT_WAITING, PAYOUT_FAILED } = PayoutStatus

export interface Withdrawal {
  id: number
  member: Member
  /** The account paid to, as it was then. */
  account: Audited & AccountData
  /** Both in cents. */
  amount: number
  settlement: number
  entries: Entry[]
  time: Date
  payStatus: PayoutStatus
  verifyStatus: VerifyStatus
  /** The payout channel's last answer. */
  response?: string
}

interface Step {
  from: [payStatus: PayoutStatus, verifyStatus: VerifyStatus]
  to: [payStatus: PayoutStatus, verifyStatus: VerifyStatus]
  /** Where the money is after this step. */
  place?: Place
}
const steps = {
  settle: { from: [PAYOUT_WAITING, VERIFY_PENDING], to: [PAYOUT_SETTLED, VERIFY_PENDING] },
  fail: { from: [PAYOUT_WAITING, VERIFY_PENDING], to: [PAYOUT_FAILED, VERIFY_FAILED], place: 'open' },
  confirm: { from: [PAYOUT_SETTLED, VERIFY_PENDING], to: [PAYOUT_SETTLED, VERIFY_PASSED], place: 'paid' },
  /** A refund needs the money. */
  recall: { from: [PAYOUT_WAITING, VERIFY_PENDING], to: [PAYOUT_WAITING, VERIFY_FAILED], place: 'open' },
} satisfies Record<string, Step>

export function createWithdrawals({ ids, ledger, notices, qualifications: { payoutAccounts, identityOf } }: World) {
  /** Newest first. */
  const all: Withdrawal[] = []

  const isAt = ({ payStatus, verifyStatus }: Withdrawal, [pay, verify]: Step['from']) =>
    payStatus === pay && verifyStatus === verify
  function take(name: keyof typeof steps, withdrawal: Withdrawal) {
    const { from, to, place }: Step = steps[name]
    if (!isAt(withdrawal, from)) throw movedOn('该申请已处理，请刷新后查看', withdrawal.payStatus)
    ;[withdrawal.payStatus, withdrawal.verifyStatus] = to
    if (place) for (const entry of withdrawal.entries) entry.place = place
  }

  const isUnsettled = (withdrawal: Withdrawal) => isAt(withdrawal, steps.settle.from)
  /** It has yet to reach the member, or to come back. */
  const isUnderWay = ({ verifyStatus }: Withdrawal) => verifyStatus === VERIFY_PENDING

  return {
    all,
    /** Applies for all that the member can withdraw, if it comes to what he has read, in cents. */
    apply(member: Member, bankId: unknown, read?: number) {
      const account = payoutAccounts(member.id).find(({ id }) => id === Number(bankId))
      const audited = { 实名信息: inAudit(identityOf(member.id)), 结算账户: account }
      const waits = (record?: Audited) => record?.verifyStatus === VERIFY_PENDING
      const missing = [
        !member.realIdentify && !waits(audited.实名信息) && 'REAL',
        !waits(account) && account?.verifyStatus !== VERIFY_PASSED && 'BANK',
        member.signStatus !== SignStatus.SIGN_DONE && 'LABOR',
      ].flatMap(key => (key ? { key } : []))
      if (!account || missing.length) throw new Refused('请先完善提现资料', 500, missing)
      const [waiting] = Object.entries(audited).flatMap(([name, record]) => (waits(record) ? name : []))
      if (waiting) throw new Refused(`${waiting}正在审核，通过后就能提现`)
      const entries = ledger.in('open', member)
      const amount = sumOf(entries)
      if (amount <= 0) throw new Refused('暂无可提现收益')
      checkRead(read, amount, '可提现收益已有变化，请刷新后查看')

      for (const entry of entries) entry.place = 'applied'
      const withdrawal: Withdrawal = {
        id: ids.next(),
        member,
        account: { ...account },
        amount,
        settlement: amount - Math.round((amount * feeRate) / 100),
        entries,
        time: now(),
        payStatus: PAYOUT_WAITING,
        verifyStatus: VERIFY_PENDING,
      }
      all.unshift(withdrawal)
      return withdrawal
    },
    /** Hands the payment to the payout channel, which pays to no account but the one that was audited. */
    settle(withdrawal: Withdrawal) {
      const account = payoutAccounts(withdrawal.member.id).find(({ id }) => id === withdrawal.account.id)
      const isSame = account?.verifyStatus === VERIFY_PASSED && account.bankNo === withdrawal.account.bankNo
      take(isSame ? 'settle' : 'fail', withdrawal)
      withdrawal.response = isSame ? '付款成功' : '付款失败：收款账户已变更或失效，款项已退回'
      return isSame
    },
    confirm: (withdrawal: Withdrawal) => take('confirm', withdrawal),
    isUnsettled,
    isUnderWay,
    /** Gives back, newest first, what is still to be settled, until the member has what he owes for refunds. */
    recall(member: Member) {
      for (const withdrawal of all.filter(one => one.member === member && isUnsettled(one))) {
        if (!ledger.isShort(member)) return
        take('recall', withdrawal)
        const rest = sumOf(ledger.in('open', member))
        withdrawal.response = '提现已撤回：有订单退款，需先退还买家'
        const content = `您${timeText(withdrawal.time)}申请的￥${yuan(withdrawal.amount)}提现已撤回：有订单退款，需先退还买家。`
        notices.tell({
          memberId: member.id,
          messageType: 'info',
          content: rest > 0 ? `${content}余下的￥${yuan(rest)}可重新申请提现。` : content,
        })
      }
    },
  }
}
export type Withdrawals = ReturnType<typeof createWithdrawals>
