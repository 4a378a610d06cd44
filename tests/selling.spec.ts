/*
 * Covers the side of those who sell and administer: sending goods, refunds, lists of orders,
 * reasons and promises. A test picks its order from the world of the platform, works through the
 * page and then looks at the same order, whose parcels show what was really sent. For lists it
 * compares the latest query instead, as that shows which filters hold together and which replace
 * each other. Payment, a buyer's change of address and a lost answer are played out between two
 * attempts to send.
 */
import type { Page } from '@playwright/test'
import type { PlatformServer } from '../server/app'
import type { Order } from '../server/world/orderSteps'
import { expect, look, test, top } from './app'
import { chooseInPopup } from './fields'

/**
 * Each role signs in with its own number; the brand's owner is also the one by whom orders are
 * looked up below.
 */
const [owner, merchant, admin] = ['13800000006', '13800000007', '13800000009']
const button = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true })
const tab = (page: Page, name: RegExp) => top(page).getByRole('tab', { name })
const toast = (page: Page, text: string) => expect(page.locator('.van-toast')).toHaveText(text)
/** What the list operation was last asked with, but for its page. */
function lastQuery({ log }: PlatformServer, path: string) {
  // Only the page number is left out, so a query of pageNum 2 and role admin gives just the role.
  // Comparisons are therefore exact about every other key. The operation must have been asked
  // before, or there is no call to read from.
  const { pageNum: _, ...query } = log.findLast(call => call.path === path)!.query
  return query
}

/** An order of the brand of which one of three goods has been sent. */
const partlySent = ({ world }: PlatformServer) =>
  world.orders.all.find(
    ({ shop, lines, parcels }) =>
      shop.memberId === world.people.byPhone(owner)!.id && lines.length === 3 && parcels.length === 1,
  )!
/**
 * Two ids are needed: that of the bill and that of the order under it.
 */
const queryOf = ({ id, bill }: Order) => `billOrderId=${bill.billOrderId}&orderId=${id}`
/**
 * The way is first picked on the wheel and takes effect with the confirmation.
 */
async function chooseWay(page: Page, way: string) {
  await top(page).locator('.choice-field button').click()
  await page.locator('.van-picker').getByText(way).click()
  await page.locator('.van-picker').getByRole('button', { name: '确认' }).click()
}

test('goods are sent in parts, each way asks for what it needs, and a lost answer sends nothing twice', async ({
  open,
  platform,
}) => {
  const order = partlySent(platform)
  // Counted before anything is sent, as the orders belong to the running platform and change with
  // it. The tab must show this number now and one less once the rest has gone.
  const waiting = platform.world.orders.all.filter(
    ({ shop, status }) => shop.memberId === order.shop.memberId && status === 1,
  ).length
  const page = await open('/packages/me/productOrder/productOrder?role=business', owner)
  await expect(tab(page, /待发货/)).toContainText(String(waiting))
  // Only the hash changes, so the list stays underneath and is there to return to after sending.
  await page.evaluate(query => (location.hash = `/packages/me/sendGoods/sendGoods?${query}`), queryOf(order))

  const ticks = top(page).getByRole('checkbox')
  // What has gone does not go again by itself.
  await expect(ticks).toHaveCount(3)
  await expect(ticks.first()).not.toBeChecked()
  await expect(ticks.last()).toBeChecked()
  await button(page, '确定').click()
  await toast(page, '请选择发货方式')
  await chooseWay(page, '服务商配送')
  await expect(top(page).getByText('暂无派单')).toBeVisible()
  // A provider needs a published need first, whereas a courier needs both a company and a number.
  // Each attempt below lacks one thing and must be stopped with its own message.
  await button(page, '确定').click()
  await toast(page, '请先派单')
  await chooseWay(page, '快递物流')
  await top(page).getByPlaceholder('请填写快递公司').fill('顺丰速运')
  await button(page, '确定').click()
  await toast(page, '请填写快递公司或快递单号')
  await top(page).getByPlaceholder('请填写快递单号').fill('SF100')

  platform.faults.set('/mall/order/send/out', { refuse: '稍后再试', times: 1 })
  await button(page, '确定').click()
  await toast(page, '稍后再试')
  await page.route('**/mall/order/send/out', async call => {
    // The platform receives and carries out the call, but the page never hears the answer. It must
    // find out that the goods have gone instead of leaving the seller to send them again.
    await call.fetch()
    await call.abort()
  })
  await button(page, '确定').click()
  await expect(tab(page, /待发货/)).toContainText(String(waiting - 1))
  expect(order.parcels).toHaveLength(2)
  // The first line went with the earlier parcel, so the new one holds just the other two. Had the
  // lost answer led to a second sending, there would be three parcels.
  expect(order.parcels[1]).toMatchObject({ lineIds: order.lines.slice(1).map(({ id }) => id), deliverySn: 'SF100' })

  // The same holds for what goes once more.
  await page.evaluate(query => (location.hash = `/packages/me/sendGoods/sendGoods?${query}`), queryOf(order))
  // Goods already sent can go again, but only when ticked by hand. The route above still loses the
  // answer, and the count may rise by exactly one, from two to three.
  await ticks.first().click()
  await chooseWay(page, '商家配送')
  await button(page, '确定').click()
  await expect(tab(page, /待发货/)).toBeVisible()
  expect(order.parcels).toHaveLength(3)
})

test('goods that a provider is to deliver go with the need that was published for them', async ({ open, platform }) => {
  const order = partlySent(platform)
  const page = await open(`/packages/me/sendGoods/sendGoods?${queryOf(order)}`, owner)
  await chooseWay(page, '服务商配送')
  await button(page, '去派单').click()
  await top(page).getByPlaceholder('请输入服务费用').fill('20')
  await expect(top(page).getByText('已关联1单')).toBeVisible()
  await button(page, '提交').click()
  await expect(top(page).getByRole('tab', { name: '待付款' })).toBeVisible()
  await button(page, '返回').click()
  // After the reload the page has to find the published need again by itself.
  await page.reload()
  await chooseWay(page, '服务商配送')
  await expect(top(page).getByRole('radio', { name: '商品配送' })).toBeChecked()
  await button(page, '确定').click()
  await toast(page, '派单还没有付款，付款后再发货')
  // The one parcel is that with which the order began; an unpaid need must not add another.
  expect(order.parcels).toHaveLength(1)
  await button(page, '去支付').click()
  // The payment takes place in a frame, which locators on the page itself do not reach.
  await page.frameLocator('iframe').getByRole('button', { name: '立即支付' }).click()
  await expect(button(page, '去支付')).toHaveCount(0)
  await button(page, '确定').click()
  // The parcel names the need it goes with, so the two can be found from each other.
  await expect.poll(() => order.parcels[1]).toMatchObject({ type: 2, dispatchOrderId: expect.any(Number) })
})

test('goods leave for the address that their seller has read', async ({ open, openBeside, platform }) => {
  const { orders, people } = platform.world
  const { id } = people.byPhone(owner)!
  // The order must be untouched and wait for sending, and none of its goods may come from a
  // warehouse.
  const order = orders.all.find(
    ({ shop, status, parcels, lines }) =>
      shop.memberId === id && status === 1 && !parcels.length && !lines.some(({ goods }) => goods.warehouse),
  )!
  const buyer = people.byId(order.memberId)
  const page = await open(`/packages/me/sendGoods/sendGoods?${queryOf(order)}`, owner)
  // The seller's page has now loaded with the old address, which the buyer changes while that page
  // stays open.
  await chooseWay(page, '商家配送')
  const phone = await openBeside(`/packages/me/orderDetail/orderDetail?${queryOf(order)}`, buyer.phone)
  await button(phone, '修改').click()
  await phone.getByText('请选择新的收货地址').click()
  await look(phone)
  // A card without the present address is taken, otherwise the change could change nothing.
  await top(phone).locator('.card', { hasNotText: order.receiver.detailAddress }).first().click()
  await look(phone)
  await button(phone, '确定').click()
  await look(phone)
  await phone.getByRole('button', { name: '确认' }).click()
  await expect(phone).toHaveURL(/orderDetail/)
  await button(page, '确定').click()
  await toast(page, '收货地址已修改，请核对后再发货')
  // The first attempt only brings the new address into view. The order is read afresh here, so the
  // next line looks for the address after the change, and the second attempt may send.
  expect(order.parcels).toEqual([])
  await expect(top(page).getByText(order.receiver.detailAddress)).toBeVisible()
  await button(page, '确定').click()
  await expect.poll(() => order.parcels.length).toBe(1)
})

test('a desk of refunds begins with its own kind; a state replaces that, and the kind a state', async ({
  open,
  platform,
}) => {
  const path = '/mall/order/return/applies'
  const page = await open('/packages/me/afterSaleService/afterSaleService?role=business', owner)
  await expect(top(page).locator('article').first()).toBeVisible()
  expect(lastQuery(platform, path)).toEqual({ role: 'business', applyType: 'APPLY_PROD_ORDER' })
  await tab(page, /已拒绝/).click()
  // The comparison is exact, so the kind with which the desk began must be gone as soon as a state
  // is chosen.
  await expect.poll(() => lastQuery(platform, path)).toEqual({ role: 'business', orderStatus: '5' })

  await open('/packages/me/afterSaleService/afterSaleService?role=admin', admin)
  await page.reload()
  await tab(page, /已拒绝/).click()
  await button(page, '筛选').click()
  await button(page, '服务订单').click()
  await button(page, '确定').click()
  // The other way round: the kind drops the state, and the tab for all has to be marked again to
  // match.
  await expect.poll(() => lastQuery(platform, path)).toEqual({ role: 'admin', applyType: 'APPLY_SERV_ORDER' })
  await expect(tab(page, /全部/)).toHaveAttribute('aria-selected', 'true')
})

test('a shop sees its orders by state or by time, with what the whole order came to', async ({ open, platform }) => {
  const path = '/mall/order/sell/order'
  const order = partlySent(platform)
  // One line is taken away while the sum paid stays. A page that added up its lines would now show
  // too little, so the amount must come from the order itself.
  order.lines.pop()
  const page = await open('/packages/me/productOrder/productOrder?role=business', owner)
  const statistics = top(page).getByText('商品订单统计')
  await expect(statistics).toBeVisible()
  await tab(page, /待付款/).click()
  await expect(statistics).toBeHidden()
  // The statistics belong to the list without a state: they hide under a state tab and return when
  // a time replaces it.
  expect(lastQuery(platform, path)).toEqual({ pageSize: '10', role: 'business', orderStatus: '0' })
  await button(page, '筛选').click()
  await button(page, '一个月内').click()
  await button(page, '确定').click()
  await expect(statistics).toBeVisible()
  await expect.poll(() => lastQuery(platform, path)).not.toHaveProperty('orderStatus')
  await expect(tab(page, /全部/)).toHaveAttribute('aria-selected', 'true')

  await top(page).getByPlaceholder('关键字搜索').fill(order.sn)
  await button(page, '搜索').click()
  await expect(top(page).locator('article')).toHaveCount(1)
  // The sum is kept in hundredths: 12350 is shown as ￥123.5. It appears twice on the one order
  // that its number finds.
  await expect(
    top(page)
      .locator('article')
      .getByText(`￥${order.pay / 100}`),
  ).toHaveCount(2)
})

test('service orders are narrowed by state and time together', async ({ open, platform }) => {
  const path = '/mall/service/order/list'
  const page = await open('/packages/me/serverOrder/serverOrder?role=merchant', merchant)
  await tab(page, /待付款/).click()
  await button(page, '筛选').click()
  await button(page, '一个月内').click()
  await button(page, '确定').click()
  // The times depend on when the test runs, so only the names of the keys are compared, sorted
  // because their order does not matter. Here state and time hold together.
  await expect
    .poll(() => Object.keys(lastQuery(platform, path)).sort())
    .toEqual(['endTime', 'orderStatus', 'role', 'startTime'])
  // The tab for all takes away the state alone; both ends of the time stay.
  await tab(page, /全部/).click()
  await expect.poll(() => Object.keys(lastQuery(platform, path)).sort()).toEqual(['endTime', 'role', 'startTime'])
  // Neither the tabs nor the time ask for this a second time.
  expect(platform.log.filter(call => call.path === '/mall/artisan/order/status/select')).toHaveLength(1)
})

test('a reason to return goods is added, changed and switched off', async ({ open, platform }) => {
  const page = await open('/packages/me/reason/reason?role=admin', admin)
  // Looks the record up anew by its name, so a renamed one is no longer found under the old name.
  const entry = (name: string) => platform.world.qualifications.promises.records.find(record => record.name === name)
  await button(page, '添加').click()
  await top(page).getByPlaceholder('请填写名称').fill('等得太久')
  await top(page).getByPlaceholder('请填写描述').fill('超过一周没有发货')
  await button(page, '提交').click()
  const card = top(page).locator('article').filter({ hasText: '等得太久' })
  await card.getByRole('switch', { name: '启用' }).click()
  // The switch is named after its state, so it has to be found by another name after the tap.
  await expect(card.getByRole('switch', { name: '禁用' })).toBeVisible()
  expect(entry('等得太久')).toMatchObject({ type: 'RETURN_REASON', status: 0 })

  await card.click()
  // An opened reason is only for reading until editing is chosen from the menu.
  await expect(button(page, '提交')).toBeDisabled()
  await button(page, '更多').click()
  await page.getByText('编辑').click()
  await top(page).getByPlaceholder('请填写名称').fill('一直没发货')
  await button(page, '提交').click()
  await expect(top(page).locator('article').filter({ hasText: '一直没发货' })).toBeVisible()
  expect(entry('等得太久')).toBeUndefined()
})

test('a reason that a regional administrator adds is opened and passed at the desk; what others keep he only reads', async ({
  open,
  openBeside,
}) => {
  const page = await open('/packages/me/reason/reason?role=admin', '13800000008')
  // Waits for the list first, since an empty page would also have no switches. Those already there
  // belong to others; the one he adds is the only one that he can switch.
  await expect(top(page).locator('article').first()).toBeVisible()
  await expect(top(page).getByRole('switch')).toHaveCount(0)
  await button(page, '添加').click()
  await top(page).getByPlaceholder('请填写名称').fill('等得太久')
  await top(page).getByPlaceholder('请填写描述').fill('超过一周没有发货')
  await button(page, '提交').click()
  await expect(top(page).getByRole('switch')).toHaveCount(1)

  const desk = await openBeside('/packages/me/auditing/auditing', admin)
  // The record inside the card opens the reason itself, not merely its entry at the desk.
  await top(desk).locator('.audit-card', { hasText: '等得太久' }).locator('.record').click()
  await expect(top(desk).getByPlaceholder('请填写名称')).toHaveValue('等得太久')
})

test('promises are kept by kind, which only administrators choose', async ({ open, platform }) => {
  const page = await open('/packages/me/myPromise/myPromise?role=admin', admin)
  await tab(page, /待审核/).click()
  await button(page, '筛选').click()
  await button(page, '服务承诺').click()
  await button(page, '确定').click()
  await expect(top(page).locator('article').filter({ hasText: '90天质保' }).first()).toBeVisible()
  const asked = { type: 'SERVICE_SERVE_PROMISE', role: 'admin' }
  // State and kind hold together in the list, while the call for the groups carries the kind and
  // the role but no state.
  expect(lastQuery(platform, '/mall/user/my/dict')).toEqual({ ...asked, verifyStatus: '2' })
  expect(lastQuery(platform, '/mall/user/promise/verify/group')).toEqual(asked)

  await button(page, '添加').click()
  await top(page).getByRole('radio', { name: '商品承诺' }).click()
  await top(page).getByPlaceholder('请填写标题').fill('破损包退')
  await top(page).getByPlaceholder('请详细描述承诺的内容').fill('签收时破损，当场退款')
  await button(page, '提交').click()
  await expect(button(page, '添加')).toBeVisible()
  // The new promise takes the kind picked in its own form, not the one by which the list was
  // filtered.
  expect(platform.log.findLast(({ path }) => path === '/mall/user/add/dict')!.body).toMatchObject({
    type: 'PRODUCT_SERVE_PROMISE',
    role: 'admin',
  })
})

test('a tap on a status tab leaves alone what else is on its way', async ({ open, platform }) => {
  // The answer is held for a second, so the tab is tapped while it is still out. The filter must
  // be offered and take hold all the same.
  platform.faults.set('/mall/order/refund/apply/select', { delay: 1000, times: 1 })
  const page = await open('/packages/me/afterSaleService/afterSaleService?role=admin', admin)
  await page.getByRole('tab').nth(1).click()
  await chooseInPopup(page, '商品订单')
  await expect(page.getByRole('button', { name: '取消筛选 商品订单' })).toBeVisible()
})
