/** What delivery costs: templates that name a fee for some districts. */
import { found, lookup } from '../refused'
import type { Member } from './people'
import type { World } from './parts'

export interface Freight {
  id: number
  memberId: number
  name: string
  regions: string[]
  /** In whole yuan. */
  fee: number
}

export function createFreights({ ids, goods }: World) {
  // Changed only in place, since records and the lookup hold this same array.
  const all: Freight[] = []
  const shippedBy = (id: number) => goods.records.filter(({ freightId }) => freightId === id)
  return {
    records: all,
    find: lookup(all, '运费模板').find,
    shippedBy,
    of: (memberId: number) => all.filter(freight => freight.memberId === memberId),
    save(member: Member, given: Omit<Freight, 'memberId'>) {
      // Only the member's own template can be changed.
      const old = all.find(({ id, memberId }) => id === given.id && memberId === member.id)
      // An id of 0 means a new template; any other id has to exist.
      if (given.id) return Object.assign(found(old, '运费模板'), given)
      // The new id and owner come after the spread, so they replace the 0 that was sent.
      all.unshift({ ...given, id: ids.next(), memberId: member.id })
    },
    remove(member: Member, id: number) {
      const freight = all.find(one => one.id === id && one.memberId === member.id)
      // found() has to come before the removal: indexOf gives -1 for a missing template, and
      // splice would then take the last one.
      all.splice(all.indexOf(found(freight, '运费模板')), 1)
      // Goods shipped by it lose the reference, so that none points to a template that is gone.
      for (const one of shippedBy(id)) one.freightId = undefined
    },
  }
}
export type Freights = ReturnType<typeof createFreights>
