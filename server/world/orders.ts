/** Goods orders: how a cart becomes orders, one a shop, under one bill, and what happens to them until they are closed. */
import type { BillOrderLine } from '../../src/types/bills'
import { GoodsOrderEvent as Event } from '../../src/types/messages'
import { MallOrderStatus } from '../../src/types/orders'
import type { UserAddress } from '../../src/types/user'
import { expectRead } from '../amounts'
import { now } from '../clock'
import { timeText, yuan } from '../format'
import { Refused, found, lookup } from '../refused'
import { sum } from '../sums'
import { isPayable, type Bill } from './bills'
import { stockAt, type Sku } from './goods'
import { createGoodsRefunds } from './goodsRefunds'
import { happened, receiverOf, takeStep, type Order } from './orderSteps'
import type { World } from './parts'
import { addressOf, type Member } from './people'
import { freightOf, type Wanted } from './quotes'
import { createShipping } from './shipping'

interface Placing {
  couponIds?: number[]
  notes?: Record<string, string>
  /** What the buyer has read that it comes to, in yuan. */
  payAmount?: number
}

const billLines = ({ id, bill: { billOrderId }, lines }: Order) =>
  lines.map(({ pic, name, attributes, pay, quantity }): BillOrderLine => ({
    orderId: id,
    billOrderId,
    productPic: pic,
    productName: name,
    productAttr: JSON.stringify(attributes),
    payAmount: yuan(pay),
    productQuantity: quantity,
  }))

/**
 * Keeps the orders and moves them on. The bill calls back into `paid` and `cancelled`, which pass
 * on to ledger, stock and coupons; the steps themselves are guarded by `takeStep`.
 */
export function createOrders(world: World) {
  const { ids, shops, goods: shelf, quotes, coupons, carts, bills, ledger } = world
  /** Newest first. */
  const all: Order[] = []
  /** Who has bought which goods. */
  const purchases = new Set<string>()

  /** The bill for orders that are paid together. */
  function openBill({ id: memberId }: Member, orders: Order[]): Bill {
    // Worked out at each call, because `place` opens the bill while its list is still empty, and
    // because `end` can take an order off later.
    const payable = () => orders.filter(({ isOffBill }) => !isOffBill)
    return bills.open({
      memberId,
      type: 'D',
      amount: () => sum(payable(), ({ pay }) => pay),
      title() {
        // One order is always left to name: `end` takes an order off the bill only while another
        // on it is unpaid.
        const lines = payable().flatMap(order => order.lines)
        const count = sum(lines, ({ quantity }) => quantity)
        // Pieces are counted, not lines: two of one thing and one of another read as 3.
        return count > 1 ? `${lines[0].name}等${count}件商品` : lines[0].name
      },
      lines: () => payable().flatMap(billLines),
      onPaid: () => payable().forEach(paid),
      // Wrapped, unlike `paid`, because `forEach` also passes the index, which `cancelled` would
      // take for its `told`.
      onCancelled: () => payable().forEach(order => cancelled(order)),
    })
  }

  /** Opens one bill with an order for each shop; what is bought leaves the stock until its order is cancelled. */
  function place(
    buyer: Member,
    wanted: Wanted[],
    address: UserAddress,
    { couponIds = [], notes = {}, payAmount }: Placing = {},
  ) {
    if (!wanted.length) throw new Refused('请选择要购买的商品')
    const createTime = now()
    // Whatever can refuse the purchase comes before the first change to stock, coupons or `all`,
    // so that a refusal leaves nothing half done.
    const { groups, couponLines } = quotes.quote(buyer, wanted, address.region, couponIds)
    const due = sum(groups, ({ pay }) => pay)
    if (!isPayable(due)) throw new Refused('支付金额不正确')
    expectRead(payAmount, due, '请确认新的金额')
    const placed: Order[] = []
    // The bill shares this array, so each order pushed below belongs to it at once.
    const bill = openBill(buyer, placed)
    for (const { shop, lines } of groups) {
      const id = ids.next()
      // The `sn` is the day in eight digits and the id padded to eight: id 42 ends in 00000042.
      const order: Order = {
        id,
        sn: timeText(createTime).slice(0, 10).replaceAll('-', '') + String(id).padStart(8, '0'),
        bill,
        couponIds: coupons.countingFor(
          couponIds,
          couponLines.filter(({ shopId }) => shopId === shop.id),
        ),
        memberId: buyer.id,
        shop,
        shopName: shop.name,
        lines: lines.map(line => ({
          ...line,
          id: ids.next(),
          name: line.goods.name,
          pic: line.sku.pic,
          attributes: line.sku.data,
          refunded: false,
        })),
        note: String(notes[shop.id] ?? '').slice(0, 100),
        receiver: receiverOf(address),
        receiverChanged: false,
        status: MallOrderStatus.ORDER_UNPAID,
        // Follows the lines at each reading, refunded ones included. Spreading the order into
        // another object would freeze the amount there.
        get freight() {
          return freightOf(order.lines)
        },
        // In cents: lines of 1200 and 800 with a freight of 600 make 2600.
        get pay() {
          return sum(order.lines, ({ pay }) => pay) + order.freight
        },
        parcels: [],
        hidden: false,
        createTime,
        events: [{ status: Event.GOODS_EVENT_UNPAID, time: createTime }],
      }
      placed.push(order)
    }
    // Only once nothing can be refused any more.
    coupons.use(buyer, couponIds, couponLines)
    // Unpaid orders hold their stock too, until `cancelled` puts it back.
    for (const { sku, quantity } of wanted) sku.stock -= quantity
    all.unshift(...placed)
    return { bill, placed }
  }

  // Called once an order, on payment. Freight gets an entry of its own under the id of the order,
  // which can't collide with a line's, since both come from `ids`.
  function earn({ id, bill, lines, memberId, freight, shop }: Order) {
    const { billOrderId } = bill
    const order = { orderId: id, billOrderId, type: 'D', buyerId: memberId } as const
    for (const { id: itemId, name, pic, attributes, pay, promoterId, commission } of lines) {
      ledger.earn({ ...order, itemId, name, pic, attributes }, pay, shop, { promoterId, commission })
    }
    ledger.earnFreight({ ...order, itemId: id, name: '运费', pic: lines[0].pic }, freight, shop)
  }

  // The step comes first: it throws unless the order is unpaid, so that nothing is earned or
  // counted twice.
  function paid(order: Order) {
    takeStep(order, 'pay')
    happened(order, Event.GOODS_EVENT_PAID)
    earn(order)
    for (const { goods, quantity } of order.lines) {
      const purchase = `${order.memberId}:${goods.id}`
      goods.sold += quantity
      // Counted by line: the first line that a member ever pays for these goods adds to `buyers`,
      // and each later one, even in the same order, to `buyersAgain`.
      goods[purchases.has(purchase) ? 'buyersAgain' : 'buyers']++
      purchases.add(purchase)
    }
  }

  const unpaidWith = (order: Order) =>
    all.filter(({ bill, status }) => bill === order.bill && status === MallOrderStatus.ORDER_UNPAID)
  // Closing the order must come first, or `unpaidWith` would still find the order itself and hold
  // back its coupons.
  function cancelled(order: Order, told?: string) {
    takeStep(order, 'cancel')
    happened(order, Event.GOODS_EVENT_CANCELLED, told)
    for (const { sku, quantity } of order.lines) sku.stock += quantity
    // A coupon may serve several orders of one bill and comes back with the last of them. If two
    // orders share it, cancelling the first gives back nothing, as the second still uses it.
    coupons.giveBack(order.couponIds.filter(id => !unpaidWith(order).some(({ couponIds }) => couponIds.includes(id))))
  }

  function lineOf(id: number) {
    for (const order of all) {
      const line = order.lines.find(line => line.id === id)
      if (line) return { order, line }
    }
    throw new Refused('订单商品不存在')
  }

  // `settle` is kept out of what is returned and handed to the shipping instead.
  const { settle, ...refunding } = createGoodsRefunds(world)

  const findBySn = (sn: string) => all.find(order => order.sn === sn)

  return {
    all,
    ...lookup(all, '订单'),
    findBySn,
    bySn: (sn: string) => found(findBySn(sn), '订单'),
    line: lineOf,

    place,
    /** Orders what stands in these lines of the buyer's cart. */
    submit(buyer: Member, cartIds: number[], addressId: number, options: Placing) {
      const lines = carts.pick(buyer.id, cartIds)
      const address = found(addressOf(buyer, addressId), '收货地址')
      // Two lines can hold the same variant, so their quantities are added up: with a stock of 5,
      // lines of 3 and 3 pass one by one, but the second brings the sum to 6 and is refused.
      const quantities = new Map<Sku, number>()
      for (const { goods, sku, quantity } of lines) {
        const closed = shops.closed(goods.shop)
        if (closed) throw new Refused(closed)
        // Since it went into the cart, the goods may have been withdrawn or this variant dropped.
        if (!shelf.isSaleable(goods) || !goods.skus.includes(sku)) throw new Refused(`${goods.name}已下架`)
        quantities.set(sku, (quantities.get(sku) ?? 0) + quantity)
        if (quantities.get(sku)! > sku.stock || stockAt(goods, address.region) === 0)
          throw new Refused(`${goods.name}库存不足`)
      }
      const { bill } = place(buyer, lines, address, options)
      // Only after `place` has succeeded; if it throws, the cart stays as it was.
      carts.remove(buyer.id, cartIds)
      return bill
    },
    /** Ends an order that nobody has paid; those that are paid with it still can be. */
    end(order: Order, told?: string) {
      cancelled(order, told)
      // The order is closed by now, so only the others count. If a bill of 3000 and 2000 cents
      // loses the second order, 3000 remain to be paid; with none left, the whole bill lapses.
      order.isOffBill = unpaidWith(order).length > 0
      if (!order.isOffBill) bills.lapse(order.bill, told)
    },
    receive(order: Order) {
      // What lies with the shop has not arrived, whatever counts as sent.
      if (world.serviceOrders.isToFetch(order)) throw new Refused('配送师傅还没有取货，收到商品后再确认收货')
      // Throws unless the order is shipped, so the ledger finishes it only once.
      takeStep(order, 'receive')
      ledger.finish(order.id)
    },
    ...refunding,
    ...createShipping(world, settle),
  }
}
export type Orders = ReturnType<typeof createOrders>
