/** Refunds as buyers ask for them and as sellers and administrators decide them. */
import {
  AfterSaleOrderType,
  AfterSaleStatus,
  afterSaleWords,
  type AfterSaleApply,
  type AfterSaleForm,
  type AfterSaleItem,
  type AfterSaleReason,
  type AfterSaleRow,
  type RefundAgreement,
} from '../../src/types/afterSales'
import type { SelectOption } from '../../src/types/options'
import { administrators } from '../../src/types/user'
import { now } from '../clock'
import { agoText, cents, dayText, timeText, yuan } from '../format'
import type { Call, Routes } from '../kit'
import { Refused, checkRead, found, movedOn } from '../refused'
import { matches } from '../search'
import { words } from '../shapes'
import type { World } from '../world'
import {
  appealableUntil,
  isAppealable,
  isSellersTurn,
  isUndecided,
  isWithShop,
  refundOf,
  type Application,
} from '../world/afterSales'
import { afterSaleOf, isReturnable, returnableUntil } from '../world/orderSteps'
import { asPerson, type Owned } from '../world/roles'
import { changeTime } from '../world/serviceOrderRecords'
import { refundApplication, refundState } from './serviceOrderViews'

const { AFTERSALE_REVIEWING, AFTERSALE_DONE, AFTERSALE_REFUSED } = AfterSaleStatus

/**
 * Ties the stored type to its label and to the value that the filter sends. `refundRow` looks up
 * the label without a fallback, so a new order type needs its entry here before refunds of it can
 * be listed.
 */
const orderTypes = [
  { type: AfterSaleOrderType.AFTERSALE_GOODS, name: '商品订单', value: 'APPLY_PROD_ORDER' },
  { type: AfterSaleOrderType.AFTERSALE_SERVICE, name: '服务订单', value: 'APPLY_SERV_ORDER' },
]

/**
 * The common shape of refunds of goods and of services, so that both can be sorted, filtered and
 * checked alike. Only `apply` goes out to the page; the other fields serve access checks and
 * sorting.
 */
interface Filed {
  apply: AfterSaleApply
  /** Who applies, and who decides, with the role in which he has sold. */
  memberId: number
  seller?: Owned
  time: Date
}

/** What became of a refund that the platform had granted, and that was not paid. */
function refusedGrant({ isRuled, status, carrier }: Application) {
  // Only an application that a ruling has filed and that ended refused gets words of its own. The
  // carrier tells the two endings apart: with one the goods were on their way and the seller
  // declined them, without one they were never sent.
  if (!isRuled || status !== AFTERSALE_REFUSED) return undefined
  return carrier ? '商家拒绝退货' : '未退货，已结束'
}
/**
 * Follows the chain of rulings to its end: if A was granted by B and B by C, the result is C. An
 * application without a grant is its own last one. The chain must not lead back to itself, or this
 * would not end.
 */
const lastGranted = (application: Application): Application =>
  application.granted ? lastGranted(application.granted) : application

/** How an application stands, in words that say whose turn it is. */
export function goodsRefundState(world: World, application: Application): ReturnType<typeof refundState> {
  const { granted, carrier } = application
  // `refundState` gets a copy with the flag added, so the stored application stays as it is.
  const state = refundState(world, { ...application, isGranted: !!granted })
  if (!granted) {
    const told = isSellersTurn(application) && carrier ? '待商家收货' : refusedGrant(application)
    return told ? { ...state, applyStatusCh: told } : state
  }
  // What an appeal has won goes back by the application that the last ruling has filed.
  const last = lastGranted(granted)
  // This goes only one level deep, since the last application has no grant of its own and is
  // answered by the branch above.
  const next = goodsRefundState(world, last)
  // Money counts as due while the last application is undecided, and also after that if its own
  // state says so.
  const refundDue = isUndecided(last) || next.refundDue
  const isDone = next.applyStatus === AFTERSALE_DONE && !refundDue
  // Only the words and `refundDue` follow the last application; `applyStatus` stays that of the
  // one asked for. If the last waits for the seller with goods already sent, the text is
  // '申诉成功，待商家收货'; once it is done and nothing is due, it is just '申诉成功'.
  return { ...state, refundDue, applyStatusCh: `申诉成功${isDone ? '' : `，${next.applyStatusCh}`}` }
}

/** Some addresses name their region themselves, others leave it to its field. */
function lineOf({ regionCh, detailAddress }: NonNullable<Application['returnTo']>) {
  // The region's parts are separated by commas, which have to go before the comparison. '浙江省,杭州市'
  // becomes '浙江省杭州市', and an address that begins so is not given it twice. An empty region leaves
  // the address unchanged, as every string starts with the empty one.
  const region = regionCh.replaceAll(',', '')
  return detailAddress.startsWith(region) ? detailAddress : region + detailAddress
}

function goodsRefund({ world }: Call, application: Application): Filed {
  const { id, order, line, status, returnTo, createTime } = application
  const { memberId } = order
  const member = world.people.byId(memberId)
  // Its money may have gone back by a later application.
  const fee = line.refunded ? world.refunds.amountOf(line.application!.id) : refundOf(application)
  // Sent as JSON text in `orderItem`. The keyword search of the list runs over that text, so a
  // change of these keys also changes what can be found.
  const item: AfterSaleItem = {
    图片: line.pic,
    名称: line.name,
    数量: line.quantity,
    SKU: JSON.stringify(line.attributes),
  }
  // An order line points to its newest application, and older ones stay readable. Only the newest
  // may be appealed or followed by another, while an older one names its successor in
  // `nextApplyId`.
  const isLatest = application === line.application
  const state = goodsRefundState(world, application)
  // Amounts are kept in cents and sent in yuan. What the refund exceeds the price of the line by
  // is shown as freight: a fee of 5800 on a line paid with 5000 gives 58 in all, 8 of it freight.
  // `refundStatus` is 1 only when the application is done and no later ruling still owes money.
  const apply: AfterSaleApply = {
    id,
    ...state,
    refundStatus: status === AFTERSALE_DONE && !state.refundDue ? 1 : 0,
    refundStatusCh: state.applyStatusCh,
    timeCh: agoText(application.changeTime),
    refundReason: application.refusal,
    ...(!isLatest && { nextApplyId: line.application?.id }),
    ...(application.appealed && { appealStatus: 1 }),
    isAppeal: isAppealable(application) && isLatest,
    ...(!isWithShop(line) && { appealUntil: dayText(appealableUntil(application)) }),
    mayApplyAgain: isLatest && isReturnable(order, line),
    type: application.kind,
    orderType: AfterSaleOrderType.AFTERSALE_GOODS,
    orderItem: JSON.stringify(item),
    orderItemId: line.id,
    orderSn: order.sn,
    orderId: order.id,
    billOrderId: order.bill.billOrderId,
    applyFee: fee / 100,
    freightFee: (fee - line.pay) / 100,
    reason: application.reason,
    description: application.description,
    createTime: timeText(createTime),
    proofPics: application.proofPics,
    flows: JSON.stringify(application.flows),
    userPhoto: member.icon,
    userName: member.nickname,
    receiverName: returnTo?.name,
    receiverPhone: returnTo?.phone,
    receiverAddress: returnTo && lineOf(returnTo),
    logisticsName: application.carrier,
    expressCode: application.trackingNumber,
  }
  // `time` stays a date for sorting, because the `timeCh` of the row is already text.
  return { apply, memberId, seller: order.shop, time: application.changeTime }
}

/** Refunds of goods and of services, those first with which something was done last. */
export function allRefunds(call: Call): Filed[] {
  const { afterSales, serviceOrders } = call.world
  const services = serviceOrders.refunds().map(({ need, refund }): Filed => ({
    apply: refundApplication(call.world, need, refund),
    memberId: need.member.id,
    seller: need.workman,
    time: changeTime(refund),
  }))
  const goods = afterSales.all.map(application => goodsRefund(call, application))
  // The spread makes a new array, so sorting leaves the stored order alone. Goods come before
  // services when the times are equal, as the sort is stable.
  return [...goods, ...services].sort((one, other) => +other.time - +one.time)
}

/**
 * Both sides are passed on, the buyer as a plain person and the seller with his role, so that the
 * check can take either into account.
 */
const overseesRefund = (call: Call, { memberId, seller }: Filed) => call.oversees(asPerson(memberId), seller)

/** The own applications; as a seller or workman those to decide; as an administrator all within reach. */
export function askedRefunds(call: Call, role = call.text('role')) {
  const { me } = call
  if (!role || role === 'member') return allRefunds(call).filter(({ memberId }) => memberId === me.id)
  // Asking for 'admin' without being an administrator widens nothing: it is then compared like a
  // seller's role, and only refunds that the caller himself has sold can match.
  if (role !== 'admin' || !call.has(...administrators))
    return allRefunds(call).filter(({ seller }) => seller?.memberId === me.id && seller.role === role)
  return allRefunds(call).filter(filed => overseesRefund(call, filed))
}

/**
 * A short form of the application for lists. `askedRefunds` has already decided who may see it, so
 * nothing is checked here.
 */
export const refundRow = ({ apply }: Filed): AfterSaleRow => ({
  applyId: apply.id,
  userPhoto: apply.userPhoto,
  userName: apply.userName,
  timeCh: apply.timeCh,
  orderTypeCh: orderTypes.find(({ type }) => type === apply.orderType)!.name,
  orderItem: apply.orderItem,
  applyFee: apply.applyFee,
  applyStatus: apply.applyStatus,
  applyStatusCh: apply.applyStatusCh,
  refundDue: apply.refundDue,
  reason: apply.reason,
})

function detail(call: Call): AfterSaleApply {
  const { me, world } = call
  // Searches the same list that the overview is built from, so goods and services share one detail
  // page and show the same state in both places.
  const filed = allRefunds(call).find(({ apply }) => apply.id === call.id())
  const isSide = filed && [filed.memberId, filed.seller?.memberId].includes(me.id)
  // A refund that does not exist and one that the caller may not see get the same answer, so the
  // reply does not tell them apart.
  if (!filed || (!isSide && !overseesRefund(call, filed))) throw new Refused('售后信息不存在', 404)
  return { ...filed.apply, mayJudge: world.oversight.mayJudge(me, filed.seller, filed.memberId) }
}

/**
 * The application for the order line that a decision names, which the user may decide. It has to stand as the page shows
 * it: a second tap, or an other phone, must not pay for goods that are still with the buyer.
 */
function toDecide(call: Call) {
  // Starts from the order line and not from an application's id, so a decision lands on the newest
  // application of that line.
  const { order, line } = call.world.orders.line(Number(call.body.orderItemId))
  const application = found(line.application, '售后申请')
  const { status, carrier } = application
  const { memberId, shop } = order
  // The seller decides on his own sales. Anyone else needs the right to judge, and so does a
  // seller who is also the buyer, since he would otherwise grant himself the refund.
  if (shop.memberId !== call.me.id || memberId === shop.memberId) call.judge(shop, memberId)
  // A page that sends no status is taken to have shown an application under review, unless goods
  // are already on their way back, when the present status is accepted. A second tap on agree thus
  // finds the status changed and is turned away.
  checkRead(call.body.applyStatus ?? (carrier ? status : AFTERSALE_REVIEWING), status, '售后申请已处理，请刷新后查看')
  return application
}
/** The buyer's own application. */
function ownApplication({ world, me }: Call, id: unknown) {
  // Id and buyer are checked together, so the application of another member counts as not found.
  // An id that is no number becomes NaN and matches nothing.
  return found(
    world.afterSales.all.find(application => application.id === Number(id) && application.order.memberId === me.id),
    '售后申请',
  )
}

function file(call: Call) {
  const { world, me } = call
  const form = call.body as AfterSaleForm
  const { order, line } = world.orders.line(Number(form.orderItemId))
  // An administrator files nothing here. He gets the id of the application that his ruling
  // created, so the page can go on to it; without such a ruling he is refused.
  if (form.role === 'admin' && world.oversight.mayJudge(me, order.shop, order.memberId)) {
    // What an administrator asks for after his ruling was filed with it.
    if (!line.application?.isRuled) throw new Refused('该申诉没有判定退款')
    return line.application.id
  }
  if (order.memberId !== me.id) throw new Refused('没有权限')
  // The order of the checks decides what the buyer is told: first whether the order is his, then
  // whether a refund was asked for already, then the deadline, and the reason last. All of them
  // come before anything is filed.
  const earlier = afterSaleOf(line)
  if (earlier) throw movedOn('该商品已申请过售后', earlier.status)
  // The deadline itself still counts as in time, as only a moment after it is refused.
  if (returnableUntil(order, line) < now()) throw new Refused('抱歉，订单已过售后申请时效，如有疑问请联系卖家')
  if (!form.reason) throw new Refused('请选择原因')
  // A longer description is cut to 200 characters and not refused.
  const description = String(form.description ?? '').slice(0, 200)
  const proofPics = String(form.proofPic ?? '')
  return world.orders.fileAfterSale(order, line, String(form.reason), description, { proofPics }).id
}

export const afterSaleRoutes: Routes = {
  'GET /mall/order/return/applies': call => {
    // An unknown or missing type finds no entry and leaves `type` undefined, which switches this
    // filter off.
    const type = orderTypes.find(({ value }) => value === call.text('applyType'))?.type
    const status = call.number('orderStatus')
    const refunds = askedRefunds(call).filter(
      ({ apply }) =>
        (!type || apply.orderType === type) &&
        (!status || apply.applyStatus === status) &&
        matches(call.text('keywords'), apply.orderItem, apply.orderSn, apply.reason, apply.userName),
    )
    return call.pageOf(refunds, refundRow)
  },
  'GET /mall/order/refund/select': (call): SelectOption[] => {
    // Read once, so that all counts come from the same list. It depends on the role alone and not
    // on type or keywords, so a count can be higher than the number of rows in a filtered list.
    const refunds = askedRefunds(call)
    // Object keys are strings, hence the conversion before they are compared with the numeric
    // status.
    const states = Object.entries(afterSaleWords).map(([state, name]) => ({
      name,
      value: Number(state),
      count: refunds.filter(({ apply }) => apply.applyStatus === Number(state)).length,
    }))
    return [{ name: '全部', value: 'REFUND_COUNTS', count: refunds.length }, ...states]
  },
  'GET /mall/order/refund/apply/select': (): SelectOption[] => orderTypes.map(({ name, value }) => ({ name, value })),
  /** Those of the platform, and of the region that looks after the shop. */
  'GET /mall/order/return/apply/reason': call => {
    const { qualifications, orders } = call.world
    const { shop } = orders.line(call.number('orderItemId') ?? 0).order
    return qualifications
      .inUse(entry => entry.type === 'RETURN_REASON' && qualifications.inherits(shop, entry))
      .map(({ id, name }): AfterSaleReason => ({ id, name }))
  },
  'POST /mall/order/return/apply': file,
  'GET /mall/order/return/apply/:id': detail,
  'PUT /mall/order/return/apply/send': call => {
    const { id, logisticsName, expressCode } = call.body
    if (!logisticsName || !expressCode) throw new Refused('请填写物流公司和物流单号')
    const application = ownApplication(call, id)
    call.world.orders.sendBack(application, String(logisticsName), String(expressCode))
    return 1
  },
  'POST /mall/order/refund/agree': call => {
    // Access and status are settled first, then the kind and the amount are compared with what the
    // page showed, and only then does `agree` run.
    const application = toDecide(call)
    // Without a type in the call the application's own kind is used, so the comparison below holds
    // by itself.
    const { type = application.kind, applyFee } = call.body as RefundAgreement
    const { kind } = application
    // In cents, like the converted `applyFee`: a page that showed 58 is compared as 5800. The
    // amount can change between showing and agreeing, for example when the line has become the
    // last of its order and takes the freight along.
    const fee = refundOf(application)
    checkRead(type, kind, '商品已发出，需先同意退货')
    // The last goods of an order take its freight along.
    checkRead(applyFee && cents(applyFee), fee, `退款金额已变为￥${yuan(fee)}，请核对后再同意`)
    call.world.orders.agree(application, call.me, call.body.addressId)
    return 1
  },
  'POST /mall/order/refund/reject': call => {
    // Trimmed before the test, so a reason of blanks alone counts as none.
    const remarks = String(call.body.remarks ?? '').trim()
    if (!remarks) throw new Refused('请输入拒绝退款原因')
    const application = toDecide(call)
    // The last argument is true when someone other than the shop's owner decides, which sets an
    // administrator's refusal apart from the seller's.
    call.world.afterSales.reject(application, remarks, application.order.shop.memberId !== call.me.id)
    return 1
  },
  'POST /mall/order/apply/appeal': call => {
    const { applyId, remarks, pic } = call.body
    const reason = words(remarks, '请输入申诉原因')
    const application = ownApplication(call, applyId)
    const { line } = application
    // Compared by identity. If the buyer has applied again since, the old application can no
    // longer be appealed, and the reply carries the status of the newer one.
    if (line.application !== application) throw movedOn('该商品已重新申请售后', line.application?.status)
    call.world.afterSales.appeal(application, reason, String(pic ?? ''))
    return 1
  },
  'POST /mall/order/resolve/appeal': call => {
    const application = call.world.afterSales.byId(Number(call.body.applyId))
    // Unlike in `toDecide` there is no way round for the shop's owner: an appeal is directed
    // against his decision, so he needs the right to judge like anyone else.
    call.judge(application.order.shop, application.order.memberId)
    call.world.orders.rule(application, call.me, words(call.body.remarks, '请详细说明处理结果'), !!call.body.isRefund)
    return 1
  },
}
