/** Fees that role holders are charged, and the deposits that they keep with the platform. */
import { DepositKind, type DepositFeeForm, type DepositTopUp } from '../../src/types/finance'
import { VerifyStatus } from '../../src/types/options'
import { roleTable, type RoleName } from '../../src/types/user'
import { now } from '../clock'
import { typedAmount } from '../amounts'
import { yuan } from '../format'
import { Refused, found, movedOn } from '../refused'
import { sum } from '../sums'
import { isPassed, type Audited } from './audits'
import { createShelf, type Shelf } from './shelves'
import type { Bill } from './bills'
import type { World } from './parts'
import type { Member } from './people'
import { heldRole, isForPlatform, isWorking, namedPersona } from './roles'

export const feeTypes = [
  /** It adds to a balance, and is due only while its role is held. */
  { name: '保证金', isDeposit: true },
  ...['平台服务费', '云仓服务费', '培训费', '违约金'].map(name => ({ name, isDeposit: false })),
]
export const movementKinds: Record<number, string> = {
  [DepositKind.DEPOSIT_ONLINE]: '在线缴纳',
  [DepositKind.DEPOSIT_REFUND]: '售后退款扣除',
  [DepositKind.DEPOSIT_OFFLINE]: '线下充值',
}

export interface Fee {
  /** The charged member's id in the charged role. */
  adminId: number
  memberId: number
  role: RoleName
  type: (typeof feeTypes)[number]
  /** The administrator who has charged it; where nobody knows him, the platform has. */
  chargedBy?: number
  comment: string
  bill: Bill
}

interface MovementData {
  role: RoleName
  feeUsed: DepositKind
  /** In cents; what leaves the deposit is below 0. */
  amount: number
  /** The refund for which it was taken. */
  refundNo?: string
  /** The report of a bank transfer, and what its owner owed when he made it, in cents. */
  transfer?: Pick<DepositTopUp, 'waterNo' | 'time' | 'proofPic'> & { owed: number }
}
export type Movement = Audited & MovementData

export function createDeposits({ ids, people, bills, desks, notices, ledger }: World) {
  const fees: Fee[] = []
  const shelf: Shelf<MovementData> = createShelf(ids, desks, notices, {
    type: 'DEPOSIT_MANUAL',
    name: '保证金充值',
    notice: 'DEPOSIT_MANUAL',
    role: ({ role }) => role,
    /** An administrator's own transfer has to be found in the bank like anybody's. */
    waits: () => true,
    url: ({ id, feeUsed }) => `/packages/me/depositInfoDetails/depositInfoDetails?id=${id}&feeUsed=${feeUsed}`,
    title: ({ amount }) => yuan(amount),
    onChange: record => isPassed(record) && payDebt(record),
    isReplaced: ({ id, memberId, role }) =>
      shelf.records.some(
        other => other.transfer && other.memberId === memberId && other.role === role && other.id > id,
      ),
    values: ({ amount, transfer }) => [
      { key: '金额', value: yuan(amount) },
      { key: '流水号', value: transfer?.waterNo ?? '' },
      { key: '转账日期', value: transfer?.time ?? '' },
      { key: '图片', value: transfer?.proofPic ?? '' },
    ],
  })

  function move(memberId: number, data: MovementData) {
    const state = { verifyStatus: VerifyStatus.VERIFY_PASSED, rejectDescribe: '', createTime: now() }
    const movement = { id: ids.next(), memberId, ...state, ...data }
    shelf.records.unshift(movement)
    return movement
  }
  /** In cents; what a role has brought in stays when it ends. */
  const balance = ({ id }: Pick<Member, 'id'>, role?: RoleName) =>
    sum(
      shelf.records.filter(
        one => one.memberId === id && (!role || one.role === role) && one.verifyStatus === VerifyStatus.VERIFY_PASSED,
      ),
      ({ amount }) => amount,
    )
  /** What refunds of past sales have left a member owing, beyond what he has deposited; in cents. */
  const debt = (member: Member, deposited = balance(member)) => Math.max(0, ledger.owed(member) - deposited)
  /** Pays out of a member's deposits, first from one role, then from the others. */
  function deduct(member: Member, first: RoleName, amount: number, refundNo?: string) {
    let left = amount
    for (const role of new Set([first, ...rolesOf(member)])) {
      const part = Math.min(left, Math.max(0, balance(member, role)))
      if (part) move(member.id, { role, feeUsed: DepositKind.DEPOSIT_REFUND, amount: -part, refundNo })
      left -= part
    }
  }
  /**
   * What has come in goes to his earnings as far as he owes it, or did when he reported his transfer: whatever he has
   * sold or withdrawn since then has paid that debt already, and this money is his.
   */
  function payDebt({ memberId, role, amount, transfer }: Movement) {
    const member = people.byId(memberId)
    const owed = Math.max(transfer?.owed ?? 0, debt(member, balance(member) - amount))
    const paid = Math.min(amount, owed)
    if (!paid) return
    // What he owed when he reported it and has earned since goes with his latest refund.
    const latest = ledger.of(member).find(entry => entry.amount < 0)!
    ledger.forgive([...ledger.debts(member), { ...latest, amount: Infinity }], paid)
    deduct(member, role, paid)
  }
  /** The roles for which a member has ever paid a deposit. */
  const rolesOf = ({ id }: Member) => [
    ...new Set(shelf.records.flatMap(({ memberId, role }) => (memberId === id ? role : []))),
  ]
  /** As what somebody can pay in: a role that he holds, or one in which he has sold, as long as he owes something. */
  function payingRole(member: Member, named: string) {
    const soldAs = debt(member) ? ledger.of(member).find(({ role }) => role === named)?.role : undefined
    const role = heldRole(member, named) ?? soldAs
    return role && isWorking(role) ? role : undefined
  }
  const isReported = (waterNo: string) =>
    shelf.records.some(
      ({ transfer, verifyStatus }) => transfer?.waterNo === waterNo && verifyStatus !== VerifyStatus.VERIFY_FAILED,
    )

  /** Charges a fee; a paid deposit adds to the balance. */
  function charge(form: Pick<DepositFeeForm, 'adminId' | 'depositType' | 'deposit' | 'comment'>, chargedBy?: Member) {
    const { member, role } = namedPersona(people, Number(form.adminId))
    if (!isWorking(role)) throw new Refused('该用户没有入驻，不能收取费用')
    const type = found(feeTypes[Number(form.depositType) - 1], '费用类型')
    if (type.isDeposit && !member.roles.includes(role))
      throw new Refused(`该用户还不是${roleTable[role].name}，不能收取保证金`)
    const amount = typedAmount(form.deposit)
    if (!amount || amount % 100) throw new Refused('请填写正整数金额')
    const bill = bills.open({
      memberId: member.id,
      amount: () => amount,
      title: () => type.name,
      type: 'F',
      isAsked: () => !type.isDeposit || member.roles.includes(role),
      onPaid: () => type.isDeposit && payDebt(move(member.id, { role, feeUsed: DepositKind.DEPOSIT_ONLINE, amount })),
    })
    fees.unshift({
      adminId: Number(form.adminId),
      memberId: member.id,
      role,
      type,
      chargedBy: chargedBy?.id,
      comment: String(form.comment ?? ''),
      bill,
    })
    return bill
  }

  const mayRevoke = (member: Member, { chargedBy }: Fee) => isForPlatform(member) || member.id === chargedBy

  return {
    fees,
    movements: shelf.records,
    charge,
    mayRevoke,
    /** Takes back a fee that nobody has paid yet. */
    revoke(member: Member, fee: Fee) {
      const { bill } = fee
      if (!mayRevoke(member, fee)) throw new Refused('该费用由其他管理员收取，只有他或平台能撤回')
      if (bill.state !== 'wait') throw movedOn('该费用已支付或已撤回', bill.status)
      bills.lapse(bill, '已撤回')
    },
    deduct,
    /** Reports a bank transfer; it counts once an administrator has found it. */
    topUp(member: Member, form: DepositTopUp) {
      const role = payingRole(member, form.role)
      if (!role) throw new Refused('没有权限')
      const amount = typedAmount(form.fee)
      const waterNo = String(form.waterNo ?? '').replace(/\s/g, '')
      const [time, proofPic] = [String(form.time ?? ''), String(form.proofPic ?? '')]
      if (!amount || !waterNo || !proofPic || !time) throw new Refused('请填写完整信息')
      if (isReported(waterNo)) throw new Refused('该流水号已提交过，请勿重复提交')
      const transfer = { waterNo, time, proofPic, owed: debt(member) }
      return shelf.save(member, { role, feeUsed: DepositKind.DEPOSIT_OFFLINE, amount, transfer })
    },
    payingRole,
    rolesOf,
    balance,
    debt,
  }
}
export type Deposits = ReturnType<typeof createDeposits>
