/** Reads codes from what the camera sees, or from a picture. */
import { getIosPermission, getPermission } from './permissions'
import { isAndroid, isIos } from './phone'

export interface FoundCode {
  kind: 'qr_code' | 'ean_13' | 'code_128'
  text: string
}

export interface Scanner {
  /** Switches the lamp, where the camera has one. */
  light?: (on: boolean) => Promise<void>
  stop(): void
}

/** The reader comes with the app, and only with the first code that is looked for. */
async function createReader() {
  const [{ BarcodeDetector, prepareZXingModule }, { default: program }] = await Promise.all([
    import('barcode-detector/ponyfill'),
    import('zxing-wasm/reader/zxing_reader.wasm?url'),
  ])
  prepareZXingModule({ overrides: { locateFile: () => program } })
  const detector = new BarcodeDetector({ formats: ['qr_code', 'ean_13', 'code_128'] })
  return async (view: ImageBitmapSource): Promise<FoundCode | undefined> => {
    const [code] = await detector.detect(view)
    return code && { kind: code.format as FoundCode['kind'], text: code.rawValue }
  }
}
let reader: ReturnType<typeof createReader> | undefined
/** A reader that didn't come is fetched again. */
const read = async (view: ImageBitmapSource) =>
  (
    await (reader ??= createReader().catch(error => {
      reader = undefined
      throw error
    }))
  )(view)

export const readPicture = async (picture: Blob) => read(await createImageBitmap(picture))

/** Shows the camera in `view` until a code is found, or until it is stopped; rejects where there is no camera to use. */
export async function startScanner(view: HTMLVideoElement, found: (code: FoundCode) => void): Promise<Scanner> {
  if (isAndroid) await getPermission('CAMERA')
  if (isIos) void getIosPermission('CAMERA')
  const stream = await navigator.mediaDevices.getUserMedia({ video: { facingMode: 'environment', width: 1280 } })
  const [camera] = stream.getVideoTracks()
  let isOn = true
  const stop = () => {
    isOn = false
    camera.stop()
    if (view.srcObject === stream) view.srcObject = null
  }
  async function look() {
    if (!isOn) return
    // Until it is here, nothing can be read.
    const code = view.readyState >= view.HAVE_CURRENT_DATA ? await read(view).catch(() => undefined) : undefined
    if (!isOn) return
    if (code) found(code)
    else setTimeout(look, 120)
  }
  view.srcObject = stream
  await view.play().catch(() => {})
  void look()

  const hasLamp = 'torch' in (camera.getCapabilities?.() ?? {})
  const light = (torch: boolean) => camera.applyConstraints({ advanced: [{ torch } as MediaTrackConstraintSet] })
  return { stop, light: hasLamp ? light : undefined }
}
