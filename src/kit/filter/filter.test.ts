/*
 * Checks how status tabs and popup choices become query keys and values, edge cases included.
 */
import { expect, test } from 'vitest'
import { choicesText, tabFilter, verifyTabs, type FilterTab } from './filter'

// Under selectType 'ALL' stays a filter of its own, while the other two keys turn it into 'all'; 0
// counts as given, '' does not.
test.each<[Omit<FilterTab, 'name'>, ReturnType<typeof tabFilter>]>([
  [{ selectType: 'PUTON' }, { selectType: 'PUTON' }],
  [{ selectType: 'ALL' }, { selectType: 'ALL' }],
  [{ orderStatus: 0 }, { orderStatus: 0 }],
  [{ selectType: '', orderStatus: 2 }, { orderStatus: 2 }],
  [{ orderStatus: 'REFUND_COUNTS' }, 'all'],
  [{ verifyStatus: 0 }, { verifyStatus: 0 }],
  [{ verifyStatus: 'ALL' }, 'all'],
  [{ value: 3 }, {}],
])('the tab %j filters by %j', (tab, filter) => expect(tabFilter({ name: '', ...tab })).toEqual(filter))

test('counts by audit state become tabs by their names', () => {
  const tabs = verifyTabs([
    { name: '未通过', value: 4 },
    { name: '全部', value: 9 },
  ])
  // The counts 4 and 9 play no part in the filter, which comes from the names alone.
  expect(tabs?.map(tabFilter)).toEqual([{ verifyStatus: 0 }, 'all'])
})

test('of two choices with one key the later counts, and an open range is written empty', () => {
  const choices = [
    { nameEnglish: 'role', value: 'seller' },
    { nameEnglish: 'role', value: 'a&b' },
    { nameEnglish: 'startTime', value: undefined },
  ]
  expect(choicesText(choices)).toBe('role=a%26b&startTime=')
})
