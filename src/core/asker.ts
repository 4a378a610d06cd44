/**
 * Whose a server call is. Calls are plain functions and name no page, yet each belongs to one: only there is a failure
 * told, and asked again for what did not come. So it is known here who asks at this moment:
 *
 * - while a page runs a step, that page, with the step as what it can run again;
 * - when an answer has come, whoever had asked for it, though his user may have left the page. All that awaits the answer
 *   goes on before the browser turns to anything else, and so do the calls that follow from it;
 * - else, as after a tap, the page on top.
 *
 * What a step asks after it has awaited anything but an answer therefore counts as that of the page on top.
 */
import type { Screen } from './stack'

interface Asker {
  /** The page on top unless named. */
  screen?: Screen
  again?: () => unknown
}

let current: Asker = {}
export const currentAsker = () => current
export const forgetAsker = () => void (current = {})

/** Runs a step on behalf of a page. */
export function askAs<T>(asker: Asker, step: () => T) {
  const before = current
  current = asker
  try {
    return step()
  } finally {
    current = before
  }
}

/** Runs what asks the server for something of a page; what does not come is asked for `again` with the next chance. */
export const attempt = <T>(again: () => unknown, ask: () => T) => askAs({ ...current, again }, ask)

/** An answer is about to go to whoever awaits it. */
export function nowAnswered(asker: Asker) {
  current = asker
  // Timers wait until all that has gone on.
  setTimeout(forgetAsker)
}
