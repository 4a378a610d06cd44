/*
 * Drives the service routes as a customer, a workman and administrators would, and checks what
 * comes back. A server is created before each test; ask hands back the answer of a request to it,
 * refused expects the request to be turned down. Where a route doesn't show enough, the tests look
 * into server.world, the records on which that server works. The calls of a test build on one
 * another: an id returned by one is what later ones change, judge or order.
 */
import { beforeEach, expect, test } from 'vitest'
import type { KeyValue } from '../src/types/options'
import type { PageResult } from '../src/types/request'
import { ServicePlace, type ServeType, type ServiceProduct } from '../src/types/services'
import type { Workman } from '../src/types/workman'
import { createServer, type PlatformServer } from './app'
import { callsTo, type Calls } from './testing'
import type { Member } from './world/people'

let server: PlatformServer
let ask: Calls['ask']
let refused: Calls['refused']
let customer: Member
let workman: Member

beforeEach(() => {
  server = createServer()
  ;({ ask, refused } = callsTo(server))
  const account = (phone: string) => server.world.people.byPhone(phone)!
  customer = account('13800000002')
  workman = account('13800000004')
})

test('the nearest workmen come first, also those of other districts', async () => {
  const path = '/mall/artisan/workman/search?pageNum=1&pageSize=99&sortType=LATEST&regionCode=430104'
  const { list } = await ask<PageResult<Workman>>(customer, 'GET', path)
  const districts = list.map(({ workmanId }) => server.world.workmen.byId(workmanId).region)
  // A Set keeps the order in which values first turn up, so this reads the first two districts as
  // the list reaches them: 430104, which was asked for, then 430105. Districts further down are
  // not looked at.
  expect([...new Set(districts)].slice(0, 2)).toEqual(['430104', '430105'])
})

test('a local post is published once, and changed by its author or an administrator alone', async () => {
  const kind = server.world.types.LOCAL[0].childs![0]
  const form = { serviceName: '自家橘子', description: '很甜', albumPics: [{ url: '/a.webp' }], phone: '13800000002' }
  // An empty serviceId files a new post; sent again with the id that came back, the same
  // submission changes that post and returns the same id.
  const submission = { serviceType: 'LOCAL', serveTypeId: kind.id, templateId: kind.templateId, serviceId: '', form }
  const serviceId = await ask(customer, 'POST', '/mall/activeform/submit', submission)
  const changed = { ...submission, serviceId, form: { ...form, serviceName: '自家橙子' } }
  await refused(workman, 'POST', '/mall/activeform/submit', changed)
  expect(await ask(customer, 'POST', '/mall/activeform/submit', changed)).toBe(serviceId)
  const own = (role = '') =>
    ask<{ total: number; list: object[] }>(customer, 'GET', `/mall/service/local/pub/list?pageNum=1&role=${role}`)
  expect((await own('admin')).list[0]).toMatchObject({ serviceId, serviceName: '自家橙子' })
  // Naming the admin role in the query doesn't widen the customer's list: its total is the same as
  // with an empty role.
  expect((await own('admin')).total).toBe((await own()).total)
  const administrator = server.world.people.byPhone('13800000009')!
  const template = `/mall/activeform/template/${kind.templateId}?serviceId=${serviceId}`
  expect(JSON.stringify(await ask(administrator, 'GET', template))).toContain('自家橙子')
  expect(JSON.stringify(await ask(workman, 'GET', template))).not.toContain('自家橙子')
})

test('a service is on sale once it has passed, unless its owner took it off; orders outlive it', async () => {
  const { services, serviceOrders, people } = server.world
  const [regional, elsewhere] = [people.byPhone('13800000008')!, people.byPhone('13800000003')!]
  const groups = await ask<ServeType[]>(regional, 'GET', '/mall/user/my/serve/types?userType=5&role=1')
  const form = {
    serviceName: '阳台花园设计',
    albumPics: '/a.webp',
    serveTypeId: groups[0].childs![0].id,
    servicePlace: ServicePlace.inShop,
  }
  const serviceId = await ask(workman, 'POST', '/mall/service/publish', form)
  // It is offered where it lies, wherever its workman does.
  const inZhuzhou = { ...form, address: '湖南省株洲市天元区长江北路1号' }
  const away = await ask(workman, 'POST', '/mall/service/publish', inZhuzhou)
  // Without an address a service takes the region of its workman; the address in the second form
  // leads to 430211 instead.
  expect([serviceId, away].map(id => services.byId(id).place.region)).toEqual([
    services.byId(serviceId).workman.region,
    '430211',
  ])
  // Read as the workman, because the customer is refused this page as long as the service hasn't
  // passed.
  const isSold = async () =>
    (await ask<ServiceProduct>(workman, 'GET', `/mall/service/pub/detail/${serviceId}`)).publishStatus
  const judge = (agree: 0 | 1) =>
    ask(regional, 'POST', '/mall/user/audit', { type: 'SERVICE', orderId: serviceId, agree, remarks: '图片模糊' })

  await refused(customer, 'GET', `/mall/service/pub/detail/${serviceId}`)
  await refused(workman, 'PUT', `/mall/service/puton/${serviceId}`)
  await judge(0)
  await refused(workman, 'PUT', `/mall/service/puton/${serviceId}`)
  // Who looks after the workman may change it too, and what he changes waits like everything else.
  await refused(elsewhere, 'POST', '/mall/service/publish', { ...form, serviceId })
  // The id in the form makes this a change of the same service. It has to wait for a verdict
  // although an administrator sent it, and the verdict alone then puts it on sale, without a call
  // of puton.
  expect(await ask(regional, 'POST', '/mall/service/publish', { ...form, serviceId })).toBe(serviceId)
  expect(await isSold()).toBe(false)
  await judge(1)
  expect(await isSold()).toBe(true)

  // Taking it off outlasts both a change and the verdict on it: judge(1) put the service on sale
  // before, here it stays off, and its owner asks for puton himself.
  await ask(workman, 'PUT', `/mall/service/putoff/${serviceId}`)
  await ask(workman, 'POST', '/mall/service/publish', { ...form, serviceId })
  await judge(1)
  expect(await isSold()).toBe(false)
  await ask(workman, 'PUT', `/mall/service/puton/${serviceId}`)

  // Nobody can name a day where none is offered: the workman settles it with his customer.
  Object.assign(services.byId(serviceId), { isBooking: true, booking: { configDates: '', configTimes: '' } })
  const sku = { serviceId, skuId: 0, skuData: '小阳台', price: 380 }
  await ask(workman, 'POST', '/mall/service/publish/sku', sku)
  await refused(workman, 'POST', '/mall/service/publish/sku', { ...sku, skuId: 1 })
  const skus = services.byId(serviceId).skus.map(({ skuId }) => ({ skuId, quantity: 1 }))
  await ask(customer, 'POST', '/mall/service/generate/order', { serviceId, skus })
  const [{ orderId }] = serviceOrders.all()
  const attention = () => ask<KeyValue[]>(customer, 'GET', `/mall/service/detail/attention?orderId=${orderId}`)
  const told = await attention()
  expect(told[0].key).toBe('使用须知')
  await ask(workman, 'PUT', `/mall/service/del/${serviceId}`)
  // The whole answer is compared with the one read before the deletion, so the notes of an order
  // may not depend on the service still being there.
  expect(await attention()).toEqual(told)
})
