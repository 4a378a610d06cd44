/** The service products of the workmen, with their SKUs. */
import { ServicePlace, type ServiceProduct, type ServiceProductForm, type ServiceSku } from '../../src/types/services'
import type { ServicePromise, ServiceSkuForm } from '../../src/types/services'
import { VerifyStatus } from '../../src/types/options'
import type { UploadItem } from '../../src/types/uploads'
import { cents } from '../format'
import { Refused, found, without } from '../refused'
import { seeded } from '../random'
import type { Ids } from '../ids'
import { entryForm, everyFieldForm } from './forms'
import type { Member } from './people'
import { pictureNamed } from './pictures'
import type { Qualifications } from './qualifications'
import { isAdministrator } from './roles'
import { catalogue, type ServeTypes } from './serviceTable'
import type { WorkmanRecord, Workmen } from './workmen'

/** What is stored; the rest of a `ServiceProduct` is worked out when somebody looks. */
interface StoredService extends Pick<
  ServiceProduct,
  | 'serviceId'
  | 'serviceName'
  | 'address'
  | 'lal'
  | 'description'
  | 'detailHtml'
  | 'serveTypeId'
  | 'servicePlace'
  | 'isBooking'
  | 'booking'
  | 'isTending'
  | 'isEnroll'
  | 'isCombination'
  | 'templateId'
  | 'albumPics'
  | 'skus'
  | 'verifyStatus'
  | 'rejectDescribe'
  | 'publishStatus'
> {
  workman: WorkmanRecord
  region: string
  km: number
  sales: number
  createTime: number
}

const selling = ['新客特惠', '本地老店', '当天可约', '好评推荐']
const levels: [name: string, details: string, factor: number][] = [
  ['标准款', '基础服务，含常用耗材', 1],
  ['升级款', '含标准款，时长加半，附赠一次复查', 1.6],
  ['尊享款', '资深师傅服务，含升级款全部内容', 2.4],
]
const everyDay = Array.from({ length: 31 }, (_, day) => day + 1).join(',')
const streets = ['八一路228号', '麓山南路18号', '芙蓉中路二段66号', '湘府东路99号', '书院路15号', '开福寺路7号']

const promisesKey = (serviceId: number) => `SERVICE:${serviceId}`

/** The rows with which a picture field starts when a stored record is edited. */
export const uploadRows = (pictures: string) =>
  JSON.stringify(
    pictures
      .split(',')
      .filter(Boolean)
      .map((url, index): UploadItem => {
        const name = url.slice(url.lastIndexOf('/') + 1)
        const response = { code: 200, data: url }
        return { id: `${index}`, name, url, type: 'image', progress: 100, status: 'success', response }
      }),
  )

export function createServices(
  ids: Ids,
  types: ServeTypes,
  workmen: Workmen,
  { promises, promisesOf }: Qualifications,
) {
  const chance = seeded(11)
  const services = new Map<number, StoredService>()
  /** Group, kind and id of each type. */
  const kinds = new Map(
    Object.values(types).flatMap(tree =>
      tree.flatMap(group => group.childs!.map(kind => [kind.id, { group: group.serveTypeName, ...kind }] as const)),
    ),
  )
  const samplePromises = promises.records
    .filter(({ type, verifyStatus }) => type === 'SERVICE_SERVE_PROMISE' && verifyStatus === VerifyStatus.VERIFY_PASSED)
    .slice(0, 4)

  for (const [group, offered] of Object.entries(catalogue))
    for (const { name, pictures, price, inShop, items } of offered) {
      const kind = types['']
        .find(type => type.serveTypeName === group)!
        .childs!.find(type => type.serveTypeName === name)!
      const holders = workmen.all().filter(record => record.kinds.includes(kind.id))
      if (!holders.length) holders.push(chance.pick(workmen.all()))
      const shown = pictures.split(' ').map(pictureNamed)
      for (let index = 0; index < 24; index++) {
        const item = items[index % items.length]
        const workman = holders[index % holders.length]
        const serviceId = ids.next()
        const isTending = !inShop && index % 11 === 5
        const verifyStatus = [2, 0][index - 22] ?? VerifyStatus.VERIFY_PASSED
        const from = price + (index % items.length) * Math.ceil(price / 8)
        promisesOf.set(
          promisesKey(serviceId),
          samplePromises.slice(0, 1 + (index % 3)).map(promise => promise.id),
        )
        services.set(serviceId, {
          serviceId,
          serviceName: `${item}（${selling[Math.floor(index / items.length) % 4]}）`,
          address: `湖南省长沙市${streets[index % streets.length]}`,
          lal: `${(28.12 + chance.between(0, 120) / 1000).toFixed(3)},${(112.9 + chance.between(0, 140) / 1000).toFixed(3)}`,
          description: `${item}由${workman.member.nickname}团队提供，先沟通需求再开始服务，过程拍照留存，不满意可免费返工一次。`,
          detailHtml: shown.join(','),
          serveTypeId: kind.id,
          servicePlace: inShop ? ServicePlace.inShop : ServicePlace.atCustomer,
          isBooking: index % 4 !== 3,
          booking:
            index % 4 === 3
              ? undefined
              : {
                  configDates: index % 4 === 2 ? '5,10,15,20,25,30' : everyDay,
                  configTimes: index % 4 === 1 ? '' : '09:00,10:30,14:00,16:30,19:00',
                },
          isTending,
          isEnroll: name === '学习培训' && index % 4 === 3,
          isCombination: name === '蔬菜水果' || name === '超市便利' ? 1 : 0,
          templateId: item === '定制家居' ? everyFieldForm : !inShop && index % 3 === 0 ? kind.templateId! : '',
          albumPics: [
            shown[index % shown.length],
            ...shown.filter((_, other) => other !== index % shown.length),
          ].join(),
          skus: levels.slice(0, 1 + (index % 3)).map(([level, details, factor], place) => ({
            skuId: ids.next(),
            serviceId,
            skuData: `${item} ${level}`,
            spuData: details,
            pic: shown[(index + place) % shown.length],
            price: Math.round(from * factor) - (index % 2 ? 0.1 : 0),
            unit: 'time',
            unitCh: '次',
            limitNum: index % 5 === 0 ? 3 : 0,
            orderCounts: chance.between(0, 400),
          })),
          verifyStatus,
          rejectDescribe: verifyStatus === VerifyStatus.VERIFY_FAILED ? '展示图与服务内容不符，请更换后重新提交' : '',
          publishStatus: verifyStatus === VerifyStatus.VERIFY_PASSED && index !== 21,
          workman,
          region: workman.region,
          km: chance.between(3, 180) / 10,
          sales: chance.between(5, 900),
          createTime: Date.now() - chance.between(1, 300) * 864e5,
        })
      }
    }

  // The first one is what an order can be at most: several SKUs, a day and a time, two forms.
  const [first, , , , plain] = services.values()
  Object.assign(first, {
    serviceName: '全屋保洁自选',
    isCombination: 1,
    templateId: `${kinds.get(first.serveTypeId)!.templateId},${entryForm}`,
    skus: Object.entries({
      厨房保洁: 'services/house-cleaning',
      卫生间保洁: 'services/toilet-repair',
      玻璃清洗: 'services/window-cleaning',
      衣物熨烫: 'services/laundry',
    }).map(([skuData, picture], index) => ({
      ...first.skus[0],
      skuId: ids.next(),
      skuData,
      pic: pictureNamed(picture),
      spuData: '含耗材，约一小时',
      price: 59.9 + index * 20,
    })),
  })
  // A workman has begun to write this one.
  plain.skus = []

  const byId = (id: number) => found(services.get(Number(id)), '服务')
  const isPublic = (service: StoredService) =>
    service.publishStatus && service.verifyStatus === VerifyStatus.VERIFY_PASSED

  // What customers praise in a workman is one of the services that sell best with him.
  const bySales = [...services.values()].filter(isPublic).sort((one, other) => other.sales - one.sales)
  for (const workman of workmen.all()) {
    const best = bySales.filter(service => service.workman === workman).slice(0, 3)
    workmen.reviewsOf(workman.workmanId).forEach((review, index) => {
      review.serviceId = best[index % best.length]?.serviceId
    })
  }

  function own(member: Member, id: number) {
    const service = byId(id)
    if (service.workman.member.id !== member.id && !isAdministrator(member)) throw new Refused('没有权限')
    return service
  }
  /** Whatever its owner changes waits for an audit; an administrator's change needs none. */
  function audit(member: Member, service: StoredService) {
    service.verifyStatus = isAdministrator(member) ? VerifyStatus.VERIFY_PASSED : VerifyStatus.VERIFY_PENDING
    service.rejectDescribe = ''
  }

  function view(service: StoredService): ServiceProduct {
    const { workman, region: _, km, sales: __, createTime: ___, ...fields } = service
    const { member, workmanId } = workman
    const reviews = workmen.reviewsOf(workmanId, service.serviceId)
    const promiseIds = promisesOf.get(promisesKey(service.serviceId)) ?? []
    const promised = promises.records.filter(promise => promiseIds.includes(promise.id))
    return {
      ...fields,
      id: service.serviceId,
      serveTypeCh: kinds.get(service.serveTypeId)?.serveTypeName ?? '',
      serviceIds: promiseIds.join(','),
      serviceIdsCh: JSON.stringify(
        promised.map((promise): ServicePromise => ({ name: promise.name, desc: promise.describe })),
      ),
      pic: service.albumPics.split(',')[0],
      albumPicsUpload: uploadRows(service.albumPics),
      detailHtmlUpload: uploadRows(service.detailHtml),
      workmanId,
      memberId: member.id,
      sellerId: member.roleIds.sellerId,
      isSeller: member.roles.includes('seller'),
      icon: member.icon,
      nickname: member.nickname,
      phone: member.phone,
      score: reviews.length ? workmen.average(reviews) : workmen.score(workmanId),
      commentCounts: reviews.length,
      range: `${km}km`,
    }
  }

  return {
    all: () => [...services.values()],
    byId,
    own,
    view,
    kinds,
    isPublic,
    /** Whether a service is of a type or group, or about the thing of that name. */
    isOf({ serveTypeId, serviceName }: StoredService, name: string) {
      const kind = kinds.get(serveTypeId)
      return !name || kind?.serveTypeName === name || kind?.group === name || serviceName.includes(name)
    },
    save(member: Member, form: ServiceProductForm) {
      if (!form.serviceName || !form.albumPics || !kinds.has(Number(form.serveTypeId)))
        throw new Refused('请填写完整的服务信息')
      const old = Number(form.serviceId) ? own(member, Number(form.serviceId)) : undefined
      const workman = old?.workman ?? workmen.of(member)
      const service: StoredService = {
        ...(old ?? {
          serviceId: ids.next(),
          skus: [],
          isEnroll: false,
          rejectDescribe: '',
          publishStatus: true,
          workman,
          region: workman.region,
          km: 1,
          sales: 0,
          createTime: Date.now(),
        }),
        serviceName: String(form.serviceName).slice(0, 20),
        address: String(form.address ?? ''),
        lal: String(form.lal ?? ''),
        description: String(form.description ?? ''),
        detailHtml: String(form.detailHtml ?? ''),
        serveTypeId: Number(form.serveTypeId),
        servicePlace: Number(form.servicePlace) === ServicePlace.inShop ? ServicePlace.inShop : ServicePlace.atCustomer,
        isBooking: String(form.isBooking) === '1' || String(form.isBooking) === 'true',
        booking: form.booking,
        isTending: String(form.isTending) === '1' || String(form.isTending) === 'true',
        isCombination: Number(form.isCombination) ? 1 : 0,
        templateId: String(form.templateId ?? ''),
        albumPics: String(form.albumPics),
        verifyStatus: VerifyStatus.VERIFY_PENDING,
      }
      audit(member, service)
      services.set(service.serviceId, service)
      promisesOf.set(
        promisesKey(service.serviceId),
        String(form.serviceIds ?? '')
          .split(',')
          .filter(Boolean)
          .map(Number),
      )
      return service
    },
    remove: (member: Member, id: number) => void services.delete(own(member, id).serviceId),
    saveSku(member: Member, form: ServiceSkuForm) {
      const service = own(member, Number(form.serviceId))
      const price = cents(form.price) / 100
      if (!form.skuData || !(price >= 0)) throw new Refused('请填写完整的SKU信息')
      const old = service.skus.find(sku => sku.skuId === Number(form.skuId))
      const sku: ServiceSku = {
        skuId: old?.skuId ?? ids.next(),
        serviceId: service.serviceId,
        skuData: String(form.skuData).slice(0, 20),
        spuData: String(form.spuData ?? '').slice(0, 100),
        pic: String(form.pic ?? ''),
        price,
        unit: String(form.unit ?? ''),
        unitCh: String(form.unitCh ?? ''),
        limitNum: Math.max(0, Math.round(Number(form.limitNum) || 0)),
        orderCounts: old?.orderCounts ?? 0,
      }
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
export type Service = StoredService
