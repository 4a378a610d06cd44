/** Which rooms, and which hours of those who come to their customers, are somebody's. */
import { ServicePlace, type ServiceSku } from '../../src/types/services'
import { ServiceOrderStatus as Status } from '../../src/types/serviceOrders'
import type { World } from './parts'
import { isBookable, isSameDay, isSameTime, isTimeUp, readBookingTime, takesBookings } from './serviceBookings'
import { isAgreed, type Need, type OrderedLine } from './serviceOrderRecords'
import type { OrderRegister } from './serviceOrderRegister'
import type { Service } from './services'

export function createSeats({ all }: OrderRegister, { services }: World) {
  const kindOf = ({ serveTypeId }: Service) => services.kinds.get(serveTypeId)!.serveTypeName
  /** A room to sing in is offered for every hour, whatever its days are. */
  const isOffered = (service: Service, time: string) =>
    !isTimeUp(time) && (kindOf(service) === 'KTV' || isBookable(service, time))
  /** A bed is let by the date, one at a time and at whatever hour its guest comes; rooms by the hour are not. */
  const isBed = (service: Service, { skuData }: ServiceSku) =>
    kindOf(service) === '酒店民宿' && !`${service.serviceName}${skuData}`.includes('钟点') && takesBookings(service)
  const wasBed = ({ service, sku, isBed: was }: OrderedLine) => was || isBed(service, sku)
  const booked = () =>
    all().flatMap(need => {
      const { booking, bookingTime, status } = need
      const isHeld = booking && bookingTime && status !== Status.SERVICE_CANCELLED
      return isHeld ? [{ need, ...booking, bookingTime }] : []
    })
  type Booked = ReturnType<typeof booked>[number]

  /**
   * Whether a booking leaves no place for another: that of a room, or of who comes to his customers, from the moment in
   * which it was ordered. A bed is asked for days ahead, and kept for nobody who hasn't paid.
   */
  function isInTheWay(
    { need, service: taken, lines, bookingTime }: Booked,
    service: Service,
    skuIds: number[],
    time: string,
  ) {
    const isAtOnce = isSameTime(bookingTime, time)
    if (services.isRoom(service) || lines.some(wasBed)) {
      const isGone = (line: OrderedLine) => (wasBed(line) ? isAgreed(need) && isSameDay(bookingTime, time) : isAtOnce)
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
    isOffered,
    /**
     * Whether a service offers a time, as a phone names it, that is free: a place that receives guests takes several at
     * once, but each room has its own times, and who comes to his customers can't be with two of them.
     */
    isFree(service: Service, skuIds: number[], typed: string) {
      const time = readBookingTime(typed)
      return !!time && isOffered(service, time) && !isOccupied(service, skuIds, time)
    },
    /** Whether somebody else than `by` has what is wanted at a time. */
    isOccupied,
    /** On which days a bed can't be had any more. */
    bookedDates(service: Service, sku: ServiceSku) {
      if (!isBed(service, sku)) return []
      const dates = booked().flatMap(({ service: taken, bookingTime }) =>
        taken === service ? bookingTime.slice(0, 10) : [],
      )
      return [...new Set(dates)].filter(date => isOccupied(service, [sku.skuId], date))
    },
    /** The most of an SKU that one order can take: of a bed, its night. */
    limitOf: (service: Service, sku: ServiceSku) => (isBed(service, sku) ? 1 : sku.limitNum),
    /** Somebody else has paid for the bed first. */
    isBedGone(need: Need) {
      const { booking, bookingTime } = need
      if (isAgreed(need) || !booking || !bookingTime) return false
      const beds = booking.lines.flatMap(line => (wasBed(line) ? line.sku.skuId : []))
      return beds.length > 0 && isOccupied(booking.service, beds, bookingTime, need)
    },
  }
}
export type Seats = ReturnType<typeof createSeats>
