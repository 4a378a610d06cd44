import { computed, reactive, ref, toRaw, watch, type Ref } from 'vue'
import type { PageResult } from '../types/request'
import { keepList, storedList, type ListCopy } from './listCache'
import { payload } from './outcome'
import type { Reply } from './request'

type Page<T> = Pick<PageResult<T>, 'list'> & Partial<PageResult<T>>

/**
 * A list that arrives page by page. A newer load wins over the running one, whose late reply is dropped; a page
 * counts only once it has arrived, so a failed or refused one is asked again by the next scroll.
 * A list that the server sends whole, as a plain array, is its only page.
 * With a `copy` its first page, pictures included, stays on the phone and stands until a new one is here.
 */
export function usePagedList<T>(load: (pageNum: number) => Promise<Reply<Page<T> | T[]>>, copy?: ListCopy) {
  const rows = ref(copy ? storedList(copy.key) : []) as Ref<T[]>
  const loading = ref(false)
  const failed = ref(false)
  const loaded = ref(false)
  const hasMore = ref(true)
  const total = ref(0)
  let latest = 0
  let asked = 1
  let pageNum = 0
  let received = 0
  let firstPage: T[] = []

  async function ask(next: number) {
    const turn = ++latest
    asked = next
    loading.value = true
    const reply = await payload(load(next))
    if (turn !== latest) return
    const page: Page<T> | undefined = Array.isArray(reply) ? { list: reply, total: reply.length } : reply
    loading.value = false
    failed.value = !page?.list
    if (!page?.list) return
    if (next === 1) received = 0
    rows.value = next === 1 ? page.list : [...rows.value, ...page.list]
    pageNum = next
    // Counted by what has come, not by what is held: the user may take rows out.
    received += page.list.length
    total.value = page.total ?? received
    hasMore.value =
      page.list.length > 0 && (page.total === undefined ? next < (page.totalPage ?? Infinity) : received < page.total)
    loaded.value = true
    if (next === 1) firstPage = page.list
    if (copy && next === 1 && page.list.length) keepList(firstPage as object[], copy)
  }
  // What the user takes out leaves the copy too.
  watch(rows, rows => {
    const held = new Set(rows.map(toRaw))
    const kept = firstPage.filter(row => held.has(toRaw(row)))
    if (!copy || kept.length === firstPage.length) return
    firstPage = kept
    keepList(kept as object[], copy)
  })

  return reactive({
    rows,
    /** How many rows the whole list has. */
    total,
    loading,
    failed,
    hasMore,
    /** There is nothing yet, and something may come. */
    awaited: computed(() => rows.value.length === 0 && (loading.value || !(loaded.value || failed.value))),
    /** The server has answered, and there is nothing. */
    empty: computed(() => loaded.value && !loading.value && rows.value.length === 0),
    /** From page 1; the old rows stay until the new ones are here. */
    reload: () => ask(1),
    /** Nothing follows where the first page has not come: that is for the user to ask for again. */
    next: async () => {
      if (pageNum > 0 && !loading.value && hasMore.value) await ask(pageNum + 1)
    },
    /** Asks again for the page that failed. */
    retry: () => ask(asked),
    /** Drops the rows at once, as before a search for something else. */
    clear() {
      latest++
      loading.value = loaded.value = failed.value = false
      hasMore.value = true
      rows.value = firstPage = []
      pageNum = received = total.value = 0
    },
  })
}
export type PagedList<T = any> = ReturnType<typeof usePagedList<T>>
