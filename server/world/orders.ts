/** Goods orders: how a cart becomes orders, one a shop, under one bill, and what happens to them until they are closed. */
import { AfterSaleKind, type AfterSaleForm } from '../../src/types/afterSales'
import type { BillOrderLine } from '../../src/types/bills'
import type { KeyValueRow } from '../../src/types/options'
import { MallOrderStatus, ShipWay, type ShipmentSubmit } from '../../src/types/orders'
import type { UserAddress } from '../../src/types/user'
import { timeText } from '../format'
import { Refused, found } from '../kit'
import { seeded } from '../random'
import type { Ids } from '../world'
import type { AfterSales, Application } from './afterSales'
import type { Bill, Bills } from './bills'
import type { CartLine, Carts } from './carts'
import type { Coupons } from './coupons'
import type { Freights } from './freights'
import type { Goods, GoodsShelf, Sku } from './goods'
import type { Member, People } from './people'
import type { Prices } from './prices'
import type { Shop, Shops } from './shops'

const { ORDER_UNPAID, ORDER_PAID, ORDER_SHIPPED, ORDER_DONE, ORDER_CLOSED } = MallOrderStatus
const { AFTERSALE_RETURN_AND_REFUND, AFTERSALE_REFUND_ONLY } = AfterSaleKind

/** A line as it was bought; amounts in cents, for the whole quantity. */
export interface OrderLine {
  id: number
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

interface Parcel {
  id: number
  way: ShipWay
  rows: KeyValueRow[]
  lineIds: number[]
  time: Date
}

export interface Order {
  id: number
  sn: string
  bill: Bill
  memberId: number
  shop: Shop
  lines: OrderLine[]
  note: string
  receiver: Pick<UserAddress, 'name' | 'phone' | 'region' | 'regionCh' | 'detailAddress'>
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
  /** The buyer has deleted it from the own list. */
  hidden: boolean
  createTime: Date
}

export const orderStatusNames: Record<MallOrderStatus, string> = {
  [ORDER_UNPAID]: '待付款',
  [ORDER_PAID]: '待发货',
  [ORDER_SHIPPED]: '待收货',
  [ORDER_DONE]: '已完成',
  [ORDER_CLOSED]: '已关闭',
}
export const shipWayNames: Record<ShipWay, string> = {
  [ShipWay.SHIP_MERCHANT]: '商家配送',
  [ShipWay.SHIP_PROVIDER]: '服务商配送',
  [ShipWay.SHIP_PICKUP]: '客户自提',
  [ShipWay.SHIP_EXPRESS]: '快递物流',
}

const hour = 3600_000

type Wanted = Pick<CartLine, 'goods' | 'sku' | 'quantity' | 'promoterId'>
const sum = <T>(rows: T[], amount: (row: T) => number) => rows.reduce((total, row) => total + amount(row), 0)

/** Divides cents by weight so that no cent is lost. */
function share(amount: number, weights: number[]) {
  let [left, weight] = [amount, sum(weights, one => one)]
  return weights.map(one => {
    const part = weight ? Math.round((left * one) / weight) : 0
    left -= part
    weight -= one
    return part
  })
}

export function createOrders(
  ids: Ids,
  people: People,
  shops: Shops,
  shelf: GoodsShelf,
  prices: Prices,
  freights: Freights,
  coupons: Coupons,
  carts: Carts,
  bills: Bills,
  afterSales: AfterSales,
) {
  const all: Order[] = []
  /** Who has bought which goods. */
  const purchases = new Set<string>()

  /** What an outside warehouse has for a district: 0 nothing, 1 the goods, 2 it is buying them and takes orders. */
  const stockAt = (goods: Goods, region = '') =>
    !goods.warehouse || !region ? 1 : region === '430104' ? 0 : region.startsWith('43') ? 1 : 2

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
        commission: line.promoterId ? commission * line.quantity - (kind === 'promoter' ? saving : 0) : 0,
      }
    })
    const couponLines = lines.map(({ goods, amount }) => ({
      productId: goods.id,
      shopId: goods.shop.id,
      ownerId: goods.shop.memberId,
      amount,
    }))
    const coupon = couponIds.length ? coupons.discount(buyer, couponIds, couponLines) : 0
    const parts = share(
      coupon,
      lines.map(({ amount }) => amount),
    )
    const priced = lines.map((line, index) => ({ ...line, coupon: parts[index], pay: line.amount - parts[index] }))
    const groups = [...new Set(priced.map(({ goods }) => goods.shop))].map(shop => {
      const own = priced.filter(({ goods }) => goods.shop === shop)
      const fees = own
        .map(({ goods }) => freights.byId(goods.freightId))
        .map(freight => (region && freight?.regions.includes(region) ? freight.fee * 100 : 0))
      return { shop, lines: own, freight: Math.max(...fees) }
    })
    return { groups, lines: priced, coupon, couponLines }
  }

  interface Placing {
    couponIds?: number[]
    notes?: Record<string, string>
    createTime?: Date
  }

  /** Opens one bill with an order for each shop; what is bought leaves the stock until the bill is cancelled. */
  function place(
    buyer: Member,
    wanted: Wanted[],
    address: UserAddress,
    { couponIds = [], notes = {}, createTime = new Date() }: Placing = {},
  ) {
    const { groups, couponLines } = workOut(buyer, wanted, address.region, couponIds)
    const drafts = groups.map(({ shop, lines, freight }): Omit<Order, 'bill'> => {
      const id = ids.next()
      const { name, phone, region, regionCh, detailAddress } = address
      return {
        id,
        sn: timeText(createTime).slice(0, 10).replaceAll('-', '') + String(id).padStart(8, '0'),
        memberId: buyer.id,
        shop,
        lines: lines.map(({ goods, sku, quantity, total, pay, promoterId, commission }) => ({
          id: ids.next(),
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
        receiver: { name, phone, region, regionCh, detailAddress },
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
      }
    })
    const placed: Order[] = []
    const [first] = drafts[0].lines
    const count = sum(wanted, line => line.quantity)
    const bill = bills.open({
      memberId: buyer.id,
      amount: sum(drafts, order => order.pay),
      title: count > 1 ? `${first.goods.name}等${count}件商品` : first.goods.name,
      type: 'D',
      orderSns: drafts.map(order => order.sn),
      lines: () => placed.flatMap(billLines),
      createTime,
      onPaid: () => placed.forEach(paid),
      onCancelled: () => {
        placed.forEach(order => close(order))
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
      productPic: line.sku.pic,
      productName: line.goods.name,
      productAttr: JSON.stringify(line.sku.data),
      payAmount: (line.pay / 100).toFixed(2),
      productQuantity: line.quantity,
    }))

  function paid(order: Order) {
    order.status = ORDER_PAID
    for (const { goods, quantity } of order.lines) {
      const purchase = `${order.memberId}:${goods.id}`
      goods.sold += quantity
      goods[purchases.has(purchase) ? 'buyersAgain' : 'buyers']++
      purchases.add(purchase)
    }
  }

  function close(order: Order) {
    order.status = ORDER_CLOSED
    for (const line of order.lines) if (!line.parcel && !line.refunded) line.sku.stock += line.quantity
  }

  function ship(order: Order, lineIds: number[], way: ShipWay, rows: KeyValueRow[] = [], time = new Date()) {
    if (![ORDER_PAID, ORDER_SHIPPED].includes(order.status)) throw new Refused('订单当前不能发货')
    const lines = order.lines.filter(({ id, refunded }) => lineIds.includes(id) && !refunded)
    if (!lines.length) throw new Refused('请选择发货商品')
    const parcel = { id: order.parcels.length + 1, way, rows, lineIds: lines.map(({ id }) => id), time }
    order.parcels.push(parcel)
    for (const line of lines) line.parcel = parcel.id
    if (order.lines.every(line => line.parcel || line.refunded)) order.status = ORDER_SHIPPED
  }

  function fileAfterSale(
    order: Order,
    line: OrderLine,
    given: Pick<AfterSaleForm, 'reason' | 'description' | 'proofPic'>,
    createTime?: Date,
  ) {
    const { goods, sku, quantity } = line
    line.application = afterSales.file({
      kind: line.parcel ? AFTERSALE_RETURN_AND_REFUND : AFTERSALE_REFUND_ONLY,
      memberId: order.memberId,
      sellerId: order.shop.memberId,
      item: { 图片: sku.pic, 名称: goods.name, 数量: quantity, SKU: JSON.stringify(sku.data) },
      orderItemId: line.id,
      orderSn: order.sn,
      orderId: order.id,
      billOrderId: order.bill.billOrderId,
      fee: line.pay,
      reason: given.reason ?? '平台判定退款',
      description: given.description,
      proofPics: given.proofPic ?? '',
      createTime,
      onRefunded() {
        line.refunded = true
        if (!line.parcel) sku.stock += quantity
        if (order.lines.every(({ refunded }) => refunded)) order.status = ORDER_CLOSED
      },
    })
    return line.application
  }

  addSamples()

  return {
    /** Newest first. */
    all,
    stockAt,
    workOut,
    byId: (id: number) => all.find(order => order.id === id),
    bySn: (sn: string) => all.find(order => order.sn === sn),
    line(id: number) {
      for (const order of all) {
        const line = order.lines.find(line => line.id === id)
        if (line) return { order, line }
      }
      throw new Refused('订单商品不存在')
    },

    /** Orders what stands in these lines of the buyer's cart. */
    submit(buyer: Member, cartIds: number[], addressId: number, options: Placing) {
      const lines = carts.pick(buyer.id, cartIds)
      if (!lines.length) throw new Refused('请选择要购买的商品')
      const address = found(
        buyer.addresses.find(address => address.addressId === addressId),
        '收货地址',
      )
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
    received(order: Order) {
      if (order.status !== ORDER_SHIPPED) throw new Refused('订单当前不能确认收货')
      order.status = ORDER_DONE
    },
    changeReceiver(order: Order, address: UserAddress) {
      if (![ORDER_UNPAID, ORDER_PAID].includes(order.status) || order.parcels.length)
        throw new Refused('订单已发货，不能修改地址')
      if (order.receiverChanged) throw new Refused('收货地址只能修改一次')
      if (order.lines.some(({ goods }) => stockAt(goods, address.region) === 0)) throw new Refused('新地址暂时无货')
      const { name, phone, region, regionCh, detailAddress } = address
      Object.assign(order, { receiver: { name, phone, region, regionCh, detailAddress }, receiverChanged: true })
    },
    fileAfterSale,
  }

  /** Each sample account has bought things; the first ones so much that every tab of their lists has several pages. */
  function addSamples() {
    const random = seeded(53)
    const wares = shelf.forSale().filter(({ skus }) => skus[0].stock > 60)
    const famous = wares.filter(({ shop }) => shop.name.startsWith('湘味坊'))
    // In which states the orders are, one letter each: unpaid, paid, shipped, done, closed.
    const states = 'updsdupcsd'
    const complain = (order: Order, index: number) => {
      const reason = ['不想要了', '商品破损', '质量问题', '与描述不符'][index % 4]
      const time = new Date(Math.min(+order.createTime + 30 * hour, Date.now() - hour))
      const application = fileAfterSale(order, order.lines[0], { reason, description: `${reason}，请尽快处理` }, time)
      if (index % 5 === 1) afterSales.agree(application, people.byId(order.shop.memberId)?.addresses[0])
      if (index % 5 === 2) afterSales.reject(application, '商品完好，请提供更清晰的凭证图片')
      if (index % 15 === 2) afterSales.appeal(application, '凭证已经很清楚了，请平台介入', '')
    }
    const buyers = [...people.members.slice(0, 11), ...people.members.slice(30, 40)]
    buyers.forEach((buyer, number) => {
      const address = buyer.addresses[0]
      if (!address) return
      const count = number === 0 ? 120 : number === 1 ? 40 : 8
      for (let index = count; index > 0; index--) {
        const createTime = new Date(Date.now() - (index * 7 + number) * hour)
        const goods = [
          ...new Set([random.pick(index % 2 ? famous : wares), ...(index % 3 ? [] : [random.pick(wares)])]),
        ]
        const wanted = goods.map(one => ({ goods: one, sku: one.skus[0], quantity: random.between(1, 2) }))
        const { bill, placed } = place(buyer, wanted, address, { createTime })
        const state = states[(index + number) % states.length]
        if (state === 'c') bills.cancel(bill.billOrderId, buyer)
        if ('uc'.includes(state)) continue
        bills.pay(bill.billOrderId, buyer)
        bill.payTime = new Date(+createTime + hour / 20)
        for (const order of placed) {
          if ('sd'.includes(state)) {
            const time = new Date(+createTime + 5 * hour)
            const rows = parcelRows(
              { type: ShipWay.SHIP_EXPRESS, deliveryCompany: '顺丰速运', deliverySn: `SF${order.sn.slice(-10)}` },
              time,
            )
            const lineIds = order.lines.map(({ id }) => id)
            ship(order, lineIds, ShipWay.SHIP_EXPRESS, rows, time)
          }
          if (state === 'd') order.status = ORDER_DONE
          if (number === 0 && index % 2) complain(order, index)
        }
      }
    })
  }
}
export type Orders = ReturnType<typeof createOrders>

/** What the buyer reads about a parcel. */
export function parcelRows(
  { type, deliveryCompany, deliverySn, pic }: Pick<ShipmentSubmit, 'type' | 'deliveryCompany' | 'deliverySn' | 'pic'>,
  time: Date,
  pickUp?: UserAddress,
): KeyValueRow[] {
  const rows: KeyValueRow[] = [
    { key: '发货时间', value: timeText(time) },
    { key: '配送方式', value: shipWayNames[type] },
  ]
  if (pickUp)
    rows.push({ key: '自提地址', value: `${pickUp.detailAddress} ${pickUp.name} ${pickUp.phone}`, showAll: true })
  if (deliveryCompany) rows.push({ key: '快递公司', value: deliveryCompany })
  if (deliverySn) rows.push({ key: '快递单号', value: deliverySn, enableCopy: true })
  if (pic) rows.push({ key: '凭证', value: pic, type: 3 })
  return rows
}
