/**
 * What becomes of service orders whose customer or workman goes, or whose goods go elsewhere: nobody pays for whom nobody
 * comes, and what is paid stays.
 */
import { ServiceOrderStatus as Status } from '../../src/types/serviceOrders'
import type { Bills } from './bills'
import type { RoleName } from '../../src/types/user'
import type { Order } from './orderSteps'
import type { Member } from './people'
import type { Need, OrderRegister } from './serviceOrderRegister'
import { isOver } from './serviceOrderSteps'
import type { WorkmanRecord } from './workmen'

/** Whether this is the workman who goes. */
type IsMeant = (workman: WorkmanRecord) => boolean

const isPaid = ({ fees }: Need) => fees.some(({ refundTime }) => !refundTime)
/** The customer has chosen somebody, and neither has paid nor seen him yet. */
const isOnlyChosen = (need: Need) =>
  need.status === Status.SERVICE_WAIT_PAY && !isPaid(need) && need.startTime === undefined
/** A workman has offered or was named or booked, and nobody has the order yet. */
const isOpenWith = (need: Need, isMeant: IsMeant) =>
  (!need.workman || isOnlyChosen(need)) && [...need.named, ...need.offers].some(({ workman }) => isMeant(workman))

export function createReleases({ all, reopen, end }: OrderRegister, bills: Bills) {
  const running = () => all().filter(need => !isOver(need))

  /** Takes back what a workman has offered, and what he was named for. */
  function withdraw(need: Need, isMeant: IsMeant, reason: string) {
    if (need.workman && isMeant(need.workman)) {
      if (need.bill) bills.cancel(need.bill.billOrderId, need.member)
      else reopen(need)
    }
    need.offers = need.offers.filter(({ workman }) => !isMeant(workman))
    const named = need.named.find(({ workman }) => isMeant(workman))
    if (named) Object.assign(named, { accepted: 0, remarks: reason })
    if (named && need.named.every(({ accepted }) => accepted === 0)) end(need, reason)
  }

  /** The orders by which a shop has the goods of one of its mall orders delivered. */
  const deliveriesOf = ({ sn, shop }: Pick<Order, 'sn' | 'shop'>) =>
    all().filter(
      ({ member, status, goods }) =>
        member.id === shop.memberId &&
        status !== Status.SERVICE_CANCELLED &&
        goods.some(({ relOrderId }) => relOrderId === sn),
    )

  return {
    deliveriesOf,
    /** Whether a workman delivers the goods of a mall order to where it goes now. */
    isDelivered: (order: Order) => deliveriesOf(order).some(need => need.workman && !isOnlyChosen(need)),
    /** Ends the deliveries to an address that holds no longer. */
    releaseDeliveries(order: Order) {
      for (const need of deliveriesOf(order)) end(need, '收货地址已修改')
    },
    /** The orders that a member has to see through, or that others do for him. */
    binding: (member: Member) =>
      running().filter(need =>
        need.member === member ? isPaid(need) : need.workman?.member === member && !isOnlyChosen(need),
      ),
    /** Ends what a workman could still be paid for, in one of his roles or in all. */
    releaseWorkman(member: Member, reason: string, role?: RoleName) {
      const isMeant: IsMeant = workman => workman.member === member && (!role || workman.role === role)
      for (const need of running()) if (isOpenWith(need, isMeant)) withdraw(need, isMeant, reason)
    },
    /** Ends what a customer has published, chosen or ordered. */
    releaseCustomer(customer: Member, reason: string) {
      for (const need of running()) if (need.member === customer) end(need, reason)
    },
  }
}
