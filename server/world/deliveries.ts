/** Service orders by which a shop has the goods of one of its orders taken to their buyer. */
import { ServiceOrderStatus as Status } from '../../src/types/serviceOrders'
import { Refused } from '../refused'
import type { Order } from './orderSteps'
import type { Member } from './people'
import { isUnpaid, linesToBring } from './serviceOrderRecords'
import type { OrderRegister } from './serviceOrderRegister'
import { isOver } from './serviceOrderSteps'

/** What a shop has delivered: the chosen goods, else those that are still with it, else all of them once more. */
export function deliveryOf(seller: Member, order: Order | undefined, chosen: number[]) {
  if (order?.shop.memberId !== seller.id) return undefined
  const due = order.lines.filter(({ refunded }) => !refunded)
  const waiting = due.filter(({ parcel }) => !parcel)
  const lines = chosen.length ? due.filter(({ id }) => chosen.includes(id)) : waiting.length ? waiting : due
  if (!lines.length) throw new Refused('所选商品已退款或不在该订单中，请重新选择')
  return { order, lineIds: lines.map(({ id }) => id) }
}

export function createDeliveries({ all }: OrderRegister) {
  const deliveriesOf = (order: Order) => all().filter(need => need.delivery?.order === order && !isOver(need))

  return {
    /** Those that are not over. */
    deliveriesOf,
    /** Whether a workman has agreed to bring the goods to where they go now. */
    isDelivered: (order: Order) => deliveriesOf(order).some(need => need.workman && !isUnpaid(need)),
    /** The delivery that takes these goods along. */
    carrierOf(order: Order, lineIds: number[], orderId: number) {
      const need = deliveriesOf(order).find(need => need.orderId === orderId)
      if (!need) throw new Refused('请先派单')
      if (isUnpaid(need) || need.status === Status.SERVICE_WAIT_OFFER) throw new Refused('派单还没有付款，付款后再发货')
      const carried = linesToBring(need).map(({ id }) => id)
      if (!lineIds.every(id => carried.includes(id))) throw new Refused('派单不包含所选的商品，请重新派单')
      return need
    },
  }
}
