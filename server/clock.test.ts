/*
 * Pins how days are written and read to Shanghai time, and gives an empty text for a day that no
 * calendar has.
 */
import { expect, test } from 'vitest'
import { dayText, realDay, timeText } from './format'

test("days begin by the platform's clock, wherever the server runs", () => {
  // Months count from 0, so this is 16:00 UTC on 5 May, which is midnight in Shanghai, eight hours
  // ahead.
  const midnight = Date.UTC(2025, 4, 5, 16)
  expect([timeText(midnight), dayText(midnight - 1)]).toEqual(['2025-05-06 00:00:00', '2025-05-05'])
  expect([+new Date('2025-05-06 00:00'), new Date(midnight).getDate()]).toEqual([midnight, 6])
  expect([realDay('2025-5-6'), realDay('2025-2-30')]).toEqual(['2025-05-06', ''])
})
