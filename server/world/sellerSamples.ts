/** What the sample sellers keep to sell with: branches, sets of attributes, and what delivery costs. */
import { VerifyStatus } from '../../src/types/options'
import { at, hour } from '../clock'
import type { Ids } from '../ids'
import type { Attribute } from './attributeSets'
import type { World } from './parts'
import { newShop, type Shop, type Shops } from './shops'

/**
 * Gives the sample sellers branches, attribute sets and freights, in an order that matters.
 * Branches are opened first, so that they are there when shops are counted to decide how many
 * freights an owner gets. Goods are linked last, because they look for a freight that their shop's
 * owner already has.
 */
const sampleAttributes: [name: string, attributes: string][] = [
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

const changsha = ['430102', '430103', '430104', '430105', '430111']
const sampleFreights: [name: string, regions: string[], fee: number][] = [
  ['河东片区配送', ['430102', '430103', '430105', '430111'], 5],
  ['河西片区配送', ['430104'], 8],
  ['全城配送', changsha, 6],
  ['株洲专线', ['430202', '430203', '430204'], 12],
  ['湘潭专线', ['430302', '430304'], 12],
  ['大件送货', changsha, 50],
  ['冷链配送', changsha, 15],
  ['岳阳专线', ['430602', '430603'], 18],
  ['衡阳专线', ['430405', '430406', '430408'], 20],
  ['浏阳宁乡配送', ['430181', '430182'], 10],
]

/** Branches that have opened lately: one waits, one was refused. */
const sampleBranches: [name: string, region: string, address: string, refusal?: string][] = [
  ['湘味坊河西店', '430104', '湖南省长沙市岳麓区金星中路428号'],
  ['湘味坊雨花店', '430111', '湖南省长沙市雨花区韶山中路216号', '形象照模糊，看不清门头，请重新拍摄后提交'],
]

/** They stand among the owner's others: his first and his last are known elsewhere. */
function openBranches(ids: Ids, shops: Shops, [first, ...others]: Shop[]) {
  // The owner needs at least two shops, or there is no last one to find. Both branches go in at
  // this same place, so the second ends up ahead of the first.
  const place = shops.records.indexOf(others.at(-1)!)
  for (const [name, region, address, refusal] of sampleBranches) {
    const id = ids.next()
    const createTime = new Date(Date.now() - 30 * hour)
    const audited = { id, memberId: first.memberId, createTime, verifyStatus: VerifyStatus.VERIFY_PENDING }
    // Spread last, so the fields of an empty shop replace those copied from the first one. The
    // categories are copied into a new array, which keeps later changes to one shop out of the
    // other.
    const own = { ...newShop(), name, region, address, lal: null, categoryIds: [...first.categoryIds] }
    shops.records.splice(place, 0, { ...first, ...audited, ...own, openTime: createTime })
    // The decision looks for the branch by its id, so it has to come after the splice.
    if (refusal) at(createTime, () => shops.decide(id, false, refusal))
  }
}

export function fillSellers({ ids, people, shops, goods, attributeSets, freights }: World) {
  openBranches(ids, shops, shops.of(people.byPhone('13800000006')!.id))

  for (const { id: memberId } of people.members.filter(
    ({ roles }) => roles.includes('business') || roles.includes('admin'),
  ))
    for (const round of ['', '二'])
      for (const [name, attributes] of sampleAttributes) {
        const setId = ids.next()
        // Spaces part the attributes, a colon the title from its values, commas the values:
        // "净重:2斤装,5斤装" becomes 净重 with two values.
        const read = attributes.split(' ').map((text): Attribute => {
          const [title, values] = text.split(':')
          return { id: ids.next(), setId, name: title, values: values.split(',') }
        })
        attributeSets.records.push({ id: setId, memberId, name: name + round, attributes: read })
      }

  // Most have two; whoever keeps several shops has more, and one has all that the list takes.
  const kept = (memberId: number) => [2, 2, 7][shops.of(memberId).length] ?? sampleFreights.length
  // The set gives an owner of several shops one round only. One shop brings two freights, two
  // bring seven, three or more all ten.
  for (const memberId of new Set(shops.records.map(shop => shop.memberId)))
    for (const [name, regions, fee] of sampleFreights.slice(0, kept(memberId)))
      freights.records.push({ id: ids.next(), memberId, name, regions, fee })
  // Every third product takes the first freight of its shop's owner; the others stay as they are.
  goods.records.forEach((one, index) => {
    if (index % 3 === 0) one.freightId = freights.records.find(({ memberId }) => memberId === one.shop.memberId)?.id
  })
}
