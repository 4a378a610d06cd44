/*
 * Takes guests of a dish shop from the menu through the till to the pay page, on a phone-sized
 * screen, and checks the sums they read on the way. Small helpers find a button, a dish row or the
 * sum in the bottom bar, and chooseDinner and settleDinner bring a test to a known cart worth 65.
 * Several tests then change prices, stock, coupons or answers on the platform while the page is
 * open, and look at what the guest reads next. The moment of such a change matters: it has to fall
 * between the two taps it is meant to come between.
 */
import type { Page } from '@playwright/test'
import { expect, logIn, look, test, top } from './app'
import { upload } from './fields'

const [guest, merchant] = ['13800000001', '13800000007']
const shopPage = '/packages/localService/localShop/localShop'
test.use({
  viewport: { width: 390, height: 844 },
  isMobile: true,
  hasTouch: true,
  permissions: ['geolocation'],
  geolocation: { latitude: 28.1941, longitude: 112.9826 },
})

/**
 * Without exact, a name matches as a substring, so '支付' would also find a longer label containing
 * it.
 */
const button = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true })
/**
 * The inner heading is built from page and not from top(page), because Playwright searches for it
 * within each row.
 */
const dish = (page: Page, name: string) =>
  top(page)
    .locator('.dish-row')
    .filter({ has: page.getByRole('heading', { name, exact: true }) })
const sum = (page: Page) => top(page).locator('.bottom-bar .price-text')

/** Two large rice dishes and a soup. */
async function chooseDinner(page: Page) {
  await dish(page, '双拼饭').getByRole('button', { name: '选规格' }).click()
  const sheet = page.locator('.sku-selector')
  await sheet.getByRole('button', { name: /^大份/ }).click()
  // The sheet starts at one portion, so a single tap makes it two.
  await sheet.getByRole('button', { name: '增加' }).click()
  await sheet.getByRole('button', { name: '加入购物车' }).click()
  await expect(sheet).toBeHidden()
  await dish(page, '番茄蛋花汤').getByRole('button', { name: '加入' }).click()
  // Two portions at 28 and a soup at 9 make 2 × 28 + 9 = 65. Waiting for the sum also ensures that
  // both dishes are in the cart before a test goes on.
  await expect(sum(page)).toHaveText('￥65')
}
async function settleDinner(page: Page) {
  await chooseDinner(page)
  await button(page, '去结算').click()
}

test('a guest puts his dinner together, pays what he has reckoned, and gets it from the shop', async ({
  open,
  openBeside,
  platform,
}) => {
  test.slow()
  // Who has a shop need not have named himself.
  platform.world.people.byPhone(merchant)!.nickname = '用户3333'
  const page = await open(shopPage, guest)
  await chooseDinner(page)
  // One more may be of another size: the sheet goes on from what lies in the cart, and what it says holds.
  await dish(page, '双拼饭').getByRole('button', { name: '增加' }).click()
  const sheet = page.locator('.sku-selector')
  await expect(sheet.getByLabel('数量')).toHaveValue('3')
  await look(page)
  await sheet.getByRole('button', { name: '减少' }).click()
  // The number on the sheet replaces the one in the cart, so 2 stays 2 and the sum stays 65. Were
  // it added, the cart would hold 4 and read 4 × 28 + 9 = 121.
  await sheet.getByRole('button', { name: '加入购物车' }).click()
  await expect(sum(page)).toHaveText('￥65')
  await top(page).getByRole('tab', { name: '评价' }).click()
  await expect(top(page).getByText('粉单独装的')).toBeVisible()
  await top(page).getByRole('tab', { name: '点菜' }).click()
  await expect(dish(page, '双拼饭').getByLabel('数量')).toHaveValue('2')

  // The badge counts portions, not dishes: 2 + 1 = 3.
  await expect(button(page, '已选商品').locator('.van-badge')).toHaveText('3')
  await button(page, '已选商品').click()
  await look(page)
  // Unticking takes the soup out of the sum, 65 - 9 = 56, but not out of the cart, as the menu
  // shows after the payment.
  await page.getByRole('checkbox', { name: '番茄蛋花汤' }).click()
  await expect(sum(page)).toHaveText('￥56')
  await button(page, '去结算').click()
  await expect(top(page).getByRole('heading', { name: '巷口小馆' })).toBeVisible()

  const office = platform.world.people.byPhone(guest)!.addresses[1]
  await top(page).locator('.address').click()
  // The name matches more than one element here, so the second is tapped, and the phone number
  // then proves which address was taken.
  await top(page).getByText(office.name).nth(1).click()
  await expect(top(page).locator('.address')).toContainText(office.phone)
  await top(page).getByPlaceholder('请备注').fill('少放辣')
  await top(page).getByText('可用优惠券').click()
  const coupons = page.locator('.couponuser-cpn')
  await expect(coupons.getByText(/已选[1-9]张/)).toBeVisible()
  await coupons.getByRole('button', { name: '使用' }).click()
  await expect(coupons).toBeHidden()
  // Dropping the non-digits would drop a decimal point too, so this reading holds for savings in
  // whole yuan.
  const saved = Number((await top(page).locator('.saving').textContent())!.replace(/\D/g, ''))
  expect(saved).toBeGreaterThan(0)
  // The 2.9 is what delivery adds. With 5 saved, 56 - 5 + 2.9 gives 53.9; toFixed also cuts off
  // the noise of binary fractions.
  const due = (56 - saved + 2.9).toFixed(1)
  await expect(sum(page)).toHaveText(`￥${due}`)
  await page.mouse.wheel(0, 2000)
  await button(page, '支付').click()
  await expect(page.frameLocator('iframe').getByText(due).first()).toBeVisible()
  await page.frameLocator('iframe').getByRole('button', { name: '立即支付' }).click()
  // The soup is still there.
  await expect(sum(page)).toHaveText('￥0')
  await expect(dish(page, '番茄蛋花汤').getByLabel('数量')).toHaveValue('1')

  const shop = await openBeside('/packages/me/serverOrder/serverOrder?role=merchant', merchant)
  await top(shop).locator('.person-row').first().click()
  await expect(top(shop).getByText('双拼饭：少放辣')).toBeVisible()
  for (const step of ['服务登记', '服务完成']) {
    await button(shop, step).click()
    await upload(shop, () => button(shop, '添加').click())
    // The delete button shows that the picture has arrived; confirming earlier could send the step
    // without it.
    await expect(top(shop).getByRole('button', { name: /^删除/ })).toBeVisible()
    await button(shop, '确定').click()
  }
  await expect(top(shop).getByRole('heading', { name: '待验收' })).toBeVisible()

  const { orderId } = platform.world.serviceOrders.all()[0]
  // Changing the hash moves the running app to the order without reloading it.
  await page.evaluate(
    url => (location.hash = url),
    `/packages/service/userOrderDispathDetail/userOrderDispathDetail?orderId=${orderId}`,
  )
  await button(page, '确认完成').click()
  await page.locator('.van-dialog').getByRole('button', { name: '确认' }).click()
  await button(page, '去写评价').click()
  await top(page).getByPlaceholder('请输入评价').fill('真的少放辣了')
  await top(page).getByRole('radio').last().click()
  await button(page, '发布').click()
  await expect(top(page).getByRole('button', { name: '追加评价' })).toBeVisible()

  // A third person opens the shop, so the review must have reached the server and not just its
  // writer's page.
  const next = await openBeside(shopPage, '13800000002')
  await top(next).getByRole('tab', { name: '评价' }).click()
  await expect(top(next).getByText('真的少放辣了')).toBeVisible()
})

test('a dish is found by its name from the shop, and opens on the menu, whose cart is the same', async ({ open }) => {
  const page = await open(shopPage, guest)
  await dish(page, '番茄蛋花汤').getByRole('button', { name: '加入' }).click()
  await button(page, '搜索').click()
  await top(page).getByPlaceholder('找服务').fill('双拼饭')
  await look(page)
  await button(page, '搜索').click()
  await look(page)
  await top(page).locator('.service-row').filter({ hasText: '巷口小馆' }).click()
  // The dish has to be scrolled into view, not merely present in the list.
  await expect(dish(page, '双拼饭')).toBeInViewport()
  await expect(sum(page)).toHaveText('￥9')
})

test('a visitor orders where the record of the shop never arrives, and finds his cart after the login', async ({
  open,
  page,
  platform,
}) => {
  // A handler that neither answers nor aborts leaves the request pending for good, which is a
  // harder case than an error the page could react to.
  await page.route('**/mall/user/shop/info*', () => {})
  await open(shopPage)
  await expect(top(page).getByRole('heading', { name: '巷口小馆' })).toBeVisible()
  await chooseDinner(page)
  await top(page).getByRole('tab', { name: '评价' }).click()
  await expect(top(page).getByText('粉单独装的')).toBeVisible()
  await button(page, '去结算').click()
  await logIn(page, guest)
  // The cart was filled before anyone was logged in and has to pass to the guest whole.
  await expect(sum(page)).toHaveText('￥65')

  // Meanwhile the soup has become dearer: he reads so before he pays.
  await button(page, '去结算').click()
  await expect(sum(page)).toHaveText('￥67.9')
  const soup = platform.world.services.all().find(({ serviceName }) => serviceName === '番茄蛋花汤')!
  // The price rises from 9 to 10 on the server while the till still shows the old sum, so the next
  // payment is refused.
  soup.skus[0].price = 10
  await top(page).getByPlaceholder('请备注').first().fill('花生过敏')
  await look(page)
  await button(page, '支付').click()
  await expect(page.getByText('价格有变化，请返回店铺重新结算')).toBeVisible()
  await button(page, '返回').click()
  // Back on the menu the new price counts: 56 + 10 = 66.
  await expect(sum(page)).toHaveText('￥66')
  await button(page, '去结算').click()
  await expect(top(page).getByPlaceholder('请备注').first()).toHaveValue('花生过敏')
  await look(page)
  await top(page).getByRole('tab', { name: '自取' }).click()
  await button(page, '支付').click()
  // Picking up adds 2 to the 66 of the dishes, where delivery added 2.9.
  await expect(page.frameLocator('iframe').getByText('68.00')).toBeVisible()
})

test('a visitor on the same menu finds nothing of who has to log in again, and leaves him his cart', async ({
  open,
  platform,
}) => {
  const page = await open(shopPage, guest)
  await dish(page, '番茄蛋花汤').getByRole('button', { name: '加入' }).click()
  // Calls under this path now count as coming from an expired login, so opening the addresses ends
  // at the login page.
  platform.faults.set('/mall/', { expire: true })
  await page.evaluate(() => void (location.hash = '/packages/me/address/address'))
  await expect(top(page).getByText('欢迎登录')).toBeVisible()
  platform.faults.clear()
  // The same menu is opened again with nobody logged in; the guest's soup must not show up in this
  // cart.
  await page.evaluate(url => void (location.hash = url), shopPage)
  await expect(sum(page)).toHaveText('￥0')
  // Going back passes the login and the address page and ends at the menu the guest had opened
  // first, where his 9 is still read.
  for (let pages = 0; pages < 3; pages++) await page.goBack()
  await expect(sum(page)).toHaveText('￥9')
  await look(page)
  await button(page, '去结算').click()
  await logIn(page, guest)

  // What he notes at the till is kept in the cart of his menu.
  await button(page, '去结算').click()
  await top(page).getByPlaceholder('请备注').fill('少放盐')
  await button(page, '返回').click()
  await look(page)
  await button(page, '去结算').click()
  await expect(top(page).getByPlaceholder('请备注')).toHaveValue('少放盐')
})

test('a guest whose address lies in another city reads at once that nothing is brought there', async ({
  open,
  platform,
}) => {
  const { people } = platform.world
  // Each address is moved, so it does not matter which one the till picks by itself.
  for (const address of people.byPhone(guest)!.addresses)
    Object.assign(address, { region: '110105', regionCh: '北京市,北京市,朝阳区' })
  const page = await open(shopPage, guest)
  await settleDinner(page)
  await expect(top(page).getByText('店铺只在本市配送')).toBeVisible()
  await top(page).getByRole('tab', { name: '自取' }).click()
  await expect(top(page).getByText('分钟后可取')).toBeVisible()
})

test('who goes back to the menu while his order is on its way has ordered it, and once', async ({ open, platform }) => {
  const page = await open(shopPage, guest)
  await settleDinner(page)
  await expect(sum(page)).toHaveText('￥67.9')
  await look(page)
  // Holding the answer back for 1.5 seconds leaves time to go back while the order is under way.
  platform.faults.set('/mall/service/generate/order', { delay: 1500, times: 1 })
  await button(page, '支付').click()
  await page.goBack()
  await expect(page.getByText('订单已提交，请在“我的”中支付')).toBeVisible()
  // The ordered dishes have left the cart, so they cannot be ordered a second time from it.
  await expect(sum(page)).toHaveText('￥0')
})

test('who pays while a dish is selling out reads which one, and finds the rest in his cart', async ({
  open,
  platform,
}) => {
  const { services, people } = platform.world
  const page = await open(shopPage, guest)
  await settleDinner(page)
  await look(page)
  await button(page, '支付').click()
  const pay = page.frameLocator('iframe').getByRole('button', { name: '立即支付' })
  // The pay page must be open before the soup goes off sale, or the order would be refused at the
  // till instead of cancelled at payment.
  await expect(pay).toBeVisible()
  const soup = services.all().find(({ serviceName }) => serviceName === '番茄蛋花汤')!
  services.putOnSale(people.byPhone(merchant)!, soup.id, false)
  await pay.click()
  await expect(top(page).getByRole('heading', { name: '番茄蛋花汤已售完，订单已取消' })).toBeVisible()
  await button(page, '返回').click()
  // The rice comes back to the cart, and the soup no longer counts: 65 - 9 = 56.
  await expect(sum(page)).toHaveText('￥56')
  await expect(dish(page, '番茄蛋花汤').getByText('已售完')).toBeVisible()
})

test('a coupon that was spent elsewhere falls away at the till, and the next tap pays what is read then', async ({
  open,
  platform,
}) => {
  const { people, coupons } = platform.world
  const page = await open(shopPage, guest)
  await settleDinner(page)
  await top(page).getByText('可用优惠券').click()
  const sheet = page.locator('.couponuser-cpn')
  await expect(sheet.getByText(/已选[1-9]张/)).toBeVisible()
  await sheet.getByRole('button', { name: '使用' }).click()
  await expect(sheet).toBeHidden()
  await expect(sum(page)).not.toHaveText('￥67.9')
  // The coupons are spent on the server alone; the till still shows the lower sum until the next
  // tap.
  coupons.wallet(people.byPhone(guest)!).forEach(held => (held.used = true))
  await button(page, '支付').click()
  // That tap pays nothing: it drops the coupon and brings the sum back to 65 + 2.9 = 67.9, which a
  // second tap accepts.
  await expect(top(page).locator('.coupon-field')).toContainText('无')
  await expect(sum(page)).toHaveText('￥67.9')
  await look(page)
  await button(page, '支付').click()
  await expect(page.frameLocator('iframe').getByText('67.9').first()).toBeVisible()
})
