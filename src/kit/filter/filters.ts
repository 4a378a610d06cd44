import { computed, reactive, ref, shallowRef } from 'vue'
import { encodeSearchParams } from '../../utils/text'
import {
  choicesRecord,
  ownGroups,
  rangeEnd,
  tabFilter,
  type FilterChoice,
  type FilterRecord,
  type FilterTab,
  type SearchFilter,
  type TimeRange,
} from './filter'

/** The keys by which tabs filter. */
export const tabKeys = (tabs: FilterTab[]) =>
  tabs.map(tabFilter).flatMap(filter => (filter === 'all' ? [] : Object.keys(filter)))
const isEnd = ({ nameEnglish }: FilterChoice) => nameEnglish === 'startTime' || nameEnglish === 'endTime'

/**
 * What is chosen to narrow a list, as one record of query keys: `put` and `take` change it. Tabs, marks and tags are read
 * from it, so that nothing is marked that it no longer holds. A list is asked by `query`, which stands until the next `ask`
 * whatever is typed meanwhile.
 */
export function useFilters(first: FilterRecord = {}) {
  const record = reactive<FilterRecord>({ ...first })
  /** The groups of the filter popup, and what was chosen there. */
  const groups = ref<SearchFilter[]>([])
  const choices = shallowRef<FilterChoice[]>([])

  function put(changes: FilterRecord) {
    choices.value = choices.value.filter(({ nameEnglish }) => !(nameEnglish in changes))
    for (const [key, value] of Object.entries(changes)) {
      if (value === undefined) delete record[key]
      else record[key] = value
    }
    for (const { nameEnglish, dataList } of groups.value)
      for (const option of dataList) {
        const key = option.nameEnglish ?? nameEnglish
        if (key in changes) option.color = key in record && record[key] === option.value
      }
  }
  const take = (keys = Object.keys(record)) => put(Object.fromEntries(keys.map(key => [key, undefined])))

  /**
   * Takes over new groups. Marked in them is what is in force; for other keys, if `marked`, what the page has marked.
   */
  function offer(given: SearchFilter[], marked = true) {
    groups.value = ownGroups(given, ({ value, color }, { nameEnglish: key }) =>
      key in record ? record[key] === value : marked && !!color,
    )
  }
  /** What was confirmed in the popup takes the place of what it had chosen before. */
  function choose(given: FilterChoice[]) {
    const chosen = given.filter(({ value }) => value !== undefined && value !== '')
    take([...groups.value, ...choices.value].map(({ nameEnglish }) => nameEnglish))
    put(choicesRecord(chosen))
    choices.value = chosen
  }
  /** As its group offers it now: its name may hold a figure. */
  const nameOf = ({ nameEnglish, value, name }: FilterChoice) =>
    groups.value
      .flatMap(group => group.dataList.map(option => ({ nameEnglish: group.nameEnglish, ...option })))
      .find(option => option.nameEnglish === nameEnglish && option.value === value)?.name ?? name
  /** What the popup has chosen, each to be taken back by itself; the two ends of a time range are one. */
  const tags = computed(() => {
    const ends = choices.value.filter(isEnd)
    const range = { name: ends.map(({ value }) => rangeEnd(String(value))).join(' 至 '), choices: ends }
    const others = choices.value
      .filter(choice => !isEnd(choice))
      .map(choice => ({ name: nameOf(choice), choices: [choice] }))
    return ends.length ? [...others, range] : others
  })
  /** Takes some choices of the popup back, or all. */
  const drop = (dropped = choices.value) => take(dropped.map(({ nameEnglish }) => nameEnglish))

  /** Which of the tabs is in force. */
  const placeOf = (tabs: FilterTab[]) =>
    tabs.findIndex(tab => {
      const filter = tabFilter(tab)
      if (filter === 'all') return !tabKeys(tabs).some(key => key in record)
      return Object.entries(filter).some(([key, value]) => String(record[key] ?? 'ALL') === String(value))
    })

  const keywords = computed({
    get: () => String(record.keywords ?? ''),
    set: text => put({ keywords: text || undefined }),
  })
  const range = computed({
    get: (): TimeRange => ({ startTime: String(record.startTime ?? ''), endTime: String(record.endTime ?? '') }),
    set: ({ startTime = '', endTime = '' }) => put({ startTime, endTime }),
  })

  function read() {
    const { keywords = '', ...chosen } = record
    return {
      keywords: String(keywords),
      /** All but the keywords, as it is and as query text. */
      chosen,
      paramUrl: encodeSearchParams(chosen),
      /** The same with the keywords, for operations that have no other place for them. */
      searchUrl: encodeSearchParams(record),
    }
  }
  const query = shallowRef(read())
  const ask = () => (query.value = read())

  return reactive({ record, put, take, groups, offer, choose, tags, drop, placeOf, keywords, range, query, ask })
}
export type Filters = ReturnType<typeof useFilters>
export type FilterQuery = Filters['query']
