/** The invoice headers of buyers, and their applications for invoices on orders. */
import {
  InvoiceStatus,
  type InvoiceApplyForm,
  type InvoiceHeader,
  type InvoiceHeaderForm,
} from '../../src/types/invoices'
import { GoodsOrderEvent } from '../../src/types/messages'
import { MallOrderStatus } from '../../src/types/orders'
import { now } from '../clock'
import { Refused, found, movedOn } from '../refused'
import { isMobile } from '../shapes'
import { contents, happened, paidFor, type Order } from './orderSteps'
import type { Member } from './people'
import type { World } from './parts'

/**
 * Application and order point at each other: `order.invoiceId` holds the id of the one that
 * counts. Withdrawn applications stay in the list, but their order no longer names them.
 */
export interface Application {
  id: number
  order: Order
  /** As it was when the buyer applied. */
  header: InvoiceHeader
  /**
   * Starts as waiting, and becomes issued through `issue` or withdrawn through `recall`.
   */
  status: InvoiceStatus
  createTime: Date
  issueTime?: Date
  /** In cents, over which it was issued. */
  amount?: number
  /** Which goods it names. */
  contents?: ReturnType<typeof contents>
  /** The picture of the invoice. */
  content: string
}

export function createInvoices({ ids, people, orders }: World) {
  const headers = new Map<number, InvoiceHeader[]>()
  const applications: Application[] = []

  // The empty list for a member without headers is not stored in the map, so `save` has to set a
  // new list, not push to this one.
  const of = (member: Member) => headers.get(member.id) ?? []
  const headerOf = (member: Member, billId: number) =>
    found(
      of(member).find(header => header.billId === billId),
      '发票抬头',
    )

  // Adds a header or, with a `billId`, changes the member's own one. All checks come before the
  // first write, so a refused form leaves the headers as they were.
  function save(member: Member, form: InvoiceHeaderForm) {
    const own = of(member)
    const old = form.billId ? headerOf(member, form.billId) : undefined
    const enterprise = Number(form.organization) === 1
    // Unless the form says otherwise, an old header keeps its default mark and a new one gets it
    // only as the member's first. A header that isn't for an enterprise gets `billType` 2 and no
    // `billInfo`, whatever was sent.
    const header: InvoiceHeader = {
      billId: old?.billId ?? ids.next(),
      organization: enterprise ? 1 : 0,
      billType: enterprise && Number(form.billType) === 1 ? 1 : 2,
      billHeader: String(form.billHeader ?? '').trim(),
      billInfo: enterprise ? String(form.billInfo ?? '').trim() : '',
      billReceiverPhone: String(form.billReceiverPhone ?? '').trim(),
      billReceiverEmail: String(form.billReceiverEmail ?? '').trim(),
      defaultStatus: Number(form.defaultStatus ?? old?.defaultStatus ?? (own.length ? 0 : 1)) === 1 ? 1 : 0,
    }
    if (!header.billHeader || (enterprise && !header.billInfo)) throw new Refused('请填写完整的发票信息')
    if (!isMobile(header.billReceiverPhone)) throw new Refused('请输入正确联系方式')
    if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(header.billReceiverEmail)) throw new Refused('请输入正确联系邮箱')
    // Must come before the assignment below: `own` contains `old`, whose new mark would otherwise
    // be wiped along with the rest.
    if (header.defaultStatus) own.forEach(other => (other.defaultStatus = 0))
    if (old) Object.assign(old, header)
    else headers.set(member.id, [...own, header])
  }

  function apply(member: Member, form: InvoiceApplyForm) {
    const order = found(
      orders.all.find(order => order.sn === String(form.orderSn) && order.memberId === member.id),
      '订单',
    )
    if (order.status !== MallOrderStatus.ORDER_DONE) throw new Refused('订单完成后才能申请发票')
    // An order has one live application at a time. An issued one keeps blocking; a withdrawn one
    // has cleared this id.
    if (order.invoiceId) throw movedOn('该订单已申请发票', order.invoiceId)
    if (people.hasLeft(order.shop.memberId)) throw new Refused('店主已注销账号，不能再开票')
    // A copy, because `save` changes headers in place and would otherwise alter what was applied
    // with.
    const header = { ...headerOf(member, Number(form.billId)) }
    const status = InvoiceStatus.INVOICE_WAITING
    const application: Application = { id: ids.next(), order, header, status, createTime: now(), content: '' }
    happened(order, GoodsOrderEvent.GOODS_EVENT_INVOICE_APPLIED)
    order.invoiceId = application.id
    applications.unshift(application)
    return application
  }
  // Checks nothing itself: both callers make sure first that the application is still waiting.
  // Clearing the id lets the buyer apply again.
  function recall(application: Application) {
    application.status = InvoiceStatus.INVOICE_WITHDRAWN
    application.order.invoiceId = undefined
  }

  function issue(application: Application, content: string) {
    if (application.status === InvoiceStatus.INVOICE_WITHDRAWN) throw movedOn('开票申请已撤销', application.status)
    if (!content) throw new Refused('请上传发票')
    const { order } = application
    // Worked out on issuing and then stored, so refunds between application and issue count, while
    // later ones leave these figures alone.
    const invoiced = { amount: paidFor(order), contents: contents(order) }
    Object.assign(application, { status: InvoiceStatus.INVOICE_ISSUED, content, issueTime: now(), ...invoiced })
    happened(application.order, GoodsOrderEvent.GOODS_EVENT_INVOICE_SUBMITTED)
  }

  return {
    applications,
    /** What a seller's buyers have asked for, and not got yet. */
    waitingFor: (seller: Member) =>
      applications.filter(
        ({ order, status }) => order.shop.memberId === seller.id && status === InvoiceStatus.INVOICE_WAITING,
      ),
    of,
    headerOf,
    save,
    remove(member: Member, billId: number) {
      // Throws for an id that isn't among the member's headers. The filter below compares the
      // object itself, so just this one goes.
      const gone = headerOf(member, billId)
      headers.set(
        member.id,
        of(member).filter(header => header !== gone),
      )
    },
    apply,
    issue,
    /** Nobody waits for an invoice over what has gone back in full. */
    recallReturned(order: Order) {
      // An order without an application finds nothing here, and an invoice already issued stays as
      // it is.
      const waiting = applications.find(
        ({ id, status }) => id === order.invoiceId && status === InvoiceStatus.INVOICE_WAITING,
      )
      // After a refund of only some lines something is still paid for, so the application goes on
      // waiting.
      if (waiting && !paidFor(order)) recall(waiting)
    },
    /** The order can be applied for again. */
    withdraw(member: Member, application: Application) {
      if (application.order.memberId !== member.id) throw new Refused('没有权限')
      if (application.status !== InvoiceStatus.INVOICE_WAITING) throw movedOn('当前状态不能撤销', application.status)
      recall(application)
    },
  }
}
export type Invoices = ReturnType<typeof createInvoices>
