/*
 * Feeds stored texts through readApply and application states through courseOf, comparing each
 * result with plain words.
 */
import { expect, test } from 'vitest'
import type { AfterSaleApply } from '../../../types/afterSales'
import { courseOf, readApply } from './apply'

test.each([
  ['{"remarks":"少了一袋"}', '少了一袋'],
  ['袋子上写着 {500g}，只有 400g', '袋子上写着 {500g}，只有 400g'],
  ['{坏了', '{坏了'],
  ['12', '12'],
])('a description reads as its words: %s', (description, words) => {
  // The null row must vanish, or flows[0] would not be the described step.
  const flows = JSON.stringify([null, { curFlowCh: '申请退款', remarks: description }])
  const apply = readApply({ description, flows, orderItem: 'null' } as AfterSaleApply)
  expect([apply.description, apply.flows[0].desc]).toEqual([words, words])
})

test.each([
  [2, 0, false, '提交申请 [申请审核] 售后收货 处理完成'],
  [3, 0, true, '申诉处理 提交申请 申请审核 [售后收货] 处理完成'],
  [3, 1, false, '提交申请 申请审核 [处理完成]'],
  [5, 1, true, '提交申请 申请审核 [申请失败]'],
  [12, 0, true, '提交申请 申请审核 申请失败 申诉中 [申诉完成]'],
  [99, 1, false, '[提交申请] 申请审核 处理完成'],
])('state %i of kind %i, after an appeal: %s', (applyStatus, type, appealed, told) => {
  const { list, current } = courseOf({ applyStatus, type, appealStatus: Number(appealed) })
  // Brackets mark the step at current, so one string checks both order and position: state 3 of
  // kind 1 skips 售后收货.
  expect(list.map(({ name }, index) => (index === current ? `[${name}]` : name)).join(' ')).toBe(told)
})
