/** An order for the goods of one shop: what it holds, the steps that it can take, and what follows from it. */
import dayjs from 'dayjs'
import type { GoodsOrderEvent as Event } from '../../src/types/messages'
import type { KeyValue } from '../../src/types/options'
import { MallOrderStatus } from '../../src/types/orders'
import type { UserAddress } from '../../src/types/user'
import { now } from '../clock'
import { movedOn } from '../refused'
import { sum } from '../sums'
import { AfterSaleStatus } from '../../src/types/afterSales'
import { isAppealable, isUndecided, isWithShop, type Application } from './afterSales'
import type { Bill } from './bills'
import type { Parcel } from './parcels'
import { freightOf, type QuotedLine } from './quotes'
import type { Shop } from './shops'

const { ORDER_UNPAID, ORDER_PAID, ORDER_SHIPPED, ORDER_DONE, ORDER_CLOSED } = MallOrderStatus

/** A line as it was bought; `goods` and `sku` are what their seller has made of them since. */
export interface OrderLine extends QuotedLine {
  id: number
  name: string
  pic: string
  attributes: KeyValue[]
  /** The number of the parcel that carried it last. */
  parcel?: number
  /** Its buyer has sent it back since. */
  isBack?: boolean
  application?: Application
  refunded: boolean
}

/**
 * The application that says how a line stands. One that was refused speaks for the piece it was about, and not for what
 * was sent since; and no refusal lets a shop keep both goods and money for good.
 */
export function afterSaleOf(line: OrderLine) {
  const { parcel, refunded, application } = line
  if (!application || refunded || isUndecided(application)) return application
  const isOver = application.parcel !== parcel || (isWithShop(line) && !isAppealable(application))
  return isOver ? undefined : application
}

/** What an order keeps of an address. */
export const receiverOf = ({ name, phone, region, regionCh, detailAddress }: UserAddress) => ({
  name,
  phone,
  region,
  regionCh,
  detailAddress,
})

export interface Order {
  id: number
  sn: string
  /** It may pay for orders of other shops too. */
  bill: Bill
  /** It has ended before it was paid for, and what was on the same bill has not. */
  isOffBill?: boolean
  /** The coupons that took something off its goods. */
  couponIds: number[]
  memberId: number
  shop: Shop
  /** As it was called when the order was placed. */
  shopName: string
  lines: OrderLine[]
  note: string
  receiver: ReturnType<typeof receiverOf>
  receiverChanged: boolean
  status: MallOrderStatus
  /** Both in cents, for all that was ordered. */
  readonly freight: number
  readonly pay: number
  parcels: Parcel[]
  /** The application for an invoice. */
  invoiceId?: number
  /** The buyer has deleted it from the own list. */
  hidden: boolean
  createTime: Date
  /** What happened to it, oldest first; some of it is `told` in words of its own. */
  events: { status: Event; time: Date; told?: string }[]
}

type Step = [to: MallOrderStatus | undefined, refusal: string]
/** Every step of an order: where it leads, and what is said when it can't be taken. */
const steps = {
  pay: [ORDER_PAID, '订单当前不能支付'],
  cancel: [ORDER_CLOSED, '订单当前不能取消'],
  changeReceiver: [undefined, '订单已发货，不能修改地址'],
  redirect: [undefined, '订单当前不能修改地址'],
  ship: [undefined, '订单当前不能发货'],
  leave: [ORDER_SHIPPED, '订单当前不能发货'],
  keepBack: [ORDER_PAID, '订单当前不能退回待发货'],
  receive: [ORDER_DONE, '订单当前不能确认收货'],
  review: [undefined, '交易成功的商品才可进行评价'],
  askRefund: [undefined, '订单当前不能申请售后'],
  refundAll: [ORDER_CLOSED, '订单当前不能退款'],
  remove: [undefined, '订单未完成，不能删除'],
} satisfies Record<string, Step>
type StepName = keyof typeof steps
const open: Record<MallOrderStatus, StepName[]> = {
  [ORDER_UNPAID]: ['pay', 'cancel', 'changeReceiver'],
  [ORDER_PAID]: ['changeReceiver', 'redirect', 'ship', 'leave', 'askRefund', 'refundAll'],
  [ORDER_SHIPPED]: ['ship', 'keepBack', 'receive', 'askRefund', 'refundAll'],
  [ORDER_DONE]: ['ship', 'review', 'askRefund', 'refundAll', 'remove'],
  [ORDER_CLOSED]: ['remove'],
}

export function takeStep(order: Order, step: StepName) {
  const [to, refusal]: Step = steps[step]
  if (!open[order.status].includes(step)) throw movedOn(refusal, order.status)
  order.status = to ?? order.status
}

/**
 * The shop can send it, or send it once more while the order runs. What comes back, or has to by a verdict, is not sent
 * until that is decided.
 */
export const isSendable = ({ status }: Order, line: OrderLine) =>
  open[status].includes('ship') &&
  !line.refunded &&
  line.application?.status !== AfterSaleStatus.AFTERSALE_APPROVED &&
  (status !== ORDER_DONE || isWithShop(line))

/** What was bought and not given back, in one text, and how many pieces; all of it once nothing is left. */
export function contents({ lines }: Order) {
  const kept = lines.filter(({ refunded }) => !refunded)
  const named = kept.length ? kept : lines
  return { names: named.map(({ name }) => name).join('、'), count: sum(named, ({ quantity }) => quantity) }
}
/** The buyer has paid for it, whatever has become of it since. */
export const wasPaid = ({ bill, isOffBill }: Order) => bill.status === 'paid' && !isOffBill
/** What the buyer has paid and not got back, in cents: for this the order is invoiced. */
export function paidFor({ lines }: Order) {
  const kept = lines.filter(({ refunded }) => !refunded)
  return sum(kept, ({ pay }) => pay) + freightOf(kept)
}
/**
 * Until when the money for a line can be asked back: for 30 days after the order or, where it left later than that, after
 * it left; for 30 days too after an earlier application was refused or ruled on, and always for what never left.
 */
export function returnableUntil({ createTime, parcels }: Order, { parcel, application }: OrderLine) {
  const after = (time: Date) => dayjs(time).add(30, 'day').toDate()
  if (!parcel) return after(now())
  const left = parcels.find(({ id }) => id === parcel)!.time
  const until = left > after(createTime) ? after(left) : after(createTime)
  return application && after(application.changeTime) > until ? after(application.changeTime) : until
}
/** Its buyer can ask for his money, maybe once more. */
export const isReturnable = (order: Order, line: OrderLine) =>
  open[order.status].includes('askRefund') && !afterSaleOf(line) && returnableUntil(order, line) > now()
export const happened = (order: Order, status: Event, told?: string) =>
  void order.events.push({ status, time: now(), told })
