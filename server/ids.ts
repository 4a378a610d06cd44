/** Hands out the ids of members, shops, goods, orders and everything else. */
export class Ids {
  private last = 1000
  next = () => ++this.last
}
