/** The money for goods, from the application to get it back until it has gone back. */
import { AfterSaleKind } from '../../src/types/afterSales'
import { GoodsOrderEvent } from '../../src/types/messages'
import { MallOrderStatus } from '../../src/types/orders'
import type { Application } from './afterSales'
import { happened, isWithShop, takeStep, type Order, type OrderLine } from './orderSteps'
import type { World } from './parts'
import { addressOf, usualAddress, type Member } from './people'
import { freightOf } from './quotes'

export function createGoodsRefunds(world: World, lineOf: (id: number) => { order: Order; line: OrderLine }) {
  const { afterSales, ledger, people, refunds, shops } = world

  /** What is refunded of a line: in the end its buyer has paid for delivery what that of the goods he keeps costs. */
  function refundOf({ lines }: Order, line: OrderLine) {
    const kept = lines.filter(({ refunded }) => !refunded)
    return line.pay + freightOf(kept) - freightOf(kept.filter(other => other !== line))
  }

  /** An order counts as shipped as soon as each of its lines is either shipped or refunded. */
  function settle(order: Order) {
    for (const line of order.lines) if (line.application && !line.refunded) line.application.fee = refundOf(order, line)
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
    const { name, pic, attributes, sku, quantity } = line
    line.application = afterSales.file({
      kind: isWithShop(line) ? AfterSaleKind.AFTERSALE_REFUND_ONLY : AfterSaleKind.AFTERSALE_RETURN_AND_REFUND,
      parcel: line.parcel,
      isWithShop: () => isWithShop(line),
      memberId: order.memberId,
      sellerId: order.shop.memberId,
      item: { 图片: pic, 名称: name, 数量: quantity, SKU: JSON.stringify(attributes) },
      orderItemId: line.id,
      orderSn: order.sn,
      orderId: order.id,
      billOrderId: order.bill.billOrderId,
      fee: refundOf(order, line),
      pay: line.pay,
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
          shares: [...ledger.refund(line.id), ...(fee > line.pay ? ledger.refund(order.id, fee - line.pay) : [])],
          seller: order.shop,
        })
        if (!line.parcel) sku.stock += quantity
        settle(order)
      },
    })
    happened(order, GoodsOrderEvent.GOODS_EVENT_RETURN_APPLIED)
    return line.application
  }

  /** Goods come back to the address that the seller names or usually takes, else to his shop; once he has left, to `judge`. */
  function agree(application: Application, judge: Member, addressId?: unknown) {
    const shop = shops.shown(lineOf(application.orderItemId).order.shop)
    const receiver = people.hasLeft(shop.memberId) ? judge : people.byId(shop.memberId)
    const ofShop = { name: shop.name, phone: shop.tel, regionCh: '', detailAddress: shop.address }
    afterSales.agree(application, addressOf(receiver, addressId) ?? usualAddress(receiver) ?? ofShop)
  }

  return {
    settle,
    fileAfterSale,
    agree,
    sendBack(application: Application, carrier: string, trackingNumber: string) {
      const { order, line } = lineOf(application.orderItemId)
      afterSales.sendBack(application, carrier, trackingNumber)
      // Whatever he had asked for first, now it is about what has arrived.
      application.parcel = line.parcel
      line.isBack = true
      happened(order, GoodsOrderEvent.GOODS_EVENT_RETURN_SENT)
    },
    /** Whoever wins his appeal has his refund agreed to with the same step: what he still has, he sends back before it. */
    rule(application: Application, judge: Member, remarks: string, isGranted: boolean) {
      const { order, line } = lineOf(application.orderItemId)
      afterSales.rule(application, remarks, isGranted)
      if (!isGranted) return
      application.granted = fileAfterSale(order, line, '平台判定退款', remarks, { isRuled: true })
      agree(application.granted, judge)
    },
  }
}
