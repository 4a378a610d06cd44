import { SystemBars, SystemBarsStyle, SystemBarType } from '@capacitor/core'
import { isAndroid, isPhone, phone } from './phone'

/** Phones hold the app upright; a browser's window is as its user likes it. */
export async function lockPortrait() {
  if (!isPhone) return
  const { ScreenOrientation } = await import('@capacitor/screen-orientation')
  await ScreenOrientation.lock({ orientation: 'portrait-primary' })
}

/** The start picture makes way for the first page, or for what tells why there is none. */
export const hideStartPicture = () => void (isPhone && phone.hideStartPicture())

/** In Android's older WebViews the page ends below the status bar, which then is white. */
const isBehindStatusBar = !isAndroid || Number(/Chrome\/(\d+)/.exec(navigator.userAgent)?.[1]) >= 140

/** Light text in the phone's status bar, for a page that is dark behind it. */
export function setStatusBarText(light: boolean) {
  const style = light && isBehindStatusBar ? SystemBarsStyle.Dark : SystemBarsStyle.Light
  if (isPhone) void SystemBars.setStyle({ style, bar: SystemBarType.StatusBar })
}

const cssPixels = (property: string) => {
  const probe = document.body.appendChild(document.createElement('i'))
  probe.style.cssText = `position:absolute;visibility:hidden;height:var(${property})`
  const { height } = probe.getBoundingClientRect()
  probe.remove()
  return height
}

/** The parts of the screen, in px, that the phone's bars and corners take. */
export const getSafeAreaInfo = () => ({ top: cssPixels('--safe-top'), bottom: cssPixels('--safe-bottom') })

/** Where the page begins below status bar and navigation bar, in layout units: the place of sticky headers. */
export const getTopHeight = () => (getSafeAreaInfo().top + 44) / cssPixels('--rpx') - 2
