// Pictures that exist once and follow no family: the logo and the entry screen.
import { icon, object, svg, text } from './paint'

const red = '#E03E36'

/** Five petals of crab apple blossom round x, y. */
export function blossom(x: number, y: number, size: number, petal: string, heart: string, opacity = 1): string {
  const petals = [0, 72, 144, 216, 288]
    .map(turn => `<ellipse cy="${-size * 0.27}" rx="${size * 0.175}" ry="${size * 0.23}" fill="${petal}" transform="rotate(${turn})"/>`)
    .join('')
  return `<g transform="translate(${x} ${y})" opacity="${opacity}">${petals}<circle r="${size * 0.1}" fill="${heart}"/></g>`
}

export function logo(): string {
  return svg(512, 512, `
    <defs><linearGradient id="g" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="#F0604A"/><stop offset="1" stop-color="${red}"/></linearGradient></defs>
    <rect width="512" height="512" rx="112" fill="url(#g)"/>
    <path d="M186 196V162a70 70 0 0 1 140 0v34" fill="none" stroke="#fff" stroke-width="26" stroke-linecap="round"/>
    <path d="M138 184H374a22 22 0 0 1 22 20l17 182a40 40 0 0 1-40 44H139a40 40 0 0 1-40-44l17-182a22 22 0 0 1 22-20Z" fill="#fff"/>
    ${blossom(256, 314, 176, red, '#FFD257')}`)
}

/** A round stand whose top has its middle at x, y. */
const stand = (x: number, y: number, width: number, height: number) => {
  const r = width / 2
  const flat = r * 0.3
  return `<ellipse cx="${x}" cy="${y + height + flat * 0.3}" rx="${r * 1.08}" ry="${flat * 1.1}" fill="#D23A26" opacity="0.5"/>
    <path d="M${x - r} ${y}v${height}a${r} ${flat} 0 0 0 ${width} 0v${-height}Z" fill="url(#side)"/>
    <ellipse cx="${x}" cy="${y}" rx="${r}" ry="${flat}" fill="#FFF3EC"/>
    <ellipse cx="${x}" cy="${y}" rx="${r * 0.8}" ry="${flat * 0.76}" fill="#FFE3D7"/>`
}

const sign = (x: number, y: number, words: string) =>
  `<rect x="${x - words.length * 24 - 34}" y="${y - 38}" width="${words.length * 48 + 68}" height="76" rx="38" fill="${red}"/>${text(words, { x, y, size: 44, spacing: 2 })}`

export async function guide(): Promise<string> {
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
  const petals = [[120, 640, 74], [1010, 700, 96], [930, 960, 56], [196, 1000, 64], [70, 1240, 50], [1060, 1200, 60], [330, 760, 44]]
  return svg(1125, 2200, `
    <rect width="1125" height="2200" fill="#e7442e"/>
    <defs><linearGradient id="side"><stop offset="0" stop-color="#FFD6C6"/><stop offset="1" stop-color="#FFAF95"/></linearGradient></defs>
    <g transform="translate(0 110)">
    <circle cx="562" cy="1240" r="520" fill="#EB553C"/>
    <circle cx="562" cy="1240" r="420" fill="#EF674B"/>
    <circle cx="562" cy="1240" r="310" fill="#F37A5B"/>
    ${petals.map(([x, y, size]) => blossom(x!, y!, size!, '#FFD9CE', '#FFC94D', 0.9)).join('')}
    ${stand(562, 1085, 470, 420)}${things.join('')}${sign(562, 1212, '商城')}
    ${stand(286, 1490, 430, 190)}${service.join('')}${sign(286, 1618, '上门服务')}
    ${stand(838, 1490, 430, 190)}${local.join('')}${sign(838, 1618, '本地好店')}
    ${icon('sparkle-fill', { x: 900, y: 800, size: 60 }, '#FFD257')}
    ${icon('sparkle-fill', { x: 240, y: 880, size: 44 }, '#FFD257')}
    </g>
    ${text('朔棠集', { x: 572, y: 390, size: 190, serif: true, spacing: 20 })}
    ${text('急速审核 商品入仓 一键发布 海量接单', { x: 562, y: 560, size: 48, weight: 400, fill: '#FFF0EA', spacing: 3 })}`)
}
