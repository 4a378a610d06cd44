import { computed, reactive, ref, toRaw, watch, type Ref } from 'vue'
import type { PageResult } from '../types/request'
import { attempt } from './asker'
import { changeCount } from './changes'
import { keepList, storedList, type ListCopy } from './listCache'
import { answer } from './outcome'
import { Refusal, type Reply } from './request'

type Page<T> = Pick<PageResult<T>, 'list'> & Partial<PageResult<T>>

/**
 * A list that arrives page by page. A newer load wins over the running one, whose late reply is dropped; a page
 * counts only once it has arrived, so a failed or refused one is asked again by the next scroll.
 * A list that the server sends whole, as a plain array, is its only page.
 * With a `copy` its first page, pictures included, stays on the phone and stands until a new one is here.
 * With an `id`, the field that tells rows apart, none comes twice when the server's list has moved meanwhile.
 */
export function usePagedList<T>(
  load: (pageNum: number) => Promise<Reply<Page<T> | T[]>>,
  copy?: ListCopy,
  id?: keyof T,
) {
  const rows = ref(copy ? storedList(copy.key) : []) as Ref<T[]>
  const loading = ref(false)
  const failed = ref(false)
  /** What the server said in place of it. */
  const refusal = ref<Refusal>()
  const loaded = ref(false)
  const hasMore = ref(true)
  const total = ref(0)
  let latest = 0
  let asked: [last: number, anew?: boolean] = [1]
  let pageNum = 0
  let received = 0
  let pageSize = 1
  /** How many rows left the server's list since its pages were asked for; the ids of those that left during a load. */
  let moved = 0
  let leaving = new Set<unknown>()
  /** What the user doesn't want to see, until he asks for the list anew. */
  let hidden: ((row: T) => boolean)[] = []
  const withoutHidden = (rows: T[]) => rows.filter(row => !hidden.some(isUnwanted => isUnwanted(row)))
  let firstPage: T[] = []
  let asOf = -1

  /** All pages up to the last one in place of what is held, or the last one alone beside it. */
  async function ask(last: number, anew = true) {
    const turn = ++latest
    const changes = changeCount()
    asked = [last, anew]
    leaving = new Set()
    loading.value = true
    const wanted = anew ? Array.from({ length: last }, (_, index) => index + 1) : [last]
    // Also runs when the rows came, but something else that they need did not, such as their prices.
    const again = () => (failed.value ? ask(...asked) : loaded.value && ask(pageNum))
    const replies = await attempt(again, () => Promise.all(wanted.map(next => answer(load(next)))))
    if (turn !== latest) return
    refusal.value = replies.find(reply => reply instanceof Refusal)
    const pages = replies.map((reply): Page<T> | undefined => {
      if (reply instanceof Refusal) return undefined
      return Array.isArray(reply) ? { list: reply, total: reply.length } : reply
    })
    loading.value = false
    failed.value = pages.some(page => !page?.list)
    if (failed.value) {
      // The old rows were dropped for a search that failed: the copy is better than nothing.
      if (copy && !rows.value.length) rows.value = storedList(copy.key) as T[]
      return
    }
    const page = pages.at(-1)!
    const held = anew ? [] : rows.value
    const known = new Set(id && [...leaving, ...held.map(row => row[id])])
    const isNew = (row: T) => !id || (!known.has(row[id]) && known.add(row[id]))
    const list = pages.flatMap(page => page!.list).filter(isNew)
    if (anew) received = 0
    rows.value = [...held, ...withoutHidden(list)]
    pageNum = last
    pageSize = Math.max(pages[0]!.list.length, 1)
    moved = leaving.size
    // Counted by what has come, not by what is held: the user may take rows out.
    received += list.length
    total.value = page.total ?? received
    hasMore.value =
      page.list.length > 0 && (page.total === undefined ? last < (page.totalPage ?? Infinity) : received < page.total)
    loaded.value = true
    if (anew) asOf = changes
    if (anew) firstPage = pages[0]!.list
    if (copy && anew && firstPage.length) keepList(firstPage as object[], copy)
  }
  // What the user takes out leaves the copy too.
  watch(rows, rows => {
    const held = new Set(rows.map(toRaw))
    const kept = firstPage.filter(row => held.has(toRaw(row)))
    if (!copy || kept.length === firstPage.length) return
    firstPage = kept
    keepList(kept as object[], copy)
  })

  function leave(gone: unknown) {
    leaving.add(gone)
    moved++
    received--
    total.value--
  }
  function clear() {
    latest++
    loading.value = loaded.value = failed.value = false
    hasMore.value = true
    rows.value = firstPage = []
    hidden = []
    pageNum = received = moved = total.value = 0
    outdate()
  }
  /** Marks the list as old: somebody else may have changed it. */
  const outdate = () => void (asOf = -1)

  return reactive({
    rows,
    /** How many rows the whole list has. */
    total,
    loading,
    failed,
    refusal,
    hasMore,
    /** There is nothing yet, and something may come. */
    awaited: computed(() => rows.value.length === 0 && (loading.value || !(loaded.value || failed.value))),
    /** The server has answered, and there is nothing. */
    empty: computed(() => loaded.value && !loading.value && !hasMore.value && rows.value.length === 0),
    /** Something may have changed since it was asked for, or it never was. */
    isOld: () => asOf < changeCount(),
    outdate,
    /** From page 1; the old rows stay until the new ones are here. */
    reload() {
      hidden = []
      return ask(1)
    },
    /** All pages that are held, so that who comes back to the list finds his place. */
    refresh: () => ask(Math.max(pageNum, 1)),
    /** Does nothing before the first page has come: if that failed, the user asks for it again. */
    next: async () => {
      // Rows that were taken out have moved later ones up, onto pages that were asked for before.
      if (pageNum > 0 && !loading.value && hasMore.value) await ask(pageNum + 1 - Math.ceil(moved / pageSize), false)
    },
    /** Asks again for the page that failed. */
    retry: () => ask(...asked),
    /** Takes out a row that the server no longer lists; for lists with an `id`. */
    remove(row: T) {
      const others = rows.value.filter(other => other[id!] !== row[id!])
      if (others.length === rows.value.length) return
      rows.value = others
      leave(row[id!])
    },
    /** The same, but the row stays in sight until the next load, so that the user can take it back. */
    leave(row: T) {
      leave(row[id!])
    },
    /** Takes out what the user doesn't want to see; after a reload it is back, if the server still has it. */
    hide(isUnwanted: (row: T) => boolean) {
      hidden.push(isUnwanted)
      rows.value = withoutHidden(rows.value)
    },
    clear,
    /** Something else is asked for, such as other words or another tab: the old rows go at once. */
    restart() {
      clear()
      return ask(1)
    },
  })
}
export type PagedList<T = any> = ReturnType<typeof usePagedList<T>>

/** A list that is searched: `narrow` takes what the user wants to see, from a `<search>` as query text. */
export function useSearchedList<T>(
  load: (pageNum: number, filter: string) => Promise<Reply<Page<T> | T[]>>,
  id?: keyof T,
) {
  const filter = ref('')
  const list = usePagedList<T>(pageNum => load(pageNum, filter.value), undefined, id)
  function narrow(query: string) {
    filter.value = query
    return list.restart()
  }
  return { list, filter, narrow }
}
