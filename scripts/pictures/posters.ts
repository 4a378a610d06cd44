// The sheets that people share. The app lays names, goods and the QR code on them, so those places stay free.
import { blossom, object, palette, shade, standing, svg, text } from './paint'

const { strong, deep } = palette.red

const ground = (width: number, height: number) => `
  <defs>${shade}<linearGradient id="g" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="#F2654D"/><stop offset="1" stop-color="${strong}"/></linearGradient></defs>
  <rect width="${width}" height="${height}" fill="url(#g)"/>`

/** The app: name and QR code stand on the white card in the middle. */
export async function posterApp(): Promise<string> {
  return svg(
    1125,
    1500,
    `${ground(1125, 1500)}
    ${blossom(140, 130, 110, '#FFD9CE', '#FFC94D', 0.8)}${blossom(1010, 230, 80, '#FFD9CE', '#FFC94D', 0.7)}
    ${text('朔棠集', { x: 572, y: 150, size: 130, serif: true, spacing: 14 })}
    ${text('逛商城 找服务 吃喝玩乐在身边', { x: 562, y: 270, size: 46, weight: 400, spacing: 2 })}
    <rect x="66" y="340" width="993" height="800" rx="48" fill="#fff"/>
    ${text('扫码下载 一起来逛', { x: 562, y: 1074, size: 44, fill: '#666', weight: 400 })}
    ${await standing('🛍️', { x: 562, y: 1440, size: 260 })}${await standing('🧰', { x: 270, y: 1440, size: 190 })}${await standing('🏪', { x: 860, y: 1440, size: 220 })}`,
  )
}

/** A shop: the QR code stands on the left, in the middle of the height. */
export async function posterShop(): Promise<string> {
  return svg(
    1095,
    840,
    `${ground(1095, 840)}
    <circle cx="760" cy="450" r="330" fill="#fff" opacity="0.14"/><circle cx="760" cy="450" r="240" fill="#fff" opacity="0.16"/>
    ${text('发现一家好店', { x: 70, y: 130, size: 92, anchor: 'start' })}
    ${text('扫码进店逛逛', { x: 290, y: 742, size: 44, weight: 400 })}
    ${await standing('🏪', { x: 760, y: 700, size: 430 })}${await standing('🎈', { x: 1010, y: 720, size: 150 })}${await standing('🛒', { x: 560, y: 730, size: 150 })}`,
  )
}

/** A showcase, behind: the goods stand on it in a fan. */
export async function posterWindow(): Promise<string> {
  return svg(
    1095,
    1020,
    `${ground(1095, 1020)}
    ${Array.from({ length: 12 }, (_, i) => `<path d="M547 520 -300 430V610Z" fill="#fff" opacity="0.07" transform="rotate(${i * 30} 547 520)"/>`).join('')}
    ${blossom(90, 80, 100, '#FFD9CE', '#FFC94D', 0.8)}${blossom(1000, 110, 120, '#FFD9CE', '#FFC94D', 0.8)}`,
  )
}

/** A showcase, in front: the bag out of which the goods look. The QR code stands at its lower right. */
export async function posterWindowFront(): Promise<string> {
  return svg(
    1095,
    1020,
    `
    <defs><linearGradient id="g" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="#FFF3EC"/><stop offset="1" stop-color="#FFD8C8"/></linearGradient></defs>
    <path d="M0 600Q270 700 547 660T1095 590V1020H0Z" fill="${deep}" opacity="0.25"/>
    <path d="M0 616Q270 716 547 676T1095 606V1020H0Z" fill="url(#g)"/>
    ${text('好物橱窗', { x: 70, y: 800, size: 96, fill: strong, anchor: 'start' })}
    ${text('扫码看看我挑的好东西', { x: 70, y: 910, size: 42, fill: '#666', anchor: 'start', weight: 400 })}`,
  )
}

/** Goods: QR code at the upper right, the name below, then the picture. */
export async function posterGoods(): Promise<string> {
  return svg(
    1125,
    1440,
    `
    <defs><linearGradient id="g" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="#FFD3CB"/><stop offset="0.5" stop-color="#FFF6F3"/><stop offset="1" stop-color="#fff"/></linearGradient></defs>
    <rect width="1125" height="1440" fill="url(#g)"/>
    <circle cx="1000" cy="140" r="260" fill="#fff" opacity="0.5"/>
    ${text('发现好物', { x: 110, y: 120, size: 96, fill: strong, anchor: 'start' })}
    ${text('分享给你 一起来买', { x: 110, y: 230, size: 44, fill: '#8A4B44', anchor: 'start', weight: 400 })}
    ${await object('🎁', { x: 650, y: 160, size: 150, turn: 8 })}`,
  )
}
