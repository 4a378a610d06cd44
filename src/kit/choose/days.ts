import type { Dayjs } from 'dayjs'

/** A month of the calendar, its `value` the days in their columns; 0 is an empty cell. */
export interface CalendarMonth {
  currentYear: number
  /** From 0. */
  currentMonth: number
  value: number[]
}

/** What the calendar knows a day by: year, month from 0 and day, one after the other. */
export const dayKey = (day: Dayjs) => `${day.year()}${day.month()}${day.date()}`

/** So many months from the current one, their weeks beginning on Monday. */
export const monthsFrom = (today: Dayjs, count: number) =>
  Array.from({ length: count }, (_, index): CalendarMonth => {
    const first = today.startOf('month').add(index, 'month')
    const blanks = Array<number>((first.day() + 6) % 7).fill(0)
    const days = Array.from({ length: first.daysInMonth() }, (_, day) => day + 1)
    return { currentYear: first.year(), currentMonth: first.month(), value: [...blanks, ...days] }
  })
