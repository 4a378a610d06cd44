/** The sets of attributes that sellers keep to build their SKUs from. */
import { Refused, found, without } from '../refused'
import type { Ids } from '../ids'
import type { People } from './people'

export interface AttributeSet {
  id: number
  memberId: number
  name: string
  attributes: { id: number; setId: number; name: string; values: string[] }[]
}
type Attribute = AttributeSet['attributes'][number]

const samples: [name: string, attributes: string][] = [
  ['服装', '颜色:白色,黑色,蓝色 尺码:M,L,XL'],
  ['生鲜', '净重:2斤装,5斤装,9斤装'],
  ['粮油', '规格:2.5kg,5kg,10kg'],
  ['礼盒', '款式:标准,豪华 配送:自提,送货上门'],
  ['茶叶', '等级:特级,一级 净重:100g,250g'],
  ['酒水', '包装:单瓶,整箱'],
  ['零食', '口味:原味,香辣,混合'],
  ['鞋靴', '尺码:37,38,39,40,41'],
  ['数码', '颜色:黑色,白色 版本:标准版,旗舰版'],
  ['家具', '颜色:原木色,米白色'],
  ['鲜花', '枝数:11枝,19枝,33枝'],
]

export function createAttributeSets(ids: Ids, people: People) {
  const sets: AttributeSet[] = []
  for (const { id: memberId } of people.members.filter(
    ({ roles }) => roles.includes('business') || roles.includes('admin'),
  ))
    for (const round of ['', '二'])
      for (const [name, attributes] of samples) {
        const setId = ids.next()
        const read = attributes.split(' ').map((text): Attribute => {
          const [title, values] = text.split(':')
          return { id: ids.next(), setId, name: title, values: values.split(',') }
        })
        sets.push({ id: setId, memberId, name: name + round, attributes: read })
      }

  const own = (memberId: number, id: number) =>
    found(
      sets.find(set => set.id === id && set.memberId === memberId),
      '商品规格',
    )

  return {
    of: (memberId: number) => sets.filter(set => set.memberId === memberId),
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
      if (!given.values.some(Boolean)) throw new Refused('请至少新增一个属性')
      const old = set.attributes.find(({ id }) => id === given.id)
      if (old) Object.assign(old, given)
      else set.attributes.push({ ...given, id: ids.next() })
      return 1
    },
    removeAttribute(memberId: number, setId: number, id: number) {
      const set = own(memberId, setId)
      set.attributes = without(set.attributes, attribute => attribute.id === id, '属性')
    },
  }
}
