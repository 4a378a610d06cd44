/** Takes orders of the sample accounts down every road: whole and in parts, returned, refused and appealed. */
import { ShipWay } from '../../src/types/orders'
import { at, hour } from '../clock'
import { seeded } from '../random'
import type { Goods } from './goods'
import type { Order } from './orderSteps'
import type { World } from './parts'
import type { Member } from './people'
import { neighbours, sampleAccounts } from './peopleSamples'
import { isAdministrator, isPromoter } from './roles'

/** One after the other, so that each tab of a list holds some. */
const roads = [
  '',
  'pay',
  'pay ship',
  'pay ship receive',
  'pay ship',
  '',
  'pay',
  'cancel',
  'pay ship',
  'pay ship receive',
]
/**
 * The steps of `complain`, by whether the order has a parcel yet. Each road begins with `ask`,
 * because the other steps need the application that it files.
 */
const refundRoads = {
  waiting: ['ask', 'ask agree', 'ask refuse', 'ask refuse appeal', 'ask refuse appeal deny', 'ask refuse appeal grant'],
  shipped: [
    'ask',
    'ask agree',
    'ask agree send',
    'ask agree send agree',
    'ask refuse',
    'ask refuse appeal',
    'ask refuse appeal deny',
    'ask refuse appeal grant',
    'ask refuse appeal grant agree',
  ],
}
const reasons = { waiting: ['不想要了', '拍错了', '物流太慢'], shipped: ['商品破损', '质量问题', '与描述不符'] }

/**
 * Every order is placed and moved by the same functions that serve real buyers, only with the
 * clock set back, so stock, bills and ledger follow by themselves. The people, shops and goods
 * must exist before.
 */
export function fillOrders({ people, goods: shelf, bills, afterSales, reviews, orders }: World) {
  const random = seeded(53)
  const platform = people.platform()!
  // Chosen once, before any order here lowers the stock; the first variant is the one that `buy`
  // takes.
  const wares = shelf.forSale().filter(({ skus }) => skus[0].stock > 60)

  /** Runs steps two hours apart. */
  const travel = (road: string, start: number, take: (step: string) => unknown) =>
    road.split(' ').forEach((step, index) => step && at(start + (index + 1) * 2 * hour, () => take(step)))

  // The count of parcels ends the number, so that two parcels of one order differ: a `sn` ending
  // in 1500000042 gives SF15000000421, then SF15000000422.
  function send(order: Order, lines = order.lines) {
    const deliverySn = `SF${order.sn.slice(-10)}${order.parcels.length + 1}`
    const express = { type: ShipWay.SHIP_EXPRESS, deliveryCompany: '顺丰速运', deliverySn }
    const pickUp = { type: ShipWay.SHIP_PICKUP, pickUp: people.byId(order.shop.memberId).addresses[0] }
    // The shop decides the way: a remainder of 0 or 1 is express, 2 the merchant's own delivery
    // and 3 pick-up at the seller's first address.
    const shipment = [express, express, { type: ShipWay.SHIP_MERCHANT }, pickUp][order.shop.id % 4]
    orders.ship(
      order,
      lines.map(({ id }) => id),
      shipment,
    )
  }

  const [first, second, ...others] = people.members.filter(isPromoter)
  const firstTwo = sampleAccounts(people).slice(0, 2)
  /** What the later accounts buy was recommended to them, two times out of three by the same promoters. */
  function recommender(buyer: Member, age: number) {
    // Age 21 has remainder 0 and takes number 7 of the others, counted round their list; age 22
    // takes the first promoter and age 23 the second. A fractional age such as 26.1 matches no
    // entry, so nobody has recommended that purchase.
    const turns = [others[Math.floor(age / 3) % others.length], first, second]
    const promoter = !firstTwo.includes(buyer) && !isAdministrator(buyer) ? turns[age % 3] : undefined
    return promoter === buyer ? undefined : promoter
  }

  // `age` is in hours before now. The steps follow two, four and six hours after the start, so a
  // road needs an age that leaves room for them, or it would run into the future.
  function buy(buyer: Member, goods: Goods[], age: number, road: string) {
    // Nobody buys on the hour.
    const start = Date.now() - age * hour - ((age * 1297 + buyer.id * 611) % 3600) * 1000
    const promoter = recommender(buyer, age)
    // He recommends what he sells.
    if (promoter) for (const { id, commissionRate } of goods) if (commissionRate) shelf.keep(promoter.id, id)
    // Goods without a commission carry no promoter, even when the buyer has one for the rest of
    // the purchase.
    const wanted = goods.map(one => ({
      goods: one,
      sku: one.skus[0],
      quantity: random.between(1, 2),
      promoterId: one.commissionRate ? promoter?.roleIds.sellerId : undefined,
    }))
    // Calls `place` directly, without the cart and the checks that `submit` makes for it. The
    // buyer needs an address.
    const { bill, placed } = at(start, () => orders.place(buyer, wanted, buyer.addresses[0]))
    // Paying and cancelling act on the bill and so on all its orders; shipping and receiving go
    // order by order.
    const steps: Record<string, () => void> = {
      pay: () => bills.pay(bill.billOrderId, buyer),
      cancel: () => bills.cancel(bill.billOrderId, buyer),
      ship: () => placed.forEach(order => send(order)),
      shipFirst: () => placed.forEach(order => send(order, order.lines.slice(0, 1))),
      shipRest: () => placed.forEach(order => send(order, order.lines.slice(1))),
      receive: () => placed.forEach(order => orders.receive(order)),
    }
    // An empty road splits into one empty step, which `travel` skips: the order stays unpaid.
    travel(road, start, step => steps[step]())
    return placed
  }

  // Only the first line is complained about. The first step comes eight hours after the order,
  // when even a road of three steps, which ends after six, is over.
  function complain(order: Order, road: string, reason: string) {
    const [line] = order.lines
    const ask = () => orders.fileAfterSale(order, line, reason, `${reason}，请尽快处理`, { proofPics: line.sku.pic })
    const steps: Record<string, (application: NonNullable<typeof line.application>) => void> = {
      agree: one => afterSales.agree(one, people.byId(order.shop.memberId).addresses[0]),
      send: one => orders.sendBack(one, '中通快递', `ZT${order.sn.slice(-10)}`),
      refuse: one => afterSales.reject(one, '商品完好，请提供更清晰的凭证图片'),
      appeal: one => afterSales.appeal(one, '凭证已经很清楚了，请平台介入', line.sku.pic),
      deny: one => orders.rule(one, platform, '凭证不足，维持商家的决定', false),
      grant: one => orders.rule(one, platform, '凭证有效，支持退款', true),
    }
    // The application is read anew at each step, as there is none before `ask` has run.
    travel(road, +order.createTime + 6 * hour, step => (step === 'ask' ? ask() : steps[step](line.application!)))
  }

  function praise(order: Order, count: number) {
    const [{ id, goods, sku }] = order.lines
    const said = ['收到了，和描述一样，包装也仔细。', '过了一周再来说说：还是很满意。'].slice(0, count)
    const write = (content: string) =>
      reviews.add({
        goodsId: goods.id,
        memberId: order.memberId,
        orderSn: order.sn,
        lineId: id,
        score: 5,
        content,
        pics: [sku.pic],
        tags: ['质量很好'],
        anonymous: false,
        attr: JSON.stringify(sku.data),
      })
    // Ten and eleven hours after the order, well after the receipt at six; a count of 0 writes
    // nothing.
    said.forEach((content, index) => at(+order.createTime + (10 + index) * hour, () => write(content)))
  }

  // The first accounts have bought so much that every tab of their lists has several pages.
  const buyers = [...sampleAccounts(people), ...neighbours(people).slice(19, 29)].filter(
    ({ addresses }) => addresses.length,
  )
  buyers.forEach((buyer, number) => {
    // Nobody buys from his own shop. The owner of the favoured shops falls back on all others if
    // none of them is left to him.
    const foreign = wares.filter(({ shop }) => shop.memberId !== buyer.id)
    const famous = foreign.filter(({ shop }) => shop.name.startsWith('湘味坊'))
    const favourites = famous.length ? famous : foreign
    const complaints = { waiting: 0, shipped: 0 }
    // Counts down, so the oldest order is placed first: for the first buyer, 120 × 7 hours are 35
    // days ago.
    for (let index = [120, 40][number] ?? 8; index > 0; index--) {
      // The set keeps goods that were picked twice from making two lines.
      const goods = new Set([
        random.pick(index % 2 ? favourites : foreign),
        ...(index % 3 ? [] : [random.pick(foreign)]),
      ])
      const road = roads[(index + number) % roads.length]
      const placed = buy(buyer, [...goods], index * 7 + number, road)
      // Only the first buyer complains, at odd turns: those ending in 1 are paid and not sent,
      // those in 3 or 9 received. From 5 to 119 that is enough to go down each refund road at
      // least once.
      for (const order of number === 0 && index % 2 && index > 4 && road.startsWith('pay') ? placed : []) {
        const kind = order.parcels.length ? 'shipped' : 'waiting'
        const turn = complaints[kind]++
        complain(order, refundRoads[kind][turn % refundRoads[kind].length], reasons[kind][turn % 3])
      }
      // For the second buyer, turn 2 leads to the fourth road, which ends in a receipt, and 2 % 3
      // gives two reviews; turn 12 takes the same road but gives none.
      if (road.endsWith('receive') && index % 2 === 0) placed.forEach(order => praise(order, index % 3))
    }
  })

  // Orders in parts, and one bill for two shops that waits to be paid.
  const famous = shelf.forSale().filter(({ shop, skus }) => shop.name === '湘味坊粮油' && skus[0].stock > 20)
  const elsewhere = wares.find(({ shop }) => shop.name === '湘江百货商城')!
  for (const buyer of ['01', '02', '11'].map(end => people.byPhone(`138000000${end}`)!)) {
    // Last month they bought less often, but more at once.
    buy(buyer, famous.slice(0, 9), 24 * 41, 'pay ship receive')
    // The first line travels alone and the others follow two hours later, so the order has two
    // parcels.
    buy(buyer, famous.slice(0, 6), 30, 'pay shipFirst shipRest')
    buy(buyer, famous.slice(0, 3), 20, 'pay shipFirst')
    buy(buyer, [famous[0], elsewhere], 3, '')
  }
  // By this hour more had been bought yesterday than today.
  for (const buyer of buyers.slice(-3)) buy(buyer, famous.slice(0, 12), 26.1, 'pay ship')
  // A neighbour has long bought what one promoter recommends.
  const neighbour = buyers.at(-1)!
  // Ages in whole days are multiples of 3, so one of the other promoters is taken. Each further
  // day moves eight places round their list, which is the same person again if there are four of
  // them.
  for (let index = 0; index < 14; index++)
    buy(neighbour, [famous[index % famous.length]], 24 * (45 + index), 'pay ship receive')
  // Orders were put in front as they were placed here, not by their dates. Sorting in place
  // restores the rule of `all`, newest first, in the very array that others hold.
  orders.all.sort((one, other) => +other.createTime - +one.createTime)
}
