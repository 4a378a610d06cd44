/** The party to whom an invoice is made out: its words, and the fields in which it is typed. */
import { filled, type EditField } from '../../kit/form/fields'
import type { InvoiceHeader, InvoiceHeaderForm } from '../../types/invoices'
import { email, phone } from '../../utils/validators'

/**
 * `partyText` picks by position, so the order must stay: index 0 holds value 0, index 1 holds
 * value 1.
 */
export const parties = [
  { name: '个人/非企业', value: 0 },
  { name: '企业单位', value: 1 },
]
/**
 * Positions and values differ here: value 1 stands at index 0 and value 2 at index 1, as
 * `typeText` expects.
 */
export const invoiceTypes = [
  { name: '专用发票', value: 1 },
  { name: '普通发票', value: 2 },
]
export const partyText = ({ organization }: Pick<InvoiceHeader, 'organization'>) => parties[organization ? 1 : 0].name
/**
 * Only a `billType` of 1 gives 专用发票; 2 and a missing type both give 普通发票.
 */
export const typeText = ({ billType }: Partial<Pick<InvoiceHeader, 'billType'>>) =>
  invoiceTypes[billType === 1 ? 0 : 1].name

/** What is typed of a party of this kind. */
export function partyFields(organization: InvoiceHeader['organization']): EditField<InvoiceHeaderForm>[] {
  const name: EditField<InvoiceHeaderForm> = {
    key: 'billHeader',
    label: '发票抬头',
    maxlength: 60,
    placeholder: `请填写开具发票的抬头(${organization ? '企业' : '个人'})`,
    rules: [[filled, '请填写抬头']],
  }
  // Joins the list only for a company, since its rule would otherwise demand a tax number from a
  // person who has none to type.
  const taxNumber: EditField<InvoiceHeaderForm> = {
    key: 'billInfo',
    label: '企业税号',
    maxlength: 20,
    placeholder: '填写企业税号',
    rules: [[filled, '请填写企业税号']],
  }
  // A company gets five fields and a person four: the tax number is spread in right after the
  // invoice type.
  return [
    name,
    { key: 'billType', label: '发票类型', required: true },
    ...(organization ? [taxNumber] : []),
    {
      key: 'billReceiverPhone',
      label: '联系电话',
      type: 'tel',
      maxlength: 11,
      placeholder: '填写开具发票的联系人手机号',
      rules: [
        [filled, '填写联系人手机号'],
        [phone, '请输入正确联系方式'],
      ],
    },
    {
      key: 'billReceiverEmail',
      label: '邮箱地址',
      type: 'email',
      maxlength: 60,
      placeholder: '请填写开具发票的联系邮箱',
      rules: [
        [filled, '请填写联系邮箱'],
        [email, '请输入正确联系邮箱'],
      ],
    },
  ]
}
