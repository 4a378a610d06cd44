/** Where the user touched the screen last, for what slides under his finger. */
let last = { x: 0, y: 0 }
window.addEventListener('pointerdown', ({ clientX: x, clientY: y }) => (last = { x, y }), {
  capture: true,
  passive: true,
})

/**
 * What appears under a finger is not meant by the second tap of a double tap: for half a second it swallows taps on
 * the spot of the one that made it appear.
 */
export function secondTapGuard() {
  const { x, y } = last
  const until = Date.now() + 500
  return (tap: MouseEvent) => {
    if (Date.now() < until && Math.hypot(tap.clientX - x, tap.clientY - y) < 40) tap.stopPropagation()
  }
}
