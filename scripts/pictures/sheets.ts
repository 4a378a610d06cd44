// Contact sheets, for looking at a folder's pictures at a glance.
import { mkdir, readFile, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import sharp from 'sharp'
import { svg, text } from './paint'
import type { Row } from './draw'

const columns = 12
const cell = 130
/**
 * Twelve across and nine down make 108 pictures to a sheet.
 */
const perSheet = columns * 9

/**
 * The pictures are read back from root, so they must have been written before. Sheets are made one
 * after the other, the cells of one sheet together.
 */
export async function drawSheets(root: string, rows: Row[]): Promise<void> {
  const target = join(root, '.cache/pictures')
  await mkdir(target, { recursive: true })
  for (const folder of new Set(rows.map(row => dirname(row.file)))) {
    const members = rows.filter(row => dirname(row.file) === folder)
    for (let start = 0; start < members.length; start += perSheet) {
      const part = members.slice(start, start + perSheet)
      const cells = await Promise.all(
        part.map(async ({ file, label }, i) => {
          const x = (i % columns) * cell
          // Rows are 140 apart, 10 more than columns, which leaves room for the two lines of
          // writing: index 13 lands at 130, 140.
          const y = Math.floor(i / columns) * (cell + 10)
          const picture = await sharp(await readFile(join(root, file)))
            .resize(cell - 12, cell - 40, { fit: 'contain', background: '#0000' })
            .png()
            .toBuffer()
          const name = file.slice(folder.length + 1).replace(/\.\w+$/, '')
          return `<rect x="${x + 4}" y="${y + 2}" width="${cell - 8}" height="${cell - 36}" fill="#e9ebee"/>
            <image x="${x + 6}" y="${y + 4}" width="${cell - 12}" height="${cell - 40}" href="data:image/png;base64,${picture.toString('base64')}"/>
            ${text(name.slice(0, 20), { x: x + cell / 2, y: y + cell - 24, size: 12, fill: '#888', weight: 400 })}
            ${text(label.slice(0, 10), { x: x + cell / 2, y: y + cell - 8, size: 13, fill: '#222', weight: 400 })}`
        }),
      )
      const height = Math.ceil(part.length / columns) * (cell + 10)
      const sheet = svg(columns * cell, height, `<rect width="100%" height="100%" fill="#fff"/>${cells.join('')}`)
      // The first sheet has no number; the one that starts at 108 gets 108 / 108 + 1 = 2.
      const name = `${folder.replaceAll('/', '-')}${start ? `-${start / perSheet + 1}` : ''}.png`
      // unlimited lifts sharp's limit on the size of an SVG, which up to 108 embedded pictures can
      // pass.
      await writeFile(join(target, name), await sharp(Buffer.from(sheet), { unlimited: true }).png().toBuffer())
    }
  }
}
