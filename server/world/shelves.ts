/** Records that their owners keep and change: what has passed its audit counts while a change waits for one. */
import { VerifyStatus } from '../../src/types/options'
import type { RoleName } from '../../src/types/user'
import type { Ids } from '../ids'
import { now } from '../clock'
import { Refused } from '../refused'
import { auditOn, isPassed, isSame, stateAfterSave, type AuditDesks, type Audited, type Kind } from './audits'
import type { Notices } from './notices'
import type { Member } from './people'
import { isForPlatform } from './roles'

/** How those records had passed in which a change waits or was refused. */
const passed = new WeakMap<object, object>()
/** A record as it counts, and as others read it: a change waits for its audit, and one that was refused never does. */
export const asPassed = <Record extends object>(record: Record) => (passed.get(record) ?? record) as Record
/** Has a record count as it stands until what is changed in it now has passed. */
export const keepPassed = (record: Audited) => void (isPassed(record) && passed.set(record, { ...record }))
export const forgetPassed = (record: Audited) => void (isPassed(record) && passed.delete(record))

/** What rests on a record, with the role in which its owner has it. */
interface Use {
  name: string
  role: RoleName
}

/** The records of one kind. */
export function createShelf<Data extends object>(ids: Ids, desks: AuditDesks, notices: Notices, kind: Kind<Data>) {
  type Stored = Audited & Data
  const records: Stored[] = []
  function onChange(record: Stored) {
    forgetPassed(record)
    kind.onChange?.(record)
  }
  const { find, byId, ownerOf, decide, change, inform } = auditOn(desks, notices, records, { ...kind, onChange })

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
    const before = passed.get(old) as Data | undefined
    const isNew = (key: string) => data[key as keyof Data] !== before?.[key as keyof Data]
    const changed = Object.keys(data).filter(key => data[key as keyof Data] !== old[key as keyof Data])
    const written = { ...(!isPassed(old) && old.writers), ...Object.fromEntries(changed.map(key => [key, id])) }
    return Object.fromEntries(Object.entries(written).filter(([key]) => isNew(key)))
  }
  /** What one administrator has changed only he or its owner changes on until it has passed: another has to pass it. */
  const isReserved = ({ id }: Member, record: Stored) =>
    id !== record.memberId &&
    !isPassed(record) &&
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
      if (old) keepPassed(old)
      const writers = old && kind.takesTwo ? writersOf(old, data, member) : undefined
      const state = { ...stateAfterSave(member, old), createTime: now(), writers }
      if (isForeign || kind.alwaysWaits?.(data, member)) state.verifyStatus = VerifyStatus.VERIFY_PENDING
      const record = old
        ? change(old, { ...data, ...state }, member)
        : { id: ids.next(), memberId: member.id, ...state, ...data }
      if (!old) records.unshift(record)
      onChange(record)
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
