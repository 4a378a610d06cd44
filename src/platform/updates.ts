/** New versions of the app. */
import { phone } from './phone'
import { appStoreId } from './settings'

/** In a browser: whether the server has got a newer app than the open one, whose other files are gone with that. */
export async function isReplaced() {
  const own = document.querySelector('script[type=module]')?.getAttribute('src')
  const latest = await fetch(location.pathname, { cache: 'no-store' }).then(
    reply => (reply.ok ? reply.text() : ''),
    () => '',
  )
  return !!own && !!latest && !latest.includes(own)
}

export const installedVersion = async () => (await (await import('@capacitor/app')).App.getInfo()).version

/** Opens the app's page in the App Store. */
export function openAppStore() {
  if (appStoreId) location.href = `itms-apps://itunes.apple.com/app/id${appStoreId}`
  else console.log('Open system default browser failed: no App Store id')
}

/** Tells its progress in percent, where that is known; rejects unless the package has come as a whole, and over a safe line. */
export async function downloadPackage(address: string, progressed: (percent?: number) => void): Promise<string> {
  if (new URL(address).protocol !== 'https:') throw new Error(`not over https: ${address}`)
  const [{ FileTransfer }, { Filesystem, Directory }] = await Promise.all([
    import('@capacitor/file-transfer'),
    import('@capacitor/filesystem'),
  ])
  const { uri } = await Filesystem.getUri({ path: 'update.apk', directory: Directory.Cache })
  const listener = await FileTransfer.addListener('progress', ({ bytes, contentLength }) =>
    progressed(contentLength > 0 ? Math.floor((bytes / contentLength) * 100) : undefined),
  )
  try {
    await FileTransfer.downloadFile({ url: address, path: uri, progress: true })
    return uri
  } finally {
    void listener.remove()
  }
}

/** Hands the package to the system's installer; one that it does not take is deleted. */
export async function installPackage(path: string) {
  try {
    await phone.installPackage({ path })
  } catch (refusal) {
    const { Filesystem } = await import('@capacitor/filesystem')
    await Filesystem.deleteFile({ path }).catch(() => {})
    throw refusal
  }
}
