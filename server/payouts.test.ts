/** Money between a seller, his buyers and the platform, in whatever order things happen. */
import { expect, test } from 'vitest'
import { VerifyStatus } from '../src/types/options'
import { Refused } from './refused'
import { walkAllRoads, type Move } from './roads'
import { groupsOf, sum } from './sums'
import { createWorld } from './world'
import { sumOf, type Entry } from './world/ledger'
import type { Owned } from './world/roles'

type Side = 'seller' | 'buyer' | 'admin'

/** What is paid for each sale, in cents, the last one later, and what the seller has in his deposit, and adds to it. */
const prices = [10_000, 4_000, 7_000]
const deposited = 3_000
const added = 5_000

function begin() {
  const world = createWorld()
  const { people, deposits, qualifications } = world
  const admin = people.addMember('13800000009', '平台', ['admin'])
  const seller = people.addMember('13800000006', '店主', ['business'])
  const buyer = people.addMember('13800000001', '买家')
  const passed = { memberId: seller.id, verifyStatus: VerifyStatus.VERIFY_PASSED, role: 'business', bankNo: '62' }
  qualifications.accounts.records.push({ ...passed, id: world.ids.next() } as never)
  qualifications.identities.records.push({ ...passed, id: world.ids.next() } as never)
  deposits.movements.push({ ...passed, amount: deposited } as never)
  const scene = { world, admin, seller, buyer, sold: [] as number[], hasAdded: false, returned: new Set<number>() }
  for (const _ of prices.slice(1)) sell(scene)
  return scene
}
type Scene = ReturnType<typeof begin>

const shopOf = ({ seller }: Scene): Owned => ({ memberId: seller.id, role: 'business' })

function sell(scene: Scene) {
  const { world, buyer, sold } = scene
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
function giveBack(scene: Scene, index: number) {
  const { world, buyer, sold, returned } = scene
  const id = sold[index]
  returned.add(index)
  const shares = world.ledger.refund(id)
  const amount = prices[index]
  world.refunds.file({ applyId: id, billOrderId: id, memberId: buyer.id, amount, shares, seller: shopOf(scene) })
}

function moves(scene: Scene): Move<Side>[] {
  const { world, admin, seller, sold, returned } = scene
  const { ledger, withdrawals, refunds, bills, departures, people, qualifications } = world
  const isHere = !people.hasLeft(seller.id)
  const move = (by: Side, name: string, isOpen: unknown, run: () => unknown) =>
    isOpen ? [{ by, name, run: () => void run() }] : []
  return [
    ...move('seller', 'sells more', isHere && sold.length < prices.length, () => sell(scene)),
    ...move('seller', 'withdraws', isHere && sumOf(ledger.in('open', seller)) > 0, () =>
      withdrawals.apply(seller, qualifications.accountOf(seller.id)!.id),
    ),
    ...move('seller', 'adds to his deposit', isHere && !scene.hasAdded, () => {
      scene.hasAdded = true
      const fee = { adminId: seller.roleIds.businessId!, depositType: 1, deposit: added / 100, comment: '' }
      bills.pay(world.deposits.charge(fee).billOrderId, seller)
    }),
    ...move('seller', 'leaves', isHere, () => {
      if (departures.obstacles(seller).length) throw new Refused('')
      departures.leave(seller)
    }),
    ...sold.flatMap((_, index) =>
      move('buyer', `returns ${index}`, !returned.has(index), () => giveBack(scene, index)),
    ),
    ...move('admin', 'posts out', ledger.in('waiting', seller).length, () => ledger.postOut(seller, [])),
    ...withdrawals.all.flatMap(one =>
      move('admin', `settles ${one.amount}`, withdrawals.isUnsettled(one), () => {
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
const paidOut = ({ world: { withdrawals } }: Scene) => withdrawals.all.filter(({ payStatus }) => payStatus === 1)

function fault(scene: Scene) {
  const { world, seller, sold } = scene
  const { ledger, refunds, deposits, people } = world
  const gone = new Set(paidOut(scene).flatMap(({ entries }) => entries))
  const left = ledger.entries.filter(entry => !gone.has(entry))
  const due = sumOf(refunds.all.filter(({ end }) => !end))
  const holds = deposits.balance(seller)
  const cash =
    sum(prices.slice(0, sold.length)) +
    deposited +
    (scene.hasAdded ? added : 0) -
    sumOf(paidOut(scene)) -
    sumOf(refunds.all.filter(({ end }) => end))
  if (cash !== sumOf(left) + due + holds) return `${cash} are there, ${sumOf(left) + due + holds} belong to somebody`
  if (
    refunds.all.some(({ bill }) => bill?.status === 'wait') &&
    world.withdrawals.all.some(world.withdrawals.isUnsettled)
  )
    return 'a buyer waits for money that is about to be paid out'
  if (holds < 0) return 'the deposit holds less than nothing'
  // Whatever the platform has lost to the seller an administrator has decided.
  const waiting = sum(
    refunds.all.filter(({ end, paid }) => !end && !paid),
    ({ shares }) => sumOf(shares.filter(({ isOut, member }) => isOut && member === seller)),
  )
  const owes = -sumOf(left.filter(({ member }) => member === seller)) - waiting
  const advanced = sum(refunds.all, ({ paid }) => paid?.advance ?? 0)
  if (owes > advanced) return `the seller owes ${owes}, of which ${advanced} were advanced`
  if (people.hasLeft(seller.id) && ledger.due(seller) > 0) return 'who has left is still to be paid'
}

test('each refund reaches its buyer by an administrator alone, each earning its seller, and no cent is lost or doubled', () => {
  walkAllRoads<Scene, Side>({
    begin,
    moves,
    fault,
    key(scene) {
      const { world, seller, sold, returned } = scene
      const { ledger, refunds, deposits, people } = world
      // What was paid out and what an earlier refund has settled tell nothing about what comes.
      const open = ledger.entries.filter(({ member, place }) => member === seller && place !== 'paid')
      const nameOf = ({ itemId, isForgiven }: Entry) => (isForgiven ? 'forgiven' : sold.indexOf(itemId))
      const rows = groupsOf(open, entry => [nameOf(entry), entry.place].join())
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
        people.hasLeft(seller.id),
        fault(scene),
      ])
    },
    goals: [
      { side: 'admin', helpers: [], isReached: ({ world }) => world.refunds.all.every(({ end }) => end) },
      { side: 'seller', helpers: ['admin'], isReached: ({ world, seller }) => world.ledger.due(seller) <= 0 },
    ],
  })
})

test('a deposit pays back what was advanced for its seller, and his next earnings pay it no second time', () => {
  const scene = begin()
  const play = (...names: string[]) =>
    names.forEach(name =>
      moves(scene)
        .find(move => move.name === name)!
        .run(),
    )
  const { world, seller } = scene
  play('posts out', 'withdraws', 'settles 13300', 'returns 0', 'pays for 0', 'retries 0')
  expect(world.deposits.debt(seller)).toBe(9_500 - deposited)
  play('adds to his deposit', 'sells more', 'posts out')
  expect(world.deposits.balance(seller)).toBe(0)
  expect(sumOf(world.ledger.in('open', seller))).toBe(6_650 - (9_500 - deposited - added))
})
