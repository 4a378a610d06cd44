import type { Directive } from 'vue'

/** `v-fit` on a figure that is a block: it stays on one line, and gets smaller where that is too short for it. */
export const vFit: Directive<HTMLElement> = {
  mounted(element) {
    element.style.whiteSpace = 'nowrap'
    resized.observe(element)
  },
  updated: fit,
  beforeUnmount: element => resized.unobserve(element),
}
const resized = new ResizeObserver(entries => entries.forEach(({ target }) => fit(target as HTMLElement)))

function fit(element: HTMLElement) {
  element.style.fontSize = ''
  const text = document.createRange()
  text.selectNodeContents(element)
  const part = element.clientWidth / text.getBoundingClientRect().width
  if (!(part < 1)) return
  const size = () => parseFloat(getComputedStyle(element).fontSize)
  const wanted = size() * part
  element.style.fontSize = `${wanted}px`
  // A phone may enlarge all type: what it has added to the size is taken off again.
  element.style.fontSize = `${(wanted * wanted) / size()}px`
}
