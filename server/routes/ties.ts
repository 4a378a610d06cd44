import type { Call } from '../kit'
import { idList } from '../lists'
import { asWritten } from '../world/shelves'

type Kind = 'product' | 'shop' | 'freight' | 'service' | 'member' | 'promise'

/** What is tied to the record that a picker edits, by the kind of that record. */
const owners: Record<string, (call: Call, id: number, kind: Kind) => unknown> = {
  COUPON: ({ world }, id, kind) =>
    kind === 'product' || kind === 'shop' || kind === 'service' ? world.coupons.find(id)?.scope[kind] : '',
  ARTICLE: ({ world }, id) => asWritten(world.school.articles.find(article => article.id === id))?.goodsIds,
  ENROLL: ({ world }, id) => asWritten(world.activities.find(id))?.productIds,
  GIFT: ({ world }, id) => asWritten(world.activities.gifts.find(gift => gift.id === id))?.receivers,
  SUBJECT: ({ world }, id) => asWritten(world.mall.albums.find(id))?.goodsIds,
  PRODUCT: ({ world: { goods } }, id, kind) =>
    kind === 'promise' ? asWritten(goods.find(id))?.promiseIds : goods.find(id)?.freightId,
  SERVICE: ({ world }, id) => asWritten(world.services.find(id))?.serviceIds,
}

/** The ids that a list shows as ticked; with a `checkFlag` of 1 it shows nothing else. */
export function tied(call: Call, kind: Kind) {
  const ids = owners[call.text('checkType')]?.(call, call.number('checkTypeId') ?? 0, kind)
  return new Set(idList(ids))
}
