/** The query text of a record's entries, their values encoded, as lists of choices travel to the server. */
export const encodeSearchParams = (record: Record<string, unknown>) =>
  Object.entries(record)
    .map(([key, value]) => `${key}=${encodeURIComponent(value === undefined ? '' : String(value))}`)
    .join('&')

/** The entries of a list that a record holds as one text, with commas between. */
export const splitList = (text: unknown) =>
  String(text ?? '')
    .split(',')
    .filter(Boolean)

/** A number with a comma between groups of three digits, its decimals as they are written. */
export function numFormat(value: number | string | null | undefined): string | number {
  if (!Number(value)) return 0
  const [whole, decimals] = String(value).split('.')
  const grouped = whole.replace(/\B(?=(\d{3})+(?!\d))/g, ',')
  return decimals === undefined ? grouped : `${grouped}.${decimals}`
}

export const hidePhone = (phone?: string | null) => (phone ?? '').replace(/^(\d{3})\d{4}(\d{4})$/, '$1****$2')

/** A signed 32-bit hash of a text. */
export const hashString = (text: string) => {
  let hash = 0
  for (let index = 0; index < text.length; index++) hash = (Math.imul(hash, 31) + text.charCodeAt(index)) | 0
  return hash
}

/** The SKU's pairs without repeated ones, in their order. */
export const arrDeduplication = <T extends { key: string; value: string }>(pairs: T[]) =>
  pairs.filter((pair, index) => pairs.findIndex(({ key, value }) => key === pair.key && value === pair.value) === index)

/** Whether a dotted version is newer than another, compared part by part. */
export function checkVersion(version: string, than: string) {
  const [left, right] = [version, than].map(text => text.split('.').map(Number))
  const different = Array.from({ length: Math.max(left.length, right.length) }, (_, part) => part).find(
    part => (left[part] ?? 0) !== (right[part] ?? 0),
  )
  return different !== undefined && (left[different] ?? 0) > (right[different] ?? 0)
}

/** The words of a formatted text, for an excerpt. */
export const plainText = (html?: string | null) =>
  new DOMParser().parseFromString(html ?? '', 'text/html').body.textContent?.trim() ?? ''

/** A text as it was before it was encoded for an address; what does not decode stands as it is. */
export function decode(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** Keeps each day, such as 2026-03-08, on one line: a browser would break it at its hyphens. */
export const wholeDates = (text: string) => text.replace(/(\d)-(?=\d)/g, '$1-\u2060')
