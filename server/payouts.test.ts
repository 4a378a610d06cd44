/** Money between a seller, his buyers and the platform, in whatever order things happen. */
import { expect, test } from 'vitest'
import { AfterSaleStatus } from '../src/types/afterSales'
import { PayoutStatus } from '../src/types/finance'
import { VerifyStatus } from '../src/types/options'
import { Refused } from './refused'
import { walkAllRoads, type Move } from './roads'
import { groupsOf, sum } from './sums'
import { createWorld } from './world'
import { isUndecided } from './world/afterSales'
import { isPassed } from './world/audits'
import { sumOf, type Entry } from './world/ledger'
import type { Owned } from './world/roles'

type Side = 'seller' | 'buyer' | 'admin'

/** In cents. */
interface Beginning {
  /** What is paid for each sale, the last one later. */
  prices: number[]
  /** What the seller has in his deposit. */
  deposited: number
  /** What he is asked to add to it. */
  added: number
  /** How often he can transfer what he owes. */
  transfers: number
  /** The last sale is asked back before that is decided. */
  isAsked?: boolean
}
/**
 * Of a price the seller gets 95 in 100, as the figures below show, so the first sale brings him
 * 9,500. Both deposit sums together are 8,000, so they can't cover its refund once it is paid out,
 * and a later sale has to pay the rest.
 */
const withDeposit: Beginning = { prices: [10_000, 4_000, 7_000], deposited: 3_000, added: 5_000, transfers: 0 }

/**
 * Without a deposit a debt can be paid by transfer or by the second sale. That one brings 11,400,
 * more than the 9,500 of the first, so both ways can meet.
 */
const withTransfers: Beginning = { prices: [10_000, 12_000], deposited: 0, added: 0, transfers: 2 }

const withApplication: Beginning = { prices: [10_000, 12_000], deposited: 0, added: 5_000, transfers: 0, isAsked: true }

/**
 * Sells everything but the last price, so that a sale is left to happen on the road. The scene
 * carries the beginning's figures along with the world, and the moves change its sold, returned
 * and hasAdded.
 */
function begin(beginning: Beginning) {
  const world = createWorld()
  const { people, deposits, qualifications } = world
  const admin = people.addMember('13800000009', '平台', ['admin'])
  const seller = people.addMember('13800000006', '店主', ['business'])
  const buyer = people.addMember('13800000001', '买家')
  const passed = { memberId: seller.id, verifyStatus: VerifyStatus.VERIFY_PASSED, role: 'business', bankNo: '62' }
  qualifications.accounts.records.push({ ...passed, id: world.ids.next() } as never)
  qualifications.identities.records.push({ ...passed, id: world.ids.next() } as never)
  // This movement has no transfer, which keeps it out of transfersOf. The opening deposit is
  // therefore neither offered to the admin for a verdict nor counted twice in the cash.
  deposits.movements.push({ ...passed, amount: beginning.deposited } as never)
  const [sold, returned] = [[] as number[], new Set<number>()]
  const scene = { ...beginning, world, admin, seller, buyer, sold, returned, hasAdded: false }
  for (const _ of beginning.prices.slice(1)) sell(scene)
  return scene
}
type Scene = ReturnType<typeof begin>

const transfersOf = ({ world }: Scene) => world.deposits.movements.filter(({ transfer }) => transfer)

const shopOf = ({ seller }: Scene): Owned => ({ memberId: seller.id, role: 'business' })

/**
 * Takes the price at the position of the next sale, so sold must grow only after the amount is
 * read. One id serves as item, order and bill order, which lets sold.indexOf turn an entry or a
 * refund back into its position.
 */
function sell(scene: Scene) {
  const { world, buyer, sold, prices } = scene
  const id = world.ids.next()
  const amount = prices[sold.length]
  const sale = {
    itemId: id,
    orderId: id,
    billOrderId: id,
    type: 'D' as const,
    name: '商品',
    pic: '',
    buyerId: buyer.id,
  }
  world.ledger.earn(sale, amount, shopOf(scene))
  world.ledger.finish(id)
  sold.push(id)
}
/**
 * Needs a sale to exist. The move is open only while the last price is sold and not returned, so
 * the newest id is that of the last sale.
 */
function ask({ world, buyer, sold }: Scene) {
  const id = sold.at(-1)!
  const sale = { order: { id, memberId: buyer.id }, line: { id } }
  world.afterSales.all.push({ ...sale, status: AfterSaleStatus.AFTERSALE_REVIEWING } as never)
}
/**
 * Sets every application there is, and does nothing if there is none. On the roads there is one at
 * most, because asking is closed once an application exists.
 */
function answer({ world }: Scene, status: AfterSaleStatus) {
  for (const application of world.afterSales.all) application.status = status
}
/**
 * An application for the last sale is done before its refund is booked, so the sale isn't both
 * undecided and returned. The buyer gets the full price, 10,000 for the first sale, while the
 * shares from the ledger tell who bears it.
 */
function giveBack(scene: Scene, index: number) {
  const { world, buyer, sold, returned, prices } = scene
  const id = sold[index]
  if (index === prices.length - 1) answer(scene, AfterSaleStatus.AFTERSALE_DONE)
  returned.add(index)
  const shares = world.ledger.refund(id)
  const amount = prices[index]
  world.refunds.file({ applyId: id, billOrderId: id, memberId: buyer.id, amount, shares, seller: shopOf(scene) })
}

/**
 * Lists what can happen now. The moves hold on to the debt and the transfers as they were when
 * listed, so the list must be taken anew after each move that has run.
 */
function moves(scene: Scene): Move<Side>[] {
  const { world, admin, seller, sold, returned, prices, added } = scene
  const { ledger, withdrawals, refunds, bills, departures, people, qualifications, deposits } = world
  const owed = deposits.debt(seller)
  const reported = transfersOf(scene)
  const isHere = !people.hasLeft(seller.id)
  const isLastKept = sold.length === prices.length && !returned.has(prices.length - 1)
  const [application] = world.afterSales.all
  // Gives a list of one move or of none, so that spreading it drops what is closed. Any truthy
  // value opens a move, so a debt of 0 or an absent application closes it.
  const move = (by: Side, name: string, isOpen: unknown, run: () => unknown) =>
    isOpen ? [{ by, name, run: () => void run() }] : []
  return [
    ...move('seller', 'sells more', isHere && sold.length < prices.length, () => sell(scene)),
    ...move('seller', 'withdraws', isHere && sumOf(ledger.in('open', seller)) > 0, () =>
      withdrawals.apply(seller, qualifications.accountOf(seller.id)!.id),
    ),
    ...move('seller', 'adds to his deposit', isHere && added && !scene.hasAdded, () => {
      scene.hasAdded = true
      // The ledger's cents become whole units here: 5,000 are charged as a deposit of 50.
      const fee = { adminId: seller.roleIds.businessId!, depositType: 1, deposit: added / 100, comment: '' }
      bills.pay(deposits.charge(fee).billOrderId, seller)
    }),
    ...move('seller', 'transfers what he owes', isHere && owed && reported.length < scene.transfers, () => {
      // The number of transfers reported so far is the next one's water number, so the first is
      // judged by "finds transfer 0" or "misses transfer 0".
      const report = { waterNo: String(reported.length), time: '2026-01-05', proofPic: '/a.webp' }
      deposits.topUp(seller, { ...report, fee: String(owed / 100), role: 'business', memberId: seller.id })
    }),
    ...reported.flatMap(({ id, verifyStatus, transfer }) =>
      ['finds', 'misses'].flatMap(name =>
        move('admin', `${name} transfer ${transfer!.waterNo}`, verifyStatus === VerifyStatus.VERIFY_PENDING, () =>
          world.desks.get('DEPOSIT_MANUAL')!.verdict!.decide(id, name === 'finds', '未到账'),
        ),
      ),
    ),
    ...move('seller', 'leaves', isHere, () => {
      // Leaving is offered as long as he is here. Obstacles show only when it is tried, and then
      // Refused is thrown before anything has changed.
      if (departures.obstacles(seller).length) throw new Refused('')
      departures.leave(seller)
    }),
    ...sold.flatMap((_, index) =>
      move('buyer', `returns ${index}`, !returned.has(index), () => giveBack(scene, index)),
    ),
    ...move('buyer', 'asks for the last', isLastKept && scene.isAsked && !application, () => ask(scene)),
    ...move('seller', 'refuses the last', application && isUndecided(application), () =>
      answer(scene, AfterSaleStatus.AFTERSALE_REFUSED),
    ),
    ...move('admin', 'posts out', ledger.in('waiting', seller).length, () => ledger.postOut(seller, [])),
    ...withdrawals.all.flatMap(one =>
      move('admin', `settles ${one.amount}`, withdrawals.isUnsettled(one), () => {
        // Settling and confirming are one move, so no other move can come between them.
        withdrawals.settle(one)
        withdrawals.confirm(one)
      }),
    ),
    ...refunds.all.flatMap(slip => [
      ...move('admin', `pays for ${sold.indexOf(slip.applyId)}`, slip.bill?.status === 'wait', () =>
        bills.pay(slip.bill!.billOrderId, admin),
      ),
      ...move('admin', `retries ${sold.indexOf(slip.applyId)}`, !slip.end, () => refunds.retry(slip)),
    ]),
  ]
}
/** What has left the platform for the seller, or can't be called back. */
const paidOut = ({ world: { withdrawals } }: Scene) =>
  withdrawals.all.filter(({ payStatus }) => payStatus === PayoutStatus.PAYOUT_SETTLED)

/**
 * Checks the rules that must hold after every move and tells the first one broken, or undefined if
 * all hold.
 */
function fault(scene: Scene) {
  const { world, seller, sold, prices, deposited } = scene
  const { ledger, refunds, deposits, people } = world
  // Entries of a settled withdrawal have left with the money. They must be taken out here because
  // the cash below is reduced by the same withdrawals.
  const gone = new Set(paidOut(scene).flatMap(({ entries }) => entries))
  const left = ledger.entries.filter(entry => !gone.has(entry))
  const due = sumOf(refunds.all.filter(({ end }) => !end))
  const holds = deposits.balance(seller)
  const paidIn = deposited + (scene.hasAdded ? scene.added : 0)
  // What came in less what went out must equal entries, open refunds and deposit. With a deposit
  // of 3,000 and sales of 10,000 and 4,000 that is 17,000; once 13,300 are paid out, 3,700 remain:
  // 700 in entries and 3,000 held.
  const cash =
    sum(prices.slice(0, sold.length)) +
    paidIn +
    sumOf(transfersOf(scene).filter(isPassed)) -
    sumOf(paidOut(scene)) -
    sumOf(refunds.all.filter(({ end }) => end))
  if (cash !== sumOf(left) + due + holds) return `${cash} are there, ${sumOf(left) + due + holds} belong to somebody`
  // A refund whose bill is still unpaid must not stand beside a withdrawal that could yet be
  // called back to pay for it.
  if (
    refunds.all.some(({ bill }) => bill?.status === 'wait') &&
    world.withdrawals.all.some(world.withdrawals.isUnsettled)
  )
    return 'a buyer waits for money that is about to be paid out'
  // The seller's open sum is negative when he owes, so its opposite is the highest debt that may
  // be demanded. At -9,500 a debt of 9,500 is right; at 1,900 any debt is a fault.
  const posted = sumOf(left.filter(({ member, place }) => member === seller && place === 'open'))
  const demanded = deposits.debt(seller)
  if (demanded && demanded > -posted) return `${demanded} are demanded of the seller, to whom ${posted} are posted out`
  if (holds < 0) return 'the deposit holds less than nothing'
  // Money transferred for a debt has to go to the debt or to his earnings. Without any deposit
  // paid in, a single cent held is already too much.
  if (holds > paidIn) return `${holds - paidIn} that he paid for a debt lie in his deposit`
  // Whatever the platform has lost to the seller an administrator has decided.
  const waiting = sum(
    refunds.all.filter(({ end, paid }) => !end && !paid),
    ({ shares }) => sumOf(shares.filter(({ isOut, member }) => isOut && member === seller)),
  )
  // When the first sale is paid out and then returned, his entries stand at -9,500. Until the
  // refund is paid for, the same 9,500 are waiting and he owes nothing here; afterwards the
  // advance must account for it.
  const owes = -sumOf(left.filter(({ member }) => member === seller)) - waiting
  const advanced = sum(refunds.all, ({ paid }) => paid?.advance ?? 0)
  if (owes > advanced) return `the seller owes ${owes}, of which ${advanced} were advanced`
  if (people.hasLeft(seller.id) && ledger.due(seller) > 0) return 'who has left is still to be paid'
}

test.each<[what: string, beginning: Beginning]>([
  ['a deposit', withDeposit],
  ['transfers for what is owed', withTransfers],
  ['an undecided return', withApplication],
])('with %s each refund reaches its buyer, each earning its seller, and no cent is lost or doubled', (_, beginning) => {
  walkAllRoads<Scene, Side>({
    begin: () => begin(beginning),
    moves,
    fault,
    // Describes a scene by positions and sums instead of ids, so that different roads to the same
    // state give the same text. Whatever decides about later moves has to be in it, or different
    // states would look alike.
    key(scene) {
      const { world, seller, sold, returned } = scene
      const { ledger, refunds, deposits, people } = world
      // What was paid out and what an earlier refund has settled tell nothing about what comes.
      const open = ledger.entries.filter(({ member, place }) => member === seller && place !== 'paid')
      // Forgiven entries share one name whatever they were for, and an entry of no known sale gets
      // -1.
      const nameOf = ({ itemId, isForgiven }: Entry) => (isForgiven ? 'forgiven' : sold.indexOf(itemId))
      const rows = groupsOf(open, entry => [nameOf(entry), entry.place].join())
      // Rows that add up to nothing are dropped, and rows, returns and refunds are sorted, so the
      // order in which they came makes no difference. The fault is part of the text, so a broken
      // state never looks like a sound one.
      return JSON.stringify([
        rows
          .filter(sumOf)
          .map(row => [nameOf(row[0]), row[0].place, sumOf(row)].join())
          .sort(),
        sold.length,
        scene.hasAdded,
        [...returned].sort(),
        refunds.all.map(({ applyId, end, paid }) => [sold.indexOf(applyId), !!end, !!paid]).sort(),
        deposits.balance(seller),
        world.withdrawals.all.filter(world.withdrawals.isUnsettled).map(({ amount }) => amount),
        transfersOf(scene).map(({ verifyStatus, amount }) => [verifyStatus, amount]),
        people.hasLeft(seller.id),
        world.afterSales.all.map(({ status }) => status),
        fault(scene),
      ])
    },
    goals: [
      { side: 'admin', helpers: [], isReached: ({ world }) => world.refunds.all.every(({ end }) => end) },
      { side: 'seller', helpers: ['admin'], isReached: ({ world, seller }) => world.ledger.due(seller) <= 0 },
    ],
  })
})

/**
 * Looks up the moves afresh for every name. A name that isn't open finds nothing and the call
 * throws, so "settles 13300" also checks that exactly this amount was withdrawn.
 */
const play = (scene: Scene, ...names: string[]) =>
  names.forEach(name =>
    moves(scene)
      .find(move => move.name === name)!
      .run(),
  )

test('a deposit pays back what was advanced for its seller, and his next earnings pay it no second time', () => {
  const scene = begin(withDeposit)
  const { world, seller } = scene
  // The 13,300 are 9,500 and 3,800 from the first two sales. They are gone when the first comes
  // back, so the platform advances the 9,500, and the deposit of 3,000 leaves 6,500 owed.
  play(scene, 'posts out', 'withdraws', 'settles 13300', 'returns 0', 'pays for 0', 'retries 0')
  expect(world.deposits.debt(seller)).toBe(9_500 - 3_000)
  // The added 5,000 go to the debt at once and leave 1,500. The last sale brings 6,650, of which
  // 5,150 stay open to him.
  play(scene, 'adds to his deposit', 'sells more', 'posts out')
  expect(world.deposits.balance(seller)).toBe(0)
  expect(sumOf(world.ledger.in('open', seller))).toBe(6_650 - (9_500 - 3_000 - 5_000))
})

test.each([
  ['has reached its buyer', ['pays for 0', 'retries 0'], []],
  ['still waits', [], ['retries 0']],
])('a transfer pays the debt from a refund that %s, though the next sale has paid it meanwhile', (_, before, after) => {
  const scene = begin(withTransfers)
  const { world, seller } = scene
  // The debt demanded, then the seller's open sum.
  const stands = () => [world.deposits.debt(seller), sumOf(world.ledger.in('open', seller))]
  // The transfer is only reported and the new sale not yet posted out, so neither has lowered the
  // debt of 9,500.
  play(scene, 'posts out', 'withdraws', 'settles 9500', 'returns 0', ...before, 'transfers what he owes', 'sells more')
  expect(stands()).toEqual([9_500, -9_500])
  // Posting out sets the 11,400 against the debt, which leaves him 1,900 while his transfer is
  // still undecided.
  play(scene, 'posts out')
  expect(stands()).toEqual([0, 11_400 - 9_500])
  // The debt is paid already when the transfer is found, so all 9,500 of it are his to withdraw.
  // They go neither into the deposit nor into his earnings.
  play(scene, 'withdraws', 'settles 1900', 'finds transfer 0', ...after)
  expect(stands()).toEqual([0, 9_500])
  expect(world.deposits.balance(seller)).toBe(0)
  expect(sumOf(world.ledger.earned(seller, 'business')), 'his own money is no sale').toBe(11_400)
  expect(world.refunds.all[0].end).toBe('SUCCESS')
})

test('what is held pays a debt as before, but after what can be withdrawn, and no longer than until it goes back', () => {
  // Plays the same start for each road: 9,500 are paid out and returned, then a sale of 11,400 is
  // posted out. Only obstacles that speak of a debt count for whether he can leave.
  const figures = (...road: string[]) => {
    const scene = begin(withApplication)
    const { ledger, deposits, departures } = scene.world
    play(scene, 'posts out', 'withdraws', 'settles 9500', 'returns 0', 'sells more', 'posts out', ...road)
    const canLeave = !departures.obstacles(scene.seller).some(told => told.includes('欠款'))
    return [
      deposits.debt(scene.seller),
      sumOf(ledger.in('open', scene.seller)),
      deposits.balance(scene.seller),
      canLeave,
    ]
  }
  const asked = ['asks for the last', 'adds to his deposit']
  expect(figures()).toEqual([0, 1_900, 0, true])
  // While the last sale is asked back, what it has left over, 1,900, can't be withdrawn. It still
  // pays the debt, so the added 5,000 stay whole.
  expect(figures(...asked)).toEqual([0, 0, 5_000, true])
  expect(figures(...asked, 'refuses the last')).toEqual([0, 1_900, 5_000, true])
  // With the last sale returned, nothing but the deposit stands against the 9,500: 4,500 are
  // demanded and he can't leave. A retry of the first refund in between changes none of this.
  expect(figures(...asked, 'returns 1')).toEqual([4_500, -9_500, 5_000, false])
  expect(figures(...asked, 'retries 0', 'returns 1')).toEqual([4_500, -9_500, 5_000, false])

  // What is on its way to him pays before it, too.
  const scene = begin({ ...withApplication, prices: [10_000, 4_000, 12_000] })
  // The withdrawal of 13,300 isn't settled yet, so the returned 9,500 come out of it and the 3,800
  // of the second sale are open again. The 11,400 asked back are left alone.
  play(scene, 'posts out', 'withdraws', 'sells more', 'posts out', 'asks for the last', 'returns 0')
  expect(sumOf(scene.world.ledger.in('open', scene.seller))).toBe(3_800)
})

test('what a transfer has paid back is free, though another return still holds what is left of a freight', () => {
  const scene = begin(withTransfers)
  const { ledger, deposits, afterSales } = scene.world
  const { seller, sold } = scene
  // Freight reaches the seller whole, so 10,500 are withdrawn below. It is booked after the sale
  // was finished, which is why the order is finished once more.
  ledger.earnFreight({ ...ledger.entries[0], itemId: 1 }, 1_000, shopOf(scene))
  ledger.finish(sold[0])
  play(scene, 'posts out', 'withdraws', 'settles 10500', 'returns 0')
  // Of the 1,000 freight 300 go back, and the undecided application for the same id holds the
  // rest.
  ledger.refund(1, 300)
  afterSales.all.push({ order: { id: 1 }, line: { id: 2 }, status: AfterSaleStatus.AFTERSALE_REVIEWING } as never)
  play(scene, 'transfers what he owes', 'finds transfer 0')
  expect([deposits.debt(seller), sumOf(ledger.in('open', seller))]).toEqual([0, 0])
})

test('a transfer pays each refund its own part, and a deposit the goods and their freight', () => {
  // Adds up each item by itself, since a surplus on one could hide a lack on the other in a single
  // total.
  const left = ({ world, seller }: Scene) =>
    groupsOf(world.ledger.in('open', seller), ({ itemId }) => itemId).map(sumOf)
  const scene = begin(withTransfers)
  // Both sales, 9,500 and 11,400, are paid out and returned before the transfer, so one transfer
  // has to be divided between two refunds.
  play(scene, 'sells more', 'posts out', 'withdraws', 'settles 20900', 'returns 0', 'returns 1')
  play(scene, 'transfers what he owes', 'finds transfer 0')
  expect(left(scene)).toEqual([0, 0])

  const other = begin({ ...withTransfers, deposited: 20_000 })
  const { ledger, refunds, bills } = other.world
  const [id] = other.sold
  ledger.earnFreight({ ...ledger.entries[0], itemId: 1 }, 1_000, shopOf(other))
  ledger.finish(id)
  play(other, 'posts out', 'withdraws', 'settles 10500')
  // Goods and freight go into one refund of 11,000 with the shares of both items. Everything has
  // been paid out by then, so the refund has a bill for the admin to pay, and the deposit of
  // 20,000 covers the seller's 10,500.
  const shares = [id, 1].flatMap(item => ledger.refund(item))
  const sale = { applyId: id, billOrderId: id, memberId: other.buyer.id, seller: shopOf(other) }
  bills.pay(refunds.file({ ...sale, amount: 11_000, shares }).bill!.billOrderId, other.admin)
  expect(left(other)).toEqual([0, 0])
})
