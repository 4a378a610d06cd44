/** What the app keeps beside its open pages: texts in the phone's storage, across restarts, and records in memory. */
const kept = storageOrMemory()
let isClosed = false

/** The login of the app's member has expired: until somebody logs in, its user is a visitor. */
const isOwnerAway = () => !kept.getItem('token') && !!kept.getItem('userInfo')

interface Shelf<Key, Value> {
  get(key: Key): Value | undefined
  set(key: Key, value: Value): unknown
  delete(key: Key): unknown
}

/**
 * Keeps records under keys for as long as the app runs. While their owner is away they wait for him, and a visitor begins
 * with nothing; what he leaves holds for who logs in.
 */
export class Memory<Key, Value> implements Shelf<Key, Value> {
  constructor(
    private owners: Shelf<Key, Value> = new Map(),
    private visitors: Shelf<Key, Value> = new Map(),
  ) {}
  get(key: Key) {
    return this.visitors.get(key) ?? (isOwnerAway() ? undefined : this.owners.get(key))
  }
  set(key: Key, value: Value) {
    if (isOwnerAway()) return void this.visitors.set(key, value)
    this.owners.set(key, value)
    this.visitors.delete(key)
  }
  delete(key: Key) {
    this.visitors.delete(key)
    if (!isOwnerAway()) this.owners.delete(key)
  }
}

const texts = (prefix: string): Shelf<string, string> => ({
  get: key => kept.getItem(prefix + key) ?? undefined,
  set: (key, text) => kept.setItem(prefix + key, text),
  delete: key => kept.removeItem(prefix + key),
})
const common = texts('')
const own = new Memory(common, texts('visitor '))
/** The phone's own, the login itself, and what is found only by who has a picture's address or the page of a note. */
const isCommon = /^(launchFlag|region|mark|token|userInfo|notes|savedPictures.*)$/
const shelfOf = (key: string) => (isCommon.test(key) ? common : own)

export const storage = {
  get: (key: string) => shelfOf(key).get(key) ?? '',
  /** A full storage keeps its old value: what is stored here can always be fetched again. */
  set(key: string, text: string) {
    if (isClosed) return
    try {
      shelfOf(key).set(key, text)
    } catch (error) {
      console.warn(`没有存储空间：${key}`, error)
    }
  },
  remove: (key: string) => void (isClosed || shelfOf(key).delete(key)),
  clear: () => void (isClosed || kept.clear()),
  /** The app is about to begin anew: what is still under way here changes nothing any more. */
  close: () => void (isClosed = true),
}

/** A browser whose user lets no site keep anything refuses its storage. The app then forgets with the page. */
function storageOrMemory(): Pick<Storage, 'getItem' | 'setItem' | 'removeItem' | 'clear'> {
  try {
    return localStorage
  } catch {
    const texts = new Map<string, string>()
    return {
      getItem: key => texts.get(key) ?? null,
      setItem: (key, text) => void texts.set(key, text),
      removeItem: key => void texts.delete(key),
      clear: () => texts.clear(),
    }
  }
}
