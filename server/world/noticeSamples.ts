/** Announcements, visits, and what others did with the goods that the sample accounts sell or bought. */
import type { InteractionType } from '../../src/types/messages'
import { seeded } from '../random'
import type { GoodsShelf } from './goods'
import type { Notices } from './notices'
import type { Orders } from './orders'
import type { People } from './people'

const day = 86400_000
const announcements = [
  '平台将于今晚23:00至次日1:00进行系统升级，期间部分功能可能受影响。',
  '新一期商学院课程已上线，快来学习开店技巧吧。',
  '您有一张优惠券即将到期，记得使用哦。',
  '社区集市本周六开市，欢迎前来逛逛。',
  '请勿向任何人透露短信验证码，谨防诈骗。',
  '您的积分已更新，可在“我的”中查看。',
]
const actions: InteractionType[] = ['FAVORITE', 'THUMBUP', 'COMMENT', 'SHARE', 'ENROLL']

export function fillNotices(people: People, notices: Notices, goods: GoodsShelf, orders: Orders) {
  const random = seeded(41)
  const [accounts, others] = [people.members.slice(0, 11), people.members.slice(11)]
  for (const { id } of accounts) {
    for (let index = 0; index < 23; index++) {
      const time = new Date(Date.now() - (index + 0.6) * 2 * day)
      notices.tell({ memberId: id, messageType: 'info', content: announcements[index % announcements.length], time })
    }
    const own = goods.records.filter(record => record.memberId === id)
    const bought = orders.all
      .filter(order => order.memberId === id)
      .flatMap(order => order.lines.map(line => line.goods))
    const things = own.length ? own : bought
    for (let index = 0; things.length && index < 22 * actions.length; index++) {
      const { name, pic } = things[Math.floor(index / 8) % things.length]
      const time = new Date(Date.now() - (index + 1) * 5 * 3600_000)
      const type = actions[index % actions.length]
      notices.interact({ type, memberId: id, actorId: random.pick(others).id, photo: pic, name, time })
    }
  }
}
