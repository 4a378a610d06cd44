/**
 * Invoices for what the platform and promoters have earned on the sales of others: the shop or workman out of whose sale
 * it went gets them. Suppliers and receivers are known by their ids in the role.
 */
import type { ReceiverInvoiceInfo } from '../../src/types/invoices'
import { now } from '../clock'
import { yuan } from '../format'
import { Refused, checkRead, found, movedOn } from '../refused'
import { groupsOf, sum } from '../sums'
import { sumOf, type Entry } from './ledger'
import { contents } from './orderSteps'
import type { World } from './parts'
import { persona } from './roles'
import { piecesOf } from './serviceOrderRecords'

/** An order with what its supplier has earned on it, in cents. */
export interface Supply {
  id: number
  type: Entry['type']
  sn: string
  names: string
  count: number
  amount: number
  createTime: Date
}
export interface SuppliedInvoice {
  id: number
  supplierId: number
  receiverId: number
  supplies: Supply[]
  /** As it was when the invoice was issued. */
  header: ReceiverInvoiceInfo
  /** The picture of the invoice. */
  content: string
  time: Date
}

export function createSuppliedInvoices({
  ids,
  people,
  ledger,
  orders,
  serviceOrders,
  qualifications: { accountOf, companies },
}: World) {
  /** Newest first. */
  const issued: SuppliedInvoice[] = []

  function supplyOf(entries: Entry[]): Supply {
    const [{ orderId: id, type, name }] = entries
    const sale = { id, type, amount: sumOf(entries) }
    if (type === 'S') {
      const need = serviceOrders.byId(id)
      return { ...sale, sn: String(id), createTime: need.createTime, names: name, count: piecesOf(need) }
    }
    const order = orders.byId(id)
    return { ...sale, sn: order.sn, createTime: order.createTime, ...contents(order) }
  }

  /** The finished orders for which a supplier owes invoices, by receiver. */
  function waiting(supplierId: number, receiverId?: number) {
    const covered = new Set(
      issued.filter(one => one.supplierId === supplierId).flatMap(({ supplies }) => supplies.map(({ id }) => id)),
    )
    const entries = ledger.entries.filter(
      ({ adminId, member, seller, payerId, place, orderId, isForgiven }) =>
        adminId === supplierId &&
        !isForgiven &&
        member.id !== seller.memberId &&
        !people.hasLeft(seller.memberId) &&
        (receiverId === undefined || payerId === receiverId) &&
        place !== 'running' &&
        !covered.has(orderId),
    )
    return groupsOf(entries, ({ payerId }) => payerId)
      .map(group => ({
        receiverId: group[0].payerId,
        supplies: groupsOf(group, ({ orderId }) => orderId)
          .filter(ofOrder => sumOf(ofOrder) > 0)
          .map(supplyOf)
          .sort((one, other) => +other.createTime - +one.createTime),
      }))
      .filter(({ supplies }) => supplies.length > 0)
  }

  /** How invoices to an account are made out, as its settlement account says. */
  function headerOf(receiverId: number): ReceiverInvoiceInfo | undefined {
    const receiver = persona(people, receiverId)
    const account = receiver && accountOf(receiver.member.id, receiver.role)
    if (!account) return undefined
    const company = account.type === 1 && companies.find(account.relQualId)
    return {
      bankId: account.id,
      bankType: account.type,
      billHeader: company ? company.qualiName : account.bankOwner,
      billInfo: company ? company.qualificationNo : '',
      billType: account.type === 1 ? (account.billType ?? 1) : 2,
      billReceiverEmail: receiver.member.email,
    }
  }

  function issue(
    supplierId: number,
    receiverId: number,
    { bankId, sns = [], content, read }: { bankId: number; sns?: string[]; content: string; read?: number },
  ) {
    if (!content) throw new Refused('请上传发票')
    const header = found(headerOf(receiverId), '对方的开票信息')
    checkRead(bankId, header.bankId, '对方的开票信息已变更，请核对后再提交')
    const open = waiting(supplierId, receiverId)[0]?.supplies ?? []
    if (!open.length) throw movedOn('待开票的订单已全部开票', 0)
    const supplies = sns.length ? open.filter(({ sn }) => sns.includes(sn)) : open
    if (!supplies.length || supplies.length < new Set(sns).size) throw new Refused('所选订单不能开票，请重新选择')
    const due = sum(supplies, ({ amount }) => amount)
    checkRead(read, due, `开票金额已变为￥${yuan(due)}，请${sns.length ? '重新选择订单' : '核对后再开票'}`)
    issued.unshift({ id: ids.next(), supplierId, receiverId, supplies, header, content, time: now() })
  }

  /** What has gone back since of the commission that an invoice is over; in cents. */
  function returned({ supplierId, supplies }: SuppliedInvoice) {
    const invoiced = new Set(supplies.map(({ id }) => id))
    const kept = ledger.entries.filter(
      ({ adminId, orderId, isForgiven }) => adminId === supplierId && !isForgiven && invoiced.has(orderId),
    )
    return sum(supplies, ({ amount }) => amount) - sumOf(kept)
  }

  return {
    issued,
    returned,
    waiting,
    headerOf,
    issue,
  }
}
export type SuppliedInvoices = ReturnType<typeof createSuppliedInvoices>
