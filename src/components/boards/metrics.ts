import type { MetricItem } from '../../types/finance'

export interface ShownMetric extends MetricItem {
  /** The figure has fallen. */
  down?: boolean
}

/** A fall is written with a minus; cards show it by an arrow and its colour. */
export const withFalls = (metrics: MetricItem[]): ShownMetric[] =>
  metrics.map(metric =>
    metric.range?.includes('-') ? { ...metric, range: metric.range.split('-')[1], down: true } : metric,
  )
