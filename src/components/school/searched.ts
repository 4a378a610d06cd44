import { ref } from 'vue'

/**
 * A search box that is emptied once it was used: the words hold for the pages of the list that they began, until
 * something else begins it anew.
 */
export function useSearchedWords() {
  const box = ref('')
  const words = ref('')
  return {
    box,
    words,
    /** Takes the words for a new list. */
    take() {
      words.value = box.value
      box.value = ''
    },
    drop: () => (words.value = ''),
  }
}
