/** How an invoice stands and what it says, whoever looks at it. */
import { useScrolled } from '../../core/page'
import { InvoiceStatus, type InvoiceApply, type InvoiceDetail } from '../../types/invoices'
import type { KeyValueRow, StateTone } from '../../types/options'
import { headGround } from '../../utils/css'
import { typeText } from './header'

const { INVOICE_WITHDRAWN, INVOICE_ISSUED, INVOICE_WAITING } = InvoiceStatus
export const stateText = (status?: InvoiceStatus) =>
  status === INVOICE_WITHDRAWN ? '已撤销' : status === INVOICE_ISSUED ? '开票完成' : '开票中'

export const stateTone = (status: InvoiceStatus): StateTone =>
  status === INVOICE_ISSUED ? 'done' : status === INVOICE_WAITING ? 'wait' : 'over'

/** The frame of a page that opens with `<invoice-head>`: once that is scrolled away, the bar says how the invoice stands. */
export function useInvoiceFrame(picture: string, tint: string) {
  const scrolled = useScrolled(10)
  return ({ billStatus }: { billStatus?: InvoiceStatus }) => ({
    navTitle: scrolled.value ? stateText(billStatus) : '',
    navBgColor: scrolled.value ? tint : '',
    backgroundColorLayout: `${headGround(picture, 120)}, var(--page)`,
  })
}

/** The rows that an invoice consists of; its times are for the buyer. */
export function factsOf(
  invoice: Partial<InvoiceDetail & Pick<InvoiceApply, 'updateTime'>>,
  withTimes = false,
): KeyValueRow[] {
  const { billHeader, billReceiverEmail, billInfo, createTime, updateTime } = invoice
  const head: KeyValueRow[] = [
    { key: '发票抬头', value: billHeader ?? '', enableCopy: true, showAll: true },
    { key: '发票类型', value: typeText(invoice) },
    { key: '发票内容', value: '明细' },
  ]
  const others = { 邮箱地址: billReceiverEmail, 企业税号: billInfo }
  const times = { 申请时间: createTime, 开票时间: updateTime }
  return [
    ...(billHeader ? head : []),
    ...Object.entries({ ...others, ...(withTimes && times) }).flatMap(([key, value]) =>
      value ? [{ key, value, showAll: true }] : [],
    ),
  ]
}
