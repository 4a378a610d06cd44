import { isAndroid } from './phone'

/** Android's back key: `goBack` closes what is open, and the app is left where it has found nothing to close. */
export async function onBackKey(goBack: () => boolean) {
  if (!isAndroid) return
  const { App } = await import('@capacitor/app')
  await App.addListener('backButton', () => void (goBack() || App.minimizeApp()))
}
