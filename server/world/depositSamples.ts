/** What the sample accounts have paid into their deposits, and what was taken out of them. */
import dayjs from 'dayjs'
import { DepositKind } from '../../src/types/finance'
import { at } from '../clock'
import { seeded } from '../random'
import type { Bills } from './bills'
import type { Deposits } from './deposits'
import type { People } from './people'
import { idInRole } from './roles'

export function fillDeposits(people: People, bills: Bills, deposits: Deposits) {
  const random = seeded(41)
  const daysAgo = (days: number) => dayjs().subtract(days, 'day').toDate()
  for (const member of people.members.filter(({ passwordHash }) => passwordHash))
    for (const role of member.roles.filter(role => role !== 'member' && role !== 'vip'))
      for (let number = 24; number > 0; number--)
        at(daysAgo(number * 12), () => {
          if (number % 6) {
            const kind = [2, DepositKind.DEPOSIT_OFFLINE][number % 2]
            return deposits.move(
              member.id,
              role,
              kind,
              kind === 2 ? -random.between(900, 9900) : random.between(2, 20) * 10000,
            )
          }
          const fee = { adminId: idInRole(member, role), depositType: 1, deposit: 1000, comment: '年度保证金' }
          const bill = deposits.charge(fee)
          if (number > 6) bills.pay(bill.billOrderId, member)
        })
}
