/** How the mall groups its goods beside the categories: regional libraries and subjects. */
import type { Goods, GoodsShelf } from './goods'

export interface Library {
  id: number
  name: string
}
export interface Subject {
  id: number
  memberId: number
  name: string
  tag: string
  goodsIds: number[]
}

export function createMall(goods: GoodsShelf) {
  const libraries: Library[] = []
  const subjects: Subject[] = []
  const unwanted = new Map<number, Set<number>>()
  return {
    libraries,
    subjects,
    /** The goods that a member does not want to be shown. */
    unwanted: (memberId = 0) => unwanted.get(memberId) ?? unwanted.set(memberId, new Set()).get(memberId)!,
    inLibrary: (id: number): Goods[] => goods.forSale().filter(({ libraryId }) => libraryId === id),
  }
}
export type Mall = ReturnType<typeof createMall>
