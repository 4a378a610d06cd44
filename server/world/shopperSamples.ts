/** What the sample accounts have done in the mall: what they like, looked for, looked at and put into their carts. */
import type { World } from './parts'
import { sampleAccounts } from './peopleSamples'
import { isPromoter } from './roles'

const popular = {
  mall: '草莓 大米 腊肉 茶叶 牛奶 羽绒服 手机 鲜花 纸巾 橙子'.split(' '),
  service: '空调清洗 日常保洁 开锁换锁 管道疏通 搬家 体检 婚纱照 月嫂 洗车 剪发'.split(' '),
}
const searched = {
  mall: '茶叶 草莓 羽绒服 湘西烟熏腊肉'.split(' '),
  service: popular.service.slice(0, 2),
}
const cartLines = 7

export function fillShoppers({ people, goods: shelf, carts, searches, shops, visits }: World) {
  const shoppers = sampleAccounts(people)
  const forSale = shelf.forSale()
  shoppers.forEach(({ id }, number) => {
    for (const goods of forSale.slice(number * 7, number * 7 + 24)) shelf.keep(id, goods.id)
    for (const goods of forSale.slice(number * 5, number * 5 + 24).reverse()) visits.note(id, goods)
  })

  Object.assign(searches.popular, popular)
  for (const { id } of shoppers)
    for (const area of ['mall', 'service'] as const)
      searched[area].forEach(keywords => searches.note(id, area, keywords))

  // One thing in each cart has become cheaper, another has been taken off sale, and the shop of a third does not sell
  // at the moment.
  const promoter = people.members.find(isPromoter)
  const wanted = forSale.filter(({ skus }) => skus[0].stock > 3)
  const gone = shelf.records.find(({ onSale }) => !onSale)
  const waiting = forSale.find(({ shop, skus }) => shops.closed(shop) && skus[0].stock > 0)
  shoppers.forEach(({ id }, number) => {
    for (const goods of [gone, waiting]) if (goods) carts.put(id, goods, goods.skus[0], 1)
    const lines = wanted
      .slice(number * 3, number * 3 + cartLines)
      .map((goods, index) =>
        carts.put(id, goods, goods.skus[0], 1 + (index % 2), index === 2 ? promoter?.roleIds.sellerId : undefined),
      )
    lines.at(-1)!.priceThen += 500
  })
}
