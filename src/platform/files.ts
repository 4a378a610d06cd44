/** Files that the app keeps: pictures for times without a line or lent to other apps, and what its user wants to have. */
import { Capacitor } from '@capacitor/core'
import { isPhone } from './phone'
import { addressOf, smallCopy } from './pictures'
import { appTitle } from './settings'

const folder = 'saved'
const filesystem = () => import('@capacitor/filesystem')

/** The picture at an address of the server, or one that the app has drawn; rejects what is no picture. */
export async function fetchPicture(url: string, name = appTitle): Promise<File> {
  // An empty address would be that of the app itself.
  if (!url) throw new Error('no picture')
  const reply = await fetch(url)
  const picture = await reply.blob()
  const [kind, ending] = picture.type.split(/[/+;]/)
  if (!reply.ok || kind !== 'image') throw new Error(`${reply.status} ${url}`)
  return new File([picture], `${name}.${ending.replace('jpeg', 'jpg')}`, { type: picture.type })
}

/** Writes a file onto the phone, and gives its address. */
export async function write(content: Blob, place: 'Data' | 'Cache' | 'Documents', path: string) {
  const { Filesystem, Directory } = await filesystem()
  const data = (await addressOf(content)).split(',')[1]
  return (await Filesystem.writeFile({ path, data, directory: Directory[place], recursive: true })).uri
}

/**
 * Brings a picture onto the phone; its new address shows it without a line. A browser keeps a small copy inside the
 * address itself.
 */
export async function savePicture(url: string): Promise<string> {
  const picture = await fetchPicture(url)
  if (!isPhone) return smallCopy(picture)
  return Capacitor.convertFileSrc(await write(picture, 'Data', `${folder}/${crypto.randomUUID()}`))
}

/** Writes a picture where the phone's other apps can read it, in the place of the one before. */
export async function lend(url: string): Promise<string> {
  const picture = await fetchPicture(url)
  return write(picture, 'Cache', picture.name)
}

/** Puts a file among a browser's downloads. */
export function download(file: File) {
  const link = Object.assign(document.createElement('a'), { href: URL.createObjectURL(file), download: file.name })
  link.click()
  // Some browsers read it only a moment later.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
}

/** Deletes all saved pictures but those at these addresses. */
export async function removePictures(except: string[]) {
  if (!isPhone) return
  const { Filesystem, Directory } = await filesystem()
  const directory = Directory.Data
  // Before the first picture there is no folder.
  const { files } = await Filesystem.readdir({ path: folder, directory }).catch(() => ({ files: [] }))
  const old = files.filter(({ name }) => !except.some(address => address.endsWith(name)))
  await Promise.allSettled(old.map(({ name }) => Filesystem.deleteFile({ path: `${folder}/${name}`, directory })))
}
