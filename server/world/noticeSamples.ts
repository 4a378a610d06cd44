/** Announcements, and what others did with the goods, services, posts and activities of the sample accounts. */
import type { InteractionType } from '../../src/types/messages'
import { VerifyStatus } from '../../src/types/options'
import { at, day, hour } from '../clock'
import { seeded } from '../random'
import { byKey, groupsOf } from '../sums'
import type { World } from './parts'
import { neighbours, sampleAccounts } from './peopleSamples'

const { VERIFY_FAILED, VERIFY_PASSED } = VerifyStatus
const announcements = [
  '平台将于今晚23:00至次日1:00进行系统升级，期间部分功能可能受影响。',
  '新一期商学院课程已上线，快来学习开店技巧吧。',
  '您有一张优惠券即将到期，记得使用哦。',
  '社区集市本周六开市，欢迎前来逛逛。',
  '请勿向任何人透露短信验证码，谨防诈骗。',
  '发票抬头可以在“我的”中提前填好。',
]
const actions: InteractionType[] = ['FAVORITE', 'THUMBUP', 'COMMENT', 'SHARE', 'ENROLL']

/**
 * Has to run after the samples that fill the desks, goods, services, posts and activities, since
 * it only reads what they have left there.
 */
export function fillNotices({ desks, people, notices, goods, services, localPosts, activities }: World) {
  const random = seeded(41)
  const others = neighbours(people)
  const [sold, written] = [services.all(), localPosts.all()]
  /** The records on all desks, by their owner. */
  const audited = byKey(
    [...desks.values()].flatMap(({ verdict }) => verdict?.records.map(record => ({ verdict, record })) ?? []),
    ({ record }) => record.memberId,
  )
  for (const { id } of sampleAccounts(people)) {
    const known = new Set(notices.platformOf(id).map(({ relId }) => relId))
    /** What was refused him last, then what has passed last, of each kind; other samples have told of some. */
    const verdicts = [VERIFY_FAILED, VERIFY_PASSED].flatMap(state => {
      // A refusal counts only with its reason and a pass only without one; a record that mixes the
      // two is left out.
      const decided = (audited.get(id) ?? []).filter(
        ({ record }) => record.verifyStatus === state && !!record.rejectDescribe === (state === VERIFY_FAILED),
      )
      // Only the first record of a group is told; if he knows it already, the group tells nothing.
      // The telling is wrapped in a function, so that it runs once the clock is set.
      return groupsOf(decided, ({ verdict }) => verdict).flatMap(([{ verdict, record }]) =>
        known.has(record.id) ? [] : () => verdict.tell(record.id),
      )
    })
    const told = [
      ...verdicts,
      ...Array.from({ length: 23 }, (_, index) => {
        const content = announcements[index % announcements.length]
        return () => notices.tell({ memberId: id, messageType: 'info', content })
      }),
    ]
    // Verdicts come first and so are the newest. The times are 0.36, 0.96, 1.56 and 2.16 days ago
    // and so on; as a list never opened counts as seen two days back, about three start unread.
    told.forEach((tell, index) => at(Date.now() - (index + 0.6) * 0.6 * day, tell))
    const wares = goods.records.filter(({ memberId }) => memberId === id)
    const offered = sold.filter(({ memberId }) => memberId === id)
    const posts = written.filter(({ member }) => member.id === id)
    const named = (things: { id: number; serviceName: string; albumPics: string }[]) =>
      things.map(({ id, serviceName, albumPics }) => ({ id, name: serviceName, pic: albumPics.split(',')[0] }))
    // Goods go before services, and services before posts. The id of a post is set after the
    // spread, so that it wins over one from the view.
    const things = wares.length
      ? wares
      : named(offered.length ? offered : posts.map(post => ({ ...localPosts.view(post), id: post.id })))
    const events = named(activities.records.filter(({ memberId }) => memberId === id))
    for (let index = 0; index < 22 * actions.length; index++) {
      const type = actions[index % actions.length]
      const choice = type === 'ENROLL' ? events : things
      if (!choice.length) continue
      // Eight turns in a row concern the same thing: 0 to 7 the first, 8 to 15 the second, then
      // round again.
      const { id: thingId, name, pic } = choice[Math.floor(index / 8) % choice.length]
      const interaction = { type, memberId: id, actorId: random.pick(others).id, thingId, photo: pic, name }
      // `mark` drops a like that the same neighbour has already given the same thing, so fewer
      // than 110 may remain.
      at(Date.now() - (index + 1) * 5 * hour, () =>
        notices[type === 'FAVORITE' || type === 'THUMBUP' ? 'mark' : 'interact'](interaction),
      )
    }
  }
}
