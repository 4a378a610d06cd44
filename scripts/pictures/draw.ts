// Draws every fixed picture from the tables beside this file.
//
//   npm run pictures                 all of them
//   npm run pictures -- service      the rows whose path holds "service"
//   npm run pictures -- --sheets     contact sheets in .cache/pictures, each picture beside its label
//
// It fails on a row that cannot be drawn, on a file no row draws, and on a picture that the app names and no table has.
import { mkdir, readdir, readFile, writeFile } from 'node:fs/promises'
import { availableParallelism } from 'node:os'
import { dirname, extname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { families } from './families'
import { type Colour, palette, toGif, toPng, toWebp } from './paint'
import { drawSheets } from './sheets'
import type { Shown } from './shown'

/**
 * Ends in a separator, which the cutting of `root.length` characters further down relies on to get
 * paths like `public/static/…`.
 */
const root = fileURLToPath(new URL('../../', import.meta.url))
const tables = new URL('tables/', import.meta.url)
const drawnFolders = ['public/static', 'public/components', 'server/pictures']

/**
 * One line of a table, `file | family | shown | label`.
 */
export interface Row {
  /** From the project's root. */
  file: string
  family: keyof typeof families
  shown: Shown
  /**
   * Has no part in the drawing; it goes to the contact sheets with the row.
   */
  label: string
}

const isFamily = (name: string): name is keyof typeof families => name in families
const isColour = (word: string): word is Colour => word in palette

/** `🧹 🪣 blue 750x320 "words on it"`: objects, icon names, one colour, a size and texts. */
function readShown(cell: string): Shown {
  const shown: Shown = { objects: [], icons: [], words: [] }
  // A quoted text lands in the first group and a bare word in the second, so `words` is undefined
  // just for bare words.
  for (const [, words, word = ''] of cell.matchAll(/"([^"]*)"|(\S+)/g)) {
    const size = /^(\d+)x(\d+)$/.exec(word)
    // The order decides: `blue` also looks like an icon name, so colours are tried first, and what
    // fits nothing is an object. The example above gives two objects, the colour blue, the size
    // [750, 320] and one text.
    if (words !== undefined) shown.words.push(words)
    else if (size) shown.size = [Number(size[1]), Number(size[2])]
    else if (isColour(word)) shown.colour = word
    else if (/^[a-z][a-z-]*$/.test(word)) shown.icons.push(word)
    else shown.objects.push(word)
  }
  return shown
}

function readTable(table: string, name: string): Row[] {
  let folder = ''
  const rows: Row[] = []
  for (const line of table.split('\n')) {
    if (!line.trim() || line.startsWith('#')) continue
    // A line such as `public/static/` is put before the file names of the rows below it, until the
    // next such line or the table's end.
    if (line.endsWith('/')) {
      folder = line
      continue
    }
    // The split knows nothing of quotes, so a text cannot hold a `|`.
    const [file = '', family = '', cell = '', label = ''] = line.split('|').map(part => part.trim())
    // Ends the run before anything is drawn, unlike the faults gathered below.
    if (!isFamily(family)) throw new Error(`${name}: ${file} has the unknown family "${family}"`)
    rows.push({ file: folder + file, family, shown: readShown(cell), label })
  }
  return rows
}

async function draw({ file, family, shown }: Row): Promise<void> {
  const drawing = await families[family](shown)
  // An array becomes a GIF whatever the file's ending; for a single drawing the ending chooses
  // between WebP and PNG.
  const picture = Array.isArray(drawing)
    ? await toGif(drawing)
    : await (extname(file) === '.webp' ? toWebp : toPng)(drawing)
  await mkdir(dirname(join(root, file)), { recursive: true })
  await writeFile(join(root, file), picture)
}

/**
 * A folder that cannot be read counts as empty.
 */
const filesBelow = async (folder: string) =>
  (await readdir(join(root, folder), { recursive: true, withFileTypes: true }).catch(() => []))
    .filter(entry => entry.isFile())
    .map(entry => join(entry.parentPath, entry.name))

/**
 * Finds paths written out whole and ending in `.png` or `.gif`; one put together at run time goes
 * unnoticed.
 */
async function picturesNamedInApp(): Promise<string[]> {
  const sources = (await filesBelow('src')).filter(file => /\.(ts|vue|css)$/.test(file))
  const texts = await Promise.all(sources.map(file => readFile(file, 'utf8')))
  return texts.flatMap(source =>
    [...source.matchAll(/\/static\/[\w/@.-]+\.(?:png|gif)/g)].map(([path]) => `public${path}`),
  )
}

const faults: string[] = []
const rows: Row[] = []
for (const name of await readdir(tables)) rows.push(...readTable(await readFile(new URL(name, tables), 'utf8'), name))

const wanted = process.argv.slice(2).filter(word => !word.startsWith('--'))
/**
 * A row must hold all the words; without words every row passes.
 */
const queue = rows.filter(row => wanted.every(word => row.file.includes(word)))
/**
 * Taken now, since the workers empty the queue.
 */
const count = queue.length
await Promise.all(
  Array.from({ length: availableParallelism() }, async () => {
    // The workers share one queue. `shift` runs without a pause, so no two get the same row.
    for (let row = queue.shift(); row; row = queue.shift()) {
      await draw(row).catch((fault: Error) => faults.push(`${row.file}: ${fault.message}`))
    }
  }),
)

/**
 * Built from all rows, not the wanted ones, or a partial run would report the other files as drawn
 * by no row.
 */
const known = new Set<string>()
for (const { file } of rows) {
  if (known.has(file)) faults.push(`${file}: in the tables twice`)
  known.add(file)
}
const drawn = (await Promise.all(drawnFolders.map(filesBelow)))
  .flat()
  .map(file => file.slice(root.length).replaceAll('\\', '/'))
for (const file of drawn) if (!known.has(file)) faults.push(`${file}: no row draws it`)
for (const file of new Set(await picturesNamedInApp()))
  if (!known.has(file)) faults.push(`${file}: the app names it, no row draws it`)

if (process.argv.includes('--sheets')) await drawSheets(root, rows)
console.log(`${count} pictures drawn`)
if (faults.length) {
  console.error(faults.join('\n'))
  process.exitCode = 1
}
