/** Hands out the ids of members, shops, goods, orders and everything else. */
export class Ids {
  private last = 1000
  next = () => ++this.last
}

/** The ids of a text like "3,5". */
export const idList = (text: unknown) =>
  String(text ?? '')
    .split(',')
    .map(Number)
    .filter(Boolean)
