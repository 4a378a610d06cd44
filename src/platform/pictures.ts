/** Draws a picture anew, upright and with its longer side at most as long as asked. */
export async function redraw(picture: Blob, longest: number) {
  const bitmap = await createImageBitmap(picture)
  const scale = Math.min(1, longest / Math.max(bitmap.width, bitmap.height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(bitmap.width * scale)
  canvas.height = Math.round(bitmap.height * scale)
  const context = canvas.getContext('2d')!
  context.imageSmoothingQuality = 'high'
  context.drawImage(bitmap, 0, 0, canvas.width, canvas.height)
  bitmap.close()
  return canvas
}

/** What a canvas shows, as the content of a file, and at once: `toBlob` waits for an idle moment, often for a second. */
export async function drawnPicture(canvas: HTMLCanvasElement, quality: number, type = 'image/jpeg') {
  const picture = await (await fetch(canvas.toDataURL(type, quality))).blob()
  if (!picture.size) throw new Error('图片没有生成')
  return picture
}

/** What every browser shows, and what may be clear in places. */
const common = ['image/jpeg', 'image/png', 'image/webp', 'image/gif']
const clear = ['image/png', 'image/webp']

/** A picture fit for sending: a camera's 12 MB become a few hundred KB. All other files are left as they are. */
export async function fitForSending(file: File): Promise<File> {
  const isCommon = common.includes(file.type)
  if (!file.type.startsWith('image/') || file.type === 'image/gif' || (isCommon && file.size < 1_000_000)) return file
  try {
    const canvas = await redraw(file, 2000)
    const type = clear.includes(file.type) ? file.type : 'image/jpeg'
    const drawn = await drawnPicture(canvas, 0.85, type)
    if (isCommon && drawn.size >= file.size) return file
    const name = file.name.replace(/(\.\w+)?$/, `.${drawn.type.replace(/.*\//, '').replace('jpeg', 'jpg')}`)
    return new File([drawn], name, { type: drawn.type })
  } catch {
    // No picture that this browser can read: the server judges it.
    return file
  }
}
