/** Refund slips: of each refund that was agreed to, whether the money has gone back, and who still has to give it. */
import type { BillRefund } from '../../src/types/finance'
import { now } from '../clock'
import { Refused, found, movedOn } from '../refused'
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
}
type State = Exclude<BillRefund['refundStatus'], ''>

/** Who pays what the seller can't give back out of his earnings; in cents. */
interface Cover {
  ofDeposit: number
  /** By the platform, to which the seller goes on owing it. */
  advance: number
}
const nothing: Cover = { ofDeposit: 0, advance: 0 }
const sumOfCover = ({ ofDeposit, advance }: Cover) => ofDeposit + advance

export interface Slip extends Refunded {
  refundNo: string
  time: Date
  /** How the money has reached the buyer: as it came, or out of the seller's deposit. */
  end?: Extract<State, 'SUCCESS' | 'DEPOSIT'>
  /** How it stands for everybody. */
  readonly status: State
  /** What has to be paid before the money can go back, or was. */
  readonly cover: Cover
  /** The bill by which an administrator has that paid. */
  bill?: Bill
  /** What was paid by it. */
  paid?: Cover
}

export function createRefunds({ ids, people, bills, deposits, ledger, withdrawals }: World) {
  /** Newest first. */
  const all: Slip[] = []

  /** What the seller had withdrawn of it, or could. */
  const ofSeller = ({ seller, shares }: Refunded) =>
    shares.filter(({ isOut, member, role }) => isOut && member.id === seller?.memberId && role === seller.role)
  const isWaiting = ({ end, paid }: Slip) => !end && !paid

  /** What refunds that wait are still to get from a seller: it stands among his earnings as a debt already. */
  const awaited = ({ id }: Member) =>
    sum(
      all.filter(slip => slip.seller?.memberId === id && isWaiting(slip)),
      slip => sumOf(ofSeller(slip)),
    )

  /** What a refund needs beyond the earnings that are posted out to its seller, and that no other refund has got. */
  function coverFor(slip: Slip): Cover {
    const share = sumOf(ofSeller(slip))
    if (!share) return nothing
    const seller = people.byId(slip.seller!.memberId)
    const there = Math.max(0, awaited(seller) - ledger.owed(seller))
    const owed = Math.max(0, share - there)
    const ofDeposit = Math.min(owed, Math.max(0, deposits.balance(seller)))
    return { ofDeposit, advance: owed - ofDeposit }
  }
  const owed = (slip: Slip) => (slip.paid ? 0 : sumOfCover(slip.cover))

  function openBill(slip: Slip) {
    return bills.open({
      memberId: people.platform().id,
      amount: () => sumOfCover(slip.cover),
      title: () => `退款单${slip.refundNo}`,
      type: 'R',
      isAsked: () => owed(slip) > 0,
      onPaid() {
        const { cover, refundNo } = slip
        const { memberId, role } = slip.seller!
        slip.paid = cover
        // His earnings don't have to bear what comes out of his deposit; the rest he goes on owing.
        ledger.forgive(ofSeller(slip), cover.ofDeposit)
        deposits.deduct(people.byId(memberId), role, cover.ofDeposit, refundNo)
        if (!cover.advance) slip.end = 'DEPOSIT'
      },
    })
  }

  /** What has reached the buyer again of a bill, in cents. */
  const returned = (id: number) =>
    sum(
      all.filter(slip => slip.billOrderId === id && slip.end),
      ({ amount }) => amount,
    )

  const find = (refundNo: unknown) => all.find(slip => slip.refundNo === String(refundNo))

  return {
    all,
    find,
    byNo: (refundNo: unknown) => found(find(refundNo), '退款单'),
    /** Whether a refund was agreed to, and its money has not reached the buyer yet. */
    isDue: (applyId: number) => all.some(slip => slip.applyId === applyId && !slip.end),
    /** What an application gives back, in cents. */
    amountOf: (id: number) =>
      sum(
        all.filter(({ applyId }) => applyId === id),
        ({ amount }) => amount,
      ),
    /** A member gets one point for each yuan that he has paid and not got back. */
    points: (member: Member) =>
      sum(bills.paidBy(member), ({ billOrderId, amount }) => Math.floor((amount - returned(billOrderId)) / 100)),

    /** Sends the money back if it is there; else an administrator has what is missing paid. */
    file(given: Refunded) {
      for (const { member, isOut } of given.shares) if (isOut) withdrawals.recall(member)
      const slip: Slip = {
        ...given,
        refundNo: `T${String(ids.next()).padStart(10, '0')}`,
        time: now(),
        get status() {
          return slip.end ?? (slip.cover.advance ? 'WAIT' : 'FAIL')
        },
        get cover() {
          return slip.paid ?? (slip.end ? nothing : coverFor(slip))
        },
      }
      all.unshift(slip)
      if (owed(slip)) slip.bill = openBill(slip)
      else slip.end = 'SUCCESS'
      return slip
    },
    /** Tries once more to send the money back. */
    retry(slip: Slip) {
      if (slip.end) throw movedOn('该退款已完成，不能重复操作', slip.status)
      if (owed(slip))
        throw new Refused(slip.cover.advance ? '请先支付关联的保证金账单' : '商家可提现余额不足，可使用保证金退款')
      slip.end = 'SUCCESS'
      bills.lapse(slip.bill!)
    },
    /** The one bill that has to be paid for the refund, however often it is asked for. */
    billFor(slip: Slip) {
      if (slip.end) throw movedOn('该退款已完成，不能重复操作', slip.status)
      if (!owed(slip)) throw new Refused('退款资金已到位，请重试退款')
      return slip.bill!
    },
  }
}
export type Refunds = ReturnType<typeof createRefunds>
