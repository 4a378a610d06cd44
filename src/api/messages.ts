/** Notices and conversations. */
import { always, at, get, post, put } from '../core/operation'
import type {
  ActionRow,
  ChatMessage,
  ChatRow,
  Consultation,
  Conversation,
  InteractionCounters,
  InteractionDetailRow,
  InteractionDetailType,
  InteractionNotice,
  MessageCounters,
  OrderCounters,
  OrderNotice,
  SystemNotice,
  UserPublicInfo,
  VisitorAction,
} from '../types/messages'
import type { PageResult } from '../types/request'

export const messageStatistic = () => get<MessageCounters>('/mall/user/message/statistic')
/**
 * Asks the same path as `getMyMessage` but leaves the page size to the server. Do not mix the two
 * in one list: with different sizes, their pages would overlap or leave gaps.
 */
export const messageLists = (pageNum: number) =>
  get<PageResult<Conversation>>('/mall/user/my/message', { pageNum: always(pageNum) })
export const messageSystem = (pageNum: number) =>
  get<PageResult<SystemNotice>>('/mall/user/message/system', { pageNum: always(pageNum) })
export const messageInteraction = (pageNum: number) =>
  get<PageResult<InteractionNotice>>('/mall/user/message/interaction', { pageNum: always(pageNum) })
export const interactionStatistic = () => get<InteractionCounters>('/mall/user/message/interaction/statistic')
/**
 * A row type of its own, so these rows cannot stand in for the notices of `messageInteraction`.
 * Without `interType` no kind is singled out.
 */
export const interactionDetail = (pageNum: number, interType?: InteractionDetailType) =>
  get<PageResult<InteractionDetailRow>>('/mall/user/message/interaction/detail', {
    pageNum: always(pageNum),
    interType,
  })
/**
 * The filter borrows its type from the `orderType` field of the notices it selects, so a new kind
 * added there is accepted here at once.
 */
export const messageOrder = (pageNum: number, orderType?: OrderNotice['orderType']) =>
  get<PageResult<OrderNotice>>('/mall/user/message/order', { pageNum: always(pageNum), orderType })
export const orderStatistic = () => get<OrderCounters>('/mall/user/message/order/statistic')
export const vfsActions = (pageNum: number, actionType?: VisitorAction) =>
  get<PageResult<ActionRow>>('/mall/user/vfs/actions', { pageNum: always(pageNum), actionType })

/** Page 1 holds the newest messages, the last of them at its end. */
export const messageDetail = (senderId: number, pageNum: number, receiverId: number) =>
  get<PageResult<ChatRow>>(at`/mall/user/message/detail/${senderId}`, {
    pageNum: always(pageNum),
    receiverId: always(receiverId),
  })
/**
 * For any user by id, and so just the public data; the signed-in user's own record comes from
 * `userInfo` in profile.ts, which takes no id.
 */
export const userInfos = (userId: number) => get<UserPublicInfo>(at`/mall/user/info/${userId}`)
/** Answers 1 when the message was sent. */
export const userAboutService = (message: ChatMessage | Consultation) => post('/mall/user/sendMessage', message)

/**
 * Here the caller fixes the page size, and it has to stay the same while paging: page 2 follows on
 * from page 1 only if both were asked for with the same `pageSize`.
 */
export const getMyMessage = (pageNum: number, pageSize: number) =>
  get<PageResult<Conversation>>('/mall/user/my/message', { pageNum: always(pageNum), pageSize: always(pageSize) })
/**
 * The same path as `messageDetail`, but without a receiver. Where the conversation must be tied to
 * a certain receiver, use that one, which requires `receiverId`.
 */
export const getMessage = (senderId: number, pageNum: number) =>
  get<PageResult<ChatRow>>(at`/mall/user/message/detail/${senderId}`, { pageNum: always(pageNum) })
/**
 * A PUT with the id in the path and no body. It answers no new list, so a caller that shows the
 * messages has to drop the entry or load them again.
 */
export const deltMyMessage = (messageId: number) => put(at`/mall/user/message/del/${messageId}`)
