/** Draws a picture with its longer side at most as long as asked. */
function draw(picture: ImageBitmap | HTMLCanvasElement, longest: number) {
  const scale = Math.min(1, longest / Math.max(picture.width, picture.height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(picture.width * scale)
  canvas.height = Math.round(picture.height * scale)
  const context = canvas.getContext('2d')!
  context.imageSmoothingQuality = 'high'
  context.drawImage(picture, 0, 0, canvas.width, canvas.height)
  return canvas
}
async function redraw(picture: Blob, longest: number) {
  const bitmap = await createImageBitmap(picture)
  const canvas = draw(bitmap, longest)
  bitmap.close()
  return canvas
}

/** So small that the picture can stand inside its address: enough for a tile or a card. */
const small = 360
const addressOf = (canvas: HTMLCanvasElement) => canvas.toDataURL('image/webp', 0.7)
export const smallCopy = async (picture: Blob) => addressOf(await redraw(picture, small))

/** What a canvas shows, as the content of a file, and at once: `toBlob` waits for an idle moment, often for a second. */
export async function drawnPicture(canvas: HTMLCanvasElement, quality: number, type = 'image/jpeg') {
  const picture = await (await fetch(canvas.toDataURL(type, quality))).blob()
  if (!picture.size) throw new Error('图片没有生成')
  return picture
}

/** What every browser shows, and what may be clear in places. */
const common = ['image/jpeg', 'image/png', 'image/webp', 'image/gif']
const clear = ['image/png', 'image/webp']

/** One after the other: a camera's pictures, unpacked all at once, are more than an old phone can hold. */
let turn: Promise<unknown> = Promise.resolve()

/**
 * A picture fit for sending: a camera's 12 MB become a few hundred KB. All other files are left as they are. Who wants
 * to show the picture is told the address of a small copy.
 */
export function fitForSending(file: File, onSmall?: (address: string) => void): Promise<File> {
  const isFit = file.type === 'image/gif' || (common.includes(file.type) && file.size < 1_000_000)
  if (!file.type.startsWith('image/') || (isFit && !onSmall)) return Promise.resolve(file)
  const fitted = turn
    .then(async () => {
      const canvas = await redraw(file, isFit ? small : 2000)
      onSmall?.(addressOf(draw(canvas, small)))
      // Between the two halves of the work the app answers taps.
      await new Promise(next => setTimeout(next))
      return isFit ? file : smallerFile(file, canvas)
    })
    // No picture that this browser can read: the server judges it.
    .catch(() => file)
  turn = fitted
  return fitted
}

async function smallerFile(file: File, canvas: HTMLCanvasElement) {
  const drawn = await drawnPicture(canvas, 0.85, clear.includes(file.type) ? file.type : 'image/jpeg')
  // Otherwise its memory is held until the browser tidies up.
  canvas.width = 0
  if (common.includes(file.type) && drawn.size >= file.size) return file
  const name = file.name.replace(/(\.\w+)?$/, `.${drawn.type.replace(/.*\//, '').replace('jpeg', 'jpg')}`)
  return new File([drawn], name, { type: drawn.type })
}
