import type { CartItem } from '../../../types/cart'

type Line = Pick<CartItem, 'isSaleable' | 'product'>

/** Whether a line keeps the order from being placed. */
export const isBlocked = ({ isSaleable, product: { stockJD } }: Line) =>
  !isSaleable || (!!stockJD && stockJD.stockStatus <= 0)
/** Whether a line is shown as out of stock. So are goods that their warehouse is buying, which can be ordered. */
export const isOut = (line: Line) => isBlocked(line) || line.product.stockJD?.stockStatus === 2
