/** Paints a tree of boxes, pictures and texts. Sizes are layout units: a poster is 750 wide, as the screen is. */
import { drawnPicture } from '../../../platform/pictures'

interface Gradient {
  /** 0 upwards, 90 to the right, as in CSS. */
  angle: number
  stops: [place: number, colour: string][]
}

/** One text of a block: cut after so many lines, one unless said otherwise. */
export interface Text {
  text: string
  size: number
  colour?: string
  bold?: boolean
  lines?: number
  /** Stands before the text, smaller, as the ￥ of a price. */
  sign?: string
}

/** A box and what is in it, from the back to the front. */
export interface Piece {
  /** Left and top within the piece around it, width and height. */
  at: [x: number, y: number, width: number, height: number]
  corners?: number | [topLeft: number, topRight: number, bottomRight: number, bottomLeft: number]
  fill?: string | Gradient
  shadow?: boolean
  /** An address. The picture fills the box, unless it is shown whole. */
  picture?: string
  whole?: boolean
  /** A colour that lets the picture shine through. */
  veil?: string
  /** One under the other, in the middle of the height. */
  texts?: Text[]
  align?: 'left' | 'center' | 'right'
  pieces?: Piece[]
}

/** Pixels to a unit: enough for phones with three pixels a point. */
const density = 2

/** Pictures that don't load leave their ground to be seen. */
export async function paint(poster: Piece): Promise<Blob> {
  const addresses = new Set(all(poster).flatMap(({ picture }) => picture || []))
  const loaded = await Promise.all([...addresses].map(async address => [address, await load(address)] as const))
  const pictures = new Map(loaded)

  const canvas = document.createElement('canvas')
  canvas.width = poster.at[2] * density
  canvas.height = poster.at[3] * density
  const context = canvas.getContext('2d')!
  context.scale(density, density)
  context.imageSmoothingQuality = 'high'
  const family = getComputedStyle(document.body).fontFamily

  function draw(piece: Piece) {
    const [x, y, width, height] = piece.at
    const picture = pictures.get(piece.picture ?? '')
    context.save()
    context.translate(x, y)
    const shape = outline(width, height, piece.corners)
    if (piece.fill) {
      if (piece.shadow) Object.assign(context, { shadowColor: 'rgb(80 20 0 / 18%)', shadowBlur: 48, shadowOffsetY: 12 })
      context.fillStyle = typeof piece.fill === 'string' ? piece.fill : gradient(context, width, height, piece.fill)
      context.fill(shape)
      context.shadowColor = 'transparent'
    }
    if (picture) {
      context.save()
      context.clip(shape)
      const fit = piece.whole ? Math.min : Math.max
      const scale = fit(width / picture.naturalWidth, height / picture.naturalHeight)
      const [w, h] = [picture.naturalWidth * scale, picture.naturalHeight * scale]
      context.drawImage(picture, (width - w) / 2, (height - h) / 2, w, h)
      context.restore()
    }
    if (piece.veil) {
      context.fillStyle = piece.veil
      context.fill(shape)
    }
    if (piece.texts) write(context, family, piece)
    piece.pieces?.forEach(draw)
    context.restore()
  }
  draw({ ...poster, at: [0, 0, poster.at[2], poster.at[3]] })

  return drawnPicture(canvas, 0.92)
}

const all = (piece: Piece): Piece[] => [piece, ...(piece.pieces ?? []).flatMap(all)]

async function load(address: string) {
  const image = new Image()
  // A picture that the server does not give away would lock the whole canvas.
  image.crossOrigin = 'anonymous'
  image.src = address
  return image.decode().then(
    () => image,
    () => undefined,
  )
}

function outline(width: number, height: number, corners: Piece['corners'] = 0) {
  const [topLeft, topRight, bottomRight, bottomLeft] = typeof corners === 'number' ? Array(4).fill(corners) : corners
  const shape = new Path2D()
  shape.moveTo(topLeft, 0)
  shape.arcTo(width, 0, width, height, topRight)
  shape.arcTo(width, height, 0, height, bottomRight)
  shape.arcTo(0, height, 0, 0, bottomLeft)
  shape.arcTo(0, 0, width, 0, topLeft)
  return shape
}

function gradient(context: CanvasRenderingContext2D, width: number, height: number, { angle, stops }: Gradient) {
  const turn = (angle * Math.PI) / 180
  const [right, down] = [Math.sin(turn), -Math.cos(turn)]
  const half = (Math.abs(width * right) + Math.abs(height * down)) / 2
  const [x, y] = [width / 2, height / 2]
  const fill = context.createLinearGradient(x - right * half, y - down * half, x + right * half, y + down * half)
  stops.forEach(stop => fill.addColorStop(...stop))
  return fill
}

function write(context: CanvasRenderingContext2D, family: string, { at, texts = [], align = 'left' }: Piece) {
  const [, , width, height] = at
  const font = (size: number, bold?: boolean) => (context.font = `${bold ? 600 : 400} ${size}px ${family}`)
  const lines = texts.flatMap(({ lines = 1, ...text }) => {
    font(text.size, text.bold)
    const measure = (part: string) => context.measureText(part).width
    return wrap(text.text, width, lines, measure).map(line => ({ ...text, text: line }))
  })
  const lineHeight = 1.36
  let top = (height - lines.reduce((sum, { size }) => sum + size * lineHeight, 0)) / 2
  for (const { text, size, colour = '#222', bold, sign = '' } of lines) {
    const baseline = top + size * (lineHeight / 2 + 0.36)
    top += size * lineHeight
    context.fillStyle = colour
    font(size * 0.7, bold)
    const signWidth = context.measureText(sign).width
    font(size, bold)
    const room = width - signWidth - context.measureText(text).width
    const left = { left: 0, center: room / 2, right: room }[align]
    context.fillText(text, left + signWidth, baseline)
    font(size * 0.7, bold)
    context.fillText(sign, left, baseline)
  }
}

const letters = new Intl.Segmenter('zh')
const words = new Intl.Segmenter('zh', { granularity: 'word' })
const split = (segmenter: Intl.Segmenter, text: string) => [...segmenter.segment(text)].map(({ segment }) => segment)
/** Marks that don't begin a line: the first that has no room hangs over the end. */
const hanging = /^[，。！？、；：）》」”…,.!?;:)]$/

/** Breaks a text between its words. What does not fit on the last line ends in "…". */
export function wrap(text: string, width: number, count: number, measure: (text: string) => number) {
  const lines = ['']
  for (const word of split(words, text.trim())) {
    for (const part of measure(word) > width ? split(letters, word) : [word]) {
      const room = width - measure(lines.at(-1)!)
      if (measure(part) <= room || (room >= 0 && hanging.test(part))) lines[lines.length - 1] += part
      else lines.push(part.trimStart())
    }
  }
  const whole = lines.map(line => line.trimEnd())
  if (whole.length <= count) return whole
  const last = split(letters, lines[count - 1] + lines[count])
  while (last.length && measure(`${last.join('')}…`) > width) last.pop()
  return [...whole.slice(0, count - 1), `${last.join('').trimEnd()}…`]
}
