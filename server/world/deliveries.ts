/**
 * Service orders by which a shop has the goods of one of its orders taken to their buyer. From the moment a workman has
 * taken one, its goods go by him and nobody else; they have left once he has fetched them.
 */
import { ShipWay } from '../../src/types/orders'
import { ServiceOrderStatus as Status } from '../../src/types/serviceOrders'
import { Refused } from '../refused'
import { isSendable, type Order } from './orderSteps'
import type { World } from './parts'
import type { Member } from './people'
import type { OrderPayments } from './serviceOrderPayments'
import { isAgreed, isUnpaid, linesToBring, type Need } from './serviceOrderRecords'
import type { OrderRegister } from './serviceOrderRegister'
import { isOver } from './serviceOrderSteps'

export function createDeliveries({ all }: OrderRegister, { reopen }: OrderPayments, world: World) {
  const { notices } = world
  const deliveriesOf = (order: Order) => all().filter(need => need.delivery?.order === order && !isOver(need))
  const deliveryWith = (order: Order, lineId: number) =>
    deliveriesOf(order).find(need => linesToBring(need).some(({ id }) => id === lineId))

  return {
    /** Those that are not over. */
    deliveriesOf,
    /** What a shop has delivered: the chosen goods, else those that are still with it, else all of them once more. */
    deliveryOf(seller: Member, order: Order | undefined, chosen: number[]) {
      if (order?.shop.memberId !== seller.id) return undefined
      const due = order.lines.filter(({ refunded }) => !refunded)
      const free = due.filter(({ id }) => !deliveryWith(order, id))
      const waiting = free.filter(({ parcel }) => !parcel)
      const lines = chosen.length ? due.filter(({ id }) => chosen.includes(id)) : waiting.length ? waiting : free
      if (lines.some(line => !free.includes(line)) || (due.length && !free.length))
        throw new Refused('所选商品已派单，不能重复派单')
      if (!lines.length) throw new Refused('所选商品已退款或不在该订单中，请重新选择')
      return { order, lineIds: lines.map(({ id }) => id) }
    },
    /** Whether a workman has agreed to bring the goods to where they go now. */
    isDelivered: (order: Order) => deliveriesOf(order).some(isAgreed),
    /** Whether something was sent with a workman who has not been there for it yet. */
    isToFetch: (order: Order) =>
      deliveriesOf(order).some(
        ({ orderId, startTime }) =>
          !startTime && order.parcels.some(({ dispatchOrderId }) => dispatchOrderId === orderId),
      ),
    /** Why goods can't be sent by another way than the delivery that is named; what he has fetched can be replaced. */
    sendingRefusal(order: Order, lineIds: number[], orderId?: number) {
      const isHis = (need?: Need) => need && isAgreed(need) && !need.startTime && need.orderId !== orderId
      return lineIds.some(id => isHis(deliveryWith(order, id))) ? '配送师傅已接单，商品只能由他配送' : undefined
    },
    /** The delivery that takes these goods along. */
    carrierOf(order: Order, lineIds: number[], orderId: number) {
      const need = deliveriesOf(order).find(need => need.orderId === orderId)
      if (!need) throw new Refused('请先派单')
      if (need.status === Status.SERVICE_WAIT_OFFER) throw new Refused('派单还没有选定师傅，选定后再发货')
      if (isUnpaid(need)) throw new Refused(need.due ? '派单还没有付款，付款后再发货' : '派单还没有确认，确认后再发货')
      const carried = linesToBring(need).map(({ id }) => id)
      if (!lineIds.every(id => carried.includes(id))) throw new Refused('派单不包含所选的商品，请重新派单')
      return need
    },
    /** The workman has fetched the goods: they have left, also if nobody has said so. */
    setOut(need: Need) {
      const { delivery, orderId } = need
      if (!delivery) return
      const { order } = delivery
      const isSent = ({ id }: { id: number }) =>
        order.parcels.some(({ dispatchOrderId, lineIds }) => dispatchOrderId === orderId && lineIds.includes(id))
      const lines = linesToBring(need).filter(line => !isSent(line) && isSendable(order, line))
      if (!lines.length) return
      const lineIds = lines.map(({ id }) => id)
      world.orders.ship(order, lineIds, { type: ShipWay.SHIP_PROVIDER, dispatchOrderId: orderId })
    },
    /** The goods go elsewhere now: what workmen have offered was for the way to the old place. */
    redirect(order: Order) {
      for (const need of deliveriesOf(order).filter(({ offers }) => offers.length)) {
        const reason = '收货地址已修改，报价已失效'
        if (need.workman) reopen(need, reason)
        for (const { workman } of need.offers)
          notices.tell({
            memberId: workman.memberId,
            messageType: 'info',
            content: `「${need.title}」的${reason}，请重新报价`,
          })
        need.offers = []
      }
    },
  }
}
