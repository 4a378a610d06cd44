/** Finding, booking and keeping service products, and the forms that go with them. */
import type { KeyValue } from '../../src/types/options'
import {
  ServicePlace,
  type DictLabel,
  type ServeTypeDict,
  type ServiceGroup,
  type ServiceSku,
} from '../../src/types/services'
import type { ShopSaleState } from '../../src/types/shops'
import { isServing, visitingRoles } from '../../src/types/user'
import type { Call, Routes } from '../kit'
import { idList } from '../lists'
import { once } from '../once'
import { Refused, found } from '../refused'
import { matches } from '../search'
import type { World } from '../world'
import type { Member } from '../world/people'
import { isAdministrator } from '../world/roles'
import { isSameCity, kilometres, positionOf } from '../world/places'
import type { Service } from '../world/services'
import { offeringRoles } from '../world/workmen'
import { asWritten } from '../world/shelves'
import { inState } from './qualifications'
import { tied } from './ties'

/**
 * Used as a map callback, so the second argument is the position in the list: '质量很好' gets code '1'
 * and '包装完好' gets '2'. Moving or inserting a word renumbers those after it, so new words belong at
 * the end.
 */
const label = (dictName: string, index: number): DictLabel => ({ dictCode: String(index + 1), dictName })
const units: DictLabel[] = [
  ['time', '次'],
  ['hour', '小时'],
  ['day', '天'],
  ['month', '月'],
  ['piece', '件'],
  ['set', '套'],
  ['portion', '份'],
  ['meter', '平方米'],
  ['person', '人'],
].map(([dictCode, dictName]) => ({ dictCode, dictName }))
/**
 * The outer keys are what callers send as `query` to the labels route, so renaming one changes the
 * interface. The artisan list also has a route of its own.
 */
const reviewTags: Record<string, DictLabel[]> = {
  orderComment: ['质量很好', '包装完好', '发货快', '性价比高', '味道新鲜', '与描述一致', '会再买'].map(label),
  artisanOrderComment: ['准时上门', '专业', '态度好', '价格公道', '干净整洁', '沟通顺畅', '会再约'].map(label),
}

/** What is offered in the city of a region; a city in which nothing is offered yet sees what others have. */
export function inCity<T>(rows: T[], region: string, regionOf: (row: T) => string) {
  // The result is empty only if `rows` is. In the fallback the very array passed in comes back, so
  // a caller that sorts the result in place should pass a fresh one, as `offered` does with its
  // filtered list.
  const here = rows.filter(row => isSameCity(regionOf(row), region))
  return here.length ? here : rows
}
/** What stands on the menu of a shop is found by its name alone. */
const offered = ({ world }: Call, region: string, words = '') =>
  inCity(
    world.services
      .all()
      .filter(service => world.services.isOffered(service) && (words || !world.services.isShelved(service))),
    region,
    service => service.place.region,
  )

/**
 * The first SKU stands for the whole service when sorting. One without SKUs counts as 0 and so
 * leads the list when prices rise.
 */
const price = ({ skus }: Service) => skus[0]?.price ?? 0
/**
 * Infinity puts whatever has no position, or was asked for without a region, behind everything
 * that can be measured.
 */
export const away = ({ lal }: { lal: string | null }, region: string) =>
  lal && region ? kilometres(lal, positionOf(region)) : Infinity
/** As somebody in a district wants them: with "AUTO" its own come first. */
const sorts: Record<string, (one: Service, other: Service, region: string) => number> = {
  // A negative result puts `one` first. If only `one` is in the district, this gives 0 - 1 = -1.
  // If both or neither are, the difference is 0 and sales decide: 5 against 9 gives 4, so the
  // better seller comes first.
  AUTO: (one, other, region) =>
    Number(other.place.region === region) - Number(one.place.region === region) || other.sales - one.sales,
  // The unary plus turns both times into numbers, so that the later one comes first.
  NEW: (one, other) => +other.createTime - +one.createTime,
  PRICEUP: (one, other) => price(one) - price(other),
  PRICEDOWN: (one, other) => price(other) - price(one),
  // When both distances are Infinity their difference is NaN, which a comparator must not return.
  // `|| 0` makes that a tie, and the stable sort then leaves the two in the order they had.
  LATEST: (one, other, region) => away(one.place, region) - away(other.place, region) || 0,
}
/** Where the name of a type belongs, this asks for the best of every type. */
const forMembers = '会员推荐'
/**
 * No search words are passed to `offered`, so shelved services stay out of these lists. The type
 * filter is skipped only for the name above. Sorting in place is harmless here, because `filter`
 * has just made a new array.
 */
const popular = (call: Call, typeName: string) =>
  offered(call, call.text('region'))
    .filter(service => typeName === forMembers || call.world.services.isOf(service, typeName))
    .sort((one, other) => sorts.AUTO(one, other, call.text('region')))

/** What a customer has to know, by where the service is given. */
const notices: Record<ServicePlace, KeyValue[]> = {
  [ServicePlace.atCustomer]: [
    { key: '预约须知', value: '请提前1-2天预约，师傅会在上门前电话确认时间。' },
    { key: '费用说明', value: '线上价格包含人工费，更换的配件按实际报价收取，先报价后施工。' },
    { key: '退款规则', value: '付款后可在订单中申请退款，由师傅处理；被拒绝时可以申诉，由平台裁定。' },
  ],
  [ServicePlace.inShop]: [
    { key: '使用须知', value: '到店请出示订单，周末和节假日建议提前预约。' },
    { key: '退款规则', value: '未使用可随时申请退款，过期后也可以。' },
  ],
}

/** Of an order from the menu of a local shop. */
const localNotices: KeyValue[] = [
  { key: '送达说明', value: '付款后约40分钟送达，自取的可按时到店领取。' },
  { key: '退款规则', value: '付款后可在订单中申请退款，由商家处理；被拒绝时可以申诉，由平台裁定。' },
]

/** What a member said he offers: as a workman, when he applied, and with his shop. */
const offeredKinds = ({ workmen, qualifications, shops }: World, me: Member) => [
  ...visitingRoles.flatMap(role => [
    ...workmen.of(me, role).kinds,
    ...idList(asWritten(qualifications.experienceOf(me.id, role))?.serveTypes),
  ]),
  ...shops.of(me.id).flatMap(shop => (isServing(shop.role) ? asWritten(shop).categoryIds : [])),
]

/**
 * An `adminId` left out arrives as undefined and becomes 0. If no workman is found, or he has no
 * `closedFor`, the reason is '' and the answer is that he can be booked. Any other text both
 * blocks the sale and is handed on as the reason.
 */
function saleState({ world }: Call, workmanId = 0): ShopSaleState {
  const reason = world.workmen.find(workmanId)?.closedFor ?? ''
  return { isSaleAble: !reason, reason }
}

/** Who keeps a service reads the limits that he has set, and everybody else those that hold. */
function skusOf(call: Call, service: Service) {
  // Each SKU is spread into a new object below, so replacing its limit and adding the booked dates
  // leaves the stored SKU as it was. The dates go out as one string, joined by commas.
  const { bookedDates, limitOf } = call.world.serviceOrders
  const isKept = call.keeps(service.workman)
  return service.skus.map((sku): ServiceSku => ({
    ...sku,
    limitNum: isKept ? sku.limitNum : limitOf(service, sku),
    bookedDates: bookedDates(service, sku).join(),
  }))
}

/** The groups behind the panels of the service tab. */
const panels: Record<string, string> = { CUSTOM: '居家服务', DISPATCH: '生活服务' }

export const serviceRoutes: Routes = {
  'GET /mall/service/recommend': call => {
    const { world } = call
    const shopId = call.number('shopId')
    // A menu is read as a whole.
    if (shopId) {
      const shop = world.shops.byId(shopId)
      // For the keeper this is false, so he can still read the menu of his closed shop. For others
      // it holds the reason for the closure, which doubles as the message of the refusal.
      const closed = !call.keeps(shop) && world.shops.closed(shop)
      if (closed) throw new Refused(closed, 404)
      const menu = world.services.menuOf(shop.memberId)
      const shelves = menu.map(({ name, offered }): ServiceGroup => ({
        name,
        services: offered.map(service => world.services.view(service)),
      }))
      return call.page(shelves, 200)
    }
    // Paging cuts the sorted services before they are grouped, so page figures count services and
    // not groups, and one group can turn up again on the next page. An unknown `type` falls back
    // to an empty name.
    const { list, ...page } = call.page(popular(call, panels[call.text('type')] ?? ''))
    // A Map keeps the order of insertion, so groups appear in the order of their best-placed
    // service. Services from groups A, B, A come out as A with two and then B with one.
    const groups = new Map<string, ServiceGroup>()
    for (const service of list) {
      // Relies on each service having a `serveTypeId` that is known in `kinds`; without an entry,
      // reading `group` would throw and the whole list would fail.
      const name = world.services.kinds.get(service.serveTypeId)!.group
      const group = groups.get(name) ?? { name, services: [] }
      group.services!.push(world.services.view(service, call.text('region')))
      groups.set(name, group)
    }
    return { ...page, list: [...groups.values()] }
  },
  'GET /mall/service/list': call => {
    const { world } = call
    const [keywords, workmanId] = [call.text('keywords'), call.number('workmanId')]
    // Noted for the first page alone, so that leafing through the results does not count as
    // searching again.
    if (call.number('pageNum') === 1) world.searches.note(call.member?.id, 'service', keywords)
    // For one workman the city plays no part and shelved services are included. Otherwise the list
    // is limited to the city, and shelved services appear only when there are keywords.
    const rows = workmanId
      ? world.services
          .all()
          .filter(service => world.services.isOffered(service) && service.workman.workmanId === workmanId)
      : offered(call, call.text('region'), keywords)
    // This local name hides the imported `found` helper for the rest of the handler. Keywords may
    // match either the service or the workman.
    const found = rows.filter(
      service =>
        world.services.isOf(service, call.text('serveTypeName')) &&
        matches(keywords, service.serviceName, service.workman.name),
    )
    // `selectType` wins over `sortType`, and a name that `sorts` does not have is passed over.
    // With neither known, the order is AUTO.
    const sort = sorts[call.text('selectType')] ?? sorts[call.text('sortType')] ?? sorts.AUTO
    const region = call.text('region')
    return call.pageOf(
      found.sort((one, other) => sort(one, other, region)),
      service => world.services.view(service, region),
    )
  },
  'GET /mall/service/top': call =>
    popular(call, call.text('serveTypeName'))
      .slice(0, 10)
      .map((service, place) => ({
        ...call.world.services.view(service, call.text('region')),
        ...(place % 2 === 0 && { buyOrder: service.sales }),
      })),
  'GET /mall/service/search/history': ({ world, member }) => (member ? world.searches.of(member.id, 'service') : []),
  'GET /mall/service/search/history/top': ({ world }) => world.searches.top('service'),

  'GET /mall/service/pub/detail/:id': call => {
    const { services, visits } = call.world
    const service = services.byId(call.id())
    const isKept = call.keeps(service.workman)
    // The keeper can open his service while it is not public. The refusal stands before the count
    // below, so a visit that is turned away is not counted, nor is one by the keeper himself.
    if (!services.isPublic(service) && !isKept) throw new Refused('这项服务已下架')
    if (!isKept) visits.count(service.memberId)
    return { ...services.view(service, call.text('region'), isKept), skus: skusOf(call, service) }
  },
  'GET /mall/service/:id/skus': call => {
    // When no ids are given, the first half of the filter lets every SKU through and the keywords
    // alone decide.
    const ids = idList(call.text('skuIds'))
    const skus = skusOf(call, call.world.services.byId(call.id())).filter(
      sku => (!ids.length || ids.includes(sku.skuId)) && matches(call.text('keywords'), sku.skuData),
    )
    // Two shapes of answer: a page if `pageNum` is given and not 0, otherwise the bare array.
    // Callers depend on which one they asked for.
    return call.number('pageNum') ? call.page(skus) : skus
  },
  'GET /mall/service/detail/attention': call => {
    const { services, serviceOrders } = call.world
    const [serviceId, orderId] = [call.number('serviceId'), call.number('orderId')]
    const order = orderId ? serviceOrders.byId(orderId) : undefined
    // Has to come first: an order with a meal gets the local notices even if a service is named as
    // well. After that a named service wins over the order, and with neither the notices for
    // visits at the customer's place apply.
    if (order?.meal) return localNotices
    return notices[(serviceId ? services.byId(serviceId) : order)?.servicePlace ?? ServicePlace.atCustomer]
  },
  'GET /mall/service/booking/check': call => {
    const { services, serviceOrders } = call.world
    const service = services.byId(call.number('serviceId') ?? 0)
    return serviceOrders.isFree(service, [call.number('skuId') ?? 0], call.text('bookingTime'))
  },
  'GET /mall/service/shop/issaleable': call => saleState(call, call.number('adminId')),
  'GET /mall/service/submit/template': call => {
    const { world, me } = call
    // Answers given for the service come first and those for the related order after them. An id
    // left out adds nothing, and the member's own id limits both lookups.
    return [call.text('serviceId'), call.text('relOrderId')].flatMap(id => (id ? world.forms.answers(id, me.id) : []))
  },
  'POST /mall/service/generate/order': once(({ world: { serviceOrders }, me, body }) => ({
    billOrderId: (body.lines ? serviceOrders.submitLocal(me, body) : serviceOrders.submit(me, body)).bill?.billOrderId,
  })),

  'GET /mall/activeform/template/:ids': call => {
    const { world, path, member } = call
    const id = call.text('serviceId')
    return world.forms.forMember(path.ids, id, world.localPosts.writer(id, member)?.id)
  },
  'POST /mall/activeform/submit': call => {
    const { world, me, body } = call
    // Leaves early with the id of the post, so neither the role check nor the form store below is
    // reached. The other branches answer 1.
    if (body.serviceType === 'LOCAL') return world.localPosts.publish(me, body).id
    // The archive about a user is kept by whoever serves him.
    if (body.serviceType === 'CONTACT_ARCHIVES') call.need(...offeringRoles)
    // What is told about an activity signs up for it, whatever it is sent as.
    if (world.activities.records.some(({ id }) => id === Number(body.serviceId))) world.activities.signUp(me, body)
    else world.forms.submit(me.id, body)
    return 1
  },

  'GET /mall/service/pub/list': call => {
    const { world, me } = call
    const role = call.text('role')
    // Who has two roles manages in each what he offers in it.
    const isOwn = ({ workman }: Service) => workman.member === me && (!isServing(role) || workman.role === role)
    const ticked = tied(call, 'service')
    // Left out, it filters nothing. Otherwise it is compared with `Number(isPublic)`, so 1 keeps
    // the public services and 0 the rest.
    const status = call.number('status')
    // Naming a serving role narrows the list to the user's own services in that role. Without one,
    // it holds his own from all roles and also those whose workman he oversees. Keywords are
    // matched against the name as written, not the one shown to customers.
    const rows = inState(call, world.services.all())
      .filter(
        service =>
          (isOwn(service) || (!isServing(role) && call.oversees(service.workman))) &&
          (status === undefined || Number(world.services.isPublic(service)) === status) &&
          (call.number('checkFlag') !== 1 || ticked.has(service.serviceId)) &&
          matches(call.text('keywords'), asWritten(service).serviceName),
      )
      .sort((one, other) => sorts.NEW(one, other, ''))
    return call.pageOf(rows, service => ({
      ...world.services.view(service, '', true),
      checked: ticked.has(service.serviceId),
    }))
  },
  'POST /mall/service/publish': call => call.world.services.save(call.need(...offeringRoles), call.body).serviceId,
  'PUT /mall/service/del/:id': call => {
    call.world.services.remove(call.me, call.id())
    return 1
  },
  'PUT /mall/service/puton/:id': call => {
    call.world.services.putOnSale(call.me, call.id(), true)
    return 1
  },
  'PUT /mall/service/putoff/:id': call => {
    call.world.services.putOnSale(call.me, call.id(), false)
    return 1
  },
  'POST /mall/service/publish/sku': ({ world, me, body }) => {
    world.services.saveSku(me, body)
    return 1
  },
  'POST /mall/service/del/sku': ({ world, me, body }) => {
    world.services.removeSku(me, Number(body.serviceId), Number(body.skuId))
    return 1
  },

  'GET /mall/dict': () => units,
  'GET /mall/dict/labels': call => found(reviewTags[call.text('query')], '标签'),
  'GET /mall/artisan/comment/tag': () => reviewTags.artisanOrderComment,
  'GET /mall/user/serve/types': call => call.world.types[call.text('dictCode') as ServeTypeDict | ''] ?? [],
  'GET /mall/user/my/serve/types': ({ world, me }) => {
    // Administrators also write what others offer.
    if (isAdministrator(me)) return world.types['']
    const kinds = offeredKinds(world, me)
    // Each group is copied with a shorter `childs`, because `world.types` is shared and must not
    // shrink for everybody else. If a group holds kinds 3 and 4 and the member offers only 4, he
    // gets the group with just 4. Groups left empty are dropped.
    return world.types['']
      .map(group => ({ ...group, childs: group.childs!.filter(kind => kinds.includes(kind.id)) }))
      .filter(group => group.childs.length)
  },
}
