/** Every road that an order for goods can take once it is paid, whatever its buyer, its shop and the platform do. */
import { expect, test } from 'vitest'
import { AfterSaleKind, AfterSaleStatus as Status } from '../src/types/afterSales'
import { VerifyStatus } from '../src/types/options'
import { MallOrderStatus, ShipWay } from '../src/types/orders'
import type { RoleName } from '../src/types/user'
import { at, day, now } from './clock'
import { Refused, found } from './refused'
import { ask, walkAllRoads, type Move } from './roads'
import { sum } from './sums'
import { createWorld } from './world'
import type { Goods } from './world/goods'
import { sumOf } from './world/ledger'
import { appealableUntil, isUndecided } from './world/afterSales'
import { paidFor, returnableUntil, type OrderLine } from './world/orderSteps'
import type { Member } from './world/people'
import { newShop, type Shop } from './world/shops'

/** `luck` loses parcels, `clock` takes goods for received, `grace` is what nobody has to do. */
type Side = 'buyer' | 'seller' | 'platform' | 'luck' | 'clock' | 'grace'

/** Where the goods of a line really are, whatever the records say. */
type Place = 'shop' | 'buyer' | 'lost'
/**
 * What the test itself knows about one line, kept beside the server's records at the same index as
 * in `order.lines`. The moves write it, and the two goals read it.
 */
interface Piece {
  place: Place
  /** Its buyer could give it back since it was sent, or has asked for that; what he had asked before doesn't count. */
  isTried: boolean
  /** The platform has decided then that its money stays with the shop. */
  isDenied: boolean
  /** Its buyer has let a month go by in which he could have asked or appealed. */
  isLate: boolean
}

const district = '430102'
const audited = { verifyStatus: VerifyStatus.VERIFY_PASSED, rejectDescribe: '', createTime: new Date() }

/**
 * Builds a fresh world with one paid order of one shop, one thing for each entry of `fees`. Fees
 * of [5, 50] give two things priced 1000 and 2000, each with a freight table of its own, so what
 * delivery costs depends on which of them is kept.
 */
function begin(fees: number[], hasAddress: boolean) {
  const world = createWorld()
  const { people, shops, goods, freights, ids, orders, bills } = world
  // The padded id keeps the phone numbers apart: id 12 gives 13900000012.
  const member = (...roles: RoleName[]) => people.addMember(`139${String(ids.next()).padStart(8, '0')}`, '某人', roles)
  const platform = member('admin')
  // Mind the names: the variable `seller` is the owner of the shop and has the role `business`,
  // while the role `seller` belongs to the promoter, who earns the commission.
  const [buyer, seller, promoter] = [member(), member('business'), member('seller')]
  for (const one of hasAddress ? [buyer, seller] : [buyer])
    people.saveAddress(one, { name: '某人', phone: one.phone, region: district, detailAddress: '一号' })
  const shop = { ...newShop(), ...audited, id: ids.next(), memberId: seller.id, role: 'business', name: '小店' } as Shop
  Object.assign(shop, { address: '二号', region: district, tel: seller.phone })
  shops.records.unshift(shop)
  const wares = fees.map((fee, place) => {
    const freightId = ids.next()
    freights.records.unshift({ id: freightId, memberId: seller.id, name: '', regions: [district], fee })
    const sku = { id: ids.next(), price: 1000 * (place + 1), stock: 9, data: [], pic: '' }
    const ware = { ...audited, id: ids.next(), memberId: seller.id, name: `商品${place}`, shop, freightId }
    return { ...ware, skus: [sku], onSale: true, isPublic: true, commissionRate: 10 } as unknown as Goods
  })
  goods.records.unshift(...wares)
  const promoterId = promoter.roleIds.sellerId
  const wanted = wares.map(goods => ({ goods, sku: goods.skus[0], quantity: 1, promoterId }))
  const { bill, placed } = orders.place(buyer, wanted, buyer.addresses[0])
  bills.pay(bill.billOrderId, buyer)
  const [order] = placed
  const pieces = order.lines.map((): Piece => ({ place: 'shop', isTried: false, isDenied: false, isLate: false }))
  // `paid` is what `fault` measures all later sums against. `time` is the scene's own clock, which
  // starts now and which `wait` moves on.
  return { world, buyer, seller, promoter, platform, order, pieces, paid: bill.amount, time: +now() }
}
type Scene = ReturnType<typeof begin>

/**
 * Lists what can be tried with one line, whether or not the server will allow it. The application
 * and its status are read here, so the list fits the state it was made from and has to be built
 * again after a move.
 */
function movesOf(scene: Scene, line: OrderLine, place: number): Move<Side>[] {
  const { world, buyer, seller, platform, order, pieces } = scene
  const piece = pieces[place]
  const { application } = line
  const { id: orderItemId } = line
  const about = { orderItemId, orderSn: order.sn, applyStatus: application?.status }
  const move = (by: Side, what: string, run: () => unknown): Move<Side> => ({
    by,
    name: `${by} ${what} ${place}`,
    run: () => void run(),
  })
  const call = (who: Member, route: string, body: object, query?: Record<string, string>) =>
    ask(world, who, route, body, query)
  // The shop sends the same request either way. What differs is where the test notes the goods to
  // be afterwards.
  const send = (arrives: boolean) => () => {
    const shipment = { orderSn: order.sn, orderItemIds: String(orderItemId), type: ShipWay.SHIP_MERCHANT }
    call(seller, 'POST /mall/order/send/out', shipment)
    // Goods whose return was ruled and still stands approved must not go out again. A plain
    // `Error` tells this apart from a move that was merely `Refused`.
    if (application?.isRuled && application.status === Status.AFTERSALE_APPROVED)
      throw new Error('what was ruled is not carried out')
    // What he has already stays with him.
    if (piece.place !== 'buyer') piece.place = arrives ? 'buyer' : 'lost'
    // After a lost quarrel the same line can be sent again, and what was decided about the first
    // parcel must not count for the second.
    Object.assign(piece, { isTried: false, isDenied: false, isLate: false })
  }
  // The server is told the same in all cases. `then` is the truth: 'shop' when the goods come
  // back, 'lost' when they don't, 'buyer' when the parcel is made up.
  const sendBack = (then: Place) => () => {
    const parcel = { ...about, id: application!.id, logisticsName: '快递', expressCode: '1' }
    call(buyer, 'PUT /mall/order/return/apply/send', parcel)
    Object.assign(piece, { place: then, isTried: true })
  }
  const agree = (who: Member) => () => call(who, 'POST /mall/order/refund/agree', about)
  const refuse = (who: Member) => () => call(who, 'POST /mall/order/refund/reject', { ...about, remarks: '不行' })
  const rule = (isRefund: boolean) => () => {
    call(platform, 'POST /mall/order/resolve/appeal', { applyId: application!.id, remarks: '判定', isRefund })
    // A ruling on what he had asked before the goods left decides nothing about what he was sent,
    // so it denies him something only if he has tried since.
    piece.isDenied = !isRefund && piece.isTried
    // What he has he can give back now.
    piece.isTried ||= isRefund && piece.place !== 'shop'
  }

  const moves = [
    move('seller', 'sends', send(true)),
    move('luck', 'loses the parcel', send(false)),
    move('buyer', 'asks for his money', () => {
      call(buyer, 'POST /mall/order/return/apply', { ...about, orderType: 1, reason: '坏了' })
      piece.isTried ||= piece.place !== 'shop'
    }),
  ]
  if (!application) return moves
  const { status, kind } = application
  // Whether agreeing now pays out. A refund without a return takes one agreement; a return takes
  // two, and the second one, from the approved state on, pays.
  const pays = status === Status.AFTERSALE_APPROVED || kind === AfterSaleKind.AFTERSALE_REFUND_ONLY
  const isKept = piece.place === 'buyer'
  // Who pays for what the other still has, gives it away.
  moves.push(move(pays && isKept ? 'grace' : 'seller', 'agrees', agree(seller)))
  moves.push(move('seller', 'refuses', refuse(seller)))
  if (isKept) moves.push(move('buyer', 'sends it back', sendBack('shop')), move('luck', 'loses it', sendBack('lost')))
  if (isKept) moves.push(move('grace', 'invents a parcel', sendBack('buyer')))
  const appeal = { applyId: application.id, remarks: '不对', pic: '' }
  moves.push(move('buyer', 'appeals', () => call(buyer, 'POST /mall/order/apply/appeal', appeal)))

  // Administrators act on what stands on their desk.
  const decide = (by: Side, what: string, run: () => unknown) =>
    move(by, what, () => {
      // The desk is read when the move runs. An application that isn't listed there can't be
      // decided, so a buyer is not counted as helped by a platform that would never see his case.
      const desk = ask(world, platform, 'GET /mall/user/my/audit', {}, { pageSize: '200' }) as {
        list: { url: string }[]
      }
      // The equals sign belongs to the match: without it, id 12 would also be found in a url that
      // ends with 112.
      if (!desk.list.some(({ url }) => url.endsWith(`=${application.id}`))) throw new Refused('不在审批列表')
      run()
    })
  if (status === Status.AFTERSALE_APPEALING)
    return [...moves, decide('platform', 'grants', rule(true)), decide('platform', 'denies', rule(false))]
  return [
    ...moves,
    decide(pays && isKept ? 'grace' : 'platform', 'lets agree', agree(platform)),
    decide('platform', 'lets refuse', refuse(platform)),
  ]
}

/**
 * Adds what befalls the whole order to the moves of its lines. The names are more than labels:
 * `isPeaceful` selects by words in them and by the place at their end, so renaming a move can
 * change which roads are walked.
 */
function moves(scene: Scene): Move<Side>[] {
  const { world, buyer, seller, promoter, platform, order, pieces } = scene
  const { ledger, refunds, bills, people } = world
  /** What they can get of their earnings is gone. */
  function spend() {
    for (const one of [seller, promoter]) ledger.postOut(one, [])
    const earned = [seller, promoter].flatMap(one => ledger.in('open', one))
    if (sumOf(earned) <= 0) throw new Refused('暂无可提现收益')
    // While a line is undecided, neither its own entries nor those booked on the order itself may
    // be open for withdrawal.
    const asked = order.lines.filter(({ application }) => application && isUndecided(application)).map(({ id }) => id)
    if (asked.length && earned.some(({ itemId }) => [order.id, ...asked].includes(itemId)))
      throw new Error('what may yet go back is spent')
    for (const entry of earned) entry.place = 'paid'
  }
  // A line becomes late if nothing about it is undecided and its goods have left the shop, or lie
  // there after a denial. While an application is open, the delay isn't held against the buyer.
  function wait() {
    order.lines.forEach(({ application }, place) => {
      const { place: where, isDenied } = pieces[place]
      if (!(application && isUndecided(application)) && (where !== 'shop' || isDenied)) pieces[place].isLate = true
    })
    scene.time += 31 * day
  }
  // Pays the bill behind the first unfinished refund of this order. That may already end the
  // refund, so it is retried only if it still has no end.
  function advance() {
    const slip = refunds.all.find(({ billOrderId, end }) => billOrderId === order.bill.billOrderId && !end)
    bills.pay(found(slip?.bill).billOrderId, platform)
    if (!slip!.end) refunds.retry(slip!)
  }
  const receive = () => void ask(world, buyer, 'POST /mall/order/confirmReceiveOrder', { billOrderId: order.id })
  return [
    { by: 'clock', name: 'the order is received', run: receive },
    { by: 'clock', name: 'a month goes by', run: wait },
    { by: 'luck', name: 'the shop spends what it has earned', run: spend },
    { by: 'platform', name: 'platform pays for the shop', run: advance },
    ...(seller.roles.includes('business')
      ? [{ by: 'luck', name: 'the shop is closed', run: () => people.endRole(seller, 'business') } as const]
      : []),
    ...order.lines.flatMap((line, place) => movesOf(scene, line, place)),
  ]
}

const isHeld = ({ world }: Scene, { id }: OrderLine) => [...world.ledger.held()].some(({ itemId }) => itemId === id)

/**
 * Condenses a scene to a text that is equal for scenes that can go on alike. Time limits enter as
 * passed or not, because the times themselves would make scenes differ that are otherwise the
 * same.
 */
function key(scene: Scene) {
  const { world, order, pieces, seller } = scene
  const unspent = world.ledger.of(seller).filter(({ place }) => place !== 'paid')
  // One sum for the order itself and one for each line: two lines give three numbers.
  const due = [order, ...order.lines].map(({ id }) => sumOf(unspent.filter(({ itemId }) => itemId === id)))
  const lines = order.lines.map((line, place) => {
    const { parcel, isBack, refunded, application } = line
    return refunded
      ? [pieces[place].place, world.refunds.isDue(application!.id)]
      : [
          Object.values(pieces[place]),
          !!parcel,
          isBack,
          returnableUntil(order, line) > now(),
          application && [
            application.status,
            appealableUntil(application) > +now(),
            application.kind,
            application.isRuled,
            !!application.carrier,
            application.parcel === parcel,
          ],
        ]
  })
  return JSON.stringify([order.status, seller.roles, due, lines])
}

/**
 * Returns a sentence about the first rule that is broken, or undefined if the books are right.
 */
function fault({ world, order, paid, promoter }: Scene) {
  const shares = world.ledger.entries.filter(({ orderId }) => orderId === order.id)
  const slips = world.refunds.all.filter(({ billOrderId }) => billOrderId === order.bill.billOrderId)
  const back = sum(slips, ({ amount }) => amount)
  // Unfinished refunds count here too. Had 8000 been paid and 5000 been given back, the shares
  // would have to add up to 3000.
  if (sumOf(shares) + back !== paid) return `${paid} were paid, ${sumOf(shares)} are booked and ${back} went back`
  // What its promoter owes of his commission nobody waits for.
  const there = paid + sum(slips, ({ paid }) => paid?.advance ?? 0) + Math.max(0, -world.ledger.due(promoter))
  const withdrawn = sumOf(shares.filter(({ place }) => place === 'paid'))
  // Here a refund counts once it has ended, since this compares the money that has really left
  // with what was there.
  const returned = sum(slips, ({ end, amount }) => (end ? amount : 0))
  if (withdrawn + returned > there) return `${withdrawn} and ${returned} have left, of ${there}`
  const kept = order.lines.filter(({ refunded }) => !refunded)
  // Delivery costs as much as the dearest thing kept: with fees of 5 and 50 that of the second
  // counts until it is refunded, then that of the first. The 0 covers the case that nothing is
  // kept, where `Math.max` would give -Infinity.
  const cost =
    sum(kept, ({ pay }) => pay) + Math.max(0, ...kept.map(({ goods }) => world.quotes.freightTo(district, goods)))
  if (paidFor(order) !== cost) return `the buyer has paid ${paidFor(order)} for what costs ${cost}`
  const isAsked = kept.some(({ application }) => application && isUndecided(application))
  if (isAsked && !world.departures.obstacles(promoter).length) return 'its promoter can leave with his commission'
}

/** The buyer has his money again, or the platform has decided about what he was sent, or he has let his time go by. */
function isServed({ world, order, pieces: [{ place, isDenied, isLate }] }: Scene) {
  // The goals look at the first thing alone, also when there are two.
  const [{ refunded, application }] = order.lines
  return refunded ? !world.refunds.isDue(application!.id) : isLate || (isDenied && place !== 'shop')
}
/** He hasn't both goods and money. */
function isPaid(scene: Scene) {
  const { order, pieces } = scene
  const [line] = order.lines
  // The money is the shop's once the order is done and the ledger holds nothing back for the line.
  const isFree = order.status === MallOrderStatus.ORDER_DONE && !isHeld(scene, line)
  return pieces[0].place !== 'buyer' || line.refunded || isFree
}

/** With two things nobody lies, waits or loses anything but his money, and about the other one there is no quarrel. */
const isPeaceful = ({ by, name }: Move<Side>) =>
  name.includes('spends') ||
  (!['luck', 'grace'].includes(by) &&
    !name.includes('month') &&
    (!name.endsWith('1') || /sends|asks|seller agrees/.test(name)))

test.each([
  ['one thing', [5], true, () => true],
  ['two things of a shop without an address', [5, 50], false, isPeaceful],
])('nobody is stuck with %s, and each cent is with one of them', (_, fees, hasAddress, isPlayed) => {
  const count = walkAllRoads<Scene, Side>({
    begin: () => begin(fees, hasAddress),
    // Moves, key and fault all run at the scene's time, or a month that went by would not show in
    // any limit.
    moves: scene =>
      moves(scene)
        .filter(isPlayed)
        .map(move => ({ ...move, run: () => at(scene.time, move.run) })),
    key: scene => at(scene.time, () => key(scene)),
    fault: scene => at(scene.time, () => fault(scene)),
    goals: [
      { side: 'buyer', helpers: ['platform'], isReached: isServed },
      { side: 'seller', helpers: ['platform', 'clock'], isReached: isPaid },
    ],
  })
  // A walk that came to a stop early would find no fault and pass, which this lower bound
  // prevents.
  expect(count).toBeGreaterThan(200)
})
