/** The sample activities, who has signed up for them, and the gifts of the first. */
import dayjs from 'dayjs'
import { ActivityStatus } from '../../src/types/activities'
import type { AuditType } from '../../src/types/audit'
import { VerifyStatus } from '../../src/types/options'
import type { FormAnswers } from '../../src/types/template'
import { at } from '../clock'
import { seeded } from '../random'
import type { StoredActivity, StoredGift } from './activities'
import { dateText } from './coupons'
import type { World } from './parts'
import type { Member } from './people'
import { neighbours } from './peopleSamples'
import { pictureOf } from './pictureSamples'
import { isAdministrator } from './roles'
import { uploadRows } from './uploads'

/**
 * Keyed by the name of the kind, with spaces between the activities, so no name may contain one. A
 * kind without an entry here gets no samples.
 */
const sampleNames: Record<string, string> = {
  亲子活动: '亲子采摘一日游 周末陶艺体验 小小消防员 亲子烘焙课',
  户外徒步: '岳麓山秋日徒步 湘江夜骑 大围山露营 黑麋峰登高',
  运动比赛: '社区羽毛球赛 城市乐跑五公里 乒乓球友谊赛 三人篮球赛',
  技能培训: '直播带货入门课 家电维修实操 短视频拍摄课 收纳整理师体验',
  公益志愿: '关爱老人志愿行 旧衣回收日 河道清洁行动 图书漂流',
  相亲交友: '周五读书会 桌游交友夜 咖啡品鉴会 单身青年联谊',
}

const place = {
  address: '湖南省长沙市芙蓉区八一路228号',
  lal: '28.193,112.989',
  note: '名额有限，报完即止。现场提供工具和材料，请穿着方便活动的衣物。',
}

/**
 * Writes records directly instead of calling `publish` and `signUp`, which could not give them
 * past dates or sign members up for one that is not running. The records must therefore keep the
 * rules of those methods themselves.
 */
export function fillActivities({ ids, people, types, forms, coupons, activities }: World) {
  const random = seeded(53)
  const publishers = people.members.filter(isAdministrator)
  const others = people.members.filter(member => !isAdministrator(member))
  for (const kind of types.ENROLL.flatMap(type => type.childs!))
    for (const serviceName of sampleNames[kind.serveTypeName]?.split(' ') ?? []) {
      // Counts on across all kinds, as each sample is pushed before the next one. It sets
      // publisher, age, status and guests.
      const number = activities.records.length
      const pic = pictureOf(serviceName)
      // Takes only the first form of the kind, so that the single submission below is enough for a
      // member to count as joined.
      const [templateId] = kind.templateId!.split(',')
      // Numbers 8, 17 and so on still wait for their verdict. They must not have started either,
      // whatever the pattern of four below would give: 17 % 4 is 1, but the status stays waiting.
      const isWaiting = number % 9 === 8
      const sample: StoredActivity = {
        id: ids.next(),
        memberId: publishers[number % publishers.length].id,
        verifyStatus: isWaiting ? VerifyStatus.VERIFY_PENDING : VerifyStatus.VERIFY_PASSED,
        rejectDescribe: '',
        createTime: dayjs().subtract(number, 'day').toDate(),
        serviceName,
        description: `<p>${serviceName}开始报名啦！名额有限，报完即止。</p><p>请穿着舒适的衣物，提前十分钟到场签到，现场有饮用水和小礼品。</p>`,
        address: place.address,
        lal: place.lal,
        serveTypeId: kind.id,
        serveTypeCh: kind.serveTypeName,
        templateId,
        albumPics: pic,
        detailHtml: pic,
        productIds: '',
        onlineStatus: isWaiting ? ActivityStatus.ACTIVITY_WAITING : [1, 1, 2, 0][number % 4],
        views: random.between(60, 4000),
      }
      activities.records.push(sample)
      if (sample.onlineStatus === ActivityStatus.ACTIVITY_WAITING) continue
      // The first activity takes 25 members, because the gifts below read `guests[1]` to
      // `guests[24]`; with fewer, a gift would have an undefined receiver. The window moves on by
      // one member with each activity, so that the guests overlap without being the same.
      others.slice(number, number + (number ? random.between(3, 9) : 25)).forEach(member =>
        forms.submit(member.id, {
          serviceType: 'ENROLL',
          serveTypeId: kind.id,
          serveTypeName: kind.serveTypeName,
          serviceId: sample.id,
          templateId,
          region: '430102',
          form: { contact: member.nickname, phone: member.phone, people: random.between(1, 4), gender: '1' },
        }),
      )
    }
  const [first] = activities.records
  const guests = activities.participants(first).map(({ id }) => id)
  // Counts down, so that the oldest gift comes first. Numbers 20, 15, 10 and 5 still wait and have
  // given nothing; the other twenty have passed.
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
      given: number % 5 ? [{ memberId: guests[number], couponId: coupon.id }] : [],
    }
    activities.gifts.push(gift)
    // A gift pushed into the records does not go through the shelf's `onChange`, so its coupon is
    // granted here. `given` says the same, or a later change would grant it again.
    gift.given.forEach(({ memberId }) => coupons.grant(coupon, memberId))
  }
}

/** A course that asks for three forms and gives its guests something to take home, and what the platform has refused. */
export function fillActivityNews({ people, types, goods, coupons, desks, activities }: World) {
  const [regional, platform] = ['08', '09'].map(end => people.byPhone(`138000000${end}`)!)
  const kinds = types.ENROLL.flatMap(type => type.childs!)
  // Goes through the real `publish`, with all forms of the kind instead of only the first. The
  // empty `serviceId` makes it a new activity.
  const publish = (publisher: Member, name: string, kindName: string, productIds = '') => {
    const { id: serveTypeId, templateId } = kinds.find(({ serveTypeName }) => serveTypeName === kindName)!
    const [description, address, lal] = [`<p>${name}，${place.note}</p>`, place.address, place.lal]
    const [albumPics, detailHtml] = [pictureOf(name), [pictureOf('家具安装'), pictureOf('保洁')].join()]
    const form = { description, address, lal, albumPics, detailHtml, productIds, serveTypeId }
    return activities.publish(publisher, { ...form, serviceId: '', serviceName: name, templateId: templateId! })
  }

  const gifts = goods.forSale().slice(0, 3)
  const earlier = (hours: number) => dayjs().subtract(hours, 'hour').toDate()
  const course = at(earlier(150), () =>
    publish(platform, '旧墙翻新体验课', '技能培训', gifts.map(({ id }) => id).join()),
  )
  // `start` refuses what has not passed, so this relies on the platform's own activity passing as
  // it is saved.
  activities.start(platform, course.id)
  course.views = 286
  const guests = neighbours(people).slice(0, 12)
  // Each guest sends every form, and only the last one makes him a participant. Guest 0 signs up
  // 135 hours ago and guest 11 14 hours ago, all after the course was published at 150. A
  // fourteenth guest would land in the future.
  for (const [number, guest] of guests.entries())
    for (const templateId of course.templateId.split(','))
      at(earlier(135 - number * 11), () =>
        activities.signUp(guest, {
          serviceType: 'ENROLL',
          serveTypeId: course.serveTypeId,
          serveTypeName: course.serveTypeCh,
          serviceId: course.id,
          templateId,
          region: '430102',
          form: { ...answers(number), contact: guest.nickname, phone: guest.phone, gender: String(guest.gender || '') },
        }),
      )

  // Goes by the verdict of the desk instead of writing the status, so the desk of that type must
  // exist by now.
  const refuse = (type: AuditType, { id }: { id: number }, reason: string) =>
    desks.get(type)!.verdict!.decide(id, false, reason)
  refuse('ENROLL', publish(regional, '屋顶咖啡品鉴会', '相亲交友'), '屋顶场地请补充安全说明')
  // The activity refused just above has no participants and drops out. One from `fillActivities`
  // has to be there, so that must have run before.
  const [held] = activities.of(regional).filter(one => activities.participants(one).length)
  // Only participants will do, as `give` refuses the whole gift if one receiver has not joined.
  const memberIds = activities.participants(held).slice(0, 3)
  const gift = {
    giftId: 0,
    name: '老友礼',
    type: 1,
    giftType: 1,
    serviceId: held.id,
    couponId: coupons.issued.find(({ name }) => name.startsWith('今日福利'))!.id,
    memberIds: memberIds.map(({ id }) => id).join(),
  } as const
  refuse('GIFT', activities.give(regional, gift), '同一批用户本月已领取过礼品')
}

/**
 * Title and remarks of the answers, chosen by the guest's number modulo five, so that guests 0 and
 * 5 share a wall. The last one has no remarks on purpose of variety in length: its text is empty.
 */
const walls = [
  ['客厅旧墙翻新', '墙面有一处渗水，想先看看怎么处理，再决定刷什么颜色。'],
  ['儿童房换新颜', '孩子对气味敏感，想了解环保的漆和贴纸。'],
  ['老房厨房改造', '瓷砖不想敲掉，能不能直接在上面刷？'],
  ['阳台防水补漏', '朝西的墙起皮了，周末上午方便上门。'],
  ['书房做一面黑板墙', ''],
]

/**
 * Keeps the first ten characters, the day without the time, so that `answers` can add its own
 * hour.
 */
const inDays = (days: number) => dateText(days).slice(0, 10)

/** To every form of the course. */
const answers = (number: number): FormAnswers => ({
  people: 1 + (number % 3),
  relative: ['爱人', '母亲', '姐姐', '父亲'][number % 4],
  relativePhone: `139${73105826 + number * 40961}`,
  health: number % 3 ? [] : ['4'],
  title: walls[number % 5][0],
  area: String(18 + number),
  house: '2',
  time: `${inDays(3 + number)} 09:30`,
  day: inDays(70 + number),
  style: '1',
  rooms: ['1', '3'],
  count: 2,
  address: place.address,
  lal: place.lal,
  remarks: walls[number % 5][1],
  plan: JSON.parse(uploadRows([pictureOf('粉刷'), pictureOf('家具安装'), pictureOf('保洁')].join())),
  furniture: JSON.parse(uploadRows(pictureOf('家具安装'))),
  customize: [{ title: '书柜', chang: '120', kuan: '35', gao: '220', remark: '靠窗一侧' }],
})
