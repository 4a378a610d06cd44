import { onUnmounted, ref } from 'vue'

/** Seconds until a text message may be asked for again; 0 while none was. */
export function useCountDown(seconds = 60, ended = () => {}) {
  const left = ref(0)
  let timer = 0
  const stop = () => clearInterval(timer)
  onUnmounted(stop)
  function start() {
    stop()
    left.value = seconds
    timer = window.setInterval(() => {
      if (--left.value > 0) return
      stop()
      ended()
    }, 1000)
  }
  return { left, start }
}
