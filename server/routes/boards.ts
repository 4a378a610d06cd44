/** The figures of the role centres, worked out from goods, orders and earnings whenever somebody looks. */
import type { BusinessBoard, RoleStatistic, WorkmanBoard } from '../../src/types/boards'
import type { MetricItem, StatPeriod } from '../../src/types/finance'
import { appliedRoles } from '../../src/types/onboarding'
import { MallOrderStatus } from '../../src/types/orders'
import type { StatisticGroup, StatisticRow } from '../../src/types/statistics'
import {
  administrators,
  keepsShop,
  servingRoles,
  visitingRoles,
  type RoleName,
  type ServingRole,
} from '../../src/types/user'
import { day, now } from '../clock'
import type { Call, Routes } from '../kit'
import { Refused } from '../refused'
import { sum } from '../sums'
import { isSellersTurn } from '../world/afterSales'
import type { Audited } from '../world/audits'
import { sumOf, type Entry, type Trade } from '../world/ledger'
import type { Member } from '../world/people'
import { asPerson, heldRole, idInRole, isForPlatform, namedPersona, type Owned } from '../world/roles'
import { isAsked, serverOf } from '../world/serviceOrderRecords'
import { isWorkmansTurn } from '../world/serviceOrderSteps'
import { askedRefunds } from './afterSales'
import { sellerBoard } from './promotions'
import type { Listed } from './qualifications'

const count = <T>(rows: T[], key: (row: T) => unknown) => new Set(rows.map(key)).size

/**
 * The trade that the user oversees: the own in a role, that of the account `adminId`, or as an administrator all that he
 * looks after. What belongs to another role of the same person is left out.
 */
export function trade(call: Call, role = call.text('role')) {
  const { world, me } = call
  const adminId = call.number('adminId')
  const owner = adminId ? namedPersona(world.people, adminId) : { memberId: me.id, role }
  const isOwn = owner.memberId === me.id
  if (!isOwn && !call.oversees(asPerson(owner.memberId))) throw new Refused('没有权限')
  const isAll = role === 'admin' && !adminId && call.has(...administrators)
  const isInRole = appliedRoles.some(applied => applied === owner.role)
  const isOwners = (one: Owned) => one.memberId === owner.memberId && (!isInRole || one.role === owner.role)
  const isSeen = (one: Owned) => (isAll || isOwners(one)) && ((isOwn && !isAll) || call.oversees(one))
  return {
    isAll,
    isSeen,
    goods: world.goods.records.filter(({ shop }) => isSeen(shop)),
    orders: world.orders.all.filter(({ shop }) => isSeen(shop)),
    /** Service orders to work on; an administrator looks after those of customers too. */
    needs: world.serviceOrders.all().filter(need => {
      const server = serverOf(need)
      return (server && isSeen(server)) || (isAll && isSeen(asPerson(need.member.id)))
    }),
    /** What was sold: of goods, of services, or both. */
    sales: (kind?: Trade['type']) =>
      world.ledger.trade().filter(({ seller, type }) => isSeen(seller) && (!kind || type === kind)),
  }
}
export const income = (sales: Trade[]) => sumOf(sales) / 100
export const orderCount = (sales: Trade[]) => count(sales, ({ orderId }) => orderId)

/** What was sold of goods alone, or of the platform and its areas the services too. */
function tradeBoard(call: Call, role = 'admin', kind?: Trade['type']): BusinessBoard {
  const { goods, sales } = trade(call, role)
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
  const { goods, orders, needs, isAll, isSeen } = trade(call, role)
  const { brands, companies, promises } = world.qualifications
  const refunds = askedRefunds(call, role)
  const openInvoices =
    role === 'seller'
      ? world.suppliedInvoices.waiting(idInRole(me, role))
      : world.invoices.waitingFor(me).filter(({ order }) => order.shop.role === role)
  const open = <T>(rows: T[], waits: (row: T) => boolean) => (role === 'admin' ? rows : rows.filter(waits)).length
  // As their lists: those of an own centre show what somebody keeps for all his roles.
  const seen = <T extends Audited>({ records, ownerOf }: Listed<T>, isWanted = (_: T) => true) =>
    records.filter(record => isWanted(record) && (isAll ? call.oversees(ownerOf(record)) : record.memberId === me.id))
      .length
  const isSeenPerson = ({ member }: { member: Member }) => (isAll ? call.oversees(asPerson(member.id)) : member === me)
  return {
    products: goods.length,
    myShops: seen(world.shops, shop => role !== 'business' || shop.role === role),
    myBrands: seen(brands),
    attributeCategories: world.attributeSets.of(me.id).length,
    ...(role === 'admin' && { loginCounts: world.logins.all.filter(isSeenPerson).length }),
    ...(call.has('admin') && { refundFee: world.refunds.all.length }),
    services: world.services.all().filter(({ workman }) => isSeen(workman)).length,
    locals: world.localPosts.all().filter(isSeenPerson).length,
    serviceOrders: open(needs, need => isWorkmansTurn(need) || isAsked(need, me)),
    myOrders: open(orders, ({ status }) => status === MallOrderStatus.ORDER_PAID),
    returnApplies: open(refunds, ({ apply }) =>
      isSellersTurn({ status: apply.applyStatus, carrier: apply.logisticsName }),
    ),
    openInvoices: openInvoices.length,
    qualiCounts: seen(companies),
    // The administrators' desk opens with those about goods.
    servePromise: seen(promises, ({ type, role: owner }) =>
      role === 'admin' ? type === 'PRODUCT_SERVE_PROMISE' : owner === role,
    ),
    deposits: world.deposits.balance(me, heldRole(me, role) ?? role) / 100,
    debt: world.deposits.payingRole(me, role) ? world.deposits.debt(me) / 100 : 0,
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
  /** What somebody earned in one of the roles in which he serves. */
  function served(role: ServingRole) {
    const { needs } = trade(call, role)
    return [
      money('服务收入', amountOf(world.ledger.earned(me, role))),
      { title: '服务订单', value: needs.length },
      { title: '服务客户', value: world.serviceOrders.customersOf(me, role).length },
      way('服务订单统计', 'serverOrderStatistics', role),
    ]
  }
  type Group = [RoleName[], string, () => StatisticRow[]]
  const servedIn = (roles: ServingRole[], name: string) =>
    roles.map((role): Group => [[role], name, () => served(role)])
  const groups: Group[] = [
    [
      administrators,
      '平台数据',
      () => {
        const board = tradeBoard(call)
        return [
          money('交易额', board.income),
          { title: '订单数', value: board.order },
          { title: '用户数', value: world.people.members.filter(({ id }) => call.oversees(asPerson(id))).length },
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
        const board = tradeBoard(call, 'business', 'D')
        return [
          money('交易额', board.income),
          { title: '订单数', value: board.order },
          { title: '在售商品', value: board.puton },
          way('商品订单统计', 'orderStatistics', 'business'),
          way('经营数据', 'statisticalData'),
        ]
      },
    ],
    ...servedIn(visitingRoles, '服务数据'),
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
    ...servedIn(servingRoles.filter(keepsShop), '商家数据'),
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

/** All who serve are asked about in the same place: in the named role, or else in the first that they hold. */
function serving(call: Call) {
  const named = call.text('role')
  return servingRoles.find(role => (named ? role === named : call.has(role))) ?? 'workman'
}

export const boardRoutes: Routes = {
  'GET /mall/user/workman/board': (call): WorkmanBoard => ({ history: trade(call, serving(call)).needs.length }),
  'GET /mall/user/business/board': call => tradeBoard(call, call.text('role') === 'admin' ? 'admin' : 'business', 'D'),
  'GET /mall/user/platform/board': call => call.need('admin') && tradeBoard(call),
  'GET /mall/user/region/board': call => call.need('regionAdmin') && tradeBoard(call),

  'GET /mall/user/board': userBoard,
  'GET /mall/user/seller/statistic': call => statistic(call, 'seller'),
  'GET /mall/user/business/statistic': call => statistic(call, 'business'),
  'GET /mall/user/workman/statistic': call => statistic(call, serving(call)),
  'GET /mall/user/admin/statistic': call => call.need(...administrators) && statistic(call, 'admin'),
  'GET /mall/user/business/metrics/board': metrics,
}
