import { filled, type FormField } from '../edit-form/fields'

/** How an administrator rules on an appeal. */
export interface Ruling {
  remarks: string
  /** Whether the buyer gets his money back. */
  isRefund: 0 | 1
}
export const blankRuling: Ruling = { remarks: '', isRefund: 1 }

/** Locked once the ruling is recorded. */
export const rulingFields = (locked = false): FormField<Ruling>[] => [
  {
    key: 'remarks',
    label: '处理结果',
    type: 'textarea',
    above: true,
    placeholder: '请详细说明处理结果',
    rules: [[filled, '请详细说明处理结果']],
    locked,
  },
  {
    key: 'isRefund',
    label: '是否需要退款',
    type: 'options',
    options: [
      { name: '是', value: 1 },
      { name: '否', value: 0 },
    ],
    required: true,
    locked,
  },
]
