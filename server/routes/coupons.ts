/*
 * Serves coupons from both ends: issuers list, add, switch and delete them, and members find,
 * receive and use them. The rules are kept in `world.coupons`; the routes pick what is meant and
 * turn it into rows. `couponRow` makes the common part of a row, and the rows for held and offered
 * coupons lay their own fields over it. Where coupons are to be used, a cart or the lines sent
 * along first become coupon lines, against which discounts and obstacles are worked out.
 */
import {
  couponGroup,
  CouponType,
  type Coupon,
  type CouponFilter,
  type CouponReceiver,
  type CouponScope,
} from '../../src/types/coupons'
import { administrators, type RoleName } from '../../src/types/user'
import type { Call, Routes } from '../kit'
import { idList } from '../lists'
import { Refused } from '../refused'
import { matches } from '../search'
import { expired, type CouponLine, type HeldCoupon, type IssuedCoupon } from '../world/coupons'
import type { World } from '../world'
import { isWorking } from '../world/roles'
import { shopEnded } from '../world/shops'
import { inState } from './qualifications'

const typeNames = { [CouponType.COUPON_FIXED]: '无门槛券', [CouponType.COUPON_THRESHOLD]: '满减券' }

/**
 * With three names and the unit 家店铺 this gives the first name in brackets followed by 等3家店铺; a
 * single name stands alone. The list must not be empty, which the callers test beforehand.
 */
const firstOf = (names: string[], unit = '个') => `「${names[0]}」${names.length > 1 ? `等${names.length}${unit}` : ''}`
const couponRow =
  (world: World) =>
  (coupon: IssuedCoupon): Coupon => {
    // Takes these three fields out of what is spread into the row; the scope goes out again as
    // JSON text in `availScope`.
    const { scope, memberId, createTime, ...fields } = coupon
    const shops = world.coupons.shopsOf(coupon).map(({ name }) => name)
    return {
      ...fields,
      shopName: shops.length ? firstOf(shops, '家店铺') : undefined,
      availScope: JSON.stringify(scope),
      typeCh: coupon.role === 'seller' ? '佣金折扣' : typeNames[coupon.type],
      validStatus: expired(coupon) ? 0 : 1,
    }
  }

/**
 * `id` must come after the spread: it replaces the id of the issued coupon with that of the held
 * one, and the issued id moves to `couponId`.
 */
const heldRow =
  (world: World) =>
  ({ id, coupon, used }: HeldCoupon): Coupon => ({
    ...couponRow(world)(coupon),
    id,
    couponId: coupon.id,
    usedStatus: used,
    reason: used || world.coupons.isBacked(coupon) ? undefined : shopEnded,
  })

/** `received` ends the receiving in the app, so it waits until the member can get no more. */
const offeredRow =
  ({ world, member }: Call) =>
  (coupon: IssuedCoupon): Coupon => {
    const availGetLimit = world.coupons.left(coupon, member?.id)
    return { ...couponRow(world)(coupon), couponId: coupon.id, availGetLimit, received: availGetLimit === 0 }
  }

/** What a page shows coupons for: goods, or a shop, as long as that runs. */
function placeOf({ world }: Call, productId?: number, shopId?: number): Omit<CouponLine, 'amount'> | undefined {
  // The shop of a product that is found wins over `shopId`. If neither leads to a shop, or the
  // shop isn't run, there is no place and the offer comes out empty.
  const goods = world.goods.find(productId)
  const shop = goods?.shop ?? world.shops.find(shopId)
  return shop && world.shops.isRun(shop) ? { productId: goods?.id, shopId: shop.id, ownerId: shop.memberId } : undefined
}

/** The coupons that can be used for some lines; `discount` is what each takes off these. */
function usableRows({ world, me }: Call, lines: CouponLine[]) {
  const { coupons } = world
  const usable = coupons.usable(me, lines)
  // Groups by position in the list, in a pattern that repeats every ten: the coupon at place 12
  // joins the group of place 2. The groups serve the suggestion alone; the rows keep the order of
  // `usable`.
  const groups = [0, 1, 2].map(group => usable.filter((_, place) => couponGroup(place % 10) === group))
  const suggested = coupons.suggested(me, groups, lines)
  return usable.map(held => ({
    ...heldRow(world)(held),
    discount: coupons.takesOff(held, lines) / 100,
    isSuggested: suggested.includes(held),
  }))
}

/** Where a coupon counts, by name. */
function scopeOf({ world }: Call, coupon: IssuedCoupon) {
  const { scope } = coupon
  const named = (kind: keyof CouponScope, name: (id: number) => string | undefined) =>
    idList(scope[kind]).flatMap(id => name(id) ?? [])
  // The first list with a name in it wins: products, services, shops of the scope, and last the
  // shops from `shopsOf`. Ids that aren't found are dropped by `named`, so a scope whose products
  // have all vanished falls through to the next list.
  const names = [
    named('product', id => world.goods.find(id)?.name),
    named('service', id => world.services.find(id)?.serviceName),
    named('shop', id => world.shops.find(id)?.name),
    world.coupons.shopsOf(coupon).map(({ name }) => name),
  ].find(({ length }) => length)
  return names ? firstOf(names) : scope.service ? '服务' : '商品'
}

/** Tells the holder of a coupon why it can't be used for these lines. */
function reasonOf(call: Call, held: HeldCoupon, lines: CouponLine[]): string | undefined {
  // `obstacle` is undefined when nothing stands in the way, and the first case answers that. A
  // `threshold` of 10000 with 2500 `missing` reads 实付满100可用，还差￥25.
  const obstacle = call.world.coupons.obstacleOf(held, lines)
  switch (obstacle?.why) {
    case undefined:
      return undefined
    case 'used':
      return '已使用'
    case 'expired':
      return '已失效'
    case 'closed':
      return shopEnded
    case 'notBegun':
      return `${held.coupon.validStartDate.slice(0, 10)}起可用`
    case 'otherGoods':
      return `仅限${scopeOf(call, held.coupon)}`
    case 'belowThreshold':
      return `实付满${obstacle.threshold / 100}可用，还差￥${obstacle.missing / 100}`
  }
}
const cartLines = ({ world, me }: Call, cartIds: number[]) =>
  world.quotes.quote(me, world.carts.pick(me.id, cartIds), undefined, []).couponLines

export const couponRoutes: Routes = {
  'GET /mall/service/coupon/list': call => {
    const { world, me } = call
    const [id, adminId] = [call.number('id'), call.number('adminId')]
    const isOpen = call.number('status') === 1
    // `adminId` is heeded just for an administrator; for others, or if it leads to nobody, the
    // user himself is the owner.
    const owner = (call.has('admin') && adminId && world.people.byRoleId(adminId)) || me
    // With an `id` the role asked for plays no part, and the coupon must be the owner's or one
    // that the user oversees. The state, the narrowing to open coupons and the keywords count in
    // both cases.
    const coupons = inState(call, world.coupons.issued)
      .filter(
        coupon =>
          coupon.memberId === owner.id ||
          // What the platform has open, every administrator can give away.
          (id
            ? coupon.id === id && call.oversees(coupon)
            : coupon.role === 'admin' && call.has(...(isOpen ? administrators : (['admin'] as const)))),
      )
      .filter(coupon => (id ? coupon.id === id : coupon.role === call.text('role')))
      .filter(coupon => !isOpen || world.coupons.isOpen(coupon))
      .filter(coupon => matches(call.text('keywords'), coupon.name))
    return call.pageOf(coupons, couponRow(call.world))
  },
  'POST /mall/service/add/coupon': call => {
    // The cast proves nothing about what was sent, so `isWorking` tests the role before `need`
    // asks for it.
    const role = call.body.role as RoleName
    if (!isWorking(role)) throw new Refused('没有权限')
    call.need(role)
    call.world.coupons.issue(call.me, call.body)
    return 1
  },
  'POST /mall/service/coupon/put/:id/:enable': call => {
    // The switch is turned round: an `enable` of 1 sets `userStatus` to false, and anything else
    // sets it to true.
    call.world.coupons.own(call.me, call.id()).userStatus = call.path.enable !== '1'
    return 1
  },
  'PUT /mall/service/del/coupon/:id': call => {
    call.world.coupons.remove(call.me, call.id())
    return 1
  },
  'GET /mall/service/coupon/user/list': call => {
    const { coupons, people } = call.world
    const held = coupons.heldOf(coupons.own(call.me, call.number('id') ?? 0))
    return call.pageOf(held, ({ memberId, used }): CouponReceiver => {
      const { icon, nickname } = people.byId(memberId)
      return { icon, nickname, usedStatus: used }
    })
  },

  'GET /mall/service/product/available/coupon': call => {
    const place = placeOf(call, call.number('productId'), call.number('shopId'))
    return place ? call.world.coupons.offered(place, call.member).map(offeredRow(call)) : []
  },
  'GET /mall/service/my/coupon': call => {
    const { coupons } = call.world
    // If both are sent, `lines` wins over `cartIds`; with neither, the wallet is listed and no
    // discount is worked out.
    const [cartIds, local] = [call.text('cartIds'), call.text('lines')]
    if (!cartIds && !local)
      return call.pageOf(
        coupons.wallet(call.me, (call.text('selectType') || 'UNUSE') as CouponFilter),
        heldRow(call.world),
      )
    const lines = local ? call.world.serviceOrders.couponLines(JSON.parse(local)) : cartLines(call, idList(cartIds))
    // Anything but an explicit 0, a missing value too, asks for the usable coupons. With 0 come
    // those that have an obstacle, along with its reason.
    if (call.number('availStatus') !== 0) return call.page(usableRows(call, lines))
    const others = coupons.wallet(call.me).filter(held => coupons.obstacleOf(held, lines))
    return call.pageOf(others, held => ({ ...heldRow(call.world)(held), reason: reasonOf(call, held, lines) }))
  },
  'POST /mall/service/available/coupon': call =>
    call.page(usableRows(call, cartLines(call, call.body.cartIds)), undefined, Number(call.body.pageNum)),
  'GET /mall/service/waitReceive/coupon': call =>
    call.pageOf(call.world.coupons.waiting(call.me), coupon => ({
      ...couponRow(call.world)(coupon),
      couponId: coupon.id,
      received: false,
    })),
  'POST /mall/service/receive/coupon': ({ world, me, body }) => {
    world.coupons.receive(me, Number(body.couponId))
    return 1
  },
}
