/** The periods of the dashboards. */
import { choicesText, type FilterChoice } from '../../kit/filter/filter'
import type { TimeScope } from '../../types/finance'

export interface Period {
  /** The word by which cards and curves name it. */
  timeCh: string
  timeScope: TimeScope
  /** The dates of a free range, as query text. */
  paramUrl?: string
}

/** Today counts as one of the days. */
export const timeRange = [
  { key: '今日', value: 0, time: 0 },
  { key: '近七天', value: 1, time: 6 },
  { key: '近1月', value: 2, time: 29 },
]
export const presets: Period[] = [
  { timeCh: '今日', timeScope: 1 },
  { timeCh: '近7天', timeScope: 2 },
  { timeCh: '近1月', timeScope: 3 },
]

/** What was confirmed in the filter sheet: the two ends of a range, with the preset from which they came. */
export function periodOf(choices: FilterChoice[]): Period {
  const preset = presets[choices[0]?.selectTime ?? -1]
  if (preset) return preset
  const isFree = choices.some(({ value }) => value)
  return isFree ? { timeCh: '期间', timeScope: 4, paramUrl: choicesText(choices) } : presets[0]
}
