import { isPhone } from './phone'

/** "wifi", "cellular", "none" or "unknown". */
export async function networkType(): Promise<string> {
  if (isPhone) {
    // A plugin answers to every name, `then` included, so no promise may end with one.
    const { Network } = await import('@capacitor/network')
    return (await Network.getStatus()).connectionType
  }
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
