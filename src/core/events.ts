import mitt from 'mitt'
import type { InvoiceHeader, OrderSelection } from '../types/invoices'
import type { UserAddress } from '../types/user'

/** Results that a page hands to the page that opened it. Any number of listeners; each removes only its own. */
interface PageResults extends Record<string | symbol, unknown> {
  addressChange: UserAddress
  addressChangeGoodsDetail: UserAddress
  addressChangeOrderConfirm: UserAddress
  /** The header that was chosen for an invoice. */
  billChange: InvoiceHeader
  selectOrder: OrderSelection
  /** A message has been sent, though its sender had left the conversation by then. */
  talked: undefined
}
export const $bus = mitt<PageResults>()

/** The app-wide channel: a name carries one listener, the latest. */
const listeners = new Map<string, (data?: any) => unknown>()
export const appEvents = {
  $on: (name: string, listener: (data?: any) => unknown) => void listeners.set(name, listener),
  /** Answers what the listener does, so that one may wait for it. */
  $emit: (name: string, data?: unknown): unknown => listeners.get(name)?.(data),
  /** Removes the listener, unless a newer one has taken its place. */
  $off(name: string, listener?: (data?: any) => unknown) {
    if (!listener || listeners.get(name) === listener) listeners.delete(name)
  },
}
