import { ref, type Ref } from 'vue'
import { attempt } from './asker'
import { answer } from './outcome'
import { Refusal, type Reply } from './request'

/**
 * The one record that a page is about. What is shown stays until something newer is here; what was only `known` before
 * the page asked goes when the server refuses it. `<record-page>` draws the faces of such a page too.
 */
export function useRecord<Row extends object>(load: () => Promise<Reply<Row>>, known?: Row) {
  const record = ref(known) as Ref<Row | undefined>
  const failed = ref(false)
  const loading = ref(false)
  /** What the server said in place of the record. */
  const refusal = ref<Refusal>()
  let isLoaded = false
  let latest = 0
  async function reload() {
    const turn = ++latest
    failed.value = false
    loading.value = true
    const reply = await answer(attempt(reload, load))
    if (turn !== latest) return
    loading.value = false
    refusal.value = reply instanceof Refusal ? reply : undefined
    if (reply instanceof Refusal) record.value = isLoaded ? record.value : undefined
    else if (reply) [record.value, isLoaded] = [reply, true]
    failed.value = !record.value
  }
  return { record, failed, loading, refusal, reload }
}
