/** Copies of lists, pictures included, for when the line is down. */
import { storage } from '../platform/storage'
import { parseJson } from '../utils/json'
import { sessionToken } from './request'
import { keepPictures } from './savedPictures'

type Row = object
const field = (row: Row, key?: string) => (key ? String((row as Record<string, unknown>)[key] ?? '') : '')

export const isGetStorage = (key: string) => !['', '0', 'false'].includes(storage.get(key))
export const uniRemoveStorage = storage.remove
export const storedList = <T extends Row>(key: string) => parseJson<T[]>(storage.get(key), [])

/**
 * Keeps a list under a key. With the download flag each row's picture comes along: that of `altKey` where the row
 * has one, else that of `urlKey`. The rows go on naming it by its address on the server.
 */
export async function uniSetStorage<T extends Row>(key: string, list: T[], urlKey = '', download = true, altKey = '') {
  storage.set(key, JSON.stringify(list))
  if (download) await keepPictures(key, list.map(row => field(row, altKey) || field(row, urlKey)).filter(Boolean))
}

/** The key under which a copy is stored, and the field with a row's picture: `altPicture` where a row has it. */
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
  const token = sessionToken()
  lastCopy = Promise.allSettled([lastCopy, later]).then(async () => {
    // Whose list it is may have gone meanwhile.
    if (token === sessionToken()) await uniSetStorage(key, list, picture, true, altPicture)
  })
}

/** When a server call last succeeded, for the calls that note it; without a path all of them. */
export function refreshTime(): Record<string, string>
export function refreshTime(path: string): string
export function refreshTime(path?: string) {
  const times = parseJson<Record<string, string>>(storage.get('syncTime'), {})
  return path ? (times[path] ?? '') : times
}
