/*
 * Drives one paged list in the browser against a platform whose answers can be refused or delayed,
 * and checks the rows on screen together with the page numbers asked for.
 */
import { expect, galleryTest as test } from './app'

test('a paged list asks a failed page again and lets the newest load win', async ({ openPiece, platform }) => {
  const page = await openPiece('paged-list')
  const rows = page.locator('.van-cell')
  const asked = () => platform.log.filter(call => call.path === '/mall/yuncang/online').map(call => call.query.pageNum)
  await expect(rows.nth(9)).toBeVisible()

  platform.faults.set('/mall/yuncang/online', { refuse: '请稍候', times: 1 })
  await rows.last().scrollIntoViewIfNeeded()
  await expect(page.getByText('请稍候')).toBeVisible()
  const before = await rows.count()
  await rows.first().scrollIntoViewIfNeeded()
  await rows.last().scrollIntoViewIfNeeded()
  await expect.poll(() => rows.count()).toBeGreaterThan(before)
  const numbers = asked().map(Number)
  // One number may occur twice, that of the refused page: 1, 2, 2 gives a set of 2, which is 3 -
  // 1. Without a second request for it there would be no duplicate.
  expect(new Set(numbers).size).toBe(numbers.length - 1)

  // A slow first answer must not land on the rows of the second.
  platform.faults.set('/mall/yuncang/online', { delay: 400, times: 1 })
  await rows.first().scrollIntoViewIfNeeded()
  await page.getByText('重新加载').dispatchEvent('click')
  await page.getByText('重新加载').dispatchEvent('click')
  await expect.poll(() => rows.count()).toBe(10)
})
