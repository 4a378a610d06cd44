import type { Page } from '@playwright/test'
import { expect, test, top } from './app'
import type { PageUrl } from '../src/core/pages'

const category = (page: string, name: string) =>
  `/packages/localService/${page}/${page}?name=${name}&region=430102&regionText=芙蓉区` as PageUrl
/** What the page has asked the server for, since the last look. */
function asked(page: Page) {
  const calls: string[] = []
  page.on('request', request => {
    const { pathname, search } = new URL(request.url())
    if (/service\/(list|top)/.test(pathname)) calls.push(decodeURIComponent(pathname.slice(14) + search))
  })
  return () => calls.splice(0)
}

test('tabs and chips ask for the same offers again; another district shows its own, below the same best ones', async ({
  open,
  page,
}) => {
  const calls = asked(page)
  await open(category('labelScenicSpots', '景点游玩'))
  const screen = top(page)
  const offers = screen.locator('.service-card')
  await expect(offers.first()).toBeVisible()
  const first = 'list?pageNum=1&serveTypeName=景点游玩&region=430102'
  expect(calls()).toEqual([first, 'top?1=1&region=430102&serveTypeName=景点游玩'])
  const best = await screen.locator('.offers-block').first().innerText()
  expect(best).toContain('top 10')

  await screen.getByRole('tab', { name: '走进大自然' }).click()
  await expect(screen.getByRole('button', { name: '交通方便' })).toBeHidden()
  await screen.getByRole('tab', { name: '为您推荐' }).click()
  await screen.getByRole('button', { name: '交通方便' }).click()
  await expect(offers.first()).toBeVisible()
  expect(calls()).toEqual([first, first, first])

  await screen.getByText('芙蓉区').click()
  await page.locator('.van-picker-column').nth(2).getByText('岳麓区', { exact: true }).click()
  await page.getByRole('button', { name: '确认' }).click()
  await expect(screen.locator('.area-choice')).toContainText('岳麓区')
  await expect.poll(calls).toEqual([first.replace('102', '104')])
  expect(await screen.locator('.offers-block').first().innerText()).toBe(best)

  await screen.getByText('top 1', { exact: true }).click()
  await expect(page).toHaveURL(/workerProductDetail\?serviceId=\d+/)
})
