/*
 * Checks the goods waterfall and the small lists of the gallery in a browser. The waterfall tests
 * change the goods or set faults on `platform`, then scroll and compare what the cards and columns
 * show; the refund test answers the list's request itself. Whatever shapes the first load has to
 * be prepared before `openPiece`.
 */
import type { Page } from '@playwright/test'
import { expect, galleryTest as test, hold, top } from './app'

const member = '13800000001'
const card = (page: Page, name: string) => page.locator('.waterfall-card').filter({ hasText: name })
const toEnd = (page: Page) => page.locator('.scroller').evaluate(box => box.scrollTo(0, box.scrollHeight))
/**
 * Gives the names in each column from top to bottom and where the column ends on the screen, so
 * that two moments can be compared.
 */
const columns = (page: Page) =>
  page.locator('.waterfall-column').evaluateAll(all =>
    all.map(column => ({
      names: [...column.querySelectorAll('h3')].map(name => name.textContent),
      bottom: column.getBoundingClientRect().bottom,
    })),
  )

test('cards fill the shorter column and keep their place in it', async ({ openPiece, platform }) => {
  const goods = platform.world.goods.forSale()
  // Long names take two lines and short ones a single line, so card heights differ and the choice
  // of column matters. The index keeps names apart: place 9 becomes 短9.
  for (const [place, one] of goods.entries()) {
    one.recommended = false
    one.name = `${place % 2 ? '短' : '一个很长的名称，长到要在卡片上占去整整两行的位置'}${place}`
  }
  platform.faults.set('/mall/product/detail/', { delay: 300 })
  const page = await openPiece('recommended-goods')
  await expect(page.getByRole('heading', { name: '短9' })).toBeVisible()
  const before = await columns(page)

  while ((await page.locator('.waterfall-card').count()) < 60) await toEnd(page)
  const after = await columns(page)
  // New cards may only be added below: if a column held five names before, its first five must
  // still be the same.
  expect(after.map(({ names }, side) => names.slice(0, before[side].names.length))).toEqual(
    before.map(({ names }) => names),
  )
  // Putting each card in the shorter column keeps the two ends within about a card's height of
  // each other.
  expect(Math.abs(after[0].bottom - after[1].bottom)).toBeLessThan(350)
  // Far from the screen there is only their space.
  await expect(card(page, '短9')).toBeHidden()
  await page.locator('.scroller').evaluate(box => box.scrollTo(0, 0))
  await expect(card(page, goods[0].name).first()).toBeInViewport()
})

test('a long press offers to drop goods, which stay when the server refuses', async ({ openPiece, platform }) => {
  const page = await openPiece('recommended-goods', member)
  // `allTextContents` doesn't wait, so the tenth heading has to be there before the names are
  // read.
  await expect(page.locator('h3').nth(9)).toBeVisible()
  const [first, second] = await page.locator('h3').allTextContents()
  await hold(page, card(page, first))
  await hold(page, card(page, second))
  const offers = page.getByText('不感兴趣')
  await expect(offers).toHaveCount(2)

  // Scrolling away and back must not lose the offers opened on the two cards.
  await toEnd(page)
  await expect.poll(() => page.locator('.waterfall-card').count()).toBeGreaterThan(10)
  await page.locator('.scroller').evaluate(box => box.scrollTo(0, 0))
  await expect(offers).toHaveCount(2)
  await card(page, second).getByRole('button', { name: '关闭' }).click()
  await expect(offers).toHaveCount(1)

  // Refuses a single call: the first click leaves the card in place, the second removes it.
  platform.faults.set('/mall/user/product/notIntention', { refuse: '请稍候', times: 1 })
  await offers.click()
  await expect(page.getByText('请稍候')).toBeVisible()
  await expect(card(page, first)).toBeVisible()
  await offers.click()
  await expect(card(page, first)).toHaveCount(0)
  await expect(card(page, second)).toBeVisible()
  // Neither the long presses nor the clicks on the offer may open the goods' own page.
  await expect(page).toHaveURL(/piece=recommended-goods/)
})

test('category tiles turn by pages and open the page of their category', async ({ openPiece }) => {
  const page = await openPiece('small-lists', member)
  const label = 'packages/service/workerProductDetailLabel/workerProductDetailLabel'
  const ways = [
    ['生鲜果蔬', 'packages/service/publishNeeds/publishNeeds?region=&regionText=岳麓区&name=生鲜果蔬'],
    ['粮油肉蛋', `${label}?region=&regionText=岳麓区&name=粮油肉蛋&serverId=7`],
    ['零食糕点', `${label}?region=&regionText=岳麓区&name=零食糕点`],
  ]
  for (const [name, url] of ways) {
    await top(page).getByRole('button', { name }).click()
    // Compares the part after `#/` in decoded form, so the expected addresses can be written in
    // plain Chinese.
    await expect.poll(() => decodeURIComponent(page.url()).split('#/')[1]).toBe(url)
    await page.goBack()
  }
  const later = page.locator('.swiper-grid .page').nth(1).getByRole('button').first()
  // The second page of tiles is already in the document, so the test asks whether it is in view,
  // not whether it exists.
  await expect(later).not.toBeInViewport()
  await page.getByRole('button', { name: '第2页' }).click()
  await expect(later).toBeInViewport()
})

test('refund applications show what can be read of them', async ({ openPiece, page }) => {
  // The SKU is JSON inside the JSON of `orderItem`, so it has to be parsed twice.
  const sku = JSON.stringify([
    { key: '颜色', value: '红' },
    { key: '尺码', value: 'XL' },
  ])
  // The first row shows its refund of 19.9 rather than the zero `applyFee`. The second is cut off
  // and can't be parsed. The third has an SKU that isn't a list and no quantity, which counts as
  // one piece, and falls back to its `applyFee` of 5.
  const rows = [
    { orderItem: JSON.stringify({ 名称: '毛衣', 数量: 2, SKU: sku }), applyFee: 0, refundFee: 19.9 },
    { orderItem: '{"名称":', applyFee: 0 },
    { orderItem: JSON.stringify({ 名称: '手套', SKU: '{"a":1}' }), applyFee: 5 },
  ].map((row, index) => ({ ...row, applyId: index + 1, userName: '林晓雨', applyStatusCh: '审核中', applyStatus: 2 }))
  await page.route('**/mall/order/return/applies*', route =>
    route.fulfill({ json: { code: 200, data: { list: rows, total: 3 } } }),
  )
  await openPiece('small-lists', member)
  const cards = page.locator('article')
  await expect(cards.nth(0)).toContainText(/毛衣.*红\+XL.*退款：￥19\.9.*共2件/)
  await expect(cards.nth(1)).toContainText('订单不存在')
  await expect(cards.nth(2)).toContainText(/手套.*￥5.*共1件/)
  await cards.nth(1).click()
  // The row that can't be read still leads to its own application: index 1 was given `applyId` 2.
  await expect(page).toHaveURL(/afterSalesDetail\?role=member&applyId=2$/)
})
