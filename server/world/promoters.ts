/** Promoters: what they recommend, and what others have ordered by their recommendation. */
import { MallOrderStatus } from '../../src/types/orders'
import { dayText } from '../format'
import { sum } from '../sums'
import type { Favourite, Goods } from './goods'
import { sumOf } from './ledger'
import type { Order, OrderLine } from './orderSteps'
import type { Member } from './people'
import { isPromoter } from './roles'
import type { World } from './parts'

const { ORDER_PAID, ORDER_SHIPPED, ORDER_DONE } = MallOrderStatus

/** A line that somebody ordered by a promoter's recommendation. */
export interface Recommended {
  order: Order
  line: OrderLine
  /** Paid, and not given back. */
  isSold: boolean
  /** In cents, what the ledger says that the promoter has of it. */
  profit: number
}
/** How many orders they were. */
export const ordersOf = (rows: Recommended[]) => new Set(rows.map(({ order }) => order)).size
/** In yuan, what they brought. */
export const profitOf = (rows: Recommended[]) => sum(rows, ({ profit }) => profit) / 100

export interface ShowcaseEntry extends Favourite {
  goods: Goods
}

export function createPromoters({ people, goods: shelf, orders, ledger }: World) {
  const all = () => people.members.filter(isPromoter)
  const earnings = (promoter: Member) => ledger.earned(promoter, 'seller')
  /** In cents, of all time or of one month. */
  const income = (promoter: Member, month = '') =>
    sumOf(earnings(promoter).filter(({ time }) => dayText(time).startsWith(month)))

  return {
    all,
    income,
    /** Newest first; goods that are gone for good are left out, those that are off sale are not. */
    showcase: (promoter: Member): ShowcaseEntry[] =>
      [...shelf.favourites(promoter.id).values()].reverse().flatMap(entry => {
        const goods = shelf.find(entry.goodsId)
        return goods ? { ...entry, goods } : []
      }),
    /** Newest first. */
    recommended(promoter: Member): Recommended[] {
      const profits = new Map<number, number>()
      for (const { itemId, amount } of earnings(promoter)) profits.set(itemId, (profits.get(itemId) ?? 0) + amount)
      return orders.all.flatMap(order =>
        order.lines
          .filter(({ promoterId }) => promoterId && promoterId === promoter.roleIds.sellerId)
          .map(line => ({
            order,
            line,
            isSold: [ORDER_PAID, ORDER_SHIPPED, ORDER_DONE].includes(order.status) && !line.refunded,
            profit: profits.get(line.id) ?? 0,
          })),
      )
    },
    /** The share of promoters for whom a figure is less, such as "87%". */
    outdone(own: number, figure: (promoter: Member) => number) {
      const promoters = all()
      return `${Math.round((promoters.filter(one => figure(one) < own).length / (promoters.length || 1)) * 100)}%`
    },
  }
}
export type Promoters = ReturnType<typeof createPromoters>
