/**
 * The files behind the page table, each loaded when its page first opens. A page's file lies at the page's own
 * path; the pieces beside it carry a hyphen in their names and are no pages.
 */
import type { Component } from 'vue'
import { isReplaced } from '../platform/updates'
import type { PagePath } from './pages'

const files = import.meta.glob<{ default: Component }>([
  '../pages/**/*.vue',
  '../packages/**/*.vue',
  '!../**/*-*.vue',
  // It is in the start-up file already.
  '!../pages/mall/mall.vue',
])
const loaded = new Map<PagePath, Component>()

/** Puts another file behind a page: the first tab's at the start, and in tests a single piece of the app. */
export const standIn = (path: PagePath, load: () => Promise<{ default: Component }>) =>
  void (files[`../${path}.vue`] = load)

/** There was no line, or a newer version of the app has replaced the file. */
export type PageTrouble = 'failed' | 'replaced'

/** Fetches a page's file before anybody opens it. */
export const fetchAhead = (path: PagePath) =>
  loadPage(
    path,
    () => {},
    () => {},
  )

/** Hands over the page's component: at once when the page has been open before. */
export function loadPage(path: PagePath, show: (component: Component) => void, fail: (trouble: PageTrouble) => void) {
  const ready = loaded.get(path)
  if (ready) return show(ready)
  files[`../${path}.vue`]().then(
    ({ default: component }) => {
      loaded.set(path, component)
      show(component)
    },
    async () => fail((await isReplaced()) ? 'replaced' : 'failed'),
  )
}
