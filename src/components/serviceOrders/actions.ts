/**
 * What each side of a service order can do next, in one table for the cards of lists and for the order's own page.
 * The server decides again: a step that the other side has just made impossible is refused there.
 */
import {
  agreeRefundApply,
  handleNeeds,
  noPay,
  notIntention,
  sureFinish,
  sureSecondService,
  userDispatchDetail,
} from '../../api/serviceOrders'
import { useNavigation } from '../../core/navigation'
import { answer, useBusy } from '../../core/outcome'
import type { PageUrl } from '../../core/pages'
import { Refusal, type Reply } from '../../core/request'
import { toast } from '../../platform/prompts'
import { showConfirmModal } from '../../kit/sheets/modal'
import { usePayment } from '../../store/payment'
import {
  AppointmentReply,
  ServiceFlowCode as Flow,
  ServiceOrderStatus as Status,
  ServiceOrderType as Type,
} from '../../types/serviceOrders'
import { inFull, offersOf, stepOf, type Order } from './order'

/** An administrator looks at orders from the workman's side, and decides about refunds. */
export type OrderSide = 'customer' | 'workman' | 'admin'

interface Action {
  label: string | ((order: Order) => string)
  /** The one that leads on. */
  main?: boolean
  when?: (order: Order) => unknown

  /** The page on which the step is taken, its query beside the order's id. */
  page?: PageUrl
  query?: (order: Order) => object
  /** Or the call that takes it, once the user has said yes to the question. */
  ask?: string | ((order: Order) => string)
  call?: (order: Order) => Promise<Reply<number>>
  /** Or what the screen does itself. */
  by?: 'payment' | 'refunds'
  /** What is left of the order for this user: it goes on among his tasks, or does not concern him any more. */
  then?: 'taken' | 'gone'
}

const stepPage = (name: string) => `/packages/service/components/serviceList/${name}` as PageUrl
const isBidding = ({ orderType }: Order) => orderType === Type.SERVICE_TYPE_BIDDING
const isNamed = ({ appointStatus }: Order) => !!appointStatus
const canOffer = (order: Order) => isBidding(order) && order.offerStatus === 0 && offersOf(order).isOpen
const costs = ({ orderFee }: Order) => Number(orderFee) > 0
const reviewPage = (role: 'member' | 'workman') => ({
  page: '/packages/service/evaluate/evaluate' as const,
  query: ({ workmanId }: Order) => ({ workmanId, role }),
})

const refunds: Action = { label: '售后详情', when: order => inFull(order) && order.refunds.length, by: 'refunds' }
const askRefund: Action = {
  label: '申请退款',
  when: order => inFull(order) && (order.isRefundable ?? costs(order)),
  page: stepPage('applyRefundPayModal'),
  query: order => ({ title: order.title, serveTypeCh: inFull(order) ? order.serveTypeCh : order.serveTypeName }),
}
const cancel: Action = { label: '取消需求', page: stepPage('cancelModal') }
/** Nothing has to be asked back, and nobody has been there yet. */
const cancelFree: Action = { ...cancel, when: order => !costs(order) && !order.secondServeStatus }
const complete: Action = { label: '服务完成', ask: '是否确认完成?', call: ({ orderId }) => sureFinish(orderId) }
const refuse: Action = { label: '拒接', page: stepPage('refuseModal') }
const judgement: Action[] = [
  {
    label: '拒绝',
    when: inFull,
    page: stepPage('rejectApplyRefundModal'),
    query: ({ refunds }) => ({ applyId: refunds[0]?.applyId ?? '' }),
  },
  {
    label: '同意退款',
    main: true,
    when: inFull,
    ask: '确认同意退款?',
    call: ({ orderId, refunds }) => agreeRefundApply({ orderId, applyId: refunds[0]?.applyId }),
  },
]

/** For each state the buttons of each side, in their order; a side that is not named can look at refunds. */
const actions: Record<Status, Partial<Record<OrderSide, Action[]>>> = {
  [Status.SERVICE_CANCELLED]: {},
  [Status.SERVICE_INACTIVE]: {},
  [Status.SERVICE_WAIT_ACCEPT]: {
    customer: [askRefund, refunds],
    workman: [
      { ...refuse, when: order => !isBidding(order) && isNamed(order) },
      {
        label: '不感兴趣',
        when: order => !isBidding(order) && !isNamed(order),
        ask: order => (inFull(order) ? '确认不感兴趣?' : '是否确认不感兴趣?'),
        call: ({ orderId }) => notIntention({ orderId }),
        then: 'gone',
      },
      {
        label: '接单',
        main: true,
        when: order => inFull(order) || !isBidding(order),
        ask: '确认接单?',
        call: ({ orderId }) =>
          handleNeeds(
            { orderId, accepted: AppointmentReply.APPOINTMENT_ACCEPTED },
            { showLoading: true, successToast: true },
          ),
        then: 'taken',
      },
      refunds,
    ],
  },
  [Status.SERVICE_WAIT_OFFER]: {
    customer: [cancel, refunds, { label: '报价详情', main: true, page: stepPage('workerChoose'), query: offersQuery }],
    workman: [
      {
        label: '查看报价',
        main: true,
        when: order => isBidding(order) && order.offerStatus,
        page: stepPage('workerFeeDetail'),
      },
      { ...refuse, when: order => canOffer(order) && isNamed(order) },
      { label: '去报价', main: true, when: canOffer, page: stepPage('biddingModal') },
      refunds,
    ],
  },
  [Status.SERVICE_WAIT_BOOK]: {
    customer: [cancelFree, askRefund, refunds],
    workman: [{ label: '预约服务', main: true, page: stepPage('appointModal') }, refunds],
  },
  [Status.SERVICE_WAIT_PAY]: {
    customer: [
      { ...cancel, when: ({ workmanId }) => !workmanId },
      // A second visit that he doesn't want after all.
      { ...complete, when: ({ secondServeStatus }) => !!secondServeStatus },
      { label: '去支付', main: true, when: costs, by: 'payment' },
      {
        label: '无须付款, 请确认',
        main: true,
        when: ({ orderFee }) => orderFee !== undefined && Number(orderFee) === 0,
        ask: '是否确认?',
        call: ({ orderId }) => noPay(orderId),
      },
      askRefund,
      refunds,
    ],
  },
  [Status.SERVICE_BOOKED]: {
    customer: [cancelFree, askRefund, refunds],
    workman: [{ label: '服务登记', main: true, page: stepPage('signInModal') }, refunds],
  },
  [Status.SERVICE_IN_PROGRESS]: {
    customer: [askRefund, refunds],
    workman: [
      { label: '二次服务', when: ({ hasStopped }) => !hasStopped, page: stepPage('secondServiceModal') },
      { label: '服务完成', main: true, page: stepPage('finishedModal') },
      refunds,
    ],
  },
  [Status.SERVICE_SECOND_PROPOSED]: {
    customer: [
      askRefund,
      refunds,
      complete,
      {
        label: '确认二次服务',
        main: true,
        ask: '是否确认二次服务?',
        call: ({ orderId }) => sureSecondService(orderId),
      },
    ],
  },
  [Status.SERVICE_WORK_SUBMITTED]: {
    customer: [
      askRefund,
      refunds,
      { ...complete, label: order => (inFull(order) ? '确认完成' : '确认服务完成'), main: true },
    ],
  },
  [Status.SERVICE_FINISHED]: {
    customer: [
      refunds,
      {
        label: order => (order.commentCounts ? (inFull(order) ? '追加评价' : '查看评价') : '去写评价'),
        main: true,
        when: order =>
          order.workmanId &&
          (inFull(order) ? !stepOf(order, Flow.FLOW_REFUND_APPLIED) && order.commentCounts < 2 : !order.refunds.length),
        ...reviewPage('member'),
      },
    ],
    workman: [
      {
        label: '查看评价',
        main: true,
        when: ({ workmanId, commentCounts }) => workmanId && commentCounts > 0,
        ...reviewPage('workman'),
      },
      refunds,
    ],
  },
  [Status.SERVICE_REFUND_APPLIED]: {
    // After an appeal the refund is no longer the workman's to decide.
    workman: [
      ...judgement.map(action => ({
        ...action,
        when: (order: Order) => inFull(order) && !stepOf(order, Flow.FLOW_APPEAL_RAISED),
      })),
      refunds,
    ],
    admin: [
      ...judgement.map(action => ({
        ...action,
        when: (order: Order) => inFull(order) && order.refunds[0]?.mayJudge !== false,
      })),
      refunds,
    ],
  },
  [Status.SERVICE_APPEAL_RAISED]: {},
}

/** The query of the page on which a customer chooses among the offers. */
export function offersQuery({ workmanId, tenderLimit, orderType }: Order) {
  return { isAccepted: workmanId ? 1 : 0, tenderLimit, orderType }
}

/** What one side can do now, in the order of the buttons. */
export const serviceActions = (order: Order, side: OrderSide) =>
  (actions[order.orderStatus]?.[side] ?? [refunds])
    .filter(action => action.when?.(order) ?? true)
    .map(action => ({ ...action, label: said(action.label, order) }))
export type ServiceAction = ReturnType<typeof serviceActions>[number]

const said = (text: string | ((order: Order) => string), order: Order) =>
  typeof text === 'string' ? text : text(order)

/**
 * Whether a step was taken although its answer got lost; an order that went to somebody else shows as inactive, and one
 * that does not concern the user any more is not shown to him.
 */
async function hasMovedOn({ then }: Action, { orderId, orderStatus }: Order) {
  const now = await answer(userDispatchDetail(orderId))
  const moved =
    now instanceof Refusal
      ? then === 'gone'
      : !!now && now.orderStatus !== orderStatus && now.orderStatus !== Status.SERVICE_INACTIVE
  if (moved) toast('操作成功')
  return moved
}

/** Takes the steps: one at a time, and `after` hears of each that was taken or refused here. */
export function useServiceActions(after: (action: ServiceAction, taken: boolean) => unknown, paid: () => unknown) {
  const { route } = useNavigation()
  const { busy, run } = useBusy()
  const pay = usePayment(paid)
  const take = (action: ServiceAction, order: Order) =>
    run(async () => {
      const { page, query, call, ask } = action
      if (action.by === 'payment') return pay(order.billOrderId)
      if (page) return route({ url: page, params: { orderId: order.orderId, ...query?.(order) } })
      if (!call || !(await showConfirmModal({ title: '注意', content: said(ask!, order) }))) return
      const reply = await answer(call(order))
      await after(action, reply === undefined ? await hasMovedOn(action, order) : Number(reply) > 0)
    })
  return { busy, take }
}
