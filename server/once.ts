/** An order that reaches the server twice, since its page was loaded again on a bad line, is placed once. */
import type { Call } from './kit'
import { Refused } from './refused'
import type { Member } from './world/people'

const placed = new WeakMap<Member, Map<string, { asked: string; answer: unknown }>>()

/** A second request with the same `orderKey` is answered with the order that stands, unless it asks for another one. */
export const once = (place: (call: Call) => unknown) => (call: Call) => {
  const { me, body } = call
  if (typeof body.orderKey !== 'string') return place(call)
  const own = placed.get(me) ?? new Map()
  placed.set(me, own)
  const asked = JSON.stringify(body)
  const earlier = own.get(body.orderKey)
  if (!earlier) own.set(body.orderKey, { asked, answer: place(call) })
  else if (earlier.asked !== asked) throw new Refused('您刚才提交的订单已生成，请在“我的”中查看')
  return own.get(body.orderKey).answer
}
