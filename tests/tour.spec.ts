/** Opens every page of `tour.ts` and looks for what none may have; `npm run photos` also photographs them. */
import { readdirSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { isPage, pages } from '../src/core/pages'
import { expect, test, top } from './app'
import { addressOf, tour } from './tour'

const { PHOTOS: photos = '', PAGES: wanted = '', TYPE: type = '100', WIDTH: width = '390', SCALE: scale } = process.env
const isWanted = (area: string, path: string) =>
  !wanted || wanted.split(' ').some(part => part === area || path.includes(part))
const stops = Object.entries(tour).flatMap(([area, pages]) => pages.filter(([path]) => isWanted(area, path)))
const place = { latitude: 28.1941, longitude: 112.9826 }
/** As the phone has kept it since the app last looked where it is. */
const region = { ...place, province: '湖南省', city: '长沙市', district: '芙蓉区', region: '430102' }
test.use({ permissions: ['geolocation'], geolocation: place, viewport: { width: Number(width), height: 844 } })

/** Each test has a browser and a world to itself, so it opens several pages of one user. */
const pagesInTest = 12
/** How long a page may take to open, and again to come to rest; only one that never does needs it. */
const patience = 30_000

/** Notes what goes wrong on any page opened in the tab, and knows when nothing is on its way any more. */
function watch(page: Page) {
  const faults: string[] = []
  let running = 0
  let lastChange = 0
  const changed = (by: number) => {
    running = Math.max(0, running + by)
    lastChange = Date.now()
  }
  page.on('pageerror', error => faults.push(String(error)))
  page.on('console', message => {
    // The answer that failed is noted below, with its address.
    if (message.type() === 'error' && !message.text().startsWith('Failed to load')) faults.push(message.text())
  })
  page.on('request', () => changed(1))
  page.on('requestfailed', () => changed(-1))
  page.on('requestfinished', async request => {
    const response = await request.response()
    const { pathname } = new URL(request.url())
    if (response && response.status() >= 400) faults.push(`${response.status()} ${pathname}`)
    else if (pathname.startsWith('/mall/')) {
      const { code, message } = await response!.json().catch(() => ({ code: 200 }))
      if (code !== 200) faults.push(`${pathname}: ${message}`)
    }
    changed(-1)
  })
  const isSettled = async () => !running && Date.now() - lastChange > 150 && (await page.evaluate(stands))
  /** Whether the page came to rest in time. */
  const settled = () =>
    expect
      .poll(isSettled, { intervals: [50], timeout: patience })
      .toBe(true)
      .then(
        () => true,
        () => false,
      )
  return { faults, settled }
}

/** Whether all that is in sight is there; what lies further down may wait until somebody scrolls. Runs in the page. */
function stands() {
  const inSight = (element: Element) => {
    const { top, bottom, left, right, width } = element.getBoundingClientRect()
    return width > 0 && top < innerHeight && bottom > 0 && left < innerWidth && right > 0
  }
  const awaited = [
    ...[...document.images].filter(picture => !picture.complete),
    ...document.querySelectorAll('.awaited, .list-skeleton, .page-loading'),
  ]
  return !awaited.some(inSight)
}

/** What can be seen to be wrong; runs in the page. */
function look(screen: Element) {
  const faults: string[] = []
  const name = ({ tagName, className, textContent }: Element) =>
    `${tagName.toLowerCase()}.${String(className).split(' ').join('.')} "${textContent?.trim().slice(0, 20)}"`
  const cuts = (element: Element) => getComputedStyle(element).overflowX !== 'visible'
  const frame = screen.querySelector('.layout') ?? screen

  const hidden = (element: Element) => {
    for (let box = element.parentElement; box && box !== frame && frame.contains(box); box = box.parentElement)
      if (cuts(box)) return true
    return false
  }
  const wide = [...frame.querySelectorAll('*')].filter(element => {
    const { left, right, width, height } = element.getBoundingClientRect()
    return width && height && (right > innerWidth + 1 || left < -1) && !hidden(element)
  })
  if (wide.length) faults.push(`wider than the screen: ${name(wide[0])}`)

  const content = screen.querySelector<HTMLElement>('.content') ?? (screen as HTMLElement)
  if (!content.innerText.trim() && !content.querySelector('img, canvas, iframe')) faults.push('nothing below the bar')
  if (screen.querySelector('[src="/static/failed.png"]')) faults.push('could not load')
  return faults
}

for (const phone of new Set(stops.map(([, phone = '']) => phone))) {
  const own = stops.filter(([, by = '']) => by === phone)
  for (let first = 0; first < own.length; first += pagesInTest)
    test(`pages ${first + 1} and on as ${phone || 'a visitor'}`, async ({ open, page, platform, baseURL }) => {
      const pages = own.slice(first, first + pagesInTest)
      test.setTimeout((pages.length + 1) * 2 * patience)
      const { faults, settled } = watch(page)
      await page.addInitScript(region => localStorage.setItem('region', region), JSON.stringify(region))
      await page.addInitScript(type => {
        const sheet = new CSSStyleSheet()
        sheet.replaceSync(`:root { -webkit-text-size-adjust: ${type}% }`)
        document.adoptedStyleSheets.push(sheet)
      }, type)
      const found: Record<string, string[]> = {}
      for (const [index, stop] of pages.entries()) {
        const [path] = stop
        await page.goto('about:blank')
        faults.splice(0)
        await open(addressOf(stop, platform.world, baseURL!), phone)
        await expect(top(page).locator('.h-layout, .dark-frame')).toBeVisible({ timeout: patience })
        const isStill = await settled()
        const seen = await top(page).evaluate(look)
        if (!isStill) seen.push('still loading')
        if (!page.url().includes(path)) seen.push(`led to ${page.url()}`)
        const side = own.slice(0, first + index).filter(([other]) => other === path).length
        const name = [...path.split('/').slice(1), phone, side ? side + 1 : ''].join(' ').trim()
        if (photos) await page.screenshot({ path: `${photos}/${name}.png`, scale: scale === 'device' ? scale : 'css' })
        if (faults.length + seen.length) found[path] = [...faults, ...seen]
      }
      expect(found).toEqual({})
    })
}

test('every page has a file and is on the tour', () => {
  test.skip(!!wanted)
  const built = readdirSync('src', { recursive: true, encoding: 'utf8' })
    .map(file => file.replaceAll('\\', '/').replace(/\.vue$/, ''))
    .filter(isPage)
  const known = Object.keys(pages).sort()
  expect(built.sort()).toEqual(known)
  expect([...new Set(stops.map(([path]) => path))].sort()).toEqual(known)
})
