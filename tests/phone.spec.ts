/*
 * Checks how the app behaves on a phone: the back key, the start picture, push notices, the status
 * bar, permissions and older web views. Most tests first call onAndroid with the native answers
 * they need; it installs its fake bridge by an init script, so it has to run before open loads the
 * page. After that they send native events with emit and read the calls made so far with asked.
 * Where the browser itself has to differ, an init script changes its prototypes or user agent,
 * again before open.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { expect, logOut, look, test, top } from './app'
import { onAndroid, setHidden } from './phone'

test('the back key closes what lies over the page, then the page, and leaves the app from a tab', async ({
  page,
  open,
}) => {
  // The fake announces just the plugins named in these answers. Naming App.minimizeApp therefore
  // also brings App.addListener, without which the back key event would reach nobody.
  const phone = await onAndroid(page, { 'App.minimizeApp': () => {} })
  const pressBack = () => phone.emit('App.backButton', {})
  await open('/pages/me/me', '13800000001')
  await page.getByText('收货地址').click()
  await expect(top(page).getByText('八一路228号芙蓉苑3栋502')).toBeVisible()
  await pressBack()
  await expect(top(page).getByRole('heading', { name: '林晓雨' })).toBeVisible()
  await look(page)
  await top(page).getByRole('button', { name: '更多' }).click()
  await expect(page.getByText('退出登录')).toBeVisible()
  await pressBack()
  await expect(page.getByText('退出登录')).toBeHidden()
  // Two presses went to the address page and to the menu, so none may have reached the app itself
  // yet.
  expect(phone.asked('App.minimizeApp')).toHaveLength(0)
  await pressBack()
  await expect.poll(() => phone.asked('App.minimizeApp')).toHaveLength(1)
  await expect(top(page).getByRole('heading', { name: '林晓雨' })).toBeVisible()
})

test('the back key turns a question down and leaves its page open', async ({ page, open }) => {
  // The refused camera permission brings up the question that the back key then has to dismiss.
  const phone = await onAndroid(page, { 'App.minimizeApp': () => {}, 'Phone.permission': () => ({ granted: false }) })
  await open('/packages/me/barcodeScan/barcodeScan', '13800000001')
  await expect(page.getByText('请开启相机授权')).toBeVisible()
  await phone.emit('App.backButton', {})
  await expect(page.getByText('请开启相机授权')).toBeHidden()
  await expect(page).toHaveURL(/barcodeScan/)
})

// The number is the count of pages expected to slide out, and its negation is what the browser
// reports. With 0, hasUAVisualTransition is true, so the browser has already shown the move; with
// 1 it is false and the app has to slide the page itself.
for (const [finger, sliding] of [
  ['a finger has moved away', 0],
  ['the browser just closes', 1],
] as const)
  test(`a page that ${finger} slides ${sliding ? 'out' : 'no second time'}`, async ({ page, open }) => {
    // The flag is a read-only getter, so it is replaced on the prototype, before the app listens
    // for popstate.
    await page.addInitScript(
      moved => Object.defineProperty(PopStateEvent.prototype, 'hasUAVisualTransition', { get: () => moved }),
      !sliding,
    )
    await open('/pages/me/me', '13800000001')
    await page.getByText('收货地址').click()
    await expect(top(page).getByText('八一路228号芙蓉苑3栋502')).toBeVisible()
    const leaving = await page.evaluate(async () => {
      history.back()
      // The move back is asynchronous, so a listener added after history.back() still hears it.
      // The timeout puts the count behind the other popstate listeners and the microtasks they
      // queue, when the leaving class has been set.
      await new Promise(resolve => window.addEventListener('popstate', () => setTimeout(resolve), { once: true }))
      return document.querySelectorAll('.slide-leave-active').length
    })
    expect(leaving).toBe(sliding)
    await expect(top(page).getByRole('heading', { name: '林晓雨' })).toBeVisible()
  })

test('the start picture stays until there is a page, or the reason why there is none', async ({ page, open }) => {
  const phone = await onAndroid(page, { 'Phone.hideStartPicture': () => {} })
  // Calling fail settles the promise on which the route waits, and the request for the page's
  // script is aborted then. Until that call the script is neither loaded nor refused, which keeps
  // the page pending for as long as the test needs.
  let fail = () => {}
  const tried = new Promise<void>(resolve => (fail = resolve))
  await page.route(/assets\/me-.*js/, route => tried.then(() => route.abort()))
  await open('/packages/me/address/address')
  await expect(top(page).getByRole('heading', { name: '收货地址' })).toBeVisible()
  // The heading is already visible while the script is still held back, so a heading alone must
  // not take the start picture away.
  expect(phone.asked('Phone.hideStartPicture')).toHaveLength(0)
  fail()
  await expect(page.getByText('页面没有打开，请检查网络')).toBeVisible()
  expect(phone.asked('Phone.hideStartPicture')).toHaveLength(1)
})

for (const available of [true, false])
  test(`a build ${available ? 'with' : 'without'} a push service ${available ? 'registers' : 'leaves it alone'}`, async ({
    page,
    open,
  }) => {
    const phone = await onAndroid(page, {
      'Phone.pushService': () => ({ available }),
      'PushNotifications.requestPermissions': () => ({ receive: 'granted' }),
      'PushNotifications.register': () => {},
      'LocalNotifications.checkPermissions': () => ({ display: 'denied' }),
    })
    await open('/pages/message/message', '13800000001')
    await expect.poll(() => phone.asked('PushNotifications.register')).toHaveLength(available ? 1 : 0)
    // Notices are denied in both runs, so the hint depends on the push service alone.
    await expect(top(page).getByText('立即开启系统通知')).toHaveCount(available ? 1 : 0)
    expect(phone.asked('PushNotifications.requestPermissions')).toHaveLength(available ? 1 : 0)
  })

test('what is pushed while the app is open becomes a notice, at once and without a question', async ({
  page,
  open,
}) => {
  // LocalNotifications offers schedule here and no permission method, so a question for permission
  // would find no answer.
  const phone = await onAndroid(page, {
    'Phone.pushService': () => ({ available: true }),
    'PushNotifications.requestPermissions': () => ({ receive: 'granted' }),
    'PushNotifications.register': () => {},
    'LocalNotifications.schedule': () => {},
  })
  await open('/pages/me/me')
  await expect.poll(() => phone.asked('PushNotifications.register')).toHaveLength(1)
  // The text arrives in data.content and has to come out as the body of the notice.
  await phone.emit('PushNotifications.pushNotificationReceived', { title: '新订单', data: { content: '请尽快发货' } })
  await expect
    .poll(() => phone.asked('LocalNotifications.schedule')[0]?.notifications)
    .toMatchObject([{ title: '新订单', body: '请尽快发货', isExactNotification: false }])
})

test('who logs out takes his notices and pictures along, and the next user gets a push id of his own', async ({
  page,
  open,
}) => {
  const phone = await onAndroid(page, {
    'Phone.pushService': () => ({ available: true }),
    'PushNotifications.requestPermissions': () => ({ receive: 'granted' }),
    'PushNotifications.register': () => {},
    'PushNotifications.unregister': () => {},
    'PushNotifications.removeAllDeliveredNotifications': () => {},
    'LocalNotifications.removeAllDeliveredNotifications': () => {},
    'Filesystem.readdir': () => ({ files: [{ name: 'face' }] }),
    'Filesystem.deleteFile': () => {},
  })
  await open('/pages/me/me', '13800000001')
  // The first registration has to be over before the logout, or the count of 2 at the end could
  // not be told from a late start.
  await expect.poll(() => phone.asked('PushNotifications.register')).toHaveLength(1)
  await logOut(page)
  // These calls are read once, without polling, so the clean-up has to be done by the time logOut
  // returns.
  for (const plugin of ['PushNotifications', 'LocalNotifications'])
    expect(phone.asked(`${plugin}.removeAllDeliveredNotifications`)).toHaveLength(1)
  expect(phone.asked('PushNotifications.unregister')).toHaveLength(1)
  // The directory listing gives the bare name face, and the deletion has to put the folder saved
  // before it.
  expect(phone.asked('Filesystem.deleteFile')).toContainEqual({ path: 'saved/face', directory: 'DATA' })
  await expect.poll(() => phone.asked('PushNotifications.register')).toHaveLength(2)
})

// Two neighbouring versions pin the border at which the style changes. In Capacitor the style
// names the background, so LIGHT stands for dark signs and DARK for light ones.
for (const [webView, style] of [
  [139, 'LIGHT'],
  [140, 'DARK'],
] as const)
  test(`signs in the status bar can be read above a page in WebView ${webView}`, async ({ page, open }) => {
    await page.addInitScript(
      version => Object.defineProperty(navigator, 'userAgent', { value: `Android Chrome/${version}.0.0.0` }),
      webView,
    )
    const phone = await onAndroid(page, { 'SystemBars.setStyle': () => {} })
    await open('/pages/mall/mall')
    // The style may be set more than once while the app starts, so the last call counts.
    await expect.poll(() => phone.asked('SystemBars.setStyle').at(-1)).toEqual({ style, bar: 'StatusBar' })
  })

test('a phone from before 2023 finds its way back too', async ({ page, open }) => {
  // With these methods gone from the prototype before the app's scripts run, a call to one of them
  // on the way back would throw.
  await page.addInitScript(() => {
    for (const name of ['toReversed', 'toSorted', 'toSpliced', 'with']) Reflect.deleteProperty(Array.prototype, name)
  })
  await open('/pages/me/me', '13800000001')
  await page.getByText('收货地址').click()
  await expect(top(page).getByText('八一路228号芙蓉苑3栋502')).toBeVisible()
  await page.goBack()
  await expect(top(page).getByRole('heading', { name: '林晓雨' })).toBeVisible()
})

test('no script is written in a newer language than the oldest phones read', ({ folders: [dist] }) => {
  const scripts = readdirSync(`${dist}/assets`).filter(name => /js$/.test(name))
  // Blocks in classes, and patterns that look back.
  const isTooNew = (name: string) => /\bstatic ?\{|\(\?<[=!]/.test(readFileSync(`${dist}/assets/${name}`, 'utf8'))
  // Comparing lists of names instead of a count lets a failure say which scripts are concerned.
  expect(scripts.filter(isTooNew)).toEqual([])
})

test('the service tab knows the district once its user has allowed the position in the settings', async ({
  page,
  open,
}) => {
  // The permission answer reads this variable at the time of each call, so changing it later acts
  // like the switch in the settings.
  let granted = false
  const address = { province: '湖南省', city: '长沙市', district: '芙蓉区' }
  await onAndroid(page, {
    'Phone.permission': () => ({ granted }),
    'Phone.locationEnabled': () => ({ enabled: true }),
    'Phone.addressOf': () => address,
    'Geolocation.getCurrentPosition': () => ({ coords: { latitude: 28.2, longitude: 113, accuracy: 10 } }),
  })
  await open('/pages/service/service', '13800000001')
  await expect(page.getByText('请开启定位，获取附近服务')).toBeVisible()
  // The permission changes while the app is hidden. Nothing but visibilitychange tells the app of
  // its return, so it has to ask again at that moment.
  await setHidden(page, true)
  granted = true
  await setHidden(page, false)
  await expect(page.getByText('请开启定位，获取附近服务')).toBeHidden()
  await expect(top(page).getByText('芙蓉区')).toBeVisible()
})

test('who leaves a profile for the camera goes on with what he has typed', async ({ page, open }) => {
  // Even without answers the fake sets androidBridge, by which Capacitor takes the page to run on
  // Android.
  await onAndroid(page, {})
  await open('/packages/me/userInfo/userInfo', '13800000001')
  const nickname = top(page).getByPlaceholder('请输入昵称')
  await nickname.fill('小雨点')
  // Goes away and comes back. Whatever the page loads anew on its return must not replace the name
  // that has not been saved yet.
  for (const hidden of [true, false]) await setHidden(page, hidden)
  await expect(nickname).toHaveValue('小雨点')
})
