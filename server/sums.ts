/** What the rows of a list come to, and how they fall into groups. */
export const sum = <Row>(rows: Row[], amount: (row: Row) => number = Number) =>
  rows.reduce((total, row) => total + amount(row), 0)

/** The rows by a key, those first that come first here. */
export function byKey<Row, Key>(rows: Row[], key: (row: Row) => Key) {
  const groups = new Map<Key, Row[]>()
  for (const row of rows) {
    const group = groups.get(key(row))
    if (group) group.push(row)
    else groups.set(key(row), [row])
  }
  return groups
}
export const groupsOf = <Row>(rows: Row[], key: (row: Row) => unknown) => [...byKey(rows, key).values()]
