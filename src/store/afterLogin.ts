import { isPathInBarList, route } from '../core/navigation'
import { runHook, topScreen } from '../core/stack'
import { usePageStore } from './page'

const loginPage = /\/login\//

/** Returns to the tab from which the login was asked for; from any other page it ends on 我的. */
export function returnFromLogin() {
  const { currentPage } = usePageStore()
  const tab = loginPage.test(currentPage) ? '/pages/mall/mall' : currentPage
  if (!isPathInBarList(tab)) return route({ url: '/pages/me/me' })
  return route({ url: tab, success: loadAgain })
}

/** What the tab shows was loaded for a visitor. A tab that is only now being opened loads by itself. */
function loadAgain() {
  const screen = topScreen.value
  if (!screen?.loaded) return
  runHook(screen, 'onLoad', screen.options)
  runHook(screen, 'onShow')
  runHook(screen, 'init')
}
