/** The columns of the picker's wheel. Each depends on what is chosen in those before it. */
import dayjs from 'dayjs'

const numbers = (from: number, to: number, unit: string) =>
  Array.from({ length: to - from + 1 }, (_, index) => {
    const value = String(from + index).padStart(2, '0')
    return { text: value + unit, value }
  })

/** Year, month and day, with the time also hour and minute; every month ends with its own last day. */
export function dateColumns([year, month]: unknown[], withTime: boolean) {
  const now = dayjs().year()
  const days = dayjs(`${year ?? now}-${month ?? '01'}-01`).daysInMonth()
  const date = [numbers(now - 20, now + 10, '年'), numbers(1, 12, '月'), numbers(1, days, '日')]
  return withTime ? [...date, numbers(0, 23, '时'), numbers(0, 59, '分')] : date
}

/** How the rows of a list are read. */
export interface RowReader<Row> {
  value: (row: Row) => unknown
  children: (row: Row) => Row[]
}

const depth = <Row>(rows: Row[], reader: RowReader<Row>): number =>
  rows.length && 1 + Math.max(...rows.map(row => depth(reader.children(row), reader)))

/** A tree as columns, as many as it is deep: the roots, then the children of what is chosen, or else comes first. */
export function treeColumns<Row>(roots: Row[], chosen: unknown[], reader: RowReader<Row>) {
  let rows = roots
  return Array.from({ length: depth(roots, reader) }, (_, index) => {
    const column = rows
    const row = column.find(row => reader.value(row) === chosen[index]) ?? column[0]
    rows = row ? reader.children(row) : []
    return column
  })
}

/** The rows from the root down to the one with this value; texts and numbers count as the same. */
export function pathTo<Row>(rows: Row[], value: unknown, reader: RowReader<Row>): Row[] | undefined {
  for (const row of rows) {
    if (String(reader.value(row)) === String(value)) return [row]
    const rest = pathTo(reader.children(row), value, reader)
    if (rest) return [row, ...rest]
  }
  return undefined
}
