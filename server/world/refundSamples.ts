/** Gives money back that its seller has withdrawn already, so that refund slips stand in every state. */
import { AfterSaleStatus } from '../../src/types/afterSales'
import { VerifyStatus } from '../../src/types/options'
import { ServiceOrderStatus } from '../../src/types/serviceOrders'
import { at, day, hour } from '../clock'
import { sumOf } from './ledger'
import type { World } from './parts'
import type { Member } from './people'
import { isSampleAccount, neighbours, sampleAccounts } from './peopleSamples'

/**
 * Adds refunds to the sample world by running its ordinary operations at moments in the past.
 * Sellers first withdraw what they have earned, then goods and services are given back, so that
 * slips find too little among the earnings and need a bill; some of these bills are paid and
 * others left. The steps share the ledger and the list of slips, and later ones take the newest
 * slip from its front, so their order matters. Sorting at the end puts the lists back in order of
 * time.
 */
export function fillRefunds({
  people,
  goods: shelf,
  orders,
  afterSales,
  serviceOrders,
  bills,
  deposits,
  ledger,
  refunds,
  withdrawals,
  qualifications,
}: World) {
  const [shopper] = sampleAccounts(people)
  const administrator = people.platform()

  function returnGoods(itemId: number) {
    const { order, line } = orders.line(itemId)
    const application = orders.fileAfterSale(order, line, '质量问题', '用了两次就坏了')
    const seller = people.byId(order.shop.memberId)
    afterSales.agree(application, seller.addresses[0] ?? shopper.addresses[0])
    // One consent may not finish an application; the second is given only where it is still open,
    // so that none is agreed to again once it is done.
    if (application.status !== AfterSaleStatus.AFTERSALE_DONE) afterSales.agree(application)
  }

  // Goods come back whose money has left: their seller owes it, and so whatever comes back to him from now on.
  const debtor = people.byPhone('13800000011')!
  // A paper that was never handed in counts as not passed. The check also keeps out workmen
  // without an account, on which withdrawAll relies.
  const canWithdraw = ({ id }: Member) =>
    [qualifications.accountOf(id), qualifications.identityOf(id)].every(
      paper => paper?.verifyStatus === VerifyStatus.VERIFY_PASSED,
    )
  function withdrawAll(member: Member) {
    ledger.postOut(member, [])
    if (sumOf(ledger.in('open', member)) > 0) withdrawals.apply(member, qualifications.accountOf(member.id)!.id)
    // Requests that were unsettled before go through as well, not just the one made above. The
    // filter yields a list of its own, so settling can't disturb the loop.
    for (const withdrawal of withdrawals.all.filter(one => one.member === member && withdrawals.isUnsettled(one))) {
      withdrawals.settle(withdrawal)
      withdrawals.confirm(withdrawal)
    }
  }
  // One of his services was refused a refund, and is given back by a ruling.
  const refused = serviceOrders
    .all()
    .find(
      ({ status, workman, member, refunds: [refund] }) =>
        workman?.member === debtor &&
        !isSampleAccount(member) &&
        status === ServiceOrderStatus.SERVICE_FINISHED &&
        refund?.status === AfterSaleStatus.AFTERSALE_REFUSED,
    )!
  // Has to come before the returns: with the earnings still there, a slip could be covered by
  // them, and billFor throws when nothing is owed.
  at(Date.now() - 12 * hour, () => withdrawAll(debtor))
  const withdrawn = ledger
    .in('paid', debtor)
    .filter(({ type, role, buyerId }) => type === 'D' && role === 'business' && buyerId !== shopper.id)
    .filter(({ itemId, orderId }) => itemId !== orderId && !orders.line(itemId).line.application)
  at(Date.now() - 11 * hour, () => withdrawn.slice(0, 3).forEach(({ itemId }) => returnGoods(itemId)))
  // New slips go to the front, so this is the one from the last return above; the bills of the
  // others are not paid here.
  at(Date.now() - 10 * hour, () => bills.pay(refunds.billFor(refunds.all[0]).billOrderId, administrator))

  at(Date.now() - 9 * hour, () => {
    const { orderId, member, fees } = refused
    const applyId = refused.refunds[0].id
    serviceOrders.appeal(member, { orderId, applyId, remarks: '擦过的玻璃还是花的', pic: '' })
    const ruling = { remarks: '照片属实，支持退款', isRefund: true, refundFeeIds: [fees[0].id] }
    serviceOrders.rule(administrator, { orderId, applyId, memberId: member.id, ...ruling })
  })

  // Workmen without a deposit agree to a refund of what they have got already.
  const booked = serviceOrders
    .all()
    .filter(
      ({ status, workman, member }) =>
        status === ServiceOrderStatus.SERVICE_WAIT_BOOK &&
        !isSampleAccount(member) &&
        canWithdraw(workman!.member) &&
        !deposits.balance(workman!.member),
    )
  // The first order leaves its bill unpaid, the second has it paid. Without a deposit the whole
  // gap is an advance, so even the paid slip has no end yet and stays at WAIT until somebody
  // retries it.
  for (const [index, { orderId, workman, member, fees }] of booked.slice(0, 2).entries())
    at(Date.now() - 8 * hour, () => {
      ledger.finish(orderId)
      withdrawAll(workman!.member)
      const refundFeeId = fees[0].id
      serviceOrders.applyRefund(member, { orderId, refundFeeId, remarks: '家里临时有事', pic: '' })
      serviceOrders.decideRefund(workman!.member, { orderId, applyId: 0 }, true)
      if (index) bills.pay(refunds.all[0].bill!.billOrderId, administrator)
    })

  // A large order that its buyer takes back whole: the lists of its bill have more than a page.
  const neighbour = neighbours(people).findLast(({ addresses }) => addresses.length)!
  // Runs last although it lies furthest back: its slips also go to the front of the list, where
  // the steps above would have taken them for the newest.
  at(Date.now() - 9 * day, () => {
    const wares = shelf
      .forSale()
      .filter(({ shop, skus }) => shop.memberId !== neighbour.id && skus[0].stock > 20)
      .slice(0, 13)
    const wanted = wares.map(goods => ({ goods, sku: goods.skus[0], quantity: 1 }))
    const { bill, placed } = orders.place(neighbour, wanted, neighbour.addresses[0])
    bills.pay(bill.billOrderId, neighbour)
    for (const { lines } of placed) for (const { id } of lines) returnGoods(id)
  })
  // Sorted in place, newest first, so that whoever holds these lists sees the new order too.
  orders.all.sort((one, other) => +other.createTime - +one.createTime)
  ledger.entries.sort((one, other) => +other.time - +one.time)
  refunds.all.sort((one, other) => +other.time - +one.time)
  withdrawals.all.sort((one, other) => +other.time - +one.time)
}
