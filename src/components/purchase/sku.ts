import type { ProductSku } from '../../types/goods'
import type { KeyValue } from '../../types/options'
import { parseJson } from '../../utils/json'
import { arrDeduplication } from '../../utils/text'

/** A SKU as buyers choose it: its texts read, its name made, and what this user pays for it once that is known. */
export interface SkuChoice extends Omit<ProductSku, 'skuData' | 'spuData'> {
  skuData: KeyValue[]
  spuData: KeyValue[]
  skuName: string
  discounPrice?: number
}

/** The values of a SKU's pairs, each once, joined by "+". */
export const skuName = (skuData: string | KeyValue[]) =>
  arrDeduplication(typeof skuData === 'string' ? parseJson<KeyValue[]>(skuData, []) : skuData)
    .map(({ value }) => value)
    .join('+')

export const readSku = (sku: ProductSku): SkuChoice => ({
  ...sku,
  skuData: parseJson(sku.skuData, []),
  spuData: parseJson(sku.spuData, []),
  skuName: skuName(sku.skuData),
})
