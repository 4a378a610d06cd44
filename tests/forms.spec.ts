/*
 * Fills in forms and looks at the details made from such data, with a browser that has a simulated
 * microphone and a fixed position. The long test sends one form in stages: it is held back while
 * answers are lacking or uploads run, then refused by the server, then accepted, and finally sent
 * again after a reload. The server's log shows what really went out at each stage. The later tests
 * cover copying, maps and pictures, and the paging of reviews.
 */
import { expect, galleryTest as test } from './app'
import type { UploadItem } from '../src/types/uploads'

const shopper = '13800000001'
const sheet = '.van-popup:visible'

// The two flags let Chromium record from a simulated device and grant access without a prompt, so
// the recording below needs no hardware and no click on a dialog.
test.use({
  launchOptions: {
    executablePath: process.env.CHROMIUM || '/usr/bin/chromium',
    args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
  },
  permissions: ['geolocation', 'microphone'],
  geolocation: { latitude: 28.235, longitude: 112.931 },
})

const picture = {
  name: '户型.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  ),
}
const film = { name: '现场.mp4', mimeType: 'video/mp4', buffer: Buffer.from('\0\0\0\x18ftypisom\0\0\0\0isommp42') }

test('a form with every kind of field is sent, and read back the same', async ({ openPiece, platform }) => {
  // Triples the time limit, as the test walks through the entire form and waits for several
  // uploads.
  test.slow()
  const page = await openPiece('template-form', shopper)
  const field = (label: string) => page.locator('.active-form .van-field').filter({ hasText: label })
  const submit = () => page.getByRole('button', { name: '提交', exact: true }).click()
  // The log keeps refused submissions too, so they count in the order of these forms.
  const sent = () => platform.log.filter(call => call.path === '/mall/activeform/submit').map(call => call.body.form)
  const upload = async (label: string, kind: string, file: typeof picture) => {
    await field(label).getByRole('button', { name: '添加' }).click()
    // Waiting starts before the click that opens the file chooser; started afterwards, it could
    // miss the event.
    const picker = page.waitForEvent('filechooser')
    await page.getByText(kind).click()
    await (await picker).setFiles(file)
  }

  // An empty form is stopped before it reaches the server, with a message at the field and a
  // toast. That nothing was sent is checked further down.
  await submit()
  await expect(page.getByText('项目名称不能为空')).toBeVisible()
  await expect(page.locator('.van-toast')).toHaveText('请上传户型图')

  await field('项目名称').getByRole('textbox').fill('新家')
  await field('查询口令').getByRole('textbox').fill('s3cret')
  await field('面积').getByRole('textbox').fill('89.5')
  await field('联系电话').getByRole('button', { name: '一键获取' }).click()
  // Nobody sends codes for this form.
  await expect(field('验证码')).toHaveCount(0)
  await field('房屋类型').getByRole('button').click()
  await page.locator(sheet).getByText('三居').click()
  await page.locator(sheet).getByText('确认').click()
  await field('量房时间').getByRole('button').click()
  // This picker has two steps, so it is confirmed only after 下一步.
  await page.locator(sheet).getByText('下一步').click()
  await page.locator(sheet).getByText('确认').click()
  await field('入住日期').getByRole('button').click()
  await page.locator(sheet).getByText('确认').click()
  await page.getByRole('radio', { name: '中式' }).click()
  await page.getByRole('checkbox', { name: '客厅' }).click()
  await page.getByRole('checkbox', { name: '厨房' }).click()
  await field('房间数').getByRole('button').last().click()
  await page.getByRole('button', { name: '选择位置' }).click()
  await page.locator(sheet).getByText('岳麓区人民广场').click()
  await field('其他要求').getByRole('textbox').fill('第一行\n第二行')

  // A picture that fails is no answer; choosing again takes its place.
  platform.faults.set('/mall/oss/upload', { refuse: '存储已满', times: 1 })
  // The fault holds for one upload. The file is chosen but not stored, and submitting must still
  // treat the field as unanswered.
  await upload('户型图', '从相册中选择', picture)
  await expect(field('户型图').getByLabel('上传失败')).toBeVisible()
  await submit()
  await expect(field('户型图')).toContainText('请上传户型图')
  // The delay keeps the upload running long enough to see its progress bar and to submit in the
  // meantime, which must be held back with a message of its own.
  platform.faults.set('/mall/oss/upload', { delay: 800, times: 1 })
  await upload('户型图', '从相册中选择', picture)
  await expect(field('户型图').getByRole('progressbar')).toBeVisible()
  await submit()
  await expect(field('户型图')).toContainText('户型图还在上传，请稍候')
  await expect(field('户型图').getByRole('progressbar')).toBeHidden()

  await upload('现场录像和录音', '视频上传', film)
  await field('现场录像和录音').getByRole('button', { name: '添加' }).click()
  await page.getByText('录音上传').click()
  // The first click starts the recording, the click on 正在录音 ends it.
  await page.getByText('点击录音').click()
  await page.getByText('正在录音').click()
  await expect(field('现场录像和录音').getByRole('button', { name: /^录音/ })).toBeVisible()
  await upload('定制家具', '从相册中选择', picture)
  await page.getByRole('button', { name: '新增定制项' }).click()
  await page.getByLabel('名称', { exact: true }).fill('书柜')
  await page.getByLabel('长度 (cm)').fill('120')
  // Waits for the remaining uploads, since a running one would hold the form back as it did above.
  await expect(page.getByRole('progressbar')).toHaveCount(0)

  // None of the attempts so far may have reached the server.
  expect(sent()).toEqual([])
  // A refusal by the server must leave the form marked as not filled in and keep its answers, so
  // that the second click succeeds without any further input.
  platform.faults.set('/mall/activeform/submit', { refuse: '请稍候再试', times: 1 })
  await submit()
  await expect(page.getByText('请稍候再试')).toBeVisible()
  await expect(page.getByText('请填写')).toBeVisible()
  await submit()
  await expect(page.getByText('已填写')).toBeVisible()

  const answers = page.getByLabel('已登记的信息')
  for (const text of ['新家', '三居', '中式', '客厅、厨房', '89.5', '书柜：长(cm)：120'])
    await expect(answers).toContainText(text)
  // The two pictures are the floor plan and the one for the furniture. The picture that failed to
  // upload must not appear as a third.
  await expect(answers.getByRole('button', { name: '查看图片' })).toHaveCount(2)
  await expect(answers.getByRole('button', { name: '播放视频' })).toHaveCount(1)
  await expect(answers.getByRole('button', { name: '播放录音' })).toHaveCount(1)

  // What was read back and is sent again unchanged is the same, to the last file.
  await page.reload()
  // The answers arrive after the page has loaded; submitting before they are filled in would send
  // an empty form.
  await expect(field('项目名称').getByRole('textbox')).toHaveValue('新家')
  await submit()
  await expect(page.getByText('提交成功')).toBeVisible()
  // Makes two forms comparable by blanking the id of each value that has a status, as uploaded
  // files do. The optional chaining is needed because the callback also meets null.
  const plain = (form: object) =>
    JSON.parse(JSON.stringify(form), (_, value: Partial<UploadItem>) => (value?.status ? { ...value, id: '' } : value))
  // Three forms were sent: the refused one, which is skipped, the accepted one, and the one sent
  // again after the reload.
  const [, first, second] = sent()
  expect(first).toMatchObject({
    count: 2,
    rooms: ['1', '3'],
    lal: expect.stringMatching(/^28\.23\d+,112\.93\d+$/),
    remarks: '第一行\n第二行',
  })
  expect(plain(second)).toEqual(plain(first))
})

test('values are copied, opened on a map and looked at', async ({ openPiece, context }) => {
  // The page may read the clipboard back only with this permission.
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  // The map page is answered locally with an empty body, so the test does not depend on the
  // network. Its address is all that is checked.
  await context.route('https://uri.amap.com/**', route => route.fulfill({ body: '' }))
  const page = await openPiece('details', shopper)
  await page.getByText('ST20261222000100020003').click()
  await expect(page.getByText('复制成功')).toBeVisible()
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('ST20261222000100020003')

  const map = context.waitForEvent('page')
  await page.getByRole('button', { name: '在地图上查看位置' }).click()
  // The map takes longitude first, the reverse of the order in which the form above stores a
  // position.
  await expect(await map).toHaveURL(/position=112\.931,28\.235/)

  await page.getByRole('button', { name: '查看图片' }).nth(1).click()
  await expect(page.locator('.van-image-preview')).toContainText('2 / 2')
})

test('reviews go on while the page is scrolled, and begin anew for somebody else', async ({ openPiece, platform }) => {
  const { workmen } = platform.world
  // Picks workmen by their number of reviews: one with more than 20, enough for two full pages of
  // 10, and one with 1 to 9, whose reviews all fit on the first page.
  const counted = workmen.all().map(({ workmanId: id }) => ({ id, reviews: workmen.reviewsOf(id).length }))
  const known = counted.find(({ reviews }) => reviews > 20)!
  const other = counted.find(({ reviews }) => reviews > 0 && reviews < 10)!
  const page = await openPiece(`details&workmen=${known.id},${other.id}`, shopper)
  const asked = () =>
    platform.log
      .filter(call => call.path === '/mall/artisan/workman/comments')
      .map(({ query }) => `${query.workmanId}:${query.pageNum}`)

  // No reviews are asked for until a workman is chosen.
  await expect(page.getByText('评价(0)')).toBeVisible()
  expect(asked()).toEqual([])
  await page.getByText(`工匠${known.id}`).click()
  await expect(page.getByText('评价(10)')).toBeVisible()
  await page.getByText('上滑加载更多').scrollIntoViewIfNeeded()
  await expect(page.getByText('评价(20)')).toBeVisible()
  await page.getByText(`工匠${other.id}`).click()
  // The number in brackets counts the loaded reviews. Had the list gone on instead of beginning
  // anew, the 20 of the first workman would still be in it.
  await expect(page.getByText(`评价(${other.reviews})`)).toBeVisible()
  expect(asked()).toEqual(expect.arrayContaining([`${known.id}:1`, `${known.id}:2`, `${other.id}:1`]))
})
