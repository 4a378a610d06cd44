/** Files that members have stored. What a file is, its content tells; neither its name nor its sender is asked. */
import { randomUUID } from 'node:crypto'
import type { UploadItem } from '../../src/types/uploads'
import { textList } from '../lists'

interface Upload {
  type: string
  content: Uint8Array<ArrayBuffer>
}

export const maximumSize = 32 * 1024 * 1024

/** How the files begin that every phone can show, with the ending and type by which they are served. */
const kinds: [beginning: RegExp, ending: string, type: string][] = [
  [/^\xff\xd8\xff/, 'jpg', 'image/jpeg'],
  [/^\x89PNG\r\n/, 'png', 'image/png'],
  [/^GIF8[79]a/, 'gif', 'image/gif'],
  [/^RIFF.{4}WEBP/s, 'webp', 'image/webp'],
  [/^BM.{4}\0{4}/s, 'bmp', 'image/bmp'],
  // Pictures of some cameras come in the same box as films, and few browsers show them.
  [/^.{4}ftyp(?!hei|hev|mif1|msf1|avi)/s, 'mp4', 'video/mp4'],
  [/^.E\xdf\xa3/s, 'webm', 'video/webm'],
  [/^OggS/, 'ogg', 'audio/ogg'],
  [/^RIFF.{4}WAVE/s, 'wav', 'audio/wav'],
  [/^(ID3|\xff[\xf2\xf3\xfa\xfb])/, 'mp3', 'audio/mpeg'],
  [/^\xff[\xf1\xf9]/, 'aac', 'audio/aac'],
  [/^%PDF-/, 'pdf', 'application/pdf'],
]

/** The endings of such files where they hold nothing but sound: the address of a file tells what it is. */
const sounds: Record<string, string> = { mp4: 'm4a', webm: 'weba' }

/** The rows with which a picture field starts when a stored record is edited. */
export const uploadRows = (pictures: string) =>
  JSON.stringify(
    textList(pictures).map((url, index): UploadItem => {
      const name = url.slice(url.lastIndexOf('/') + 1)
      const response = { code: 200, data: url }
      return { id: `${index}`, name, url, type: 'image', progress: 100, status: 'success', response }
    }),
  )

export function createUploads() {
  const files = new Map<string, Upload>()
  return {
    get: (name: string) => files.get(name),
    /** Keeps a file under a name of its own; undefined when it is none of the known kinds. */
    store(content: Uint8Array<ArrayBuffer>, isSound: boolean) {
      const beginning = Buffer.from(content.subarray(0, 16)).toString('latin1')
      const kind = kinds.find(([start]) => start.test(beginning))
      if (!kind) return undefined
      const [, ending, type] = kind
      const name = `${randomUUID()}.${(isSound && sounds[ending]) || ending}`
      files.set(name, { content, type: isSound ? type.replace('video/', 'audio/') : type })
      return name
    },
  }
}
export type Uploads = ReturnType<typeof createUploads>
