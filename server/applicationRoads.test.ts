/**
 * Plays whatever an applicant and two administrators can do about a role, its papers, fees and card, in every order:
 * nobody gets stuck, and nobody is asked for what is due in a role that he lacks.
 */
import { expect, test } from 'vitest'
import { ApplyFlowStep } from '../src/types/onboarding'
import { VerifyStatus } from '../src/types/options'
import { UserType } from '../src/types/user'
import { ask, walkAllRoads, type Move } from './roads'
import { createWorld, type World } from './world'
import type { Member } from './world/people'
import { isPassed, isSame } from './world/audits'
import { asWritten } from './world/shelves'

/**
 * The order matters to begin(), which makes one member for each side and takes them apart by
 * position.
 */
const sides = ['applicant', 'one', 'two'] as const
type Side = (typeof sides)[number]
/**
 * The world and its three actors. The two flags are kept by the steps themselves, as a second
 * record against which the state of the world is checked.
 */
interface Scene extends Record<Side, Member> {
  world: World
  /** The last word of an administrator about the role was a refusal. */
  isRefused?: boolean
  /** That refusal has taken the role, and he has not applied for it since. */
  isTaken?: boolean
}

const region = '430102'
/**
 * Starts from a world without the samples, so that few states are possible. The one card on sale
 * is there for the step that buys it.
 */
function begin(): Scene {
  const world = createWorld()
  world.memberships.cards.push({ skuId: 3, type: UserType.seller, name: '创客', price: 9, oldPrice: 9, equity: [] })
  const [applicant, one, two] = sides.map(side => world.people.addMember('13800000001', side))
  for (const administrator of [one, two]) administrator.roles.push('admin')
  return { world, applicant, one, two }
}

/**
 * The applicant's three papers, under the names that the audit call takes as its type, so decide()
 * can use one key for both. A paper not handed in yet is undefined.
 */
const papersOf = ({ world: { qualifications }, applicant: { id } }: Scene) => ({
  ROLE_REGISTER: qualifications.registration(id, 'seller'),
  MEMBER_REAL: qualifications.identityOf(id),
  BANK: qualifications.accountOf(id, 'seller'),
})
/**
 * Fees and deposits of the applicant that still wait to be paid; paid and revoked ones don't
 * count.
 */
const unpaid = ({ world, applicant }: Scene) =>
  world.deposits.fees.filter(({ memberId, bill }) => memberId === applicant.id && bill.status === 'wait')
const hasLeft = ({ world, applicant }: Scene) => world.people.hasLeft(applicant.id)

/** What somebody does, by what it is about; a step that can't be taken is refused. */
type Step = (scene: Scene, by: Side) => unknown
const basics = { nickName: '小雨', icon: '/i.png', tel: '13800000001', address: '八一路', position: region, region }
const idcard = { name: '林晓雨', idcardNo: '430102199003074515', idcardPicF: '/f', idcardPicB: '/b' }
const bank = {
  type: 2,
  bankNo: '0',
  bankOwner: '林晓雨',
  bankName: '中国银行',
  bankAddress: '芙蓉支行',
  bankTel: '13800000001',
}

/** Each administrator mends something else, and the owner leaves that as it is. */
const mended: Record<Side, object> = { applicant: {}, one: { bankNo: '1' }, two: { bankName: '长沙银行' } }
/**
 * Serves the owner and both administrators. The form starts from the last written version, not
 * from the one in force, so corrections add up: after "one" has set bankNo to 1, "two" changes
 * bankName and keeps that 1. Each save needs a fresh picture code, which is asked for and answered
 * on the spot.
 */
const saveAccount: Step = (scene, by) => {
  const { codes } = scene.world
  codes.picture('phone')
  const proof = { deviceNo: 'phone', checkCode: codes.answerOf('phone') }
  const old = asWritten(papersOf(scene).BANK)
  const form = { ...bank, ...old, ...mended[by], ...proof, bankId: old?.id, role: 'seller' }
  ask(scene.world, scene[by], 'POST /mall/user/apply/bank', form)
}
/**
 * Makes a step that passes (1) or refuses (0) one kind of paper, and checks by itself what the
 * verdict has done to it.
 */
const decide =
  (type: keyof ReturnType<typeof papersOf>, agree: 0 | 1): Step =>
  (scene, by) => {
    // All of this is read before the verdict, because the verdict changes the record and the roles
    // that the checks below compare with.
    const record = papersOf(scene)[type]
    const { id: orderId, revision = 0 } = record ?? {}
    const isWaiting = asWritten(record)?.verifyStatus === VerifyStatus.VERIFY_PENDING
    const hadPassed = !!record && isPassed(record)
    // Whether the account in force holds what this administrator mends, such as bankNo 1 for
    // "one".
    const isHis = () => type === 'BANK' && isSame(mended[by], record ?? {})
    const wasHis = isHis()
    const wasHeld = scene.applicant.roles.includes('seller')
    ask(scene.world, scene[by], 'POST /mall/user/audit', { type, orderId, revision, agree, remarks: '不符' })
    // If his own correction comes into force through his own verdict, nobody else has looked at
    // it. A correction that was in force before is no fault.
    if (agree && !wasHis && isHis()) throw new Error('he has passed what he wrote')
    // A refusal counts as taking the role if the role was held, and a further refusal doesn't undo
    // that; a pass clears both flags.
    if (type === 'ROLE_REGISTER')
      Object.assign(scene, { isRefused: !agree, isTaken: !agree && (wasHeld || scene.isTaken) })
    // Refusing a change that waits on a passed paper ends only the change, so the paper stays
    // passed. Refusing a passed paper with nothing waiting ends the paper itself.
    const goesOn = !!agree || (hadPassed && isWaiting)
    if (record && isPassed(record) !== goesOn) throw new Error('a refusal has ended too little or too much')
  }
/**
 * Does nothing while something is unpaid. Without that limit the fees could pile up and the states
 * would never run out.
 */
const charge =
  (depositType: string): Step =>
  (scene, by) => {
    // One at a time is enough.
    if (unpaid(scene).length) return
    const fee = { adminId: scene.applicant.roleIds.sellerId, depositType, deposit: '100000' }
    ask(scene.world, scene[by], 'POST /mall/user/deposit/add', fee)
  }

const own: Record<string, Step> = {
  'fills in'(scene) {
    // The flag is cleared after the call, so an application that throws leaves it as it was.
    ask(scene.world, scene.applicant, 'POST /mall/user/apply/basic', { ...basics, userType: UserType.seller })
    scene.isTaken = false
  },
  'says where he is paid': saveAccount,
  leaves: ({ world, applicant }) => ask(world, applicant, 'POST /mall/login/destroyed'),
}
/**
 * Both administrators get the same three steps, so each can correct what the other has to judge.
 */
const desk: Record<string, Step> = {
  'passes the account': decide('BANK', 1),
  'refuses the account': decide('BANK', 0),
  'corrects the account': saveAccount,
}

/**
 * One search: the steps open to each side, and a state that the goal's side must be able to reach
 * with its helpers' steps.
 */
interface Search {
  steps: Record<Side, Record<string, Step>>
  /** Where these sides have to get. */
  goal: { side: Side; helpers: Side[]; isReached(scene: Scene): boolean }
}
/** Each has what belongs together, so that it stays small. */
const searches: Record<string, Search> = {
  'papers, card and fees': {
    goal: {
      side: 'applicant',
      helpers: ['one', 'two'],
      // Leaving counts as well: an applicant who has gone is not stuck.
      isReached: scene => hasLeft(scene) || scene.applicant.roles.includes('seller'),
    },
    steps: {
      applicant: {
        ...own,
        'proves who he is': ({ world, applicant }) => ask(world, applicant, 'PUT /mall/user/apply/real', idcard),
        'buys the card'({ world: { memberships, bills }, applicant }) {
          // Applies and pays in one step, which leaves no state with an unpaid card in between.
          const { billOrderId } = memberships.apply(applicant, { skuId: 3, region, position: region })
          bills.pay(billOrderId, applicant)
        },
      },
      one: {
        passes: decide('ROLE_REGISTER', 1),
        refuses: decide('ROLE_REGISTER', 0),
        'passes the identity': decide('MEMBER_REAL', 1),
        'refuses the identity': decide('MEMBER_REAL', 0),
        'asks for a deposit': charge('1'),
        'charges a fee': charge('2'),
      },
      two: {
        'takes a fee back'(scene) {
          for (const { bill } of unpaid(scene)) ask(scene.world, scene.two, 'POST /mall/user/deposit/revoke', bill)
        },
      },
    },
  },
  'an account that two administrators correct': {
    // As long as it waits, its owner is paid nothing.
    goal: {
      side: 'one',
      helpers: ['two'],
      // Also true while there is no account at all, since nothing waits then.
      isReached: scene => asWritten(papersOf(scene).BANK)?.verifyStatus !== VerifyStatus.VERIFY_PENDING,
    },
    steps: { applicant: own, one: desk, two: desk },
  },
}

test.each(Object.entries(searches))('nobody gets stuck with %s, whatever happens', (_, { steps, goal }) => {
  // Every step of every side as a named move, whether or not it can be taken now. Once the
  // applicant has left there are none, which ends that road.
  const moves = (scene: Scene): Move<Side>[] =>
    sides.flatMap(by =>
      Object.entries(hasLeft(scene) ? {} : steps[by]).map(([name, step]) => ({
        by,
        name: `${by} ${name}`,
        run: () => void step(scene, by),
      })),
    )
  const found = walkAllRoads<Scene, Side>({
    begin,
    moves,
    // Two scenes with the same key count as the same state. Whatever can change what happens next
    // belongs in here; ids and revisions stay out, as they would make each scene look new and the
    // search endless.
    key(scene) {
      if (hasLeft(scene)) return 'left'
      const { ROLE_REGISTER: applied, MEMBER_REAL: identity, BANK: account } = papersOf(scene)
      // Names the writers of the pending account by side and not by member id, because who wrote
      // it decides who may pass it.
      const writers = sides.filter(side => Object.values(asWritten(account)?.writers ?? {}).includes(scene[side].id))
      return JSON.stringify([
        ...[
          scene.isRefused,
          scene.isTaken,
          applied?.step,
          applied?.barred,
          applied?.isGranted,
          scene.applicant.roles,
          unpaid(scene).map(({ type }) => type.name),
        ],
        ...[identity, account].flatMap(paper => [paper?.verifyStatus, asWritten(paper)?.verifyStatus, paper?.barred]),
        ...[account, asWritten(account)].flatMap(account => [account?.bankNo, account?.bankName]),
        writers,
      ])
    },
    // What must not be true in any state, whichever road led there: a role held against the last
    // refusal, a role held while its application is not at the passed step, or a deposit due from
    // somebody without the role. Other fees may be due without it.
    fault(scene) {
      const isHeld = scene.applicant.roles.includes('seller')
      if (isHeld && scene.isRefused) return 'he has a role that was refused'
      if (isHeld && papersOf(scene).ROLE_REGISTER?.step !== ApplyFlowStep.STEP_PASSED)
        return 'he applies for what he has'
      if (!isHeld && unpaid(scene).some(({ type }) => type.isDeposit)) return 'a deposit is due without its role'
    },
    goals: [
      goal,
      { side: 'applicant', helpers: ['two'], isReached: hasLeft },
      // A slip is undone without him, however he has come by the role.
      { side: 'one', helpers: [], isReached: scene => hasLeft(scene) || !scene.isTaken },
    ],
  })
  // Guards against a search that ends at once, for instance because every step is refused, and so
  // would find no fault.
  expect(found).toBeGreaterThan(20)
})
