/** What buyers say about goods. */
import type { Comment } from '../../src/types/comment'
import { now } from '../clock'
import { timeText } from '../format'
import { lookup } from '../refused'
import { sum } from '../sums'
import type { Goods } from './goods'
import type { World } from './parts'

/**
 * Keeps reviews in memory, one list for each product, and turns them into what the app displays.
 * Reading, scoring and adding all go through the same lists, which are handed out themselves and
 * not as copies. Whoever writes to a list directly therefore has to keep the newest first.
 */
export interface Review {
  id: number
  goodsId: number
  memberId: number
  /** The order and its line; absent on reviews from before the sample orders. */
  orderSn?: string
  lineId?: number
  score: number
  content: string
  pics: string[]
  tags: string[]
  anonymous: boolean
  /** JSON text: what was bought. */
  attr: string
  reply: string
  createTime: Date
}

/** With one decimal; 0 while nobody has judged. */
export const averageScore = (reviews: { score: number }[]) =>
  reviews.length ? Math.round((sum(reviews, ({ score }) => score) / reviews.length) * 10) / 10 : 0

export function createReviews({ ids, people }: World) {
  const byGoods = new Map<number, Review[]>()
  // The first request for a product stores an empty list and returns that very one, so a later
  // push or unshift on it is kept. Scoring goods without reviews creates such lists too.
  const of = (goodsId: number) => byGoods.get(goodsId) ?? byGoods.set(goodsId, []).get(goodsId)!

  return {
    /** Newest first. */
    of,
    add(review: Omit<Review, 'id' | 'createTime' | 'reply'>) {
      // The id, the blank reply and the time come after the spread, so they win over anything of
      // that name in the review.
      const added = { ...review, id: ids.next(), reply: '', createTime: now() }
      of(review.goodsId).unshift(added)
      return added
    },
    // Searches all lists anew on each call, as they are kept by product and not by review.
    byId: (id: number) => lookup([...byGoods.values()].flat(), '评价').byId(id),
    /** Of a shop or some goods. */
    score: (rows: Goods[]) => averageScore(rows.flatMap(({ id }) => of(id))),
    // Leaves out the member's id, and for an anonymous buyer the picture and all but the start of
    // the nickname: "Anna" becomes "A***".
    shown({ id, memberId, score, content, pics, tags, anonymous, attr, reply, createTime }: Review): Comment {
      const { icon, nickname } = people.byId(memberId)
      return {
        id,
        userPhoto: anonymous ? '/static/logo.png' : icon,
        userName: anonymous ? `${nickname.slice(0, 1)}***` : nickname,
        score,
        createTime: timeText(createTime),
        content,
        pic: pics,
        tag: [...new Set(tags)].join(','),
        productAttr: attr,
        replyContent: reply,
      }
    },
  }
}
export type Reviews = ReturnType<typeof createReviews>
