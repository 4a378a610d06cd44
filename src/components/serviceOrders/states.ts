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

/** The drawing beside an order's state; some states have none. */
export function statePicture(status: Status, isHeld: boolean, wasSecondConfirmed: boolean) {
  const numbers: Partial<Record<Status, number | false>> = {
    [Status.SERVICE_WAIT_ACCEPT]: 50,
    [Status.SERVICE_WAIT_OFFER]: 53,
    [Status.SERVICE_WAIT_PAY]: 53,
    [Status.SERVICE_WAIT_BOOK]: 59,
    [Status.SERVICE_BOOKED]: 60,
    [Status.SERVICE_IN_PROGRESS]: wasSecondConfirmed ? 51 : 61,
    [Status.SERVICE_SECOND_PROPOSED]: wasSecondConfirmed && 52,
    [Status.SERVICE_WORK_SUBMITTED]: 56,
    [Status.SERVICE_REFUND_APPLIED]: isHeld ? 58 : 57,
  }
  const number = numbers[status]
  return number ? `/static/drawable-xxhdpi/service/${number}.png` : undefined
}
