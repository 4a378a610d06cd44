/** The sets of attributes that sellers keep to build their SKUs from. */
import { Refused, found, without } from '../refused'
import type { World } from './parts'

export interface AttributeSet {
  id: number
  memberId: number
  name: string
  attributes: { id: number; setId: number; name: string; values: string[] }[]
}
export type Attribute = AttributeSet['attributes'][number]

/**
 * Whatever changes an existing set goes through own first, so a member reaches attributes only by
 * way of a set that is his.
 */
export function createAttributeSets({ ids }: World) {
  const sets: AttributeSet[] = []
  const own = (memberId: number, id: number) =>
    found(
      sets.find(set => set.id === id && set.memberId === memberId),
      '商品规格',
    )

  return {
    records: sets,
    of: (memberId: number) => sets.filter(set => set.memberId === memberId),
    // Trimmed before it is cut, so leading blanks don't use up the ten characters, and a name of
    // blanks alone is refused. An id of 0 adds a set at the front; any other renames.
    saveSet(memberId: number, id: number, given: string) {
      const name = given.trim().slice(0, 10)
      if (!name) throw new Refused('请输入名称')
      if (id) own(memberId, id).name = name
      else sets.unshift({ id: ids.next(), memberId, name, attributes: [] })
      return 1
    },
    removeSet: (memberId: number, id: number) => void sets.splice(sets.indexOf(own(memberId, id)), 1),
    saveAttribute(memberId: number, given: Attribute) {
      const set = own(memberId, given.setId)
      if (!given.name.trim()) throw new Refused('请输入属性名')
      // One value that isn't empty is enough: ['', '红'] is accepted, [] and [''] are refused.
      if (!given.values.some(Boolean)) throw new Refused('请至少新增一个属性')
      const old = set.attributes.find(({ id }) => id === given.id)
      if (given.id) Object.assign(found(old, '属性'), given)
      else set.attributes.push({ ...given, id: ids.next() })
      return 1
    },
    // The id is looked for only within this one set.
    removeAttribute(memberId: number, setId: number, id: number) {
      const set = own(memberId, setId)
      set.attributes = without(set.attributes, attribute => attribute.id === id, '属性')
    },
  }
}
export type AttributeSets = ReturnType<typeof createAttributeSets>
