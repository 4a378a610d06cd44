/** The invoice headers of the sample accounts, the invoices that they have applied for, and those between role holders. */
import { MallOrderStatus } from '../../src/types/orders'
import { at, day, hour } from '../clock'
import type { World } from './parts'
import { isSampleAccount, sampleAccounts } from './peopleSamples'
import { pictureNamed } from './pictureSamples'

/** Has bought enough, and never asked for an invoice. */
const newcomer = '13800000005'

export function fillInvoices({
  people,
  orders,
  qualifications: { accounts, companies },
  invoices,
  suppliedInvoices: supplied,
}: World) {
  const picture = pictureNamed('papers/invoice')
  for (const member of sampleAccounts(people).filter(({ phone }) => phone !== newcomer)) {
    const contact = { billId: 0, billReceiverPhone: member.phone, billReceiverEmail: `${member.phone}@example.com` }
    invoices.save(member, { ...contact, organization: 0, billType: 2, billHeader: member.nickname, billInfo: '' })
    const employer = { qualiName: '长沙晓雨文化传播有限公司', qualificationNo: '91430102MA4L0X0X2Y' }
    const company = companies.records.find(({ memberId }) => memberId === member.id) ?? employer
    const party = { billHeader: company.qualiName, billInfo: company.qualificationNo }
    invoices.save(member, { ...contact, organization: 1, billType: 1, ...party })
    const done = orders.all.filter(
      ({ memberId, status }) => memberId === member.id && status === MallOrderStatus.ORDER_DONE,
    )
    for (const [index, order] of done.reverse().entries()) {
      const form = { orderId: order.id, orderSn: order.sn, billId: invoices.of(member)[index % 2].billId }
      const { time } = order.events.at(-1)!
      const application = at(time, () => invoices.apply(member, form))
      const later = Math.min(+time + (2 + (index % 7) * 3) * hour, Date.now())
      // The latest order is left for the user to apply: he has thought better of it once.
      if (index === done.length - 1) invoices.withdraw(member, application)
      else if (index % 3) at(later, () => invoices.issue(application, picture))
    }
  }

  const [promoter, brand, platform] = ['03', '06', '09'].map(end => people.byPhone(`138000000${end}`)!)
  const { sellerId: promoterId } = promoter.roleIds
  const { adminId } = platform.roleIds
  const { businessId } = brand.roleIds
  /** Invoices the oldest orders that wait, two at a time. */
  function issue(supplierId: number, receiverId: number, count: number) {
    const { bankId } = supplied.headerOf(receiverId)!
    for (let index = count; index > 0; index--) {
      const oldest = supplied.waiting(supplierId, receiverId)[0].supplies.slice(-2)
      const sns = oldest.map(({ sn }) => sn)
      at(Date.now() - index * day, () =>
        supplied.issue(supplierId, receiverId, { bankId: bankId!, sns, content: picture }),
      )
    }
  }
  issue(adminId, businessId, 12)
  issue(promoterId, businessId, 2)

  // One shop has not said yet where its money goes.
  const undecided = supplied
    .waiting(promoterId)
    .map(({ receiverId }) => people.byRoleId(receiverId)!)
    .findLast(member => !isSampleAccount(member))!
  accounts.records.splice(0, Infinity, ...accounts.records.filter(({ memberId }) => memberId !== undecided.id))
}
