/*
 * Runs the small pure helpers through tables of inputs and expected results, and follows an
 * address form through several changes. Most tables go through cases, which makes one test of each
 * row. The inputs are mostly edges: empty and missing values, the last value before a limit and
 * the first one after it. The dates are fixed except where a label depends on today, and there the
 * input is computed from the clock.
 */
import { describe, expect, test } from 'vitest'
import { addressParts, usePlaceTyping } from './address'
import { backgrounUrl } from './css'
import { formatDate, getDiffDate, getMonth, messageTime, shortTime } from './dates'
import { isJSON, parseJson } from './json'
import { addMoney, priceParts } from './money'
import { getStatisticCount, getStatisticTop, getStatisticTop123 } from './statistics'
import { checkVersion, encodeSearchParams, hashString, hidePhone, numFormat } from './text'
import { bankNo, IdCard, newPass, phone } from './validators'

/**
 * A row is a pair of one argument and its result; a function of two arguments, such as
 * checkVersion, gets a small wrapper that unpacks them. toEqual compares by content, so rows may
 * expect objects.
 */
const cases = <T>(name: string, check: (given: any) => T, table: [given: unknown, expected: T][]) =>
  test.each(table)(`${name}(%j) → %j`, (given, expected) => expect(check(given)).toEqual(expected))

describe('texts and numbers', () => {
  cases('numFormat', numFormat, [
    [1234567, '1,234,567'],
    [1234567.5, '1,234,567.5'],
    ['1000.50', '1,000.50'],
    [-0.5, '-0.5'],
    [-1234, '-1,234'],
    [0, 0],
    ['', 0],
  ])
  cases('hidePhone', hidePhone, [
    ['13812345678', '138****5678'],
    ['1381234567', '1381234567'],
    [undefined, ''],
  ])
  // 'abc' goes 97, then 97 * 31 + 98 = 3105, then 3105 * 31 + 99 = 96354. The long text is
  // compared with itself after | 0, which holds only if the result is already a signed 32-bit
  // whole number.
  cases('hashString', hashString, [
    ['abc', 96354],
    ['', 0],
    ['朔棠集朔棠集朔棠集', hashString('朔棠集朔棠集朔棠集') | 0],
  ])
  cases('encodeSearchParams', encodeSearchParams, [
    [{ a: undefined, b: '红 & 蓝', c: 0 }, 'a=&b=%E7%BA%A2%20%26%20%E8%93%9D&c=0'],
  ])
  // Parts are compared as numbers, so 10 is above 9 although it sorts before it as text. A part
  // that is not there counts as 0, which makes 1.2 and 1.2.0 equal.
  cases('checkVersion', ([version, than]) => checkVersion(version, than), [
    [['1.10.0', '1.9.9'], true],
    [['1.2', '1.2.0'], false],
    [['1.2.3', '1.2.4'], false],
  ])
  // Brackets are encoded too, because a bare one would break a url() that has no quotes.
  cases('backgrounUrl', backgrounUrl, [['/a b(1).png', 'url(/a%20b%281%29.png) no-repeat 0 0 / contain']])
  // 'null' is valid JSON, and typeof null is 'object'; it gives false because parseJson replaces
  // null with its fallback, here undefined.
  cases('isJSON', isJSON, [
    ['[]', true],
    ['{"a":1}', true],
    ['12', false],
    ['null', false],
    ['{', false],
  ])
  // Three ways to the fallback: text that does not parse, an object where a list is due, and null.
  test.each(['{"a":', '{"a":1}', 'null'])('JSON text %j gives the fallback of a list', text =>
    expect(parseJson(text, [1])).toEqual([1]),
  )
})

describe('money', () => {
  // Added as plain numbers, 0.1 and 0.2 make 0.30000000000000004. In cents it is 10 + 20 + 0 +
  // 1999 = 2029.
  test('is added in whole cents', () => expect(addMoney(0.1, '0.2', undefined, 19.99)).toBe(20.29))
  // The sign is a part of its own since a whole part of 0 could not carry it: -0.05 is '-', '0'
  // and '.05'.
  cases('priceParts', priceParts, [
    [1299, { sign: '', whole: '1299', decimals: '' }],
    ['19.90', { sign: '', whole: '19', decimals: '.9' }],
    [-0.05, { sign: '-', whole: '0', decimals: '.05' }],
  ])
})

describe('dates', () => {
  test('months, days between and both forms', () => {
    expect(getMonth('2024-02-10')).toEqual({ startTime: '2024-02-01 00:00:00', endTime: '2024-02-29 23:59:59' })
    // The two times lie 46 hours apart, yet the result is one day: the calendar days count, not
    // the hours.
    expect(getDiffDate('2024-03-05 23:00', '2024-03-04 01:00')).toBe(-1)
    expect(formatDate(new Date(2024, 2, 5, 9, 7, 3), 'ymd')).toBe('2024-03-05')
    expect(formatDate(new Date(2024, 2, 5, 9, 7, 3))).toBe('2024-03-05 09:07:03')
  })
  test('a talk is as old as its day, a message in it keeps its hour', () => {
    // 864e5 milliseconds are one day, so the text names yesterday whenever the test runs.
    const time = `${formatDate(Date.now() - 864e5, 'ymd')} 08:42:00`
    expect([shortTime(time), messageTime(time), messageTime('2024-03-05 08:42:00'), messageTime('刚刚')]).toEqual([
      '昨天',
      '昨天 08:42',
      '2024-03-05 08:42',
      '刚刚',
    ])
  })
})

describe('labels of goods figures', () => {
  cases('getStatisticCount', getStatisticCount, [
    [{ type: 'TIME_LOWER', value: 365 }, '365天最低价'],
    [{ type: 'TIME_LOWER', value: 366 }, '历史最低价'],
    [{ type: 'OTHER', value: 1 }, undefined],
  ])
  test('ranking marks', () => {
    expect(getStatisticTop({ type: 'TOP', value: 9 }).icon).toContain('biaotop9.')
    expect(getStatisticTop({ type: 'CATE_TOP', value: 12 })).toEqual({
      icon: '/static/drawable-xxhdpi/mall/biaotop10.png',
      label: '分类排行榜TOP12',
    })
    expect(getStatisticTop123({ type: 'TOP', value: 4 }).icon).toContain('biaotop10.')
  })
})

describe('validators', () => {
  cases('newPass', newPass, [
    ['abc123', true],
    ['abcdef', false],
    ['123456', false],
    ['ab_123', false],
    ['abc1234567890', false],
  ])
  // The second number differs from the first in its check digit alone; the third has 15 digits.
  cases('bankNo', bankNo, [
    ['6222020000000007', true],
    ['6222020000000008', false],
    ['622202000000000', false],
  ])
  cases('phone', phone, [
    ['13800000001', true],
    ['12800000001', false],
  ])
  // X stands for a check value of 10; the second number has a 1 in its place.
  cases('IdCard', IdCard, [
    ['11010519491231002X', true],
    ['110105194912310021', false],
  ])
})

test('a point on the map holds for a door of its place, and for no other place', () => {
  const point = '28.193,112.989'
  let form: ReturnType<ReturnType<typeof usePlaceTyping>> = { address: '解放西路', lal: point }
  // The helper gets a function instead of the form, so it sees each object that form is set to
  // later.
  const type = usePlaceTyping(() => form)
  const typed = (address: string) => (form = { ...form, ...type(address) }).lal
  // map calls typed in order, and each address is typed into the form that the one before left. A
  // door number may come and go; once the street itself is cut short the point is dropped, and
  // further typing does not bring it back.
  expect(['解放西路9号', '解放西路', '解放', '韶山路'].map(typed)).toEqual([point, point, '', ''])
  // A new place with a point of its own is set from outside; the same type function must now
  // measure against this address, not the first one.
  form = { address: '韶山路1号', lal: point }
  expect(typed('韶山路1号2楼')).toBe(point)
})

test('an address names its region once, however much of it the text repeats', () => {
  const regionCh = '湖南省,长沙市,芙蓉区'
  const whole = { region: '湖南省长沙市芙蓉区', street: '八一路228号' }
  for (const told of ['', '芙蓉区', '长沙市芙蓉区', '湖南省长沙市', '湖南省长沙市芙蓉区'])
    expect(addressParts({ regionCh, detailAddress: `${told}八一路228号` }), told).toEqual(whole)
})
