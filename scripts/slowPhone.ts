/** A phone-sized Chromium on a 4G line, its processor slowed four times, before a platform of its own. */
import { createServer as createHttpServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { chromium, type CDPSession } from '@playwright/test'
import { createServer } from '../server/app'
import { serve } from '../server/listener'
import { userInfo } from '../server/world/people'

const { CHROMIUM: executablePath = '/usr/bin/chromium' } = process.env
const line = { offline: false, latency: 60, downloadThroughput: 9e6 / 8, uploadThroughput: 9e6 / 8 }

export const platform = createServer()
const browser = await chromium.launch({ executablePath })

/** Serves a built app, and tells its address. */
export async function serveApp(folder: string) {
  const http = createHttpServer(serve(platform, [folder]))
  await new Promise<void>(resolve => http.listen(0, '127.0.0.1', resolve))
  return `http://127.0.0.1:${(http.address() as AddressInfo).port}`
}

/** A phone on which nothing is stored yet but, with a number, the login of that sample account. */
export async function newPhone(number = '') {
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 2,
    isMobile: true,
    hasTouch: true,
  })
  // The compiler names functions by a helper that the page does not have.
  await context.addInitScript('globalThis.__name = named => named')
  const { people } = platform.world
  const member = people.byPhone(number)
  const login = member && {
    token: `Bearer ${people.token(member)}`,
    userInfo: JSON.stringify(userInfo(member, 1)),
  }
  await context.addInitScript(stored => Object.assign(localStorage, stored), { launchFlag: 'true', ...login })
  return context
}

export async function slowLine(cdp: CDPSession) {
  await cdp.send('Network.enable')
  await cdp.send('Network.emulateNetworkConditions', line)
}
export const slowProcessor = (cdp: CDPSession, rate = 4) => cdp.send('Emulation.setCPUThrottlingRate', { rate })

/** Ends the run, as a failure where a limit is broken. */
export async function finish(limits: Record<string, boolean>) {
  await browser.close()
  const broken = Object.keys(limits).filter(limit => !limits[limit])
  for (const limit of broken) console.error(`Broken: ${limit}`)
  process.exit(broken.length && 1)
}
