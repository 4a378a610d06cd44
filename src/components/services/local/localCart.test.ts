/*
 * Drives a cart through adding, ticking, renewing and emptying, and compares its lines and sum
 * after each case. The cases share one start, three large rice and one soup, built anew for each
 * so that none sees another's changes. Chosen lines must also survive the way through JSON text
 * with the same sum.
 */
import { expect, test } from 'vitest'
import type { ServiceSku } from '../../../types/services'
import { LocalCart, readLines, sumOf } from './localCart'

/**
 * A limit of 0 caps nothing here: seven of the large size go in, while of the small one five
 * become two.
 */
const sku = (skuId: number, price: number, limitNum = 0) => ({ skuId, price, limitNum }) as ServiceSku
const [small, large, soup] = [sku(1, 22, 2), sku(2, 28.1), sku(3, 9.9)]
const dish = (serviceId: number, ...skus: ServiceSku[]) => {
  return { serviceId, serviceName: '', nickname: '', pic: '', publishStatus: true, skus }
}
const [rice, broth] = [dish(1, small, large), dish(2, soup)]

/**
 * Sums are in hundredths of the price: 3 × 28.1 + 9.9 gives 9420. Another size replaces the dish's
 * line in its place, but a line set to 0 is gone, so the dish comes back at the end. Off sale, a
 * line stays and costs nothing; a dish missing from the renewed list loses its line.
 */
const cases: [
  name: string,
  steps: (cart: LocalCart) => unknown,
  lines: [id: number, sku: number, n: number][],
  sum: number,
][] = [
  [
    'two dishes',
    () => {},
    [
      [1, 2, 3],
      [2, 3, 1],
    ],
    9420,
  ],
  [
    'one unticked',
    cart => cart.check(false, [cart.of(2)!]),
    [
      [1, 2, 3],
      [2, 3, 1],
    ],
    8430,
  ],
  [
    'all unticked',
    cart => cart.check(false),
    [
      [1, 2, 3],
      [2, 3, 1],
    ],
    0,
  ],
  [
    'another number of the same size',
    cart => cart.add(rice, large, 7),
    [
      [1, 2, 7],
      [2, 3, 1],
    ],
    20660,
  ],
  [
    'another size, of which two are allowed',
    cart => cart.add(rice, small, 5),
    [
      [1, 1, 2],
      [2, 3, 1],
    ],
    5390,
  ],
  ['none of one', cart => cart.setQuantity(1, 0), [[2, 3, 1]], 990],
  [
    'added again',
    cart => (cart.setQuantity(1, 0), cart.add(rice, large, 2)),
    [
      [2, 3, 1],
      [1, 2, 2],
    ],
    6610,
  ],
  ['emptied', cart => cart.empty(), [], 0],
  [
    'dearer now',
    cart => cart.renew([dish(1, small, sku(2, 30)), broth]),
    [
      [1, 2, 3],
      [2, 3, 1],
    ],
    9990,
  ],
  [
    'off sale now',
    cart => cart.renew([{ ...rice, publishStatus: false }, broth]),
    [
      [1, 2, 3],
      [2, 3, 1],
    ],
    990,
  ],
  ['not sold any more', cart => cart.renew([broth]), [[2, 3, 1]], 990],
]
test.each(cases)('%s', (_, steps, lines, sum) => {
  const cart = new LocalCart()
  cart.add(rice, large, 3)
  cart.add(broth, soup)
  steps(cart)
  expect(cart.lines.map(line => [line.serviceId, line.selectSku[0].skuId, line.quantity])).toEqual(lines)
  expect(cart.sum).toBe(sum)
  const onSale = cart.lines.filter(({ publishStatus }) => publishStatus)
  // Only lines on sale count towards "all", and an empty cart is not all ticked.
  expect(cart.allChecked).toBe(onSale.length > 0 && cart.chosen.length === onSale.length)
  expect(sumOf(readLines(JSON.stringify(cart.chosen)))).toBe(sum)
})

test('a note stays with its dish in another size and at another price, and goes with it', () => {
  const cart = new LocalCart()
  cart.add(rice, large)
  cart.write([{ serviceId: 1, note: '花生过敏' }])
  cart.add(rice, small)
  // Only the price of the chosen size changes, from 22 to 25; the note hangs on the dish, not on
  // the size.
  cart.renew([dish(1, sku(1, 25), large)])
  expect(cart.of(1)?.note).toBe('花生过敏')
  cart.remove([1])
  cart.add(rice, large)
  expect(cart.of(1)?.note).toBeUndefined()
})

// Broken text, an object instead of a list and entries that are no lines all give an empty list
// instead of an error.
test.each(['', 'oops', '{}', '[null, 3, {}]'])('the lines "%s" are none', text => expect(readLines(text)).toEqual([]))
