/*
 * Checks when a service can be booked, who holds a time, and what becomes of orders whose time has
 * passed, was taken or is offered no more. The tests act through requests sent as a member, and
 * reach into `server.world` where they need a state that is quicker set by hand, such as a price,
 * a booked day or a last day to pay. Orders and services found there are live objects, so a test
 * changes them and reads the outcome from the same variable. Dates are counted from the real
 * clock, and `passTime` lets the world act on what has lapsed.
 */
import { beforeEach, expect, test } from 'vitest'
import { ServiceOrderStatus as Status, type ServiceOrder } from '../src/types/serviceOrders'
import { ServicePlace, type ServiceSku } from '../src/types/services'
import { createServer, type PlatformServer } from './app'
import { at, day } from './clock'
import { dayText } from './format'
import { callsTo, type Calls } from './testing'
import type { Member } from './world/people'
import { readBookingTime } from './world/serviceBookings'
import type { Service } from './world/services'

let server: PlatformServer
let ask: Calls['ask']
let refused: Calls['refused']
let customer: Member
let workman: Member
let rival: Member

// The tests change prices, addresses and opening days, so each gets a server and a world of its
// own. The members are looked up anew because they belong to that world.
beforeEach(() => {
  server = createServer()
  ;({ ask, refused } = callsTo(server))
  const account = (phone: string) => server.world.people.byPhone(phone)!
  customer = account('13800000002')
  workman = account('13800000004')
  rival = account('13800000011')
})

/**
 * The default is worked out at the call, so it is the customer of the running test and not of an
 * earlier one.
 */
const detail = (orderId: number, member = customer) =>
  ask<ServiceOrder>(member, 'GET', `/mall/artisan/order/detail?orderId=${orderId}`)
/**
 * Worked out once, when the tests are loaded.
 */
const tomorrow = dayText(Date.now() + day)
/** How a room is booked: no year, and no leading zeros. */
const room = (day: string, hour: string) => `${day.split('-').slice(1).map(Number).join('-')} 周二-${hour}`

test('a time is kept in one form, however the phone names it; a label is of the year in which it is near', () => {
  // `at` sets the clock to noon of `today` while the text is read. That matters for labels, which
  // name no year.
  const read = (today: string, typed: string) => at(new Date(`${today}T12:00`), () => readBookingTime(typed))
  expect(read('2025-05-01', '2025-05-06,09:00')).toBe('2025-05-06 09:00')
  expect(read('2025-05-01', '2025-05-06')).toBe('2025-05-06')
  // On 30 December 2025 the 3rd of January is four days off in 2026 and almost a year back in
  // 2025, so 2026 is taken. The hour gets its leading zero.
  expect(read('2025-12-30', '1-3 周六-9:30')).toBe('2026-01-03 09:30')
  // He has left the page open over night, and does not come next year.
  expect(read('2026-01-01', '12-31 今天-13:30')).toBe('2025-12-31 13:30')
  // What cannot be read gives an empty text and throws nothing. A day that the calendar lacks,
  // such as 30 February, is not rolled over into March.
  for (const typed of ['', 'x', '2025-02-30', '2-30 周日-10:30', '2025-05-06,soon'])
    expect(read('2025-01-01', typed)).toBe('')
})

test('a booked service has its price, a time that is free, and its workman once it is paid', async () => {
  const { services, forms, serviceOrders } = server.world
  const service = services.all().find(({ isCombination }) => isCombination)!
  const [sku, another] = service.skus
  const { serviceId, serveTypeId } = service
  // The price of 0.01 is what the phone claims. The bill further down shows that it is ignored.
  const skus = [sku, another].map(({ skuId }) => ({ skuId, quantity: 2, price: 0.01 }))
  const path = '/mall/service/generate/order'
  const order = (bookingTime: string, given = {}) =>
    ask<{ billOrderId: number }>(customer, 'POST', path, { serviceId, skus, bookingTime, ...given })
  const refusal = (bookingTime: string, given = {}) =>
    refused(customer, 'POST', path, { serviceId, skus, bookingTime, ...given })
  // Twenty days ahead. The same time is refused, found free, taken, lapsed and taken again in the
  // course of this test.
  const free = `${dayText(Date.now() + 20 * day)},09:00`
  await refusal(free) // Nothing has been answered yet.

  const answers = { contact: '周子涵', phone: '13800000002', address: '岳麓区八一路1号', floor: '6', lift: '1' }
  const [measured] = [{ title: '书柜', chang: '120', kuan: '40', gao: '200', remark: '' }]
  // A second form is added to the service, so the loop below answers each of them with the same
  // set of fields.
  service.templateId += ',form-every-field'
  const every = {
    title: '书房',
    area: '12',
    house: '1',
    time: '随时',
    rooms: ['1'],
    count: 1,
    plan: [{ url: '/a.webp' }],
  }
  for (const templateId of service.templateId.split(',')) {
    const form = { ...answers, ...every, furniture: [{ url: '/b.webp' }], customize: [measured] }
    const submission = { serviceType: 'ORDER', templateId, serviceId, serveTypeId, form }
    await ask(customer, 'POST', '/mall/activeform/submit', submission)
  }
  const check = `/mall/service/booking/check?serviceId=${serviceId}&skuId=${sku.skuId}`
  const isFree = (time: string) => ask<boolean>(customer, 'GET', `${check}&bookingTime=${time}`)
  const yesterday = dayText(Date.now() - day)
  // The check that the page asks for and the order itself have to agree on each of these, since an
  // order can be sent without asking first. The time stands in the expectation so that a failure
  // names it.
  for (const time of ['', `${tomorrow},09:00`, `${yesterday},09:00`, `${tomorrow},03:00`, '2030-02-31,09:00', 'x']) {
    expect([time, await isFree(time)]).toEqual([time, false])
    await refusal(time)
  }
  // Nothing but the answers has been added since this time was refused at the top.
  expect(await isFree(free)).toBe(true)
  // Two lines of one don't get round its limit.
  sku.limitNum = 3
  // Each line asks for 2, which the limit of 3 would allow; together they are 4.
  await refusal(free, { skus: [sku, sku].map(({ skuId }) => ({ skuId, quantity: 2 })) })

  const appointment = { name: '周父', phone: '13900000000', type: 2, carId: 'E123', age: 60, sex: 0, isMatrimony: true }
  // Who has read another price pays none.
  await refusal(free, { appointment, payAmount: sku.price })
  // Who has not paid by the last day leaves it to others.
  await order(free, { appointment })
  // An order holds its time while it can still be paid.
  expect(await isFree(free)).toBe(false)
  // The newest order stands first, so this is the one just placed. With its last day gone it gives
  // the time back without anybody calling it off.
  server.world.serviceOrders.all()[0].validDate = yesterday
  expect(await isFree(free)).toBe(true)
  const { billOrderId } = await order(free, { appointment })
  // Two of each are ordered, and a bill counts in hundredths: prices of 30 and 20 make (30 + 20) ×
  // 200 = 10000.
  expect(server.world.bills.byId(billOrderId).amount).toBe(Math.round((sku.price + another.price) * 200))
  await ask(customer, 'POST', `/pages/pay/bill?orderId=${billOrderId}`)

  // The workman reads the answers as they stood at the order.
  forms.submit(customer.id, {
    ...forms.submitted('form-entry', serviceId, customer.id)!,
    form: { ...answers, floor: '9' },
  })
  // The request gave back the number of the bill, which is not that of the order.
  const { orderId } = server.world.serviceOrders.all()[0]
  const { datas, ...rest } = await detail(orderId, workman)
  expect(rest).toMatchObject({ orderStatus: Status.SERVICE_WAIT_BOOK, workmanId: workman.roleIds.workmanId })
  expect(datas).toHaveLength(1)
  const rows = Object.fromEntries(datas[0].dataValues.map(({ key, value }) => [key, value]))
  // The floor is still 6 although 9 was submitted after the order. Fields of the appointment are
  // put into words: `isMatrimony` becomes 已婚, and `carId` stands under 护照.
  expect(rows).toMatchObject({ 预约时间: free.replace(',', ' '), 楼层: '6', 护照: 'E123', 婚否: '已婚' })
  // A typed address holds, though nobody has marked it on the map.
  expect([rows.服务地址, rows.位置, rest.regionText]).toEqual([answers.address, undefined, '湖南省-长沙市-岳麓区'])
  expect(rows.书柜).toContain('长(cm)：120')
  await order(room(tomorrow, '10:30'))
  // Midnight of today has passed at whatever hour the test runs.
  await refusal(room(dayText(Date.now()), '0:00'))

  // A visit moves to the same hour of another day, if that is free, and leaves its own to others.
  expect(await isFree(free)).toBe(false)
  // One day for the visit to move to, and one that another order fills first.
  const [later, taken] = [21, 22].map(days => dayText(Date.now() + days * day))
  await order(`${taken},09:00`)
  const move = '/mall/artisan/order/flow/timeBook'
  // The call names a day alone. The visit keeps its 09:00, and that hour of this day is taken.
  await refused(workman, 'POST', move, { orderId, time: taken, remarks: '' })
  const placed = serviceOrders.byId(orderId)
  const agreed = placed.bookingTime
  // Set to midnight for one call, so that a move to today would end at 00:00 of today. The agreed
  // time is put back afterwards.
  placed.bookingTime = `${later} 00:00`
  // That hour is over.
  await refused(workman, 'POST', move, { orderId, time: dayText(Date.now()), remarks: '' })
  placed.bookingTime = agreed
  await ask(workman, 'POST', move, { orderId, time: later, remarks: '' })
  // The old time is free and the new one taken, so the order is found under its new time alone.
  expect([await isFree(free), await isFree(`${later},09:00`)]).toEqual([true, false])
  const moved = await detail(orderId, workman)
  // The answers are kept as of the order, but the time among them follows the move.
  expect(moved.datas[0].dataValues[0]).toEqual({ key: '预约时间', value: `${later} 09:00` })
  expect(moved.remarks).toContain(`预约时间：${later}`)
  expect(JSON.parse(moved.flows).at(-1).remarks, 'both sides read the hour').toContain(`${later} 09:00`)
})

test('a booking that nobody has paid ends with its hour, and so does its bill', async () => {
  const { services, serviceOrders, bills } = server.world
  // This one needs no answers first, so it can be ordered at once.
  const service = services.all().find(service => services.isOffered(service) && services.isOf(service, 'KTV'))!
  const { billOrderId } = await ask<{ billOrderId: number }>(customer, 'POST', '/mall/service/generate/order', {
    serviceId: service.serviceId,
    skus: [{ skuId: service.skus[0].skuId, quantity: 1 }],
    bookingTime: room(tomorrow, '10:30'),
  })
  expect(bills.byId(billOrderId).status).toBe('wait')
  const [placed] = serviceOrders.all()
  // He can pay up to the day of the booking itself.
  expect(placed.validDate, 'until when he can pay').toBe(tomorrow)
  const isFree = (time: string) => serviceOrders.isFree(service, [service.skus[0].skuId], time)
  // The first two are the same hour written in two ways, and both find it taken. The third is half
  // an hour later and free.
  expect([room(tomorrow, '10:30'), `${tomorrow},10:30`, room(tomorrow, '11:00')].map(isFree)).toEqual([
    false,
    false,
    true,
  ])
  // Midnight of today is over, so the attempt to pay comes too late. It leaves both the order and
  // its bill cancelled.
  placed.bookingTime = `${dayText(Date.now())} 00:00`
  await refused(customer, 'POST', `/pages/pay/bill?orderId=${billOrderId}`)
  expect([placed.status, bills.byId(billOrderId).status]).toEqual([Status.SERVICE_CANCELLED, 'cancelled'])
})

test('a time is taken for a room, and for the workman who comes to his customers; other places receive several', async () => {
  const { services, serviceOrders: orders } = server.world
  // Leaves out what could not be ordered straight away: services that ask for answers, that wait
  // for a quote, or whose workman is closed.
  const isBookable = (service: Service) =>
    services.isOffered(service) && !service.templateId && !service.isTending && !service.workman.closedFor
  const offered = services.all().filter(service => isBookable(service) && service.booking?.configDates)
  // Within this test `at` picks services by their place and hides the `at` that sets the clock.
  const at = (place: ServicePlace) => offered.filter(({ servicePlace }) => servicePlace === place)
  const bookingTime = `${dayText(Date.now() + 20 * day)},09:00`
  // Orders one piece of the first sku, always for the same customer and the same time, so that a
  // second call shows whether that time is still to be had.
  const take = ({ serviceId, skus: [{ skuId }] }: Service) =>
    orders.submit(customer, { serviceId, bookingTime, skus: [{ skuId, quantity: 1 }] })
  const isFree = (service: Service, sku = service.skus[0]) => orders.isFree(service, [sku.skuId], bookingTime)

  // A room and another place in a shop. Both need a second sku, which shows below that a room is
  // taken by itself.
  const [hotel, hall] = [true, false].map(isRoom =>
    at(ServicePlace.inShop).find(one => services.isRoom(one) === isRoom && one.skus[1] && isFree(one))!,
  )
  take(hall)
  expect(take(hall).status, 'there is more than one seat').toBe(Status.SERVICE_WAIT_PAY)
  // What costs nothing is agreed as soon as it is ordered, and can be called off.
  hotel.skus[0].price = 0
  // There is nothing to pay, so it skips `SERVICE_WAIT_PAY` and has its workman without a bill.
  const free = take(hotel)
  expect(free).toMatchObject({ status: Status.SERVICE_WAIT_BOOK, workman: hotel.workman, bill: undefined })
  // The other room of the same hotel stays free: a time is held for the sku, not for the whole
  // service.
  expect([isFree(hotel), isFree(hotel, hotel.skus[1])]).toEqual([false, true])
  const [seen, own] = await Promise.all([hotel.workman.member, customer].map(one => detail(free.orderId, one)))
  expect([seen.tel, JSON.stringify(seen).includes(customer.phone)], 'he was promised that').toEqual(['', false])
  expect(own.tel).toBe(customer.phone)
  orders.cancel(customer, free.orderId, '改天再来')
  expect(isFree(hotel)).toBe(true)
  // Who slept there yesterday is noted today, when the room is somebody else's.
  const [yesterday, today] = [-1, 0].map(days => dayText(Date.now() + days * day))
  // Each order is moved off the shared time as soon as it is taken; otherwise the second `take`
  // would find the room full.
  const [gone, here] = [yesterday, today].map(bookingTime => Object.assign(take(hotel), { bookingTime }))
  // The room is taken today by `here`, yet this is accepted: the visit is over and is merely
  // noted, so its time stays yesterday.
  orders.book(hotel.workman.member, { orderId: gone.orderId, time: today, remarks: '' })
  expect([gone, here].map(({ bookingTime }) => bookingTime)).toEqual([yesterday, today])

  const visits = at(ServicePlace.atCustomer).filter(service => isFree(service))
  // Needs a workman with a second service, to show that a visit for one blocks the other as well.
  const visit = visits.find(one => visits.some(other => other !== one && other.workman === one.workman))!
  const late = take(visit)
  const { booking } = visit
  // The order was placed for 09:00, and now the service is offered at 08:00 alone. `passTime`
  // cancels what has not been paid.
  visit.booking = { ...booking!, configTimes: '08:00' }
  orders.passTime()
  expect([late.status, isFree(visit)], 'he does not work at that hour any more').toEqual([
    Status.SERVICE_CANCELLED,
    false,
  ])
  visit.booking = booking
  const unpaid = take(visit)
  // Finds a service of this workman that is still free, or one of somebody else that is not. An
  // empty list says that his are all taken and the others untouched.
  expect(visits.filter(service => isFree(service) === (service.workman === visit.workman))).toEqual([])
  // Who is expected on a day, at no hour, is nowhere else on it.
  const whole = visits.find(({ workman }) => workman !== visit.workman)!
  // Without hours the service is booked by the day, so the order below sends the date alone. It
  // then blocks 09:00 for his other services too.
  whole.booking!.configTimes = ''
  orders.submit(rival, {
    serviceId: whole.serviceId,
    bookingTime: bookingTime.slice(0, 10),
    skus: [{ skuId: whole.skus[0].skuId, quantity: 1 }],
  })
  expect(visits.filter(service => service.workman === whole.workman && isFree(service))).toEqual([])
  services.remove(visit.workman.member, visit.id)
  orders.passTime()
  expect(unpaid.status, 'nobody can pay for what is sold no more').toBe(Status.SERVICE_CANCELLED)
})

test('a bed is let by the date, to who pays first, one at a time, and is free again once its guest has called off', async () => {
  const { services, serviceOrders: orders, bills } = server.world
  const offered = services
    .all()
    .filter(
      service =>
        services.isOffered(service) &&
        services.isOf(service, '酒店民宿') &&
        service.booking &&
        !service.workman.closedFor,
    )
  // Of these services, the ones let by the hour are told apart by their name.
  const isByHour = ({ serviceName }: Service) => serviceName.includes('钟点')
  const [bed, byHour] = [false, true].map(wanted => offered.find(service => isByHour(service) === wanted)!)
  const configDates = Array.from({ length: 31 }, (_, day) => day + 1).join()
  // Both are open on each day of the month and at the same hours, so that a refusal below comes
  // from other bookings and not from the timetable.
  for (const service of [bed, byHour]) service.booking = { configDates, configTimes: '09:00,10:30,14:00,19:00' }
  const on = (days: number, hour: string) => `${dayText(Date.now() + days * day)},${hour}`
  const order = ({ serviceId, skus: [{ skuId }] }: Service, bookingTime: string, quantity = 1) =>
    orders.submit(customer, { serviceId, bookingTime, skus: [{ skuId, quantity }] })

  bed.skus[0].limitNum = 3
  const limits = [customer, bed.workman.member].map(async reader => {
    const [{ limitNum }] = await ask<ServiceSku[]>(reader, 'GET', `/mall/service/${bed.serviceId}/skus`)
    return limitNum
  })
  expect(await Promise.all(limits), 'its host reads what he has set').toEqual([1, 3])
  // The host has set 3, but a bed is sold singly, and the order keeps to that just as the list of
  // skus does.
  expect(() => order(bed, on(3, '10:30'), 2)).toThrow('限购1件')
  // Two unpaid orders for one night are both accepted. The hour differs, but the bed is meant for
  // the whole date, and payment decides between them.
  const [late, first] = ['09:00', '10:30'].map(hour => order(bed, on(3, hour)))
  const pay = ({ bill }: typeof first) => bills.pay(bill!.billOrderId, customer)
  pay(first)
  expect(() => order(bed, on(3, '19:00'))).toThrow('预约已满')
  const [sku] = bed.skus
  const { skuData } = sku
  // The sku now reads as one by the hour, but the paid order still holds the whole date. The old
  // text is put back afterwards.
  sku.skuData = '钟点'
  expect(() => order(bed, on(3, '19:00')), 'its guest has booked the night').toThrow('预约已满')
  sku.skuData = skuData
  expect(orders.bookedDates(bed, bed.skus[0])).toEqual([dayText(Date.now() + 3 * day)])
  // Taken before `passTime`, so that its reason can be read whatever the order holds afterwards.
  const lapsed = late.bill!
  orders.passTime()
  expect([late.status, lapsed.reason]).toEqual([Status.SERVICE_CANCELLED, '这一天已有人预订并付款，订单已取消'])
  // By the hour, two pieces and a second order on the same date are fine, and the date never
  // counts as booked out.
  pay(order(byHour, on(3, '10:30'), 2))
  order(byHour, on(3, '19:00'))
  expect(orders.bookedDates(byHour, byHour.skus[0])).toEqual([])

  // A guest comes on another day, where that is free.
  const second = order(bed, on(4, '14:00'))
  pay(second)
  const move = (days: number) =>
    orders.book(bed.workman.member, { orderId: first.orderId, time: dayText(Date.now() + days * day), remarks: '' })
  // The customer asks for his fee back and the host agrees. That sets the date free, whereas an
  // application alone decides nothing.
  function giveBack({ orderId, fees }: typeof first) {
    orders.applyRefund(customer, { orderId, refundFeeId: fees[0].id, remarks: '不去了' })
    orders.decideRefund(bed.workman.member, { orderId, applyId: 0 }, true)
  }
  // Day 4 belongs to `second` until its money has gone back; then the same move succeeds and day 3
  // is free.
  expect(() => move(4)).toThrow('预约已满')
  giveBack(second)
  move(4)
  expect([3, 4].map(days => orders.isFree(bed, [bed.skus[0].skuId], on(days, '09:00')))).toEqual([true, false])
  giveBack(first)
  expect(orders.bookedDates(bed, bed.skus[0])).toEqual([])
})

type Then = (service: Service, decide: (agree: boolean) => void) => void
// A row without a reason means that the booking can still be paid. The steps run inside the test,
// so `server` is the one made for it.
test.each<[string, Then, reason: string | undefined]>([
  ['waits', () => {}, undefined],
  ['was refused', (_, decide) => decide(false), undefined],
  ['has passed', (_, decide) => decide(true), '该时间已停止预约'],
  [
    'waits and the service is taken off sale',
    ({ id, workman: { member } }) => server.world.services.putOnSale(member, id, false),
    '已售完',
  ],
])('when a change of the days %s, who has booked one of the old ones can pay or reads why not', (_, then, reason) => {
  const { services, serviceOrders: orders, bills, desks } = server.world
  const service = services
    .all()
    .find(
      one =>
        services.isOffered(one) &&
        one.servicePlace === ServicePlace.inShop &&
        one.booking?.configTimes === '' &&
        !one.workman.closedFor &&
        !one.isTending,
    )!
  const date = dayText(Date.now() + 20 * day)
  // Open on the booked date alone: of 2025-05-21 the part after the eighth character is 21.
  service.booking = { configDates: String(Number(date.slice(8))) }
  const skus = [{ skuId: service.skus[0].skuId, quantity: 1 }]
  const order = () => orders.submit(customer, { serviceId: service.id, bookingTime: date, skus })
  const pay = ({ bill }: ReturnType<typeof order>) => bills.pay(bill!.billOrderId, customer)
  const [paid, unpaid] = [order(), order()]
  pay(paid)
  const { bill } = unpaid

  // Another day that exists in each month: 21 becomes 22, 28 becomes 1 and 31 becomes 4.
  const booking = { configDates: String((Number(date.slice(8)) % 28) + 1), configTimes: '' }
  // The change waits for a verdict, and until then the old day holds. `then` gives the verdict, or
  // leaves it open.
  services.save(service.workman.member, { ...service, ...service.place, booking } as never)
  then(service, agree => desks.get('SERVICE')!.verdict!.decide(service.id, agree, '图片模糊'))
  orders.passTime()
  // Without a reason this expects `undefined`, so the bill must not have been ended at all.
  expect(bill!.reason).toEqual(reason && expect.stringContaining(reason))
  if (!reason) pay(unpaid)
  // What was paid stays booked in each case, even where the day is closed or the service is off
  // sale.
  expect([paid, unpaid].map(({ status }) => status)).toEqual([
    Status.SERVICE_WAIT_BOOK,
    reason ? Status.SERVICE_CANCELLED : Status.SERVICE_WAIT_BOOK,
  ])
})

test('a service at home is paid for once there is an address to come to', async () => {
  const { services, serviceOrders } = server.world
  const service = services
    .all()
    .find(
      service =>
        services.isOffered(service) &&
        service.servicePlace === ServicePlace.atCustomer &&
        !service.templateId &&
        !service.isBooking &&
        !service.workman.closedFor,
    )!
  const order = { serviceId: service.serviceId, skus: [{ skuId: service.skus[0].skuId, quantity: 1 }] }
  const [home, office] = customer.addresses
  // Remembered so that the refused orders can be shown to have left nothing behind.
  const [{ orderId: latest }] = serviceOrders.all()
  customer.addresses = []
  await refused(customer, 'POST', '/mall/service/generate/order', order)
  // The order names an address that he no longer has. It is refused and does not fall back on the
  // one at home.
  customer.addresses = [home]
  // The other one is gone.
  await refused(customer, 'POST', '/mall/service/generate/order', { ...order, addressId: office.addressId })
  expect(serviceOrders.all()[0].orderId).toBe(latest)

  customer.addresses = [home, { ...office, name: '周母', phone: '13900000000' }]
  await ask(customer, 'POST', '/mall/service/generate/order', { ...order, addressId: office.addressId })
  const { site } = serviceOrders.all()[0]
  // The visit goes to the address named in the order, with the name and phone that stand there and
  // not those of the customer himself.
  expect(site).toMatchObject({ address: office.detailAddress, receiverName: '周母', tel: '13900000000' })
})
