/** What members have searched for, newest first, and what everybody searches for most. */
import type { SearchEntry } from '../../src/types/goods'
import type { Ids } from '../world'

type Area = 'mall' | 'service'
interface Search extends SearchEntry {
  memberId: number
  area: Area
}

const popular: Record<Area, string[]> = {
  mall: '草莓 大米 腊肉 茶叶 牛奶 羽绒服 手机 鲜花 纸巾 橙子'.split(' '),
  service: '空调清洗 日常保洁 开锁换锁 管道疏通 搬家 体检 婚纱照 月嫂 洗车 剪发'.split(' '),
}

export function createSearches(ids: Ids) {
  let searches: Search[] = []
  const entry = ({ id, keywords, type }: Search): SearchEntry => ({ id, keywords, type })
  return {
    note(memberId: number | undefined, area: Area, keywords: string, type: SearchEntry['type'] = 0) {
      if (!memberId || !keywords) return
      searches = searches.filter(
        other => other.memberId !== memberId || other.area !== area || other.keywords !== keywords,
      )
      searches.unshift({ id: ids.next(), memberId, area, keywords, type })
    },
    of: (memberId: number, area: Area) =>
      searches
        .filter(search => search.memberId === memberId && search.area === area)
        .slice(0, 20)
        .map(entry),
    top(area: Area): SearchEntry[] {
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
      void (searches = searches.filter(search => search.memberId !== memberId || (id && search.id !== id))),
  }
}
export type Searches = ReturnType<typeof createSearches>
