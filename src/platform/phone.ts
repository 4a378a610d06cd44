import { Capacitor, registerPlugin, type PluginListenerHandle } from '@capacitor/core'

export const platform = Capacitor.getPlatform() as 'android' | 'ios' | 'web'
export const isPhone = Capacitor.isNativePlatform()
export const isIos = platform === 'ios'
export const isAndroid = platform === 'android'

/** What the app's own native part offers beside the ready-made plugins. */
interface Phone {
  /** Shown since the app was started, and by itself no longer than some seconds. */
  hideStartPicture(): Promise<void>
  /** Whether this build can get notices from outside. */
  pushService(): Promise<{ available: boolean }>
  openSettings(options: { page: 'app' | 'location' | 'notifications' }): Promise<void>
  locationEnabled(): Promise<{ enabled: boolean }>
  /** The address of a point, by the phone's own geocoder. */
  addressOf(point: { latitude: number; longitude: number }): Promise<AddressParts>
  /** The places that an address, or a part of one, may mean. */
  placesNamed(search: { text: string }): Promise<{ places: FoundPlace[] }>
  /** Granted is also what this version of the system no longer asks for. */
  permission(options: { name: string; ask: boolean }): Promise<{ granted: boolean }>
  /** Android tells when it asks the user for a permission, whoever needs it, and when he has answered. */
  addListener(event: 'permissionDialog', heard: (dialog: { shown: boolean }) => void): Promise<PluginListenerHandle>
  outsideProviders(): Promise<{ providers: string[] }>
  outsideLogin(options: { provider: string }): Promise<{ openid: string; authResult: string }>
  outsideUser(options: { provider: string }): Promise<Record<string, unknown>>
  /** Opens the released version of a mini program in WeChat; rejects without WeChat. */
  openMiniProgram(options: MiniProgramPage): Promise<void>
  /**
   * Shares a picture file, or with `miniProgram` a card that opens it; `link` is for who can't open mini programs. A card
   * may come without a picture.
   */
  shareToWeixin(options: {
    scene: 'WXSceneSession' | 'WXSceneTimeline'
    title: string
    picture: string
    miniProgram?: MiniProgramPage
    link?: string
  }): Promise<void>
  /** Copies a picture file into the album, after asking for the permission where the system wants one. */
  saveToAlbum(options: { path: string }): Promise<void>
  /** Shows a document of the phone in whichever app reads such files; rejects without one. */
  openDocument(options: { path: string }): Promise<void>
  /**
   * Android only: hands a package file to the system's installer. Before that it must check that the package is this
   * very app, signed by who signed the installed one, and reject any other.
   */
  installPackage(options: { path: string }): Promise<void>
}

interface MiniProgramPage {
  id: string
  /** With its query. */
  path: string
}

export interface AddressParts {
  country: string
  province: string
  city: string
  district: string
  street: string
  streetNum: string
  poiName: string
}

export interface FoundPlace {
  name: string
  /** Whole, from the province on. */
  address: string
  latitude: number
  longitude: number
}

export const phone = registerPlugin<Phone>('Phone')
