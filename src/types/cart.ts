import type { FreightTemplate } from './freight'
import type { ProductSku, StockStatus } from './goods'

/** The lines of one shop, in the cart and in the preview of an order. */
export interface CartGroup {
  shop: {
    id: number
    shopId: number
    shopName: string
    adminId: number
    /** What the shop charges for delivery, in words; only in the preview. */
    postage?: string
  }
  freights: FreightTemplate[]
  items: CartItem[]
}

export interface CartItem {
  cartId: number
  quantity: number
  /** The list price of the whole line. */
  totalAmount: number
  /** False when the goods are off sale. */
  isSaleable: boolean
  /** The promoter through whom the buyer came. */
  sellerId?: number
  sellerIcon?: string
  product: {
    productId: number
    productName: string
    /** Only in the preview, for goods that an outside warehouse delivers. */
    stockJD?: { stockStatus: StockStatus }
  }
  sku: Pick<ProductSku, 'skuId' | 'price' | 'stock' | 'pic' | 'skuData'> & {
    /** How much the price has dropped since the line was added. */
    reducePrice?: number
  }
}

/** Goods to put into the cart. */
export interface CartLine {
  productId: number
  skuId: number
  quantity: number
  sellerId?: number | string | null
  /** It is ordered at once, in this number, whatever lies in the cart. */
  isAtOnce?: true
}

export interface CartChange {
  cartId: number
  productId: number
  skuId: number
  quantity: number
}

/** What a cart line earns when a promoter shares it. */
interface ShareProfit {
  cartId: number
  pic: string
  quantity: number
  profit: number
  commissionExt?: { sellerProfit: number }[]
}

export interface ShareProfits {
  items: ShareProfit[]
  /** What a membership would save on these lines. */
  vipProfit: number
}
