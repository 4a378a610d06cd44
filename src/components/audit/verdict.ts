import { reactive, ref } from 'vue'
import { userAudit } from '../../api/audit'
import { done, useBusy } from '../../core/outcome'
import { toast } from '../../platform/prompts'
import { showConfirmModal } from '../../store/modal'
import type { AuditDecision } from '../../types/audit'

/** What is decided on. */
interface Subject extends Pick<AuditDecision, 'type' | 'orderId' | 'memberId'> {
  /** Whose it is; the sheet for the reason says so. */
  name: string
  /** Runs after each call, whether the verdict stands or not. */
  after: (stands: boolean) => unknown
}

/**
 * An administrator's verdict: a pass is confirmed first, and a refusal takes a reason, which the applicant gets as a
 * message. The page shows a `<refusal-sheet :verdict="verdict" />`. A reason stays until one has been sent.
 */
export function useVerdict() {
  const refused = ref<Subject>()
  const writing = ref(false)
  const remarks = ref('')
  const { busy, run } = useBusy()

  async function send({ type, orderId, memberId, after }: Subject, verdict: Pick<AuditDecision, 'agree' | 'remarks'>) {
    const stands = await done(userAudit({ type, orderId, memberId, ...verdict }))
    await after(stands)
    return stands
  }

  return reactive({
    refused,
    remarks,
    busy,
    writing,
    write: (text: string) => void (remarks.value = text),
    close: () => void (writing.value = false),
    pass: (subject: Subject) =>
      run(async () => {
        if (await showConfirmModal({ title: '注意', content: '确认通过?' })) await send(subject, { agree: 1 })
      }),
    refuse(subject: Subject) {
      refused.value = subject
      writing.value = true
    },
    sendRefusal: () =>
      run(async () => {
        const subject = refused.value
        if (!subject) return
        if (!remarks.value.trim()) return toast('请说明不通过的原因', 2000)
        if (!(await send(subject, { agree: 0, remarks: remarks.value }))) return
        remarks.value = ''
        // Another one may have been opened meanwhile.
        if (refused.value === subject) writing.value = false
      }),
  })
}
export type Verdict = ReturnType<typeof useVerdict>
