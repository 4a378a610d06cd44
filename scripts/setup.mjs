/** Brings what a fresh machine lacks; everything here is a no-op the second time. */
import { execFileSync, spawnSync } from 'node:child_process'
import { existsSync, readdirSync, statSync } from 'node:fs'
import { delimiter, join } from 'node:path'

export const stop = message => {
  console.error(message)
  process.exit(1)
}

export function run(command, args, env = {}) {
  const { status, error } = spawnSync(command, args, { stdio: 'inherit', env: { ...process.env, ...env } })
  if (error) stop(`${command} 无法运行：${error.message}`)
  if (status) process.exit(status)
}

const time = path => (existsSync(path) ? statSync(path).mtimeMs : 0)

/** The newest change below some files and folders. */
const newest = paths =>
  Math.max(
    ...paths.map(path =>
      existsSync(path) && statSync(path).isDirectory()
        ? newest([...readdirSync(path).map(name => join(path, name)), ''])
        : time(path),
    ),
  )

export function installPackages() {
  if (Number(process.versions.node.split('.')[0]) < 20) stop(`需要 Node 20.19 或更新的版本，当前为 ${process.version}`)
  if (time('package-lock.json') <= time('node_modules/.package-lock.json')) return
  run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'])
}

const sources = ['src', 'vite.config.ts', 'package-lock.json']

export function build() {
  const changed = newest([...sources, 'public', 'index.html']) > time('dist/index.html')
  if (changed) run('npx', ['vite', 'build', '--logLevel', 'warn'])
}

/** The single pieces of the app that tests look at. */
export function buildGallery() {
  const changed = newest([...sources, 'tests/gallery']) > time('.cache/gallery/index.html')
  if (changed) run('npx', ['vite', 'build', '--config', 'tests/gallery/vite.config.ts', '--logLevel', 'warn'])
}

/**
 * The browser of the tests: named by CHROMIUM, on the PATH, or from Debian's packages. The one without windows opens a
 * page twice as fast.
 */
export function findChromium() {
  const onPath = names =>
    names.flatMap(name => process.env.PATH.split(delimiter).map(folder => join(folder, name))).find(existsSync)
  const shell = 'chromium-headless-shell'
  const any = [shell, 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']
  if (process.env.CHROMIUM) return process.env.CHROMIUM
  if (onPath([shell])) return onPath([shell])
  const hint = '测试需要 Chromium：请安装它，或用 CHROMIUM=路径 指明'
  if (process.getuid?.() !== 0 || !existsSync('/usr/bin/apt-get')) return onPath(any) ?? stop(hint)
  try {
    console.log('正在安装 Chromium …')
    const options = {
      stdio: ['ignore', 'ignore', 'inherit'],
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    }
    execFileSync('apt-get', ['update', '-qq'], options)
    execFileSync('apt-get', ['install', '-y', '-qq', shell, 'fonts-noto-cjk'], options)
  } catch {
    // Another one may be there.
  }
  return onPath(any) ?? stop(hint)
}
