// Large frames: page headers, cards, coupons, slides and empty places. They leave room for the words that a page writes on them.
import { type Colour, blossom, icon, object, palette, shade, standing, svg, text } from './paint'
import { type Family, type Shown, first } from './shown'

/**
 * The top of a page: one colour, a blossom cut by the right edge alone, since a high status bar moves the picture down,
 * and before it what the page is about. That stands on 282, where `headGround` lays the first card, and is low enough to
 * keep its margin above a search box.
 */
async function top(
  { objects, size: [width, height] = [750, 500] }: Shown,
  ground: string,
  petal: string,
  fades = true,
) {
  const [main, second] = objects
  return svg(
    width,
    height,
    `
    <defs>${shade}
      <linearGradient id="fade" x1="0" y1="0" x2="0" y2="1"><stop offset="0.66" stop-color="#fff"/><stop offset="1" stop-color="#000"/></linearGradient>
      <mask id="m"><rect width="${width}" height="${height}" fill="url(#fade)"/></mask>
    </defs>
    <g${fades ? ' mask="url(#m)"' : ''}>
      <rect width="${width}" height="${height}" fill="${ground}"/>
      ${blossom(width - 90, 226, 440, petal, ground)}
    </g>
    ${main ? await standing(main, { x: width - 98, y: 280, size: 136 }) : ''}
    ${second ? await standing(second, { x: width - 214, y: 282, size: 76 }) : ''}`,
  )
}

/** Two colours in one: how far the second shows through. */
const blend = (from: string, to: string, share: number) =>
  `#${[1, 3, 5]
    .map(at => [from, to].map(colour => Number.parseInt(colour.slice(at, at + 2), 16)))
    .map(([one, other]) =>
      Math.round(one! + (other! - one!) * share)
        .toString(16)
        .padStart(2, '0'),
    )
    .join('')}`

/** For dark words. It fades out below, so that it runs into whatever colour the page has. */
export const header: Family = shown => {
  const { soft, light } = palette[shown.colour ?? 'red']
  return top(shown, blend(light, soft, 0.4), blend(light, soft, 0.75))
}

/** The same for white words. */
export const headerStrong: Family = shown => {
  const { strong } = palette[shown.colour ?? 'red']
  return top(shown, strong, blend(strong, '#ffffff', 0.1))
}

/** Flat grounds are the very tints that pages use in their bars and cards: the two meet without a seam. */
const flat = (colour: Colour) =>
  (({ blue: '#E3EDFB', orange: '#FFEED9', pink: '#FDEEF3' }) as Partial<Record<Colour, string>>)[colour] ??
  palette[colour].light

/** A head that ends in a straight line behind the first card: wine for white words, a tint for dark ones. */
export const band: Family = ({ colour = 'wine', ...shown }) =>
  colour === 'wine'
    ? top(shown, palette.wine.strong, blend(palette.wine.strong, '#ffffff', 0.07), false)
    : top(shown, flat(colour), blend(flat(colour), palette[colour].soft, 0.5), false)

/** What a card shows keeps its distance from the right and the lower edge. */
async function standingInCorner([main, second]: string[], width: number, height: number, side: number) {
  const [x, y] = [width - 24 - side / 2, height * 0.87]
  return `
    ${main ? await standing(main, { x, y, size: side }) : ''}
    ${second ? await standing(second, { x: x - side * 0.65, y: y + height * 0.03, size: side * 0.42 }) : ''}`
}

/** The ground of a card: one pale colour, an object in the lower right corner. */
export const panel: Family = async ({ objects, icons, colour = 'red', size: [width, height] = [690, 260] }) => {
  const { strong } = palette[colour]
  const side = Math.min(width * 0.4, height * 0.74)
  return svg(
    width,
    height,
    `
    <defs>${shade}</defs>
    <rect width="${width}" height="${height}" fill="${flat(colour)}"/>
    ${icons[0] ? icon(icons[0], { x: width - side * 0.55, y: height * 0.5, size: side, opacity: 0.5 }, strong) : ''}
    ${await standingInCorner(objects, width, height, side)}`,
  )
}

/** The same card for white words. */
export const panelStrong: Family = async ({ objects, icons, colour = 'red', size: [width, height] = [690, 260] }) => {
  const { strong, deep } = palette[colour]
  const side = Math.min(width * 0.4, height * 0.74)
  return svg(
    width,
    height,
    `
    <defs>${shade}<linearGradient id="g" x1="0" y1="0" x2="1" y2="1"><stop offset="0" stop-color="${strong}"/><stop offset="1" stop-color="${deep}"/></linearGradient></defs>
    <rect width="${width}" height="${height}" fill="url(#g)"/>
    <circle cx="${width - 24 - side / 2}" cy="${height * 0.5}" r="${side * 0.9}" fill="#fff" opacity="0.1"/>
    <circle cx="${width - 24 - side / 2}" cy="${height * 0.5}" r="${side * 0.62}" fill="#fff" opacity="0.14"/>
    ${icons[0] ? icon(icons[0], { x: width - side * 0.55, y: height * 0.5, size: side, opacity: 0.35 }, '#fff') : ''}
    ${await standingInCorner(objects, width, height, side)}`,
  )
}

/** A soft stroke that lies behind the words of a heading, ending in a blossom. */
export const stroke: Family = ({ colour = 'red', size: [width, height] = [300, 72] }) => {
  const { soft, strong } = palette[colour]
  return svg(
    width,
    height,
    `
    <defs><linearGradient id="g"><stop offset="0" stop-color="${strong}" stop-opacity="0.42"/><stop offset="1" stop-color="${soft}" stop-opacity="0.1"/></linearGradient></defs>
    <path d="M6 ${height * 0.62}Q${width * 0.4} ${height * 0.5} ${width * 0.86} ${height * 0.6}L${width * 0.83} ${height * 0.92}Q${width * 0.4} ${height * 0.84} 2 ${height * 0.94}Z" fill="url(#g)"/>
    ${blossom(width - height * 0.42, height * 0.4, height * 0.6, soft, strong)}`,
  )
}

/** A coupon with its two notches: paler for dark words, strong for white ones. */
const coupon = ([width, height]: [number, number], from: string, to: string, hem: string) => {
  const notch = Math.min(width, height) * 0.09
  const cut = width * 0.3
  return svg(
    width,
    height,
    `
    <defs><linearGradient id="g"><stop offset="0" stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient></defs>
    <path d="M14 0H${cut - notch}a${notch} ${notch} 0 0 0 ${2 * notch} 0H${width - 14}a14 14 0 0 1 14 14V${height - 14}a14 14 0 0 1-14 14H${cut + notch}a${notch} ${notch} 0 0 0 ${-2 * notch} 0H14a14 14 0 0 1-14-14V14A14 14 0 0 1 14 0Z" fill="url(#g)"/>
    <path d="M${cut} ${notch * 1.6}V${height - notch * 1.6}" stroke="${hem}" stroke-width="3" stroke-dasharray="8 8" opacity="0.6"/>`,
  )
}
export const ticket: Family = ({ colour = 'red', size = [690, 220] }) =>
  coupon(size, palette[colour].light, palette[colour].soft, palette[colour].strong)
export const ticketStrong: Family = ({ colour = 'red', size = [690, 220] }) =>
  coupon(size, palette[colour].strong, palette[colour].deep, '#fff')

/** An upright slide of a carousel; its lower third is free for the page's words. */
export const slide: Family = async ({ objects, colour = 'red', size: [width, height] = [520, 580] }) => {
  const { soft, strong, light } = palette[colour]
  const [main, left, right] = [first(objects, 'object'), objects[1], objects[2]]
  return svg(
    width,
    height,
    `
    <defs>${shade}<linearGradient id="g" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="${light}"/><stop offset="0.6" stop-color="${soft}"/><stop offset="1" stop-color="${strong}"/></linearGradient></defs>
    <rect width="${width}" height="${height}" fill="url(#g)"/>
    <circle cx="${width / 2}" cy="${height * 0.36}" r="${width * 0.4}" fill="#fff" opacity="0.5"/>
    ${await standing(main, { x: width / 2, y: height * 0.6, size: width * 0.5 })}
    ${left ? await standing(left, { x: width * 0.2, y: height * 0.64, size: width * 0.26 }) : ''}
    ${right ? await standing(right, { x: width * 0.82, y: height * 0.64, size: width * 0.24 }) : ''}`,
  )
}

/** Nothing here yet: an object on a pale cloud. The page writes the sentence below it. */
export const empty: Family = async ({ objects, words }) =>
  svg(
    420,
    330,
    `
    <defs>${shade}</defs>
    <path d="M70 262Q10 250 30 190 42 150 92 156 104 70 196 66 276 60 304 128 378 118 392 186 402 252 340 262Z" fill="#EEF0F4"/>
    <circle cx="66" cy="96" r="9" fill="#E2E5EB"/><circle cx="352" cy="78" r="13" fill="#E2E5EB"/><circle cx="386" cy="112" r="6" fill="#E2E5EB"/>
    ${await standing(first(objects, 'object'), { x: 206, y: 262, size: 170 })}
    ${objects[1] ? await standing(objects[1], { x: 310, y: 270, size: 82 }) : ''}
    ${words[0] ? text(words[0], { x: 210, y: 304, size: 28, fill: '#999', weight: 400 }) : ''}`,
  )

/** The ground under two tabs: the chosen one is white and stands up, the other lies back. */
export const twoTabs: Family = ({ words }) => {
  const [width, height] = [690, 92]
  const chosen = `<path d="M0 ${height}V24A24 24 0 0 1 24 0H${width / 2 - 30}Q${width / 2} 0 ${width / 2 + 14} 34L${width / 2 + 34} 70Q${width / 2 + 46} ${height} ${width / 2 + 76} ${height}Z" fill="#fff"/>`
  return svg(
    width,
    height,
    `<path d="M0 ${height}V36A24 24 0 0 1 24 12H${width - 24}A24 24 0 0 1 ${width} 36V${height}Z" fill="${palette.wine.soft}"/>
    <g${words[0] === 'right' ? ` transform="matrix(-1 0 0 1 ${width} 0)"` : ''}>${chosen}</g>`,
  )
}

/** The same for three tabs, counted from 1. */
export const threeTabs: Family = ({ words }) => {
  const x = (Number(first(words, 'place')) - 1) * 230
  return svg(
    690,
    92,
    `<path d="M0 92V36A24 24 0 0 1 24 12H666A24 24 0 0 1 690 36V92Z" fill="#fff" opacity="0.28"/>
    <path d="M${x} 92V24A24 24 0 0 1 ${x + 24} 0H${x + 206}A24 24 0 0 1 ${x + 230} 24V92Z" fill="#fff"/>`,
  )
}

/** The narrow left end of a coupon, with scalloped edge. */
export const strip: Family = ({ colour = 'red' }) => {
  const scallops = Array.from({ length: 8 }, (_, i) => `<circle cx="0" cy="${i * 26 + 13}" r="8" fill="#000"/>`).join(
    '',
  )
  return svg(
    64,
    208,
    `<defs><mask id="m"><rect width="64" height="208" fill="#fff"/>${scallops}</mask></defs>
    <rect width="64" height="208" fill="${palette[colour].deep}" mask="url(#m)"/>`,
  )
}

/** A card that carries its own name. */
export const signPanel: Family = async ({ objects, colour = 'red', words, size: [width, height] = [336, 160] }) => {
  const { strong, deep } = palette[colour]
  const side = height * 0.72
  return svg(
    width * 2,
    height * 2,
    `<g transform="scale(2)">
    <defs>${shade}<linearGradient id="g" x1="0" y1="0" x2="1" y2="1"><stop offset="0" stop-color="${strong}"/><stop offset="1" stop-color="${deep}"/></linearGradient></defs>
    <rect width="${width}" height="${height}" rx="16" fill="url(#g)"/><circle cx="${width - side * 0.6}" cy="${height / 2}" r="${side * 0.66}" fill="#fff" opacity="0.16"/>
    ${text(first(words, 'text'), { x: 26, y: height * 0.46, size: 38, anchor: 'start', spacing: 1 })}
    <rect x="27" y="${height * 0.46 + 30}" width="36" height="6" rx="3" fill="#fff" opacity="0.8"/></g>
    ${await standing(first(objects, 'object'), { x: (width - side * 0.6) * 2, y: height * 1.78, size: side * 1.7 })}`,
  )
}

/** The head of the popup that tells of sold-out goods; the list follows below. */
export const soldOut: Family = async ({ colour = 'orange', words }) =>
  svg(
    560,
    220,
    `
    <defs>${shade}<linearGradient id="g"><stop offset="0" stop-color="${palette[colour].strong}"/><stop offset="1" stop-color="${palette[colour].deep}"/></linearGradient></defs>
    <path d="M0 24A24 24 0 0 1 24 0H536A24 24 0 0 1 560 24V170Q280 250 0 170Z" fill="url(#g)"/>
    ${await standing('📦', { x: 450, y: 176, size: 130 })}${text(first(words, 'text'), { x: 40, y: 94, size: 44, anchor: 'start' })}`,
  )

/** The card of a live account, for white words. */
export const liveCard: Family = async ({ colour = 'violet' }) => {
  const { strong, deep } = palette[colour]
  return svg(
    480,
    660,
    `
    <defs>${shade}<linearGradient id="g" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="${strong}"/><stop offset="1" stop-color="${deep}"/></linearGradient></defs>
    <rect width="480" height="660" rx="28" fill="url(#g)"/>
    ${[210, 150, 90].map(r => `<circle cx="240" cy="250" r="${r}" fill="#fff" opacity="0.09"/>`).join('')}
    ${icon('video-camera-fill', { x: 240, y: 250, size: 120, opacity: 0.35 }, '#fff')}`,
  )
}

/** A soft corner of colour for the upper right of a card. */
export const corner: Family = ({ colour = 'red' }) => {
  const { strong } = palette[colour]
  return svg(
    345,
    150,
    `<defs><linearGradient id="g"><stop offset="0" stop-color="${strong}" stop-opacity="0"/><stop offset="0.4" stop-color="${strong}"/></linearGradient></defs>
    <path d="M60 0H321A24 24 0 0 1 345 24V60Q345 76 329 76H150Q110 76 98 44 88 10 60 0Z" fill="url(#g)"/>`,
  )
}

/** An object in the lower right of an otherwise clear card, which brings its own colour. */
export const nook: Family = async ({ objects }) =>
  svg(
    320,
    240,
    `
    <circle cx="228" cy="150" r="92" fill="#fff" opacity="0.45"/>${await object(first(objects, 'object'), { x: 228, y: 148, size: 150 })}`,
  )

/** A small flag for a corner, on which the page writes a place. */
export const flag: Family = ({ colour = 'red' }) =>
  svg(
    96,
    112,
    `
    <path d="M0 12A12 12 0 0 1 12 0H84A12 12 0 0 1 96 12V108L48 88 0 108Z" fill="${palette[colour].strong}"/>`,
  )

/** The line that ends a list. */
export const ending: Family = ({ words }) =>
  svg(
    800,
    120,
    `
    <path d="M20 60H170M630 60H780" stroke="#D5D8DE" stroke-width="3" stroke-linecap="round"/>
    ${blossom(214, 60, 44, '#E7C3BF', '#fff')}${blossom(586, 60, 44, '#E7C3BF', '#fff')}
    ${text(first(words, 'text'), { x: 400, y: 60, size: 52, fill: '#999', weight: 400 })}`,
  )

/** The airmail edge below an address. */
export const addressEdge: Family = () =>
  svg(
    750,
    12,
    Array.from(
      { length: 14 },
      (_, i) =>
        `<path d="M${i * 56 + 8} 0H${i * 56 + 44}L${i * 56 + 36} 12H${i * 56}Z" fill="${i % 2 ? '#4A8FE7' : palette.red.strong}"/>`,
    ).join(''),
  )
