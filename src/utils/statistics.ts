/** The labels made of the figures that the server gives with goods. */
import type { LatestEvent, StatisticTag, StatisticType } from '../types/goods'

const counts: Partial<Record<StatisticType, (value: number | string) => string>> = {
  // Exactly 365 days still reads as a number of days; from 366 on the label speaks of the lowest
  // price ever.
  TIME_LOWER: value => (Number(value) > 365 ? '历史最低价' : `${value}天最低价`),
  PAY_USERS: value => `${value}人付款`,
  VIEW_USERS: value => `${value}人看过`,
  SALE: value => `热销${value}`,
  PAY_AGAIN_USERS: value => `${value}人回购`,
}
/**
 * A type that has no entry in counts gives undefined, not an empty label.
 */
export const getStatisticCount = ({ type, value }: StatisticTag) => counts[type]?.(value)

const rankings: Partial<Record<StatisticType, string>> = { TOP: '热销排行榜TOP', CATE_TOP: '分类排行榜TOP' }
const ranking =
  (places: number) =>
  ({ type, value }: StatisticTag) => {
    const place = Number(value)
    // A place that is no whole number from 1 to places takes mark 10, while the label keeps the
    // value: with places 3, a value of 4 shows biaotop10 beside TOP4.
    const mark = Number.isInteger(place) && place >= 1 && place <= places ? place : 10
    return { icon: `/static/drawable-xxhdpi/mall/biaotop${mark}.png`, label: `${rankings[type] ?? ''}${value}` }
  }
export const getStatisticTop = ranking(9)
/** Only the first three places have marks of their own. */
export const getStatisticTop123 = ranking(3)
export const getHotRank = ranking(5)

export function getStatisticLatest({ type, value }: StatisticTag<LatestEvent>) {
  const { userPhoto, timeCh, comment } = value
  // A missing timeCh is passed on as it is, so 下单 never stands alone.
  if (type === 'LATEST_BUYER') return { userPhoto, label: timeCh && `${timeCh}下单` }
  if (type === 'LATEST_COMMENT') return { userPhoto, label: comment }
  return undefined
}
