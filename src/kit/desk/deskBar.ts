import { computed, reactive, ref, shallowRef } from 'vue'
import { usePage, useQuery, useScreen } from '../../core/page'
import { tabFilter, type FilterChoice, type FilterTab } from '../filter/filter'
import { tabKeys, useFilters } from '../filter/filters'
import type { DeskBar } from './desk'

/**
 * What `<desk-frame>` draws above a list, with what is chosen there: `query` asks for the list, and `search` runs whenever
 * it has changed. A page that is opened with `keywords` begins with what these find.
 */
export function useDeskBar(desk: DeskBar, search: () => unknown) {
  const screen = useScreen()
  // Who is led to one record finds it among all.
  const { keywords } = useQuery({ keywords: String })
  const filters = useFilters(keywords ? { keywords } : desk.first)
  filters.choose(desk.chosen ?? [])
  filters.ask()

  const tabs = shallowRef<FilterTab[]>([])
  /** Room for the status tabs is kept until they are here. */
  const awaitsTabs = ref(!!desk.tabs)
  let latest = 0
  async function count() {
    const turn = ++latest
    const counted = await desk.tabs?.(filters.query.chosen)
    if (counted && turn === latest) tabs.value = counted
    awaitsTabs.value = false
  }
  usePage({
    onLoad: async () => filters.offer((typeof desk.filters === 'function' ? await desk.filters() : desk.filters) ?? []),
    init: count,
    onPullDownRefresh: count,
  })

  const type = (keywords: string) => void (filters.keywords = keywords)
  /** The new list begins at its first row. */
  function begin() {
    filters.ask()
    screen.scroller?.scrollTo({ top: 0 })
    void count()
    search()
  }
  let isPicked = false
  const dropTab = () => filters.take([...Object.keys(desk.first ?? {}), ...tabKeys(tabs.value)])
  function pickTab(tab: FilterTab) {
    const filter = tabFilter(tab)
    if (desk.oneFilter) filters.drop()
    dropTab()
    isPicked = true
    if (filter !== 'all') filters.put(filter)
    begin()
  }
  /** Words are looked for among all records, unless the user has chosen a tab; without them the tab from before is back. */
  function find() {
    const isFiltered = desk.oneFilter && filters.tags.length
    if (!isPicked && filters.keywords) dropTab()
    else if (!isPicked && !isFiltered) filters.put({ ...desk.first, ...filters.record })
    begin()
  }
  function choose(choices: FilterChoice[]) {
    if (desk.oneFilter) dropTab()
    filters.choose(choices)
    begin()
  }
  function drop(choices?: FilterChoice[]) {
    filters.drop(choices)
    begin()
  }
  function pickShop(shopId: number | string) {
    filters.put({ shopId: shopId || undefined })
    begin()
  }

  return reactive({
    desk,
    filters,
    query: computed(() => filters.query),
    tabs,
    awaitsTabs,
    count,
    type,
    begin,
    find,
    pickTab,
    choose,
    drop,
    pickShop,
    /** Whether the list is shorter for what was searched or chosen in the popup, which `showAll` takes back. */
    isNarrowed: computed(() => filters.tags.length > 0 || !!filters.query.keywords),
    showAll() {
      type('')
      filters.drop()
      find()
    },
  })
}
