/**
 * How fast the mall's home stands on a phone: `npx tsx scripts/home-speed.ts`, after `npm run build`.
 * A phone-sized Chromium, its processor slowed four times, on a 4G line; first with an empty storage, then again.
 */
import { createServer as createHttpServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { chromium, type Page } from '@playwright/test'
import { createServer } from '../server/app'
import { serve } from '../server/listener'
import { userInfo } from '../server/world/people'

const { DIST: dist = 'dist', CHROMIUM: executablePath = '/usr/bin/chromium' } = process.env
const slower = 4
const line = { offline: false, latency: 60, downloadThroughput: 9e6 / 8, uploadThroughput: 9e6 / 8 }

/** What is there once a block is filled, its pictures included. */
const blocks = {
  categories: '.category-strip .strip img',
  pavilions: '.pavilion-pages .page img',
  'new goods': '.new-and-picked .new .h-image',
  shops: '.new-and-picked .picked .h-image',
  goods: '.goods-card .pic',
}

/** Runs in the page: notes when each block is filled, and whatever moves. */
function watchPage(blocks: Record<string, string>) {
  const seen: Record<string, number> = {}
  const moved: { by: number; what: string[] }[] = []
  Object.assign(window, { seen, moved })
  new PerformanceObserver(list => {
    for (const shift of list.getEntries() as any[])
      moved.push({ by: shift.value, what: shift.sources.map(({ node }: any) => node?.className || node?.nodeName) })
  }).observe({ type: 'layout-shift', buffered: true })
  const look = () => {
    for (const [name, selector] of Object.entries(blocks))
      if (!seen[name] && document.querySelector<HTMLImageElement>(selector)?.naturalWidth)
        seen[name] = Math.round(performance.now())
    requestAnimationFrame(look)
  }
  look()
}

async function start(page: Page, url: string) {
  const cdp = await page.context().newCDPSession(page)
  await cdp.send('Network.enable')
  await cdp.send('Network.emulateNetworkConditions', line)
  await cdp.send('Emulation.setCPUThrottlingRate', { rate: slower })
  const kinds = new Map<string, string>()
  const bytes: Record<string, number> = {}
  cdp.on('Network.responseReceived', ({ requestId, type }) => kinds.set(requestId, type))
  cdp.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    const kind = kinds.get(requestId) ?? 'Other'
    bytes[kind] = (bytes[kind] ?? 0) + encodedDataLength
  })
  await page.goto(url)
  await page.waitForTimeout(5000)
  // Further pages come while the user goes down.
  for (let screen = 1; screen <= 8; screen++) {
    await page.locator('.scroller').evaluate(box => box.scrollBy({ top: 700, behavior: 'smooth' }))
    await page.waitForTimeout(1000)
  }
  const { seen, moved, painted } = await page.evaluate(() => ({
    ...(window as any as { seen: Record<string, number>; moved: { by: number; what: string[] }[] }),
    painted: Math.round(performance.getEntriesByName('first-contentful-paint')[0].startTime),
  }))
  const kilobytes = Object.entries(bytes).map(([kind, count]) => `${kind} ${(count / 1000).toFixed(1)} KB`)
  console.log(`  first paint ${painted} ms; filled:`, seen)
  console.log(`  loaded: ${kilobytes.join(', ')}`)
  console.log(`  layout shift ${moved.reduce((sum, { by }) => sum + by, 0).toFixed(4)}`, moved)
  await cdp.detach()
}

const platform = createServer()
const http = createHttpServer(serve(platform, [dist]))
await new Promise<void>(resolve => http.listen(0, '127.0.0.1', resolve))
const url = `http://127.0.0.1:${(http.address() as AddressInfo).port}/#/pages/mall/mall`
const browser = await chromium.launch({ executablePath })

for (const phone of ['', '13800000001']) {
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 2,
    isMobile: true,
    hasTouch: true,
  })
  // The compiler names functions by a helper that the page does not have.
  await context.addInitScript('globalThis.__name = named => named')
  await context.addInitScript(watchPage, blocks)
  const member = platform.world.people.byPhone(phone)
  if (member) {
    const login = {
      token: `Bearer ${platform.world.people.token(member)}`,
      userInfo: JSON.stringify(userInfo(member, 1)),
    }
    await context.addInitScript(stored => Object.assign(localStorage, stored), login)
  }
  for (const run of ['first start', 'second start']) {
    console.log(`${member?.nickname ?? 'visitor'}, ${run}`)
    const page = await context.newPage()
    await start(page, url)
    await page.close()
  }
  await context.close()
}
await browser.close()
http.closeAllConnections()
http.close()
