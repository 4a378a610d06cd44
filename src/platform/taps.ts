/**
 * The second tap of a double tap isn't meant for what has just appeared under the finger: for a moment, taps on the
 * spot of the one that made it appear do nothing. Gives a function that ends this early.
 */
let last = { x: Infinity, y: Infinity } // Nowhere yet; what keys tap is told to lie at 0, 0.
let guarded = { ...last, until: 0 }
export function ignoreSecondTap(milliseconds: number) {
  const guard = (guarded = { ...last, until: Date.now() + milliseconds })
  return () => void (guard.until = 0)
}

const isNear = (tap: MouseEvent) => Math.hypot(tap.clientX - guarded.x, tap.clientY - guarded.y) <= 40
const listen = { capture: true, passive: true }
/** Who has typed, or touched something else, taps here anew. */
const endGuard = () => void (guarded.until = 0)
window.addEventListener('input', endGuard, listen)
window.addEventListener(
  'pointerdown',
  tap => {
    if (!isNear(tap)) endGuard()
    last = { x: tap.clientX, y: tap.clientY }
  },
  listen,
)
window.addEventListener(
  'click',
  tap => {
    if (Date.now() > guarded.until || !isNear(tap)) return
    tap.stopPropagation()
    tap.preventDefault()
  },
  { capture: true },
)
