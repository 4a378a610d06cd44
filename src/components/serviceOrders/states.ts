import type { StateTone } from '../../types/options'
import { ServiceOrderStatus as Status } from '../../types/serviceOrders'

const tones: Partial<Record<Status, StateTone>> = {
  [Status.SERVICE_CANCELLED]: 'over',
  [Status.SERVICE_INACTIVE]: 'over',
  [Status.SERVICE_WAIT_ACCEPT]: 'wait',
  [Status.SERVICE_WAIT_OFFER]: 'wait',
  [Status.SERVICE_WAIT_PAY]: 'wait',
  [Status.SERVICE_FINISHED]: 'done',
}
/** How the state of a service order looks; what is not told here is on its way. */
export const orderTone = (status: Status) => tones[status] ?? 'going'

/** How far a service order has come, drawn in ink. */
export const inkSteps = {
  activeColor: 'var(--text)',
  activeTextColor: 'var(--text)',
  activeLineColor: 'var(--text)',
  currentLineColor: '#d0d0d0',
  unActiveColor: '#d0d0d0',
  unActiveTextColor: 'var(--text-3)',
}
