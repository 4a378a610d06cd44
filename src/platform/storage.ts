/** The phone's key-value storage: texts under keys, kept across restarts. */
const kept = storageOrMemory()
let isClosed = false

export const storage = {
  get: (key: string) => kept.getItem(key) ?? '',
  /** A full storage keeps its old value: what is stored here can always be fetched again. */
  set(key: string, text: string) {
    if (isClosed) return
    try {
      kept.setItem(key, text)
    } catch (error) {
      console.warn(`没有存储空间：${key}`, error)
    }
  },
  remove: (key: string) => void (isClosed || kept.removeItem(key)),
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
