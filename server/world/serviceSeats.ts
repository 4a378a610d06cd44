/** Which rooms, and which hours of those who come to their customers, are somebody's. */
import { ServicePlace, type ServiceSku } from '../../src/types/services'
import { ServiceOrderStatus as Status } from '../../src/types/serviceOrders'
import type { World } from './parts'
import { bookedFor, isSameDay, isSameTime, takesBookings } from './serviceBookings'
import { isAgreed, type Need, type OrderedLine } from './serviceOrderRecords'
import type { OrderRegister } from './serviceOrderRegister'
import type { Service } from './services'

export function createSeats({ all }: OrderRegister, { services }: World) {
  /** A bed is let by the date, one at a time and at whatever hour its guest comes; rooms by the hour are not. */
  const isBed = (service: Service, { skuData }: ServiceSku) =>
    services.kinds.get(service.serveTypeId)!.serveTypeName === '酒店民宿' &&
    !`${service.serviceName}${skuData}`.includes('钟点') &&
    takesBookings(service)
  const wasBed = ({ service, sku, isBed: was }: OrderedLine) => was || isBed(service, sku)
  const booked = () =>
    all().flatMap(need => {
      const { booking, bookingTime, createTime, status } = need
      const isHeld = booking && bookingTime && status !== Status.SERVICE_CANCELLED
      return isHeld ? [{ need, ...booking, begins: bookedFor(bookingTime, createTime) }] : []
    })
  type Booked = ReturnType<typeof booked>[number]

  /**
   * Whether a booking leaves no place for another: that of a room, or of who comes to his customers, from the moment in
   * which it was ordered. A bed is asked for days ahead, and kept for nobody who hasn't paid.
   */
  function isInTheWay(
    { need, service: taken, lines, begins }: Booked,
    service: Service,
    skuIds: number[],
    time: string,
  ) {
    const isAtOnce = isSameTime(begins, time)
    if (services.isRoom(service) || lines.some(wasBed)) {
      const isGone = (line: OrderedLine) => (wasBed(line) ? isAgreed(need) && isSameDay(begins, time) : isAtOnce)
      return taken === service && lines.some(line => skuIds.includes(line.sku.skuId) && isGone(line))
    }
    const { servicePlace, workman } = service
    return (
      servicePlace === ServicePlace.atCustomer &&
      isAtOnce &&
      taken.servicePlace === servicePlace &&
      taken.workman.member === workman.member
    )
  }
  const isOccupied = (service: Service, skuIds: number[], time: string, by?: Need) =>
    booked().some(other => other.need !== by && isInTheWay(other, service, skuIds, time))

  return {
    isBed,
    /** Whether somebody else than `by` has what is wanted at a time. */
    isOccupied,
    /** On which days a bed can't be had any more. */
    bookedDates(service: Service, sku: ServiceSku) {
      if (!isBed(service, sku)) return []
      const dates = booked().flatMap(({ service: taken, begins }) => (taken === service ? begins.slice(0, 10) : []))
      return [...new Set(dates)].filter(date => isOccupied(service, [sku.skuId], date))
    },
    /** The most of an SKU that one order can take: of a bed, its night. */
    limitOf: (service: Service, sku: ServiceSku) => (isBed(service, sku) ? 1 : sku.limitNum),
    /** Somebody else has paid for the bed first. */
    isBedGone(need: Need) {
      const { booking, bookingTime, createTime } = need
      if (isAgreed(need) || !booking || !bookingTime) return false
      const beds = booking.lines.flatMap(line => (wasBed(line) ? line.sku.skuId : []))
      return beds.length > 0 && isOccupied(booking.service, beds, bookedFor(bookingTime, createTime), need)
    },
  }
}
export type Seats = ReturnType<typeof createSeats>
