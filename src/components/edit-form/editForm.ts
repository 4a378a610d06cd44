import { computed, reactive, ref } from 'vue'
import { useNavigation } from '../../core/navigation'
import { done, payload, useBusy } from '../../core/outcome'
import { usePage } from '../../core/page'
import type { Reply } from '../../core/request'
import { modalContent, showConfirmModal } from '../../store/modal'
import { VerifyStatus } from '../../types/onboarding'

interface EditFormOptions<Form extends object, Row extends object> {
  /** A new record. */
  blank: Form
  /** The record to open; none for a new one. */
  id?: number
  /** Asks for that record: through its list, of which the first row counts, or for it alone. */
  load?: (id: number) => Promise<Reply<Row | { list: Row[] }>>
  /** Makes a form of the record, where the two differ. */
  read?: (row: Row) => Partial<Form>
  /** How far the audit is, for records that are audited. */
  audit?: (record: Form) => VerifyStatus
  save: (record: Form) => Promise<Reply<number>>
  remove?: (record: Form) => Promise<Reply<number>>
  removeQuestion?: string
}

export interface EditForm<Form extends object> {
  record: Form
  state: 'loading' | 'failed' | 'ready'
  /** As the footer reads it: 0 while the record is edited, else how far the audit is or that it is only shown. */
  status: VerifyStatus
  exists: boolean
  removable: boolean
  locked: boolean
  set<Key extends keyof Form>(key: Key, value: Form[Key]): void
  load(): Promise<void>
  edit(): void
  submit(isValid: () => Promise<boolean>): Promise<void>
  remove(): Promise<void>
}

/**
 * The life of an edit form: the record is loaded, shown, edited, saved and deleted. Nothing can be saved before it
 * has been loaded, and only a success leads back.
 */
export function useEditForm<Form extends object, Row extends object = Form>(
  options: EditFormOptions<Form, Row>,
): EditForm<Form> {
  const record = reactive({ ...options.blank }) as Form
  const { run } = useBusy()
  const { back } = useNavigation()
  const exists = !!options.id && !!options.load
  const state = ref<EditForm<Form>['state']>(exists ? 'loading' : 'ready')
  const status = ref(VerifyStatus.VERIFY_FAILED)
  let wasPassed = false

  async function load() {
    state.value = 'loading'
    const reply = await payload(options.load!(options.id!))
    const row = reply && ('list' in reply ? reply.list[0] : reply)
    if (!row) {
      state.value = 'failed'
      return
    }
    Object.assign(record, options.read?.(row) ?? row)
    status.value = options.audit?.(record) ?? VerifyStatus.VERIFY_VIEWING
    wasPassed = !!options.audit && status.value === VerifyStatus.VERIFY_PASSED
    state.value = 'ready'
  }
  // A page that was opened from the form and comes back changes nothing that has been typed.
  usePage({ init: () => (state.value === 'ready' ? undefined : load()) })

  const edit = () => void (status.value = VerifyStatus.VERIFY_FAILED)
  const ask = (content: string) => showConfirmModal({ title: '注意', content })

  // Its refs are read without `.value`; the record is of its own type, whatever that holds.
  return reactive({
    record,
    state,
    status,
    exists,
    removable: !!options.remove,
    locked: computed(() => status.value !== 0),
    load,
    edit,
    set(key: keyof Form, value: Form[keyof Form]) {
      record[key] = value
      // Only a field that stays open can change while the audit state shows.
      if (status.value !== VerifyStatus.VERIFY_VIEWING) edit()
    },
    submit: (isValid: () => Promise<boolean>) =>
      run(async () => {
        if (state.value !== 'ready' || status.value !== 0) return
        if (wasPassed && !(await ask(modalContent))) return
        if ((await isValid()) && (await done(options.save(record)))) await back()
      }),
    remove: () =>
      run(async () => {
        if ((await ask(options.removeQuestion ?? '确认删除?')) && (await done(options.remove!(record)))) await back()
      }),
  }) as unknown as EditForm<Form>
}
