/** Reads the JSON text that some fields of records hold; what is unreadable, or no list where one is due, gives the fallback. */
export function parseJson<T>(text: unknown, fallback: T): T {
  if (typeof text !== 'string' || !text) return fallback
  try {
    const value = JSON.parse(text) ?? fallback
    return Array.isArray(fallback) && !Array.isArray(value) ? fallback : value
  } catch {
    return fallback
  }
}

/** The records of a list that a text holds; what is none is left out. */
export const parseRows = <T extends object>(text: unknown) =>
  parseJson<(T | null)[]>(text, []).filter((row): row is T => typeof row === 'object' && row !== null)

/** Whether a text holds an object or a list. */
export const isJSON = (text: unknown) => typeof parseJson<unknown>(text, undefined) === 'object'
