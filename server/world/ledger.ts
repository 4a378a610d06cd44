/**
 * Who earned what on which sale, and where that money is. Every figure of earnings is a sum over these entries: their
 * amounts never change, and each stands in one place.
 */
import type { BillType } from '../../src/types/bills'
import type { KeyValue } from '../../src/types/options'
import type { RoleName } from '../../src/types/user'
import { now } from '../clock'
import { checkRead } from '../refused'
import { groupsOf, sum } from '../sums'
import { isUndecided } from './afterSales'
import type { Member } from './people'
import { idInRole, promoterOf, type Owned } from './roles'
import type { World } from './parts'

/** In per cent: what the platform keeps of a sale. */
const platformRate = 5

/**
 * The order runs; it is done and waits for an administrator; the member can withdraw the money, has applied for it,
 * has got it.
 */
export type Place = 'running' | 'waiting' | 'open' | 'applied' | 'paid'

/** What was paid for: a line of goods, the freight of an order, a fee for a service. */
interface Sale {
  /** The id of the line or fee; freight has that of its order. */
  itemId: number
  orderId: number
  billOrderId: number
  type: Extract<BillType, 'D' | 'S'>
  name: string
  pic: string
  attributes?: KeyValue[]
  buyerId: number
}
interface Promotion {
  promoterId?: number
  commission: number
}

export interface Entry extends Sale {
  readonly member: Member
  readonly role: RoleName
  /** The member's id in that role. */
  readonly adminId: number
  /** Who sold; the others have a part in his sale. */
  readonly seller: Owned
  /** The seller's id in the role in which he sold. */
  readonly payerId: number
  /** In cents; a refund of what was posted out is below 0. */
  readonly amount: number
  readonly time: Date
  /** It clears a debt from a refund, and is no new sale. */
  readonly isForgiven?: boolean
  place: Place
}
/** What a buyer has paid for one item and not got back, as of when he paid. */
export type Trade = Readonly<Sale> & Pick<Entry, 'seller' | 'amount' | 'time'>

/** What somebody had earned on a sale that was refunded. */
export interface Share extends Readonly<Entry> {
  /** The money was his to withdraw already, so that he owes it now. */
  isOut: boolean
}

export const sumOf = (entries: Pick<Entry, 'amount'>[]) => sum(entries, ({ amount }) => amount)

export function createLedger(world: World) {
  const { people } = world
  /** Newest first. */
  const entries: Entry[] = []

  /** Who sold, as all shares of a sale know him. */
  const soldBy = ({ memberId, role }: Owned) => ({
    seller: { memberId, role },
    payerId: idInRole(people.byId(memberId), role),
  })
  type Sold = Sale & ReturnType<typeof soldBy>
  function add(sale: Sold, member: Member | undefined, role: RoleName, amount: number) {
    if (member && amount > 0)
      entries.unshift({
        ...sale,
        member,
        role,
        adminId: idInRole(member, role),
        amount,
        time: now(),
        place: 'running',
      })
  }

  /** The items that their buyers may yet give back; with any goods of an order some of its freight may go back too. */
  function undecidedItems() {
    const goods = world.afterSales.all.filter(isUndecided)
    return new Set([
      ...goods.flatMap(({ order, line }) => [order.id, line.id]),
      // What has gone back is no money any more that could, but a debt that stands.
      ...world.serviceOrders
        .held()
        .flatMap(({ fees }) => fees.filter(({ refundTime }) => !refundTime).map(({ id }) => id)),
    ])
  }
  /**
   * Nobody gets the money for these items before that is decided. What has cleared a debt is none of it, nor is what
   * somebody owes for a freight, unless it comes out of the rest.
   */
  function held() {
    const items = undecidedItems()
    const asked = entries.filter(
      ({ itemId, place, isForgiven }) => items.has(itemId) && !isForgiven && (place === 'waiting' || place === 'open'),
    )
    return new Set(
      groupsOf(asked, ({ itemId }) => itemId)
        .filter(shares => sumOf(shares) > 0)
        .flat(),
    )
  }
  const at = (place: Place, member?: Member) =>
    entries.filter(entry => entry.place === place && (!member || entry.member === member))
  function unheld(place: Place, member?: Member) {
    const isHeld = held()
    return at(place, member).filter(entry => !isHeld.has(entry))
  }
  /** What members can withdraw, or owe: a debt takes that first, and only then what is held, since it may yet go back. */
  const open = (member?: Member) =>
    groupsOf(unheld('open', member), entry => entry.member).flatMap(free => {
      if (sumOf(free) >= 0) return free
      const all = at('open', free[0].member)
      return sumOf(all) < 0 ? all : []
    })

  return {
    entries,
    of: (member: Member) => entries.filter(entry => entry.member === member),
    /** What sales have brought somebody in a role, and refunds taken back: what he has paid for a debt is none of it. */
    earned: (member: Member, role: RoleName) =>
      entries.filter(entry => entry.member === member && entry.role === role && !entry.isForgiven),
    /** What is still to be paid out to a member, less what he owes. */
    due: (member: Member) => sumOf(entries.filter(entry => entry.member === member && entry.place !== 'paid')),
    /** What refunds cost a member beyond all that is posted out to him; what isn't yet pays none of it. */
    owed: (member: Member) => Math.max(0, -sumOf(at('open', member))),
    /** What he has been paid for sales whose buyers have got it back, newest first: each with what he owes for it. */
    debts: (member: Member) =>
      groupsOf(at('open', member), ({ itemId, role }) => `${itemId} ${role}`).flatMap(shares => {
        const amount = -sumOf(shares)
        return amount > 0 ? { ...shares.find(entry => entry.amount < 0)!, amount } : []
      }),
    /** Refunds cost him more than he could withdraw without them. */
    isShort: (member: Member) => sumOf(unheld('open', member)) < 0,
    /** What can go on from there. */
    in: (place: Place, member?: Member) => (place === 'open' ? open(member) : unheld(place, member)),
    held,
    /** All shares of each item together: the one source of what has been sold. */
    trade: (): Trade[] =>
      groupsOf(
        entries.filter(({ isForgiven }) => !isForgiven),
        ({ itemId }) => itemId,
      )
        .map(shares => ({ ...shares.at(-1)!, amount: sumOf(shares) }))
        .filter(({ amount }) => amount > 0),

    /** Shares out what was paid: the platform's part and a promoter's commission go off what the seller gets. */
    earn(item: Sale, amount: number, seller: Owned, { promoterId, commission }: Promotion = { commission: 0 }) {
      const sale = { ...item, ...soldBy(seller) }
      const promoter = promoterOf(people, promoterId)
      const ofPlatform = Math.round((amount * platformRate) / 100)
      const ofPromoter = promoter ? Math.min(commission, amount - ofPlatform) : 0
      add(sale, people.platform(), 'admin', ofPlatform)
      add(sale, promoter, 'seller', ofPromoter)
      add(sale, people.byId(seller.memberId), seller.role, amount - ofPlatform - ofPromoter)
    },
    /** Freight belongs to who sends the goods. */
    earnFreight: (sale: Sale, amount: number, seller: Owned) =>
      add({ ...sale, ...soldBy(seller) }, people.byId(seller.memberId), seller.role, amount),

    /** The order is done: an administrator can post its money out. */
    finish(orderId: number) {
      for (const entry of entries) if (entry.orderId === orderId && entry.place === 'running') entry.place = 'waiting'
    },
    /**
     * The buyer gets his money back, of freight maybe a part: who could withdraw his share already owes it now. Answers
     * whose money it was.
     */
    refund(itemId: number, most = Infinity) {
      return entries
        .filter(entry => entry.itemId === itemId && entry.amount > 0 && !entry.isForgiven)
        .map((entry): Share => {
          const isOut = entry.place !== 'running' && entry.place !== 'waiting'
          const amount = Math.min(entry.amount, most)
          const rest = entry.amount - amount
          if (isOut) entries.unshift({ ...entry, amount: -amount, time: now(), place: 'open' })
          else entries.splice(entries.indexOf(entry), 1, ...(rest ? [{ ...entry, amount: rest }] : []))
          return { ...entry, amount, isOut }
        })
    },
    /** So much of what is owed for refunds has been paid otherwise: each gets what is owed for it, as far as it goes. */
    forgive(owed: Entry[], amount: number) {
      let left = amount
      for (const debt of owed) {
        const part = Math.min(left, debt.amount)
        const name = `保证金抵扣：${debt.name}`
        if (part) entries.unshift({ ...debt, name, amount: part, time: now(), place: 'open', isForgiven: true })
        left -= part
      }
    },
    /** Lets a member withdraw what has waited, if it comes to `read`: all of it, or these items, or those of one role. */
    postOut(member: Member, itemIds: number[], adminId = 0, read?: number) {
      const meant = unheld('waiting', member).filter(
        entry => (!itemIds.length || itemIds.includes(entry.itemId)) && (!adminId || entry.adminId === adminId),
      )
      checkRead(read, sumOf(meant), '待出账的收益已有变化，请刷新后查看')
      for (const entry of meant) entry.place = 'open'
      return meant.length
    },
  }
}
export type Ledger = ReturnType<typeof createLedger>
