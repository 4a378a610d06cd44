/** What a promoter has won: orders, the best of what he recommends, and people. */
import { orderStatusWords } from '../../src/types/orders'
import type { PromotionOrder, ReferredUser, SellerTopItem } from '../../src/types/promotion'
import type { SellerBoard } from '../../src/types/boards'
import type { RoleName } from '../../src/types/user'
import { now } from '../clock'
import { dayText, timeText } from '../format'
import type { Call, Routes } from '../kit'
import { matches } from '../search'
import { byKey, groupsOf } from '../sums'
import type { World } from '../world'
import type { OrderLine } from '../world/orderSteps'
import type { Member } from '../world/people'
import { ordersOf, profitOf, type Recommended } from '../world/promoters'

/**
 * Takes the names of all lines, so the keyword search also finds an order by goods that its row
 * does not show by name.
 */
const names = (rows: Recommended[]) => rows.map(({ line }) => line.name)

/** The orders that came by the user's recommendation, each with its lines that did. */
export const wonOrders = ({ world, me }: Call) => groupsOf(world.promoters.recommended(me), ({ order }) => order.id)

/**
 * Needs at least one row. Rows of one group share their order, so the first is enough to find the
 * buyer.
 */
const buyerOf = ({ world }: Call, [{ order }]: Recommended[]) => world.people.byId(order.memberId)
function promotionOrder(call: Call, rows: Recommended[]): PromotionOrder {
  // The first line lends the group its picture, id and name; with three lines the name reads
  // "A等3种商品". The profit is still that of all rows.
  const [{ order, line }] = rows
  const buyer = buyerOf(call, rows)
  return {
    userPhoto: buyer.icon,
    userName: buyer.nickname,
    createTime: timeText(order.createTime),
    status: order.status,
    statusCh: orderStatusWords[order.status],
    productPic: line.pic,
    productName: rows.length > 1 ? `${line.name}等${rows.length}种商品` : line.name,
    productId: line.goods.id,
    profit: profitOf(rows),
  }
}

/**
 * Key and face belong together: lines with the same key must give the same face, because ranking
 * draws the face from the first line of a group.
 */
interface Kind {
  /** By which id lines belong together. */
  key: (line: Pick<OrderLine, 'goods'>) => number
  /**
   * Partial, since each kind fills only its own fields and ranking adds the figures.
   */
  face: (line: OrderLine, world: World) => Partial<SellerTopItem>
}
/**
 * The names are the values of selectType. The key asks for no more than goods, which lets ranking
 * use it on showcase entries as well as on order lines.
 */
const kinds: Record<string, Kind> = {
  PRODUCT: {
    key: ({ goods }) => goods.id,
    face: ({ goods: { id, pic, name } }) => ({ productId: id, pic, productName: name }),
  },
  CATEGORY: {
    // Grouped by id and not by name, so two categories of the same name stay apart.
    key: ({ goods }) => goods.category.id,
    face: ({ goods }) => ({ categoryName: goods.category.name }),
  },
  SHOP: {
    key: ({ goods }) => goods.shop.id,
    face: ({ goods: { shop } }) => ({ shopId: shop.id, pic: shop.photo, shopName: shop.name }),
  },
}

/** The user's best goods, categories or shops, by what they brought or how often they were ordered. */
function ranking(call: Call): SellerTopItem[] {
  const { promoters } = call.world
  // A missing or unknown type falls back to goods, and any sort other than COUNTS ranks by profit.
  const { key, face } = kinds[call.text('selectType')] ?? kinds.PRODUCT
  const figure = call.text('sortType') === 'COUNTS' ? ordersOf : profitOf
  const sold = (promoter: Member) => {
    // Only rows marked as sold enter the ranking, whereas the board and the order list also take
    // in those that are not.
    const rows = promoters.recommended(promoter).filter(({ isSold }) => isSold)
    return byKey(rows, ({ line }) => key(line))
  }
  // Worked out once for each promoter before the rows are built; doing it inside the map would
  // repeat the work for up to 50 rows.
  const others = new Map(promoters.all().map(promoter => [promoter, sold(promoter)]))
  const showcase = promoters.showcase(call.me)
  // Highest figure first, and the cut to 50 comes before the comparison with others, which is the
  // costly part. A promoter who sold nothing under an id enters with the figure of an empty list.
  // The lookup in "others" relies on outdone passing the same member objects that promoters.all
  // returns.
  return [...sold(call.me)]
    .sort(([, one], [, other]) => figure(other) - figure(one))
    .slice(0, 50)
    .map(([id, rows]) => ({
      ...face(rows[0].line, call.world),
      winRate: promoters.outdone(figure(rows), promoter => figure(others.get(promoter)!.get(id) ?? [])),
      typeCounts: showcase.filter(entry => key(entry) === id).length,
      orderCounts: ordersOf(rows),
      income: profitOf(rows),
    }))
}

export function sellerBoard(call: Call): SellerBoard {
  const { world, me } = call
  // Counts orders and not lines: three recommended lines in one order make one.
  const orders = wonOrders(call).map(([{ order }]) => order)
  const today = dayText(now())
  const referred = world.people.referredBy(me)
  // Looks at the roles held now, so one referred member can count under several roles, and no
  // longer counts under a role he has lost.
  const won = (role: RoleName) => referred.filter(({ roles }) => roles.includes(role)).length
  // Incomes are divided by 100 for display, while topRate compares them undivided. The month is
  // chosen by the first seven characters of today's text, so it depends on the form that dayText
  // gives.
  return {
    income: world.promoters.income(me) / 100,
    orderCounts: orders.length,
    todayOrderCounts: orders.filter(({ createTime }) => dayText(createTime) === today).length,
    vipCounts: won('vip'),
    sellerCounts: won('seller'),
    businessCounts: won('business'),
    windowCounts: world.promoters.showcase(me).length,
    mouthMount: world.promoters.income(me, today.slice(0, 7)) / 100,
    topRate: world.promoters.outdone(world.promoters.income(me), world.promoters.income),
  }
}

export const promotionRoutes: Routes = {
  'GET /mall/user/seller/board': sellerBoard,
  'GET /mall/order/seller/product/top': ranking,
  'GET /mall/order/share/list': call => {
    // Only undefined means every status, so a status of 0 still filters. The tests run on whole
    // groups, and the first row can speak for the order since all rows share it.
    const status = call.number('orderStatus')
    return call.pageOf(
      wonOrders(call).filter(
        rows =>
          (status === undefined || rows[0].order.status === status) &&
          call.within(rows[0].order.createTime) &&
          matches(call.text('keywords'), buyerOf(call, rows).nickname, ...names(rows)),
      ),
      rows => promotionOrder(call, rows),
    )
  },
  'GET /mall/user/my/share': call =>
    call.pageOf(call.world.people.referredBy(call.me), (member): ReferredUser => ({
      userPhoto: member.icon,
      userName: member.nickname,
      creatTime: timeText(member.createTime),
    })),
}
