/** What of a page a server in trouble did not give is all there after one tap on "重新加载". */
import type { Page } from '@playwright/test'
import type { PagePath } from '../src/core/pages'
import { expect, test, top } from './app'
import { field } from './fields'
import { addressOf, tour } from './tour'

/**
 * The keys go into the test titles. Each path must also be a stop of the tour, since the address
 * and the account to open it with are looked up there.
 */
const kinds: Record<string, PagePath> = {
  tab: 'pages/service/service',
  record: 'packages/me/orderDetail/orderDetail',
  'list with tabs': 'packages/service/acceptance/acceptance',
  desk: 'packages/me/productOrder/productOrder',
  form: 'packages/service/addDiscount/addDiscount',
}

test.use({ permissions: ['geolocation'], geolocation: { latitude: 28.1941, longitude: 112.9826 } })

for (const [kind, path] of Object.entries(kinds))
  test(`a ${kind} whose calls all failed once`, async ({ open, openBeside, page, platform, baseURL }) => {
    const stop = Object.values(tour)
      .flat()
      .find(([other]) => other === path)!
    const url = addressOf(stop, platform.world, baseURL!)
    // Another who has it open sees all of it.
    const whole = await openBeside(url, stop[1]!)
    await open(url, stop[1])
    // The failure sits in the body: the HTTP status stays 200 while the code says 503. Reads alone
    // are answered this way, other methods go on to the server.
    await page.route('**/mall/**', route =>
      route.request().method() === 'GET'
        ? route.fulfill({ json: { code: 503, message: '服务器繁忙' } })
        : route.fallback(),
    )
    // Lists that stay on the phone would be there all the same.
    await page.evaluate(() => localStorage.removeItem('serviceList'))
    await page.reload()
    const again = top(page).getByText('重新加载').first()
    await expect(again).toBeVisible()
    // All failing calls must be over before the route is removed. One that came later would
    // succeed by itself, and the page would not owe its content to the tap.
    await page.waitForLoadState('networkidle')
    await page.unrouteAll()
    await again.click()
    // Which column a card falls into depends on when it came.
    const text = async (seen: Page) => (await top(seen).innerText()).split(/\s+/).sort().join('\n')
    // Both texts are compared as sorted words, so "b a" equals "a b": what is missing or doubled
    // shows, a different order does not.
    await expect.poll(async () => (await text(page)) === (await text(whole)), { timeout: 20_000 }).toBe(true)
  })

test('an empty wheel asks for all that the form offers', async ({ open, platform }) => {
  platform.faults.set('/mall/live/', { refuse: '服务器繁忙' })
  const page = await open('/packages/me/addLiveBroadcast/addLiveBroadcast?role=seller', '13800000003')
  await page.waitForLoadState('networkidle')
  // The refusal was set without times, so it lasts until here. The options can arrive only by a
  // new request.
  platform.faults.clear()
  await field(page, '账号主题').getByText('请选择账号主题').click()
  await expect(page.locator('.van-picker:visible .van-picker-column__item').first()).toBeVisible()
  // Tapping one field must fetch the options of the other as well, and the first of those is then
  // chosen.
  await expect(field(page, '直播平台').getByRole('radio').first()).toBeChecked()
})

test('what is gone says so, and offers no second try', async ({ open, page }) => {
  const pages = {
    文章不存在: '/packages/service/contentDetail/contentDetail?articleId=1',
    服务不存在: '/packages/service/workerProductDetail/workerProductDetail?serviceId=1',
    用户不存在: '/packages/me/homePage/homePage?userId=1&userType=2',
  } as const
  for (const [words, url] of Object.entries(pages)) {
    await open(url)
    await page.reload()
    await expect(top(page).getByText(words)).toBeVisible()
    // Asked after the words are visible, because a page that is still empty would pass this too.
    await expect(top(page).getByText('重新加载')).toHaveCount(0)
  }
})
