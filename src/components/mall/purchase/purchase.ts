import { reactive } from 'vue'
import { addCart } from '../../../api/cart'
import { goodsSkus, productUserPrice } from '../../../api/mall'
import { useNavigation } from '../../../core/navigation'
import { answer, payload, useBusy } from '../../../core/outcome'
import { Refusal } from '../../../core/request'
import { toast } from '../../../platform/prompts'
import { useLoginFirst } from '../../../store/login'
import { login, useUserStore } from '../../../store/user'
import type { CartLine } from '../../../types/cart'
import type { Product, ProductCard } from '../../../types/goods'
import { readSku, type SkuChoice } from './sku'

/** What can be bought: a goods item in full, or its card in a list. */
type Goods = Pick<ProductCard, 'productId' | 'skus' | 'shopIssaleable' | 'reason'> &
  Partial<Pick<Product, 'isSaleable' | 'shop' | 'stockJD'>>

/** Whether goods are on sale and, where an outside warehouse delivers them, in stock there. */
export const isAvailable = ({ isSaleable, stockJD }: Pick<Goods, 'isSaleable' | 'stockJD'>) =>
  !!isSaleable && (stockJD?.stockStatus ?? 1) === 1

export interface PurchaseOptions {
  /** The promoter through whom the buyer came; travels with the cart line. */
  sellerId?: string
  /** "立即购买" of what can't be sold leaves the cart as it is; without this the goods lie in it afterwards. */
  testFirst?: boolean
  /** Ask a visitor's price too when the choice opens. */
  guestPrice?: boolean
}

/** Choosing one of some goods' SKUs, and putting it into the cart or buying it at once. `goods-purchase` draws it. */
export function useGoodsPurchase({ sellerId, testFirst = false, guestPrice = false }: PurchaseOptions = {}) {
  const user = useUserStore()
  const { busy, run } = useBusy()
  const { route } = useNavigation()
  const loginFirst = useLoginFirst()
  const purchase = reactive({
    busy,
    show: false,
    quantity: 1,
    goods: undefined as Goods | undefined,
    skus: [] as SkuChoice[],
    sku: undefined as SkuChoice | undefined,
    choose,
    pick,
    /** Shows the choice for some goods, or for those taken up before. */
    open(goods?: Goods) {
      if (goods) choose(goods)
      purchase.show = true
    },
    /** Where nobody has said yet whether the shop sells, the order's own page will tell. */
    canSell: () => !!purchase.goods && purchase.goods.shopIssaleable !== false && purchase.goods.isSaleable !== false,
    addToCart: () => run(async () => void ((await add()) && (purchase.show = false))),
    buy: () => run(buy),
  })

  /** Takes up some goods with the first SKU that is in stock, or again with the one that was chosen. */
  function choose(goods: Goods) {
    const isSame = purchase.goods?.productId === goods.productId
    const chosen = isSame ? purchase.sku?.skuId : undefined
    const priced = new Map(isSame ? purchase.skus.map(sku => [sku.skuId, sku]) : [])
    purchase.goods = goods
    // The user's own price stays until a newer one is here.
    purchase.skus = goods.skus.map(sku => {
      const { prices, discounPrice } = priced.get(sku.skuId) ?? {}
      return { ...readSku(sku), ...(prices && { prices, discounPrice }) }
    })
    const inStock = purchase.skus.filter(({ stock }) => stock > 0)
    pick(inStock.find(({ skuId }) => skuId === chosen) ?? inStock[0], guestPrice)
  }

  function pick(sku: SkuChoice | undefined, guestToo = false) {
    purchase.sku = sku
    // What a promoter gives up is for visitors too.
    if (purchase.goods && sku && (guestToo || sellerId || login())) void askPrice(purchase.goods, sku)
  }

  /** A price that comes late belongs to the SKU for which it was asked. */
  async function askPrice({ productId }: Goods, sku: SkuChoice) {
    const prices = await payload(productUserPrice(productId, undefined, sku.skuId, sellerId))
    sku.prices = prices ?? sku.prices ?? []
    sku.discounPrice = sku.prices[0]?.price
  }

  /** Puts the choice into the cart; the new line's id, or nothing when the server refused. */
  async function add(way?: Pick<CartLine, 'isAtOnce'>) {
    const { goods, sku, quantity } = purchase
    if (!goods || !sku) return undefined
    const line = { skuId: sku.skuId, quantity, productId: goods.productId, ...way }
    const cartId = await answer(addCart(sellerId === undefined ? line : { ...line, sellerId }))
    if (cartId instanceof Refusal) return renew(goods)
    if (!(Number(cartId) > 0)) return undefined
    void user.getUserStatistic()
    return cartId
  }

  /** What was refused has been sold or changed since it was read: the choice shows what there is now. */
  async function renew(goods: Goods) {
    const skus = await payload(goodsSkus(goods.productId))
    if (skus && purchase.goods === goods) choose(Object.assign(goods, { skus }))
  }

  async function buy() {
    if (!loginFirst()) return
    const refused = () => !purchase.canSell()
    if (testFirst && refused()) return toast(purchase.goods?.reason)
    const cartId = await add({ isAtOnce: true })
    if (!cartId) return
    if (refused()) return toast(purchase.goods?.reason)
    purchase.show = false
    await route({ url: '/packages/mall/orderConfirm/orderConfirm', params: { ids: cartId } })
  }

  return purchase
}
export type GoodsPurchase = ReturnType<typeof useGoodsPurchase>
