/*
 * Runs `wrap` over a table of texts, with at most three lines each.
 */
import { expect, test } from 'vitest'
import { wrap } from './painter'

// Every character measures 1. In the fourth row the comma overhangs, so a width of 4 yields five
// characters.
test.each<[text: string, width: number, lines: string[]]>([
  ['高原蓝莓', 4, ['高原蓝莓']],
  ['新鲜 Blueberry 蓝莓', 10, ['新鲜', 'Blueberry', '蓝莓']],
  ['Blueberries', 5, ['Blueb', 'errie', 's']],
  ['坏果包赔，放心买', 4, ['坏果包赔，', '放心买']],
  ['草莓 苹果 蓝莓 西瓜 葡萄', 3, ['草莓', '苹果', '蓝莓…']],
  ['', 4, ['']],
])('%s is broken to a width of %i', (text, width, lines) =>
  expect(wrap(text, width, 3, part => part.length)).toEqual(lines),
)
