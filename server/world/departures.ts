/** Members who close their account: what others still rely on or is still theirs keeps them, the rest ends with them. */
import { MallOrderStatus } from '../../src/types/orders'
import { yuan } from '../format'
import { isUndecided } from './afterSales'
import { sumOf } from './ledger'
import type { World } from './parts'
import type { Member } from './people'
import { canTake, isOver } from './serviceOrderSteps'

const { ORDER_UNPAID, ORDER_PAID, ORDER_SHIPPED } = MallOrderStatus

export function createDepartures({
  people,
  shops,
  workmen,
  bills,
  orders,
  serviceOrders,
  afterSales,
  refunds,
  ledger,
}: Pick<
  World,
  'people' | 'shops' | 'workmen' | 'bills' | 'orders' | 'serviceOrders' | 'afterSales' | 'refunds' | 'ledger'
>) {
  /** The goods orders that a member has bought or sold. */
  const ordersOf = ({ id }: Member, ...states: MallOrderStatus[]) =>
    orders.all.filter(({ memberId, shop, status }) => [memberId, shop.memberId].includes(id) && states.includes(status))

  return {
    /** Why a member can't go yet, in words for him. */
    obstacles(member: Member) {
      const services = serviceOrders
        .all()
        .filter(({ member: customer, workman }) => [customer, workman?.member].includes(member))
        .filter(order => !isOver(order))
        .filter(({ fees }) => fees.some(({ refundTime }) => !refundTime))
      const asked = afterSales.all.filter(isUndecided).filter(({ sellerId }) => sellerId === member.id)
      const due = refunds.all
        .filter(({ memberId, seller }) => [memberId, seller?.memberId].includes(member.id))
        .filter(({ applyId }) => refunds.isDue(applyId))
      const earned = sumOf(ledger.of(member).filter(({ place }) => place !== 'paid'))
      const counts: [count: number, what: string][] = [
        [ordersOf(member, ORDER_PAID, ORDER_SHIPPED).length, '笔商品订单未完成'],
        [services.length, '笔服务订单未完成'],
        [asked.length + due.length, '笔退款未处理完'],
      ]
      return [
        ...counts.filter(([count]) => count).map(([count, what]) => `${count}${what}`),
        ...(earned > 0 ? [`￥${yuan(earned)}收益未提现到账`] : []),
      ]
    },
    leave(member: Member) {
      // Nobody can buy from somebody who is gone, nor pay for what he has ordered, nor work for him.
      for (const { bill, memberId } of ordersOf(member, ORDER_UNPAID))
        if (bill.status === 'wait') bills.cancel(bill.billOrderId, people.byId(memberId))
      for (const order of serviceOrders.all())
        if (order.member === member && !order.workman && canTake('cancel', order))
          serviceOrders.cancel(member, order.orderId, '客户已注销账号')
      for (const shop of shops.of(member.id)) shop.closedReason = '店主已注销账号，店铺停止营业'
      const workman = workmen.of(member)
      people.remove(member)
      Object.assign(workman, { closedFor: '师傅已注销账号，停止接单', name: member.nickname, photo: member.icon })
    },
  }
}

export type Departures = ReturnType<typeof createDepartures>
