/*
 * Buys from two shops in one order through the browser and compares the price and total on the
 * page, the amount in the payment frame, and the bill and cart in platform.world. The same body
 * runs once for each buyer, with goods picked from the world by what they must fulfil. The buyer's
 * cart is emptied in the world first, because the total must cover these two products alone.
 */
import { expect, look, test, top } from './app'

// From the goods page to a paid bill, as each kind of buyer: he pays what he was shown, and the cart is empty after.
for (const { who, phone } of [
  { who: 'a member', phone: '13800000001' },
  { who: 'a VIP', phone: '13800000002' },
  { who: 'a seller', phone: '13800000003' },
])
  test(`${who} buys goods of two shops`, async ({ open, platform }) => {
    const { bills, carts, goods, people, shops } = platform.world
    const buyer = people.byPhone(phone)!
    const forSale = goods
      .forSale()
      .filter(({ shop, skus, warehouse }) => !warehouse && !shops.closed(shop) && skus.every(({ stock }) => stock > 5))
    // More than one SKU is needed because the second option is chosen later. The buyer's own goods
    // are left out, which matters for one who also sells.
    const first = forSale.find(
      ({ skus, shop }) => skus.length > 1 && skus[0].price > 3000 && shop.memberId !== buyer.id,
    )!
    const second = forSale.find(({ shop }) => shop !== first.shop && shop.memberId !== buyer.id)!
    carts.remove(
      buyer.id,
      carts.of(buyer.id).map(({ id }) => id),
    )

    const page = await open(`/packages/mall/goodsDetail/goodsDetail?id=${first.id}`, phone)
    const sheet = page.locator('.sku-selector').filter({ visible: true })
    await top(page).getByRole('button', { name: '加入购物车' }).click()
    await sheet.locator('.option').nth(1).click()
    const price = await sheet.locator('.price').first().innerText()
    await sheet.getByRole('button', { name: '加入购物车' }).click()
    await expect(sheet).toHaveCount(0)
    // Only the fragment changes, so the document is not loaded again and the app moves to the
    // second product while it keeps running.
    await page.evaluate(id => (location.hash = `/packages/mall/goodsDetail/goodsDetail?id=${id}`), second.id)
    await expect(top(page).getByRole('heading', { name: second.name })).toBeVisible()
    await top(page).getByRole('button', { name: '加入购物车' }).click()
    await sheet.getByRole('button', { name: '加入购物车' }).click()
    await expect(sheet).toHaveCount(0)

    await top(page).getByRole('button', { name: '购物车', exact: false }).first().click()
    await expect(top(page).locator('.cart-line', { hasText: first.name })).toContainText(price.replace(/\s/g, ''))
    await look(page)
    await top(page).getByRole('checkbox', { name: '全选' }).click()
    await expect(top(page).getByRole('checkbox', { name: '全选' })).toBeChecked()
    await top(page).getByRole('button', { name: '结算' }).click()

    await top(page).locator('.address').click()
    await top(page).getByText('麓山南路18号').click()
    await expect(top(page).locator('.address')).toContainText('麓山南路18号')
    await top(page).getByPlaceholder('请备注').first().fill('工作日送货')
    const total = (await top(page).locator('.total').innerText()).replace('￥', '')
    await top(page).getByRole('button', { name: '支付' }).click()
    const payPage = page.frameLocator('iframe')
    await expect(payPage.locator('#amount')).toHaveText(total)
    await payPage.getByRole('button', { name: '立即支付' }).click()

    await expect(page.getByRole('heading', { name: '支付成功' })).toBeVisible()
    await expect(top(page).locator('.cart-line')).toHaveCount(0)
    const lastCall = (path: string) => platform.log.findLastIndex(call => call.path === path)
    // The positions in the log are compared: the last profit request must lie before the order, as
    // a later one would concern lines already bought.
    expect(lastCall('/mall/cart/profit'), 'nothing is asked about lines that are gone').toBeLessThan(
      lastCall('/mall/order/add'),
    )
    const bill = bills.all().find(({ memberId, status }) => memberId === buyer.id && status === 'paid')!
    // The bill counts in hundredths: an amount of 12900 gives 129.00, and a page total of 129 is
    // brought to the same two decimals.
    expect((bill.amount / 100).toFixed(2)).toBe(Number(total).toFixed(2))
    expect(carts.of(buyer.id)).toEqual([])
  })
