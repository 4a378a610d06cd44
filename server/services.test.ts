import { beforeEach, expect, test } from 'vitest'
import type { NeedForm, Offer, ServiceOrder } from '../src/types/serviceOrder'
import { createServer, type PlatformServer } from './app'
import { dayText } from './format'
import type { Member } from './world/people'

let server: PlatformServer
let customer: Member
let workman: Member
let rival: Member

beforeEach(() => {
  server = createServer()
  const account = (phone: string) => server.world.people.byPhone(phone)!
  customer = account('13800000002')
  workman = account('13800000004')
  rival = account('13800000011')
})

/** The data of an accepted call, or the code of a refused one. */
async function call<T = number>(member: Member | undefined, path: string, body?: unknown) {
  const headers: Record<string, string> = { 'Content-Type': 'application/json' }
  if (member) headers.Authorization = `Bearer ${server.world.people.token(member)}`
  const init = { method: body ? 'POST' : 'GET', headers, body: body ? JSON.stringify(body) : undefined }
  const reply = await (await server.fetch(new Request(`http://server${path}`, init))).json()
  return (reply.code === 200 ? reply.data : { code: reply.code }) as T
}
const refused = { code: 500 }
const detail = (orderId: number, member = customer) =>
  call<ServiceOrder>(member, `/mall/artisan/order/detail?orderId=${orderId}`)
const pay = async (orderId: number) =>
  call(customer, `/pages/pay/bill?orderId=${(await detail(orderId)).billOrderId}`, {})

const tomorrow = dayText(Date.now() + 864e5)
const need: NeedForm = {
  orderType: 2,
  serveType: 26,
  needsTitle: '厨房大扫除',
  needsRemarks: '',
  regionCode: 430102,
  address: '湖南省长沙市芙蓉区八一路1号',
  lal: '28.193,112.989',
  contactPhone: '13800000002',
  name: '周子涵',
  tenderLimit: 0,
  validDate: tomorrow,
  orderFee: '120.50',
  goods: [],
  appointWorkman: null,
  budgetLimit: 0,
  expectedServeTime: 1,
}
const report = { remarks: '{}', pic: '/pictures/services/house-cleaning.webp' }

test('a need is published, paid, grabbed once and carried out until its customer accepts the work', async () => {
  expect(await call(undefined, '/mall/artisan/needs/publish', need)).toEqual({ code: 401 })
  const orderId = await call(customer, '/mall/artisan/needs/publish', need)
  const take = { orderId, accepted: 1 }
  expect(await call(workman, '/mall/artisan/needs/appointAccept', take)).toEqual(refused)
  await pay(orderId)
  expect(await detail(orderId)).toMatchObject({ orderStatus: 1, orderFee: 120.5 })

  // Before a workman has the order he is not told where the customer lives.
  expect(await detail(orderId, workman)).toMatchObject({ address: '', tel: '138****0002' })
  expect(await call(customer, '/mall/artisan/needs/appointAccept', take)).toEqual(refused)
  expect(await call(workman, '/mall/artisan/needs/appointAccept', take)).toBe(1)
  expect(await call(rival, '/mall/artisan/needs/appointAccept', take)).toEqual(refused)
  expect(await detail(orderId, rival)).toEqual(refused)
  expect(await detail(orderId, workman)).toMatchObject({ address: need.address, tel: need.contactPhone })

  const visit = { orderId, time: tomorrow, remarks: '' }
  expect(await call(rival, '/mall/artisan/order/flow/timeBook', visit)).toEqual(refused)
  expect(await call(workman, '/mall/artisan/order/flow/submitwork', { orderId, ...report })).toEqual(refused)
  await call(workman, '/mall/artisan/order/flow/timeBook', visit)
  await call(workman, '/mall/artisan/order/flow/locateCheckIn', { orderId, ...report })

  // A second service is paid on its own before the work goes on.
  const second = { orderId, offerPrice: '30', remarks: '{"payWay":"1"}', feeList: [], time: tomorrow }
  await call(workman, '/mall/artisan/order/flow/secondService', second)
  await call(customer, '/mall/artisan/order/flow/secondServiceSure', { orderId })
  expect(await detail(orderId)).toMatchObject({ orderStatus: 4, orderFee: 30 })
  await pay(orderId)

  await call(workman, '/mall/artisan/order/flow/submitwork', { orderId, ...report })
  expect(await call(workman, '/mall/artisan/order/flow/submitworkSure', { orderId })).toEqual(refused)
  expect(await call(customer, '/mall/artisan/order/flow/submitworkSure', { orderId })).toBe(1)
  const done = await detail(orderId)
  expect(done).toMatchObject({ orderStatus: 9, orderFee: 150.5 })
  const flows = JSON.parse(done.flows) as { curFlow: number }[]
  expect(flows.map(flow => flow.curFlow)).toEqual([101, 104, 103, 105, 106, 107, 104, 108, 109])
})

test('a bidding need shows all offers to its customer alone, who pays the price of the one he chose', async () => {
  const orderId = await call(customer, '/mall/artisan/needs/publish', { ...need, orderType: 3, tenderLimit: 2 })
  const offer = (offerPrice: string) => ({ orderId, offerPrice, remarks: '{"payWay":"1"}', feeList: [] })
  expect(await call(workman, '/mall/artisan/needs/offerPrice', offer('80'))).toBe(1)
  expect(await call(workman, '/mall/artisan/needs/offerPrice', offer('70'))).toEqual(refused)
  expect(await call(rival, '/mall/artisan/needs/offerPrice', offer('-1'))).toEqual(refused)
  expect(await call(rival, '/mall/artisan/needs/offerPrice', offer('90'))).toBe(1)

  const offers = (member: Member) => call<Offer[]>(member, `/mall/artisan/order/tenderWorkman?orderId=${orderId}`)
  expect((await offers(customer)).map(one => one.offerPrice)).toEqual([80, 90])
  expect((await offers(rival)).map(one => one.offerPrice)).toEqual([90])

  const choice = { orderId, workmanId: (await offers(customer))[1].workmanId }
  expect(await call(workman, '/mall/artisan/order/tenderWorkmanChoose', choice)).toEqual(refused)
  expect(await call(customer, '/mall/artisan/order/tenderWorkmanChoose', choice)).toBe(2)
  expect(await detail(orderId)).toMatchObject({ orderStatus: 4, orderFee: 90, workmanId: choice.workmanId })
  await pay(orderId)

  // A refused refund can be appealed against; only an administrator rules.
  const [fee] = await call<{ id: number }[]>(customer, `/mall/artisan/latest/order/fee?orderId=${orderId}&all=false`)
  const refund = { orderId, refundFeeId: fee.id, remarks: '不需要了', pic: '' }
  expect(await call(customer, '/mall/artisan/apply/refund', { ...refund, role: 'admin' })).toEqual(refused)
  expect(await call(customer, '/mall/artisan/apply/refund', refund)).toBe(1)
  const [{ applyId }] = JSON.parse((await detail(orderId)).returnApplies!)
  expect(await call(customer, '/mall/artisan/refund/agree', { orderId, applyId })).toEqual(refused)
  await call(rival, '/mall/artisan/refund/reject', { orderId, applyId, remarks: '已备好材料' })
  await call(customer, '/mall/artisan/apply/appeal', { orderId, applyId, remarks: '没有备料', pic: '' })
  const ruling = { orderId, applyId, memberId: customer.id, remarks: '支持退款', isRefund: true }
  expect(await call(rival, '/mall/artisan/resolve/appeal', ruling)).toEqual(refused)
  const administrator = server.world.people.byPhone('13800000009')!
  expect(await call(administrator, '/mall/artisan/resolve/appeal', ruling)).toBe(1)
  expect(await call(administrator, '/mall/artisan/apply/refund', { ...refund, role: 'admin' })).toBe(1)
  expect(await call(administrator, '/mall/artisan/apply/refund', { ...refund, role: 'admin' })).toEqual(refused)
})

test('a service is ordered at the price of its SKU, within its limits and once for each time', async () => {
  const { services } = server.world
  const service = services
    .all()
    .find(one => one.booking?.configTimes && one.skus[0].limitNum && !one.templateId && services.isPublic(one))!
  const [sku] = service.skus
  const order = (quantity: number, bookingTime: string) =>
    call<{ billOrderId: number }>(customer, '/mall/service/generate/order', {
      serviceId: service.serviceId,
      skus: [{ skuId: sku.skuId, quantity, price: 0.01 }],
      bookingTime,
    })
  const time = `2030-01-${service.booking!.configDates!.split(',')[0].padStart(2, '0')},09:00`
  expect(await order(sku.limitNum + 1, time)).toEqual(refused)
  const { billOrderId } = await order(2, time)
  expect(server.world.bills.byId(billOrderId)?.amount).toBe(Math.round(sku.price * 200))
  expect(await order(1, time)).toEqual(refused)
})
