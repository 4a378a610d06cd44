/** The money for goods, from the application to get it back until it has gone back. */
import { AfterSaleKind } from '../../src/types/afterSales'
import { GoodsOrderEvent } from '../../src/types/messages'
import { MallOrderStatus } from '../../src/types/orders'
import type { Application } from './afterSales'
import { happened, takeStep, type Order, type OrderLine } from './orderSteps'
import type { World } from './parts'

export function createGoodsRefunds(world: World, lineOf: (id: number) => { order: Order; line: OrderLine }) {
  const { afterSales, ledger, refunds } = world

  /** What is refunded of a line; with the last one of an order of which nothing was sent, the freight too. */
  function refundOf({ lines, parcels, freight }: Order, line: OrderLine) {
    const isLast = !parcels.length && lines.every(other => other === line || other.refunded)
    return line.pay + (isLast ? freight : 0)
  }

  /** An order counts as shipped as soon as each of its lines is either shipped or refunded. */
  function settle(order: Order) {
    for (const line of order.lines) if (line.application && !line.refunded) line.application.fee = refundOf(order, line)
    if (order.lines.every(({ refunded }) => refunded)) {
      takeStep(order, 'refundAll')
      // The freight of goods that were sent is earned, though they were refunded.
      ledger.finish(order.id)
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
    const { name, pic, attributes, sku, quantity } = line
    line.application = afterSales.file({
      kind: line.parcel ? AfterSaleKind.AFTERSALE_RETURN_AND_REFUND : AfterSaleKind.AFTERSALE_REFUND_ONLY,
      memberId: order.memberId,
      sellerId: order.shop.memberId,
      item: { 图片: pic, 名称: name, 数量: quantity, SKU: JSON.stringify(attributes) },
      orderItemId: line.id,
      orderSn: order.sn,
      orderId: order.id,
      billOrderId: order.bill.billOrderId,
      fee: refundOf(order, line),
      reason,
      description,
      proofPics,
      isRuled,
      onRefunded() {
        line.refunded = true
        const { id, fee } = line.application!
        refunds.file({
          applyId: id,
          billOrderId: order.bill.billOrderId,
          memberId: order.memberId,
          amount: fee,
          shares: [...ledger.refund(line.id), ...(fee > line.pay ? ledger.refund(order.id) : [])],
          seller: order.shop,
        })
        if (!line.parcel) sku.stock += quantity
        settle(order)
      },
    })
    happened(order, GoodsOrderEvent.GOODS_EVENT_RETURN_APPLIED)
    return line.application
  }

  return {
    settle,
    fileAfterSale,
    /** Whoever wins his appeal gets his refund with the same step; goods that were sent have to come back before it. */
    rule(application: Application, remarks: string, isGranted: boolean) {
      afterSales.rule(application, remarks, isGranted)
      if (!isGranted) return
      const { order, line } = lineOf(application.orderItemId)
      fileAfterSale(order, line, '平台判定退款', remarks, { isRuled: true })
    },
  }
}
