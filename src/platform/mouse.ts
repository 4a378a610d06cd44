/**
 * A mouse does what a finger does: it turns pictures and wheels, pulls a page down and draws along what goes on sideways.
 * Fingers are left alone, also where there are both.
 */
interface Drag {
  target: Element
  from: MouseEvent
  /** Too far for a click. */
  moved?: boolean
  /** From there it may mark words, too. */
  onText: boolean
  /** The row that goes along, and where it stood. */
  row?: HTMLElement
  left?: number
}
let drag: Drag | undefined
/** The click that follows at once is none. */
let dragged = false

/** Tells the pieces that follow a finger; true when one of them has taken the step for itself. */
function touch(type: string, target: Element, { clientX, clientY }: Pick<MouseEvent, 'clientX' | 'clientY'>) {
  const changedTouches = [{ identifier: 0, target, clientX, clientY }]
  const touches = type === 'touchend' ? [] : changedTouches
  const event = new Event(type, { bubbles: true, cancelable: true, composed: true })
  return !target.dispatchEvent(Object.assign(event, { touches, targetTouches: touches, changedTouches }))
}

function rowOf(element: Element | null): HTMLElement | undefined {
  if (!element) return undefined
  const isRow = element.scrollWidth > element.clientWidth && /auto|scroll/.test(getComputedStyle(element).overflowX)
  return isRow ? (element as HTMLElement) : rowOf(element.parentElement)
}

/** What is drawn along is not marked as text meanwhile. */
const markText = (may: boolean) => (document.body.style.userSelect = may ? '' : 'none')

/** Words that can't be tapped and are no part of what turns. */
function isPlainText(target: Element, { clientX: x, clientY: y }: MouseEvent) {
  if (target.closest('button, a, [tabindex], .tap') || getComputedStyle(target).userSelect === 'none') return false
  const range = document.createRange()
  return [...target.childNodes].some(node => {
    range.selectNode(node)
    const lines = node instanceof Text ? [...range.getClientRects()] : []
    return lines.some(({ left, right, top, bottom }) => left <= x && x <= right && top <= y && y <= bottom)
  })
}

function begin(event: PointerEvent) {
  const target = event.target as Element
  if (event.pointerType !== 'mouse' || event.button || target.closest('input, textarea, [contenteditable], video'))
    return
  drag = { target, from: event, onText: isPlainText(target, event) }
  touch('touchstart', target, event)
}

function move(event: PointerEvent) {
  if (!drag || event.pointerType !== 'mouse') return
  // It was let go outside the window.
  if (!event.buttons) return end(event)
  const x = event.clientX - drag.from.clientX
  const y = event.clientY - drag.from.clientY
  if (drag.row) return drag.row.scrollTo({ left: drag.left! - x, behavior: 'instant' })
  const isFar = Math.hypot(x, y) >= 8
  if (drag.onText && !drag.moved) {
    if (!isFar) return
    // Down or up it marks the text, as at any desk, and doesn't pull the page.
    if (Math.abs(y) > Math.abs(x)) return end(event)
  }
  const taken = touch('touchmove', drag.target, event)
  if (taken) markText(false)
  if (drag.moved || !isFar) return
  drag.moved = true
  if (taken || Math.abs(y) > Math.abs(x)) return
  drag.row = rowOf(drag.target)
  if (!drag.row) return
  drag.left = drag.row.scrollLeft
  // Pages that come to rest one by one would not leave their place.
  drag.row.style.scrollSnapType = 'none'
  markText(false)
}

/** Lets a row go; of pages, the one that comes next in the direction of the mouse comes whole. */
function letGo({ row, left }: Drag) {
  if (!row) return
  row.style.scrollSnapType = ''
  if (getComputedStyle(row).scrollSnapType === 'none') return
  const by = (row.scrollLeft - left!) / row.clientWidth
  const pages = Math.abs(by) < 0.1 ? 0 : Math.sign(by) * Math.max(1, Math.round(Math.abs(by)))
  row.scrollTo({ left: left! + pages * row.clientWidth, behavior: 'smooth' })
}

function end(event: PointerEvent) {
  if (!drag || event.pointerType !== 'mouse') return
  dragged = touch('touchend', drag.target, event) || !!drag.moved
  setTimeout(() => (dragged = false))
  letGo(drag)
  drag = undefined
  markText(true)
}

window.addEventListener('pointerdown', begin, true)
window.addEventListener('pointermove', move, true)
window.addEventListener('pointerup', end, true)
window.addEventListener('pointercancel', end, true)
// A picture would be carried out of the page.
window.addEventListener('dragstart', event => drag && event.preventDefault())

/** Brings what was chosen in a row to its middle, so that its neighbours can be reached. */
export function centre(chosen: Element) {
  const row = rowOf(chosen)
  const entry = row && [...row.children].find(child => child.contains(chosen))
  if (!entry) return
  const [own, whole] = [entry, row].map(element => element.getBoundingClientRect())
  row.scrollBy({ left: own.left + own.width / 2 - whole.left - whole.width / 2 })
}
window.addEventListener(
  'click',
  event => {
    if (!dragged) return (event as PointerEvent).pointerType === 'touch' ? undefined : centre(event.target as Element)
    event.stopPropagation()
    event.preventDefault()
  },
  true,
)

/** Turns to the next thing of those that take turns, or back. */
export function turnSwipe(swipe: Element, by: number) {
  const target = swipe.querySelector('.van-swipe-item')!
  const at = (clientX: number) => ({ clientX, clientY: 0 })
  touch('touchstart', target, at(200))
  touch('touchmove', target, at(200 - 100 * by))
  touch('touchend', target, at(200 - 100 * by))
}

/** Turns a wheel on, or back, by one. */
export const turnWheel = (column: Element, by: number) => {
  const chosen = column.querySelector('.van-picker-column__item--selected')
  const next = by > 0 ? chosen?.nextElementSibling : chosen?.previousElementSibling
  ;(next as HTMLElement | undefined)?.click()
}
let rolled = 0
window.addEventListener(
  'wheel',
  ({ target, deltaY, deltaMode }) => {
    const column = (target as Element).closest('.van-picker-column')
    if (!column) return
    // Told in lines by some browsers.
    rolled += deltaY * (deltaMode ? 16 : 1)
    if (Math.abs(rolled) < 40) return
    turnWheel(column, rolled)
    rolled = 0
  },
  { passive: true },
)
