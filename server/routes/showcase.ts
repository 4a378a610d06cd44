/** The goods that promoters have chosen to recommend, with what each brings. */
import type { ShowcaseItem } from '../../src/types/promotion'
import type { Call, Routes } from '../kit'
import { found } from '../refused'
import { matches } from '../search'
import { commission, productCard } from './mall'
import { tied } from './ties'

function showcase(call: Call) {
  const { world } = call
  const sellerId = call.number('adminId')
  const seller = sellerId ? found(world.people.byRoleId(sellerId), '创客') : call.me
  const id = seller.roleIds.sellerId ?? seller.id
  const ties = tied(call, 'product')
  const sold = world.orders.all
    .filter(({ status }) => status > 0 && status < 4)
    .flatMap(({ lines }) => lines.filter(({ promoterId }) => promoterId === id))
  const chosen = [...world.goods.favourites(seller.id)]
    .flatMap(id => world.goods.byId(id) ?? [])
    .filter(goods => matches(call.text('keywords'), goods.name))
    .filter(goods => call.number('checkFlag') !== 1 || ties.has(goods.id))
  const { list, ...page } = call.page(chosen)
  const rows = list.map((goods): ShowcaseItem => {
    const lines = sold.filter(line => line.goods === goods)
    return {
      ...productCard(call, goods),
      favoriteId: goods.id,
      sellerId: id,
      isSaleable: world.goods.isSaleable(goods),
      topStatus: 0,
      recommendStatus: 0,
      favoriteCounts: world.people.members.filter(member => world.goods.favourites(member.id).has(goods.id)).length,
      commissionExt: goods.skus.map(sku => commission(world, goods, sku, id)),
      orderCounts: lines.length,
      income: lines.reduce((sum, line) => sum + line.commission, 0) / 100,
      checked: ties.has(goods.id),
    }
  })
  return { ...page, list: rows }
}

export const showcaseRoutes: Routes = { 'GET /mall/product/favorite/products': showcase }
