/** The yearly cards on sale, with what they bring, and who has paid for them. */
import dayjs from 'dayjs'
import { UserType } from '../../src/types/user'
import { at } from '../clock'
import type { Card } from './memberships'
import type { World } from './parts'
import { pictureOf } from './pictureSamples'

const equities: Record<Card['type'], string> = {
  [UserType.vip]: `
会员专享价 全场商品享会员折扣
限时秒杀 秒杀提前十分钟
极速退款 退款原路退回
节日福利 节日商品提前购买
运费减免 指定商品免运费
会员活动 优先报名线下活动
积分加倍 购物积分双倍累计
服务优惠 到家服务享会员价
生日礼 生日当月领专属礼券
专属客服 七天在线，优先接待`,
  [UserType.seller]: `
自购省钱 自己购买立减佣金
分享赚钱 下单即得佣金
新手培训 课程免费学 商学院的全部课程免费学习，跟着资深创客做成第一单。
专属海报 一键生成 商品、店铺和橱窗都能生成带您推广码的海报，长按即可分享。
运营指导 一对一答疑 运营顾问在工作日一对一解答选品、推广和售后问题。
快速结算 佣金按月结算 买家确认收货后佣金入账，每月都可以申请提现。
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
