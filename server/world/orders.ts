/** Goods orders: how a cart becomes orders, one a shop, under one bill, and what happens to them until they are closed. */
import dayjs from 'dayjs'
import { AfterSaleKind } from '../../src/types/afterSales'
import type { BillOrderLine } from '../../src/types/bills'
import { GoodsOrderEvent as Event } from '../../src/types/messages'
import type { KeyValue } from '../../src/types/options'
import { MallOrderStatus } from '../../src/types/orders'
import type { UserAddress } from '../../src/types/user'
import { expectRead } from '../amounts'
import { now } from '../clock'
import { timeText } from '../format'
import { Refused, found, movedOn } from '../refused'
import { sum } from '../sums'
import { isRefusedUnsent, type Application } from './afterSales'
import type { Bill } from './bills'
import type { CartLine } from './carts'
import type { Goods, Sku } from './goods'
import type { Parcel } from './parcels'
import type { World } from './parts'
import { addressOf, type Member } from './people'
import type { Shop } from './shops'

const { ORDER_UNPAID, ORDER_PAID, ORDER_SHIPPED, ORDER_DONE, ORDER_CLOSED } = MallOrderStatus
const { AFTERSALE_RETURN_AND_REFUND, AFTERSALE_REFUND_ONLY } = AfterSaleKind

/** A line as it was bought, whatever its seller has made of the goods since; amounts in cents, for the whole quantity. */
export interface OrderLine {
  id: number
  name: string
  pic: string
  attributes: KeyValue[]
  /** Where it came from and what its stock is: as they are today. */
  goods: Goods
  sku: Sku
  quantity: number
  total: number
  pay: number
  promoterId?: number
  commission: number
  /** The number of the parcel that carries it. */
  parcel?: number
  application?: Application
  refunded: boolean
}

/** The application that says how a line stands: goods whose refund was refused can be returned once they have left. */
export const afterSaleOf = ({ parcel, application }: OrderLine) =>
  parcel && application && isRefusedUnsent(application) ? undefined : application

/** What an order keeps of an address. */
const receiverOf = ({ name, phone, region, regionCh, detailAddress }: UserAddress) => ({
  name,
  phone,
  region,
  regionCh,
  detailAddress,
})

export interface Order {
  id: number
  sn: string
  bill: Bill
  memberId: number
  shop: Shop
  /** As it was called when the order was placed. */
  shopName: string
  lines: OrderLine[]
  note: string
  receiver: ReturnType<typeof receiverOf>
  receiverChanged: boolean
  status: MallOrderStatus
  /** In cents. */
  total: number
  vip: number
  discount: number
  freight: number
  pay: number
  parcels: Parcel[]
  /** The application for an invoice. */
  invoiceId?: number
  /** Runs once all of it was given back. */
  onReturned?: () => void
  /** The buyer has deleted it from the own list. */
  hidden: boolean
  createTime: Date
  /** What happened to it, oldest first; some of it is `told` in words of its own. */
  events: { status: Event; time: Date; told?: string }[]
}

type Step = [to: MallOrderStatus | undefined, refusal: string]
/** Every step of an order: where it leads, and what is said when it can't be taken. */
const steps = {
  pay: [ORDER_PAID, '订单当前不能支付'],
  cancel: [ORDER_CLOSED, '订单当前不能取消'],
  changeReceiver: [undefined, '订单已发货，不能修改地址'],
  redirect: [undefined, '订单当前不能修改地址'],
  ship: [undefined, '订单当前不能发货'],
  leave: [ORDER_SHIPPED, '订单当前不能发货'],
  receive: [ORDER_DONE, '订单当前不能确认收货'],
  review: [undefined, '交易成功的商品才可进行评价'],
  askRefund: [undefined, '订单当前不能申请售后'],
  refundAll: [ORDER_CLOSED, '订单当前不能退款'],
  remove: [undefined, '订单未完成，不能删除'],
} satisfies Record<string, Step>
type StepName = keyof typeof steps
const open: Record<MallOrderStatus, StepName[]> = {
  [ORDER_UNPAID]: ['pay', 'cancel', 'changeReceiver'],
  [ORDER_PAID]: ['changeReceiver', 'redirect', 'ship', 'leave', 'askRefund', 'refundAll'],
  [ORDER_SHIPPED]: ['ship', 'receive', 'askRefund', 'refundAll'],
  [ORDER_DONE]: ['review', 'askRefund', 'refundAll', 'remove'],
  [ORDER_CLOSED]: ['remove'],
}

export function takeStep(order: Order, step: StepName) {
  const [to, refusal]: Step = steps[step]
  if (!open[order.status].includes(step)) throw movedOn(refusal, order.status)
  order.status = to ?? order.status
}

type Wanted = Pick<CartLine, 'goods' | 'sku' | 'quantity' | 'promoterId'>

/** What was bought, in one text, and how many pieces. */
export const contents = ({ lines }: Order) => ({
  names: lines.map(({ name }) => name).join('、'),
  count: sum(lines, ({ quantity }) => quantity),
})
/** What the buyer has paid and not got back, in cents: for this the order is invoiced. */
export const paidFor = ({ pay, lines }: Order) =>
  pay - sum(lines, ({ refunded, application }) => (refunded ? (application?.fee ?? 0) : 0))
/** Until when a line can be returned: for 30 days after the order or, where it left later than that, after it left. */
export function returnableUntil({ createTime, parcels }: Order, { parcel }: OrderLine) {
  const left = parcels.find(({ id }) => id === parcel)?.time
  const until = dayjs(createTime).add(30, 'day').toDate()
  return left && left > until ? dayjs(left).add(30, 'day').toDate() : until
}
export const happened = (order: Order, status: Event, told?: string) =>
  void order.events.push({ status, time: now(), told })

export function createOrders({
  ids,
  shops,
  goods: shelf,
  prices,
  freights,
  coupons,
  carts,
  bills,
  afterSales,
  ledger,
  refunds,
  serviceOrders,
}: World) {
  const all: Order[] = []
  /** Who has bought which goods. */
  const purchases = new Set<string>()

  /** What an outside warehouse has for a district: 0 nothing, 1 the goods, 2 it is buying them and takes orders. */
  const stockAt = (goods: Goods, region = '') =>
    !goods.warehouse || !region ? 1 : region === '430104' ? 0 : region.startsWith('43') ? 1 : 2

  /** What delivery to a district costs, in cents: the most that one of these goods asks for. */
  const freightOf = (lines: { goods: Goods }[], region = '') =>
    Math.max(
      0,
      ...lines
        .map(({ goods }) => freights.byId(goods.freightId))
        .map(freight => (freight?.regions.includes(region) ? freight.fee * 100 : 0)),
    )

  /** What these lines cost a buyer who has them sent to a district. */
  function workOut(buyer: Member, wanted: Wanted[], region: string | undefined, couponIds: number[]) {
    const lines = wanted.map(line => {
      const { price, kind, commission } = prices(line.goods, line.sku, buyer, line.promoterId)
      const saving = (line.sku.price - price) * line.quantity
      return {
        ...line,
        total: line.sku.price * line.quantity,
        amount: price * line.quantity,
        vip: kind === 'vip' ? saving : 0,
        promoted: kind === 'promoter' ? saving : 0,
        commission: line.promoterId ? commission * line.quantity : 0,
      }
    })
    const couponLines = lines.map(({ goods, amount }) => ({
      productId: goods.id,
      shopId: goods.shop.id,
      ownerId: goods.shop.memberId,
      amount,
    }))
    const parts = coupons.discount(buyer, couponIds, couponLines)
    const priced = lines.map((line, index) => ({ ...line, coupon: parts[index], pay: line.amount - parts[index] }))
    const groups = [...new Set(priced.map(({ goods }) => goods.shop))].map(shop => {
      const own = priced.filter(({ goods }) => goods.shop === shop)
      return { shop, lines: own, freight: freightOf(own, region) }
    })
    return { groups, lines: priced, couponLines }
  }

  interface Placing {
    couponIds?: number[]
    notes?: Record<string, string>
    /** What the buyer has read that it comes to, in yuan. */
    payAmount?: number
  }

  /** Opens one bill with an order for each shop; what is bought leaves the stock until the bill is cancelled. */
  function place(
    buyer: Member,
    wanted: Wanted[],
    address: UserAddress,
    { couponIds = [], notes = {}, payAmount }: Placing = {},
  ) {
    const createTime = now()
    const { groups, couponLines } = workOut(buyer, wanted, address.region, couponIds)
    const drafts = groups.map(({ shop, lines, freight }): Omit<Order, 'bill'> => {
      const id = ids.next()
      return {
        id,
        sn: timeText(createTime).slice(0, 10).replaceAll('-', '') + String(id).padStart(8, '0'),
        memberId: buyer.id,
        shop,
        lines: lines.map(({ goods, sku, quantity, total, pay, promoterId, commission }) => ({
          id: ids.next(),
          name: goods.name,
          pic: sku.pic,
          attributes: sku.data,
          goods,
          sku,
          quantity,
          total,
          pay,
          promoterId,
          commission,
          refunded: false,
        })),
        note: String(notes[shop.id] ?? '').slice(0, 100),
        receiver: receiverOf(address),
        shopName: shop.name,
        receiverChanged: false,
        status: ORDER_UNPAID,
        total: sum(lines, line => line.total),
        vip: sum(lines, line => line.vip),
        discount: sum(lines, line => line.promoted + line.coupon),
        freight,
        pay: sum(lines, line => line.pay) + freight,
        parcels: [],
        hidden: false,
        createTime,
        events: [{ status: Event.GOODS_EVENT_UNPAID, time: createTime }],
      }
    })
    const amount = sum(drafts, order => order.pay)
    expectRead(payAmount, amount, '请确认新的金额')
    const placed: Order[] = []
    const [first] = drafts[0].lines
    const count = sum(wanted, line => line.quantity)
    const bill = bills.open({
      memberId: buyer.id,
      amount,
      title: count > 1 ? `${first.name}等${count}件商品` : first.name,
      type: 'D',
      orderSns: drafts.map(order => order.sn),
      lines: () => placed.flatMap(billLines),
      onPaid: () => placed.forEach(paid),
      onCancelled: () => {
        placed.forEach(cancelled)
        coupons.giveBack(couponIds)
      },
    })
    // Only once nothing can be refused any more.
    if (couponIds.length) coupons.use(buyer, couponIds, couponLines)
    for (const { sku, quantity } of wanted) sku.stock -= quantity
    placed.push(...drafts.map(draft => ({ ...draft, bill })))
    all.unshift(...placed)
    return { bill, placed }
  }

  const billLines = (order: Order) =>
    order.lines.map((line): BillOrderLine => ({
      orderId: order.id,
      billOrderId: order.bill.billOrderId,
      productPic: line.pic,
      productName: line.name,
      productAttr: JSON.stringify(line.attributes),
      payAmount: (line.pay / 100).toFixed(2),
      productQuantity: line.quantity,
    }))

  function earn({ id, bill, lines, memberId, freight, shop }: Order) {
    const { billOrderId } = bill
    const order = { orderId: id, billOrderId, type: 'D', buyerId: memberId } as const
    for (const { id: itemId, name, pic, attributes, pay, promoterId, commission } of lines) {
      ledger.earn({ ...order, itemId, name, pic, attributes }, pay, shop, { promoterId, commission })
    }
    ledger.earnFreight({ ...order, itemId: id, name: '运费', pic: lines[0].pic }, freight, shop)
  }

  function paid(order: Order) {
    takeStep(order, 'pay')
    happened(order, Event.GOODS_EVENT_PAID)
    earn(order)
    for (const { goods, quantity } of order.lines) {
      const purchase = `${order.memberId}:${goods.id}`
      goods.sold += quantity
      goods[purchases.has(purchase) ? 'buyersAgain' : 'buyers']++
      purchases.add(purchase)
    }
  }

  function cancelled(order: Order) {
    takeStep(order, 'cancel')
    happened(order, Event.GOODS_EVENT_CANCELLED)
    for (const { sku, quantity } of order.lines) sku.stock += quantity
  }

  /** What is refunded of a line; with the last one of an order of which nothing was sent, the freight too. */
  function refundOf({ lines, parcels, freight }: Order, line: OrderLine) {
    const isLast = !parcels.length && lines.every(other => other === line || other.refunded)
    return line.pay + (isLast ? freight : 0)
  }

  /** An order counts as shipped as soon as each of its lines is either shipped or refunded. */
  function checkWhatWaits(order: Order) {
    for (const line of order.lines) if (line.application && !line.refunded) line.application.fee = refundOf(order, line)
    if (order.lines.every(({ refunded }) => refunded)) {
      takeStep(order, 'refundAll')
      // The freight of goods that were sent is earned, though they were refunded.
      ledger.finish(order.id)
      order.onReturned?.()
    } else if (order.status === ORDER_PAID && order.lines.every(({ parcel, refunded }) => parcel || refunded))
      takeStep(order, 'leave')
  }

  function ship(order: Order, lineIds: number[], shipment: Omit<Parcel, 'id' | 'lineIds' | 'time'>) {
    takeStep(order, 'ship')
    const lines = order.lines.filter(({ id, refunded }) => lineIds.includes(id) && !refunded)
    if (!lines.length) throw new Refused('请选择发货商品')
    const parcel = { ...shipment, id: order.parcels.length + 1, lineIds: lines.map(({ id }) => id), time: now() }
    order.parcels.push(parcel)
    for (const line of lines) {
      line.parcel = parcel.id
      if (line.application) afterSales.leave(line.application)
    }
    happened(order, Event.GOODS_EVENT_SHIPPED)
    checkWhatWaits(order)
  }

  /** Why an order can't go elsewhere any more. */
  function receiverRefusal(order: Order) {
    if (order.parcels.length) return '订单已发货，不能修改地址'
    return serviceOrders.isDelivered(order) ? '配送师傅已接单，不能修改地址' : undefined
  }
  function sendTo(order: Order, address: UserAddress) {
    const refusal = receiverRefusal(order)
    if (refusal) throw new Refused(refusal)
    if (order.lines.some(({ goods, refunded }) => !refunded && stockAt(goods, address.region) === 0))
      throw new Refused('新地址暂时无货')
    serviceOrders.releaseDeliveries(order)
    order.receiver = receiverOf(address)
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
      kind: line.parcel ? AFTERSALE_RETURN_AND_REFUND : AFTERSALE_REFUND_ONLY,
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
        checkWhatWaits(order)
      },
    })
    happened(order, Event.GOODS_EVENT_RETURN_APPLIED)
    return line.application
  }

  function lineOf(id: number) {
    for (const order of all) {
      const line = order.lines.find(line => line.id === id)
      if (line) return { order, line }
    }
    throw new Refused('订单商品不存在')
  }

  return {
    /** Newest first. */
    all,
    stockAt,
    workOut,
    byId: (id: number) => all.find(order => order.id === id),
    bySn: (sn: string) => all.find(order => order.sn === sn),
    line: lineOf,

    place,
    /** Orders what stands in these lines of the buyer's cart. */
    submit(buyer: Member, cartIds: number[], addressId: number, options: Placing) {
      const lines = carts.pick(buyer.id, cartIds)
      if (!lines.length) throw new Refused('请选择要购买的商品')
      const address = found(addressOf(buyer, addressId), '收货地址')
      const quantities = new Map<Sku, number>()
      for (const { goods, sku, quantity } of lines) {
        const closed = shops.closed(goods.shop)
        if (closed) throw new Refused(closed)
        if (!shelf.isSaleable(goods) || !goods.skus.includes(sku)) throw new Refused(`${goods.name}已下架`)
        quantities.set(sku, (quantities.get(sku) ?? 0) + quantity)
        if (quantities.get(sku)! > sku.stock || stockAt(goods, address.region) === 0)
          throw new Refused(`${goods.name}库存不足`)
      }
      const { bill } = place(buyer, lines, address, options)
      carts.remove(buyer.id, cartIds)
      return bill
    },
    ship,
    receiverRefusal,
    receive(order: Order) {
      takeStep(order, 'receive')
      ledger.finish(order.id)
    },
    /** The buyer wants it elsewhere, which he can say once, and where it costs no more. */
    changeReceiver(order: Order, address: UserAddress) {
      takeStep(order, 'changeReceiver')
      if (order.receiverChanged) throw new Refused('收货地址只能修改一次')
      const due = order.lines.filter(({ refunded }) => !refunded)
      const paid = Math.max(order.freight, freightOf(due, order.receiver.region))
      if (freightOf(due, address.region) > paid) throw new Refused('新地址的运费更高，不能修改为该地址')
      sendTo(order, address)
      order.receiverChanged = true
      happened(order, Event.GOODS_EVENT_RECEIVER_MODIFIED)
    },
    /** The shop sends it elsewhere, at its own expense. */
    redirect(order: Order, address: UserAddress) {
      takeStep(order, 'redirect')
      sendTo(order, address)
      happened(order, Event.GOODS_EVENT_RECEIVER_MODIFIED, '商家已改地址')
    },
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
export type Orders = ReturnType<typeof createOrders>
