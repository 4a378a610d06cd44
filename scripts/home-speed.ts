/**
 * How fast the mall's home stands on a slow phone: `npx tsx scripts/home-speed.ts`, after `npm run build`.
 * Its categories are timed beside those of an empty app on the same stack, in turns: a busy machine slows both.
 */
import type { Page } from '@playwright/test'
import { build } from 'vite'
import { finish, newPhone, serveApp, slowLine, slowProcessor } from './slowPhone'

const { DIST: dist = 'dist', ROUNDS: rounds = 15 } = process.env
const users = { visitor: '', member: '13800000001' }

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
type Watched = { seen: Record<string, number>; moved: { by: number; what: string[] }[] }

async function open(page: Page, url: string) {
  const cdp = await page.context().newCDPSession(page)
  await slowLine(cdp)
  await slowProcessor(cdp)
  await page.addInitScript(watchPage, blocks)
  const kinds = new Map<string, string>()
  const kilobytes: Record<string, number> = {}
  cdp.on('Network.responseReceived', ({ requestId, type }) => kinds.set(requestId, type))
  cdp.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    const kind = kinds.get(requestId) ?? 'Other'
    kilobytes[kind] = (kilobytes[kind] ?? 0) + encodedDataLength / 1000
  })
  await page.goto(`${url}/#/pages/mall/mall`)
  return kilobytes
}

/** When the categories stand on a phone that has never seen the app. */
async function categoriesAt(url: string, number?: string) {
  const phone = await newPhone(number)
  const page = await phone.newPage()
  await open(page, url)
  const time = await page.waitForFunction(() => (window as any as Watched).seen.categories)
  const milliseconds = (await time.jsonValue()) as number
  await phone.close()
  return milliseconds
}
const median = (times: number[]) => times.toSorted((one, other) => one - other)[times.length >> 1]

/** Everything that a start loads and shows, and what moves while the user goes down. */
async function watchStart(page: Page, url: string) {
  const kilobytes = await open(page, url)
  await page.waitForFunction(() => (window as any as Watched).seen.categories)
  // What comes later, such as the page of goods, holds up nobody.
  const { Script: script = 0, Stylesheet: styles = 0 } = kilobytes
  await page.waitForTimeout(5000)
  for (let screen = 1; screen <= 8; screen++) {
    await page.locator('.scroller').evaluate(box => box.scrollBy({ top: 700, behavior: 'smooth' }))
    await page.waitForTimeout(1000)
  }
  const { seen, moved } = await page.evaluate(() => {
    const { seen, moved } = window as any as Watched
    return { seen, moved }
  })
  console.log('  filled, in ms:', seen)
  console.log('  loaded, in KB:', kilobytes)
  console.log('  moved:', moved)
  console.log(`  until the categories stood: ${script.toFixed()} KB of script, ${styles.toFixed()} KB of styles`)
  return { script, styles, moved: moved.length }
}

await build({
  root: 'scripts/empty-app',
  configFile: false,
  logLevel: 'warn',
  build: { target: 'es2022', outDir: '../../.cache/empty-app', emptyOutDir: true },
})
const [app, emptyApp] = [await serveApp(dist), await serveApp('.cache/empty-app')]

const times: Record<string, number[]> = { empty: [], visitor: [], member: [] }
for (let round = 0; round < Number(rounds); round++) {
  times.empty.push(await categoriesAt(emptyApp))
  for (const [user, number] of Object.entries(users)) times[user].push(await categoriesAt(app, number))
}
console.log('categories, in ms:', times)

const limits: Record<string, boolean> = {}
for (const [user, number] of Object.entries(users)) {
  const ratio = median(times[user]) / median(times.empty)
  console.log(`${user}: ${ratio.toFixed(2)} times the empty app's`)
  limits[`${user}: categories at most 1.2 times as late as in an empty app`] = ratio <= 1.2
  const phone = await newPhone(number)
  for (const start of ['first start', 'second start']) {
    console.log(`${user}, ${start}`)
    const page = await phone.newPage()
    const { script, styles, moved } = await watchStart(page, app)
    limits[`${user}, ${start}: 100 KB of script, 40 KB of styles`] = script <= 100 && styles <= 40
    limits[`${user}, ${start}: nothing moves`] = moved === 0
    await page.close()
  }
  await phone.close()
}
await finish(limits)
