/** What lies in the cart, shop by shop, with what the server tells later: which shops sell, and this user's prices. */
import { computed, reactive } from 'vue'
import { cartList } from '../../api/cart'
import { shopIssaleable } from '../../api/mall'
import { adapt, payload } from '../../core/outcome'
import { useQuery } from '../../core/page'
import { usePagedList } from '../../core/pagedList'
import { userPrice } from '../../store/prices'
import type { CartGroup, CartItem } from '../../types/cart'
import { skuName } from '../mall/purchase/sku'

export interface Line extends CartItem {
  checked: boolean
  skuName: string
  /** What this user pays for one piece: absent until the server has told, null where only the list price is known. */
  newPrice?: number | null
  /** The quantity that the server has accepted last. */
  saved: number
}

export interface ShopLines extends CartGroup {
  items: Line[]
  /** Whether the shop sells now, and why not. Counts as open until the server has told. */
  shopIsSaleAble?: boolean
  reason?: string
}

/** Whether a line can be bought: its goods are on sale, and there are some. */
export const isForSale = ({ isSaleable, sku }: CartItem) => isSaleable && sku.stock > 0

/** What this user pays for a SKU of a line's goods. */
export const askPrice = async ({ product, sellerId }: CartItem, skuId: number) =>
  (await userPrice({ productId: product.productId, skuId, sellerId }))?.price

export const check = (lines: Line[], checked: boolean) => lines.forEach(line => (line.checked = checked))

export function useLines({ saleCheck, userPrice }: { saleCheck?: boolean; userPrice?: boolean }) {
  const { workmanId } = useQuery({ workmanId: String })
  const list = usePagedList<ShopLines>(() =>
    adapt(cartList(workmanId), groups => groups.filter(({ items }) => items.length).map(takeUp)),
  )

  /** What was known of a shop and its lines stands until the server tells anew. */
  function takeUp(group: CartGroup): ShopLines {
    const old = list.rows.find(({ shop }) => shop.id === group.shop.id)
    const items = group.items.map((item): Line => {
      const before = old?.items.find(({ cartId, sku }) => cartId === item.cartId && sku.skuId === item.sku.skuId)
      const noPrice = userPrice && item.isSaleable ? undefined : null
      const { checked = false, newPrice = noPrice, quantity, saved } = before ?? {}
      return {
        ...item,
        checked,
        newPrice,
        skuName: skuName(item.sku.skuData),
        saved: item.quantity,
        // Changed while the list was on its way, and still to be saved.
        ...(quantity !== saved && { quantity }),
      }
    })
    // What the server tells later is written to the reactive record: changes to the plain one are not drawn.
    const shop = reactive({ ...group, shopIsSaleAble: old?.shopIsSaleAble, reason: old?.reason, items })
    if (saleCheck) void askSaleState(shop)
    if (userPrice) shop.items.filter(({ isSaleable }) => isSaleable).forEach(priceLine)
    return shop
  }

  async function askSaleState(shop: ShopLines) {
    const state = await payload(shopIssaleable(shop.shop.shopId))
    const hasClosed = shop.shopIsSaleAble !== false && !state?.isSaleAble
    Object.assign(shop, { shopIsSaleAble: !!state?.isSaleAble, reason: state?.reason })
    // What was ticked to be deleted stays so.
    if (hasClosed) check(shop.items, false)
  }

  async function priceLine(line: Line) {
    line.newPrice = (await askPrice(line, line.sku.skuId)) ?? line.newPrice ?? null
  }

  return { list, lines: computed(() => list.rows.flatMap(({ items }) => items)) }
}
