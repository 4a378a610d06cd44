import { copiesBy, type Copy } from './pictureCopies'

/** What a canvas shows, as the content of a file, and at once: `toBlob` waits for an idle moment, often for a second. */
export async function drawnPicture(canvas: HTMLCanvasElement, quality: number, type = 'image/jpeg') {
  const picture = await (await fetch(canvas.toDataURL(type, quality))).blob()
  if (!picture.size) throw new Error('图片没有生成')
  return picture
}

/** An old phone works a second on each picture of a camera: a worker does it, so that the app answers taps meanwhile. */
function copiesBeside(picture: Blob, copies: Copy[]) {
  const worker = new Worker(new URL('./pictureWorker.ts', import.meta.url), { type: 'module' })
  return new Promise<Blob[] | undefined>(resolve => {
    worker.onmessage = ({ data }) => resolve(data)
    worker.onerror = () => resolve(undefined)
    worker.postMessage({ picture, copies })
  }).finally(() => worker.terminate())
}
const onPage = {
  blank: () => document.createElement('canvas'),
  encode: (canvas: HTMLCanvasElement, { type, quality }: Copy) => drawnPicture(canvas, quality, type),
}
const isLight = ({ size }: Blob) => size < 1_000_000
async function copiesOf(picture: Blob, copies: Copy[]) {
  // A worker takes longer to start than a light picture to draw, and older iPhones have none that draws.
  const made = isLight(picture) ? undefined : await copiesBeside(picture, copies)
  return made ?? copiesBy(onPage, picture, copies)
}

/** So small that the picture can stand inside its address: enough for a tile or a card. */
const small: Copy = { longest: 360, type: 'image/webp', quality: 0.7 }
/** An address that holds the whole content. */
export const addressOf = (picture: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(picture)
  })
export const smallCopy = async (picture: Blob) => addressOf((await copiesOf(picture, [small]))[0])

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
  const isFit = file.type === 'image/gif' || (common.includes(file.type) && isLight(file))
  if (!file.type.startsWith('image/') || (isFit && !onSmall)) return Promise.resolve(file)
  const sent: Copy = { longest: 2000, type: clear.includes(file.type) ? file.type : 'image/jpeg', quality: 0.85 }
  const fitted = turn
    .then(async () => {
      const copies = await copiesOf(file, isFit ? [small] : [sent, small])
      onSmall?.(await addressOf(copies.at(-1)!))
      return isFit ? file : smallerFile(file, copies[0])
    })
    // No picture that this browser can read: the server judges it.
    .catch(() => file)
  turn = fitted
  return fitted
}

function smallerFile(file: File, copy: Blob) {
  if (common.includes(file.type) && copy.size >= file.size) return file
  const name = file.name.replace(/(\.\w+)?$/, `.${copy.type.replace(/.*\//, '').replace('jpeg', 'jpg')}`)
  return new File([copy], name, { type: copy.type })
}
