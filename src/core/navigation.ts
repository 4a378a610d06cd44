import { inject } from 'vue'
import { isServing, roleOfType, UserType } from '../types/user'
import { screenKey } from './page'
import { isPage, windowOf, type PageUrl } from './pages'
import {
  closeScreens,
  depthOf,
  openScreen,
  relaunch,
  replaceScreen,
  outdate,
  switchTab,
  topScreen,
  whenSeen,
  type Screen,
} from './stack'

export interface RouteOptions {
  type?: 'to' | 'back' | 'redirect' | 'launch'
  url?: PageUrl
  /** The query: lists travel joined by commas, unset values as "undefined" and "null". */
  params?: Record<string, unknown> | null
  /** Runs once the navigation is done. */
  success?: () => void
}

export interface ServiceBookingQuery {
  /** Empty where there is nothing to book. */
  bookingTime: string
  serviceId: number
  isTending: boolean
  /** Joined by commas. */
  skuIds: string
}

/** Whether a path is, letter for letter, that of a tab page. */
export function isPathInBarList(path: string) {
  const page = path.slice(1)
  return path.startsWith('/') && isPage(page) && !!windowOf(page).isTabBar
}

const queryText = (params: Record<string, unknown>) =>
  Object.entries(params)
    .map(pair => pair.map(part => encodeURIComponent(String(part))).join('='))
    .join('&')

/** A page address that came from outside the app's own code, or nothing when there is no such page. */
export const asPageUrl = (text: string | undefined) => {
  const url = text && (text.startsWith('/') ? text : `/${text}`)
  return url && isPage(url.slice(1).split('?')[0]) ? (url as PageUrl) : undefined
}

/**
 * Opening and closing pages on behalf of one of them. Its calls may be answered after its user has moved on: then
 * nothing opens over the page where he is now.
 */
function navigationOf(own?: Screen) {
  const openers = {
    to: openScreen,
    back: (_: PageUrl, own?: Screen) => closeScreens(1, own),
    redirect: replaceScreen,
    launch: relaunch,
  }
  const movedOn = () => !!own && own !== topScreen.value

  /** Opens a page; a tab page is switched to, whatever the type says. True when it has opened. */
  async function route(options: RouteOptions): Promise<boolean> {
    const { type = 'to', url, params, success } = options
    if (!url && type !== 'back') return false
    const query = params ? `?${queryText(params)}` : ''
    const open = isPathInBarList(url ?? '') ? switchTab : openers[type]
    const opened = await open(`${url}${query}` as PageUrl, own)
    if (opened) success?.()
    // The user has moved on: the page is replaced once he comes back to it.
    else if (own && movedOn() && type !== 'to') whenSeen(own, () => route(options))
    return opened
  }

  /** Goes back one page, which then loads its data again; also when the user has gone there by himself meanwhile. */
  async function back(): Promise<void> {
    const below = (own ?? topScreen.value)?.below
    if (below) outdate(below)
    if (!(await closeScreens(1, own)) && own && movedOn() && depthOf(own) >= 0) whenSeen(own, back)
  }

  return {
    route,
    back,
    // The pages to which most others lead.
    /** `sellerId` is the promoter who has recommended them, or the page from which they are opened. */
    openGoods: (id: number, sellerId: number | string | undefined = own?.options.sellerId) =>
      route({ url: '/packages/mall/goodsDetail/goodsDetail', params: { id, ...(sellerId && { sellerId }) } }),
    /** A local merchant's shop opens with its menu. */
    openShop: ({ adminId, shopId, userType }: { adminId: number; shopId: number; userType?: UserType }) =>
      isServing(roleOfType(userType))
        ? route({ url: '/packages/localService/localShop/localShop', params: { shopId } })
        : route({ url: '/packages/mall/shop/shop', params: { adminId, shopId } }),
    /**
     * What a local shop has on its menu opens in that shop. `name` is that of the category from which the user comes.
     */
    openService: (
      { serviceId, workmanId, shopId }: { serviceId: number; workmanId?: number; shopId?: number },
      name?: string,
    ) =>
      shopId
        ? route({ url: '/packages/localService/localShop/localShop', params: { shopId, serviceId } })
        : route({
            url: '/packages/service/workerProductDetail/workerProductDetail',
            params: { serviceId, ...(workmanId && { workmanId }), ...(name !== undefined && { name }) },
          }),
    /** The page on which an order for a service is confirmed. */
    toServiceConfirm: (
      { bookingTime, serviceId, isTending, skuIds }: ServiceBookingQuery,
      type: 'to' | 'redirect' = 'to',
    ) =>
      route({
        type,
        url: '/packages/service/confirmOrderDetail/confirmOrderDetail',
        params: { bookingTime, serviceId, isTending, skuIds },
      }),
  }
}

/** For code that belongs to no page. */
export const { route } = navigationOf()

/** The same for the page on which a component stands; taken while the component is set up. */
export const useNavigation = () => navigationOf(inject(screenKey, undefined))
