/** What the platform and promoters invoice to those on whose sales they earn, seen from both sides. */
import {
  InvoiceStatus,
  type InvoiceableOrder,
  type InvoiceDetail,
  type ReceivedInvoice,
  type SupplyInvoice,
} from '../../src/types/invoices'
import type { SelectOption } from '../../src/types/options'
import { administrators } from '../../src/types/user'
import { cents, timeText } from '../format'
import type { Call, Routes } from '../kit'
import { textList } from '../lists'
import { Refused, found } from '../refused'
import { matches } from '../search'
import { sum } from '../sums'
import { heldRole, idInRole, persona } from '../world/roles'
import type { SuppliedInvoice, Supply } from '../world/suppliedInvoices'
import { statusNames } from './invoices'

/**
 * Lists, issues and shows invoices between a supplier and a receiver, both named by the id of an
 * account in a role and not by a member's id. Requests first settle as whom the user acts, then
 * whether that account has to do with the other side. What still waits for an invoice comes from
 * waiting, what has one from issued, and the supplier's list brings both into one kind of row.
 * Amounts are summed in hundredths and divided by 100 for the answer.
 */
const { INVOICE_ISSUED, INVOICE_WAITING } = InvoiceStatus

/** The supplier's tabs; his centre begins with the first one. */
const tabs = { WAIT: '待开票', DONE: '已开票' }

const platform = ({ world }: Call) => idInRole(world.people.platform(), 'admin')
/** Under which ids invoices to an account concern the user: administrators act for the platform where they look after it. */
function accounts(call: Call, receiverId: number) {
  const own = Object.values(call.me.roleIds)
  const { people } = call.world
  // The platform's id is added for this one receiver only, so the same user may act for the
  // platform towards one account and not towards another. Callers therefore have to ask again for
  // each receiver.
  return call.oversees(persona(people, receiverId, people.everByRoleId(receiverId))) ? [...own, platform(call)] : own
}
/** The user's account in a role; what was sold while he had it is still invoiced once it has ended. */
function accountIn({ me }: Call, named: string) {
  // If the role is no longer held, its id is read from the member directly: "seller" leads to
  // sellerId. A role that he never had gives no id and is refused.
  const role = heldRole(me, named)
  const id = role ? idInRole(me, role) : me.roleIds[`${named}Id`]
  if (!id) throw new Refused('没有权限')
  return id
}
/** As whom the user issues invoices: administrators for the platform, promoters for themselves. */
function supplier(call: Call, role = call.text('role')) {
  // Every role but admin is taken as that of a promoter, also a missing one.
  if (role !== 'admin') return accountIn(call, 'seller')
  call.need(...administrators)
  return platform(call)
}
function supplierOf(call: Call, receiverId: number, role?: string) {
  // Having a supplier's account isn't enough, it must also be among those that concern this
  // receiver. An undefined role falls back to the one in the query.
  const id = supplier(call, role)
  if (!accounts(call, receiverId).includes(id)) throw new Refused('没有权限')
  return id
}

const total = (supplies: Supply[]) => sum(supplies, ({ amount }) => amount) / 100
const names = (supplies: Supply[]) => supplies.map(({ names }) => names).join('、')
const orderRow = ({ id, sn, names, count, amount, createTime }: Supply): InvoiceableOrder => ({
  id,
  orderSn: sn,
  productNames: names,
  orderItemCounts: count,
  billAmount: amount / 100,
  createTime: timeText(createTime),
})

/**
 * Without an invoice the row stands for supplies that still wait: its billId is 0, its time is
 * empty and returnedAmount is undefined.
 */
function supplyRow({ world }: Call, receiverId: number, supplies: Supply[], invoice?: SuppliedInvoice): SupplyInvoice {
  const member = world.people.everByRoleId(receiverId)
  const billStatus = invoice ? INVOICE_ISSUED : INVOICE_WAITING
  // Each label is paired with the type that it counts. Three supplies of type D and none of type S
  // give a single entry with the value "3", as zeros are dropped.
  const kinds = { 商品订单: 'D', 服务订单: 'S' }
  return {
    billId: invoice?.id ?? 0,
    billStatus,
    billStatusCh: invoice ? statusNames[billStatus] : '待开票',
    receiverAdminId: receiverId,
    receiverName: member?.nickname ?? '',
    receiverPhoto: member?.icon ?? '',
    orderItemCounts: supplies.length,
    billAmount: total(supplies),
    returnedAmount: invoice && world.suppliedInvoices.returned(invoice) / 100,
    dataValues: Object.entries(kinds)
      .map(([key, kind]) => ({ key, value: String(supplies.filter(({ type }) => type === kind).length) }))
      .filter(({ value }) => value !== '0'),
    createTime: invoice ? timeText(invoice.time) : '',
  }
}
function supplyRows(call: Call, tab: string) {
  const { waiting, issued } = call.world.suppliedInvoices
  const id = supplier(call)
  // Each tab shuts out the other half, and any other value, such as none, lists both, the waiting
  // ones first.
  const open = tab === 'DONE' ? [] : waiting(id).map(row => supplyRow(call, row.receiverId, row.supplies))
  const done = tab === 'WAIT' ? [] : issued.filter(({ supplierId }) => supplierId === id)
  const rows = [...open, ...done.map(invoice => supplyRow(call, invoice.receiverId, invoice.supplies, invoice))]
  // Checked row by row, since which accounts concern the user depends on the receiver.
  return rows.filter(({ receiverAdminId }) => accounts(call, receiverAdminId).includes(id))
}

/**
 * The receiver's view of an invoice: the name and picture are those of the supplier, and stay
 * empty if no member is found for his id.
 */
function receivedRow({ world }: Call, invoice: SuppliedInvoice): ReceivedInvoice {
  const { id, supplierId, supplies, time } = invoice
  const member = world.people.everByRoleId(supplierId)
  return {
    billId: id,
    providerName: member?.nickname ?? '',
    providerPhoto: member?.icon ?? '',
    productNames: names(supplies),
    orderItemCounts: supplies.length,
    billAmount: total(supplies),
    returnedAmount: world.suppliedInvoices.returned(invoice) / 100,
    createTime: timeText(time),
  }
}

/** For those whom it concerns. */
function invoiceOf(call: Call, id = call.id()) {
  // Either side may read an invoice. One that concerns others ends in found just as an unknown id
  // does, so the answer doesn't tell them apart.
  const isConcerned = ({ supplierId, receiverId }: SuppliedInvoice) =>
    accounts(call, receiverId).some(account => account === supplierId || account === receiverId)
  return found(
    call.world.suppliedInvoices.issued.find(one => one.id === id && isConcerned(one)),
    '发票',
  )
}

/**
 * The counts of the tabs come from the same rows as the list, but before its keywords are applied.
 */
export const suppliedInvoiceRoutes: Routes = {
  'GET /mall/bill/supply/bills/status/select': call =>
    Object.entries(tabs).map(([value, name]): SelectOption => ({
      name,
      value,
      count: supplyRows(call, value).length,
    })),
  'GET /mall/bill/supply/bills': call =>
    call.page(
      supplyRows(call, call.text('selectType')).filter(row => matches(call.text('keywords'), row.receiverName)),
    ),
  'POST /mall/bill/supply/bill': call => {
    const { suppliedInvoices } = call.world
    const { billId, receiverAdminId, bankId, orderSns, role, billContent, billAmount } = call.body
    const content = String(billContent ?? '')
    // An id means that the invoice exists already and just its content is replaced; a missing id
    // becomes NaN and leads on to issuing a new one.
    if (Number(billId)) {
      const invoice = invoiceOf(call, Number(billId))
      // invoiceOf lets the receiver through as well, so it has to be checked here that the user is
      // the supplier.
      if (invoice.supplierId !== supplier(call, String(role))) throw new Refused('没有权限')
      if (!content) throw new Refused('请上传发票')
      invoice.content = content
      return 1
    }
    const receiverId = Number(receiverAdminId)
    // supplierOf runs before issue is entered, so a refusal leaves nothing issued. An amount that
    // wasn't sent stays undefined and isn't converted.
    suppliedInvoices.issue(supplierOf(call, receiverId, String(role)), receiverId, {
      bankId: Number(bankId),
      sns: textList(orderSns),
      content,
      read: billAmount === undefined ? undefined : cents(billAmount),
    })
    return 1
  },
  'GET /mall/bill/select/bill/orders': call => {
    const receiverId = call.number('receiverAdminId') ?? 0
    // Asked for one receiver, so the first entry is the one that matters; if nothing waits, the
    // page is empty.
    const [open] = call.world.suppliedInvoices.waiting(supplierOf(call, receiverId), receiverId)
    return call.pageOf(open?.supplies ?? [], orderRow)
  },

  /** Of the user himself, or of somebody to whom he has invoices to issue, or has issued all of them. */
  'GET /mall/bill/receiver/admin/bill/info': call => {
    const { headerOf, waiting, issued } = call.world.suppliedInvoices
    const receiverId = call.number('receiverAdminId')
    // Without a receiver the user asks about his own account in the given role. A missing header
    // is answered with 0 and not with an error.
    if (receiverId === undefined) return headerOf(accountIn(call, call.text('role'))) ?? 0
    const own = accounts(call, receiverId)
    // Both waiting and issued are searched, so a supplier can still read the header after his last
    // invoice to this receiver has gone out.
    const isSupplied =
      own.some(id => waiting(id, receiverId).length) ||
      issued.some(one => one.receiverId === receiverId && own.includes(one.supplierId))
    if (!own.includes(receiverId) && !isSupplied) throw new Refused('没有权限')
    const header = headerOf(receiverId)
    if (!header) return 0
    const role = call.text('role')
    if (!role) return header
    // With a role the answer also tells how things stand: waiting supplies of 3000 and 1500 add a
    // billAmount of 45, and if none wait the status says issued.
    const [open] = waiting(supplierOf(call, receiverId, role), receiverId)
    return { ...header, ...(open ? { billAmount: total(open.supplies) } : { billStatus: INVOICE_ISSUED }) }
  },
  'GET /mall/bill/receive/bills': call => {
    // Only the account in the asked role counts, so invoices to the user's other roles don't mix
    // in.
    const id = accountIn(call, call.text('role'))
    const received = call.world.suppliedInvoices.issued.filter(({ receiverId }) => receiverId === id)
    return call.page(
      received
        .map(invoice => receivedRow(call, invoice))
        .filter(row => matches(call.text('keywords'), row.providerName, row.productNames)),
    )
  },
  'GET /mall/bill/receive/bill/detail/:id': (call): InvoiceDetail => {
    const invoice = invoiceOf(call)
    const { id, header, supplies, content, time } = invoice
    // The header is the one held by the invoice and isn't looked up again through headerOf. An
    // email that it lacks becomes an empty text.
    const { billHeader, billType, billInfo, billReceiverEmail = '' } = header
    return {
      billId: id,
      billStatus: INVOICE_ISSUED,
      billHeader,
      billType,
      billInfo,
      billReceiverEmail,
      billContent: content,
      billAmount: total(supplies),
      returnedAmount: call.world.suppliedInvoices.returned(invoice) / 100,
      productNames: names(supplies),
      orderItemCounts: supplies.length,
      createTime: timeText(time),
    }
  },
  'GET /mall/bill/receive/bill/detail/orders/:id': call => call.pageOf(invoiceOf(call).supplies, orderRow),
}
