/** The audit desk and the members whom administrators manage. */
import type { AuditItem, AuditType, ManagedUser, UserOverview } from '../../src/types/audit'
import { ApplyFlowStep, SignStatus } from '../../src/types/onboarding'
import { VerifyStatus } from '../../src/types/options'
import { administrators, roleTable, workingRoles } from '../../src/types/user'
import { timeText } from '../format'
import type { Call, Routes } from '../kit'
import { Refused, found } from '../refused'
import { matches } from '../search'
import { hasWritten, type Audited } from '../world/audits'
import { faceOf, isFilledIn } from '../world/qualifications'
import { isBelow, isWorking, namedPersona, payeeRole } from '../world/roles'
import { asWritten, verdictBasis } from '../world/shelves'
import { inState, type Listed } from './qualifications'

function waiting(call: Call): AuditItem[] {
  const me = call.need(...administrators)
  const { desks, people, follows, oversight } = call.world
  const wanted = call.text('type')
  // Filtering and sorting come before the rows are made, because they need the owner, the writers
  // and the date, which the last step removes or turns into text.
  return (
    [...desks]
      .filter(([type]) => !wanted || type === wanted)
      .flatMap(([type, desk]) => desk.waiting().map(item => ({ ...item, type, tag: desk.name })))
      // What is his own another administrator decides on.
      .filter(item => oversight.mayJudge(me, item.owner, item.memberId) && !hasWritten(me, item))
      .sort((one, other) => +other.createTime - +one.createTime)
      .flatMap(({ createTime, values, owner: _, writers: __, ...item }) => {
        const member = people.byId(item.memberId)
        // Returning an empty list drops the item, so this one step both filters and converts. The
        // keywords are compared with the nickname and with each submitted value.
        if (!matches(call.text('keywords'), member.nickname, ...values.map(({ value }) => value))) return []
        return {
          ...item,
          nickname: member.nickname,
          icon: member.icon,
          followStatus: follows.isFollowing(call.me.id, member.id) ? 1 : 0,
          tagColor: desks.get(item.type)!.verdict ? 'warning' : 'primary',
          createTimeCh: timeText(createTime),
          values: JSON.stringify(values),
        }
      })
  )
}

function decide(call: Call) {
  const { type, agree, orderId, revision } = call.body
  const isPassed = Number(agree) === 1
  const remarks = String(call.body.remarks ?? '').trim()
  // These functions are taken off their desk and called on their own, so they must not rely on
  // `this`. The inner `decide` hides the route of the same name. A type without a verdict can be
  // listed but not decided here.
  const { byId, ownerOf, decide } = found(call.world.desks.get(type as AuditType)?.verdict, '审批类型')
  if (!isPassed && !remarks) throw new Refused('请说明不通过的原因')
  const audited = byId(Number(orderId))
  // Only the check counts, as the result is not used; it runs before any right is looked at.
  call.world.people.named(audited.memberId)
  const written = asWritten(audited)
  // Whoever wrote the content can neither pass it nor decide on it while it is pending. What
  // remains to him is to withdraw his own content after it was decided.
  if (hasWritten(call.me, written) && (isPassed || written.verifyStatus === VERIFY_PENDING))
    throw new Refused('您修改的内容请由其他管理员审批')
  const owner = ownerOf(Number(orderId))
  call.judge(owner)
  // Being allowed to judge is not enough for a registration: nobody decides on a role above his
  // own.
  if (type === 'ROLE_REGISTER' && isBelow(call.me, owner.role))
    throw new Refused('您的权限低于该身份，请由更高权限的管理员处理')
  // The revision that the page showed is passed on with the verdict, so the desk can tell which
  // version was meant.
  decide(Number(orderId), isPassed, remarks, revision)
  return 1
}

/** One row a registration, the newest first. Who has only bought the card of members is nobody's to manage. */
function managedUsers(call: Call): ManagedUser[] {
  call.need(...administrators)
  const { qualifications, follows, people } = call.world
  const role = call.text('role')
  // Registrations of members who are no longer in this list are dropped before `byId` is asked for
  // them below. A set keeps the lookup quick for long lists.
  const members = new Set(people.members.map(({ id }) => id))
  return inState(call, qualifications.registrations.records)
    .filter(({ role, step }) => isWorking(role) && step !== ApplyFlowStep.STEP_FILL)
    .filter(record => members.has(record.memberId) && call.oversees(record) && (!role || record.role === role))
    .map(record => ({ ...record, ...faceOf(people.byId(record.memberId), record) }))
    .filter(record => matches(call.text('keywords'), record.nickName, record.tel))
    .sort((one, other) => +other.createTime - +one.createTime)
    .map(record => ({
      userId: record.memberId,
      adminId: record.id,
      userType: roleTable[record.role].type,
      typeCh: roleTable[record.role].name,
      userName: record.nickName,
      userPhoto: record.icon,
      nickName: record.nickName,
      icon: record.icon,
      createTime: timeText(record.createTime),
      verifyStatus: record.verifyStatus === VerifyStatus.VERIFY_PASSED ? 1 : 0,
      adminStatus: record.verifyStatus,
      followStatus: follows.isFollowing(call.me.id, record.memberId) ? 1 : 0,
    }))
}

/**
 * `decide` above uses one of these too. That works because it runs only when a call comes in,
 * after the whole module has been loaded.
 */
const { VERIFY_FAILED, VERIFY_PASSED, VERIFY_PENDING } = VerifyStatus
/**
 * Translates the steps of signing into the states of an audit, so that the overview shows both
 * alike. Both middle steps count as pending, and the type demands an entry for each step.
 */
const signStates: Record<SignStatus, VerifyStatus> = {
  [SignStatus.SIGN_NONE]: VERIFY_FAILED,
  [SignStatus.SIGN_WAITING]: VERIFY_PENDING,
  [SignStatus.SIGN_REVIEWING]: VERIFY_PENDING,
  [SignStatus.SIGN_DONE]: VERIFY_PASSED,
}

/** What a registration holds; the state is that of the record to look at first. */
function overview(call: Call): UserOverview[] {
  const { world } = call
  call.need(...administrators)
  const named = namedPersona(world.people, call.number('adminId') ?? 0)
  if (!call.oversees(named)) throw new Refused('没有权限')
  const { member, role } = named
  const { registrations, identities, experiences, accounts, companies, brands } = world.qualifications
  const ofRole = <Record extends { role: string }>(records: Record[]) => records.filter(record => record.role === role)
  // Their lists show all of them that the administrator looks after.
  const all = <Record extends Audited>({ records, ownerOf }: Listed<Record>) =>
    records.filter(record => record.memberId === member.id && call.oversees(ownerOf(record)))
  // Several of these lists still hold records of other members; they are narrowed to the member
  // further down. Bank accounts go by the role that is paid, which can differ from the role being
  // viewed.
  const audited: Record<string, Audited[]> = {
    BASIC: ofRole(registrations.records).filter(isFilledIn),
    REAL: identities.records,
    SHOP: ofRole(all(world.shops)),
    EXPER: ofRole(experiences.records),
    BANK: accounts.records.filter(record => record.role === payeeRole(role)),
    QUALI: all(companies),
    BRAND: all(brands),
  }
  // The first pending record stands for its kind, or else the first of all. With three companies
  // of which the second is pending, the entry counts 3 but carries the state and id of the second.
  // A kind without records gets no entry.
  const records = Object.entries(audited).flatMap(([type, records]) => {
    const own = records.filter(record => record.memberId === member.id)
    const first = own.find(record => asWritten(record).verifyStatus === VERIFY_PENDING) ?? own[0]
    return first
      ? {
          type,
          counts: own.length,
          verifyStatus: asWritten(first).verifyStatus,
          orderId: first.id,
          ...verdictBasis(first),
        }
      : []
  })

  const contracts = world.contracts.for(role)
  const fees = ofRole(world.deposits.fees).filter(({ memberId }) => memberId === member.id)
  /** Beside the audit, and without a record that could be decided on. */
  const running = (type: string, counts: number, verifyStatus: VerifyStatus) =>
    counts ? [{ type, counts, verifyStatus, orderId: 0 }] : []
  // Contracts and fees appear only if there are any, while signing is shown with a count of 0 as
  // well. A single bill that still waits makes the fees pending, even if the others are settled.
  return [
    ...records,
    ...running('CONTRACT', contracts.length, world.contracts.areSigned(member, role) ? VERIFY_PASSED : VERIFY_PENDING),
    { type: 'LABOR', counts: 0, verifyStatus: signStates[member.signStatus], orderId: 0 },
    ...running('FEE', fees.length, fees.some(({ bill }) => bill.status === 'wait') ? VERIFY_PENDING : VERIFY_PASSED),
  ]
}

export const auditRoutes: Routes = {
  'GET /mall/user/my/audit': call => {
    // Cut to a page first, so that only the registrations actually shown are marked as seen; those
    // on later pages stay unmarked until someone gets there.
    const page = call.page(waiting(call))
    // Whoever applied sees that somebody has begun to look at it.
    for (const { type, orderId } of page.list) if (type === 'ROLE_REGISTER') call.world.qualifications.seen(orderId)
    return page
  },
  'GET /mall/user/audit/select': ({ world }) => [...world.desks].map(([value, { name }]) => ({ name, value })),
  'POST /mall/user/audit': decide,
  'GET /mall/user/my/users': call => call.page(managedUsers(call)),
  'GET /mall/user/admin/type/select': () => workingRoles.map(value => ({ name: roleTable[value].name, value })),
  'GET /mall/user/stat/overview': overview,
}
