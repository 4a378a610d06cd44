import dayjs, { type ConfigType, type Dayjs } from 'dayjs'

const long = 'YYYY-MM-DD HH:mm:ss'

export const formatDate = (date: ConfigType, form?: 'ymd') => dayjs(date).format(form === 'ymd' ? 'YYYY-MM-DD' : long)
export const timeWeekFormat = (date: ConfigType) => dayjs(date).format(long)

/** The first and the last second of a date's month. */
export const getMonth = (date: ConfigType) => ({
  startTime: dayjs(date).startOf('month').format(long),
  endTime: dayjs(date).endOf('month').format(long),
})

/** Days from the first date to the second, both taken at midnight. */
export const getDiffDate = (from: ConfigType, to: ConfigType) =>
  Math.round(dayjs(to).startOf('day').diff(dayjs(from).startOf('day'), 'day', true))

export const weekday = (date: ConfigType) => '日一二三四五六'[dayjs(date).day()]

/** A row of days, the first so many days from today, each made into what stands for it. */
export const dateChips = <Chip>(start: number, count: number, format: (day: Dayjs) => Chip) =>
  Array.from({ length: count }, (_, index) => format(dayjs().add(start + index, 'day')))

/** Whether an hour, such as "09:30", lies behind today. Other words for a time never do. */
export const hasPassed = (time: string) =>
  /^\d{1,2}:\d\d$/.test(time) && time.padStart(5, '0') <= dayjs().format('HH:mm')

/** Whether a day is today or later, as the phone's calendar has it. */
export const isFromToday = (day: ConfigType) => getDiffDate(undefined, day) >= 0
/** This minute counts too: the wheels turn no seconds. */
export const isStillAhead = (time: ConfigType) => !dayjs(time).isBefore(dayjs(), 'minute')

/** A time as talks and notices show it: of today the hour, then "昨天", then the day. What is no time stays as it is. */
export function shortTime(date: string) {
  const time = dayjs(date)
  if (!time.isValid()) return date
  const days = getDiffDate(date, new Date())
  if (days === 0) return time.format('HH:mm')
  if (days === 1) return '昨天'
  return time.format(time.year() === dayjs().year() ? 'MM-DD' : 'YYYY-MM-DD')
}

/** The same for one message, which keeps its hour: "昨天 08:42". */
export function messageTime(date: string) {
  const time = dayjs(date)
  const isEarlier = time.isValid() && getDiffDate(date, new Date()) !== 0
  return isEarlier ? `${shortTime(date)} ${time.format('HH:mm')}` : shortTime(date)
}
