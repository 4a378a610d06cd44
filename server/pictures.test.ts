import { expect, test } from 'vitest'
import { createServer } from './app'
import { pictureOf, undrawn } from './world/pictures'

test.each([
  ['草莓奶油生日蛋糕', '', 'goods/cake'],
  ['向日葵花束', '', 'goods/sunflower'],
  ['手工香皂（新客特惠）', '', 'goods/bath-soap'],
  ['擦玻璃', '看护/保洁清洗', 'services/window-cleaning'],
])('%s of the kind "%s" is shown by %s', (name, kind, picture) => {
  expect(pictureOf(name, kind)).toBe(`/pictures/${picture}.webp`)
})

test('whatever the sample world offers has a picture of its subject', () => {
  const { goods, services } = createServer().world
  const offers = [
    ...goods.records.map(({ name, pic }) => ({ name, pic })),
    ...services.all().map(({ serviceName, albumPics }) => ({ name: serviceName, pic: albumPics })),
  ]
  // To mend: a word or a row in scripts/pictures/tables/world.txt.
  expect(offers.filter(({ pic }) => pic === undrawn).map(({ name }) => name)).toEqual([])
})
