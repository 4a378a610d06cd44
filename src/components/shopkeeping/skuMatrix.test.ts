/*
 * Checks combineSkus by the rows it returns: first the names built from comma-separated values and
 * their order, then which settings a rebuilt row inherits from former rows.
 */
import { expect, test } from 'vitest'
import { combineSkus, type SkuRow } from './skuMatrix'

/**
 * An empty text splits into one empty value, which combineSkus drops, so '' stands for an
 * attribute without values.
 */
const names = (...attributes: [name: string, values: string][]) =>
  combineSkus(
    attributes.map(([name, values]) => ({ name, inputList: values.split(',') })),
    [],
  ).map(({ name }) => name)

test.each<[string, [string, string][], string[]]>([
  [
    'the last attribute changes fastest',
    [
      ['颜色', '红,蓝'],
      ['尺码', 'S,M,L'],
    ],
    ['红/S', '红/M', '红/L', '蓝/S', '蓝/M', '蓝/L'],
  ],
  [
    'no value is no dimension',
    [
      ['颜色', ''],
      ['尺码', 'S,M'],
    ],
    ['S', 'M'],
  ],
  ['nothing to combine is no SKU', [['颜色', '']], []],
  ['equal values are one', [['颜色', '红, 红,蓝']], ['红', '蓝']],
])('%s', (_, attributes, rows) => expect(names(...attributes)).toEqual(rows))

test('a row takes over what was set last for its name, and nothing of the attributes that are gone', () => {
  const former = (name: string, price: number): SkuRow => ({
    name,
    skuData: [{ key: '旧', value: name }],
    price,
    costPrice: 1,
    stock: 5,
    pic: '/a.png',
    spuData: [{ key: '产地', value: '湖南' }],
  })
  const [red, blue] = combineSkus(
    [
      { name: '颜色', inputList: ['红', '蓝'] },
      { name: '尺码', inputList: [] },
    ],
    [former('红', 10), former('绿', 11), former('红', 12)],
  )
  // Of the two former rows named 红 the later one wins, so the price is 12, not 10; the key still
  // names 尺码, though it has no values.
  expect(red).toEqual({ ...former('红', 12), skuData: [{ key: '颜色+尺码', value: '红' }] })
  expect(blue).toMatchObject({ price: '', stock: '', pic: '', spuData: [] })
})
