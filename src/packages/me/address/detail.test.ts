/*
 * Checks where typedDetail cuts a stored address: behind the full prefix, behind the last name, or
 * nowhere.
 */
import { expect, test } from 'vitest'
import { typedDetail } from './detail'

const district = { regionCh: '湖南省,长沙市,长沙县' }
const street = { ...district, townCh: '星沙街道' }

// In the 吉林市 row a search for the name alone would stop at its first occurrence and leave
// 吉林市解放路1号.
test.each([
  ['follows region and street', street, '湖南省长沙市长沙县星沙街道星沙街道办旁1号', '星沙街道办旁1号'],
  ['follows the region alone', district, '湖南省长沙市长沙县板仓路8号', '板仓路8号'],
  [
    'may repeat what stands before it',
    { regionCh: '吉林省,吉林市,吉林市' },
    '吉林省吉林市吉林市解放路1号',
    '解放路1号',
  ],
  ['follows the street where the region is called otherwise', street, '湖南长沙星沙街道1号', '1号'],
  ['is not known without the name before it', street, '五一大道1号', ''],
])('the typed detail %s', (_, texts, detailAddress, typed) => {
  expect(typedDetail({ ...texts, detailAddress })).toBe(typed)
})
