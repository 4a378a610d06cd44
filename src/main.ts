import './platform/olderPhones'
import { createPinia } from 'pinia'
import { createApp, type Component, type Directive } from 'vue'
import App from './app.vue'
import { putBehind } from './core/pageFiles'
import { entryPage, type PagePath } from './core/pages'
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
putBehind('pages/mall/mall', async () => ({ default: Mall }))
// All others lie at their own paths; the pieces beside them carry a hyphen in their names. Nothing that a page imports
// may name these files in its turn, or each edit of a page would load half of the app a second time.
const pages = import.meta.glob<{ default: Component }>([
  './pages/**/*.vue',
  './packages/**/*.vue',
  '!./**/*-*.vue',
  '!./pages/mall/mall.vue',
])
for (const [file, load] of Object.entries(pages)) putBehind(file.slice(2, -4) as PagePath, load)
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
