/** The desk on which administrators post out, pay and confirm what members have earned. */
import type { CashDeskTile, ProfitGroupRow, SignUser, SignUserRole, UserBillTotal } from '../../src/types/finance'
import { SignStatus } from '../../src/types/onboarding'
import { type SelectOption, VerifyStatus } from '../../src/types/options'
import { roleTable } from '../../src/types/user'
import { cents } from '../format'
import type { Call, Routes } from '../kit'
import { Refused, found } from '../refused'
import { matches } from '../search'
import { groupsOf } from '../sums'
import { sumOf, type Entry } from '../world/ledger'
import type { Member } from '../world/people'
import { asPerson, isWorking } from '../world/roles'
import type { Withdrawal } from '../world/withdrawals'
import { needPaymaster, payee, signNames } from './earnings'

/** An entry of the ledger, or a withdrawal. */
type Sum = Pick<Entry, 'member' | 'amount' | 'time'>
/**
 * Keyed by member id, so a group holds the sums of one person and the row builders may read him
 * from `sums[0]`. That needs groups with at least one sum in them.
 */
const perMember = (sums: Sum[]) => groupsOf(sums, ({ member }) => member.id)

/** What each member has in one place of the ledger, or has withdrawn. */
function totals<Row>(call: Call, sums: Sum[], row: (sums: Sum[]) => Row) {
  needPaymaster(call)
  // Filters single sums before they are grouped, so a member's total covers just what lies inside
  // the asked period, and a member without such a sum gets no row. The local `found` hides the
  // imported function of that name inside this method.
  const found = sums.filter(
    ({ member, time }) => call.within(time) && matches(call.text('keywords'), member.nickname, member.phone),
  )
  return call.pageOf(perMember(found), row)
}

/**
 * Amounts are kept in hundredths and go out divided by 100: sums of 1000 and 250 become a `profit`
 * of 12.5 with a `profitCounts` of 2.
 */
const groupRow = (sums: Sum[]): ProfitGroupRow => ({
  ...payee(sums[0].member),
  profit: sumOf(sums) / 100,
  profitCounts: sums.length,
})

const withdrawn = ({ world }: Call, status: VerifyStatus) =>
  world.withdrawals.all.filter(({ verifyStatus }) => verifyStatus === status)

function tiles(call: Call): CashDeskTile[] {
  needPaymaster(call)
  const { ledger, people } = call.world
  // By default a tile counts members, not sums: three open entries of one member give a count of
  // 1. The tile for pending withdrawals passes `applied.length` instead, so three applications of
  // one member count as 3.
  const tile = (key: CashDeskTile['key'], name: string, sums: Sum[], count = perMember(sums).length) => ({
    key,
    value: { name, count, profit: sumOf(sums) / 100 },
  })
  const applied = withdrawn(call, VerifyStatus.VERIFY_PENDING)
  const signed = people.members.filter(({ signStatus }) => signStatus === SignStatus.SIGN_DONE)
  return [
    tile('total', '历史提现', withdrawn(call, VerifyStatus.VERIFY_PASSED)),
    tile('wait', '待提现', ledger.in('open')),
    tile('verify', '提现申请', applied, applied.length),
    tile('order', '待出账', ledger.in('waiting')),
    { key: 'sign', value: { name: '签约用户', count: signed.length, allCounts: people.members.length } },
  ]
}

/** What an administrator pays out; to who has left nothing is. */
function meant(call: Call): Withdrawal {
  needPaymaster(call)
  // A missing `profitId` turns into NaN, which equals no id, so it ends in `found` just like an
  // unknown one.
  const withdrawal = found(
    call.world.withdrawals.all.find(({ id }) => id === Number(call.body.profitId)),
    '提现申请',
  )
  // The result is dropped; the lookup matters for its refusal, and must come before the withdrawal
  // is handed on to be settled or confirmed.
  call.world.people.named(withdrawal.member.id)
  return withdrawal
}

function signUser(call: Call, member: Member): SignUser {
  const registered = call.world.qualifications.registrationsOf(member.id).filter(({ role }) => isWorking(role))
  const roles = registered.map((record): SignUserRole => ({
    adminId: record.id,
    userType: roleTable[record.role].type,
    userTypeCh: roleTable[record.role].name,
    verifyStatus: record.verifyStatus,
  }))
  const { id, icon, nickname, signStatus } = member
  const signing = { signStatus, signStatusCh: signNames[signStatus] }
  // With no working role, `roles.length && …` is 0 and spreading that adds nothing, so the field
  // is absent instead of holding an empty list as text.
  return { memberId: id, icon, nickName: nickname, ...signing, ...(roles.length && { roles: JSON.stringify(roles) }) }
}

export const cashDeskRoutes: Routes = {
  'GET /mall/bill/profit/statistics': call => ({ data: tiles(call) }),
  'GET /mall/bill/profit/history/group': call => totals(call, withdrawn(call, VerifyStatus.VERIFY_PASSED), groupRow),
  'GET /mall/bill/profit/group': call => totals(call, call.world.ledger.in('open'), groupRow),
  'GET /mall/bill/profit/order/group': call => totals(call, call.world.ledger.in('waiting'), groupRow),
  'GET /mall/bill/water/user/group': call =>
    totals(call, call.world.ledger.entries, (sums): UserBillTotal => {
      const { id, icon, nickname } = sums[0].member
      return { memberId: id, userPhoto: icon, userName: nickname, profit: sumOf(sums) / 100 }
    }),

  'POST /mall/bill/profit/order/out': call => {
    const { memberId, adminId, profitOrders, profit } = call.body
    needPaymaster(call)
    // Nothing is paid by it: an administrator can post out what the platform has earned itself.
    const member = call.world.people.named(Number(memberId))
    const itemIds = profitOrders.map(({ orderItemId }: { orderItemId: unknown }) => Number(orderItemId))
    // A missing or unreadable `adminId` becomes 0. `profit` goes through `cents` just when one is
    // sent; otherwise `postOut` gets the value unconverted.
    const count = call.world.ledger.postOut(member, itemIds, Number(adminId) || 0, profit && cents(profit))
    if (!count) throw new Refused('没有待出账的订单项')
    return count
  },
  /** The channel may refuse the payment: then it was tried, and the answer says so. */
  'POST /mall/rezo/pay': call => {
    const withdrawal = meant(call)
    // Nobody pays himself; all else is only written down.
    call.judge(asPerson(withdrawal.member.id))
    // Must run before the answer is built, because `response` is read from the same withdrawal
    // object afterwards; read earlier, it couldn't tell how this attempt went.
    call.world.withdrawals.settle(withdrawal)
    return Response.json({ code: 200, message: withdrawal.response, data: 1 })
  },
  'POST /mall/bill/profit/audit': call => {
    call.world.withdrawals.confirm(meant(call))
    return 1
  },

  'GET /mall/bill/sign/select': (): SelectOption<SignStatus>[] =>
    [SignStatus.SIGN_NONE, SignStatus.SIGN_WAITING, SignStatus.SIGN_REVIEWING, SignStatus.SIGN_DONE].map(value => ({
      name: signNames[value],
      value,
    })),
  'GET /mall/bill/sign/users': call => {
    needPaymaster(call)
    // Compared with undefined below rather than tested for truth, so that a status numbered 0 can
    // be asked for too.
    const signStatus = call.number('signStatus')
    const members = call.world.people.members
      .filter(member => signStatus === undefined || member.signStatus === signStatus)
      .filter(({ nickname, phone }) => matches(call.text('keywords'), nickname, phone))
    return call.pageOf(members, member => signUser(call, member))
  },
}
