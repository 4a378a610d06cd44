/** The sample promoters: who they are, whom they have brought, and what they recommend at which discount. */
import type { RoleName } from '../../src/types/user'
import { minute } from '../clock'
import { dateText } from './coupons'
import type { World } from './parts'
import { neighbours } from './peopleSamples'
import { isPromoter } from './roles'

const newcomers: [nickname: string, ...roles: RoleName[]][] = [
  ['小满妈妈的菜篮子', 'vip', 'seller'],
  ['老谭尝鲜', 'seller'],
  ['阿杰测评', 'vip', 'seller'],
  ['湘江夜跑团团长', 'seller'],
  ['一只橘猫的客厅', 'seller'],
  ['周末去露营', 'vip', 'seller'],
  ['玉兰路读书会', 'seller'],
  ['唐姐的针线盒', 'seller'],
  ['绿萝救助站', 'seller'],
  ['大学城省钱小队', 'seller'],
  ['林间设计', 'designer'],
  ['方圆工作室', 'designer'],
  ['秋天的桂花', 'vip'],
  ['骑车去看海'],
  ['早睡的阿敏', 'vip'],
]
/** How many goods each promoter recommends: the first has enough to turn pages. */
const recommended = [7, 2, 1, 3, 0, 2, 1, 4]

export function invitePromoters({ people }: World) {
  newcomers.forEach(([nickname, ...roles], index) =>
    people.addMember(`136${String(30000000 + index * 5417).slice(0, 8)}`, nickname, roles),
  )
  // The first promoter has brought more people than a page holds, the second a few, and the others nobody.
  const [first, second] = people.members.filter(isPromoter)
  const [, ...others] = neighbours(people)
  others.forEach((member, index) => {
    member.createTime = new Date(+member.createTime - ((index * 397) % 900) * minute)
    const isCustomer = member.roles.includes('vip') && !isPromoter(member)
    if (index % 3 === 0 || isCustomer) member.referrerId = first.id
    else if (index % 16 === 1) member.referrerId = second.id
  })
}

export function fillShowcases({ people, goods: shelf, coupons }: World) {
  const wares = shelf.forSale().filter(({ commissionRate }) => commissionRate)
  const gone = shelf.records.filter(({ onSale }) => !onSale)
  const today = dateText(0)
  const promoters = people.members.filter(isPromoter)
  promoters.forEach((promoter, number) => {
    const own = shelf.favourites(promoter.id)
    for (const goods of gone.slice(number % 3, (number % 3) + 2)) shelf.keep(promoter.id, goods.id)
    const start = (number * 13) % (wares.length - 26)
    for (const goods of wares.slice(start, start + 9 + ((number * 5) % 17))) shelf.keep(promoter.id, goods.id)
    const chosen = [...own.values()].reverse().filter(({ goodsId }) => shelf.isSaleable(shelf.byId(goodsId)))
    chosen.slice(0, recommended[number % recommended.length]).forEach(entry => (entry.isRecommended = true))
    chosen.slice(2, 2 + ((number + 2) % 4)).forEach(entry => (entry.isTop = true))

    // Every second thing that he could recommend costs his customers less, by a yuan at the least.
    coupons.issued
      .filter(
        ({ role, memberId, validEndDate }) => role === 'seller' && memberId === promoter.id && validEndDate > today,
      )
      .forEach(({ discount, scope }, place) => {
        const reduced = wares.filter(
          ({ skus, commissionRate }, index) =>
            index % 16 === place * 2 && skus[0].price * commissionRate * discount >= 100 * 1000,
        )
        scope.product = reduced.map(({ id }) => id).join()
      })
  })
}
