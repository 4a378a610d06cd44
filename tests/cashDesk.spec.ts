/*
 * Plays the administrators' side of paying out earnings: posting out what waits, paying
 * applications for withdrawal and confirming transfers. The tests prepare applications directly in
 * the platform's world, work through the pages, and compare the outcome with the ledger and the
 * withdrawals. Several changes are made behind an open page, by a second desk or in the world
 * itself, to check that a decision based on outdated figures is turned down and explained.
 */
import type { Page } from '@playwright/test'
import { expect, look, loseAnswer, test } from './app'
import { yuan } from '../server/format'
import { sumOf } from '../server/world/ledger'
import { VerifyStatus } from '../src/types/options'

const admin = '13800000009'
const brand = '13800000006'
const confirm = (page: Page) => page.getByRole('button', { name: '确认', exact: true }).click()

test('an administrator pays an application, confirms the transfer, and reads how each stands', async ({
  open,
  platform,
}) => {
  const { people, qualifications, withdrawals } = platform.world
  const member = people.byPhone(brand)!
  withdrawals.apply(member, qualifications.accountOf(member.id)!.id)
  const page = await open('/packages/me/withdrawApply/withdrawApply', admin)
  // A member can have several applications, so the first card is taken; the checks on the world
  // likewise read the first entry.
  const card = page.locator('.apply').filter({ hasText: member.nickname }).first()
  await card.getByText('结算金额').click()
  await look(page)
  const sheet = page.locator('.payout')
  await sheet.getByRole('button', { name: '结算' }).click()
  await look(page)
  await page.getByRole('button', { name: '取消' }).click()
  // Cancelling the question must pay nothing: the status is still 2 here and becomes 1 only at the
  // end of the test.
  expect(withdrawals.all[0].payStatus).toBe(2)
  await look(page)
  await sheet.getByRole('button', { name: '结算' }).click()
  await look(page)
  await page.getByRole('button', { name: '确认', exact: true }).click()
  await expect(sheet).toBeHidden()

  // Found by its new state, without taking the first of several: the click fails unless exactly
  // one card of this member awaits confirmation.
  const settled = page.locator('.apply').filter({ hasText: member.nickname }).filter({ hasText: '待确认转账' })
  await settled.getByText('结算金额').click()
  await look(page)
  await sheet.getByRole('button', { name: '确认已转账' }).click()
  await look(page)
  await page.getByRole('button', { name: '确认', exact: true }).click()
  await expect(sheet.getByText('已转账')).toBeVisible()
  // With the button gone, the transfer cannot be confirmed a second time from this sheet.
  await expect(sheet.getByRole('button', { name: '确认已转账' })).toHaveCount(0)
  expect(withdrawals.all[0]).toMatchObject({ payStatus: 1, verifyStatus: 1 })
})

test('a payment that failed is told as such, also where the answer got lost', async ({
  open,
  openBeside,
  platform,
}) => {
  const { people, qualifications, withdrawals } = platform.world
  const member = people.byPhone(brand)!
  const account = qualifications.accountOf(member.id)!
  const { amount } = withdrawals.apply(member, account.id)
  // The account loses its verified state after the application was accepted, so it is the payment
  // that fails and not the application.
  account.verifyStatus = VerifyStatus.VERIFY_PENDING
  const page = await open('/packages/me/cash/cash?role=admin&type=verify', admin)
  const row = page.locator('.person-row').filter({ hasText: yuan(amount) })
  await row.click()
  await look(page)
  // Has to be in place before the payment is sent. The page gets no answer to it and must still
  // report the failure.
  await loseAnswer(page, '/mall/rezo/pay')
  await page.getByRole('button', { name: '结算' }).click()
  await look(page)
  await page.getByRole('button', { name: '确认', exact: true }).click()
  await expect(page.locator('.van-toast')).toContainText('付款失败')
  // It can be applied for again, and is nothing to be paid here.
  await expect(row).toHaveCount(0)

  const history = await openBeside('/packages/me/historicalIncome/historicalIncome', brand)
  // The applicant reads the reason too, and that the money was returned.
  await expect(history.locator('.row').nth(1)).toContainText(/付款失败.*收款账户已变更或失效，款项已退回/)
})

test('whose earnings are posted out is chosen in the list', async ({ open }) => {
  const page = await open('/packages/me/cash/cash?role=admin&type=order', admin)
  await page.getByRole('button', { name: '更多' }).click()
  await page.getByText('出账', { exact: true }).click()
  await look(page)
  await page.getByRole('button', { name: '确定' }).click()
  // Without a chosen user the button only gives this message; the same button leads on once a name
  // is picked.
  await expect(page.locator('.van-toast')).toHaveText('请选择出账用户')
  await page.getByText('湘味坊品牌').click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page).toHaveURL(/waitIncomeDetails\?memberId=\d+/)
})

test('all that waits is posted out only as it was read, and a payment is made by one of two desks', async ({
  open,
  openBeside,
  platform,
}) => {
  const { people, ledger, qualifications, withdrawals } = platform.world
  const member = people.byPhone(brand)!
  // This list mirrors the ledger by hand. Whatever another desk posts out is taken from it as
  // well, so equality with the ledger shows that the page itself posted nothing.
  const waiting = ledger.in('waiting', member)
  const page = await open(`/packages/me/waitIncomeDetails/waitIncomeDetails?memberId=${member.id}`, admin)
  // Stops at the open question, leaving the callers room to change the ledger before they confirm.
  // Count and sum are read from the list at each call, with the sum turned from hundredths into
  // yuan.
  const postOut = async () => {
    await page.getByRole('button', { name: '确定' }).click()
    await expect(page.getByText(`全部${waiting.length}笔收益共￥${sumOf(waiting) / 100}，确认出账?`)).toBeVisible()
    await look(page)
  }
  // What is ticked stands after a refusal.
  const first = page.getByRole('checkbox', { name: /^选择/ }).first()
  await first.click()
  const total = await page.locator('.total').innerText()
  platform.faults.set('/mall/bill/profit/order/out', { refuse: '请稍后再试', times: 1 })
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('请稍后再试')).toBeVisible()
  await expect(first).toBeChecked()
  await expect(page.locator('.total')).toHaveText(total)
  // Of two that are ticked, another desk has posted one.
  await page.getByRole('checkbox', { name: /^选择/ }).nth(1).click()
  // Removes the second item from the list and posts it out in the ledger, while the page still has
  // it ticked.
  ledger.postOut(member, [waiting.splice(1, 1)[0].itemId])
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('待出账的收益已有变化，请刷新后查看')).toBeVisible()
  await expect(page.locator('.total')).toHaveText(total)
  // The refusal covers the whole request: the first item, which was still waiting, has not been
  // posted either.
  expect(ledger.in('waiting', member)).toEqual(waiting)

  await page.getByText('全选').click()
  await postOut()
  // Happens while the question is open. If it named 5 earnings, 4 are left when it is confirmed,
  // so the confirmation is refused and the next question has to name 4.
  ledger.postOut(member, [waiting.pop()!.itemId])
  // Refilled in place, because postOut reads this very array.
  waiting.splice(0, Infinity, ...ledger.in('waiting', member))
  await confirm(page)
  await expect(page.getByText('待出账的收益已有变化，请刷新后查看')).toBeVisible()
  expect(ledger.in('waiting', member)).toEqual(waiting)
  await postOut()
  await confirm(page)
  await expect(page.getByText('没有待出账的收益')).toBeVisible()

  withdrawals.apply(member, qualifications.accountOf(member.id)!.id)
  const desks = [page, await openBeside('/packages/me/withdrawApply/withdrawApply', '13800000010')]
  await page.goto('/#/packages/me/withdrawApply/withdrawApply')
  // Both desks open the application before either pays. In a single loop the second would open it
  // already settled, and there would be no conflict.
  for (const desk of desks) {
    await desk.locator('.apply').filter({ hasText: member.nickname }).first().getByText('结算金额').click()
    await look(desk)
  }
  for (const desk of desks) {
    await desk.locator('.payout').getByRole('button', { name: '结算' }).click()
    await look(desk)
    await confirm(desk)
    // The second desk's payment is turned down, yet its card must show the state that the first
    // desk brought about.
    await expect(desk.locator('.apply').filter({ hasText: member.nickname }).first()).toContainText('待确认转账')
  }
  await expect(desks[1].locator('.van-toast')).toHaveText('该申请已处理，请刷新后查看')
})
