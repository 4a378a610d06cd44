/** The one place where money changes hands: whatever is paid is paid as a bill. */
import type { BillOrderLine, BillStatus, BillType, PaymentBill } from '../../src/types/bills'
import { expectRead } from '../amounts'
import { now } from '../clock'
import { timeText, yuan } from '../format'
import { Refused, found } from '../refused'
import type { Member } from './people'
import type { World } from './parts'

export const billTypeNames: Record<BillType, string> = {
  D: '商品订单',
  S: '服务订单',
  V: '会员开通',
  F: '费用缴纳',
  R: '退款垫付',
}
export const billStatusNames: Record<BillStatus['status'], string> = {
  wait: '待支付',
  paid: '支付成功',
  cancelled: '已取消',
}

interface OpenBill {
  /** Who pays; what the platform owes any of its administrators can. */
  memberId: number
  /** In cents. It is asked each time, as is the title: what is paid for can become less. */
  amount: () => number
  /** What is paid, in words for the payer. */
  title: () => string
  type: BillType
  /** The orders that it pays for line by line, read when somebody looks at the bill. */
  lines?: () => BillOrderLine[]
  /** Whether it is asked for now; while it isn't, it counts as cancelled. */
  isAsked?: () => boolean
  onPaid?: (bill: Bill) => void
  onCancelled?: (bill: Bill) => void
}

export interface Bill extends Omit<OpenBill, 'amount' | 'title'> {
  billOrderId: number
  readonly amount: number
  readonly title: string
  /** What was done with it. */
  state: BillStatus['status']
  /** How it stands for everybody. */
  readonly status: BillStatus['status']
  createTime: Date
  payTime?: Date
  /** Why it has lapsed, as its payer reads it. */
  reason?: string
}

/** How a bill stands, in words for who would pay it. */
export const billWords = ({ status, reason }: Bill) => reason ?? billStatusNames[status]

/** A bill is its payer's own affair, unless an administrator pays it for the platform. */
const isPrivate = ({ type }: Bill) => type !== 'R'
const isOwn = (bill: Bill, { id }: Member) => isPrivate(bill) && bill.memberId === id

/** Whether an amount in cents can stand on a bill. */
export const isPayable = (amount: number) => Number.isSafeInteger(amount) && amount >= 0

export function createBills({ ids, people }: World) {
  const bills = new Map<number, Bill>()
  /** Newest first. */
  const all = () => [...bills.values()].sort((one, other) => +other.createTime - +one.createTime)

  function open(given: OpenBill): Bill {
    if (!isPayable(given.amount())) throw new Refused('支付金额不正确')
    const bill: Bill = {
      ...given,
      billOrderId: ids.next(),
      get amount() {
        return given.amount()
      },
      get title() {
        return given.title()
      },
      state: 'wait',
      get status() {
        return bill.state === 'wait' && given.isAsked?.() === false ? 'cancelled' : bill.state
      },
      createTime: now(),
    }
    bills.set(bill.billOrderId, bill)
    return bill
  }

  const isPayer = (bill: Bill, member: Member) =>
    isPrivate(bill) ? bill.memberId === member.id : member.roles.includes('admin')
  /** A waiting bill that this member pays; nobody else can pay or cancel it. */
  function waiting(billOrderId: number, member: Member) {
    const bill = bills.get(billOrderId)
    if (!bill || !isPayer(bill, member)) throw new Refused('账单不存在')
    if (bill.status !== 'wait') throw new Refused(bill.reason ?? `账单${billStatusNames[bill.status]}，不能重复操作`)
    return bill
  }

  return {
    open,
    find: (billOrderId: number) => bills.get(billOrderId),
    byId: (billOrderId: number) => found(bills.get(billOrderId), '账单'),
    all,
    /** What a member has still to pay, newest first. */
    waitingFor: (member: Member) => all().filter(bill => isOwn(bill, member) && bill.status === 'wait'),
    paidBy: (member: Member) => all().filter(bill => isOwn(bill, member) && bill.status === 'paid'),
    /** Pays a bill, if it comes to what the payer has read. */
    pay(billOrderId: number, payer: Member, read?: number) {
      const bill = waiting(billOrderId, payer)
      expectRead(read, bill.amount, '请确认新的金额')
      Object.assign(bill, { state: 'paid', payTime: now(), memberId: payer.id })
      bill.onPaid?.(bill)
      return bill
    },
    cancel(billOrderId: number, owner: Member) {
      const bill = waiting(billOrderId, owner)
      if (bill.type === 'F' || bill.type === 'R') throw new Refused('该账单只能支付，不能取消')
      bill.state = 'cancelled'
      bill.onCancelled?.(bill)
      return bill
    },
    /** Cancels a bill that still waits, when what it was for is gone. */
    lapse(bill: Bill, reason?: string) {
      if (bill.state === 'wait') Object.assign(bill, { state: 'cancelled', reason })
    },
    /** The bill as a list shows it. */
    row({ billOrderId, type, amount, createTime, memberId }: Bill): PaymentBill {
      const { icon, nickname } = people.byId(memberId)
      return {
        billOrderId,
        billType: type,
        billTypeCh: billTypeNames[type],
        totalAmount: yuan(amount),
        timeCh: timeText(createTime),
        user: { userPhoto: icon, userName: nickname, memberId },
      }
    },
  }
}
export type Bills = ReturnType<typeof createBills>
