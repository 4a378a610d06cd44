/** The invoice headers of members. */
import type { InvoiceHeader, InvoiceHeaderForm } from '../../src/types/invoice'
import { Refused, found } from '../kit'
import type { Ids } from '../world'
import type { Member, People } from './people'

export function createInvoices(ids: Ids, people: People) {
  const headers = new Map<number, InvoiceHeader[]>()
  const of = (member: Member) => headers.get(member.id) ?? []

  function save(member: Member, form: InvoiceHeaderForm) {
    const own = of(member)
    const old = form.billId ? headerOf(member, form.billId) : undefined
    const enterprise = Number(form.organization) === 1
    const header: InvoiceHeader = {
      billId: old?.billId ?? ids.next(),
      organization: enterprise ? 1 : 0,
      billType: enterprise && Number(form.billType) === 1 ? 1 : 2,
      billHeader: String(form.billHeader ?? '').trim(),
      billInfo: enterprise ? String(form.billInfo ?? '').trim() : '',
      billReceiverPhone: String(form.billReceiverPhone ?? ''),
      billReceiverEmail: String(form.billReceiverEmail ?? ''),
      defaultStatus: Number(form.defaultStatus ?? old?.defaultStatus ?? (own.length ? 0 : 1)) === 1 ? 1 : 0,
    }
    if (!header.billHeader || (enterprise && !header.billInfo)) throw new Refused('请填写完整的发票信息')
    if (header.defaultStatus) own.forEach(other => (other.defaultStatus = 0))
    if (old) Object.assign(old, header)
    else headers.set(member.id, [...own, header])
  }
  const headerOf = (member: Member, billId: number) =>
    found(
      of(member).find(header => header.billId === billId),
      '发票抬头',
    )

  for (const member of people.members.filter(({ passwordHash }) => passwordHash)) {
    const contact = { billId: 0, billReceiverPhone: member.phone, billReceiverEmail: `${member.phone}@example.com` }
    save(member, { ...contact, organization: 0, billType: 2, billHeader: member.nickname, billInfo: '' })
    const company = { billHeader: '长沙晓雨文化传播有限公司', billInfo: '91430102MA4L0X0X2Y' }
    save(member, { ...contact, organization: 1, billType: 1, ...company })
  }

  return {
    of,
    headerOf,
    save,
    remove(member: Member, billId: number) {
      const gone = headerOf(member, billId)
      headers.set(
        member.id,
        of(member).filter(header => header !== gone),
      )
    },
  }
}
export type Invoices = ReturnType<typeof createInvoices>
