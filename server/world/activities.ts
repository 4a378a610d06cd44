/** Activities that members sign up for, and the gifts for those who took part. */
import dayjs from 'dayjs'
import { ActivityStatus, type ActivityForm, type GiftForm } from '../../src/types/activities'
import { VerifyStatus } from '../../src/types/options'
import { Refused, found } from '../refused'
import { seeded } from '../random'
import type { Ids } from '../ids'
import { createShelf, type AuditDesks, type Audited } from './audits'
import type { Coupons } from './coupons'
import type { Forms } from './forms'
import type { Notices } from './notices'
import type { Member, People } from './people'
import { picture } from './pictures'
import type { ServeTypes } from './serviceTable'

interface ActivityData extends Omit<ActivityForm, 'serviceId' | 'serveTypeId'> {
  serveTypeId: number
  serveTypeCh: string
  region: string
  onlineStatus: ActivityStatus
  views: number
}
export type StoredActivity = Audited & ActivityData

interface GiftData extends Pick<GiftForm, 'name' | 'serviceId' | 'couponId'> {
  receivers: number[]
  given: boolean
}
export type StoredGift = Audited & GiftData

const sampleNames: Record<string, string> = {
  亲子活动: '亲子采摘一日游 周末陶艺体验 小小消防员 亲子烘焙课',
  户外徒步: '岳麓山秋日徒步 湘江夜骑 大围山露营 黑麋峰登高',
  运动比赛: '社区羽毛球赛 城市乐跑五公里 乒乓球友谊赛 三人篮球赛',
  技能培训: '直播带货入门课 家电维修实操 短视频拍摄课 收纳整理师体验',
  公益志愿: '关爱老人志愿行 旧衣回收日 河道清洁行动 图书漂流',
  相亲交友: '周五读书会 桌游交友夜 咖啡品鉴会 单身青年联谊',
}

export function createActivities(
  ids: Ids,
  people: People,
  types: ServeTypes,
  forms: Forms,
  coupons: Coupons,
  desks: AuditDesks,
  notices: Notices,
) {
  const kinds = types.ENROLL.flatMap(type => type.childs!)
  const activities = createShelf<ActivityData>(ids, desks, notices, {
    type: 'ENROLL',
    name: '活动',
    notice: 'ENROLL',
    url: ({ id }) => `/packages/me/addActivity/addActivity?serviceId=${id}`,
    values: activity => [
      { key: '活动名称', value: activity.serviceName },
      { key: '活动地点', value: activity.address },
    ],
  })
  const gifts = createShelf<GiftData>(ids, desks, notices, {
    type: 'GIFT',
    name: '礼品',
    notice: 'info',
    url: ({ id }) => `/packages/me/addGift/addGift?giftId=${id}`,
    values: gift => [
      { key: '礼品名称', value: gift.name },
      { key: '领取人数', value: String(gift.receivers.length) },
    ],
    /** The coupons go out once, when the gift has passed. */
    onChange(gift) {
      if (gift.given || gift.verifyStatus !== VerifyStatus.VERIFY_PASSED) return
      gift.given = true
      const coupon = coupons.byId(gift.couponId)
      gift.receivers.forEach(memberId => coupons.grant(coupon, memberId))
    },
  })

  /** Joined is who has sent every form of the activity. */
  const joined = ({ id, templateId }: StoredActivity, memberId: number) =>
    templateId.split(',').every(form => forms.submitted(form, id, memberId))
  const participants = (activity: StoredActivity) => people.members.filter(({ id }) => joined(activity, id))
  const activity = (id: number) =>
    found(
      activities.records.find(activity => activity.id === id),
      '活动',
    )

  function addSamples() {
    const random = seeded(53)
    const publishers = people.members.filter(({ roles }) => roles.includes('admin') || roles.includes('marketAdmin'))
    for (const kind of kinds)
      for (const serviceName of sampleNames[kind.serveTypeName]?.split(' ') ?? []) {
        const number = activities.records.length
        const pictures = [0, 1, 2].map(index => picture('banners', number + index)).join(',')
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
          albumPics: pictures,
          detailHtml: pictures,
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
    const guests = participants(first).map(({ id }) => id)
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
      gifts.records.push(gift)
      if (gift.given) gift.receivers.forEach(memberId => coupons.grant(coupon, memberId))
    }
  }
  addSamples()

  return {
    records: activities.records,
    byId: activity,
    own: activities.own,
    joined,
    participants,
    publish(member: Member, form: ActivityForm) {
      const kind = found(
        kinds.find(({ id }) => id === Number(form.serveTypeId)),
        '活动类别',
      )
      const [serviceName, description, templateId, albumPics, detailHtml] = [
        form.serviceName,
        form.description,
        form.templateId,
        form.albumPics,
        form.detailHtml,
      ].map(text => String(text ?? ''))
      if (![serviceName, description, templateId, albumPics, detailHtml].every(Boolean))
        throw new Refused('请填写完整信息')
      const old = form.serviceId ? activities.own(member, Number(form.serviceId)) : undefined
      const data: ActivityData = {
        serviceName,
        description,
        templateId,
        albumPics,
        detailHtml,
        address: String(form.address ?? ''),
        lal: String(form.lal ?? ''),
        productIds: String(form.productIds ?? ''),
        serveTypeId: kind.id,
        serveTypeCh: kind.serveTypeName,
        region: old?.region ?? member.addresses[0]?.region ?? '430102',
        onlineStatus: old?.onlineStatus ?? ActivityStatus.ACTIVITY_WAITING,
        views: old?.views ?? 0,
      }
      return activities.save(member, data, old?.id)
    },
    gifts: gifts.records,
    removeGift: gifts.remove,
    /** Only participants of the activity can be given something. */
    give(member: Member, form: GiftForm) {
      const old = form.giftId ? gifts.own(member, form.giftId) : undefined
      if (old?.given) throw new Refused('礼品已发放，不能修改')
      const chosen = activity(Number(form.serviceId))
      const receivers = String(form.memberIds).split(',').map(Number)
      if (!form.name || !receivers.every(id => joined(chosen, id))) throw new Refused('请选择参加了活动的用户')
      const { id: couponId } = coupons.byId(Number(form.couponId))
      const data = { name: String(form.name), serviceId: chosen.id, couponId, receivers, given: false }
      return gifts.save(member, data, old?.id)
    },
  }
}
export type Activities = ReturnType<typeof createActivities>
