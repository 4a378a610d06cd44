/** Activities that members sign up for, and the gifts for those who took part. */
import { ActivityStatus, type ActivityForm, type GiftForm } from '../../src/types/activities'
import { VerifyStatus } from '../../src/types/options'
import { Refused, found } from '../refused'
import type { Ids } from '../ids'
import { createShelf, type AuditDesks, type Audited } from './audits'
import type { Coupons } from './coupons'
import type { Forms } from './forms'
import type { Notices } from './notices'
import type { Member, People } from './people'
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
    /** Another one looks at what somebody gives himself. */
    alwaysWaits: ({ receivers }, { id }) => receivers.includes(id),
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
