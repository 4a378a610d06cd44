/** The invoice headers of the sample accounts, and the invoices that they have applied for. */
import { MallOrderStatus } from '../../src/types/orders'
import { at } from '../clock'
import type { Invoices } from './invoices'
import type { Orders } from './orders'
import type { People } from './people'
import { pictureNamed } from './pictures'

export function fillInvoices(people: People, orders: Orders, invoices: Invoices) {
  for (const member of people.members.filter(({ passwordHash }) => passwordHash)) {
    const contact = { billId: 0, billReceiverPhone: member.phone, billReceiverEmail: `${member.phone}@example.com` }
    invoices.save(member, { ...contact, organization: 0, billType: 2, billHeader: member.nickname, billInfo: '' })
    const company = { billHeader: '长沙晓雨文化传播有限公司', billInfo: '91430102MA4L0X0X2Y' }
    invoices.save(member, { ...contact, organization: 1, billType: 1, ...company })
    const done = orders.all.filter(
      ({ memberId, status }) => memberId === member.id && status === MallOrderStatus.ORDER_DONE,
    )
    for (const [index, order] of done.reverse().entries()) {
      // The latest order is left for the user to apply.
      if (index === done.length - 1) break
      const form = { orderId: order.id, orderSn: order.sn, billId: invoices.of(member)[index % 2].billId }
      at(order.events.at(-1)!.time, () => {
        const application = invoices.apply(member, form)
        if (index % 3) invoices.issue(application, pictureNamed('papers/invoice'))
      })
    }
  }
}
