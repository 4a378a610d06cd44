import type { CartItem } from '../../../types/cart'

type Line = Pick<CartItem, 'isSaleable' | 'product' | 'quantity'> & { sku: Pick<CartItem['sku'], 'stock'> }

/** Whether a line keeps the order from being placed. */
export const isBlocked = ({ isSaleable, product: { stockJD }, quantity, sku }: Line) =>
  !isSaleable || sku.stock < quantity || (!!stockJD && stockJD.stockStatus <= 0)
/** What is missing of a line. Goods that their warehouse is buying are out of stock too, though they can be ordered. */
export function shortage(line: Line) {
  const { isSaleable, product, quantity, sku } = line
  if (isSaleable && sku.stock && sku.stock < quantity) return `仅剩${sku.stock}件`
  return isBlocked(line) || product.stockJD?.stockStatus === 2 ? '商品无货' : undefined
}
