/**
 * Records that their owners keep and change, and the verdicts on them. What has passed its audit counts while a change
 * waits for one, and again once that is refused.
 */
import type { VerdictBasis } from '../../src/types/audit'
import { VerifyStatus } from '../../src/types/options'
import type { RoleName } from '../../src/types/user'
import type { Ids } from '../ids'
import { now } from '../clock'
import { Refused, checkRead, lookup, movedOn } from '../refused'
import { isPassed, isSame, stateAfterSave, type AuditDesks, type Audited, type Kind } from './audits'
import type { Notices } from './notices'
import type { Member } from './people'
import { centreOf, isForPlatform, type Owned } from './roles'

/** What was changed in a record since it has passed, as it was then. */
const former = new WeakMap<object, object>()
/** A record as it counts, and as others read it: without a change that waits for its audit, or was refused. */
export const asPassed = <Record extends object | undefined>(record: Record): Record =>
  record && former.has(record) ? { ...record, ...former.get(record) } : record
/** Whether some of a record counts: it has passed, and no verdict has ended it since. */
export const counts = (record: Audited) => isPassed(asPassed(record))
/** Those of which a verdict has left nothing that counts; so they stay while they wait again, until one lets them pass. */
const barred = new WeakSet<object>()
export const isBarred = (record: object) => barred.has(record)
/** What an administrator has to know of a record before his verdict. */
export const verdictBasis = (record: Audited): VerdictBasis => ({
  revision: record.revision ?? 0,
  hasPassed: counts(record),
})

/** What was refused of records that are sold as they stand: these go on as they had passed. */
const refused = new WeakMap<object, object>()
/** A record as its owner reads it, with the change that was refused: he mends that. */
export const asWritten = <Record extends object | undefined>(record: Record): Record =>
  record && refused.has(record) ? { ...record, ...refused.get(record) } : record

/**
 * Has others read a record as it stands until what is changed in it now has passed. Meanwhile it counts, unless a verdict
 * has ended it.
 */
function keepPassed<Stored extends Audited>(record: Stored, data: Partial<Stored>, state: Partial<Audited>) {
  const isCounting = counts(record)
  if (!isCounting && !former.has(record)) return
  const changed = (Object.keys(data) as (keyof Stored)[]).filter(key => data[key] !== record[key])
  const kept = isCounting ? [...changed, ...(Object.keys(state) as (keyof Stored)[])] : changed
  former.set(record, { ...Object.fromEntries(kept.map(key => [key, record[key]])), ...former.get(record) })
}
/** Drops what was changed in a record and has not passed. */
export function dropChange(record: object) {
  Object.assign(record, former.get(record))
  // It has passed once: what is changed from now on is told apart from that.
  former.set(record, {})
  refused.delete(record)
}
/** The same, and keeps for its owner what he has written. */
function setChangeAside(record: Audited) {
  const { revision } = record
  const changed = Object.keys(former.get(record)!) as (keyof Audited)[]
  const written = Object.fromEntries(changed.map(key => [key, record[key]]))
  dropChange(record)
  refused.set(record, written)
  Object.assign(record, { revision })
}

/**
 * Puts the records of one kind on the desk: those that wait stand there, and who owns one hears of its verdict.
 * Answers how to find one, and how to decide on it.
 */
function auditOn<Data extends object>(
  desks: AuditDesks,
  notices: Notices,
  records: (Audited & Data)[],
  kind: Kind<Data>,
) {
  const { find, byId } = lookup(records, kind.name)

  /** A change that waits is decided on; where none does, it is what counts, or has ended. */
  function decide(id: number, agree: boolean, remarks = '', read?: unknown) {
    const decided = byId(id)
    const { revision = 0 } = decided
    const verdict = {
      verifyStatus: agree ? VerifyStatus.VERIFY_PASSED : VerifyStatus.VERIFY_FAILED,
      rejectDescribe: agree ? '' : remarks,
    }
    const isWaiting = decided.verifyStatus === VerifyStatus.VERIFY_PENDING
    const isEnding = !agree && !isWaiting && counts(decided)
    // Sent again after a lost answer it counts once; who has read what the first one led to can mean another one.
    const meant = read === undefined ? revision - 1 : Number(read)
    if (isSame(verdict, asWritten(decided)) && (meant === revision - 1 || (meant === revision && !isEnding))) return
    // Only who has seen that a record is decided already can decide otherwise.
    const mayDecide = isWaiting || (kind.isReversible && read !== undefined)
    const happened = `该${kind.name}${isWaiting ? '已修改' : '已审批'}，请刷新后查看`
    if (!mayDecide) throw movedOn(happened, revision)
    checkRead(read, revision, happened)
    if (agree) kind.mayPass?.(decided)
    if (isEnding) dropChange(decided)
    Object.assign(decided, verdict, { revision: revision + 1 })
    tell(decided)
    if (!agree && kind.isPausedByChange && counts(decided)) setChangeAside(decided)
    settle(decided)
  }
  /** Runs after each change of a record. */
  function settle(record: Audited & Data) {
    if (isPassed(record)) {
      former.delete(record)
      delete record.writers
    }
    if (counts(record)) barred.delete(record)
    else if (record.verifyStatus === VerifyStatus.VERIFY_FAILED) barred.add(record)
    kind.onChange?.(record)
  }

  /** Tells the owner of a record something about it; in some state there is something for him to do. */
  function inform(record: Audited & Data, write: (subject: string) => string, state: () => VerifyStatus) {
    const relName = () => kind.title?.(asWritten(record))
    const name = relName()
    notices.tell({
      memberId: record.memberId,
      messageType: kind.notice,
      rel: centreOf(kind.role(record)),
      relId: record.id,
      relName,
      content: write(name ? `${kind.name}「${name}」` : kind.name),
      state: () => (records.includes(record) ? state() : VerifyStatus.VERIFY_PASSED),
    })
  }
  function tell(decided: Audited & Data) {
    const hasPassed = isPassed(decided)
    const verdict = hasPassed ? '已通过审核' : `未通过审核：${decided.rejectDescribe}`
    inform(
      decided,
      subject => `您的${subject}${verdict}`,
      // Good news stays that, whatever becomes of the record; a refusal is dealt with once that has passed or is gone.
      () => (hasPassed || kind.isReplaced?.(decided) ? VerifyStatus.VERIFY_PASSED : asWritten(decided).verifyStatus),
    )
  }
  /** Takes in what somebody has changed. What an administrator lets pass by that, its owner hears of as by a verdict. */
  function change(old: Audited & Data, changed: Partial<Audited & Data>, editor: Member) {
    const hadPassed = isPassed(asWritten(old))
    refused.delete(old)
    Object.assign(old, changed)
    if (!hadPassed && isPassed(old) && old.memberId !== editor.id) tell(old)
    return old
  }

  const ownerOf = (record: Audited & Data): Owned => ({ memberId: record.memberId, role: kind.role(record) })
  desks.set(kind.type, {
    name: kind.name,
    waiting: () =>
      records
        .filter(record => record.verifyStatus === VerifyStatus.VERIFY_PENDING)
        .map(record => ({
          orderId: record.id,
          memberId: record.memberId,
          owner: ownerOf(record),
          writers: record.writers,
          createTime: record.createTime,
          ...verdictBasis(record),
          url: kind.url(record),
          values: kind.values(record),
        })),
    verdict: { records, byId, ownerOf: id => ownerOf(byId(id)), tell: id => tell(byId(id)), decide },
  })
  return { find, byId, ownerOf, decide, settle, change, inform }
}

/** What rests on a record, with the role in which its owner has it. */
interface Use {
  name: string
  role: RoleName
}

/** The records of one kind. */
export function createShelf<Data extends object>(ids: Ids, desks: AuditDesks, notices: Notices, kind: Kind<Data>) {
  type Stored = Audited & Data
  const records: Stored[] = []
  const { find, byId, ownerOf, decide, settle, change, inform } = auditOn(desks, notices, records, kind)

  const users: ((record: Stored) => Use[])[] = []
  const usesOf = (record: Stored) => users.flatMap(uses => uses(record))

  const { mayChange = (editor, { memberId }) => editor.id === memberId || isForPlatform(editor) } = kind
  /** A record that the member may change. */
  function own(member: Member, id: number) {
    const record = byId(id)
    if (!mayChange(member, ownerOf(record))) throw new Refused('没有权限')
    return record
  }

  /** Who wrote what of these data has not passed yet, once a member has saved them: he writes what he changes. */
  function writersOf(old: Stored, data: Data, { id }: Member) {
    const before = counts(old) ? asPassed(old) : undefined
    const isNew = (key: string) => data[key as keyof Data] !== before?.[key as keyof Data]
    const changed = Object.keys(data).filter(key => data[key as keyof Data] !== old[key as keyof Data])
    const written = { ...old.writers, ...Object.fromEntries(changed.map(key => [key, id])) }
    return Object.fromEntries(Object.entries(written).filter(([key]) => isNew(key)))
  }
  /** What one administrator has changed only he or its owner changes on until it has passed: another has to pass it. */
  const isReserved = ({ id }: Member, record: Stored) =>
    id !== record.memberId &&
    Object.values(record.writers ?? {}).some(writer => writer !== id && writer !== record.memberId)

  return {
    records,
    find,
    byId,
    ownerOf,
    decide,
    shown: asPassed<Stored>,
    isReserved,
    /** All that have passed, or those among some, each as it has. */
    passed: (among = records) => among.map(asPassed).filter(isPassed),
    save(member: Member, data: Data, id = 0): Stored {
      const old = id ? own(member, id) : undefined
      if (old && isReserved(member, old))
        throw new Refused(`该${kind.name}由其他管理员修改，通过前只有他或本人可以再改`)
      const isForeign = !!kind.takesTwo && !!old && old.memberId !== member.id
      const writers = old && kind.takesTwo ? writersOf(old, data, member) : undefined
      const state = { ...stateAfterSave(member, old), createTime: now(), writers }
      if (isForeign || kind.alwaysWaits?.(data, member)) state.verifyStatus = VerifyStatus.VERIFY_PENDING
      if (old) keepPassed(old, data, state)
      const record = old
        ? change(old, { ...data, ...state }, member)
        : { id: ids.next(), memberId: member.id, ...state, ...data }
      if (!old) records.unshift(record)
      settle(record)
      const { revision } = record
      if (isForeign)
        inform(
          record,
          subject => `管理员修改了您的${subject}，由其他管理员审核后生效。如有疑问，请联系客服`,
          // He can look at it until somebody has decided, or changed it again.
          () => (record.revision === revision ? VerifyStatus.VERIFY_FAILED : VerifyStatus.VERIFY_PASSED),
        )
      return record
    },
    of: (member: Member) => records.filter(record => mayChange(member, ownerOf(record))),
    own,
    /** The record that this member keeps with just these data: sent again after a lost answer, they are no second one. */
    same: ({ id }: Member, data: Data) => records.find(record => record.memberId === id && isSame(data, record))?.id,
    /** Those that rest on something, as they count or as they are to be. */
    restingOn: (rests: (record: Stored) => boolean) => records.filter(record => [record, asPassed(record)].some(rests)),
    /** Takes a way to find what rests on a record. While something does, the record can't be deleted. */
    isUsedBy: (uses: (record: Stored) => Use[]) => void users.push(uses),
    usesOf,
    remove(member: Member, id: number) {
      const record = own(member, id)
      const [use, ...others] = usesOf(record)
      if (use) {
        const count = others.length ? `等${others.length + 1}处` : ''
        throw new Refused(`${use.name}${count}正在使用该${kind.name}，请先更换再删除`)
      }
      records.splice(records.indexOf(record), 1)
    },
  }
}
export type Shelf<Data extends object> = ReturnType<typeof createShelf<Data>>
