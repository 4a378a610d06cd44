// The brush: 3D objects and line icons as pieces of SVG, and SVG made into a small picture file.
import { readFileSync } from 'node:fs'
import { access } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import sharp from 'sharp'
import { drawnObject } from './objects'

const packages = createRequire(import.meta.url)
const objectFolder = join(dirname(packages.resolve('@lobehub/fluent-emoji-3d/package.json')), 'assets')

interface IconSet {
  icons: Record<string, { body: string }>
}
const icons = (JSON.parse(readFileSync(packages.resolve('@iconify-json/ph/icons.json'), 'utf8')) as IconSet).icons

/** Soft grounds and their strong partners, all of them chosen to sit beside the app's red. */
export const palette = {
  red: { light: '#FFEDE9', soft: '#FFD3CB', strong: '#E03E36', deep: '#B92A24' },
  orange: { light: '#FFF1E2', soft: '#FFDDBB', strong: '#F5873A', deep: '#C9611A' },
  gold: { light: '#FFF7DE', soft: '#FFE8AC', strong: '#EFAE2B', deep: '#A87208' },
  green: { light: '#E9F8EE', soft: '#C9EED6', strong: '#3DAF6C', deep: '#1F7F48' },
  teal: { light: '#E4F7F6', soft: '#C0EAE8', strong: '#2BA6A4', deep: '#177674' },
  blue: { light: '#E8F3FF', soft: '#C8E2FF', strong: '#4A8FE7', deep: '#2762B0' },
  violet: { light: '#F2EEFF', soft: '#DED4FF', strong: '#8467D7', deep: '#5B41A8' },
  pink: { light: '#FFECF3', soft: '#FFD0E1', strong: '#E8608F', deep: '#B4386A' },
  grey: { light: '#F6F6F8', soft: '#E4E5EA', strong: '#999999', deep: '#666666' },
  ink: { light: '#F6F6F8', soft: '#D5D6DB', strong: '#333333', deep: '#222222' },
  /** Behind the heads of the tab pages, on which everything is written in white. */
  wine: { light: '#F6F1EC', soft: '#F0EBE6', strong: '#5A2C2C', deep: '#401E1E' },
  indigo: { light: '#E7E7FF', soft: '#D4D4FF', strong: '#8C8CF5', deep: '#5048E5' },
  white: { light: '#FFFFFF', soft: '#FFFFFF', strong: '#FFFFFF', deep: '#F5F5F5' },
} as const
export type Colour = keyof typeof palette

const objectPictures = new Map<string, Promise<string | Buffer>>()

/** A 3D object, found by its emoji with or without the variation mark, or one of our own by its name. */
export function objectPicture(name: string): Promise<string | Buffer> {
  let picture = objectPictures.get(name)
  if (!picture) {
    const codes = (text: string) => [...text].map(c => c.codePointAt(0)!.toString(16).padStart(4, '0')).join('-')
    const names = [codes(name), codes(name.replaceAll('\uFE0F', '')), codes(`${name}\uFE0F`)]
    picture = (async () => {
      const own = drawnObject(name)
      if (own) return own
      for (const name of names) {
        const path = join(objectFolder, `${name}.webp`)
        if (
          await access(path).then(
            () => true,
            () => false,
          )
        )
          return path
      }
      throw new Error(`no 3D object for ${name}`)
    })()
    objectPictures.set(name, picture)
  }
  return picture
}

/** Grapes are drawn violet only, and those that people buy are green: all but the leaf changes. */
async function ripen(file: string | Buffer): Promise<Buffer> {
  const { data, info } = await sharp(file).ensureAlpha().raw().toBuffer({ resolveWithObject: true })
  for (let i = 0; i < data.length; i += 4) {
    const [red, green, blue] = [data[i]!, data[i + 1]!, data[i + 2]!]
    if (blue > green) data.set([Math.min(255, red * 0.8 + 60), Math.min(255, blue * 0.85 + 35), green * 0.8], i)
  }
  return sharp(data, { raw: info }).png().toBuffer()
}

const picked = async (emoji: string) => {
  const file = await objectPicture(emoji)
  return sharp(emoji === '🍇' ? await ripen(file) : file)
}

export interface Place {
  x: number
  y: number
  size: number
  turn?: number
  opacity?: number
}

/** A 3D object with its middle at x, y. It is scaled here, since the SVG renderer scales roughly. */
export async function object(emoji: string, { x, y, size, turn = 0, opacity = 1 }: Place): Promise<string> {
  const side = Math.round(size)
  const png = await (await picked(emoji)).resize(side, side, { fit: 'contain', background: '#0000' }).png().toBuffer()
  const left = Math.round(x - side / 2)
  const top = Math.round(y - side / 2)
  const rotate = turn ? ` transform="rotate(${turn} ${x} ${y})"` : ''
  return `<image x="${left}" y="${top}" width="${side}" height="${side}" opacity="${opacity}"${rotate} href="data:image/png;base64,${png.toString('base64')}"/>`
}

/** A 3D object that stands: cut to its outline, inside a square of this size, its foot at y. */
export async function standing(emoji: string, { x, y, size, turn = 0 }: Place): Promise<string> {
  const side = Math.round(size)
  const cut = await (await picked(emoji)).trim().toBuffer()
  const { data, info } = await sharp(cut)
    .resize(side, side, { fit: 'inside' })
    .png()
    .toBuffer({ resolveWithObject: true })
  const rotate = turn ? ` transform="rotate(${turn} ${x} ${y})"` : ''
  return `<ellipse cx="${x}" cy="${y - side * 0.015}" rx="${info.width * 0.46}" ry="${side * 0.055}" fill="url(#shade)"/>
    <image x="${Math.round(x - info.width / 2)}" y="${Math.round(y - info.height)}" width="${info.width}" height="${info.height}"${rotate} href="data:image/png;base64,${data.toString('base64')}"/>`
}

/** The gradient of the shadow under standing objects. */
export const shade =
  '<radialGradient id="shade"><stop offset="0.3" stop-color="#3A1A14" stop-opacity="0.3"/><stop offset="1" stop-color="#3A1A14" stop-opacity="0"/></radialGradient>'

export function icon(name: string, { x, y, size, turn = 0, opacity = 1 }: Place, colour: string): string {
  const body = icons[name]?.body
  if (!body) throw new Error(`no icon named ${name}`)
  const scale = size / 256
  return `<g color="${colour}" opacity="${opacity}" transform="translate(${x - size / 2} ${y - size / 2}) scale(${scale}) rotate(${turn} 128 128)">${body}</g>`
}

export interface Lettering {
  x: number
  y: number
  size: number
  fill?: string
  weight?: 400 | 700
  anchor?: 'start' | 'middle' | 'end'
  spacing?: number
  serif?: boolean
}

export function text(
  words: string,
  { x, y, size, fill = '#fff', weight = 700, anchor = 'middle', spacing = 0, serif = false }: Lettering,
): string {
  const family = serif ? 'Noto Serif CJK SC' : 'Noto Sans CJK SC'
  // y is the middle of the letters: Chinese characters reach from 0.12 below the base line to 0.88 above it.
  return `<text x="${x}" y="${y + size * 0.36}" font-family="${family}" font-size="${size}" font-weight="${weight}" fill="${fill}" text-anchor="${anchor}" letter-spacing="${spacing}">${words}</text>`
}

/** Five petals of crab apple blossom round x, y. */
export function blossom(x: number, y: number, size: number, petal: string, heart: string, opacity = 1): string {
  const petals = [0, 72, 144, 216, 288]
    .map(
      turn =>
        `<ellipse cy="${-size * 0.27}" rx="${size * 0.175}" ry="${size * 0.23}" fill="${petal}" transform="rotate(${turn})"/>`,
    )
    .join('')
  return `<g transform="translate(${x} ${y})" opacity="${opacity}">${petals}<circle r="${size * 0.1}" fill="${heart}"/></g>`
}

export const svg = (width: number, height: number, body: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${body}</svg>`

const sheetOfPaper = (drawing: string) => sharp(Buffer.from(drawing), { unlimited: true })

export const toPng = (drawing: string, colours = 256, dither = 0.6) =>
  sheetOfPaper(drawing).png({ palette: true, colours, dither, effort: 9, compressionLevel: 9 }).toBuffer()

/** A moving picture, ten frames a second. */
export async function toGif(frames: string[]): Promise<Buffer> {
  const pictures = await Promise.all(frames.map(frame => sheetOfPaper(frame).png().toBuffer()))
  return sharp(pictures, { join: { animated: true } })
    .gif({ delay: frames.map(() => 100), loop: 0, colours: 32 })
    .toBuffer()
}

export const toWebp = (drawing: string, quality = 82) =>
  sheetOfPaper(drawing).flatten({ background: '#fff' }).webp({ quality, effort: 6, smartSubsample: true }).toBuffer()
