import { Memory } from '../platform/storage'
import type { MallOrder } from '../types/orders'

/** The order that was tapped last, as its list had it: its page shows that until the server tells how it stands. */
const tapped = new Memory<'last', MallOrder>()

export const noteOrder = (order: MallOrder) => tapped.set('last', order)
export function seenOrder(id: number | undefined) {
  const order = tapped.get('last')
  return order?.id === id ? order : undefined
}
