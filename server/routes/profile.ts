/*
 * Answers what a member sees of his own account: sign-in data, the figures on his page and his
 * addresses, along with region look-ups and the app version. The figures are not stored; one
 * handler gathers them from orders, carts, coupons, deposits and articles and also serves
 * visitors. Addresses live on the member himself: adding and changing go through
 * people.saveAddress, while deleting puts a new list in place of the old.
 */
import { MallOrderStatus, OrderListFilter } from '../../src/types/orders'
import type { AppVersion, RoleName, UserCount } from '../../src/types/user'
import type { Call, Routes } from '../kit'
import { found, without } from '../refused'
import type { World } from '../world'
import { addressOf, userInfo, type Member } from '../world/people'
import { inAudit } from '../world/shelves'
import { unreadMessages } from './messages'
import { isOnTab } from './orders'

/** In which roles others still wait for what he has sold. */
function tradesOf({ serviceOrders, orders }: World, member: Member) {
  // Only orders in which he himself is the workman give a role; other orders that the call returns
  // add nothing.
  const served = serviceOrders
    .binding(member)
    .flatMap(({ workman }) => (workman?.member === member ? workman.role : []))
  // Paid and shipped are the two states that count as open here. One such order in a shop of his
  // is enough for "business".
  const sells = orders.all.some(
    ({ shop, status }) =>
      shop.memberId === member.id && [MallOrderStatus.ORDER_PAID, MallOrderStatus.ORDER_SHIPPED].includes(status),
  )
  // The set keeps each role once: two open jobs as a workman and one open sale give two roles, not
  // three.
  return [...new Set<RoleName>([...served, ...(sells ? (['business'] as const) : [])])]
}

/** Worked out from the world at each question; a visitor has nothing yet. */
function counters(call: Call): UserCount {
  const { world, member } = call
  // For a visitor the id is undefined and matches no order. Hidden orders drop out of every order
  // count built on this list, but not out of orderRefundCounts, which goes over the after-sales
  // cases directly.
  const orders = world.orders.all.filter(order => order.memberId === member?.id && !order.hidden)
  // Uses the test of the order routes, so a count and its tab follow the same rule.
  const orderCounts = (tab: OrderListFilter) => orders.filter(order => isOnTab(tab, order)).length
  // The deposit is divided by 100 for display: a balance of 5000 is shown as 50. The two former
  // figures cover articles written and trades still open in roles the member has since lost.
  return {
    cartCounts: member ? world.carts.of(member.id).length : 0,
    mallTips: '正品保障,极速发货,售后无忧',
    points: member ? world.refunds.points(member) : 0,
    waitReceiveCoupon: member ? world.coupons.waiting(member).length : 0,
    messageCounts: member ? unreadMessages(call) : 0,
    learnProgressRate: member ? world.school.progress(member) : 0,
    orderCounts: orders.length,
    orderWaitPayCounts: orderCounts(OrderListFilter.unpaid),
    orderDoingCounts: orderCounts(OrderListFilter.doing),
    orderDoneCounts: orderCounts(OrderListFilter.done),
    orderRefundCounts: world.afterSales.all.filter(({ order }) => order.memberId === member?.id).length,
    depositFee: member ? world.deposits.balance(member) / 100 : 0,
    formerPosts: world.school.articles.filter(
      ({ member: author, role }) => author === member && !author.roles.includes(role),
    ).length,
    formerTrades: member ? tradesOf(world, member).filter(role => !member.roles.includes(role)) : [],
  }
}

/**
 * One shared object goes out to every caller, so nothing may change it in place.
 */
const version: AppVersion = { version: '2.7.5', downloadUrl: '', deviceOs: '00', isForce: false, desc: '' }

export const profileRoutes: Routes = {
  'GET /mall/user/ssoinfo': ({ world: { qualifications, ledger }, me }) =>
    userInfo(me, inAudit(qualifications.identityOf(me.id))?.verifyStatus ?? 0, ledger.of(me).length > 0),
  'GET /mall/user/statistic': counters,
  'GET /mall/user/address': ({ me }) => me.addresses,
  'GET /mall/user/address/:id': call => found(addressOf(call.me, call.id()), '收货地址'),
  'POST /mall/user/address/add': ({ world, me, body }) => {
    // The undefined id stands after the spread, so an id sent in the body cannot turn an addition
    // into a change.
    world.people.saveAddress(me, { ...body, addressId: undefined })
    return 1
  },
  'POST /mall/user/address/update': ({ world, me, body }) => {
    const old = found(addressOf(me, body.addressId), '收货地址')
    // The order of the spreads matters: fields left out of the body keep their old value, and the
    // id from the stored address wins over whatever the body holds.
    world.people.saveAddress(me, { ...old, ...body, addressId: old.addressId })
    return 1
  },
  'POST /mall/user/address/delete/:id': call => {
    call.me.addresses = without(call.me.addresses, ({ addressId }) => addressId === call.id(), '收货地址')
    return 1
  },
  'GET /mall/user/region': call => ({ region: call.world.regions.codeOf(call.text('district')) ?? '' }),
  'GET /mall/region/towns': call => call.world.regions.towns(call.text('region')),
  'GET /mall/regions/:parent': call => call.world.regions.children(call.path.parent),
  'GET /mall/version': () => version,
}
