import type { Page } from '@playwright/test'
import { expect, test, top } from './app'

const business = '13800000006'
const picture = {
  name: '证照.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  ),
}
const field = (page: Page, label: string) =>
  top(page)
    .locator('.form-field')
    .filter({ has: page.locator('label', { hasText: label }) })
async function upload(page: Page, open: () => Promise<void>) {
  await open()
  const picker = page.waitForEvent('filechooser')
  await page.getByText('从相册中选择').click()
  await (await picker).setFiles(picture)
}

test('a company is told what its papers must show, and keeps what was typed when it is refused', async ({
  open,
  platform,
}) => {
  const page = await open('/packages/me/myCompany/myCompany?role=business', business)
  await top(page).getByRole('button', { name: '添加' }).click()
  for (const paper of ['请上传个体工商营业执照', '请上传银行开户许可证'])
    await upload(page, async () => {
      await top(page).getByRole('button', { name: paper }).click()
      await page.getByRole('button', { name: '我知道啦' }).click()
    })
  await field(page, '企业名称').getByRole('textbox').fill('岳麓山茶业有限公司')
  await field(page, '法人代表').getByRole('textbox').fill('罗湘')
  const code = field(page, '社会信用代码')
  await code.getByRole('textbox').fill('91430102MA4L3XWF7')
  const submit = top(page).getByRole('button', { name: '提交' })
  await submit.click()
  await expect(code).toContainText('请正确填写18位社会信用代码')

  await code.getByRole('textbox').pressSequentially('K9')
  await expect(code.getByRole('textbox')).toHaveValue('91430102MA4L3XWF7K')
  platform.faults.set('/mall/user/add/company', { refuse: '企业名称已存在', times: 1 })
  await submit.click()
  await expect(page.getByText('企业名称已存在')).toBeVisible()
  await submit.click()
  await expect(top(page).locator('.audited-card').first()).toContainText('岳麓山茶业有限公司')
  await expect(top(page).locator('.audited-card').first()).toContainText('待审核')
})

test('a brand comes from the pool with its logo, or is named by its shop', async ({ open, platform }) => {
  const [first] = platform.world.qualifications.brandPool
  const page = await open('/packages/me/myBrand/myBrand?role=business', business)
  await top(page).getByRole('button', { name: '添加' }).click()
  await field(page, '品牌池').getByRole('button').click()
  await page.getByRole('radio', { name: first.name }).first().click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(field(page, 'logo图片').locator('img').first()).toHaveAttribute('src', first.logo)
  const submit = top(page).getByRole('button', { name: '提交' })
  await submit.click()
  await expect(field(page, '资质证照')).toContainText('请上传授权资质')

  // An own brand begins empty, and needs no authorisation.
  await page.getByRole('radio', { name: '自有' }).click()
  await expect(field(page, '品牌名称').getByRole('textbox')).toHaveValue('')
  await expect(field(page, 'logo图片').locator('img[src*=pictures]')).toHaveCount(0)
  await field(page, '品牌名称').getByRole('textbox').fill('岳麓手作')
  await upload(page, () => field(page, 'logo图片').getByRole('button', { name: '添加' }).click())
  await expect(page.getByRole('progressbar')).toHaveCount(0)
  await submit.click()
  await expect(top(page).locator('.audited-card').first()).toContainText('岳麓手作')
  expect(platform.log.findLast(({ path }) => path === '/mall/user/add/brand')?.body).toMatchObject({
    brandId: 0,
    proxy: 0,
    name: '岳麓手作',
    qualificationPic: '',
  })
})
