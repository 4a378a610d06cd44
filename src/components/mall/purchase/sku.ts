import type { ProductSku, UserPrice } from '../../../types/goods'
import type { KeyValue } from '../../../types/options'
import { parseJson, parseRows } from '../../../utils/json'
import { arrDeduplication } from '../../../utils/text'

/** What `sku-selector` shows of a SKU, of goods as of services. */
export interface SkuOption {
  skuId: number
  skuName: string
  pic: string
  price: number
  /** The most that can be taken now. */
  stock: number
  /** What this user pays, where that is known. */
  discounPrice?: number
  /** What it is said to have cost. */
  formerPrice?: string
  /** The first key is what the options are about. */
  skuData?: KeyValue[]
}

/** A SKU as buyers choose it: its texts read, its name made. */
export interface SkuChoice extends Omit<ProductSku, 'skuData' | 'spuData'> {
  skuData: KeyValue[]
  spuData: KeyValue[]
  skuName: string
  /** What this user pays for it, the best price first; absent until the server has told. */
  prices?: UserPrice[]
  /** The best of these prices. */
  discounPrice?: number
}

/** The values of a SKU's pairs, each once, joined by "+". */
export const skuName = (skuData: string | KeyValue[]) =>
  arrDeduplication(Array.isArray(skuData) ? skuData : parseRows<KeyValue>(skuData))
    .map(({ value }) => value)
    .join('+')

export const readSku = (sku: ProductSku): SkuChoice => ({
  ...sku,
  skuData: parseJson(sku.skuData, []),
  spuData: parseJson(sku.spuData, []),
  skuName: skuName(sku.skuData),
})
