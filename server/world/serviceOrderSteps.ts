/** The road of a need or service order: who takes which step, where it leads, and what can be done in each state. */
import { ServiceFlowCode as Flow, ServiceOrderStatus as Status } from '../../src/types/serviceOrders'

const {
  SERVICE_CANCELLED: cancelled,
  SERVICE_WAIT_ACCEPT: waitsForWorkman,
  SERVICE_WAIT_OFFER: waitsForOffers,
  SERVICE_WAIT_BOOK: waitsForBooking,
  SERVICE_WAIT_PAY: waitsForPayment,
  SERVICE_BOOKED: booked,
  SERVICE_IN_PROGRESS: working,
  SERVICE_SECOND_PROPOSED: secondProposed,
  SERVICE_WORK_SUBMITTED: workSubmitted,
  SERVICE_FINISHED: finished,
  SERVICE_REFUND_APPLIED: refundApplied,
  SERVICE_APPEAL_RAISED: appealRaised,
} = Status

/**
 * `invited` are the workmen who may take or bid for a need, `named` those whom its customer chose and who have not
 * answered yet; `holder` is the workman who has the order, `judge` whoever decides about a refund.
 */
export type Side = 'customer' | 'invited' | 'named' | 'holder' | 'judge' | 'administrator'

/** What stops an order until somebody has decided. */
export type Hold = typeof refundApplied | typeof appealRaised

export interface Step {
  by: Side
  /** Absent where the order stays as it is. A hold keeps the status beside it, to which `release` leads back. */
  to?: Status | 'release'
  /** What the timeline records. */
  flow?: Flow
}

const row = (by: Side, to?: Step['to'], flow?: Flow): Step => ({ by, to, flow })

export const steps = {
  refuse: row('named'),
  offer: row('invited'),
  choose: row('customer', waitsForPayment),
  confirmFree: row('customer', undefined, Flow.FLOW_PAID),
  take: row('invited', waitsForBooking),
  cancel: row('customer', cancelled, Flow.FLOW_CANCEL),

  book: row('holder', booked, Flow.FLOW_BOOKED),
  checkIn: row('holder', working, Flow.FLOW_ON_SITE),
  proposeSecond: row('holder', secondProposed, Flow.FLOW_SECOND_SERVICE),
  confirmSecond: row('customer', waitsForPayment, Flow.FLOW_SECOND_CONFIRMED),
  submitWork: row('holder', workSubmitted, Flow.FLOW_WORK_PHOTOS),
  accept: row('customer', finished, Flow.FLOW_USER_FINISHED),
  review: row('customer'),

  applyRefund: row('customer', refundApplied, Flow.FLOW_REFUND_APPLIED),
  agreeRefund: row('judge', 'release', Flow.FLOW_REFUND_AGREED),
  refuseRefund: row('judge', 'release', Flow.FLOW_REFUND_REJECTED),
  appeal: row('customer', appealRaised, Flow.FLOW_APPEAL_RAISED),
  rule: row('administrator', 'release', Flow.FLOW_APPEAL_RESULT),
} satisfies Record<string, Step>
export type StepName = keyof typeof steps

interface State {
  /** What can be done now. */
  steps: StepName[]
  /** Whose lists have a tab for it. */
  tabs?: ('customer' | 'workman')[]
  /** It belongs to the past. */
  isOver?: boolean
}
const states: Record<Status, State> = {
  [cancelled]: { steps: [], isOver: true },
  [Status.SERVICE_INACTIVE]: { steps: [] },
  [waitsForWorkman]: { steps: ['refuse', 'take', 'applyRefund', 'appeal'], tabs: ['customer'] },
  [waitsForOffers]: { steps: ['refuse', 'offer', 'choose', 'cancel'], tabs: ['customer'] },
  [waitsForBooking]: { steps: ['book', 'cancel', 'applyRefund', 'appeal'], tabs: ['customer', 'workman'] },
  [waitsForPayment]: {
    steps: ['confirmFree', 'cancel', 'accept', 'applyRefund', 'appeal'],
    tabs: ['customer', 'workman'],
  },
  [booked]: { steps: ['checkIn', 'cancel', 'applyRefund', 'appeal'], tabs: ['workman'] },
  [working]: { steps: ['proposeSecond', 'submitWork', 'applyRefund', 'appeal'], tabs: ['workman'] },
  [secondProposed]: { steps: ['confirmSecond', 'accept', 'applyRefund', 'appeal'], tabs: ['workman'] },
  [workSubmitted]: { steps: ['accept', 'applyRefund', 'appeal'], tabs: ['workman'] },
  [finished]: { steps: ['review', 'appeal'], isOver: true },
  [refundApplied]: { steps: ['agreeRefund', 'refuseRefund'], tabs: ['workman'] },
  [appealRaised]: { steps: ['rule'], tabs: ['workman'] },
}
interface Standing {
  status: Status
  hold?: Hold
}
/** The state that everybody reads: a refund or an appeal that has to be decided comes before the rest. */
export const stateOf = ({ status, hold }: Standing) => hold ?? status
export const isOver = (order: Standing) => !!states[stateOf(order)].isOver
/** What its sides can do next. */
export const openSteps = (order: Standing) => states[stateOf(order)].steps
export const canTake = (step: StepName, order: Standing) => openSteps(order).includes(step)
/** It goes on once its workman has done something. */
export const isWorkmansTurn = (order: Standing) =>
  states[stateOf(order)].steps.some(step => steps[step].by === 'holder')
/** Moves an order to where a step leads. */
export function move(order: Standing, to: Step['to']) {
  if (to === refundApplied || to === appealRaised) order.hold = to
  else if (to === 'release') order.hold = undefined
  else if (to !== undefined) order.status = to
}
/** In the order of the states: those of the customer are opened by their place from elsewhere in the app. */
export const tabsOf = (side: 'customer' | 'workman') =>
  Object.values(Status).filter((status): status is Status => !!states[status as Status]?.tabs?.includes(side))
