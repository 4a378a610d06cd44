/** What the sample accounts have paid into their deposits, and which transfers were not found in the bank. */
import dayjs from 'dayjs'
import { VerifyStatus } from '../../src/types/options'
import { platformRoles, type RoleName } from '../../src/types/user'
import { at } from '../clock'
import { dayText } from '../format'
import { seeded } from '../random'
import type { World } from './parts'
import type { Member } from './people'
import { sampleAccounts } from './peopleSamples'
import { pictureNamed } from './pictureSamples'
import { idInRole, isWorking } from './roles'

/**
 * Fills the deposits of the sample accounts with a history of transfers and charged fees for each
 * role that keeps a deposit. Entries are made through the same topUp, charge and pay calls that
 * members use, each inside at for its day, and transfers then get their verdict written straight
 * onto the movement. Random numbers come from one seeded source, so another draw in between
 * changes all later ones.
 */
const { VERIFY_FAILED, VERIFY_PASSED, VERIFY_PENDING } = VerifyStatus

/** The platform has none with itself. */
const keepsDeposit = (role: RoleName) => isWorking(role) && !platformRoles.includes(role)

export function fillDeposits({ people, bills, deposits }: World) {
  const random = seeded(41)

  function transfer(member: Member, role: string, time: Date, verifyStatus: VerifyStatus) {
    // The random digits keep the numbers apart, as topUp refuses one that was already reported and
    // has not failed.
    const waterNo = `${dayText(time).replaceAll('-', '')}${random.between(10_000_000, 99_999_999)}`
    const proofPic = pictureNamed('papers/transfer-receipt')
    const report = { waterNo, proofPic, time: dayText(time), fee: String(random.between(1, 4) * 100) }
    const movement = deposits.topUp(member, { ...report, role, memberId: member.id })
    const rejectDescribe = verifyStatus === VERIFY_FAILED ? '银行流水中没有查到这笔转账，请核对流水号' : ''
    Object.assign(movement, { verifyStatus, rejectDescribe })
  }

  for (const member of sampleAccounts(people))
    for (const role of member.roles.filter(keepsDeposit)) {
      // Of every other one the last transfer still waits.
      const waits = member.roleIds[`${role}Id`] % 2 ? VERIFY_PENDING : VERIFY_PASSED
      for (let number = 24; number > 0; number--) {
        const time = dayjs()
          .subtract(number * 12, 'day')
          .toDate()
        at(time, () => {
          // Counts down from 288 days ago to 12. Numbers 24, 18 and 12 charge a deposit and pay
          // it, 6 charges a service fee that stays open, and the others are transfers, of which
          // 17, 10 and 3 fail.
          if (number % 6)
            return transfer(member, role, time, number === 1 ? waits : number % 7 === 3 ? VERIFY_FAILED : VERIFY_PASSED)
          const isPaid = number > 6
          const kind = isPaid
            ? { depositType: 1, deposit: 1000, comment: '年度保证金' }
            : { depositType: 2, deposit: 299, comment: '年度服务费' }
          const bill = deposits.charge({ adminId: idInRole(member, role), ...kind })
          if (isPaid) bills.pay(bill.billOrderId, member)
        })
      }
    }
  // New entries go to the front, but account after account, so only sorting puts the newest first
  // across all of them.
  deposits.fees.sort((one, other) => +other.bill.createTime - +one.bill.createTime)
  deposits.movements.sort((one, other) => +other.createTime - +one.createTime)
}
