/*
 * Follows money between a shop, a buyer and an administrator: a transfer into the deposit, a fine,
 * and a refund paid out of the deposit. Amounts are typed and shown in yuan but kept in
 * hundredths, so ￥321 on the screen is 32100 in the world. In all three tests an answer is lost
 * and a button is tapped twice, and the world must still hold one movement, one fee or one bill.
 * Each ends by reading the result from another side than the one that acted.
 */
import type { Page } from '@playwright/test'
import { expect, look, loseAnswer, test, top } from './app'
import { field, upload } from './fields'

const buyer = '13800000001'
const brand = '13800000006'
const admin = '13800000009'

const button = (page: Page, name: string | RegExp) => top(page).getByRole('button', { name, exact: true })
const confirm = (page: Page) => page.getByRole('button', { name: '确认', exact: true }).click()
/**
 * Chooses the way to pay and confirms it inside the frame of the payment page. The pause comes
 * first because the sheet has only just appeared when this is called.
 */
async function payHere(page: Page) {
  await look(page)
  await page.getByText('微信支付').click()
  await page.frameLocator('iframe').getByRole('button', { name: '立即支付' }).click()
}

test('a transfer counts once an administrator has seen its receipt', async ({ open, openBeside, platform }) => {
  const { people, deposits } = platform.world
  const member = people.byPhone(brand)!
  // Kept in hundredths: 50000 in the world would read ￥500 on the page. The later checks add 500
  // to this value, not 50000.
  const before = deposits.balance(member, 'business') / 100
  const page = await open('/packages/me/deposit/deposit?role=business', brand)
  const balance = top(page).locator('.head .price-text')
  await expect(balance).toHaveText(`￥${before}`)
  await button(page, '充值').click()
  await expect(top(page).getByText('6217002920100000018')).toBeVisible()
  await button(page, '提交').click()
  await expect(page.getByText('请填写完整信息')).toBeVisible()
  await field(page, '流水号').getByRole('textbox').fill('ICBC0001')
  // Written in characters, the amount gets past the check for empty fields and is refused as a
  // number instead.
  await field(page, '转账金额').getByRole('textbox').fill('五百')
  await upload(page, () => field(page, '转账凭证').getByRole('button').first().click())
  await field(page, '转帐日期').getByText('请选择日期').click()
  await look(page)
  await confirm(page)
  // The receipt has to be uploaded before the form is sent, or the refusal would be about the
  // missing picture and not about the amount.
  await expect(field(page, '转账凭证').locator('img')).toBeVisible()
  await look(page)
  await button(page, '提交').click()
  await expect(page.getByText('金额不正确')).toBeVisible()
  // What was refused stays, and what was taken though its answer got lost is not sent twice.
  await expect(field(page, '转账凭证').locator('img')).toBeVisible()
  await field(page, '转账金额').getByRole('textbox').fill('500')
  await loseAnswer(page, '/mall/bill/manual/deposit')
  await button(page, '提交').dblclick()
  const newest = top(page).locator('article').first()
  await expect(newest).toContainText('待审核')
  await expect(newest).toContainText('500')
  // Two taps and a lost answer, yet one movement with this number: the repeated sending must not
  // book the transfer again.
  expect(deposits.movements.filter(({ transfer }) => transfer?.waterNo === 'ICBC0001')).toHaveLength(1)

  const desk = await openBeside('/packages/me/auditing/auditing', admin)
  const card = top(desk).locator('.audit-card').filter({ hasText: 'ICBC0001' })
  await expect(card.locator('img').last()).toBeVisible()
  // Opens the details, where the receipt has to be shown too, and comes back to the list before
  // the verdict.
  await card.locator('.time').click()
  await expect(top(desk).getByText('转账凭证')).toBeVisible()
  await desk.goBack()
  await look(desk)
  await card.getByText('通过', { exact: true }).click()
  await look(desk)
  await confirm(desk)
  await expect(card).toHaveCount(0)

  // The verdict was given in the other browser, so the shop's page is read anew.
  await page.reload()
  await expect(balance).toHaveText(`￥${before + 500}`)
  await expect(newest).toContainText('审核通过')
  await desk.goto(`/#/packages/me/areaDepositManage/areaDepositManage?role=admin`)
  const account = top(desk).locator('.person-row').filter({ hasText: member.nickname })
  await expect(account).toContainText(`￥${before + 500}`)
  await account.click()
  await expect(desk.locator('.deposit-records .person-row').first()).toContainText('￥500')
})

test('who is charged a fine finds no way but to pay it', async ({ open, openBeside, platform }) => {
  const { people, deposits } = platform.world
  const member = people.byPhone(brand)!
  const desk = await open('/packages/me/fee/fee?role=admin', admin)
  await button(desk, '添加').click()
  await button(desk, '提交').click()
  await expect(top(desk).getByText('请选择用户').last()).toBeVisible()
  await field(desk, '费用类型').getByText('请选择').first().click()
  await look(desk)
  // Matches whichever popup is visible at the time, so it serves the sheet for the type of the fee
  // and later the one for the user.
  const sheet = desk.locator('.van-popup:visible')
  await sheet.getByText('违约金').click()
  await sheet.getByRole('button', { name: '确定' }).click()
  await look(desk)
  await field(desk, '用户').getByText('请选择').first().click()
  await look(desk)
  await sheet.getByPlaceholder(/搜索/).fill(member.nickname)
  await sheet.getByRole('button', { name: '搜索' }).click()
  await sheet.getByText(member.nickname).first().click()
  await sheet.getByRole('button', { name: '确定' }).click()
  // A leading zero is refused, although 012 could be read as a positive number.
  await field(desk, '金额').getByRole('textbox').fill('012')
  await button(desk, '提交').click()
  await expect(top(desk).getByText('请填写正整数金额')).toBeVisible()
  await field(desk, '金额').getByRole('textbox').fill('321')
  await loseAnswer(desk, '/mall/user/deposit/add')
  await button(desk, '提交').dblclick()
  await expect(top(desk).locator('.person-row').first()).toContainText('￥321')
  // 321 yuan are 321 × 100 = 32100 here. The double tap and the lost answer must leave one such
  // fee and not two.
  expect(deposits.fees.filter(({ bill }) => bill.amount === 32100)).toHaveLength(1)

  const page = await openBeside('/pages/me/me', brand)
  const bill = top(page).locator('.wait-pay .bill').last()
  await expect(bill).toContainText('321')
  // Given a list, the check also counts: there is exactly one button and it says 支付, so the bill
  // offers no way to dismiss it.
  await expect(bill.getByRole('button')).toHaveText(['支付'])
  await bill.getByRole('button').click()
  await page.frameLocator('iframe').getByRole('button', { name: '立即支付' }).click()
  await expect(top(page).locator('.wait-pay')).not.toContainText('321')
  await desk.goto('/#/packages/me/bill/bill?role=admin')
  await expect(top(desk).locator('.person-row').first()).toContainText('费用缴纳')
  await top(desk).locator('.person-row').first().click()
  await expect(top(desk).getByText('违约金')).toBeVisible()
})

test('money that a shop has withdrawn comes back out of its deposit, paid for once', async ({
  open,
  openBeside,
  platform,
}) => {
  const { people, orders, ledger, withdrawals, qualifications, afterSales, refunds, bills } = platform.world
  const shop = people.byPhone(brand)!
  const customer = people.byPhone(buyer)!
  // Needs an order between just these two with no after-sales application on any line, since one
  // is filed on its first line below.
  const order = orders.all.find(
    ({ memberId, shop: { memberId: owner }, status, lines }) =>
      memberId === customer.id && owner === shop.id && status === 3 && lines.every(({ application }) => !application),
  )!
  const [line] = order.lines
  ledger.postOut(shop, [])
  withdrawals.apply(shop, qualifications.accountOf(shop.id)!.id)
  // The shop's money has to be gone before the refund begins; this is what makes the refund fail
  // and opens the way through the deposit. The filter builds a list of its own, so settling does
  // not disturb the loop.
  for (const one of withdrawals.all.filter(withdrawals.isUnsettled)) withdrawals.settle(one)
  const application = orders.fileAfterSale(order, line, '质量问题', '')
  // Two agreements take the application as far as the refund. The buyer's page then says 退款中,
  // although the administrator's list calls the same refund failed.
  for (const _ of [1, 2]) afterSales.agree(application, shop.addresses[0])

  const path = `/packages/me/afterSalesDetail/afterSalesDetail?applyId=${application.id}` as const
  const phone = await openBeside(path, buyer)
  await expect(top(phone).getByRole('heading', { name: '退款中' })).toBeVisible()

  const page = await open('/packages/me/bill/bill?role=admin', admin)
  await top(page).getByPlaceholder('关键字搜索').fill(String(order.bill.billOrderId))
  await button(page, '搜索').click()
  await top(page).locator('.person-row').filter({ hasText: customer.nickname }).first().click()
  const row = top(page).locator('.refund-list .row').first()
  await expect(row).toContainText('退款失败')
  await row.click()
  await look(page)
  const act = (name: string) => page.getByRole('button', { name, exact: true })

  // Refused, it opens nothing to pay.
  platform.faults.set('/mall/bill/refund/byDeposit', { refuse: '商家保证金余额不足', times: 1 })
  await act('保证金退款').click()
  await expect(page.getByText('商家保证金余额不足')).toBeVisible()
  await expect(page.getByText('微信支付')).toBeHidden()
  await loseAnswer(page, '/mall/bill/refund/byDeposit')
  await act('保证金退款').click()
  // After the lost answer the button has to become usable again, or the administrator could not go
  // on.
  await expect(act('保证金退款')).toBeEnabled()
  await look(page)
  await act('保证金退款').dblclick()
  await payHere(page)

  await expect(page.getByText('已使用保证金退款')).toBeVisible()
  for (const name of ['保证金退款', '重试退款']) await expect(act(name)).toHaveCount(0)
  await expect(row).toContainText('保证金退款')
  // The button has been tapped four times by now: once refused, once with its answer lost, and
  // twice in the double tap. There must be one bill for this refund all the same.
  expect(bills.all().filter(({ title }) => title.includes(refunds.all[0].refundNo))).toHaveLength(1)
  await phone.reload()
  await expect(top(phone).getByRole('heading', { name: '退款成功' })).toBeVisible()

  // The shop can trace the money as well: the newest entry of its deposit leads to the number of
  // the refund.
  const owner = await openBeside('/packages/me/deposit/deposit?role=business', brand)
  await top(owner).locator('article').first().click()
  await expect(top(owner).getByText(refunds.all[0].refundNo)).toBeVisible()
})
