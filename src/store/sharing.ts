/** What users share: a page that shows it, whoever opens the link, and the promoter who earns when he buys there. */
import { getCurrentPage } from '../core/stack'
import { shareMiniProgram } from '../platform/share'
import { auth, useUserStore } from './user'

type Params = Record<string, string | number | null | undefined>

/** Query keys that name who shares. */
const signatures = ['memberId', 'shareCode']

/**
 * A page as friends open it, in the app or in the mini program; the one on top unless said otherwise. A promoter who shares it
 * stands on it in place of the one through whom he came himself. Unset values are left out.
 */
export function sharedPage(page = `/${getCurrentPage()?.path}`, params: Params = getCurrentPage()?.options ?? {}) {
  const promoterId = auth(['seller']) && useUserStore().userInfo.roleIds?.sellerId
  const isSigned = signatures.some(key => key in params)
  const query = Object.entries(promoterId && !isSigned ? { ...params, sellerId: promoterId } : params)
    .filter(([, value]) => value !== undefined && value !== null)
    // Names and addresses can't add to the query; the commas of a list of ids stay as the mini program reads them.
    .map(([key, value]) => `${key}=${encodeURIComponent(value!).replaceAll('%2C', ',')}`)
  return `${page}?${query.join('&')}`
}

/**
 * Shares goods that a promoter has chosen as a card of the mini program, which knows them by `ids`. In a browser one opens by
 * itself, and several stand at the head of his showcase.
 */
export function shareChosen(goods: { productId: number; pic: string }[], ids: Params) {
  const { nickname, icon, memberId, roleIds } = useUserStore().userInfo
  const productIds = [...new Set(goods.map(({ productId }) => productId))]
  const sellerId = roleIds?.sellerId
  return shareMiniProgram({
    title: '分享商品',
    picture: goods[0].pic,
    page: sharedPage('pages/shopcart/shopcart', { ...ids, nickName: nickname, avatarUrl: icon, memberId }),
    url:
      productIds.length > 1 && sellerId
        ? sharedPage('/packages/service/workerShowcase/workerShowcase', {
            sellerId,
            memberId,
            productIds: productIds.join(),
          })
        : sharedPage('/packages/mall/goodsDetail/goodsDetail', { id: productIds[0] }),
  })
}
