/**
 * Pictures of the kept lists, on the phone for times without a line. Rows name a picture by its address on the server;
 * `h-image` finds its copy by that.
 */
import { removePictures, savePicture } from '../platform/files'
import { isPhone } from '../platform/phone'
import { storage } from '../platform/storage'
import { parseJson } from '../utils/json'

/** Which addresses each list needs. */
const index = 'savedPictures'
const copyKey = (url: string) => `${index} ${url}`
const copyOf = (url: string) => storage.get(copyKey(url))

/** Where a picture can be had, the best place first: a phone's copy is the picture itself, a browser's a small one. */
export function pictureSources(url = '') {
  const copy = url && copyOf(url)
  return (isPhone ? [copy, url] : [url, copy]).filter(Boolean)
}

/** The copy can't be read any more, as after the phone has moved the app's files: it is to be saved anew. */
export const copyLost = (url: string) => storage.remove(copyKey(url))

/** Saves those pictures of a list that are not here yet, and deletes those that no list needs any more. */
export async function keepPictures(list: string, urls: string[]) {
  const before = parseJson<Record<string, string[]>>(storage.get(index), {})
  const lists = { ...before, [list]: [...new Set(urls)] }
  storage.set(index, JSON.stringify(lists))
  const needed = new Set(Object.values(lists).flat())
  before[list]?.filter(url => !needed.has(url)).forEach(copyLost)
  await Promise.all(
    lists[list].map(async url => {
      const copy = copyOf(url) || (await savePicture(url).catch(() => ''))
      if (copy) storage.set(copyKey(url), copy)
    }),
  )
  await removePictures([...needed].map(copyOf))
}

/** Saves the one picture of a purpose, in the place of the one before, and gives its address; empty when that failed. */
export async function keepPicture(purpose: string, url: string) {
  await keepPictures(purpose, [url])
  return copyOf(url)
}
