import { fetchPicture, lend } from './files'
import { isPhone, phone } from './phone'

/** Puts a picture into the phone's album, or among a browser's downloads. */
export async function saveToAlbum(address: string) {
  if (isPhone) return phone.saveToAlbum({ path: await lend(address) })
  const picture = await fetchPicture(address)
  const link = Object.assign(document.createElement('a'), {
    href: URL.createObjectURL(picture),
    download: picture.name,
  })
  link.click()
  // Some browsers read it only a moment later.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
}
