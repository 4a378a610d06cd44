import { Capacitor, registerPlugin, type PluginListenerHandle } from '@capacitor/core'

export const platform = Capacitor.getPlatform() as 'android' | 'ios' | 'web'
export const isPhone = Capacitor.isNativePlatform()
export const isIos = platform === 'ios'
export const isAndroid = platform === 'android'

/** What the app's own native part offers beside the ready-made plugins. */
interface Phone {
  openSettings(options: { page: 'app' | 'location' }): Promise<void>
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
