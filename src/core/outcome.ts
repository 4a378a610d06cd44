/**
 * Three things can become of a server call: its payload, a refusal, or no answer. Whatever the user must know
 * of the last two has been shown already, so a screen asks only whether it may go on.
 */
import { ref, type Ref } from 'vue'
import { toast } from '../platform/prompts'
import { Refusal, type Reply } from './request'

/** The payload, a `Refusal`, or undefined without an answer: for screens that go on differently after the last two. */
export const answer = <T>(call: Promise<Reply<T>>): Promise<Reply<T> | undefined> => call.catch(() => undefined)

/** The payload, or undefined when the server refused or did not answer. */
export async function payload<T>(call: Promise<Reply<T>>): Promise<T | undefined> {
  const reply = await answer(call)
  return reply instanceof Refusal ? undefined : reply
}

/** Several calls as one: the payloads of all, or the first refusal among them. */
export async function together<Payloads extends unknown[]>(
  ...calls: { [Place in keyof Payloads]: Promise<Reply<Payloads[Place]>> }
): Promise<Reply<Payloads>> {
  const replies = await Promise.all(calls)
  return replies.find(reply => reply instanceof Refusal) ?? (replies as Payloads)
}

/** A call whose payload is made into something else on its way; a refusal goes on as it is. */
export async function adapt<T, Made>(call: Promise<Reply<T>>, make: (payload: T) => Made): Promise<Reply<Made>> {
  const reply = await call
  return reply instanceof Refusal ? reply : make(reply)
}

/**
 * Whether a change was made: the server answers such calls with a number above 0. On a bad line the answer may get lost
 * though the change was made: then `stands` looks whether just this one was. A refusal is a refusal, however things are.
 */
export async function done(call: Promise<Reply<number>>, stands?: () => Promise<boolean>) {
  const reply = await answer(call)
  return reply === undefined && stands ? wasMade(stands) : Number(reply) > 0
}

/** The same for the calls that are answered with nothing that counts: what was not refused is done. */
export async function accepted(call: Promise<Reply<unknown>>, stands?: () => Promise<boolean>) {
  return call.then(
    reply => !(reply instanceof Refusal),
    () => !!stands && wasMade(stands),
  )
}

/** Whether it was refused because somebody else has been quicker: there is nothing left to do here. */
export async function isOutdated(call: Promise<Reply<unknown>>) {
  const reply = await answer(call)
  return reply instanceof Refusal && reply.isOutdated
}

async function wasMade(stands: () => Promise<boolean>) {
  const isMade = await stands()
  // Until now the user has been told that there was no answer.
  if (isMade) toast('操作成功')
  return isMade
}

/** Runs one action at a time: a tap during the first does nothing. */
export function useBusy() {
  const busy = ref(false)
  async function run(action: () => Promise<unknown>) {
    if (busy.value) return
    busy.value = true
    try {
      await action()
    } finally {
      busy.value = false
    }
  }
  return { busy, run }
}

/**
 * Something that is on or off, such as a like: it changes once the server has agreed. Records say it as 0 or 1, or as
 * true or false. With `stands`, which looks how things are, a lost answer to a change that was made does not matter.
 */
export function useToggle<State extends number | boolean | undefined>(
  state: Ref<State>,
  change: (on: boolean) => Promise<Reply<unknown>>,
  after: (on: boolean) => unknown = () => {},
  stands?: (on: boolean) => Promise<boolean>,
) {
  const { run } = useBusy()
  return () =>
    run(async () => {
      const on = !state.value
      if (!(await accepted(change(on), stands && (() => stands(on))))) return
      state.value = (typeof state.value === 'boolean' ? on : Number(on)) as State
      after(on)
    })
}
