import type { Page } from '@playwright/test'
import { expect, test, top } from './app'

const newcomer = '13800000001'

/** Pulls the page down by a finger. */
async function pull(page: Page) {
  const finger = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints: y ? [{ x: 20, y }] : [] })
  await touch('touchStart', 200)
  for (const y of [240, 300, 400, 500]) await touch('touchMove', y)
  await touch('touchEnd')
}

test('a visitor logs in, buys the member card and is a member', async ({ open, page, platform }) => {
  await open('/pages/me/me')
  const me = top(page)
  await me.getByRole('button', { name: '立即开通' }).click()
  await top(page).getByPlaceholder('请输入手机号码').fill(newcomer)
  await top(page).getByPlaceholder('请输入密码').fill('abc123')
  await top(page).getByRole('checkbox').check()
  await top(page).getByRole('button', { name: '登录', exact: true }).click()
  await expect(me.getByText('林晓雨')).toBeVisible()
  await me.getByRole('button', { name: '立即开通' }).click()

  const buy = () => top(page).getByRole('button', { name: '立即购买' })
  await buy().click()
  const place = page.locator('.place-sheet')
  await place.getByRole('button', { name: '请选择所在地区' }).click()
  await page.getByRole('button', { name: '确认' }).click()
  await expect(place.getByText('湖南省-长沙市-芙蓉区')).toBeVisible()
  await place.getByRole('button', { name: '请选择入驻的云仓基地' }).click()
  await page.getByRole('radio', { name: '天心区云仓' }).click()
  await page.locator('.chooser-sheet').getByRole('button', { name: '确定' }).click()
  await place.getByRole('button', { name: '确定' }).click()

  await buy().click()
  await expect(page).toHaveURL(/rulesPreview/)
  await expect(page.frameLocator('iframe').getByRole('heading')).toHaveText('朔棠集平台会员协议')
  await page.goBack()
  await expect(top(page).getByRole('checkbox', { name: '同意协议' })).toBeChecked()
  await buy().dblclick()
  const payPage = page.frameLocator('iframe[src*="/pay/"]')
  await payPage.getByRole('button', { name: '立即支付' }).click()
  await expect(page.locator('iframe[src*="/pay/"]')).toHaveCount(0)
  const bills = platform.log.filter(({ path }) => path === '/mall/user/apply/vip')
  expect(bills.map(({ body }) => body)).toEqual([{ region: '430103', position: '430102', skuId: 6 }])

  await page.goBack()
  await pull(page)
  await expect(me.getByAltText('VIP')).toBeVisible()
  await me.getByRole('button', { name: '立即续费' }).click()
  await expect(top(page).getByText('会员', { exact: true })).toBeVisible()
  await expect(top(page).getByText(/^\d{4}-\d\d-\d\d到期$/)).toBeVisible()
  await top(page).getByRole('button', { name: '开通记录' }).click()
  await top(page).getByRole('button', { name: '申请发票' }).click()
  await expect(page).toHaveURL(/apliyBill\?billOrderId=\d+&billAmount=199&type=vip$/)
})

test('a card page without an offer can be asked again', async ({ open, page, platform }) => {
  platform.faults.set('/mall/user/vip/skus', { refuse: '稍后再试' })
  await open('/packages/me/openSeller/openSeller', newcomer)
  await expect(top(page).getByText('没有加载成功')).toBeVisible()
  platform.faults.clear()
  await top(page).getByRole('button', { name: '重新加载' }).click()
  await expect(top(page).getByText('分享赚钱')).toBeVisible()
})
