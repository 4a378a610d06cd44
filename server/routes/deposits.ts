/*
 * Handles the deposits kept for the roles of members: the fees charged, the movements and the
 * balances. `account` turns an asked `adminId` into a persona and refuses one that the user has
 * nothing to do with; the lists of fees and movements build on it and have their own fallback when
 * none is asked for. Changes are handed to `world.deposits`, and charging or revoking a fee first
 * passes `call.judge`. Amounts are kept in hundredths and divided by 100 on the way out.
 */
import type { AreaDeposit, DepositDetail, DepositFee, DepositRecord } from '../../src/types/finance'
import { DepositKind, FeeStatus } from '../../src/types/finance'
import { verifyWords } from '../../src/types/options'
import { platformRoles, roleTable } from '../../src/types/user'
import { dayText, timeText, yuan } from '../format'
import type { Call, Routes } from '../kit'
import { Refused, found } from '../refused'
import { matches } from '../search'
import { feeTypes, movementKinds, type Fee, type Movement } from '../world/deposits'
import { centreOf, heldRole, idInRole, isWorking, namedPersona } from '../world/roles'

const payStatus = { wait: FeeStatus.FEE_UNPAID, paid: FeeStatus.FEE_PAID, cancelled: FeeStatus.FEE_CANCELLED }
const payStatusNames = { wait: '待支付', paid: '已支付', cancelled: '已取消' }

function owner({ world }: Call, { memberId }: Pick<Fee, 'memberId'>) {
  const { icon, nickname } = world.people.byId(memberId)
  return { userPhoto: icon, userName: nickname }
}

/**
 * A fee can be revoked while its bill waits and two tests agree: the user may judge it, and
 * `mayRevoke` holds for him. The bill's own reason, if it has one, is shown in place of the status
 * name.
 */
function feeRow(call: Call, fee: Fee): DepositFee {
  const { bill, type } = fee
  const { deposits, oversight } = call.world
  return {
    ...owner(call, fee),
    timeCh: timeText(bill.createTime),
    fee: bill.amount / 100,
    typeCh: type.name,
    payStatus: payStatus[bill.status],
    payStatusCh: bill.reason ?? payStatusNames[bill.status],
    addDate: dayText(bill.createTime),
    billOrderId: bill.billOrderId,
    isRevocable: bill.status === 'wait' && oversight.mayJudge(call.me, fee) && deposits.mayRevoke(call.me, fee),
  }
}

/**
 * For an offline payment `comment` carries three values joined by commas, in this order: the
 * movement's id, its day and `verifyStatus`. Whoever reads it depends on that order.
 */
const movementRow = (call: Call, movement: Movement): DepositRecord => ({
  id: movement.id,
  feeUsed: movement.feeUsed,
  feeUsedCh: movementKinds[movement.feeUsed],
  deposit: movement.amount / 100,
  comment:
    movement.feeUsed === DepositKind.DEPOSIT_OFFLINE
      ? [movement.id, dayText(movement.createTime), movement.verifyStatus].join(',')
      : '',
  rejectDescribe: movement.rejectDescribe,
  timeCh: timeText(movement.createTime),
  ...owner(call, movement),
})

function movementDetail(call: Call, movement: Movement): DepositDetail {
  const { role, createTime, transfer, refundNo, amount, feeUsed } = movement
  // Slip and transfer are optional: the rows for either are spread in only if it is there, so a
  // movement without them shows role and time alone.
  const slip = call.world.refunds.find(refundNo)
  return {
    ...owner(call, movement),
    depositFee: amount / 100,
    feeUsedCh: movementKinds[feeUsed],
    dataValues: [
      { key: '角色', value: roleTable[role].name },
      { key: '时间', value: timeText(createTime) },
      ...(slip
        ? [
            { key: '退款单号', value: slip.refundNo, enableCopy: true },
            { key: '退款金额', value: `￥${yuan(slip.amount)}` },
          ]
        : []),
      ...(transfer
        ? [
            { key: '流水号', value: transfer.waterNo, enableCopy: true },
            { key: '转账日期', value: transfer.time },
            { key: '转账凭证', value: transfer.proofPic, type: 3 as const },
            { key: '审核状态', value: verifyWords[movement.verifyStatus] },
            ...(movement.rejectDescribe ? [{ key: '未通过原因', value: movement.rejectDescribe, showAll: true }] : []),
          ]
        : []),
    ],
  }
}

/** The account `adminId` that is asked about: one of the user's own, or of somebody whom he looks after. */
function account(call: Call) {
  // Returning undefined means that no account was asked for; one that may not be asked about
  // throws instead.
  const adminId = call.number('adminId')
  if (!adminId) return undefined
  const named = namedPersona(call.world.people, adminId)
  if (named.member !== call.me && !call.oversees(named)) throw new Refused('没有权限')
  return named
}

export const depositRoutes: Routes = {
  'GET /mall/user/deposits': call => {
    const asked = account(call)
    const userType = call.number('userType')
    // An account of the role 'member' stands for the whole person, so his fees for different roles
    // match, as far as the user keeps them. Another account matches by `adminId`, so just the fees
    // of that one.
    const isMeant = (fee: Fee) => {
      if (asked?.role === 'member') return fee.memberId === asked.member.id && call.keeps(fee)
      if (asked) return fee.adminId === asked.id
      // Without an account or kind an administrator asks for all that he has to do with.
      return userType === undefined ? call.keeps(fee) : fee.memberId === call.me.id
    }
    // The rows are made before the keyword search, since it looks at `userName` and `typeCh`,
    // which `feeRow` fills in.
    const fees = call.world.deposits.fees
      .filter(isMeant)
      .filter(fee => userType === undefined || roleTable[fee.role].type === userType)
      .map(fee => feeRow(call, fee))
    return call.page(fees.filter(({ userName, typeCh }) => matches(call.text('keywords'), userName, typeCh)))
  },
  'GET /mall/user/deposit/list': call => {
    const asked = call.text('role')
    // What he has paid for a role that has ended is still his.
    const paid = call.world.deposits.rolesOf(call.me).find(role => centreOf(role) === asked)
    // The role comes from the asked account, else from the one he holds, else from one he has paid
    // for, else from the text itself. If none results, the movements of all his roles are listed.
    const { member, role } = account(call) ?? { member: call.me, role: heldRole(call.me, asked) ?? paid ?? asked }
    const movements = call.world.deposits.movements
      .filter(movement => movement.memberId === member.id && (!role || movement.role === role))
      .filter(movement => call.within(movement.createTime))
    return call.pageOf(movements, movement => movementRow(call, movement))
  },
  'GET /mall/user/deposit/detail/:id': call => {
    const movement = call.world.deposits.movements.find(({ id }) => id === call.id())
    // A missing movement and one that the user may not read both reach `found` as undefined, so
    // the answer doesn't tell whether the id exists.
    const isReadable = movement?.memberId === call.me.id || call.oversees(movement)
    return movementDetail(call, found(isReadable ? movement : undefined, '保证金记录'))
  },
  'POST /mall/user/deposit/add': call => {
    // Judged by the persona that is to be charged, before `charge` writes anything down.
    call.judge(namedPersona(call.world.people, Number(call.body.adminId)))
    call.world.deposits.charge(call.body, call.me)
    return 1
  },
  'POST /mall/user/deposit/revoke': call => {
    const { deposits } = call.world
    const fee = found(
      deposits.fees.find(({ bill }) => bill.billOrderId === Number(call.body.billOrderId)),
      '费用',
    )
    call.judge(fee)
    deposits.revoke(call.me, fee)
    return 1
  },
  'GET /mall/depositfee/info': () => [
    { label: '户名', value: '朔棠集科技有限公司' },
    { label: '账号', value: '6217002920100000018' },
    { label: '湖湘银行', value: '长沙芙蓉支行' },
  ],
  'POST /mall/bill/manual/deposit': ({ world, me, body }) => {
    world.deposits.topUp(me, body)
    return 1
  },
  'GET /mall/user/admin/deposits': call => {
    call.need(...platformRoles)
    // Here `userType` is the name of a role, compared with `held`; in the list of fees the same
    // parameter is a number.
    const role = call.text('userType')
    // Current and paid roles may overlap; the Set below keeps one of each, so a role has a single
    // row per member. An ended role appears just while its balance isn't 0.
    const { deposits } = call.world
    // What was paid for a role that has ended is still there.
    const rows = call.world.people.members.flatMap(member =>
      [...new Set([...member.roles, ...deposits.rolesOf(member).filter(paid => deposits.balance(member, paid))])]
        .filter(held => isWorking(held) && (!role || held === role))
        .map((held): AreaDeposit => ({
          adminId: idInRole(member, held),
          userPhoto: member.icon,
          userName: member.nickname,
          userTypeCh: roleTable[held].name,
          deposits: deposits.balance(member, held) / 100,
        })),
    )
    return call.page(rows.filter(({ userName }) => matches(call.text('keywords'), userName)))
  },
  'GET /mall/user/fee/select': () => feeTypes.map(({ name }, index) => ({ name, value: index + 1 })),
}
