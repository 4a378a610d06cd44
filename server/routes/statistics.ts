/** The charts and rankings of orders: how they stand, what they bring day by day, and what sells best. */
import type { ChartData, ChartSlice } from '../../src/types/finance'
import { MallOrderStatus, orderStatusWords } from '../../src/types/orders'
import { serviceStatusWords } from '../../src/types/serviceOrders'
import type { ProductTopRow } from '../../src/types/statistics'
import { day, now } from '../clock'
import { dayText } from '../format'
import type { Call, Routes } from '../kit'
import { groupsOf } from '../sums'
import { sumOf, type Trade } from '../world/ledger'
import { income, orderCount, trade } from './boards'
import { stateOf } from '../world/serviceOrderSteps'

/**
 * Turns orders and trades, as trade gives them for a call, into rings, daily lines and top lists.
 * The lines and lists pass their trades through this filter, which keeps those within the asked
 * time; the rings count the states of whatever trade returns. Both top lists group trades by what
 * was sold, sort the groups and cut them at the same length. The chart of goods is drawn from the
 * rows of the table, so the two can't disagree.
 */
const within = <Row extends Pick<Trade, 'time'>>(call: Call, rows: Row[]) =>
  rows.filter(({ time }) => call.within(time))

function ring<State extends number>(states: State[], names: Record<State, string>): ChartData<ChartSlice> {
  // Object.keys gives texts, so a state is turned back into a number before it is compared. States
  // 1, 1 and 3 with names for 1, 2 and 3 give slices of 2 and 1; the empty one is left out below.
  const slices = (Object.keys(names) as unknown as State[]).map(state => ({
    name: names[state],
    value: states.filter(other => other === Number(state)).length,
  }))
  return { series: [{ data: slices.filter(({ value }) => value) }] }
}

/** Amounts day by day, from the first that there is until today, as far as the asked range holds them; a day without any is 0. */
export function daily(call: Call, name: string, rows: Pick<Trade, 'amount' | 'time'>[]): ChartData {
  const days = new Map<string, number>()
  // Without rows the minimum is Infinity, the date is invalid and the loop never runs, so the
  // chart is empty.
  const start = Math.min(...rows.map(({ time }) => +time))
  // Entering the days in order first fixes the order of the map; adding amounts later doesn't move
  // them.
  for (let midnight = new Date(start).setHours(0, 0, 0, 0); midnight <= +now(); midnight += day)
    days.set(dayText(midnight), 0)
  for (const { time, amount } of within(call, rows)) days.set(dayText(time), (days.get(dayText(time)) ?? 0) + amount)
  const [first, last] = [call.text('startTime').slice(0, 10), call.text('endTime').slice(0, 10)]
  // Days are compared as texts. An empty start lets each day through by itself, but an empty end
  // needs its own test, as no day comes before it.
  const shown = [...days].filter(([day]) => day >= first && (!last || day <= last))
  return {
    categories: shown.map(([day]) => day),
    series: [{ name, data: shown.map(([, amount]) => amount / 100) }],
  }
}

const topLength = 10

function topGoods(call: Call): ProductTopRow[] {
  const { orders, sales } = trade(call)
  // Trades name an order line and not its goods; this map leads from one to the other.
  const goodsOf = new Map(orders.flatMap(({ lines }) => lines.map(({ id, goods }) => [id, goods])))
  // Freight is no goods.
  const sold = within(call, sales('D')).filter(({ itemId }) => goodsOf.has(itemId))
  // Grouped by goods and not by line, so that purchases in several orders add up. The filter above
  // guarantees that each lookup succeeds.
  return groupsOf(sold, ({ itemId }) => goodsOf.get(itemId)!.id)
    .sort((one, other) => sumOf(other) - sumOf(one))
    .slice(0, topLength)
    .map((group, index) => {
      const { id, pic, name } = goodsOf.get(group[0].itemId)!
      return {
        row_r: index + 1,
        productId: id,
        productPic: pic,
        productName: name,
        quantityCounts: orderCount(group),
        income: income(group),
      }
    })
}

/** The services ordered most; the categories are their ids. */
function topServices(call: Call): ChartData {
  const { needs, sales } = trade(call)
  // What is ordered from a menu are several services at once.
  const servicesOf = new Map(
    needs.map(({ orderId, goods }) => [orderId, new Set(goods.flatMap(({ relServiceId }) => relServiceId ?? []))]),
  )
  // A sale is repeated for each different service of its order: services 4, 4 and 9 give two rows,
  // each with the full amount. That is why the sort goes by orders first and uses amounts only to
  // settle ties.
  const sold = within(call, sales('S')).flatMap(sale =>
    [...(servicesOf.get(sale.orderId) ?? [])].map(serviceId => ({ ...sale, serviceId })),
  )
  const top = groupsOf(sold, ({ serviceId }) => serviceId)
    .sort((one, other) => orderCount(other) - orderCount(one) || sumOf(other) - sumOf(one))
    .slice(0, topLength)
  return {
    categories: top.map(([{ serviceId }]) => String(serviceId)),
    series: [{ name: '订单数', data: top.map(orderCount) }],
  }
}

export const statisticRoutes: Routes = {
  'GET /mall/order/status/group': call =>
    ring(
      trade(call).orders.map(({ status }) => status),
      { ...orderStatusWords, [MallOrderStatus.ORDER_SHIPPED]: '已发货' },
    ),
  'GET /mall/order/time/group': call => daily(call, '交易额', trade(call).sales('D')),
  'GET /mall/order/product/top': topGoods,
  'GET /mall/order/product/top/group': (call): ChartData => {
    const rows = topGoods(call)
    return {
      categories: rows.map(({ productName }) => productName),
      series: [{ name: '交易额', data: rows.map(row => row.income) }],
    }
  },
  'GET /mall/service/order/status/group': call => ring(trade(call).needs.map(stateOf), serviceStatusWords),
  'GET /mall/service/order/time/group': call => daily(call, '交易额', trade(call).sales('S')),
  'GET /mall/service/order/top/group': topServices,
}
