/** How a call ends with the platform's "no". */
export class Refused extends Error {
  constructor(
    /** Shown to the user. */
    message: string,
    readonly code = 500,
    /** What the app needs to help the user on, such as what is still missing. */
    readonly data?: unknown,
  ) {
    super(message)
  }
}

/** What was to be done with a record can't be done any more: it has moved on since it was read, and tells its state. */
export const movedOn = (message: string, state: unknown) => new Refused(message, 500, { state })

/**
 * Only what somebody has read is done: the state of the record that he tells has to be the one that holds. Who tells
 * none means the record as it is.
 */
export function checkRead(read: unknown, state: number, refusal: string) {
  if (read !== undefined && Number(read) !== state) throw movedOn(refusal, state)
}

export const expired = () => new Refused('登录已过期，请重新登录', 401)

export function found<T>(record: T | undefined, what = '记录'): T {
  if (record === undefined) throw new Refused(`${what}不存在`)
  return record
}

/** The two ways to a record, here as everywhere: `find` answers nothing where there is none, `byId` refuses. */
export function lookup<T extends { id: number }>(records: T[], what: string) {
  const find = (id?: number) => records.find(record => record.id === Number(id))
  return { find, byId: (id?: number) => found(find(id), what) }
}

/** The record that somebody has chosen, and that may be gone by now; nothing where he has chosen none. */
export const chosen = <T extends { id: number }>(records: T[], id: unknown, what: string) =>
  Number(id) ? lookup(records, what).byId(Number(id)) : undefined

/** A list without the records that are meant; there has to be one. */
export function without<T>(records: T[], isMeant: (record: T) => unknown, what?: string): T[] {
  found(records.find(isMeant), what)
  return records.filter(record => !isMeant(record))
}
