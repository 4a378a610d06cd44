/** What the platform keeps of a need or service order, and how its sides read it. */
import { AfterSaleStatus } from '../../src/types/afterSales'
import type { KeyValueRow } from '../../src/types/options'
import { ServicePlace, type ServiceSku } from '../../src/types/services'
import {
  AppointmentReply,
  ServiceFlowCode as Flow,
  type AppointedWorkman,
  type FlowStep,
  type ServiceOrderGoods,
  ServiceOrderStatus as Status,
  type ServiceOrderType as Type,
} from '../../src/types/serviceOrders'
import { keepsShop } from '../../src/types/user'
import { sum } from '../sums'
import { isAppealable } from './afterSales'
import type { Bill } from './bills'
import type { Order, OrderLine } from './orderSteps'
import type { Parcel } from './parcels'
import type { Member } from './people'
import { positionOf } from './places'
import { asPerson, type Owned } from './roles'
import { canTake, type Hold } from './serviceOrderSteps'
import type { Service } from './services'
import type { Shop } from './shops'
import type { WorkmanRecord } from './workmen'

export interface StoredOffer {
  workman: WorkmanRecord
  /** In cents. */
  price: number
  time: Date
  remarks: string
  feeList: string
  /** A second service, proposed during the first. */
  isSecond: boolean
}
export interface PaidFee {
  id: number
  billOrderId: number
  /** In cents. */
  amount: number
  time: Date
  refundTime?: Date
}
/** An application to get a fee back. */
export interface Refund {
  id: number
  fee: PaidFee
  status: AfterSaleStatus
  reason: string
  /** Picture addresses, joined by commas. */
  pic: string
  time: Date
  /** Why it was refused. */
  refusal: string
  /** An appeal against the refusal was upheld. */
  isGranted: boolean
  flows: FlowStep[]
}
/** When it was last decided on or asked for. */
export const changeTime = ({ flows, time }: Refund) => new Date(flows.at(-1)?.createTime ?? time)
/** An appeal is what follows a refusal, as long as its money hasn't gone back by another application. */
export const canBeAppealed = (refund: Refund) =>
  !refund.fee.refundTime && isAppealable({ status: refund.status, changeTime: changeTime(refund) })
/** Where somebody is expected, and by whom. */
export interface Site {
  regionCode: string
  address: string
  lal: string
  tel: string
  receiverName: string
}
export interface OrderedLine {
  service: Service
  sku: ServiceSku
  quantity: number
  /** It was booked as a bed, and stays one, whatever its owner calls it later. */
  isBed?: boolean
}
/** The goods of a shop's order that a workman takes to its buyer. */
interface Delivery {
  order: Order
  lineIds: number[]
}
interface Booking {
  service: Service
  lines: OrderedLine[]
}
interface Meal {
  shop?: Shop
  lines: OrderedLine[]
  /** How long after the payment it is there. */
  minutes: number
  couponIds: number[]
}

/** What all have in common; what was ordered from somebody is a `booking` or a `meal`, all else was published. */
export interface Need {
  orderId: number
  member: Member
  type: Type
  status: Status
  /** A refund or an appeal that has to be decided before the order goes on from its status. */
  hold?: Hold
  title: string
  remarks: string
  serveType: number
  /** As the customer has told it, and as it was once the order is over; until then `siteOf` tells it. */
  site: Site
  expectServeTime: number
  validDate: string
  createTime: Date
  startTime?: Date
  endTime?: Date
  /** The most offers that are taken; 0 without a limit. */
  tenderLimit: number
  /** The customer's price or budget, then what is to be paid next; in cents. */
  due?: number
  /** What the customer had thought to pay, while he has chosen an offer and not paid for it. */
  budget?: number
  bill?: Bill
  /** Who has the order, or is chosen for it. */
  workman?: WorkmanRecord
  /** What he was called when he got the order: it keeps that, whatever he calls himself later. */
  workmanFace?: Pick<WorkmanRecord, 'name' | 'photo'>
  engageTime?: Date
  /** The workmen whom the customer named, with their answers. */
  named: (Pick<AppointedWorkman, 'accepted' | 'remarks'> & { workman: WorkmanRecord })[]
  /** Members who do not want to see it. */
  hiddenFrom: Set<number>
  offers: StoredOffer[]
  fees: PaidFee[]
  refunds: Refund[]
  /** As they were told or ordered; `goodsOf` tells what a delivery brings too. */
  goods: ServiceOrderGoods[]
  flows: FlowStep[]
  /** For when somebody is booked, or a meal is promised: "2025-05-06 10:30", or a day alone. */
  bookingTime?: string
  servicePlace?: ServicePlace
  /** What the customer answered to the forms of a booked service, as it stood then. */
  answers: KeyValueRow[]
  delivery?: Delivery
  booking?: Booking
  meal?: Meal
}

/** An address of somebody's book or of an order for goods, as a place to come to. */
export const homeOf = ({ region, detailAddress, phone, name }: Order['receiver']): Site => ({
  regionCode: region,
  address: detailAddress,
  lal: positionOf(region),
  tel: phone,
  receiverName: name,
})
const guestsPlace = (meal?: Meal, booking?: Booking) => meal?.shop ?? booking?.service.place
/** Where it takes place: what is served in a shop, where that is; a delivery, where its goods go. */
export function siteOf({ site, endTime, delivery, servicePlace, meal, booking }: Need): Site {
  if (endTime) return site
  if (delivery) return homeOf(delivery.order.receiver)
  const place = servicePlace === ServicePlace.inShop ? guestsPlace(meal, booking) : undefined
  return place ? { ...site, regionCode: place.region, address: place.address, lal: place.lal ?? '' } : site
}

/**
 * The goods that a delivery is about. Until a workman has taken it, those don't belong to it any more that were refunded
 * or sent by another way; afterwards they go by him alone.
 */
export function linesOf(need: Need) {
  const { orderId, createTime, endTime, delivery } = need
  if (!delivery) return []
  const { order, lineIds } = delivery
  const lines = order.lines.filter(({ id }) => lineIds.includes(id))
  if (endTime || isAgreed(need)) return lines
  const isElsewhere = ({ time, dispatchOrderId }: Parcel) => time > createTime && dispatchOrderId !== orderId
  const gone = order.parcels.filter(isElsewhere).flatMap(({ lineIds }) => lineIds)
  return lines.filter(({ id, refunded }) => !refunded && !gone.includes(id))
}
export const linesToBring = (need: Need) => linesOf(need).filter(({ refunded }) => !refunded)
/** What somebody has bought, as a service order names it. */
export const goodsBought = ({ sn }: Order, { name, attributes, quantity, pic, goods }: OrderLine) => ({
  goodsName: name,
  goodsSku: JSON.stringify(attributes),
  goodsNum: quantity,
  goodsPic: pic,
  productId: goods.id,
  relOrderId: sn,
})
export const goodsOf = (need: Need): ServiceOrderGoods[] => [
  ...need.goods,
  ...linesOf(need).map(line => ({ ...goodsBought(need.delivery!.order, line), isRefunded: line.refunded })),
]
/** How many services or dishes were ordered at once. */
export const piecesOf = ({ goods }: Need) =>
  sum(goods, ({ relServiceId, goodsNum }) => (relServiceId ? goodsNum : 0)) || 1

export const offersMade = (need: Need) => need.offers.filter(offer => !offer.isSecond)
export const namedIn = ({ named }: Need, member: Member) => named.find(({ workman }) => workman.member.id === member.id)
/** The customer has named him, and he has not answered yet. */
export const isAsked = (need: Need, member: Member) =>
  namedIn(need, member)?.accepted === AppointmentReply.APPOINTMENT_OPEN
/** Its customer named workmen, and none of them will do it. */
export const isRefusedByAll = ({ named }: Need) =>
  named.length > 0 && named.every(({ accepted }) => accepted === AppointmentReply.APPOINTMENT_REFUSED)
/** Nobody has been there, and nobody comes before it is paid for. */
export const isUnpaid = ({ status, startTime }: Need) => status === Status.SERVICE_WAIT_PAY && !startTime
/** A workman has agreed to do it, and its customer to what that costs. */
export const isAgreed = (need: Need) => !!need.workman && !isUnpaid(need)
/** Workmen can take it or bid for it. */
export const isOffered = (need: Need) => canTake('take', need) || canTake('offer', need)
/**
 * Who serves, or the merchant who is asked to and hasn't refused: he finds requests among his orders, while workmen look
 * through what is open to them.
 */
export function serverOf(need: Need) {
  if (need.workman) return need.workman
  const asked = need.named.find(({ workman, accepted }) => keepsShop(workman.role) && accepted)
  const hasAccepted = asked?.accepted === AppointmentReply.APPOINTMENT_ACCEPTED
  return asked && (hasAccepted || isOffered(need)) ? asked.workman : undefined
}
/** Whose service or meal was ordered, also before he has the order; for a need that is nobody until one is chosen. */
export const orderedFrom = ({ workman, booking, meal, named }: Need) =>
  workman ?? (booking || meal ? named[0].workman : undefined)
/** Who has ordered, and who serves him or is asked to. */
export const sidesOf = (need: Need): Owned[] => [asPerson(need.member.id), serverOf(need) ?? []].flat()
/** What its customer can ask back now, the latest first: a refusal that can be appealed is appealed before he asks anew. */
export function refundableFees(need: Need) {
  const isAnswered = (fee: PaidFee) => {
    const last = need.refunds.findLast(refund => refund.fee === fee)
    return !!last && canBeAppealed(last)
  }
  return canTake('applyRefund', need) ? need.fees.filter(fee => !fee.refundTime && !isAnswered(fee)).reverse() : []
}
export const wasAppealed = ({ flows }: Need) => flows.some(({ curFlow }) => curFlow === Flow.FLOW_APPEAL_RAISED)
