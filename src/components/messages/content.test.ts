/*
 * Checks that a message's text is split into words and payload, and that its one-line summary
 * follows from that reading. Payloads are mostly built with `writeContent`, so writing and reading
 * are tested against each other.
 */
import { expect, test } from 'vitest'
import { contentSummary, readContent, writeContent } from './content'

test.each([
  ['你好', { text: '你好' }, '你好'],
  ['3 < 5，<order> 是什么', { text: '3 < 5，<order> 是什么' }, '3 < 5，<order> 是什么'],
  ['</images>x<images>', { text: '</images>x<images>' }, '</images>x<images>'],
  [
    `看这个${writeContent('images', '/a.png', '/b.png')}`,
    { tag: 'images', text: '看这个', parts: ['/a.png', '/b.png'] },
    '[图片]',
  ],
  [writeContent('order', 12, 12508), { tag: 'order', parts: ['12', '12508'] }, '[订单]'],
  [writeContent('order', 12), { text: '<order>12</order>' }, '<order>12</order>'],
  [writeContent('shareProducts', 7) + writeContent('order', 1, 2), { tag: 'shareProducts', parts: ['7'] }, '[商品]'],
  [writeContent('enjoy', 'nothing'), { text: '<enjoy>nothing</enjoy>' }, '<enjoy>nothing</enjoy>'],
])('%s', (content, read, summary) => {
  // `toMatchObject` ignores extra keys, so the cases for plain words check neither the empty
  // `parts` nor that `tag` is absent.
  expect(readContent(content)).toMatchObject(read)
  expect(contentSummary(content).text).toBe(summary)
})

test('an emoji is seen in the list of talks', () => {
  expect(contentSummary(writeContent('enjoy', 'ok')).emoji).toMatch(/ok\.png$/)
})
