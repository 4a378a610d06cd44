import { expect, galleryTest as test, look, top } from './app'

test('screens keep their place, and each hears of its life in order', async ({ openPiece }) => {
  const page = await openPiece('screens')
  const notes = () => page.evaluate(() => (window as any).notes.splice(0))
  const scrolled = () =>
    page
      .locator('.scroller')
      .first()
      .evaluate(box => box.scrollTop)

  await page.getByRole('button', { name: '打开' }).click()
  const place = await scrolled()
  expect(place).toBeGreaterThan(1000)
  await expect(top(page).getByText('页面 B & C=D')).toBeVisible()
  expect(await notes()).toEqual([
    'A load none',
    'A show',
    'A init',
    'A hide',
    'B & C=D load none',
    'B & C=D show',
    'B & C=D init',
  ])

  await top(page).getByRole('button', { name: '返回上页' }).click()
  await expect(top(page).getByText('页面 A')).toBeVisible()
  expect(await notes()).toEqual(['B & C=D unload', 'A show', 'A init'])
  expect(await scrolled()).toBe(place)

  // The browser's own buttons do the same, without the reload that only `back` asks for.
  await page.goForward()
  await expect(top(page).getByText('页面 B & C=D')).toBeVisible()
  await page.goBack()
  await expect(top(page).getByText('页面 A')).toBeVisible()
  expect((await notes()).slice(-2)).toEqual(['B & C=D unload', 'A show'])
  expect(await scrolled()).toBe(place)

  // A page that was opened by its address alone leads back to the mall.
  await top(page).getByRole('button', { name: '返回', exact: true }).click()
  await expect(top(page).getByRole('button', { name: '商城' })).toHaveAttribute('aria-current', 'page')
})

test('what a call brings back opens and closes pages only while its own page is on top', async ({ openPiece }) => {
  const page = await openPiece('screens')
  const notes = () => page.evaluate(() => (window as any).notes)
  const tap = (name: string) => top(page).getByRole('button', { name, exact: true }).click()
  const answer = () => page.evaluate(() => (window as any).answer())

  // Left while it was saving: the page below loads what was saved, and stays.
  await tap('打开')
  await tap('保存')
  await tap('返回')
  await expect(top(page).getByText('页面 A')).toBeVisible()
  await answer()
  await expect.poll(async () => (await notes()).slice(-2)).toEqual(['B & C=D saved', 'A init'])
  await expect(top(page).getByText('页面 A')).toBeVisible()

  // Covered while it was saving or looking: nothing happens to the page above, and what is done makes room later.
  await tap('打开')
  await tap('保存')
  await look(page)
  await tap('打开')
  await answer()
  await tap('查找')
  await tap('返回')
  await expect(top(page).getByText('页面 A')).toBeVisible()
  await answer()
  await expect.poll(async () => (await notes()).at(-1)).toBe('B & C=D found')
  await expect(top(page).getByText('页面 A')).toBeVisible()
})
