/**
 * What goods cards show beside the record that a list brings: the user's own price, how the goods sell, and whether
 * their shop is open. A card shows each as soon as it is here, and is complete without any of them.
 */
import { reactive, type Directive } from 'vue'
import { productStatistic, shopIssaleable } from '../api/mall'
import { attempt } from '../core/asker'
import type { ListCopy } from '../core/listCache'
import { payload } from '../core/outcome'
import { useQuery } from '../core/page'
import { usePagedList } from '../core/pagedList'
import { Refusal, type Reply } from '../core/request'
import { Memory } from '../platform/storage'
import type { LatestEvent, ProductCard, StatisticGroup } from '../types/goods'
import type { PageResult } from '../types/request'
import type { ShopFigures } from '../types/shops'
import { parseJson } from '../utils/json'
import { getStatisticCount, getStatisticLatest, getStatisticTop } from '../utils/statistics'
import { userPrice } from './prices'
import { login } from './user'

/** Cards that show the same thing share one answer for some seconds. */
function shared<T>(ask: (id: number) => Promise<Reply<T>>, seconds: number) {
  const known = new Map<number, { until: number; answer: Promise<T | undefined> }>()
  return (id: number) => {
    const before = known.get(id)
    if (before && Date.now() < before.until) return before.answer
    const answer = payload(ask(id))
    known.set(id, { until: Date.now() + seconds * 1000, answer })
    void answer.then(found => found ?? known.delete(id))
    return answer
  }
}
const statisticOf = shared(productStatistic, 300)
// Only for the cards of one page: a shop can open or close at any time.
const saleStateOf = shared(shopIssaleable, 1)

type Counted = Pick<ProductCard, 'productId' | 'statisticGroup'>
/**
 * `v-statistic="goods"` on a card, which shows how they sell: that is asked for once the card comes near the screen, each
 * by itself.
 */
export const vStatistic: Directive<Element, Counted | false> = {
  mounted: (element, { value }) => value && observe(element, value),
  updated: (element, { value, oldValue }) => value && value !== oldValue && observe(element, value),
  unmounted: element => nearby.unobserve(element),
}
const shown = new WeakMap<Element, Counted>()
// In a box that scrolls by itself only the second margin counts.
const margins = { rootMargin: '50% 0px', scrollMargin: '50% 0px' }
const nearby = new IntersectionObserver(
  entries => entries.forEach(({ isIntersecting, target }) => isIntersecting && askStatistic(shown.get(target)!)),
  margins,
)
/** An element that is observed anew is reported at once. */
function observe(element: Element, goods: Counted) {
  shown.set(element, goods)
  nearby.unobserve(element)
  nearby.observe(element)
}
export async function askStatistic(goods: Counted) {
  const statistic = await attempt(
    () => askStatistic(goods),
    () => statisticOf(goods.productId),
  )
  if (statistic) goods.statisticGroup = statistic
}

const figures = {
  async price(card: ProductCard) {
    const { productId, sellerId } = card
    // A promoter's discount is for visitors without a login too.
    const price = login() || sellerId ? await userPrice({ productId, sellerId }) : undefined
    if (price !== undefined) card.discounPrice = price ?? undefined
  },
  async saleState(card: ProductCard) {
    const state = login() ? await saleStateOf(card.shop.shopId) : undefined
    if (state) Object.assign(card, { shopIssaleable: state.isSaleAble, reason: state.reason })
  },
}

type Figure = keyof typeof figures

/** The cards that the user has seen, by their goods and the promoter who recommended them. */
const seen = new Memory<string, ProductCard>()
const keyOf = (productId: number, sellerId?: number) => `${productId} ${sellerId || ''}`
export const seenCard = (productId: number, sellerId?: number) => seen.get(keyOf(productId, sellerId))

/** Cards begin with what was known of their goods, until something newer is here. */
function recall(cards: ProductCard[]) {
  for (const card of cards) {
    const { statisticGroup, discounPrice, shopIssaleable, reason } = seenCard(card.productId, card.sellerId) ?? {}
    Object.assign(card, { statisticGroup, discounPrice, shopIssaleable, reason, ...card })
    seen.set(keyOf(card.productId, card.sellerId), card)
  }
}

/** Asks the wanted figures for the cards of one page, and returns at once. */
export function decorateProductCards(cards: ProductCard[], wanted: Figure[]) {
  recall(cards)
  for (const row of cards) {
    // When a figure comes the card is drawn already: only a change to the reactive row shows on it.
    const card = reactive(row)
    for (const figure of wanted) void figures[figure](card)
  }
}

/** A paged list of goods whose figures follow page by page. On a page that a promoter has shared they cost what they do through him. */
export function useGoodsList<Card extends ProductCard>(
  load: (pageNum: number) => Promise<Reply<PageResult<Card>>>,
  wanted: Figure[] = ['price'],
  copy?: ListCopy,
) {
  const { sellerId } = useQuery({ sellerId: Number })
  const list = usePagedList(async pageNum => {
    const page = await load(pageNum)
    if (page instanceof Refusal) return page
    if (sellerId) for (const card of page.list) card.sellerId ??= sellerId
    decorateProductCards(page.list, wanted)
    return page
  }, copy)
  recall(list.rows)
  return list
}

/** The SKU with which the page of some goods opens, and whose price stands for them everywhere. */
export const firstSku = <Sku extends { stock: number }>(skus: Sku[] = []): Sku | undefined =>
  skus.find(({ stock }) => stock > 0) ?? skus[0]

/** What this user pays, as far as that is known. */
export const cardPrice = ({ discounPrice, price, skus }: Pick<ProductCard, 'discounPrice' | 'price' | 'skus'>) =>
  discounPrice?.price || price || firstSku(skus)?.price || 0

/** One label of each group of figures, where there is one. `top` draws the rank: small cards mark the first three only. */
export function cardLabels({ statisticGroup }: Pick<ProductCard, 'statisticGroup'>, top = getStatisticTop) {
  const first = (group: StatisticGroup) => statisticGroup?.[group]?.[0]
  const [count, rank, event] = [first('COUNT'), first('TOP'), first('LATEST')]
  const latest = event && getStatisticLatest({ ...event, value: parseJson<LatestEvent>(event.value, {}) })
  return {
    count: count && getStatisticCount(count),
    top: rank && top(rank),
    latest: latest?.label
      ? { ...latest, label: event?.type === 'LATEST_COMMENT' ? `“${latest.label}”` : latest.label }
      : undefined,
    isNew: first('TAG')?.type === 'NEW',
  }
}

const shopCounts: Partial<Record<keyof ShopFigures, string>> = { fansCounts: '粉丝', viewCounts: '浏览量' }
/** How well a shop is known, figure by figure. */
export const shopFigures = (ext: Partial<ShopFigures> = {}) =>
  Object.entries(ext).flatMap(([key, value]) => {
    const name = shopCounts[key as keyof ShopFigures]
    return name && value ? `${value}${name}` : []
  })
