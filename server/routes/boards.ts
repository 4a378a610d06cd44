/** The figures of the role centres, worked out from goods, orders and earnings whenever somebody looks. */
import { AfterSaleStatus } from '../../src/types/afterSales'
import type { BusinessBoard, RoleStatistic, WorkmanBoard } from '../../src/types/boards'
import type { MetricItem, StatPeriod } from '../../src/types/finance'
import { MallOrderStatus } from '../../src/types/orders'
import type { StatisticGroup, StatisticRow } from '../../src/types/statistics'
import { administrators, type RoleName } from '../../src/types/user'
import { day, now } from '../clock'
import type { Call, Routes } from '../kit'
import { Refused, found } from '../refused'
import { sum } from '../sums'
import { sumOf, type Entry, type Trade } from '../world/ledger'
import { heldRole, isForPlatform, persona } from '../world/roles'
import { isWorkmansTurn } from '../world/serviceOrderSteps'
import { askedRefunds } from './afterSales'
import { sellerBoard } from './promotions'

const count = <T>(rows: T[], key: (row: T) => unknown) => new Set(rows.map(key)).size

/** The trade that the user oversees: the own, that of the account `adminId`, or as an administrator all within reach. */
export function trade(call: Call, isAdministrator = call.text('role') === 'admin') {
  const { world, me } = call
  const adminId = call.number('adminId')
  const reaches = call.has(...administrators) ? world.qualifications.reach(me) : () => false
  const owner = adminId ? found(persona(world.people, adminId), '用户').member : me
  if (owner !== me && !reaches(owner.id)) throw new Refused('没有权限')
  const isAll = isAdministrator && !adminId && call.has(...administrators)
  const isSeen = isAll ? reaches : (id = 0) => id === owner.id
  return {
    isSeen,
    goods: world.goods.records.filter(({ memberId }) => isSeen(memberId)),
    orders: world.orders.all.filter(({ shop }) => isSeen(shop.memberId)),
    /** Service orders to work on; an administrator looks after those of customers too. */
    needs: world.serviceOrders
      .all()
      .filter(({ member, workman }) => (workman && isSeen(workman.member.id)) || (isAll && isSeen(member.id))),
    /** What was sold: of goods, of services, or both. */
    sales: (kind?: Trade['type']) =>
      world.ledger.trade().filter(({ sellerId, type }) => isSeen(sellerId) && (!kind || type === kind)),
  }
}
export const income = (sales: Trade[]) => sumOf(sales) / 100
export const orderCount = (sales: Trade[]) => count(sales, ({ orderId }) => orderId)

/** Of a shop its goods alone, of the platform and its areas the services too. */
function tradeBoard(call: Call, kind?: 'D', isAdministrator = !kind): BusinessBoard {
  const { goods, sales } = trade(call, isAdministrator)
  const sold = sales(kind)
  const puton = goods.filter(call.world.goods.isSaleable).length
  return {
    income: income(sold),
    order: orderCount(sold),
    putoff: goods.length - puton,
    puton,
    storage: sum(goods, ({ skus }) => sum(skus, sku => sku.stock)),
  }
}

const amountOf = (entries: Entry[]) => sumOf(entries) / 100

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
    myShops: seen(world.shops.records.filter(shop => role !== 'business' || shop.role === role)),
    myBrands: seen(brands.records),
    attributeCategories: world.attributeSets.of(me.id).length,
    ...(role === 'admin' && { loginCounts: world.logins.all.filter(({ member }) => isSeen(member.id)).length }),
    ...(call.has('admin') && { refundFee: world.refunds.all.length }),
    services: world.services.all().filter(({ workman }) => isSeen(workman.member.id)).length,
    locals: world.localPosts.all().filter(({ member }) => isSeen(member.id)).length,
    serviceOrders: open(needs, isWorkmansTurn),
    myOrders: open(orders, ({ status }) => status === MallOrderStatus.ORDER_PAID),
    returnApplies: open(refunds, ({ apply }) => apply.applyStatus === AfterSaleStatus.AFTERSALE_REVIEWING),
    qualiCounts: seen(companies.records),
    servePromise: seen(
      // The administrators' desk opens with those about goods.
      promises.records.filter(({ type, role: owner }) =>
        role === 'admin' ? type === 'PRODUCT_SERVE_PROMISE' : owner === role,
      ),
    ),
    deposits: world.deposits.balance(me, heldRole(me, role)) / 100,
  }
}

function userBoard(call: Call): StatisticGroup[] {
  const { world, me } = call
  const money = (title: string, value: number): StatisticRow => ({ title, value, format: 'money' })
  // They stand after the figures, of which the me page shows the first three.
  const way = (title: string, page: string, role?: RoleName): StatisticRow => ({
    title,
    value: '',
    url: `/packages/me/${page}/${page}${role ? `?role=${role}` : ''}`,
  })
  const groups: [RoleName[], string, () => StatisticRow[]][] = [
    [
      administrators,
      '平台数据',
      () => {
        const board = tradeBoard(call)
        const reaches = world.qualifications.reach(me)
        return [
          money('交易额', board.income),
          { title: '订单数', value: board.order },
          { title: '用户数', value: world.people.members.filter(({ id }) => reaches(id)).length },
          ...(isForPlatform(me) ? [way('平台数据看板', 'statistic', 'admin')] : []),
          way('商品订单统计', 'orderStatistics', 'admin'),
          way('服务订单统计', 'serverOrderStatistics', 'admin'),
        ]
      },
    ],
    [
      ['business'],
      '店铺数据',
      () => {
        const board = tradeBoard(call, 'D', false)
        return [
          money('交易额', board.income),
          { title: '订单数', value: board.order },
          { title: '在售商品', value: board.puton },
          way('商品订单统计', 'orderStatistics', 'business'),
          way('经营数据', 'statisticalData'),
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
          way('服务订单统计', 'serverOrderStatistics', 'workman'),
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

/** Each figure of the period, its part of today, and how today compares with yesterday up to the same hour. */
function metrics(call: Call): MetricItem[] {
  const length = (periods[call.text('selectType') as StatPeriod] ?? Infinity) * day
  const sold = trade(call).sales('D')
  const lines = new Map(call.world.orders.all.flatMap(({ lines }) => lines.map(line => [line.id, line.quantity])))
  const time = +now()
  const today = new Date(time).setHours(0, 0, 0, 0)
  const between = (from: number, to: number) => sold.filter(({ time }) => +time >= from && +time <= to)
  const figures: [label: string, unit: string, value: (sales: Trade[]) => number][] = [
    ['交易额', '元', income],
    ['订单数', '笔', orderCount],
    ['客单价', '元', sales => Math.round((income(sales) / (orderCount(sales) || 1)) * 100) / 100],
    ['买家数', '人', sales => count(sales, ({ buyerId }) => buyerId)],
    ['售出商品', '件', sales => sum(sales, ({ itemId }) => lines.get(itemId) ?? 0)],
  ]
  return figures.map(([label, unit, value]) => {
    const [latest, past] = [value(between(today, time)), value(between(today - day, time - day))]
    const change = past ? Math.round(((latest - past) / past) * 1000) / 10 : undefined
    return {
      label,
      unit,
      value: value(between(time - length, time)),
      today: latest,
      range: change === undefined ? undefined : `${change < 0 ? '' : '+'}${change}%`,
    }
  })
}

export const boardRoutes: Routes = {
  'GET /mall/user/workman/board': (call): WorkmanBoard => ({ history: trade(call, false).needs.length }),
  'GET /mall/user/business/board': call => tradeBoard(call, 'D', call.text('role') === 'admin'),
  'GET /mall/user/platform/board': call => call.need('admin') && tradeBoard(call),
  'GET /mall/user/region/board': call => call.need('regionAdmin') && tradeBoard(call),

  'GET /mall/user/board': userBoard,
  'GET /mall/user/seller/statistic': call => statistic(call, 'seller'),
  'GET /mall/user/business/statistic': call => statistic(call, 'business'),
  /** Local merchants ask here too. */
  'GET /mall/user/workman/statistic': call => statistic(call, call.has('workman') ? 'workman' : 'merchant'),
  'GET /mall/user/admin/statistic': call => call.need(...administrators) && statistic(call, 'admin'),
  'GET /mall/user/business/metrics/board': metrics,
}
