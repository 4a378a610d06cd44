/** The yearly cards on sale, with what they bring, and who has paid for them. */
import dayjs from 'dayjs'
import { UserType } from '../../src/types/user'
import { at } from '../clock'
import type { Card } from './memberships'
import type { World } from './parts'
import { pictureOf } from './pictureSamples'
import { vipRate } from './prices'

/** What a holder has that others don't; nothing is promised that this platform doesn't do. */
const equities: Record<Card['type'], string> = {
  [UserType.vip]: `
会员专享价 全场商品享${vipRate * 10}折
用券更省 会员价上再用券
低价优先 总按更低的价
省钱有数 订单写明省多少
会员徽章 昵称旁亮出身份
续费顺延 到期日往后延`,
  [UserType.seller]: `
自购省钱 自己下单也有佣金
分享赚钱 下单赚佣金
发表文章 文中带好物 在商学院发表文章，文中可以关联商品，读者点开就能买。
专属海报 一键生成 商品和店铺都能生成带您推广码的海报，长按就能保存。
让利优惠 优惠自己定 从佣金里让出几成，好友少付，更愿意下单。
佣金提现 出账后随时申请 订单完成、平台出账后，佣金就可以申请提现。
专属橱窗 好物一键上架`,
}

const card = (type: Card['type'], name: string, price: number, oldPrice: number): Card => ({
  // Known to the pages that sell the cards.
  skuId: type,
  type,
  name,
  price,
  oldPrice,
  equity: equities[type]
    .trim()
    .split('\n')
    .map((line, index) => {
      const [text, subText, description = subText] = line.split(' ')
      return { id: index + 1, icon: pictureOf(text, '权益'), text, subText, description }
    }),
})

export function fillMemberships({ people, bills, memberships }: World) {
  memberships.cards.push(card(UserType.vip, '会员年卡', 19900, 29900), card(UserType.seller, '创客年卡', 39900, 59900))

  for (const { type, skuId } of memberships.cards)
    for (const member of people.members.filter(({ roles }) => roles.includes(type === UserType.vip ? 'vip' : 'seller')))
      for (const months of [20, 8])
        at(dayjs().subtract(months, 'month').toDate(), () => {
          const { billOrderId } = memberships.apply(member, { skuId, region: '430102', position: '430102' })
          bills.pay(billOrderId, member)
        })
}
