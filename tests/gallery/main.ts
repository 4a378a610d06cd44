/** The app with a single piece of it as its first page, for tests and for looking at. */
import type { Component } from 'vue'
import { putBehind } from '../../src/core/pageFiles'

const pieces = import.meta.glob<{ default: Component }>('./pieces/*.vue')
const name = new URLSearchParams(location.hash.split('?')[1]).get('piece')
putBehind('packages/me/setting/setting', pieces[`./pieces/${name}.vue`])
void import('../../src/main')
