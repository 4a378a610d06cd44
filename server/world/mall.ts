/** How the mall groups its goods beside the categories: regional libraries and subjects. */
import { isPassed, pictures, type Audited } from './audits'
import { createShelf } from './shelves'
import type { Goods } from './goods'
import type { World } from './parts'

interface Library {
  id: number
  name: string
}
interface SubjectData {
  name: string
  tag: string
  goodsIds: number[]
}
export type Subject = Audited & SubjectData

export function createMall({ ids, goods, desks, notices }: World) {
  const libraries: Library[] = []
  /** Those that their sellers haven't deleted since they were put together. */
  const goodsIn = (ids: number[]) => ids.flatMap(id => goods.find(id) ?? [])
  const albums = createShelf<SubjectData>(ids, desks, notices, {
    type: 'SUBJECT',
    name: '专辑',
    notice: 'info',
    role: () => 'member',
    url: ({ id }) => `/packages/me/addAlbum/addAlbum?subjectId=${id}`,
    title: ({ name }) => name,
    values: ({ name, goodsIds }) => [
      { key: '专辑名称', value: name },
      { key: '图片', value: pictures(...goodsIn(goodsIds).map(({ pic }) => pic)) },
    ],
  })
  const onSale = ({ goodsIds }: SubjectData) => goodsIn(goodsIds).filter(goods.isSaleable)
  const unwanted = new Map<number, Set<number>>()
  return {
    libraries,
    /** As administrators keep them. */
    albums,
    goodsIn,
    onSale,
    /** As everybody finds them in the mall. */
    subjects: () => albums.records.filter(album => isPassed(album) && onSale(album).length > 0),
    /** The goods that a member does not want to be shown. */
    unwanted: (memberId = 0) => unwanted.get(memberId) ?? unwanted.set(memberId, new Set()).get(memberId)!,
    inLibrary: (id: number): Goods[] => goods.forSale().filter(({ libraryId }) => libraryId === id),
  }
}
export type Mall = ReturnType<typeof createMall>
