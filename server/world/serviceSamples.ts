/** The sample services: of each kind in the catalogue, by whoever offers it. */
import { VerifyStatus } from '../../src/types/options'
import { ServicePlace } from '../../src/types/services'
import { day, hour } from '../clock'
import { seeded } from '../random'
import { byKey } from '../sums'
import { entryForm, everyFieldForm } from './formSamples'
import { houses, openLocalShops } from './localShopSamples'
import type { World } from './parts'
import { pictureOf } from './pictureSamples'
import { positionOf } from './places'
import type { Service } from './services'
import { catalogue } from './serviceTableSamples'
import { districts } from './workmanSamples'

const selling = ['新客特惠', '本地老店', '当天可约', '好评推荐']
type Level = [name: string, details: string, factor: number]
const levels: Level[] = [
  ['标准款', '基础服务，含常用耗材', 1],
  ['升级款', '含标准款，时长加半，附赠一次复查', 1.6],
  ['尊享款', '资深师傅服务，含升级款全部内容', 2.4],
  ['家庭款', '一次约满全家，含尊享款全部内容', 3.6],
]
const levelsInShop: Level[] = [
  ['标准款', '到店使用，价格全含', 1],
  ['升级款', '含标准款，内容加半', 1.6],
  ['尊享款', '含升级款全部内容，优先接待', 2.4],
  ['家庭款', '全家同享，含尊享款全部内容', 3.6],
]
/** What a shop brings comes in packs. */
const packs: Level[] = [
  ['单份装', '当天备货，现点现配', 1],
  ['双份装', '两份一起送，更划算', 1.6],
  ['家庭装', '三份起送，够一家人用', 2.4],
  ['整箱装', '原箱未拆，可送货上楼', 3.6],
]
/** What only somebody who comes to the customer can promise. */
const onVisits = /上门|工具/
/** The first one is no praise. */
const impressions = [
  '人有点多，等了一会儿才轮到。',
  '和图片上一样，环境很干净。',
  '提前约好的，到了就有人接待。',
  '讲得很清楚，没有额外收费。',
  '第二次来了，还是一样满意。',
  '性价比高，会推荐给朋友。',
]
const everyDay = Array.from({ length: 31 }, (_, day) => day + 1).join(',')
/** In the order of the districts. */
const streets = ['八一路228号', '书院路15号', '麓山南路18号', '开福寺路7号', '湘府东路99号', '雷锋大道6号']

export function fillServices(world: World) {
  const { ids, people, types, workmen, services } = world
  const { promises } = world.qualifications
  const chance = seeded(11)
  const samplePromises = promises.records
    .filter(({ type, verifyStatus }) => type === 'SERVICE_SERVE_PROMISE' && verifyStatus === VerifyStatus.VERIFY_PASSED)
    .slice(0, 4)

  for (const [group, offered] of Object.entries(catalogue))
    for (const { name, price, places, items, house, front } of offered) {
      const kind = types['']
        .find(type => type.serveTypeName === group)!
        .childs!.find(type => type.serveTypeName === name)!
      const holders = workmen.all().filter(record => record.kinds.includes(kind.id))
      if (!holders.length) holders.push(chance.pick(workmen.all()))
      const localShops = front ? openLocalShops(world, kind, { house, front }) : []
      const count = Math.max(24, items.length * 3)
      for (let index = 0; index < count; index++) {
        const round = Math.floor(index / items.length)
        const place = places[(index + round) % places.length]
        const inShop = place === ServicePlace.inShop
        // The same thing is offered in several districts.
        const district = ((index % items.length) + 5 * round) % districts.length
        const [latitude, longitude] = positionOf(districts[district]).split(',').map(Number)
        const item = items[index % items.length]
        // Who is on leave has one of the last: what stands first can be booked.
        const isOnLeave = holders[index % holders.length].closedFor && index < count - holders.length
        const shop = localShops.at(district)
        const workman = shop
          ? workmen.of(people.byId(shop.memberId), 'merchant')
          : holders[(index + Number(!!isOnLeave)) % holders.length]
        const keeper = house && `${houses[((index % items.length) + round) % houses.length]}${house}`
        const isBooking = !shop && index % 4 !== 3
        const course = inShop
          ? '到店有人接待，先问清需求和价格再开始'
          : '先沟通需求再开始服务，过程拍照留存，不满意可免费返工一次'
        const pic = pictureOf(item, name)
        const shown = [...new Set([pic, kind.icon])].join()
        const serviceId = ids.next()
        const isTending = !inShop && !shop && index % 11 === 5
        const verifyStatus = [2, 0][index - count + 2] ?? VerifyStatus.VERIFY_PASSED
        const from = price + (index % items.length) * Math.ceil(price / 8)
        services.add({
          serviceId,
          // A shop goes by its own name; of others one first reads what they offer.
          serviceName: shop
            ? `${shop.name}・${item}`
            : keeper
              ? `${item}・${keeper}`
              : `${item}（${selling[round % 4]}）`,
          description: shop
            ? `${item}由${shop.name}当天备货，下单后约40分钟送达。`
            : `${item}由${workman.member.nickname}团队提供，${course}。`,
          detailHtml: shown,
          serveTypeId: kind.id,
          serviceIds: samplePromises
            .filter(({ name }) => !(inShop || shop) || !onVisits.test(name))
            .slice(0, 1 + (index % 3))
            .map(promise => promise.id)
            .join(),
          servicePlace: place,
          isBooking,
          booking: isBooking
            ? {
                configDates: index % 4 === 2 ? '5,10,15,20,25,30' : everyDay,
                configTimes: index % 4 === 1 ? '' : '09:00,10:30,14:00,16:30,19:00',
              }
            : undefined,
          isTending,
          isEnroll: name === '学习培训' && index % 4 === 3,
          isCombination: 0,
          templateId:
            item === '定制家居' ? everyFieldForm : !inShop && !shop && index % 3 === 0 ? kind.templateId! : '',
          albumPics: shown,
          skus: (shop ? packs : inShop ? levelsInShop : levels)
            .slice(0, index % 13 === 12 ? 0 : index % 9 === 8 ? 4 : 1 + (index % 3))
            .map(([level, details, factor]) => ({
              skuId: ids.next(),
              serviceId,
              // What tells them apart comes first: narrow cards cut the rest.
              skuData: `${level}・${item}`,
              spuData: details,
              pic,
              price: Math.round(from * factor) - (index % 2 ? 0.1 : 0),
              ...(shop ? { unit: 'piece', unitCh: '件' } : { unit: 'time', unitCh: '次' }),
              limitNum: index % 5 === 0 ? 3 : 0,
              orderCounts: chance.between(0, 400),
            })),
          verifyStatus,
          rejectDescribe: verifyStatus === VerifyStatus.VERIFY_FAILED ? '展示图与服务内容不符，请更换后重新提交' : '',
          publishStatus: index !== count - 3,
          workman,
          place: shop ?? {
            address: `湖南省长沙市${streets[district]}`,
            lal: [latitude, longitude].map(degree => (degree + chance.between(-20, 20) / 1000).toFixed(3)).join(),
            region: districts[district],
          },
          // The first of every three sells best, so that each district has its own best: of beauty a hairdresser.
          sales: chance.between(5, 300) + (index % items.length < 6 ? 300 * (3 - ((index % items.length) % 3)) : 0),
          createTime: new Date(Date.now() - chance.between(1, 300) * day),
        })
      }
    }

  // The first one is what an order can be at most: several SKUs, a day and a time, two forms.
  const [first, , , , plain] = services.all()
  Object.assign(first, {
    serviceName: '全屋保洁自选',
    isCombination: 1,
    templateId: `${services.kinds.get(first.serveTypeId)!.templateId},${entryForm}`,
    skus: ['厨房保洁', '卫生间保洁', '玻璃清洗', '洗衣取送'].map((skuData, index) => ({
      ...first.skus[0],
      skuId: ids.next(),
      skuData,
      pic: pictureOf(skuData),
      spuData: '含耗材，约一小时',
      price: 59.9 + index * 20,
    })),
  })
  // The pages of wedding photographers sell an extra discount, which they know by this id.
  for (const { skus, serveTypeId } of services.all())
    if (skus.length && services.kinds.get(serveTypeId)!.serveTypeName === '结婚摄影')
      skus.push({
        ...skus[0],
        skuId: 114,
        skuData: '1元抢额外折扣',
        spuData: '到店签约时再减200元，每单限用一份',
        price: 1,
        limitNum: 1,
      })
  // A workman has begun to write this one.
  plain.skus = []

  // One workman has just heard of one of his, waits for another, and has yet to say what a third one costs.
  const hisOwn = services.all().filter(({ workman }) => workman.member.phone === '13800000004')
  const changes: Partial<Service>[] = [
    { verifyStatus: VerifyStatus.VERIFY_PENDING },
    { verifyStatus: VerifyStatus.VERIFY_FAILED, rejectDescribe: '展示图模糊，看不清服务内容，请更换后重新提交' },
    { skus: [] },
  ]
  changes.forEach((change, index) =>
    Object.assign(hisOwn.at(-1 - index)!, change, { createTime: new Date(Date.now() - (index + 1) * hour) }),
  )

  // Most local offers have been judged by somebody, unless their workman has only begun.
  const authors = [...workmen.reviews]
  const beginners = workmen.all().filter(({ workmanId }) => workmen.reviewsOf(workmanId).length < 4)
  const localKinds = new Set(
    Object.values(catalogue).flatMap(kinds => kinds.filter(({ house }) => house).map(({ name }) => name)),
  )
  const local = services
    .all()
    .filter(services.isPublic)
    .filter(({ serveTypeId }) => localKinds.has(services.kinds.get(serveTypeId)!.serveTypeName))
  const known = local.filter(({ workman }) => !beginners.includes(workman))
  // Of some kinds only beginners offer anything.
  const judged = new Set(known.map(({ serveTypeId }) => serveTypeId))
  const alone = local.filter(({ serveTypeId }) => !judged.has(serveTypeId))
  for (const service of [...known, ...alone]) {
    for (let count = chance.between(0, 6); count > 0; count--) {
      const place = chance.between(0, impressions.length - 1)
      workmen.reviews.push({
        ...chance.pick(authors),
        id: ids.next(),
        workmanId: service.workman.workmanId,
        serviceId: service.serviceId,
        score: place === 0 ? 3 : chance.between(4, 5),
        content: impressions[place],
        tag: '',
        replyContent: '',
      })
    }
  }

  // What customers praise in a workman is one of the services that sell best with him.
  const bySales = services
    .all()
    .filter(services.isPublic)
    .sort((one, other) => other.sales - one.sales)
  const [offered, praised] = [
    byKey(bySales, ({ workman }) => workman),
    byKey(workmen.reviews, ({ workmanId }) => workmanId),
  ]
  for (const workman of workmen.all()) {
    const best = (offered.get(workman) ?? []).slice(0, 3)
    const open = (praised.get(workman.workmanId) ?? []).filter(({ serviceId }) => !serviceId)
    open.forEach((review, index) => {
      const service = best[index % best.length]
      review.serviceId = service?.serviceId
      if (service?.servicePlace === ServicePlace.inShop) review.tag = review.tag.replace('准时上门', '会再约')
    })
  }
}
