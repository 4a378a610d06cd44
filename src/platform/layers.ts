import { computed, shallowReactive } from 'vue'
import { ignoreSecondTap } from './taps'

/** What lies over the page: sheets, questions, pictures. Who goes back closes the uppermost of them, not the page. */
const layers = shallowReactive<(() => void)[]>([])
export const hasLayer = computed(() => layers.length > 0)

/** Hands over how to close a layer that has opened; the function it gets is called once the layer is closed. */
export function addLayer(close: () => void) {
  layers.push(close)
  const seen = ignoreSecondTap(500)
  return () => {
    seen()
    const place = layers.indexOf(close)
    if (place >= 0) layers.splice(place, 1)
  }
}

/** Closes the uppermost layer; false where there is none. */
export function closeLayer() {
  const close = layers.pop()
  close?.()
  return !!close
}
