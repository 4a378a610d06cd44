/** Makes copies of one picture beside the app, and answers with nothing where it can't. */
import { copiesBy, type Copy } from './pictureCopies'

const drawing = {
  blank: () => new OffscreenCanvas(1, 1),
  encode: (canvas: OffscreenCanvas, { type, quality }: Copy) => canvas.convertToBlob({ type, quality }),
}
self.onmessage = ({ data: { picture, copies } }: MessageEvent<{ picture: Blob; copies: Copy[] }>) =>
  copiesBy(drawing, picture, copies).then(
    made => self.postMessage(made),
    () => self.postMessage(undefined),
  )
