/** Which goods members have looked at. */
import type { Goods, GoodsShelf } from './goods'
import type { People } from './people'

const kept = 100

export function createVisits(people: People, goods: GoodsShelf) {
  const visits = new Map<number, Goods[]>()
  const of = (memberId: number) => visits.get(memberId) ?? []
  const forSale = goods.forSale()
  people.members.slice(0, 11).forEach((member, number) => {
    visits.set(member.id, forSale.slice(number * 5, number * 5 + 24))
  })
  return {
    /** Latest first, each once. */
    of,
    note(memberId: number, seen: Goods) {
      visits.set(memberId, [seen, ...of(memberId).filter(other => other !== seen)].slice(0, kept))
    },
  }
}
