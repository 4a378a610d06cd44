/** The SKUs of new goods: one for each combination of the values that their attributes have. */
import type { CategoryAttr } from '../../types/goods'
import type { KeyValue } from '../../types/options'
import { splitList } from '../../utils/text'
import { isSet, noSettings, settingsOf, type SkuSettings } from './skuSettings'

/** An attribute whose values can be changed for these goods. */
export type SkuAttribute = Omit<CategoryAttr, 'inputList'> & { inputList: string[] }

export interface SkuRow extends SkuSettings {
  /** Its values, joined by "/". */
  name: string
  skuData: KeyValue[]
}

export const readAttribute = (attribute: CategoryAttr): SkuAttribute => ({
  ...attribute,
  inputList: splitList(attribute.inputList),
})

/**
 * The values of the first attribute change slowest. A row takes over what was set for one of its name, the latest
 * first, and nothing else of it.
 */
export function combineSkus(attributes: Pick<SkuAttribute, 'name' | 'inputList'>[], former: SkuRow[]): SkuRow[] {
  // Each entry names all attributes: buyers read it above the choice.
  const key = attributes.map(({ name }) => name).join('+')
  const settings = new Map(former.filter(isSet).map(row => [row.name, settingsOf(row)]))
  const dimensions = attributes
    .map(({ inputList }) => [...new Set(inputList.map(value => value.trim()).filter(Boolean))])
    .filter(values => values.length)
  if (!dimensions.length) return []
  return dimensions
    .reduce<string[][]>((built, values) => built.flatMap(one => values.map(value => [...one, value])), [[]])
    .map(values => {
      const name = values.join('/')
      return { name, skuData: values.map(value => ({ key, value })), ...noSettings, ...settings.get(name) }
    })
}
