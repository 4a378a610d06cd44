/** What the app hands to other people. Whether they get it is between the user and the other app. */
import { showActionSheet } from './actionSheet'
import { copy } from './clipboard'
import { fetchPicture, lend } from './files'
import { isPhone, phone } from './phone'
import { miniProgramId, pageAddress } from './settings'

const receivers = { 微信: 'WXSceneSession', 微信朋友圈: 'WXSceneTimeline' } as const
const icons = {
  微信: '/static/app-plus/sharemenu/wechatfriend.png',
  微信朋友圈: '/static/app-plus/sharemenu/wechatmoments.png',
}

/** Offers a picture to WeChat; in a browser to whatever takes it, with the link for where nothing does. */
export async function sharePicture(address: string, title: string, link: string) {
  if (!isPhone) return shareFromBrowser(title, link, await fetchPicture(address).catch(() => undefined))
  const receiver = await showActionSheet(['微信', '微信朋友圈'], { cancelText: '取消分享', icons })
  if (!receiver) return
  try {
    await phone.shareToWeixin({ scene: receivers[receiver], title, picture: await lend(address) })
  } catch {
    // No WeChat, or the user has changed his mind.
  }
}

interface Card {
  title: string
  picture: string
  /** A page of the mini program, with its query. */
  page: string
  /** The page of the app that shows the same. */
  url: string
}

/** Shares to WeChat friends as a card that opens the platform's mini program. */
export async function shareMiniProgram({ title, picture, page, url }: Card) {
  const link = pageAddress(url)
  if (!isPhone) return shareFromBrowser(title, link)
  const miniProgram = { id: miniProgramId, path: page }
  // A card stands for its page without a picture, too.
  const file = await lend(picture).catch(() => '')
  try {
    await phone.shareToWeixin({ scene: 'WXSceneSession', title, picture: file, miniProgram, link })
  } catch {
    // No WeChat, or the user has changed his mind.
  }
}

async function shareFromBrowser(title: string, url: string, file?: File) {
  const content = [file && { title, files: [file] }, { title, url }].find(data => data && navigator.canShare?.(data))
  try {
    if (content) return await navigator.share(content)
  } catch (error) {
    if ((error as Error).name === 'AbortError') return
  }
  await copy(url, '链接已复制，去粘贴给朋友吧', 2000)
}
