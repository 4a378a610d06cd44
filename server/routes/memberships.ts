/*
 * Shows a member the cards on offer beside the memberships he holds, takes his application for
 * one, and lists his past openings. Applying is wrapped in once and answers with the order id of
 * the bill. Prices held in hundredths are divided by 100 in both lists.
 */
import type { OpenHistoryEntry, VipOffer } from '../../src/types/memberships'
import { UserType } from '../../src/types/user'
import { dayText, timeText } from '../format'
import type { Routes } from '../kit'
import { once } from '../once'

export const membershipRoutes: Routes = {
  'GET /mall/user/vip/skus': ({ world: { memberships }, me }): VipOffer => ({
    skus: memberships.cards.map(({ skuId, price, oldPrice, equity }) => ({
      skuId,
      price: price / 100,
      oldPrice: oldPrice / 100,
      equity,
    })),
    openVip: memberships.held(me).map(({ type, expireTime }) => ({ type, expireTime: dayText(expireTime) })),
    ...memberships.place(me),
    userPhoto: me.icon,
    userName: me.nickname,
  }),
  'POST /mall/user/apply/vip': once(({ world, me, body }) => world.memberships.apply(me, body).billOrderId),
  'GET /mall/user/vip/open/history': call => {
    // A role other than vip or seller gives undefined, and openings of each type are then listed.
    // The rows take payTime for granted, so openings has to supply paid bills.
    const type = { vip: UserType.vip, seller: UserType.seller }[call.text('role')]
    return call.world.memberships
      .openings(call.me)
      .filter(opening => type === undefined || opening.type === type)
      .map(({ type, bill, expireTime }): OpenHistoryEntry => ({
        type,
        totalAmount: bill.amount / 100,
        payTime: timeText(bill.payTime!),
        expireTime: dayText(expireTime),
        billOrderId: bill.billOrderId,
      }))
  },
}
