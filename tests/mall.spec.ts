/*
 * Checks the home of the mall: where its parts lead, what it keeps on a phone for the next start
 * or for a time without a line, and when it loads again. Tests read names off the cards and look
 * them up in platform.world, because the order of the goods is the server's choice. The request
 * log tells how often a list was asked for, while aborted routes and the offline switch stand in
 * for a lost line. Where pictures matter, a test first waits for keptPictures, since saving goes
 * on after the home is already visible.
 */
import type { Page } from '@playwright/test'
import type { PlatformServer } from '../server/app'
import { expect, look, test, top } from './app'
import { onAndroid } from './phone'

const home = '/pages/mall/mall'
const member = '13800000001'
const cards = (page: Page) => top(page).locator('.goods-card h3')
/**
 * The page scrolls inside its own box, so scrolling the window would move nothing.
 */
const scrollTo = (page: Page, place: number) =>
  top(page)
    .locator('.scroller')
    .evaluate((box, y) => box.scrollTo(0, y), place)
/**
 * Finds the logged calls for one page of a list. Query values arrive as text, hence Number, and
 * calls with a selectType are left out because they ask for something else at the same path.
 */
const asked = ({ log }: PlatformServer, path: string, pageNum = 1) =>
  log.filter(call => call.path === path && Number(call.query.pageNum) === pageNum && !call.query.selectType)

test('every tile, banner and card of the home leads to its page', async ({ open, platform }) => {
  test.slow()
  const { goods, mall } = platform.world
  const page = await open(home, member)
  const button = (name: string) => top(page).getByRole('button', { name })
  const [first, second] = mall.libraries
  const [subject] = mall.subjects()
  const [best] = goods.sorted(goods.forSale(), 'HOT')
  const card = cards(page).first()
  // The name is read once, before any tap, so the expected address belongs to the card seen at the
  // start.
  const name = await card.textContent()
  const detail = (name: string | null) =>
    `packages/mall/goodsDetail/goodsDetail?id=${goods.records.find(one => one.name === name)!.id}`
  const pavilion = 'packages/mall/localMuseumMallDetail/localMuseumMallDetail'

  // Each pair holds what is tapped and the address it must lead to. The order counts: the subject
  // card makes the page scroll down, and the last two pairs rely on that to find the buttons in
  // the bar.
  const ways: [tapped: ReturnType<typeof button>, page: string][] = [
    [button('关键字搜索'), 'packages/mall/search/search'],
    [button('扫一扫'), 'packages/me/barcodeScan/barcodeScan'],
    [button('购物车'), 'packages/mall/cart/cart'],
    [button('生鲜果蔬'), 'packages/mall/labelProduct/labelProduct?keywords=生鲜果蔬&id=269'],
    [button('美妆个护'), 'packages/mall/search/search?keywords=美妆个护'],
    [button('更多'), 'packages/mall/categories/categories'],
    [button('地方特色'), `${pavilion}?libId=${first.id}&dictCode=NEWFARMER&current=0`],
    [button(second.name), `${pavilion}?libId=${second.id}&dictCode=NEWFARMER&current=1`],
    [button('近期上新'), 'packages/mall/newProduct/newProduct'],
    [button('优选店铺'), 'packages/mall/qualityShop/qualityShop'],
    [button('热卖榜单'), 'packages/mall/hotProduct/hotProduct'],
    [top(page).locator('.best-sellers').getByText(best.name), detail(best.name)],
    [card, detail(name)],
    [
      top(page).locator('.subject-card').getByText(subject.name),
      `packages/mall/subjectProduct/subjectProduct?subjectName=${subject.name}&subjectTag=品质优选&subjectId=${subject.id}`,
    ],
    // By now the bar has taken over the search.
    [button('关键字搜索'), 'packages/mall/search/search'],
    [button('扫一扫'), 'packages/me/barcodeScan/barcodeScan'],
  ]
  for (const [tapped, url] of ways) {
    // Cards come into being as one gets near them.
    if (url.includes('subjectProduct')) await scrollTo(page, 1500)
    await tapped.click()
    // Decoding comes first because the browser escapes Chinese letters in the address. What
    // follows '#/' is then compared, such as packages/mall/cart/cart. Polling is needed as the
    // address may change a little after the tap.
    await expect.poll(() => decodeURIComponent(page.url()).split('#/')[1]).toBe(url)
    await page.goBack()
    // The next tap must wait until the home is back, or it could land on the page being left.
    await expect(button('商城')).toBeVisible()
    await look(page)
  }
  await button('回到顶部').click()
  await expect(top(page).getByAltText('朔棠集')).toBeInViewport()
})

test('pavilions turn by fours, and those to come say so', async ({ open, platform }) => {
  const { mall } = platform.world
  // Nine pavilions remain, shown as 4 + 4 + 1, which makes the three pages counted below.
  mall.libraries.splice(9)
  // Without goods the second pavilion counts as one still to come. Both changes precede the
  // opening, so the page loads them at once.
  for (const one of mall.inLibrary(mall.libraries[1].id)) one.libraryId = undefined
  const page = await open(home)
  const next = top(page).getByRole('button', { name: '下一页' })
  await expect(top(page).getByRole('button', { name: mall.libraries[1].name })).toContainText('即将开放')
  await expect(top(page).getByText('1/3')).toBeVisible()
  await next.click()
  await expect(top(page).getByText('2/3')).toBeVisible()
  await next.click()
  await expect(top(page).getByText('3/3')).toBeVisible()
  await expect(next).toBeHidden()
  // The ninth pavilion stands alone on the last page.
  await expect(top(page).getByRole('button', { name: mall.libraries[8].name })).toBeInViewport()
})

/** Whether each list of the home lies on the phone with all its pictures. */
const keptPictures = (page: Page) =>
  page.evaluate(() => {
    // Before anything is saved the entry is missing, and an empty object stands in for it.
    const lists: Record<string, string[]> = JSON.parse(localStorage.savedPictures ?? '{}')
    // A list not yet recorded yields undefined and so makes the answer false, while a recorded
    // list without pictures passes. A url counts as saved once it has an entry of its own beside
    // the lists.
    return ['classifyList', 'localList', 'newProducts', 'hotProducts', 'products', 'shopList'].every(list =>
      lists[list]?.every(url => localStorage[`savedPictures ${url}`]),
    )
  })

test('a phone saves each picture once, shows it from the next start on, and deletes it with its last row', async ({
  open,
  page,
  platform,
}) => {
  // Holds the file names on the pretended phone, so that writing, listing and deleting agree with
  // one another.
  const files = new Set<string>()
  const phone = await onAndroid(page, {
    'App.getInfo': () => ({ version: '9.0.0', build: '900' }),
    'Filesystem.writeFile': ({ path }) => files.add(path.split('/')[1]) && { uri: `/kept/${path}` },
    'Filesystem.readdir': () => ({ files: [...files].map(name => ({ name })) }),
    'Filesystem.deleteFile': ({ path }) => void files.delete(path.split('/')[1]),
  })
  const picture = await (await page.request.get('/static/logo.png')).body()
  // Saved files exist by name alone, so a real image is served for each of them; otherwise they
  // would fail to load.
  await page.route('/kept/**', route => route.fulfill({ body: picture, contentType: 'image/png' }))
  await open(home, member)
  await expect.poll(() => keptPictures(page), { timeout: 20_000 }).toBe(true)
  const saved = phone.asked('Filesystem.writeFile').length
  // The set drops repeated names, so equal numbers mean that no file was written twice.
  expect(files.size).toBe(saved)

  // One of the goods has a new picture; all others stand as they are, and no other list shows the old one.
  const lists: Record<string, string[]> = await page.evaluate(() => JSON.parse(localStorage.savedPictures))
  const elsewhere = Object.keys(lists).flatMap(list => (list === 'products' ? [] : lists[list]))
  const names = await cards(page).allTextContents()
  // The goods must be on a visible card, and their picture in no other list. Otherwise the old
  // file would still be in use and rightly stay on the phone.
  const goods = platform.world.goods.records.find(({ name, pic }) => names.includes(name) && !elsewhere.includes(pic))!
  goods.pic = '/static/logo.png'
  // The script runs before the page's own on the reload, so no change is missed. It notes the old
  // and the new src of images already in the document; one inserted with its final src leaves no
  // entry.
  await page.addInitScript(() => {
    const changes: string[] = ((window as any).changes = [])
    new MutationObserver(records =>
      records.forEach(({ target, oldValue }) => changes.push(`${oldValue} ${(target as HTMLImageElement).src}`)),
    ).observe(document, { subtree: true, attributeFilter: ['src'], attributeOldValue: true })
  })
  await page.reload()
  const card = top(page).locator('.goods-card').filter({ hasText: goods.name })
  await expect(card.locator('.pic')).toHaveAttribute('src', /logo/)
  await expect.poll(() => phone.asked('Filesystem.deleteFile'), { timeout: 20_000 }).toHaveLength(1)
  expect(phone.asked('Filesystem.writeFile')).toHaveLength(saved + 1)
  // A single change, from a kept file to the new picture, means the other images showed their
  // saved copy from the start and were not swapped.
  expect(await page.evaluate(() => (window as any).changes)).toEqual([expect.stringMatching(/^\/kept\/.*logo/)])
})

test('without a line the home stands as it was, and with it each row stands once', async ({ open, platform }) => {
  const page = await open(home, member)
  await expect(cards(page).nth(5)).toBeVisible()
  await expect.poll(() => keptPictures(page), { timeout: 20_000 }).toBe(true)

  // A later page that fails leaves alone what is there.
  const before = await cards(page).count()
  // Both are needed. The offline switch tells the page that the line is gone, while the aborted
  // routes keep data and pictures away after the switch is turned back, when the app itself has to
  // be reloaded.
  await page.route(/\/(mall|pictures)\//, route => route.abort())
  await page.context().setOffline(true)
  // Rows may still arrive and push the end further down, so scrolling is repeated until the
  // failure shows. A place of 1e6 is simply cut to the lowest possible one.
  await expect(async () => {
    await scrollTo(page, 1e6)
    await expect(top(page).getByText('加载失败，点击重试')).toBeVisible({ timeout: 500 })
  }).toPass()
  expect(await cards(page).count()).toBeGreaterThanOrEqual(before)

  await page.context().setOffline(false)
  await page.reload()
  await expect(page.getByText('网络异常，请稍候再试')).toBeVisible()
  for (const block of ['.category-strip', '.pavilion-pages', '.new', '.picked', '.best-sellers', '.goods-card']) {
    const picture = top(page).locator(`${block} .h-image`).first()
    // A broken image has a natural width of 0, so this proves that the picture was drawn and not
    // just that its element exists.
    await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0)
  }

  const [first] = await cards(page).allTextContents()
  platform.world.goods.records.find(({ name }) => name === first)!.name = '刚刚改名的商品'
  await page.unroute(/\/(mall|pictures)\//)
  // Going off and on again fires the browser's online event, and the home has to renew itself
  // without a reload.
  await page.context().setOffline(true)
  await page.context().setOffline(false)
  await expect(cards(page).first()).toHaveText('刚刚改名的商品')
  await scrollTo(page, 1500)
  await expect(top(page).locator('.subject-card').first()).toBeAttached()
  const names = await top(page).locator('.waterfall h3').allTextContents()
  const goods = await cards(page).allTextContents()
  // Equal numbers rule out that the renewed rows were put beside the old ones.
  expect(new Set(goods).size).toBe(goods.length)
  expect(names.length).toBeGreaterThan(goods.length)
})

test('a login on the home loads it once more, now with what members get', async ({ open, platform }) => {
  const page = await open(home)
  await expect(cards(page).first()).toBeVisible()
  await expect(top(page).getByText('热卖榜单')).toHaveCount(0)

  // One expired answer is enough to send the member-to-be to the login, from which the home is
  // reached again.
  platform.faults.set('/mall/categories', { expire: true, times: 1 })
  await page.reload()
  await page.getByPlaceholder('请输入手机号码').fill(member)
  await page.getByPlaceholder('请输入密码').fill('abc123')
  await page.getByRole('checkbox').click()
  // Emptying the log in place just before the login makes the count below cover the new load
  // alone.
  platform.log.length = 0
  await page.getByRole('button', { name: '登录', exact: true }).click()
  await expect(top(page).locator('.best-sellers h3')).toHaveCount(3)
  expect(asked(platform, '/mall/product/recommend')).toHaveLength(1)
  const goods = await cards(page).allTextContents()
  expect(new Set(goods).size).toBe(goods.length)
})

test('pictures that failed come with the line, and goods open with what their card said', async ({
  open,
  platform,
}) => {
  // With the details three seconds late, the name and price seen right after the tap must come
  // from the card.
  platform.faults.set('/mall/product/detail', { delay: 3000 })
  // Starting on another tab leaves time to block the pictures before the mall asks for them.
  const page = await open('/pages/service/service')
  await page.route(/\/pictures\//, route => route.abort())
  await page.getByRole('button', { name: '商城', exact: true }).click()
  const missing = top(page).locator('.h-image.none')
  await expect(missing.first()).toBeVisible()
  await page.unroute(/\/pictures\//)
  await page.context().setOffline(true)
  await page.context().setOffline(false)
  await expect(missing).toHaveCount(0)

  const card = top(page).locator('.goods-card').first()
  const [name, price] = [await card.locator('h3').innerText(), await card.locator('.price-text').innerText()]
  await card.click()
  await expect(top(page).getByRole('heading', { name })).toBeVisible()
  await expect(top(page).getByText(price, { exact: true })).toBeVisible()
  // The details are still missing, which confirms that the heading was there before the answer.
  await expect(top(page).getByText('商品详情')).toHaveCount(0)
})

test('goods that do not interest go, whatever the server answers', async ({ open, platform }) => {
  const page = await open(home, member)
  const card = cards(page).first()
  const name = (await card.textContent())!
  // The refusal must not bring the card back.
  platform.faults.set('/mall/user/product/notIntention', { refuse: '请稍候' })
  await card.click({ button: 'right' })
  await top(page).getByRole('button', { name: '不感兴趣' }).click()
  await expect(cards(page).filter({ hasText: name })).toHaveCount(0)
  // The right click opens the choice over the card without also opening the goods.
  await expect(page).toHaveURL(/pages\/mall\/mall$/)
})

test('a chosen city is kept beside the position, and the mall starts afresh', async ({ open, page, platform }) => {
  await page.addInitScript(() => {
    // The script runs on each load, so ||= writes the old state just once and leaves the city
    // chosen later alone.
    localStorage.region ||= '{"region":"430102","district":"芙蓉区","latitude":28.2,"cityRegion":"1","cityName":"旧"}'
  })
  await open('/packages/mall/cityPositioning/cityPositioning')
  const heading = (name: string) => page.getByRole('heading', { name, exact: true })
  await expect(heading('当前定位').locator('xpath=following-sibling::*')).toHaveText('芙蓉区')
  const search = page.getByPlaceholder('搜索城市')
  // A dot would match any name if the text were taken as a pattern; finding nothing shows it is
  // taken literally.
  await search.fill('.')
  await expect(page.getByText('没有找到这个城市')).toBeVisible()
  await search.fill('海南')
  await expect(heading('海南省')).toHaveCount(1)
  await search.fill('株洲')
  await page.getByRole('button', { name: '株洲市' }).click()

  await expect(cards(page).first()).toBeVisible()
  expect(asked(platform, '/mall/product/recommend')).toHaveLength(1)
  // Choosing changes cityRegion and cityName; the three values of the position stay as they were.
  expect(await page.evaluate(() => JSON.parse(localStorage.region))).toEqual({
    region: '430102',
    district: '芙蓉区',
    latitude: 28.2,
    cityRegion: '430200',
    cityName: '株洲市',
  })
})

test('an iPhone offers the newer version of the store', async ({ open, page }) => {
  await onAndroid(page, { 'App.getInfo': () => ({ version: '2.7.4', build: '274' }) })
  // With the Android bridge removed and a WebKit message handler in place, the page takes its
  // phone for an iPhone.
  await page.addInitScript(() => {
    delete (window as any).androidBridge
    Object.assign(window, { webkit: { messageHandlers: { bridge: {} } } })
  })
  await open(home)
  await expect(page.getByText('版本更新')).toBeVisible()
  await page.getByRole('button', { name: '稍后进行' }).click()
  await expect(page.getByText('版本更新')).toBeHidden()
})
