import { computed, reactive, ref, shallowRef } from 'vue'
import { usePage } from '../../core/page'
import {
  choicesRecord,
  ownGroups,
  rangeEnd,
  tabFilter,
  type FilterChoice,
  type FilterRecord,
  type FilterTab,
  type SearchFilter,
} from '../filter/filter'
import type { Desk } from './desk'

/**
 * What narrows the records of a desk: one of its status tabs, and what was chosen in the filter popup. `search` runs after
 * each change; the popup forgets its range of time by `clearRange`.
 */
export function useDeskFilters(
  desk: Pick<Desk<object>, 'first' | 'tabs' | 'filters' | 'oneFilter'>,
  search: () => void,
  clearRange: () => void,
) {
  const status = ref<FilterRecord>(desk.first ?? {})
  const choices = ref<FilterChoice[]>([])
  const chosen = computed(() => ({ ...status.value, ...choicesRecord(choices.value) }))

  const tabs = shallowRef<FilterTab[]>([])
  const currentTab = computed(() =>
    tabs.value.findIndex(tab => {
      const filter = tabFilter(tab)
      if (filter === 'all') return !['selectType', 'orderStatus', 'verifyStatus'].some(key => key in status.value)
      return Object.entries(filter).some(([key, value]) => String(status.value[key]) === String(value))
    }),
  )
  let latest = 0
  async function count() {
    const turn = ++latest
    const counted = await desk.tabs?.(chosen.value)
    if (counted && turn === latest) tabs.value = counted
  }
  function pickTab(tab: FilterTab) {
    const filter = tabFilter(tab)
    status.value = filter === 'all' ? {} : filter
    if (desk.oneFilter) forget(choices.value)
    search()
  }

  const groups = ref<SearchFilter[]>([])
  usePage({
    onLoad: async () => {
      const { filters = [] } = desk
      groups.value = ownGroups(typeof filters === 'function' ? await filters() : filters)
    },
  })
  function choose(given: FilterChoice[]) {
    choices.value = given.filter(({ value }) => value !== undefined && value !== '')
    if (desk.oneFilter) status.value = {}
    search()
  }
  /** What is in force, each to be closed by itself; the two ends of a time range are one. */
  const tags = computed(() => {
    const isEnd = ({ nameEnglish }: FilterChoice) => nameEnglish === 'startTime' || nameEnglish === 'endTime'
    const ends = choices.value.filter(isEnd)
    const range = { name: ends.map(({ value }) => rangeEnd(String(value))).join(' 至 '), choices: ends }
    const others = choices.value
      .filter(choice => !isEnd(choice))
      .map(choice => ({ name: choice.name, choices: [choice] }))
    return ends.length ? [...others, range] : others
  })
  function forget(dropped: FilterChoice[]) {
    const keys = dropped.map(choice => choice.nameEnglish)
    choices.value = choices.value.filter(({ nameEnglish }) => !keys.includes(nameEnglish))
    if (keys.includes('startTime')) clearRange()
    for (const group of groups.value)
      if (keys.includes(group.nameEnglish)) group.dataList.forEach(option => (option.color = false))
  }
  /** Takes some choices back, or all. */
  function drop(dropped = choices.value) {
    forget(dropped)
    search()
  }

  return reactive({ chosen, tabs, currentTab, count, pickTab, groups, choose, tags, drop })
}
