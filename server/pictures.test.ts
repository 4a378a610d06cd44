/*
 * Checks that a name and its kind lead to the right picture, and that no offer in the sample world
 * is left with the mark for an undrawn one.
 */
import { expect, test } from 'vitest'
import type { UploadItem } from '../src/types/uploads'
import { createServer } from './app'
import { pictureOf, undrawn } from './world/pictureSamples'

test.each([
  ['草莓奶油生日蛋糕', '', 'goods/cake'],
  ['向日葵花束', '', 'goods/sunflower'],
  ['手工香皂（新客特惠）', '', 'goods/bath-soap'],
  ['擦玻璃', '看护/保洁清洗', 'services/window-cleaning'],
])('%s of the kind "%s" is shown by %s', (name, kind, picture) => {
  expect(pictureOf(name, kind)).toBe(`/pictures/${picture}.webp`)
})

test('whatever the sample world offers has a picture of its subject', () => {
  const { goods, services, localPosts, activities, broadcasts, qualifications } = createServer().world
  // Each source is brought to a name and a picture. Details are joined into one string, so a
  // single undrawn picture among them is enough to fail. An entry without a picture passes.
  const shown = [
    ...goods.records,
    ...goods.records.map(({ name, details }) => ({ name, pic: details.join() })),
    ...broadcasts.adverts,
    ...qualifications.brandPool.map(({ name, logo }) => ({ name, pic: logo })),
    ...[...services.all(), ...activities.records].map(({ serviceName, albumPics }) => ({
      name: serviceName,
      pic: albumPics,
    })),
    ...localPosts.all().map(({ answers: { form } }) => ({
      name: String(form.serviceName),
      pic: (form.albumPics as UploadItem[])[0].url,
    })),
  ]
  // To mend: a word or a row in scripts/pictures/tables/world.txt.
  expect(shown.filter(({ pic }) => pic?.includes(undrawn)).map(({ name }) => name)).toEqual([])
})
