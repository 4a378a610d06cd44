/** What a seller sets for a SKU, be it one by itself or all of new goods: a table of fields with their rules. */
import { filled, type EditField, type Rule } from '../../kit/form/fields'
import type { KeyValue } from '../../types/options'
import { isAmount } from '../../utils/money'

export interface SkuSettings {
  /** What is typed is text until it is sent. */
  price: number | string
  costPrice: number | string
  stock: number | string
  pic: string
  /** Free attributes; `free-attributes` draws them in the slot of this name. */
  spuData: KeyValue[]
}

export const noSettings: SkuSettings = { price: '', costPrice: '', stock: '', pic: '', spuData: [] }

const amount = (missing: string): Rule<SkuSettings>[] => [
  [filled, missing],
  [isAmount, '价格小数位仅须保留两位'],
  [typed => Number(typed) > 0, '价格必须大于0'],
]

export const skuSettingFields: EditField<SkuSettings>[] = [
  {
    key: 'price',
    label: '销售价',
    type: 'number',
    maxlength: 10,
    placeholder: '请填写销售价格',
    rules: amount('请填写销售价格'),
  },
  {
    key: 'costPrice',
    label: '成本价',
    type: 'number',
    maxlength: 10,
    placeholder: '请填写成本价格',
    rules: [
      ...amount('请填写成本价格'),
      [(cost, { price }) => Number(cost) <= Number(price), '销售价必须大于等于成本价'],
    ],
  },
  {
    key: 'stock',
    label: '库存',
    type: 'digit',
    placeholder: '请填写库存',
    rules: [
      [filled, '请填写库存'],
      // A number stands as it was stored, and may be 0 by now.
      [stock => typeof stock === 'number' || /^0*[1-9]\d*$/.test(stock), '库存必须是大于0的正整数'],
    ],
  },
  { key: 'pic', label: '图片', type: 'pictures', count: 1, replace: true, rules: [[filled, '请上传图片']] },
  { key: 'spuData', label: '属性' },
]

/** Whether it can be sold: all is filled in but the free attributes. */
export const isSet = ({ price, costPrice, stock, pic }: SkuSettings) => !!(price && costPrice && stock && pic)

/** These alone, of a record that holds more; what was typed as numbers. */
export const settingsOf = ({ price, costPrice, stock, pic, spuData }: SkuSettings) => ({
  price: Number(price),
  costPrice: Number(costPrice),
  stock: Number(stock),
  pic,
  spuData,
})

/** A SKU as it is sent, its lists as JSON texts. */
export const skuToSend = <Sku extends SkuSettings & { skuData: KeyValue[] }>(sku: Sku) => ({
  ...sku,
  ...settingsOf(sku),
  skuData: JSON.stringify(sku.skuData),
  spuData: JSON.stringify(sku.spuData),
})
