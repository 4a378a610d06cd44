/*
 * Checks that struck finds the earlier price from today's amount and rounds halves up: 1.25 at 0.5
 * gives 2.5, shown as 3.
 */
import { expect, test } from 'vitest'
import { struck } from './money'

test.each([
  [120, 0.6, 0, '200'],
  [59.9, 0.6, 0, '100'],
  [1.25, 0.5, 0, '3'],
  [12.25, 0.5, 0, '25'],
  [1.15, 0.55, 0, '2'],
  [99, 0.72, 2, '137.50'],
])('%d is %d of an earlier price', (amount, part, decimals, earlier) => {
  expect(struck(amount, part, decimals)).toBe(earlier)
})
