/** What iOS 15 and Android's WebViews before 110 lack of the language. */
const copying = {
  toReversed<T>(this: T[]) {
    // `reverse` works in place, so it is given a copy.
    return [...this].reverse()
  },
  toSorted<T>(this: T[], order?: (a: T, b: T) => number) {
    return [...this].sort(order)
  },
  toSpliced<T>(this: T[], ...change: [start: number, count: number, ...rows: T[]]) {
    const copy = [...this]
    copy.splice(...change)
    return copy
  },
  with<T>(this: T[], place: number, row: T) {
    return Object.assign([...this], { [place]: row })
  },
}
// Defined this way the methods are not enumerable, so a `for...in` over an array doesn't meet
// them; a method the browser already has stays.
for (const [name, value] of Object.entries(copying))
  if (!(name in Array.prototype)) Object.defineProperty(Array.prototype, name, { value })

/**
 * Makes this a module, so that `copying` is no global name.
 */
export {}
