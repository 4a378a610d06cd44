import { isAndroid, isIos, isPhone, phone } from './phone'
import { modalConfirm } from './prompts'

const android = (name: string) => `android.permission.${name}`
export const permissonsId = {
  CALL_PHONE: android('CALL_PHONE'),
  LOCATION: android('ACCESS_FINE_LOCATION'),
  CAMERA: android('CAMERA'),
  STORAGE_READ: android('READ_EXTERNAL_STORAGE'),
  STORAGE_WRITE: android('WRITE_EXTERNAL_STORAGE'),
  RECORD: android('RECORD_AUDIO'),
  CONTACT_READ: android('READ_CONTACTS'),
  CONTACT_WRITE: android('WRITE_CONTACTS'),
  CALENDAR_READ: android('READ_CALENDAR'),
  CALENDAR_WRITE: android('WRITE_CALENDAR'),
  SMS_READ: android('READ_SMS'),
  SMS_SEND: android('SEND_SMS'),
} as const
export const iosPermissonsId = { LOCATION: 'location', CAMERA: 'camera' } as const

const reasons: Record<string, string> = {
  CAMERA: '请开启相机授权',
  LOCATION: '请开启位置授权',
  STORAGE_READ: '请开启存储授权',
}

/** Offers the phone's settings after a refusal; resolves with whether the user went there. */
const explain = (key: string) =>
  modalConfirm({ title: '提示', content: reasons[key] ?? '请开启授权' }).then(
    async () => {
      if (isPhone) await phone.openSettings({ page: 'app' })
      return true
    },
    () => false,
  )

const never = new Promise<never>(() => {})

/** A browser asks by itself when the service is used; only a standing "no" is known before. */
async function granted(name: string, key: string, ask: boolean) {
  if (isPhone) return (await phone.permission({ name, ask })).granted
  const browserName = { LOCATION: 'geolocation', CAMERA: 'camera', RECORD: 'microphone' }[key]
  if (!browserName || !navigator.permissions) return true
  const state = await navigator.permissions.query({ name: browserName as PermissionName }).catch(() => undefined)
  return state?.state !== 'denied'
}

type Permission = keyof typeof iosPermissonsId
const nameOf = (key: Permission) => (isIos ? iosPermissonsId : permissonsId)[key]
/** Whether the app may use a service, without asking the user. */
export const isPermitted = (key: Permission) => granted(nameOf(key), key, false)
/** The same after the system's own question, which iOS asks when the service is first used. */
export const permit = (key: Permission) => granted(nameOf(key), key, !isIos)

/** Asks for a permission on Android. Once refused, nothing that waits for it goes on, save by way of the settings. */
export async function getPermission(key: string): Promise<true> {
  const name = permissonsId[key as keyof typeof permissonsId]
  if (!name) throw 'id错误'
  if (await granted(name, key, true)) return true
  if (await explain(key)) throw false
  return never
}

/** Reads a permission on iOS, where the system asks by itself when the service is first used. */
export async function getIosPermission(key: string): Promise<true> {
  const name = iosPermissonsId[key as keyof typeof iosPermissonsId]
  if (!name) throw 'id错误'
  if (await granted(name, key, false)) return true
  await explain(key)
  return never
}

/** Calls when the system's own question comes and goes, which only Android tells; returns what ends it. */
export function onPermissionDialog(changed: (shown: boolean) => void) {
  if (!isAndroid) return () => {}
  const listener = phone.addListener('permissionDialog', ({ shown }) => changed(shown))
  return () => void listener.then(({ remove }) => remove())
}
