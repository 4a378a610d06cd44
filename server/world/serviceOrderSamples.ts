/** Takes sample needs down every road that a service order can go, each to another point of it. */
import { AppointmentReply, ServiceOrderStatus, type NeedForm, type OfferForm } from '../../src/types/serviceOrders'
import { at, day, hour, minute } from '../clock'
import { dayText } from '../format'
import { seeded } from '../random'
import type { World } from './parts'
import type { Member } from './people'
import { isSampleAccount, neighbours } from './peopleSamples'
import { positionOf } from './places'
import type { Service } from './services'
import { isWorkman } from './workmen'

/** Grab needs begin with "pay", bidding needs with "offer"; each road stops in another state. */
const liveRoads = [
  '',
  'pay',
  'pay take',
  'pay take book',
  'pay take book arrive',
  'pay take book arrive second',
  'pay take book arrive second agree',
  'pay take book arrive second agree pay',
  'pay take book arrive second agree pay book arrive',
  'pay take book arrive work',
  'pay take refund',
  'pay refund',
  'pay take book refund refuse',
  'pay take book refund refuse appeal',
  'offer',
  'offer choose',
  'offerFree choose',
  'offer choose pay',
]
/**
 * Each word is a key of the table in `travel`, and the steps run from left to right. A word must
 * therefore come after those whose results it uses: "refund" reads the first fee, so "pay"
 * precedes it, and "reply" reads the first review.
 */
const finishedRoads = [
  'pay take book arrive work accept',
  'pay take book arrive work accept review',
  'pay take refund giveBack',
  'pay take book refund refuse appeal rule',
  'offer choose pay book arrive work accept review reply',
  'offer cancel',
]
const praise = [
  '很满意，下次还找您。',
  '准时到，手脚麻利。',
  '价格和说的一样，没有加项。',
  '活干得细，走前还收拾干净了。',
]
/**
 * Keyed by the name of a kind of work. `publish` destructures the entry without checking for it,
 * so each kind it can draw needs one here, or the filling stops with a TypeError.
 */
const wishes: Record<string, [title: string, remarks: string, yuan: number]> = {
  '看护/保洁清洗': ['三室两厅大扫除', '约120平，重点是厨房和卫生间，需要自带工具。', 268],
  月嫂育儿: ['周末帮忙带八个月宝宝', '白天八小时，会做辅食优先。', 300],
  老人陪护: ['陪老人去医院复查', '周四上午，需要代取药。', 180],
  上门做饭: ['家里来客人，做六个湘菜', '食材自备，少油少盐。', 198],
  物流寄件: ['送一张书桌到河西', '有电梯，需要两个人抬。', 120],
  家电维修: ['空调不制冷', '挂机，用了五年，可能要加氟。', 150],
  管道疏通: ['厨房下水道堵了', '水下得很慢，试过疏通剂没用。', 100],
  开锁换锁: ['防盗门换锁芯', '钥匙丢了，想换C级锁芯。', 160],
  家具安装: ['安装两门衣柜', '网购的板材，有说明书。', 130],
  搬家: ['一室一厅搬家', '三楼没有电梯，大约十五个箱子。', 360],
  墙面粉刷: ['儿童房墙面翻新', '约12平，要环保漆。', 800],
  手机数码维修: ['手机屏幕碎了', '触摸还能用，只换外屏。', 200],
}

/** What a restaurant is asked to cook at its guests' homes. */
const feasts: (typeof wishes)[string][] = [
  ['家里来客人，做六个湘菜', '食材自备，少油少盐。', 198],
  ['老人八十大寿，上门做两桌', '每桌十二个菜，要有长寿面。', 800],
  ['公司年会，现场做自助餐', '三十人，厨房在一楼，餐具自备。', 1200],
  ['孩子满月，做一桌家宴', '十个人，不要太辣。', 488],
  ['周末聚会，上门做剁椒鱼头', '鱼请帮忙带来，再配四个小炒。', 268],
]

/** Where those live who keep no address, from the middle of their district outwards. */
const doors = [
  '八一路66号',
  '解放东路186号',
  '车站中路345号',
  '人民东路52号',
  '远大一路280号',
  '古曲北路88号',
  '枫树路9号',
]
/**
 * A member's own address wins; otherwise the phone number selects a door, so that the same member
 * gets the same one on each call. The longitude moves by that number too: place 4 adds 0.006 + 4 *
 * 0.012 = 0.054 degrees, which keeps up to seven homes of one district apart on a map.
 */
function homeOf({ phone, addresses: [own] }: Member) {
  const regionCode = own?.region ?? '430102'
  const place = Number(phone) % doors.length
  const [latitude, longitude] = positionOf(regionCode).split(',').map(Number)
  return {
    regionCode,
    address: own?.detailAddress ?? `湖南省长沙市芙蓉区${doors[place]}`,
    lal: `${latitude},${(longitude + 0.006 + place * 0.012).toFixed(3)}`,
  }
}

/**
 * All draws come from one seeded sequence, so an additional draw, or a changed order of the
 * blocks, alters the samples after it. Times count back from the present, so the samples don't age
 * between starts.
 */
export function fillServiceOrders({ serviceOrders: orders, people, workmen, bills, types, services, forms }: World) {
  const chance = seeded(23)
  const kinds = types.DISPATCH.flatMap(type => type.childs!)
  const cleaning = kinds[0].id
  const [customer, workman, both, merchant] = ['01', '04', '11', '07'].map(end => people.byPhone(`138000000${end}`)!)
  // A local merchant takes orders as workmen do, without being one.
  const cooking = kinds.find(({ serveTypeName }) => serveTypeName === '上门做饭')!.id
  // `isOpenTo` admits only somebody whose kinds include that of the need. With this one kind the
  // merchant fits cooking needs alone, which is why `wishOf` gives him nothing else.
  workmen.of(merchant).kinds = [cooking]
  // Later code picks from this list by fixed positions, the highest being 22, so it has to hold at
  // least 23 members.
  const others = neighbours(people).filter(member => !isWorkman(member))

  // What is `given` is spread last and so wins over the defaults. The random kind is drawn even
  // when a kind is given, which keeps the sequence of draws independent of that. `now` has to be
  // the moment of publishing, as the last valid day is counted from it.
  function publish(member: Member, isBidding: boolean, given: Partial<NeedForm> = {}, now = Date.now()) {
    const any = chance.pick(kinds)
    const kind = kinds.find(({ id }) => id === given.serveType) ?? any
    const [needsTitle, needsRemarks, price] = wishes[kind.serveTypeName]
    const form: NeedForm = {
      orderType: isBidding ? 3 : 2,
      serveType: kind.id,
      needsTitle,
      needsRemarks,
      ...homeOf(member),
      contactPhone: member.phone,
      name: member.nickname,
      tenderLimit: isBidding ? chance.pick([0, 5]) : 0,
      validDate: dayText(now + chance.between(2, 12) * day),
      orderFee: price,
      goods: [],
      appointWorkman: null,
      budgetLimit: 0,
      expectedServeTime: chance.between(1, 3),
      ...given,
    }
    return orders.publish(member, form)
  }
  // The two fees add up to the price: 90 becomes 60 for labour and 30 for material. A price has to
  // be above 30, or the labour would cost nothing or less.
  const offer = (orderId: number, price: number): OfferForm => ({
    orderId,
    offerPrice: price,
    remarks: JSON.stringify({ payWay: '1', payType: '预付款', remarks: '含材料费，当天可完成', offerPrice: price }),
    feeList: [
      { title: '人工费', number: '1', sku: String(price - 30), price: String(price - 30) },
      { title: '材料费', number: '1', sku: '30', price: '30' },
    ],
  })
  // Reads the bill at the moment of the call, so a second "pay" on a road settles whatever bill
  // the need has by then. Without a bill it does nothing, so callers needn't check for one.
  function pay({ bill }: ReturnType<typeof publish>) {
    if (bill) bills.pay(bill.billOrderId, people.byId(bill.memberId))
  }

  /** A need takes three hours for each step, and a rest since then. */
  function travel(
    road: string,
    { member, by }: Record<'member' | 'by', Member>,
    rest: number,
    given?: Partial<NeedForm>,
  ) {
    // An empty road would split into one empty word; the filter drops it, so that such a need is
    // published and nothing more.
    const steps = road.split(' ').filter(Boolean)
    // "pay take book" with a rest of 5 starts 3 * 3 + 5 = 14 hours ago; its steps fall 11, 8 and 5
    // hours ago.
    const start = Date.now() - (steps.length * 3 + rest) * hour
    const need = at(new Date(start), () => publish(member, road.startsWith('offer'), given, start))
    const { orderId } = need
    const report = { orderId, remarks: '现场已检查', pic: services.kinds.get(need.serveType)!.icon! }
    // These are functions so that fees, workman and reviews are read when their step comes; at the
    // time of publishing they don't exist yet.
    const take: Record<string, (time: Date) => unknown> = {
      pay: () => pay(need),
      take: () => orders.answer(by, { orderId, accepted: AppointmentReply.APPOINTMENT_ACCEPTED }),
      book: time => orders.book(by, { orderId, time: dayText(time), remarks: '到前电话联系' }),
      arrive: () => orders.checkIn(by, report),
      second: time => orders.proposeSecond(by, { ...offer(orderId, 90), time: dayText(time) }),
      agree: () => orders.confirmSecond(member, orderId),
      work: () => orders.submitWork(by, { ...report, remarks: '已完成，现场已清理' }),
      accept: () => orders.accept(member, orderId),
      review: () =>
        orders.review(member, {
          orderId,
          workmanId: need.workman!.workmanId,
          pic: '',
          tag: '准时上门,专业',
          content: praise[orderId % praise.length],
          score: 5,
          anonymous: false,
        }),
      reply: () => orders.reply(by, { id: orders.reviewsOf(need)[0].id, content: '谢谢支持！' }),
      refund: () =>
        orders.applyRefund(member, { orderId, refundFeeId: need.fees[0].id, remarks: '时间冲突，不需要了', pic: '' }),
      giveBack: () => orders.decideRefund(by, { orderId, applyId: 0 }, true),
      refuse: () => orders.decideRefund(by, { orderId, applyId: 0, remarks: '师傅已经出发，请改期' }, false),
      appeal: () => orders.appeal(member, { orderId, applyId: 0, remarks: '师傅并没有出发', pic: '' }),
      // The platform decides here and not the workman: once an appeal was raised, the register no
      // longer lets the holder of an order judge it.
      rule: () =>
        orders.rule(people.platform(), {
          orderId,
          applyId: 0,
          memberId: member.id,
          remarks: '师傅已提供出发记录，请另约时间',
          isRefund: false,
        }),
      offer: () => {
        // Some are cheaper than the customer had thought, others dearer.
        const price = () => Math.round((need.due! / 1000) * (chance.between(7, 13) / 10)) * 10
        // `by` is left out here because he heads the list below and must not bid twice. With two
        // rivals at most there are three offers, which stay under the limit of 5 that `publish`
        // may draw.
        const rivals = workmen.all().filter(record => orders.isOpenTo(need, record.member) && record.member !== by)
        for (const member of [by, ...rivals.slice(0, 2).map(rival => rival.member)])
          orders.offer(member, offer(orderId, price()))
      },
      // Written out instead of using `offer`, which would turn a price of 0 into a labour fee of
      // -30.
      offerFree: () =>
        orders.offer(by, {
          orderId,
          offerPrice: 0,
          remarks: JSON.stringify({ payWay: '2', payType: '预付款', remarks: '看过现场再谈价格', offerPrice: 0 }),
          feeList: [],
        }),
      choose: () => orders.choose(member, orderId, workmen.of(by).workmanId),
      cancel: () => orders.cancel(member, orderId, '计划有变'),
    }
    // The steps run one after another, each under its own time, since one builds on the state the
    // last has left. A word that the table lacks throws here.
    steps.forEach((step, index) => {
      const time = new Date(start + (index + 1) * hour * 3)
      at(time, () => take[step](time))
    })
  }

  // A function, so that the two random customers are drawn anew for each road.
  const sides = (): [customer: Member, workman: Member][] => [
    [customer, workman],
    [customer, both],
    [both, workman],
    [chance.pick(others), workman],
    [chance.pick(others), merchant],
  ]
  // Counts on over all roads, so that the merchant's needs go through the five feasts in turn and
  // begin again with the sixth.
  let feast = 0
  function wishOf(by: Member): Partial<NeedForm> | undefined {
    if (by !== merchant) return undefined
    const [needsTitle, needsRemarks, orderFee] = feasts[feast++ % feasts.length]
    return { serveType: cooking, needsTitle, needsRemarks, orderFee }
  }
  // The rest reaches up to 1400 hours, about 58 days, which spreads finished orders over nearly
  // two months.
  for (const road of finishedRoads)
    for (const [member, by] of sides()) travel(road, { member, by }, chance.between(9, 1400), wishOf(by))
  // Adds 32 reviewed orders for the one workman, half of them from the same customer.
  for (let count = 0; count < 16; count++) {
    const road = 'pay take book arrive work accept review'
    travel(road, { member: customer, by: workman }, chance.between(9, 1400))
    travel(road, { member: others[count], by: workman }, chance.between(9, 1400))
  }
  // The rest is short so that open needs remain open: "pay" or "offer" begins at most 3 + 30 = 33
  // hours ago, while a need is valid for at least two days from its start.
  for (const road of liveRoads)
    for (const [member, by] of sides()) travel(road, { member, by }, chance.between(1, 30), wishOf(by))

  const workmanIds = [workman, both].map(member => workmen.of(member).workmanId)
  // The remainders by 3 and by 2 mix all four cases: of six needs in a row one is named and for
  // grabbing, one named and for bidding, and two of each sort are open to others.
  for (let index = 0; index < 72; index++) {
    const time = new Date(Date.now() - chance.between(1, 48) * hour)
    const appointWorkman = index % 3 === 0 ? workmanIds.join() : null
    at(time, () => pay(publish(chance.pick(others), index % 2 === 1, { appointWorkman })))
  }

  /** Bidding needs that say why somebody cannot offer: enough others have, or others were named. */
  const bidders = workmen.all().filter(({ member, kinds }) => !isSampleAccount(member) && kinds.includes(cleaning))
  const yesterday = new Date(Date.now() - day)
  at(yesterday, () => {
    const serveType = cleaning
    const full = publish(customer, true, {
      serveType,
      needsTitle: '擦六扇落地窗',
      needsRemarks: '每扇约三米高，里外都要擦。',
      tenderLimit: 2,
    })
    // Two offers use up the limit of 2, so a third workman finds this need full.
    for (const { member } of bidders.slice(0, 2)) orders.offer(member, offer(full.orderId, chance.between(8, 20) * 10))

    // The three who are named end up differently: `both` makes an offer, the first bidder refuses,
    // and `workman` hasn't answered.
    const chosen = [...workmanIds, bidders[0].workmanId]
    const named = publish(customer, true, {
      serveType,
      needsTitle: '新房开荒保洁',
      appointWorkman: chosen.join(),
      tenderLimit: 3,
    })
    orders.offer(both, offer(named.orderId, 260))
    orders.answer(bidders[0].member, {
      orderId: named.orderId,
      accepted: AppointmentReply.APPOINTMENT_REFUSED,
      remarks: '这几天已约满',
    })

    // One that never came into effect.
    const spare = { serveType, needsTitle: '临时看护半天', needsRemarks: '下午一点到五点，陪老人说说话。' }
    // Sets the status directly, without a step, so the timeline gets no entry for it. It works
    // only on the stored need itself; a copy would leave the register as it was.
    publish(customer, false, spare).status = ServiceOrderStatus.SERVICE_INACTIVE
  })

  /** Of every cleaning service the next day or time is taken; the shopper has one after it, with forms. */
  const book = (member: Member, service: Service) => {
    const { serviceId, serveTypeId, booking, templateId, skus } = service
    const days = Array.from({ length: 31 }, (_, index) => dayText(Date.now() + (index + 1) * day))
    // Times "09:00,14:00" give two entries for each day, the day followed by ",09:00" and by
    // ",14:00". Without set times the day stands alone.
    const times = days.flatMap(day =>
      (booking?.configTimes?.split(',') ?? ['']).map(time => day + (time && `,${time}`)),
    )
    const { phone, nickname: contact } = member
    const { address, lal } = homeOf(member)
    const form = { contact, phone, address, lal, floor: '6层', lift: '1', access: '请在门岗登记' }
    const answers = { serviceType: 'ORDER', serveTypeId, serveTypeName: '', serviceId, region: '430102', form } as const
    // The forms are handed in before the order is submitted. A service without templates has an
    // empty text here, which the filter drops.
    for (const id of templateId.split(',').filter(Boolean)) forms.submit(member.id, { ...answers, templateId: id })
    const order = orders.submit(member, {
      serviceId,
      skus: [{ skuId: skus[0].skuId, quantity: 1 }],
      bookingTime: booking && times.find(time => orders.isFree(service, [skus[0].skuId], time)),
    })
    pay(order)
    return order
  }
  // `book` takes the first SKU unchecked, so services without one are left out.
  const bookable = services
    .all()
    .filter(service => service.serveTypeId === cleaning && service.booking && service.skus.length)
    .filter(service => services.isPublic(service) && !service.workman.closedFor)
  for (const [index, service] of bookable.entries())
    at(Date.now() - (index * 47 + 20) * minute, () => book(others[index + 1], service))
  // Of the first service nothing has been asked of him yet.
  book(
    customer,
    bookable.findLast(({ templateId }) => templateId)!,
  )

  // What the workman offers himself has been ordered too, some of it more often.
  const offered = services
    .all()
    .filter(service => service.memberId === workman.id && !service.booking && service.skus.length)
    .filter(service => services.isPublic(service) && service.skus[0].price > 0)
  // The first service is ordered 9 times, the second 8, and from the ninth on once each. Counting
  // down places the oldest order first: 9 * 67 + 40 = 643 hours ago for the first service, its
  // last one 107 hours ago.
  for (const [index, service] of offered.slice(0, 12).entries())
    for (let count = Math.max(1, 9 - index); count > 0; count--)
      at(Date.now() - (count * 67 + index * 29 + 40) * hour, () => {
        const order = book(others[count], service)
        const report = {
          orderId: order.orderId,
          remarks: '已完成，现场已清理',
          pic: services.kinds.get(order.serveType)!.icon!,
        }
        // The same order as on the roads: an appointment, the arrival, the finished work, then the
        // customer's acceptance.
        orders.book(workman, { orderId: order.orderId, time: dayText(Date.now()), remarks: '到前电话联系' })
        orders.checkIn(workman, report)
        orders.submitWork(workman, report)
        orders.accept(order.member, order.orderId)
      })

  // Everybody who cleans homes has done so for somebody who knows him.
  for (const [index, { member, workmanId }] of bidders.slice(0, 14).entries())
    for (let count = 1; count < 6; count++) {
      // The member himself is removed before counting, so nobody orders from himself. Index 13 and
      // count 5 reach position 18.
      const neighbour = others.filter(other => other !== member)[index + count]
      const given = { serveType: cleaning, appointWorkman: String(workmanId) }
      travel('pay take book arrive work accept', { member: neighbour, by: member }, count * 190 + index * 5, given)
    }

  // Their customers will get their money back.
  const lostCauses = ['pay take refund refuse book arrive work accept', 'pay take book', 'pay take book']
  // On the first road the refund is refused and the work goes on to its end; the other two stop at
  // the appointment.
  for (const [index, road] of lostCauses.entries()) travel(road, { member: others[20 + index], by: both }, 60)
}
