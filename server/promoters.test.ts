/*
 * Follows a promoter's recommendation from the showcase through a paid order to the commission,
 * and checks that the places telling of it agree and tell it to the right people. Every test
 * builds its own server through setting, which hands back request helpers together with the world
 * behind them, so that orders can be placed directly and then read through the routes.
 */
import { expect, test } from 'vitest'
import type { UserPrice } from '../src/types/goods'
import type { SelectOption } from '../src/types/options'
import type { PromotionOrder, SellerTopItem, ShowcaseItem } from '../src/types/promotion'
import type { SellerBoard } from '../src/types/boards'
import type { PageResult } from '../src/types/request'
import { createServer } from './app'
import { callsTo } from './testing'

const setting = () => {
  const server = createServer()
  const member = (end: string) => server.world.people.byPhone(`138000000${end}`)!
  return {
    ...callsTo(server),
    world: server.world,
    shopper: member('01'),
    promoter: member('03'),
    workman: member('04'),
  }
}

test('a sale counts for the promoter who recommended it, under whichever id, and everywhere with the same sum', async () => {
  const { ask, world, shopper, promoter, workman } = setting()
  const { bills, carts, goods, orders, promoters } = world
  const kept = promoters.showcase(promoter).map(entry => entry.goods)
  // Both goods need a commission and enough stock: wanted is sold through the promoter, other
  // through a member who is none.
  const [wanted, other] = kept.filter(
    one => goods.isSaleable(one) && !one.warehouse && one.commissionRate && one.skus[0].stock > 5,
  )
  // Besides returning the figures it compares the places that show them, so each call is a check
  // too: board, order list, first tab, showcase and ranking must agree before the test goes on.
  async function figures() {
    const get = <T>(path: string) => ask<T>(promoter, 'GET', `/mall/${path}`)
    const board = await get<SellerBoard>('user/seller/board')
    const list = await get<PageResult<PromotionOrder>>('order/share/list?pageSize=200')
    const tabs = await get<SelectOption[]>('user/order/select?role=seller')
    const showcase = await get<PageResult<ShowcaseItem>>('product/favorite/products?pageSize=200')
    const ranking = await get<SellerTopItem[]>('order/seller/product/top?selectType=PRODUCT')
    // Rows carry income or profit in yuan. Rounding to whole cents makes sums comparable: 0.29 *
    // 100 is 28.999999999999996 and becomes 29.
    const sum = (rows: { income?: number; profit?: number }[]) =>
      Math.round(rows.reduce((total, { income, profit }) => total + (income ?? profit ?? 0) * 100, 0))
    const isWanted = ({ productId }: { productId?: number }) => productId === wanted.id
    expect([tabs[0].count, list.total]).toEqual([board.orderCounts, board.orderCounts])
    expect([sum(list.list), sum(ranking)]).toEqual([sum([board]), sum([board])])
    expect(sum(showcase.list.filter(isWanted))).toBe(sum(ranking.filter(isWanted)))
    return { income: sum([board]), orders: board.orderCounts, wanted: sum(showcase.list.filter(isWanted)) }
  }
  const buy = (one: typeof wanted, promoterId: number) => {
    const line = carts.add(shopper.id, { goodsId: one.id, skuId: one.skus[0].id, quantity: 1, promoterId })
    const bill = orders.submit(shopper, [line.id], shopper.addresses[0].addressId, {})
    bills.pay(bill.billOrderId, shopper)
    return orders.all.find(order => order.bill === bill)!.lines[0]
  }

  const before = await figures()
  // The cart gets the promoter's member id, yet the line must keep his seller id.
  const line = buy(wanted, promoter.id)
  expect(line.promoterId).toBe(promoter.roleIds.sellerId)
  const after = await figures()
  expect(line.commission).toBeGreaterThan(0)
  expect(after).toEqual({
    income: before.income + line.commission,
    orders: before.orders + 1,
    wanted: before.wanted + line.commission,
  })
  // Who is no promoter earns nothing.
  expect(buy(other, workman.id)).toMatchObject({ promoterId: undefined, commission: 0 })
  expect(await figures()).toEqual(after)
})

test('a showcase belongs to a promoter, who alone pins and recommends what is in it', async () => {
  const { ask, refused, shopper, promoter } = setting()
  const path = (query: string) => `/mall/product/favorite/products?pageSize=200&${query}`
  const list = async (query: string, member = shopper) =>
    (await ask<PageResult<ShowcaseItem>>(member, 'GET', path(query))).list
  const id = `adminId=${promoter.roleIds.sellerId}`
  expect(await refused(promoter, 'GET', path(`adminId=${shopper.id}`))).toContain('创客')
  // The entry must be unpinned, so that status 1 changes something, and saleable, because the
  // shopper who looks for it sees nothing else.
  const [first] = (await list('', promoter)).filter(({ isSaleable, topStatus }) => isSaleable && !topStatus)
  const mark = `/mall/user/favorite/top/${first.favoriteId}`
  await refused(shopper, 'PUT', `${mark}/1`)
  // Pins and then unpins, reading the list as a shopper each time.
  for (const status of [1, 0]) {
    await ask(promoter, 'PUT', `${mark}/${status}`)
    const pinned = await list(`${id}&selectType=TOP`)
    expect(pinned.some(({ productId }) => productId === first.productId)).toBe(status === 1)
  }
  const earned = async (member: typeof shopper) => {
    const rows = await list(id, member)
    return rows.some(({ income, orderCounts }) => income || orderCounts)
  }
  expect([await earned(promoter), await earned(shopper)], 'what he earns is told to him alone').toEqual([true, false])
  // Others find nothing that they can't buy.
  expect((await list(id)).every(({ isSaleable }) => isSaleable)).toBe(true)
  expect((await list('', promoter)).every(({ isSaleable }) => isSaleable)).toBe(false)
  // 0 asks for entries with a reduction and 1 for those without. Both lists must have rows, since
  // "every" is true of an empty list.
  for (const [status, isReduced] of [
    [0, true],
    [1, false],
  ] as const) {
    const rows = await list(`discountStatus=${status}`, promoter)
    expect(rows.length).toBeGreaterThan(0)
    expect(rows.every(({ commissionExt: [one] }) => one.reducePrice > 0 === isReduced)).toBe(true)
  }
})

test('buyers pay less through a promoter who gives some of his commission, and another promoter reads what he earns himself', async () => {
  const { ask, world, shopper, promoter } = setting()
  const { sellerId } = promoter.roleIds
  const rival = world.people.byPhone('13800000023')!
  // Status 0 leaves only reduced goods, so reducePrice is above zero and the buyer's price really
  // has to differ.
  const reduced = (
    await ask<PageResult<ShowcaseItem>>(promoter, 'GET', '/mall/product/favorite/products?discountStatus=0')
  ).list[0]
  const [{ price, sellerProfit, reducePrice }] = reduced.commissionExt
  const asked = `/mall/product/user/price?skuId=${reduced.skus[0].skuId}&sellerId=${sellerId}`
  const [forBuyer] = await ask<UserPrice[]>(shopper, 'GET', asked)
  const [forRival] = await ask<UserPrice[]>(rival, 'GET', asked)
  expect(forBuyer.price).toBeCloseTo(price - reducePrice)
  expect(forRival.price).toBe(forBuyer.price)
  // The same field tells two things: a buyer reads his reduction, a rival promoter the profit he
  // would make himself. With a price of 100, a reduction of 3 and a profit of 10, both are shown
  // 97, while the field says 3 to one and 10 to the other.
  expect([forBuyer.reducePrice, forRival.reducePrice]).toEqual([reducePrice, sellerProfit])
})
