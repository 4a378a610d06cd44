/*
 * Takes the orders of one buyer through paying, shipping, receiving, reviewing, returning and
 * buying again, from his side and from the shop's. Tests pick an order by its shape with bought,
 * open it through detail, and act through the small helpers below. The order objects are the
 * server's own, so their status or after-sale record, read after a step, shows what the server
 * did, while sent shows what it was asked to do. Because steps change these objects, the same
 * search can find another order later in a test.
 */
import type { Page } from '@playwright/test'
import type { PlatformServer } from '../server/app'
import type { Order } from '../server/world/orderSteps'
import { expect, loseAnswer, look, test, top } from './app'

const [buyer, owner] = ['13800000001', '13800000006']
/**
 * Names must match in full: "提交" would otherwise also find the button "点击提交寄件信息".
 */
const button = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true })
const dialog = (page: Page, answer: string) => page.locator('.van-dialog').getByRole('button', { name: answer }).click()
const said = (page: Page, text: string) => expect(page.getByText(text)).toBeVisible()
const sent = ({ log }: PlatformServer, path: string) => log.filter(call => call.path === path)
/**
 * Gives the first match among this buyer's orders. Nothing is copied, so changes made by the
 * server show in the result, and the "!" means that a search without a match fails only when the
 * result is used.
 */
const bought = ({ world }: PlatformServer, wanted: (order: Order) => unknown) =>
  world.orders.all.find(order => order.memberId === world.people.byPhone(buyer)!.id && wanted(order))!
/**
 * The role decides whose view opens: the buyer's by default, the shop's with "business".
 */
const detail = ({ id, bill }: Order, role = 'member') =>
  `/packages/me/orderDetail/orderDetail?billOrderId=${bill.billOrderId}&orderId=${id}&role=${role}` as const

test('an order is urged, sent in two parcels, received, and reviewed twice', async ({ open, openBeside, platform }) => {
  // Three lines and a single parcel leave something to be sent, which becomes the second parcel
  // below.
  const order = bought(platform, ({ lines, parcels }) => lines.length === 3 && parcels.length === 1)
  const page = await open(detail(order), buyer)
  await expect(button(page, '催发货')).toBeVisible()
  await expect(button(page, '修改地址')).toHaveCount(0)
  // Urging goes out as a chat message, so a refusal of that call must not be followed by the words
  // that the shop was told.
  platform.faults.set('/mall/user/sendMessage', { refuse: '消息没有发出', times: 1 })
  await button(page, '催发货').click()
  await said(page, '消息没有发出')
  await expect(page.getByText('已通知商家')).toHaveCount(0)
  await button(page, '催发货').click()
  await said(page, '已通知商家尽快发货，请耐心等待！')
  await page.getByRole('button', { name: '我知道了' }).click()

  const shop = await openBeside(detail(order, 'business'), owner)
  await button(shop, '发货/补货').click()
  await top(shop).locator('.choice-field button').click()
  await shop.locator('.van-picker').getByRole('button', { name: '确认' }).click()
  await button(shop, '确定').click()
  await expect(top(shop).getByRole('heading', { name: '待收货' })).toBeVisible()

  // What was sent back and paid for keeps no review of the others back.
  const { orders, afterSales, people } = platform.world
  const returned = orders.fileAfterSale(order, order.lines[2], '质量问题', '')
  // One return needs two agreements: the first accepts the goods back, the second pays the refund.
  for (const _ of [1, 2]) afterSales.agree(returned, people.byPhone(owner)!.addresses[0])
  // The return was handled directly in the server's world, so the open page learns of it by
  // loading again.
  await page.reload()
  await top(page).getByRole('tab', { name: '包裹2' }).click()
  await expect(top(page).getByText('商家配送').first()).toBeVisible()
  await button(page, '确认收货').click()
  await dialog(page, '确认')
  // What has no review yet comes first.
  for (const [way, title, text] of [
    ['您有商品待评价', '商品评价', '很好'],
    ['您有商品待评价', '商品评价', '这个也好'],
    ['您有商品待评价', '商品评价', '退了'],
    ['您已评价', '追加评价', '还是很好'],
  ]) {
    await top(page).getByText(way).click()
    await expect(top(page).getByRole('heading', { name: title })).toBeVisible()
    await top(page).getByRole('textbox').fill(text)
    // This first tap has no rating and must stop at the form. The four calls counted below leave
    // no room for one that slipped through.
    await button(page, '发布').click()
    await said(page, '请选择评分')
    // nth counts from 0, so this is the fourth choice, and it arrives at the server as score 4.
    await top(page).locator('.review-form').getByRole('radio').nth(3).click()
    await button(page, '发布').click()
  }
  await top(page).getByText('您已评价').click()
  // The first line has its review and the later addition, which makes two.
  await expect(top(page).locator('.comment-cpn')).toHaveCount(2)
  await expect(button(page, '发布')).toHaveCount(0)
  // toMatchObject also compares the length of the list: four calls, one for each round. The last
  // one names the first line again, because by then every line has a review.
  expect(sent(platform, '/mall/order/comment').map(({ body }) => body)).toMatchObject([
    { orderItemId: order.lines[0].id, content: '很好', score: 4 },
    { orderItemId: order.lines[1].id, content: '这个也好' },
    { orderItemId: order.lines[2].id, content: '退了' },
    { orderItemId: order.lines[0].id, content: '还是很好' },
  ])

  await shop.reload()
  // Three lines were reviewed, so three answers are enough, although the first line has two
  // reviews.
  for (const reply of ['谢谢', '欢迎再来', '抱歉']) {
    await top(shop).getByText('您有新的评价').click()
    await top(shop).getByRole('textbox').fill(reply)
    await button(shop, '发布').click()
  }
  await expect(top(shop).getByText('您已回复评价')).toBeVisible()
})

test('goods go back to the address of the shop before they are refunded; a refusal can be appealed', async ({
  open,
  openBeside,
  platform,
}) => {
  test.slow()
  const order = bought(platform, ({ lines, status }) => lines.length === 6 && status === 2)
  const page = await open(detail(order), buyer)
  // Takes the first line that can still be applied for. On the second call that is the next line,
  // since the first one then shows its refund instead of this button.
  const apply = async () => {
    await button(page, '申请售后').first().click()
    await button(page, '提交').click()
    await expect(top(page).getByText('请选择原因')).toBeVisible()
    await top(page).locator('[data-field=reason] button').click()
    await page.locator('.van-picker').getByRole('button', { name: '确认' }).click()
    // The double tap must file one application. After both uses of this helper the log has to show
    // 2 calls, not 4.
    await button(page, '提交').dblclick()
  }
  await apply()
  await top(page).getByRole('button', { name: '审核中' }).click()
  await expect(top(page).getByText('退款流程')).toBeVisible()
  // The application exists once the page shows it as being examined, so it must not be read any
  // earlier.
  const { id } = order.lines[0].application!
  const path = `/packages/me/afterSalesDetail/afterSalesDetail?applyId=${id}` as const
  const shop = await openBeside(`${path}&role=business`, owner)
  await top(shop).getByText('收件地址').click()
  await look(shop)
  await top(shop).locator('.address').last().click()
  // This phone has to load before the first one agrees. Only then does it still offer the step
  // that is already done.
  const otherPhone = await openBeside(`${path}&role=business`, owner)
  await expect(button(otherPhone, '同意退货')).toBeVisible()
  // The second one is out of date: it shows how things stand, and pays nothing.
  for (const phone of [shop, otherPhone]) {
    await button(phone, '同意退货').click()
    await dialog(phone, '确认')
    await expect(button(phone, '同意退款')).toBeVisible()
  }

  await page.reload()
  await expect(top(page).getByText('寄件地址')).toBeVisible()
  await button(page, '点击提交寄件信息').click()
  // Sent empty at first, to see that the form asks for the number before anything goes out.
  await button(page, '提交').click()
  await expect(top(page).getByText('请填写物流单号').last()).toBeVisible()
  await top(page).getByPlaceholder('请填写物流公司').fill('中通快递')
  await top(page).getByPlaceholder('请填写物流单号').fill('ZT1')
  await button(page, '提交').click()
  await expect(top(page).getByText('物流单号：ZT1')).toBeVisible()
  await button(shop, '同意退款').click()
  await dialog(shop, '确认')
  await expect(top(shop).getByRole('heading', { name: '退款成功' })).toBeVisible()

  await button(page, '返回').click()
  await page.reload()
  await expect(top(page).getByRole('button', { name: '退款成功' })).toBeVisible()
  await apply()
  await expect(top(page).getByRole('button', { name: '审核中' })).toBeVisible()
  expect(sent(platform, '/mall/order/return/apply')).toHaveLength(2)

  // Changing the hash moves the app to the second application without loading the page anew. The
  // id is the first number in the path, so replace changes just that.
  await shop.evaluate(
    url => (location.hash = url),
    `${path.replace(String(id), String(order.lines[1].application!.id))}&role=business`,
  )
  await button(shop, '拒绝').click()
  await shop.getByPlaceholder('请输入拒绝退款原因').fill('已经打开过')
  // After a refusal the popup has to stay open with the reason in it, so that the next tap can
  // send the same words.
  platform.faults.set('/mall/order/refund/reject', { refuse: '稍后再试', times: 1 })
  await look(shop)
  await shop.getByRole('button', { name: '确定' }).click()
  await said(shop, '稍后再试')
  await expect(shop.getByPlaceholder('请输入拒绝退款原因')).toHaveValue('已经打开过')
  await shop.getByRole('button', { name: '确定' }).click()
  await expect(top(shop).getByRole('heading', { name: '已拒绝' })).toBeVisible()
  // An appeal is for the buyer: the shop must not see the button, while he finds it on the same
  // application below.
  await expect(button(shop, '申诉')).toHaveCount(0)
  await page.reload()
  await top(page).getByRole('button', { name: '已拒绝' }).click()
  await expect(top(page).getByText('已经打开过').first()).toBeVisible()
  await expect(button(page, '申诉')).toBeVisible()
})

test('who leaves an order while it is being cancelled still finds it cancelled in his list', async ({
  open,
  platform,
}) => {
  const order = bought(platform, ({ status }) => status === 0)
  const page = await open('/packages/me/orderList/orderList?current=1', buyer)
  const cards = top(page).getByRole('tabpanel', { name: '待付款' }).locator('.buyers-order')
  await cards.first().locator('header').click()
  // The delay of 1.5 seconds keeps the cancelling under way while the buyer goes back.
  platform.faults.set('/mall/order/cancelUserOrder', { delay: 1500 })
  await button(page, '更多').click()
  await page.getByText('取消订单').click()
  await dialog(page, '确认')
  await page.goBack()
  // The order is still listed on return, which shows that he left before the answer. It then has
  // to vanish without a reload.
  await expect(cards.first()).toContainText(order.lines[0].goods.name)
  await expect(cards.first()).not.toContainText(order.lines[0].goods.name)
  expect(order.status).toBe(4)
})

test('the list follows each step, and a refused one changes nothing', async ({ open, platform }) => {
  const unpaid = bought(platform, ({ status }) => status === 0)
  const page = await open('/packages/me/orderList/orderList?current=1', buyer)
  const pane = top(page).getByRole('tabpanel', { name: '待付款' })
  const cards = pane.locator('.buyers-order')
  const first = cards.first()
  await expect(first).toContainText(unpaid.lines[0].goods.name)
  platform.faults.set('/mall/order/cancelUserOrder', { refuse: '订单正在支付', times: 1 })
  const cancel = async () => {
    await first.getByRole('button', { name: '取消' }).click()
    await dialog(page, '确认')
  }
  await cancel()
  await said(page, '订单正在支付')
  await expect(first).toContainText(unpaid.lines[0].goods.name)
  // The whole bill goes, with the order of another shop.
  const others = platform.world.orders.all.filter(({ bill }) => bill === unpaid.bill)
  expect(others.length).toBe(2)
  await cancel()
  await expect.poll(() => others.map(({ status }) => status)).toEqual([4, 4])
  await expect(first).not.toContainText(unpaid.lines[0].goods.name)

  // The same search gives a different order now, because the first one is no longer at status 0.
  const next = bought(platform, ({ status }) => status === 0)
  await expect(first).toContainText(next.lines[0].goods.name)
  await first.getByRole('button', { name: '支付' }).click()
  await page.frameLocator('iframe').getByRole('button', { name: '立即支付' }).click()
  await said(page, '支付成功')
  await expect.poll(() => next.status).toBe(1)
  await top(page).getByRole('tab', { name: '进行中' }).click()
  await expect(top(page).getByRole('tabpanel', { name: '进行中' }).locator('.buyers-order').first()).toContainText(
    '待发货',
  )

  // An order is there as soon as it is tapped, however long the server takes.
  platform.faults.set('/mall/order/detail', { delay: 60_000 })
  await top(page).getByRole('tabpanel', { name: '进行中' }).getByText(next.shopName).first().click()
  await expect(top(page).getByText('支付金额')).toBeVisible()
})

// Sold out goods decide what is offered. With none there is no question; with 2 of 6 the other 4
// go to the cart; with all 6 there is just a confirmation that leads to the shop.
for (const [gone, choice] of [
  [0, ''],
  [1, '加入购物车'],
  [2, '加入购物车'],
  [6, '确定'],
] as const)
  test(`an order of which ${gone} goods are sold out is bought again as far as it can be`, async ({
    open,
    platform,
  }) => {
    const order = bought(platform, ({ lines, status }) => lines.length === 6 && status === 3)
    // Done before the page opens. For 0 the slice is empty and everything stays on sale.
    order.lines.slice(0, gone).forEach(({ goods }) => (goods.onSale = false))
    const page = await open(detail(order), buyer)
    await button(page, '加入购物车').click()
    if (choice) {
      const popup = page.locator('.toast-popup')
      await expect(popup.locator('.gone .h-image')).toHaveCount(gone === 6 ? 0 : gone)
      await popup.getByRole('button', { name: choice }).click()
    }
    await expect(page).toHaveURL(gone < 6 ? /mall\/cart\/cart/ : /mall\/shop\/shop/)
    const [batch] = sent(platform, '/mall/cart/add/batch')
    // With all goods gone no call is made, so batch is undefined and counts as 0, which equals 6 -
    // 6.
    expect(batch?.body.length ?? 0).toBe(6 - gone)
  })

test('what was done though its answer got lost is told so, and not done twice', async ({ open, platform }) => {
  const shipped = bought(platform, ({ status }) => status === 2)
  const page = await open(detail(shipped), buyer)
  // The loss must be arranged before the tap that sends the call. The server carries the step out,
  // and the page has to find that out by itself.
  await loseAnswer(page, '/mall/order/confirmReceiveOrder')
  await button(page, '确认收货').click()
  await dialog(page, '确认')
  await said(page, '操作成功')
  expect(shipped.status).toBe(3)

  const { carts, people } = platform.world
  // Adds up pieces and not entries, so goods already in the cart count too when their quantity
  // grows: 2 and 3 make 5.
  const pieces = () => carts.of(people.byPhone(buyer)!.id).reduce((sum, { quantity }) => sum + quantity, 0)
  const before = pieces()
  await loseAnswer(page, '/mall/cart/add/batch')
  await button(page, '加入购物车').click()
  await expect(page).toHaveURL(/mall\/cart\/cart/)
  expect(pieces()).toBeGreaterThan(before)

  await page.goBack()
  // The earlier message must be gone first, or the check after deleting would be met by the old
  // one.
  await expect(page.getByText('操作成功')).toBeHidden()
  await loseAnswer(page, '/mall/order/deleteOrder')
  await button(page, '更多').click()
  await page.getByText('删除订单').click()
  await dialog(page, '确认')
  await said(page, '操作成功')
  // A deleted order stays among the server's records and is merely marked as hidden.
  expect(shipped.hidden).toBe(true)
})
