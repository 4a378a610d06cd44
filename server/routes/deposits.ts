import type { AreaDeposit, DepositDetail, DepositFee, DepositRecord } from '../../src/types/finance'
import { DepositKind } from '../../src/types/finance'
import { dayText, timeText } from '../format'
import type { Call, Routes } from '../kit'
import { Refused, found } from '../refused'
import { matches } from '../search'
import { feeTypes, movementKinds, type Fee, type Movement } from '../world/deposits'
import { idInRole, persona, roleNames, typeOfRole } from '../world/roles'

const payStatus = { wait: 0, paid: 1, cancelled: 2 }
const payStatusNames = { wait: '待支付', paid: '已支付', cancelled: '已取消' }

const feeRow = ({ bill, typeCh }: Fee): DepositFee => ({
  userPhoto: bill.user!.userPhoto,
  userName: bill.user!.userName,
  timeCh: bill.timeCh,
  fee: bill.amount / 100,
  typeCh,
  payStatus: payStatus[bill.status],
  payStatusCh: payStatusNames[bill.status],
  addDate: dayText(bill.createTime),
  billOrderId: bill.billOrderId,
})

function owner({ world }: Call, { memberId }: Movement) {
  const member = world.people.byId(memberId)
  return { userPhoto: member?.icon ?? '', userName: member?.nickname ?? '' }
}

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
  const { role, createTime, transfer, amount, feeUsed } = movement
  return {
    ...owner(call, movement),
    depositFee: amount / 100,
    feeUsedCh: movementKinds[feeUsed],
    dataValues: [
      { key: '角色', value: roleNames[role] },
      { key: '时间', value: timeText(createTime) },
      ...(transfer
        ? [
            { key: '流水号', value: transfer.waterNo, enableCopy: true },
            { key: '转账日期', value: transfer.time },
            { key: '转账凭证', value: transfer.proofPic, type: 3 as const },
          ]
        : []),
    ],
  }
}

/** Whose deposits are asked about: the user's own, or for an administrator those of the account `adminId`. */
function account(call: Call) {
  const adminId = call.number('adminId')
  const named = adminId ? persona(call.world.people, adminId) : undefined
  const asked = call.oversees(named?.member.id) ? named : undefined
  return { memberId: asked?.member.id ?? call.me.id, role: asked?.role ?? call.text('role') }
}

export const depositRoutes: Routes = {
  'GET /mall/user/deposits': call => {
    const { memberId, role } = account(call)
    const userType = call.number('userType')
    const everybody = call.has('admin') && userType === undefined && !call.number('adminId')
    const fees = call.world.deposits.fees
      .filter(fee => everybody || (fee.memberId === memberId && (!role || fee.role === role)))
      .filter(fee => userType === undefined || typeOfRole(fee.role) === userType)
      .map(feeRow)
    return call.page(fees.filter(({ userName, typeCh }) => matches(call.text('keywords'), userName, typeCh)))
  },
  'GET /mall/user/deposit/list': call => {
    const { memberId, role } = account(call)
    const movements = call.world.deposits.movements
      .filter(movement => movement.memberId === memberId && (!role || movement.role === role))
      .filter(movement => call.within(movement.createTime))
    return call.page(movements.map(movement => movementRow(call, movement)))
  },
  'GET /mall/user/deposit/detail/:id': call => {
    const movement = call.world.deposits.movements.find(({ id }) => id === call.id())
    const isReadable = movement?.memberId === call.me.id || call.oversees(movement?.memberId)
    return movementDetail(call, found(isReadable ? movement : undefined, '保证金记录'))
  },
  'POST /mall/user/deposit/add': call => {
    call.need('admin', 'regionAdmin')
    if (!call.oversees(call.world.people.byRoleId(Number(call.body.adminId))?.id)) throw new Refused('没有权限')
    call.world.deposits.charge(call.body)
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
    call.need('admin')
    const role = call.text('userType')
    const rows = call.world.people.members.flatMap(member =>
      member.roles
        .filter(held => held !== 'member' && held !== 'vip' && (!role || held === role))
        .map((held): AreaDeposit => ({
          adminId: idInRole(member, held),
          userPhoto: member.icon,
          userName: member.nickname,
          userTypeCh: roleNames[held],
          deposits: call.world.deposits.balance(member, held) / 100,
        })),
    )
    return call.page(rows.filter(({ userName }) => matches(call.text('keywords'), userName)))
  },
  'GET /mall/user/fee/select': () => feeTypes.map((name, index) => ({ name, value: index + 1 })),
}
