/** What a customer books of a service product: which times there are, what he has to tell, and what it comes to. */
import type { KeyValueRow } from '../../src/types/options'
import type { ServiceOrderGoods } from '../../src/types/serviceOrders'
import {
  ServicePlace,
  certificates,
  type Examination,
  type ServiceOrderSubmit,
  type ServiceSku,
} from '../../src/types/services'
import type { AnswerRow } from '../../src/types/template'
import { day, now } from '../clock'
import { cents, dayText, realDay, timeText } from '../format'
import { idList, textList } from '../lists'
import { Refused } from '../refused'
import { isMobile } from '../shapes'
import { sum } from '../sums'
import { isPayable } from './bills'
import type { Forms } from './forms'
import type { World } from './parts'
import { addressOf, usualAddress, type Member } from './people'
import { nearestDistrict } from './places'
import { homeOf, type OrderedLine, type Site } from './serviceOrderRecords'
import type { Service } from './services'

/**
 * When a booking is for, as it is kept and read: "2025-05-06 10:30", or "2025-05-06" for a day; empty where there is no such
 * time. Phones send "2025-05-06,10:30", and for a room to sing in "5-6 周二-10:30", which is never far from today.
 */
export function readBookingTime(typed: string) {
  const [date, hour = ''] = typed.split(/,| \S+-/)
  const halfYearAgo = dayText(+now() - 180 * day)
  const year = Number(halfYearAgo.slice(0, 4))
  const found = [date, `${year}-${date}`, `${year + 1}-${date}`].map(realDay).find(real => real > halfYearAgo)
  if (!found || !/^(\d{1,2}:\d{2})?$/.test(hour)) return ''
  return hour ? `${found} ${hour.padStart(5, '0')}` : found
}

/** Whether its hour has come, or its day is over. */
export const isTimeUp = (time: string) => (time.length > 10 ? time <= timeText(now()) : time < dayText(now()))
export const isSameDay = (one: string, other: string) => one.slice(0, 10) === other.slice(0, 10)
/** Whether two bookings meet: one for a day takes all of it. */
export const isSameTime = (one: string, other: string) => one.startsWith(other) || other.startsWith(one)

/** Whether its customers have to name a day. */
export const takesBookings = ({ isBooking, booking }: Service) => isBooking && !!booking?.configDates
/** Whether a time is one of those that its owner has chosen. */
export function isBookable(service: Service, time: string) {
  const { configDates, configTimes } = service.booking ?? {}
  const [date, hour] = time.split(' ')
  return (
    takesBookings(service) &&
    idList(configDates).includes(Number(date.slice(8))) &&
    (!hour || textList(configTimes).includes(hour))
  )
}

export function chosenSkus(
  service: Service,
  skus: ServiceOrderSubmit['skus'] = [],
  limitOf = ({ limitNum }: ServiceSku) => limitNum,
) {
  const counts = new Map<number, number>()
  const lines = skus.map(({ skuId, quantity }) => {
    const sku = service.skus.find(sku => sku.skuId === Number(skuId))
    if (!sku) throw new Refused(`${service.serviceName}的规格已变更，请返回重新选择`)
    if (!Number.isInteger(quantity) || quantity < 1) throw new Refused('请选择购买数量')
    const count = (counts.get(sku.skuId) ?? 0) + quantity
    counts.set(sku.skuId, count)
    const limit = limitOf(sku)
    if (limit && count > limit) throw new Refused(`${service.serviceName}限购${limit}件`)
    return { service, sku, quantity }
  })
  if (!lines.length) throw new Refused('请选择下单商品')
  if (lines.length > 1 && !service.isCombination) throw new Refused('该服务每次只能选择一个规格')
  return lines
}
export function priceOf(lines: Pick<OrderedLine, 'sku' | 'quantity'>[]) {
  const price = sum(lines, ({ sku, quantity }) => cents(sku.price) * quantity)
  if (!isPayable(price)) throw new Refused('购买数量太大')
  return price
}
/** What was ordered, as it stood then. */
export const orderedGoods = (lines: OrderedLine[]) =>
  lines.map(({ service, sku, quantity }): ServiceOrderGoods => ({
    goodsName: service.serviceName,
    goodsSku: JSON.stringify([{ key: '规格', value: sku.skuData }]),
    goodsNum: quantity,
    goodsPic: sku.pic,
    ...(!service.isTending && { goodsPrice: sku.price }),
    relServiceId: service.serviceId,
  }))

/** Each thing that is made to measure becomes a row with its sizes. */
const readable = (row: AnswerRow): KeyValueRow[] =>
  row.type === 4
    ? row.value.map(({ title, chang, kuan, gao, remark }) => ({
        key: title,
        value: `长(cm)：${chang}，宽(cm)：${kuan}，高(cm)：${gao}${remark && `，说明：${remark}`}`,
        showAll: true,
      }))
    : [row]

function examinationRows({ name, phone, type, carId, age, sex, isMatrimony, remarks }: Examination): KeyValueRow[] {
  if (!name || !carId || !age || !isMobile(phone)) throw new Refused('请填写完整的体检人信息')
  return [
    { key: '体检人', value: String(name) },
    { key: '体检人手机', value: String(phone), type: 2 },
    { key: certificates.find(({ id }) => id === Number(type))?.name ?? '证件号', value: String(carId) },
    { key: '年龄', value: String(age) },
    { key: '性别', value: Number(sex) ? '女' : '男' },
    { key: '婚否', value: isMatrimony ? '已婚' : '未婚' },
    ...(remarks ? [{ key: '体检备注', value: String(remarks), showAll: true }] : []),
  ]
}

/** What the workman has to know, as it stands when the order is placed. */
export function bookingAnswers(forms: Forms, service: Service, member: Member, appointment?: Examination) {
  const isMissing = (id: string) => !forms.submitted(id, service.serviceId, member.id)
  if (textList(service.templateId).some(isMissing)) throw new Refused('请先填写申请信息')
  const answers = forms
    .answers(service.serviceId, member.id)
    .flatMap(({ dataValues }) => dataValues.flatMap(readable))
    .filter(({ value }) => value)
  return [...(appointment ? examinationRows(appointment) : []), ...answers]
}

/**
 * Where the workman is expected and by whom: as the customer told it in the forms, else at the address that he chose,
 * or at his usual one. Who comes to the shop needs none.
 */
export function bookingSite(
  { forms, regions }: World,
  service: Service,
  member: Member,
  addressId?: number,
): Partial<Site> {
  if (service.servicePlace !== ServicePlace.atCustomer) return {}
  const told = forms.given(service.serviceId, member.id).find(answers => answers.address)
  const usual = usualAddress(member)
  if (told) {
    // Who types an address may leave out its point on the map and its district: he is likely to be where he mostly is.
    const [typed, lal] = [String(told.address), String(told.lal ?? '')]
    const near = usual?.region ?? service.place.region
    const [latitude, longitude] = lal.split(',').map(Number)
    return {
      regionCode: lal ? nearestDistrict(latitude, longitude) : (regions.named(typed, near) ?? near),
      address: typed,
      lal,
      ...(told.contact && { receiverName: String(told.contact) }),
      ...(told.phone && { tel: String(told.phone) }),
    }
  }
  const own = addressId ? addressOf(member, addressId) : usual
  if (!own) throw new Refused('请选择服务地址')
  return homeOf(own)
}
