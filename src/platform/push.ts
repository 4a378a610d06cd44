import { isPhone, phone } from './phone'

/** A browser has no push service; its id of one visit ties a picture code to the request that follows it. */
let clientId = isPhone ? '' : (crypto.randomUUID?.() ?? String(Math.random()).slice(2))

/** The device's id of the push service, or "" without one. */
export const getPushClientId = () => clientId

/** A build without a push service must not register: Android would end the app. */
const hasPush = async () => isPhone && (await phone.pushService()).available

/** Registers the device and shows what is pushed while the app runs as a notice of the phone. */
export async function startPush() {
  if (!(await hasPush())) return
  const [{ PushNotifications }, { LocalNotifications }] = await Promise.all([
    import('@capacitor/push-notifications'),
    import('@capacitor/local-notifications'),
  ])
  await PushNotifications.addListener('registration', ({ value }) => (clientId = value))
  await PushNotifications.addListener('pushNotificationActionPerformed', ({ notification }) =>
    console.log(JSON.stringify(notification)),
  )
  // Numbers that also go on after a restart: a notice takes the place of an older one with the same.
  let last = 0
  await PushNotifications.addListener('pushNotificationReceived', ({ title = '', body = '', data }) => {
    last = Math.max(last + 1, Math.floor(Date.now() / 1000))
    const content = { title, body: data?.content ?? body, extra: data?.payload }
    // For an exact time Android would lead the user to its alarm settings, even where there is none to keep.
    const notice = { id: last, ...content, isExactNotification: false }
    void LocalNotifications.schedule({ notifications: [notice] })
  })
  const { receive } = await PushNotifications.requestPermissions()
  if (receive === 'granted') await PushNotifications.register()
}

/** What was meant for the last user of the phone is gone from its notices; `newId` lets no more of it arrive. */
export async function forgetNotices(newId: boolean) {
  if (!(await hasPush())) return
  const [{ PushNotifications }, { LocalNotifications }] = await Promise.all([
    import('@capacitor/push-notifications'),
    import('@capacitor/local-notifications'),
  ])
  await Promise.allSettled([
    PushNotifications.removeAllDeliveredNotifications(),
    LocalNotifications.removeAllDeliveredNotifications(),
    newId && PushNotifications.unregister(),
  ])
}

/** Whether notices reach the user. Where there are none, there is nothing to allow. */
export async function notificationsAllowed() {
  if (!(await hasPush())) return true
  const { LocalNotifications } = await import('@capacitor/local-notifications')
  return (await LocalNotifications.checkPermissions()).display === 'granted'
}
export const openNotificationSettings = async () => {
  if (isPhone) await phone.openSettings({ page: 'notifications' })
}
