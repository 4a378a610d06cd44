/** What delivery costs: templates that name a fee for some districts. */
import { found } from '../refused'
import type { Ids } from '../ids'
import type { GoodsShelf } from './goods'
import type { Member } from './people'
import type { Shops } from './shops'

export interface Freight {
  id: number
  memberId: number
  name: string
  regions: string[]
  /** In whole yuan. */
  fee: number
}

const changsha = ['430102', '430103', '430104', '430105', '430111']
const samples: [name: string, regions: string[], fee: number][] = [
  ['河东片区配送', ['430102', '430103', '430105', '430111'], 5],
  ['河西片区配送', ['430104'], 8],
  ['全城配送', changsha, 6],
  ['株洲专线', ['430202', '430203', '430204'], 12],
  ['湘潭专线', ['430302', '430304'], 12],
  ['大件送货', changsha, 50],
  ['冷链配送', changsha, 15],
]

export function createFreights(ids: Ids, shops: Shops, goods: GoodsShelf) {
  const all: Freight[] = []
  for (const memberId of new Set(shops.records.map(shop => shop.memberId)))
    for (const [name, regions, fee] of samples.slice(0, shops.of(memberId).length > 1 ? 7 : 2))
      all.push({ id: ids.next(), memberId, name, regions, fee })
  goods.records.forEach((one, index) => {
    if (index % 3 === 0) one.freightId = all.find(({ memberId }) => memberId === one.shop.memberId)?.id
  })

  const byId = (id: number | undefined) => all.find(freight => freight.id === id)
  return {
    byId,
    of: (memberId: number) => all.filter(freight => freight.memberId === memberId),
    save(member: Member, given: Omit<Freight, 'memberId'>) {
      const old = all.find(({ id, memberId }) => id === given.id && memberId === member.id)
      if (given.id) return Object.assign(found(old, '运费模板'), given)
      all.unshift({ ...given, id: ids.next(), memberId: member.id })
    },
    remove(member: Member, id: number) {
      const freight = all.find(one => one.id === id && one.memberId === member.id)
      all.splice(all.indexOf(found(freight, '运费模板')), 1)
      for (const one of goods.records) if (one.freightId === id) one.freightId = undefined
    },
  }
}
export type Freights = ReturnType<typeof createFreights>
