/** Refund slips: of each refund that was agreed to, whether the money has gone back, and who still has to give it. */
import type { BillRefund } from '../../src/types/finance'
import { now } from '../clock'
import { Refused, movedOn } from '../refused'
import { sum } from '../sums'
import type { Bill } from './bills'
import { sumOf, type Share } from './ledger'
import type { World } from './parts'
import type { Member } from './people'
import type { Owned } from './roles'

interface Refunded {
  /** The application behind it. */
  applyId: number
  /** The bill by which the money had come. */
  billOrderId: number
  memberId: number
  /** In cents. */
  amount: number
  /** Among whom the money had been shared out. */
  shares: Share[]
  /** Who sold; nobody, as long as no workman has the order. */
  seller?: Owned
  /** The platform advances the money: the seller of a service has agreed to it himself, or the account is closed. */
  isAdvanced?: boolean
}

export interface Slip extends Refunded {
  refundNo: string
  status: Exclude<BillRefund['refundStatus'], ''>
  /** In cents: what the seller has withdrawn of it and can't give back out of his earnings. */
  owed: number
  time: Date
  /** A retry has shown that his earnings don't suffice. */
  needsDeposit?: boolean
  /** The bill by which the platform pays what is owed. */
  bill?: Bill
}

const hasEnded = ({ status }: Slip) => status === 'SUCCESS' || status === 'DEPOSIT'

export function createRefunds({ ids, people, bills, deposits, ledger }: World) {
  /** Newest first. */
  const all: Slip[] = []

  const isOfSeller = ({ seller }: Refunded, { member, role }: Share) =>
    member.id === seller?.memberId && role === seller.role
  /** Whether the seller can't withdraw anything because of what he has to give back. */
  const isInDebt = ({ seller }: Refunded) => !!seller && sumOf(ledger.in('open', people.byId(seller.memberId))) < 0

  function advance(slip: Slip, onPaid?: () => void) {
    const platform = people.platform()
    const title = () => `退款单${slip.refundNo}`
    return bills.open({ memberId: platform.id, amount: () => slip.owed, title, type: 'R', onPaid })
  }

  /** Takes what is owed out of the seller's deposit, so that his earnings don't have to bear it too. */
  function takeDeposit(slip: Slip) {
    const { memberId, role } = slip.seller!
    slip.status = 'DEPOSIT'
    deposits.deduct(people.byId(memberId), role, slip.owed, slip.refundNo)
    ledger.forgive(slip.shares.filter(share => share.isOut && isOfSeller(slip, share)))
  }
  /** What other refunds are about to take out of the same deposit. */
  const reserved = ({ seller }: Slip) =>
    all
      .filter(slip => slip.seller?.memberId === seller!.memberId)
      .filter(({ status, bill }) => status === 'FAIL' && bill?.status === 'wait')
      .reduce((sum, { owed }) => sum + owed, 0)

  /** What has reached the buyer again of a bill, in cents. */
  const returned = (id: number) =>
    sum(
      all.filter(slip => slip.billOrderId === id && hasEnded(slip)),
      ({ amount }) => amount,
    )

  return {
    all,
    byNo: (refundNo: unknown) => all.find(slip => slip.refundNo === String(refundNo)),
    /** Whether a refund was agreed to, and its money has not reached the buyer yet. */
    isDue: (applyId: number) => all.some(slip => slip.applyId === applyId && !hasEnded(slip)),
    /** What an application gives back, in cents. */
    amountOf: (id: number) =>
      sum(
        all.filter(({ applyId }) => applyId === id),
        ({ amount }) => amount,
      ),
    /** A member gets one point for each yuan that he has paid and not got back. */
    points: (member: Member) =>
      sum(bills.paidBy(member), ({ billOrderId, amount }) => Math.floor((amount - returned(billOrderId)) / 100)),

    file(given: Refunded) {
      const isAdvanced = given.isAdvanced || (!!given.seller && people.hasLeft(given.seller.memberId))
      const isOut = given.shares.filter(share => share.isOut && isOfSeller(given, share))
      const isStuck = isOut.length > 0 && isInDebt(given)
      const slip: Slip = {
        ...given,
        isAdvanced,
        refundNo: `T${String(ids.next()).padStart(10, '0')}`,
        status: !isStuck ? 'SUCCESS' : isAdvanced ? 'WAIT' : 'FAIL',
        owed: isStuck ? sumOf(isOut) : 0,
        time: now(),
      }
      if (slip.status === 'WAIT') slip.bill = advance(slip)
      all.unshift(slip)
      return slip
    },
    /** Tries once more to send the money back. */
    retry(slip: Slip) {
      if (hasEnded(slip)) throw movedOn('该退款已完成，不能重复操作', slip.status)
      if (slip.status === 'WAIT' && slip.bill?.status !== 'paid') throw new Refused('请先支付关联的保证金账单')
      if (slip.status === 'FAIL' && isInDebt(slip)) {
        slip.needsDeposit = true
        throw new Refused('商家可提现余额不足，可使用保证金退款')
      }
      slip.status = 'SUCCESS'
      if (slip.bill) bills.lapse(slip.bill)
    },
    /** The one bill that has to be paid for the refund, however often it is asked for. */
    billFor(slip: Slip) {
      if (hasEnded(slip)) throw movedOn('该退款已完成，不能重复操作', slip.status)
      if (!slip.bill) {
        const balance = deposits.balance(people.byId(slip.seller!.memberId)) - reserved(slip)
        if (balance < slip.owed) throw new Refused('商家保证金余额不足，不能用于退款')
        slip.bill = advance(slip, () => takeDeposit(slip))
      }
      return slip.bill
    },
  }
}
export type Refunds = ReturnType<typeof createRefunds>
