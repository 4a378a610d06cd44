import { download, fetchPicture, lend } from './files'
import { isPhone, phone } from './phone'

/** Puts a picture into the phone's album, or among a browser's downloads, where only its name says what it is. */
export const saveToAlbum = async (address: string, name?: string) =>
  isPhone ? phone.saveToAlbum({ path: await lend(address) }) : download(await fetchPicture(address, name))
