// The frames that make the pictures one family each. A table row says which frame and what stands in it.
import sharp from 'sharp'
import { guide, logo } from './scenes'
import { type Colour, icon, object, objectFile, palette, svg, text } from './paint'

/** What a table row shows, in the order in which it is written there. */
export interface Shown {
  objects: string[]
  icons: string[]
  colour?: Colour
  size?: [width: number, height: number]
  words: string[]
}

export type Family = (shown: Shown) => Promise<string> | string

const hues: [upTo: number, colour: Colour][] = [
  [18, 'red'], [38, 'orange'], [62, 'gold'], [160, 'green'], [192, 'teal'], [235, 'blue'], [290, 'violet'], [340, 'pink'], [360, 'red'],
]

/** The soft colour that goes with an object: its own most vivid hue. */
export async function tintOf(emoji: string): Promise<Colour> {
  const { data } = await sharp(await objectFile(emoji)).resize(24, 24).ensureAlpha().raw().toBuffer({ resolveWithObject: true })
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

const first = <T>(list: T[], what: string): T => {
  if (list[0] === undefined) throw new Error(`the row names no ${what}`)
  return list[0]
}

/** Goods, services and categories: an object on a soft round ground. A second object stands small in front. */
const tile: Family = async ({ objects, colour }) => {
  const main = first(objects, 'object')
  const { light, soft } = palette[colour ?? (await tintOf(main))]
  const second = objects[1]
  return svg(184, 184, `
    <defs><linearGradient id="g" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="${light}"/><stop offset="1" stop-color="${soft}"/></linearGradient></defs>
    <circle cx="92" cy="92" r="90" fill="url(#g)"/>
    ${await object(main, second ? { x: 80, y: 82, size: 108 } : { x: 92, y: 90, size: 122 })}
    ${second ? await object(second, { x: 128, y: 124, size: 72 }) : ''}`)
}

/** An object alone, for places that bring their own ground: chat emoji, marks inside a line of text. */
const alone: Family = async ({ objects, size: [side] = [144, 144] }) =>
  svg(side, side, await object(first(objects, 'object'), { x: side / 2, y: side / 2, size: side }))

/** A menu or tool icon: one line weight, dark unless the row says otherwise. */
const line: Family = ({ icons, colour = 'ink', size: [side] = [120, 120] }) =>
  svg(side, side, icon(first(icons, 'icon'), { x: side / 2, y: side / 2, size: side }, palette[colour].strong))

/** A tab of the bar below: a grey line, or the same shape filled red. */
const tab: Family = ({ icons }) => {
  const name = first(icons, 'icon')
  return svg(120, 120, icon(name, { x: 60, y: 60, size: 112 }, name.endsWith('-fill') ? palette.red.strong : '#666666'))
}

const scene = (draw: () => Promise<string> | string): Family => draw

export const families = {
  tile,
  alone,
  line,
  tab,
  logo: scene(logo),
  guide: scene(guide),
} satisfies Record<string, Family>
