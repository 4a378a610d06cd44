/** What a member has earned, as he sees it himself and as administrators see it. */
import type { ProfitBoard } from '../../src/types/boards'
import {
  payoutWord,
  type BillWaterGroup,
  type BillWaterItem,
  type ChartData,
  type ChartSlice,
  type ProfitApply,
  type RoleTotal,
} from '../../src/types/finance'
import { SignStatus } from '../../src/types/onboarding'
import { type SelectOption, VerifyStatus } from '../../src/types/options'
import { platformRoles, roleTable } from '../../src/types/user'
import { day, now } from '../clock'
import { cents, dayText, timeText, yuan } from '../format'
import type { Call, Routes } from '../kit'
import { found } from '../refused'
import { matches } from '../search'
import { groupsOf } from '../sums'
import { billTypeNames } from '../world/bills'
import { sumOf, type Entry, type Place } from '../world/ledger'
import type { Member } from '../world/people'
import { inAudit } from '../world/shelves'
import { feeRate, type Withdrawal } from '../world/withdrawals'
import { daily } from './statistics'

/**
 * The Record type asks for a name for each status, so a new one can't be left out here.
 */
export const signNames: Record<SignStatus, string> = {
  [SignStatus.SIGN_NONE]: '未签约',
  [SignStatus.SIGN_WAITING]: '等待签约',
  [SignStatus.SIGN_DONE]: '已签约',
  [SignStatus.SIGN_REVIEWING]: '审核中',
}

/** Who sees what others earn, and pays it out. */
export const needPaymaster = (call: Call) => call.need(...platformRoles)

/** Whose earnings are asked about: the user's own, or for an administrator those of `memberId`. */
function subject(call: Call): Member {
  // The user's own id is let through before the check, so a plain member may name himself; for
  // another id he must be a paymaster.
  const memberId = call.number('memberId')
  if (!memberId || memberId === call.me.id) return call.me
  needPaymaster(call)
  // What somebody had earned before he left is still in the books.
  return found(call.world.people.everByRoleId(memberId), '用户')
}

/**
 * Refunds are entries with negative amounts, so the sums are net: 2000 earned and 500 taken back
 * show as 15. Without a payout account `bankVerifyStatus` reads as failed, whereas a missing
 * identity leaves `realVerifyStatus` undefined.
 */
function board(call: Call): ProfitBoard {
  const member = subject(call)
  const { ledger, qualifications } = call.world
  const all = ledger.of(member)
  // The first seven characters of the day are year and month, so the filter keeps the entries of
  // this calendar month, not of the last thirty days.
  const month = dayText(now()).slice(0, 7)
  return {
    allMount: sumOf(all) / 100,
    mouthMount: sumOf(all.filter(({ time }) => dayText(time).startsWith(month))) / 100,
    applyMount: sumOf(ledger.in('open', member)) / 100,
    historyMount: sumOf(ledger.in('paid', member)) / 100,
    feeRate,
    bankVerifyStatus: qualifications.payoutAccounts(member.id)[0]?.verifyStatus ?? VerifyStatus.VERIFY_FAILED,
    realVerifyStatus: inAudit(qualifications.identityOf(member.id))?.verifyStatus,
    signStatus: member.signStatus,
  }
}

/**
 * An amount below 0 is a refund: -500 is shown as 退款 with a `profit` of -5, while the detail row
 * has the absolute sum under 退款金额. `isHeld` adds a row saying that the entry can't be posted out
 * or withdrawn for now.
 */
function entryRow({ world }: Call, entry: Entry, isHeld: boolean): BillWaterItem {
  const { itemId, type, name, pic, attributes, time, amount, billOrderId } = entry
  const buyer = world.people.byId(entry.buyerId)
  return {
    productPic: pic,
    productName: name,
    createTime: timeText(time),
    billTime: timeText(time),
    profit: amount / 100,
    billType: amount < 0 ? '退款' : billTypeNames[type],
    userPhoto: buyer.icon,
    orderType: type,
    orderItemId: itemId,
    dataValues: JSON.stringify([
      { key: '名称', value: name },
      ...(attributes ? [{ key: '属性', value: JSON.stringify(attributes) }] : []),
      { key: '买家', value: buyer.nickname },
      { key: '支付编号', value: String(billOrderId), enableCopy: true },
      { key: '角色', value: roleTable[entry.role].name },
      { key: amount < 0 ? '退款金额' : '入账金额', value: `￥${yuan(Math.abs(amount))}` },
      { key: '时间', value: timeText(time) },
      ...(isHeld ? [{ key: '状态', value: '售后处理中，暂不能出账和提现' }] : []),
    ]),
  }
}

/** Ranges of time that end now, by their days. */
const timeNames: Record<number, string> = { 1: '今天', 7: '近7天', 30: '近30天', 90: '近90天' }

const inRange = (call: Call, entries: Entry[]) => {
  const days = call.number('timeSelect')
  // A `timeSelect` of 7 goes back six days, so the range has seven days with today in it. It comes
  // on top of `call.within`: an entry has to meet both.
  const start = days ? dayText(+now() - (days - 1) * day) : ''
  return entries.filter(({ time }) => call.within(time) && dayText(time) >= start)
}
function chosen(call: Call, entries: Entry[]) {
  const adminId = call.number('adminId')
  return inRange(call, entries)
    .filter(entry => !adminId || entry.adminId === adminId)
    .filter(({ name, buyerId }) => matches(call.text('keywords'), name, call.world.people.byId(buyerId).nickname))
}

/** One page of entries, grouped by day; its totals count entries. */
function byDay(call: Call, entries: Entry[]) {
  // Pages first and groups afterwards, so a day whose entries run over the end of a page appears
  // on the next one too, each time with a part of its bills.
  const { list, ...page } = call.page(chosen(call, entries))
  const held = call.world.ledger.held()
  // A Map keeps the order of insertion, so the days come in the order of the paged entries.
  const days = new Map<string, BillWaterGroup>()
  for (const entry of list) {
    const time = dayText(entry.time)
    if (!days.has(time)) days.set(time, { time, bills: [] })
    days.get(time)!.bills.push(entryRow(call, entry, held.has(entry)))
  }
  return { ...page, list: [...days.values()] }
}

/**
 * The key is `adminId`, so `group[0]` can speak for the role of its group. Just the time narrows
 * these totals; keywords and an asked `adminId`, which `chosen` heeds, don't.
 */
const byRole = (call: Call, entries: Entry[]): RoleTotal[] =>
  groupsOf(inRange(call, entries), ({ adminId }) => adminId).map(group => ({
    adminId: group[0].adminId,
    userTypeCh: roleTable[group[0].role].name,
    profit: sumOf(group) / 100,
  }))

const entriesIn = (call: Call, place: Place) => call.world.ledger.in(place, subject(call))
/** The entries of one withdrawal, else those that can be withdrawn now. */
function items(call: Call) {
  const profitId = call.number('profitId')
  if (!profitId) return entriesIn(call, 'open')
  const member = subject(call)
  // The withdrawal must belong to the subject, compared as the same object, so a member who sends
  // somebody else's `profitId` ends in `found` with nothing.
  const withdrawal = call.world.withdrawals.all.find(one => one.id === profitId && one.member === member)
  return found(withdrawal, '提现申请').entries
}

/**
 * Shared with the cash desk, which spreads it into its group rows, so a field added here turns up
 * there too.
 */
export const payee = ({ id, icon, nickname, signStatus }: Member) => ({
  memberId: id,
  userPhoto: icon,
  userName: nickname,
  signStatus,
  signStatusCh: signNames[signStatus],
})

const withdrawalRow = (withdrawal: Withdrawal): ProfitApply => {
  const { id, member, amount, settlement, time, verifyStatus, payStatus, response, account } = withdrawal
  const { bankOwner, bankName, bankNo, type } = account
  return {
    id,
    ...payee(member),
    profit: amount / 100,
    feeRate,
    settlement: settlement / 100,
    createTime: timeText(time),
    verifyStatus,
    payStatus,
    response,
    bankInfo: { bankOwner, bankName, bankNo, bankTypeCh: type === 1 ? '对公账户' : '对私账户' },
  }
}

/** What somebody may look for: whose it is, what it comes to, when it was, how it stands and why. */
const searched = (withdrawal: Withdrawal) => {
  const { member, account, amount, settlement, time, response } = withdrawal
  // Amounts are searched in the form that `yuan` writes, so what is typed has to match that text
  // and not the stored hundredths.
  const sums = [amount, settlement].map(yuan)
  return [member.nickname, account.bankOwner, ...sums, timeText(time), payoutWord(withdrawal), response]
}
function withdrawals(call: Call, member?: Member) {
  // Without a `member` the list runs over everybody's withdrawals, so the caller must have checked
  // the right to it. `verifyStatus` is compared with undefined, so a status of 0 can be asked for,
  // whereas a `bankType` of 0 filters nothing.
  const [verifyStatus, bankType, role] = [call.number('verifyStatus'), call.number('bankType'), call.text('role')]
  const rows = call.world.withdrawals.all
    .filter(one => !member || one.member === member)
    .filter(one => verifyStatus === undefined || one.verifyStatus === verifyStatus)
    .filter(({ account }) => (!bankType || account.type === bankType) && (!role || account.role === role))
    .filter(one => call.within(one.time) && matches(call.text('keywords'), ...searched(one)))
  return call.pageOf(rows, withdrawalRow)
}

export const earningRoutes: Routes = {
  'GET /mall/user/profit': board,
  'GET /mall/user/profit/item': call => byDay(call, items(call)),
  'GET /mall/user/profit/item/admin/group': call => byRole(call, items(call)),
  'GET /mall/user/profit/history': call => withdrawals(call, call.me),
  'POST /mall/user/profit/add': ({ world, me, body: { bankId, profit } }) => {
    world.withdrawals.apply(me, Number(bankId), profit && cents(profit))
    return 1
  },
  'GET /mall/bill/profit/history': call => {
    // Needed besides the check in `subject`: that one isn't reached without a `memberId`, and lets
    // the user's own id pass.
    needPaymaster(call)
    return withdrawals(call, call.number('memberId') ? subject(call) : undefined)
  },

  'GET /mall/bill/profit/order': call => byDay(call, entriesIn(call, 'waiting')),
  'GET /mall/bill/profit/order/admin/group': call => byRole(call, entriesIn(call, 'waiting')),
  'GET /mall/bill/time/select': (): SelectOption<number>[] =>
    Object.entries(timeNames).map(([days, name]) => ({ name, value: Number(days) })),

  'GET /mall/bill/water/list': call => byDay(call, call.world.ledger.of(subject(call))),
  'GET /mall/bill/water/admin/group': (call): ChartData<ChartSlice> => {
    // The slices follow the time asked for, since `byRole` filters by it, and their values are net
    // of refunds.
    const roles = byRole(call, call.world.ledger.of(subject(call)))
    return {
      series: [
        { data: roles.map(({ adminId, userTypeCh, profit }) => ({ name: userTypeCh, value: profit, adminId })) },
      ],
    }
  },
  'GET /mall/bill/water/time/group': call => daily(call, '账单', call.world.ledger.of(subject(call))),
}
