/** What a page, or a piece of one, asks of the screen that it stands on. */
import { computed, inject, onMounted, onUnmounted, ref, watch, type InjectionKey } from 'vue'
import { addLayer } from '../platform/layers'
import { onNetworkChange } from '../platform/network'
import { storage } from '../platform/storage'
import { roleNames } from '../types/user'
import { parseJson } from '../utils/json'
import { runHook, runHookOf, topScreen, type PageHooks, type Screen } from './stack'

export const screenKey: InjectionKey<Screen> = Symbol('screen')
export const useScreen = () => inject(screenKey)!

/**
 * Joins the life of the screen. What mounts after the page has loaded gets its `onLoad` and `init` then;
 * what is removed earlier than the page hears nothing more.
 */
export function usePage(hooks: PageHooks) {
  const screen = useScreen()
  screen.hooks.push(hooks)
  onMounted(() => {
    if (!screen.loaded) return
    runHookOf(screen, hooks, 'onLoad', screen.options)
    runHookOf(screen, hooks, 'init')
  })
  onUnmounted(() => {
    screen.hooks = screen.hooks.filter(other => other !== hooks)
  })
}

/** For a page whose records others change too, such as orders: it loads again whenever its user comes back to it. */
export function useLive() {
  const screen = useScreen()
  usePage({ onShow: () => void (screen.asOf = -1) })
}

type Readers = Record<string, (text: string) => unknown>
type Read<R extends Readers> = { [Key in keyof R]?: Exclude<ReturnType<R[Key]>, undefined> }

/**
 * The page's query, each key read as it is meant: `useQuery({ id: Number, region: String })`. Absent are also the
 * texts "undefined" and "null", which unset values become on their way, the empty text, and what is no number.
 */
export function useQuery<R extends Readers>(readers: R): Read<R> {
  const { options } = useScreen()
  const read = Object.entries(readers).flatMap(([key, reader]) => {
    const text = options[key]
    if (text === undefined || text === '' || text === 'undefined' || text === 'null') return []
    const value = reader === Boolean ? text !== 'false' && text !== '0' : reader(text)
    return value === undefined || Number.isNaN(value) ? [] : [[key, value]]
  })
  return Object.fromEntries(read)
}

/**
 * What a page notes for itself under a name, and finds again when it is reloaded or the browser comes back to it. The
 * latest notes of all pages are kept.
 */
export function usePageNote<T>(name: string) {
  const key = `${name} ${useScreen().entry}`
  const notes = () => parseJson<[string, T][]>(storage.get('notes'), [])
  return {
    read: () => notes().find(([other]) => other === key)?.[1],
    write(note: T | undefined) {
      const others = notes().filter(([other]) => other !== key)
      storage.set('notes', JSON.stringify(note === undefined ? others : [[key, note], ...others].slice(0, 30)))
    },
  }
}

/** Reads a role: `useQuery({ role: roleName })`. */
export const roleName = (text: string) => roleNames.find(name => name === text)

/** Whether the page has been scrolled down by more than some pixels. */
export function useScrolled(after: number) {
  const scrolled = ref(false)
  usePage({ onPageScroll: ({ scrollTop }) => void (scrolled.value = scrollTop > after) })
  return scrolled
}

/**
 * A navigation bar that lies clear over the page's header picture and turns solid once the page is scrolled:
 * `<h-layout v-bind="nav">`.
 */
export function useClearNav({ solid = '#f5f5f5', ink = ['#fff', '#333'], after = 10 } = {}) {
  const scrolled = useScrolled(after)
  return computed(() => {
    const background = scrolled.value ? solid : ''
    const colour = ink[scrolled.value ? 1 : 0]
    return { navBgColor: background, ztlBgColor: background, backColor: colour, titleColor: colour }
  })
}

/** What lies over the page while `shown`, such as a sheet: who goes back closes it, and stays on the page. */
export function useLayer(shown: () => boolean, close: () => void) {
  const screen = useScreen()
  watch(
    () => shown() && topScreen.value === screen,
    (open, _, onCleanup) => open && onCleanup(addLayer(close)),
    { immediate: true },
  )
}

/** Runs a step each time the line is back, for as long as the component stands. */
export const whenOnline = (step: () => unknown) => onUnmounted(onNetworkChange(connected => connected && step()))

/**
 * Counts the moments to try again what did not load: the line is back, or the user pulls a page down or asks for it.
 */
export const chances = ref(0)
onNetworkChange(connected => connected && chances.value++)

/** Pulls the page down: the indicator turns until every hook has ended. */
export async function refresh(screen: Screen) {
  if (screen.refreshing.value) return
  screen.refreshing.value = true
  chances.value++
  await Promise.allSettled(runHook(screen, 'onPullDownRefresh'))
  screen.refreshing.value = false
}
