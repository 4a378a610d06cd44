/** What a login that begins or ends means for the open pages. */
import { watch } from 'vue'
import { noteChange } from './core/changes'
import { route } from './core/navigation'
import { windowOf } from './core/pages'
import { connectSession } from './core/request'
import { hasNewOwner, outdate, renew, topScreen, type Screen } from './core/stack'
import { toast } from './platform/prompts'
import { isLoginPage, returnFromLogin } from './store/login'
import { usePageStore } from './store/page'
import { login, useUserStore } from './store/user'

export function watchSession() {
  const user = useUserStore()
  const page = usePageStore()

  /** The page below the login. It opens it again only after a tap there, or nobody could turn the login down. */
  let sentToLogin: Screen | undefined
  const tapped = () => topScreen.value === sentToLogin && (sentToLogin = undefined)
  window.addEventListener('pointerdown', tapped, true)
  // What its user has chosen or typed on a page would get lost if that were set up anew.
  const used = () => topScreen.value && (topScreen.value.needsLogin = false)
  for (const event of ['click', 'input']) window.addEventListener(event, used, true)

  connectSession({
    token: () => user.token,
    setLoading: page.SET_LOADING,
    expired(asked) {
      page.SET_LOADING(false)
      if (user.token) {
        user.expire()
        toast('登录已过期，请重新登录')
      }
      const screen = topScreen.value
      if (!asked || isLoginPage(screen) || screen === sentToLogin) return
      sentToLogin = screen
      void route({ url: '/pages/login/login' })
    },
  })

  watch(
    () => user.userInfo.id,
    id => {
      // Whose login has expired goes on with what he sees.
      if (!id) return
      sentToLogin = undefined
      renew()
    },
  )

  watch(
    topScreen,
    (screen, before) => {
      if (isLoginPage(screen) && !isLoginPage(before)) sentToLogin = before
      // The next page does not wait for what an older one has asked for.
      page.SET_LOADING(false)
    },
    { flush: 'sync' },
  )

  // Who has logged in, here or in another tab, has no use for a page of the login, however he comes to it.
  watch(
    () => (login() ? topScreen.value : undefined),
    screen => isLoginPage(screen) && returnFromLogin(),
  )

  // Who comes back to a page, or to a tab, learns by his counters whether others have done something meanwhile.
  watch(
    topScreen,
    async screen => {
      if (!user.token || !screen) return
      const before = user.userCount.messageCounts
      if (before !== undefined && !screen.loaded && !windowOf(screen.path).isTabBar) return
      const now = (await user.getUserStatistic())?.messageCounts
      if (before === undefined || !now || now <= before) return
      noteChange()
      if (topScreen.value) outdate(topScreen.value)
    },
    { immediate: true },
  )

  // All tabs of a browser share one login.
  window.addEventListener('storage', ({ key }) => (!key || ['token', 'mark'].includes(key)) && user.follow())
  // One that slept, or that the browser had put away, has missed what happened in others.
  window.addEventListener('pageshow', ({ persisted }) => persisted && user.follow())
  document.addEventListener('visibilitychange', () => hasNewOwner() && user.follow())
}
