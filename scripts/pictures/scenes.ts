// Pictures that exist once and follow no family: the logo and the entry screen.
import { blossom, icon, object, svg, text } from './paint'
import type { Family } from './shown'

const red = '#E03E36'

/**
 * The bag reaches from 99 to 413 across and, with the handle's stroke, from 79 to 430 down. That
 * is where centred gets its height of 351 and its middle at 256, 254; a change to the shape must
 * be carried over there.
 */
const bag = `
    <path d="M186 196V162a70 70 0 0 1 140 0v34" fill="none" stroke="#fff" stroke-width="26" stroke-linecap="round"/>
    <path d="M138 184H374a22 22 0 0 1 22 20l17 182a40 40 0 0 1-40 44H139a40 40 0 0 1-40-44l17-182a22 22 0 0 1 22-20Z" fill="#fff"/>`
/**
 * The blossom has the red of the ground behind the bag and so looks cut out of it. phoneNotice
 * does cut it out, with a mask, and therefore takes the bag without this blossom.
 */
const sign = `${bag}${blossom(256, 314, 176, red, '#FFD257')}`

/** A sign in the middle of a square, as high as this share of it. */
const centred = (drawing: string, side: number, share: number) =>
  `<g transform="translate(${side / 2} ${side / 2}) scale(${(side * share) / 351}) translate(-256 -254)">${drawing}</g>`

/**
 * Drawn in units of 512 whatever the final size, as phoneIcon scales the whole. A corner of 0
 * leaves the square full.
 */
const onRed = (corner: number) => `
    <defs><linearGradient id="g" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="#F0604A"/><stop offset="1" stop-color="${red}"/></linearGradient></defs>
    <rect width="512" height="512" rx="${corner}" fill="url(#g)"/>${sign}`

export const logo = () => svg(512, 512, onRed(112))

/** The logo as an icon, which phones cut round by themselves. */
export const phoneIcon: Family = ({ size: [side] = [1024, 1024] }) =>
  svg(side, side, `<g transform="scale(${side / 512})">${onRed(0)}</g>`)

/** Its sign alone, inside the circle that Android leaves of an icon's front and of a start picture. */
export const phoneFront: Family = ({ size: [side] = [864, 864] }) => svg(side, side, centred(sign, side, 0.48))

/** The same for iPhones, which fill the screen with the middle of it. */
export const phoneStart: Family = ({ size: [side] = [2732, 2732] }) =>
  svg(side, side, `<rect width="${side}" height="${side}" fill="${red}"/>${centred(sign, side, 0.15)}`)

/** Its outline beside a notice; Android colours what is not clear. */
export const phoneNotice: Family = ({ size: [side] = [96, 96] }) =>
  svg(
    side,
    side,
    `<mask id="m"><rect width="512" height="512" fill="#fff"/>${blossom(256, 314, 200, '#000', '#fff')}</mask>
    ${centred(`<g mask="url(#m)">${bag}</g>`, side, 0.9)}`,
  )

/** A round stand whose top has its middle at x, y. */
const stand = (x: number, y: number, width: number, height: number) => {
  const r = width / 2
  // Half the height of the top as seen at a slant: a width of 470 gives 235 and 70.5. The body's
  // lower arc uses the same two radii, so it runs parallel to the rim. The fill called side has to
  // be defined by the picture that holds the stand, as guide does.
  const flat = r * 0.3
  return `<ellipse cx="${x}" cy="${y + height + flat * 0.3}" rx="${r * 1.08}" ry="${flat * 1.1}" fill="#D23A26" opacity="0.5"/>
    <path d="M${x - r} ${y}v${height}a${r} ${flat} 0 0 0 ${width} 0v${-height}Z" fill="url(#side)"/>
    <ellipse cx="${x}" cy="${y}" rx="${r}" ry="${flat}" fill="#FFF3EC"/>
    <ellipse cx="${x}" cy="${y}" rx="${r * 0.8}" ry="${flat * 0.76}" fill="#FFE3D7"/>`
}

/**
 * Reckons 48 for each character, a little over its size of 44 plus 2 of spacing, and 34 at either
 * end: four characters make 260, two make 164.
 */
const board = (x: number, y: number, words: string) =>
  `<rect x="${x - words.length * 24 - 34}" y="${y - 38}" width="${words.length * 48 + 68}" height="76" rx="38" fill="${red}"/>${text(words, { x, y, size: 44, spacing: 2 })}`

export async function guide(): Promise<string> {
  // Promise.all keeps the order of the list whichever object is ready first, and later entries are
  // painted over earlier ones. So the largest comes last here, in front of the two beside it.
  const things = await Promise.all([
    // on the tall stand at the back: the mall
    object('🎁', { x: 432, y: 1010, size: 170, turn: -8 }),
    object('👟', { x: 706, y: 1030, size: 170 }),
    object('🛍️', { x: 562, y: 940, size: 300 }),
  ])
  const service = await Promise.all([
    object('🧹', { x: 180, y: 1330, size: 230, turn: 6 }),
    object('🪴', { x: 398, y: 1400, size: 150 }),
    object('🧰', { x: 286, y: 1390, size: 240 }),
  ])
  const local = await Promise.all([
    object('🏪', { x: 838, y: 1350, size: 290 }),
    object('🍜', { x: 950, y: 1440, size: 160 }),
    object('🧋', { x: 722, y: 1440, size: 140 }),
  ])
  const petals = [
    [120, 640, 74],
    [1010, 700, 96],
    [930, 960, 56],
    [196, 1000, 64],
    [70, 1240, 50],
    [1060, 1200, 60],
    [330, 760, 44],
  ]
  // The back stand comes first with its things and board, because the front stands overlap it: it
  // spans 327 to 797, they span 71 to 501 and 623 to 1053. On each stand the board goes last, so
  // that the things on it do not hide the words. Places inside the moved group lie 110 lower on
  // the sheet than their numbers say.
  return svg(
    1125,
    2200,
    `
    <rect width="1125" height="2200" fill="#e7442e"/>
    <defs><linearGradient id="side"><stop offset="0" stop-color="#FFD6C6"/><stop offset="1" stop-color="#FFAF95"/></linearGradient></defs>
    <g transform="translate(0 110)">
    <circle cx="562" cy="1240" r="520" fill="#EB553C"/>
    <circle cx="562" cy="1240" r="420" fill="#EF674B"/>
    <circle cx="562" cy="1240" r="310" fill="#F37A5B"/>
    ${petals.map(([x, y, size]) => blossom(x!, y!, size!, '#FFD9CE', '#FFC94D', 0.9)).join('')}
    ${stand(562, 1085, 470, 420)}${things.join('')}${board(562, 1212, '商城')}
    ${stand(286, 1490, 430, 190)}${service.join('')}${board(286, 1618, '上门服务')}
    ${stand(838, 1490, 430, 190)}${local.join('')}${board(838, 1618, '本地好店')}
    ${icon('sparkle-fill', { x: 900, y: 800, size: 60 }, '#FFD257')}
    ${icon('sparkle-fill', { x: 240, y: 880, size: 44 }, '#FFD257')}
    </g>
    ${text('朔棠集', { x: 572, y: 390, size: 190, serif: true, spacing: 20 })}
    ${text('急速审核 商品入仓 一键发布 海量接单', { x: 562, y: 560, size: 48, weight: 400, fill: '#FFF0EA', spacing: 3 })}`,
  )
}

/** The blossom turns: one petal after the other is the strong one. */
export const loading = (): string[] => {
  const shades = ['#E03E36', '#EC7A72', '#F3A49E', '#F8C6C2', '#FBDCD9']
  return [0, 1, 2, 3, 4].flatMap(step => {
    // The strong shade sits on the petal whose number is the step, and the petals before it fade.
    // At step 1 petal 1 gets shade 0, petal 0 gets shade 1 and petal 2 gets (1 - 2 + 5) % 5 = 4,
    // the palest. Without the 5 the index could be negative.
    const petals = [0, 1, 2, 3, 4]
      .map(
        i => `<ellipse cy="-38" rx="24" ry="32" fill="${shades[(step - i + 5) % 5]}" transform="rotate(${i * 72})"/>`,
      )
      .join('')
    return [svg(160, 160, `<g transform="translate(80 84)">${petals}<circle r="11" fill="#FFC94D"/></g>`)]
  })
}

/**
 * Waves beyond the count are drawn pale, not left out, so the picture keeps its outline from frame
 * to frame.
 */
const speaker = (waves: number) =>
  svg(
    160,
    160,
    `<circle cx="80" cy="80" r="78" fill="#FFEDE9"/>
    <path d="M38 66H56L80 46V114L56 94H38Z" fill="${red}" stroke="${red}" stroke-width="6" stroke-linejoin="round"/>
    ${['M94 68Q102 80 94 92', 'M106 58Q120 80 106 102', 'M118 48Q138 80 118 112']
      .map(
        (wave, i) =>
          `<path d="${wave}" fill="none" stroke="${i < waves ? red : '#F8C6C2'}" stroke-width="8" stroke-linecap="round"/>`,
      )
      .join('')}`,
  )

/**
 * Eight frames: the full sound is held for three and the last is silent. map also hands over the
 * index, which speaker ignores; a second parameter there would receive it.
 */
export const soundPlaying = (): string[] => [1, 1, 2, 2, 3, 3, 3, 0].map(speaker)
export const soundPaused = () => speaker(0)

/**
 * The parameter hides the bag called sign above. It has to be drawn around 120, 120, as nothing
 * here moves it.
 */
const roundButton = (sign: string) =>
  svg(
    240,
    240,
    `<circle cx="120" cy="120" r="118" fill="#FFEDE9"/><circle cx="120" cy="120" r="94" fill="${red}"/>${sign}`,
  )

export const recordStart = () => roundButton(icon('microphone-fill', { x: 120, y: 120, size: 110 }, '#fff'))
export const recordStop = () => roundButton('<rect x="84" y="84" width="72" height="72" rx="14" fill="#fff"/>')
export const videoPlay = () =>
  svg(
    240,
    240,
    `<rect width="240" height="240" rx="24" fill="#3A3D45"/><circle cx="120" cy="120" r="58" fill="#fff" opacity="0.92"/>${icon('play-fill', { x: 125, y: 120, size: 62 }, red)}`,
  )

/**
 * The camera and the label are painted over the drawing. They take up 268 to 392 by 128 to 252 and
 * 206 to 454 by 276 to 336, so whatever must be seen belongs outside these.
 */
const identityCard = (label: string, drawing: string) =>
  svg(
    660,
    416,
    `
    <defs><linearGradient id="g" x1="0" y1="0" x2="1" y2="1"><stop offset="0" stop-color="#EFF5FD"/><stop offset="1" stop-color="#D3E4F8"/></linearGradient></defs>
    <rect x="2" y="2" width="656" height="412" rx="28" fill="url(#g)" stroke="#BCD3EE" stroke-width="4"/>${drawing}
    <circle cx="330" cy="190" r="62" fill="${red}"/>${icon('camera-fill', { x: 330, y: 190, size: 72 }, '#fff')}
    <rect x="206" y="276" width="248" height="60" rx="30" fill="#fff"/>${text(label, { x: 330, y: 306, size: 34, fill: '#333' })}`,
  )

const bar = (x: number, y: number, width: number) =>
  `<rect x="${x}" y="${y}" width="${width}" height="22" rx="11" fill="#A9C5E6"/>`

export const identityFront = () =>
  identityCard(
    '上传人像面',
    `${[60, 112, 164].map((y, i) => bar(52, y, [170, 130, 200][i]!)).join('')}${bar(52, 352, 330)}
    <circle cx="536" cy="140" r="48" fill="#A9C5E6"/><path d="M446 290Q446 200 536 200T626 290Z" fill="#A9C5E6"/>`,
  )
export const identityBack = () =>
  identityCard(
    '上传国徽面',
    `<circle cx="108" cy="110" r="62" fill="#F3A49E"/>${text('★', { x: 108, y: 108, size: 74, fill: '#FFE08A' })}
    ${bar(214, 56, 320)}${bar(254, 100, 240)}${bar(52, 352, 260)}${bar(350, 352, 200)}`,
  )
