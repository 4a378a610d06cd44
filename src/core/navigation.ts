import { useScreen } from './page'
import { isPage, windowOf, type PageUrl } from './pages'
import { closeScreens, openScreen, relaunch, replaceScreen, runHook, switchTab, topScreen } from './stack'

export interface RouteOptions {
  type?: 'to' | 'back' | 'redirect' | 'launch'
  url?: PageUrl
  /** The query: lists travel joined by commas, unset values as "undefined" and "null". */
  params?: Record<string, unknown> | null
  /** Runs once the navigation is done. */
  success?: () => void
}

const openers = { to: openScreen, back: () => closeScreens(), redirect: replaceScreen, launch: relaunch }

/** Whether a path is, letter for letter, that of a tab page. */
export function isPathInBarList(path: string) {
  const page = path.slice(1)
  return path.startsWith('/') && isPage(page) && !!windowOf(page).isTabBar
}

/** Opens a page. A tab page is switched to, whatever the type says. */
export async function route({ type = 'to', url, params, success }: RouteOptions) {
  if (!url && type !== 'back') return
  const query = params ? `?${queryText(params)}` : ''
  const open = isPathInBarList(url ?? '') ? switchTab : openers[type]
  if (await open(`${url}${query}` as PageUrl)) success?.()
}

const queryText = (params: Record<string, unknown>) =>
  Object.entries(params)
    .map(pair => pair.map(part => encodeURIComponent(String(part))).join('='))
    .join('&')

// The two pages to which most others lead.
export const openGoods = (id: number) => route({ url: '/packages/mall/goodsDetail/goodsDetail', params: { id } })
export const openShop = ({ adminId, shopId }: { adminId: number; shopId: number }) =>
  route({ url: '/packages/mall/shop/shop', params: { adminId, shopId } })

/** Goes back one page, which then loads its data again. */
export async function back() {
  if (await closeScreens()) runHook(topScreen.value, 'init')
}

/**
 * `const backSoon = useBackSoon()`: goes back once the user has read what he is told, unless he has gone by himself.
 */
export function useBackSoon() {
  const screen = useScreen()
  return (delay = 1000) => void setTimeout(() => topScreen.value === screen && back(), delay)
}

/** A page address that came from outside the app's own code, or nothing when there is no such page. */
export const asPageUrl = (text: string | undefined) => {
  const url = text && (text.startsWith('/') ? text : `/${text}`)
  return url && isPage(url.slice(1).split('?')[0]) ? (url as PageUrl) : undefined
}
