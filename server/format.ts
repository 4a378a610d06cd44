/** How the platform writes amounts and times. Amounts are whole cents until they leave the server. */
import { minute, now } from './clock'
export const yuan = (cents: number) => (cents / 100).toFixed(2)
export const cents = (yuan: number | string) => Math.round(Number(yuan) * 100)
/** Written thousands of times for each sample world, hence without a library. */
export function timeText(time: Date | number) {
  const local = new Date(+time - new Date(time).getTimezoneOffset() * minute)
  return local.toISOString().slice(0, 19).replace('T', ' ')
}
export const dayText = (time: Date | number) => timeText(time).slice(0, 10)
/** A day as the pickers write it, with leading zeros; empty for one that no calendar has. */
export function realDay(typed: unknown) {
  const [year, month, day] = String(typed).split('-').map(Number)
  const date = new Date(year, month - 1, day)
  return date.getMonth() === month - 1 && date.getDate() === day ? dayText(date) : ''
}
/** How long ago it was, as people say it. */
export function agoText(time: Date | number) {
  const minutes = Math.floor((+now() - +time) / minute)
  if (minutes < 1) return '刚刚'
  if (minutes < 60) return `${minutes}分钟前`
  return minutes < 24 * 60 ? `${Math.floor(minutes / 60)}小时前` : `${Math.floor(minutes / 1440)}天前`
}
/** A length of time in its largest unit. */
export function span(milliseconds: number) {
  const minutes = Math.max(1, Math.round(milliseconds / minute))
  if (minutes < 60) return `${minutes}分钟`
  return minutes < 24 * 60 ? `${Math.round(minutes / 60)}小时` : `${Math.round(minutes / 1440)}天`
}
