/** Copies of lists, pictures included, for when the line is down. */
import { removePictures, savePicture } from '../platform/files'
import { storage } from '../platform/storage'
import { parseJson } from '../utils/json'

type Row = object
const field = (row: Row, key?: string) => (key ? String((row as Record<string, unknown>)[key] ?? '') : '')

export const isGetStorage = (key: string) => !['', '0', 'false'].includes(storage.get(key))
export const uniRemoveStorage = storage.remove
export const storedList = <T extends Row>(key: string) => parseJson<T[]>(storage.get(key), [])

/**
 * Keeps a list under a key. With the download flag each row's picture comes along: that of `altKey` where the row
 * has one, else that of `urlKey`. A picture that can't be fetched keeps its remote address.
 */
export async function uniSetStorage<T extends Row>(key: string, list: T[], urlKey = '', download = true, altKey = '') {
  const copy = list.map(row => ({ ...row }))
  const store = () => storage.set(key, JSON.stringify(copy))
  store()
  if (!download) return
  await Promise.all(
    copy.map(async row => {
      const from = field(row, altKey) ? altKey : urlKey
      const saved = field(row, from) && (await savePicture(field(row, from)).catch(() => ''))
      if (!saved) return
      Object.assign(row, { [from]: saved })
      store()
    }),
  )
}

/** Deletes the saved pictures of a list that is about to be replaced. */
export const uniRemoveSavedFile = (list: Row[], urlKey: string, altKey = '') =>
  removePictures(list.flatMap(row => [field(row, altKey), field(row, urlKey)]).filter(Boolean))

/** Where the copy of a list lies, and which field of its rows names the picture; the second one where a row has it. */
export interface ListCopy {
  key: string
  picture: string
  altPicture?: string
}

let lastCopy: Promise<unknown> = Promise.resolve()
/**
 * Replaces the stored copy of a list. It begins two seconds later, and after the copy before it: until then the line
 * belongs to what the screen still loads.
 */
export function keepList(list: Row[], { key, picture, altPicture }: ListCopy) {
  const later = new Promise(resolve => setTimeout(resolve, 2000))
  lastCopy = Promise.allSettled([lastCopy, later]).then(async () => {
    await uniRemoveSavedFile(storedList(key), picture, altPicture)
    await uniSetStorage(key, list, picture, true, altPicture)
  })
}

/** When a server call last succeeded, for the calls that note it; without a path all of them. */
export function refreshTime(): Record<string, string>
export function refreshTime(path: string): string
export function refreshTime(path?: string) {
  const times = parseJson<Record<string, string>>(storage.get('syncTime'), {})
  return path ? (times[path] ?? '') : times
}
