/** Sends the earnings of finished sales down their roads: posted out, applied for, paid and failed. */
import { SignStatus } from '../../src/types/onboarding'
import { VerifyStatus } from '../../src/types/options'
import { at, day } from '../clock'
import type { Entry } from './ledger'
import type { World } from './parts'
import type { Member } from './people'
import { isSampleAccount } from './peopleSamples'

const { SIGN_NONE, SIGN_WAITING, SIGN_DONE, SIGN_REVIEWING } = SignStatus
/** Of the shopkeepers among the neighbours most have signed. */
const signing = [SIGN_DONE, SIGN_DONE, SIGN_WAITING, SIGN_DONE, SIGN_REVIEWING, SIGN_DONE, SIGN_NONE]
/**
 * How far the last application of each member is; "change" leaves an account behind to which nobody pays, and is for
 * neighbours alone. Companies and persons take turns among themselves.
 */
const last = ['', 'settle', 'fail', 'settle confirm', 'change']

export function fillLedger({ people, qualifications: { accounts }, ledger, withdrawals }: World) {
  const accountOf = (member: Member) =>
    accounts.records.find(one => one.memberId === member.id && one.verifyStatus === VerifyStatus.VERIFY_PASSED)

  const oldest = (member: Member, count: number) => ledger.in('waiting', member).slice(-count)
  const postOut = (member: Member, entries: Entry[]) =>
    ledger.postOut(
      member,
      entries.map(({ itemId }) => itemId),
    )

  /** Posts out some earnings, and applies for all that is open. */
  function withdraw(member: Member, entries: Entry[], road: string) {
    const account = accountOf(member)!
    const changed = { verifyStatus: VerifyStatus.VERIFY_PENDING }
    at(Math.min(Date.now(), +entries[0].time + 2 * day), () => {
      postOut(member, entries)
      const withdrawal = withdrawals.apply(member, account.id)
      if (road.startsWith('settle')) withdrawals.settle(withdrawal)
      if (road.endsWith('confirm')) withdrawals.confirm(withdrawal)
      if (road === 'change') Object.assign(account, changed)
      if (road === 'fail') {
        Object.assign(account, changed)
        withdrawals.settle(withdrawal)
        account.verifyStatus = VerifyStatus.VERIFY_PASSED
      }
    })
  }

  ledger.entries.sort((one, other) => +other.time - +one.time)
  people.members
    .filter(({ signStatus, roles }) => signStatus === SIGN_NONE && roles.includes('business'))
    .forEach((member, index) => (member.signStatus = signing[index % signing.length]))

  // Half of what everybody earned was withdrawn little by little, a quarter can be, and a quarter waits.
  const earning = people.members.filter(member => ledger.in('waiting', member).length > 1)
  const turns: Record<number, number> = { 1: 0, 2: 0 }
  for (const member of earning) {
    const count = ledger.in('waiting', member).length
    const half = Math.floor(count / 2)
    const size = Math.ceil(half / 14)
    const isReady = accountOf(member) && member.realIdentify && member.signStatus === SIGN_DONE
    for (let start = 0; isReady && start < half; start += size) {
      const isLast = start + size >= half
      const road = isLast
        ? last[turns[accountOf(member)!.type]++ % last.length]
        : start === 3 * size
          ? 'fail'
          : 'settle confirm'
      withdraw(member, oldest(member, size), road === 'change' && isSampleAccount(member) ? 'settle' : road)
    }
    postOut(member, oldest(member, Math.ceil(count / 4)))
  }
}
