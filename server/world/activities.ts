/** Activities that members sign up for, and the gifts for those who took part. */
import { ActivityStatus, type ActivityForm, type GiftForm } from '../../src/types/activities'
import { VerifyStatus } from '../../src/types/options'
import type { FormSubmission } from '../../src/types/template'
import { Refused, found, movedOn } from '../refused'
import { idList } from '../lists'
import { isPassed, type Audited } from './audits'
import { createShelf, dropDraft, inAudit } from './shelves'
import type { World } from './parts'
import { homeDistrict, type Member } from './people'
import { isForPlatform } from './roles'
import { districtOf } from './shops'

/**
 * The kind is stored as a number together with its name, while the form may send its id as text.
 * The form's `serviceId` is left out, as it only says which record to change.
 */
interface ActivityData extends Omit<ActivityForm, 'serviceId' | 'serveTypeId'> {
  serveTypeId: number
  serveTypeCh: string
  onlineStatus: ActivityStatus
  views: number
}
export type StoredActivity = Audited & ActivityData

/**
 * `receivers` are those who shall have the coupon, `given` those who got one; the difference is
 * what is still to be handed out.
 */
interface GiftData extends Pick<GiftForm, 'name' | 'serviceId' | 'couponId'> {
  receivers: number[]
  /** Who has received which coupon. */
  given: { memberId: number; couponId: number }[]
}
export type StoredGift = Audited & GiftData

export function createActivities({ ids, people, regions, types, forms, coupons, desks, notices }: World) {
  // Only the second level of the types can be chosen. Each first-level type must have `childs`:
  // `flatMap` would keep an undefined one as an entry, and the search in `publish` would fail on
  // it.
  const kinds = types.ENROLL.flatMap(type => type.childs!)
  /** The coupon of a gift that waits has gone to nobody yet, so that its owner may have deleted it. */
  const couponName = ({ couponId }: GiftData) => coupons.find(couponId)?.name ?? '优惠券已删除'
  const activities = createShelf<ActivityData>(ids, desks, notices, {
    type: 'ENROLL',
    name: '活动',
    notice: 'ENROLL',
    role: () => 'member',
    url: ({ id }) => `/packages/me/addActivity/addActivity?serviceId=${id}`,
    title: ({ serviceName }) => serviceName,
    values: activity => [
      { key: '活动名称', value: activity.serviceName },
      { key: '活动地点', value: activity.address },
    ],
  })
  const gifts = createShelf<GiftData>(ids, desks, notices, {
    type: 'GIFT',
    name: '礼品',
    notice: 'info',
    role: () => 'member',
    url: ({ id }) => `/packages/me/addGift/addGift?giftId=${id}`,
    title: ({ name }) => name,
    values: gift => [
      { key: '礼品名称', value: gift.name },
      { key: '优惠券', value: couponName(gift) },
      { key: '领取人数', value: String(gift.receivers.length) },
    ],
    /** What somebody gives himself waits for another administrator. */
    waits: ({ receivers }, editor) => receivers.includes(editor.id) || !isForPlatform(editor),
    mayPass: checkCoupon,
    /** The coupons go out when the gift has passed, to each receiver once. */
    onChange(gift) {
      if (!isPassed(gift)) return
      // Who is still waiting is worked out before `given` grows. The push below then records them,
      // so that a further change of the same gift grants nothing twice.
      const [coupon, fresh] = [coupons.byId(gift.couponId), waitingFor(gift)]
      fresh.forEach(memberId => coupons.grant(coupon, memberId))
      gift.given.push(...fresh.map(memberId => ({ memberId, couponId: coupon.id })))
    },
  })

  // Compares member and coupon together: with receivers 5 and 6, and coupon 1 given to 5, only 6
  // waits. If the gift changes to coupon 2, both wait again.
  const waitingFor = ({ receivers, couponId, given }: GiftData) =>
    receivers.filter(id => !given.some(one => one.memberId === id && one.couponId === couponId))
  // Runs when a gift is handed in, and serves the shelf as `mayPass`, because the coupon may close
  // or run out for somebody in between. A closed coupon is no obstacle once nobody waits for it.
  function checkCoupon(gift: GiftData) {
    const [coupon, fresh] = [coupons.byId(gift.couponId), waitingFor(gift)]
    if (fresh.length && !coupons.isOpen(coupon)) throw new Refused('优惠券已停用或已过期')
    const names = coupons.goWithout(coupon, fresh).map(id => people.byId(id).nickname)
    // Up to three names are written out in full. Of five, the first three are named and '等5人'
    // follows, which counts all five.
    const others = names.length > 3 ? `等${names.length}人` : ''
    if (names.length) throw new Refused(`${names.slice(0, 3).join('、')}${others}不能再领取这张优惠券`)
  }

  /** Everybody finds it: not while a change waits. */
  const isPublic = (activity: StoredActivity) => isPassed(inAudit(activity))
  /** Joined is who has sent every form of the activity. */
  const joined = ({ id, templateId }: StoredActivity, memberId: number) =>
    templateId.split(',').every(form => forms.submitted(form, id, memberId))
  // Worked out anew from the submitted forms at each call, in the order of `people.members`; no
  // list of participants has to be kept in step.
  const participants = (activity: StoredActivity) => people.members.filter(({ id }) => joined(activity, id))
  /** There is something to do for its publisher until it has ended. */
  function tellOfSignUp(activity: StoredActivity) {
    const { id, memberId, serviceName } = activity
    notices.tell({
      memberId,
      messageType: 'ENROLL',
      relId: id,
      relName: () => activity.serviceName,
      content: `您的活动「${serviceName}」有新的报名。`,
      // A function, as is `relName`, so that the notice follows the activity: once `end` has set
      // the status it counts as settled, without anybody touching it. The content keeps the name
      // from the time of the sign-up.
      state: () =>
        activity.onlineStatus === ActivityStatus.ACTIVITY_ENDED
          ? VerifyStatus.VERIFY_PASSED
          : VerifyStatus.VERIFY_FAILED,
    })
  }

  /** The district where an activity takes place; one that names none is held where its publisher lives. */
  function regionOf({ memberId, address, lal }: StoredActivity) {
    const region = homeDistrict(people.byId(memberId))
    return districtOf(regions, { address, lal }, { address: '', lal: null, region })
  }

  return {
    regionOf,
    records: activities.records,
    own: activities.own,
    of: activities.of,
    find: activities.find,
    byId: activities.byId,
    isPublic,
    joined,
    participants,
    // Creates an activity, or changes the one that `serviceId` names; an empty or zero id means a
    // new one. Status and views are set here and never taken from the form.
    publish(member: Member, form: ActivityForm) {
      const kind = found(
        kinds.find(({ id }) => id === Number(form.serveTypeId)),
        '活动类别',
      )
      // Missing texts become '' and fail the check below. `String` alone would make the word
      // 'undefined' of them, which would pass as filled in.
      const [serviceName, description, templateId, albumPics, detailHtml] = [
        form.serviceName,
        form.description,
        form.templateId,
        form.albumPics,
        form.detailHtml,
      ].map(text => String(text ?? ''))
      if (![serviceName, description, templateId, albumPics, detailHtml].every(Boolean))
        throw new Refused('请填写完整信息')
      if (!forms.areKnown(templateId)) throw new Refused('请选择需要填写的信息')
      const old = form.serviceId ? activities.own(member, Number(form.serviceId)) : undefined
      // Members sign up for what they have read, so a change is possible only before the start.
      if (old && old.onlineStatus !== ActivityStatus.ACTIVITY_WAITING)
        throw movedOn('活动已开始，不能修改', old.onlineStatus)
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
        onlineStatus: ActivityStatus.ACTIVITY_WAITING,
        views: old?.views ?? 0,
      }
      return activities.save(member, data, old?.id)
    },
    start(member: Member, id: number) {
      const activity = activities.own(member, id)
      // A change that still waits for its verdict blocks the start too, even if an earlier version
      // has passed.
      if (!isPublic(activity)) throw new Refused('活动审核通过后才能开始')
      if (activity.onlineStatus !== ActivityStatus.ACTIVITY_WAITING)
        throw movedOn('活动已经开始过', activity.onlineStatus)
      // It runs as it has passed, and nobody can change it any more.
      dropDraft(activity)
      activity.onlineStatus = ActivityStatus.ACTIVITY_RUNNING
    },
    end(member: Member, id: number) {
      const activity = activities.own(member, id)
      // The status moves only from waiting to running to ended. Ending twice, or before the start,
      // is refused.
      if (activity.onlineStatus !== ActivityStatus.ACTIVITY_RUNNING)
        throw movedOn('活动不在进行中', activity.onlineStatus)
      activity.onlineStatus = ActivityStatus.ACTIVITY_ENDED
    },
    /** Takes the answers to one form of an activity. Its publisher hears of a participant once he has sent them all. */
    signUp(member: Member, given: FormSubmission) {
      const activity = activities.byId(Number(given.serviceId))
      const { id, memberId, serviceName: name, albumPics, templateId, onlineStatus } = activity
      if (!isPublic(activity) || onlineStatus !== ActivityStatus.ACTIVITY_RUNNING)
        throw movedOn('活动不在进行中，不能报名', onlineStatus)
      // Compares whole ids: in '112,7' a form '12' is not found, though it is part of the text.
      if (!templateId.split(',').includes(String(given.templateId))) throw new Refused('该活动没有这份表单')
      // Has to be read before the form is stored. With forms '3,4', sending 3 tells nobody,
      // sending 4 tells the publisher, and sending 3 once more stays silent because the member had
      // joined before.
      const wasJoined = joined(activity, member.id)
      // The id from the record replaces the one sent, which may be text, since `joined` looks the
      // answers up by it.
      forms.submit(member.id, { ...given, serviceId: id })
      if (wasJoined || !joined(activity, member.id)) return
      tellOfSignUp(activity)
      notices.interact({ type: 'ENROLL', memberId, actorId: member.id, photo: albumPics.split(',')[0], name })
    },

    gifts: gifts.records,
    couponName,
    giftsOf: gifts.of,
    removeGift: gifts.remove,
    /** Who manages an activity gives its participants coupons of the platform, or his own. */
    give(member: Member, form: GiftForm) {
      const old = form.giftId ? gifts.own(member, form.giftId) : undefined
      const activity = activities.own(member, Number(form.serviceId))
      const coupon = coupons.byId(Number(form.couponId))
      if (coupon.role !== 'admin' && coupon.memberId !== member.id) throw new Refused('请选择平台的优惠券')
      // A member listed twice would otherwise pass `waitingFor` twice and receive two coupons.
      const receivers = [...new Set(idList(form.memberIds))]
      // An empty list is asked about separately, because `every` is true for it.
      if (!form.name || !receivers.length || !receivers.every(id => joined(activity, id)))
        throw new Refused('请选择参加了活动的用户')
      const data: GiftData = {
        name: String(form.name),
        serviceId: activity.id,
        couponId: coupon.id,
        receivers,
        given: old?.given ?? [],
      }
      // Comes before saving, so that a refused gift leaves nothing behind. `given` was carried
      // over from the old gift, so those who already have this coupon are not checked again.
      checkCoupon(data)
      return gifts.save(member, data, old?.id)
    },
  }
}
export type Activities = ReturnType<typeof createActivities>
