/**
 * How smoothly a thousand goods scroll: `npx tsx scripts/scroll-speed.ts`, after `npm run build`.
 * The mall's home as a member sees it on a slow phone, under a thumb that never rests. Each card has a picture and
 * prices of its own. What breaks it: a page that listens for touches which it may stop, and a floating button in one
 * layer with a bar.
 */
import { finish, newPhone, platform, serveApp, slowLine, slowProcessor } from './slowPhone'

const { DIST: dist = 'dist' } = process.env
const total = 1000

const { goods, ids } = platform.world
const sample = goods.forSale()
for (let number = sample.length; number < total; number++) {
  const [one, id] = [sample[number % sample.length], ids.next()]
  goods.records.push({ ...one, id, pic: `${one.pic}?${id}` })
}

const phone = await newPhone('13800000001')
const page = await phone.newPage()
const cdp = await phone.newCDPSession(page)
await slowLine(cdp)
await page.goto(`${await serveApp(dist)}/#/pages/mall/mall`)

// From here on no locators: what they add to the page makes every touch wait for the page's own thread.
const pause = (time: number) => new Promise(resolve => setTimeout(resolve, time))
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

const limits: Record<string, boolean> = {}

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
  // A busy machine drops a frame now and then by itself; a page that holds up the thumb drops many.
  limits[`${name}, ${speed} px/s: 97 of 100 frames in time`] = dropped <= 0.03 * (shown + dropped)
}

while ((await cards()) < 6) await pause(100)
await slowProcessor(cdp)
await measure('pages arriving', -12_000, 2500)

await slowProcessor(cdp, 1)
while ((await cards()) < total) {
  await page.evaluate(() => document.querySelector('.scroller')!.scrollBy(0, 3000))
  await pause(50)
}
await pause(2000)
await slowProcessor(cdp)
for (const speed of [2500, 6000]) {
  await measure('a thousand held, up', 20_000, speed)
  await measure('a thousand held, down', -20_000, speed)
}
await finish(limits)
