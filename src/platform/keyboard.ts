/** The phone's keyboard lies over the page: the app then ends above it, and what is typed into stays in sight. */
export function makeRoomForKeyboard() {
  const view = window.visualViewport
  view?.addEventListener('resize', () => {
    if (view.scale > 1.01) return
    const covered = Math.max(0, window.innerHeight - view.height)
    document.body.style.height = covered ? `calc(100% - ${covered}px)` : ''
    // Some browsers have pushed the whole page up already.
    if (covered) window.scrollTo(0, 0)
    const field = document.activeElement
    if (field?.matches('input, textarea, [contenteditable]')) field.scrollIntoView({ block: 'center' })
  })
}
