/** What the filter bars, the filter popup and the desks share: groups, tabs, and the query text made of choices. */
import { type SelectOption, VerifyStatus, verifyWords } from '../../types/options'
import type { RoleName } from '../../types/user'
import { encodeSearchParams } from '../../utils/text'

type FilterValue = number | string

/** A value that a group offers. */
export interface FilterOption extends SelectOption {
  /** In groups of users: the id that is sent in place of `value`. */
  adminId?: number | string
  /** The query key; that of the group unless the option brings its own. */
  nameEnglish?: string
  /** Chosen. The mark stands in the page's own data and so outlives the popup. */
  color?: boolean
}

/** A group of the filter popup, of which one value can be chosen. */
export interface SearchFilter {
  name: string
  /** The query key that the chosen value fills. */
  nameEnglish: string
  dataList: FilterOption[]
}

/** What the filter popup reports: a chosen option, or one end of the time range. */
export interface FilterChoice extends Partial<FilterOption> {
  nameEnglish: string
  /** At the ends of a range: the preset that it came from, if any. */
  selectTime?: number
}

export interface TimeRange {
  startTime?: string
  endTime?: string
}

interface TimePreset {
  key: string
  value: number
  /** How many days back the range begins; 1 is yesterday and today. */
  time: number
}

/** What the filter popup offers. */
export interface FilterPopup {
  popupSearchFilter?: SearchFilter[]
  isTime?: boolean
  timeRange?: TimePreset[]
  /** The range of time in force. */
  searchTime?: TimeRange
}

/** One end of a range as the user reads it: the day, with its time where that is not the day's own first or last minute. */
export const rangeEnd = (time = '') =>
  !time.slice(11) || /00:00:00|23:59:59/.test(time) ? time.slice(0, 10) : time.slice(5, 16)

/** A range as the query text that operations take; none without an end. */
export const rangeText = ({ startTime, endTime }: TimeRange) =>
  startTime || endTime ? encodeSearchParams({ startTime, endTime }) : ''

/** A status tab. It carries one of the last three, by which it filters. */
export interface FilterTab {
  name: string
  /** Shown under the name: how many records there are. */
  value?: FilterValue
  selectType?: FilterValue
  orderStatus?: FilterValue
  verifyStatus?: FilterValue
}

/** What a filter bar offers. */
export interface FilterBar {
  /** Whether the bar stays in sight while the list scrolls. */
  enable?: boolean
  isSearch?: boolean
  isTime?: boolean
  isShop?: boolean
  /** The role whose shops are offered. */
  role?: RoleName
  filterTabs?: FilterTab[]
  filterCriteria?: { name: string; id: number }[]
  /** A row of tags; `name` is the query key that they fill. */
  typefilter?: { name: string; dataList: FilterOption[] }
  popupSearchFilter?: SearchFilter[]
  searchTime?: TimeRange
  backgroundColor?: string
}
/** What it reports after each change: what is in force as query text, and as it is. */
export type FilterReport = [query: string, record: FilterRecord, timeChanged: boolean]

/** Query keys and their values, as a list is narrowed by them. */
export type FilterRecord = Record<string, FilterValue | undefined>

/** The choices of the filter popup as query keys; of two with the same key the later one counts. */
export const choicesRecord = (choices: FilterChoice[]): FilterRecord =>
  Object.fromEntries(choices.map(({ nameEnglish, value }) => [nameEnglish, value]))
/** The choices of the filter popup as the query text that list operations take. */
export const choicesText = (choices: FilterChoice[]) => encodeSearchParams(choicesRecord(choices))

const { VERIFY_FAILED, VERIFY_PASSED, VERIFY_PENDING } = VerifyStatus
const verifyStatusOptions = (): FilterOption[] => [
  { name: verifyWords[VERIFY_FAILED], value: VERIFY_FAILED },
  { name: '通过', value: VERIFY_PASSED },
  { name: verifyWords[VERIFY_PENDING], value: VERIFY_PENDING },
]
/** The group by which most desks filter; a new one each time, since the marks of the choice stand in it. */
export const verifyFilter = (): SearchFilter => ({
  name: '审核状态',
  nameEnglish: 'verifyStatus',
  dataList: verifyStatusOptions(),
})

/** The group of records that can be taken out of use, or off sale. */
export const statusFilter = (off = '禁用', on = '启用'): SearchFilter => ({
  name: '状态',
  nameEnglish: 'status',
  dataList: [
    { name: off, value: 0 },
    { name: on, value: 1 },
  ],
})

/** A copy of the page's groups in which choices can be marked. The options by audit state are always the same. */
export const ownGroups = (
  groups: SearchFilter[],
  isChosen: (option: FilterOption, group: SearchFilter) => boolean = option => !!option.color,
): SearchFilter[] =>
  groups.map((group, place) => {
    const options = place === 0 && group.nameEnglish === 'verifyStatus' ? verifyStatusOptions() : group.dataList
    return { ...group, dataList: options.map(option => ({ ...option, color: isChosen(option, group) })) }
  })

/** The server's counted states, if they have come, as tabs that filter by the given key. */
export const statusTabs = (by: 'selectType' | 'orderStatus', states?: SelectOption[]): FilterTab[] | undefined =>
  states?.map(({ name, value, count }) => ({ name, value: count, [by]: value }))

const verifyGroups: Record<string, FilterValue> = {
  全部: 'ALL',
  ...Object.fromEntries(Object.entries(verifyWords).map(([state, name]) => [name, Number(state)])),
}
/** The server's counts by audit state as tabs. It tells the states by their names, and the count as the value. */
export const verifyTabs = (groups?: SelectOption<number>[]): FilterTab[] | undefined =>
  groups?.map(({ name, value }) => ({ name, value, verifyStatus: verifyGroups[name] }))

const allRecords = ['ALL', 'ORDER_COUNTS', 'REFUND_COUNTS']
const isGiven = (value: unknown) => value !== undefined && value !== null && value !== ''

/** The key by which a tab filters, with its value: nothing for a tab without one, "all" for that of all records. */
export function tabFilter(tab: FilterTab): FilterRecord | 'all' {
  const key = (['selectType', 'orderStatus', 'verifyStatus'] as const).find(key => isGiven(tab[key]))
  if (!key) return {}
  return key !== 'selectType' && allRecords.includes(String(tab[key])) ? 'all' : { [key]: tab[key] }
}
