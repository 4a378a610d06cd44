/** The figures of the role centres, worked out from goods, orders and earnings whenever somebody looks. */
import { AfterSaleStatus } from '../../src/types/afterSales'
import type { BusinessBoard, RoleStatistic, SellerBoard, WorkmanBoard } from '../../src/types/boards'
import type { ChartData, ChartSlice, MetricItem, StatPeriod } from '../../src/types/finance'
import { MallOrderStatus } from '../../src/types/orders'
import type { ProductTopRow, StatisticGroup, StatisticRow } from '../../src/types/statistics'
import type { RoleName } from '../../src/types/user'
import { dayText } from '../format'
import type { Call, Routes } from '../kit'
import { Refused, found } from '../refused'
import { sumOf, type Booking } from '../world/ledger'
import { orderStatusNames, type Order } from '../world/orders'
import { administrators, persona } from '../world/roles'
import { steps } from '../world/serviceOrderSteps'
import { statusNames } from './serviceOrderViews'
import { askedRefunds } from './afterSales'

const day = 86400_000
const sum = <T>(rows: T[], amount: (row: T) => number) => rows.reduce((total, row) => total + amount(row), 0)
const count = <T>(rows: T[], key: (row: T) => unknown) => new Set(rows.map(key)).size
const isPaid = ({ bill }: Order) => bill.status === 'paid'
const income = (orders: Order[]) => sum(orders.filter(isPaid), order => order.pay) / 100

/** The trade that the user oversees: the own, that of the account `adminId`, or as an administrator all within reach. */
function trade(call: Call, isAdministrator = call.text('role') === 'admin') {
  const { world, me } = call
  const adminId = call.number('adminId')
  const reaches = call.has(...administrators) ? world.qualifications.reach(me) : () => false
  const owner = adminId ? found(persona(world.people, adminId), '用户').member : me
  if (owner !== me && !reaches(owner.id)) throw new Refused('没有权限')
  const isSeen = isAdministrator && !adminId && call.has(...administrators) ? reaches : (id = 0) => id === owner.id
  return {
    isSeen,
    goods: world.goods.records.filter(({ memberId }) => isSeen(memberId)),
    orders: world.orders.all.filter(({ shop }) => isSeen(shop.memberId)),
    needs: world.serviceOrders.all().filter(({ workman }) => workman && isSeen(workman.member.id)),
  }
}

function tradeBoard(call: Call, isAdministrator?: boolean): BusinessBoard {
  const { goods, orders } = trade(call, isAdministrator)
  const puton = goods.filter(call.world.goods.isSaleable).length
  return {
    income: income(orders),
    order: orders.filter(isPaid).length,
    putoff: goods.length - puton,
    puton,
    storage: sum(goods, ({ skus }) => sum(skus, sku => sku.stock)),
  }
}

const amountOf = (bookings: Booking[]) => sumOf(bookings) / 100

function sellerBoard({ world, me }: Call): SellerBoard {
  const all = world.ledger.bookings.filter(({ role }) => role === 'seller')
  const own = all.filter(({ member }) => member === me)
  const today = dayText(new Date())
  const buyers = [...new Set(own.map(({ buyerId }) => buyerId))].map(world.people.byId)
  const won = (role: RoleName) => buyers.filter(buyer => buyer?.roles.includes(role)).length
  const amounts = new Map<number, number>()
  for (const { member, amount } of all) amounts.set(member.id, (amounts.get(member.id) ?? 0) + amount)
  const better = [...amounts.values()].filter(amount => amount > (amounts.get(me.id) ?? 0))
  return {
    income: amountOf(own),
    orderCounts: count(own, ({ billOrderId }) => billOrderId),
    todayOrderCounts: count(
      own.filter(({ time, amount }) => dayText(time) === today && amount > 0),
      ({ billOrderId }) => billOrderId,
    ),
    vipCounts: won('vip'),
    sellerCounts: won('seller'),
    businessCounts: won('business'),
    windowCounts: world.goods.favourites(me.id).size,
    mouthMount: amountOf(own.filter(({ time }) => dayText(time).slice(0, 7) === today.slice(0, 7))),
    topRate: better.length + 1,
  }
}

/** In these a service order goes on once its workman has done something. */
const workmansTurn = Object.values(steps).flatMap(({ by, from }) => (by === 'holder' ? from : []))

/**
 * The counters of a centre's menu; `role` is the one whose centre it is. Of orders and refunds an administrator sees how
 * many there are, everybody else how many wait for him.
 */
function statistic(call: Call, role: RoleName): RoleStatistic {
  const { world, me } = call
  const { goods, orders, needs, isSeen } = trade(call, role === 'admin')
  const { brands, companies, promises } = world.qualifications
  const refunds = askedRefunds(call, role)
  const open = <T>(rows: T[], waits: (row: T) => boolean) => (role === 'admin' ? rows : rows.filter(waits)).length
  const seen = <T extends { memberId: number }>(rows: T[]) => rows.filter(({ memberId }) => isSeen(memberId)).length
  return {
    products: goods.length,
    myShops: seen(world.shops.records),
    myBrands: seen(brands.records),
    attributeCategories: world.attributeSets.of(me.id).length,
    ...(role === 'admin' && { loginCounts: world.logins.all.filter(({ member }) => isSeen(member.id)).length }),
    ...(call.has('admin') && { refundFee: world.refunds.all.length }),
    services: world.services.all().filter(({ workman }) => isSeen(workman.member.id)).length,
    locals: world.localPosts.all().filter(({ member }) => isSeen(member.id)).length,
    serviceOrders: open(needs, ({ status }) => workmansTurn.includes(status)),
    myOrders: open(orders, ({ status }) => status === MallOrderStatus.ORDER_PAID),
    returnApplies: open(refunds, ({ apply }) => apply.applyStatus === AfterSaleStatus.AFTERSALE_REVIEWING),
    qualiCounts: seen(companies.records),
    servePromise: seen(
      promises.records.filter(({ type, role: owner }) =>
        role === 'admin' ? type !== 'RETURN_REASON' : owner === role,
      ),
    ),
    deposits: world.deposits.balance(me, role) / 100,
  }
}

function userBoard(call: Call): StatisticGroup[] {
  const { world, me } = call
  const money = (title: string, value: number): StatisticRow => ({ title, value, format: 'money' })
  const groups: [RoleName[], string, () => StatisticRow[]][] = [
    [
      administrators,
      '平台数据',
      () => {
        const board = tradeBoard(call, true)
        const reaches = world.qualifications.reach(me)
        return [
          money('交易额', board.income),
          { title: '订单数', value: board.order },
          { title: '用户数', value: world.people.members.filter(({ id }) => reaches(id)).length },
        ]
      },
    ],
    [
      ['business'],
      '店铺数据',
      () => {
        const board = tradeBoard(call, false)
        return [
          money('交易额', board.income),
          { title: '订单数', value: board.order },
          { title: '在售商品', value: board.puton },
        ]
      },
    ],
    [
      ['workman'],
      '服务数据',
      () => {
        const earned = world.ledger.of(me).filter(({ role }) => role === 'workman')
        const { needs } = trade(call, false)
        return [
          money('服务收入', amountOf(earned)),
          { title: '服务订单', value: needs.length },
          { title: '服务客户', value: count(needs, ({ member }) => member) },
        ]
      },
    ],
    [
      ['seller'],
      '推广数据',
      () => {
        const board = sellerBoard(call)
        return [
          money('推广收入', board.income),
          { title: '推广订单', value: board.orderCounts },
          { title: '橱窗商品', value: board.windowCounts },
        ]
      },
    ],
  ]
  return groups.filter(([roles]) => call.has(...roles)).map(([, name, rows]) => ({ name, value: rows() }))
}

const periods: Record<StatPeriod, number> = { ALL: Infinity, SEVEN_DAYS: 7, ONE_MONTH: 30, ONE_YEAR: 365 }

/** Each figure of the period, its part of today, and how it compares with the period before. */
function metrics(call: Call): MetricItem[] {
  const length = (periods[call.text('selectType') as StatPeriod] ?? Infinity) * day
  // All there ever was has nothing before it: then the last month is compared with the one before.
  const compared = Number.isFinite(length) ? length : periods.ONE_MONTH * day
  const paid = trade(call).orders.filter(isPaid)
  const between = (from: number, to: number) =>
    paid.filter(({ createTime }) => Date.now() - +createTime >= from && Date.now() - +createTime < to)
  const now = between(0, length)
  const [latest, before] = [between(0, compared), between(compared, 2 * compared)]
  const today = now.filter(({ createTime }) => dayText(createTime) === dayText(new Date()))
  const figures: [label: string, unit: string, value: (orders: Order[]) => number][] = [
    ['交易额', '元', income],
    ['订单数', '笔', orders => orders.length],
    ['客单价', '元', orders => Math.round((income(orders) / (orders.length || 1)) * 100) / 100],
    ['买家数', '人', orders => count(orders, order => order.memberId)],
    ['售出商品', '件', orders => sum(orders, ({ lines }) => sum(lines, line => line.quantity))],
  ]
  return figures.map(([label, unit, value]) => {
    const past = value(before)
    const change = past ? Math.round(((value(latest) - past) / past) * 1000) / 10 : undefined
    return {
      label,
      unit,
      value: value(now),
      today: value(today),
      range: change === undefined ? undefined : `${change < 0 ? '' : '+'}${change}%`,
    }
  })
}

function ring<State extends number>(states: State[], names: Record<State, string>): ChartData<ChartSlice> {
  const slices = (Object.keys(names) as unknown as State[]).map(state => ({
    name: names[state],
    value: states.filter(other => other === Number(state)).length,
  }))
  return { series: [{ data: slices.filter(({ value }) => value) }] }
}

/** Orders along the days on which they were placed. */
function line(call: Call, orders: { createTime: Date }[]): ChartData {
  const days = new Map<string, number>()
  for (const { createTime } of orders.filter(({ createTime }) => call.within(createTime)))
    days.set(dayText(createTime), (days.get(dayText(createTime)) ?? 0) + 1)
  const sorted = [...days].sort(([one], [other]) => one.localeCompare(other))
  return {
    categories: sorted.map(([text]) => text),
    series: [{ name: '订单数', data: sorted.map(([, value]) => value) }],
  }
}

const topLength = 10

function topGoods(call: Call): ProductTopRow[] {
  const rows = new Map<number, ProductTopRow>()
  for (const order of trade(call).orders.filter(order => isPaid(order) && call.within(order.createTime)))
    for (const { goods, quantity, pay } of order.lines) {
      const { id, pic, name } = goods
      const row = rows.get(id) ?? {
        row_r: 0,
        productId: id,
        productPic: pic,
        productName: name,
        quantityCounts: 0,
        income: 0,
      }
      row.quantityCounts += quantity
      row.income += pay
      rows.set(id, row)
    }
  return [...rows.values()]
    .sort((one, other) => other.income - one.income)
    .slice(0, topLength)
    .map((row, index) => ({ ...row, row_r: index + 1, income: row.income / 100 }))
}

/** The services ordered most; the categories are their ids. */
function topServices(call: Call): ChartData {
  const counts = new Map<number, number>()
  for (const { serviceId, createTime } of trade(call).needs)
    if (serviceId && call.within(createTime)) counts.set(serviceId, (counts.get(serviceId) ?? 0) + 1)
  const sorted = [...counts].sort((one, other) => other[1] - one[1]).slice(0, topLength)
  return {
    categories: sorted.map(([id]) => String(id)),
    series: [{ name: '订单数', data: sorted.map(([, value]) => value) }],
  }
}

export const boardRoutes: Routes = {
  'GET /mall/user/seller/board': sellerBoard,
  'GET /mall/user/workman/board': (call): WorkmanBoard => ({ history: trade(call, false).needs.length }),
  'GET /mall/user/business/board': call => tradeBoard(call),
  'GET /mall/user/platform/board': call => call.need('admin') && tradeBoard(call, true),
  'GET /mall/user/region/board': call => call.need('regionAdmin') && tradeBoard(call, true),

  'GET /mall/user/board': userBoard,
  'GET /mall/user/seller/statistic': call => statistic(call, 'seller'),
  'GET /mall/user/business/statistic': call => statistic(call, 'business'),
  /** Local merchants ask here too. */
  'GET /mall/user/workman/statistic': call => statistic(call, call.has('workman') ? 'workman' : 'merchant'),
  'GET /mall/user/admin/statistic': call => call.need(...administrators) && statistic(call, 'admin'),
  'GET /mall/user/business/metrics/board': metrics,

  'GET /mall/order/status/group': call =>
    ring(
      trade(call).orders.map(({ status }) => status),
      { ...orderStatusNames, [MallOrderStatus.ORDER_SHIPPED]: '已发货' },
    ),
  'GET /mall/order/time/group': call => line(call, trade(call).orders),
  'GET /mall/order/product/top': topGoods,
  'GET /mall/order/product/top/group': (call): ChartData => {
    const rows = topGoods(call)
    return {
      categories: rows.map(({ productName }) => productName),
      series: [{ name: '交易额', data: rows.map(row => row.income) }],
    }
  },
  'GET /mall/service/order/status/group': call =>
    ring(
      trade(call).needs.map(({ status }) => status),
      statusNames,
    ),
  'GET /mall/service/order/time/group': call => line(call, trade(call).needs),
  'GET /mall/service/order/top/group': topServices,
}
