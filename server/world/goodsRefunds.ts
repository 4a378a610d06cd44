/** The money for goods, from the application to get it back until it has gone back. */
import { AfterSaleKind } from '../../src/types/afterSales'
import { GoodsOrderEvent } from '../../src/types/messages'
import { MallOrderStatus } from '../../src/types/orders'
import { isWithShop, refundOf, type Application } from './afterSales'
import { happened, takeStep, type Order, type OrderLine } from './orderSteps'
import type { World } from './parts'
import { addressOf, usualAddress, type Member } from './people'

export function createGoodsRefunds(world: World) {
  const { afterSales, ledger, people, refunds } = world

  /** An order counts as shipped as soon as each of its lines is either shipped or refunded. */
  function settle(order: Order) {
    if (order.lines.every(({ refunded }) => refunded)) {
      takeStep(order, 'refundAll')
      // They build on orders, and can be reached once these stand.
      world.invoices.recallReturned(order)
    } else if (
      order.status === MallOrderStatus.ORDER_PAID &&
      order.lines.every(({ parcel, refunded }) => parcel || refunded)
    )
      takeStep(order, 'leave')
  }

  function fileAfterSale(
    order: Order,
    line: OrderLine,
    reason: string,
    description: string,
    { proofPics = '', isRuled = false } = {},
  ) {
    takeStep(order, 'askRefund')
    const kind = isWithShop(line) ? AfterSaleKind.AFTERSALE_REFUND_ONLY : AfterSaleKind.AFTERSALE_RETURN_AND_REFUND
    const { parcel } = line
    line.application = afterSales.file({ order, line, kind, reason, description, proofPics, parcel, isRuled })
    happened(order, GoodsOrderEvent.GOODS_EVENT_RETURN_APPLIED)
    return line.application
  }

  /** Goods come back to the address that the seller names or usually takes, else to his shop; once he has left, to `judge`. */
  function agree(application: Application, judge: Member, addressId?: unknown) {
    const { shop } = application.order
    const receiver = people.hasLeft(shop.memberId) ? judge : people.byId(shop.memberId)
    const ofShop = { name: shop.name, phone: shop.tel, regionCh: '', detailAddress: shop.address }
    afterSales.agree(application, addressOf(receiver, addressId) ?? usualAddress(receiver) ?? ofShop)
  }

  return {
    settle,
    payBack(application: Application) {
      const { id, order, line } = application
      const amount = refundOf(application)
      const freight = amount - line.pay
      line.refunded = true
      refunds.file({
        applyId: id,
        billOrderId: order.bill.billOrderId,
        memberId: order.memberId,
        amount,
        shares: [...ledger.refund(line.id), ...(freight ? ledger.refund(order.id, freight) : [])],
        seller: order.shop,
      })
      if (!line.parcel) line.sku.stock += line.quantity
      settle(order)
    },
    fileAfterSale,
    agree,
    sendBack(application: Application, carrier: string, trackingNumber: string) {
      const { order, line } = application
      afterSales.sendBack(application, carrier, trackingNumber)
      // Whatever he had asked for first, now it is about what has arrived.
      application.parcel = line.parcel
      line.isBack = true
      happened(order, GoodsOrderEvent.GOODS_EVENT_RETURN_SENT)
    },
    /** Whoever wins his appeal has his refund agreed to with the same step: what he still has, he sends back before it. */
    rule(application: Application, judge: Member, remarks: string, isGranted: boolean) {
      const { order, line } = application
      afterSales.rule(application, remarks, isGranted)
      if (!isGranted) return
      application.granted = fileAfterSale(order, line, '平台判定退款', remarks, { isRuled: true })
      agree(application.granted, judge)
    },
  }
}
