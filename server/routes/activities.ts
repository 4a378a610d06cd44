/*
 * Answers the calls about activities and the gifts that come with them: public lists and details
 * for visitors, and management lists and commands for those who publish them. Reads fetch stored
 * records from the world, narrow them by the call's parameters and turn them into rows just before
 * paging, so filters work on stored fields and not on the names sent out. Visitors get the stored
 * activity, while those who manage it get the result of `asWritten`, and this choice has to be the
 * same for the search and for the row. The changing routes hand straight over to
 * `world.activities` and answer 1 once that returns without throwing.
 */
import type { Activity, ActivitySignUp, Gift } from '../../src/types/activities'
import { administrators } from '../../src/types/user'
import type { Call, Routes } from '../kit'
import { idList } from '../lists'
import { Refused } from '../refused'
import { matches } from '../search'
import type { StoredActivity, StoredGift } from '../world/activities'
import { isPassed } from '../world/audits'
import { isSameCity } from '../world/places'
import { idInRole, mainRole } from '../world/roles'
import { asWritten } from '../world/shelves'
import { uploadRows } from '../world/uploads'
import { inState } from './qualifications'
import { tied } from './ties'

/** The fixed category under which users are shown all activities. */
const everyKind = 61

/** Who manages it reads it as he has written it. */
function activityRow({ world, member }: Call, activity: StoredActivity, written = activity): Activity {
  // These four are taken out so that the spread below cannot send them under their stored names.
  // The id returns as `serviceId` and the views as `viewCounts`, while the publisher is shown
  // through his number in his main role instead of his member id.
  const { id, memberId, createTime, views, ...fields } = written
  const publisher = world.people.byId(memberId)
  const publisherId = idInRole(publisher, mainRole(publisher))
  return {
    ...fields,
    serviceId: id,
    hasPassed: isPassed(activity),
    pic: written.albumPics.split(',')[0],
    signUps: world.activities.participants(activity).length,
    viewCounts: views,
    enrollStatus: member && world.activities.joined(activity, member.id) ? 1 : 0,
    adminId: publisherId,
    workmanId: publisherId,
    icon: publisher.icon,
    nickname: publisher.nickname,
  }
}

function activityDetail(call: Call): Activity {
  const { activities } = call.world
  const activity = activities.byId(call.id())
  // `includes` compares by identity, so this holds only as long as `byId` and `of` hand out the
  // same object for an activity. A copy from either would turn its manager into a visitor.
  const isManaged = !!call.member && activities.of(call.member).includes(activity)
  if (!isManaged && !activities.isPublic(activity)) throw new Refused('这个活动还没有公开')
  const written = isManaged ? asWritten(activity) : activity
  // A product that is no longer found becomes an empty list and drops out: of three ids with one
  // unknown, two goods remain. With none left, the spread of 0 below adds no `giftProduct` at all.
  const goods = idList(written.productIds).flatMap(id => call.world.goods.find(id) ?? [])
  // Who manages it looks at it for other reasons.
  if (!isManaged) activity.views++
  // The row is built after the count has gone up, so a visitor's own visit is included: with 7
  // views stored he reads 8.
  return {
    ...activityRow(call, activity, written),
    albumPicsUpload: uploadRows(written.albumPics),
    detailHtmlUpload: uploadRows(written.detailHtml),
    pics: goods.map(({ pic }) => pic).join(','),
    ...(goods.length && {
      giftProduct: {
        remarks: '参加活动即可领取，数量有限',
        list: goods.map(({ id, pic, name }) => ({ productId: id, pic, name })),
      },
    }),
  }
}

/**
 * The activity's name is looked up for each row and not stored with the gift, so a renamed
 * activity shows its present name here.
 */
function giftRow({ world }: Call, gift: StoredGift): Gift {
  const { id, name, serviceId, couponId, receivers, verifyStatus, hasPassed, rejectDescribe } = gift
  return {
    giftId: id,
    name,
    type: 1,
    typeCh: '活动',
    giftType: 1,
    giftTypeCh: '优惠券',
    serviceId,
    serviceName: world.activities.byId(serviceId).serviceName,
    couponId,
    couponName: world.activities.couponName(gift),
    memberIds: receivers.join(','),
    verifyStatus,
    hasPassed,
    rejectDescribe,
  }
}

export const activityRoutes: Routes = {
  'GET /mall/service/enroll/list': call => {
    // A missing kind, 0 and `everyKind` all leave the filter by category off, and an empty region
    // does the same for the city.
    const [kind, region] = [call.number('serveTypeId'), call.text('region')]
    const activities = call.world.activities.records
      .filter(call.world.activities.isPublic)
      .filter(activity => !kind || kind === everyKind || activity.serveTypeId === kind)
      .filter(activity => !region || isSameCity(call.world.activities.regionOf(activity), region))
      .filter(({ serviceName }) => matches(call.text('keywords'), serviceName))
    return call.pageOf(activities, activity => activityRow(call, activity))
  },
  'GET /mall/service/enroll/pub/list': call => {
    // Compared with `undefined` and not tested for truth, because 0 has to work as a status to
    // filter by.
    const status = call.number('status')
    const activities = inState(call, call.world.activities.of(call.me))
      .filter(activity => status === undefined || activity.onlineStatus === status)
      .filter(activity => matches(call.text('keywords'), asWritten(activity).serviceName))
    // The third argument matters: without it the row would fall back to the stored version, and a
    // search could hit a name that the row does not show.
    return call.pageOf(activities, activity => activityRow(call, activity, asWritten(activity)))
  },
  'GET /mall/service/enroll/detail/:id': activityDetail,
  'GET /mall/service/enroll/detail/signup/:id': call => {
    const { activities, forms } = call.world
    const activity = activities.own(call.me, call.id())
    const ties = tied(call, 'member')
    // With `checkFlag` 1 only participants among the caller's ties remain; with another value or
    // none they all stay and `checked` tells them apart.
    const participants = activities
      .participants(activity)
      .filter(
        ({ id, nickname }) =>
          matches(call.text('keywords'), nickname) && (call.number('checkFlag') !== 1 || ties.has(id)),
      )
    return call.pageOf(participants, ({ id, icon, nickname }): ActivitySignUp => {
      const datas = forms.answers(activity.id, id)
      return { memberId: id, icon, nickname, datas, checked: ties.has(id) }
    })
  },
  'POST /mall/service/publish/enroll': call => {
    // Arguments are evaluated first, so the check of the role comes before anything is published.
    call.world.activities.publish(call.need(...administrators), call.body)
    return 1
  },
  'PUT /mall/service/enroll/puton/:id': call => {
    call.world.activities.start(call.me, call.id())
    return 1
  },
  'PUT /mall/service/enroll/putoff/:id': call => {
    call.world.activities.end(call.me, call.id())
    return 1
  },

  'GET /mall/service/gift/list': call => {
    const giftId = call.number('giftId')
    // The written version is taken before the search, so that the filter and the row see the same
    // name.
    const gifts = inState(call, call.world.activities.giftsOf(call.me))
      .map(asWritten)
      .filter(({ id, name }) => (!giftId || id === giftId) && matches(call.text('keywords'), name))
    return call.pageOf(gifts, gift => giftRow(call, gift))
  },
  'POST /mall/service/add/gift': call => {
    call.world.activities.give(call.need(...administrators), call.body)
    return 1
  },
  'PUT /mall/service/del/gift/:id': call => {
    call.world.activities.removeGift(call.me, call.id())
    return 1
  },
}
