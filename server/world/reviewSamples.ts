/** What the neighbours have said about the sample goods. */
import { hour } from '../clock'
import { seeded } from '../random'
import type { World } from './parts'
import { neighbours } from './peopleSamples'

/**
 * Fills the goods with made-up reviews, written straight into the lists that the review store
 * hands out. Goods that sell best get by far the most. Score and text are drawn as a pair, and the
 * tags and the seller's reply then follow from them, so that a review doesn't contradict itself.
 */
const reviewTags = ['质量很好', '发货快', '包装完好', '性价比高', '与描述一致', '会再买']
const slow = '东西不错，就是物流比预计慢了半天。'
const texts: [score: number, content: string][] = [
  [5, '收到了，比想象中还要好，家里人都很喜欢。'],
  [5, '第二次买了，品质一直很稳定，会继续支持。'],
  [5, '包装很仔细，送货师傅也很客气，好评！'],
  [4, slow],
  [5, '朋友推荐的，果然没有失望。'],
  [4, '总体满意，价格也合适。'],
  [2, '和图片有点差距，联系客服后给了补偿。'],
  [5, '下单第二天就到了，质量很好。'],
  [3, '一般般，对得起这个价格。'],
]
const thanks = ['感谢您的支持，欢迎再次光临小店~', '谢谢认可，期待您再来！', '']
const apology = '抱歉给您带来不便，我们会继续改进。'

export function fillReviews({ ids, people, goods, reviews }: World) {
  // A fixed seed repeats the same draws on each run; one more or one less draw changes all that
  // come after it.
  const random = seeded(37)
  const buyers = neighbours(people)

  for (const [place, { id, pic, skus }] of goods.sorted(goods.records, 'SALE').entries()) {
    const count = place < 15 ? random.between(23, 32) : random.between(0, 6)
    for (let number = 0; number < count; number++) {
      const [score, content] = random.pick(texts)
      // Where place is a multiple of six both steps hit the same tag; shown drops the double.
      const tags = [0, place].map(step => reviewTags[(number + step) % reviewTags.length])
      reviews.of(id).push({
        id: ids.next(),
        goodsId: id,
        memberId: random.pick(buyers).id,
        score,
        content,
        pics: number % 4 ? [] : [pic],
        tags: score > 3 ? tags.filter(tag => tag !== '发货快' || content !== slow) : [],
        anonymous: number % 5 === 4,
        attr: JSON.stringify(random.pick(skus).data),
        reply: score < 4 ? apology : random.pick(thanks),
        createTime: new Date(Date.now() - (number * 31 + place) * hour),
      })
    }
  }
}
