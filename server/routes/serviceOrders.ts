/** Needs, the workmen who take them, and the steps of a service order. */
import type { KeyValueRow } from '../../src/types/options'
import {
  ServiceOrderStatus as Status,
  ServiceOrderType,
  serviceStatusWords,
  type LinkedOrderItem,
  type OrderFee,
  type ServiceOrder,
  type TaskOverview,
} from '../../src/types/serviceOrders'
import { keepsShop, servingRoles, visitingRoles } from '../../src/types/user'
import type { Customer, Workman } from '../../src/types/workman'
import { day, now } from '../clock'
import { dayText, timeText } from '../format'
import type { Call, Routes } from '../kit'
import { idList, textList } from '../lists'
import { Refused, found } from '../refused'
import { matches } from '../search'
import { contactArchiveForm } from '../world/forms'
import { wasPaid, type Order } from '../world/orderSteps'
import { positionOf } from '../world/places'
import { asPerson } from '../world/roles'
import { goodsBought, isAsked, namedIn, offersMade, refundableFees, type Need } from '../world/serviceOrderRecords'
import type { ServiceOrders } from '../world/serviceOrders'
import { isOver, stateOf, tabsOf } from '../world/serviceOrderSteps'
import { offeringRoles } from '../world/workmen'
import { offerRow, orderDetail, orderRow, workmanLine } from './serviceOrderViews'
import { orderItem } from './orders'
import { away, inCity } from './services'

/**
 * Each row is built for the caller as viewer, so the same need can read differently in two
 * members' lists. Keywords are compared with title and remarks only.
 */
function page(call: Call, needs: Need[]) {
  const keywords = call.text('keywords')
  return call.pageOf(
    needs.filter(({ title, remarks }) => matches(keywords, title, remarks)),
    need => orderRow(call.world, need, call.me),
  )
}
/**
 * The done flag splits a customer's needs into the running and the past list. The status is
 * compared with what stateOf works out, not with the stored field, and only undefined switches
 * that filter off, so a status of 0 would still be looked for.
 */
function ownNeeds(call: Call, done: boolean) {
  const status = call.number('orderStatus')
  return call.world.serviceOrders
    .all()
    .filter(
      need => need.member === call.me && isOver(need) === done && (status === undefined || stateOf(need) === status),
    )
}

/** What a workman finds in the hall. What his shop is asked for and serves stands among its orders instead. */
const open = (call: Call) => {
  call.need(...visitingRoles)
  const { serviceOrders } = call.world
  // The role is that of the record under which the caller was named, not any role he holds: who
  // keeps a shop and also serves outside it still finds here what he was named for in the other
  // role.
  const isForShop = (need: Need) => keepsShop(namedIn(need, call.me)?.workman.role)
  return serviceOrders.all().filter(need => serviceOrders.isOpenTo(need, call.me) && !isForShop(need))
}
/**
 * This list and delivered split what open finds by the same test, so a need stands in exactly one
 * of them, and the two numbers in the overview add up to all that is open to the workman.
 */
const matching = (call: Call) => open(call).filter(need => !isAsked(need, call.me))
const delivered = (call: Call) => open(call).filter(need => isAsked(need, call.me))
/**
 * Orders that the caller serves under a shop's role are left out here as they are in open, so the
 * task lists and the history count cover his other roles only.
 */
const held = (call: Call, done: boolean) => {
  const me = call.need(...visitingRoles)
  return call.world.serviceOrders
    .all()
    .filter(need => need.workman?.member === me && !keepsShop(need.workman.role) && isOver(need) === done)
}

/** An order for somebody whom it concerns: its two sides, workmen who could take it, administrators. */
function visible(call: Call, id = call.number('orderId') ?? 0) {
  const { world, me } = call
  const need = world.serviceOrders.byId(id)
  // One of these ties is enough. Having made an offer or been named counts by itself, so a workman
  // can still read a need that is no longer open to him.
  const concerns =
    [need.member, need.workman?.member].includes(me) ||
    !!namedIn(need, me) ||
    need.offers.some(({ workman }) => workman.member === me) ||
    (call.has(...visitingRoles) && world.serviceOrders.isOpenTo(need, me)) ||
    world.serviceOrders.oversees(need, me)
  // Visiting workmen are told that somebody else has the order, since they may have seen it in the
  // hall before. Everybody else whom it doesn't concern gets the same answer as for an order that
  // isn't there.
  if (!concerns && need.workman && call.has(...visitingRoles)) throw new Refused('这个订单已由其他师傅承接')
  return found(concerns ? need : undefined, '订单')
}
/** Offers are for the customer; a workman sees his own. */
function offers(call: Call, workmanId?: number) {
  // Going through visible refuses whom the need doesn't concern before any offer is looked at. A
  // missing workmanId, or 0, leaves the offers of all workmen that the caller may see.
  const need = visible(call)
  const seesAll = need.member === call.me || call.world.serviceOrders.oversees(need, call.me)
  return need.offers.filter(
    ({ workman }) => (seesAll || workman.member === call.me) && (!workmanId || workman.workmanId === workmanId),
  )
}

/** The lines of goods orders that the user can have carried: what he bought or, as a shop's owner, what he sold. */
function linkable(call: Call, role: string) {
  // With the role BUSINESS the order's shop has to belong to the caller, with any other value he
  // has to be its buyer. Unpaid orders are left out on both sides, and each line becomes an entry
  // of its own: two orders of three lines give six.
  const isOwn = ({ memberId, shop }: Order) => (role === 'BUSINESS' ? shop.memberId : memberId) === call.me.id
  return call.world.orders.all
    .filter(order => isOwn(order) && wasPaid(order))
    .flatMap(order => order.lines.map(line => ({ order, line })))
}

/** A step that answers 1 when it was taken. */
const step = (take: (orders: ServiceOrders, call: Call) => unknown) => (call: Call) => {
  // What the step returns is dropped. A step that refuses by throwing never reaches the 1, so the
  // 1 stands for a step that was taken.
  take(call.world.serviceOrders, call)
  return 1
}

export const serviceOrderRoutes: Routes = {
  'POST /mall/artisan/needs/publish': call => {
    const { world, me, body } = call
    const chosen = (body.relOrders ?? []).map((item: LinkedOrderItem) => item.id)
    // A delivery of a goods order is tried first. If there is one, linked stays empty and publish
    // gets the goods through the delivery alone; otherwise the chosen lines are looked for among
    // the caller's own paid purchases, and ids that aren't among them fall away without an error.
    const delivery = world.serviceOrders.deliveryOf(me, world.orders.findBySn(String(body.relOrderId)), chosen)
    const linked = delivery ? [] : linkable(call, '').filter(({ line }) => chosen.includes(line.id))
    const goods = linked.map(({ order, line }) => goodsBought(order, line))
    return world.serviceOrders.publish(me, body, goods, delivery).orderId
  },
  'GET /mall/artisan/needs/doing': call => page(call, ownNeeds(call, false)),
  'GET /mall/artisan/needs/history': call => page(call, ownNeeds(call, true)),
  'GET /mall/artisan/order/status/select': call =>
    tabsOf(call.text('role') === 'WORKMAN' ? 'workman' : 'customer').map(value => {
      const name = serviceStatusWords[value]
      return { name, statusCh: name, value }
    }),
  'GET /mall/artisan/order/detail': call => orderDetail(call.world, visible(call), call.me),
  'POST /mall/artisan/order/cancel': step((orders, { me, body }) => orders.cancel(me, body.orderId, body.remarks)),
  'GET /mall/artisan/order/nopay': step((orders, call) => orders.confirmFree(call.me, call.number('orderId') ?? 0)),

  'GET /mall/artisan/needs/matching': call => {
    const type = call.number('orderType')
    return page(
      call,
      matching(call).filter(need => !type || need.type === type),
    )
  },
  'GET /mall/artisan/needs/delivery': call => page(call, delivered(call)),
  'GET /mall/artisan/task/history': call => {
    const userId = call.number('userId')
    // Without a userId, or with 0, this is the workman's own history.
    if (!userId) return page(call, held(call, true))
    const other = call.world.people.named(userId)
    // An administrator looks at what somebody did; a workman at what he did for somebody.
    const needs = call.world.serviceOrders.all().filter(isOver)
    // Overseeing is asked twice: for the person as such, and then for the workman record of each
    // order, so an administrator sees only what was served under records in his charge. Anyone
    // else gets the past orders in which he himself served that person.
    return page(
      call,
      call.oversees(asPerson(other.id))
        ? needs.filter(({ workman }) => workman?.member === other && call.oversees(workman))
        : needs.filter(need => need.workman?.member === call.me && need.member === other),
    )
  },
  'GET /mall/artisan/task/doing': call => {
    const status = call.number('orderStatus')
    return page(
      call,
      held(call, false).filter(need => status === undefined || stateOf(need) === status),
    )
  },
  'GET /mall/artisan/task/overview': (call): TaskOverview => ({
    matchNeedsNum: matching(call).length,
    deliveryNeedsNum: delivered(call).length,
    historyTasksNum: held(call, true).length,
  }),
  'POST /mall/artisan/needs/appointAccept': step((orders, call) =>
    orders.answer(call.need(...servingRoles), call.body),
  ),
  'POST /mall/artisan/order/notIntention': step((orders, call) =>
    orders.hide(call.need(...visitingRoles), call.body.orderId),
  ),
  'POST /mall/artisan/needs/offerPrice': step((orders, call) => orders.offer(call.need(...servingRoles), call.body)),

  'GET /mall/artisan/order/tenderWorkman': call => {
    const need = visible(call)
    // Two lists are crossed: the offers that offersMade counts and those the caller may see. Since
    // includes compares by identity, this has to happen on the stored offers, before offerRow
    // turns them into new objects.
    const first = offersMade(need)
    return offers(call)
      .filter(offer => first.includes(offer))
      .map(offer => offerRow(call.world, offer))
  },
  'GET /mall/artisan/order/appointWorkman': call =>
    visible(call).named.map(({ workman, accepted, remarks }) => ({
      ...workmanLine(call.world, workman),
      accepted,
      remarks,
    })),
  'GET /mall/artisan/order/offerPrice': call =>
    offers(call, call.number('workmanId')).map(offer => offerRow(call.world, offer)),
  'POST /mall/artisan/order/tenderWorkmanChoose': ({ world, me, body }) => {
    // Unlike the routes made with step, this one answers 2 once the choice is made.
    world.serviceOrders.choose(me, body.orderId, body.workmanId)
    return 2
  },

  'POST /mall/artisan/order/flow/timeBook': step((orders, { me, body }) => orders.book(me, body)),
  'POST /mall/artisan/order/flow/locateCheckIn': step((orders, { me, body }) => orders.checkIn(me, body)),
  'POST /mall/artisan/order/flow/secondService': step((orders, { me, body }) => orders.proposeSecond(me, body)),
  'POST /mall/artisan/order/flow/secondServiceSure': step((orders, { me, body }) =>
    orders.confirmSecond(me, body.orderId),
  ),
  'POST /mall/artisan/order/flow/submitwork': step((orders, { me, body }) => orders.submitWork(me, body)),
  'POST /mall/artisan/order/flow/submitworkSure': step((orders, { me, body }) => orders.accept(me, body.orderId)),

  'GET /mall/artisan/latest/order/fee': call => {
    const need = visible(call)
    // Fees are narrower than the order itself: visible also lets workmen through, and this line
    // keeps them from reading what was paid.
    if (need.member !== call.me && !call.world.serviceOrders.oversees(need, call.me)) throw new Refused('没有权限')
    // A ruling can give back all that was paid, its customer asks for one fee after the other.
    const fees =
      call.text('all') === 'true'
        ? need.fees.filter(fee => !fee.refundTime).reverse()
        : refundableFees(need).slice(0, 1)
    // The list holds every fee not yet given back, the last entered first, or just the first
    // refundable one. As filter makes a new array, reverse leaves the order of need.fees
    // untouched. Amounts are divided by 100, so 8800 is sent as 88.
    return fees.map(({ id, amount, time }): OrderFee => ({
      id,
      orderFee: amount / 100,
      successTime: timeText(time),
    }))
  },
  'POST /mall/artisan/apply/refund': step((orders, { me, body }) => {
    // Only a ruling names the role; it gives back what an administrator chose.
    if (body.role === 'admin') orders.refundByRuling(me, body)
    else orders.applyRefund(me, body)
  }),
  'POST /mall/artisan/refund/agree': step((orders, { me, body }) => orders.decideRefund(me, body, true)),
  'POST /mall/artisan/refund/reject': step((orders, { me, body }) => orders.decideRefund(me, body, false)),
  'POST /mall/artisan/apply/appeal': step((orders, { me, body }) => orders.appeal(me, body)),
  'POST /mall/artisan/resolve/appeal': step((orders, { me, body }) => orders.rule(me, body)),

  'POST /mall/artisan/order/comment': step((orders, { me, body }) => orders.review(me, body)),
  'POST /mall/artisan/comment/reply': step((orders, { me, body }) => orders.reply(me, body)),

  'GET /mall/artisan/getProductOrder': call => {
    const items = linkable(call, call.text('role')).filter(({ order }) => matches(call.text('orderSn'), order.sn))
    // The order's number is added to each line, because the lines of several orders stand together
    // in one list.
    return call.pageOf(items, ({ order, line }): LinkedOrderItem => ({
      ...orderItem(call, order, line),
      orderSn: order.sn,
    }))
  },
  /** What the publishing form needs to have a goods order carried to its receiver. */
  'GET /mall/artisan/dispatch/product': (call): Partial<ServiceOrder> => {
    // The same deliveryOf decides here and in publishing, so the form is filled in only for an
    // order and lines that it accepts for this caller. When it gives nothing, found refuses and
    // nothing below is read.
    const { order } = found(
      call.world.serviceOrders.deliveryOf(
        call.me,
        call.world.orders.bySn(call.text('orderSn')),
        idList(call.text('orderItemIds')),
      ),
      '订单',
    )
    // The receiver's data prefill the need, so the workman is sent to who gets the goods and not
    // to the caller. The last day is two days from now: opened on the 10th, the form proposes the
    // 12th.
    const { name, phone, region, regionCh, detailAddress } = order.receiver
    return {
      orderType: ServiceOrderType.SERVICE_TYPE_GRAB,
      // Which goods they are can change.
      title: `商品配送：${order.shopName}`,
      remarks: '送到后请拍照。',
      regionCode: region,
      regionText: regionCh.replaceAll(',', '-'),
      address: detailAddress,
      lal: positionOf(region),
      tel: phone,
      receiverName: name,
      expectServeTime: 1,
      validDate: dayText(+now() + 2 * day),
      goods: '[]',
    }
  },

  'GET /mall/artisan/workman/search': call => {
    const { world } = call
    const [type, keywords, phone] = [call.number('serveTypeCode'), call.text('keywords'), call.text('phone')]
    // Kind, city, name and phone are filtered on the stored records, and only what is left is
    // turned into cards. The phone has to match in full, while the name goes through the keyword
    // search.
    const rows = inCity(
      world.workmen.all().filter(({ kinds }) => type === undefined || kinds.includes(type)),
      call.text('regionCode'),
      ({ region }) => region,
    )
      .filter(({ member, name }) => matches(keywords, name) && (!phone || member.phone === phone))
      .map(record => world.workmen.card(record, call.member))
    // Recommendations leave here with their own order and a page size of 9, so sortType has no
    // effect on them. Only cards whose identity is 1 are taken, the highest score first.
    if (call.text('selectType') === 'RECOMMEND')
      return call.page(
        rows.filter(({ identity }) => identity === 1).sort((one, other) => other.score - one.score),
        9,
      )
    // A workman's place is the position of his region, not an address, so two from the same region
    // are equally far away.
    const distance = ({ workmanId }: Workman) =>
      away({ lal: positionOf(world.workmen.byId(workmanId).region) }, call.text('regionCode'))
    // Where the difference is NaN, as when a distance is unknown, the 0 counts the two as equal
    // and they keep their order. The sorts work on rows in place, and an unknown sortType leaves
    // it as it was found.
    if (call.text('sortType') === 'LATEST') rows.sort((one, other) => distance(one) - distance(other) || 0)
    if (call.text('sortType') === 'SCORE') rows.sort((one, other) => other.score - one.score)
    if (call.text('sortType') === 'AUTO') rows.sort((one, other) => other.commentCounts - one.commentCounts)
    return call.page(rows)
  },
  'GET /mall/artisan/workman/order/message': call =>
    call.world.serviceOrders
      .all()
      .filter(need => need.workman)
      .slice(0, 8)
      .map(({ workman, title }) => `${workman!.name}刚刚接了订单“${title}”`),
  'GET /mall/artisan/workman/basic': call => {
    const { workmen, serviceOrders } = call.world
    const record = workmen.byId(call.number('workmanId') ?? 0)
    // Orders are matched by the workman record and not by its member, so what somebody served in
    // another role isn't counted here. Cancelled orders don't count either, only finished ones.
    const served = serviceOrders
      .all()
      .filter(need => need.workman === record && need.status === Status.SERVICE_FINISHED).length
    // Whom others have reviewed has served them, also where their orders are no longer known.
    const older = workmen.reviewsOf(record.workmanId).filter(({ orderId }) => !orderId).length
    const since = call.world.qualifications.registration(record.memberId, record.role)?.createTime
    // With 12 finished orders and 3 reviews that name no order, the profile gets 15. A review that
    // names its order adds nothing, as that order is counted already.
    return workmen.profile(record, served + older, since)
  },
  'GET /mall/artisan/workman/tags': call => {
    const tags = call.world.workmen.reviewsOf(call.number('workmanId') ?? 0).flatMap(review => textList(review.tag))
    // The Set keeps the first of equal tags: reviews with the tags A and B, and then B and C, give
    // A, B, C.
    return { tags: [...new Set(tags)] }
  },
  'GET /mall/artisan/workman/comments': call => {
    const { workmen } = call.world
    const id = call.number('workmanId') ?? 0
    // Who has lost the role still reads and answers what was said of him in it.
    const workmanId = workmen.find(id)?.workmanId ?? id
    // Times are compared as text with the later one first, so the newest review leads. The four
    // ids are taken out of each review before it is sent, and the rest goes as it is.
    return call.pageOf(
      workmen
        .reviewsOf(workmanId, call.number('serviceId'), call.number('orderId'))
        .sort((one, other) => other.createTime.localeCompare(one.createTime)),
      ({ workmanId: _, memberId: __, orderId: ___, serviceId: ____, ...review }) => review,
    )
  },
  'GET /mall/artisan/my/customer': call => {
    const { serviceOrders, qualifications } = call.world
    // Who has no identity record counts as status 0, so asking for 0 finds him together with those
    // whose record says 0. Only a missing verifyStatus switches the filter off.
    const state = call.number('verifyStatus')
    return call.pageOf(
      serviceOrders
        .customersOf(call.need(...servingRoles), call.text('role'))
        .filter(({ member }) => matches(call.text('keywords'), member.nickname))
        .filter(
          ({ member }) => state === undefined || (qualifications.identityOf(member.id)?.verifyStatus ?? 0) === state,
        ),
      ({ member, createTime }): Customer => ({
        userId: member.id,
        userName: member.nickname,
        userPhoto: member.icon,
        createTime: timeText(createTime),
        followStatus: call.world.follows.isFollowing(call.me.id, member.id),
      }),
    )
  },
  'GET /mall/artisan/contact/archives': call => {
    const { world, me } = call
    // Asked for its refusal alone, before the notes are looked up. These are found by the
    // customer's id together with the caller's own, so each workman reads what he wrote himself;
    // without notes the answer is an empty list.
    call.need(...offeringRoles)
    const notes = world.forms.submitted(contactArchiveForm, call.text('userId'), me.id)
    return notes ? [{ templateName: '联系档案', dataValues: world.forms.rows(notes) as KeyValueRow[] }] : []
  },
}
