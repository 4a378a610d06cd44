/** New versions for iPhones, which take them from the App Store only. */
import { getAppInfo } from '../api/profile'
import { payload } from '../core/outcome'
import { isIos } from '../platform/phone'
import { modalConfirm } from '../platform/prompts'
import { installedBuild, openAppStore } from '../platform/updates'

/** Tells of a newer version and opens the store if the user wants it now. */
export async function offerStoreVersion() {
  if (!isIos) return
  const [latest, build] = await Promise.all([payload(getAppInfo()), installedBuild()])
  // The build's number is its version without the dots.
  if (!latest || !(parseInt(latest.version.replaceAll('.', '')) > parseInt(build))) return
  const question = { title: '版本更新', content: latest.desc, confirmText: '立即更新', cancelText: '稍后进行' }
  await modalConfirm(question).then(openAppStore, () => {})
}
