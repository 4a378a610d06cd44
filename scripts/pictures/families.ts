// The frames that make the pictures one family each. A table row says which frame and what stands in it.
import { icon, object, palette, svg } from './paint'
import { guide, logo } from './scenes'
import { type Family, first, tintOf } from './shown'
import { avatar, bust, cover, goods, poster, service, shop } from './world'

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
  goods,
  service,
  avatar,
  bust,
  shop,
  poster,
  cover,
} satisfies Record<string, Family>
