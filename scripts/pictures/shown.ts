// What a table row can say, and the colour that follows from it.
import sharp from 'sharp'
import { type Colour, objectPicture } from './paint'

/** What a table row shows, in the order in which it is written there. */
export interface Shown {
  objects: string[]
  icons: string[]
  colour?: Colour
  size?: [width: number, height: number]
  words: string[]
}

/** Gives a drawing as SVG; several drawings are the frames of a moving picture. */
export type Family = (shown: Shown) => Promise<string> | string | string[]

const hues: [upTo: number, colour: Colour][] = [
  [18, 'red'],
  [38, 'orange'],
  [62, 'gold'],
  [160, 'green'],
  [192, 'teal'],
  [235, 'blue'],
  [290, 'violet'],
  [340, 'pink'],
  [360, 'red'],
]

/** The soft colour that goes with an object: its own most vivid hue. */
export async function tintOf(emoji: string): Promise<Colour> {
  const { data } = await sharp(await objectPicture(emoji))
    .resize(24, 24)
    .ensureAlpha()
    .raw()
    .toBuffer({ resolveWithObject: true })
  const weights = new Map<Colour, number>()
  for (let i = 0; i < data.length; i += 4) {
    const [r, g, b, a] = [data[i]!, data[i + 1]!, data[i + 2]!, data[i + 3]!]
    const top = Math.max(r, g, b)
    const range = top - Math.min(r, g, b)
    if (a < 128 || range < 50) continue
    const sector = top === r ? ((g - b) / range + 6) % 6 : top === g ? (b - r) / range + 2 : (r - g) / range + 4
    const colour = hues.find(([upTo]) => sector * 60 <= upTo)![1]
    weights.set(colour, (weights.get(colour) ?? 0) + range)
  }
  return [...weights].sort((a, b) => b[1] - a[1])[0]?.[0] ?? 'blue'
}

export const first = <T>(list: T[], what: string): T => {
  if (list[0] === undefined) throw new Error(`the row names no ${what}`)
  return list[0]
}
