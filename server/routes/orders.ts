/** Goods orders as their buyers follow them and as their sellers ship them. */
import type { OrderComment } from '../../src/types/comment'
import type { SelectOption } from '../../src/types/options'
import {
  MallOrderStatus,
  OrderListFilter,
  orderStatusWords,
  type BuyAgainReply,
  type LogisticsPackage,
  type MallOrder,
  type MallOrderItem,
  type OrderNote,
  type OrderReceiver,
  type RoleServiceOrder,
  type SellerOrder,
  type WaitingItem,
} from '../../src/types/orders'
import { serviceStatusWords, type DeliveryOrder } from '../../src/types/serviceOrders'
import { administrators } from '../../src/types/user'
import { agoText, timeText } from '../format'
import type { Call, Routes } from '../kit'
import { textList } from '../lists'
import { Refused, found, movedOn } from '../refused'
import { matches } from '../search'
import { words } from '../shapes'
import { sum } from '../sums'
import { isWithShop } from '../world/afterSales'
import {
  afterSaleOf,
  isSendable,
  paidFor,
  returnableUntil,
  takeStep,
  type Order,
  type OrderLine,
} from '../world/orderSteps'
import { parcelRows, shipWayNames, type Parcel } from '../world/parcels'
import { addressOf } from '../world/people'
import { asPerson } from '../world/roles'
import { receiverRow } from '../world/shipping'
import type { Need } from '../world/serviceOrderRecords'
import { stateOf } from '../world/serviceOrderSteps'
import { goodsRefundState } from './afterSales'
import { trade } from './boards'
import { wonOrders } from './promotions'
import { customerOf, needPicture, orderFee, orderRow, stateWord } from './serviceOrderViews'

const { ORDER_UNPAID, ORDER_PAID, ORDER_SHIPPED, ORDER_DONE, ORDER_CLOSED } = MallOrderStatus

/** On which tab a buyer finds his order, besides that of all. */
const tabs: Record<MallOrderStatus, OrderListFilter> = {
  [ORDER_UNPAID]: OrderListFilter.unpaid,
  [ORDER_PAID]: OrderListFilter.doing,
  [ORDER_SHIPPED]: OrderListFilter.doing,
  [ORDER_DONE]: OrderListFilter.done,
  [ORDER_CLOSED]: OrderListFilter.all,
}
/**
 * A closed order has no tab of its own: its entry is the tab of all, so it shows up nowhere else.
 * The doing tab holds both paid and shipped orders.
 */
export const isOnTab = (tab: OrderListFilter, { status }: Order) => tab === OrderListFilter.all || tabs[status] === tab

/**
 * One order line as the app shows it. Amounts are kept in hundredths and divided only here, so a
 * pay of 1250 goes out as 12.5.
 */
export function orderItem({ world }: Call, order: Order, line: OrderLine): MallOrderItem {
  const { id, goods, quantity, total, pay, parcel } = line
  // Without an after-sale application the spread below adds nothing, and the three refund fields
  // are absent rather than empty.
  const application = afterSaleOf(line)
  // Reviews are stored by goods. The same goods may have been bought in other orders too, so only
  // those written for this very line count.
  const reviews = world.reviews.of(goods.id).filter(({ lineId }) => lineId === id)
  return {
    id,
    productId: goods.id,
    productPic: line.pic,
    productName: line.name,
    productAttr: JSON.stringify(line.attributes),
    payAmount: pay / 100,
    totalAmount: total / 100,
    productQuantity: quantity,
    logisticsId: parcel,
    ...(application && {
      refundStatus: application.status,
      refundStatusCh: goodsRefundState(world, application).applyStatusCh,
      returnApplyId: application.id,
    }),
    createTime: timeText(order.createTime),
    returnableUntil: timeText(returnableUntil(order, line)),
    commentCounts: reviews.length,
    isAnswered: reviews.some(({ reply }) => reply),
  }
}

/**
 * The order without its lines. The result depends on who asks: the amount of the whole bill, and
 * whether the receiver can still be changed, differ between the buyer and others.
 */
function mallOrder({ world, me }: Call, order: Order): MallOrder {
  const { bill, shop, lines } = order
  // Gives the progress in logisticNum: with one line in a parcel, one waiting and one refunded
  // before shipping, it reads 1/2. A line refunded after shipping stays on both sides, so the
  // first number cannot exceed the second. Before the first parcel the text is empty.
  const shipped = lines.filter(({ parcel }) => parcel)
  // What was refunded before it was shipped need not go out.
  const due = lines.filter(({ parcel, refunded }) => parcel || !refunded)
  // What he buys elsewhere is no matter of a shop.
  const isTogether = order.memberId === me.id && order.status === ORDER_UNPAID && bill.amount > order.pay
  // A refusal from receiverRefusal fixes the receiver for everybody, whereas a change already made
  // fixes it for the buyer alone. payAmount is what the order costs, billAmount what paidFor works
  // out for it.
  return {
    id: order.id,
    billOrderId: bill.billOrderId,
    orderSn: order.sn,
    status: order.status,
    statusCh: orderStatusWords[order.status],
    memberId: order.memberId,
    adminId: world.shops.adminId(shop),
    shopId: shop.id,
    shopName: order.shopName,
    ...receiverRow(order),
    isSendable: lines.some(line => isSendable(order, line)),
    isReceiverFixed: !!world.orders.receiverRefusal(order) || (order.memberId === me.id && order.receiverChanged),
    totalAmount: sum(lines, ({ total }) => total) / 100,
    freightAmount: order.freight / 100,
    vipAmount: sum(lines, ({ vip }) => vip) / 100,
    discountAmount: sum(lines, ({ promoted, coupon }) => promoted + coupon) / 100,
    payAmount: order.pay / 100,
    ...(isTogether && { togetherAmount: bill.amount / 100 }),
    totalQuantity: sum(lines, ({ quantity }) => quantity),
    createTime: timeText(order.createTime),
    logisticNum: shipped.length ? `${shipped.length}/${due.length}` : '',
    applyBillStatus: order.invoiceId ? 1 : 0,
    applyBillId: order.invoiceId,
    billAmount: paidFor(order) / 100,
  }
}

const withItems = (call: Call, order: Order): MallOrder => ({
  ...mallOrder(call, order),
  orderItems: order.lines.map(line => orderItem(call, order, line)),
})

/** Buyer, seller and administrators may look at an order; everybody else is told that there is none. */
const isVisible = (call: Call, { memberId, shop }: Order) =>
  [memberId, shop.memberId].includes(call.me.id) || call.oversees(asPerson(memberId), shop)
/**
 * A forbidden order takes the same way through found as a missing one, so the reply does not
 * reveal that it exists.
 */
const visibleOrder = (call: Call, order: Order) => found(isVisible(call, order) ? order : undefined, '订单')
const orderOf = (call: Call) => visibleOrder(call, call.world.orders.bySn(call.text('orderSn')))

/** To whom the buyer has sent his order in a talk, he has shown what he bought, and not where it goes. */
function shownOrder(call: Call, order: Order) {
  // The proof is the exact text of an earlier message from the buyer to the asker. For bill 7 and
  // order 9 that is an order tag holding 7,9, so this format has to match what the talks store.
  const { people, chats } = call.world
  const isSent = chats.hasSent(
    people.byId(order.memberId),
    call.me,
    `<order>${order.bill.billOrderId},${order.id}</order>`,
  )
  // Without such a message the usual rule applies, and a stranger is told there is no such order.
  return isSent ? order : visibleOrder(call, order)
}
/**
 * Spread over a finished row to blank the receiver, so it must come after the row and name every
 * receiver field the row carries.
 */
const nowhere: OrderReceiver = { receiverName: '', receiverPhone: '', regionCh: '', receiverDetailAddress: '' }

/** An order of the asking buyer. */
const bought = ({ world, me }: Call, id: number) =>
  found(
    world.orders.all.find(order => order.id === id && order.memberId === me.id),
    '订单',
  )

/** The own orders, or as a seller those of one buyer in the own shops. */
function buyersOrders(call: Call) {
  // Without a memberId the asker is the buyer. With one, the orders of that person are cut down to
  // those from shops of the asker, so nobody reads the purchases a person made elsewhere.
  const { world, me } = call
  const buyerId = call.number('memberId')
  const buyer = buyerId ? world.people.named(buyerId) : me
  const orders = world.orders.all.filter(order => order.memberId === buyer.id)
  // Hiding an order affects the buyer's own list only; the seller goes on seeing it.
  return buyer === me ? orders.filter(({ hidden }) => !hidden) : orders.filter(({ shop }) => shop.memberId === me.id)
}

/** Orders to sell: of the own shops, or as an administrator of all that the user looks after. */
function soldOrders(call: Call) {
  const { world, me } = call
  // Being an administrator is not enough: the request must also ask for the admin role. Otherwise
  // an administrator gets the orders of his own shops like any seller.
  if (!call.has(...administrators) || call.text('role') !== 'admin')
    return world.orders.all.filter(order => order.shop.memberId === me.id)
  return world.orders.all.filter(({ shop }) => call.oversees(shop))
}

/**
 * Adds the buyer's face and name to the full row. productCounts counts pieces, not lines: two of
 * one article and one of another make 3, while productPics has one picture per line.
 */
function sellerOrder(call: Call, order: Order): SellerOrder {
  const buyer = call.world.people.byId(order.memberId)
  const row = withItems(call, order)
  return {
    ...row,
    userPhoto: buyer.icon,
    userName: buyer.nickname,
    timeCh: agoText(order.createTime),
    productCounts: row.totalQuantity,
    productPics: order.lines.map(({ pic }) => pic).join(','),
  }
}

/**
 * The keywords are held against the order number, the shop, the receiver's name and phone, and the
 * product names as they stand on the lines.
 */
const holds = (call: Call, { sn, shopName, lines, receiver }: Order) =>
  matches(call.text('keywords'), sn, shopName, receiver.name, receiver.phone, ...lines.map(({ name }) => name))

/**
 * Brings a service order into the row shape of goods orders. An order that lists no goods still
 * counts as 1, and goods without a picture are left out so that the joined list has no gaps.
 */
function servedRow({ world, me }: Call, need: Need): RoleServiceOrder {
  const { orderFee, orderStatusCh, goods } = orderRow(world, need, me)
  const pics = goods.map(({ goodsPic }) => goodsPic).filter(Boolean)
  const { name, photo } = customerOf(need)
  return {
    id: need.orderId,
    orderId: need.orderId,
    userPhoto: photo,
    userName: name,
    timeCh: agoText(need.createTime),
    pic: needPicture(world, need) ?? '',
    productCounts: Math.max(1, goods.length),
    orderFee,
    orderStatusCh,
    productPics: pics.join(','),
  }
}

/**
 * Only a parcel that goes out by a dispatch order has a state to tell; it is worked out from that
 * service order at the time of asking.
 */
const deliveryState = ({ world }: Call, { dispatchOrderId }: Parcel) =>
  dispatchOrderId ? serviceStatusWords[stateOf(world.serviceOrders.byId(dispatchOrderId))] : undefined

/**
 * Reviews one order line. Only the buyer may do so, and the order itself must allow the review
 * step before the form is looked at.
 */
function comment(call: Call) {
  const { world, me } = call
  const form = call.body as OrderComment
  const { order, line } = world.orders.line(Number(form.orderItemId))
  if (order.memberId !== me.id) throw new Refused('没有权限')
  takeStep(order, 'review')
  // A line takes two reviews at most, a first and a later one; a third attempt is refused with the
  // number already there.
  const earlier = world.reviews.of(line.goods.id).filter(({ lineId }) => lineId === line.id)
  if (earlier.length >= 2) throw movedOn('您已评价过该商品', earlier.length)
  // Text and pictures arrive in one string, the pictures between images tags. The split puts what
  // precedes the first tag into text and what lies between the tags into pics; anything after the
  // closing tag is dropped. Without tags, pics is empty.
  const [text, pics = ''] = String(form.content ?? '').split(/<\/?images>/)
  // A missing score becomes NaN and fails the integer test, as 4.5 does.
  const score = Number(form.score)
  if (!text.trim()) throw new Refused('请输入评价')
  if (!Number.isInteger(score) || score < 1 || score > 5) throw new Refused('请选择评分')
  // Overlong input is cut, not refused: 500 characters, three pictures, four tags. The lineId is
  // what ties the review to its order line for orderItem and for the seller's reply.
  world.reviews.add({
    goodsId: line.goods.id,
    memberId: me.id,
    orderSn: order.sn,
    lineId: line.id,
    score,
    content: text.trim().slice(0, 500),
    pics: textList(pics).slice(0, 3),
    tags: textList(form.tag).slice(0, 4),
    anonymous: !!form.anonymous,
    attr: JSON.stringify(line.attributes),
  })
  return 1
}

function buyAgain(call: Call): BuyAgainReply {
  const { world, path } = call
  const order = visibleOrder(call, world.orders.bySn(path.orderSn))
  // A line keeps the variant it was bought in, even if the goods no longer offer it. So the goods
  // must be on sale, still list this very variant, and have stock of it.
  const list = order.lines.map(({ name, pic, goods, sku }) => ({
    productId: goods.id,
    skuId: sku.id,
    isSaleable:
      world.goods.isSaleable(goods) && goods.skus.includes(sku) && sku.stock > 0 ? (1 as const) : (0 as const),
    productPic: pic,
    productName: name,
  }))
  // The code tells how many lines are gone. Of three lines, none gone gives 0, one gives 1, two
  // give N and three give A. All gone is tested before one gone, so an order with a single
  // unavailable line yields A.
  const gone = list.filter(({ isSaleable }) => !isSaleable).length
  return { noSaleCounts: !gone ? '0' : gone === list.length ? 'A' : gone === 1 ? '1' : 'N', list }
}

export const orderRoutes: Routes = {
  'GET /mall/order/list': call => {
    const [billOrderId, shopId] = [call.number('billOrderId'), call.number('shopId')]
    const tab: OrderListFilter = call.number('status') ?? OrderListFilter.all
    // Filters that are not given let everything pass, and all that are given must hold together.
    const orders = buyersOrders(call).filter(
      order =>
        isOnTab(tab, order) &&
        (!billOrderId || order.bill.billOrderId === billOrderId) &&
        (!shopId || order.shop.id === shopId) &&
        holds(call, order),
    )
    return call.pageOf(orders, order => withItems(call, order))
  },
  'GET /mall/order/detail': call => {
    const [billOrderId, id] = [call.number('billOrderId'), call.number('id')]
    // A bill can cover several orders. Without an id the first one found under the bill is shown.
    const order = found(
      call.world.orders.all.find(order => order.bill.billOrderId === billOrderId && (!id || order.id === id)),
      '订单',
    )
    // Refuses anybody who neither may see the order nor was sent it. The next line then blanks the
    // receiver for those who got here through a talk alone.
    const row = mallOrder(call, shownOrder(call, order))
    return isVisible(call, order) ? row : { ...row, ...nowhere }
  },
  'GET /mall/order/detail/items': call => {
    const order = shownOrder(call, call.world.orders.bySn(call.text('orderSn')))
    return call.pageOf(order.lines, line => orderItem(call, order, line))
  },
  'GET /mall/order/detail/logistics': call => {
    const { parcels, lines } = orderOf(call)
    // The rows of the parcel's journey travel as a JSON string inside the reply. Pictures are
    // those of the lines packed in this parcel, so an order split into two parcels shows each with
    // its own goods.
    return call.pageOf(parcels, (parcel): LogisticsPackage => ({
      id: parcel.id,
      typeCh: shipWayNames[parcel.type],
      datas: JSON.stringify(parcelRows(parcel, deliveryState(call, parcel))),
      pics: lines
        .filter(({ id }) => parcel.lineIds.includes(id))
        .map(({ pic }) => pic)
        .join(','),
      orderItemIds: parcel.lineIds.join(','),
    }))
  },
  'GET /mall/order/detail/notes': (call): OrderNote[] => {
    const { note, createTime, lines } = orderOf(call)
    const productPics = lines.map(({ pic }) => pic).join(',')
    return note ? [{ note, createTime: timeText(createTime), productPics }] : []
  },
  'GET /mall/order/buy/again/:orderSn': buyAgain,

  'POST /mall/order/cancelUserOrder': ({ world, me, body }) => {
    // Cancels by bill, so the id here is that of the bill and not of a single order.
    world.bills.cancel(Number(body.billOrderId), me)
    return 1
  },
  'POST /mall/order/confirmReceiveOrder': call => {
    // The field is named after the bill, but bought compares it with the id of the order itself.
    call.world.orders.receive(bought(call, Number(call.body.billOrderId)))
    return 1
  },
  'POST /mall/order/deleteOrder': ({ world, me, body }) => {
    // Without an id, every order of the asker under this bill is meant.
    const orders = world.orders.all.filter(
      order =>
        order.memberId === me.id &&
        order.bill.billOrderId === Number(body.billOrderId) &&
        (!body.id || order.id === Number(body.id)),
    )
    if (!orders.length) throw new Refused('订单不存在')
    // Two loops on purpose: should the step throw for one order, none of them has been hidden yet.
    for (const order of orders) takeStep(order, 'remove')
    for (const order of orders) order.hidden = true
    return orders.length
  },
  'POST /mall/order/update/receiverInfo': call => {
    const { world, me, body } = call
    // The address is taken from the asker's own address book, also when a seller redirects an
    // order.
    const address = found(addressOf(me, body.addressId), '收货地址')
    const order = world.orders.find(Number(body.orderId))
    // The shop's owner and the buyer go through different rules. An unknown order fails this test
    // and ends in bought, which reports it as not found.
    if (order?.shop.memberId === me.id) world.orders.redirect(order, address)
    else world.orders.changeReceiver(bought(call, Number(body.orderId)), address)
    return 1
  },

  'POST /mall/order/comment': comment,
  'POST /mall/order/comment/reply': ({ world, me, body }) => {
    const review = world.reviews.byId(Number(body.id))
    // The goods may be gone by now; whom they were bought from stands in the order.
    const { shop } = review.lineId ? world.orders.line(review.lineId).order : world.goods.byId(review.goodsId)
    if (shop.memberId !== me.id) throw new Refused('没有权限')
    const reply = words(body.content, '请输入回复')
    // A review need not belong to an order line. The first test keeps such reviews from being
    // taken for siblings merely because both lack a lineId.
    const ofItem = world.reviews.of(review.goodsId).filter(({ lineId }) => lineId && lineId === review.lineId)
    // One reply serves all reviews of a line, so an answer to the first also closes the later one.
    if ([review, ...ofItem].some(({ reply }) => reply)) throw new Refused('您已回复过该评价')
    review.reply = reply.slice(0, 500)
    return 1
  },

  'GET /mall/user/order/select': (call): SelectOption[] => {
    // For the seller role these are the orders won by promotion, not those of the asker's shops.
    const orders = call.text('role') === 'seller' ? wonOrders(call).map(([{ order }]) => order) : soldOrders(call)
    // Object keys are strings, hence the conversion before comparing. States without orders stay
    // in the list with a count of 0.
    const states = Object.entries(orderStatusWords).map(([state, name]) => ({
      name,
      value: Number(state),
      count: orders.filter(({ status }) => status === Number(state)).length,
    }))
    return [{ name: '全部', value: 'ORDER_COUNTS', count: orders.length }, ...states]
  },
  'GET /mall/order/sell/order': call => {
    const state = call.number('orderStatus')
    // The state is compared with undefined and not tested for truth, so that a state of 0 would
    // filter as well.
    const orders = soldOrders(call).filter(
      order => (state === undefined || order.status === state) && call.within(order.createTime) && holds(call, order),
    )
    return call.pageOf(orders, order => sellerOrder(call, order))
  },
  /** All at once: the request carries no page number. */
  'GET /mall/order/wait/send': call => {
    const order = visibleOrder(call, call.world.orders.byId(call.number('orderId')))
    const lines = order.lines.filter(line => isSendable(order, line))
    // The row's id is already that of the line; orderItemId repeats it under the name this list
    // uses. sendStatus is the opposite of isWithShop.
    const rows = lines.map((line): WaitingItem => {
      const item = orderItem(call, order, line)
      return { ...item, orderItemId: line.id, orderSn: order.sn, sendStatus: !isWithShop(line) }
    })
    return call.page(rows, 200, 1)
  },
  'POST /mall/order/send/out': ({ world, me, body }) => {
    const order = world.orders.bySn(String(body.orderSn))
    // Only the owner of the shop ships. An administrator may look at the order but is refused
    // here.
    if (order.shop.memberId !== me.id) throw new Refused('没有权限')
    world.orders.shipAsRead(order, me, body)
    return 1
  },
  'GET /mall/order/rel/dispatch': call => {
    // Whoever may see the order can ask, but gets only the deliveries he ordered himself; for
    // others the list is empty.
    const own = call.world.serviceOrders.deliveriesOf(orderOf(call)).filter(({ member }) => member === call.me)
    return own.map((need): DeliveryOrder => ({
      orderId: need.orderId,
      title: need.title,
      serveTypeCh: call.world.services.kinds.get(need.serveType)?.serveTypeName ?? '',
      orderStatus: stateOf(need),
      orderStatusCh: stateWord(call.world, need, call.me),
      orderFee: orderFee(need),
      billOrderId: need.bill?.billOrderId,
    }))
  },
  'GET /mall/service/order/list': call => {
    const status = call.number('orderStatus')
    // The state of a service order is computed by stateOf, so the filter asks for it instead of
    // reading a field.
    const orders = trade(call).needs.filter(
      need =>
        (status === undefined || stateOf(need) === status) &&
        call.within(need.createTime) &&
        matches(call.text('keywords'), need.title, need.remarks, need.member.nickname),
    )
    return call.pageOf(orders, need => servedRow(call, need))
  },
}
