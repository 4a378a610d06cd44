import './platform/olderPhones'
import { createPinia } from 'pinia'
import { createApp, type Directive } from 'vue'
import App from './app.vue'
import { standIn } from './core/pageFiles'
import { entryPage } from './core/pages'
import { relaunch, startStack } from './core/stack'
import { makeRoomForKeyboard } from './platform/keyboard'
import { networkType } from './platform/network'
import { isIos } from './platform/phone'
import { startPush } from './platform/push'
import { lockPortrait } from './platform/screen'
import { storage } from './platform/storage'
import { auth } from './store/user'
import { equipKit } from './handed'
import { watchSession } from './session'
import type { RoleName } from './types/user'
import Mall from './pages/mall/mall.vue'
import './styles.css'

/** `v-auth="['admin']"`: the element stays only for who holds one of the roles. */
const vAuth: Directive<HTMLElement, RoleName[]> = {
  mounted: (element, { value }) => void (Array.isArray(value) && !auth(value) && element.remove()),
}

const app = createApp(App).use(createPinia()).directive('auth', vAuth)

equipKit()
watchSession()
void startPush()
void lockPortrait()
makeRoomForKeyboard()
if (isIos) relaunchOnceOnline()
if (matchMedia('(any-pointer: fine)').matches) void import('./platform/desk')

// The first tab comes along with the shell: on a phone's line each further trip is felt.
standIn('pages/mall/mall', async () => ({ default: Mall }))
startStack(storage.get('launchFlag') ? '/pages/mall/mall' : `/${entryPage}`)
storage.set('launchFlag', 'true')
app.mount('#app')

/** iPhones hold back a new app's first calls until the user has allowed them: the mall then starts afresh. */
function relaunchOnceOnline() {
  const timer = setInterval(async () => {
    await networkType()
    clearInterval(timer)
    void relaunch('/pages/mall/mall')
  }, 8000)
}
