/*
 * Pins the calendar's arithmetic: months across a year's end and in a leap February, and the form
 * of a day's key.
 */
import dayjs from 'dayjs'
import { expect, test } from 'vitest'
import { dayKey, monthsFrom } from './days'

test.each([
  { today: '2025-06-11', months: ['2025-5 6+30', '2025-6 1+31'] },
  { today: '2025-12-31', months: ['2025-11 0+31', '2026-0 3+31'] },
  { today: '2028-02-29', months: ['2028-1 1+29', '2028-2 2+31'] },
])('two months from $today begin on their weekdays', ({ today, months }) => {
  const drawn = monthsFrom(dayjs(today), 2).map(({ currentYear, currentMonth, value }) => {
    // The index of day 1 counts the empty cells: June 2025 begins on a Sunday, hence 6.
    const blanks = value.indexOf(1)
    return `${currentYear}-${currentMonth} ${blanks}+${value.length - blanks}`
  })
  expect(drawn).toEqual(months)
})

test('a day is known by year, month from 0 and day', () => expect(dayKey(dayjs('2026-01-03'))).toBe('202603'))
