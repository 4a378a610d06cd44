/**
 * The screens that are open, one above the other, in step with the browser's history. Every screen stays
 * mounted with its own scroll position; the five tab pages stay mounted even while another tab shows.
 */
import { computed, ref, shallowReactive, shallowRef, watch, type Component, type Ref, type ShallowRef } from 'vue'
import { onBackKey } from '../platform/backKey'
import { closeLayer, hasLayer } from '../platform/layers'
import { isIos, isPhone } from '../platform/phone'
import { inApp } from '../platform/presence'
import { hideStartPicture } from '../platform/screen'
import { storage } from '../platform/storage'
import { ignoreSecondTap } from '../platform/taps'
import { newId } from '../utils/ids'
import { decode } from '../utils/text'
import { askAs, forgetAsker } from './asker'
import { changeCount, noteChange } from './changes'
import { isPage, isRootPage, windowOf, type PagePath, type PageUrl } from './pages'
import { loadPage, type PageTrouble } from './pageFiles'

export interface PageHooks {
  onLoad?(options: Record<string, string>): unknown
  onShow?(): unknown
  /**
   * Loads the page's data: after `onLoad`, after a login, and when the page is seen again and something has been changed
   * on the server since. What is shown stays until newer data is here.
   */
  init?(): unknown
  onHide?(): unknown
  onUnload?(): unknown
  /** The refresh indicator turns until what this returns has ended. */
  onPullDownRefresh?(): unknown
  onReachBottom?(): unknown
  onPageScroll?(event: { scrollTop: number }): unknown
}

export interface Screen {
  key: number
  path: PagePath
  /** The query as it stands in the address, decoded. */
  options: Record<string, string>
  /** Where in the browser's history the screen stands. */
  position: number
  /** Names that place, also after a reload and when the browser comes back to it. */
  entry: string
  component: ShallowRef<Component | undefined>
  /** Why there is no component: nobody has built the page yet, or its file could not be fetched. */
  trouble: Ref<PageTrouble | undefined>
  /** How often the page has been set up anew. */
  renewals: Ref<number>
  hooks: PageHooks[]
  loaded: boolean
  /** How many changes there had been when its data was last asked for. */
  asOf: number
  /** Whether it waits for a login with nothing on it that could get lost; open until it has asked or been used. */
  needsLogin?: boolean
  /** What could not be read, by the address of the call, and how the page asks for it again. */
  missing: Map<string, () => unknown>
  /** The page that lay below this one, also once this one is closed. */
  below?: Screen
  /** What waits until the screen is seen again. */
  waiting?: () => unknown
  refreshing: Ref<boolean>
  /** The whole screen, over which its popups lie. */
  box: ShallowRef<HTMLElement | undefined>
  /** The box that scrolls, once the page shell has drawn it. */
  scroller?: HTMLElement
}

const stack = shallowReactive<Screen[]>([])
const tabs = shallowReactive<Screen[]>([])
/** All living screens. Their order never changes: an element that is moved forgets how far it was scrolled. */
export const screens = computed(() => [...new Set([...tabs, ...stack])].sort((a, b) => a.key - b.key))
/** How high on the stack a screen lies; -1 for a tab page that is put away. */
export const depthOf = (screen: Screen) => stack.indexOf(screen)
export const topScreen = computed(() => stack.at(-1))
/** How the next change of screens moves: a page opened or closed slides, a changed tab just stands there. */
export const motion = ref<'slide' | 'still'>('still')

/** The n-th open page from the top; 1 is the one that is seen. */
export const getCurrentPage = (place = 1) => stack.at(-place)

let lastKey = 0

function parse(url: string): Pick<Screen, 'path' | 'options'> | undefined {
  const [path, query = ''] = url.replace(/^\//, '').split(/\?(.*)/s)
  if (!isPage(path)) return undefined
  const pairs = query
    .split('&')
    .filter(Boolean)
    .map(pair => pair.split(/=(.*)/s))
  return { path, options: Object.fromEntries(pairs.map(([key, value = '']) => [decode(key), decode(value)])) }
}

function createScreen(url: string, position: number, entry = newId()): Screen | undefined {
  const target = parse(url)
  if (!target) return undefined
  const kept = tabs.find(tab => tab.path === target.path)
  if (kept) return Object.assign(kept, { position, entry })
  const screen: Screen = {
    ...target,
    key: ++lastKey,
    position,
    entry,
    component: shallowRef(),
    trouble: ref(),
    renewals: ref(0),
    hooks: [],
    loaded: false,
    asOf: 0,
    missing: new Map(),
    refreshing: ref(false),
    box: shallowRef(),
  }
  fetchPage(screen)
  if (windowOf(screen.path).isTabBar) tabs.push(screen)
  return screen
}

/** Fetches the page's component, again after a failure. */
export function fetchPage(screen: Screen) {
  screen.trouble.value = undefined
  loadPage(
    screen.path,
    component => (screen.component.value = component),
    trouble => (screen.trouble.value = trouble),
  )
}

export function runHook<Name extends keyof PageHooks>(
  screen: Screen | undefined,
  name: Name,
  ...given: Parameters<NonNullable<PageHooks[Name]>>
) {
  return (screen?.hooks ?? []).map(hooks => runHookOf(screen!, hooks, name, ...given))
}

/** Runs the hook of one piece of the page. */
export function runHookOf<Name extends keyof PageHooks>(
  screen: Screen,
  hooks: PageHooks,
  name: Name,
  ...given: Parameters<NonNullable<PageHooks[Name]>>
): unknown {
  // Else what the hook goes on with could count as that of another page that has just got an answer.
  forgetAsker()
  const hook = hooks[name] as ((...given: unknown[]) => unknown) | undefined
  const again = () => screen.hooks.includes(hooks) && runHookOf(screen, hooks, name, ...given)
  return askAs({ screen, again }, () => hook?.(...given))
}

/** Asks again for whatever of the page did not come, and is not on its way already. */
export function loadMissing(screen: Screen) {
  const steps = new Set(screen.missing.values())
  screen.missing.clear()
  steps.forEach(step => step())
}

/** Loads the page's data, unless it is as new as the last change. */
function bringUpToDate(screen: Screen) {
  if (screen.asOf === changeCount()) return
  screen.asOf = changeCount()
  runHook(screen, 'init')
}
/** Something that the page shows has changed: it loads again, at once or when it is seen next. */
export function outdate(screen: Screen) {
  screen.asOf = -1
  if (screen === topScreen.value && screen.loaded && inApp.value) bringUpToDate(screen)
}

/** The page's component stands: its load, show and first `init` run. */
export function screenReady(screen: Screen) {
  screen.loaded = true
  screen.waiting = undefined
  runHook(screen, 'onLoad', screen.options)
  if (screen === topScreen.value) runHook(screen, 'onShow')
  screen.asOf = changeCount()
  runHook(screen, 'init')
}

const hide = (screen: Screen | undefined) => screen?.loaded && runHook(screen, 'onHide')
function show(screen: Screen | undefined) {
  if (!screen?.loaded) return
  const { waiting } = screen
  screen.waiting = undefined
  runHook(screen, 'onShow')
  waiting?.()
  bringUpToDate(screen)
  loadMissing(screen)
}

/** Runs a step at once when the screen is on top, else when its user comes back to it. The last one counts. */
export function whenSeen(screen: Screen, step: () => unknown) {
  if (screen === topScreen.value) step()
  else screen.waiting = step
}

/** A page that its user has left meanwhile has changed something: the page that he sees now loads again. */
export function changedBy(screen: Screen | undefined) {
  if (screen && screen !== topScreen.value && topScreen.value) outdate(topScreen.value)
}

const unload = (screen: Screen) => screen.loaded && runHook(screen, 'onUnload')
/** Closes screens for good; a tab page only hides and keeps its place. */
function close(screen: Screen) {
  if (!tabs.includes(screen)) unload(screen)
  else if (screen === topScreen.value) hide(screen)
}

function place(screens: Screen[], moving: 'slide' | 'still') {
  motion.value = moving
  screens.slice(1).forEach((screen, index) => (screen.below = screens[index]))
  stack.splice(0, stack.length, ...screens)
  forgetAsker()
}

/** Lets all pages load anew, each when it is seen: who has logged in may see more on them. */
export const renew = () =>
  screens.value.forEach(screen => whenSeen(screen, () => (screen.needsLogin ? setUpAnew : outdate)(screen)))

/** For a page that was set up for nobody. */
function setUpAnew(screen: Screen) {
  unload(screen)
  Object.assign(screen, { loaded: false, needsLogin: undefined, asOf: changeCount() })
  screen.missing.clear()
  screen.renewals.value++
}

// One navigation after the other: the browser's history moves in its own time.
let turn: Promise<unknown> = Promise.resolve()
/** A step that belongs to a page is taken only while that page is on top; true when it was taken. */
function inTurn(step: () => boolean | Promise<boolean>, own?: Screen): Promise<boolean> {
  const result = turn.then(() => (own && own !== topScreen.value ? false : step()))
  turn = result.catch(() => {})
  return result
}

/** Called when the browser has arrived where `travel` sent it; without one the user himself went through the history. */
let onTravelled: (() => void) | undefined
const travel = (distance: number) =>
  distance === 0
    ? Promise.resolve()
    : new Promise<void>(resolve => {
        onTravelled = resolve
        history.go(distance)
        // The browser does not answer when its history is too short for the step: the app goes on all the same.
        setTimeout(() => {
          if (onTravelled === resolve) onTravelled = undefined
          resolve()
        }, 1000)
      })

/**
 * Whose the entries of the browser's history are: each bears the mark that the browser keeps until a logout or another
 * member. One with another mark becomes 我的 before anything of it is read, whichever tab or start of the app has left it.
 * Without a mark it is a link. The first mark is the minute: tabs that are opened together agree on it.
 */
const mark: string = storage.get('mark') || history.state?.mark || new Date().toISOString().slice(0, 16)
storage.set('mark', mark)
/** Another tab has seen a logout, or another member. */
export const hasNewOwner = () => (storage.get('mark') || mark) !== mark
const ownPage = '/pages/me/me'
function disown() {
  if ((history.state?.mark ?? mark) === mark) return false
  guarded = false
  write('replaceState', ownPage, { position: 0, entry: newId() })
  return true
}

/** Whether one more entry lies below the first page, so that "back" closes a sheet there before it leaves a browser. */
let guarded = !!history.state?.guarded
const write = (
  how: 'pushState' | 'replaceState',
  url: string,
  { position, entry }: Pick<Screen, 'position' | 'entry'>,
) => history[how]({ position, entry, guarded, mark }, '', `#${url}`)

function guardFirstPage() {
  const first = topScreen.value
  if (isPhone || guarded || first?.position !== 0) return
  const url = location.hash.slice(1)
  write('replaceState', url, { ...first, position: -1 })
  guarded = true
  write('pushState', url, first)
}
function leaveApp() {
  guarded = false
  write('replaceState', location.hash.slice(1), { position: 0, entry: history.state?.entry })
  history.back()
}

/** How many milliseconds a page needs to slide in and come to rest. */
const slideTime = 350
let lastOpened = { url: '', time: 0 }

export const openScreen = (url: PageUrl, own?: Screen) =>
  inTurn(() => {
    // The second tap of a double tap opens nothing.
    const now = Date.now()
    if (lastOpened.url === url && now - lastOpened.time < 500) return false
    lastOpened = { url, time: now }

    const position = (topScreen.value?.position ?? -1) + 1
    const screen = createScreen(url, position)
    if (!screen) return false
    hide(topScreen.value)
    write('pushState', url, screen)
    place([...stack, screen], 'slide')
    ignoreSecondTap(slideTime)
    return true
  }, own)

export const replaceScreen = (url: PageUrl, own?: Screen) =>
  inTurn(() => {
    const old = topScreen.value
    const screen = createScreen(url, old?.position ?? 0)
    if (!screen) return false
    if (old) close(old)
    write('replaceState', url, screen)
    place([...stack.slice(0, -1), screen], 'still')
    return true
  }, own)

/** Shows a tab page as the only one on the stack. */
export const switchTab = (url: PageUrl, own?: Screen) => inTurn(() => showTab(url), own)
async function showTab(url: PageUrl) {
  const target = parse(url)
  if (!target) return false
  if (target.path === topScreen.value?.path) return true
  const deep = stack.length > 1
  const screen = createScreen(url, 0)!
  await travel(-(topScreen.value?.position ?? 0))
  stack.toReversed().forEach(close)
  write('replaceState', url, screen)
  place([screen], deep ? 'slide' : 'still')
  show(screen)
  return true
}

/** Closes every screen, the tab pages too, and starts again with one. */
export const relaunch = (url: PageUrl, own?: Screen) =>
  inTurn(async () => {
    if (!parse(url)) return false
    await travel(-(topScreen.value?.position ?? 0))
    for (const screen of screens.value.toReversed()) unload(screen)
    tabs.splice(0)
    const screen = createScreen(url, 0)!
    write('replaceState', url, screen)
    place([screen], 'still')
    return true
  }, own)

/** Loads the whole app anew on 我的, for somebody else: nothing that it holds in memory stays, nor in sight until then. */
export function restart() {
  document.body.hidden = true
  return inTurn(async () => {
    await travel(-(topScreen.value?.position ?? 0) - Number(guarded))
    history.replaceState(null, '', `#${ownPage}`)
    location.reload()
    // Nothing goes on here.
    return new Promise<never>(() => {})
  })
}

/** Goes back some pages; a page opened by its address alone has the mall below it. */
export const closeScreens = (distance = 1, own?: Screen) =>
  inTurn(async () => {
    const top = topScreen.value
    if (!top || isRootPage(top.path)) return false
    ignoreSecondTap(slideTime)
    if (distance > top.position && !isRootPage(stack[0].path)) return showTab('/pages/mall/mall')
    const steps = Math.min(distance, top.position)
    await travel(-steps)
    // The browser's history may be shorter than the positions of the screens say.
    if (history.state?.position !== top.position - steps) return showTab('/pages/mall/mall')
    arrive(top.position - steps)
    return true
  }, own)

/** The browser stands at this place: what lay above it closes, and a page that a reload had left behind opens again. */
function arrive(position: number, moving: 'slide' | 'still' = 'slide') {
  const left = topScreen.value
  dropAbove(position, moving)
  if (topScreen.value?.position === position) return
  const url = location.hash.slice(1)
  const screen = createScreen(url, position, history.state?.entry) ?? createScreen('/pages/mall/mall', position)!
  if (left && left.position > position) left.below ??= screen
  write('replaceState', url, screen)
  hide(topScreen.value)
  place([...stack, screen], moving)
  show(screen)
}

function dropAbove(position: number, moving: 'slide' | 'still') {
  // Two starts of the app have each a first page.
  const stays = (screen: Screen) =>
    screen.position < position || (screen.position === position && screen.entry === history.state?.entry)
  const closing = stack.filter(screen => !stays(screen))
  if (!closing.length) return
  // Who opens the same page again after going back has not tapped twice by mistake.
  lastOpened.url = ''
  closing.toReversed().forEach(close)
  place(stack.filter(stays), moving)
  show(topScreen.value)
}

/** The user went through the browser's history, or typed an address. */
function followHistory({ state, hasUAVisualTransition }: PopStateEvent) {
  if (disown()) return arrive(0)
  const top = topScreen.value
  const position = state?.position ?? (top?.position ?? -1) + 1
  if (top && position < top.position && closeLayer()) {
    void inTurn(() => travel(top.position - position).then(() => true))
    return
  }
  if (position < 0) leaveApp()
  // A swipe from the screen's edge has moved the page away already. Older iPhones don't tell the app of it.
  else arrive(position, (hasUAVisualTransition ?? isIos) ? 'still' : 'slide')
}

/** The phone's key closes the uppermost sheet or page; false where that would be the app itself. */
function goBack() {
  if (closeLayer()) return true
  if (!topScreen.value || isRootPage(topScreen.value.path)) return false
  void closeScreens()
  return true
}

/** Opens the page of the address, or the given one where the address names none. */
export function startStack(first: PageUrl) {
  window.addEventListener('popstate', event => {
    const arrived = onTravelled
    onTravelled = undefined
    if (arrived) arrived()
    else followHistory(event)
  })
  void onBackKey(goBack)
  watch(hasLayer, shown => shown && guardFirstPage())
  // A page is also left for another app, and shown again when the user is back.
  watch(inApp, here => {
    // He may have paid in the other app, and others may have changed something.
    if (here) noteChange()
    return (here ? show : hide)(topScreen.value)
  })
  disown()
  const url = parse(location.hash.slice(1)) ? location.hash.slice(1) : first
  const position = history.state?.position ?? 0
  const screen = createScreen(url, position, history.state?.entry)!
  write('replaceState', url, screen)
  place([screen], 'still')
  watch(() => screen.component.value ?? screen.trouble.value, hideStartPicture, { once: true, flush: 'post' })
}
