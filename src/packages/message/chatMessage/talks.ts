import { ref } from 'vue'
import { useBusy } from '../../../core/outcome'
import { Memory } from '../../../platform/storage'
import { login } from '../../../store/user'
import type { ChatRow } from '../../../types/messages'
import type { Outgoing } from './outbox'

const unknown = () => ({
  /** The newest messages that were seen. */
  rows: [] as ChatRow[],
  /** What is written and has not been sent. */
  text: ref(''),
  pictures: ref<Outgoing[]>([]),
  sending: useBusy(),
})
const talks = new Memory<string, ReturnType<typeof unknown>>()

/** What the app knows of a talk while it runs: who comes back to it finds it as he left it, with or without a line. */
export function talkOf(ownId: number, otherId: number) {
  // Only members talk.
  if (!login()) return unknown()
  const key = `${ownId} ${otherId}`
  const talk = talks.get(key) ?? unknown()
  talks.set(key, talk)
  return talk
}
export type Talk = ReturnType<typeof talkOf>
