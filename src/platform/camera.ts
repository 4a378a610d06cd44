/** Pictures and films from the camera or the album. A browser's file picker stands in for both. */
import type { MediaResult } from '@capacitor/camera'
import { showActionSheet } from './actionSheet'
import { getIosPermission, getPermission } from './permissions'
import { isAndroid, isIos, isPhone } from './phone'

export type Source = 'camera' | 'album'
type Kind = 'image' | 'video'

export async function chooseSource(): Promise<Source | undefined> {
  const entry = await showActionSheet(['拍摄', '从相册中选择'])
  return entry && (entry === '拍摄' ? 'camera' : 'album')
}

/** At most so many files of a kind; none when the user leaves, or when the phone has none to give. */
export async function pickMedia(kind: Kind, count: number, source?: Source): Promise<File[]> {
  if (!isPhone) return pickFiles(`${kind}/*`, { multiple: count > 1, capture: source === 'camera' })
  const from = source ?? (await chooseSource())
  if (!from) return []
  await explainPermission(from)
  try {
    const results = await ask(kind, count, from)
    return await Promise.all(results.map(result => fileOf(result, kind)))
  } catch {
    return []
  }
}

/** Camera and album ask for what they need by themselves, so that a refusal here holds up nothing. */
async function explainPermission(source: Source) {
  if (isAndroid) await getPermission(source === 'camera' ? 'CAMERA' : 'STORAGE_READ').catch(() => {})
  if (isIos && source === 'camera') void getIosPermission('CAMERA')
}

async function ask(kind: Kind, count: number, source: Source): Promise<MediaResult[]> {
  const { Camera, MediaTypeSelection } = await import('@capacitor/camera')
  if (source === 'camera')
    return [await (kind === 'image' ? Camera.takePhoto({}) : Camera.recordVideo({ isPersistent: false }))]
  const mediaType = kind === 'image' ? MediaTypeSelection.Photo : MediaTypeSelection.Video
  return (await Camera.chooseFromGallery({ mediaType, allowMultipleSelection: count > 1, limit: count })).results
}

async function fileOf({ webPath = '', uri = webPath }: MediaResult, kind: Kind) {
  const content = await (await fetch(webPath)).blob()
  const type = content.type || (kind === 'image' ? 'image/jpeg' : 'video/mp4')
  return new File([content], uri.slice(uri.lastIndexOf('/') + 1), { type })
}

/** The system's file picker, on phones too. */
export const pickFiles = (accept: string, { multiple = false, capture = false } = {}) =>
  new Promise<File[]>(resolve => {
    const input = document.createElement('input')
    Object.assign(input, { type: 'file', accept, multiple, hidden: true })
    if (capture) input.capture = 'environment'
    const end = () => {
      input.remove()
      resolve([...(input.files ?? [])])
    }
    input.onchange = end
    input.oncancel = end
    // Some phones forget a picker that is not part of the page.
    document.body.append(input)
    input.click()
  })
