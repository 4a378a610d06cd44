/** Service orders by which a shop has the goods of one of its orders taken to their buyer. */
import { ServiceOrderStatus as Status } from '../../src/types/serviceOrders'
import { Refused } from '../refused'
import type { Order } from './orderSteps'
import type { Member } from './people'
import { isOnlyChosen } from './serviceEndings'
import { linesToBring, type Need } from './serviceOrderRecords'
import type { OrderRegister } from './serviceOrderRegister'
import { isOver } from './serviceOrderSteps'

/** Nobody has been paid to come yet. */
const isUnpaid = ({ fees, status }: Need) =>
  !fees.length && [Status.SERVICE_WAIT_OFFER, Status.SERVICE_WAIT_PAY].includes(status)

/** What a shop has delivered: the chosen goods, or all that are still with it. */
export function deliveryOf(seller: Member, order: Order | undefined, chosen: number[]) {
  if (order?.shop.memberId !== seller.id) return undefined
  const waiting = order.lines.filter(({ parcel, refunded }) => !parcel && !refunded).map(({ id }) => id)
  const lineIds = chosen.length ? waiting.filter(id => chosen.includes(id)) : waiting
  if (!lineIds.length) throw new Refused('没有待发货的商品')
  return { order, lineIds }
}

export function createDeliveries({ all }: OrderRegister) {
  const deliveriesOf = (order: Order) =>
    all().filter(({ delivery, status }) => delivery?.order === order && status !== Status.SERVICE_CANCELLED)

  return {
    deliveriesOf,
    /** Whether a workman has agreed to bring the goods to where they go now. */
    isDelivered: (order: Order) => deliveriesOf(order).some(need => need.workman && !isOnlyChosen(need)),
    /** The delivery that takes these goods along. */
    carrierOf(order: Order, lineIds: number[], orderId: number) {
      const need = deliveriesOf(order).find(need => need.orderId === orderId && !isOver(need))
      if (!need) throw new Refused('请先派单')
      if (isUnpaid(need)) throw new Refused('派单还没有付款，付款后再发货')
      const carried = linesToBring(need.delivery!, orderId).map(({ id }) => id)
      if (!lineIds.every(id => carried.includes(id))) throw new Refused('派单不包含所选的商品，请重新派单')
      return need
    },
  }
}
