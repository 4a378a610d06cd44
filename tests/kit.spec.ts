/** Small pieces that many pages share. */
import { expect, galleryTest as test, top } from './app'

test('goods are taken one by one up to their limit, and given back down to none', async ({ openPiece }) => {
  const page = await openPiece('kit')
  const row = page.locator('.row', { has: page.getByRole('timer') })
  await row.getByRole('button', { name: '加入' }).click()
  const more = row.getByRole('button', { name: '增加' })
  await more.click()
  await more.click()
  await expect(row.getByRole('spinbutton', { name: '数量' })).toHaveValue('3')
  await expect(more).toHaveClass(/disabled/)
  // Three presses for the three goods taken; the values themselves are not used.
  for (const _ of [3, 2, 1]) await row.getByRole('button', { name: '减少' }).click()
  await expect(row.getByRole('button', { name: '加入' })).toBeVisible()
})

test('a countdown goes on while the phone sleeps', async ({ openPiece, page }) => {
  // Installed before the piece opens, so that the piece's timers run on this clock.
  await page.clock.install()
  await openPiece('kit')
  const left = page.getByRole('timer')
  // Stops at the tens of minutes, so seconds that pass meanwhile do not matter.
  await expect(left).toContainText('仅剩 01:3')
  // fastForward fires a due timer at most once, as after sleep. A countdown that subtracts one
  // second per tick would hardly move.
  await page.clock.fastForward('01:00:00')
  await expect(left).toContainText('仅剩 00:3')
  await page.clock.fastForward('01:00:00')
  // The second hour leads past the end, where the countdown stays at zero.
  await expect(left).toContainText('仅剩 00:00:00')
})

test('what turns by itself shows whole groups, and stands still under a finger', async ({ openPiece, page }) => {
  await page.clock.install()
  await openPiece('services')
  const card = top(page).locator('.service-turns', { hasText: '超值得' })
  const dots = card.locator('.dots i')
  await expect(dots).toHaveCount(2)
  await expect(dots.nth(0)).toHaveClass('on')
  await card.locator('.carousel').dispatchEvent('touchstart')
  // Twice the 4500 ms that suffice for a turn once the finger is gone.
  await page.clock.runFor(9000)
  await expect(dots.nth(0)).toHaveClass('on')
  await card.locator('.carousel').dispatchEvent('touchend')
  await page.clock.runFor(4500)
  await expect(dots.nth(1)).toHaveClass('on')
})
