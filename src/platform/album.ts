import { download, fetchPicture, lend } from './files'
import { isPhone, phone } from './phone'

/** Puts a picture into the phone's album, or among a browser's downloads. */
export const saveToAlbum = async (address: string) =>
  isPhone ? phone.saveToAlbum({ path: await lend(address) }) : download(await fetchPicture(address))
