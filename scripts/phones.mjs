/** `npm run phones`: builds the app and puts it, with its version, into the Android and the iOS project. */
import { readFileSync, writeFileSync } from 'node:fs'
import { installPackages, run, stop } from './setup.mjs'

installPackages()
const { loadEnv } = await import('vite')
const server = loadEnv('production', '.', 'VITE_').VITE_SERVER
// Paths are put straight behind it.
if (!/^https:\/\/[\w.-]+(:\d+)?(\/[\w.-]+)*$/.test(server ?? ''))
  stop('手机上的应用要知道平台服务器的 https 地址（末尾不带“/”）：VITE_SERVER=https://… npm run phones')

const { version, dependencies } = JSON.parse(readFileSync('package.json', 'utf8'))
// Phones and stores take a new version only with a higher number.
if (!/^\d+\.\d\.\d$/.test(version)) stop(`版本号 ${version} 的后两段只能各有一位数字，否则应用无法按顺序更新`)
const number = version.replaceAll('.', '')

const write = (file, values) =>
  writeFileSync(
    file,
    values.reduce((text, [place, value]) => text.replace(place, `$1${value}`), readFileSync(file, 'utf8')),
  )
write('android/app/build.gradle', [
  [/(versionCode ).*/, number],
  [/(versionName ).*/, `"${version}"`],
])
write('ios/App/App.xcodeproj/project.pbxproj', [
  [/(CURRENT_PROJECT_VERSION = ).*/g, `${number};`],
  [/(MARKETING_VERSION = ).*/g, `${version};`],
])

run('npx', ['vite', 'build', '--outDir', '.cache/phones', '--emptyOutDir', '--logLevel', 'warn'])
// Capacitor's tool wants a newer Node than the rest; it has the version of the parts that it puts together.
const cli = `@capacitor/cli@${dependencies['@capacitor/core']}`
run('npx', ['-y', '--loglevel=error', '-p', 'node@22', '-p', cli, 'cap', 'sync'])
