/** `npm test`: everything, on a machine that has nothing but Node. */
import { build, buildGallery, findChromium, installPackages, run } from './setup.mjs'

installPackages()
build()
buildGallery()
run('npx', ['vitest', 'run'])
run('npx', ['playwright', 'test'], { CHROMIUM: findChromium() })
