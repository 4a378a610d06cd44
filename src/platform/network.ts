import { isPhone } from './phone'

const plugin = () => import('@capacitor/network').then(({ Network }) => Network)

/** "wifi", "cellular", "none" or "unknown". */
export async function networkType(): Promise<string> {
  if (isPhone) return (await (await plugin()).getStatus()).connectionType
  return navigator.onLine ? 'unknown' : 'none'
}

/** Calls when the line comes or goes; returns what ends it. */
export function onNetworkChange(changed: (connected: boolean) => void) {
  const told = () => changed(navigator.onLine)
  window.addEventListener('online', told)
  window.addEventListener('offline', told)
  return () => {
    window.removeEventListener('online', told)
    window.removeEventListener('offline', told)
  }
}
