// @vitest-environment happy-dom
import { computed, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { productStatistic, productUserPrice } from '../api/mall'
import type { ProductCard, ProductStatistic, UserPrice } from '../types/goods'
import { askStatistic, cardLabels, cardPrice, decorateProductCards } from './goods'
import { userPrice } from './prices'

/**
 * Vitest lifts `vi.mock` above the imports, so a class that its factory uses has to be made in
 * `vi.hoisted`. Test and mocked module share this one class, which lets `instanceof Refusal`
 * recognise the instance made below.
 */
const { Refusal } = vi.hoisted(() => ({ Refusal: class {} }))
vi.mock('../core/request', () => ({ Refusal }))
vi.mock('../api/mall', () => ({ productStatistic: vi.fn(), productUserPrice: vi.fn(), shopIssaleable: vi.fn() }))
vi.mock('./user', () => ({ login: () => true, useUserStore: () => ({ userInfo: { id: 1 } }) }))

test('figures that come late reach the cards on the screen, and a failure leaves a card as it is', async () => {
  const cards = [1, 2, 3].map(productId => ({ productId, price: 10 * productId }) as ProductCard)
  // The ref wraps these same objects. `reactive(row)` in `decorateProductCards` therefore returns
  // the very proxies that `shown` has read, though it is given the raw cards.
  const rows = ref(cards)
  const shown = computed(() => rows.value.map(row => `${cardPrice(row)} ${cardLabels(row).count ?? ''}`))
  expect(shown.value).toEqual(['10 ', '20 ', '30 '])

  vi.mocked(productStatistic).mockImplementation(async id => {
    if (id === 3) throw new Error('no answer')
    return id === 2 ? (new Refusal() as never) : { COUNT: [{ type: 'PAY_USERS', value: 7 }] }
  })
  // In reverse order on purpose of the check: a price has to find its card by `productId`, not by
  // position.
  vi.mocked(productUserPrice).mockResolvedValue([
    { productId: 2, price: 19 },
    { productId: 1, price: 9 },
  ] as UserPrice[])
  decorateProductCards(cards.slice(0, 2), ['price'])
  rows.value.forEach(askStatistic)
  await vi.waitFor(() => expect(shown.value).toEqual(['9 7人付款', '19 ', '30 ']))
  expect(vi.mocked(productUserPrice).mock.calls).toEqual([[undefined, '1,2', undefined, undefined]])

  // A refresh shows what is known until something newer is here.
  vi.mocked(productUserPrice).mockReturnValue(new Promise(() => {}))
  // New objects without any figures, while the price call never answers: whatever `shown` adds to
  // the list price can only come from the remembered cards.
  rows.value = cards.map(({ productId, price }) => ({ productId, price }) as ProductCard)
  decorateProductCards(rows.value, ['price'])
  expect(shown.value).toEqual(['9 7人付款', '19 ', '30 '])
})

test('prices wanted together go in one call for each promoter, and what it leaves open is asked alone', async () => {
  const ask = vi.mocked(productUserPrice)
  ask.mockReset().mockImplementation(async (id, ids, skuId) => {
    const rows = (ids?.split(',') ?? [id]).map(Number).filter(one => one !== 4)
    // Without a SKU the answer speaks of SKU 10 × `productId` at a price of 1; with one, the price
    // equals the SKU. Goods 4 get no row at all.
    return rows.map(productId => ({ productId, skuId: skuId ?? 10 * productId, price: skuId ?? 1 })) as UserPrice[]
  })
  const wanted = [
    { productId: 1, skuId: 10 },
    { productId: 1, skuId: 11 },
    { productId: 4 },
    { productId: 5, skuId: 51, sellerId: 8 },
  ]
  const prices = await Promise.all(wanted.map(userPrice))
  expect(prices.map(price => price && price.price)).toEqual([1, 11, null, 51])
  // Goods 5 are alone with promoter 8 and are asked in the same pass as the joint call. SKU 11 and
  // goods 4 follow later, because only the joint answer shows that it lacks them: it names SKU 10
  // for goods 1. The second try brings 11 for the one and null for the other.
  expect(ask.mock.calls).toEqual([
    [undefined, '1,4', undefined, undefined],
    [5, undefined, 51, 8],
    [1, undefined, 11, undefined],
    [4, undefined, undefined, undefined],
  ])
})

test('a card shows the first label of each group', () => {
  const labels = (statisticGroup?: ProductStatistic) => cardLabels({ statisticGroup })
  const latest = (type: 'LATEST_BUYER' | 'LATEST_COMMENT', value: string) =>
    labels({ LATEST: [{ type, value }] }).latest
  // `toEqual` passes over keys that are undefined, so this also says that count, top and latest
  // are absent.
  expect(labels()).toEqual({ isNew: false })
  expect(labels({ TOP: [{ type: 'TOP', value: '4' }], TAG: [{ type: 'NEW', value: 1 }] })).toMatchObject({
    top: { label: '热销排行榜TOP4' },
    isNew: true,
  })
  expect(latest('LATEST_BUYER', '{"userPhoto":"/a.png","timeCh":"3分钟前"}')).toEqual({
    userPhoto: '/a.png',
    label: '3分钟前下单',
  })
  expect(latest('LATEST_COMMENT', '{"comment":"很甜"}')?.label).toBe('“很甜”')
  expect(latest('LATEST_BUYER', '')).toBeUndefined()
})
