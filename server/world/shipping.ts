/** Where the goods of an order go, and how its shop sends them. */
import { GoodsOrderEvent } from '../../src/types/messages'
import { MallOrderStatus, ShipWay, type OrderReceiver, type ShipmentSubmit } from '../../src/types/orders'
import type { UserAddress } from '../../src/types/user'
import { now } from '../clock'
import { idList } from '../lists'
import { Refused, found, movedOn } from '../refused'
import { isUndecided, isWithShop } from './afterSales'
import { isSame } from './audits'
import { stockAt } from './goods'
import { happened, isSendable, receiverOf, takeStep, type Order, type OrderLine } from './orderSteps'
import type { Parcel } from './parcels'
import type { World } from './parts'
import { addressOf, type Member } from './people'
import { freightOf } from './quotes'

/** The address as both sides read it. */
export const receiverRow = ({ receiver: { name, phone, regionCh, detailAddress } }: Order): OrderReceiver => ({
  receiverName: name,
  receiverPhone: phone,
  regionCh: regionCh.replaceAll(',', ''),
  receiverDetailAddress: detailAddress,
})

export function createShipping({ quotes, afterSales, serviceOrders }: World, settle: (order: Order) => void) {
  function ship(order: Order, lineIds: number[], shipment: Omit<Parcel, 'id' | 'lineIds' | 'before' | 'time'>) {
    takeStep(order, 'ship')
    const lines = order.lines.filter(line => lineIds.includes(line.id) && isSendable(order, line))
    if (!lines.length) throw new Refused('请选择发货商品')
    const id = (order.parcels.at(-1)?.id ?? 0) + 1
    const before = lines.map(({ parcel, isBack }) => ({ parcel, isBack }))
    const parcel = { ...shipment, id, lineIds: lines.map(({ id }) => id), before, time: now() }
    order.parcels.push(parcel)
    for (const line of lines) {
      Object.assign(line, { parcel: parcel.id, isBack: false })
      if (line.application) afterSales.leave(line.application)
    }
    happened(order, GoodsOrderEvent.GOODS_EVENT_SHIPPED)
    settle(order)
  }

  /** What each way of sending has to know. */
  const ways: Record<
    ShipWay,
    (order: Order, seller: Member, form: ShipmentSubmit, going: number[]) => Partial<Parcel>
  > = {
    [ShipWay.SHIP_MERCHANT]: () => ({}),
    [ShipWay.SHIP_PROVIDER]: (order, _, { dispatchOrderId }, going) => ({
      dispatchOrderId: serviceOrders.carrierOf(order, going, Number(dispatchOrderId)).orderId,
    }),
    [ShipWay.SHIP_PICKUP]: (_, seller, form) => ({ pickUp: found(addressOf(seller, form.addressId), '自提地址') }),
    [ShipWay.SHIP_EXPRESS](_, __, { deliveryCompany, deliverySn, pic = '' }) {
      if (!deliveryCompany || !deliverySn) throw new Refused('请填写快递公司或快递单号')
      return { deliveryCompany: String(deliveryCompany), deliverySn: String(deliverySn), pic: String(pic) }
    },
  }

  /** Why an order can't go elsewhere any more. */
  function receiverRefusal(order: Order) {
    if (order.parcels.length) return '订单已发货，不能修改地址'
    return serviceOrders.isDelivered(order) ? '配送师傅已接单，不能修改地址' : undefined
  }
  function sendTo(order: Order, address: UserAddress, told?: string) {
    const refusal = receiverRefusal(order)
    if (refusal) throw new Refused(refusal)
    if (order.lines.some(({ goods, refunded }) => !refunded && stockAt(goods, address.region) === 0))
      throw new Refused('新地址暂时无货')
    order.receiver = receiverOf(address)
    happened(order, GoodsOrderEvent.GOODS_EVENT_RECEIVER_MODIFIED, told)
    serviceOrders.redirect(order)
  }

  return {
    ship,
    /** A delivery has ended before it fetched its goods: they are with the shop as they were. */
    keepBack(order: Order, dispatchOrderId: number) {
      const his = order.parcels.filter(parcel => parcel.dispatchOrderId === dispatchOrderId)
      const lines = order.lines.filter(line => his.some(({ id }) => id === line.parcel))
      // The latest goes first: it may have held what an earlier one did.
      for (const { id, lineIds, before } of his.reverse())
        for (const line of lines) if (line.parcel === id) Object.assign(line, before[lineIds.indexOf(line.id)])
      order.parcels = order.parcels.filter(parcel => !his.includes(parcel))
      // What was refunded on its way was never gone, and can be sold.
      for (const { parcel, refunded, sku, quantity } of lines) if (refunded && !parcel) sku.stock += quantity
      const waiting = lines.filter(({ parcel, refunded }) => !parcel && !refunded)
      if (!waiting.length) return
      if (order.status === MallOrderStatus.ORDER_SHIPPED) takeStep(order, 'keepBack')
      happened(order, GoodsOrderEvent.GOODS_EVENT_ORDER_MODIFIED, '配送已取消，商品待发货')
      for (const { application } of waiting) if (application) afterSales.stay(application)
    },
    /** Sends what a seller has chosen, if he has read where it goes now, and what has become of it. */
    shipAsRead(order: Order, seller: Member, form: ShipmentSubmit) {
      const way = found(ways[Number(form.type) as ShipWay], '发货方式')
      if (form.receiver && !isSame(receiverRow(order), form.receiver))
        throw movedOn('收货地址已修改，请核对后再发货', order.status)
      const [going, known] = [idList(form.orderItemIds), idList(form.knownItemIds)]
      const isNews = (line: OrderLine) =>
        !isSendable(order, line) ||
        (!known.includes(line.id) && (!isWithShop(line) || (!!line.application && isUndecided(line.application))))
      if (form.knownItemIds !== undefined && order.lines.some(line => going.includes(line.id) && isNews(line)))
        throw movedOn('商品已发货或已申请退款，请核对后再发货', order.status)
      const parcel = { type: Number(form.type), ...way(order, seller, form, going) }
      const refusal = serviceOrders.sendingRefusal(order, going, parcel.dispatchOrderId)
      if (refusal) throw new Refused(refusal)
      ship(order, going, parcel)
    },
    receiverRefusal,
    /** The buyer wants it elsewhere, which he can say once: what he has paid for, where it costs no more. */
    changeReceiver(order: Order, address: UserAddress) {
      takeStep(order, 'changeReceiver')
      if (order.receiverChanged) throw new Refused('收货地址只能修改一次')
      const due = order.lines.filter(({ refunded }) => !refunded)
      const costTo = (region: string) => due.map(({ goods }) => ({ freight: quotes.freightTo(region, goods) }))
      const isPaid = order.status !== MallOrderStatus.ORDER_UNPAID
      const paid = freightOf([...due, ...costTo(order.receiver.region)])
      if (isPaid && freightOf(costTo(address.region)) > paid) throw new Refused('新地址的运费更高，不能修改为该地址')
      sendTo(order, address)
      order.receiverChanged = true
      if (!isPaid) for (const line of order.lines) line.freight = quotes.freightTo(address.region, line.goods)
    },
    /** The shop sends it elsewhere, at its own expense. */
    redirect(order: Order, address: UserAddress) {
      takeStep(order, 'redirect')
      sendTo(order, address, '商家已改地址')
    },
  }
}
