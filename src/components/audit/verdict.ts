import { computed, reactive, ref } from 'vue'
import { userAudit } from '../../api/audit'
import { answer, useBusy } from '../../core/outcome'
import { Refusal } from '../../core/request'
import { toast } from '../../platform/prompts'
import type { MoreAction } from '../../kit/menu/menu'
import { showConfirmModal } from '../../kit/sheets/modal'
import type { AuditDecision, VerdictBasis } from '../../types/audit'
import { VerifyStatus } from '../../types/options'

/** What is decided on, and how it stands. */
interface Subject extends VerdictBasis, Pick<AuditDecision, 'type' | 'orderId' | 'memberId'> {
  status: VerifyStatus
  /** What or whose it is; the sheets say so. */
  name: string
  /** Runs after each call, whether the verdict stands or not. */
  after: (stands: boolean) => unknown
}

/** What each verdict does where that isn't plain; it is read before it is sent. */
function effectsOf({ status, hasPassed = status === VerifyStatus.VERIFY_PASSED, hasEnded }: Subject) {
  if (status === VerifyStatus.VERIFY_PENDING)
    return { refusal: hasPassed && '只拒绝本次待审核的修改，此前通过的内容继续有效。' }
  return {
    pass: hasPassed
      ? status === VerifyStatus.VERIFY_FAILED && '未通过的修改将立即生效。'
      : hasEnded && '将恢复此前通过的内容，之后未通过的修改不会生效。',
    refusal: hasPassed && '没有待审核的修改：确定后，已通过的内容立即失效。',
  }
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

  async function send(
    { type, orderId, memberId, revision, after }: Subject,
    verdict: Pick<AuditDecision, 'agree' | 'remarks'>,
  ) {
    const call = () => answer(userAudit({ type, orderId, memberId, revision, ...verdict }))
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
      const content = `${effectsOf(subject).pass || ''}确认通过?`
      if (await showConfirmModal({ title: '注意', content })) await send(subject, { agree: 1 })
    })
  function refuse(subject: Subject) {
    refused.value = subject
    writing.value = true
  }

  return reactive({
    refused,
    ending: computed(() => refused.value && effectsOf(refused.value).refusal),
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
