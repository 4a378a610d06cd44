import type { Reply } from '../../core/request'
import type { PageResult } from '../../types/request'
import type { RoleName } from '../../types/user'
import type { FilterChoice, FilterRecord, FilterTab, SearchFilter } from '../filter/filter'
import type { FilterQuery } from '../filter/filters'

/** The title, search and filters above what is managed. */
export interface DeskBar {
  title?: string
  /** Whether a shop can be chosen in the title's place; it is the filter `shopId`. */
  isShop?: boolean
  /** The role whose shops are offered. */
  role?: RoleName
  /** Status tabs, asked for again whenever the list is, since they count. */
  tabs?: (chosen: FilterRecord) => Promise<FilterTab[] | undefined>
  /** The groups of the filter popup. */
  filters?: SearchFilter[] | (() => Promise<SearchFilter[]>)
  /** Whether the popup offers a range of time. */
  isTime?: boolean
  /** The filter in force until another tab is chosen, or words are looked for. */
  first?: FilterRecord
  /** What the popup has chosen to begin with. */
  chosen?: FilterChoice[]
  /** A chosen tab drops the popup's choices, and the other way round. */
  oneFilter?: boolean
}

/** A page on which records of one kind are managed. */
export interface Desk<Row> extends DeskBar {
  /** Asks for a page of the list under the filters in force. */
  load: (query: FilterQuery & { pageNum: number }) => Promise<Reply<PageResult<Row>>>
  /** The field that tells one row from another. */
  id: keyof Row & string
  /** What a tap on a row does. */
  open?: (row: Row) => unknown
  /** What is said where there is nothing at all, and what its reader can do next. */
  empty?: string
  next?: { text: string; open: () => unknown }
  /** The button below. */
  add?: { text: string; open: () => unknown }
}
