/** What goes out of one order at one time, and what its buyer reads about it. */
import type { KeyValueRow } from '../../src/types/options'
import { ShipWay, type ShipmentSubmit } from '../../src/types/orders'
import type { UserAddress } from '../../src/types/user'
import { hour, now } from '../clock'
import { timeText } from '../format'

export interface Parcel extends Pick<ShipmentSubmit, 'type' | 'deliveryCompany' | 'deliverySn' | 'pic'> {
  id: number
  lineIds: number[]
  /** How each of them stood until then: as that it stands again if nobody fetches it. */
  before: { parcel?: number; isBack?: boolean }[]
  time: Date
  /** Where the buyer fetches it. */
  pickUp?: UserAddress
  /** The service order that delivers it. */
  dispatchOrderId?: number
}

export const shipWayNames: Record<ShipWay, string> = {
  [ShipWay.SHIP_MERCHANT]: '商家配送',
  [ShipWay.SHIP_PROVIDER]: '服务商配送',
  [ShipWay.SHIP_PICKUP]: '客户自提',
  [ShipWay.SHIP_EXPRESS]: '快递物流',
}

/** Where an express parcel has been, so many hours after it went out. */
const journey: [hours: number, place: string][] = [
  [1, '快递员已揽收'],
  [5, '到达转运中心'],
  [9, '离开转运中心'],
  [14, '到达派送网点'],
  [16, '派送中'],
  [18, '已签收'],
]

/** `delivery` is how the service order stands that brings it: one that has ended before it set out brings nothing. */
export function parcelRows(parcel: Parcel, delivery?: string): KeyValueRow[] {
  const { type, time, pickUp, dispatchOrderId, deliveryCompany, deliverySn, pic } = parcel
  const stops = journey.map(([hours, key]) => ({ key, time: +time + hours * hour }))
  return [
    { key: '发货时间', value: timeText(time) },
    { key: '配送方式', value: shipWayNames[type] },
    ...(pickUp
      ? [{ key: '自提地址', value: `${pickUp.detailAddress} ${pickUp.name} ${pickUp.phone}`, showAll: true }]
      : []),
    ...(dispatchOrderId ? [{ key: '派单编号', value: String(dispatchOrderId), enableCopy: true }] : []),
    ...(delivery ? [{ key: '派单状态', value: delivery }] : []),
    ...(deliveryCompany ? [{ key: '快递公司', value: deliveryCompany }] : []),
    ...(deliverySn ? [{ key: '快递单号', value: deliverySn, enableCopy: true }] : []),
    ...(pic ? [{ key: '凭证', value: pic, type: 3 as const }] : []),
    ...(type === ShipWay.SHIP_EXPRESS ? stops : [])
      .filter(stop => stop.time <= +now())
      .map(stop => ({ key: stop.key, value: timeText(stop.time) })),
  ]
}
