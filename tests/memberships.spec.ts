/*
 * Buys the member card from the first tap of a visitor to the invoice for it, then covers an offer
 * that fails to load and a bill cancelled before payment. The buy button leads to whatever is
 * still lacking, so the same tap opens the place sheet, then the agreement and at last the pay
 * page. The server's log and bills confirm what the page claims.
 */
import { expect, logIn, look, test, top } from './app'

const newcomer = '13800000001'

test('a visitor logs in, buys the member card and is a member', async ({ open, page, platform }) => {
  await open('/pages/me/me')
  const me = top(page)
  await me.getByRole('button', { name: '立即开通' }).click()
  await logIn(page, newcomer)
  await expect(me.getByText('林晓雨')).toBeVisible()
  await me.getByRole('button', { name: '立即开通' }).click()

  const buy = () => top(page).getByRole('button', { name: '立即购买' })
  // No place is known yet, so this tap opens the sheet instead of paying.
  await buy().click()
  const place = page.locator('.place-sheet')
  await place.getByRole('button', { name: '请选择所在地区' }).click()
  await page.getByRole('button', { name: '确认' }).click()
  await expect(place.getByText('湖南省-长沙市-芙蓉区')).toBeVisible()
  await place.getByRole('button', { name: '请选择入驻的云仓基地' }).click()
  await page.getByRole('radio', { name: '天心区云仓' }).click()
  await page.locator('.chooser-sheet').getByRole('button', { name: '确定' }).click()
  await place.getByRole('button', { name: '确定' }).click()

  // With the place filled in, the agreement is what is lacking; coming back from it leaves the box
  // ticked.
  await buy().click()
  await expect(page).toHaveURL(/rulesPreview/)
  await expect(page.frameLocator('iframe').getByRole('heading')).toHaveText('朔棠集平台会员协议')
  await page.goBack()
  await expect(top(page).getByRole('checkbox', { name: '同意协议' })).toBeChecked()
  await look(page)
  // Two quick taps must make one bill, which the single entry in the log proves below.
  await buy().dblclick()
  const payPage = page.frameLocator('iframe[src*="/pay/"]')
  await payPage.getByRole('button', { name: '立即支付' }).click()
  await expect(page.locator('iframe[src*="/pay/"]')).toHaveCount(0)
  const bills = platform.log.filter(({ path }) => path === '/mall/user/apply/vip')
  // The two codes differ because the base lies in another district than the buyer: 430102 is the
  // place chosen first, 430103 that of the base.
  expect(bills.map(({ body }) => body)).toMatchObject([{ region: '430103', position: '430102', skuId: 6 }])

  await expect(top(page).getByRole('button', { name: '立即续费' })).toBeVisible()
  await page.goBack()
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
  await expect(top(page).getByText('稍后再试')).toBeVisible()
  // The refusal lasts until it is cleared, so this has to come before the new try.
  platform.faults.clear()
  await top(page).getByRole('button', { name: '重新加载' }).click()
  await expect(top(page).getByText('分享赚钱')).toBeVisible()
})

test('who has cancelled his card can buy it from the same page', async ({ open, platform }) => {
  const page = await open('/packages/me/openSeller/openSeller', '13800000002')
  await top(page).getByRole('checkbox').check()
  const buy = top(page).getByRole('button', { name: '立即购买' })
  await buy.click()
  // Leaving the pay page keeps the bill open, and the card page shows it as waiting.
  await page.frameLocator('iframe').getByRole('button', { name: '离开' }).click()
  await expect(top(page).getByText('待支付', { exact: true })).toBeVisible()
  const { bills, people } = platform.world
  const [{ billOrderId, memberId }] = bills.all()
  // The bill is cancelled on the server in its owner's name, and the page learns of it with the
  // reload.
  bills.cancel(billOrderId, people.byId(memberId))
  await page.reload()
  await expect(buy).toBeVisible()
})
