/** Every test has the app to itself, with a platform and a world of its own behind it. */
import { createServer as createHttpServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { test as base, type Locator, type Page } from '@playwright/test'
import type { PageUrl } from '../src/core/pages'
import { createServer, type PlatformServer } from '../server/app'
import { serve } from '../server/listener'
import { userInfo } from '../server/world/people'

/** Another build than the usual one can be tried: `DIST=.cache/mine npx playwright test`. */
const { DIST: dist = 'dist', GALLERY: gallery = '.cache/gallery' } = process.env

interface App {
  platform: PlatformServer
  /** Which built folders the browser is served from. */
  folders: string[]
  /** Opens a page by its address, as a visitor or as the sample account with this phone number. */
  open: (url: PageUrl, phone?: string) => Promise<Page>
  /** The same in a browser of its own, for a second user of the same world. */
  openBeside: (url: PageUrl, phone?: string) => Promise<Page>
}

export const test = base.extend<App>({
  page: async ({ page }, use) => {
    await use(page)
    // Calls that a test has held up may still be on their way when it ends.
    await page.unrouteAll({ behavior: 'ignoreErrors' })
  },
  platform: async ({}, use) => use(createServer({ keepsLog: true })),
  folders: async ({}, use) => use([dist]),
  baseURL: async ({ platform, folders }, use) => {
    const http = createHttpServer(serve(platform, folders))
    await new Promise<void>(resolve => http.listen(0, '127.0.0.1', resolve))
    await use(`http://127.0.0.1:${(http.address() as AddressInfo).port}`)
    http.closeAllConnections()
    http.close()
  },
  open: async ({ page, platform }, use) => use((url, phone) => openAs(page, platform, url, phone)),
  openBeside: async ({ browser, platform }, use) =>
    use(async (url, phone) => openAs(await browser.newPage(), platform, url, phone)),
})

async function openAs(page: Page, { world: { people } }: PlatformServer, url: PageUrl, phone?: string) {
  const member = phone && people.byPhone(phone)
  const stored: Record<string, string> = { launchFlag: 'true' }
  if (member) {
    stored.token = `Bearer ${people.token(member)}`
    stored.userInfo = JSON.stringify({ ...userInfo(member, 1), auths: [] })
    stored.address = JSON.stringify(member.addresses)
  }
  await page.addInitScript(entries => {
    // Once a tab: what the app itself stores or clears later stands.
    if (sessionStorage.getItem('prepared')) return
    sessionStorage.setItem('prepared', 'yes')
    Object.entries(entries).forEach(([key, text]) => localStorage.setItem(key, text))
  }, stored)
  await page.goto(`/#${url}`)
  return page
}

/** Tests of single pieces of the app: `openPiece('picker')` shows `tests/gallery/pieces/picker.vue`. */
export const galleryTest = test.extend<{ openPiece: (piece: string, phone?: string) => Promise<Page> }>({
  folders: async ({}, use) => use([gallery, dist]),
  openPiece: async ({ open }, use) => use((piece, phone) => open(`/packages/me/setting/setting?piece=${piece}`, phone)),
})

/** The screen on top: those below it, and the one that is just leaving, are still there. */
export const top = (page: Page) => page.locator('.screen:not([inert], .slide-leave-active)')
/** What has just appeared ignores a tap on the spot of the last one, as of a double tap: people look first, and so do tests. */
export const look = (page: Page) => page.waitForTimeout(500)
/** The next such call arrives, its answer does not. */
export const loseAnswer = (page: Page, path: string) =>
  page.route(
    `**${path}`,
    // The test may be over by then.
    route =>
      route
        .fetch()
        .then(() => route.abort())
        .catch(() => {}),
    { times: 1 },
  )
export { expect } from '@playwright/test'

/** On the login page. */
export async function logIn(page: Page, phone: string) {
  await top(page).getByPlaceholder('请输入手机号码').fill(phone)
  await top(page).getByPlaceholder('请输入密码').fill('abc123')
  await top(page).getByRole('checkbox').check()
  await top(page).getByRole('button', { name: '登录', exact: true }).click()
}

/** On the tab 我的. */
export async function logOut(page: Page) {
  await top(page).getByRole('button', { name: '更多' }).click()
  await page.getByText('退出登录').click()
  await page.getByRole('button', { name: '确认' }).click()
  await base.expect(top(page).getByText('点击登录')).toBeVisible()
}

/** A finger on the screen; without a place it is lifted. */
export async function fingerOn(page: Page) {
  const session = await page.context().newCDPSession(page)
  return (type: 'touchStart' | 'touchMove' | 'touchEnd', x?: number, y = 0) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints: x === undefined ? [] : [{ x, y }] })
}

export async function pullDown(page: Page) {
  const touch = await fingerOn(page)
  await touch('touchStart', 20, 300)
  for (const y of [350, 400, 450, 500, 550]) await touch('touchMove', 20, y)
  await touch('touchEnd')
}

/** Slides a row to the left. */
export async function slide(page: Page, row: Locator, distance: number) {
  await row.scrollIntoViewIfNeeded()
  const { x, y, width } = (await row.boundingBox())!
  const touch = await fingerOn(page)
  const start = x + width - 20
  await touch('touchStart', start, y + 40)
  for (const part of [0.1, 0.4, 0.7, 1]) await touch('touchMove', start - distance * part, y + 42)
  await touch('touchEnd')
}

/** Rests on a card until its mask is there. */
export async function hold(page: Page, card: Locator) {
  const { x, y } = (await card.boundingBox())!
  const touch = await fingerOn(page)
  await touch('touchStart', x + 40, y + 60)
  await base.expect(card.getByText('不感兴趣')).toBeVisible()
  await touch('touchEnd')
}
