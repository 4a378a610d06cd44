// Small frames: marks, badges, stamps and ranking places.
import { blossom, icon, object, palette, svg, text } from './paint'
import { type Family, first, tintOf } from './shown'

/** Goods, services and categories: an object on a soft round ground. A second object stands small in front. */
export const tile: Family = async ({ objects, colour }) => {
  const main = first(objects, 'object')
  const { light, soft } = palette[colour ?? (await tintOf(main))]
  const second = objects[1]
  return svg(
    184,
    184,
    `
    <defs><linearGradient id="g" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="${light}"/><stop offset="1" stop-color="${soft}"/></linearGradient></defs>
    <circle cx="92" cy="92" r="90" fill="url(#g)"/>
    ${await object(main, second ? { x: 80, y: 82, size: 112 } : { x: 92, y: 90, size: 122 })}
    ${second ? await object(second, { x: 130, y: 126, size: 74 }) : ''}`,
  )
}

/** Objects alone, for places that bring their own ground: chat emoji, pictures on coloured cards. */
export const alone: Family = async ({ objects, size: [side] = [144, 144] }) => {
  const [main, second] = [first(objects, 'object'), objects[1]]
  if (!second) return svg(side, side, await object(main, { x: side / 2, y: side / 2, size: side }))
  return svg(
    side,
    side,
    `
    ${await object(main, { x: side * 0.42, y: side * 0.42, size: side * 0.82 })}
    ${await object(second, { x: side * 0.74, y: side * 0.74, size: side * 0.5 })}`,
  )
}

/** A menu or tool icon: one line weight, dark unless the row says otherwise. */
export const line: Family = ({ icons, colour = 'ink', size: [side] = [120, 120] }) =>
  svg(side, side, icon(first(icons, 'icon'), { x: side / 2, y: side / 2, size: side }, palette[colour].strong))

/** A menu entry: dark lines over a soft red filling. */
export const menu: Family = ({ icons, colour = 'red' }) =>
  svg(
    132,
    132,
    icon(`${first(icons, 'icon')}-duotone`, { x: 66, y: 66, size: 124 }, '#333333').replaceAll(
      'opacity=".2"',
      `fill="${palette[colour].strong}" opacity=".32"`,
    ),
  )

/** A tab of the bar below: a grey line, or the same shape filled red. */
export const tab: Family = ({ icons }) => {
  const name = first(icons, 'icon')
  return svg(120, 120, icon(name, { x: 60, y: 60, size: 112 }, name.endsWith('-fill') ? palette.red.strong : '#666666'))
}

/** A white shape on a coloured disc: kinds of message, steps of an order, badges of a role. */
export const disc: Family = ({ icons, colour = 'red', size: [side] = [132, 132] }) => {
  const { strong, deep } = palette[colour]
  return svg(
    side,
    side,
    `
    <defs><linearGradient id="g" x1="0" y1="0" x2="1" y2="1"><stop offset="0" stop-color="${strong}"/><stop offset="1" stop-color="${deep}" stop-opacity="0.9"/></linearGradient></defs>
    <circle cx="${side / 2}" cy="${side / 2}" r="${side / 2 - 1}" fill="url(#g)"/>
    ${icon(first(icons, 'icon'), { x: side / 2, y: side / 2, size: side * 0.6 }, '#fff')}`,
  )
}

const lengthOf = (words: string) => [...words].reduce((sum, letter) => sum + (letter > '\u2e80' ? 1 : 0.58), 0)

/** Words on a coloured pill, with an icon before them when the row names one. */
export const badge: Family = ({ icons, colour = 'red', words }) => {
  const { strong, deep } = palette[colour]
  const label = first(words, 'text')
  const lead = icons[0] ? 52 : 0
  const width = Math.round(lengthOf(label) * 42 + lead + 60)
  return svg(
    width,
    76,
    `
    <defs><linearGradient id="g"><stop offset="0" stop-color="${strong}"/><stop offset="1" stop-color="${deep}"/></linearGradient></defs>
    <rect width="${width}" height="76" rx="38" fill="url(#g)"/>
    ${icons[0] ? icon(icons[0], { x: 54, y: 38, size: 46 }, '#fff') : ''}
    ${text(label, { x: 30 + lead, y: 39, size: 42, anchor: 'start' })}`,
  )
}

/** A seal set down at a slant: the state of a thing that is over or decided. */
export const stamp: Family = ({ colour = 'grey', words }) => {
  const { strong } = palette[colour]
  const label = first(words, 'text')
  const size = Math.min(46, 132 / lengthOf(label))
  return svg(
    200,
    200,
    `<g transform="rotate(-18 100 100)" fill="none" stroke="${strong}">
    <circle cx="100" cy="100" r="90" stroke-width="6"/><circle cx="100" cy="100" r="76" stroke-width="2" stroke-dasharray="5 6"/>
    <rect x="6" y="70" width="188" height="60" rx="8" fill="#fff" stroke-width="5"/>
    <g stroke="none">${text(label, { x: 100, y: 100, size, fill: strong })}${text('★', { x: 100, y: 46, size: 24, fill: strong })}${text('★', { x: 100, y: 154, size: 24, fill: strong })}</g></g>`,
  )
}

const places = [
  { from: '#FFD45E', to: '#F09A18', edge: '#C97A08' },
  { from: '#D6DEE9', to: '#9AA9BD', edge: '#75859B' },
  { from: '#F3B98B', to: '#CE7B43', edge: '#A65B28' },
]

/** A place in a ranking. The first three are gold, silver and bronze and wear a crown; an icon stands for any place. */
export const rank: Family = ({ icons, words }) => {
  const place = icons[0] ? '' : first(words, 'place')
  const metal = places[Number(place) - 1]
  const { from, to, edge } = metal ?? { from: '#FFF3E4', to: '#FFE0BD', edge: '#D9A15F' }
  return svg(
    120,
    120,
    `
    <defs><linearGradient id="g" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient></defs>
    ${metal ? `<path d="M26 34 20 8l22 12L60 2l18 18L100 8l-6 26Z" fill="${from}" stroke="${edge}" stroke-width="3" stroke-linejoin="round"/>` : ''}
    <path d="M16 ${metal ? 30 : 12}H104V82Q104 92 95 96L60 115 25 96Q16 92 16 82Z" fill="url(#g)" stroke="${edge}" stroke-width="3" stroke-linejoin="round"/>
    ${
      icons[0]
        ? icon(icons[0], { x: 60, y: 57, size: 76 }, '#9A5A1C')
        : text(place, { x: 60, y: metal ? 67 : 57, size: 70, fill: metal ? '#fff' : '#9A5A1C' })
    }`,
  )
}

/** Words alone, in the lettering of the app's name: titles that stand in a navigation bar. */
export const title: Family = ({ colour = 'ink', words }) => {
  const label = first(words, 'text')
  return svg(
    label.length * 96,
    108,
    text(label, { x: label.length * 48, y: 54, size: 88, fill: palette[colour].strong, serif: true }),
  )
}

/** The app's name beside a blossom, in white. */
export const wordmark: Family = () =>
  svg(
    400,
    108,
    `${blossom(56, 54, 92, '#fff', '#FFC94D')}${text('朔棠集', { x: 116, y: 54, size: 84, anchor: 'start', serif: true, spacing: 4 })}`,
  )

/** A pill for a short line of white words. */
export const pill: Family = ({ colour = 'red', size: [width, height] = [360, 64] }) =>
  svg(
    width,
    height,
    `<rect width="${width}" height="${height}" rx="${height / 2}" fill="${palette[colour].deep}" opacity="0.75"/>`,
  )

export const backToTop: Family = () =>
  svg(
    144,
    144,
    `<circle cx="72" cy="72" r="69" fill="#fff" stroke="#E4E5EA" stroke-width="3"/>${icon('arrow-line-up', { x: 72, y: 72, size: 76 }, '#666')}`,
  )

/** The square in a row of pictures that adds one more: a photo, unless the row names another sign. */
export const addPicture: Family = ({ icons: [sign = 'camera-plus'] }) =>
  svg(
    240,
    240,
    `<rect x="3" y="3" width="234" height="234" rx="20" fill="#F7F8FA" stroke="#D5D8DE" stroke-width="4" stroke-dasharray="14 12"/>${icon(sign, { x: 120, y: 120, size: 104 }, '#999')}`,
  )

export const defaultAvatar: Family = () =>
  svg(
    240,
    240,
    `<rect width="240" height="240" fill="#FFD3CB"/><circle cx="120" cy="98" r="46" fill="#fff"/><path d="M28 240Q28 158 120 158T212 240Z" fill="#fff"/>`,
  )
