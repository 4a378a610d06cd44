/*
 * Follows earnings through the ledger: an administrator posts out what is waiting, which makes it
 * open to its member, who withdraws it, and after settling and confirming it counts as paid. Pages
 * are worked as a user would, then compared with the entries in platform.world, or those entries
 * are changed behind an open page to see how it copes. The ledger counts in hundredths, so sums
 * are divided by 100 before they are looked for on a page.
 */
import { expect, look, loseAnswer, test, top } from './app'
import { sumOf } from '../server/world/ledger'
import { SignStatus } from '../src/types/onboarding'

const admin = '13800000009'
const brand = '13800000006'

test('an administrator posts out a part, and its member withdraws once nothing is missing', async ({
  open,
  openBeside,
  platform,
}) => {
  const { people, ledger, withdrawals } = platform.world
  const member = people.byPhone(brand)!
  const waiting = ledger.in('waiting', member).length
  const desk = await open(`/packages/me/waitIncomeDetails/waitIncomeDetails?memberId=${member.id}`, admin)
  const ticks = desk.locator('.row .van-checkbox')
  await desk.getByText('全选').click()
  await ticks.first().click()
  // Unticking one row must take back the tick at 全选. With the second row unticked too, two rows
  // stay behind, which is why some entries must still be waiting afterwards.
  await expect(desk.getByRole('checkbox', { name: '全选' })).not.toBeChecked()
  await ticks.nth(1).click()
  await loseAnswer(desk, '/order/out')
  await desk.getByRole('button', { name: '确定' }).click()
  await expect(desk.locator('.total')).toHaveText('￥0')
  const left = ledger.in('waiting', member).length
  expect(left).toBeGreaterThan(0)
  expect(left).toBeLessThan(waiting)

  // Set after the posting out and before the member's page opens, so that signing is what stands
  // in the way of the withdrawal.
  member.signStatus = SignStatus.SIGN_NONE
  const page = await openBeside('/packages/me/profitMenu/profitMenu', brand)
  await page.getByText('待提现').click()
  await look(page)
  const withdraw = async () => {
    await page.getByRole('button', { name: '申请提现' }).click()
    await look(page)
    await page.getByRole('button', { name: '确定' }).click()
    await look(page)
  }
  await withdraw()
  await expect(page.getByText('请补充完善资料')).toBeVisible()
  await expect(page.getByText('个人在线接单，需要完成签约流程')).toBeVisible()
  // Checked after the missing item has appeared: the list names what is lacking, and nothing that
  // is already done.
  await expect(page.getByText('填写实名认证信息')).toHaveCount(0)
  await page.getByRole('button', { name: '关闭' }).last().click()
  await look(page)

  // The page is not reloaded, so the second attempt has to find out the new state by itself.
  member.signStatus = SignStatus.SIGN_DONE
  await loseAnswer(page, '/profit/add')
  await withdraw()
  await expect(page).toHaveURL(/historicalIncome/)
  await expect(page.getByText('待结算').first()).toBeVisible()
  const [withdrawal] = withdrawals.all
  expect(withdrawal.member).toBe(member)
  // A withdrawal takes everything that was open, so nothing is left to be withdrawn a second time.
  expect(ledger.in('open', member)).toEqual([])

  // Somebody else has paid it by the time the member goes back.
  withdrawals.settle(withdrawal)
  withdrawals.confirm(withdrawal)
  await page.goBack()
  // Hundredths become a grouped amount: 1234567 gives 12,345.67.
  const paid = (sumOf(ledger.in('paid', member)) / 100).toLocaleString('en-US')
  await expect(top(page).getByRole('button', { name: '历史提现' })).toContainText(paid)
})

test('nobody is asked to confirm what has been asked back since the page was opened', async ({ open, platform }) => {
  const { people, ledger } = platform.world
  const member = people.byPhone(brand)!
  const desk = await open(`/packages/me/waitIncomeDetails/waitIncomeDetails?memberId=${member.id}`, admin)
  await desk.getByText('全选').click()
  // The page has loaded and ticked these entries already. Moving them now makes its list outdated,
  // and 确定 must notice that instead of asking for a confirmation.
  for (const entry of ledger.in('waiting', member)) entry.place = 'running'
  await desk.getByRole('button', { name: '确定' }).click()
  await expect(desk.locator('.van-toast')).toHaveText('没有待出账的订单项')
  await expect(desk.getByText('没有待出账的收益')).toBeVisible()
})

test('all that a search has found is posted out, and nothing else', async ({ open, platform }) => {
  const { people, ledger } = platform.world
  const member = people.byPhone(brand)!
  const names = () => ledger.in('waiting', member).map(({ name }) => name)
  const others = names().filter(name => name !== '运费')
  const page = await open(`/packages/me/waitIncomeDetails/waitIncomeDetails?memberId=${member.id}`, admin)
  await page.getByText('全选').click()
  await page.getByPlaceholder('关键字搜索').fill('运费')
  await page.getByRole('button', { name: '搜索' }).click()
  // The old rows must be gone before 确定 is pressed. 全选 was ticked before the search, and has to
  // mean what the search found.
  await expect(page.locator('.bill').filter({ hasNotText: '运费' })).toHaveCount(0)
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('没有符合条件的账单，换个条件试试')).toBeVisible()
  expect(names()).toEqual(others)
})

test('a chosen role is named with what it has earned in the range that holds now', async ({ open, platform }) => {
  const { people, ledger } = platform.world
  const member = people.byPhone('13800000006')!
  const adminId = member.roleIds.businessId
  // Times are compared in milliseconds, so since = 0 takes in the whole history.
  const sum = (since: number) =>
    sumOf(ledger.of(member).filter(entry => entry.adminId === adminId && +entry.time >= since)) / 100
  const page = await open(`/packages/me/billWater/billWater?tagSelect=${adminId}`, member.phone)
  // The exact name matters for the sum: without it ￥12 would also be found in ￥120.
  await expect(page.getByRole('button', { name: `取消筛选 品牌商 ￥${sum(0)}`, exact: true })).toBeVisible()
  await page.getByRole('button', { name: /^筛选/ }).click()
  await page.getByRole('button', { name: '一个月内' }).click()
  await page.locator('.popup-search').getByRole('button', { name: '确定' }).click()
  // The range begins at local midnight thirty days back, not thirty days before this moment, so
  // entries from the morning of that first day count too.
  const month = new Date().setHours(0, 0, 0, 0) - 30 * 86_400_000
  await expect(page.getByRole('button', { name: `取消筛选 品牌商 ￥${sum(month)}`, exact: true })).toBeVisible()
})
