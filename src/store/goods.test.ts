// @vitest-environment happy-dom
import { computed, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { productStatistic, productUserPrice } from '../api/mall'
import type { ProductCard, ProductStatistic, UserPrice } from '../types/goods'
import { cardLabels, cardPrice, decorateProductCards } from './goods'

const { Refusal } = vi.hoisted(() => ({ Refusal: class {} }))
vi.mock('../core/request', () => ({ Refusal }))
vi.mock('../api/mall', () => ({ productStatistic: vi.fn(), productUserPrice: vi.fn(), shopIssaleable: vi.fn() }))
vi.mock('./user', () => ({ login: () => true, useUserStore: () => ({ userInfo: { id: 1 } }) }))

test('figures that come late reach the cards on the screen, and a failure leaves a card as it is', async () => {
  const cards = [1, 2, 3].map(productId => ({ productId, price: 10 * productId }) as ProductCard)
  const rows = ref(cards)
  const shown = computed(() => rows.value.map(row => `${cardPrice(row)} ${cardLabels(row).count ?? ''}`))
  expect(shown.value).toEqual(['10 ', '20 ', '30 '])

  vi.mocked(productStatistic).mockImplementation(async id => {
    if (id === 3) throw new Error('no answer')
    return id === 2 ? (new Refusal() as never) : { COUNT: [{ type: 'PAY_USERS', value: 7 }] }
  })
  vi.mocked(productUserPrice).mockImplementation(async id => [{ price: id! * 10 - 1 }] as UserPrice[])
  decorateProductCards(cards, ['statistic', 'price'])
  await vi.waitFor(() => expect(shown.value).toEqual(['9 7人付款', '19 ', '30 ']))

  // A refresh shows what is known until something newer is here.
  vi.mocked(productUserPrice).mockReturnValue(new Promise(() => {}))
  rows.value = cards.map(({ productId, price }) => ({ productId, price }) as ProductCard)
  decorateProductCards(rows.value, ['price'])
  expect(shown.value).toEqual(['9 7人付款', '19 ', '30 '])
})

test('a card shows the first label of each group', () => {
  const labels = (statisticGroup?: ProductStatistic) => cardLabels({ statisticGroup })
  const latest = (type: 'LATEST_BUYER' | 'LATEST_COMMENT', value: string) =>
    labels({ LATEST: [{ type, value }] }).latest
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
