/**
 * How smoothly a thousand goods scroll: `npx tsx scripts/scroll-speed.ts`, after `npm run build`.
 * The mall's home in a phone-sized Chromium, its processor slowed four times, under a thumb that never rests.
 */
import { createServer as createHttpServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { chromium } from '@playwright/test'
import { createServer } from '../server/app'
import { serve } from '../server/listener'

const { DIST: dist = 'dist', CHROMIUM: executablePath = '/usr/bin/chromium' } = process.env
const slower = 4
const total = 1000

const platform = createServer()
const { goods, ids } = platform.world
const sample = goods.forSale()
while (goods.forSale().length < total)
  goods.records.push(...sample.slice(0, total - goods.forSale().length).map(one => ({ ...one, id: ids.next() })))

const http = createHttpServer(serve(platform, [dist]))
await new Promise<void>(resolve => http.listen(0, '127.0.0.1', resolve))
const browser = await chromium.launch({ executablePath })
const page = await browser.newPage({
  viewport: { width: 390, height: 844 },
  deviceScaleFactor: 2,
  isMobile: true,
  hasTouch: true,
})
// The compiler names functions by a helper that the page does not have.
await page.addInitScript('globalThis.__name = named => named')
await page.addInitScript(() => localStorage.setItem('launchFlag', 'true'))
await page.goto(`http://127.0.0.1:${(http.address() as AddressInfo).port}/#/pages/mall/mall`)

// From here on no locators: what they add to the page makes every touch wait for the page's own thread.
const cdp = await page.context().newCDPSession(page)
const pause = (time: number) => new Promise(resolve => setTimeout(resolve, time))
const slow = (rate: number) => cdp.send('Emulation.setCPUThrottlingRate', { rate })
const cards = () => page.evaluate(() => document.querySelectorAll('.goods-card').length)

/** Swipes of 600 px, one after the other; a negative distance leads down the page. */
async function swipe(distance: number, speed: number) {
  const [from, way] = distance < 0 ? [750, -600] : [150, 600]
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    cdp.send('Input.dispatchTouchEvent', { type, touchPoints: y === undefined ? [] : [{ x: 195, y }] })
  for (let gone = 0; gone < Math.abs(distance); gone += 600) {
    const started = performance.now()
    await touch('touchStart', from)
    for (let part = 0; part < 1; await pause(6)) {
      part = Math.min(1, ((performance.now() - started) * speed) / 600_000)
      await touch('touchMove', from + part * way)
    }
    await touch('touchEnd')
  }
}

/** What the screen showed while the page was scrolled, as the browser itself counts it, and how long the page's frames took. */
async function measure(name: string, distance: number, speed: number) {
  const frames: { state: string; scroll_state: string; checkerboarded_needs_raster: boolean }[] = []
  const collect = ({ value }: { value: any[] }) =>
    frames.push(...value.flatMap(({ name, args }) => (name === 'PipelineReporter' && args.frame_reporter) || []))
  cdp.on('Tracing.dataCollected', collect)
  await page.evaluate(() => {
    const times: number[] = []
    Object.assign(window, { times })
    const note = (time: number) => times.push(time) && requestAnimationFrame(note)
    requestAnimationFrame(note)
  })
  await cdp.send('Tracing.start', {
    transferMode: 'ReportEvents',
    traceConfig: { includedCategories: ['cc', 'benchmark'] },
  })
  await swipe(distance, speed)
  const complete = new Promise(resolve => cdp.once('Tracing.tracingComplete', resolve))
  await cdp.send('Tracing.end')
  await complete
  cdp.off('Tracing.dataCollected', collect)

  const times = await page.evaluate(() => (window as any).times.splice(0) as number[])
  const lengths = times.slice(1).map((time, index) => Math.round(time - times[index]))
  lengths.sort((one, other) => one - other)
  const scrolled = frames.filter(({ scroll_state }) => scroll_state !== 'SCROLL_NONE')
  const shown = scrolled.filter(({ state }) => state.startsWith('STATE_PRESENTED')).length
  const dropped = scrolled.filter(({ state }) => state === 'STATE_DROPPED').length
  const blank = scrolled.filter(frame => frame.checkerboarded_needs_raster).length
  console.log(
    `${name}, ${speed} px/s: ${shown} frames shown, ${dropped} dropped, ${blank} with a blank part;`,
    `the page's own: median ${lengths[lengths.length >> 1]} ms, 95 % within ${lengths[Math.floor(lengths.length * 0.95)]} ms,`,
    `longest ${lengths.at(-1)} ms (${await cards()} cards)`,
  )
}

while ((await cards()) < 6) await pause(100)
await slow(slower)
await measure('pages arriving', -12_000, 2500)

await slow(1)
while ((await cards()) < total) {
  await page.evaluate(() => document.querySelector('.scroller')!.scrollBy(0, 3000))
  await pause(50)
}
await pause(2000)
await slow(slower)
for (const speed of [2500, 6000]) {
  await measure('a thousand held, up', 20_000, speed)
  await measure('a thousand held, down', -20_000, speed)
}
await browser.close()
http.closeAllConnections()
http.close()
