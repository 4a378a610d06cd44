/** `node scripts/readme-picture.mjs` takes anew the picture at the head of the README: what a newcomer would start. */
import { Buffer } from 'node:buffer'
import { readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import sharp from 'sharp'
import { photograph } from './photograph.mjs'

/** The mall's first page, goods, a service order, a role's centre. */
const pages = ['mall/mall', 'goodsDetail/goodsDetail', 'userOrderDispathDetail', 'brandCenter']
/**
 * In pixels: the size each screenshot is scaled to, the space between and around them, and the
 * radius of their corners.
 */
const [width, height, gap, corner] = [420, 909, 40, 28]

/**
 * The process id keeps runs that overlap out of each other's folder.
 */
const folder = join(tmpdir(), `readme-${process.pid}`)
if (photograph(folder, pages, { scale: 'device' })) process.exit(1)

/**
 * A mask, not a drawing: "dest-in" keeps a screenshot only where this rectangle is opaque, so the
 * corners turn transparent and show the background.
 */
const rounded = Buffer.from(
  `<svg width="${width}" height="${height}"><rect width="100%" height="100%" rx="${corner}"/></svg>`,
)
const screens = pages.map(async (page, place) => {
  // Matches a file by its page with the slash turned into a space, so "mall/mall" looks for "mall
  // mall".
  const name = readdirSync(folder).find(name => name.includes(page.replace('/', ' ')))
  const input = await sharp(join(folder, name))
    .resize(width, height)
    .composite([{ input: rounded, blend: 'dest-in' }])
    .png()
    .toBuffer()
  // The first screen starts at 40, the second at 40 + 460 = 500.
  return { input, left: gap + place * (width + gap), top: gap }
})
/**
 * Four screens make 40 + 4 × 460 = 1880 wide and 909 + 80 = 989 high, which leaves the same margin
 * on all sides.
 */
const { size } = await sharp({
  create: { width: gap + pages.length * (width + gap), height: height + 2 * gap, channels: 3, background: '#e9e7e4' },
})
  .composite(await Promise.all(screens))
  .webp({ quality: 82, effort: 6, smartSubsample: true })
  .toFile('docs/screens.webp')
rmSync(folder, { recursive: true })
console.log(`docs/screens.webp, ${Math.ceil(size / 1024)} KB`)
