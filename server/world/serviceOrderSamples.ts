/** Takes sample needs down every road that a service order can go, each to another point of it. */
import type { NeedForm, OfferForm } from '../../src/types/serviceOrder'
import { dayText } from '../format'
import { seeded } from '../random'
import type { Bills } from './bills'
import type { Member, People } from './people'
import { pictureNamed } from './pictures'
import type { ServeTypes } from './serviceTable'
import type { ServiceOrders } from './serviceOrders'
import type { Workmen } from './workmen'

/** Grab needs begin with "pay", bidding needs with "offer"; a road without steps stays open. */
const roads = [
  '',
  'pay',
  'pay take',
  'pay take book',
  'pay take book arrive',
  'pay take book arrive second',
  'pay take book arrive second agree',
  'pay take book arrive second agree pay',
  'pay take book arrive work',
  'pay take book arrive work accept',
  'pay take book arrive work accept review',
  'pay take refund',
  'pay refund',
  'pay take refund giveBack',
  'pay take book refund refuse',
  'pay take book refund refuse appeal',
  'offer',
  'offer choose',
  'offer choose pay',
  'offer choose pay book arrive work accept review reply',
  'offer cancel',
]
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

export function fillServiceOrders(
  orders: ServiceOrders,
  people: People,
  workmen: Workmen,
  bills: Bills,
  types: ServeTypes,
) {
  const chance = seeded(23)
  const kinds = types.DISPATCH.flatMap(type => type.childs!)
  const account = (phone: string) => people.byPhone(phone)!
  const [customer, workman, both] = ['13800000001', '13800000004', '13800000011'].map(account)
  const others = people.members.filter(member => !member.phone.startsWith('138'))
  const site = (name: string) => pictureNamed(`services/${name}`)

  function publish(member: Member, isBidding: boolean, appointWorkman = '') {
    const kind = chance.pick(kinds)
    const [needsTitle, needsRemarks, price] = wishes[kind.serveTypeName]
    const address = member.addresses[0]
    const form: NeedForm = {
      orderType: isBidding ? 3 : 2,
      serveType: kind.id,
      needsTitle,
      needsRemarks,
      regionCode: address?.region ?? '430102',
      address: address?.detailAddress ?? '湖南省长沙市芙蓉区八一路66号',
      lal: '28.193,112.989',
      contactPhone: member.phone,
      name: member.nickname,
      tenderLimit: isBidding ? chance.pick([0, 5]) : 0,
      validDate: dayText(Date.now() + chance.between(2, 12) * 864e5),
      orderFee: price,
      goods: [],
      appointWorkman,
      budgetLimit: 0,
      expectedServeTime: chance.between(1, 3),
    }
    return orders.publish(member, form)
  }
  const offer = (orderId: number, price: number): OfferForm => ({
    orderId,
    offerPrice: price,
    remarks: JSON.stringify({ payWay: '1', payType: '预付款', remarks: '含材料费，当天可完成', offerPrice: price }),
    feeList: [
      { title: '人工费', number: '1', sku: String(price - 30), price: String(price - 30) },
      { title: '材料费', number: '1', sku: '30', price: '30' },
    ],
  })
  function pay({ bill }: ReturnType<typeof publish>, time: Date) {
    if (bill) bills.pay(bill.billOrderId, people.byId(bill.memberId)!).payTime = time
  }

  function travel(road: string, member: Member, by: Member, start: number) {
    const steps = road.split(' ').filter(Boolean)
    const need = orders.at(new Date(start), () => publish(member, steps[0] === 'offer'))
    const { orderId } = need
    const report = { orderId, remarks: '现场已检查', pic: site('house-cleaning') }
    const take: Record<string, (time: Date) => unknown> = {
      pay: time => pay(need, time),
      take: () => orders.answer(by, { orderId, accepted: 1 }),
      book: time => orders.book(by, { orderId, time: dayText(time), remarks: '到前电话联系' }),
      arrive: () => orders.checkIn(by, report),
      second: () => orders.proposeSecond(by, offer(orderId, 90)),
      agree: () => orders.confirmSecond(member, orderId),
      work: () => orders.submitWork(by, { ...report, remarks: '已完成，现场已清理' }),
      accept: () => orders.accept(member, orderId),
      review: () =>
        orders.review(member, {
          orderId,
          workmanId: need.workman!.workmanId,
          pic: '',
          tag: '准时上门,专业',
          content: '很满意，下次还找您。',
          score: 5,
          anonymous: false,
        }),
      reply: () => orders.reply(by, { id: orders.reviewsOf(need)[0].id, content: '谢谢支持！' }),
      refund: () =>
        orders.applyRefund(member, { orderId, refundFeeId: need.fees[0].id, remarks: '时间冲突，不需要了', pic: '' }),
      giveBack: () => orders.decideRefund(by, orderId, 0, true),
      refuse: () => orders.decideRefund(by, orderId, 0, false, '师傅已经出发，请改期'),
      appeal: () => orders.appeal(member, { orderId, applyId: 0, remarks: '师傅并没有出发', pic: '' }),
      offer: () => {
        orders.offer(by, offer(orderId, chance.between(8, 40) * 10))
        const rivals = workmen.all().filter(record => orders.isOpenTo(need, record.member) && record.member !== by)
        for (const { member } of rivals.slice(0, 2)) orders.offer(member, offer(orderId, chance.between(8, 40) * 10))
      },
      choose: () => orders.choose(member, orderId, workmen.of(by).workmanId),
      cancel: () => orders.cancel(member, orderId, '计划有变'),
    }
    steps.forEach((step, index) => {
      const time = new Date(start + (index + 1) * 36e5 * 3)
      orders.at(time, () => take[step](time))
    })
  }

  /** Long enough ago for the longest road. */
  const past = () => Date.now() - chance.between(30, 60 * 24) * 36e5
  for (const road of roads) {
    travel(road, customer, workman, past())
    travel(road, customer, both, past())
    travel(road, both, workman, past())
    travel(road, chance.pick(others), workman, past())
  }
  for (let count = 0; count < 16; count++) {
    const road = 'pay take book arrive work accept review'
    travel(road, customer, workman, past())
    travel(road, others[count], workman, past())
  }

  const workmanIds = [workman, both].map(member => workmen.of(member).workmanId).join(',')
  for (let index = 0; index < 72; index++) {
    const time = new Date(Date.now() - chance.between(1, 48) * 36e5)
    const isBidding = index % 2 === 1
    const named = index % 3 === 0 ? workmanIds : ''
    orders.at(time, () => pay(publish(chance.pick(others), isBidding, named), time))
  }
}
