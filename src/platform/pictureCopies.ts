/** How smaller copies of a picture are made, by a worker beside the app or, on older phones, by the page itself. */
export interface Copy {
  /** How long the longer side may be. */
  longest: number
  type: string
  quality: number
}
interface Drawing<Canvas> {
  blank: () => Canvas
  encode: (canvas: Canvas, copy: Copy) => Promise<Blob>
}

/** The copies, largest first: each is drawn from the one before. */
export async function copiesBy<Canvas extends HTMLCanvasElement | OffscreenCanvas>(
  { blank, encode }: Drawing<Canvas>,
  picture: Blob,
  copies: Copy[],
) {
  const whole = await createImageBitmap(picture)
  let last: ImageBitmap | Canvas = whole
  const made: Blob[] = []
  for (const copy of copies) {
    const scale = Math.min(1, copy.longest / Math.max(last.width, last.height))
    const canvas = blank()
    canvas.width = Math.round(last.width * scale)
    canvas.height = Math.round(last.height * scale)
    const context = canvas.getContext('2d') as CanvasRenderingContext2D
    context.imageSmoothingQuality = 'high'
    context.drawImage(last, 0, 0, canvas.width, canvas.height)
    // Otherwise its memory is held until the browser tidies up.
    if (last === whole) whole.close()
    last = canvas
    made.push(await encode(canvas, copy))
  }
  return made
}
