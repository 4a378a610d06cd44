/** What sellers keep: goods and SKUs, the attributes they are built from, freight templates. */
import type { AttributeCategory, CategoryAttr, ManagedProduct, ProductForm, ProductTab } from '../../src/types/goods'
import { VerifyStatus, verifyWords } from '../../src/types/options'
import { administrators, platformRoles, sellsGoods, type RoleName } from '../../src/types/user'
import { typedAmount } from '../amounts'
import type { Call, Routes } from '../kit'
import { idList, textList } from '../lists'
import { Refused, chosen, without } from '../refused'
import { matches } from '../search'
import type { World } from '../world'
import { isPassed } from '../world/audits'
import type { Goods } from '../world/goods'
import { checkDistinct, readGoods, readSku } from '../world/goodsForms'
import { inAudit } from '../world/shelves'
import type { AttributeSet } from '../world/attributeSets'
import { isDistrict } from '../world/regions'
import type { Shop } from '../world/shops'
import { categoryNode, freightTemplate, goodsAsRead } from './mall'
import { inState, visible } from './qualifications'
import { tied } from './ties'

/**
 * Reads the status from what `inAudit` gives for the goods, not from the goods directly.
 */
const waits = (goods: Goods) => inAudit(goods).verifyStatus === VerifyStatus.VERIFY_PENDING
/**
 * The tabs overlap, so their counts need not add up to that of ALL. Goods that are on sale while a
 * change waits are in both PUTON and VERIFY, whereas PUTOFF leaves out those that wait. `every` is
 * true for an empty list, so goods without SKUs count as sold out.
 */
const kinds: Record<string, { name: string; holds: (goods: Goods, isSold: boolean) => boolean }> = {
  PUTON: { name: '出售中', holds: (_, isSold) => isSold },
  PUTOFF: { name: '已下架', holds: (goods, isSold) => !isSold && !waits(goods) },
  VERIFY: { name: verifyWords[VerifyStatus.VERIFY_PENDING], holds: waits },
  SOLDOUT: { name: '已售罄', holds: goods => goods.skus.every(({ stock }) => !stock) },
  ALL: { name: '全部', holds: () => true },
}

/** What the user manages in a role. A picker names none: it offers all, the own goods, or what the mall sells. */
function managedGoods(call: Call) {
  const { goods, shops } = call.world
  if (call.text('role') || shops.of(call.me.id).length) return visible(call, goods)
  return call.has(...platformRoles) ? goods.records : goods.forSale()
}

function managedProduct(call: Call, goods: Goods): ManagedProduct {
  // What is unpacked here is the version that this reader gets to see. The price and the switches
  // for sale, publicity and recommendation come from the stored goods instead. The price is
  // divided by 100 on the way out: 1250 is sent as 12.5.
  const { id, name, pic, skus, category, shop, libraryId, verifyStatus, rejectDescribe } = goodsAsRead(call, goods)
  return {
    id,
    name,
    pic,
    price: call.world.goods.price(goods) / 100,
    spuData: JSON.stringify(skus[0]?.extra ?? []),
    productCategoryName: category.name,
    libId: libraryId,
    libName: call.world.mall.libraries.find(library => library.id === libraryId)?.name,
    shopId: shop.id,
    shopName: shop.name,
    shopPhoto: shop.photo,
    verifyStatus,
    hasPassed: isPassed(goods),
    rejectDescribe,
    publishStatus: call.world.goods.isSaleable(goods),
    pubStatus: goods.isPublic,
    recommendStatus: goods.recommended,
    freightIds: String(goods.freightId ?? ''),
  }
}

function productList(call: Call) {
  // Both parameters are joined into one list, so either or both may be sent. If that list is
  // empty, the shop filter below is skipped.
  const shopIds = idList(`${call.text('shopIds')},${call.text('shopId')}`)
  // For both, undefined means no filter, 1 asks for true and any other number for false.
  const [onSale, isPublic] = [call.number('status'), call.number('pubStatus')]
  const ties = tied(call, 'product')
  const onlyTied = call.number('checkFlag') === 1
  const { isSaleable } = call.world.goods
  // The same table serves the statistic route, so a tab and the list behind it go by one rule. An
  // unknown name means ALL.
  const kind = kinds[call.text('selectType')] ?? kinds.ALL
  // When only tied goods are wanted, the search runs over all records instead of those the user
  // manages. Otherwise a tie to somebody else's goods would be missing from the list. The `ties`
  // test below then cuts it down.
  const rows = inState(call, onlyTied ? call.world.goods.records : managedGoods(call)).filter(goods => {
    const { name, category, shop } = goodsAsRead(call, goods)
    return (
      kind.holds(goods, isSaleable(goods)) &&
      (!shopIds.length || shopIds.includes(shop.id)) &&
      (onSale === undefined || isSaleable(goods) === (onSale === 1)) &&
      (isPublic === undefined || goods.isPublic === (isPublic === 1)) &&
      (!onlyTied || ties.has(goods.id)) &&
      matches(call.text('keywords'), name, category.name, shop.name)
    )
  })
  return call.pageOf(rows, goods => ({ ...managedProduct(call, goods), checked: ties.has(goods.id) }))
}

/** The template by which a shop delivers some goods. */
const freightOf = ({ freights }: World, { memberId }: Shop, id: unknown) =>
  chosen(freights.of(memberId), id, '运费模板')?.id

function saveProduct(call: Call) {
  const { world, me } = call
  const form = call.body as ProductForm
  // A missing or zero `productId` means new goods. Otherwise the old ones are fetched through
  // `own`, with the user, before anything is read from the form.
  const old = form.productId ? world.goods.own(me, Number(form.productId)) : undefined
  const shop = world.shops.byId(Number(form.shopId))
  // For new goods `old?.shop` is undefined, so the shop is checked; it is checked again when goods
  // move to another one. Goods that stay rely on the check of the goods above. The comparison is
  // by identity, so `byId` and `old.shop` have to give the same object.
  if (shop !== old?.shop) world.shops.own(me, shop.id)
  if (!sellsGoods(shop.role)) throw new Refused('本地商家的店铺不能发布商品')
  const written = readGoods(world, form, shop, old)
  // A function, so that the freight template is looked up only for new goods. An edit starts from
  // `old` instead and keeps its counters, switches and freight, except where `written` replaces
  // them.
  const fresh = () => ({
    keywords: '',
    freightId: freightOf(world, shop, form.freightIds),
    onSale: true,
    isPublic: true,
    recommended: false,
    commissionRate: 5,
    warehouse: false,
    sold: 0,
    buyers: 0,
    buyersAgain: 0,
    views: 0,
    lowestDays: 0,
  })
  // Goods go with their shop to whom it belongs.
  const data = { ...(old ?? fresh()), ...written, memberId: shop.memberId }
  return world.goods.save(me, data, old?.id).id
}

/** Changes one thing about the goods that the path names; some are for administrators alone. */
const change =
  (apply: (goods: Goods, call: Call) => void, ...roles: RoleName[]) =>
  (call: Call) => {
    // The role is checked before the goods are looked up, so somebody without it learns nothing
    // about them. With no roles listed, `own` alone decides who may make the change.
    if (roles.length) call.need(...roles)
    apply(call.world.goods.own(call.me, call.id()), call)
    return 1
  }

/**
 * The values travel as one string with commas between them: ['S', 'M'] becomes 'S,M'. The set is
 * called a category on the way out.
 */
const attribute = ({ id, setId, name, values }: AttributeSet['attributes'][number]): CategoryAttr => ({
  attrId: id,
  categoryId: setId,
  name,
  inputList: values.join(','),
  inputType: 1,
})

export const shopkeepingRoutes: Routes = {
  'GET /mall/user/my/product/category': ({ world }) => world.goods.categories.map(categoryNode),
  'GET /mall/user/shop/statistic': (call): ProductTab[] => {
    const shopId = call.number('shopId')
    // Without a shop, or with 0, all goods that the user manages are counted.
    const goods = managedGoods(call).filter(one => !shopId || goodsAsRead(call, one).shop.id === shopId)
    // The order of the entries in `kinds` is the order of the tabs. Each tab counts over the same
    // goods, so one item can add to several.
    return Object.entries(kinds).map(([selectType, { name, holds }]) => ({
      name,
      value: goods.filter(one => holds(one, call.world.goods.isSaleable(one))).length,
      selectType,
    }))
  },
  'GET /mall/product/list': productList,
  'POST /mall/product/add': saveProduct,
  'POST /mall/product/del/sku': ({ world, me, body }) => {
    const goods = world.goods.own(me, Number(body.productId))
    goods.skus = without(goods.skus, ({ id }) => id === Number(body.skuId), '商品规格')
    return 1
  },
  'POST /mall/product/del/:id': call => {
    call.world.goods.remove(call.me, call.id())
    return 1
  },
  'POST /mall/product/add/sku': call => {
    const { world, me, body } = call
    const goods = world.goods.own(me, Number(body.productId))
    const old = goods.skus.find(({ id }) => id === Number(body.skuId))
    // An id that is given but not found is refused, so that a stale form does not quietly add a
    // second SKU. A missing or zero id means a new one.
    if (Number(body.skuId) && !old) throw new Refused('商品规格不存在')
    const sku = readSku(world, body, old)
    // The old version is taken out first, or a SKU saved without changes would clash with itself.
    // The check comes before either write, so a refusal leaves the goods as they were.
    checkDistinct([...goods.skus.filter(other => other !== old), sku])
    // Writes into the existing object, so it keeps its place in the list and any field that `sku`
    // does not carry.
    if (old) Object.assign(old, sku)
    else goods.skus.push(sku)
    return 1
  },
  'POST /mall/product/puton/:id': change((goods, { world }) => world.goods.putOn(goods)),
  'POST /mall/product/putoff/:id': change(goods => void (goods.onSale = false)),
  'POST /mall/product/pub/:id/:status': change(
    (goods, { path }) => void (goods.isPublic = path.status === '1'),
    ...administrators,
  ),
  'POST /mall/product/recommend/:id/:status': change(
    (goods, { path }) => void (goods.recommended = path.status === '1'),
    ...administrators,
  ),
  'POST /mall/product/addRegionLib/:id': change(
    (goods, { world, body }) => {
      // If `chosen` yields nothing, the id becomes undefined and the goods belong to no library.
      goods.libraryId = chosen(world.mall.libraries, body.libId, '地方馆')?.id
    },
    ...administrators,
  ),

  'GET /mall/product/attribute/category': call => {
    const sets = call.world.attributeSets.of(call.me.id).filter(({ name }) => matches(call.text('keywords'), name))
    return call.pageOf(sets, ({ id, name }): AttributeCategory => ({ categoryId: id, name }))
  },
  'POST /mall/product/add/attribute/category': ({ world, me, body }) =>
    world.attributeSets.saveSet(me.id, Number(body.categoryId), String(body.name ?? '')),
  'POST /mall/product/del/attribute/category/:id': call => {
    call.world.attributeSets.removeSet(call.me.id, call.id())
    return 1
  },
  /** Those of a seller's own set, or those that a category of the mall brings. */
  'GET /mall/product/attribute/category/attr': call => {
    const { world, me } = call
    const [categoryId, attrId] = [call.number('categoryId') ?? 0, call.number('attrId')]
    // A `type` other than 0 reads a category of the mall. Otherwise the search covers the user's
    // own sets only, so the id of somebody else's set finds nothing and gives an empty page.
    const set = call.number('type')
      ? world.goods.category(categoryId)
      : world.attributeSets.of(me.id).find(({ id }) => id === categoryId)
    // Covers a set that was not found as well as one without attributes. An `attrId` of 0 or none
    // keeps them all.
    const rows = set?.attributes?.filter(({ id }) => !attrId || id === attrId) ?? []
    return call.pageOf(rows, attribute, 200, 1)
  },
  'POST /mall/product/add/attribute/category/attr': ({ world, me, body }) =>
    world.attributeSets.saveAttribute(me.id, {
      id: Number(body.attrId),
      setId: Number(body.categoryId),
      name: String(body.name ?? ''),
      values: textList(body.inputList).filter(value => value.trim()),
    }),
  'POST /mall/product/del/attribute': ({ world, me, body }) => {
    world.attributeSets.removeAttribute(me.id, Number(body.categoryId), Number(body.attrId))
    return 1
  },

  'GET /mall/product/shop/freight': call => {
    const { world, me } = call
    const freightId = call.number('freightId')
    const ties = tied(call, 'freight')
    const memberId = call.number('memberId') ?? me.id
    // The owner comes from the request, so this check has to stand before his templates are read.
    // Without a `memberId` the user asks for his own.
    if (!call.keeps({ memberId, role: 'business' })) throw new Refused('没有权限')
    const rows = world.freights
      .of(memberId)
      .filter(
        ({ id, name }) =>
          (!freightId || id === freightId) &&
          matches(call.text('keywords'), name) &&
          (call.number('checkFlag') !== 1 || ties.has(id)),
      )
    return call.pageOf(rows, freight => ({
      ...freightTemplate(call, freight),
      checked: ties.has(freight.id),
      productCounts: world.freights.shippedBy(freight.id).length,
    }))
  },
  'POST /mall/product/shop/add/freight': ({ world, me, body }) => {
    // Entries that are not districts are dropped without a word. Only if none remain is the form
    // refused below.
    const regions = textList(body.regions).filter(isDistrict)
    const name = String(body.name ?? '')
      .trim()
      .slice(0, 10)
    // After the division, 1200 gives a fee of 12, which passes, while 1250 gives 12.5 and fails
    // the test for a whole number below.
    const fee = typedAmount(body.fee, '运费') / 100
    if (!name) throw new Refused('请填写运费名称')
    if (!regions.length) throw new Refused('请选择需增加运费的区域')
    if (!Number.isInteger(fee) || fee <= 0) throw new Refused('运费必须是大于0的正整数')
    // A missing or unreadable id becomes 0. Nothing is saved until name, regions and fee have all
    // passed.
    world.freights.save(me, { id: Number(body.id) || 0, name, regions, fee })
    return 1
  },
  'POST /mall/product/update/freight': ({ world, me, body }) => {
    const goods = world.goods.own(me, Number(body.productId))
    // The choice is among the templates of the shop's owner, who need not be the user making the
    // change.
    goods.freightId = freightOf(world, goods.shop, body.freightIds)
    return 1
  },
  'DELETE /mall/product/shop/del/freight/:id': call => {
    call.world.freights.remove(call.me, call.id())
    return 1
  },
}
