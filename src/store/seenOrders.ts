import type { MallOrder } from '../types/orders'

/** The order that was tapped last, as its list had it: its page shows that until the server tells how it stands. */
let tapped: MallOrder | undefined

export const noteOrder = (order: MallOrder) => void (tapped = order)
export const seenOrder = (id: number | undefined) => (tapped?.id === id ? tapped : undefined)
