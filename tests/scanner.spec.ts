/*
 * Takes the scanner page through a code held before a simulated camera and one in a chosen
 * picture. The function show turns text into a film file that Chromium plays as the camera, so the
 * film must be written before the camera starts. A second page plays the computer: its ticket goes
 * into the film, and it is let in once the phone agrees.
 */
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { create, toBuffer } from 'qrcode'
import { expect, look, test, top } from './app'

/** What the camera sees; Chromium opens the film when the camera is switched on. */
const film = join(import.meta.dirname, '../.cache/camera.y4m')
test.use({
  permissions: ['camera'],
  launchOptions: {
    executablePath: process.env.CHROMIUM || '/usr/bin/chromium',
    args: [
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
      `--use-file-for-fake-video-capture=${film}`,
    ],
  },
})

/** A film of one frame that shows a code. */
function show(text: string) {
  const [width, height, dot] = [640, 480, 8]
  const { size, data } = create(text).modules
  // The code is centred: 29 modules make 232 pixels, which leaves 204 at the left and 124 above.
  // From 61 modules on (488 pixels) it would no longer fit the height.
  const [left, above] = [width, height].map(side => (side - size * dot) / 2)
  const isDark = (x: number, y: number) => {
    const [column, row] = [Math.floor((x - left) / dot), Math.floor((y - above) / dot)]
    return column >= 0 && row >= 0 && column < size && row < size && !!data[row * size + column]
  }
  const light = Buffer.from(
    Array.from({ length: width * height }, (_, index) => (isDark(index % width, Math.floor(index / width)) ? 16 : 235)),
  )
  // The two colour planes hold a quarter as many samples as the picture has pixels, together half,
  // and 128 means no colour.
  const colour = Buffer.alloc((width * height) / 2, 128)
  writeFileSync(film, Buffer.concat([Buffer.from(`YUV4MPEG2 W${width} H${height} F10:1\nFRAME\n`), light, colour]))
}

test('a phone lets a computer in by the code on its screen, and reads a code in a picture', async ({
  open,
  page,
  context,
  baseURL,
}) => {
  // A page taken from the browser gets a context of its own, so computer and phone share no login.
  const computer = await context.browser()!.newPage()
  // The wait begins before the visit, since the ticket may be answered while the page still loads.
  const ticket = computer.waitForResponse('**/pages/login/ticket*')
  await computer.goto(`${baseURL}/pages/login?type=2`)
  const { value } = (await (await ticket).json()).data
  show(JSON.stringify({ type: '2', value }))

  await open('/packages/mall/categories/categories', '13800000001')
  await page.evaluate(() => (location.hash = '/packages/me/barcodeScan/barcodeScan'))
  await expect(top(page).getByText('您即将登录朔棠集商城')).toBeVisible()
  await expect(computer.getByText('已扫码，请在手机上确认')).toBeVisible()
  // The camera rests while another page lies over it, and reads on afterwards.
  expect(await page.locator('video').evaluate((video: HTMLVideoElement) => video.srcObject)).toBeNull()
  // Replaced while the camera rests, so that it reads an unknown code when it goes on.
  show('https://example.com')
  await top(page).getByRole('button', { name: '授权' }).click()
  await expect(computer.getByText('林晓雨，欢迎回来')).toBeVisible()
  await expect(page.getByText('无法识别')).toBeVisible()
  await expect(page.locator('video')).toHaveCount(0)

  writeFileSync(film, '')
  await page.evaluate(() => (location.hash = '/packages/me/barcodeScan/barcodeScan'))
  const choose = async (text: string) => {
    const picker = page.waitForEvent('filechooser')
    await page.getByRole('button', { name: '从相册中选择' }).click()
    await (await picker).setFiles({ name: 'code.png', mimeType: 'image/png', buffer: await toBuffer(text) })
  }
  // A friend's poster, which names who has recommended the shop.
  const shared = '/#/packages/mall/shop/shop?shopId=1&sellerId=2'
  await choose(`${baseURL}${shared}`)
  await expect(page).toHaveURL(`${baseURL}${shared}`)
  await page.goBack()
  await look(page)
  await choose(JSON.stringify({ type: 0, value: 'gone' }))
  await expect(page.getByText('二维码已失效，请刷新后重新扫码')).toBeVisible()
  await expect(top(page).getByText('您即将登录web系统管理端')).toBeVisible()
})
