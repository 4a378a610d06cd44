/** The service products of the workmen, with their SKUs. */
import { ServicePlace, type ServiceProduct, type ServiceProductForm, type ServiceSku } from '../../src/types/services'
import type { ServicePromise, ServiceSkuForm } from '../../src/types/services'
import { VerifyStatus } from '../../src/types/options'
import { isServing, isVisiting, keepsShop, type RoleName } from '../../src/types/user'
import { typedAmount } from '../amounts'
import { Refused, without } from '../refused'
import { idList } from '../lists'
import { isPassed, type Audited } from './audits'
import type { World } from './parts'
import type { Member } from './people'
import { distanceFrom } from './places'
import { averageScore } from './reviews'
import { isPromoter } from './roles'
import { asWritten, createShelf, inAudit } from './shelves'
import { roomKinds } from './serveTypes'
import { districtOf, type Place } from './shops'
import { uploadRows } from './uploads'
import { offeringRoles, serves, type WorkmanRecord } from './workmen'

/** All that its form writes, beside the place. */
type WrittenService = Pick<
  ServiceProduct,
  | 'serviceName'
  | 'description'
  | 'detailHtml'
  | 'serveTypeId'
  | 'serviceIds'
  | 'servicePlace'
  | 'isBooking'
  | 'booking'
  | 'isTending'
  | 'isCombination'
  | 'templateId'
  | 'albumPics'
>
/** What is stored; the rest of a `ServiceProduct` is worked out when somebody looks. */
interface ServiceData extends WrittenService, Pick<ServiceProduct, 'serviceId' | 'isEnroll' | 'skus'> {
  /** Its owner has not taken it off; it is on sale once it has passed its audit as well. */
  publishStatus: boolean
  /** Its owner, in the role in which he offers it. */
  workman: WorkmanRecord
  /** Where it is offered: the shop itself, with which it moves, or a place of its own. */
  place: Place
  sales: number
  /** Where it stands on the menu of its owner's shop; there alone it is offered. */
  shelf?: string
}
export type Service = Audited & ServiceData

const readForm = (form: ServiceProductForm): WrittenService & Record<keyof WrittenService, unknown> => ({
  serviceName: String(form.serviceName).slice(0, 20),
  description: String(form.description ?? ''),
  detailHtml: String(form.detailHtml ?? ''),
  serveTypeId: Number(form.serveTypeId),
  serviceIds: idList(form.serviceIds).join(),
  servicePlace: Number(form.servicePlace) === ServicePlace.inShop ? ServicePlace.inShop : ServicePlace.atCustomer,
  isBooking: Number(form.isBooking) === 1,
  booking: form.booking && {
    configDates: String(form.booking.configDates ?? ''),
    configTimes: String(form.booking.configTimes ?? ''),
  },
  isTending: Number(form.isTending) === 1,
  isCombination: Number(form.isCombination) ? 1 : 0,
  templateId: String(form.templateId ?? ''),
  albumPics: String(form.albumPics),
})

/** The group of what shops bring to the door. */
const local = '本地生活'

export function createServices({
  ids,
  types,
  workmen,
  oversight: { mayChange },
  qualifications: { promised },
  desks,
  notices,
  regions,
  shops,
}: World) {
  /** Group, kind and id of each type. */
  const kinds = new Map(
    Object.values(types).flatMap(tree =>
      tree.flatMap(group => group.childs!.map(kind => [kind.id, { group: group.serveTypeName, ...kind }] as const)),
    ),
  )
  const isRoom = ({ serveTypeId }: Service) => roomKinds.includes(kinds.get(serveTypeId)!.serveTypeName)
  const groupNames = new Set(types[''].map(group => group.serveTypeName))
  const typeNames = new Set(types[''].flatMap(group => group.childs!.map(kind => kind.serveTypeName)))
  const shelf = createShelf<ServiceData>(ids, desks, notices, {
    type: 'SERVICE',
    name: '服务',
    notice: 'SERVICE_PUBLISH',
    role: ({ workman }) => workman.role,
    mayChange,
    url: ({ id }) => `/packages/service/workerProductDetail/workerProductDetail?serviceId=${id}`,
    title: ({ serviceName }) => serviceName,
    values: ({ serviceName, description, albumPics }) => [
      { key: '服务名称', value: serviceName },
      { key: '描述', value: description },
      { key: '图片', value: albumPics },
    ],
  })
  const { records: services, find, byId, own } = shelf
  /** A menu takes neither an appointment nor a form, and one size of each thing; what needs more has a page of its own. */
  const isSoldAsItIs = ({ isBooking, isTending, isCombination, templateId }: Service) =>
    !isBooking && !isTending && !isCombination && !templateId
  const isShelved = (service: Service) => !!service.shelf && isSoldAsItIs(service)
  /** What the same person offers as a workman has nothing to do with his shop. */
  const shopIn = ({ member, role }: WorkmanRecord) => (keepsShop(role) ? shops.applied(member.id, role) : undefined)
  const shopOf = ({ workman }: Service) => shopIn(workman)
  /** The shop from whose menu a service is ordered: what is sold as it is and brought, such as a dish. */
  function menuShopOf(service: Service) {
    const isBrought = isSoldAsItIs(service) && service.servicePlace === ServicePlace.atCustomer
    const isLocal = kinds.get(service.serveTypeId)?.group === local
    return isShelved(service) || (isBrought && isLocal) ? shopOf(service) : undefined
  }
  const isOnMenu = (service: Service) =>
    !isVisiting(service.workman.role) && isPassed(inAudit(service)) && isSoldAsItIs(service) && service.skus.length > 0

  /** Whoever keeps a shop sells nothing before that has passed, nor after a verdict has ended it. */
  function maySell(workman: WorkmanRecord) {
    const shop = shopIn(workman)
    return !shop || isPassed(shop)
  }
  /** What keeps a service from customers, whatever its owner wants. */
  function obstacle(service: Service) {
    const { verifyStatus } = inAudit(service)
    if (verifyStatus === VerifyStatus.VERIFY_PENDING) return '服务审核中，通过后自动上架'
    if (verifyStatus !== VerifyStatus.VERIFY_PASSED) return '服务未通过审核，请修改后重新提交'
    if (!maySell(service.workman)) return '店铺审核通过后才能上架'
    return serves(service.workman) ? undefined : '已停止营业'
  }
  const isPublic = (service: Service) => service.publishStatus && !obstacle(service)
  /**
   * Taken off by its owner, or gone with his shop. While a change waits for a verdict, or was refused, who has ordered
   * before gets what he ordered.
   */
  const isWithdrawn = (service: Service) => !service.publishStatus || !isPassed(service) || !maySell(service.workman)

  /** In which of his roles somebody offers a kind of service: as he says, or else where it belongs. */
  function roleFor(member: Member, kind: number, named?: RoleName) {
    const held = offeringRoles.filter(role => isServing(role) && member.roles.includes(role))
    const inShop = held.find(keepsShop)
    if (named && held.includes(named)) return named
    if (inShop && kinds.get(kind)?.group === local) return inShop
    const isDone = (role: RoleName) =>
      (asWritten(shopIn(workmen.of(member, role)))?.categoryIds ?? workmen.of(member, role).kinds).includes(kind)
    return held.find(isDone) ?? held[0]
  }

  /** As it looks from a district, to others or to who keeps it. */
  function view(service: Service, district = '', isKept = false): ServiceProduct {
    const written = isKept ? asWritten(service) : service
    const { workman, sales, createTime: _, shelf: __, place, ...fields } = written
    const { member, workmanId, name, photo, tel } = workman
    const reviews = workmen.reviewsOf(workmanId, service.serviceId)
    const shop = menuShopOf(service)
    return {
      ...fields,
      hasPassed: isPassed(service),
      address: place.address,
      lal: place.lal ?? '',
      serveTypeCh: kinds.get(written.serveTypeId)?.serveTypeName ?? '',
      serviceIdsCh: JSON.stringify(
        promised(idList(written.serviceIds), isKept ? service.memberId : undefined).map((promise): ServicePromise => ({
          name: promise.name,
          desc: promise.describe,
        })),
      ),
      pic: written.albumPics.split(',')[0],
      publishStatus: isPublic(service),
      albumPicsUpload: uploadRows(written.albumPics),
      detailHtmlUpload: uploadRows(written.detailHtml),
      workmanId,
      sellerId: member.roleIds.sellerId,
      isSeller: isPromoter(member),
      icon: photo,
      nickname: name,
      phone: tel,
      score: averageScore(reviews),
      commentCounts: reviews.length,
      orderCounts: sales,
      range: distanceFrom(district, place),
      ...(shop && { shopId: shop.id }),
    }
  }

  return {
    all: () => [...services],
    add: (service: Omit<Service, 'id' | 'memberId'>) =>
      void services.push({ ...service, id: service.serviceId, memberId: service.workman.member.id }),
    find,
    byId,
    own,
    view,
    kinds,
    isRoom,
    isPublic,
    isWithdrawn,
    /** Whether somebody sells at all: he still has the role in which he is known, and his shop where he keeps one. */
    isInBusiness: (workman: WorkmanRecord) => serves(workman) && maySell(workman),
    shopOf,
    isShelved,
    isOnMenu,
    /** A service without an SKU has no price yet, so that nobody could order it. */
    isOffered: (service: Service) => isPublic(service) && service.skus.length > 0,
    /** What a member sells in his shop, shelf by shelf; what he has put on none comes last, under its kind. */
    menuOf(memberId?: number) {
      const menu = new Map<string, Service[]>()
      for (const service of services.toSorted((one, other) => Number(!one.shelf) - Number(!other.shelf))) {
        if (service.memberId !== memberId || !isOnMenu(service)) continue
        const name = service.shelf ?? kinds.get(service.serveTypeId)!.serveTypeName
        menu.set(name, [...(menu.get(name) ?? []), service])
      }
      return [...menu].map(([name, offered]) => ({ name, offered }))
    },
    /** Whether a service is found under a name: that of its type or its group, or else a word of its own name. */
    isOf({ serveTypeId, serviceName }: Service, name: string) {
      const wanted = name.trim()
      const kind = kinds.get(serveTypeId)
      if (typeNames.has(wanted)) return kind?.serveTypeName === wanted
      if (groupNames.has(wanted)) return kind?.group === wanted
      return serviceName.includes(wanted)
    },
    save(member: Member, form: ServiceProductForm) {
      if (!form.serviceName || !form.albumPics || !kinds.has(Number(form.serveTypeId)))
        throw new Refused('请填写完整的服务信息')
      const old = Number(form.serviceId) ? own(member, Number(form.serviceId)) : undefined
      const workman = old?.workman ?? workmen.of(member, roleFor(member, Number(form.serveTypeId), form.role))
      // A merchant who names no other place serves in his shop.
      const shop = shopIn(workman)
      const named = { address: String(form.address ?? ''), lal: String(form.lal ?? '') }
      const isInShop = shop && [shop.address, ''].includes(named.address)
      const former = asWritten(old)?.place ?? { address: '', lal: '', region: workman.region }
      const data = {
        ...(old ?? {
          serviceId: 0,
          skus: [],
          isEnroll: false,
          publishStatus: true,
          workman,
          sales: 0,
        }),
        ...readForm(form),
        place: isInShop ? shop : { ...named, region: districtOf(regions, named, former) },
      }
      const service = shelf.save(member, data, old?.id)
      service.serviceId = service.id
      return service
    },
    /** Counts what was sold. */
    sell(lines: { service: Service; sku: ServiceSku; quantity: number }[]) {
      for (const { service, sku, quantity } of lines) {
        sku.orderCounts = (sku.orderCounts ?? 0) + quantity
        service.sales += quantity
      }
    },
    putOnSale(member: Member, id: number, isOn: boolean) {
      const service = own(member, id)
      const reason = isOn && obstacle(service)
      if (reason) throw new Refused(reason)
      service.publishStatus = isOn
    },
    remove(member: Member, id: number) {
      const service = own(member, id)
      // Orders that nobody has paid yet still hold it.
      service.publishStatus = false
      services.splice(services.indexOf(service), 1)
    },
    saveSku(member: Member, form: ServiceSkuForm) {
      const service = own(member, Number(form.serviceId))
      if (!form.skuData) throw new Refused('请填写完整的SKU信息')
      const old = service.skus.find(sku => sku.skuId === Number(form.skuId))
      if (Number(form.skuId) && !old) throw new Refused('服务规格不存在')
      const sku: ServiceSku = {
        skuId: old?.skuId ?? ids.next(),
        serviceId: service.serviceId,
        skuData: String(form.skuData).slice(0, 20),
        spuData: String(form.spuData ?? '').slice(0, 100),
        pic: String(form.pic ?? ''),
        price: typedAmount(form.price, '价格') / 100,
        unit: String(form.unit ?? ''),
        unitCh: String(form.unitCh ?? ''),
        limitNum: Math.min(10000, Math.max(0, Math.round(Number(form.limitNum) || 0))),
        orderCounts: old?.orderCounts ?? 0,
      }
      if (service.skus.some(other => other !== old && other.skuData === sku.skuData))
        throw new Refused('已有相同的服务规格')
      if (old) Object.assign(old, sku)
      else service.skus.push(sku)
    },
    removeSku(member: Member, serviceId: number, skuId: number) {
      const service = own(member, serviceId)
      service.skus = without(service.skus, sku => sku.skuId === skuId, '服务规格')
    },
  }
}
export type Services = ReturnType<typeof createServices>
