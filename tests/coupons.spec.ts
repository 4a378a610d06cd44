/*
 * Takes coupons and promoter discounts from the page that issues them to the buyer who pays less,
 * with several accounts open beside each other. What is being tested goes through the pages; steps
 * that merely have to have happened, such as the verdict, a second buyer's receipt or an order,
 * are done directly in platform.world. A page does not hear of changes made elsewhere, so buyers'
 * pages are reloaded before they are checked again.
 */
import type { Page } from '@playwright/test'
import { expect, look, loseAnswer, test, top } from './app'
import { field } from './fields'

const shopper = '13800000001'
const vip = '13800000002'
const promoter = '13800000003'
const brand = '13800000006'
const administrator = '13800000009'

/**
 * The forms name their button differently. The anchors keep out longer names that merely contain
 * one of the two words.
 */
const submit = (page: Page) => top(page).getByRole('button', { name: /^(确定|提交)$/ })
/**
 * Without a seller the parameter stays in the address with an empty value.
 */
const goodsPage = (id: number, sellerId?: number) =>
  `/packages/mall/goodsDetail/goodsDetail?id=${id}&sellerId=${sellerId ?? ''}` as const
/** Turns the wheels to this minute, or to the same one of the next year. */
async function pickTime(page: Page, label: string, years = 0) {
  await field(page, label).locator('.choice-field .text').click()
  await look(page)
  const year = String(new Date().getFullYear() + years)
  // The picker opens at a proposed time, which is kept, so turning the year wheel is enough. With
  // years at 0 no wheel is touched.
  if (years) await page.locator('.van-picker-column:visible').first().getByText(`${year}年`).click()
  await look(page)
  await page.locator('.van-picker:visible').getByRole('button', { name: '确认' }).click()
  // Seeing the year in the field also makes sure that the picker has handed over its value before
  // the form is used further.
  await expect(field(page, label)).toContainText(year)
}
async function takeAllGoods(page: Page, label: string) {
  await field(page, label).locator('.choice-pictures button').last().click()
  await look(page)
  await page.getByText('不限/全选', { exact: true }).click()
  await page.locator('.van-popup:visible').getByRole('button', { name: '确定' }).click()
  await expect(field(page, label)).toContainText('不限/全选')
}

test('a shop gives a coupon to two buyers, sees who has used it, and takes it back', async ({
  open,
  openBeside,
  platform,
}) => {
  const { coupons, desks, goods, orders, people } = platform.world
  const [buyer, second, owner] = [shopper, vip, brand].map(phone => people.byPhone(phone)!)
  const page = await open('/packages/me/coupon/coupon?role=business', brand)
  await top(page).getByRole('button', { name: '添加' }).click()
  await field(page, '优惠券名称').getByRole('textbox').fill('老客回馈')
  // Sent with a name only, to see that the missing amount and the missing range are both reported
  // at once.
  await submit(page).click()
  await expect(field(page, '减额')).toContainText('减额必须大于0')
  await expect(field(page, '选择商品')).toContainText('请选择可用范围')
  await top(page).getByText('满减', { exact: true }).click()
  await top(page).getByLabel('满额').fill('5')
  await top(page).getByLabel('减额').last().fill('6')
  // The number matters further down: two buyers use up the coupon, and the third is turned away
  // with 已领完.
  await field(page, '发放数量').getByRole('textbox').fill('2')
  await takeAllGoods(page, '选择商品')
  await pickTime(page, '生效时间')
  await pickTime(page, '失效时间', 1)
  await submit(page).click()
  // 5 is less than 6, so buyers would get more off than they have to spend. With 6.5 the form is
  // accepted.
  await expect(field(page, '满减额')).toContainText('满额不可小于减额')
  await top(page).getByLabel('满额').fill('6.5')
  await submit(page).click()
  const ticket = top(page).locator('.coupon-ticket').filter({ hasText: '满6.5使用' })
  await expect(ticket.getByRole('img', { name: '待审核' })).toBeVisible()

  // Takes the first entry of the list, and the name checked next makes sure that it is the new
  // coupon.
  const [issued] = coupons.issued
  expect(issued).toMatchObject({ name: '老客回馈', amountLimit: 2, scope: { product: 'All' }, memberId: owner.id })
  const desk = await openBeside('/packages/me/auditing/auditing', administrator)
  await top(desk).getByText('老客回馈').click()
  // Who audits it only looks at it.
  await expect(field(desk, '优惠券名称').getByRole('textbox')).not.toBeEditable()
  // Until this verdict the coupon waits as 待审核. The buyer's page is opened after it and so finds
  // the coupon on offer.
  desks.get('COUPON')!.verdict!.decide(issued.id, true, '')
  // The coupon covers its owner's goods, so the article must be one of his, with stock enough for
  // the order of two.
  const wanted = goods.forSale().find(({ memberId, skus }) => memberId === owner.id && skus[0].stock > 5)!
  const buyersPage = await openBeside(goodsPage(wanted.id), shopper)
  const offered = buyersPage.locator('.van-popup .coupon-ticket').filter({ hasText: '满6.5使用' })
  await buyersPage.getByRole('button', { name: '领券' }).click()
  await offered.getByRole('button', { name: '领取' }).click()
  await expect(offered).toContainText('已领取')
  coupons.receive(second, issued.id)
  expect(() => coupons.receive(people.byPhone(promoter)!, issued.id)).toThrow('已领完')
  // An order takes the id of the buyer's own copy, not that of the issued coupon.
  const [held] = coupons.heldOf(issued, buyer.id)
  orders.place(buyer, [{ goods: wanted, sku: wanted.skus[0], quantity: 2 }], buyer.addresses[0], {
    couponIds: [held.id],
  })

  await ticket.click()
  await expect(top(page).getByText('满减券 : 老客回馈')).toBeVisible()
  await expect(top(page).locator('.person-row').filter({ hasText: buyer.nickname })).toContainText('已使用')
  await expect(top(page).locator('.person-row').filter({ hasText: second.nickname })).toContainText('未使用')
  await page.goBack()
  // The list has to be in front before the reload, or the page being left could be loaded again
  // instead.
  await top(page).getByRole('heading', { name: '优惠券' }).waitFor()
  await page.reload()
  await ticket.getByRole('button', { name: '更多' }).click()
  await look(page)
  await page.getByText('禁用', { exact: true }).click()
  await page.getByRole('button', { name: '确认' }).click()
  await expect(ticket.getByRole('img', { name: '已禁用' })).toBeVisible()
  await buyersPage.reload()
  await buyersPage.getByRole('button', { name: '领券' }).click()
  // Another coupon must be showing first: with the offers still loading, the count of 0 below
  // would prove nothing.
  await expect(buyersPage.locator('.van-popup .coupon-ticket').first()).toBeVisible()
  await expect(offered).toHaveCount(0)
})

test('who buys through a promoter pays less by what he gives up, until he takes it back', async ({
  open,
  openBeside,
  platform,
}) => {
  const { goods, people } = platform.world
  const wanted = goods.forSale().find(({ warehouse, skus }) => !warehouse && skus[0].stock)!
  // One variant is left, so that the price block has a single price to show.
  wanted.skus.splice(1)
  wanted.skus[0].price = 10000
  // Commission on ￥100 at 10 percent is ￥10. A discount of 8.5 gives up 8.5 tenths of that, ￥8.5,
  // which leaves ￥91.5 and not the ￥85 of a discount on the whole price.
  wanted.commissionRate = 10
  const page = await open('/packages/service/sellerDiscount/sellerDiscount?role=seller', promoter)
  await top(page).getByRole('button', { name: '添加' }).click()
  await field(page, '折扣名称').getByRole('textbox').fill('粉丝专享')
  // Anchored, as 折扣名称 contains the same word.
  const rate = field(page, /^折扣$/)
  // .55 has two decimals, and 10 is the upper end of the range, which does not itself belong to
  // it.
  for (const [typed, message] of [
    ['.55', '请保留一位小数'],
    ['10', '折扣范围为0(不含)-10(不含)之间'],
  ]) {
    // A number input has the role spinbutton and a text input textbox, so this finds the field as
    // either.
    await rate.getByRole('textbox').or(rate.getByRole('spinbutton')).fill(typed)
    await submit(page).click()
    await expect(rate).toContainText(message)
  }
  await rate.getByRole('textbox').or(rate.getByRole('spinbutton')).fill('8.5')
  await takeAllGoods(page, '关联商品')
  await pickTime(page, '失效时间', 1)
  await submit(page).click()
  const ticket = top(page).locator('.coupon-ticket').filter({ hasText: '粉丝专享' })
  await expect(ticket).toContainText('8.5折')
  const buyersPage = await openBeside(goodsPage(wanted.id, people.byPhone(promoter)!.roleIds.sellerId), shopper)
  const price = top(buyersPage).locator('.price-block')
  await expect(price).toContainText('￥91.5')
  // His showcase says so to visitors too.
  await buyersPage.evaluate(() => localStorage.clear())
  await buyersPage.reload()
  await expect(price).toContainText('￥91.5')

  await ticket.click()
  await expect(submit(page)).toBeDisabled()
  await top(page).getByRole('button', { name: '更多' }).click()
  await look(page)
  await page.getByText('删除', { exact: true }).click()
  await page.getByRole('button', { name: '确认' }).click()
  await expect(top(page).locator('.coupon-ticket').first()).toBeVisible()
  await expect(ticket).toHaveCount(0)
  await buyersPage.reload()
  await expect(price).toContainText('￥100')
})

test('what waits is received into the wallet, also from a page that has no coupons', async ({ open, platform }) => {
  const { coupons, people } = platform.world
  const buyer = people.byPhone(shopper)!
  // Counted before the page opens, since the notice has to show this number and later the number
  // less four.
  const total = coupons.waiting(buyer).length
  const page = await open('/pages/me/me', shopper)
  await top(page)
    .getByRole('button', { name: /优惠券$/ })
    .click()
  const notice = (count: number) => top(page).getByRole('button', { name: `你有${count}张待领取优惠券` })
  await notice(total).click()
  const offers = page.locator('.van-popup .coupon-ticket')
  // Scrolling to the end fetches further offers, and index 10 exists only once the list has grown
  // beyond ten.
  await offers.last().scrollIntoViewIfNeeded()
  await expect(offers.nth(10)).toBeAttached()
  await loseAnswer(page, '/mall/service/receive/coupon')
  await offers.first().getByRole('button', { name: '领取' }).click()
  await expect(offers.first()).toContainText('已领取')
  // Each of several taps takes its own, however long the first call is on its way.
  platform.faults.set('/mall/service/receive/coupon', { delay: 1500 })
  // The taps follow one another without waiting for an answer, so three delayed calls overlap, and
  // each row must end up as received.
  for (const place of [1, 2, 3]) await offers.nth(place).getByRole('button', { name: '领取' }).click()
  for (const place of [1, 2, 3]) await expect(offers.nth(place)).toContainText('已领取')
  await page.getByRole('button', { name: '关闭' }).click()
  // One taken alone and three together make four. A receipt lost or counted twice would give
  // another number.
  await expect(notice(total - 4)).toBeVisible()
  await top(page).getByRole('tab', { name: '已失效' }).click()
  await expect(top(page).getByRole('tabpanel', { name: '已失效' }).getByAltText('已失效').first()).toBeVisible()
  // Who closes the offers without taking one finds the tabs as he left them.
  await notice(total - 4).click()
  await page.getByRole('button', { name: '关闭' }).click()
  await top(page).getByRole('tab', { name: '未使用' }).click()
  await expect(top(page).getByRole('tabpanel', { name: '未使用' }).locator('.coupon-ticket').first()).toBeVisible()

  await page.goBack()
  await top(page).getByRole('button', { name: '积分' }).click()
  await expect(top(page).getByText('积分暂未开放')).toBeVisible()
  // The same notice on the member's own page: the offers open from there too, and those not yet
  // received can still be taken.
  await notice(total - 4).click()
  await expect(offers.first().getByRole('button', { name: '领取' })).toBeVisible()
})
