/** How every chart looks: what the drawing library is told for each kind. */
import type { EChartsCoreOption } from 'echarts/core'
import type { ChartData, ChartSlice } from '../../types/finance'

/** Along an axis, or the parts of a whole. */
export type ChartKind = 'area' | 'line' | 'bar' | 'ring'
export type AnyChart = ChartData | ChartData<ChartSlice>
export interface ChartOptions {
  /** How many categories are seen at a time; a finger moves to the others. */
  visible?: number
  /** The first category that is seen. */
  from?: number
  /** The last series has an axis of its own on the right. */
  isRightOwn?: boolean
  /** The slices are sums of money, which the legend tells. */
  isMoney?: boolean
  /** The categories are told by their rank. */
  isRanked?: boolean
}

export const colours = [
  '#3e7af1',
  '#1acfc1',
  '#ff830e',
  '#e94a5e',
  '#78509b',
  '#8993d7',
  '#fc8452',
  '#9a60b4',
  '#ea7ccc',
  // Service orders have ten states.
  '#b0b7c3',
]
const [grey, line, ink] = ['#808080', '#eee', '#222']

export const slicesOf = (data: AnyChart) =>
  (data.series[0]?.data ?? []).flatMap((slice: ChartSlice | number) => (typeof slice === 'object' ? slice : []))
const numbersOf = (data: AnyChart) =>
  data.series.map(series => series.data.map((value: ChartSlice | number) => Number(value) || 0))
/** Whether there is nothing to draw: a line along 0 says no more than the words do. */
export const isBlank = (kind: ChartKind, data: AnyChart) =>
  kind === 'ring'
    ? !slicesOf(data).some(({ value }) => value)
    : !data.categories?.length || !numbersOf(data).some(row => row.some(Boolean))

const short = (value: number) => (Math.abs(value) >= 1e4 ? `${Number((value / 1e4).toFixed(2))}万` : String(value))
const exact = (value: unknown) => Number(value).toLocaleString('en-US')
export const figure = (value: number, isMoney = false) => (isMoney ? `￥${exact(value)}` : String(value))

/** Days that are all of one year are written without the year. */
function labels(categories: string[]) {
  const isOneYear = new Set(categories.map(text => text.slice(0, 4))).size === 1
  return categories.map(text => (/^\d{4}-\d\d-\d\d$/.test(text) ? text.slice(isOneYear ? 5 : 2) : text))
}

const fields = 4
const rounds = [1, 2, 3, 4, 6, 8, 10]
/** Every axis has four fields, so that the lines of two axes meet. With values below 0 the library divides it. */
function scale(values: number[]) {
  const [least, most] = [Math.min(0, ...values), Math.max(...values, fields)]
  if (least < 0) return {}
  const power = 10 ** Math.floor(Math.log10(most / fields))
  const interval = rounds.find(round => round * power * fields >= most)! * power
  return { min: 0, max: interval * fields, interval }
}
const tip = { confine: true, valueFormatter: exact, textStyle: { color: ink, fontSize: 13 }, borderWidth: 0 }
const valueAxis = (values: number[]) => ({
  type: 'value',
  ...scale(values),
  axisLabel: { color: grey, fontSize: 11, formatter: short },
  splitLine: { lineStyle: { color: line } },
})

/** Its figure stands in its middle. */
function ring(data: AnyChart) {
  return {
    tooltip: { show: false },
    series: {
      type: 'pie',
      radius: ['56%', '92%'],
      data: slicesOf(data).map(({ name, value }) => ({ name, value })),
      label: { show: false },
      itemStyle: { borderColor: '#fff', borderWidth: 2, borderRadius: 5 },
      emphasis: { scaleSize: 5 },
    },
  }
}

function along(kind: ChartKind, data: AnyChart, { visible, from = 0, isRightOwn, isRanked }: ChartOptions) {
  const known = data.categories ?? []
  const categories = isRanked ? known.map((_, index) => `${index + 1}`) : labels(known)
  const rows = numbersOf(data)
  const right = isRightOwn && rows.length > 1 ? rows.length - 1 : -1
  const left = rows.filter((_, index) => index !== right).flat()
  const isMoved = !!visible && categories.length > visible
  const first = isMoved ? Math.min(from, categories.length - visible) : 0
  // With another filter mode, a tip would show the figures of neighbouring categories.
  const zoom = { startValue: first, endValue: first + (visible ?? 0) - 1, zoomLock: true, filterMode: 'none' }
  return {
    grid: { left: 4, right: right < 0 ? 14 : 4, top: 12, bottom: isMoved ? 18 : 4, outerBoundsMode: 'same' },
    xAxis: {
      type: 'category',
      data: categories,
      boundaryGap: kind === 'bar',
      axisLine: { show: false },
      axisTick: { show: false },
      axisLabel: { color: grey, fontSize: 11, hideOverlap: true },
    },
    yAxis: [valueAxis(left), ...(right < 0 ? [] : [{ ...valueAxis(rows[right]), splitLine: { show: false } }])],
    dataZoom: isMoved
      ? [
          { ...zoom, type: 'inside', preventDefaultMouseMove: false },
          {
            ...zoom,
            type: 'slider',
            brushSelect: false,
            showDetail: false,
            showDataShadow: false,
            height: 4,
            bottom: 2,
            left: 4,
            right: 4,
            handleSize: 0,
            moveHandleSize: 0,
            borderColor: 'transparent',
            backgroundColor: '#f1f1f1',
            fillerColor: '#c8c8c8',
          },
        ]
      : [],
    tooltip: {
      ...tip,
      trigger: 'axis',
      axisPointer: { type: kind === 'bar' ? 'shadow' : 'line', lineStyle: { color: grey, type: 'dashed' } },
    },
    series: rows.map((values, index) => ({
      name: data.series[index].name,
      data: values,
      yAxisIndex: index === right ? 1 : 0,
      ...(kind === 'bar'
        ? { type: 'bar', barMaxWidth: 14, itemStyle: { borderRadius: [4, 4, 0, 0] } }
        : {
            type: 'line',
            smooth: true,
            smoothMonotone: 'x',
            symbol: 'circle',
            symbolSize: 8,
            // One day alone makes no line.
            showSymbol: values.length === 1,
            lineStyle: { width: 2 },
            ...(kind === 'area' && index !== right && { areaStyle: { opacity: 0.1 } }),
          }),
    })),
  }
}

export const drawing = (kind: ChartKind, data: AnyChart, options: ChartOptions): EChartsCoreOption => ({
  color: colours,
  textStyle: { fontFamily: 'inherit' },
  animationDuration: 400,
  animation: !matchMedia('(prefers-reduced-motion: reduce)').matches,
  ...(kind === 'ring' ? ring(data) : along(kind, data, options)),
})
