/** What each state of a service order means for the screens; its word stands in `types/serviceOrders.ts`. */
import type { StateTone } from '../../types/options'
import { ServiceFlowCode as Flow, ServiceOrderStatus as Status } from '../../types/serviceOrders'
import { inFull, stepOf, type Order } from './order'

interface State {
  /** It waits until somebody has it and what is due is paid; once it is over, it binds nobody. */
  tone: StateTone
  /** The drawing beside the state. */
  picture?: number | ((order: Order) => number | undefined)
  /** What both sides must know now: until when, on which day, for how much. */
  note?: (order: Order) => string | undefined
  /** The stage of the course on its card that was reached. */
  stage?: number
  /** What its customer reads beside the workman's name. */
  work?: string
}

const wasSecondConfirmed = (order: Order) => !!stepOf(order, Flow.FLOW_SECOND_CONFIRMED)

/** What the workman asks for coming once more, and on which day he does. */
function secondVisit(order: Order) {
  const { secondOfferPrice: price = '', day } = stepOf(order, Flow.FLOW_SECOND_SERVICE) ?? {}
  const offer = `二次服务报价 ${price === '面议' ? price : `￥${price}`}`
  return day ? `${offer}，服务时间 ${day}` : offer
}

const platformsTurn = '等待平台处理'
/** Nobody has the order who could decide, or an appeal has taken that from him. */
const isForPlatform = (order: Order) => !order.workmanId || !!stepOf(order, Flow.FLOW_APPEAL_RAISED)

const states: Record<Status, State> = {
  [Status.SERVICE_CANCELLED]: { tone: 'over' },
  [Status.SERVICE_INACTIVE]: { tone: 'over' },
  [Status.SERVICE_WAIT_ACCEPT]: { tone: 'wait', picture: 50 },
  [Status.SERVICE_WAIT_OFFER]: { tone: 'wait', picture: 53 },
  [Status.SERVICE_WAIT_BOOK]: { tone: 'going', picture: 59, stage: 0, work: '等待预约' },
  [Status.SERVICE_WAIT_PAY]: { tone: 'wait', picture: 53, note: order => order.validDateCh },
  [Status.SERVICE_BOOKED]: {
    tone: 'going',
    picture: 60,
    note: order => (inFull(order) ? `预约时间 ${stepOf(order, Flow.FLOW_BOOKED)?.day ?? ''}` : undefined),
    stage: 1,
    work: '等待服务',
  },
  [Status.SERVICE_IN_PROGRESS]: {
    tone: 'going',
    picture: order => (wasSecondConfirmed(order) ? 51 : 61),
    stage: 2,
    work: '服务中',
  },
  [Status.SERVICE_SECOND_PROPOSED]: {
    tone: 'going',
    picture: order => (wasSecondConfirmed(order) ? 52 : undefined),
    note: order => (inFull(order) ? secondVisit(order) : undefined),
    work: '服务中',
  },
  [Status.SERVICE_WORK_SUBMITTED]: { tone: 'going', picture: 56, stage: 2, work: '服务中' },
  [Status.SERVICE_FINISHED]: { tone: 'done', stage: 3, work: '服务已完成' },
  [Status.SERVICE_REFUND_APPLIED]: {
    tone: 'going',
    picture: ({ workmanId }) => (workmanId ? 58 : 57),
    note: order => {
      const [asked] = order.refunds
      return asked && `申请退款 ￥${asked.applyFee}${isForPlatform(order) ? `，${platformsTurn}` : ''}`
    },
    work: '等待售后',
  },
  [Status.SERVICE_APPEAL_RAISED]: { tone: 'going', note: () => platformsTurn },
}
/** One that this app does not know yet is on its way. */
export const stateOf = (status: Status): State => states[status] ?? { tone: 'going' }
export const orderTone = (status: Status) => stateOf(status).tone

/** The workman has the order, and may know whom he works for. */
export const isHeld = ({ orderStatus, workmanId }: Pick<Order, 'orderStatus' | 'workmanId'>) =>
  !!workmanId && orderTone(orderStatus) !== 'over'

export function statePicture(order: Order) {
  const { picture } = stateOf(order.orderStatus)
  const number = typeof picture === 'function' ? picture(order) : picture
  return number ? `/static/drawable-xxhdpi/service/${number}.png` : undefined
}
