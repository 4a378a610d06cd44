/** Tab leads to whatever can be tapped, Enter and Space tap it, and Esc closes what lies over the page. */
import { closeLayer } from './layers'
import { centre, turnSwipe, turnWheel } from './mouse'

const typed = 'input, textarea, select, [contenteditable]'
const native = `a[href], button, summary, iframe, ${typed}`
const isSeen = (element: Element) =>
  element.getClientRects().length > 0 &&
  getComputedStyle(element).visibility !== 'hidden' &&
  !element.closest('[inert]')

/** The uppermost sheet or question. */
const sheetOnTop = () =>
  [...document.querySelectorAll<HTMLElement>('[role=dialog], .van-popover')]
    .filter(sheet => !sheet.matches('.van-toast') && isSeen(sheet))
    .sort((one, other) => Number(one.style.zIndex) - Number(other.style.zIndex))
    .at(-1)

/** Where the focus has been since the mouse was last used. */
let trail: HTMLElement[] = []
window.addEventListener('pointerdown', () => (trail = []), true)
window.addEventListener('focusin', ({ target }) => {
  trail = [...trail.filter(one => one !== target && one.isConnected), target as HTMLElement]
})

function moveOn(event: KeyboardEvent) {
  const sheet = sheetOnTop()
  const room = sheet ?? document.querySelector('.screen:not([inert])')
  if (!room) return
  room.querySelectorAll<HTMLElement>(`.tap:not(${native}, [tabindex])`).forEach(element => (element.tabIndex = 0))
  // Stars that only tell something are none.
  room
    .querySelectorAll<HTMLElement>('.van-rate--readonly, .van-rate--readonly .van-rate__item')
    .forEach(star => (star.tabIndex = -1))
  // A wheel is one stop.
  room
    .querySelectorAll<HTMLElement>('.van-picker-column__item')
    .forEach(item => (item.tabIndex = item.matches('.van-picker-column__item--selected') ? 0 : -1))

  const here = document.activeElement as HTMLElement
  const last = trail.at(-1)
  if (!sheet && (room.contains(here) || !last || isSeen(last))) return
  // What a sheet on the page's bar leaves free is used with it.
  const bar = sheet?.matches('.on-bar') ? [...sheet.parentElement!.querySelectorAll('.bottom-bar')] : []
  const stops = [room, ...bar]
    .flatMap(part => [
      ...part.querySelectorAll<HTMLElement>(`:is(${native}, [tabindex]):not([tabindex='-1'], :disabled)`),
    ])
    .filter(isSeen)
  event.preventDefault()
  const by = event.shiftKey ? -1 : 1
  const place = stops.indexOf(here)
  // Who comes back from a page or sheet is where he left; another tab begins at its start.
  const former = trail.findLast(one => stops.includes(one) && !one.closest('.main-tabs'))
  const next = place < 0 ? former : stops[(place + by + stops.length) % stops.length]
  ;(next ?? stops.at(by > 0 ? 0 : -1))?.focus()
}

/** Taps what the browser itself taps with the mouse alone. */
function tap(event: KeyboardEvent) {
  const target = event.target as HTMLElement
  if (event.repeat || !target.matches(`[tabindex]:not(${native}, [role=dialog])`)) return
  event.preventDefault()
  target.click()
}

/** Up and down turn a wheel, left and right the pictures. */
function turn(event: KeyboardEvent) {
  const target = event.target as Element
  if (target.matches(typed)) return
  const isWheel = /Up|Down/.test(event.key)
  const turned = isWheel
    ? target.closest('.van-picker-column')
    : (sheetOnTop()?.querySelector('.van-swipe') ?? target.closest('.van-swipe'))
  if (!turned) return
  event.preventDefault()
  ;(isWheel ? turnWheel : turnSwipe)(turned, /Up|Left/.test(event.key) ? -1 : 1)
}
/** What the keys have come to is shown whole; of things that take turns it is turned to, not pushed into the picture. */
window.addEventListener('focusin', event =>
  requestAnimationFrame(() => {
    const target = event.target as Element
    if (!target.matches(':focus-visible')) return
    centre(target)
    const swipe = target.closest('.van-swipe')
    if (!swipe?.scrollLeft) return
    turnSwipe(swipe, Math.sign(swipe.scrollLeft))
    swipe.scrollLeft = 0
  }),
)

const keys: Record<string, (event: KeyboardEvent) => void> = {
  Tab: moveOn,
  Enter: tap,
  ' ': tap,
  ArrowUp: turn,
  ArrowDown: turn,
  ArrowLeft: turn,
  ArrowRight: turn,
}
window.addEventListener('keydown', event => event.defaultPrevented || event.isComposing || keys[event.key]?.(event))
window.addEventListener(
  'keydown',
  event => {
    // Before the uppermost layer hears of it itself, and the one below would be closed too.
    if (event.key === 'Escape' && !event.isComposing && closeLayer()) event.stopPropagation()
    // A key that is held down would say yes to the question that it has just brought.
    if (event.key !== 'Enter' || !event.repeat || (event.target as Element).matches(typed)) return
    event.stopPropagation()
    event.preventDefault()
  },
  true,
)
