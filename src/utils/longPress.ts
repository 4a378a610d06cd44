/**
 * Listeners for a long press: `v-on="longPress(showMask)"`. It ends when the finger moves, as in scrolling; the
 * click that some phones send when the finger leaves is swallowed.
 */
export function longPress(action: () => void, delay = 400) {
  let timer = 0
  let start = { x: 0, y: 0 }
  let pressed = false
  const cancel = () => clearTimeout(timer)
  const press = () => {
    cancel()
    pressed = true
    action()
  }
  return {
    pointerdown({ clientX: x, clientY: y }: PointerEvent) {
      cancel()
      pressed = false
      start = { x, y }
      timer = window.setTimeout(press, delay)
    },
    pointermove({ clientX, clientY }: PointerEvent) {
      if (Math.hypot(clientX - start.x, clientY - start.y) > 10) cancel()
    },
    pointerup: cancel,
    pointercancel: cancel,
    /** The right button of a mouse does the same; on a phone it would open the browser's own menu. */
    contextmenu(event: Event) {
      event.preventDefault()
      if (!pressed) press()
    },
    clickCapture(event: Event) {
      if (pressed) event.stopPropagation()
      pressed = false
    },
  }
}
