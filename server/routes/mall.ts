/** The mall as its visitors read it: categories, searches, recommendations, goods with prices and figures, reviews. */
import type { Comment, CommentStatistic } from '../../src/types/comment'
import type {
  LatestEvent,
  Product,
  ProductCard,
  ProductCategory,
  ProductSearch,
  ProductSku,
  ProductStatistic,
  RegionLibrary,
  RegionLibraryCategory,
  StatisticTag,
  Subject as SubjectCard,
  UserPrice,
} from '../../src/types/goods'
import type { FreightTemplate } from '../../src/types/freight'
import type { Commission } from '../../src/types/promotion'
import { day, now } from '../clock'
import { agoText } from '../format'
import type { Call, Routes } from '../kit'
import { idList } from '../lists'
import { Refused, found } from '../refused'
import { matches } from '../search'
import { isPassed } from '../world/audits'
import { sum } from '../sums'
import type { Freight } from '../world/freights'
import { stockAt, type Category, type Goods, type Sku } from '../world/goods'
import type { Subject } from '../world/mall'
import { wasPaid } from '../world/orderSteps'
import type { World } from '../world'
import { addressOf, usualAddress } from '../world/people'
import type { Price } from '../world/prices'
import { isPromoter } from '../world/roles'
import { uploadRows } from '../world/uploads'
import { asWritten, inAudit } from '../world/shelves'

/** Costs and signs are the seller's own. */
function productSku(
  { id, name, data, extra, price, cost, pic, stock, sign }: Sku,
  goods: Goods,
  isOwn = false,
): ProductSku {
  // Without isOwn the spread adds nothing, so the keys for cost and sign are absent from the
  // answer instead of empty. Prices are held in hundredths: 1250 leaves as 12.5.
  return {
    skuId: id,
    productId: goods.id,
    name,
    skuData: JSON.stringify(data),
    spuData: JSON.stringify(extra),
    price: price / 100,
    pic,
    stock,
    ...(isOwn && { costPrice: cost / 100, sellerGoodsSign: sign }),
  }
}

/**
 * Cuts the text to its date, so "2030-05-01 12:00:00" gives "2030-05-01前有效". No end gives an empty
 * text.
 */
const validity = (until?: string) => (until ? `${until.slice(0, 10)}前有效` : '')

/** What a SKU brings whoever recommends it. */
export function commission(world: World, goods: Goods, sku: Sku, promoterId?: number): Commission {
  // The price is asked for without a buying member, so what counts is the promoter's discount.
  // That discount is added back to his commission to show the full profit before he gives any of
  // it away. With a list price of 10000, a promoter price of 9500 and a commission of 300,
  // sellerProfit is 8 and reducePrice is 5.
  const { price, commission, kind, until } = world.prices(goods, sku, undefined, promoterId)
  const reduced = kind === 'promoter' ? sku.price - price : 0
  return {
    price: sku.price / 100,
    sellerProfit: (commission + reduced) / 100,
    reducePrice: reduced / 100,
    sellerProfitRate: `${goods.commissionRate}%`,
    validTimeCh: validity(until),
  }
}

/**
 * Goods that are exactly thirty days old are no longer new.
 */
const isNew = ({ createTime }: Goods) => +now() - +createTime < 30 * day

/** What a promoter earns on one piece, less the discount that he gives; whoever is none reads it without. */
const earned = ({ world, member }: Call, goods: Goods, sku: Sku) =>
  world.prices(goods, sku, undefined, member?.roleIds.sellerId).commission / 100

/**
 * Builds the card that lists, searches and subjects share. Goods without SKUs still get a card,
 * with a commission of 0 and an empty spuData list. The SKUs are rendered without isOwn, so costs
 * stay out of cards even for the seller himself. A visitor who is not signed in has no favourite
 * and no promoter id.
 */
export function productCard(call: Call, goods: Goods): ProductCard {
  const { world, member } = call
  const sku = world.goods.firstSku(goods)
  const { name, pic } = goods
  return {
    productId: goods.id,
    productName: name,
    pic,
    price: world.goods.price(goods) / 100,
    keywords: goods.keywords,
    commission: sku ? earned(call, goods, sku) : 0,
    skus: goods.skus.map(sku => productSku(sku, goods)),
    spuData: JSON.stringify(goods.skus[0]?.extra ?? []),
    shop: { shopId: goods.shop.id, adminId: world.shops.adminId(goods.shop) },
    commissionExt: world.goods.cardSkus(goods).map(sku => commission(world, goods, sku, member?.roleIds.sellerId)),
    favoriteStatus: !!member && world.goods.favourites(member.id).has(goods.id),
    tag: isNew(goods) ? [{ type: 'NEW' }] : [],
  }
}

const cards = (call: Call, goods: Goods[], pageSize?: number, pageNum?: number) =>
  call.pageOf(goods, one => productCard(call, one), pageSize, pageNum)

/** Beside the member's card stands what it saves, in place of what a promoter earns. */
function memberCards(call: Call, goods: Goods[]) {
  // What the member's price takes off the list price: 10000 against 9000 saves 10.
  const saving = (one: Goods, sku: Sku) => (sku.price - call.world.prices(one, sku).vipPrice) / 100
  // sellerProfit has to come after the spread, since it replaces the promoter's figure under the
  // same key.
  const savings = (one: Goods) =>
    call.world.goods.cardSkus(one).map(sku => ({ ...commission(call.world, one, sku), sellerProfit: saving(one, sku) }))
  return call.pageOf(goods, one => ({ ...productCard(call, one), commissionExt: savings(one) }))
}

/**
 * Calls itself for the children, so the whole tree below a category is copied. A category without
 * children ends the descent with an empty list.
 */
export const categoryNode = ({ id, name, icon, children }: Category): ProductCategory => ({
  id,
  name,
  icon,
  children: children.map(categoryNode),
})

/**
 * regions and regionCh are joined in the same order, so the ids and the readable paths match by
 * position.
 */
export const freightTemplate = ({ world }: Call, { id, name, regions, fee }: Freight): FreightTemplate => ({
  id,
  name,
  regions: regions.join(','),
  regionCh: regions.map(region => world.regions.path(region, '-')).join(','),
  fee,
})

/** Goods that the user may see: passed ones, the own, and as an administrator those that he looks after. */
function visibleGoods(call: Call, id: number) {
  // Gives the goods together with whether the caller keeps them, which decides later about costs
  // and view counts. Goods that do not exist are refused before any question of rights, and with
  // other words than goods that are merely not on sale.
  const goods = call.world.goods.find(id)
  const isOwn = !!goods && call.keeps(goods.shop)
  if (!goods) throw new Refused('商家已不再提供这件商品', 404)
  // Those that are sold already wait again once their seller has changed them.
  if (!isOwn && !(isPassed(inAudit(goods)) && call.world.shops.isPublic(goods.shop)))
    throw new Refused('商品暂停销售，请稍后再来看看', 404)
  return { goods, isOwn }
}

/** Who keeps goods mends what was refused of them; others read them as they have passed. */
export const goodsAsRead = (call: Call, goods: Goods) => (call.keeps(goods.shop) ? asWritten(goods) : goods)

/**
 * Puts the detail page together from two versions of the goods. Name, description, pictures,
 * category, brand and promises come from the version as read, which for the keeper may hold
 * changes still under audit. SKUs, freight, sale state and views come from the goods themselves.
 * The path may hold a seller's sign or an id; the sign is tried first.
 */
function product(call: Call): Product {
  const { world, member } = call
  const { goods, isOwn } = visibleGoods(call, world.goods.findBySign(call.path.id)?.id ?? call.id())
  const written = goodsAsRead(call, goods)
  // The visit is noted for any signed-in member, the keeper included, while the view counts below
  // leave the keeper out.
  if (member) world.visits.note(member.id, goods)
  // Who keeps them looks after them.
  if (!isOwn) {
    goods.views++
    world.visits.count(goods.memberId)
  }
  const { qualifications, freights } = world
  // The goods' member id is passed along only for the keeper; others get the promises without it.
  const labels = qualifications.promised(written.promiseIds, isOwn ? goods.memberId : undefined)
  const freight = freights.find(goods.freightId)
  const brandName = world.goods.brandName(written)
  // A visitor or a member without a usual address leaves this undefined, and the stock below is
  // then asked for without a region.
  const address = member && usualAddress(member)
  // The album and the details become comma-separated text, from which the upload rows are built
  // too.
  const [album, details] = [written.album.join(), written.details.join()]
  return {
    productId: goods.id,
    productName: written.name,
    description: written.description,
    keywords: goods.keywords,
    pic: written.pic,
    category: { categoryId: written.category.id, categoryName: written.category.name },
    ...(brandName && { brand: { brandId: written.brandId!, brandName } }),
    shop: {
      shopId: written.shop.id,
      shopName: written.shop.name,
      adminId: world.shops.adminId(written.shop),
    },
    albumPics: album,
    detailHtml: details,
    detailWeApp: details,
    albumPicsUpload: uploadRows(album),
    detailHtmlUpload: uploadRows(details),
    labelIds: written.promiseIds.join(','),
    labels: labels.map(({ name }) => name).join(','),
    labelIdsCh: JSON.stringify(labels.map(({ name, describe }) => ({ name, desc: describe }))),
    freights: freight ? [freightTemplate(call, freight)] : [],
    freightCh: freight?.name ?? '',
    verifyStatus: written.verifyStatus,
    rejectDescribe: written.rejectDescribe,
    hasPassed: isPassed(goods),
    skus: goods.skus.map(sku => productSku(sku, goods, isOwn)),
    favoriteStatus: !!member && world.goods.favourites(member.id).has(goods.id),
    isSaleable: world.goods.isSaleable(goods),
    publishStatus: goods.onSale,
    commission: productCard(call, goods).commission,
    ...(goods.warehouse && { stockJD: { address, stockStatus: stockAt(goods, address?.region) } }),
  }
}

function statistic(call: Call): ProductStatistic {
  const { world } = call
  const goods = world.goods.byId(call.id())
  // The list is turned by the goods id before zeros are dropped. Id 7 with five counts starts at
  // index 2, so SALE leads, followed by PAY_AGAIN_USERS. If SALE is 0, the next count that is not
  // 0 takes the lead.
  const counts: StatisticTag[] = [
    { type: 'PAY_USERS', value: goods.buyers },
    { type: 'VIEW_USERS', value: goods.views },
    { type: 'SALE', value: goods.sold },
    { type: 'PAY_AGAIN_USERS', value: goods.buyersAgain },
    { type: 'TIME_LOWER', value: goods.lowestDays },
  ]
  // Cards show the first one, so each goods item starts with another.
  const first = goods.id % counts.length
  const { all, kind } = world.goods.ranks(goods)
  const tops: StatisticTag[] = []
  // The two ranks are judged separately, so goods may carry both tags, one or none: tenth overall
  // and fourth of their kind gives TOP alone.
  if (all <= 10) tops.push({ type: 'TOP', value: all })
  if (kind <= 3) tops.push({ type: 'CATE_TOP', value: kind })
  return {
    COUNT: [...counts.slice(first), ...counts.slice(0, first)].filter(({ value }) => value),
    LATEST: latest(call, goods),
    TOP: tops,
    TAG: isNew(goods) ? [{ type: 'NEW', value: 1 }] : [],
  }
}

/**
 * Takes one paid order with these goods and their first review, and leaves out whichever is
 * missing. Lines are matched by the goods object itself, not by id.
 */
function latest({ world }: Call, goods: Goods): StatisticTag[] {
  const order = world.orders.all.find(order => wasPaid(order) && order.lines.some(line => line.goods === goods))
  const [review] = world.reviews.of(goods.id)
  const events: StatisticTag[] = []
  // The event travels as JSON text, because a tag has a single value.
  const add = (type: StatisticTag['type'], event: LatestEvent) => events.push({ type, value: JSON.stringify(event) })
  if (order)
    add('LATEST_BUYER', { userPhoto: world.people.byId(order.memberId).icon, timeCh: agoText(order.createTime) })
  if (review) add('LATEST_COMMENT', { userPhoto: world.reviews.shown(review).userPhoto, comment: review.content })
  // Odd ids put the review before the buyer, even ones the buyer first. The array was made here,
  // so reversing it in place touches nothing else.
  return goods.id % 2 ? events.reverse() : events
}

const priceKinds: Record<Price['kind'], string> = { list: '商城价', vip: '会员价', promoter: '推广价' }

/**
 * Prices one SKU for the current member, taking into account the sellerId in the request through
 * whom he may have come.
 */
function userPrice(call: Call, goods: Goods, sku: Sku): UserPrice {
  const { world, member } = call
  const { price, vipPrice, kind, until } = world.prices(goods, sku, member, call.number('sellerId'))
  // discountRate counts in tenths of the list price: 8500 of 10000 gives 8.5, and the full price
  // gives 10. savingPrice is what a membership would take off further, so 8500 against a vipPrice
  // of 8000 gives 5. It is 0 for whoever has the member's price already, and is kept from falling
  // below 0.
  return {
    productId: goods.id,
    skuId: sku.id,
    price: price / 100,
    discountTypeCh: priceKinds[kind],
    icon: '',
    discountRate: Math.round((price / sku.price) * 100) / 10,
    // A promoter reads what he earns on others, through whomever he came himself.
    reducePrice: member && isPromoter(member) ? earned(call, goods, sku) : (sku.price - price) / 100,
    validTimeCh: kind === 'vip' ? '会员期内有效' : validity(until),
    savingPrice: kind === 'vip' ? 0 : Math.max(0, price - vipPrice) / 100,
  }
}

function userPrices(call: Call) {
  const { goods } = call.world
  // A known SKU wins and gives a list of one. An unknown one falls through to the product ids,
  // where the single and the plural parameter are read as one list.
  const skuId = call.number('skuId')
  const one = skuId ? goods.sku(skuId) : undefined
  if (one) return [userPrice(call, one.goods, one.sku)]
  return idList(`${call.text('productId')},${call.text('productIds')}`)
    .flatMap(id => goods.find(id) ?? [])
    .flatMap(item => {
      // Goods without a SKU have no price to show and drop out, as unknown ids do one step
      // earlier. The answer can therefore be shorter than the list of ids.
      const sku = goods.firstSku(item)
      return sku ? userPrice(call, item, sku) : []
    })
}

/**
 * Works out the share of good reviews and how often each tag was given. Without reviews the rate
 * is left out, which also avoids dividing by 0. Two good reviews out of three give 67%.
 */
function commentStatistic(call: Call): CommentStatistic {
  const reviews = call.world.reviews.of(call.number('productId') ?? 0)
  const good = reviews.filter(({ score }) => score >= 4).length
  const tags = new Map<string, number>()
  // The inner Set counts a tag once per review, however often that review repeats it.
  for (const tag of reviews.flatMap(review => [...new Set(review.tags)])) tags.set(tag, (tags.get(tag) ?? 0) + 1)
  return {
    RATE: reviews.length ? [{ label: '好评率', value: `${Math.round((good / reviews.length) * 100)}%` }] : [],
    TAG: [...tags].map(([label, value]) => ({ label, value })).sort((one, other) => other.value - one.value),
  }
}

function comments(call: Call): { list: Comment[] } {
  const { reviews } = call.world
  // A parameter that is not given does not filter. For the kind, a score of 4 or more is good and
  // 2 or less is bad, so a 3 appears under neither; an unknown kind shows all reviews.
  const [kind, orderSn, lineId] = [call.text('selectType'), call.text('orderSn'), call.number('orderItemId')]
  const rows = reviews
    .of(call.number('productId') ?? 0)
    .filter(review => (!orderSn || review.orderSn === orderSn) && (!lineId || review.lineId === lineId))
    .filter(
      ({ pics, score }) =>
        (kind !== 'PIC' || pics.length) && (kind !== 'GOOD' || score >= 4) && (kind !== 'BAD' || score <= 2),
    )
  // shown is handed over as a bare function, so it must not rely on "this".
  return call.pageOf(rows, reviews.shown)
}

/** Leaves out what the person does not want to see. */
function wanted({ world, member }: Call, rows: Goods[]) {
  // Visitors are asked about with an undefined id. The filter returns a new array, which is why
  // callers may sort the result in place.
  const unwanted = world.mall.unwanted(member?.id)
  return rows.filter(({ id }) => !unwanted.has(id))
}

/** Goods for one person, by what fits the occasion. */
function recommended(call: Call) {
  const { goods } = call.world
  const rows = wanted(call, goods.forSale())
  const isPromoting = call.text('selectType') === 'SELL'
  // Serves for ranking alone, so the units do not matter: a price of 10000 at 5% (50000) comes
  // before 3000 at 10% (30000).
  const earnings = (one: Goods) => goods.price(one) * one.commissionRate
  return isPromoting ? rows.sort((one, other) => earnings(other) - earnings(one)) : rows
}

/**
 * The subject borrows its picture from the first of its goods on sale, and has an empty one when
 * none is on sale.
 */
function subjectCard(call: Call, subject: Subject): SubjectCard {
  const { id, name, tag } = subject
  const products = call.world.mall.onSale(subject).map(one => productCard(call, one))
  return { subjectId: id, subjectName: name, subjectPic: products[0]?.pic ?? '', subjectTag: tag, products }
}

/**
 * The first goods of the region stand for it with picture and name, while the count adds up the
 * buyers of all its goods, the first included. A region without goods keeps its entry, with the
 * logo, empty texts and 0.
 */
function library({ world }: Call, { id, name }: { id: number; name: string }): RegionLibrary {
  const [star, ...others] = world.mall.inLibrary(id)
  return {
    libId: id,
    name,
    icon: star?.pic ?? '/static/logo.png',
    productPic: star?.pic ?? '',
    productName: star?.name ?? '',
    favoriteCounts: star ? sum([star, ...others], ({ buyers }) => buyers) : 0,
  }
}

export const mallRoutes: Routes = {
  'GET /mall/categories/:parent': ({ world, path }) =>
    (Number(path.parent) ? (world.goods.category(Number(path.parent))?.children ?? []) : world.goods.categories).map(
      ({ id, name, icon }) => ({ id, name, icon }),
    ),
  'GET /mall/product/category': call => {
    const { goods, services, shops } = call.world
    const shopId = call.number('shopId')
    // Without a shop the goods' category tree is returned. With one, the menu of its owner's
    // services takes its place, and the ids there are mere positions from 1, which shift when the
    // menu changes.
    if (!shopId) return goods.categories.map(categoryNode)
    return services
      .menuOf(shops.find(shopId)?.memberId)
      .map(({ name }, index): ProductCategory => ({ id: index + 1, name, icon: '', children: [] }))
  },

  'GET /mall/product/recommend': call => {
    const { goods } = call.world
    // position takes precedence over region when both are given.
    const rows = wanted(call, goods.forSale(call.text('position') || call.text('region')))
    // Moves the recommended goods to the front and keeps the order within both groups, since the
    // sort is stable. toSorted leaves rows as they were for the other branch.
    const first = rows.toSorted((one, other) => Number(other.recommended) - Number(one.recommended))
    return cards(call, call.text('selectType') ? goods.sorted(rows, call.text('selectType')) : first)
  },
  'GET /mall/user/product/recommend': call =>
    (call.text('selectType') === 'VIP' ? memberCards : cards)(call, recommended(call)),
  'POST /mall/user/product/notIntention/:id': call => {
    // Adds to the very set that wanted reads, so the goods disappear from the member's
    // recommendations.
    call.world.mall.unwanted(call.me.id).add(call.id())
    return 1
  },

  'GET /mall/product/search/history': ({ world, me }) => world.searches.of(me.id, 'mall'),
  /** Searches for goods and for services share the history. */
  'PUT /mall/product/search/history/del': ({ world, me, body }) => {
    // An id that is missing, 0 or no number is passed on as undefined.
    world.searches.remove(me.id, Number(body.id) || undefined)
    return 1
  },
  'POST /mall/product/search': call => {
    const { world, member } = call
    const search = call.body as ProductSearch
    // Lists of a category ask by its name too, but leave this out.
    const isTyped = search.hotSearch === 0 && Number(search.pageNum ?? 1) === 1
    // Anything but 1 is noted as type 0.
    const type = Number(search.type) === 1 ? 1 : 0
    // Further pages of the same search are not noted again, because isTyped holds for page 1
    // alone.
    if (isTyped) world.searches.note(member?.id, 'mall', search.keywords ?? '', type, search.shopId)
    return cards(call, world.goods.search(search), Number(search.pageSize ?? 10), Number(search.pageNum ?? 1))
  },

  'GET /mall/subject/top': call =>
    call.pageOf(call.world.mall.subjects(), subject => subjectCard(call, subject), call.number('pageSize') ?? 4),
  'GET /mall/subject/:id': call => {
    // Looks among the same subjects that the top list shows, so any other id is refused.
    const subject = found(
      call.world.mall.subjects().find(({ id }) => id === call.id()),
      '专辑',
    )
    return call.page(subjectCard(call, subject).products, call.number('pageSize') ?? 12)
  },

  'GET /mall/region/lib': call =>
    call.pageOf(
      call.world.mall.libraries.filter(({ name }) => matches(call.text('keywords'), name)),
      one => library(call, one),
      call.number('pageSize') ?? 12,
    ),
  'GET /mall/region/lib/category/:id': call => {
    // The Set drops repeated categories by object identity and keeps the order in which the goods
    // first bring them up.
    const categories = new Set(call.world.mall.inLibrary(call.id()).map(({ category }) => category))
    return [...categories].map(({ id, name, icon }): RegionLibraryCategory => ({ categoryId: id, name, icon }))
  },

  'GET /mall/product/detail/:id': product,
  'GET /mall/product/detail/:id/statistic': statistic,
  'GET /mall/product/detail/:id/jd/stock': call => {
    // Visibility is checked as for the detail page. Unlike there, an address is required here:
    // without one the request is refused.
    const { goods } = visibleGoods(call, call.id())
    const { region } = found(addressOf(call.me, call.number('addressId')), '收货地址')
    return { stockStatus: stockAt(goods, region) }
  },
  'GET /mall/product/sku': call => {
    // The ownership found here decides whether the SKUs carry cost and sign.
    const { goods, isOwn } = visibleGoods(call, call.number('productId') ?? 0)
    const skuId = call.number('skuId')
    // An unknown skuId gives an empty list, no refusal.
    return goods.skus.filter(({ id }) => !skuId || id === skuId).map(sku => productSku(sku, goods, isOwn))
  },
  'GET /mall/product/user/price': userPrices,
  'GET /mall/product/comment/statistic': commentStatistic,
  'GET /mall/product/comments': comments,

  'POST /mall/product/favorite/:id': call => {
    const { world, me } = call
    // Only goods that the member may see can become favourites. Cancelling has no such check, so a
    // favourite can still be removed after its goods have left the sale.
    const { goods } = visibleGoods(call, call.id())
    world.goods.keep(me.id, goods.id)
    const about = { thingId: goods.id, photo: goods.pic, name: goods.name }
    world.notices.mark({ type: 'FAVORITE', memberId: goods.shop.memberId, actorId: me.id, ...about })
    return 1
  },
  'POST /mall/product/cancel/favorite/:id': call => {
    const { world, me } = call
    world.goods.favourites(me.id).delete(call.id())
    // The notice is identified by type, actor and goods, the same values with which it was marked.
    world.notices.unmark({ type: 'FAVORITE', actorId: me.id, thingId: call.id() })
    return 1
  },
}
