/** The yearly cards that make their buyers members or promoters. */
import dayjs from 'dayjs'
import type { VipApply, VipEquity } from '../../src/types/memberships'
import { UserType } from '../../src/types/user'
import { now } from '../clock'
import { Refused, found } from '../refused'
import type { Bill } from './bills'
import type { Member } from './people'
import { district } from './regions'
import type { World } from './parts'

type CardType = UserType.vip | UserType.seller

export interface Card {
  skuId: number
  type: CardType
  name: string
  /** In cents. */
  price: number
  oldPrice: number
  equity: VipEquity[]
}

/** One paid year. */
interface Opening {
  memberId: number
  type: CardType
  bill: Bill
  expireTime: Date
}

export function createMemberships({ bills, qualifications }: World) {
  const cards: Card[] = []
  const openings: Opening[] = []
  const places = new Map<number, Pick<VipApply, 'region' | 'position'>>()

  const expireTime = (member: Member, type: CardType) =>
    openings.filter(one => one.memberId === member.id && one.type === type).at(-1)?.expireTime

  const roleOf = (type: CardType) => (type === UserType.vip ? 'vip' : 'seller')
  const isBarred = (member: Member, { type }: Card) => qualifications.isBarred(member, roleOf(type))

  /** A further year begins where the present one ends. */
  function opened(member: Member, { type }: Card, bill: Bill) {
    const from = dayjs(Math.max(+(expireTime(member, type) ?? 0), +bill.payTime!))
    openings.push({ memberId: member.id, type, bill, expireTime: from.add(1, 'year').toDate() })
    qualifications.grant(member, roleOf(type))
  }

  /** The bill for a year of a card; the card holds once it is paid. */
  function apply(member: Member, { skuId, region, position }: VipApply) {
    const chosen = found(
      cards.find(card => card.skuId === Number(skuId)),
      '会员卡',
    )
    if (isBarred(member, chosen)) throw new Refused(`您的入驻未通过审核，不能购买${chosen.name}`)
    const message = '请选择所在地区和入驻云仓'
    places.set(member.id, { region: district(region, message), position: district(position, message) })
    return bills.open({
      memberId: member.id,
      amount: () => chosen.price,
      title: () => chosen.name,
      type: 'V',
      isAsked: () => !isBarred(member, chosen),
      onPaid: bill => opened(member, chosen, bill),
    })
  }

  return {
    cards,
    apply,
    place: (member: Member) => places.get(member.id) ?? { region: '', position: '' },
    /** The cards that a member holds now, by the end of their validity; none counts without its role. */
    held: (member: Member) =>
      cards.flatMap(({ type }) => {
        const end = expireTime(member, type)
        return end && end > now() && member.roles.includes(roleOf(type)) ? { type, expireTime: end } : []
      }),
    /** Every year that a member has paid, newest first. */
    openings: (member: Member) => openings.filter(one => one.memberId === member.id).reverse(),
  }
}
export type Memberships = ReturnType<typeof createMemberships>
