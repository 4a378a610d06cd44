/** What the pages have in common on which one side of an order takes a step. */
import { userDispatchDetail } from '../../api/serviceOrders'
import { adapt, payload } from '../../core/outcome'
import type { ServiceFlowCode } from '../../types/serviceOrders'
import { isFromToday } from '../../utils/dates'
import { filled, type EditField, type Rule } from '../../kit/form/fields'
import { readOrder, type FullOrder } from './order'

/** Whether a step has been taken: it is the last in the order's timeline, or shows in another way. */
export const isTaken = (orderId: number, shows: ServiceFlowCode | ((order: FullOrder) => boolean)) => async () => {
  const order = await payload(adapt(userDispatchDetail(orderId), readOrder))
  return !!order && (typeof shows === 'function' ? shows(order) : order.flows[0]?.curFlow === shows)
}

export const dayRules: Rule<unknown>[] = [
  [Boolean, '请选择时间'],
  [isFromToday, '时间不能早于当前时间'],
]

interface Report {
  remarks: string
  pic: string
}
/** What somebody says and shows. */
const report = (remarks: Partial<EditField<Report>>, pic: Partial<EditField<Report>>): EditField<Report>[] => [
  { key: 'remarks', label: '备注信息', type: 'textarea', above: true, ...remarks } as EditField<Report>,
  { key: 'pic', label: '图片', type: 'pictures', count: 3, above: true, ...pic } as EditField<Report>,
]
/** The workman's, from the place where he works. */
export const siteReport = (placeholder: string, noPicture: string) =>
  report({ placeholder }, { label: '现场图', rules: [[filled, noPicture]] })
export const siteTip = '如果是上门, 请拍现场图; 如果是到店单, 请拍摄订单凭证、商品包装等 (最多三张)。'
/** The customer's, who wants his money back. */
export const complaint = (placeholder: string) =>
  report({ label: '请填写原因', placeholder, rules: [[filled, '请输入申请原因']] }, {})
