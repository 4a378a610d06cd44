import type { ProfitBoard } from '../../src/types/boards'
import type {
  BillWaterGroup,
  BillWaterItem,
  ChartData,
  ChartSlice,
  ProfitApply,
  RoleTotal,
} from '../../src/types/finance'
import { SignStatus } from '../../src/types/onboarding'
import { VerifyStatus } from '../../src/types/options'
import { dayText, timeText, yuan } from '../format'
import type { Call, Routes } from '../kit'
import { Refused, found } from '../refused'
import { matches } from '../search'
import { billTypeNames } from '../world/bills'
import { feeRate, perAccount, type Booking, type Withdrawal } from '../world/earnings'
import type { Member } from '../world/people'
import { roleNames } from '../world/roles'

const signNames: Record<SignStatus, string> = {
  [SignStatus.SIGN_NONE]: '未签约',
  [SignStatus.SIGN_WAITING]: '等待签约',
  [SignStatus.SIGN_DONE]: '已签约',
  [SignStatus.SIGN_REVIEWING]: '审核中',
}

/** Whose earnings are asked about: the user's own, or for an administrator those of `memberId`. */
function subject(call: Call): Member {
  const memberId = call.number('memberId')
  if (!memberId || memberId === call.me.id) return call.me
  call.need('admin')
  return found(call.world.people.byRoleId(memberId), '用户')
}

const total = (rows: { amount: number }[]) => rows.reduce((sum, { amount }) => sum + amount, 0) / 100

function board(call: Call): ProfitBoard {
  const member = subject(call)
  const { earnings, qualifications } = call.world
  const all = earnings.of(member)
  const month = dayText(new Date()).slice(0, 7)
  return {
    allMount: total(all),
    mouthMount: total(all.filter(({ time }) => dayText(time).startsWith(month))),
    applyMount: total(earnings.open(member)),
    historyMount: total(earnings.withdrawals.filter(one => one.member === member && one.verifyStatus === 1)),
    feeRate,
    bankVerifyStatus: qualifications.accountOf(member.id)?.verifyStatus ?? VerifyStatus.VERIFY_FAILED,
    realVerifyStatus: qualifications.identityOf(member.id)?.verifyStatus ?? VerifyStatus.VERIFY_FAILED,
    signStatus: member.signStatus,
  }
}

const bookingRow = ({ key, name, pic, time, amount, buyer, billOrderId }: Booking): BillWaterItem => ({
  productPic: pic,
  productName: name,
  createTime: timeText(time),
  billTime: timeText(time),
  profit: amount / 100,
  billType: billTypeNames[key[0] as 'D' | 'S'],
  userPhoto: buyer.icon,
  orderType: key[0],
  orderItemId: Number(key.slice(1)),
  dataValues: JSON.stringify([
    { key: '买家', value: buyer.nickname },
    { key: '支付编号', value: String(billOrderId) },
    { key: '入账金额', value: yuan(amount) },
  ]),
})

const chosen = (call: Call, bookings: Booking[]) => {
  const adminId = call.number('adminId')
  return bookings
    .filter(booking => (!adminId || booking.adminId === adminId) && call.within(booking.time))
    .filter(({ name, buyer }) => matches(call.text('keywords'), name, buyer.nickname))
}

/** One page of bookings, grouped by day; its totals count bookings. */
function byDay(call: Call, bookings: Booking[]) {
  const { list, ...page } = call.page(chosen(call, bookings))
  const days = new Map<string, BillWaterGroup>()
  for (const booking of list) {
    const time = dayText(booking.time)
    if (!days.has(time)) days.set(time, { time, bills: [] })
    days.get(time)!.bills.push(bookingRow(booking))
  }
  return { ...page, list: [...days.values()] }
}

const byRole = (call: Call, bookings: Booking[]): RoleTotal[] =>
  perAccount(bookings.filter(({ time }) => call.within(time))).map(({ adminId, role, amount }) => ({
    adminId,
    userTypeCh: roleNames[role],
    profit: amount / 100,
  }))

/** The bookings of one withdrawal, else those that can be withdrawn now. */
function items(call: Call) {
  const member = subject(call)
  const { earnings } = call.world
  const profitId = call.number('profitId')
  if (!profitId) return earnings.open(member)
  const withdrawal = found(
    earnings.withdrawals.find(({ id, member: owner }) => id === profitId && owner === member),
    '提现申请',
  )
  return earnings.of(member).filter(({ key }) => withdrawal.keys.has(key))
}

const withdrawalRow = ({ id, member, amount, settlement, time, ...state }: Withdrawal): ProfitApply => ({
  id,
  memberId: member.id,
  userPhoto: member.icon,
  userName: member.nickname,
  signStatus: member.signStatus,
  signStatusCh: signNames[member.signStatus],
  profit: amount / 100,
  feeRate,
  settlement: settlement / 100,
  createTime: timeText(time),
  verifyStatus: state.verifyStatus,
  payStatus: state.payStatus,
  bankInfo: state.bankInfo,
})

function withdrawals(call: Call, member?: Member) {
  const verifyStatus = call.number('verifyStatus')
  const rows = call.world.earnings.withdrawals
    .filter(one => !member || one.member === member)
    .filter(one => verifyStatus === undefined || one.verifyStatus === verifyStatus)
    .filter(one => call.within(one.time) && matches(call.text('keywords'), one.member.nickname))
  return call.page(rows.map(withdrawalRow))
}

/** A withdrawal that an administrator takes a step further. */
function settling(call: Call, payStatus: number) {
  call.need('admin')
  const withdrawal = call.world.earnings.withdrawals.find(({ id }) => id === Number(call.body.profitId))
  if (!withdrawal || withdrawal.payStatus !== payStatus || withdrawal.verifyStatus !== VerifyStatus.VERIFY_PENDING)
    throw new Refused('该提现申请不能重复处理')
  return withdrawal
}

export const earningRoutes: Routes = {
  'GET /mall/user/profit': board,
  'GET /mall/user/profit/item': call => byDay(call, items(call)),
  'GET /mall/user/profit/item/admin/group': call => byRole(call, items(call)),
  'GET /mall/user/profit/history': call => withdrawals(call, call.me),
  'POST /mall/user/profit/add': ({ world, me, body }) => {
    world.earnings.withdraw(me, body?.bankId)
    return 1
  },
  'GET /mall/bill/profit/history': call => {
    call.need('admin')
    return withdrawals(call, call.number('memberId') ? subject(call) : undefined)
  },
  'POST /mall/rezo/pay': call => {
    settling(call, 2).payStatus = 1
    return 1
  },
  'POST /mall/bill/profit/audit': call => {
    settling(call, 1).verifyStatus = VerifyStatus.VERIFY_PASSED
    return 1
  },

  'GET /mall/bill/water/list': call => byDay(call, call.world.earnings.of(subject(call))),
  'GET /mall/bill/water/admin/group': (call): ChartData<ChartSlice> => {
    const roles = byRole(call, call.world.earnings.of(subject(call)))
    return {
      series: [
        { data: roles.map(({ adminId, userTypeCh, profit }) => ({ name: userTypeCh, value: profit, adminId })) },
      ],
    }
  },
  'GET /mall/bill/water/time/group': (call): ChartData => {
    const days = new Map<string, number>()
    for (const { time, amount } of chosen(call, call.world.earnings.of(subject(call))).reverse())
      days.set(dayText(time), (days.get(dayText(time)) ?? 0) + amount)
    return {
      categories: [...days.keys()],
      series: [{ name: '账单', data: [...days.values()].map(amount => amount / 100) }],
    }
  },
}
