/*
 * Checks that the figures on boards, charts, rankings and lists agree with each other and follow a
 * sale and its return. All tests share one server, so they compare values before and after, or one
 * page with another, rather than expecting fixed amounts. The first test takes back the sale it
 * makes, which brings the sales figures to where they were.
 */
import { expect, test } from 'vitest'
import type { BusinessBoard, RoleStatistic } from '../src/types/boards'
import type { ChartData, ChartSlice } from '../src/types/finance'
import type { PageResult } from '../src/types/request'
import type { DashboardGroup, ProductTopRow, StatisticGroup } from '../src/types/statistics'
import { createServer } from './app'
import { sum } from './sums'
import { callsTo } from './testing'

const server = createServer()
const { people, goods: shelf, orders, bills, afterSales } = server.world
const { ask, refused } = callsTo(server)
const [buyer, brand, areaAdmin, admin] = ['01', '06', '08', '09'].map(end => people.byPhone(`138000000${end}`)!)

/** It stands in the ranking already. */
const goods = shelf
  .forSale()
  .filter(({ memberId, skus }) => memberId === brand.id && skus[0].stock > 20)
  .sort((one, other) => other.sold * other.skus[0].price - one.sold * one.skus[0].price)[0]
/**
 * Turns yuan into whole cents so that amounts compare exactly: 19.99 gives 1999. A missing figure,
 * such as goods absent from the ranking, counts as 0.
 */
const cents = (yuan = 0) => Math.round(yuan * 100)

/** What has been sold, as each page tells it. */
async function told() {
  // Six figures are gathered in a fixed order, and the test below relies on it: place 2 is the
  // ranking. The last two tell of one area from different pages, so both have to rise by the same
  // order.
  const total = await ask<BusinessBoard>(brand, 'GET', '/mall/user/business/board?role=business')
  const days = await ask<ChartData>(brand, 'GET', '/mall/order/time/group?role=business')
  const top = await ask<ProductTopRow[]>(brand, 'GET', '/mall/order/product/top?1=1&role=business')
  const today = await ask<DashboardGroup[]>(admin, 'GET', '/mall/da/general/board?1=1&timeScope=1')
  const area = await ask<DashboardGroup[]>(admin, 'GET', '/mall/da/general/board?1=1&region=430104')
  const areas = await ask<ChartData>(admin, 'GET', '/mall/da/general/trend?selectType=1')
  return [
    total.income,
    days.series[0].data.at(-1),
    top.find(({ productId }) => productId === goods.id)?.income,
    Number(today[1].props[0].value),
    Number(area[1].props[0].value),
    areas.series[0].data[areas.categories!.indexOf('岳麓区')],
  ].map(cents)
}

test('what is sold stands at once in the figures of the shop, the platform and the area, until it is returned', async () => {
  const before = await told()
  // The goods were picked with more than 20 in stock, so this quantity can be had.
  const wanted = [{ goods, sku: goods.skus[0], quantity: 20 }]
  const { bill, placed } = orders.place(buyer, wanted, buyer.addresses[0])
  // Placing an order is not yet a sale: until the bill is paid, no figure may move.
  expect(await told()).toEqual(before)

  bills.pay(bill.billOrderId, buyer)
  const [order] = placed
  // With a line of 200.00 and freight of 8.00, the ranking rises by 20000 cents and the other five
  // by 20800.
  const [line] = order.lines
  // The ranking leaves the freight out.
  expect(await told()).toEqual(before.map((amount, place) => amount + (place === 2 ? line.pay : order.pay)))

  // The whole line goes back, and the figures must fall by all that had been added, freight
  // included.
  afterSales.agree(orders.fileAfterSale(order, line, '不想要了', ''))
  expect(await told()).toEqual(before)
})

test('an area tells what its administrator is told, and only the platform reads the dashboards', async () => {
  const [area] = await ask<StatisticGroup[]>(areaAdmin, 'GET', '/mall/user/board')
  const [, trade, users] = await ask<DashboardGroup[]>(admin, 'GET', '/mall/da/general/board?1=1&region=430102')
  // The area's first three values are the trade figures followed by the first user figure, so the
  // order of the groups matters here.
  expect(area.value.slice(0, 3).map(({ value }) => value)).toEqual(
    [...trade.props, users.props[0]].map(({ value }) => value),
  )
  // Refused even for the area whose figures he has just read on his own board: the dashboard is
  // closed to him as a page, not by region.
  expect(await refused(areaAdmin, 'GET', '/mall/da/general/board?1=1&region=430102')).toBe('没有权限')
  expect(await refused(brand, 'GET', '/mall/da/general/trend?selectType=1')).toBe('没有权限')
})

test('the days of a range begin with its first, whether anything was sold then or not', async () => {
  const days = (range = '') => ask<ChartData>(brand, 'GET', `/mall/order/time/group?role=business${range}`)
  const { categories = [], series } = await days()
  // The first day without sales; the data must contain one for this test to work. A chart built
  // just from days with sales would begin later than asked.
  const quiet = categories[series[0].data.indexOf(0)]
  const range = await days(`&startTime=${quiet}&endTime=${categories.at(-1)}`)
  expect([range.categories?.[0], range.series[0].data[0]]).toEqual([quiet, 0])
})

test('an administrator counts the service orders that he finds in their list', async () => {
  for (const viewer of [admin, areaAdmin]) {
    const { total } = await ask<PageResult<object>>(viewer, 'GET', '/mall/service/order/list?role=admin')
    const { series } = await ask<ChartData<ChartSlice>>(viewer, 'GET', '/mall/service/order/status/group?role=admin')
    const { serviceOrders } = await ask<RoleStatistic>(viewer, 'GET', '/mall/user/admin/statistic')
    // The slices by status must add up to the total of the list, and the statistic must give the
    // same number, for the platform as well as for a single area.
    expect([sum(series[0].data, ({ value }) => value), serviceOrders]).toEqual([total, total])
  }
})
