/** What members have searched for, newest first, and what everybody searches for most. */
import type { SearchEntry } from '../../src/types/goods'
import { without } from '../refused'
import type { World } from './parts'

/**
 * Keeps one list of searches for all members, newest first, from which a member's history and the
 * popular words are both worked out at each call. note puts entries in front, so the readers don't
 * have to sort by time.
 */
type Area = 'mall' | 'service'
interface Search extends SearchEntry {
  memberId: number
  area: Area
}

export function createSearches({ ids }: World) {
  // Replaced as a whole when entries go, so read the variable anew instead of holding on to the
  // array.
  let searches: Search[] = []
  /** The most popular first. */
  const popular: Record<Area, string[]> = { mall: [], service: [] }
  const entry = ({ id, keywords, type, ext1 }: Search): SearchEntry => ({ id, keywords, type, ext1 })
  function note(
    memberId: number | undefined,
    area: Area,
    keywords: string,
    type: SearchEntry['type'] = 0,
    shopId?: number | null,
  ) {
    if (!memberId || !keywords) return
    // A repeated search moves to the front under a new id, which also keeps a member from counting
    // twice in top.
    searches = searches.filter(
      other => other.memberId !== memberId || other.area !== area || other.keywords !== keywords,
    )
    searches.unshift({ id: ids.next(), memberId, area, keywords, type, ...(shopId && { ext1: String(shopId) }) })
  }

  return {
    popular,
    note,
    of: (memberId: number, area: Area) =>
      searches
        .filter(search => search.memberId === memberId && search.area === area)
        .slice(0, 20)
        .map(entry),
    top(area: Area): SearchEntry[] {
      // Preset words start with a lead: of three, the first has 3 points, the last 1. Each
      // member's search adds one, and ties keep the preset order.
      const counts = new Map(popular[area].map((keywords, index) => [keywords, popular[area].length - index]))
      for (const { keywords } of searches.filter(search => search.area === area))
        counts.set(keywords, (counts.get(keywords) ?? 0) + 1)
      return [...counts]
        .sort((one, other) => other[1] - one[1])
        .slice(0, 10)
        .map(([keywords], index) => ({ id: index + 1, keywords, type: 0 }))
    },
    /** One entry, or all of them. */
    remove: (memberId: number, id?: number) =>
      void (searches = id
        ? without(searches, search => search.memberId === memberId && search.id === id, '搜索记录')
        : searches.filter(search => search.memberId !== memberId)),
  }
}
export type Searches = ReturnType<typeof createSearches>
