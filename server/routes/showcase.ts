/** The goods that promoters have chosen to recommend, with what each brings. */
import type { Commission, ShowcaseItem } from '../../src/types/promotion'
import { found, matches, type Call, type Routes } from '../kit'
import type { Goods, Sku } from '../world/goods'
import { productCard } from './mall'
import { tied } from './ties'

function commission({ world }: Call, goods: Goods, sku: Sku, sellerId: number): Commission {
  const { price, commission, kind, until = '' } = world.prices(goods, sku, undefined, sellerId)
  const reduced = kind === 'promoter' ? sku.price - price : 0
  return {
    price: sku.price / 100,
    sellerProfit: (commission + reduced) / 100,
    reducePrice: reduced / 100,
    sellerProfitRate: `${goods.commissionRate}%`,
    validTimeCh: until,
  }
}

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
      commissionExt: goods.skus.map(sku => commission(call, goods, sku, id)),
      orderCounts: lines.length,
      income: lines.reduce((sum, line) => sum + line.commission, 0) / 100,
      checked: ties.has(goods.id),
    }
  })
  return { ...page, list: rows }
}

export const showcaseRoutes: Routes = { 'GET /mall/product/favorite/products': showcase }
