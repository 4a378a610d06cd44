/** What the kit can't know of the app that it serves: handed in once, at its start. */
import type { Reply } from '../core/request'
import type { PageResult } from '../types/request'
import type { Choice, ChoiceKind, ChoiceQuery } from './choose/choices'

/** A region or street, as wheels and trees list it. */
export interface Place {
  value: string | number
  text: string
}

interface AppParts {
  /** The lists from which records are chosen. */
  choices(
    kind: ChoiceKind,
    query: ChoiceQuery & { pageNum: number; keywords: string },
  ): Promise<Reply<Pick<PageResult<Choice>, 'list' | 'total'>>>
  /** What lies in a region, or the provinces. */
  regions(parent?: string): Promise<Place[] | undefined>
  streets(district: string): Promise<Place[] | undefined>
  /** The code of the district in which the user was seen last. */
  district(): string | undefined
  /** That in which he is now; fails where the phone doesn't tell. */
  findDistrict(): Promise<string | undefined>
  /** Whether the user may open the pages to which the rows of a `key-value` are linked. */
  followsLinks(): boolean
  /** Whether what the user changes counts at once, without an audit. */
  passesAtOnce(): boolean
}

let parts: AppParts
export const handIn = (given: AppParts) => void (parts = given)
export const app = () => parts
