/** Service orders as each side reads them. */
import {
  AfterSaleKind,
  AfterSaleOrderType,
  AfterSaleStatus,
  afterSaleWords,
  type AfterSaleApply,
  type AfterSaleItem,
} from '../../src/types/afterSales'
import type { KeyValueRow } from '../../src/types/options'
import {
  AppointmentReply,
  ServiceFlowCode as Flow,
  ServiceOrderStatus as Status,
  ServiceOrderType as Type,
  serviceStatusWords,
  type Offer,
  type OrderCustomer,
  type OrderRefund,
  type OrderWorkman,
  type ServiceOrder,
  type ServiceOrderRow,
} from '../../src/types/serviceOrders'
import { ServicePlace } from '../../src/types/services'
import { now } from '../clock'
import { agoText, dayText, span, timeText } from '../format'
import type { World } from '../world'
import { sum } from '../sums'
import { appealableUntil, isUndecided } from '../world/afterSales'
import type { Member } from '../world/people'
import { distanceFrom } from '../world/places'
import {
  canBeAppealed,
  changeTime,
  goodsOf,
  offersMade,
  orderedFrom,
  piecesOf,
  refundableFees,
  siteOf,
  wasAppealed,
  type Need,
  type Refund,
  type StoredOffer,
} from '../world/serviceOrderRecords'
import { canTake, stateOf } from '../world/serviceOrderSteps'
import { isWorkman } from '../world/workmen'

/** How an application for a refund stands: what was agreed to or granted goes on until the money is back. */
export function refundState(
  { refunds }: World,
  { id, status, isGranted }: Pick<Refund, 'id' | 'status' | 'isGranted'>,
  refundDue = refunds.isDue(id),
) {
  const isDenied = status === AfterSaleStatus.AFTERSALE_APPEAL_DONE && !isGranted
  const decided = isDenied ? '申诉未通过' : isGranted ? '申诉成功' : ''
  const applyStatusCh = refundDue ? [decided, '退款中'].filter(Boolean).join('，') : decided || afterSaleWords[status]
  return { applyStatus: status, applyStatusCh, refundDue, ...(isDenied && { isDenied }) }
}
const canAppeal = (need: Need, refund: Refund) => canBeAppealed(refund) && canTake('appeal', need)
const isPublic = (step: Flow) => [Flow.FLOW_PUBLISHED, Flow.FLOW_ORDER_SUBMITTED, Flow.FLOW_PAID].includes(step)
const serveTimes = ['', '随时', '工作日', '周末']

/** What is to be paid or, once all is, what was and did not go back; a cancelled order keeps the sum that it had. */
export function orderFee({ due, fees, offers, status }: Need) {
  if (due !== undefined) return due / 100
  if (fees.length) {
    const kept = fees.filter(fee => !fee.refundTime)
    return sum(kept.length || status !== Status.SERVICE_CANCELLED ? kept : fees, fee => fee.amount) / 100
  }
  return offers.some(offer => !offer.price) ? 0 : undefined
}

/**
 * Who bids sees what he asked for himself, and before that the budget. What was agreed with the one who offered best is
 * no matter of the others.
 */
function bidderFee({ status, due, offers }: Need, bidder: Member) {
  const own = offers.findLast(({ workman }) => workman.member === bidder)
  const fee = own ? own.price : status === Status.SERVICE_WAIT_OFFER && due
  return fee === false || fee === undefined ? undefined : fee / 100
}

const isSide = (world: World, need: Need, viewer: Member) =>
  [need.member, need.workman?.member].includes(viewer) || world.serviceOrders.oversees(need, viewer)

/** What an order's state is called: nobody comes to who goes to the shop himself, and nobody pays what costs nothing. */
export function stateWord(world: World, need: Need, viewer: Member) {
  const { servicePlace } = need
  const status = stateOf(need)
  if (status === Status.SERVICE_BOOKED && servicePlace === ServicePlace.inShop) return '待到店'
  if (status === Status.SERVICE_WAIT_PAY && need.due === 0) return '待确认'
  // Other workmen can still bid.
  const isOffered = offersMade(need).some(({ workman }) => workman.member === viewer || isSide(world, need, viewer))
  return status === Status.SERVICE_WAIT_OFFER && isOffered ? '已报价' : serviceStatusWords[status]
}

/** How an order stands for a viewer: a workman who has refused it, or was not the one to get it, has no part in it. */
function stateFor(world: World, need: Need, viewer: Member) {
  const { workman, named } = need
  const hasRefused = named.some(
    ({ workman, accepted }) => workman.member === viewer && accepted === AppointmentReply.APPOINTMENT_REFUSED,
  )
  if (!isSide(world, need, viewer) && (workman || hasRefused))
    return { orderStatus: Status.SERVICE_INACTIVE, orderStatusCh: hasRefused ? '已拒接' : '已被接单', workmanId: 0 }
  return {
    orderStatus: stateOf(need),
    orderStatusCh: stateWord(world, need, viewer),
    workmanId: workman?.workmanId ?? 0,
  }
}

/** Until when somebody has to come for a need. Once a workman has been there or that day is over, it binds him no more. */
const hasLastDay = ({ workman, startTime, validDate }: Need) => !workman || (!startTime && validDate >= dayText(now()))

/** What the list and the detail have in common, as this viewer sees it. */
function common(world: World, need: Need, viewer: Member) {
  // What was asked back is between its sides. The one to be decided leads, then the newest.
  const refunds = (isSide(world, need, viewer) ? [...need.refunds] : [])
    .reverse()
    .sort((one, other) => Number(isUndecided(other)) - Number(isUndecided(one)))
    .map((refund): OrderRefund => {
      const { applyStatus, applyStatusCh, refundDue } = refundState(world, refund)
      const applyFee = refundAmount(world, refund)
      const mayJudge = world.oversight.mayJudge(viewer, need.workman, need.member.id)
      const isAppealable = canAppeal(need, refund)
      return { applyId: refund.id, applyStatus, applyStatusCh, refundDue, applyFee, mayJudge, isAppealable }
    })
  const isViewer = ({ workman }: { workman: { member: Member } }) => workman.member.id === viewer.id
  const isRival = need.type === Type.SERVICE_TYPE_BIDDING && !isSide(world, need, viewer)
  return {
    orderId: need.orderId,
    ...stateFor(world, need, viewer),
    orderType: need.type,
    title: need.title,
    orderFee: isRival ? bidderFee(need, viewer) : orderFee(need),
    billOrderId: need.bill?.billOrderId,
    tenderLimit: `${offersMade(need).length},${need.tenderLimit}`,
    validDateCh: hasLastDay(need) ? `${need.validDate} 截止` : '',
    orderServeTimeCh: need.startTime ? span(+(need.endTime ?? now()) - +need.startTime) : '',
    commentCounts: world.serviceOrders.reviewsOf(need).length,
    offerStatus: offersMade(need).some(isViewer) ? 1 : 0,
    appointStatus: need.named.some(isViewer) ? 1 : 0,
    secondServeStatus: need.offers.some(offer => offer.isSecond) ? 1 : 0,
    hasStopped: need.workman && !world.services.isInBusiness(need.workman),
    isRefundable: need.member === viewer && refundableFees(need).length > 0,
    returnApplies: refunds.length ? JSON.stringify(refunds) : undefined,
  }
}

/** How far a workman has to go from where he serves; nobody else reads it. */
function wayTo({ workmen }: World, need: Need, viewer: Member) {
  if (viewer === need.member || !isWorkman(viewer) || need.servicePlace === ServicePlace.inShop) return undefined
  const { regionCode, lal } = siteOf(need)
  return distanceFrom(workmen.doing(viewer, need.serveType).region, { region: regionCode, lal })
}

/** As whom its customer knows who serves: what he was called then, unless he has left. */
export function faceOf({ people }: World, need: Need) {
  const { meal, workman, workmanFace } = need
  return meal?.shop ?? (workman && !people.hasLeft(workman.memberId) ? workmanFace : orderedFrom(need))
}

/** As whom its workman knows who has ordered: a shop has its goods delivered under its own name. */
export function customerOf({ member, delivery }: Need) {
  const shop = delivery?.order.shop
  return {
    name: shop?.name ?? member.nickname,
    photo: shop?.photo || member.icon,
    tel: shop && (shop.tel || member.phone),
    shop,
  }
}

export function orderRow(world: World, need: Need, viewer: Member): ServiceOrderRow {
  const isOwner = need.member.id === viewer.id
  const face = faceOf(world, need)
  const goods = goodsOf(need)
  const customer = customerOf(need)
  return {
    ...common(world, need, viewer),
    serveTypeName: world.services.kinds.get(need.serveType)?.serveTypeName ?? '',
    orderTime: timeText(need.createTime),
    orderTimeCh: span(+now() - +need.createTime),
    range: wayTo(world, need, viewer),
    // Each side sees the other one.
    userPhoto: isOwner ? '' : customer.photo,
    userName: isOwner ? '' : customer.name,
    workmanPhoto: face?.photo ?? '',
    workmanName: face?.name ?? '',
    appointWorkmanCounts: need.named.length,
    products: goods.filter(entry => entry.productId),
    goods,
  }
}

export function orderDetail(world: World, need: Need, viewer: Member): ServiceOrder {
  const { member, workman, delivery, bookingTime } = need
  const site = siteOf(need)
  const goods = goodsOf(need)
  // How to reach the customer is for the workman who has the order, not for everybody who could take it.
  const isAtWork = workman?.member.id === viewer.id && need.status !== Status.SERVICE_CANCELLED
  const knowsCustomer = member.id === viewer.id || isAtWork || world.serviceOrders.oversees(need, viewer)
  // Who has booked a room was promised that its host doesn't read his number.
  const isProtected = isAtWork && !!need.booking && world.services.isRoom(need.booking.service)
  const [tel, address, lal, receiverName] = knowsCustomer
    ? [isProtected ? '' : site.tel, site.address, site.lal, site.receiverName]
    : [site.tel.replace(/^(\d{3})\d+(\d{4})$/, '$1****$2'), '', '', '']
  const { name, photo, shop: sender, tel: ofShop } = customerOf(need)
  const customer: OrderCustomer = {
    memberId: member.id,
    nickname: name,
    icon: photo,
    // Beside a shop's name stands its own number; that of who gets the goods is told with his address.
    tel: ofShop ?? tel,
    address,
    lal,
    ...(sender && {
      pickUp: { regionText: world.regions.path(sender.region, '-'), address: sender.address, lal: sender.lal ?? '' },
    }),
  }
  const served = orderedFrom(need)
  const face = faceOf(world, need)
  const shop = need.meal?.shop
  const holder: OrderWorkman | undefined = served && {
    workmanId: served.workmanId,
    nickname: face?.name ?? served.name,
    icon: face?.photo ?? served.photo,
    tel: shop?.tel ?? served.tel,
    score: world.workmen.score(served.workmanId),
    identify: served.member.realIdentify ? 1 : 0,
    shopId: shop?.id,
  }
  const facts: KeyValueRow[] = [
    bookingTime
      ? { key: '预约时间', value: bookingTime }
      : { key: '服务时间', value: serveTimes[need.expectServeTime] },
    { key: delivery ? '收货人姓名' : '联系人', value: receiverName },
    ...(tel ? [{ key: '联系电话', value: tel, type: 2 } as const] : []),
    { key: delivery ? '收货地址' : '服务地址', value: address, showAll: true },
    ...(lal ? [{ key: '位置', value: lal, type: 1 } as const] : []),
  ]
  // Where the forms asked for the same, it is read once.
  const isTold = (answer: KeyValueRow) => facts.some(({ key, value }) => key === answer.key && value === answer.value)
  const shared = common(world, need, viewer)
  return {
    ...shared,
    // Who hasn't the order yet sees none of the facts below, but has to know when.
    remarks: (need.booking && bookingTime ? `预约时间：${bookingTime}，` : '') + need.remarks,
    serveType: need.serveType,
    serveTypeCh: world.services.kinds.get(need.serveType)?.serveTypeName ?? '',
    regionCode: site.regionCode,
    regionText: world.regions.path(site.regionCode, '-'),
    address,
    lal,
    tel,
    receiverName,
    expectServeTime: need.expectServeTime,
    validDate: need.validDate,
    createTimeCh: timeText(need.createTime).slice(0, 16),
    workman: shared.workmanId || !workman ? holder && JSON.stringify(holder) : undefined,
    user: JSON.stringify(customer),
    followStatus: workman && world.follows.isFollowing(viewer.id, workman.member.id) ? 1 : 0,
    appointWorkmans: need.named.length
      ? JSON.stringify(need.named.map(({ workman }) => ({ value: workman.workmanId, name: workman.name })))
      : undefined,
    goods: goods.length ? JSON.stringify(goods) : undefined,
    // What was said and shown on the way is for the two sides.
    flows: JSON.stringify(
      knowsCustomer || workman?.member === viewer ? need.flows : need.flows.filter(({ curFlow }) => isPublic(curFlow)),
    ),
    datas: knowsCustomer
      ? [{ templateName: '派单', dataValues: [...facts, ...need.answers.filter(answer => !isTold(answer))] }]
      : [],
  }
}

export function offerRow(world: World, { workman, price, time, remarks, feeList }: StoredOffer): Offer {
  return {
    ...workmanLine(world, workman),
    offerPrice: price / 100,
    createTime: timeText(time),
    createTimeCh: `${span(+now() - +time)}前`,
    feeList,
    remarks,
  }
}
export const workmanLine = (world: World, { workmanId, member, name, photo }: StoredOffer['workman']) => ({
  workmanId,
  workmanName: name,
  workmanPhoto: photo,
  score: world.workmen.score(workmanId),
  identify: member.realIdentify ? 1 : 0,
})

export const needPicture = (world: World, need: Need) =>
  goodsOf(need).find(({ goodsPic }) => goodsPic)?.goodsPic ?? world.services.kinds.get(need.serveType)?.icon

/** In yuan: what is asked for or, by a ruling, goes back. */
const refundAmount = ({ refunds }: World, { id, fee, isGranted }: Refund) =>
  ((isGranted && refunds.amountOf(id)) || fee.amount) / 100

/** A refund application in the form that all after-sales share. */
export const refundApplication = (world: World, need: Need, refund: Refund): AfterSaleApply => ({
  id: refund.id,
  ...refundState(world, refund),
  refundStatusCh: refundState(world, refund).applyStatusCh,
  timeCh: agoText(changeTime(refund)),
  refundReason: refund.refusal,
  appealStatus: refund.status >= AfterSaleStatus.AFTERSALE_APPEALING ? 1 : undefined,
  isForPlatform: wasAppealed(need),
  isAppeal: canAppeal(need, refund),
  appealUntil: dayText(appealableUntil({ changeTime: changeTime(refund) })),
  type: AfterSaleKind.AFTERSALE_REFUND_ONLY,
  orderType: AfterSaleOrderType.AFTERSALE_SERVICE,
  orderItem: JSON.stringify({
    图片: needPicture(world, need),
    名称: need.title,
    数量: piecesOf(need),
  } satisfies AfterSaleItem),
  orderSn: String(need.orderId),
  orderId: need.orderId,
  applyFee: refundAmount(world, refund),
  reason: refund.reason,
  description: refund.reason,
  createTime: timeText(refund.time),
  proofPics: refund.pic,
  flows: JSON.stringify(refund.flows),
  userPhoto: need.member.icon,
  userName: need.member.nickname,
})
