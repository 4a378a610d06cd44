/*
 * Takes four kinds of orders from their page to the payment in a frame, and sees that reloads,
 * lost answers and late requests leave one order and one bill. The page builders pick something
 * from the server's world that can be ordered and return its address. The table joins each builder
 * to its button and its call, and a loop runs two tests for each row. Further tests cover a
 * repeated request, a changed amount and a price by quote, all with a service. The steps come in a
 * fixed order: openFromMe, place, then inPayPage.
 */
import type { Page } from '@playwright/test'
import type { PageUrl } from '../src/core/pages'
import type { PlatformServer } from '../server/app'
import { expect, look, test, top } from './app'

const shopper = '13800000002'
/**
 * Returns a locator and wants the exact name, while inPayPage clicks at once and accepts a part of
 * the name.
 */
const button = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true })
const inPayPage = (page: Page, name: string) => page.frameLocator('iframe').getByRole('button', { name }).click()

function goodsPage({ world: { goods, shops, carts, people } }: PlatformServer): PageUrl {
  const ware = goods
    .forSale()
    .find(({ warehouse, shop, skus }) => !warehouse && !shops.closed(shop) && skus[0].stock > 9)!
  const line = { goodsId: ware.id, skuId: ware.skus[0].id, quantity: 1 }
  // Adds the line to the shopper's cart and passes its id, so building the address already changes
  // the world. Call it once for each order.
  return `/packages/mall/orderConfirm/orderConfirm?ids=${carts.add(people.byPhone(shopper)!.id, line).id}`
}
function servicePage({ world: { services } }: PlatformServer, isTending = false): PageUrl {
  const service = services
    .all()
    .find(
      service =>
        services.isOffered(service) &&
        !service.isTending &&
        !service.shelf &&
        !service.templateId &&
        !service.isBooking &&
        !service.workman.closedFor,
    )!
  // Object.assign writes the flag into the server's own service, so the address and the server
  // agree on whether it is priced by quote.
  const { serviceId, skus } = Object.assign(service, { isTending })
  return `/packages/service/confirmOrderDetail/confirmOrderDetail?bookingTime=&serviceId=${serviceId}&skuIds=${skus[0].skuId}&isTending=${isTending}`
}
function mealPage({ world: { services } }: PlatformServer): PageUrl {
  const dish = services
    .all()
    .find(service => service.shelf && services.isPublic(service) && !service.workman.closedFor)!
  const line = { serviceId: dish.serviceId, serviceName: dish.serviceName, selectSku: [dish.skus[0]], quantity: 1 }
  // The whole cart travels in the address as JSON. Encoding it keeps its quotes and other signs
  // from breaking the query.
  return `/packages/localService/localOrderConfirm/localOrderConfirm?cartList=${encodeURIComponent(JSON.stringify([line]))}`
}
const cardPage = (): PageUrl => '/packages/me/openSeller/openSeller'
const tills = [
  { what: 'goods', order: '支付', path: '/mall/order/add', pageOf: goodsPage },
  { what: 'a service', order: '确认', path: '/mall/service/generate/order', pageOf: servicePage },
  { what: 'a meal', order: '支付', path: '/mall/service/generate/order', pageOf: mealPage },
  // Its page stays once it is paid, or not.
  { what: 'a card', order: '立即购买', path: '/mall/user/apply/vip', pageOf: cardPage, stays: true },
]
/**
 * Starts from 我的 and changes only the hash, so the order page has a page beneath it that the tests
 * can go back to.
 */
async function openFromMe(open: (url: PageUrl, phone: string) => Promise<Page>, url: PageUrl) {
  const page = await open('/pages/me/me', shopper)
  await expect(top(page).getByText('个人中心')).toBeVisible()
  await page.evaluate(url => (location.hash = url), url)
  return page
}
async function place(page: Page, name: string) {
  // The button's name decides what else is needed: a card wants the box ticked, a service a second
  // confirmation. check leaves a ticked box ticked, so place also works when called again.
  if (name === '立即购买') await top(page).getByRole('checkbox').check()
  await top(page).getByRole('button', { name }).click()
  const question = page.locator('.van-dialog').getByRole('button', { name: '确认' })
  if (name === '确认') await question.click()
}

for (const { what, order, path, pageOf, stays } of tills) {
  test(`${what}: paid on a bad line, it is known as that and bought once, however the page comes back`, async ({
    open,
    platform,
  }) => {
    const { log, faults } = platform
    // Counts anew at each call, as the log grows during the test.
    const placed = () => log.filter(call => call.path === path).length
    const page = await openFromMe(open, pageOf(platform))
    await place(page, order)
    // Set only once the order is placed, and without a limit: the payment goes through, but no
    // question about its result is answered until clear.
    faults.set('/mall/order/orderStatus', { drop: true })
    await inPayPage(page, '立即支付')
    await expect(
      page.getByText(/^支付结果还没有收到，请稍候，(订单在“我的”的..订单中|开通后可在“开通记录”中查看)$/),
    ).toBeVisible()
    await page.reload()
    await expect(top(page).getByText('支付结果确认中')).toBeVisible()
    // While the result is unknown there must be no button to pay, or the order could be paid
    // twice.
    await expect(button(page, '支付')).toHaveCount(0)
    // Nothing is clicked after this, so the page has to ask again by itself.
    faults.clear()
    await expect(top(page).getByText('支付成功')).toBeVisible()
    // Whoever has bought a card is what it makes him.
    if (stays) await expect.poll(() => page.evaluate(() => localStorage.userInfo)).toContain('"seller"')

    await page.goBack()
    await expect(top(page).getByText('个人中心')).toBeVisible()
    // Going forward must show the paid order and not a fresh form that could be sent again.
    await page.goForward()
    await expect(top(page).getByText('支付成功')).toBeVisible()
    expect(placed()).toBe(1)
  })

  test(`${what}: reloaded before the answer is here, it is found and its bill paid`, async ({ open, platform }) => {
    const { log, faults, world } = platform
    const page = await openFromMe(open, pageOf(platform))
    // The call is logged when it comes in and handled 5 seconds later. The reload below falls
    // between the two, so the page never sees the answer.
    faults.set(path, { delay: 5000, times: 1 })
    const bills = world.bills.all().length
    await place(page, order)
    await expect.poll(() => log.filter(call => call.path === path).length).toBe(1)
    await page.reload()
    await expect(top(page).getByRole('button', { name: order })).toBeVisible()
    // Waits until the late order has made its bill, so that the second attempt has something to
    // find.
    await expect.poll(() => world.bills.all().length).toBe(bills + 1)
    // Opens the payment of the bill that was found. The check at the end still counts one call, so
    // no second order was sent.
    await place(page, order)
    await inPayPage(page, '离开')
    await expect(page.getByText(/^待支付，/)).toBeVisible()
    expect(world.bills.all()).toHaveLength(bills + 1)

    // The open bill stands on the page also later.
    if (!stays) {
      // After an unfinished payment these pages give way to 我的, and the way forward leads to the
      // order again.
      await expect(top(page).getByText('个人中心')).toBeVisible()
      await page.goForward()
    }
    await look(page)
    await button(page, '支付').click()
    await inPayPage(page, '立即支付')
    await expect(page.getByText(/^支付成功，/)).toBeVisible()
    expect(log.filter(call => call.path === path)).toHaveLength(1)
  })
}

const servicePath = '/mall/service/generate/order'
/** Orders a service; the request arrives only after its page was loaded again. */
async function reloadMeanwhile(page: Page, { log, faults }: PlatformServer) {
  faults.set(servicePath, { delay: 6000, times: 1 })
  await place(page, '确认')
  // The request must have reached the server before the reload, or the reload could cancel it and
  // no order would be on its way.
  await expect.poll(() => log.some(({ path }) => path === servicePath)).toBe(true)
  await page.reload()
}

test('an order that is sent again while its first request is still on its way is placed once', async ({
  open,
  platform,
}) => {
  const { log, world } = platform
  const page = await openFromMe(open, servicePage(platform))
  const bills = world.bills.all().length
  await reloadMeanwhile(page, platform)
  // Doesn't wait for a bill, so the first request is still held when the second goes out.
  await place(page, '确认')
  await inPayPage(page, '立即支付')
  await expect(page.getByText(/^支付成功，/)).toBeVisible()
  const [late, early] = log.filter(call => call.path === servicePath).map(({ body }) => body)
  // Both requests carry the same body, whatever in it identifies the order included, so the server
  // can take them for one.
  expect(late).toEqual(early)
  expect(world.bills.all()).toHaveLength(bills + 1)
})

test('an order that arrived after all is shown before it is paid, where the page now reads another amount', async ({
  open,
  platform,
}) => {
  const { bills } = platform.world
  const page = await openFromMe(open, servicePage(platform))
  const before = bills.all().length
  // The order goes out with a raised quantity, and the reloaded page shows another amount than the
  // one that was placed.
  await button(page, '增加').click()
  await reloadMeanwhile(page, platform)
  await expect(button(page, '确认')).toBeVisible()
  // Unlike in the test before, the late order has arrived here before the user confirms again.
  await expect.poll(() => bills.all().length).toBe(before + 1)
  await place(page, '确认')
  await expect(top(page).getByText('待支付')).toBeVisible()
  // The newest bill comes first in the list. Its amount is in hundredths, so 2500 would read ￥25.
  await expect(top(page).locator('.placed .price-text')).toHaveText(`￥${bills.all()[0].amount / 100}`)
  // No payment may open by itself, since the user has confirmed a different amount from the one on
  // the bill.
  await expect(page.locator('iframe')).toHaveCount(0)
})

test('who orders what is priced by quote reads that the workman names his price first', async ({ open, platform }) => {
  // The second argument turns the service into one that is priced by quote, so confirming it leads
  // to no payment.
  const page = await openFromMe(open, servicePage(platform, true))
  await expect(top(page).getByText('师傅先报价，您再付款')).toBeVisible()
  await place(page, '确认')
  await expect(page.getByText('已提交，师傅会先报价，订单在“我的”的服务订单中')).toBeVisible()
  await expect(top(page).getByText('个人中心')).toBeVisible()
  await page.goForward()
  await expect(top(page).getByText('已提交')).toBeVisible()
  // Coming back forward shows what was submitted, without a button that would submit it again.
  await expect(button(page, '确认')).toHaveCount(0)
})
