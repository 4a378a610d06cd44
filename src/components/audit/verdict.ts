import { reactive, ref } from 'vue'
import { userAudit } from '../../api/audit'
import { answer, useBusy } from '../../core/outcome'
import { Refusal } from '../../core/request'
import { toast } from '../../platform/prompts'
import type { MoreAction } from '../../kit/menu/menu'
import { showConfirmModal } from '../../kit/sheets/modal'
import type { AuditDecision } from '../../types/audit'

/** What is decided on. */
interface Subject extends Pick<AuditDecision, 'type' | 'orderId' | 'memberId' | 'revision'> {
  /** What or whose it is; the sheets say so. */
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

  async function send({ name: _, after, ...subject }: Subject, verdict: Pick<AuditDecision, 'agree' | 'remarks'>) {
    const call = () => answer(userAudit({ ...subject, ...verdict }))
    // Sent twice, a verdict counts once: so a lost answer is asked for again.
    const reply = (await call()) ?? (await call())
    const stands = Number(reply) > 0
    // It is another one by now: he first has to read what.
    if (reply instanceof Refusal && reply.isOutdated) writing.value = false
    await after(stands)
    return stands
  }

  const pass = (subject: Subject) =>
    run(async () => {
      if (await showConfirmModal({ title: '注意', content: '确认通过?' })) await send(subject, { agree: 1 })
    })
  function refuse(subject: Subject) {
    refused.value = subject
    writing.value = true
  }

  return reactive({
    refused,
    remarks,
    busy,
    writing,
    write: (text: string) => void (remarks.value = text),
    close: () => void (writing.value = false),
    pass,
    refuse,
    /** Both for a `more-menu`, where there is no room for two buttons. */
    choices: (subject: Subject): MoreAction[] => [
      { text: '通过', run: () => pass(subject) },
      { text: '不通过', color: 'var(--red)', run: () => refuse(subject) },
    ],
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
