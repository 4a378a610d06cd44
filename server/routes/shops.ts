/** Shops as buyers see them and as their owners and administrators keep them. */
import type {
  RecommendedShop,
  ShopCategory,
  ShopFigures,
  ShopInfo,
  ShopRow,
  ShopSaleState,
} from '../../src/types/shops'
import { isServing, keepsShop, roleOfType, roleTable, sellsGoods } from '../../src/types/user'
import { timeText } from '../format'
import type { Call, Routes } from '../kit'
import { idList } from '../lists'
import { Refused, chosen, found } from '../refused'
import { matches } from '../search'
import { qrPicture } from '../qr'
import { sum } from '../sums'
import type { Goods } from '../world/goods'
import type { World } from '../world'
import { isPassed, isSame, type Audited } from '../world/audits'
import { sumOf } from '../world/ledger'
import { homeDistrict } from '../world/people'
import { isPromoter, persona } from '../world/roles'
import { tradedCategories, readShop } from '../world/shopForms'
import { asWritten, verdictBasis } from '../world/shelves'
import type { Shop } from '../world/shops'
import { productCard } from './mall'
import { subject } from './people'
import { inState, verifyGroups, visible } from './qualifications'
import { tied } from './ties'

/**
 * Answers what is asked about shops and takes in the form that creates or changes one. Most
 * handlers first find a shop or a list of them, ask call.keeps whether the caller keeps it, and
 * then show either what was written last or what has passed. shopInfo builds the common answer;
 * the applied shop and the managed list spread it and override or add fields. Scores, ranks and
 * income are worked out from the world's records on each call, so nothing here has to be kept in
 * step. Reading can still write: a visit by somebody who doesn't keep the shop raises its views.
 */
const categoryPath = ({ category }: Goods) => `${category.parent?.name}/${category.name}`

/** A local merchant is judged by whom he has served. */
const scoreOf = ({ workmen, people, reviews, goods }: World, shop: Shop) =>
  isServing(shop.role)
    ? workmen.score(workmen.of(people.byId(shop.memberId), shop.role).workmanId)
    : reviews.score(goods.in(shop))

/**
 * The percentage counts the shops with a strictly lower score, so equals don't outrank each other:
 * 6 lower ones among 8 shops give 75, and a shop that shares the lowest score gets 0. Income is
 * summed in hundredths and divided by 100. For those who don't keep the shop the spread of false
 * adds no income key at all, so the field is absent and not 0.
 */
function figures(call: Call, shop: Shop): ShopFigures {
  const { world } = call
  const score = scoreOf(world, shop)
  const outranked = world.shops.records.filter(other => scoreOf(world, other) < score).length
  return {
    score,
    fansCounts: world.follows.followersOf(shop.memberId).length,
    viewCounts: shop.views,
    ...(call.keeps(shop) && { income: sumOf(sales(world, shop)) / 100 }),
    tag: isServing(shop.role) ? String(servicesSold(world, shop)) : shop.tag,
    scorePercent: Math.round((outranked / world.shops.records.length) * 100),
  }
}

/** What buyers paid for the goods of a shop, or for the meals and services of a merchant, and did not get back. */
function sales({ ledger, orders }: World, shop: Shop) {
  // A merchant's trades are told by member and role together, as the same member may sell in
  // another role as well.
  if (isServing(shop.role))
    return ledger.trade().filter(({ seller }) => isSame(seller, { memberId: shop.memberId, role: shop.role }))
  // Trades carry an order id and no shop, so the shop's orders are gathered first. The set spares
  // a search through all orders for each row of the ledger.
  const placed = new Set(orders.all.flatMap(order => (order.shop === shop ? order.id : [])))
  return ledger.trade().filter(({ type, orderId }) => type === 'D' && placed.has(orderId))
}

/**
 * Services that the member offers in a role without a shop add 0 to the sum.
 */
const servicesSold = ({ services }: World, { memberId }: Shop) =>
  sum(services.all(), service => (service.memberId === memberId && keepsShop(service.workman.role) ? service.sales : 0))

/** The share of promoters who recommend something of a shop. */
function favouriteRate({ world }: Call, shop: Shop) {
  // A promoter counts once, however many goods of the shop he has chosen: 3 of 40 promoters are
  // 7.5 and give "8%". If nobody recommends anything the answer is an empty text, which also
  // avoids dividing by zero when there are no promoters.
  const goods = world.goods.in(shop)
  const promoters = world.promoters.all()
  const recommending = promoters.filter(({ id }) => goods.some(one => world.goods.favourites(id).has(one.id)))
  return recommending.length ? `${Math.round((recommending.length / promoters.length) * 100)}%` : ''
}

/** Well rated shops with something to choose from come first. */
export function bestShops({ goods, reviews, shops }: World) {
  // The number of saleable goods counts up to 4, so that a big range can't outweigh the rating
  // without limit: a score of 4.5 with 2 goods ranks 9, a score of 4 with 10 goods ranks 16.
  // Without saleable goods the rank is 0, but the shop stays in the list.
  const rank = (shop: Shop) =>
    reviews.score(goods.in(shop)) * Math.min(4, goods.in(shop).filter(goods.isSaleable).length)
  // filter makes a new array, so sorting leaves the order of the records alone. The rank is worked
  // out once for each shop before the sort and not in each comparison.
  return shops.records
    .filter(shop => sellsGoods(shop.role) && shops.isRun(shop))
    .map(shop => ({ shop, rank: rank(shop) }))
    .sort((one, other) => other.rank - one.rank)
    .map(({ shop }) => shop)
}

/** Who keeps a shop reads all the papers behind it, as they were written last, and buyers those that have passed. */
const asRead = <Paper extends Audited>(papers: Paper[], isKept: boolean) =>
  isKept ? papers.map(asWritten) : papers.filter(isPassed)
/** As their owner has put them. */
const brandsOf = ({ qualifications: { brands } }: World, { brandIds }: Shop, isKept: boolean) =>
  asRead(
    brandIds.flatMap(id => brands.find(id) ?? []),
    isKept,
  )

/** Contact and papers of the owner are public for shops; a buyer has to know who sells. */
function shopInfo(call: Call, shop: Shop): ShopInfo {
  const { world, member } = call
  const { companies } = world.qualifications
  const isKept = call.keeps(shop)
  // Everything below that depends on the version reads from shown, including the ids of company,
  // brands and categories. Mixing in shop there would join papers of one version with the name of
  // another.
  const shown = isKept ? asWritten(shop) : shop
  // If no company has this id, or it hasn't passed and the reader is a buyer, company is undefined
  // and so are the five fields taken from it.
  const [company] = asRead(
    companies.records.filter(({ id }) => id === shown.companyId),
    isKept,
  )
  const own = brandsOf(world, shown, isKept)
  const goods = world.goods.in(shop).filter(world.goods.isSaleable)
  // Counts the saleable goods by category, in the order in which categories first turn up. Two
  // goods of category 5 and one of category 7 give two entries with 2 and 1.
  const categories = new Map<number, ShopCategory>()
  for (const one of goods) {
    const { id } = one.category
    const counted = categories.get(id) ?? { categoryId: id, categoryCh: categoryPath(one), productCounts: 0 }
    categories.set(id, { ...counted, productCounts: counted.productCounts + 1 })
  }
  // Used twice below: with the whole path under its id, and as a list of the last parts alone,
  // where "a/b/c" becomes "c".
  const traded = tradedCategories(world, shown)
  return {
    id: shop.id,
    shopId: shop.id,
    name: shown.name,
    tel: shown.tel,
    address: shown.address,
    lal: shown.lal,
    photo: shown.photo,
    relQualiId: shown.companyId,
    shopStatus: shown.verifyStatus,
    ...verdictBasis(shop),
    userType: roleTable[shop.role].type,
    memberId: shop.memberId,
    adminId: world.shops.adminId(shop),
    regionCh: world.regions.path(shown.region, '-'),
    relCategories: JSON.stringify(traded.map(({ id, path }) => ({ [id]: path }))),
    relBrands: JSON.stringify(own.map(({ id, name }) => ({ [id]: name }))),
    relCategoryCh: traded.map(({ path }) => path.split('/').at(-1)).join(','),
    brands: own.map(({ id, name }) => ({ id, name })),
    rejectDescribe: isKept ? shown.rejectDescribe : '',
    createTime: timeText(shop.openTime),
    identify: shown.verifyStatus,
    ext: figures(call, shop),
    followStatus: world.follows.isFollowing(member?.id, shop.memberId) ? 1 : 0,
    categoriesAndCounts: JSON.stringify([...categories.values()]),
    qualiName: company?.qualiName,
    qualificationNo: company?.qualificationNo,
    qualiAddress: company?.qualiAddress,
    artificialPerson: company?.artificialPerson,
    qualificationPic: company?.qualificationPic,
  }
}

/** The shop as its owner fills it in to get a role; others see it once it has passed. */
function appliedShop(call: Call, userType: number): ShopInfo | null {
  const { world, member } = call
  const owner = subject(call)
  const role = roleOfType(userType)
  // A role that keeps no shop falls back to business, so the lookup always gets a role that can
  // have one.
  const shop = world.shops.applied(owner.id, keepsShop(role) ? role : 'business')
  if (!shop) return null
  const isKept = call.keeps(shop)
  const shown = isKept ? asWritten(shop) : shop
  // Others get the same null for a shop that hasn't passed as for one that doesn't exist.
  if (!isKept && !isPassed(shop)) return null
  // The fields after the spread replace those of shopInfo, so they have to follow it. The state is
  // worked out for the member who asks; without one it is the plain verify status.
  return {
    ...shopInfo(call, shop),
    identify: (member
      ? world.applications.itemState(member, shop.role, shown)
      : shown.verifyStatus) as ShopInfo['identify'],
    organization: shown.organization,
    brands: brandsOf(world, shown, isKept).map(({ id, name, logo, proxy, relBrandId, qualificationPic }) => {
      return { id, brandId: id, name, logo, proxy, relBrandId, qualificationPic }
    }),
    ...(isKept && { bankPic: asWritten(world.qualifications.companies.find(shown.companyId))?.bankPic }),
  }
}

/** The shop that a page names by its id, its owner or both. */
function askedShop(call: Call) {
  const { world } = call
  // With || an adminId of 0 counts as missing, and memberId is tried next.
  const ownerId = call.number('adminId') || call.number('memberId')
  const owner = ownerId ? persona(world.people, ownerId) : undefined
  // The shop id wins. The owner's main shop is used if there is no such id, and the result is
  // undefined if neither leads to a shop, which callers pass to found.
  return world.shops.find(call.number('shopId')) ?? (owner && world.shops.mainOf(owner.memberId, owner.role))
}

/**
 * The shops that a page manages, or those that somebody has in the role of an `adminId`. Who sells goods as a brand can't
 * put them into a local shop that is his, too.
 */
function managed(call: Call) {
  const adminId = call.number('adminId')
  const owner = adminId ? persona(call.world.people, adminId) : undefined
  // The role behind the adminId goes before the one in the query, and either counts only if it
  // keeps a shop. If none is left, shops of all roles pass. An adminId that leads to nobody leaves
  // owner undefined, so no member id matches and the list is empty.
  const role = [owner?.role, call.text('role')].find(keepsShop)
  return visible(call, call.world.shops).filter(
    shop => (!adminId || shop.memberId === owner?.memberId) && (!role || shop.role === role),
  )
}

export const shopRoutes: Routes = {
  'GET /mall/shops': call => {
    const { world } = call
    const place = call.text('position') || call.text('region')
    const libId = call.number('libId')
    const { isRun } = world.shops
    const shops = world.shops.records.filter(
      shop =>
        sellsGoods(shop.role) &&
        isRun(shop) &&
        matches(call.text('keywords'), shop.name, shop.address) &&
        (!libId || world.goods.in(shop).some(({ libraryId }) => libraryId === libId)),
    )
    // The place only moves shops to the front and drops none. The sort is stable, so within both
    // halves the order of the records remains.
    const near = (shop: Shop) => (shop.region === place ? 0 : 1)
    return shops
      .sort((one, other) => near(one) - near(other))
      .map((shop): ShopRow => ({
        id: shop.id,
        shopId: shop.id,
        adminId: world.shops.adminId(shop),
        name: shop.name,
        photo: shop.photo,
        score: scoreOf(world, shop),
        fansCounts: world.follows.followersOf(shop.memberId).length,
        viewCounts: shop.views,
      }))
  },
  'GET /mall/product/shop/recommend': call => {
    const { world } = call
    return call.pageOf(bestShops(world), (shop): RecommendedShop => {
      const products = world.goods.in(shop).filter(world.goods.isSaleable).slice(0, 8)
      return {
        shopId: shop.id,
        adminId: world.shops.adminId(shop),
        shopName: shop.name,
        shopPhoto: shop.photo,
        products: products.map(goods => productCard(call, goods)),
        favoriteUserRate: favouriteRate(call, shop),
      }
    })
  },
  'GET /mall/product/shop/issaleable': (call): ShopSaleState => {
    const shop = call.world.shops.byId(call.number('shopId'))
    const reason = call.world.shops.closed(shop)
    return { isSaleAble: !reason, reason }
  },
  'GET /mall/user/shop/info': call => {
    const { world } = call
    const userType = call.number('userType')
    // Compared with undefined, so that a userType of 0 also asks for the applied shop.
    if (userType !== undefined) return appliedShop(call, userType)
    const shop = found(askedShop(call), '店铺')
    // Keepers skip the checks and aren't counted as viewers. For the others the refusal comes
    // before the count, so a refused visit leaves the views as they were.
    if (!call.keeps(shop)) {
      // Its owner's number and address have gone with him.
      world.people.named(shop.memberId)
      if (!world.shops.isPublic(shop)) throw new Refused('店铺不存在')
      // Raised before shopInfo runs, so the answer already includes this visit.
      shop.views++
    }
    return shopInfo(call, shop)
  },
  'GET /mall/user/shop/qrcode': call => {
    const shop = found(askedShop(call), '店铺')
    // A promoter who shows the code earns on what is bought there.
    const promoterId = call.member && isPromoter(call.member) ? `&sellerId=${call.member.roleIds.sellerId}` : ''
    const query = `adminId=${call.world.shops.adminId(shop)}&shopId=${shop.id}${promoterId}`
    return { qrcode: qrPicture(`${call.origin}/#/packages/mall/shop/shop?${query}`) }
  },

  'GET /mall/user/my/shops': call => {
    const { world } = call
    const shopId = call.number('shopId')
    const ties = tied(call, 'shop')
    // The filters compare what was written last, the same version that keepers see in the rows. A
    // filter that the page leaves out lets everything through.
    const shops = inState(call, managed(call)).filter(shop => {
      const { region, name, tel, address } = asWritten(shop)
      return (
        (!shopId || shop.id === shopId) &&
        (!call.number('isSaleable') || (sellsGoods(shop.role) && world.shops.isRun(shop))) &&
        (!call.text('region') || region === call.text('region')) &&
        matches(call.text('keywords'), name, tel, address) &&
        (call.number('checkFlag') !== 1 || ties.has(shop.id))
      )
    })
    return call.pageOf(shops, shop => ({ ...shopInfo(call, shop), checked: ties.has(shop.id) }))
  },
  'GET /mall/user/shop/verify/group': call => verifyGroups(managed(call)),
  'POST /mall/user/add/shop': call => {
    const { world, me, body } = call
    // A missing or unreadable id becomes 0, which stands for a new shop.
    const id = Number(body.shopId) || 0
    const old = id ? world.shops.own(me, id) : undefined
    // Only a new shop needs the business role; for an old one the lookup by own decides.
    if (!old && !me.roles.includes('business')) throw new Refused('没有权限')
    const role = old?.role ?? 'business'
    const form = readShop(world, body, role, asWritten(old), homeDistrict(me))
    // Papers must belong to the owner of the old shop, whoever sends the form, and to the caller
    // if the shop is new.
    const isOwn = ({ memberId }: { memberId: number }) => memberId === (old?.memberId ?? me.id)
    const { companies, brands } = world.qualifications
    // Ids of foreign or unknown brands are dropped without a word, so the next check counts only
    // those that remain.
    const brandIds = idList(body.relBrandIds).filter(id =>
      brands.records.some(record => record.id === id && isOwn(record)),
    )
    if (role === 'business' && !brandIds.length) throw new Refused('请选择至少一个品牌')
    const companyId = chosen(companies.records.filter(isOwn), body.relQualiId, '企业')?.id ?? 0
    // Comes last, so that a refusal above leaves nothing half written.
    world.shops.keep(me, role, { ...form, companyId, brandIds }, old)
    return 1
  },
}
