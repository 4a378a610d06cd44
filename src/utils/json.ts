/** Reads the JSON text that some fields of records hold; anything unreadable gives the fallback. */
export function parseJson<T>(text: unknown, fallback: T): T {
  if (typeof text !== 'string' || !text) return fallback
  try {
    return (JSON.parse(text) as T) ?? fallback
  } catch {
    return fallback
  }
}

/** Whether a text holds an object or a list. */
export const isJSON = (text: unknown) => typeof parseJson<unknown>(text, undefined) === 'object'
