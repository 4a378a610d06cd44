/*
 * Drives pieces of the app in a browser and checks what their filters ask for. Some tests read the
 * query from a status element that the piece shows beside the filters, others read the requests
 * that the platform server has logged, and the shop test does both. A logged request is read at
 * once and without retrying, so a check of the page mostly comes first to show that the answer has
 * arrived. Steps within a test build on each other: each expected query contains what earlier
 * clicks have left chosen.
 */
import type { Page } from '@playwright/test'
import { expect, galleryTest as test } from './app'

/**
 * Clicking a name toggles it, so naming a value that is already chosen takes it back, and calling
 * this without names merely confirms the popup. The final wait keeps the next step from acting
 * while the popup still covers the page.
 */
const chooseInPopup = async (page: Page, ...names: string[]) => {
  // The anchor matters: a button such as "取消筛选 对公" also contains 筛选, but does not begin with it.
  await page.getByRole('button', { name: /^筛选/ }).click()
  const popup = page.locator('.popup-search')
  for (const name of names) await popup.getByRole('button', { name, exact: true }).click()
  await popup.getByRole('button', { name: '确定' }).click()
  await expect(popup).toBeHidden()
}

test('a filter bar reports all its choices, and a filter that is no longer chosen is gone', async ({ openPiece }) => {
  const page = await openPiece('bill-filters', '13800000009')
  const query = page.getByRole('status', { name: '筛选条件' })
  // The ampersand and the spaces are there to test the encoding. They must arrive as %26 and %20,
  // or the keyword would break into a second parameter at its own "&".
  await page.getByPlaceholder('关键字搜索').fill('林 & 周')
  await page.getByRole('button', { name: '商品订单' }).click()
  await expect(query).toHaveText('keywords=%E6%9E%97%20%26%20%E5%91%A8&billType=D')
  // Emptying the keywords removes their key altogether, while choosing the same bill type again
  // leaves billType with an empty value.
  await page.getByRole('button', { name: '清空' }).click()
  await page.getByRole('button', { name: '商品订单' }).click()
  await expect(query).toHaveText('billType=')

  // The same button is pressed twice: the first press sorts by rising price, the second turns the
  // order round.
  await page.getByRole('button', { name: '价格' }).click()
  await expect(query).toHaveText('billType=&sortType=PRICEUP')
  await page.getByRole('button', { name: '价格' }).click()
  await expect(query).toHaveText('billType=&sortType=PRICEDOWN')

  await chooseInPopup(page, '待审核', '对公')
  await expect(query).toHaveText('billType=&sortType=PRICEDOWN&verifyStatus=2&bankType=1')
  // 待审核 was chosen by the call before, so this click takes it back. 对公 is not named and therefore
  // stays, which leaves bankType=1 without verifyStatus.
  await chooseInPopup(page, '待审核')
  await expect(query).toHaveText('billType=&sortType=PRICEDOWN&bankType=1')
  await page.getByRole('button', { name: '取消筛选 对公' }).click()
  await expect(query).toHaveText('billType=&sortType=PRICEDOWN')
  // Confirming the popup without touching it must leave the query as it was.
  await chooseInPopup(page)
  await expect(query).toHaveText('billType=&sortType=PRICEDOWN')
})

test('a range covers its last day whole unless a time is set, and can be taken back', async ({ openPiece }) => {
  const page = await openPiece('bill-filters', '13800000009')
  const query = page.getByRole('status', { name: '筛选条件' })
  await page.getByRole('button', { name: '选择时间' }).click()
  // Without an exact name, "3" would also match 13, 23 and 30.
  const day = (number: string) => page.getByRole('gridcell', { name: number, exact: true })
  await day('3').click()
  await day('5').click()
  const confirm = page.getByRole('button', { name: '确定' })
  await confirm.click()
  // Year and month are left open because the test picks days by number only. The times are what
  // counts: picking the 3rd and the 5th gives 00:00:00 on the first day and 23:59:59 on the last.
  await expect(query).toHaveText(/^startTime=\d{4}-\d\d-03%2000%3A00%3A00&endTime=\d{4}-\d\d-05%2023%3A59%3A59$/)
  // With times of day.
  await page.getByRole('button', { name: '选择时间' }).click()
  // Only the start gets a time of day, so the end must still cover its whole day.
  await page.getByLabel('开始时刻').fill('08:30')
  await confirm.click()
  await expect(query).toHaveText(/-03%2008%3A30%3A00&endTime=\d{4}-\d\d-05%2023%3A59%3A59$/)
  await page.getByRole('button', { name: '清除时间' }).click()
  // A range taken back leaves both keys in the query with empty values.
  await expect(query).toHaveText('startTime=&endTime=')
})

test('status tabs filter by 0 too, and the tab of all records empties the bar', async ({ openPiece }) => {
  const page = await openPiece('status-filters')
  const query = page.getByRole('status', { name: '筛选条件' })
  const keywords = page.getByPlaceholder('关键字搜索')
  // Another tab goes first, so that 0 has to replace a value. A check for truthiness would drop
  // orderStatus=0 as if nothing were chosen.
  await page.getByRole('tab', { name: '待发货' }).click()
  await page.getByRole('tab', { name: '待付款' }).click()
  await expect(query).toHaveText('orderStatus=0')
  await keywords.fill('辣椒')
  await keywords.press('Enter')
  await expect(query).toHaveText('orderStatus=0&keywords=%E8%BE%A3%E6%A4%92')
  // The tab of all records takes away the keywords along with the status, both from the query and
  // from the input.
  await page.getByRole('tab', { name: '全部' }).click()
  await expect(query).toHaveText('')
  await expect(keywords).toHaveValue('')
})

test('a desk shows what narrows it, and how to undo it', async ({ openPiece, platform }) => {
  const page = await openPiece('goods-desk', '13800000006')
  // Looks up the latest list request anew on each call. It throws if there has been none, so it is
  // used after rows have shown up.
  const asked = () => platform.log.findLast(call => call.path === '/mall/product/list')!.query
  const rows = page.locator('.goods')
  await expect(page.getByRole('tab', { name: '出售中' })).toHaveAttribute('aria-selected', 'true')
  await expect(rows.first()).toBeVisible()
  expect(asked()).toMatchObject({ selectType: 'PUTON', role: 'business' })

  // The next pages keep the filter, and a new one begins at the first row.
  await rows.nth(9).scrollIntoViewIfNeeded()
  await expect.poll(() => rows.count()).toBeGreaterThan(10)
  expect(asked()).toMatchObject({ selectType: 'PUTON', pageNum: '2' })
  await page.getByRole('tab', { name: '全部' }).click()
  // The whole first row must be in view, which fails if the new list keeps the old scroll
  // position.
  await expect(rows.first()).toBeInViewport({ ratio: 1 })

  await chooseInPopup(page, '通过', '仅私域')
  await expect(rows).toHaveCount(1)
  expect(asked()).toMatchObject({ selectType: 'ALL', verifyStatus: '1', pubStatus: '0' })
  // A keyword that matches nothing is added to the popup's values, so that one click on 清除筛选 has
  // to undo both kinds. Their keys must then be absent from the request, not just empty.
  await page.getByPlaceholder('关键字搜索').fill('没有这样的商品')
  await page.getByRole('button', { name: '搜索' }).click()
  await page.getByRole('button', { name: '清除筛选' }).click()
  await expect.poll(() => rows.count()).toBeGreaterThan(1)
  expect(asked()).not.toHaveProperty('verifyStatus')
  expect(asked()).not.toHaveProperty('keywords')
})

test('the head of a desk stands above what is no list, too, and chooses a shop', async ({ openPiece, platform }) => {
  const page = await openPiece('shop-figures', '13800000006')
  const query = page.getByRole('status', { name: '筛选条件' })
  await page.getByRole('button', { name: '选择店铺' }).click()
  const shop = page.getByRole('radio').first()
  // The name is read before the popup closes, to be compared with the heading afterwards.
  const name = await shop.locator('.name').innerText()
  await shop.click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByRole('heading', { name })).toBeVisible()
  await expect(query).toHaveText(/^shopId=\d+$/)
  expect(platform.log.findLast(call => call.path === '/mall/user/shop/statistic')!.query).toHaveProperty('shopId')

  // What is taken back is no longer marked either.
  await chooseInPopup(page, '一个月内')
  await expect(query).toHaveText(/^shopId=\d+&startTime=[\d-]+&endTime=[\d-]+$/)
  await page.getByRole('button', { name: /^取消筛选/ }).click()
  await expect(query).toHaveText(/^shopId=\d+$/)
  // The popup is opened by hand here, since chooseInPopup would toggle the very button whose state
  // is checked.
  await page.getByRole('button', { name: /^筛选/ }).click()
  await expect(page.getByRole('button', { name: '一个月内' })).toHaveAttribute('aria-pressed', 'false')
})

test('each tab loads its list when it is first shown and keeps its place', async ({ openPiece, platform }) => {
  const page = await openPiece('order-tabs', '13800000001')
  // Collects the status of each order list request. Comparing as sets ignores repeated requests
  // for one tab, but reveals a tab that loads before it is shown.
  const asked = () => platform.log.filter(call => call.path === '/mall/order/list').map(({ query }) => query.status)
  const unpaid = page.getByRole('tabpanel', { name: '待付款' })
  await expect(unpaid.locator('.order').first()).toBeInViewport()
  expect(new Set(asked())).toEqual(new Set(['1']))
  await unpaid.evaluate(pane => pane.scrollTo({ top: 300 }))

  await page.getByRole('tab', { name: '已完成' }).click()
  await expect(page.getByRole('tabpanel', { name: '已完成' }).locator('.order').first()).toBeInViewport()
  // Scrolls the row of panes sideways as a swipe would. One pane's width from the left edge lies
  // the second pane, and the selected tab has to follow.
  await page.locator('.panes').evaluate(panes => panes.scrollTo({ left: panes.clientWidth }))
  await expect(page.getByRole('tab', { name: '待付款' })).toHaveAttribute('aria-selected', 'true')
  await expect(unpaid).toBeInViewport({ ratio: 1 })
  // The position set before the change of tabs must have survived, and coming back must not have
  // asked for a status other than the two shown.
  expect(await unpaid.evaluate(pane => pane.scrollTop)).toBe(300)
  expect(new Set(asked())).toEqual(new Set(['1', '3']))
})

test('a list that could not load is asked again by the user, not by itself', async ({ openPiece, platform }) => {
  // Without a number of times the refusal lasts until the faults are cleared, so both the first
  // request and the one by hand fail.
  platform.faults.set('/mall/product/list', { refuse: '请稍候' })
  const page = await openPiece('goods-desk', '13800000006')
  const asked = () => platform.log.filter(call => call.path === '/mall/product/list').length
  const again = page.getByRole('button', { name: '重新加载' })
  await expect(again).toBeVisible()
  await again.click()
  await expect(again).toBeVisible()
  // One request came from opening the desk and one from the click. A list that retried by itself
  // would have made more.
  expect(asked()).toBe(2)
  platform.faults.clear()
  await again.click()
  await expect(page.locator('.goods').first()).toBeVisible()
})
