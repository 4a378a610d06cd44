import { defineConfig } from '@playwright/test'

export default defineConfig({
  testDir: 'tests',
  outputDir: '.cache/test-results',
  fullyParallel: true,
  // Each test waits half of its time.
  workers: '75%',
  timeout: 60_000,
  expect: { timeout: 10_000 },
  // A busy machine can be late with a sound or a picture; a real fault fails twice.
  retries: 1,
  reporter: [['list']],
  use: {
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 2,
    isMobile: true,
    hasTouch: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    // A page that has just been opened may still be on its way when the first tap waits for it.
    actionTimeout: 20_000,
    launchOptions: { executablePath: process.env.CHROMIUM || '/usr/bin/chromium' },
  },
})
