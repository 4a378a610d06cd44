/**
 * Records that their owners keep and change, and the verdicts on them. A record holds what counts, and everybody reads it
 * as it stands. What its owner has changed since it passed lies beside it, as a draft with an audit state of its own.
 */
import type { VerdictBasis } from '../../src/types/audit'
import { VerifyStatus } from '../../src/types/options'
import type { RoleName } from '../../src/types/user'
import type { Ids } from '../ids'
import { now } from '../clock'
import { Refused, checkRead, lookup, movedOn } from '../refused'
import { isPassed, isSame, nextRevision, type AuditDesks, type Audited, type Kind } from './audits'
import type { Notices } from './notices'
import type { Member } from './people'
import { centreOf, isForPlatform, type Owned } from './roles'

/** What is changed in each of them, and how the audit of that stands. */
const drafts = new WeakMap<object, object>()
/** A record as it was written last: for its owner's own pages, and for the audit. A draft makes it a copy. */
export const asWritten = <Record extends Partial<Audited> | undefined>(record: Record): Record =>
  record && drafts.has(record)
    ? { ...record, ...drafts.get(record), hasPassed: record.verifyStatus === VerifyStatus.VERIFY_PASSED }
    : record
/** The same as long as the change waits; one that was refused is left out. */
export function inAudit<Record extends Pick<Audited, 'verifyStatus'> | undefined>(record: Record): Record {
  const written = asWritten(record)
  return written && isWaiting(written) ? written : record
}
export const dropDraft = (record: object) => void drafts.delete(record)

const isWaiting = ({ verifyStatus }: Pick<Audited, 'verifyStatus'>) => verifyStatus === VerifyStatus.VERIFY_PENDING
/** What an administrator has to know of a record before his verdict. */
export const verdictBasis = (record: Audited): VerdictBasis => ({
  revision: record.revision ?? 0,
  hasPassed: isPassed(record),
  hasEnded: record.barred === 'ended' && drafts.has(record),
})

/** What rests on a record, with the role in which its owner has it. */
interface Use {
  name: string
  role: RoleName
}

/**
 * The records of one kind. Those that wait stand on the desk for audits, and who owns one hears of its verdict.
 */
export function createShelf<Data extends object>(ids: Ids, desks: AuditDesks, notices: Notices, kind: Kind<Data>) {
  type Stored = Audited & Data
  const records: Stored[] = []
  const { find, byId } = lookup(records, kind.name)
  const ownerOf = (record: Stored): Owned => ({ memberId: record.memberId, role: kind.role(record) })
  /** The last verdict on each, with the revision to which it led. */
  const verdicts = new WeakMap<Stored, Partial<Audited>>()

  /**
   * Tells the owner of a record something about it, as he has written it or as it is `meant`; in some state there is
   * something for him to do.
   */
  function inform(
    record: Stored,
    write: (subject: string) => string,
    state: () => VerifyStatus,
    meant = asWritten(record),
  ) {
    const name = kind.title?.(meant)
    notices.tell({
      memberId: record.memberId,
      messageType: kind.notice,
      rel: centreOf(kind.role(record)),
      relId: record.id,
      relName: () => kind.title?.(asWritten(record)),
      content: write(name ? `${kind.name}「${name}」` : kind.name),
      state: () => (records.includes(record) ? state() : VerifyStatus.VERIFY_PASSED),
    })
  }
  function tell(record: Stored, verdict: Pick<Audited, 'verifyStatus' | 'rejectDescribe'> = asWritten(record)) {
    const hasPassed = isPassed(verdict)
    const outcome = hasPassed ? '已通过审核' : `未通过审核：${verdict.rejectDescribe}`
    inform(
      record,
      subject => `您的${subject}${outcome}`,
      // Good news stays that, whatever becomes of the record; a refusal is dealt with once that has passed or is gone.
      () => (hasPassed || kind.isReplaced?.(record) ? VerifyStatus.VERIFY_PASSED : asWritten(record).verifyStatus),
      // What was refused since it ended doesn't come back with it.
      hasPassed ? record : undefined,
    )
  }

  /** Runs whenever the record itself has changed. */
  function settle(record: Stored) {
    if (isPassed(record)) {
      delete record.writers
      delete record.barred
    }
    kind.onChange?.(record)
  }

  /** A change that waits is decided on; where none does, it is the record itself. */
  function decide(id: number, agree: boolean, remarks = '', read?: unknown) {
    const record = byId(id)
    const written = asWritten(record)
    const { revision = 0 } = record
    const verdict = {
      verifyStatus: agree ? VerifyStatus.VERIFY_PASSED : VerifyStatus.VERIFY_FAILED,
      rejectDescribe: agree ? '' : remarks,
    }
    const isEnding = !agree && !isWaiting(written) && isPassed(record)
    const isRead = (state: number) => read === undefined || Number(read) === state
    // Sent again after a lost answer it counts once; who has read what the first one led to can mean another one.
    if (isRead(revision - 1) && isSame({ ...verdict, revision }, verdicts.get(record) ?? {})) return
    if (isRead(revision) && isSame(verdict, written) && !isEnding) return
    // Only who has seen that a record is decided already can decide otherwise.
    const mayDecide = isWaiting(written) || (kind.isReversible && read !== undefined)
    const happened = `该${kind.name}${isWaiting(written) ? '已修改' : '已审批'}，请刷新后查看`
    if (!mayDecide) throw movedOn(happened, revision)
    checkRead(read, revision, happened)
    // What was refused comes in by a pass as long as the record counts, and not with one that has ended.
    const takesIn = agree && (isWaiting(written) || isPassed(record))
    if (agree) kind.mayPass?.(takesIn ? written : record)

    record.revision = revision + 1
    verdicts.set(record, { ...verdict, revision: record.revision })
    const draft = drafts.get(record)
    if (draft && !agree && !isEnding) Object.assign(draft, verdict)
    else {
      if (takesIn) Object.assign(record, draft)
      if (takesIn || isEnding) drafts.delete(record)
      if (!agree) record.barred = isEnding ? 'ended' : (record.barred ?? 'refused')
      Object.assign(record, verdict)
      settle(record)
    }
    tell(record, verdict)
  }

  desks.set(kind.type, {
    name: kind.name,
    waiting: () =>
      records.flatMap(record => {
        const written = asWritten(record)
        if (!isWaiting(written)) return []
        return {
          orderId: record.id,
          memberId: record.memberId,
          owner: ownerOf(record),
          writers: written.writers,
          createTime: written.createTime,
          ...verdictBasis(record),
          url: kind.url(written),
          values: kind.values(written),
        }
      }),
    verdict: { records, byId, ownerOf: id => ownerOf(byId(id)), tell: id => tell(byId(id)), decide },
  })

  const users: ((record: Stored) => Use[])[] = []
  const usesOf = (record: Stored) => users.flatMap(uses => uses(record))

  const {
    mayChange = (editor, { memberId }) => editor.id === memberId || isForPlatform(editor),
    waits: needsAudit = (_, editor) => !isForPlatform(editor),
  } = kind
  /** A record that the member may change. */
  function own(member: Member, id: number) {
    const record = byId(id)
    if (!mayChange(member, ownerOf(record))) throw new Refused('没有权限')
    return record
  }

  /** Who wrote what of these data has not passed yet, once a member has saved them: he writes what he changes. */
  function writersOf(old: Stored, data: Data, { id }: Member) {
    const before = asWritten(old)
    const isNew = (key: string) => !isPassed(old) || data[key as keyof Data] !== old[key as keyof Data]
    const changed = Object.keys(data).filter(key => data[key as keyof Data] !== before[key as keyof Data])
    const written = { ...before.writers, ...Object.fromEntries(changed.map(key => [key, id])) }
    return Object.fromEntries(Object.entries(written).filter(([key]) => isNew(key)))
  }
  /** What one administrator has changed only he or its owner changes on until it has passed: another has to pass it. */
  const isReserved = ({ id }: Member, record: Stored) =>
    id !== record.memberId &&
    Object.values(asWritten(record).writers ?? {}).some(writer => writer !== id && writer !== record.memberId)

  return {
    records,
    find,
    byId,
    ownerOf,
    decide,
    isReserved,
    save(member: Member, data: Data, id = 0): Stored {
      const old = id ? own(member, id) : undefined
      if (old && isReserved(member, old))
        throw new Refused(`该${kind.name}由其他管理员修改，通过前只有他或本人可以再改`)
      const isForeign = !!kind.takesTwo && !!old && old.memberId !== member.id
      const waits = isForeign || needsAudit(data, member)
      const revision = nextRevision(old)
      const written = {
        ...data,
        hasPassed: undefined,
        verifyStatus: waits ? VerifyStatus.VERIFY_PENDING : VerifyStatus.VERIFY_PASSED,
        rejectDescribe: '',
        createTime: now(),
        writers: old && kind.takesTwo ? writersOf(old, data, member) : undefined,
        revision,
      }
      if (!old) {
        const record = { id: ids.next(), memberId: member.id, ...written }
        records.unshift(record)
        settle(record)
        return record
      }
      const isNews = !waits && !isPassed(asWritten(old)) && old.memberId !== member.id
      old.revision = revision
      if (waits && (isPassed(old) || old.barred === 'ended')) {
        const isNew = ([key, value]: [string, unknown]) => value !== old[key as keyof Stored]
        drafts.set(old, Object.fromEntries(Object.entries(written).filter(isNew)))
      } else {
        drafts.delete(old)
        Object.assign(old, written)
        settle(old)
      }
      // What an administrator lets pass by saving it, its owner hears of as by a verdict.
      if (isNews) tell(old)
      if (isForeign)
        inform(
          old,
          subject => `管理员修改了您的${subject}，由其他管理员审核后生效。如有疑问，请联系客服`,
          // He can look at it until somebody has decided, or changed it again.
          () => (old.revision === revision ? VerifyStatus.VERIFY_FAILED : VerifyStatus.VERIFY_PASSED),
        )
      return old
    },
    of: (member: Member) => records.filter(record => mayChange(member, ownerOf(record))),
    own,
    /** The record that this member keeps with just these data: sent again after a lost answer, they are no second one. */
    same: ({ id }: Member, data: Data) =>
      records.find(record => record.memberId === id && isSame(data, asWritten(record)))?.id,
    /** Those that rest on something, as they stand or as they are to be; each as its owner reads it. */
    restingOn: (rests: (record: Stored) => boolean) =>
      records.filter(record => [record, asWritten(record)].some(rests)).map(asWritten<Stored>),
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
