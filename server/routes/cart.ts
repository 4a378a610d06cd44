/** The cart, and the way from it to a placed order. */
import type { CartGroup, CartItem, ShareProfits } from '../../src/types/cart'
import type { OrderPreview } from '../../src/types/orders'
import type { Call, Routes } from '../kit'
import { idList } from '../lists'
import { once } from '../once'
import { Refused, found } from '../refused'
import { matches } from '../search'
import { sum } from '../sums'
import type { CartLine } from '../world/carts'
import { stockAt } from '../world/goods'
import { addressOf, usualAddress } from '../world/people'
import { asPerson, promoterOf } from '../world/roles'
import { freightTemplate } from './mall'

/** Ids as the body lists them. */
const idsOf = (given: unknown) => (Array.isArray(given) ? given : []).map(Number)

/**
 * Prices are held in cents and sent in yuan: 3 pieces at 1250 give a totalAmount of 37.5. A line
 * whose sku no longer belongs to its goods is still listed, but not as saleable. reducePrice
 * appears only after a fall: from 2000 to 1500 it is 5.
 */
function cartItem({ world }: Call, { id, goods, sku, quantity, promoterId, priceThen }: CartLine): CartItem {
  // When no promoter is found, sellerId is left out along with the icon, even if the line has a
  // promoterId.
  const promoter = promoterOf(world.people, promoterId)
  return {
    cartId: id,
    quantity,
    isSaleable: world.goods.isSaleable(goods) && goods.skus.includes(sku),
    ...(promoter && { sellerId: promoterId, sellerIcon: promoter.icon }),
    totalAmount: (sku.price * quantity) / 100,
    product: { productId: goods.id, productName: goods.name },
    sku: {
      skuId: sku.id,
      price: sku.price / 100,
      stock: sku.stock,
      pic: sku.pic,
      skuData: JSON.stringify(sku.data),
      ...(priceThen > sku.price && { reducePrice: (priceThen - sku.price) / 100 }),
    },
  }
}

/**
 * Puts the lines under their shops, in the order in which each shop first appears; preview relies
 * on that order. Shops are compared as objects, not by id.
 */
function cartGroups(call: Call, lines: CartLine[]): CartGroup[] {
  const { world } = call
  return [...new Set(lines.map(({ goods }) => goods.shop))].map(shop => {
    const own = lines.filter(({ goods }) => goods.shop === shop)
    // Goods that share a template add it once, and a freightId without a template adds nothing.
    const freights = new Set(own.flatMap(({ goods }) => world.freights.find(goods.freightId) ?? []))
    return {
      shop: {
        id: shop.id,
        shopId: shop.id,
        shopName: world.shops.isPublic(shop) ? shop.name : world.shops.closed(shop),
        adminId: world.shops.adminId(shop),
      },
      freights: [...freights].map(freight => freightTemplate(call, freight)),
      items: own.map(line => cartItem(call, line)),
    }
  })
}

/**
 * The own cart, or a customer's: a workman who has served him sees all of it, everybody else what comes from his own
 * shops or recommendation. `workmanId` names the customer, whoever asks.
 */
function askedLines(call: Call) {
  const { world, me } = call
  // workmanId wins over memberId; if both are missing or 0, the user's own cart is meant.
  const customerId = call.number('workmanId') || call.number('memberId')
  const customer = customerId ? world.people.named(customerId) : me
  const lines = world.carts.of(customer.id)
  const isCustomer = world.serviceOrders.customersOf(me).some(({ member }) => member === customer)
  if (customer === me || isCustomer || call.oversees(asPerson(customer.id))) return lines
  // A person has an id for each role, so a recommendation made in any of his roles counts as his.
  const own = Object.values(me.roleIds)
  return lines.filter(({ goods, promoterId }) => goods.shop.memberId === me.id || own.includes(promoterId ?? 0))
}

/**
 * Prices the chosen lines through world.quotes and lays the result over the same groups that the
 * cart shows, so freight and stock are added to them afterwards.
 */
function preview(call: Call): OrderPreview {
  const { world, me, body } = call
  const lines = world.carts.pick(me.id, idsOf(body.cartIds))
  // An addressId that is not found is refused, not replaced by the usual address. Without one the
  // usual address serves, and if there is none either, the quote gets no region.
  const address = body.addressId ? found(addressOf(me, body.addressId), '收货地址') : usualAddress(me)
  const couponIds = body.couponId ? [Number(body.couponId)] : []
  const { groups, lines: priced } = world.quotes.quote(me, lines, address?.region, couponIds)
  // Cents are summed first and divided once: 10 and 20 give 0.3, whereas adding 0.1 and 0.2 would
  // give 0.30000000000000004.
  const total = (amount: (line: (typeof priced)[number]) => number) => sum(priced, amount) / 100
  const carts = cartGroups(call, lines)
  // Groups are paired with those of the quote by position alone, so both must list the shops in
  // the same order. A change to the grouping in cartGroups would put freight on the wrong shop.
  carts.forEach((group, index) => {
    const { freight } = groups[index]
    group.shop.postage = freight ? `运费${freight / 100}元` : '包邮'
    for (const item of group.items) {
      // The items were made from these very lines, so the search finds one for each cartId.
      const { goods } = lines.find(({ id }) => id === item.cartId)!
      if (goods.warehouse) item.product.stockJD = { stockStatus: stockAt(goods, address?.region) }
    }
  })
  return {
    carts,
    address,
    fee: {
      payAmount: total(line => line.total),
      vipAmount: total(line => line.vip),
      discountAmount: total(line => line.promoted),
      couponAmount: total(line => line.coupon),
      freightAmount: sum(groups, ({ freight }) => freight) / 100,
    },
  }
}

/**
 * Tells what sharing the chosen lines would earn, line by line, and what the user himself would
 * save as a vip.
 */
function shareProfits(call: Call): ShareProfits {
  const { world, me } = call
  const lines = world.carts.pick(me.id, idList(call.text('cartIds')))
  const priced = lines.map(line => ({ line, ...world.prices(line.goods, line.sku, me, line.promoterId) }))
  // Each line is floored at 0, so one whose vip price is higher does not eat up the saving of
  // another. At 1000 against 900, two pieces save 200, sent as 2. Somebody who is a vip already
  // gets 0.
  const saving = sum(priced, ({ line, price, vipPrice }) => Math.max(0, price - vipPrice) * line.quantity)
  return {
    items: priced.map(({ line, commission }) => ({
      cartId: line.id,
      pic: line.sku.pic,
      quantity: line.quantity,
      profit: (commission * line.quantity) / 100,
    })),
    vipProfit: me.roles.includes('vip') ? 0 : saving / 100,
  }
}

/**
 * Turns a product as the body names it into what world.carts takes. A sellerId that is missing, 0
 * or no number becomes undefined, meaning no promoter; a missing quantity becomes NaN.
 */
const wanted = ({ productId, skuId, quantity, sellerId, isAtOnce }: Record<string, unknown>) => ({
  goodsId: Number(productId),
  skuId: Number(skuId),
  quantity: Number(quantity),
  promoterId: Number(sellerId) || undefined,
  isAtOnce: !!isAtOnce,
})

export const cartRoutes: Routes = {
  'GET /mall/cart': call => {
    const shopId = call.number('shopId')
    const lines = askedLines(call).filter(
      ({ goods }) =>
        (!shopId || goods.shop.id === shopId) && matches(call.text('keywords'), goods.name, goods.shop.name),
    )
    return cartGroups(call, lines)
  },
  'POST /mall/cart/add': ({ world, me, body }) => world.carts.add(me.id, wanted(body)).id,
  'POST /mall/cart/add/batch': ({ world, me, body }) => {
    // The body itself is the list here, not an object that holds one.
    if (!Array.isArray(body) || !body.length) throw new Refused('请选择商品')
    return world.carts.addAll(me.id, body.map(wanted)).length
  },
  'PUT /mall/cart/update': ({ world, me, body }) => {
    // change is not told who asks, so picking the line by the user's own id is what ties it to
    // him.
    const [line] = world.carts.pick(me.id, [Number(body.cartId)])
    world.carts.change(line, Number(body.skuId), Number(body.quantity))
    return 1
  },
  'PUT /mall/cart/del': ({ world, me, body }) => {
    // If cartIds is not an array, idsOf makes it an empty list, and no line is named for removal.
    world.carts.remove(me.id, idsOf(body.cartIds))
    return 1
  },
  'GET /mall/cart/profit': shareProfits,

  'POST /mall/order/confirm': preview,
  'POST /mall/order/add': once(
    ({ world, me, body }) =>
      world.orders.submit(me, idsOf(body.cartIds), Number(body.addressId), {
        couponIds: idsOf(body.couponIds),
        notes: body.note ?? {},
        payAmount: body.payAmount,
      }).billOrderId,
  ),
}
