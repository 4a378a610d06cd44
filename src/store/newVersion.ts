/** New versions for iPhones, which take them from the App Store only. */
import { ref } from 'vue'
import { getAppInfo } from '../api/profile'
import { payload } from '../core/outcome'
import { isIos } from '../platform/phone'
import { modalConfirm } from '../platform/prompts'
import { installedVersion, openAppStore } from '../platform/updates'
import { checkVersion } from '../utils/text'

/** There is a newer version than the one that runs. */
export const isOutdated = ref(false)

/** Tells of a newer version, once in each run of the app, and opens the store if the user wants it now. */
export async function offerStoreVersion() {
  if (!isIos || isOutdated.value) return
  const [latest, installed] = await Promise.all([payload(getAppInfo()), installedVersion()])
  if (!latest || !checkVersion(latest.version, installed) || isOutdated.value) return
  isOutdated.value = true
  const question = { title: '版本更新', content: latest.desc, confirmText: '立即更新', cancelText: '稍后进行' }
  await modalConfirm(question).then(openAppStore, () => {})
}
