/**
 * Plays whatever can happen to a service order from its payment on, in every order: no side's money or goods may wait for
 * the goodwill of another one.
 */
import { test } from 'vitest'
import { AfterSaleKind, AfterSaleStatus } from '../src/types/afterSales'
import type { AuditType } from '../src/types/audit'
import { ShipWay } from '../src/types/orders'
import { AppointmentReply, ServiceOrderStatus as Status, ServiceOrderType as Type } from '../src/types/serviceOrders'
import { VerifyStatus } from '../src/types/options'
import { ServicePlace, type ServiceProductForm, type ServiceSkuForm } from '../src/types/services'
import { at, day } from './clock'
import { dayText, timeText } from './format'
import { ask, walkAllRoads, type Move } from './roads'
import { sum } from './sums'
import { createWorld, type World } from './world'
import { isUndecided } from './world/afterSales'
import type { Goods } from './world/goods'
import { sumOf } from './world/ledger'
import type { Order, OrderLine } from './world/orderSteps'
import type { Member } from './world/people'
import {
  canBeAppealed,
  isAgreed,
  linesOf,
  linesToBring,
  siteOf,
  wasAppealed,
  type Need,
  type Refund,
} from './world/serviceOrderRecords'
import { isOver, openSteps, steps, type StepName } from './world/serviceOrderSteps'
import type { Service } from './world/services'
import { newShop, type Shop } from './world/shops'

/** The administrators decide about what stands on their desks; the clock ends what has its last day. */
type Side = 'customer' | 'workman' | 'buyer' | 'desk' | 'clock' | 'chance'

/**
 * One state of the walk. The moves change it in place: each run raises `time` by a second, may set
 * `wrong`, and works on the same `need` that `fault` and `key` read afterwards.
 */
interface Scene {
  world: World
  customer: Member
  workman: Member
  buyer: Member
  need: Need
  /** The goods that the need is to bring; absent for other work. */
  order?: Order
  /** Each move takes a second. */
  time: number
  /** What nobody should have been able to do. */
  wrong?: string
}

/**
 * A `price` of 0 is work that is paid on the spot or free. It still needs a bidding need, since
 * `publish` sends a fee of 1 in its place and the 0 appears in the offer alone.
 */
interface Beginning {
  isBidding?: boolean
  /** In yuan. */
  price: number
  isDelivery?: boolean
  /** How many goods it brings. */
  goods?: number
  /** What is booked is a bed, which somebody else wants too. */
  isBed?: boolean
}

const second = 1000
const region = '430102'
/**
 * Has to be the same in the published need and in the kinds that `begin` gives the workman.
 */
const carrying = 44
/**
 * The three days are worked out once, when the module loads, so a later comparison such as
 * `validDate === past` in `key` compares the very same text.
 */
const tomorrow = dayText(Date.now() + day)
const afterTomorrow = dayText(Date.now() + 2 * day)
const past = dayText(Date.now() - day)
const report = { remarks: '好', pic: '/static/logo.png' }

/**
 * Gives the seller a verified shop with `count` different goods, and lets the buyer order one of
 * each and pay at once. All lines come from the one shop, so the first placed order is the one
 * that is returned.
 */
function buyGoods(world: World, seller: Member, buyer: Member, count = 1): Order {
  const audited = { id: world.ids.next(), memberId: seller.id, verifyStatus: VerifyStatus.VERIFY_PASSED }
  const shop = { ...audited, ...newShop(), role: 'business', name: '蛋糕店', region, address: '八一路1号' } as Shop
  world.shops.records.push(shop)
  const lines = Array.from({ length: count }, () => {
    // `faultOf` counts on this stock of 9: selling one leaves 8, and 9 is right again once the
    // line is refunded without having been sent.
    const sku = { id: world.ids.next(), data: [], price: 10_000, stock: 9, pic: '' }
    const goods = { ...audited, shop, name: '蛋糕', commissionRate: 0, skus: [sku] } as unknown as Goods
    return { goods, sku: goods.skus[0], quantity: 1 }
  })
  const { bill, placed } = world.orders.place(buyer, lines, buyer.addresses[0])
  world.bills.pay(bill.billOrderId, buyer)
  return placed[0]
}

/**
 * Answers with the id of the new need, which `begin` turns into a number. With an order, all its
 * lines are named as goods to bring; without one, both fields stay undefined. `moves` calls it
 * again to ask for a second delivery of the same goods.
 */
const publish = ({ world, customer, order }: Omit<Scene, 'need' | 'time'>, { isBidding, price }: Beginning) =>
  ask(world, customer, 'POST /mall/artisan/needs/publish', {
    orderType: isBidding ? Type.SERVICE_TYPE_BIDDING : Type.SERVICE_TYPE_GRAB,
    serveType: carrying,
    needsTitle: '送货',
    regionCode: region,
    address: '八一路1号',
    contactPhone: '13800000006',
    name: '店主',
    validDate: tomorrow,
    orderFee: price || 1,
    relOrderId: order?.sn,
    relOrders: order?.lines.map(({ id }) => ({ id })),
  })

/**
 * `bookingTime` is a day and an hour with a comma between them, and `nightsOf` relies on the day
 * being its first ten characters. The service must already have a sku, because the first one is
 * booked.
 */
const bookBed = ({ serviceOrders }: World, guest: Member, service: Service, bookingTime: string) =>
  serviceOrders.submit(guest, {
    serviceId: service.id,
    skus: [{ skuId: service.skus[0].skuId, quantity: 1 }],
    bookingTime,
  })
function openInn({ services }: World, host: Member, price: number) {
  const [serveTypeId] = [...services.kinds].find(([, { serveTypeName }]) => serveTypeName === '酒店民宿')!
  const form = { serviceName: '大床房', albumPics: '/a.webp', serveTypeId, servicePlace: ServicePlace.inShop }
  // Every day from 1 to 31, as "1,2,3" and so on, so that the nights booked here are on offer
  // whatever day the test runs.
  const configDates = Array.from({ length: 31 }, (_, day) => day + 1).join()
  // Two hours a day: the customer books 14:00 and the buyer 19:00. The bookings thus differ in
  // hour and still compete for the same night.
  const booking = { configDates, configTimes: '14:00,19:00' }
  const inn = services.save(host, { ...form, isBooking: '1', booking } as ServiceProductForm)
  inn.verifyStatus = VerifyStatus.VERIFY_PASSED
  services.saveSku(host, { serviceId: inn.id, skuData: '一晚', price } as unknown as ServiceSkuForm)
  return inn
}

/**
 * Builds a whole new world on each call, so no road sees what another one has left behind. Goods
 * are bought and paid for before the need is published, because the need refers to their order.
 */
function begin(beginning: Beginning): Scene {
  const world = createWorld()
  const { people, workmen, serviceOrders, bills } = world
  people.addMember('13800000009', '平台', ['admin'])
  const customer = people.addMember('13800000006', '店主', ['business'])
  const workman = people.addMember('13800000004', '师傅', ['workman'])
  const buyer = people.addMember('13800000002', '买家')
  workmen.of(workman).kinds = [carrying]
  // The order goes to the first address; the second is there for the buyer's move to another
  // place.
  for (const detailAddress of ['解放路1号', '车站路2号'])
    people.saveAddress(buyer, { name: '买家', phone: '13800000002', region, detailAddress })
  const order = beginning.isDelivery ? buyGoods(world, customer, buyer, beginning.goods) : undefined
  const sides = { world, customer, workman, buyer, order }
  // Here the workman is the host and the customer his guest. The bill is left unpaid, so paying
  // and cancelling it are among the first moves.
  if (beginning.isBed) {
    const need = bookBed(world, customer, openInn(world, workman, beginning.price), `${afterTomorrow},14:00`)
    return { ...sides, need, time: Date.now() }
  }
  const need = serviceOrders.byId(Number(publish(sides, beginning)))
  if (need.bill) bills.pay(need.bill.billOrderId, customer)
  return { ...sides, need, time: Date.now() }
}

/**
 * Fees that have not gone back. Refund requests, rulings and the check for double payment all
 * count these.
 */
const kept = ({ fees }: Need) => fees.filter(({ refundTime }) => !refundTime)
const isRefused = ({ status }: Refund) => status === AfterSaleStatus.AFTERSALE_REFUSED

/** What each step sends, and once for each thing that can be chosen with it. */
const calls = (price: number): Record<StepName, (scene: Scene) => [route: string, ...bodies: object[]]> => {
  // The way of paying follows from the price: 20 gives '1', and 0 gives '2'.
  const offer = {
    offerPrice: price,
    remarks: JSON.stringify({ payWay: price ? '1' : '2' }),
    feeList: [],
    time: tomorrow,
  }
  const flow = (name: string) => `POST /mall/artisan/order/flow/${name}`
  // Each body after the route becomes a move of its own. An entry with a route and no body, as for
  // `review`, therefore yields no move at all.
  return {
    refuse: () => [
      'POST /mall/artisan/needs/appointAccept',
      { accepted: AppointmentReply.APPOINTMENT_REFUSED, remarks: '没空' },
    ],
    offer: () => ['POST /mall/artisan/needs/offerPrice', offer],
    choose: ({ need: { offers } }) => [
      'POST /mall/artisan/order/tenderWorkmanChoose',
      ...offers.map(({ workman }) => ({ workmanId: workman.workmanId })),
    ],
    confirmFree: () => ['GET /mall/artisan/order/nopay', {}],
    take: () => ['POST /mall/artisan/needs/appointAccept', { accepted: AppointmentReply.APPOINTMENT_ACCEPTED }],
    cancel: () => ['POST /mall/artisan/order/cancel', { remarks: '计划有变' }],
    // A booking can be moved to either of two days, which lets it run into a night that the buyer
    // has taken.
    book: ({ need }) => [flow('timeBook'), { time: tomorrow }, ...(need.booking ? [{ time: afterTomorrow }] : [])],
    checkIn: () => [flow('locateCheckIn'), report],
    // Once is enough to see what follows, and it has nothing to do with goods or beds.
    proposeSecond: ({ need, order }) => [
      flow('secondService'),
      ...(order || need.booking || need.offers.some(({ isSecond }) => isSecond) ? [] : [offer]),
    ],
    confirmSecond: () => [flow('secondServiceSure'), {}],
    submitWork: () => [flow('submitwork'), report],
    accept: () => [flow('submitworkSure'), {}],
    // It changes nothing of what somebody has.
    review: () => ['POST /mall/artisan/order/comment'],
    applyRefund: ({ need }) => [
      'POST /mall/artisan/apply/refund',
      ...kept(need).map(({ id }) => ({ refundFeeId: id, remarks: '没有来' })),
    ],
    agreeRefund: () => ['POST /mall/artisan/refund/agree', {}],
    refuseRefund: () => ['POST /mall/artisan/refund/reject', { remarks: '已出发' }],
    // In the order of the fees, whichever was asked for first.
    appeal: ({ need: { fees, refunds } }) => [
      'POST /mall/artisan/apply/appeal',
      ...fees
        .flatMap(fee => refunds.filter(refund => refund.fee === fee && isRefused(refund)))
        .map(({ id }) => ({ applyId: id, remarks: '没有来' })),
    ],
    // One ruling that refuses, then one for each fee still kept: two fees give three moves, each
    // returning one fee at most.
    rule: ({ need }) => [
      'POST /mall/artisan/resolve/appeal',
      { remarks: '判定', isRefund: false },
      ...kept(need).map(({ id }) => ({ remarks: '判定', isRefund: true, refundFeeIds: [id] })),
    ],
  }
}

/**
 * The scene has a single workman, so whoever is invited, named or holds the order is him. `moves`
 * drops the desk again unless the need waits there.
 */
const players: Record<(typeof steps)[StepName]['by'], Side[]> = {
  customer: ['customer'],
  invited: ['workman'],
  named: ['workman'],
  holder: ['workman'],
  judge: ['workman', 'desk'],
  administrator: ['desk'],
}

/** He has agreed to come, and nobody has ended it. */
const isHis = ({ need }: Scene) => isAgreed(need) && !isOver(need)
/**
 * What the ledger holds for him from this need, over all its fees. `run` compares it before and
 * after a move.
 */
const feeOf = ({ world, need, workman }: Scene) =>
  sumOf(world.ledger.of(workman).filter(({ orderId }) => orderId === need.orderId))

/**
 * Lists what each side could do next, judged by the scene as it is now. Routes and bodies are put
 * together while listing; the requests go out when a move is run.
 */
function moves(scene: Scene, price: number): Move<Side>[] {
  const { world, customer, workman, buyer, need, order } = scene
  const made: Move<Side>[] = []
  const can = (by: Side, name: string, make: () => unknown) =>
    made.push({
      by,
      name: `${by}: ${name}`,
      run() {
        // Taken before the move, since `make` may change all three.
        const [wasHis, fee, address] = [isHis(scene), feeOf(scene), siteOf(need).address]
        // Also read beforehand: the move that takes his role away is not yet measured by it, but
        // every later one is.
        const hasStopped = !workman.roles.includes('workman')
        // The clock is raised before the move, and `passTime` runs within the same moment, so
        // whatever falls due shows in the checks below and not one move late.
        at((scene.time += second), () => {
          make()
          world.serviceOrders.passTime()
        })
        // The workman, the desk and the clock may lower his fee; a move by the customer or the
        // buyer may not.
        if (['customer', 'buyer'].includes(by) && feeOf(scene) < fee) scene.wrong = 'his fee is gone without him'
        if (hasStopped && feeOf(scene) > fee) scene.wrong = 'he has lost his role, and sells on'
        // The address is fixed from the first offer on, not just from his agreement, because an
        // offer was made for that place.
        if ((wasHis || need.offers.length) && siteOf(need).address !== address)
          scene.wrong = 'he has to go elsewhere for the same'
      },
    })
  // A body with its own `orderId` wins over the need's, since it is spread last. The buyer's
  // change of address uses this to name the order of goods, while the last argument still carries
  // the need's id.
  const send = (who: Member, route: string, body: object = {}) =>
    ask(world, who, route, { orderId: need.orderId, ...body }, { orderId: String(need.orderId) })
  const members: Partial<Record<Side, Member>> = { customer, workman, desk: world.people.platform() }
  // Needs are looked up by their `orderId`, refunds of goods by the id of the order line.
  const isOnDesk = (id: number, ...names: AuditType[]) =>
    names.some(name =>
      world.desks
        .get(name)!
        .waiting()
        .some(({ orderId }) => orderId === id),
    )
  const isJudged = isOnDesk(need.orderId, 'SERVICE_ORDER_REFUND', 'SERVICE_ORDER_APPEAL')

  for (const name of openSteps(need)) {
    const [route, ...bodies] = calls(price)[name](scene)
    // The number in the name tells the choices of one step apart: with two fees there are
    // "applyRefund 0" and "applyRefund 1".
    for (const side of players[steps[name].by].filter(side => side !== 'desk' || isJudged))
      bodies.forEach((body, place) => can(side, `${name} ${place}`, () => send(members[side]!, route, body)))
  }
  const { bill } = need
  if (bill?.status === 'wait') {
    can('customer', 'pay', () => world.bills.pay(bill.billOrderId, customer))
    can('customer', 'cancel the bill', () => world.bills.cancel(bill.billOrderId, customer))
  }
  // Moves take a second each, so a day would never run out by itself. The last day is set back
  // instead, once, and no longer matters after somebody has agreed.
  if (need.validDate !== past && !isAgreed(need)) can('clock', 'the last day passes', () => (need.validDate = past))
  const refused = need.refunds.filter(canBeAppealed)
  if (refused.length && !need.hold)
    can('clock', 'the time to appeal passes', () => {
      // Sets the last entry of each refused request 40 days back instead of moving the clock, so
      // the other dates in the scene stay as they are.
      for (const { flows } of refused) flows.at(-1)!.createTime = timeText(Date.now() - 40 * day)
    })
  // Sends the customer's own request but counts as the clock's move. The workman's goal may build
  // on it, as the clock is among his helpers and the customer is not.
  if (openSteps(need).includes('accept'))
    can('clock', 'acceptance counts as given', () => send(customer, calls(price).accept(scene)[0]))
  if (workman.roles.includes('workman'))
    can('chance', 'he loses his role', () => world.people.endRole(workman, 'workman'))
  if (!world.people.hasLeft(workman.id) && !world.departures.obstacles(workman).length)
    can('chance', 'he leaves', () => world.departures.leave(workman))

  // Both nights are tried, because the customer's booking can be moved between them. Booking and
  // paying are one move here.
  if (need.booking)
    for (const date of [tomorrow, afterTomorrow])
      can('buyer', `pay for the bed on ${date}`, () => {
        const { bill } = bookBed(world, buyer, need.booking!.service, `${date},19:00`)
        world.bills.pay(bill!.billOrderId, buyer)
      })
  if (!order) return made
  // Goods are sent line by line, by the shop itself or with this workman. Two unsent goods give
  // four moves, and a line that has a parcel gives none.
  for (const [place, { id, parcel }] of order.lines.entries()) {
    const ship = (way: object) =>
      send(customer, 'POST /mall/order/send/out', { orderSn: order.sn, orderItemIds: String(id), ...way })
    if (parcel) continue
    can('customer', `send goods ${place}`, () => ship({ type: ShipWay.SHIP_MERCHANT }))
    can('customer', `send goods ${place} with him`, () =>
      ship({ type: ShipWay.SHIP_PROVIDER, dispatchOrderId: need.orderId }),
    )
  }
  // Lets `faultOf` find out whether two deliveries can end up with the same goods.
  if (!isOver(need)) can('customer', 'order a second delivery', () => publish(scene, { price: 1 }))
  can('buyer', 'move', () => {
    const { addressId } = buyer.addresses[1]
    return send(buyer, 'POST /mall/order/update/receiverInfo', { orderId: order.id, addressId })
  })
  can('buyer', 'say that he has the goods', () =>
    send(buyer, 'POST /mall/order/confirmReceiveOrder', { billOrderId: order.id }),
  )
  // Money is asked back for the first line alone. In a delivery of two goods the second one stays,
  // which shows what becomes of the rest.
  const [line] = order.lines
  const { application } = line
  if (!application)
    can('buyer', 'ask for his money', () =>
      send(buyer, 'POST /mall/order/return/apply', { orderItemId: line.id, reason: '不想要了' }),
    )
  else {
    const agree = (by: Member) =>
      send(by, 'POST /mall/order/refund/agree', { orderItemId: line.id, applyStatus: application.status })
    // The customer's consent is on offer until the application has a `returnTo`.
    if (!application.returnTo) can('customer', 'agree to it', () => agree(customer))
    if (isOnDesk(line.id, 'PRODUCT_ORDER_REFUND')) can('desk', 'pay the buyer back', () => agree(members.desk!))
  }
  return made
}

/** For which a bed is somebody's. */
const nightsOf = ({ serviceOrders }: World) =>
  serviceOrders
    .all()
    .flatMap(need =>
      need.bookingTime && isAgreed(need) && need.status !== Status.SERVICE_CANCELLED
        ? need.bookingTime.slice(0, 10)
        : [],
    )

/** What must never be, whoever has done what. */
function fault(scene: Scene) {
  // Gives the first thing that is wrong, or undefined. What a move noted in `wrong` comes first,
  // as it cannot be seen from the state any more.
  const { world, need, order, wrong } = scene
  if (wrong) return wrong
  // Follows each fee by itself. One of 20 shows 0 earned and 0 returned without a workman, 20 and
  // 0 with one, and 0 and 20 after a refund. Refunds are matched by bill, so this relies on every
  // fee having its own.
  for (const { id, billOrderId, amount, refundTime } of need.fees) {
    const earned = sumOf(world.ledger.entries.filter(({ itemId }) => itemId === id))
    const returned = sum(
      world.refunds.all.filter(slip => slip.billOrderId === billOrderId),
      slip => slip.amount,
    )
    if (returned !== (refundTime ? amount : 0) || earned !== (refundTime || !need.workman ? 0 : amount))
      return `of ${amount} he has earned ${earned}, and ${returned} went back`
    if (!refundTime && need.status === Status.SERVICE_CANCELLED) return 'nothing comes for his money'
  }
  // One fee for the visit and one for each second offer: with one second offer, two kept fees are
  // right and three are not.
  if (kept(need).length > need.offers.filter(({ isSecond }) => isSecond).length + 1)
    return 'he pays twice for one visit'
  const open = need.refunds.filter(refund => isUndecided(refund))
  if (open.some(({ fee }) => fee.refundTime)) return 'somebody has to decide about money that is back'
  const nights = nightsOf(world)
  // A set drops duplicates, so it is smaller than the list as soon as one night appears twice.
  if (new Set(nights).size < nights.length) return 'two have paid for one bed'
  if (!order) return undefined
  return order.lines.map(line => faultOf(scene, order, line)).find(Boolean)
}

function faultOf(scene: Scene, order: Order, line: OrderLine) {
  const { need, world } = scene
  const deliveries = world.serviceOrders.deliveriesOf(order)
  if (deliveries.filter(other => linesToBring(other).includes(line)).length > 1) return 'two come for the same goods'
  const { parcel: parcelId, refunded, application, sku } = line
  // 8 is left after the sale. The refund puts the piece back on the shelf if it never left; with a
  // parcel it stays at 8.
  if (sku.stock !== (refunded && !parcelId ? 9 : 8)) return 'the stock is not what the shop has'
  // What had left before he took the rest is none of his.
  const isHisToBring = linesOf(need).includes(line)
  const parcel = order.parcels.find(({ id }) => id === parcelId)
  const isWithHim = parcel?.dispatchOrderId === need.orderId
  // From his agreement until he starts, goods that are his to bring may have no parcel but his
  // own.
  if (isHisToBring && isHis(scene) && !need.startTime && parcel && !isWithHim) return 'the goods go without him'
  // Once he has started, each of his lines must be sent or refunded.
  if (isHisToBring && need.startTime && !parcel && !refunded) return 'what he brings waits to be sent'
  if (isOver(need) && !need.startTime && isWithHim) return 'what he never fetched counts as sent'
  if (!parcel && application?.kind === AfterSaleKind.AFTERSALE_RETURN_AND_REFUND && isUndecided(application))
    return 'the buyer has to send back what he never got'
  return undefined
}

/**
 * Sums up a scene as text, so that roads leading to the same state can be recognised. Whatever
 * changes the open moves or the faults belongs in it. `time` stays out, because it grows with
 * every move and no two steps of a road would ever match.
 */
function key({ world, need, order, workman }: Scene) {
  const { status, hold, refunds, offers, due, startTime, validDate } = need
  // The latest request for each kept fee is what counts. Whether it can still be appealed is asked
  // separately, as that can lapse while the status stays the same.
  const asked = kept(need).map(fee => {
    const last = refunds.findLast(refund => refund.fee === fee)
    return [last?.status, last?.isGranted, last && canBeAppealed(last)]
  })
  // Whoever has agreed to come does so after the last day too.
  const isPast = validDate === past && !isAgreed(need)
  const held = [workman.roles.includes('workman'), world.people.hasLeft(workman.id), !!need.workman, isPast]
  const goods = order?.lines.map(({ parcel, refunded, application }) => {
    const { type } = order.parcels.find(({ id }) => id === parcel) ?? {}
    return [type, refunded, application?.kind, application?.status, order.status]
  })
  // The nights are sorted, so it makes no difference who booked first.
  const others = order ? world.serviceOrders.deliveriesOf(order).length : [need.bookingTime, nightsOf(world).sort()]
  return JSON.stringify([status, hold, due, !!startTime, offers.length, wasAppealed(need), asked, held, goods, others])
}

test.each<[what: string, beginning: Beginning]>([
  ['work that was paid for', { price: 20 }],
  ['work that is paid on the spot', { price: 0, isBidding: true }],
  ['a bed that two want', { price: 20, isBed: true }],
  ['a delivery that was paid for', { price: 20, isDelivery: true }],
  ['a delivery for which somebody offers himself', { price: 20, isBidding: true, isDelivery: true }],
  ['a delivery that costs nothing', { price: 0, isBidding: true, isDelivery: true }],
  ['a delivery of two goods', { price: 0, isBidding: true, isDelivery: true, goods: 2 }],
])('%s: every road has an end', (_, beginning) => {
  walkAllRoads<Scene, Side>({
    begin: () => begin(beginning),
    moves: scene => moves(scene, beginning.price),
    key,
    fault,
    goals: [
      // Once he has fetched what costs nothing, it holds nothing that is his customer's.
      {
        side: 'customer',
        helpers: ['desk', 'clock'],
        // Reached when the need is over, or when he has started and no fee is kept any more.
        isReached: ({ need }) => isOver(need) || (!!need.startTime && !need.fees.some(({ refundTime }) => !refundTime)),
      },
      {
        side: 'workman',
        helpers: ['desk', 'clock'],
        // None of his entries for this need may still be running. Without any entry this holds
        // from the start.
        isReached: ({ world, workman, need }) =>
          world.ledger.of(workman).every(({ place, orderId }) => orderId !== need.orderId || place !== 'running'),
      },
      {
        side: 'buyer',
        helpers: ['desk', 'clock'],
        // Looks at the first line, the one for which `moves` lets the buyer ask his money back.
        // Without goods there is nothing to reach.
        isReached: ({ order }) => !order || order.lines[0].refunded,
      },
    ],
  })
})
