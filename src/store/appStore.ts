/** New versions for iPhones, which take them from the App Store only. */
import { getAppInfo } from '../api/profile'
import { payload } from '../core/outcome'
import { isIos } from '../platform/phone'
import { modalConfirm } from '../platform/prompts'
import { installedVersion, openAppStore } from '../platform/updates'
import { checkVersion } from '../utils/text'

/** Tells of a newer version and opens the store if the user wants it now. */
export async function offerStoreVersion() {
  if (!isIos) return
  const [latest, installed] = await Promise.all([payload(getAppInfo()), installedVersion()])
  if (!latest || !checkVersion(latest.version, installed)) return
  const question = { title: '版本更新', content: latest.desc, confirmText: '立即更新', cancelText: '稍后进行' }
  await modalConfirm(question).then(openAppStore, () => {})
}
