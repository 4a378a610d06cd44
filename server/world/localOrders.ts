/** Orders from the menu of a local shop: several of its services at once, brought to the customer or fetched by him. */
import { ServicePlace, type LocalOrderLine, type LocalOrderSubmit } from '../../src/types/services'
import {
  AppointmentReply,
  ServiceFlowCode as Flow,
  ServiceOrderStatus as Status,
  ServiceOrderType as Type,
} from '../../src/types/serviceOrders'
import { expectRead } from '../amounts'
import { yuan } from '../format'
import { Refused } from '../refused'
import { sum } from '../sums'
import type { CouponLine } from './coupons'
import type { World } from './parts'
import { addressOf, type Member } from './people'
import { isSameCity } from './places'
import { chosenSkus, orderedGoods, priceOf } from './serviceBookings'
import type { OrderPayments } from './serviceOrderPayments'
import { homeOf } from './serviceOrderRecords'
import { flowStep, type OrderRegister } from './serviceOrderRegister'

/** In cents; who fetches his meal pays for its packing alone. */
export const packing = 200
/**
 * In cents as well; it is added to what is due unless the meal is fetched.
 */
const delivery = 90

/**
 * Both methods go through read and priced, so the coupon lines given out beforehand are built just
 * like those discounted when the order is placed.
 */
export function createLocalOrders({ add }: OrderRegister, { charge }: OrderPayments, { services, coupons }: World) {
  /** What has been chosen, as it is sold now. */
  function read(lines: LocalOrderLine[]) {
    // Only ids, quantity and note come from the customer; the name and the price are looked up.
    const chosen = lines.map(({ serviceId, skuId, quantity, note }) => {
      // The test for doubles below compares these objects by identity, so it relies on byId giving
      // the same object for the same id.
      const service = services.byId(serviceId)
      if (!services.isOnMenu(service) || !services.isPublic(service))
        throw new Refused(`${service.serviceName}已下架，请返回店铺重新选择`)
      const [line] = chosenSkus(service, [{ skuId, quantity }])
      // A missing note becomes an empty text, which keeps its dish out of the remarks later on.
      return { ...line, note: String(note ?? '').slice(0, 100) }
    })
    // Two lines of the same dish would get round its limit.
    if (new Set(chosen.map(({ service }) => service)).size < chosen.length) throw new Refused('同一商品只能选择一次')
    return chosen
  }
  // Amounts are in cents: one portion at 16 yuan makes a line of 1600.
  const priced = (chosen: ReturnType<typeof read>) =>
    chosen.map(({ service, sku, quantity }): CouponLine => ({
      serviceId: service.serviceId,
      shopId: services.shopOf(service)?.id,
      ownerId: service.memberId,
      amount: priceOf([{ sku, quantity }]),
    }))

  return {
    couponLines: (lines: LocalOrderLine[]) => priced(read(lines)),
    submitLocal(member: Member, { lines, address: wanted, couponIds, payAmount }: LocalOrderSubmit) {
      const chosen = read(lines)
      if (!chosen.length) throw new Refused('请选择下单商品')
      // This needs the test for an empty list above. The first dish lends its shop, place and
      // service type to the whole order, which holds because the next test admits one workman
      // only.
      const [{ service: first }] = chosen
      const { workman } = first
      if (chosen.some(({ service }) => service.workman !== workman)) throw new Refused('每次只能在一家店铺下单')
      // The reason for being closed doubles as the text of the refusal.
      if (workman.closedFor) throw new Refused(workman.closedFor)
      if (workman.member.id === member.id) throw new Refused('不能购买自己的服务')
      const isFetched = wanted === '自取'
      // It stays undefined for a fetched meal, which skips the test of the city and leaves the
      // order without a site.
      const address = isFetched ? undefined : addressOf(member, wanted)
      if (!isFetched && !address) throw new Refused('请选择配送地址')
      if (address && !isSameCity(address.region, first.place.region))
        throw new Refused('该地址不在店铺所在的城市，无法配送，请换一个地址或选择自取')

      const couponLines = priced(chosen)
      const fee = isFetched ? 0 : delivery
      const off = sum(coupons.discount(member, couponIds, couponLines))
      // One dish at 16 yuan, delivered and without a coupon, comes to 1600 - 0 + 200 + 90 = 1890;
      // fetched, it comes to 1800.
      const due = sum(couponLines, ({ amount }) => amount) - off + packing + fee
      expectRead(payAmount, due, '请返回店铺重新结算')
      // This follows the tests above, so an order that they refuse uses up no coupon.
      if (couponIds.length) coupons.use(member, couponIds, couponLines)

      // Portions are counted, not lines: two of one dish and one of another put a 3 into the
      // title.
      const count = sum(chosen, ({ quantity }) => quantity)
      const notes = chosen.filter(({ note }) => note)
      const need = add({
        member,
        type: Type.SERVICE_TYPE_APPOINTED,
        status: Status.SERVICE_WAIT_PAY,
        title: count > 1 ? `${first.serviceName}等${count}份` : first.serviceName,
        remarks: notes.map(({ service, note }) => `${service.serviceName}：${note}`).join('\n'),
        serveType: first.serveTypeId,
        ...(address && { site: homeOf(address) }),
        named: [{ workman, accepted: AppointmentReply.APPOINTMENT_OPEN }],
        tenderLimit: 1,
        goods: orderedGoods(chosen),
        servicePlace: isFetched ? ServicePlace.inShop : ServicePlace.atCustomer,
        meal: { shop: services.shopOf(first), lines: chosen, minutes: 40, couponIds },
        answers: [
          { key: '取餐方式', value: isFetched ? '自取' : '配送' },
          { key: '打包费', value: `￥${yuan(packing)}` },
          ...(fee ? [{ key: '配送费', value: `￥${yuan(fee)}` }] : []),
          ...(off ? [{ key: '优惠券', value: `-￥${yuan(off)}` }] : []),
        ],
      })
      need.flows.push(flowStep(Flow.FLOW_ORDER_SUBMITTED))
      // The order has to be registered before it can be charged; callers find the bill on it
      // afterwards.
      charge(need, due)
      return need
    },
  }
}
