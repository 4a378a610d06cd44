/** The sample activities, who has signed up for them, and the gifts of the first. */
import dayjs from 'dayjs'
import { VerifyStatus } from '../../src/types/options'
import type { Ids } from '../ids'
import { seeded } from '../random'
import type { Activities, StoredActivity, StoredGift } from './activities'
import type { Coupons } from './coupons'
import type { Forms } from './forms'
import type { People } from './people'
import { pictureOf } from './pictures'
import type { ServeTypes } from './serviceTable'

const sampleNames: Record<string, string> = {
  亲子活动: '亲子采摘一日游 周末陶艺体验 小小消防员 亲子烘焙课',
  户外徒步: '岳麓山秋日徒步 湘江夜骑 大围山露营 黑麋峰登高',
  运动比赛: '社区羽毛球赛 城市乐跑五公里 乒乓球友谊赛 三人篮球赛',
  技能培训: '直播带货入门课 家电维修实操 短视频拍摄课 收纳整理师体验',
  公益志愿: '关爱老人志愿行 旧衣回收日 河道清洁行动 图书漂流',
  相亲交友: '周五读书会 桌游交友夜 咖啡品鉴会 单身青年联谊',
}

export function fillActivities(
  ids: Ids,
  people: People,
  types: ServeTypes,
  forms: Forms,
  coupons: Coupons,
  activities: Activities,
) {
  const random = seeded(53)
  const publishers = people.members.filter(({ roles }) => roles.includes('admin') || roles.includes('marketAdmin'))
  for (const kind of types.ENROLL.flatMap(type => type.childs!))
    for (const serviceName of sampleNames[kind.serveTypeName]?.split(' ') ?? []) {
      const number = activities.records.length
      const pic = pictureOf(serviceName)
      const sample: StoredActivity = {
        id: ids.next(),
        memberId: publishers[number % publishers.length].id,
        verifyStatus: number % 9 === 8 ? VerifyStatus.VERIFY_PENDING : VerifyStatus.VERIFY_PASSED,
        rejectDescribe: '',
        createTime: dayjs().subtract(number, 'day').toDate(),
        serviceName,
        description: `<p>${serviceName}开始报名啦！名额有限，报完即止。</p><p>请穿着舒适的衣物，提前十分钟到场签到，现场有饮用水和小礼品。</p>`,
        address: '湖南省长沙市芙蓉区八一路228号',
        lal: '28.193,112.989',
        serveTypeId: kind.id,
        serveTypeCh: kind.serveTypeName,
        templateId: kind.templateId!,
        albumPics: pic,
        detailHtml: pic,
        productIds: '',
        region: '430102',
        onlineStatus: [1, 1, 2, 0][number % 4],
        views: random.between(60, 4000),
      }
      activities.records.push(sample)
      people.members.slice(number, number + (number ? random.between(3, 9) : 25)).forEach(member =>
        forms.submit(member.id, {
          serviceType: 'ENROLL',
          serveTypeId: kind.id,
          serveTypeName: kind.serveTypeName,
          serviceId: sample.id,
          templateId: sample.templateId,
          region: sample.region,
          form: { contact: member.nickname, phone: member.phone, people: random.between(1, 4), gender: '1' },
        }),
      )
    }
  const [first] = activities.records
  const guests = activities.participants(first).map(({ id }) => id)
  for (let number = 24; number > 0; number--) {
    const coupon = coupons.issued.find(({ name }) => name.startsWith('会员日'))!
    const gift: StoredGift = {
      id: ids.next(),
      memberId: first.memberId,
      verifyStatus: number % 5 ? VerifyStatus.VERIFY_PASSED : VerifyStatus.VERIFY_PENDING,
      rejectDescribe: '',
      createTime: dayjs().subtract(number, 'day').toDate(),
      name: `第${number}轮参与礼`,
      serviceId: first.id,
      couponId: coupon.id,
      receivers: [guests[number]],
      given: number % 5 > 0,
    }
    activities.gifts.push(gift)
    if (gift.given) gift.receivers.forEach(memberId => coupons.grant(coupon, memberId))
  }
}
