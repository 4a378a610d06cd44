/** The phone's key-value storage: texts under keys, kept across restarts. */
export const storage = {
  get: (key: string) => localStorage.getItem(key) ?? '',
  /** A full storage keeps its old value: what is stored here can always be fetched again. */
  set(key: string, text: string) {
    try {
      localStorage.setItem(key, text)
    } catch (error) {
      console.warn(`没有存储空间：${key}`, error)
    }
  },
  remove: (key: string) => localStorage.removeItem(key),
  clear: () => localStorage.clear(),
}
