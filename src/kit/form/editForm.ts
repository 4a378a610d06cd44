import { computed, reactive, ref } from 'vue'
import { useNavigation } from '../../core/navigation'
import { answer, done, isOutdated, useBusy } from '../../core/outcome'
import { usePage } from '../../core/page'
import { Refusal, type Reply } from '../../core/request'
import { toast } from '../../platform/prompts'
import { app } from '../app'
import { changeQuestion, showConfirmModal } from '../sheets/modal'
import type { AuditState } from '../../types/audit'
import { VerifyStatus } from '../../types/options'

interface EditFormOptions<Form extends object, Row extends object> {
  /** A new record. */
  blank: Form
  /** The record to open; none for a new one. */
  id?: number
  /** Asks for that record: through its list, of which the first row counts, or for it alone. */
  load?: (id: number) => Promise<Reply<Row | { list: Row[] }>>
  /** Asks for the one record of this kind that the user has; without an id. An empty reply is a new one. */
  own?: () => Promise<Reply<Row | null>>
  /** The record is another member's, and only he can add it: as long as there is none, nothing can be filled in. */
  foreign?: boolean
  /** Makes a form of the record, where the two differ. */
  read?: (row: Row) => Partial<Form>
  /** How far the audit is, for records that are audited. Before one that has passed is changed, its user is asked. */
  audit?: (record: Form) => VerifyStatus | undefined
  /** A record that has passed is changed without asking its user first; unless told, where his change needs no audit. */
  unasked?: boolean
  /** What isn't sold while a changed record waits: his user has to know before he changes it. */
  pauses?: string
  /** The fields can be changed at once, without "编辑", however far the audit is. */
  open?: boolean
  /** The record can only be looked at, whoever opens it. */
  closed?: (record: Form) => boolean
  save: (record: Form) => Promise<Reply<number>>
  /**
   * On a bad line the answer may get lost though a new record was saved, and sent again it would be refused or saved
   * twice. So this is asked before the user is left with his form, and before he sends it again. A record with an `id`
   * is loaded anew instead, and looked through for what he has changed.
   */
  isSaved?: (record: Form) => Promise<boolean>
  /** What is sent along and never comes back with the record. */
  unread?: (keyof Form)[]
  remove?: (record: Form) => Promise<Reply<number>>
  removeQuestion?: string | ((record: Form) => string)
  /** What a saved user reads, and for how many milliseconds, before the page goes back. */
  notice?: string
  delay?: number
  /** What follows a success in place of going back. */
  after?: (record: Form) => unknown
}

export interface EditForm<Form extends object> {
  record: Form
  /** `none`: the record that was asked for is not there. */
  state: 'loading' | 'failed' | 'none' | 'ready'
  /** What the server said in place of the record. */
  refusal?: Refusal
  /** How far the audit of what is stored has come; none for a new record, and where nobody audits. */
  audit?: VerifyStatus
  /** Why what is stored did not pass. */
  reason: string
  /** Whether the form can be submitted: not while the record is only shown, or its audit state stands in the footer. */
  editing: boolean
  exists: boolean
  removable: boolean
  /** Whether its fields can be changed. */
  open: boolean
  /** It can only be looked at. */
  closed: boolean
  /** It is being saved. */
  busy: boolean
  set<Key extends keyof Form>(key: Key, value: Form[Key]): void
  /** Takes in what the record holds already; that is no edit. */
  learn<Key extends keyof Form>(key: Key, value: Form[Key]): void
  load(): Promise<void>
  edit(): void
  submit(isValid: () => Promise<boolean>): Promise<void>
  remove(): Promise<void>
}

/**
 * Whether the server holds what was typed: "12.50" is 12.5 there, what was left empty may be missing, and an entry of a
 * list has got an id.
 */
function holds(stored: unknown, typed: unknown): boolean {
  if (Array.isArray(typed) && typed.length !== ((stored ?? []) as unknown[]).length) return false
  if (typeof typed === 'object' && typed)
    return Object.entries(typed).every(([key, value]) => holds((stored as typeof typed)?.[key as never], value))
  const [one, other] = [stored, typed].map(value => String(value ?? '').trim())
  return one === other || (!!one && !!other && Number(one) === Number(other))
}

/**
 * The life of an edit form: the record is loaded, shown, edited, saved and deleted. Nothing can be saved before it
 * has been loaded, and only a success leads back.
 */
export function useEditForm<Form extends object, Row extends object = Form>(
  options: EditFormOptions<Form, Row>,
): EditForm<Form> {
  const record = reactive({ ...options.blank }) as Form
  const { busy, run } = useBusy()
  const { back } = useNavigation()
  const ask = options.id && options.load ? () => options.load!(options.id!) : options.own
  const exists = ref(false)
  const state = ref<EditForm<Form>['state']>(ask ? 'loading' : 'ready')
  const audit = ref<VerifyStatus>()
  const reason = ref('')
  const editing = ref(true)
  const closed = ref(false)
  const refusal = ref<Refusal>()

  /** Undefined where the record did not come. */
  async function fetchRow() {
    const reply = await answer<Row | { list: Row[] } | null>(ask!())
    refusal.value = reply instanceof Refusal ? reply : undefined
    if (reply instanceof Refusal) return undefined
    if (!reply) return reply
    const row = 'list' in reply ? reply.list[0] : reply
    return row && Object.keys(row).length ? row : null
  }
  /** Something of the record has passed, and its user is asked before he changes it. */
  let isCounting = false
  const read = (row: Row) => options.read?.(row) ?? (row as Partial<Form>)
  async function load() {
    state.value = 'loading'
    const row = await fetchRow()
    exists.value = !!row
    if (!exists.value) {
      if (row === undefined) state.value = 'failed'
      else state.value = options.id || options.foreign ? 'none' : 'ready'
      return
    }
    Object.assign(record, read(row!))
    audit.value = options.audit?.(record)
    const { rejectDescribe, hasPassed } = row as Partial<AuditState>
    reason.value = rejectDescribe ?? ''
    closed.value = !!options.closed?.(record)
    const isRefused = audit.value === VerifyStatus.VERIFY_FAILED
    // What is sold goes on as it had passed once a change was refused, and the next one stops it again.
    const goesOn = isRefused && !!options.pauses && !!hasPassed
    isCounting = goesOn || audit.value === VerifyStatus.VERIFY_PASSED
    const isOpen = audit.value === undefined ? options.open : isRefused
    editing.value = !closed.value && !!isOpen
    state.value = 'ready'
  }
  // A page that was opened from the form and comes back changes nothing that has been typed.
  usePage({ init: () => (state.value === 'ready' ? undefined : load()) })

  /** What the user has changed, as it was before. */
  const changed = new Map<keyof Form, unknown>()
  async function isSaved() {
    // A form without an `id` but with `isSaved` adds a record: what it has loaded is only what the new one begins with.
    if (options.isSaved && !(exists.value && options.id)) return options.isSaved(record)
    const row = ask && (await fetchRow())
    if (!row) return false
    const stored = read(row)
    const typed = [...changed].filter(([key, before]) => !options.unread?.includes(key) && !holds(before, record[key]))
    return typed.length > 0 && typed.every(([key]) => holds(stored[key], record[key]))
  }
  const isGone = async () => !!ask && (await fetchRow()) === null
  /** The last try to save got no answer: it may have succeeded. */
  let isUnclear = false
  async function save() {
    if (isUnclear && (await isSaved())) return 1
    isUnclear = true
    const reply = await options.save(record)
    isUnclear = false
    return reply
  }
  const edit = () => void (editing.value = !closed.value)
  const confirm = (content: string) => showConfirmModal({ title: '注意', content })
  async function finish() {
    if (options.notice) toast(options.notice)
    if (options.delay) await new Promise(resolve => setTimeout(resolve, options.delay))
    await (options.after ? options.after(record) : back())
  }

  // Its refs are read without `.value`; the record is of its own type, whatever that holds.
  return reactive({
    record,
    state,
    refusal,
    audit,
    reason,
    editing,
    exists,
    busy,
    removable: computed(() => !!options.remove && !closed.value),
    open: computed(() => editing.value || (!!options.open && !closed.value)),
    closed,
    load,
    edit,
    learn: (key: keyof Form, value: Form[keyof Form]) => void (record[key] = value),
    set(key: keyof Form, value: Form[keyof Form]) {
      if (record[key] === value) return
      if (!changed.has(key)) changed.set(key, record[key])
      record[key] = value
      if (options.open) edit()
    },
    submit: (isValid: () => Promise<boolean>) =>
      run(async () => {
        if (state.value !== 'ready' || !editing.value) return
        if (!(await isValid())) return
        const asks = isCounting && !(options.unasked ?? app().passesAtOnce())
        if (asks && !(await confirm(changeQuestion(options.pauses)))) return
        const call = save()
        if (await done(call, isSaved)) return finish()
        // The page below tells how things stand.
        if (await isOutdated(call)) await back()
      }),
    remove: () =>
      run(async () => {
        const { removeQuestion = '确认删除?' } = options
        const question = typeof removeQuestion === 'string' ? removeQuestion : removeQuestion(record)
        if ((await confirm(question)) && (await done(options.remove!(record), isGone))) await back()
      }),
  }) as unknown as EditForm<Form>
}

/** What a page can draw itself: what stands above and below the fields, and each field in the slot of its name. */
export type FormSlots<Form extends object> = { top?(): unknown; default?(): unknown } & {
  [Key in keyof Form & string]?: (scope: {
    value: Form[Key]
    set: (value: Form[Key]) => void
    locked: boolean
    /** Where the field is a list of entries: the one that is drawn. */
    entry: Form[Key] extends (infer Entry)[] ? Entry : undefined
  }) => unknown
}
