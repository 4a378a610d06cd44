/** Where a picture may lie under a square frame in the middle of a stage, so that it always fills the frame. */
interface Size {
  width: number
  height: number
}
/** As of CSS: the picture's middle is the origin. */
type Matrix = number[]

const between = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most)

/** Gives the first place, with the whole picture in sight where it can be, and `allowed`, the nearest place to a wanted one. */
export function underFrame(picture: Size, stage: Size, side: number) {
  const least = side / Math.min(picture.width, picture.height)
  const first = Math.max(least, Math.min(stage.width / picture.width, stage.height / picture.height))
  const shift = (wanted: number, scale: number, key: keyof Size) => {
    const centred = (stage[key] - picture[key]) / 2
    const play = (picture[key] * scale - side) / 2
    return between(wanted, centred - play, centred + play)
  }
  const place = (scale: number, x: number, y: number): Matrix => [
    scale,
    0,
    0,
    scale,
    shift(x, scale, 'width'),
    shift(y, scale, 'height'),
  ]
  return {
    start: place(first, (stage.width - picture.width) / 2, (stage.height - picture.height) / 2),
    allowed: ([scale, , , , x, y]: Matrix) => place(between(scale, least, first * 2.5), x, y),
  }
}
