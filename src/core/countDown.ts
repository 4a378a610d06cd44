import { onUnmounted, ref } from 'vue'

/**
 * Whole seconds until something ends, such as an offer, or until a text message may be asked for again; 0 before the
 * start. They follow the clock: while the phone sleeps, or another app is open, they go on.
 */
export function useCountDown(seconds = 60, ended = () => {}) {
  const left = ref(0)
  let timer = 0
  const stop = () => clearInterval(timer)
  onUnmounted(stop)
  function start(length = seconds) {
    const end = Date.now() + length * 1000
    const count = () => {
      left.value = Math.max(0, Math.round((end - Date.now()) / 1000))
      if (left.value) return
      stop()
      ended()
    }
    stop()
    timer = window.setInterval(count, 1000)
    count()
  }
  return { left, start }
}
