/**
 * The second tap of a double tap isn't meant for what has just appeared under the finger: for a moment, taps on the
 * spot of the one that made it appear do nothing. Gives a function that ends this early.
 */
let last = { x: 0, y: 0 }
let guarded = { ...last, until: 0 }
export function ignoreSecondTap(milliseconds: number) {
  const guard = (guarded = { ...last, until: Date.now() + milliseconds })
  return () => void (guard.until = 0)
}

window.addEventListener('pointerdown', ({ clientX: x, clientY: y }) => (last = { x, y }), {
  capture: true,
  passive: true,
})
window.addEventListener(
  'click',
  tap => {
    if (Date.now() > guarded.until || Math.hypot(tap.clientX - guarded.x, tap.clientY - guarded.y) > 40) return
    tap.stopPropagation()
    tap.preventDefault()
  },
  { capture: true },
)
