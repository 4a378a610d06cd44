import { ref } from 'vue'

/** Seconds until a text message may be asked for again; 0 while none was. */
export function useCountDown(seconds = 60, ended = () => {}) {
  const left = ref(0)
  function start() {
    left.value = seconds
    const timer = setInterval(() => {
      if (--left.value > 0) return
      clearInterval(timer)
      ended()
    }, 1000)
  }
  return { left, start }
}
