import type { AuditItem } from '../../../types/audit'
import { isJSON, parseJson } from '../../../utils/json'
import { splitList } from '../../../utils/text'

/** What an item shows: a text, an object that came as JSON text, or under "图片" addresses. */
interface ItemValue {
  key: string
  value: unknown
}
export interface DeskItem extends Omit<AuditItem, 'values'> {
  /** An order can wait with several applications. */
  id: string
  values: ItemValue[]
}

const readValue = ({ key, value }: ItemValue): ItemValue => {
  if (key === '图片') return { key, value: splitList(value) }
  return { key, value: isJSON(value) ? parseJson<unknown>(value, value) : value }
}
export const readItem = (item: AuditItem): DeskItem => ({
  ...item,
  id: [item.type, item.orderId, item.url].join(),
  values: parseJson<ItemValue[]>(item.values, []).filter(Boolean).map(readValue),
})

/** What there is to read of an item; the ids among its values serve the verdict alone. */
export const factsOf = ({ values }: DeskItem) =>
  values.filter(
    ({ key, value }) => !['applyId', 'orderSn'].includes(key) && (typeof value !== 'object' || Array.isArray(value)),
  )

/** The item's own value under a key; of several the last one. */
export const valueOf = ({ values }: DeskItem, name: string) =>
  String(values.findLast(({ key }) => key === name)?.value ?? '')

interface AppealIds {
  applyId?: number
  orderItemId?: number
}
/** By what an appeal is ruled on; empty texts where the item does not say. */
export function appealIds({ values }: DeskItem) {
  const { applyId = '', orderItemId = '' } = (values[0]?.value ?? {}) as AppealIds
  return { applyId, orderItemId }
}
