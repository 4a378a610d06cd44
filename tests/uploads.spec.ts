/*
 * Drives the upload controls in a real browser and judges them by what the page reports. `choose`
 * opens the picker of the region that `part` finds and hands it files, while `told` reads the list
 * in which the page writes the stored addresses; most checks look at its last entry. Uploads go to
 * the server behind the page unless a route or a fault set on `platform` steps in. Entries pile up
 * within a test, so its steps depend on their order.
 */
import { randomBytes } from 'node:crypto'
import type { Locator, Page } from '@playwright/test'
import sharp from 'sharp'
import { expect, galleryTest as test } from './app'

// With these flags Chromium supplies a synthetic camera and microphone and grants access without a
// prompt; the recording test needs both.
test.use({
  launchOptions: {
    executablePath: process.env.CHROMIUM || '/usr/bin/chromium',
    args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
  },
})

const shopper = '13800000001'
/**
 * Names match by substring unless `exact` is set, so a region whose name merely contains the
 * wanted one would match too.
 */
const part = (page: Page, name: string) => page.getByRole('region', { name, exact: true })
const told = (page: Page) => page.locator('.told li')

/** A picture of one name, so that only its content tells it from others. */
async function picture(width: number, height: number) {
  // Raw pixels carry no header, so sharp must be told their shape: 60 by 40 with three channels is
  // 7,200 bytes.
  const raw = { width, height, channels: 3 } as const
  // Noise hardly compresses, which keeps the large picture big enough to be caught halfway on a
  // slow line. Orientation 6 asks viewers for a quarter turn, so 3000 by 2000 stored pixels are
  // meant to be seen as 2000 by 3000.
  const buffer = await sharp(randomBytes(width * height * 3), { raw })
    .jpeg()
    .withMetadata({ orientation: 6 })
    .toBuffer()
  return { name: 'image.jpg', mimeType: 'image/jpeg', buffer }
}
/**
 * Name and type both claim a PNG, so only the bytes can give this file away.
 */
const refused = { name: 'page.png', mimeType: 'image/png', buffer: Buffer.from('<script>alert(1)</script>') }

async function choose(page: Page, files: Parameters<Locator['setInputFiles']>[0]) {
  // The wait starts before the clicks and is awaited after them; begun later, it could miss the
  // event.
  const chooser = page.waitForEvent('filechooser')
  await part(page, '图片').getByRole('button', { name: '添加' }).click()
  await page.getByText('从相册中选择').click()
  await (await chooser).setFiles(files)
}

test('pictures of one name keep their own addresses, and a camera picture travels small and upright', async ({
  openPiece,
}) => {
  const page = await openPiece('uploads', shopper)
  const devtools = await page.context().newCDPSession(page)
  // Throughput is in bytes per second and -1 means no limit, so only uploads are slowed.
  const line = { offline: false, latency: 0, downloadThroughput: -1, uploadThroughput: 600_000 }
  await devtools.send('Network.emulateNetworkConditions', line)

  await choose(page, [await picture(3000, 2000), await picture(60, 40), refused])
  const progress = page.getByRole('progressbar').first()
  // The remainder is above zero only midway: 0 and 100 both give 0, while 37 gives 37. This proves
  // that progress is shown during the upload and not just at its ends.
  await expect.poll(async () => Number(await progress.getAttribute('aria-valuenow')) % 100).toBeGreaterThan(0)
  await expect(page.getByText('上传失败：不支持这种文件')).toBeVisible()

  // One message for the whole choice, of the stored files only; the failed one leaves room for another.
  await expect(told(page)).toHaveCount(2)
  const addresses = (await told(page).last().textContent())!.replace('图片：', '').split(',')
  // `Promise.all` keeps the order of the addresses, so the sizes can be compared with the order of
  // choice.
  const sizes = await Promise.all(
    addresses.map(async address => {
      const { width, height } = await sharp(await (await page.request.get(address)).body()).metadata()
      return [width, height]
    }),
  )
  // Upright, the large picture is 2000 by 3000; scaled to a height of 2000 it becomes 1333 wide.
  // The small one keeps its 60 by 40 stored pixels, as `metadata` reports them without applying
  // the orientation.
  expect(sizes).toEqual([
    [1333, 2000],
    [60, 40],
  ])
  await devtools.send('Network.emulateNetworkConditions', { ...line, uploadThroughput: -1 })

  // Nobody takes his picture again because the line was bad.
  await page.route('**/oss/upload', call => call.abort(), { times: 1 })
  await choose(page, await picture(30, 20))
  await expect(page.getByText('点击重传')).toBeVisible()
  // The route above aborts a single call, so this second try reaches the server. `last` is needed
  // because the earlier pictures have the same name.
  await part(page, '图片').getByRole('button', { name: 'image.jpg', exact: true }).last().click()
  await expect(part(page, '图片').getByRole('button', { name: '添加' })).toBeHidden()
  await expect(page.getByLabel('上传失败')).toBeHidden()

  // All pictures share a name, so only the addresses can show that the first was removed and the
  // second kept.
  await part(page, '图片').getByRole('button', { name: '删除image.jpg' }).first().click()
  await page.getByRole('button', { name: '确认' }).click()
  await expect(told(page)).toHaveCount(5)
  await expect(told(page).last()).not.toContainText(addresses[0])
  await expect(told(page).last()).toContainText(addresses[1])
})

test('an upload is stored or has failed as the reply says', async ({ openPiece }) => {
  const page = await openPiece('uploads', shopper)
  // Each row pairs a reply with the toast it must cause. A string is sent as it is, to stand for a
  // reply that isn't JSON, and `undefined` breaks the connection. Code 200 without `data` still
  // counts as a failure, whereas code 300 with an address is stored.
  const replies = [
    [{ code: 500, message: '空间已满' }, '上传失败：空间已满'],
    [{ status: 413, error: '太大' }, '上传失败：太大'],
    [{ code: 400 }, '上传失败：服务器错误!'],
    ['<html>', '上传失败：服务器错误!'],
    [{ code: 200, message: '操作成功' }, '上传失败：服务器错误!'],
    [undefined, '上传失败'],
    [{ code: 300, data: '/pictures/goods/apple.webp' }, ''],
  ] as const
  const file = await picture(30, 20)
  // The route handler reads this when a request arrives, so the loop must set it before choosing
  // the file.
  let body: unknown
  await page.route('**/mall/oss/upload', route =>
    body ? route.fulfill({ body: typeof body === 'string' ? body : JSON.stringify(body) }) : route.abort(),
  )
  for (const [reply, message] of replies) {
    body = reply
    const sent = page.waitForRequest('**/mall/oss/upload')
    await choose(page, file)
    // Waits until this request is settled before the next row changes `body`; for an aborted
    // request `response` gives null instead of throwing.
    await (await sent).response()
    // Without `exact`, the bare 上传失败 would also match the longer messages that begin with it.
    if (message) await expect(page.locator('.van-toast').getByText(message, { exact: true })).toBeVisible()
  }
  await expect(told(page).last()).toHaveText('图片：/pictures/goods/apple.webp')
  await expect(part(page, '图片').locator('img[alt="image.jpg"]')).toHaveCount(1)
})

test('recordings and films are stored and play, and a recording ends by itself at its largest size', async ({
  openPiece,
}) => {
  const page = await openPiece('uploads', shopper)
  await part(page, '各种文件').getByRole('button', { name: '添加' }).click()
  await page.getByText('录音上传').click()
  // A locator is looked up anew at each use, so this one also serves the second recording further
  // down.
  const record = page.getByRole('button', { name: '点击录音' })
  await record.click()
  await page.getByRole('button', { name: '正在录音' }).click()
  await expect(told(page).last()).toHaveText(/^文件：\/mall\/oss\/.+/)

  await part(page, '短录音').getByRole('button', { name: '添加' }).click()
  await record.click()
  // Nobody presses stop here, unlike in the first recording: the size limit has to end it.
  await expect(page.getByText('超出大小已自动停止录音')).toBeVisible()
  await expect(told(page).last()).toHaveText(/^录音：\/mall\/oss\/[^,]+$/)
  await expect(record).toBeHidden()
  const sound = part(page, '短录音').getByRole('button', { name: /^录音/ })
  await sound.click()
  await expect(sound.locator('img')).toHaveAttribute('src', /playing/)
  await expect(sound.locator('img')).toHaveAttribute('src', /pause/)

  // To the browser a film without pictures is a film.
  const address = (await told(page).last().textContent())!.replace('录音：', '')
  // The bytes are those of the recording just stored, under a film's name and type, so no film has
  // to be kept with the tests.
  const film = { name: 'film.webm', mimeType: 'video/webm', buffer: await (await page.request.get(address)).body() }
  const chooser = page.waitForEvent('filechooser')
  await part(page, '各种文件').getByRole('button', { name: '添加' }).click()
  await page.getByText('视频上传').click()
  await (await chooser).setFiles(film)
  await expect(told(page)).toHaveCount(4)
  await part(page, '各种文件').getByRole('button', { name: 'film.webm', exact: true }).click()
  // A time above zero shows that the film really runs, not merely that its player opened.
  await expect
    .poll(() => page.locator('video').evaluate((video: HTMLVideoElement) => video.currentTime))
    .toBeGreaterThan(0)
  await page.getByRole('button', { name: '关闭' }).click()
})

test('Android explains the camera while it asks for it, and the photo taken is stored', async ({ openPiece, page }) => {
  // The phone's side of the bridge: it asks for the camera until `allow` is called.
  await page.addInitScript(() => {
    const listeners: ((dialog: { shown: boolean }) => void)[] = []
    const tell = (shown: boolean) => listeners.forEach(heard => heard({ shown }))
    // `permission` stays pending until the test calls `allow`, which the promise leaves on
    // `window`. The dialog events around it tell the page when to show and hide its explanation.
    const answers: Record<string, () => unknown> = {
      async permission() {
        tell(true)
        await new Promise<void>(allow => Object.assign(window, { allow }))
        tell(false)
        return { granted: true }
      },
      takePhoto: () => ({ webPath: '/pictures/goods/apple.webp', uri: 'file:///photos/apple.webp' }),
    }
    // Capacitor sends methods marked `promise` through `nativePromise` and the others, here
    // `addListener`, through `nativeCallback`.
    const plugin = (name: string, method: string) => ({
      name,
      methods: [{ name: method, rtype: 'promise' }, { name: 'addListener' }],
    })
    // Capacitor takes the presence of `androidBridge` as the sign of Android. All this must be in
    // place before the app's scripts run, hence the init script ahead of `openPiece`.
    Object.assign(window, {
      androidBridge: {},
      Capacitor: {
        PluginHeaders: [plugin('Phone', 'permission'), plugin('Camera', 'takePhoto')],
        nativePromise: async (_: string, method: string) => answers[method](),
        nativeCallback: async (_: string, _method: string, _options: unknown, heard: (typeof listeners)[0]) =>
          listeners.push(heard),
      },
    })
  })
  await openPiece('uploads', shopper)
  await part(page, '图片').getByRole('button', { name: '添加' }).click()
  await page.getByText('拍摄').click()
  await expect(page.getByText('相机权限使用说明')).toBeVisible()
  await page.evaluate('allow()')
  await expect(page.getByText('相机权限使用说明')).toBeHidden()
  await expect(told(page).last()).toHaveText(/^图片：\/mall\/oss\/.+webp$/)
})

test('a device that can’t dial shows the number that the page gave last', async ({ browser, baseURL }) => {
  // A page of its own, without touch or mobile traits, stands for a device that can't dial.
  const page = await browser.newPage({ baseURL, hasTouch: false, isMobile: false })
  await page.goto('/#/packages/me/setting/setting?piece=calls')
  await page.getByText('0731-8888 6666').click()
  await expect(page.getByRole('dialog')).toContainText('0731-8888 6666')
})

test('a new picture takes the place of the old one where there is no other way, and outlives a new list', async ({
  openPiece,
  platform,
}) => {
  const page = await openPiece('replaced-pictures', shopper)
  const give = async (name: string, button: string) => {
    const chooser = page.waitForEvent('filechooser')
    await part(page, name).getByRole('button', { name: button }).click()
    await (await chooser).setFiles(await picture(30, 20))
  }
  await give('头像', '换头像')
  await expect(told(page).last()).toHaveText(/^头像：\/mall\/oss\/[^,]+$/)
  const first = await told(page).last().textContent()
  await give('头像', '换头像')
  await expect(told(page).last()).toHaveText(/^头像：\/mall\/oss\/[^,]+$/)
  // The pattern above fits the first address too, so this check is what waits for the second
  // upload.
  await expect(told(page).last()).not.toHaveText(first!)

  const tiles = part(page, '执照').locator('.tile')
  await expect(tiles).toHaveCount(2)
  // The delay keeps the upload under way while the list is loaded again; it must be set before the
  // picture is given.
  platform.faults.set('/mall/oss/upload', { delay: 700, times: 1 })
  await give('执照', '添加')
  await expect(tiles).toHaveCount(3)
  await page.getByRole('button', { name: '再次加载' }).click()
  await expect(part(page, '执照').getByRole('progressbar')).toBeVisible()
  await expect(told(page).last()).toHaveText(/^执照：\/mall\/oss\/[^,]+$/)
  // The tiles of the first list are gone, and the picture that was still travelling is the one
  // left.
  await expect(tiles).toHaveCount(1)
})
