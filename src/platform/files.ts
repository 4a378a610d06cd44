/** Pictures kept for times without a line: files on a phone, small copies inside the stored text in a browser. */
import { Capacitor } from '@capacitor/core'
import { isPhone } from './phone'
import { redraw } from './pictures'

const folder = 'saved'
const filesystem = () => import('@capacitor/filesystem')

/** Brings a picture onto the phone; its new address shows it without a line. */
export async function savePicture(url: string): Promise<string> {
  const reply = await fetch(url)
  if (!reply.ok) throw new Error(`${reply.status} ${url}`)
  const picture = await reply.blob()
  if (!isPhone) return smallCopy(picture)
  const { Filesystem, Directory } = await filesystem()
  const path = `${folder}/${crypto.randomUUID()}`
  const data = (await asDataUrl(picture)).split(',')[1]
  const { uri } = await Filesystem.writeFile({ path, data, directory: Directory.Data, recursive: true })
  return Capacitor.convertFileSrc(uri)
}

/** Deletes the saved files among these addresses; others are left alone. */
export async function removePictures(addresses: string[]) {
  const names = addresses.flatMap(address => address.match(new RegExp(`/${folder}/([\\w-]+)$`))?.[1] ?? [])
  if (!isPhone || !names.length) return
  const { Filesystem, Directory } = await filesystem()
  const remove = (name: string) => Filesystem.deleteFile({ path: `${folder}/${name}`, directory: Directory.Data })
  await Promise.allSettled(names.map(remove))
}

const asDataUrl = (blob: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(blob)
  })

/** A browser's storage holds a few megabytes: such a copy is enough for a card. */
const smallCopy = async (picture: Blob) => (await redraw(picture, 360)).toDataURL('image/webp', 0.7)
