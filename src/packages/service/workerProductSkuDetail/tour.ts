/** What every tour offers, and what its price covers. */
import type { KeyValue } from '../../../types/options'

export const tourPackage = [
  { id: 1, price: 80, name: '门票+大巴车位', intro: '经济48人团 中文导游', contain: '含全部景点' },
  { id: 2, price: 180, name: '门票+中巴车位', intro: '中型28人团 中文导游', contain: '含全部景点' },
  { id: 3, price: 280, name: '门票+商务位', intro: '小型8人团 中文导游', contain: '含全部景点' },
]

/**
 * Rows keep the order in which the texts are written, as long as no label is a whole number: such
 * keys would come first.
 */
const rows = (texts: Record<string, string>) => Object.entries(texts).map(([key, value]): KeyValue => ({ key, value }))

/**
 * The refund spans meet without a gap: 18:00 sharp on the day before belongs to the second row,
 * and midnight to the third.
 */
export const feeIntro = {
  contain: rows({
    交通: '巴士出2次',
    门票: '含全部景点',
    导游服务: '提前2天预约',
    儿童价说明: '身高1.2米以下（含）的儿童，费用含车位和导游服务，不含门票和床位。',
    保险: '含旅游意外险',
  }),
  doNotContain: rows({
    不可抗力: '因交通延误、天气变化、航班取消等不可抗力产生的额外费用。',
    交通: '景区内的交通，以及往返出发地的交通。',
    门票: '费用包含中没有列出的项目。',
    补充说明: '自愿参加的付费项目由您自理。',
  }),
  refund: rows({
    '行程开始前1天18:00(不含)之前': '无损',
    '行程开始前1天18:00(含)-行程开始当天00:00(不含)': '80%',
    行程开始当天: '100%',
  }),
}
