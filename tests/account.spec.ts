/*
 * Plays the account pages in a browser against a test server whose state the tests can read and
 * change. Each test opens a page as a user given by his phone number, works through the visible
 * controls, and then checks the page, the server's records or its log of requests. Refusals and
 * delays are set on platform.faults just before the step that shall meet them. The steps build on
 * each other within a test, so their order matters.
 */
import type { Page } from '@playwright/test'
import type { PlatformServer } from '../server/app'
import { picturesFolder } from '../server/world/pictureSamples'
import { expect, look, test, top } from './app'
import { upload } from './fields'

const phone = '13800000001'
const button = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true })

/** Types what the picture says, asks for the text message and types its code. */
async function prove(page: Page, platform: PlatformServer, phone: string) {
  // The picture is a data address: what follows the comma is base64 of SVG text, in which each
  // digit stands right before a closing text tag. The digits are read in the order of the markup,
  // so they must be drawn in reading order.
  const picture = await top(page).getByAltText('图形验证码').getAttribute('src')
  const drawn = Buffer.from(picture!.split(',')[1], 'base64').toString()
  const digits = [...drawn.matchAll(/(\d)<\/text>/g)].map(([, digit]) => digit)
  await top(page)
    .getByPlaceholder(/^请(输入|填入)图形验证/)
    .fill(digits.join(''))
  await button(page, '获取验证码').click()
  // The button counts seconds once the message has been asked for. Without this wait the code
  // could be looked up before the server has made it.
  await expect(top(page).getByRole('button', { name: /^\d+s$/ })).toBeVisible()
  await top(page).getByPlaceholder('请输入短信验证码').fill(platform.world.codes.smsCodeOf(phone)!)
}

test('a new number and a new password count at once, and the login goes on', async ({ open, platform }) => {
  // Who has bought and sold nothing can close his account in the end.
  const newcomer = platform.world.people.register('13911110000', '')
  const page = await open('/packages/me/accountSecurity/accountSecurity', newcomer.phone)
  await top(page).getByText('密码修改').click()
  await button(page, '变更').click()
  await top(page).getByPlaceholder('请输入新手机号').fill('13711112222')
  await prove(page, platform, '13711112222')
  await button(page, '确认').click()

  // The new number is filled in already, with its middle hidden, which shows that the page knows
  // the change without a new login.
  await expect(top(page).getByPlaceholder('请输入手机号')).toHaveValue('137****2222')
  await top(page).getByPlaceholder('请输入新密码').fill('new456')
  // Differs from the password on purpose. Afterwards this field alone is corrected, so the text
  // message code typed before must still count.
  await top(page).getByPlaceholder('请确认密码').fill('new457')
  await prove(page, platform, '13711112222')
  await button(page, '确认').click()
  await expect(page.getByText('两次密码输入不一致')).toBeVisible()
  await top(page).getByPlaceholder('请确认密码').fill('new456')
  await look(page)
  await button(page, '确认').click()
  await top(page).getByText('账户注销').click()
  await top(page).getByText('我已经想好了').click()
  await button(page, '立即注销').click()
  await look(page)
  await page.getByRole('button', { name: '确认', exact: true }).click()
  await expect(top(page).getByText('点击登录')).toBeVisible()
  // getItem gives null for a key that does not exist, so an empty token left behind would fail
  // here.
  expect(await page.evaluate(() => localStorage.getItem('token'))).toBeNull()
  // Looked up by the new number, since the account has borne that one since the first step.
  expect(platform.world.people.byPhone('13711112222')).toBeUndefined()
})

test('a profile is saved with its new picture, and stays on the page when it is refused', async ({
  open,
  platform,
}) => {
  const page = await open('/pages/me/me', phone)
  await button(page, '头像').click()
  const nickname = top(page).getByPlaceholder('请输入昵称')
  // Nothing has been edited yet, so there is nothing to save.
  await expect(button(page, '修改')).toBeDisabled()
  await nickname.fill('小雨点')
  await top(page).getByText('男').click()
  // One request is refused and the next goes through; the typed nickname has to outlive the
  // refusal, as it is not typed again.
  platform.faults.set('/mall/user/update/info', { refuse: '昵称已被使用', times: 1 })
  await button(page, '修改').click()
  await expect(page.getByText('昵称已被使用')).toBeVisible()
  await expect(nickname).toHaveValue('小雨点')
  await upload(page, () => button(page, '更换头像').click())
  await expect(top(page).getByRole('heading', { name: '小雨点' })).toBeVisible()
  // The server keeps an address of the picture, not the picture's own data.
  expect(platform.world.people.byPhone(phone)!.icon).toMatch(/^\/|^http/)
})

test('an opinion is sent with all of its pictures, each of which is seen without being fetched again', async ({
  open,
  platform,
}) => {
  const page = await open('/packages/me/feedback/feedback', phone)
  await top(page).getByPlaceholder('请输入意见或建议').fill('字再大一点')
  // Only one upload is refused, so one of the three pictures fails while the others arrive.
  platform.faults.set('/mall/oss/upload', { delay: 600, refuse: '空间已满', times: 1 })
  // Waiting starts before the clicks that open the chooser; started afterwards, it could miss the
  // event. The promise is awaited where the files are set.
  const chooser = page.waitForEvent('filechooser')
  await button(page, '添加').click()
  await page.getByText('从相册中选择').click()
  // Four pictures for three free places: the fourth is turned away with a message, and three tiles
  // remain.
  const kinds = ['apple', 'banana', 'strawberry', 'watermelon']
  await (await chooser).setFiles(kinds.map(name => `${picturesFolder}/goods/${name}.webp`))
  await expect(page.getByText('只能再添加3张')).toBeVisible()

  await expect(page.getByText('上传失败：空间已满')).toBeVisible()
  await button(page, '确定').click()
  // The text alone could go.
  await expect(page.getByText(/^第\d张图片没有上传成功/)).toBeVisible()
  await page.getByRole('button', { name: '取消' }).click()
  await expect(page.getByText(/^第\d张图片没有上传成功/)).toBeHidden()
  // force skips Playwright's checks that the element can be clicked, such as whether something
  // else lies over it.
  await top(page).getByText('点击重传').click({ force: true })
  await expect(top(page).getByText('点击重传')).toBeHidden()
  // The tiles still show the pictures from the phone's own data after the uploads are done; the
  // request log is checked for the same at the end.
  await expect(top(page).locator('.tile img[src^="data:"]')).toHaveCount(3)
  await expect(top(page).getByRole('progressbar')).toHaveCount(0)
  await button(page, '确定').click()
  // The click returns before the request is logged, so the log is polled; until then the optional
  // chain gives undefined and the poll goes on.
  await expect
    .poll(() => platform.log.find(({ path }) => path.includes('feedback'))?.body.pic.split(','))
    .toHaveLength(3)
  expect(platform.log.filter(({ method, path }) => method === 'GET' && path.startsWith('/mall/oss/'))).toEqual([])
})

test('the part of a photo that the user chose stands on his page, after a restart too', async ({ open }) => {
  const page = await open('/pages/me/me', phone)
  await button(page, '设置').click()
  await top(page).getByText('头像背景').click()
  await button(page, '提交').click()
  await expect(page.getByText('请选择背景图')).toBeVisible()
  const chosen = page.waitForEvent('filechooser')
  await top(page).getByText('文件').click()
  await (await chosen).setFiles('public/static/me/guide1.png')
  await expect(page.locator('cropper-image')).toBeVisible()
  const another = page.waitForEvent('filechooser')
  await button(page, '重新选择').click()
  // An empty file bears the name and type of a picture but can't be decoded. The picture chosen
  // before must stay in the cropper, because the steps below cut from it.
  await (await another).setFiles({ name: 'torn.png', mimeType: 'image/png', buffer: Buffer.from('') })
  await expect(page.getByText('这张图片打不开')).toBeVisible()
  await page.mouse.move(200, 400)
  await page.mouse.down()
  // Several small moves instead of one jump, as a real drag sends them.
  await page.mouse.move(260, 420, { steps: 5 })
  await page.mouse.up()
  await button(page, '确定').click()
  const cut = top(page).getByAltText('头像背景')
  await expect(cut).toBeVisible()
  // The natural size is that of the cut picture itself, whatever size the page shows it in.
  expect(await cut.evaluate((image: HTMLImageElement) => [image.naturalWidth, image.naturalHeight])).toEqual([250, 250])
  await button(page, '提交').click()
  const ground = top(page).locator('.profile-head .ground')
  await expect(ground).toHaveAttribute('style', /data:image/)
  // A reload drops everything held in memory, so the background must come from what was stored.
  await page.reload()
  await expect(ground).toHaveAttribute('style', /data:image/)
})
