/*
 * Drives the cart page in a browser against a simulated platform and checks both what the page
 * shows and what the server holds. Most tests start with fill, which reprices goods in the
 * platform's world and puts three known lines into one buyer's cart. Changes to the world come
 * before the page is opened where it should start from them, and afterwards where they should
 * catch it unawares. Faults refuse or delay a request once, and the platform's log tells which
 * requests were sent.
 */
import type { Page } from '@playwright/test'
import type { PlatformServer } from '../server/app'
import type { Goods } from '../server/world/goods'
import { expect, test, top } from './app'
import { onAndroid } from './phone'

const [member, vip, seller] = ['13800000001', '13800000002', '13800000003']
const cart = '/packages/mall/cart/cart'

/** A cart with lamps and bulbs of one shop, at 20 and 3.6 yuan, and a cake of another one, at 50. */
function fill({ world }: PlatformServer, phone: string) {
  const { carts, goods, people, shops } = world
  const buyer = people.byPhone(phone)!
  // A function rather than a list, so that each call reads the cart as it is by then, also after
  // the page has deleted lines.
  const own = () => carts.of(buyer.id)
  const forSale = goods.forSale().filter(one => !shops.closed(one.shop))
  // The lamp needs a second SKU for the tests that switch to it or add it, and a neighbour in the
  // same shop that can become the bulb.
  const lamp = forSale.find(
    one => one.skus.length > 1 && forSale.some(other => other !== one && other.shop === one.shop),
  )!
  const bulb = forSale.find(one => one !== lamp && one.shop === lamp.shop)!
  const cake = forSale.find(one => one.shop !== lamp.shop)!
  // Whatever the buyer had in the cart goes first, since the tests rely on exact counts and sums.
  carts.remove(
    buyer.id,
    own().map(({ id }) => id),
  )
  const put = (one: Goods, name: string, price: number, quantity: number) => {
    one.name = name
    // Prices are in hundredths of a yuan and grow with the position of the SKU: the lamp's first
    // costs 2000 (￥20), its second 4000 (￥40). The stock of 30 is the ceiling that a typed
    // quantity of 40 later runs into.
    one.skus.forEach((sku, index) => Object.assign(sku, { price: price * (index + 1), stock: 30 }))
    return carts.add(buyer.id, { goodsId: one.id, skuId: one.skus[0].id, quantity })
  }
  // The tests address these by index: 0 is the lamp, 1 the bulb, 2 the cake. Together they come to
  // 60 + 3.6 + 50 = 113.6 yuan.
  const lines = [put(lamp, '台灯', 2000, 3), put(bulb, '灯泡', 360, 1), put(cake, '蛋糕', 5000, 1)]
  return { lines, own, lampShop: lamp.shop, cakeShop: cake.shop, lamp, bulb, cake }
}

const check = (page: Page, name: string) => top(page).getByRole('checkbox', { name, exact: true })
/**
 * Matches any line that contains the text, so the name must not occur in another line of the cart.
 */
const line = (page: Page, name: string) => top(page).locator('.cart-line', { hasText: name })
const button = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true })
const bar = (page: Page) => top(page).locator('.cart-bar')
const quantity = (page: Page, name: string) => line(page, name).getByRole('spinbutton')
const more = (page: Page, name: string) => line(page, name).locator('.van-stepper__plus')
const sent = ({ log }: PlatformServer, path: string) => log.filter(call => call.path === path)
/**
 * Searches the whole page, unlike the locators above, which stay within top(page).
 */
const agree = (page: Page) => page.getByRole('button', { name: '确认' }).click()

// Three lamps and a bulb make 60 + 3.6 = 63.6 yuan. The VIP pays 5% less, 57 + 3.42 = 60.42, and
// has the list price shown behind it.
for (const { who, phone, sums } of [
  { who: 'a member', phone: member, sums: '合计:￥63.6' },
  { who: 'a VIP', phone: vip, sums: '合计:￥60.42￥63.6' },
])
  test(`${who} orders what is chosen, at the own price`, async ({ open, platform }) => {
    const { lines, lampShop } = fill(platform, phone)
    const page = await open(cart, phone)
    await button(page, '结算').click()
    await expect(page.getByText('至少选择一个商品')).toBeVisible()
    await check(page, '台灯').click()
    // One of the shop's two lines is ticked, which is not enough to tick the shop. Clicking the
    // shop then adds the bulb.
    await expect(check(page, lampShop.name)).not.toBeChecked()
    await check(page, lampShop.name).click()
    await expect(check(page, '灯泡')).toBeChecked()
    // The count is of lines, not of pieces: three lamps and one bulb read as 2.
    await expect(bar(page)).toContainText(`已选2件 ${sums}`)
    await expect(top(page).getByText('开通会员')).toHaveCount(phone === vip ? 0 : 1)
    await button(page, '结算').click()
    // The ids arrive in the reverse of the order in which fill added them, joined by an encoded
    // comma.
    await expect(page).toHaveURL(new RegExp(`orderConfirm\\?ids=${lines[1].id}%2C${lines[0].id}$`))
  })

test('quick taps are saved at once, a refused quantity goes back, and an order waits for both', async ({
  open,
  platform,
}) => {
  const { lines } = fill(platform, member)
  const page = await open(cart, member)
  await check(page, '蛋糕').click()
  for (let tap = 0; tap < 10; tap++) await more(page, '蛋糕').click()
  await expect(bar(page)).toContainText('￥550')
  // The bar changes before the server does, so the stored quantity has to be polled: 1 + 10 taps =
  // 11. One request for all ten shows that the taps were gathered.
  await expect.poll(() => lines[2].quantity).toBe(11)
  expect(sent(platform, '/mall/cart/update')).toHaveLength(1)

  platform.faults.set('/mall/cart/update', { refuse: '库存不足', times: 1 })
  await more(page, '蛋糕').click()
  // Ordering straight after the tap meets a save that is still to be refused. The page has to stay
  // on the cart, fall back from 12 to the last saved 11, and show the sum for that.
  await button(page, '结算').click()
  await expect(page.getByText('库存不足')).toBeVisible()
  await expect(quantity(page, '蛋糕')).toHaveValue('11')
  await expect(bar(page)).toContainText('￥550')
  await quantity(page, '蛋糕').fill('40')
  await button(page, '结算').click()
  await expect(page).toHaveURL(/orderConfirm/)
  // Of the 40 typed in, the stock leaves 30, and that is saved by the time the order page opens.
  expect(lines[2].quantity).toBe(30)
})

test('whoever has put in more than is left reads how many there are', async ({ open, platform }) => {
  const { lines } = fill(platform, member)
  // Set after fill, which would put the stock back to 30. The line still asks for 3.
  lines[0].sku.stock = 2
  const page = await open(cart, member)
  await expect(page.getByText('台灯仅剩2件')).toBeVisible()
  await expect(quantity(page, '台灯')).toHaveValue('2')
})

test('what cannot be bought can be cleared out, and the title counts the rest', async ({ open, platform }) => {
  const { lines, own, lampShop, cakeShop, bulb } = fill(platform, member)
  cakeShop.closedReason = '店铺盘点中'
  bulb.onSale = false
  const page = await open(cart, member)
  await expect(line(page, '灯泡')).toContainText('商品下架')
  await expect(line(page, '蛋糕').locator('.mask')).toBeVisible()
  for (const name of ['蛋糕', cakeShop.name]) {
    await check(page, name).click()
    await expect(page.getByText('店铺盘点中')).toBeVisible()
    // The message has to go before the next round, or the second click would be satisfied by the
    // message of the first.
    await expect(page.getByText('店铺盘点中')).toBeHidden()
  }
  await bar(page).getByText('全选').click()
  // Only the lamp can be bought, so choosing everything gives one line of 3 × 20 = 60 yuan.
  await expect(bar(page)).toContainText('已选1件 合计:￥60')
  for (const name of ['灯泡', lampShop.name]) await expect(check(page, name)).toHaveClass(/disabled/)

  // What is sold out may come again: it stays.
  lines[0].sku.stock = 0
  await button(page, '管理').click()
  // The lamp is still ticked from choosing everything, so this click takes it off. Otherwise it
  // would be deleted with the cake, and the title would count 1 instead of 2.
  await check(page, '台灯').click()
  await check(page, '蛋糕').click()
  platform.faults.set('/mall/cart/del', { refuse: '稍后再试', times: 1 })
  await button(page, '删除').click()
  await agree(page)
  await expect(page.getByText('稍后再试')).toBeVisible()
  // Nothing is ticked anew: the choice has to outlast the refusal.
  await button(page, '删除').click()
  await agree(page)
  await expect(line(page, '蛋糕')).toHaveCount(0)
  await expect(top(page).getByRole('heading', { name: '购物车(2)' })).toBeVisible()
  // Nothing more is asked about what is gone: the server would refuse it, and the user would read so.
  const asked = platform.log.slice(platform.log.findLastIndex(({ path }) => path === '/mall/cart/del'))
  // The ids are split and compared whole, because a search in the joined text would find 1 in 12.
  expect(asked.filter(({ query }) => query.cartIds?.split(',').includes(`${lines.at(-1)!.id}`))).toEqual([])

  await button(page, '管理').click()
  await button(page, '清空失效').click()
  await agree(page)
  await expect(top(page).getByRole('heading', { name: '购物车(1)' })).toBeVisible()
  // The bulb is off sale and is cleared out; the lamp has no stock but counts as valid.
  expect(own().map(({ goods }) => goods.name)).toEqual(['台灯'])
  await button(page, '管理').click()
  await button(page, '清空失效').click()
  await expect(page.getByText('没有失效商品')).toBeVisible()
})

test('what is sold out is not ordered, neither from the cart nor at the till, and counts until it is deleted', async ({
  open,
  platform,
}) => {
  const { lines, lamp, cake } = fill(platform, member)
  lamp.skus[0].stock = 0
  const page = await open(cart, member)
  await expect(line(page, '台灯')).toContainText('商品无货')
  await expect(check(page, '台灯')).toHaveClass(/disabled/)
  await bar(page).getByText('全选').click()
  await expect(bar(page)).toContainText('已选2件 合计:￥53.6')
  // The cake runs out after it was chosen, so the cart still offers it and it is the order page
  // that has to stop the payment.
  cake.skus[0].stock = 0
  await button(page, '结算').click()
  await expect(top(page).getByText('商品无货')).toBeVisible()
  await expect(button(page, '支付')).toBeDisabled()

  // A fourth line, with the lamp's other SKU, is added behind the page's back. The title reading 4
  // proves that going back loads the cart again.
  platform.world.carts.put(lines[0].memberId, lamp, lamp.skus[1], 1)
  await page.goBack()
  await expect(top(page).getByRole('heading', { name: '购物车(4)' })).toBeVisible()
  // What was chosen still is, as far as it can be bought.
  await expect(check(page, '蛋糕')).not.toBeChecked()
  // The bulb has kept its tick, and this click removes it. Left ticked, it would be deleted too,
  // and 2 lines would remain instead of 3.
  await check(page, '灯泡').click()
  await button(page, '管理').click()
  await check(page, '蛋糕').click()
  await button(page, '删除').click()
  await agree(page)
  await expect(top(page).getByRole('heading', { name: '购物车(3)' })).toBeVisible()
})

test('a line takes another SKU, and a late price belongs to the one it was asked for', async ({ open, platform }) => {
  const { lines, lamp } = fill(platform, vip)
  const page = await open(cart, vip)
  await expect(line(page, '台灯')).toContainText('￥19')
  const choice = page.locator('.sku-selector')
  platform.faults.set('/mall/product/user/price', { delay: 700, times: 1 })
  // The wait is set up before the click that causes the request, and awaited only after the other
  // SKU has been chosen.
  const late = page.waitForResponse(reply => reply.url().includes(`skuId=${lamp.skus[0].id}`))
  await line(page, '台灯').locator('.sku').click()
  await choice.getByRole('button', { name: '￥40' }).click()
  await expect(choice.locator('.price')).toHaveText('￥38')
  await late
  // The delayed answer is for the first SKU, at ￥19. It must not replace the ￥38 of the second,
  // which is 40 less 5%.
  await expect(choice.locator('.price')).toHaveText('￥38')

  platform.faults.set('/mall/cart/update', { refuse: '库存不足', times: 1 })
  await choice.getByRole('button', { name: '修改' }).click()
  await expect(page.getByText('库存不足')).toBeVisible()
  // The refusal leaves the selector open with its choice, so the same button can simply be pressed
  // again.
  await choice.getByRole('button', { name: '修改' }).click()
  await expect(choice).toBeHidden()
  await expect(line(page, '台灯')).toContainText('￥38')
  // The same line changes its SKU and keeps its quantity; no second line is expected in its place.
  expect(lines[0]).toMatchObject({ sku: lamp.skus[1], quantity: 3 })
})

test('a promoter sees what the chosen lines earn, and shares them', async ({ open, page, platform }) => {
  const { lines, lamp } = fill(platform, seller)
  lamp.commissionRate = 10
  const phone = await onAndroid(page, { 'Phone.shareToWeixin': () => {} })
  await open(cart, seller)
  await check(page, '台灯').click()
  await button(page, '分享').click()
  // Ten percent of the lamp line: 3 × 20 = 60 yuan earn 6.
  await expect(page.getByText('预估可赚佣金')).toContainText('￥6.00')
  await page.getByRole('button', { name: '一键分享' }).click()
  await expect.poll(() => phone.asked('Phone.shareToWeixin')).toHaveLength(1)
  const [card] = phone.asked('Phone.shareToWeixin')
  expect(card.miniProgram.path).toMatch(new RegExp(`^pages/shopcart/shopcart\\?cartItemIds=${lines[0].id}&nickName=`))
})

test('an empty cart recommends goods, and a visitor who turns down the login is left in peace', async ({
  open,
  platform,
}) => {
  const { world } = platform
  const { id } = world.people.byPhone(member)!
  world.carts.remove(
    id,
    world.carts.of(id).map(one => one.id),
  )
  const page = await open(cart, member)
  await expect(top(page).getByText('购物车是空的')).toBeVisible()
  await expect(top(page).locator('.cart-recommended').getByRole('button').first()).toBeVisible()

  // Clearing the storage drops the login, so the reload meets the login page. Going back from
  // there must end at the hint and not at another login.
  await page.evaluate(() => localStorage.clear())
  await page.reload()
  await expect(top(page).getByText('欢迎登录')).toBeVisible()
  await page.goBack()
  await expect(top(page).getByText('登录后就能看到购物车里的商品')).toBeVisible()
})

test('the cart of services has list prices and asks nothing besides', async ({ open, platform }) => {
  const { cakeShop } = fill(platform, vip)
  cakeShop.closedReason = '店铺盘点中'
  const page = await open('/packages/localService/serviceCart/serviceCart', vip)
  await bar(page).getByText('全选').click()
  // The VIP gets no reduction here and the closed shop does not keep the cake out: 60 + 3.6 + 50 =
  // 113.6. The button's label directly after the sum rules out a second price.
  await expect(bar(page)).toHaveText(/已选3件 合计:￥113.6结算/)
  await more(page, '蛋糕').click()
  await expect(bar(page)).toContainText('￥163.6')
  // Waits for the save, so that its path is in the log before the paths are collected.
  await expect.poll(() => sent(platform, '/mall/cart/update')).toHaveLength(1)
  // The user's counters come with every start.
  const asked = new Set(platform.log.map(({ path }) => path).filter(path => path !== '/mall/user/statistic'))
  expect(asked).toEqual(new Set(['/mall/cart', '/mall/cart/update']))
  await button(page, '结算').click()
  await expect(page).toHaveURL(/orderConfirm/)
})
