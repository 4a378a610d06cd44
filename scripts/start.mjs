/** `npm start`: installs and builds what changed, then serves app and platform on one address. */
import { build, installPackages, run } from './setup.mjs'

installPackages()
if (process.argv[2] === 'dev') run('npx', ['vite'])
else {
  build()
  run('node', ['--import', 'tsx', 'server/main.ts'])
}
