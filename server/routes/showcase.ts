/** The goods that promoters have chosen to recommend, with what each brings. */
import type { ShowcaseItem } from '../../src/types/promotion'
import { agoText } from '../format'
import type { Call, Routes } from '../kit'
import { Refused, found } from '../refused'
import { matches } from '../search'
import { ordersOf, profitOf, type ShowcaseEntry } from '../world/promoters'
import { promoterOf } from '../world/roles'
import { commission, productCard } from './mall'
import { tied } from './ties'

/** The promoter whom a call names; without a name it is about the user. */
function promoter(call: Call) {
  const adminId = call.number('adminId')
  const named = adminId ? promoterOf(call.world.people, adminId) : call.me
  if (!named) throw new Refused('TA现在不是创客，没有推荐商品')
  return named
}

/** What each order of the list puts first, the most of it. */
const orders: Record<string, (item: ShowcaseItem, entry: ShowcaseEntry) => number> = {
  DISCOUNT: ({ commissionExt: [first] }) => first?.reducePrice ?? 0,
  SALE: (_, { goods }) => goods.sold,
  VIEW_COUNTS: (_, { goods }) => goods.views,
  SHARE_COUNTS: ({ orderCounts }) => orderCounts,
  SELLER_PROFIT_RATE: (_, { goods }) => goods.commissionRate,
  SELLER_PROFIT: ({ commissionExt: [first] }) => (first ? first.sellerProfit - first.reducePrice : 0),
}

function showcase(call: Call) {
  const { world } = call
  const seller = promoter(call)
  const ties = tied(call, 'product')
  const recommended = world.promoters.recommended(seller).filter(({ isSold }) => isSold)
  const keepers = world.promoters.all().map(({ id }) => world.goods.favourites(id))
  const item = (entry: ShowcaseEntry): ShowcaseItem => {
    const { goods, id, isTop, isRecommended } = entry
    const own = recommended.filter(({ line }) => line.goods === goods)
    return {
      ...productCard(call, goods),
      favoriteId: id,
      sellerId: seller.roleIds.sellerId ?? seller.id,
      isSaleable: world.goods.isSaleable(goods),
      topStatus: isTop ? 1 : 0,
      recommendStatus: isRecommended ? 1 : 0,
      favoriteCounts: keepers.filter(kept => kept.has(goods.id)).length,
      commissionExt: world.goods.cardSkus(goods).map(sku => commission(world, goods, sku, seller.roleIds.sellerId)),
      orderCounts: ordersOf(own),
      income: profitOf(own),
      checked: ties.has(goods.id),
    }
  }
  /** What he earns with them is his own affair: others read what they would earn themselves. */
  function shown({ entry, item }: { entry: ShowcaseEntry; item: ShowcaseItem }): ShowcaseItem {
    if (seller === call.member) return item
    return { ...item, ...productCard(call, entry.goods), orderCounts: 0, income: 0 }
  }
  const [kind, discounted] = [call.text('selectType'), call.number('discountStatus')]
  const rows = world.promoters
    .showcase(seller)
    .filter(
      ({ goods, isTop, isRecommended }) =>
        matches(call.text('keywords'), goods.name) &&
        (call.number('checkFlag') !== 1 || ties.has(goods.id)) &&
        (kind !== 'TOP' || isTop) &&
        (kind !== 'RECOMMEND' || isRecommended) &&
        // What is off sale is for its promoter to clear away.
        (!call.number('adminId') || world.goods.isSaleable(goods)),
    )
    .map(entry => ({ entry, item: item(entry) }))
    .filter(({ item }) => discounted === undefined || !item.commissionExt[0]?.reducePrice === (discounted === 1))
  const figure = orders[call.text('sortType')]
  if (figure) rows.sort((one, other) => figure(other.item, other.entry) - figure(one.item, one.entry))
  return call.pageOf(rows, shown)
}

/** Pins or recommends something of the own showcase, or no longer. */
const mark = (key: 'isTop' | 'isRecommended') => (call: Call) => {
  const kept = [...call.world.goods.favourites(call.need('seller').id).values()]
  found(
    kept.find(({ id }) => id === call.id()),
    '橱窗商品',
  )[key] = call.path.status === '1'
  return 1
}

export const showcaseRoutes: Routes = {
  'GET /mall/product/favorite/products': showcase,
  'PUT /mall/user/favorite/top/:id/:status': mark('isTop'),
  'PUT /mall/user/favorite/recommend/:id/:status': mark('isRecommended'),
  /** Anybody reads them, so that nobody is named in full. */
  'GET /mall/order/seller/product/message': call =>
    call.world.promoters
      .recommended(promoter(call))
      .filter(({ isSold }) => isSold)
      .slice(0, 10)
      .map(({ order, line }) => {
        const { nickname } = call.world.people.byId(order.memberId)
        return `${[...nickname][0]}** ${agoText(order.createTime)}购买了${line.name}`
      }),
}
