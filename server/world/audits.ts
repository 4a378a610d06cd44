/** The desk on which records wait for an administrator, and what stands there of each kind. */
import type { AuditType, VerdictBasis } from '../../src/types/audit'
import type { SystemNotice } from '../../src/types/messages'
import { type KeyValue, VerifyStatus } from '../../src/types/options'
import type { RoleName } from '../../src/types/user'
import type { Member } from './people'
import type { Owned } from './roles'

export interface Audited {
  id: number
  memberId: number
  verifyStatus: VerifyStatus
  rejectDescribe: string
  createTime: Date
  /** Grows with whatever its owner changes, and with each verdict: by it a verdict says what was read. */
  revision?: number
  /** Who wrote each value that has changed since the record last passed, where nobody passes what he wrote. */
  writers?: Record<string, number>
  /** Told with a draft: the record beside which it lies counts. */
  hasPassed?: boolean
  /** What keeps it from counting until a verdict lets it pass: one has turned it down, or ended it after it had passed. */
  barred?: 'refused' | 'ended'
}

/** Whether a member wrote some of what waits in a record: then another one decides on it, whoever has saved it since. */
export const hasWritten = ({ id }: Pick<Member, 'id'>, { writers = {} }: Pick<Audited, 'writers'>) =>
  Object.values(writers).includes(id)

interface Waiting extends VerdictBasis {
  orderId: number | string
  /** Who has applied for it. */
  memberId: number
  /** Whose administrators decide: the owner of a record, or who has sold; nobody, as long as nobody has. */
  owner?: Owned
  writers?: Audited['writers']
  createTime: Date
  isBack?: boolean
  /** The record's own page, with its query. */
  url: string
  values: KeyValue[]
}

/** One kind of things that wait for an administrator. */
interface AuditDesk {
  name: string
  waiting: () => Waiting[]
  /** The verdict on a record; absent where an operation of its own decides, as for refunds and appeals. */
  verdict?: {
    records: Audited[]
    byId: (orderId: number) => Audited
    ownerOf: (orderId: number) => Owned
    /** Tells the owner of a record how its audit has ended. */
    tell: (orderId: number) => void
    decide: (orderId: number, agree: boolean, remarks: string, read?: unknown) => void
  }
}
export type AuditDesks = Map<AuditType, AuditDesk>

/** What an appeal shows: first the object by which it is ruled on, then what it is about, and what both sides say. */
export const appealValues = (
  ids: object,
  about: KeyValue[],
  { remarks, refusal, pic }: Record<'remarks' | 'refusal' | 'pic', string>,
) => [
  { key: '申诉', value: JSON.stringify(ids) },
  ...about,
  { key: '说明', value: remarks },
  { key: '拒绝原因', value: refusal },
  { key: '图片', value: pic },
]

/** All that an administrator has to see of a record, each field with one address or several. */
export const pictures = (...fields: (string | undefined)[]) => fields.filter(Boolean).join()

export interface Kind<Data> {
  type: AuditType
  name: string
  /** What the owner is told after the audit. */
  notice: SystemNotice['messageType']
  url: (record: Audited & Data) => string
  values: (record: Audited & Data) => KeyValue[]
  /** By what its owner tells a record from his others; absent where he has one. */
  title?: (record: Audited & Data) => string
  /** The role to which a record belongs. */
  role: (record: Audited & Data) => RoleName
  /** Throws where a record holds what can no longer be granted. */
  mayPass?: (record: Audited & Data) => void
  /** Runs after each change of a record itself. */
  onChange?: (record: Audited & Data) => void
  /** Its pages offer a verdict also on what has been decided. */
  isReversible?: boolean
  /** Whether a save waits for an audit; unless told, it does but for the platform's administrators. */
  waits?: (data: Data, editor: Member) => boolean
  /** What an administrator changes for its owner waits for another one, and the owner hears of it. */
  takesTwo?: boolean
  /** Its owner has sent another one in place of one that was refused. Unless told, he changes that one itself. */
  isReplaced?: (record: Audited & Data) => boolean
  /** Who may change what a member owns; unless told, he himself and the platform's administrators. */
  mayChange?: (editor: Member, owned: Owned) => boolean
}

export const isPassed = ({ verifyStatus }: Pick<Audited, 'verifyStatus'>) => verifyStatus === VerifyStatus.VERIFY_PASSED
export const nextRevision = ({ revision = 0 }: Partial<Audited> = {}) => revision + 1

export const isSame = (record: object, other: object) =>
  Object.entries(record).every(([key, value]) => other[key as keyof typeof other] === value)
