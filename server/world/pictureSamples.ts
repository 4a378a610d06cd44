/** The pictures of the sample world: some are taken in turn, those of things are found by what a name says. */
import { readFileSync, readdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

export const picturesFolder = fileURLToPath(new URL('../pictures', import.meta.url))

type Folder = 'avatars' | 'goods' | 'shops' | 'services' | 'banners' | 'articles' | 'papers'

const folders = new Map<string, string[]>()

function pictures(folder: Folder) {
  if (!folders.has(folder)) {
    const files = readdirSync(`${picturesFolder}/${folder}`).sort()
    folders.set(
      folder,
      files.map(file => `/pictures/${folder}/${file}`),
    )
  }
  return folders.get(folder)!
}

/** The same index always gives the same picture. */
export function picture(folder: Folder, index: number) {
  const all = pictures(folder)
  return all[index % all.length]
}

/** A picture by its file, such as "papers/invoice". */
export function pictureNamed(name: string) {
  const path = `/pictures/${name}.webp`
  if (!pictures(name.split('/')[0] as Folder).includes(path)) throw new Error(`nobody has drawn ${name}`)
  return path
}

/** What can be offered, by the words that stand beside them in the table from which they are drawn. */
const subjects: [word: string, path: string][] = []
let folder = ''
const table = readFileSync(new URL('../../scripts/pictures/tables/world.txt', import.meta.url), 'utf8')
for (const line of table.split('\n')) {
  if (line.endsWith('/')) folder = line.replace('server', '')
  if (
    !line.includes('|') ||
    !/\/(goods|services|offers|neighbours|banners|activities|benefits|brands|details)\/$/.test(folder)
  )
    continue
  const [file, , , words] = line.split('|').map(cell => cell.trim())
  subjects.push(...words.split(' ').map((word): [string, string] => [word, folder + file]))
}

/** Stands where nobody has drawn the thing yet. */
export const undrawn = '/static/logo.png'

/** Each sample world asks for the same ones. */
const known = new Map<string, string>()

/**
 * The picture of what a name says. In "草莓奶油生日蛋糕" the last thing that somebody has drawn is the thing itself, and
 * of two words that end there the longer one is nearer. What means something else elsewhere is written with its kind:
 * "宠物·洗澡" is found by the name "洗澡" of the kind "宠物", and "KTV·" by whatever of that kind has no picture of its own.
 */
export function pictureOf(name: string, kind = '') {
  const text = `${kind}·${name}`
  const found = known.get(text)
  if (found) return found
  let best = { end: kind.length + 1, length: 0, path: undrawn }
  for (const [word, path] of subjects) {
    const start = text.lastIndexOf(word)
    const end = start + word.length
    if (start >= 0 && (end > best.end || (end === best.end && word.length > best.length)))
      best = { end, length: word.length, path }
  }
  known.set(text, best.path)
  return best.path
}
