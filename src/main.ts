import { createPinia } from 'pinia'
import { createApp, watch, type Directive } from 'vue'
import App from './app.vue'
import { route } from './core/navigation'
import { standIn } from './core/pageFiles'
import { entryPage } from './core/pages'
import { connectSession } from './core/request'
import { relaunch, renew, screens, startStack, topScreen } from './core/stack'
import { makeRoomForKeyboard } from './platform/keyboard'
import { networkType } from './platform/network'
import { isIos } from './platform/phone'
import { startPush } from './platform/push'
import { lockPortrait } from './platform/screen'
import { storage } from './platform/storage'
import { usePageStore } from './store/page'
import { auth, useUserStore } from './store/user'
import type { RoleName } from './types/user'
import Mall from './pages/mall/mall.vue'
import './styles.css'

/** `v-auth="['admin']"`: the element stays only for who holds one of the roles. */
const vAuth: Directive<HTMLElement, RoleName[]> = {
  mounted: (element, { value }) => void (Array.isArray(value) && !auth(value) && element.remove()),
}

const app = createApp(App).use(createPinia()).directive('auth', vAuth)

const loginPages = ['pages/login/login', 'packages/login/code/code', 'packages/login/phone/phone']
connectSession({
  token: () => useUserStore().token,
  setLoading: usePageStore().SET_LOADING,
  expired(asked) {
    usePageStore().SET_LOADING(false)
    if (useUserStore().token) useUserStore().CLEAR()
    const path = topScreen.value?.path
    if (!asked || !path || loginPages.includes(path)) return
    void route({ url: '/pages/login/login' })
  },
})

const user = useUserStore()
// Who logs out, or is refused, goes on with what he sees.
watch(
  () => user.userInfo.id,
  id => renew(screens.value.filter(screen => id || screen !== topScreen.value)),
)
// The next page does not wait for what an older one has asked for.
watch(topScreen, () => usePageStore().SET_LOADING(false), { flush: 'sync' })
// Another tab has logged somebody in or out: his records must not land beside this one's login.
window.addEventListener('storage', ({ key }) => {
  if ((key === 'token' || !key) && storage.get('token') !== user.token) location.reload()
})

void startPush()
void lockPortrait()
makeRoomForKeyboard()
if (isIos) relaunchOnceOnline()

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
