/** The files behind the page table, each loaded when its page first opens. */
import type { Component } from 'vue'
import { isReplaced } from '../platform/updates'
import type { PagePath } from './pages'

type Load = () => Promise<{ default: Component }>

const files = new Map<PagePath, Load>()
const loaded = new Map<PagePath, Component>()

/** Names the file of a page. The first one stands, so that tests can put a single piece of the app there. */
export const putBehind = (path: PagePath, load: Load) => void (files.has(path) || files.set(path, load))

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
  files.get(path)!().then(
    ({ default: component }) => {
      loaded.set(path, component)
      show(component)
    },
    async () => fail((await isReplaced()) ? 'replaced' : 'failed'),
  )
}
