/** What the app's posters look like. */
import { appTitle, logo } from '../../../platform/settings'
import type { Piece, Text } from './painter'

/** What a page gives for its poster. Pictures are addresses. */
export interface PosterInfo {
  productPic?: string
  productPrice?: string | number
  productName?: string
  /** The page that the poster recommends; the one from which it is shared unless said otherwise. */
  url?: string
  /** The QR code that the server made; without one that of the page. */
  qrcode?: string
  type?: 'activity' | 'App' | 'shop' | 'window'
  activeStatus?: string
  /** Who shares: the user, unless said otherwise. */
  logoIcon?: string
  userName?: string
  subName?: string
  subWindowName?: string
  bg?: string
  /** Lies over the goods of a showcase. */
  qianmianbg?: string
}
export type Layout = (info: PosterInfo) => Piece

const red = '#e03e36'
const grey = '#666'
const none = '#f0efed'

const price = (amount: string | number, size: number): Text => {
  const text = String(amount)
  // A long amount gets smaller: it must never be cut.
  return { text, sign: '￥', size: Math.min(size, (size * 8) / text.length), colour: red, bold: true }
}

/** A QR code on white, with the quiet edge that readers need. */
const code = (picture: string | undefined, x: number, y: number, size: number): Piece => ({
  at: [x, y, size, size],
  fill: '#fff',
  corners: 20,
  shadow: true,
  pieces: [{ at: [10, 10, size - 20, size - 20], picture, whole: true }],
})

const avatar = (picture: string | undefined, x: number, y: number, size: number): Piece => ({
  at: [x, y, size, size],
  corners: size / 2,
  fill: none,
  picture,
})

/** An orange sheet: who recommends, and a white card. */
const orange = (info: PosterInfo, below: Text[], height: number, card: Piece[]): Piece => ({
  at: [0, 0, 750, height + 290],
  fill: {
    angle: 180,
    stops: [
      [0, '#ff971b'],
      [1, '#ff5000'],
    ],
  },
  pieces: [
    { at: [430, -180, 460, 460], corners: 230, fill: 'rgb(255 255 255 / 10%)' },
    { at: [560, -60, 300, 300], corners: 150, fill: 'rgb(255 255 255 / 10%)' },
    avatar(info.logoIcon, 40, 40, 84),
    {
      at: [144, 40, 478, 84],
      texts: [
        { text: info.userName ?? '', size: 32, colour: '#fff', bold: true, lines: below.length ? 1 : 2 },
        ...below,
      ],
    },
    { at: [40, 154, 670, height], corners: 16, fill: '#fff', shadow: true, pieces: card },
    { at: [40, height + 184, 56, 56], corners: 14, picture: logo },
    {
      at: [112, height + 180, 598, 64],
      texts: [{ text: appTitle, size: 28, colour: '#fff', bold: true }],
    },
    {
      at: [40, height + 180, 670, 64],
      align: 'right',
      texts: [{ text: '长按识别二维码', size: 24, colour: 'rgb(255 255 255 / 80%)' }],
    },
  ],
})

/** A code as large as the card. */
const codeCard = (info: PosterInfo, below: Text[] = []) =>
  orange(info, below, 670, [{ at: [32, 32, 606, 606], corners: 12, picture: info.qrcode, whole: true }])

export const referral: Layout = info =>
  codeCard(info, [{ text: `邀请你来${appTitle}逛逛`, size: 24, colour: 'rgb(255 255 255 / 70%)' }])

/** Goods, an activity or an article; a page without a picture of its own is shared by its code. */
export const recommendation: Layout = info => {
  const below = [{ text: '来自TA的分享', size: 24, colour: 'rgb(255 255 255 / 70%)' }]
  if (!info.productPic) return codeCard(info, below)
  const state = info.type === 'activity' && info.activeStatus
  const priced = !!info.productPrice
  const middle = priced || state ? 80 : 0
  return orange(info, below, 828 + middle, [
    { at: [32, 32, 606, 606], corners: 12, fill: none, picture: info.productPic },
    ...(priced ? [{ at: [32, 654, 400, 80], texts: [price(info.productPrice!, 58)] } satisfies Piece] : []),
    ...(state
      ? [
          {
            at: [priced ? 438 : 32, 668, 200, 52],
            corners: 26,
            fill: '#fff3d6',
            align: 'center',
            texts: [{ text: state, size: 26, colour: red, bold: true }],
          } satisfies Piece,
        ]
      : []),
    { at: [32, 668 + middle, 446, 128], texts: [{ text: info.productName ?? '', size: 36, lines: 2 }] },
    { at: [510, 668 + middle, 128, 128], picture: info.qrcode, whole: true },
  ])
}

export const goods: Layout = info => ({
  at: [0, 0, 750, 960],
  fill: '#fff',
  picture: '/static/drawable-xxhdpi/share/89.png',
  pieces: [
    code(info.qrcode, 542, 26, 180),
    { at: [75, 215, 600, 60], texts: [{ text: info.productName ?? '', size: 36, bold: true }] },
    { at: [75, 288, 600, 520], corners: [20, 20, 0, 0], fill: none, picture: info.productPic },
    {
      at: [75, 808, 600, 118],
      corners: [0, 0, 20, 20],
      fill: {
        angle: 105,
        stops: [
          [0, '#ffe9e4'],
          [0.6, '#ffe9e4'],
          [0.6, '#ff5a36'],
          [1, red],
        ],
      },
      pieces: [
        ...(info.productPrice
          ? [{ at: [30, 0, 330, 118], texts: [price(info.productPrice, 58)] } satisfies Piece]
          : []),
        {
          at: [380, 0, 200, 118],
          align: 'center',
          texts: [{ text: '扫码购买', size: 36, colour: '#fff', bold: true }],
        },
      ],
    },
  ],
})

/** Who shares, beside the avatar. */
const header = (info: PosterInfo, x: number, y: number): Piece[] => [
  avatar(info.logoIcon, x, y, 100),
  {
    at: [x + 120, y - 20, 478, 140],
    texts: [
      { text: info.userName ?? '', size: 32, bold: true, lines: info.subName ? 1 : 2 },
      ...(info.subName ? [{ text: info.subName, size: 26, colour: grey, lines: 2 }] : []),
    ],
  },
]

const app: Layout = info => ({
  at: [0, 0, 750, 1000],
  picture: info.bg,
  pieces: [...header(info, 75, 260), code(info.productPic || info.qrcode, 250, 406, 250)],
})

const shop: Layout = info => ({
  at: [0, 0, 750, 770],
  fill: '#fff',
  pieces: [
    ...header(info, 40, 40),
    { at: [10, 180, 730, 560], corners: 20, picture: info.bg, pieces: [code(info.qrcode, 73, 196, 240)] },
  ],
})

const showcase: Layout = info => {
  const goods = { corners: 20, fill: none, picture: info.productPic, shadow: true }
  return {
    at: [0, 0, 750, 980],
    fill: '#fff',
    pieces: [
      ...header(info, 40, 40),
      {
        at: [75, 160, 600, 80],
        align: 'center',
        texts: [{ text: info.subWindowName ?? '', size: 26, colour: grey, lines: 2 }],
      },
      {
        at: [10, 270, 730, 680],
        corners: 20,
        picture: info.bg,
        pieces: [
          { at: [73, 160, 584, 200], ...goods, veil: 'rgb(110 20 10 / 60%)' },
          { at: [146, 126, 438, 268], ...goods, veil: 'rgb(110 20 10 / 40%)' },
          { at: [219, 88, 292, 340], ...goods },
          { at: [0, 0, 730, 680], corners: 20, picture: info.qianmianbg },
          code(info.qrcode, 496, 448, 200),
        ],
      },
    ],
  }
}

/** The app, a shop or a seller's showcase; anything else is the card of who shares. */
export const homepage: Layout = info => {
  if (info.type === 'App') return app(info)
  if (info.type === 'shop') return shop(info)
  if (info.type === 'window') return showcase(info)
  return { at: [0, 0, 750, 180], fill: '#fff', pieces: header(info, 40, 40) }
}
