/** An application for a refund as its page reads it, and how far it has come. */
import type { StepItem } from '../../../kit/details/steps.vue'
import {
  AfterSaleKind,
  AfterSaleStatus as Status,
  type AfterSaleApply,
  type AfterSaleItem,
} from '../../../types/afterSales'
import type { KeyValue } from '../../../types/options'
import type { FlowStep } from '../../../types/serviceOrders'
import { parseJson, parseRows } from '../../../utils/json'
import { splitList } from '../../../utils/text'

/** Some texts are records that hold the words; anything else is the words themselves. */
function wordsOf(text = '') {
  // Plain words don't parse and give undefined, so they fall through to the text itself.
  const record = parseJson<{ remarks?: string } | undefined>(text, undefined)
  // "12" parses to a number, not a record, and stays "12"; a record with empty remarks shows its
  // whole text.
  return (typeof record === 'object' && record.remarks) || text
}

export function readApply(apply: AfterSaleApply) {
  const item = parseJson<Partial<AfterSaleItem>>(apply.orderItem, {})
  // The spread comes first, so the parsed fields below replace the raw texts of the same name. The
  // steps end up in the reverse of their stored order.
  return {
    ...apply,
    item: {
      ...item,
      sku: parseRows<KeyValue>(item.SKU)
        .map(({ value }) => value)
        .join(','),
    },
    description: wordsOf(apply.description),
    proofPics: splitList(apply.proofPics),
    flows: parseRows<FlowStep>(apply.flows)
      .map(({ curFlowCh, remarks, pic, createTime }): StepItem => ({
        name: curFlowCh,
        desc: wordsOf(remarks),
        pic: splitList(pic),
        createTime,
      }))
      .reverse(),
  }
}
export type Apply = ReturnType<typeof readApply>

/** The course of an application: the names of its steps, and the one that is reached. */
export function courseOf({
  applyStatus,
  type,
  appealStatus,
  refundDue,
}: Pick<Apply, 'applyStatus' | 'type' | 'appealStatus' | 'refundDue'>) {
  const isReturn = type === AfterSaleKind.AFTERSALE_RETURN_AND_REFUND
  const begun = ['提交申请', '申请审核']
  const refused = [...begun, '申请失败']
  // An appeal puts its step in front, and only a return waits for goods: with both there are five
  // steps, without either three.
  const granted = [...(appealStatus ? ['申诉处理'] : []), ...begun, ...(isReturn ? ['售后收货'] : []), '处理完成']
  // Each state names its steps, the one reached, and whether that one is still under way. The
  // reached name must be spelled as in its list, or indexOf gives -1.
  const courses: Record<Status, [names: string[], reached: string, isGoing?: boolean]> = {
    [Status.AFTERSALE_REVIEWING]: [granted, '申请审核', true],
    [Status.AFTERSALE_APPROVED]: isReturn ? [granted, '售后收货', true] : [granted, '处理完成'],
    [Status.AFTERSALE_DONE]: [granted, '处理完成', refundDue],
    [Status.AFTERSALE_REFUSED]: [refused, '申请失败'],
    [Status.AFTERSALE_APPEALING]: [[...refused, '申诉中', '申诉完成'], '申诉中', true],
    [Status.AFTERSALE_APPEAL_DONE]: [[...refused, '申诉中', '申诉完成'], '申诉完成'],
  }
  // A state without an entry, as 99, stands at the first step of the granted course.
  const [names, reached, isGoing] = courses[applyStatus] ?? [granted, granted[0]]
  // Only a reached step still under way gets the dot; a finished refund keeps it while refundDue
  // is set.
  const list = names.map((name): StepItem => ({ name, ...(isGoing && name === reached && { type: 'dot' }) }))
  return { list, current: names.indexOf(reached) }
}
