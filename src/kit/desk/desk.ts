import type { Reply } from '../../core/request'
import type { PageResult } from '../../types/request'
import type { FilterRecord, FilterTab, SearchFilter } from '../filter/filter'

/** What a page of the list is asked with: the filters in force, as query text and as they are. */
interface DeskQuery {
  pageNum: number
  keywords: string
  paramUrl: string
  /** The same with the keywords, for operations that have no other place for them. */
  searchUrl: string
  chosen: FilterRecord
}

/** A page on which records of one kind are managed. */
export interface Desk<Row> {
  title?: string
  load: (query: DeskQuery) => Promise<Reply<PageResult<Row>>>
  /** The field that tells one row from another. */
  id: keyof Row & string
  /** What a tap on a row does. */
  open?: (row: Row) => unknown
  /** The button below. */
  add?: { text: string; open: () => unknown }
  /** Status tabs, asked for again whenever the list is, since they count. */
  tabs?: (chosen: FilterRecord) => Promise<FilterTab[] | undefined>
  /** The groups of the filter popup. */
  filters?: SearchFilter[] | (() => Promise<SearchFilter[]>)
  /** Whether the popup offers a range of time. */
  isTime?: boolean
  /** The filter in force until another tab is chosen. */
  first?: FilterRecord
  /** A chosen tab drops the popup's choices, and the other way round. */
  oneFilter?: boolean
}
