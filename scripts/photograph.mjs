import { spawnSync } from 'node:child_process'
import { mkdirSync, rmSync } from 'node:fs'
import { build, findChromium } from './setup.mjs'

/**
 * Empties a folder and has the tour photograph into it the pages whose path holds one of the words, or that belong to an
 * area of that name, or all. `scale` is "css", or "device" for twice as many dots. Answers how the tour went.
 */
export function photograph(folder, words, { type = '100', width = 390, scale = 'css' } = {}) {
  rmSync(folder, { recursive: true, force: true })
  mkdirSync(folder, { recursive: true })
  build()
  const env = {
    ...process.env,
    CHROMIUM: findChromium(),
    PHOTOS: folder,
    PAGES: words.join(' '),
    TYPE: type,
    WIDTH: String(width),
    SCALE: scale,
  }
  return spawnSync('npx', ['playwright', 'test', 'tests/tour.spec.ts'], { stdio: 'inherit', env }).status ?? 1
}
