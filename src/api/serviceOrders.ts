/** On-site services: needs, the workmen who take them, the steps of their orders, refunds and reviews. */
import { always, get, loading, post, present, toasting } from '../core/operation'
import type { RequestOptions } from '../core/request'
import type { Comment, CommentReply } from '../types/comment'
import type { RecommendType, SortType } from '../types/goods'
import type { KeyValueRow, SelectOption } from '../types/options'
import type { PageResult } from '../types/request'
import type { DictLabel } from '../types/services'
import type {
  AppointedWorkman,
  AppointmentAnswer,
  FeeRefundForm,
  LinkedOrderItem,
  NeedForm,
  Offer,
  OfferForm,
  OrderFee,
  ServiceAppeal,
  ServiceAppealRuling,
  ServiceOrder,
  ServiceOrderRow,
  ServiceOrderType,
  ServiceReviewForm,
  SiteReport,
  TaskOverview,
  VisitBooking,
} from '../types/serviceOrders'
import type { TemplateAnswers } from '../types/template'
import type { Customer, Workman, WorkmanProfile } from '../types/workman'

/**
 * One object, built when the module loads and shared by the posts that pass it, so changing it at
 * run time would change them all. `toasting` is spread last, so its value wins for a key that both
 * parts hold.
 */
const busy = { ...loading, ...toasting }

/**
 * Only the page number is required. The list calls extend or intersect this with their own
 * filters, so a caller hands over one flat object.
 */
interface Paging {
  pageNum: number
  pageSize?: number
}
/**
 * Picks the two page fields and drops the rest: `{ pageNum: 2, keywords: 'tap' }` comes back
 * without `keywords`. Each list therefore has to add its filters by name, and a filter added to a
 * type alone is never sent. `pageSize` goes through `always` even when it is left out;
 * `searchWorker` and `getWorkerComments` pass it bare and so don't use this helper.
 */
const paging = ({ pageNum, pageSize }: Paging) => ({ pageNum: always(pageNum), pageSize: always(pageSize) })

export const publishNeeds = (need: NeedForm) => post('/mall/artisan/needs/publish', need, busy)
/**
 * `orderStatus` has the type of an option's `value`, so the value of a tab from `getOptionStutas`
 * can be passed on without conversion.
 */
interface NeedQuery extends Paging {
  orderStatus?: SelectOption['value']
  keywords?: string
}
/**
 * `keywords` goes through `always` while `orderStatus` is passed as it is; `needsFinishList`
 * builds the same query, so a change to one usually belongs in both.
 */
export const getDoingNeeds = (params: NeedQuery) =>
  get<PageResult<ServiceOrderRow>>('/mall/artisan/needs/doing', {
    ...paging(params),
    orderStatus: params.orderStatus,
    keywords: always(params.keywords),
  })
/**
 * Takes the same parameters as `getDoingNeeds` and differs only in the path, so a page can switch
 * between the two lists and keep its filters.
 */
export const needsFinishList = (params: NeedQuery) =>
  get<PageResult<ServiceOrderRow>>('/mall/artisan/needs/history', {
    ...paging(params),
    orderStatus: params.orderStatus,
    keywords: always(params.keywords),
  })
/** The states of service orders as tabs, on the customer's or the workman's side. */
export const getOptionStutas = (role?: 'WORKMAN') => get<SelectOption[]>('/mall/artisan/order/status/select', { role })
/**
 * `WORKMAN` is the only role the type admits; any other reader of the order leaves the argument
 * out.
 */
export const userDispatchDetail = (orderId: number, role?: 'WORKMAN') =>
  get<ServiceOrder>('/mall/artisan/order/detail', { orderId: always(orderId), role })
/**
 * `remarks` is required by the type, but an empty text passes here, so a page that insists on a
 * reason has to test for it first.
 */
export const cancelNeeds = (form: { orderId: number; remarks: string }) =>
  post('/mall/artisan/order/cancel', form, busy)
/** Confirms an order that costs nothing. */
export const noPay = (orderId: number) => get<number>('/mall/artisan/order/nopay', { orderId: always(orderId) })

/** Open needs that match the workman. */
export const getLookList = (params: Paging & { orderType: ServiceOrderType }) =>
  get<PageResult<ServiceOrderRow>>('/mall/artisan/needs/matching', {
    ...paging(params),
    orderType: always(params.orderType),
  })
/** Needs that name the workman and wait for his answer. */
export const getDeliveryList = (params: Paging) =>
  get<PageResult<ServiceOrderRow>>('/mall/artisan/needs/delivery', paging(params))
/**
 * `userId` is added after the spread because `paging` leaves it out of its result.
 */
export const getHistoryList = (params: Paging & { userId?: number }) =>
  get<PageResult<ServiceOrderRow>>('/mall/artisan/task/history', { ...paging(params), userId: params.userId })
/**
 * `paramUrl` travels in the request options, apart from the query object that `paging` builds.
 */
export const getDoingService = (params: Paging, paramUrl?: string) =>
  get<PageResult<ServiceOrderRow>>('/mall/artisan/task/doing', paging(params), { paramUrl })
export const serviceOverview = () => get<TaskOverview>('/mall/artisan/task/overview')
/**
 * The caller chooses the options here, and `busy` is not a fallback: without a second argument the
 * post gets none of its settings.
 */
export const handleNeeds = (form: AppointmentAnswer, options?: Partial<RequestOptions>) =>
  post('/mall/artisan/needs/appointAccept', form, options)
export const notIntention = (form: { orderId: number }) => post('/mall/artisan/order/notIntention', form, busy)
export const biddingNeeds = (offer: OfferForm) => post('/mall/artisan/needs/offerPrice', offer, busy)

/** The workmen who made an offer. */
export const biddingWorkers = (orderId: number) =>
  get<Offer[]>('/mall/artisan/order/tenderWorkman', { orderId: always(orderId) })
export const appointWorkers = (orderId: number) =>
  get<AppointedWorkman[]>('/mall/artisan/order/appointWorkman', { orderId: always(orderId) })
/**
 * The answer is typed as a list even when `workmanId` is given, so check for an empty one before
 * reading the first offer.
 */
export const biddingWorkerFeeDetail = (orderId: number, workmanId?: number) =>
  get<Offer[]>('/mall/artisan/order/offerPrice', { orderId: always(orderId), workmanId })
/** Done above 1; 1 says that the choice did not take. */
export const chooseWorker = (form: { orderId: number; workmanId: number }) =>
  post('/mall/artisan/order/tenderWorkmanChoose', form, busy)

/**
 * From here to `sureFinish` each call posts one step under `order/flow`. None of them checks the
 * state of the order or whether an earlier step was taken, so the page has to decide which step to
 * offer.
 */
export const appointNeeds = (form: VisitBooking) => post('/mall/artisan/order/flow/timeBook', form, busy)
export const signInNeeds = (form: SiteReport) => post('/mall/artisan/order/flow/locateCheckIn', form, busy)
/**
 * The form is that of `biddingNeeds` plus a `time`, which is plain text to the compiler: its
 * format isn't checked here.
 */
export const secondService = (form: OfferForm & { time: string }) =>
  post('/mall/artisan/order/flow/secondService', form, busy)
/**
 * Takes the bare id and wraps it into the body itself, whereas `secondService` expects a whole
 * form.
 */
export const sureSecondService = (orderId: number) =>
  post('/mall/artisan/order/flow/secondServiceSure', { orderId }, busy)
export const finishService = (form: SiteReport) => post('/mall/artisan/order/flow/submitwork', form, busy)
export const sureFinish = (orderId: number) => post('/mall/artisan/order/flow/submitworkSure', { orderId }, busy)

/** The fees paid for an order: the latest, or all; an administrator names the customer. */
export const getLatestOrderFee = (orderId: number, all: boolean, memberId?: number, role?: 'admin') =>
  get<OrderFee[]>('/mall/artisan/latest/order/fee', { orderId: always(orderId), all: always(all), memberId, role })
export const applyOrderRefund = (form: FeeRefundForm) => post('/mall/artisan/apply/refund', form, busy)
/**
 * `applyId` may be text here but `orderId` may not; in `wokermanRejectApplyRefund` it is the other
 * way round. A caller that holds both ids as text has to convert a different one for each call.
 */
export const agreeRefundApply = (form: { orderId: number; applyId: number | string }) =>
  post('/mall/artisan/refund/agree', form, busy)
/**
 * Passes no options, unlike `agreeRefundApply`, so nothing that `busy` sets applies to this call
 * or to `stateRejectApplyRefund`.
 */
export const wokermanRejectApplyRefund = (form: { orderId: number | string; remarks: string; applyId: number }) =>
  post('/mall/artisan/refund/reject', form)
export const stateRejectApplyRefund = (form: ServiceAppealRuling) => post('/mall/artisan/resolve/appeal', form)
export const applyOrderState = (form: ServiceAppeal) => post('/mall/artisan/apply/appeal', form, busy)

export const evaluate = (form: ServiceReviewForm) => post('/mall/artisan/order/comment', form, busy)
export const getEvaluateTags = () => get<DictLabel[]>('/mall/artisan/comment/tag')
export const artisanCommentReply = (form: CommentReply) => post('/mall/artisan/comment/reply', form)

/** Items of mall orders that can be tied to a need. */
export const getProductOrder = (params: Paging & { orderSn?: string; role?: string }) =>
  get<PageResult<LinkedOrderItem>>('/mall/artisan/getProductOrder', {
    ...paging(params),
    orderSn: params.orderSn,
    role: params.role,
  })
/** The need that has a mall order's goods carried, prepared for the publishing form. */
export const toDispath = (orderSn: string, orderItemIds?: string) =>
  get<ServiceOrder>('/mall/artisan/dispatch/product', { orderSn: always(orderSn), orderItemIds })

/**
 * Everything but the page number is optional, yet `searchWorker` doesn't treat the optional fields
 * alike.
 */
interface WorkmanSearch extends Paging {
  regionCode?: number | string
  serveTypeCode?: number
  phone?: string
  selectType?: RecommendType
  keywords?: string
  sortType?: SortType
}
/**
 * The region goes through `always`, the service type through `present`, and the other filters are
 * passed bare. Keep each wrapper with its field when rearranging the query.
 */
export const searchWorker = (params: WorkmanSearch) =>
  get<PageResult<Workman>>('/mall/artisan/workman/search', {
    pageNum: always(params.pageNum),
    pageSize: params.pageSize,
    regionCode: always(params.regionCode),
    serveTypeCode: present(params.serveTypeCode),
    phone: params.phone,
    selectType: params.selectType,
    keywords: params.keywords,
    sortType: params.sortType,
  })
export const workmanOrderMessage = (region?: number | string) =>
  get<string[]>('/mall/artisan/workman/order/message', { region })
export const getWorkerBasicInfo = (workmanId: number) =>
  get<WorkmanProfile>('/mall/artisan/workman/basic', { workmanId: always(workmanId) })
/**
 * The tags come inside an object, so callers read `.tags`; `getEvaluateTags` returns its list
 * directly.
 */
export const getWorkerTags = (workmanId: number) =>
  get<{ tags: string[] }>('/mall/artisan/workman/tags', { workmanId: always(workmanId) })
/**
 * Only reads the state. `followWorker` and `cancelFollowWorker` declare no result type, so after
 * either of them a page has to ask again or keep count itself.
 */
export const getWorkerFollowStatus = (workmanId: number) =>
  get<{ followStatus: boolean }>('/mall/artisan/workman/followGet', { workmanId: always(workmanId) })
/**
 * The workman is required; `serviceId` and `orderId` are optional filters, passed on as they are.
 */
export const getWorkerComments = (params: Paging & { workmanId: number; serviceId?: number; orderId?: number }) =>
  get<PageResult<Comment>>('/mall/artisan/workman/comments', {
    pageNum: always(params.pageNum),
    pageSize: params.pageSize,
    workmanId: always(params.workmanId),
    serviceId: params.serviceId,
    orderId: params.orderId,
  })
/** Follows anybody by any of his ids: a workman, a shop's owner, a member. */
export const followWorker = (workmanId: number) => post('/mall/artisan/workman/follow', { workmanId }, busy)
/**
 * Takes the same id that was given to `followWorker`, sent under the same key.
 */
export const cancelFollowWorker = (workmanId: number) => post('/mall/artisan/workman/cancelFollow', { workmanId }, busy)
/**
 * The arguments are positional, and `paramUrl` comes before `keywords`. Both are text, so the
 * compiler won't notice a swap: a search without other filters reads `historyUserList(1,
 * undefined, undefined, 'tap')`.
 */
export const historyUserList = (pageNum: number, pageSize?: number, paramUrl?: string, keywords?: string) =>
  get<PageResult<Customer>>('/mall/artisan/my/customer', { pageNum: always(pageNum), pageSize, keywords }, { paramUrl })
/** What a workman or administrator noted about a user; the first record counts. */
export const workerRemarkUserInfo = (userId: number) =>
  get<TemplateAnswers<KeyValueRow>[]>('/mall/artisan/contact/archives', { userId: always(userId) })
