/** Conversations and notices. */
import {
  GoodsOrderEvent,
  type ActionRow,
  type ChatRow,
  type Conversation,
  type InteractionCounters,
  type InteractionDetailRow,
  type InteractionNotice,
  type InteractionType,
  type MessageCounters,
  type OrderCounters,
  type OrderNotice,
  type SystemNotice,
} from '../../src/types/messages'
import { orderStatusWords } from '../../src/types/orders'
import { ServiceFlowCode, ServiceOrderType } from '../../src/types/serviceOrders'
import { roleTable, UserType } from '../../src/types/user'
import { now } from '../clock'
import { timeText } from '../format'
import type { Call, Routes } from '../kit'
import { Refused } from '../refused'
import type { World } from '../world'
import type { Topic } from '../world/chats'
import { newestFirst, type Interaction } from '../world/notices'
import type { Order } from '../world/orderSteps'
import type { Member } from '../world/people'
import { mainRole, namedPersona, publicPersona } from '../world/roles'
import { isAgreed, linesOf, namedIn, offersMade, piecesOf, type Need } from '../world/serviceOrderRecords'
import { stateOf } from '../world/serviceOrderSteps'
import { customerOf, faceOf, needPicture, orderFee, stateWord } from './serviceOrderViews'

/**
 * Counted in JavaScript string units, so an emoji usually takes two or more. A text of exactly
 * this length still passes.
 */
const maximumLength = 2000

/** The ids under which a member talks. */
const idsOf = (member: Member) => [member.id, ...Object.values(member.roleIds)]

/**
 * Builds one row for each pair of an own id and another's id, so a member who talks under several
 * roles may have several rows with the same person. The sender is the other side and the receiver
 * the member, whoever wrote last. If the other persona is gone, the row stays with a placeholder
 * name and the logo.
 */
function conversations({ world, me }: Call): Conversation[] {
  return world.chats.latest(idsOf(me)).map(({ ownId, otherId, last, unread }) => {
    const other = publicPersona(world.people, otherId)
    const role = other?.role ?? 'member'
    const face = other && world.qualifications.face(other.member, role)
    return {
      senderId: otherId,
      receiverId: ownId,
      userName: face?.nickName ?? '已注销用户',
      userPhoto: face?.icon ?? '/static/logo.png',
      receiverPhoto: me.icon,
      role: role === 'member' ? undefined : role,
      type: roleTable[role].type,
      content: last.content,
      timeCh: timeText(last.time),
      unReadCounts: unread,
    }
  })
}

/** The own id in a conversation; another member's is refused. */
function ownId({ me }: Call, given: unknown) {
  // A missing id, 0 or something that is no number falls back to the member id. A role id is
  // accepted when it is among the member's own.
  const id = Number(given) || me.id
  if (!idsOf(me).includes(id)) throw new Refused('没有权限')
  return id
}

/** What somebody has published and is asked about, with the page on which everybody sees it. */
function published({ activities, localPosts }: World, { messageType, id }: Topic): ChatRow['about'] {
  // Ids of activities and local posts are told apart by messageType: 20 looks among the
  // activities, anything else among the posts. If the thing no longer exists, the message stays
  // and merely loses its card.
  const post = localPosts.find(id)
  const [thing, page] =
    messageType === 20
      ? [activities.find(id), 'me/activityUserDetail/activityUserDetail']
      : [post && localPosts.view(post), 'service/localhostDetail/localhostDetail']
  if (!thing) return undefined
  // albumPics is comma-separated text, and its first entry becomes the picture.
  const { serviceName: name, albumPics } = thing
  return { name, pic: albumPics.split(',')[0], url: `/packages/${page}?serviceId=${id}` }
}

/** A page of a conversation. Page 1 holds the newest messages; within a page the oldest comes first. */
function history(call: Call) {
  // The own id is checked before anything is read or marked, so nobody can open or mark a
  // conversation under an id that is not his.
  const [mine, theirs] = [ownId(call, call.number('receiverId')), call.id()]
  const page = call.page(call.world.chats.between(mine, theirs))
  // Marks the conversation as read whichever page was asked for.
  call.world.chats.markRead(mine, theirs)
  const rows = page.list.map((message): ChatRow => ({
    id: message.id,
    senderId: message.fromId,
    memberId: message.toId,
    content: message.content,
    createTime: timeText(message.time),
    about: message.about && published(call.world, message.about),
  }))
  // The rows were just made by map, so reversing them in place leaves the page's own list alone.
  return { ...page, list: rows.reverse() }
}

/** A chat message names its receiver; a consultation goes to whoever published the thing it is about. */
function send(call: Call) {
  const { world, body } = call
  const { content } = body
  // The body may hold anything, so the type is checked before the length. Empty and overlong texts
  // get the same refusal.
  if (typeof content !== 'string' || !content || content.length > maximumLength) throw new Refused('请输入消息内容')
  // The first id that is filled in wins, in the order toId, adminId, memberId.
  const to = namedPersona(world.people, Number(body.toId || body.adminId || body.memberId))
  // Compares members and not ids, so writing to oneself under another role is refused too.
  if (to.member === call.me) throw new Refused('不能给自己发消息')
  // A type other than 11 or 20 leaves this undefined, and the message goes out without a topic.
  const kind = ([11, 20] as const).find(type => type === Number(body.messageType))
  world.chats.send(ownId(call, body.senderId), to.id, content, kind && { messageType: kind, id: Number(body.id) })
  return 1
}

/**
 * Renders the platform's notices against the time of the last visit. state and relName are
 * functions that are called on each reading, so a notice shows how things stand now and not when
 * it was sent. An empty readTime means unread, and the badge counts by that. A notice from the
 * very moment of the last visit counts as read.
 */
function systemNotices({ world, me }: Call, lastSeen: Date): SystemNotice[] {
  const sender = world.people.platform()
  return world.notices.platformOf(me.id).map(({ memberId: _, time, state, relName, ...notice }) => ({
    ...notice,
    relName: relName?.(),
    userName: sender.nickname,
    userPhoto: sender.icon,
    timeCh: timeText(time),
    readTime: time > lastSeen ? '' : timeText(lastSeen),
    verifyStatus: state?.(),
  }))
}

/**
 * The Record type asks for a text for each interaction type, so a new type does not compile until
 * it has one. The function for FOLLOW ignores the name, which is empty there.
 */
const interactionTexts: Record<InteractionType, (name: string) => string> = {
  FOLLOW: () => '关注了您',
  FAVORITE: name => `收藏了「${name}」`,
  THUMBUP: name => `赞了您的「${name}」`,
  COMMENT: name => `评论了「${name}」`,
  SHARE: name => `分享了「${name}」`,
  ENROLL: name => `报名了您的活动「${name}」`,
}

/**
 * Gives followers the shape of other interactions, so that both can be sorted and grouped
 * together. Since the name is empty, new followers of one day fall into one group.
 */
const followings = ({ follows }: World, memberId: number): Interaction[] =>
  follows
    .followersOf(memberId)
    .map(({ followerId, time }) => ({ type: 'FOLLOW', memberId, actorId: followerId, photo: '', name: '', time }))

/** What several members did with the same thing on one day is one notice. */
function interactionNotices({ world, me }: Call, lastSeen: Date): InteractionNotice[] {
  // A Map keeps the order of insertion. As the interactions go in newest first, the groups come
  // out newest first too, and the first entry of a group is its latest.
  const groups = new Map<string, Interaction[]>()
  for (const one of [...world.notices.interactionsOf(me.id), ...followings(world, me.id)].sort(newestFirst)) {
    // The key joins type, name and the date part of the time. Three members who like the same post
    // on one day make one notice with userCounts 3; a fourth on the next day starts another.
    const key = `${one.type} ${one.name} ${timeText(one.time).slice(0, 10)}`
    groups.set(key, [...(groups.get(key) ?? []), one])
  }
  return [...groups.values()].map(group => {
    const [{ type, name, time }] = group
    // Somebody who acted twice in a group counts once, at the place of his latest action.
    const actors = [...new Set(group.map(({ actorId }) => actorId))].map(id => {
      const actor = world.people.byId(id)
      // Fans have the name under which the list of fans shows them.
      return world.qualifications.face(actor, type === 'FOLLOW' ? mainRole(actor) : 'member')
    })
    // Up to three pictures are joined, while userCounts covers all the actors. Time and read state
    // follow the latest entry, so one new action makes the whole group unread again.
    return {
      messageType: type,
      userPhoto: actors
        .slice(0, 3)
        .map(({ icon }) => icon)
        .join(),
      userName: actors[0].nickName,
      userCounts: actors.length,
      content: interactionTexts[type](name),
      timeCh: timeText(time),
      readTime: time > lastSeen ? '' : timeText(lastSeen),
    }
  })
}

/**
 * Lists single interactions without grouping. The request says ACTIVE where the notices say
 * ENROLL, and no type lists them all. The ids are positions in the filtered list, so they do not
 * identify an interaction across requests.
 */
function interactionRows(call: Call): InteractionDetailRow[] {
  const { world, me } = call
  const type = call.text('interType') === 'ACTIVE' ? 'ENROLL' : call.text('interType')
  return world.notices
    .interactionsOf(me.id)
    .filter(one => !type || one.type === type)
    .map(({ actorId, photo, name, time }, index) => {
      const actor = world.people.byId(actorId)
      return {
        id: index + 1,
        userPhoto: actor.icon,
        userName: actor.nickname,
        timeCh: timeText(time),
        messageRelPhoto: photo,
        messageRelName: name,
      }
    })
}

/**
 * Default words for each event; a text told with the event itself takes precedence in goodsFlows.
 */
const goodsEvents: Record<GoodsOrderEvent, string> = {
  [GoodsOrderEvent.GOODS_EVENT_CANCELLED]: '订单取消',
  [GoodsOrderEvent.GOODS_EVENT_UNPAID]: '提交订单',
  [GoodsOrderEvent.GOODS_EVENT_PAID]: '支付成功',
  [GoodsOrderEvent.GOODS_EVENT_SHIPPED]: '商品已发货',
  [GoodsOrderEvent.GOODS_EVENT_INVOICE_SUBMITTED]: '发票已开具',
  [GoodsOrderEvent.GOODS_EVENT_ORDER_MODIFIED]: '订单已修改',
  [GoodsOrderEvent.GOODS_EVENT_INVOICE_APPLIED]: '申请发票',
  [GoodsOrderEvent.GOODS_EVENT_RETURN_APPLIED]: '申请退款',
  [GoodsOrderEvent.GOODS_EVENT_RETURN_SENT]: '退货已寄出',
  [GoodsOrderEvent.GOODS_EVENT_RECEIVER_MODIFIED]: '收货人信息已修改',
  [GoodsOrderEvent.GOODS_EVENT_FEE_MODIFIED]: '费用已修改',
  [GoodsOrderEvent.GOODS_EVENT_REMARK]: '订单备注',
}

/** Of what happened within one second, the later entry comes first. */
const latestFirst = <Event extends { createTimeCh: string }>(events: Event[]) =>
  events.reverse().sort((one, other) => other.createTimeCh.localeCompare(one.createTimeCh))

/** What happened to an order and to its refunds, newest first. */
function goodsFlows({ afterSales }: World, order: Order) {
  // Brings the order's events into the shape that refund steps share, so that both can be sorted
  // by their time text.
  const events = order.events.map(({ status, time, told }) => ({
    status,
    statusCh: told ?? goodsEvents[status],
    createTimeCh: timeText(time),
  }))
  // What the buyer himself does for a refund is among the order's events.
  const decisions = afterSales.all
    .filter(application => application.order === order)
    .flatMap(({ flows }) => flows.filter(({ curFlow }) => curFlow !== ServiceFlowCode.FLOW_REFUND_APPLIED))
    .map(({ curFlow, curFlowCh, createTime }) => ({ status: curFlow, statusCh: curFlowCh, createTimeCh: createTime }))
  // latestFirst works in place and therefore gets a new array. Decisions stand last in it, so
  // after the reversal they come before an order event of the same second.
  return latestFirst([...events, ...decisions])
}

/**
 * Describes a goods order by its latest event: createTimeCh is the time of that event, not of the
 * order. time is read back from the same text, to sort by and to compare with the last visit, and
 * the route removes it before answering.
 */
function goodsNotice(world: World, order: Order): OrderNotice & { time: Date } {
  const orderFlows = goodsFlows(world, order)
  // Relies on the order having at least one event; with an empty list this destructuring would
  // throw.
  const [{ createTimeCh }] = orderFlows
  const { bill, lines, shop, status } = order
  return {
    orderType: 'PRODUCT',
    id: order.id,
    orderId: bill.billOrderId,
    userType: UserType.business,
    userName: shop.name,
    userPhoto: shop.photo,
    orderStatus: status,
    orderStatusCh: orderStatusWords[status],
    createTimeCh,
    orderItemCounts: lines.length,
    orderItems: lines.map(({ name, pic, attributes, pay, quantity }) => ({
      productPic: pic,
      productName: name,
      productAttr: JSON.stringify(attributes),
      // It stands alone there, so it is what was paid.
      totalAmount: pay / 100,
      productQuantity: quantity,
    })),
    orderFlows,
    time: new Date(createTimeCh),
  }
}

/** Who is booked has the order with its payment: that says it all. */
const engaged: Partial<Record<ServiceOrderType, string>> = {
  [ServiceOrderType.SERVICE_TYPE_GRAB]: '师傅已接单',
  [ServiceOrderType.SERVICE_TYPE_BIDDING]: '已选择师傅',
}
/** What is no step of an order and yet news: who has offered, and that somebody has it now. */
function newsOf(need: Need, isCustomer: boolean) {
  // Status 0 marks an entry that is no step of the flow.
  const news = (statusCh: string, time: Date) => ({ status: 0 as const, statusCh, createTimeCh: timeText(time) })
  const { type, workman, engageTime } = need
  // Who has offered is told to the customer alone; the other side does not learn of competing
  // offers here.
  const offers = isCustomer ? offersMade(need) : []
  // What he was to bring has been paid back meanwhile.
  const refunded = isCustomer || !isAgreed(need) ? [] : linesOf(need).filter(({ refunded }) => refunded)
  // Refunds are told to the side that does the work, and only if they changed before the order
  // ended, or before now while it is still open. The booking appears for the types listed in
  // engaged; other types add nothing.
  return [
    ...refunded.flatMap(({ name, application }) =>
      application && application.changeTime < (need.endTime ?? now())
        ? news(`「${name}」已退款`, application.changeTime)
        : [],
    ),
    ...offers.map(({ workman, time }) => news(`${workman.name}已报价`, time)),
    ...(workman && engageTime && engaged[type] ? [news(engaged[type], engageTime)] : []),
  ]
}

/** A service order as each side hears of it: the card shows the other one. */
function serviceNotice(world: World, need: Need, me: Member): OrderNotice & { time: Date } {
  // Anybody who is not the customer is treated as the working side and sees the customer on the
  // card.
  const isCustomer = need.member === me
  const customer = customerOf(need)
  const seller = faceOf(world, need)
  // Until there is a seller to show, the customer reads a placeholder with the logo.
  const [userName, userPhoto] = isCustomer
    ? [seller?.name ?? '暂无服务商', seller?.photo ?? '/static/logo.png']
    : [customer.name, customer.photo]
  const steps = need.flows.map(({ curFlow, curFlowCh, createTime }) => ({
    status: curFlow,
    statusCh: curFlowCh,
    createTimeCh: createTime,
  }))
  // News goes after the steps, so on a tie within one second it is shown above them.
  const orderFlows = latestFirst([...steps, ...newsOf(need, isCustomer)])
  // An order without steps or news falls back to its own creation time, so the notice can still be
  // sorted.
  const last = orderFlows[0]?.createTimeCh ?? timeText(need.createTime)
  return {
    orderType: 'SERVICE',
    orderId: need.orderId,
    userType: isCustomer ? UserType.workman : UserType.member,
    userName,
    userPhoto,
    orderStatus: stateOf(need),
    orderStatusCh: stateWord(world, need, me),
    createTimeCh: last,
    orderItemCounts: 1,
    orderItems: [
      {
        productPic: needPicture(world, need) ?? '/static/logo.png',
        productName: need.title,
        productAttr: '',
        totalAmount: orderFee(need),
        productQuantity: piecesOf(need),
      },
    ],
    orderFlows,
    time: new Date(last),
  }
}

/**
 * Collects the member's goods orders and the service orders that concern him as customer, as
 * workman or as somebody asked by name, newest first. A type of PRODUCT or SERVICE leaves out the
 * other kind; anything else gives both.
 */
function orderNotices({ world, me }: Call, type = '') {
  // Orders that are hidden give no notice, and so do not count in the badge either.
  const goods = world.orders.all.filter(order => order.memberId === me.id && !order.hidden)
  // Both functions are taken off the object and called alone, so they must not rely on "this".
  const { all, isOpenTo } = world.serviceOrders
  /** Customers have asked for him by name, and he can say yes. */
  const isWanted = (need: Need) => !!namedIn(need, me) && isOpenTo(need, me)
  // The conditions are joined by "or" within one filter, so an order that meets several of them
  // still appears once.
  const services = all().filter(need => need.member === me || need.workman?.member === me || isWanted(need))
  return [
    ...(type === 'SERVICE' ? [] : goods.map(order => goodsNotice(world, order))),
    ...(type === 'PRODUCT' ? [] : services.map(need => serviceNotice(world, need, me))),
  ].sort(newestFirst)
}

function unreadNotices(call: Call): MessageCounters {
  const { notices } = call.world
  // The order of the kinds has to match the names on the left. lastSeen is merely looked up here,
  // so counting does not mark anything as read.
  const [platform, interactions, orders] = (['platform', 'interactions', 'orders'] as const).map(kind =>
    notices.lastSeen(call.me.id, kind),
  )
  // Counts the same notices that the lists show, so grouped interactions count once per group.
  // Orders have no readTime and are compared by time instead, with the same rule that a notice
  // must be later than the last visit.
  return {
    sysCounts: systemNotices(call, platform).filter(({ readTime }) => !readTime).length,
    interCounts: interactionNotices(call, interactions).filter(({ readTime }) => !readTime).length,
    ordCounts: orderNotices(call).filter(({ time }) => time > orders).length,
  }
}

/** All that a member has not read yet: the badge of the message tab. */
export function unreadMessages(call: Call) {
  // Adds the unread chat messages under each of the member's ids to the three kinds of notices.
  const { sysCounts, interCounts, ordCounts } = unreadNotices(call)
  return sysCounts + interCounts + ordCounts + call.world.chats.unread(idsOf(call.me))
}

/**
 * Notes the visit to one kind of notices and hands back the time that the list takes as the last
 * visit. The page number goes along with it.
 */
const read = (call: Call, kind: Parameters<typeof call.world.notices.read>[1]) =>
  call.world.notices.read(call.me.id, kind, call.number('pageNum'))

export const messageRoutes: Routes = {
  'GET /mall/user/my/message': call => call.page(conversations(call)),
  'GET /mall/user/message/detail/:id': history,
  'POST /mall/user/sendMessage': send,
  'PUT /mall/user/message/del/:id': call => {
    // Passes the member's own ids along, so the removal is bound to the persona under which he
    // talks.
    call.world.chats.remove(call.id(), idsOf(call.me))
    return 1
  },

  'GET /mall/user/message/statistic': unreadNotices,
  'GET /mall/user/message/system': call => call.page(systemNotices(call, read(call, 'platform'))),
  'GET /mall/user/message/interaction': call => call.page(interactionNotices(call, read(call, 'interactions'))),
  'GET /mall/user/message/interaction/statistic': ({ world, me }): InteractionCounters => {
    // Followers are counted from the follows themselves, the other figures from the noted
    // interactions. These are totals, whether read or not.
    const interactions = world.notices.interactionsOf(me.id)
    const count = (type: InteractionType) => interactions.filter(one => one.type === type).length
    return {
      followedCounts: world.follows.followersOf(me.id).length,
      thumbupCounts: count('THUMBUP'),
      commentCounts: count('COMMENT'),
      favoriteCounts: count('FAVORITE'),
      shareCounts: count('SHARE'),
      activeCounts: count('ENROLL'),
    }
  },
  'GET /mall/user/message/interaction/detail': call => call.page(interactionRows(call)),
  'GET /mall/user/message/order': call => {
    // The result is not used, because order notices carry no read state; the call is needed so
    // that the badge starts again from this visit.
    read(call, 'orders')
    const page = call.page(orderNotices(call, call.text('orderType')))
    // time has done its work in sorting, and is left out of each row.
    return { ...page, list: page.list.map(({ time: _, ...notice }) => notice) }
  },
  'GET /mall/user/message/order/statistic': (call): OrderCounters => {
    // Both kinds are counted from the lists that the page shows, read or unread, so 2 goods orders
    // and 3 service orders give 5.
    const [productOrderCounts, serviceOrderCounts] = ['PRODUCT', 'SERVICE'].map(type => orderNotices(call, type).length)
    return { orderCounts: productOrderCounts + serviceOrderCounts, productOrderCounts, serviceOrderCounts }
  },
  'GET /mall/user/vfs/actions': call => {
    const { goods, visits } = call.world
    const isFavourite = call.text('actionType') === 'FAVORITE'
    const favourites = goods.favourites(call.me.id)
    // Visits to goods that no longer exist are left out.
    const seen = visits.of(call.me.id).filter(({ id }) => goods.find(id))
    // Favourites come in the order of the goods records, not in the order in which they were
    // marked.
    const rows = isFavourite ? goods.records.filter(({ id }) => favourites.has(id)) : seen
    return call.pageOf(rows, (one): ActionRow => ({
      id: one.id,
      productId: one.id,
      productPic: one.pic,
      productName: one.name,
      price: goods.price(one) / 100,
    }))
  },
}
