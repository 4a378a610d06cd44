/**
 * What ends when a member loses a role or closes his account, and what keeps him until then: what others still rely on,
 * and money that is his or that he owes.
 */
import { ActivityStatus } from '../../src/types/activities'
import { AfterSaleStatus } from '../../src/types/afterSales'
import { InvoiceStatus } from '../../src/types/invoices'
import { VerifyStatus } from '../../src/types/options'
import { MallOrderStatus } from '../../src/types/orders'
import { isServing, sellsGoods } from '../../src/types/user'
import { now } from '../clock'
import { dayText, yuan } from '../format'
import { sum } from '../sums'
import { appealableUntil, isUndecided } from './afterSales'
import { nextRevision } from './audits'
import { afterSaleOf, returnableUntil, type Order, type OrderLine } from './orderSteps'
import type { World } from './parts'
import type { Member } from './people'
import { idInRole } from './roles'
import { canBeAppealed, changeTime } from './serviceOrderRecords'
import { dropDraft } from './shelves'
import { shopEnded } from './shops'
import { workmanStopped } from './workmen'

/**
 * Registers two hooks as soon as it is created, one for a lost role and one for a closed shop,
 * which end unpaid orders and release the workman without anybody calling the returned object.
 * That object offers two steps for closing an account. The first, obstacles, only reads the other
 * parts of the world and answers texts, an empty list meaning that nothing holds the member. The
 * second, leave, changes records all over the world and doesn't ask for the obstacles itself, so
 * they have to be asked for first.
 */
const { ORDER_UNPAID, ORDER_PAID, ORDER_SHIPPED, ORDER_DONE } = MallOrderStatus

/**
 * Until when its buyer can still ask for his money, or appeal against the refusal; 0 where he can't. An appeal without an
 * end keeps nobody for longer than any other.
 */
function claimEnd(order: Order, line: OrderLine) {
  // Both ends are compared as milliseconds and the later one counts. A line with an after-sale has
  // no return period of its own here, so only a refused application can still give it an end, that
  // of the appeal.
  const { application, refunded } = line
  if (refunded) return 0
  return Math.max(
    afterSaleOf(line) ? 0 : +returnableUntil(order, line),
    application?.status === AfterSaleStatus.AFTERSALE_REFUSED ? appealableUntil(application) : 0,
  )
}
/** Of those that are still to come, how many there are, and the day of the last one. */
function open(ends: number[], what: string): [count: number, what: string] {
  // An end of 0 is never later than now, so callers may pass 0 for "nothing open". With ends of 0,
  // yesterday and tomorrow the count is 1 and the day is tomorrow's. If nothing is left the day is
  // meaningless, but obstacles drops texts whose count is 0.
  const left = ends.filter(end => end > +now())
  return [left.length, `${what}（至${dayText(Math.max(0, ...left))}）`]
}

export function createDepartures({
  people,
  desks,
  qualifications,
  shops,
  workmen,
  bills,
  orders,
  serviceOrders,
  afterSales,
  refunds,
  ledger,
  deposits,
  withdrawals,
  activities,
  invoices,
  suppliedInvoices,
  follows,
  localPosts,
  broadcasts,
  school,
}: World) {
  const soldBy = ({ id }: Member) => orders.all.filter(({ shop }) => shop.memberId === id)
  const boughtBy = ({ id }: Member) => orders.all.filter(({ memberId }) => memberId === id)

  /** Nobody can pay any more for what was ordered. */
  function endUnpaid(placed: Order[], told?: string) {
    // Orders in any other state are passed over, so whole lists can be handed in unfiltered.
    for (const order of placed) if (order.status === ORDER_UNPAID) orders.end(order, told)
  }

  people.uponLoss((member, role) => {
    if (sellsGoods(role)) endUnpaid(soldBy(member), `${shopEnded}，订单已取消`)
    serviceOrders.releaseWorkman(member, workmanStopped, role)
  })
  shops.uponClosing(({ id, memberId, role }) => {
    // Matched by the shop's own id and not by its owner, so orders at other shops of the same
    // member go on.
    const placed = orders.all.filter(({ shop }) => shop.id === id)
    endUnpaid(placed, `${shopEnded}，订单已取消`)
    if (isServing(role)) serviceOrders.releaseWorkman(people.byId(memberId), shopEnded, role)
  })

  return {
    /** Why a member can't go yet, in words for him. */
    obstacles(member: Member) {
      const sold = soldBy(member)
      // The set keeps an order that he placed in his own shop from being counted twice.
      const running = [...new Set([...boughtBy(member), ...sold])].filter(({ status }) =>
        [ORDER_PAID, ORDER_SHIPPED].includes(status),
      )
      // What he has promoted can come back too, and his commission with it.
      const earnedOn = new Set(ledger.of(member).map(({ itemId }) => itemId))
      // Each finished order gives one end, the latest among the lines on which he has a ledger
      // entry, so an order with three open lines counts once. An order without such lines gives 0
      // and falls out in open.
      const returns = orders.all
        .filter(({ status }) => status === ORDER_DONE)
        .map(order =>
          Math.max(0, ...order.lines.filter(({ id }) => earnedOn.has(id)).map(line => claimEnd(order, line))),
        )
      // Here he is the workman whose customer was refunded, and the time to appeal runs from the
      // refund's last change.
      const appeals = serviceOrders
        .refunds()
        .filter(({ need, refund }) => need.workman?.member === member && canBeAppealed(refund))
        .map(({ refund }) => appealableUntil({ changeTime: changeTime(refund) }))
      const uninvoiced = suppliedInvoices
        .waiting(idInRole(member, 'seller'))
        .filter(({ receiverId }) => suppliedInvoices.headerOf(receiverId))
      const asked = afterSales.all
        .filter(isUndecided)
        .filter(({ order, line }) => order.memberId === member.id || earnedOn.has(line.id))
      // He may be the one who gets the money or the seller it comes from. Some refunds have no
      // seller, and the undefined id then matches nobody.
      const due = refunds.all
        .filter(({ memberId, seller }) => [memberId, seller?.memberId].includes(member.id))
        .filter(({ applyId }) => refunds.isDue(applyId))
      const reported = deposits.movements.filter(
        ({ memberId, verifyStatus }) => memberId === member.id && verifyStatus === VerifyStatus.VERIFY_PENDING,
      )
      // Sales that aren't posted out yet pay no debt: he reads both.
      const earned = ledger.due(member) + ledger.owed(member)
      // Only what his deposits don't cover: owing 500 yuan with 200 deposited leaves 300 here. All
      // these sums are in cents until yuan writes them out.
      const debt = deposits.debt(member)
      // A deposit that he has not paid is no debt: the role for which it was asked ends too.
      const fees = deposits.fees.filter(
        ({ memberId, bill, type }) => memberId === member.id && bill.status === 'wait' && !type.isDeposit,
      )
      const charged = sum(fees, ({ bill }) => bill.amount)
      // Pairs of a number and the words that follow it; open already answers in this shape. Pairs
      // with 0 are left out below, so a new hindrance needs just one more row.
      const counts: [count: number, what: string][] = [
        [running.length, '笔商品订单未完成'],
        open(returns, '笔已售订单仍可退货'),
        open(appeals, '笔服务退款仍可申诉'),
        [serviceOrders.binding(member).length, '笔服务订单未完成'],
        [asked.length + due.length, '笔退款未处理完'],
        [invoices.waitingFor(member).length, '张发票未开具'],
        [uninvoiced.length, '家店铺的佣金发票未开具'],
        [withdrawals.all.filter(one => one.member === member && withdrawals.isUnderWay(one)).length, '笔提现未到账'],
        [reported.length, '笔保证金充值未审核'],
      ]
      return [
        ...(people.isLastAdministrator(member) ? ['平台唯一的超级管理员身份，请先交接'] : []),
        ...counts.filter(([count]) => count).map(([count, what]) => `${count}${what}`),
        ...(earned > 0 ? [`￥${yuan(earned)}收益未提现到账`] : []),
        ...(charged ? [`￥${yuan(charged)}费用未缴纳`] : []),
        ...(debt ? [`￥${yuan(debt)}退款欠款未付清（可在“我的保证金”中充值抵扣）`] : []),
      ]
    },

    leave(member: Member) {
      const isHis = (record: { memberId: number }) => record.memberId === member.id
      const isBy = (record: { member: Member }) => record.member === member

      endUnpaid(boughtBy(member))
      serviceOrders.releaseWorkman(member, '师傅已注销账号')
      serviceOrders.releaseCustomer(member, '客户已注销账号')
      for (const bill of bills.waitingFor(member)) bills.lapse(bill)
      for (const application of invoices.applications)
        if (isHis(application.order) && application.status === InvoiceStatus.INVOICE_WAITING)
          invoices.withdraw(member, application)

      for (const activity of activities.records.filter(isHis)) activity.onlineStatus = ActivityStatus.ACTIVITY_ENDED
      // In these loops filter makes a new list, so removing a record while looping can't make the
      // loop skip the next one.
      for (const { id } of localPosts.all().filter(isBy)) localPosts.remove(member, id)
      for (const { id } of broadcasts.lives.records.filter(isHis)) broadcasts.lives.remove(member, id)
      for (const { adId } of broadcasts.adverts.filter(isBy)) broadcasts.removeAdvert(member, adId)
      for (const { id } of school.articles.filter(isBy)) school.remove(member, id)
      for (const { memberId } of follows.followedBy(member.id)) follows.unfollow(member.id, memberId)
      for (const { followerId } of follows.followersOf(member.id)) follows.unfollow(followerId, member.id)

      for (const { verdict } of desks.values())
        for (const record of verdict?.records.filter(isHis) ?? []) {
          // Drafts are dropped from all his records, whatever their verdict, so this has to stand
          // before the check that skips those not pending. Only pending ones are then refused;
          // what has passed or failed already keeps its verdict and its reason.
          dropDraft(record)
          if (record.verifyStatus !== VerifyStatus.VERIFY_PENDING) continue
          const verifyStatus = VerifyStatus.VERIFY_FAILED
          Object.assign(record, { verifyStatus, rejectDescribe: '用户已注销账号', revision: nextRevision(record) })
        }
      qualifications.registrationsOf(member.id).forEach(qualifications.disable)
      for (const shop of shops.of(member.id))
        Object.assign(shop, { closedReason: '店主已注销账号，店铺停止营业', tel: '' })

      // Looked up while he is still registered, since the records are needed after people.remove.
      const known = workmen.recordsOf(member)
      people.remove(member)
      // Read after the removal on purpose of order: workman records and reviews carry their own
      // copies of name and photo, and they take over whatever the member's record shows once he is
      // removed.
      const { nickname: name, icon: photo } = member
      for (const workman of known)
        Object.assign(workman, { closedFor: '师傅已注销账号，停止接单', name, photo, tel: '' })
      for (const review of workmen.reviews.filter(isHis)) Object.assign(review, { userName: name, userPhoto: photo })
    },
  }
}

export type Departures = ReturnType<typeof createDepartures>
