/** The local shops of the sample world. That of the sample merchant has a long menu, and guests who say what they think. */
import { VerifyStatus } from '../../src/types/options'
import { ServicePlace, type ServeType } from '../../src/types/services'
import { at, day, hour } from '../clock'
import { cents, timeText } from '../format'
import { seeded } from '../random'
import { packing } from './localOrders'
import type { World } from './parts'
import { neighbours } from './peopleSamples'
import { pictureNamed, pictureOf } from './pictureSamples'
import { positionOf } from './places'
import type { Offered } from './serviceTableSamples'
import { newShop, type Shop } from './shops'
import type { Review } from './workmen'

/** The shop that opens where none is named. */
const shopId = 562

/** Its shelves; a dish with what it sells in a month, and its sizes with their price and the most that one may order. */
const menu = `
热销
  小炒黄牛肉 512 微辣小份 32/微辣大份 48/特辣大份 48
  炭烤蒜香排骨 326 标准份 39.9x3
  手工鸡蛋米粉 890 加粉不加价 16
  酸汤水饺 274 十二只 22
  冰镇杨梅汤 431 一杯 12/一扎 36
推荐
  双拼饭 655 小份 22/大份 28
  剁椒蒸鱼块 188 小份 38/大份 58x2
  蒜蓉粉丝虾 146 八只 46
  番茄蛋花汤 397 一碗 9
招牌
  砂锅辣椒炒肉 602 微辣 36/中辣 36/特辣 36
  小馆口味虾 233 两斤 98x2/四斤 188x1
  腊味合蒸 119 标准份 42
湘味小炒
  酸豆角肉末 268 标准份 26
  外婆菜炒蛋 214 标准份 24
  香干炒芹菜 97 标准份 22
  !干锅肥肠 176 小份 45/大份 68
米粉面点
  牛肉米粉 540 细粉 18/扁粉 18/加肉 26
  葱油拌面 187 一碗 13
  鲜肉小馄饨 245 一碗 15
凉菜小吃
  拍黄瓜 301 一份 10
  皮蛋擂辣椒 192 一份 18
  糖油粑粑 420 三个 8/六个 15
煲汤炖品
  玉米排骨汤 165 一盅 22/一锅 58x2
  笋干老鸭汤 88 一锅 78
  银耳莲子羹 134 一盅 12
时令鲜蔬
  手撕包菜 277 标准份 19
  蒜蓉西兰花 143 标准份 21
  红烧茄子 209 标准份 23
  玉米青豆 78 标准份 20
主食
  柴火米饭 980 一碗 2/一桶 10
  扬州炒饭 322 标准份 16
  南瓜饼 118 四个 8
单人套餐
  辣椒炒肉单人餐 366 配米饭和例汤 29.9x5
  鸡腿单人餐 254 配米饭和时蔬 26.9x5
  素食单人餐 65 配杂粮饭 22.9x5
多人套餐
  湘味双人餐 151 三菜一汤 98x3
  四人家宴 57 六菜一汤 238x2
饮品甜点
  手打柠檬茶 389 少糖 13/正常糖 13
  鲜榨橙汁 176 一杯 15/一扎 45
  红糖冰粉 298 一碗 9
酒水
  桂花米酒 112 一壶 28
  精酿啤酒 143 一瓶 15/六瓶 78
`
/** Dishes that are off sale at the moment. */
const soldOut = '!'

/**
 * Each text becomes one review, and its position decides the age, the score and whether there is a
 * reply.
 */
const praise = [
  '辣椒炒肉很下饭，送来还是热的。',
  '分量足，双拼饭两个人吃刚好，老板还送了例汤。',
  '口味地道，少放辣也照着备注做了。',
  '米粉汤头鲜，粉单独装的，没有坨。',
  '包装干净，比预计早到了十分钟。',
  '排骨烤得很香，就是有点咸。',
  '点了四次了，味道一直稳定。',
  '杨梅汤冰冰的，夏天必点。',
  '高峰期等得久了一点，味道没话说。',
  '家里老人也爱吃，蔬菜很新鲜。',
  '价格实惠，公司聚餐都从这里订。',
  '剁椒鱼块入味，鱼很新鲜。',
]

/** By them one is told from others of its kind. */
export const houses = ['云间', '望江', '青禾', '小巷', '听松', '半山', '晴川']
/**
 * Read with the same index as the places, so there must be at least as many streets as places.
 */
const streets = ['八一路230号', '朝阳街17号', '人民西路8号', '麓山南路20号', '韶山中路92号', '芙蓉中路41号']
/** Half of them lie where most of the sample people live. */
const places = ['430102', '430102', '430102', '430104', '430111', '430105']

/** Opens the shops that sell one kind of thing, each with an owner of its own. */
export function openLocalShops(
  { ids, people, regions, qualifications, shops }: World,
  { id: kindId }: Pick<ServeType, 'id'>,
  { house, front }: Pick<Offered, 'house' | 'front'>,
) {
  // The index alone tells the shops of a kind apart: it picks name and street and shifts phone,
  // age and position.
  return places.map((region, index) => {
    const [name, photo] = [`${houses[index]}${house}`, pictureNamed(`shops/${front}`)]
    // Four digits of the kind and three of the index follow the prefix: kind 12 and index 3 give
    // 13600012003. Eleven digits hold as long as the kind id has at most four.
    const phone = `1360${String(kindId).padStart(4, '0')}${String(index).padStart(3, '0')}`
    const address = regions.path(region, '') + streets[index]
    // The first shop opened 60 days ago, the sixth 60 + 5 * 90 = 510 days ago.
    const openTime = new Date(Date.now() - (60 + index * 90) * day)
    const owner = at(openTime, () => people.addMember(phone, name, ['merchant']))
    const face = { nickName: name, icon: photo, tel: phone, address }
    // The owner applies for the role before it is granted, both dated to the day he joined.
    at(owner.createTime, () => {
      qualifications.register(owner, { role: 'merchant', ...face, position: region, region })
      qualifications.grant(owner, 'merchant')
    })
    // The defaults are spread first so that the values after them win. The position is shifted by
    // thousandths of a degree to keep shops of one region apart: index 2 gives 14 % 9 = 5 on the
    // first axis and 18 % 9 = 0 on the second.
    const shop: Shop = {
      ...newShop(),
      id: ids.next(),
      memberId: owner.id,
      verifyStatus: VerifyStatus.VERIFY_PASSED,
      rejectDescribe: '',
      createTime: openTime,
      role: 'merchant',
      organization: 0,
      name,
      photo,
      tel: phone,
      address,
      lal: positionOf(region)
        .split(',')
        .map((degree, axis) => (Number(degree) + ((index * 7 + axis * 4) % 9) / 1000).toFixed(3))
        .join(),
      region,
      companyId: 0,
      brandIds: [],
      categoryIds: [kindId],
      openTime,
    }
    shops.records.push(shop)
    return shop
  })
}

/**
 * The owner, his merchant shop and the kind named 美食 have to exist already. The shop is changed in
 * place, and its new id is set before the dishes refer to it.
 */
export function fillLocalShop({ ids, people, workmen, services, shops }: World) {
  const chance = seeded(562)
  const owner = people.byPhone('13800000007')!
  const workman = workmen.of(owner)
  const shop = shops.applied(owner.id, 'merchant')!
  const dining = [...services.kinds.values()].find(({ serveTypeName }) => serveTypeName === '美食')!
  Object.assign(shop, {
    id: shopId,
    name: '巷口小馆（解放东路店）',
    photo: pictureNamed('shops/alley-diner'),
    views: 28606,
    categoryIds: [dining.id],
  })

  // Carries over from line to line, so a dish belongs to the last heading above it and the menu
  // has to begin with a heading.
  let shelf = ''
  for (const line of menu.trim().split('\n')) {
    // The mark is taken off the name only; publishStatus tests the untouched line. "!干锅肥肠 176 小份
    // 45/大份 68" gives that name without the mark, sales "176" and the pieces "小份", "45/大份" and
    // "68", which are joined again below and split at the slashes.
    const [name, sales, ...sizes] = line.trim().replace(soldOut, '').split(' ')
    // A line of a single word is a heading.
    if (!sales) shelf = name
    else {
      // Drawn beforehand because the sizes refer to it too.
      const serviceId = ids.next()
      const pic = pictureOf(name, '小馆')
      services.add({
        serviceId,
        serviceName: name,
        description: `${name}，选用当天采购的新鲜食材，下单后现做，口味和配料可以写在备注里。`,
        detailHtml: pic,
        serveTypeId: dining.id,
        serviceIds: '',
        servicePlace: ServicePlace.inShop,
        isBooking: false,
        isTending: false,
        isEnroll: false,
        isCombination: 0,
        templateId: '',
        albumPics: pic,
        skus: sizes
          .join(' ')
          .split('/')
          .map(size => {
            // "标准份 39.9x3" falls into name, price and limit 3; without an x the limit is 0. The
            // name of a size must therefore contain neither a space nor an x.
            const [skuData, price, limitNum = 0] = size.split(/[ x]/)
            const sku = { skuId: ids.next(), serviceId, skuData, spuData: '下单后现做', pic, price: Number(price) }
            // The sales are known per dish, so each of its sizes carries the full number.
            return { ...sku, unit: 'piece', unitCh: '件', limitNum: Number(limitNum), orderCounts: Number(sales) }
          }),
        verifyStatus: VerifyStatus.VERIFY_PASSED,
        rejectDescribe: '',
        publishStatus: !line.includes(soldOut),
        workman,
        place: shop,
        sales: Number(sales),
        shelf,
        createTime: new Date(Date.now() - chance.between(30, 300) * day),
      })
    }
  }

  const guests = neighbours(people).slice(0, 51)
  // The newest come first, as whoever writes one finds his.
  const reviews = praise.map((content, index): Review => {
    // The same guest may be drawn for several reviews.
    const { id, icon, nickname } = chance.pick(guests)
    // Reviews 0, 5 and 10 get four points, the others five; 0, 4 and 8 have a reply. Review 2 is
    // 42 to 58 hours old, and as these spans don't overlap, the list is in order of time.
    return {
      id: ids.next(),
      workmanId: workman.workmanId,
      memberId: id,
      userPhoto: icon,
      userName: nickname,
      score: index % 5 ? 5 : 4,
      createTime: timeText(Date.now() - (index * 20 + chance.between(2, 18)) * hour),
      content,
      pic: [],
      tag: chance.pick(['味道很好', '送得快,包装好', '分量足', '']),
      replyContent: index % 4 ? '' : '谢谢惠顾，欢迎再来！',
    }
  })
  // Put in front as one block, which keeps their order.
  workmen.reviews.unshift(...reviews)
}

/** What guests have ordered from the menu: the last meal is still to be brought. */
export function fillLocalOrders({ serviceOrders: orders, people, bills, services }: World) {
  const chance = seeded(74)
  const owner = people.byPhone('13800000007')!
  // The shelf tells the dishes from other services of the same owner.
  const dishes = services.all().filter(service => service.shelf && service.memberId === owner.id)
  // read refuses a dish that is off sale, which would stop the filling.
  const onSale = dishes.filter(services.isPublic)
  const guests = neighbours(people)
  for (let meal = 24; meal > 0; meal--) {
    // Meals 24 to 1 each get a guest of their own, so at least 24 neighbours are needed.
    const guest = guests[meal - 1]
    // The set folds two equal draws into one line, since read refuses the same dish twice.
    const chosen = new Set([chance.pick(onSale), chance.pick(onSale.slice(0, 9))])
    const lines = [...chosen].map(({ serviceId, skus }) => ({ serviceId, skuId: skus[0].skuId, quantity: 1, note: '' }))
    // Has to match what submitLocal works out for a fetched meal without coupons: dishes at 32 and
    // 16 yuan give 3200 + 1600 + 200 = 5000 cents, handed over as 50 yuan.
    const price = [...chosen].reduce((sum, { skus }) => sum + cents(skus[0].price), packing)
    // The meals lie five hours apart, from 115.3 hours ago for the first to 0.3 hours, or 18
    // minutes, for the last.
    at(Date.now() - (meal * 5 - 4.7) * hour, () => {
      const order = orders.submitLocal(guest, { lines, address: '自取', couponIds: [], payAmount: price / 100 })
      bills.pay(order.bill!.billOrderId, guest)
      // The newest order stops here, paid but not yet prepared.
      if (meal === 1) return
      const report = { orderId: order.orderId, remarks: '餐已备好', pic: chosen.values().next().value!.albumPics }
      // The owner checks in and reports the work done before the guest accepts it; the same report
      // serves both of his steps.
      orders.checkIn(owner, report)
      orders.submitWork(owner, report)
      orders.accept(guest, order.orderId)
    })
  }
}
