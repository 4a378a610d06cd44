/** Forms as a user fills them in. */
import type { Page } from '@playwright/test'
import { top } from './app'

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
