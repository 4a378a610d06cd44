/*
 * Follows a buyer from words, shops and categories to goods. Besides what the page shows, the
 * tests compare the searches that reached the platform, since their number and order tell whether
 * a tap asked once, again or not at all. The small helpers look only at the page on top, because
 * covered pages stay in the document. The world of the platform is changed directly where a case
 * needs a former search or an empty category, and before the page asks for it.
 */
import type { Page } from '@playwright/test'
import type { ProductSearch } from '../src/types/goods'
import type { PlatformServer } from '../server/app'
import { expect, test, top } from './app'

const member = '13800000001'
const url = '/packages/mall/search/search'
/**
 * The whole list is built anew from the log at each call, so a poll sees searches that arrive
 * later.
 */
const searches = ({ log }: PlatformServer) =>
  log.filter(({ path }) => path === '/mall/product/search').map(({ body }) => body as ProductSearch)
const shopSearches = ({ log }: PlatformServer) =>
  log.filter(({ path }) => path === '/mall/shops').map(({ query }) => query.keywords)
const box = (page: Page) => top(page).getByRole('search').getByRole('textbox')
const tab = (page: Page, name: string) => top(page).getByRole('tab', { name })
const button = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true })
const names = (page: Page) => top(page).locator('.goods-card:visible h3')

async function changeMode(page: Page, from: string, to: string) {
  // The click is forced, so it does not wait until nothing else covers the word.
  await top(page).getByRole('search').getByText(from).click({ force: true })
  await page.getByRole('button', { name: to, exact: true }).click()
}

test('goods are found by a word, in the wanted order, and only the newest search counts', async ({
  open,
  platform,
}) => {
  // An address can carry the words null and undefined as text; the search has to send a real null
  // for both.
  const page = await open(`${url}?keywords=草莓&region=null&position=undefined`)
  await expect(names(page).first()).toContainText('草莓')
  expect(searches(platform)[0]).toMatchObject({ keywords: '草莓', region: null, position: null, shopId: null })

  for (const name of ['销量', '价格', '价格', '价格', '综合推荐', '价格']) await tab(page, name).click()
  const orders = () => searches(platform).map(({ sortType }) => sortType)
  // The opening search and six taps make seven entries. A tap on the price after another order
  // starts with the lowest price, and further taps turn it round: up, down, up.
  const wanted = ['AUTO', 'SALE', 'PRICEUP', 'PRICEDOWN', 'PRICEUP', 'AUTO', 'PRICEUP']
  await expect.poll(orders).toEqual(wanted)

  await box(page).click()
  await expect(box(page)).toHaveValue('')
  await expect(top(page).getByText('热门搜索')).toBeVisible()
  // The search for tea is held back for 600 ms, so it is answered after the one for milk that
  // follows it.
  platform.faults.set('/mall/product/search', { delay: 600, times: 1 })
  await box(page).fill('茶')
  await box(page).press('Enter')
  await expect(box(page)).not.toBeFocused()
  await box(page).click()
  await box(page).fill('牛奶')
  await box(page).press('Enter')
  await expect(names(page).first()).toContainText('牛奶')
  // Without this wait the next check could pass simply because the late answer had not come yet.
  await page.waitForLoadState('networkidle')
  await expect(names(page).filter({ hasText: '茶' })).toHaveCount(0)
  // The last order chosen was by price; new words begin again with the recommended one.
  await expect(tab(page, '综合推荐')).toHaveAttribute('aria-selected', 'true')
})

test('former searches are repeated where they were made, and forgotten once the server agrees', async ({
  open,
  platform,
}) => {
  const { people, searches: kept, shops } = platform.world
  const { id } = people.byPhone(member)!
  const [shop] = shops.records
  // The word is noted as a search within a shop, so tapping it must bring back the kind and the
  // shop as well as the word.
  kept.note(id, 'mall', '苹果', 1, shop.id)
  const page = await open(url, member)
  await box(page).click()
  await button(page, '苹果').click()
  await expect(names(page).first()).toContainText('苹果')
  expect(searches(platform).at(-1)).toMatchObject({ keywords: '苹果', type: 1, shopId: shop.id })
  // The shop stays for the next words, as long as no other is set.
  await box(page).fill('茶')
  await box(page).press('Enter')
  await expect.poll(() => searches(platform).at(-1)).toMatchObject({ keywords: '茶', type: 1, shopId: shop.id })

  await changeMode(page, '店铺', '商品')
  await box(page).click()
  // The first attempt is refused, and the word has to stay in view until a second one succeeds.
  platform.faults.set('/mall/product/search/history/del', { refuse: '稍后再试', times: 1 })
  await button(page, '删除苹果').click()
  await expect(page.getByText('稍后再试')).toBeVisible()
  await expect(button(page, '苹果')).toBeVisible()
  await button(page, '删除苹果').click()
  await expect(button(page, '苹果')).toBeHidden()
  await button(page, '清空历史').click()
  await expect(top(page).getByText('历史搜索')).toBeHidden()
  expect(kept.of(id, 'mall')).toEqual([])
})

test('shops are suggested after a pause, but never over the results of a search', async ({ open, platform }) => {
  const { goods, shops } = platform.world
  const shop = shops.records.find(({ name }) => name === '湘江百货商城')!
  const page = await open(url)
  await page.clock.install()
  await changeMode(page, '商品', '店铺')
  await box(page).pressSequentially('湘江', { delay: 100 })
  // The pause is one second of the page's clock: at 999 ms nothing may be asked, and one more
  // millisecond sends the request.
  await page.clock.runFor(999)
  expect(shopSearches(platform)).toEqual([])
  await page.clock.runFor(1)
  const row = top(page).locator('.shop-summary', { hasText: shop.name })
  await expect(row).toBeVisible()
  expect(shopSearches(platform)).toEqual(['湘江'])

  // Submitted within the pause.
  await box(page).fill('茶')
  await box(page).press('Enter')
  // Twice the pause, so that a suggestion still waiting from the typing would have shown up in the
  // log.
  await page.clock.runFor(2000)
  await expect(names(page).first()).toBeVisible()
  expect(shopSearches(platform)).toEqual(['湘江'])

  await box(page).fill('百货')
  await button(page, '搜索').click()
  await row.click()
  await expect(names(page).first()).toBeVisible()
  expect(searches(platform).at(-1)).toMatchObject({ keywords: shop.name, type: 1, shopId: shop.id })
  // More than ten goods are on sale, so the ten counted below are not simply all there are:
  // scrolling to the last one must not ask for a second page.
  expect(goods.in(shop).filter(goods.isSaleable).length).toBeGreaterThan(10)
  await names(page).last().scrollIntoViewIfNeeded()
  await expect(names(page)).toHaveCount(10)
  expect(searches(platform).at(-1)!.pageNum).toBe(1)

  await box(page).click()
  await row.getByRole('button', { name: '进店' }).click()
  await expect(page).toHaveURL(new RegExp(`shop/shop\\?adminId=\\d+&shopId=${shop.id}$`))
})

test('the menu of categories and what they hold lead each other', async ({ open, platform }) => {
  const { categories } = platform.world.goods
  // Emptied before the page opens. The category must still have a heading to which the menu can
  // lead, though nothing stands under it.
  categories[1].children = []
  const page = await open('/packages/mall/categories/categories')
  const marked = (name: string) => expect(tab(page, name)).toHaveAttribute('aria-selected', 'true')
  const heading = (name: string) => top(page).getByRole('heading', { name, exact: true })
  const menu = top(page).locator('.menu')
  // Both places are measured in the window, so the difference is 0 when the heading stands level
  // with the top of the menu.
  const fromTop = async (name: string) => (await heading(name).boundingBox())!.y - (await menu.boundingBox())!.y
  await marked(categories[0].name)

  // The last category comes first because it has nothing after it, and its heading must reach the
  // top all the same.
  for (const { name } of [categories.at(-1)!, categories[1]]) {
    await tab(page, name).click()
    await expect.poll(async () => Math.abs(await fromTop(name))).toBeLessThan(20)
    await marked(name)
    await expect(tab(page, name)).toBeInViewport({ ratio: 1 })
  }
  await page.mouse.move(300, 500)
  // Stops 10 pixels short: a heading 900 pixels down is scrolled by 890, and its category must
  // already be marked.
  await page.mouse.wheel(0, (await fromTop(categories[9].name)) - 10)
  await marked(categories[9].name)

  const [group] = categories[9].children
  await button(page, group.name).click()
  await expect(names(page).first()).toBeVisible()
  // Compared as a whole list: moving through the menu has asked for no goods, and the group is
  // searched by its id without words.
  expect(searches(platform)).toEqual([{ pageNum: 1, pageSize: 10, category: group.id, region: null }])
})

test('a main category wears its colours, and its new goods are filled up to five', async ({ open, page, platform }) => {
  // A first page of three.
  await page.route('**/mall/product/search', async route => {
    const response = await route.fetch()
    const reply = await response.json()
    // Three goods of the first page cannot fill the five places, so the page has to ask for the
    // second.
    if (route.request().postDataJSON().pageNum === 1) reply.data.list.splice(3)
    await route.fulfill({ response, json: reply })
  })
  await open('/packages/mall/labelProduct/labelProduct?id=269&keywords=生鲜果蔬')
  const fresh = top(page).locator('.fresh').getByRole('button')
  await expect(fresh).toHaveCount(5)
  await expect(names(page).first()).toBeVisible()
  // New goods and the list below are counted together: a set smaller than the list would mean that
  // something is shown twice.
  const shown = [...(await fresh.locator('.ellipsis').allTextContents()), ...(await names(page).allTextContents())]
  expect(new Set(shown).size).toBe(shown.length)
  expect(searches(platform)[1]).toMatchObject({ pageNum: 2, pageSize: 12, keywords: '生鲜果蔬', sortType: 'AUTO' })

  const arrow = button(page, '返回').locator('i')
  await expect(arrow).toHaveCSS('color', 'rgb(255, 255, 255)')
  await page.mouse.move(200, 600)
  await page.mouse.wheel(0, 300)
  await expect(arrow).toHaveCSS('color', 'rgb(0, 0, 0)')
  await page.mouse.wheel(0, -300)
  await expect(arrow).toHaveCSS('color', 'rgb(255, 255, 255)')
  await top(page).getByText('商品搜索').click()
  await expect(page).toHaveURL(/search\/search$/)
})
