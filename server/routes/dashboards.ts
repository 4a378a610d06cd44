/** How the platform does, and each of its areas: those are the members whom the area's administrator looks after. */
import type { ChartData, MetricItem } from '../../src/types/finance'
import { appliedRoles } from '../../src/types/onboarding'
import { BoardType, TrendType, type DashboardGroup } from '../../src/types/statistics'
import { platformRoles, roleTable, type RoleName } from '../../src/types/user'
import { day, now } from '../clock'
import { dayText } from '../format'
import type { Call, Routes } from '../kit'
import { found } from '../refused'
import { asPerson, type Owned } from '../world/roles'
import { income, orderCount } from './boards'

const needPlatform = (call: Call) => call.need(...platformRoles)

/** Whether something belongs to the asked period; without one everything does. */
function inPeriod(call: Call) {
  const scope = call.number('timeScope')
  if (!scope) return () => true
  if (scope === 4) return (time: Date) => call.within(time)
  // Goes back by days with today counted in: scope 2 goes back 6 days and so covers seven, scope 3
  // covers thirty, and other numbers such as 1 start with today. The days are compared as text.
  const first = dayText(+now() - ({ 2: 6, 3: 29 }[scope] ?? 0) * day)
  return (time: Date) => dayText(time) >= first
}

/** What there is, or was added in the asked period, of the members who are meant. */
function counter(call: Call) {
  const { goods, ledger, people, visits, qualifications } = call.world
  const isIn = inPeriod(call)
  // The period is applied once, here; the function returned below then only picks by owner, so it
  // can be called for area after area without going through the full records again.
  const added = goods.records.filter(({ createTime }) => isIn(createTime))
  const sales = ledger.trade().filter(({ time }) => isIn(time))
  const seen = visits.all.filter(({ time }) => isIn(time))
  const members = people.members.filter(({ createTime }) => isIn(createTime))
  // A registration counts while the member still holds that role; one whose role has ended drops
  // out even if it was made in the period.
  const given = qualifications.registrations.records.filter(
    ({ memberId, role, createTime }) => isIn(createTime) && people.byId(memberId).roles.includes(role),
  )

  // What is counted is judged by its owner: goods by their shop, sales by the seller,
  // registrations by themselves, members and the owners of visited pages through `asPerson`.
  return (isMeant: (owned: Owned) => boolean) => {
    const own = added.filter(({ shop }) => isMeant(shop))
    const sold = sales.filter(({ seller }) => isMeant(seller))
    const registered = given.filter(isMeant)
    const users = members.filter(({ id }) => isMeant(asPerson(id)))
    // `onSale` is a part of `goods`: what was added in the period and can be sold now, not
    // everything on sale.
    return {
      goods: own.length,
      onSale: own.filter(goods.isSaleable).length,
      income: income(sold),
      orders: orderCount(sold),
      users: users.length,
      visits: seen.filter(({ ownerId }) => isMeant(asPerson(ownerId))).length,
      registrations: registered.filter(({ role }) => appliedRoles.includes(role)).length,
      /** Membership is bought, all other roles are applied for. */
      holders: (role: RoleName) =>
        (role === 'vip'
          ? users.filter(({ roles }) => roles.includes(role))
          : registered.filter(one => one.role === role)
        ).length,
    }
  }
}
/**
 * Taken from the inner function of `counter`, so a figure added there is at once known to
 * `trends`.
 */
type Counted = ReturnType<ReturnType<typeof counter>>

const metric = (label: string, unit: string, value: number): MetricItem => ({ label, unit, value })

function board(call: Call): DashboardGroup[] {
  needPlatform(call)
  const region = call.text('region')
  // Without a region the test lets everything pass, so owners who belong to no area are counted as
  // well.
  const counted = counter(call)(owned => !region || call.world.oversight.isInArea(region, owned))
  const groups: DashboardGroup[] = [
    {
      dataType: BoardType.goods,
      props: [metric('商品总数', '件', counted.goods), metric('在售商品', '件', counted.onSale)],
    },
    {
      dataType: BoardType.orders,
      props: [metric('交易额', '元', counted.income), metric('订单量', '单', counted.orders)],
    },
    {
      dataType: BoardType.users,
      props: [
        metric('用户总数', '人', counted.users),
        metric('访问量', '次', counted.visits),
        ...[...appliedRoles, 'vip' as const].map(role => metric(roleTable[role].name, '', counted.holders(role))),
      ],
    },
  ]
  const asked = call.number('dataType')
  return groups.filter(({ dataType }) => !asked || dataType === asked)
}

const holders = (role: RoleName): [string, (counted: Counted) => number] => [
  roleTable[role].name,
  counted => counted.holders(role),
]
/**
 * With 3 orders and 40 visits the conversion is 750 / 100 = 7.5; without visits it is 0 rather
 * than a division by zero. The Record type demands an entry for each trend.
 */
const trends: Record<TrendType, [name: string, value: (counted: Counted) => number]> = {
  [TrendType.income]: ['交易额', ({ income }) => income],
  [TrendType.orders]: ['订单量', ({ orders }) => orders],
  [TrendType.visits]: ['访问量', ({ visits }) => visits],
  /** Paid orders for a hundred visits. */
  [TrendType.conversion]: [
    '转化率(%)',
    ({ orders, visits }) => (visits ? Math.round((orders / visits) * 10000) / 100 : 0),
  ],
  [TrendType.registrations]: ['入驻', ({ registrations }) => registrations],
  [TrendType.business]: holders('business'),
  [TrendType.workman]: holders('workman'),
  [TrendType.merchant]: holders('merchant'),
  [TrendType.seller]: holders('seller'),
  [TrendType.vip]: holders('vip'),
}

/** One point for each area, in the order of their list. */
function trend(call: Call): ChartData {
  needPlatform(call)
  // An unknown `selectType` has no entry and is stopped by `found` before anything is counted.
  const [name, value] = found(trends[call.number('selectType') as TrendType], '数据类型')
  const { warehouses, oversight } = call.world
  // Called once, outside the loop over the areas, so they share the records filtered by period.
  // `categories` and `data` both follow `warehouses`, which keeps a point under the name of its
  // area.
  const count = counter(call)
  return {
    categories: warehouses.map(area => area.name),
    series: [
      {
        name,
        data: warehouses.map(({ region }) => value(count(owned => oversight.isInArea(region, owned)))),
      },
    ],
  }
}

export const dashboardRoutes: Routes = {
  'GET /mall/da/general/board': board,
  'GET /mall/da/general/trend': trend,
}
