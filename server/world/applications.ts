/** Applications for roles: what each still lacks, and how it goes on when something was added. */
import {
  ApplyFlowStep,
  SignStatus,
  registerItemsOf,
  type ApplyStatus,
  type RegisterItem,
} from '../../src/types/onboarding'
import { VerifyStatus } from '../../src/types/options'
import type { RoleName } from '../../src/types/user'
import { now } from '../clock'
import { Refused } from '../refused'
import { isPassed, nextRevision, type Audited } from './audits'
import type { World } from './parts'
import type { Member } from './people'
import { isFilledIn, type Registration } from './qualifications'
import { isWorking } from './roles'
import { inAudit } from './shelves'

const { STEP_FILL, STEP_SUBMITTED, STEP_REVIEWING, STEP_PASSED, STEP_FAILED } = ApplyFlowStep

/** Each of these has an audit of its own. */
const isAudited = (item: string) => ['REAL', 'SHOP', 'SERVICESHOP', 'EXPER', 'BANK'].includes(item)
/** An application can be submitted and pass without these. */
const neverBlocking: RegisterItem[] = ['LABOR', 'DEPOSIT']

export function createApplications({ qualifications, shops, contracts, school, deposits }: World) {
  /** How a paper stands: what was turned down has to be filled in again, unless an older one counts. */
  const standing = (paper?: Audited) => !!paper && (isPassed(paper) || inAudit(paper).verifyStatus)
  const hasShop = (member: Member, role: RoleName) => standing(shops.mainOf(member.id, role))
  const filled: Record<RegisterItem, (member: Member, role: RoleName) => number | boolean> = {
    // Also after a refusal: as long as this is not filled in, all others are locked.
    BASIC: (member, role) => isFilledIn(qualifications.registration(member.id, role)),
    REAL: member => standing(qualifications.identityOf(member.id)),
    SHOP: hasShop,
    SERVICESHOP: hasShop,
    EXPER: (member, role) => standing(qualifications.experienceOf(member.id, role)),
    BANK: (member, role) => standing(qualifications.accountOf(member.id, role)),
    CONTRACT: (member, role) => contracts.areSigned(member, role),
    LEARN: (member, role) => school.required(role).every(({ readers }) => readers.has(member.id)),
    LABOR: ({ signStatus }) => [SignStatus.SIGN_DONE, SignStatus.SIGN_REVIEWING].includes(signStatus),
    DEPOSIT({ id }, role) {
      const fees = deposits.fees.filter(fee => fee.memberId === id && fee.role === role)
      return !!fees.length && fees.every(({ bill }) => bill.status !== 'wait')
    },
  }
  const status = (member: Member, role: RoleName): ApplyStatus =>
    Object.fromEntries(registerItemsOf(role).map(item => [item, Number(filled[item](member, role))]))

  function submit(registration: Registration) {
    Object.assign(registration, {
      step: STEP_SUBMITTED,
      verifyStatus: VerifyStatus.VERIFY_PENDING,
      rejectDescribe: '',
      isGranted: false,
      createTime: now(),
      revision: nextRevision(registration),
    })
  }

  return {
    status,
    /**
     * An application can pass once the identity has passed, and the experience and the shop where there are any. Who only
     * buys proves nothing, and neither does who has bought the role: a slip that has taken it from him is undone.
     */
    mayPass({ memberId, role, isGranted }: Registration) {
      if (isGranted) return
      const [identity, experience] = [qualifications.identityOf(memberId), qualifications.experienceOf(memberId, role)]
      const shop = shops.mainOf(memberId, role)
      const missing = [
        isWorking(role) && !(identity && isPassed(identity)) && '实名信息',
        experience && !isPassed(experience) && '资质经验',
        shop && !isPassed(shop) && '店铺',
      ].filter(Boolean)
      if (missing.length) throw new Refused(`${missing.join('、')}通过后，才能通过入驻申请`)
    },
    /**
     * Submits the applications that are complete now. One that was refused goes off again as soon as its owner has
     * `mended` something for it; with a `role`, that was for this role alone. One that was given and taken away takes
     * that. What an administrator puts right for him waits until he says so.
     */
    goOn(member: Member, mended = true, role?: RoleName) {
      for (const registration of qualifications.registrationsOf(member.id).filter(isFilledIn)) {
        const open = Object.entries(status(member, registration.role)).filter(
          ([item, state]) => !state && !neverBlocking.includes(item as RegisterItem),
        )
        const { step } = registration
        const isMeant = role ? role === registration.role : !qualifications.isOver(registration)
        if ((step === STEP_FILL && !open.length) || (step === STEP_FAILED && mended && isMeant)) submit(registration)
      }
    },
    /**
     * How far the audit of a paper is. For its owner what waits is open until his application for the role goes off, and
     * all of them are once that was turned down: else he could not mend what was wrong.
     */
    itemState({ id }: Member, role: RoleName | undefined, { memberId, verifyStatus }: Audited) {
      const step = role && qualifications.registration(memberId, role)?.step
      const isWaiting = verifyStatus === VerifyStatus.VERIFY_PENDING
      const isOpen = memberId === id && (step === STEP_FAILED || (step === STEP_FILL && isWaiting))
      return isOpen ? VerifyStatus.VERIFY_FAILED : verifyStatus
    },
    /** The way of an application to its present step. */
    flows(member: Member, role: RoleName | undefined) {
      const step = registrationStep(member, role)
      const way = [STEP_FILL, STEP_SUBMITTED, STEP_REVIEWING, STEP_PASSED]
      return step > STEP_PASSED ? [...way.slice(0, 3), step] : way.slice(0, step + 1)
    },
  }

  /** What waits has failed for its applicant as soon as one of its items has: nobody passes it before that is mended. */
  function registrationStep(member: Member, role: RoleName | undefined) {
    const step = (role && qualifications.registration(member.id, role)?.step) ?? STEP_FILL
    const isWaiting = step === STEP_SUBMITTED || step === STEP_REVIEWING
    const isRefused = () => Object.entries(status(member, role!)).some(([item, state]) => !state && isAudited(item))
    return isWaiting && isRefused() ? STEP_FAILED : step
  }
}
export type Applications = ReturnType<typeof createApplications>
