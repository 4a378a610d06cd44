/** Announcements, and what others did with the goods, services, posts and activities of the sample accounts. */
import type { InteractionType, SystemMessageType } from '../../src/types/messages'
import { VerifyStatus } from '../../src/types/options'
import { roleTable, type RoleName } from '../../src/types/user'
import { at, day, hour } from '../clock'
import { seeded } from '../random'
import type { World } from './parts'
import { neighbours, sampleAccounts } from './peopleSamples'
import { isWorking } from './roles'

const { VERIFY_FAILED, VERIFY_PASSED } = VerifyStatus
const announcements = [
  '平台将于今晚23:00至次日1:00进行系统升级，期间部分功能可能受影响。',
  '新一期商学院课程已上线，快来学习开店技巧吧。',
  '您有一张优惠券即将到期，记得使用哦。',
  '社区集市本周六开市，欢迎前来逛逛。',
  '请勿向任何人透露短信验证码，谨防诈骗。',
  '发票抬头可以在“我的”中提前填好。',
]
/** Verdicts on things of which the sample has none that was audited, for those who hold one of the roles. */
const audits: [messageType: SystemMessageType, roles: RoleName[], content: string, verifyStatus: VerifyStatus][] = [
  ['LOCAL_SERVICE_PUBLISH', ['member'], '您发布的本地信息已通过审核。', VERIFY_PASSED],
  ['ENROLL', ['admin', 'regionAdmin'], '您的活动有新的报名，请及时确认。', VERIFY_FAILED],
  ['PRODUCT_PUBLISH', ['business'], '您的商品未通过审核：主图含有联系方式。', VERIFY_FAILED],
  ['SHOP', ['business'], '您的店铺资料已通过审核。', VERIFY_PASSED],
  ['MEMBER_LIVE', ['business'], '您的直播账号未通过审核：分享链接无法打开。', VERIFY_FAILED],
  ['COLLEGE_ARTICLE', ['business', 'workman'], '您的文章未通过审核：请补充配图。', VERIFY_FAILED],
  ['SERVICE_PUBLISH', ['workman'], '您的服务未通过审核：请写明收费标准。', VERIFY_FAILED],
  ['ARTISAN_WORKMAN', ['workman'], '您的从业资质已通过审核。', VERIFY_PASSED],
  ['DESIGNER_WORKMAN', ['designer'], '您的设计师资质已通过审核。', VERIFY_PASSED],
]
const actions: InteractionType[] = ['FAVORITE', 'THUMBUP', 'COMMENT', 'SHARE', 'ENROLL']

export function fillNotices({ people, notices, goods, services, localPosts, activities }: World) {
  const random = seeded(41)
  const others = neighbours(people)
  for (const { id, roles } of sampleAccounts(people)) {
    const own = roles.filter(isWorking)
    const told: Parameters<typeof notices.tell>[0][] = [
      ...audits
        .filter(([, holders]) => holders.some(role => roles.includes(role)))
        .map(([messageType, , content, verifyStatus]) => ({
          memberId: id,
          messageType,
          content,
          about: { verifyStatus },
        })),
      ...own.map(rel => {
        const content = `您在${roleTable[rel].name}账户充值的保证金未到账，请核对转账信息。`
        return {
          memberId: id,
          messageType: 'DEPOSIT_MANUAL' as const,
          rel,
          content,
          about: { verifyStatus: VERIFY_FAILED },
        }
      }),
      ...Array.from({ length: 23 }, (_, index) => {
        const content = announcements[index % announcements.length]
        return { memberId: id, messageType: 'info' as const, content }
      }),
    ]
    told.forEach((notice, index) => at(Date.now() - (index + 0.6) * 0.6 * day, () => notices.tell(notice)))
    const wares = goods.records.filter(({ memberId }) => memberId === id)
    const offered = services
      .all()
      .filter(({ memberId }) => memberId === id)
      .map(service => services.view(service))
    const posts = localPosts.all().filter(({ member }) => member.id === id)
    const things = wares.length
      ? wares
      : (offered.length ? offered : posts.map(post => localPosts.view(post))).map(({ serviceName, pic }) => ({
          name: serviceName,
          pic,
        }))
    const events = activities.records
      .filter(({ memberId }) => memberId === id)
      .map(({ serviceName, albumPics }) => ({ name: serviceName, pic: albumPics }))
    for (let index = 0; index < 22 * actions.length; index++) {
      const type = actions[index % actions.length]
      const choice = type === 'ENROLL' ? events : things
      if (!choice.length) continue
      const { name, pic } = choice[Math.floor(index / 8) % choice.length]
      const interaction = { type, memberId: id, actorId: random.pick(others).id, photo: pic, name }
      at(Date.now() - (index + 1) * 5 * hour, () => notices.interact(interaction))
    }
  }
}
