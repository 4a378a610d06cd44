/**
 * `npm run photos -- me/address orders`: photographs the pages whose path holds one of the words, or that belong to
 * an area of that name, or all, into contact sheets outside the project, and tells what is wrong with them. With
 * `--type 130` as somebody sees them who has set his phone to larger type, with `--width 360` on a narrower one.
 */
import { Buffer } from 'node:buffer'
import { createHash } from 'node:crypto'
import { readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import { parseArgs } from 'node:util'
import sharp from 'sharp'
import { photograph } from './photograph.mjs'

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: { type: { type: 'string', default: '100' }, width: { type: 'string', default: '390' } },
})
const width = Number(values.width)
const [height, gap, caption] = [844, 20, 30]
const [columns, rows] = [4, 2]
/** Emptied each time, hence of this copy of the project alone. */
const copy = createHash('sha1').update(process.cwd()).digest('hex').slice(0, 6)
const folder = join(tmpdir(), `photos-${basename(process.cwd())}-${copy}`)
const single = join(folder, 'pages')

rmSync(folder, { recursive: true, force: true })
console.log(`照片在 ${folder}`)
const status = photograph(single, positionals, { type: values.type, width })

const title = name =>
  Buffer.from(
    `<svg width="${width}" height="${caption}"><text y="20" font-size="13" font-family="sans-serif">${name}</text></svg>`,
  )

const names = readdirSync(single).sort()
for (let first = 0; first < names.length; first += columns * rows) {
  const shown = names.slice(first, first + columns * rows)
  const sheet = join(folder, `${String(first / columns / rows + 1).padStart(2, '0')}.png`)
  await sharp({
    create: {
      width: gap + Math.min(shown.length, columns) * (width + gap),
      height: gap + Math.ceil(shown.length / columns) * (height + caption + gap),
      channels: 3,
      background: '#c8cdd2',
    },
  })
    .composite(
      shown.flatMap((name, index) => {
        const left = gap + (index % columns) * (width + gap)
        const top = gap + Math.floor(index / columns) * (height + caption + gap)
        return [
          { input: title(name.slice(0, -4)), left, top },
          { input: join(single, name), left, top: top + caption },
        ]
      }),
    )
    .png()
    .toFile(sheet)
  console.log(sheet)
}
process.exit(status)
