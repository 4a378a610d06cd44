/*
 * Takes orders from the confirmation page through payment, together with the addresses, coupons
 * and shops around them. Most tests put goods into the shopper's cart directly in the world and
 * open the order page with the ids of those lines. Paying sends /mall/order/add, and the pay page
 * then appears in an iframe. What the page shows is compared with the requests in the platform's
 * log and with the orders and addresses in its world. Faults and routes refuse, delay or lose
 * single answers on the way.
 */
import type { Page } from '@playwright/test'
import type { PlatformServer } from '../server/app'
import type { Goods } from '../server/world/goods'
import { expect, loseAnswer, look, test, top } from './app'

const shopper = '13800000001'
/**
 * Looked up at each call, so that a test sees the buyer as he is at that moment.
 */
const buyerOf = ({ world }: PlatformServer) => world.people.byPhone(shopper)!
/**
 * In the order of the log, so [0] is the first request to this path.
 */
const sent = ({ log }: PlatformServer, path: string) => log.filter(call => call.path === path)

/** The page that orders some goods at once, whatever lies in the shopper's cart. */
function orderOf({ world }: PlatformServer, ...wanted: Goods[]) {
  // Each of the goods becomes a line of its own with its first SKU, two pieces of it. Counts and
  // prices below rest on this 2.
  const lines = wanted.map(({ id, skus }) =>
    world.carts.add(buyerOf({ world } as PlatformServer).id, {
      goodsId: id,
      skuId: skus[0].id,
      quantity: 2,
      isAtOnce: true,
    }),
  )
  // The constant type keeps the path as a template instead of a plain string, so that it still
  // fits where a page's address is wanted.
  return `/packages/mall/orderConfirm/orderConfirm?ids=${lines.map(({ id }) => id).join()}` as const
}
/** Goods of different shops, dear enough for coupons. */
function twoGoods({ world }: PlatformServer) {
  // Warehouse goods and closed shops are left out, since they could not simply be ordered. There
  // have to be at least 10 pieces, and a price above 5000, that is 50.00.
  const wares = world.goods
    .forSale()
    .filter(
      ({ warehouse, shop, skus }) =>
        !warehouse && !world.shops.closed(shop) && skus[0].stock > 9 && skus[0].price > 5000,
    )
  // The second is the first of the goods from another shop than wares[0]. Two shops make two
  // notes, and let one of them close while the other still sells.
  return [wares[0], wares.find(({ shop }) => shop !== wares[0].shop)!]
}
const total = (page: Page) => top(page).locator('.total')
const pay = (page: Page) => top(page).getByRole('button', { name: '支付' })
/**
 * Has to start on the order page and ends there again with the address picked, but does not wait
 * for the order to be confirmed anew.
 */
async function chooseAddress(page: Page, text: string) {
  await top(page).locator('.address').click()
  await look(page)
  await top(page).getByText(text).click()
}

test('an order goes where it was sent, with its notes and coupons, and costs what was shown', async ({
  open,
  platform,
}) => {
  const [first, second] = twoGoods(platform)
  const { coupons: stock } = platform.world
  const gift = stock.waiting(buyerOf(platform)).find(({ scope }) => scope.product)!
  // Twelve more of the same coupon, so that the list does not fit on its first page.
  for (let count = 0; count < 12; count++) stock.grant(gift, buyerOf(platform).id)
  const page = await open('/pages/me/me', shopper)
  // Only the hash changes, so 我的 stays beneath the order. The end of the test needs that page to
  // return to.
  await page.evaluate(url => (location.hash = url), orderOf(platform, first, second))
  await expect(top(page).getByText(first.name)).toBeVisible()
  // The last field belongs to the second shop; the request is checked for the note under that
  // shop's id.
  await top(page).getByPlaceholder('请备注').last().fill('请放门口')

  await top(page).getByText('可用优惠券').click()
  const coupons = page.locator('.couponuser-cpn')
  await expect(coupons.getByRole('radio', { checked: true }).first()).toBeVisible()
  // Another ticket than the first is taken, so that a list falling back to its own proposal would
  // be noticed.
  await coupons.locator('.coupon-ticket').nth(1).click()
  // What the next page brings changes nothing that has been chosen.
  await coupons.locator('.coupon-ticket').last().scrollIntoViewIfNeeded()
  // Index 11 is the twelfth ticket; it is there only once the list has grown.
  await expect(coupons.locator('.coupon-ticket').nth(11)).toBeAttached()
  await expect(coupons.getByRole('radio').nth(1)).toBeChecked()
  await coupons.getByRole('tab', { name: '不可用优惠券' }).click()
  await expect(coupons.locator('.coupon-ticket').first()).toBeVisible()
  await expect(coupons.getByRole('radio')).toHaveCount(0)
  await expect(coupons.getByRole('button', { name: '使用' })).toBeDisabled()
  // Exact, because 可用优惠券 is also part of 不可用优惠券.
  await coupons.getByRole('tab', { name: '可用优惠券', exact: true }).click()
  await expect(coupons.getByRole('radio').nth(1)).toBeChecked()
  await coupons.getByRole('button', { name: '使用' }).click()
  await expect(coupons).toBeHidden()
  const saving = await top(page).locator('.coupon-field .saving').innerText()

  await chooseAddress(page, '麓山南路18号')
  await expect(top(page).locator('.address')).toContainText('麓山南路18号')
  await expect(top(page).getByPlaceholder('请备注').last()).toHaveValue('请放门口')
  // A new address has the order confirmed again; the note and the saving have to outlast that.
  await expect(top(page).locator('.coupon-field')).toContainText(saving)

  const shown = await total(page).innerText()
  // Two clicks in a row must give one order: the list of further requests is checked to be empty
  // below.
  await pay(page).dblclick()
  const payPage = page.frameLocator('iframe')
  // The pay page writes the amount without its sign, so ￥120.00 is looked for as 120.00.
  await expect(payPage.locator('#amount')).toHaveText(shown.replace('￥', ''))
  const [order, ...others] = sent(platform, '/mall/order/add')
  expect(others).toEqual([])
  const { addressId } = buyerOf(platform).addresses[1]
  expect(order.body).toMatchObject({ addressId, note: { [second.shop.id]: '请放门口' } })
  expect(order.body.couponIds).not.toEqual([])
  await payPage.getByRole('button', { name: '立即支付' }).click()
  await expect(page.getByText('支付成功，订单在“我的”的商品订单中')).toBeVisible()
  await expect(top(page).getByText('林晓雨')).toBeVisible()
  // The order page is gone after payment, so going back cannot lead to it.
  await expect(top(page).getByText('订单确认')).toHaveCount(0)
})

test('whatever the server refuses leaves the order as it stands', async ({ open, platform }) => {
  const page = await open(orderOf(platform, ...twoGoods(platform)), shopper)
  const { faults, world } = platform
  // Only a confirmed order can be paid, so the total is read after this.
  await expect(pay(page)).toBeEnabled()
  const before = await total(page).innerText()

  faults.set('/mall/order/confirm', { refuse: '该地区暂不配送', times: 1 })
  await chooseAddress(page, '麓山南路18号')
  await expect(page.getByText('该地区暂不配送')).toBeVisible()
  // The address returns to the one that the server last accepted, and does not stay on the refused
  // one.
  await expect(top(page).locator('.address')).toContainText('八一路228号')

  faults.set('/mall/service/my/coupon', { refuse: '优惠券加载失败' })
  await top(page).getByText('可用优惠券').click()
  await page.getByRole('button', { name: '重新加载' }).waitFor()
  // The list never loaded, and 使用 is pressed all the same. That must not change the coupons or the
  // total.
  await page.locator('.couponuser-cpn').getByRole('button', { name: '使用' }).click()
  await expect(total(page)).toHaveText(before)

  faults.set('/mall/order/add', { refuse: '库存不足', times: 1 })
  await pay(page).click()
  await expect(page.getByText('库存不足')).toBeVisible()
  await expect(page.locator('iframe')).toHaveCount(0)
  // The refusal was for one request, and the button has to be usable again without reloading.
  await pay(page).click()
  await page.frameLocator('iframe').getByRole('button', { name: '离开' }).click()
  await expect(page.getByText('待支付，订单在“我的”的商品订单中')).toBeVisible()
  // New orders stand at the front of the list, so this is the one just made.
  const [order] = world.orders.all
  expect(order.receiver.detailAddress).toBe(buyerOf(platform).addresses[0].detailAddress)
  // Amounts are kept in hundredths: 12345 is shown as ￥123.45.
  expect(`￥${(order.bill.amount / 100).toFixed(2)}`).toBe(before)
})

test('what was read is what is paid: another price is shown first, with what the coupons take off by now', async ({
  open,
  platform,
}) => {
  const [goods] = twoGoods(platform)
  const { coupons, orders } = platform.world
  const gift = coupons.waiting(buyerOf(platform)).find(({ scope }) => scope.product)!
  coupons.grant(gift, buyerOf(platform).id)
  const page = await open(orderOf(platform, goods), shopper)
  await top(page).getByText('可用优惠券').click()
  await page.locator('.couponuser-cpn').getByRole('button', { name: '使用' }).click()
  await expect(top(page).locator('.coupon-field .saving')).toBeVisible()
  const before = await total(page).innerText()
  // Kept to show later that the first attempt at the new price made no order.
  const [last] = orders.all

  // The answer with the coupons is dropped once. Loading them again must not lose the choice made
  // before, which the total would show.
  platform.faults.set('/mall/service/my/coupon', { drop: true, times: 1 })
  await top(page).locator('.coupon-field').click()
  await page.getByRole('button', { name: '重新加载' }).click()
  await page.locator('.coupon-ticket').first().waitFor()
  await expect(total(page)).toHaveText(before)
  await page.locator('.couponuser-cpn').getByRole('button', { name: '使用' }).click()

  // The price rises after the page has read it, so the page pays with an amount that no longer
  // holds.
  goods.skus[0].price += 1000
  await pay(page).click()
  await expect(page.getByText('价格有变化，请确认新的金额')).toBeVisible()
  // Two pieces at 10.00 more each make 20.00: ￥100.00 becomes ￥120.00. This holds as long as the
  // coupon takes off the same at both prices.
  const now = (Number(before.slice(1)) + 20).toFixed(2)
  await expect(total(page)).toHaveText(`￥${now}`)
  // Still the same object in front, so no order was made at a price that the buyer had not seen.
  expect(orders.all[0]).toBe(last)
  await pay(page).click()
  await expect(page.frameLocator('iframe').locator('#amount')).toHaveText(now)
})

test('at the till, who hears that one of two shops has closed pays for the other', async ({ open, platform }) => {
  const [first, second] = twoGoods(platform)
  const page = await open(orderOf(platform, first, second), shopper)
  await pay(page).click()
  const payPage = page.frameLocator('iframe')
  const amount = payPage.locator('#amount')
  // Two lines of two pieces give the 4; with one shop gone, 2 are left.
  await expect(payPage.getByText(`${first.name}等4件商品`)).toBeVisible()
  const { people } = platform.world
  // The shop closes through its owner losing the role, after the order was made and before it is
  // paid.
  people.endRole(people.byId(first.shop.memberId), 'business')
  await payPage.getByRole('button', { name: '立即支付' }).click()
  await expect(payPage.getByText('价格有变化，请确认新的金额')).toBeVisible()
  await expect(payPage.getByText(`${second.name}等2件商品`)).toBeVisible()
  // Read only after the smaller order is shown, as the old amount stands there until then. Number
  // drops zeros at the end, and ￥120 is still found within ￥120.00.
  const due = Number(await amount.innerText())
  await payPage.getByRole('button', { name: '立即支付' }).click()
  await expect(top(page).getByRole('status')).toContainText(`￥${due}`)
})

test('the address that was chosen last counts, however late the answer to the one before', async ({
  open,
  platform,
}) => {
  const page = await open(orderOf(platform, ...twoGoods(platform)), shopper)
  await expect(pay(page)).toBeEnabled()
  // Delays only the next confirmation, the one for the address chosen first. The second choice
  // overtakes it.
  platform.faults.set('/mall/order/confirm', { delay: 2500, times: 1 })
  const late = page.waitForResponse(response => {
    // Requests without a body give null here, and the empty object keeps them from breaking the
    // search.
    const { addressId } = response.request().postDataJSON() ?? {}
    return addressId === buyerOf(platform).addresses[1].addressId
  })
  await chooseAddress(page, '麓山南路18号')
  // While a confirmation is on its way the total is not settled, so nothing can be paid.
  await expect(pay(page)).toBeDisabled()
  await chooseAddress(page, '八一路228号')
  await expect(pay(page)).toBeEnabled()
  // Everything after this line happens with the late answer received. Without the wait the test
  // could end before that answer had a chance to do harm.
  await late
  await expect(top(page).locator('.address')).toContainText('八一路228号')
  await pay(page).click()
  await expect(page.locator('iframe')).toBeVisible()
  const { addressId } = sent(platform, '/mall/order/add')[0].body
  expect(addressId).toBe(buyerOf(platform).addresses[0].addressId)
})

test('a first address is entered on the way, and brings the order', async ({ open, platform }) => {
  const buyer = buyerOf(platform)
  // Emptied before the page opens, so that the order has no address to start from, and therefore
  // neither a total nor a way to pay.
  buyer.addresses = []
  const [goods] = twoGoods(platform)
  const page = await open(orderOf(platform, goods), shopper)
  await expect(total(page)).toHaveText('')
  await expect(pay(page)).toBeDisabled()
  await top(page).getByText('添加收货地址').click()
  await expect(top(page).getByText('暂无收货地址~')).toBeVisible()
  await top(page).getByRole('button', { name: '添加' }).click()

  const form = top(page)
  // The streets depend on the district, so asking for them first only gives a message.
  await form.getByText('请选择所在街道').click()
  await expect(page.getByText('请先选择所在区域')).toBeVisible()
  await form.getByPlaceholder('请输入收货人姓名').fill('林晓雨')
  // Seven digits are too few. Together with the missing detail this gives two messages at once,
  // and no request.
  await form.getByPlaceholder('请输入手机号码').fill('1380000')
  await form.getByText('请选择所在地区').click()
  // Both pickers have the same class; only the one in sight is meant.
  await page.locator('.van-popup:visible').getByText('确认').click()
  await form.getByText('请选择所在街道').click()
  await page.locator('.van-popup:visible').getByText('确认').click()
  await form.getByRole('button', { name: '提交' }).click()
  await expect(form.getByText('请输入正确联系电话')).toBeVisible()
  await expect(form.getByText('请填写详细地址')).toBeVisible()
  expect(sent(platform, '/mall/user/address/add')).toEqual([])

  await form.getByPlaceholder('请输入手机号码').fill('13800000001')
  await form.getByPlaceholder('请输入详细地址').fill('五一大道1号')
  platform.faults.set('/mall/user/address/add', { refuse: '地址已满', times: 1 })
  await form.getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('地址已满')).toBeVisible()
  // A refusal by the server must leave the form filled in, so that it can be sent again as it is.
  await expect(form.getByPlaceholder('请输入详细地址')).toHaveValue('五一大道1号')
  await form.getByRole('button', { name: '提交' }).click()
  await top(page).getByText('五一大道1号').click()

  await expect(top(page).getByText(goods.name)).toBeVisible()
  await expect(pay(page)).toBeEnabled()
  // What is stored is region and street put before the typed part: only 五一大道1号 was entered by
  // hand.
  expect(buyer.addresses[0].detailAddress).toBe('湖南省长沙市芙蓉区人民路街道五一大道1号')
})

test('an address is changed as often as wanted without growing, and never before it is here', async ({
  open,
  platform,
}) => {
  // Taken before the changes. As the region is put before the detail on saving, a form that did so
  // again each time would make it longer.
  const [{ addressId, detailAddress }] = buyerOf(platform).addresses
  platform.faults.set(`/mall/user/address/${addressId}`, { refuse: '请稍候再试', times: 1 })
  const page = await open('/packages/me/address/address', shopper)
  await top(page).getByText('八一路228号').click()
  await top(page).getByRole('button', { name: '重新加载' }).waitFor()
  // With the address not loaded there must be no way to submit, or empty fields could replace it.
  await expect(top(page).getByRole('button', { name: '提交' })).toHaveCount(0)
  await top(page).getByRole('button', { name: '重新加载' }).click()
  for (const name of ['林女士', '林小姐']) {
    await top(page).getByPlaceholder('请输入收货人姓名').fill(name)
    await top(page).getByRole('button', { name: '提交' }).click()
    // Opens the address again from the list. After the second round it stays open, and the
    // deletion below starts from there.
    await top(page).getByText(name).click()
  }
  expect(buyerOf(platform).addresses[0]).toMatchObject({ name: '林小姐', detailAddress })
  await top(page).getByRole('button', { name: '更多' }).click()
  await page.getByText('删除').click()
  await expect(page.getByText('确认删除该地址?')).toBeVisible()
  await page.getByRole('button', { name: '确认' }).click()
  await expect(top(page).getByText('麓山南路18号')).toBeVisible()
  await expect(top(page).getByText('八一路228号')).toHaveCount(0)
})

test('goods that cannot be had keep the order from being paid; those on their way do not', async ({
  open,
  platform,
}) => {
  const { world } = platform
  const buyer = buyerOf(platform)
  const ware = world.goods.forSale().find(({ warehouse, shop }) => warehouse && !world.shops.closed(shop))!
  // The records are changed in place before the page opens: the first address lies in the region
  // 430104, the second in another province.
  const [near, far] = buyer.addresses
  Object.assign(far, {
    region: '440106',
    regionCh: '广东省,广州市,天河区',
    detailAddress: '广东省广州市天河区体育东路1号',
  })
  Object.assign(near, { region: '430104' })
  const page = await open(orderOf(platform, ware), shopper)
  await expect(top(page).getByText('商品无货')).toBeVisible()
  await expect(pay(page)).toBeDisabled()
  await chooseAddress(page, '体育东路1号')
  await expect(pay(page)).toBeEnabled()
  // The notice alone does not decide. It stands under both addresses, but only under the first is
  // payment barred.
  await expect(top(page).getByText('商品无货')).toBeVisible()
  await pay(page).click()
  await expect(page.frameLocator('iframe').getByText('待支付')).toBeVisible()
})

test('an order gets its new receiver once, and a page hears only the address that it asked for', async ({
  open,
  platform,
}) => {
  const buyer = buyerOf(platform)
  // An order of this buyer with status 1, no parcels yet and no goods from a warehouse. The world
  // has to hold at least one.
  const order = platform.world.orders.all.find(
    ({ memberId, status, lines, parcels }) =>
      memberId === buyer.id && status === 1 && !parcels.length && !lines.some(({ goods }) => goods.warehouse),
  )!
  // Only orderId varies, so two pages of the same kind can lie above each other, one of them for
  // an order that is not found.
  const url = (orderId: number) =>
    `/packages/me/changeAddress/changeAddress?billOrderId=${order.bill.billOrderId}&orderSn=${order.sn}&orderId=${orderId}` as const
  const page = await open(url(order.id), shopper)
  await top(page).getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('请选择新收货地址')).toBeVisible()
  await top(page).getByText('请选择新的收货地址').click()
  await look(page)
  await top(page).getByText('麓山南路18号').click()

  // The second page is laid over the first, which keeps its chosen address beneath.
  await page.evaluate(other => (location.hash = other), url(1))
  await top(page).getByText('请选择新的收货地址').click()
  await look(page)
  await top(page).getByText('八一路228号').click()
  await top(page).getByRole('button', { name: '确定' }).click()
  await page.getByRole('button', { name: '确认' }).click()
  await expect(page.getByText('订单不存在')).toBeVisible()
  // The failed change leaves the choice on the page.
  await expect(top(page).getByText('八一路228号')).toBeVisible()

  await top(page).getByRole('button', { name: '返回' }).click()
  // Had the first page also heard the later choice, it would now show 八一路228号.
  await expect(top(page).getByText('麓山南路18号')).toBeVisible()
  // From here the answer to the change goes missing, and the page still has to report success. The
  // order itself is checked in the world.
  await loseAnswer(page, '/mall/order/update/receiverInfo')
  await top(page).getByRole('button', { name: '确定' }).click()
  await page.getByRole('button', { name: '确认' }).click()
  await expect(page.getByText('操作成功')).toBeVisible()
  expect(order.receiver.detailAddress).toContain('麓山南路18号')
})

test('a shop shows its papers, and is followed when the server says so', async ({ open, platform }) => {
  const { shops } = platform.world
  const shop = shops.records.find(({ companyId, verifyStatus }) => companyId && verifyStatus === 1)!
  platform.faults.set('/mall/user/shop/info', { refuse: '请稍候再试', times: 1 })
  const query = `adminId=${shops.adminId(shop)}&shopId=${shop.id}`
  const page = await open(`/packages/mall/shopDetailsInfo/shopDetailsInfo?${query}`, shopper)
  await top(page).getByRole('button', { name: '重新加载' }).click()
  await expect(top(page).getByText(shop.name)).toBeVisible()

  platform.faults.set('/mall/artisan/workman/follow', { refuse: '操作频繁', times: 1 })
  // Exact, because 关注 is also part of 已关注, the text that the button takes once the server has
  // agreed.
  await top(page).getByRole('button', { name: '关注', exact: true }).click()
  await expect(page.getByText('操作频繁')).toBeVisible()
  await top(page).getByRole('button', { name: '关注', exact: true }).click()
  await expect(top(page).getByRole('button', { name: '已关注' })).toBeVisible()

  await top(page).getByText('证照信息').click()
  await expect(top(page).getByText(/营业执照注册号：\w+/)).toBeVisible()
})

test('an order is never forgotten, whether its buyer has gone on or the answer is lost', async ({ open, platform }) => {
  const [first, second] = twoGoods(platform)
  const { carts } = platform.world
  const buyer = buyerOf(platform).id
  // The cart is emptied first, so that line stands for a single element; Playwright refuses a
  // visibility check that finds several.
  carts.remove(
    buyer,
    carts.of(buyer).map(({ id }) => id),
  )
  const order = orderOf(platform, first)
  const page = await open('/packages/mall/cart/cart', shopper)
  const line = top(page).locator('.cart-line')
  await expect(line).toBeVisible()
  await page.evaluate(url => (location.hash = url), order)
  // Three seconds give time to leave the order page while its answer is still under way.
  platform.faults.set('/mall/order/add', { delay: 3000, times: 1 })
  await pay(page).click()
  await page.goBack()
  await expect(line).toBeVisible()
  await expect(page.getByText('订单已提交，请在“我的”中支付')).toBeVisible()
  // The line goes once its order is made, although the buyer is already back in the cart. No pay
  // page may open over it.
  await expect(line).toBeHidden()
  await expect(page.locator('iframe')).toHaveCount(0)

  // The server receives the request and makes the order; only then is the connection cut, so the
  // browser sees a failure.
  await page.route('**/mall/order/add', async call => {
    await call.fetch()
    await call.abort()
  })
  await page.evaluate(url => (location.hash = url), orderOf(platform, second))
  await expect(top(page).getByText(second.name)).toBeVisible()
  const shown = await total(page).innerText()
  await pay(page).click()
  await expect(page.frameLocator('iframe').locator('#amount')).toHaveText(shown.replace('￥', ''))
  // One request for each of the two orders. A page that answered the loss by sending again would
  // have made it three.
  expect(sent(platform, '/mall/order/add')).toHaveLength(2)
})
