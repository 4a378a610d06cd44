/** Forms as a user fills them in. */
import type { Page } from '@playwright/test'
import { expect, top } from './app'

const picture = {
  name: '证照.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  ),
}

/** A line of the edit form on top. */
export const field = (page: Page, label: string | RegExp) =>
  top(page)
    .locator('.form-field')
    .filter({ has: page.locator('label', { hasText: label }) })
/** Chooses a picture wherever `open` asks for one. */
export async function upload(page: Page, open: () => Promise<void>) {
  await open()
  const picker = page.waitForEvent('filechooser')
  await page.getByText('从相册中选择').click()
  await (await picker).setFiles(picture)
}
/** Stores a picture in a field of the form on top. */
export async function addPicture(page: Page, label: string) {
  const stored = page.waitForResponse('**/mall/oss/upload')
  await upload(page, () => field(page, label).getByRole('button').last().click())
  await (await stored).finished()
}
/** Narrows a list by values of its filter popup. */
export async function chooseInPopup(page: Page, ...names: string[]) {
  await page.getByRole('button', { name: /^筛选/ }).click()
  const popup = page.locator('.popup-search')
  for (const name of names) await popup.getByRole('button', { name, exact: true }).click()
  await popup.getByRole('button', { name: '确定' }).click()
  await expect(popup).toBeHidden()
}
