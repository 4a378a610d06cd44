/*
 * Follows goods from their page to the cart and the order as visitors, members, VIPs and promoters
 * see them. Most tests first shape the server's world in place, usually through `offer`, then open
 * the page and act on it. Faults delay or refuse single answers to bring about a certain order of
 * events, and the platform's log shows what was really sent. Changes to the world must come before
 * the request that is meant to see them. The last tests deal with going back, double taps and
 * answers that arrive after a page was left.
 */
import type { Locator, Page } from '@playwright/test'
import type { PlatformServer } from '../server/app'
import type { Goods } from '../server/world/goods'
import { expect, test, top, look } from './app'

const [member, vip, seller] = ['13800000001', '13800000002', '13800000003']

/** Goods in two SKUs at 100 and 200 yuan, of which there are 9 and 3. */
function offer({ world }: PlatformServer, fits: (goods: Goods) => boolean = () => true) {
  const { goods, shops } = world
  // Goods from a warehouse are left out, as are those of closed shops, so that nothing but the
  // test itself decides whether they can be bought. `fits` can narrow the choice further.
  const wanted = (one: Goods) => !one.warehouse && !shops.closed(one.shop) && one.skus.length > 1 && fits(one)
  const found = goods.forSale().find(wanted)!
  // Cuts the SKUs down to the first two. At least two exist, because `wanted` asks for more than
  // one.
  found.skus.splice(2)
  // Prices are in hundredths of a yuan: index 0 gets 10000, shown as ￥100, and index 1 gets 20000,
  // shown as ￥200. The objects belong to the server's world, so its answers change with them.
  found.skus.forEach((sku, index) => Object.assign(sku, { price: 10000 * (index + 1), stock: index ? 3 : 9 }))
  found.commissionRate = 10
  return found
}
/**
 * With an empty sellerId the goods are opened without a promoter. `as const` keeps the type of the
 * address a template literal instead of widening it to string.
 */
const detail = ({ id }: Goods, sellerId = '') =>
  `/packages/mall/goodsDetail/goodsDetail?id=${id}&sellerId=${sellerId}` as const
const sent = ({ log }: PlatformServer, path: string) => log.filter(call => call.path === path)
const price = (page: Page) => top(page).locator('.price-block')
/**
 * Searched for in the whole page, unlike the price and the buttons, which are looked up within the
 * page on top.
 */
const selector = (page: Page) => page.locator('.sku-selector')
/**
 * The exact name keeps 购买 from also matching 立即购买.
 */
const button = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true })
/**
 * Finds the button of a SKU by the value of its first attribute, with which the button's name has
 * to begin.
 */
const choose = (page: Page, { skus }: Goods, index: number) =>
  selector(page)
    .getByRole('button', { name: new RegExp(`^${skus[index].data[0].value}`) })
    .click()

// Each row lists texts that the price block must show and a pattern that must not occur in it. At
// ￥100 a VIP pays 5 percent less, ￥95. The commission of 10 percent is 10 yuan, of which 0.5 goes
// to the customer as a discount, so the customer pays ￥99.5 and the promoter earns 9.5.
for (const { who, phone, promoted, shown, hidden } of [
  { who: 'a visitor', phone: undefined, shown: ['￥100'], hidden: /会员|推广/ },
  { who: 'a member', phone: member, shown: ['￥100', '开通会员，立省￥5'], hidden: /会员价|省 / },
  { who: 'a VIP', phone: vip, shown: ['￥95', '会员价', '9.5折', '省 5 元'], hidden: /开通会员/ },
  { who: 'a promoter', phone: seller, shown: ['￥100', '赚 9.5 元'], hidden: /省 / },
  {
    who: "a promoter's customer",
    phone: member,
    promoted: true,
    shown: ['￥99.5', '推广价', '省 0.5 元'],
    hidden: /赚/,
  },
])
  test(`${who} sees the own price`, async ({ open, platform }) => {
    const { people, coupons } = platform.world
    const promoter = people.byPhone(seller)!
    const discount = coupons.issued.find(({ memberId, role }) => memberId === promoter.id && role === 'seller')!
    // The discount is set for all goods, so it applies whichever goods `offer` has found.
    Object.assign(discount, { discount: 0.5, scope: { product: 'All' } })
    const page = await open(detail(offer(platform), promoted ? String(promoter.roleIds.sellerId) : ''), phone)
    for (const text of shown) await expect(price(page)).toContainText(text)
    // Comes after the expected texts, since a price block that is still empty would pass this
    // check at once.
    await expect(price(page)).not.toContainText(hidden)
    await expect(top(page).getByText('推广本商品，可赚取收益：9.5元')).toHaveCount(phone === seller ? 1 : 0)
  })

test('the price is that of the chosen SKU, whatever comes late or not at all', async ({ open, platform }) => {
  const goods = offer(platform)
  // Holds back the first price answer, that for the SKU chosen at the start, until another one has
  // been chosen.
  platform.faults.set('/mall/product/user/price', { delay: 700, times: 1 })
  const page = await open(detail(goods), vip)
  const late = page.waitForResponse(reply => reply.url().includes(`skuId=${goods.skus[0].id}`))
  await top(page).getByText('选择').click()
  // From here on the statistics are refused as well, which must not keep the price from changing.
  platform.faults.set(`/mall/product/detail/${goods.id}/statistic`, { refuse: '暂无数据' })
  await choose(page, goods, 1)
  // The second SKU costs 200 yuan, less 5 percent for a VIP.
  await expect(price(page)).toContainText('￥190')
  // Now the answer for the first SKU arrives, after that for the second. If it were taken over,
  // ￥95 would replace ￥190.
  await late
  await expect(selector(page).locator('.price')).toHaveText('￥190')
  await expect(price(page)).toContainText('￥190')
})

test('goods go into the cart and to the order, and a refused choice stays open', async ({ open, platform }) => {
  const goods = offer(platform)
  const page = await open(detail(goods), member)
  await button(page, '加入购物车').click()
  // 5 is within the 9 of the first SKU, but not within the 3 of the second, so changing the SKU
  // must lower the quantity to 3.
  await selector(page).getByRole('spinbutton').fill('5')
  await choose(page, goods, 1)
  await expect(selector(page).getByRole('spinbutton')).toHaveValue('3')

  const add = selector(page).getByRole('button', { name: '加入购物车' })
  platform.faults.set('/mall/cart/add', { refuse: '稍后再试', times: 1 })
  await add.click()
  await expect(page.getByText('稍后再试')).toBeVisible()
  await expect(add).toBeVisible()
  await add.click()
  await expect(add).toBeHidden()
  const line = { productId: goods.id, skuId: goods.skus[1].id, quantity: 3, sellerId: '' }
  // The refused request and the repeated one carry the same line, which shows that the refusal did
  // not change the choice.
  expect(sent(platform, '/mall/cart/add').map(({ body }) => body)).toEqual([line, line])
  const { carts, people } = platform.world
  // Reads the cart anew on each call, as it changes in the course of the test.
  const own = () => carts.of(people.byPhone(member)!.id)
  await expect(top(page).locator('.submit-bar .van-badge')).toHaveText(String(own().length))

  await button(page, '购买').click()
  await look(page)
  await selector(page).getByRole('button', { name: '立即购买' }).click()
  await page.waitForURL(/orderConfirm/)
  // Bought at once, it is a line of its own beside what lies in the cart.
  const [ordered] = carts.pick(people.byPhone(member)!.id, [Number(page.url().split('ids=')[1])])
  // The quantities alone would also fit a single line serving both purposes, so the next check
  // makes sure that they are two different objects.
  expect([ordered.quantity, own()[0].quantity]).toEqual([3, 3])
  expect(ordered).not.toBe(own()[0])
})

test('a size that has been dropped meanwhile is refused, and the choice shows what there is now', async ({
  open,
  platform,
}) => {
  const goods = offer(platform)
  const page = await open(detail(goods), member)
  await button(page, '加入购物车').click()
  const add = selector(page).getByRole('button', { name: '加入购物车' })
  await look(page)
  // The first SKU is the one chosen when the sheet opens. It vanishes from the server while the
  // page still shows it, and the other one changes its price.
  const [gone, dearer] = goods.skus
  goods.skus = goods.skus.filter(sku => sku !== gone)
  dearer.price = 23400
  await add.click()
  await expect(page.getByText('商品规格不存在')).toBeVisible()
  // After the refusal the sheet has loaded the goods again and moved to the remaining SKU, at
  // 23400 or ￥234.
  await expect(selector(page).locator('.price')).toHaveText('￥234')
  // Clicked again without choosing anything, so the request must already carry the SKU that is
  // left.
  await add.click()
  await expect(add).toBeHidden()
  expect(sent(platform, '/mall/cart/add').at(-1)!.body.skuId).toBe(dearer.id)
})

test('a closed shop says why it does not sell', async ({ open, platform }) => {
  const goods = offer(platform)
  // Set before the page opens, so that the page learns of it with its first answers.
  goods.shop.closedReason = '店铺盘点中'
  const page = await open(detail(goods), member)
  const reason = page.getByText('店铺盘点中')
  // Serves both the goods page and the reviews, as both open the same sheet from their cart
  // button.
  const buy = async () => {
    await button(page, '加入购物车').click()
    await selector(page).getByRole('button', { name: '立即购买' }).click()
    await expect(reason).toBeVisible()
  }
  // The button only looks disabled. It still takes the click, in order to give the reason.
  await expect(button(page, '购买')).toHaveClass(/dim/)
  await button(page, '购买').click()
  await expect(reason).toBeVisible()
  // The message has to go first, or the check inside `buy` would be met by the old one.
  await expect(reason).toBeHidden()
  await buy()
  expect(sent(platform, '/mall/cart/add')).toHaveLength(0)

  // Bought from among the reviews, the goods wait in the cart until the shop opens again.
  await page.goto(`/#/packages/mall/goodsComment/goodsComment?productId=${goods.id}`)
  await expect(reason).toBeHidden()
  await buy()
  // The same steps that sent nothing from the goods page do put the goods into the cart from here.
  expect(sent(platform, '/mall/cart/add')).toHaveLength(1)
})

test('a visitor can choose, and is asked to log in for the cart', async ({ open, platform }) => {
  const page = await open(detail(offer(platform)))
  // Buying asks for the login at once, whereas the cart button lets a visitor choose first and
  // asks upon confirming. The sheet must then not stay open over the login page.
  await button(page, '购买').click()
  await expect(page.getByText('请先登录')).toBeVisible()
  await expect(top(page).getByText('欢迎登录')).toBeVisible()
  await top(page).getByRole('button', { name: '返回' }).click()
  await button(page, '加入购物车').click()
  await selector(page).getByRole('button', { name: '加入购物车' }).click()
  await expect(top(page).getByText('欢迎登录')).toBeVisible()
  await expect(selector(page)).toBeHidden()
})

test('an address changes the stock of the goods for which it was chosen', async ({ open, platform }) => {
  // These goods come from a warehouse, where the address decides whether they are in stock.
  const [first, second] = platform.world.goods.forSale().filter(({ warehouse }) => warehouse)
  const page = await open(detail(first), member)
  await expect(top(page).getByText('八一路228号')).toBeVisible()
  // Changing the hash moves on within the app without loading it anew, so the page of the first
  // goods remains to go back to.
  await page.evaluate(url => (location.hash = url), detail(second))
  await expect(top(page).getByRole('heading', { name: second.name })).toBeVisible()

  await top(page).getByText('八一路228号').click()
  await top(page).getByText('麓山南路18号').click()
  await expect(top(page).getByText('当前地区, 商品无货')).toBeVisible()
  // Out of stock, neither button may open the sheet.
  await button(page, '无货').click()
  await button(page, '加入购物车').click()
  await expect(selector(page)).toBeHidden()

  // The other address was chosen for the second goods, so the first must still show the old
  // address and be for sale.
  await button(page, '返回').click()
  await expect(top(page).getByText('八一路228号')).toBeVisible()
  await expect(button(page, '购买')).toBeVisible()
})

test('the page stands still while its parts arrive, and its tabs lead to them', async ({ open, platform, page }) => {
  const [goods] = platform.world.goods.sorted(platform.world.goods.forSale(), 'SALE')
  const parts = ['user/price', 'shop/issaleable', 'comments', 'comment/statistic', `detail/${goods.id}/statistic`]
  // The delays rise in steps of 150 ms, from 150 to 750, so that the parts arrive one after
  // another and each has its own chance to push the others about.
  parts.forEach((part, index) => platform.faults.set(`/mall/product/${part}`, { delay: 150 * (index + 1) }))
  platform.faults.set('/mall/user/shop/info', { delay: 500 })
  platform.faults.set('/mall/service/product/available/coupon', { delay: 600 })
  // Must be set up before the page opens, to catch shifts from the very beginning. The sum is kept
  // in window.name, which holds nothing but strings, hence the conversion both ways.
  await page.addInitScript(() => {
    const add = (entry: any) => (window.name = String(Number(window.name) + entry.value))
    new PerformanceObserver(list => list.getEntries().forEach(add)).observe({ type: 'layout-shift', buffered: true })
  })
  await open(detail(goods), member)
  const tab = (name: string) => top(page).getByRole('tab', { name })
  const reviews = top(page).getByText(/^商品评价\(\d\d\)$/)
  // Waits for parts that come late, so that the sum read below includes their arrival.
  await expect(top(page).getByText('领券')).toBeVisible()
  await expect(reviews).toHaveCount(1)
  // One row that comes late and pushes the others down makes more.
  expect(Number(await page.evaluate(() => window.name))).toBeLessThan(0.005)

  await top(page)
    .locator('.scroller')
    .evaluate(box => box.scrollTo(0, 300))
  await tab('评价').click()
  await expect(reviews).toBeInViewport()
  await expect(tab('评价')).toHaveAttribute('aria-selected', 'true')
  await tab('详情').click()
  await expect(top(page).getByText('商品详情')).toBeInViewport()
  await expect(tab('详情')).toHaveAttribute('aria-selected', 'true')
  await tab('基本信息').click()
  // The first tab leads back to the top, where the row of tabs is hidden.
  await expect(tab('基本信息')).toBeHidden()
})

test('reviews come by kind and page by page', async ({ open, platform }) => {
  const [goods] = platform.world.goods.sorted(platform.world.goods.forSale(), 'SALE')
  const rows = platform.world.reviews.of(goods.id)
  const page = await open(`/packages/mall/goodsComment/goodsComment?productId=${goods.id}`)
  const shown = top(page).locator('.comment-cpn')
  await expect(top(page).getByText(/^质量很好\(\d+\)$/)).toBeVisible()
  await expect(shown).toHaveCount(10)
  await shown.last().scrollIntoViewIfNeeded()
  await expect(shown).toHaveCount(20)
  // Index 15 is the sixth row of the second page. It must match the server's sixteenth review,
  // which fails if paging repeats or skips rows.
  await expect(shown.nth(15)).toContainText(JSON.parse(rows[15].attr)[0].value)

  await top(page).getByRole('tab', { name: '差评' }).click()
  const bad = rows.filter(({ score }) => score <= 2)
  // A page holds 10 rows, so 14 bad reviews would show 10 at first, and 4 would show 4.
  await expect(shown).toHaveCount(Math.min(bad.length, 10))
  await expect(shown.first()).toContainText(bad[0].content)
})

test('going back closes what lies over the page before it leaves the page', async ({ open, platform }) => {
  // Another page is opened first, so that going back once too often would be noticed.
  const page = await open('/packages/mall/search/search', member)
  await page.goto(`/#${detail(offer(platform))}`)
  const album = top(page).getByRole('img').first()
  const pictures = page.locator('.van-image-preview')
  await top(page).getByText('选择').click()
  await expect(selector(page)).toBeVisible()
  // The first step back may close only the sheet; the goods page stays. The same holds for the
  // pictures below.
  await page.goBack()
  await expect(selector(page)).toBeHidden()
  await album.click()
  await expect(pictures).toBeVisible()
  await page.goBack()
  await expect(pictures).toBeHidden()
  await expect(button(page, '购买')).toBeVisible()
  // The browser still knows the way when the app has forgotten it.
  await page.reload()
  // After the reload the button has to rely on the browser's history to reach the search page.
  await button(page, '返回').click()
  await expect(top(page).getByPlaceholder('搜索商品')).toBeVisible()
})

test('a double tap is one tap, whatever has come to lie under the finger', async ({ open, platform }) => {
  const page = await open('/packages/mall/search/search', member)
  await page.goto(`/#${detail(offer(platform))}`)
  // However slow the machine, the second tap follows at once.
  await page.clock.setFixedTime(Date.now())
  // Taps the first element, then sends a click for the same spot straight to the second.
  // dispatchEvent skips Playwright's waiting, so the second click lands even while its target is
  // still sliding in.
  const twice = async (first: Locator, second: Locator) => {
    // It may still slide in.
    await first.click({ trial: true })
    // Measured after the trial click, which waits until the element stands still. The second click
    // repeats the position on the page: a box at 200, 600 gives 205, 605.
    const { x, y } = (await first.boundingBox())!
    await first.click({ position: { x: 5, y: 5 } })
    await second.dispatchEvent('click', { clientX: x + 5, clientY: y + 5 })
  }
  await twice(button(page, '购买'), selector(page).getByRole('button', { name: '立即购买' }))
  await look(page)
  // Had the second tap counted, it would have bought the goods at once and shown up here.
  expect(sent(platform, '/mall/cart/add')).toEqual([])
  await page.goBack()
  await look(page)
  await page.evaluate(() => (location.hash = '/packages/mall/cart/cart'))
  await expect(top(page).getByText('全选')).toBeVisible()
  // Two taps on the back button must go back one step, from the cart to the goods and not on to
  // the search page.
  await twice(button(page, '返回'), button(page, '返回'))
  await look(page)
  await expect(button(page, '购买')).toBeVisible()
})

test('whatever a page still asks after it was left fails in silence', async ({ open, platform }) => {
  const page = await open('/packages/mall/search/search', member)
  await expect(top(page).getByPlaceholder('搜索商品')).toBeVisible()
  platform.faults.set('/mall/product/detail', { delay: 1500 })
  platform.faults.set('/mall/product/shop/issaleable', { delay: 1500, refuse: '店铺状态未知' })
  // Prepared before the page is opened: as soon as it asks for its goods, the browser goes back.
  // With delays of 1500 ms the answers then come after the page was left.
  const left = page.waitForRequest('**/mall/product/detail/*').then(() => page.goBack())
  const refused = page.waitForResponse('**/mall/product/shop/issaleable*')
  await page.goto(`/#${detail(offer(platform))}`)
  await left
  await refused
  await look(page)
  // isVisible looks once without waiting, so it is asked after the refusal has arrived.
  expect(await page.getByText('店铺状态未知').isVisible()).toBe(false)
})

test('a sheet over the page with which the browser came closes before the app is left', async ({ open, platform }) => {
  const page = await open(detail(offer(platform)), member)
  // Done twice, because a history entry left over by the first sheet would disturb the second or
  // the way out.
  for (let time = 0; time < 2; time++) {
    await top(page).getByText('选择', { exact: true }).click()
    await expect(selector(page)).toBeVisible()
    await page.goBack()
    await expect(selector(page)).toBeHidden()
  }
  await expect(button(page, '购买')).toBeVisible()
  await page.goBack()
  // The tab began at about:blank. Reaching it in one step shows that the closed sheets left no
  // entries behind.
  await expect(page).toHaveURL('about:blank')
})
