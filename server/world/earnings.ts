/** What members earn on paid orders, worked out from the orders themselves, and what they have withdrawn of it. */
import type { ProfitApply } from '../../src/types/finance'
import { SignStatus } from '../../src/types/onboarding'
import { VerifyStatus } from '../../src/types/options'
import { MallOrderStatus } from '../../src/types/orders'
import { ServiceOrderStatus } from '../../src/types/serviceOrders'
import type { RoleName } from '../../src/types/user'
import { Refused, found } from '../refused'
import type { Ids } from '../ids'
import type { Orders } from './orders'
import type { Member, People } from './people'
import type { AccountData, Qualifications } from './qualifications'
import { idInRole } from './roles'
import type { ServiceOrders } from './serviceOrders'

/** Both in per cent: what the platform keeps of a sale, and what a withdrawal costs. */
const platformRate = 5
/**
 * Charged on the whole amount withdrawn, not on each sale, whereas the platform's part has already
 * gone off when a booking is made.
 */
export const feeRate = 6

/**
 * One member's share of one payment. Bookings are not stored but derived from the orders on each
 * call, so only the key is stable enough to remember what was withdrawn. Seller, promoter and
 * platform share the key of the same payment, so a key says nothing without its member.
 */
export interface Booking {
  /** "D" or "S" with the id of the order line or of the service fee. */
  key: string
  member: Member
  role: RoleName
  adminId: number
  /** In cents. */
  amount: number
  time: Date
  name: string
  pic: string
  buyer: Member
  billOrderId: number
  /** The order is done, so that the money can be withdrawn. */
  settled: boolean
}

/**
 * A request to pay out whole bookings; a booking is never withdrawn in part.
 */
export interface Withdrawal extends Pick<ProfitApply, 'bankInfo' | 'payStatus' | 'verifyStatus'> {
  id: number
  member: Member
  /** In cents. */
  amount: number
  /**
   * In cents, what is paid out once the fee is off the amount.
   */
  settlement: number
  /**
   * The bookings it covers. They stay taken until the request fails its audit.
   */
  keys: Set<string>
  time: Date
}

/** What each role account gets of these bookings together. */
export function perAccount(bookings: Booking[]) {
  // Grouped by role account, not by member, so someone who both sells and promotes gets two
  // entries. Shares of 8500 and 500 for one adminId give a single entry of 9000.
  const accounts = new Map<number, Pick<Booking, 'member' | 'role' | 'adminId' | 'amount'>>()
  for (const { member, role, adminId, amount } of bookings) {
    const account = accounts.get(adminId)
    // Adds to the object made for the map below, so the bookings passed in keep their amounts.
    if (account) account.amount += amount
    else accounts.set(adminId, { member, role, adminId, amount })
  }
  return [...accounts.values()]
}

export function createEarnings(
  ids: Ids,
  people: People,
  orders: Orders,
  serviceOrders: ServiceOrders,
  qualifications: Qualifications,
) {
  // Newest first: the samples are sorted at the end and withdraw() puts new ones in front.
  const withdrawals: Withdrawal[] = []
  // Looked up once at creation, so the administrator has to be among the members by then.
  const platform = found(
    people.members.find(({ roles }) => roles.includes('admin')),
    '管理员',
  )

  /** Everybody's share of one payment: the platform's part and a promoter's commission go off what the seller gets. */
  function split(
    payment: Omit<Booking, 'member' | 'role' | 'adminId'>,
    seller: Member | undefined,
    role: RoleName,
    commission = 0,
    promoterId?: number,
  ): Booking[] {
    // Without a promoter, or with an id that nobody has, the commission stays with the seller.
    const promoter = promoterId ? people.byRoleId(promoterId) : undefined
    const ofPlatform = Math.round((payment.amount * platformRate) / 100)
    // Capped at what the platform leaves, so that the seller's share cannot fall below zero. For
    // 10000 cents with a commission of 1000 the platform gets 500, the promoter 1000 and the
    // seller 8500; the seller takes the remainder, so rounding loses no cent.
    const ofPromoter = promoter ? Math.min(commission, payment.amount - ofPlatform) : 0
    const shares: [Member | undefined, RoleName, number][] = [
      [seller, role, payment.amount - ofPlatform - ofPromoter],
      [promoter, 'seller', ofPromoter],
      [platform, 'admin', ofPlatform],
    ]
    // Shares of nothing and shares without a member are dropped, not handed to somebody else.
    return shares.flatMap(([member, role, amount]) =>
      member && amount > 0 ? { ...payment, member, role, adminId: idInRole(member, role), amount } : [],
    )
  }

  function fromGoods(): Booking[] {
    return orders.all
      .filter(({ bill }) => bill.status === 'paid')
      .flatMap(order =>
        order.lines
          .filter(({ refunded }) => !refunded)
          .flatMap((line, index) => {
            // The index counts only lines that were not refunded, so the freight is booked once,
            // with the first of them. With lines of 3000 and 2000 and a freight of 800, the
            // payments are 3800 and 2000; if the first is refunded, the second carries 2800.
            const payment = {
              key: `D${line.id}`,
              amount: line.pay + (index ? 0 : order.freight),
              time: order.bill.payTime!,
              name: line.goods.name,
              pic: line.sku.pic,
              buyer: found(people.byId(order.memberId), '用户'),
              billOrderId: order.bill.billOrderId,
              settled: order.status === MallOrderStatus.ORDER_DONE,
            }
            return split(payment, people.byId(order.shop.memberId), 'business', line.commission, line.promoterId)
          }),
      )
  }

  const fromServices = () =>
    serviceOrders.all().flatMap(need =>
      need.fees
        .filter(({ refundTime }) => !refundTime)
        .flatMap(fee => {
          // Each fee that was not refunded is a payment of its own, but all of them become
          // withdrawable together when the service is finished.
          const payment = {
            key: `S${fee.id}`,
            amount: fee.amount,
            time: fee.time,
            name: need.title,
            pic: need.goods[0]?.goodsPic ?? '',
            buyer: need.member,
            billOrderId: need.bill?.billOrderId ?? 0,
            settled: need.status === ServiceOrderStatus.SERVICE_FINISHED,
          }
          // While no workman is chosen only the platform's share is booked.
          return split(payment, need.workman?.member, 'workman')
        }),
    )

  // Worked out afresh on each call, so a refund or a finished order shows at once. Newest first,
  // which the samples below rely on.
  const bookings = () => [...fromGoods(), ...fromServices()].sort((one, other) => +other.time - +one.time)
  const of = (member: Member) => bookings().filter(booking => booking.member === member)
  // Requests still in audit count as well, which keeps the same money from being asked for twice.
  // A failed one releases its keys, and its bookings become open again.
  const withdrawn = (member: Member) =>
    new Set(
      withdrawals
        .filter(one => one.member === member && one.verifyStatus !== VerifyStatus.VERIFY_FAILED)
        .flatMap(({ keys }) => [...keys]),
    )
  /** What can be withdrawn now. */
  const open = (member: Member) => {
    const gone = withdrawn(member)
    return of(member).filter(({ key, settled }) => settled && !gone.has(key))
  }

  function withdraw(member: Member, bankId: number | undefined) {
    // The account must belong to the member and have passed its audit. A missing bankId becomes
    // NaN, which equals no id.
    const account = qualifications.accounts.records.find(
      ({ id, memberId, verifyStatus }) =>
        id === Number(bankId) && memberId === member.id && verifyStatus === VerifyStatus.VERIFY_PASSED,
    )
    // Collects everything that is lacking, not just the first thing, and the refusal carries the
    // whole list.
    const missing = [
      !member.realIdentify && 'REAL',
      !account && 'BANK',
      member.signStatus !== SignStatus.SIGN_DONE && 'LABOR',
    ].flatMap(key => (key ? { key } : []))
    // A missing account is already in the list; testing it again tells TypeScript that it exists
    // from here on.
    if (!account || missing.length) throw new Refused('请先完善提现资料', 500, missing)
    // Takes all that is open at once; the member cannot choose an amount.
    const items = open(member)
    if (!items.length) throw new Refused('暂无可提现收益')
    withdrawals.unshift(withdrawal(member, items, account))
  }

  // Builds the request without checking or storing it, so that withdraw() and the samples can
  // share it. For 1010 cents the fee of 60.6 is rounded to 61, and 949 are paid out.
  function withdrawal(member: Member, items: Booking[], account: AccountData, time = new Date()): Withdrawal {
    const amount = items.reduce((sum, booking) => sum + booking.amount, 0)
    const { bankOwner, bankName, bankNo, type } = account
    return {
      id: ids.next(),
      member,
      amount,
      settlement: amount - Math.round((amount * feeRate) / 100),
      keys: new Set(items.map(({ key }) => key)),
      time,
      verifyStatus: VerifyStatus.VERIFY_PENDING,
      payStatus: 2,
      bankInfo: { bankOwner, bankName, bankNo, bankTypeCh: type === 1 ? '对公账户' : '对私账户' },
    }
  }

  // The sample accounts have withdrawn what they earned earlier, day by day; one transfer was refused.
  const earlier = bookings().filter(({ settled, member }) => settled && member.passwordHash)
  // Runs once at creation, so orders, service orders and bank accounts have to be filled in
  // before.
  for (const member of new Set(earlier.map(booking => booking.member))) {
    const account = qualifications.accountOf(member.id)
    if (!account) continue
    // The six newest settled bookings stay open, so there is something left to withdraw; a member
    // with six or fewer gets no sample.
    const items = earlier.filter(booking => booking.member === member).slice(6)
    for (const [index, item] of items.entries()) {
      // The fourth one is refused, so its booking can be withdrawn again.
      const done = { payStatus: 1, verifyStatus: index === 3 ? VerifyStatus.VERIFY_FAILED : VerifyStatus.VERIFY_PASSED }
      // The newest keeps the pending state that withdrawal() gave it.
      const waiting = index === 0 ? {} : done
      // Dated one day after the booking, but not in the future. The status is spread last because
      // it has to replace the pending one.
      withdrawals.push({
        ...withdrawal(member, [item], account, new Date(Math.min(Date.now(), +item.time + 86400000))),
        ...waiting,
      })
    }
  }
  // They were added member by member, so the common order has to be restored.
  withdrawals.sort((one, other) => +other.time - +one.time)

  return { withdrawals, bookings, of, open, withdraw }
}
export type Earnings = ReturnType<typeof createEarnings>
