/*
 * Checks the mall's promotion lists, pavilions and shops by comparing what the page shows with the
 * world the server works on. Expected goods are taken from platform.world, platform.log tells
 * which requests were made, and platform.faults refuses or delays a single answer. One table of
 * promos feeds a shared test that scrolls, buys and opens goods; the other tests cover what is
 * special to one kind of page. Changes to the world are made before the page opens, so that its
 * first requests already see them.
 */
import type { Locator, Page } from '@playwright/test'
import type { PageUrl } from '../src/core/pages'
import type { PlatformServer } from '../server/app'
import { bestShops } from '../server/routes/shops'
import type { Goods } from '../server/world/goods'
import { expect, logIn, look, pullDown, test, top } from './app'

const member = '13800000001'
const names = (goods: Goods[]) => goods.map(({ name }) => name)
const asked = ({ log }: PlatformServer, path: string) => log.filter(call => call.path === path)
const button = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true })
const seller = ({ world }: PlatformServer) => world.people.byPhone('13800000011')!

/** Scrolls to the end of a list until so many rows are there. */
async function more(rows: Locator, count: number) {
  // Both steps stand inside toPass, which repeats the block when it throws. Each try thus scrolls
  // to the row that is last by then and can bring on a further page.
  await expect(async () => {
    await rows.last().scrollIntoViewIfNeeded()
    expect(await rows.count()).toBeGreaterThanOrEqual(count)
  }).toPass()
}

interface Promo {
  title: string
  url: (platform: PlatformServer) => PageUrl
  /** What the first cards offer. */
  goods: (platform: PlatformServer) => Goods[]
  /**
   * Selector of one entry. An entry may hold several goods, as a shop card does, which is why the
   * test takes the first buy button inside it.
   */
  cards: string
  buy: string
}
/**
 * Takes the kind first and the platform later, so that sorted('NEW') fits the goods field and the
 * world is read when the test runs.
 */
const sorted =
  (kind: string) =>
  ({ world: { goods } }: PlatformServer) =>
    goods.sorted(goods.forSale(), kind)
/**
 * The shared test scrolls until 13 cards are there, which a subject of 12 goods or fewer could not
 * satisfy.
 */
const subject = ({ world }: PlatformServer) => world.mall.subjects().find(({ goodsIds }) => goodsIds.length > 12)!

const promos: Promo[] = [
  {
    title: '近期上新',
    url: () => '/packages/mall/newProduct/newProduct',
    goods: sorted('NEW'),
    cards: '.promo-row',
    buy: '选择规格',
  },
  {
    title: '热卖榜单',
    url: () => '/packages/mall/hotProduct/hotProduct',
    goods: sorted('HOT'),
    cards: '.promo-row',
    buy: '选择规格',
  },
  {
    title: '一篮鲜果',
    // The heading the test looks for is handed over as subjectName, while the goods depend on
    // subjectId alone.
    url: platform =>
      `/packages/mall/subjectProduct/subjectProduct?subjectId=${subject(platform).id}&subjectName=一篮鲜果`,
    goods: platform => subject(platform).goodsIds.map(id => platform.world.goods.byId(id)!),
    cards: '.promo-tile',
    buy: '抢',
  },
  {
    title: '优选店铺',
    url: () => '/packages/mall/qualityShop/qualityShop',
    // The first card is a shop here, so the goods expected on it are those of the first of the
    // best shops, less what cannot be sold.
    goods: ({ world }) => world.goods.in(bestShops(world)[0]).filter(world.goods.isSaleable),
    cards: '.shop-card',
    buy: '抢',
  },
]

for (const { title, url, goods, cards, buy } of promos)
  test(`${title} comes page by page and sells right from the list`, async ({ open, platform }) => {
    const { carts, people } = platform.world
    const [first] = goods(platform)
    const page = await open(url(platform), member)
    const rows = top(page).locator(cards)
    await expect(top(page).getByRole('heading', { name: title })).toBeVisible()
    await expect(rows.first()).toContainText(first.name)
    await more(rows, 13)

    await rows.first().getByRole('button', { name: buy }).first().click()
    const add = page.getByRole('button', { name: '加入购物车' })
    // The refusal holds for one call. The first tap must show the message and leave the sheet
    // open, and the second tap on the same button then goes through.
    platform.faults.set('/mall/cart/add', { refuse: '稍后再试', times: 1 })
    await add.click()
    await expect(page.getByText('稍后再试')).toBeVisible()
    await expect(add).toBeVisible()
    await add.click()
    await expect(add).toBeHidden()
    const own = carts.of(people.byPhone(member)!.id)
    // The cart lists the newest entry first, and toBe can ask for the very same object because the
    // test shares the server's world.
    expect(own[0].goods).toBe(first)
    await expect(button(page, '购物车')).toHaveText(String(own.length))

    await rows.first().getByText(first.name).click()
    // The closing $ keeps goods 123 from passing for goods 12.
    await expect(page).toHaveURL(new RegExp(`goodsDetail\\?id=${first.id}$`))
  })

test('a list stands where it was left for one of its goods', async ({ open }) => {
  const page = await open('/packages/mall/newProduct/newProduct')
  const rows = top(page).locator('.promo-row')
  // Index 18 is the nineteenth row, so the list has to grow to 20 before it can be used.
  await more(rows, 20)
  await rows.nth(18).getByRole('button', { name: '购买' }).click()
  await expect(button(page, '购买')).toBeVisible()
  await button(page, '返回').click()
  // A list that loaded itself anew on return would move only after its answer, so the place is
  // checked once the network is quiet.
  await page.waitForLoadState('networkidle')
  await expect(rows.nth(18)).toBeInViewport()
})

test('a visitor sees prices without a question for his own, and logs in to buy what he has chosen', async ({
  open,
  platform,
}) => {
  const page = await open('/packages/mall/hotProduct/hotProduct')
  const first = top(page).locator('.promo-row').first()
  await expect(first.locator('.tag')).toBeVisible()
  // Checked after a price is visible, because an empty log would prove nothing before the list has
  // loaded.
  expect(asked(platform, '/mall/product/user/price')).toHaveLength(0)
  await first.getByRole('button', { name: '选择规格' }).click()
  await page.getByRole('button', { name: '立即购买' }).click()
  await logIn(page, member)
  await expect(page).toHaveURL(/hotProduct/)
  await look(page)
  // The sheet is still open after the login, so the purchase goes on without choosing the goods
  // again.
  await button(page, '立即购买').click()
  await expect(page).toHaveURL(/orderConfirm\?ids=\d+$/)
})

test('a pavilion shows one library, or one of its categories', async ({ open, platform, page }) => {
  const { mall } = platform.world
  // The eight empty places skip indexes 0 to 7. A library so far along shows whether its tab is
  // scrolled into view on opening.
  const [, , , , , , , , ninth, tenth] = mall.libraries
  // Has to be stored before the app starts. The cityRegion, 430200, comes back at the end as the
  // position in the search address.
  await page.addInitScript(() => localStorage.setItem('region', '{"region":"430102","cityRegion":"430200"}'))
  await open(`/packages/mall/localMuseumMallDetail/localMuseumMallDetail?libId=${ninth.id}&dictCode=NEWFARMER`, member)
  const tab = (name: string) => top(page).getByRole('tab', { name })
  const shown = () => top(page).locator('.goods-card h3').allTextContents()
  // Both sides are sorted, so the names have to agree but not their order.
  const shows = (goods: Goods[]) => expect.poll(async () => (await shown()).sort()).toEqual(names(goods).sort())
  await expect(tab(ninth.name)).toBeInViewport()
  await shows(mall.inLibrary(ninth.id))

  // The slow answer for one library must not land in the next one.
  platform.faults.set('/mall/product/search', { delay: 500, times: 1 })
  // The delay is used up by the search for this library. The next tap is answered at once, and the
  // late answer would replace its goods if it were let in.
  await tab(mall.libraries[7].name).click()
  await tab(tenth.name).click()
  const goods = mall.inLibrary(tenth.id)
  await shows(goods)
  const [{ category }] = goods
  await tab(category.name).click()
  await shows(goods.filter(one => one.category === category))

  // Pulling down drops the category but keeps the library, so the full list of the tenth returns.
  await pullDown(page)
  await shows(goods)
  await expect(tab(category.name)).toHaveAttribute('aria-selected', 'false')

  await top(page).getByText('搜索商品').click()
  await expect(page).toHaveURL(new RegExp(`search\\?position=430200&libId=${tenth.id}&dictCode=NEWFARMER$`))
})

test('a shop needs only its id, and each of its tabs pages its own goods', async ({ open, platform }) => {
  const { goods, shops } = platform.world
  const shop = shops.records.find(({ name }) => name === '湘江百货商城')!
  const [other] = shops.records
  const wanted = goods.in(shop).filter(goods.isSaleable)
  const [{ category }] = wanted
  // Puts up to 15 goods into one category, so that its tab has enough of them for the scrolling to
  // 15 further down.
  wanted.slice(0, 15).forEach(one => (one.category = category))
  const page = await open(`/packages/mall/shop/shop?shopId=${shop.id}`, member)
  const searches = () => asked(platform, '/mall/product/search').map(({ body }) => body as Record<string, unknown>)
  const cards = top(page).locator('.goods-card:visible')
  await expect(top(page).getByRole('heading', { name: shop.name })).toBeVisible()
  await expect(cards.first()).toBeVisible()
  const owner = String(shops.adminId(shop))
  // The address holds no adminId, so the page has to learn it from the shop. The list with a
  // single entry also shows that the articles were asked for once.
  expect(asked(platform, '/mall/college/subject/articles').map(({ query }) => query.adminId)).toEqual([owner])

  // Another shop, opened over it and closed again, does not keep it from paging.
  await page.evaluate(id => (location.hash = `/packages/mall/shop/shop?shopId=${id}`), other.id)
  await expect(top(page).getByRole('heading', { name: other.name })).toBeVisible()
  await button(page, '返回').click()
  await expect(top(page).getByRole('heading', { name: shop.name })).toBeVisible()
  await more(cards, 15)
  const scroller = top(page).locator('.scroller')
  const place = await scroller.evaluate(box => box.scrollTop)

  await button(page, '分类').click()
  await expect(top(page).getByRole('tab', { name: category.name, selected: true })).toBeVisible()
  await expect(cards.first()).toBeVisible()
  await more(cards, 15)
  // The first tab searches without a category, so this leaves the requests of the category tab.
  const inCategory = searches().filter(search => search.category)
  // Pages have to come in order without gaps or repeats: three requests must read 1, 2, 3.
  expect(inCategory.map(({ pageNum }) => pageNum)).toEqual(inCategory.map((_, index) => index + 1))

  await button(page, '店铺').click()
  await expect.poll(() => scroller.evaluate(box => box.scrollTop)).toBe(place)
})

test('an owner is followed, and each of his shops has its own code', async ({ open, platform }) => {
  const { follows, shops } = platform.world
  // Takes the owner's second shop, so that a code for his first one would be noticed.
  const [, shop] = shops.of(seller(platform).id)
  const page = await open(`/packages/mall/shop/shop?adminId=${shops.adminId(shop)}&shopId=${shop.id}`, member)
  platform.faults.set('/mall/artisan/workman/follow', { refuse: '稍后再试', times: 1 })
  await button(page, '关注').click()
  await expect(page.getByText('稍后再试')).toBeVisible()
  await button(page, '关注').click()
  await expect(button(page, '已关注')).toBeVisible()
  // The follow is kept under the member id of the shop's owner, not under the id of the shop.
  expect(follows.isFollowing(platform.world.people.byPhone(member)!.id, shop.memberId)).toBe(true)

  await button(page, '分享').click()
  await expect(page.getByAltText('海报')).toBeVisible()
  expect(asked(platform, '/mall/user/shop/qrcode')[0].query.shopId).toBe(String(shop.id))
})
