/*
 * Plays service orders through the real pages and checks them from two ends: what the screen
 * shows, and what the server has logged or stored in `platform.world`. Where another person has to
 * act in between, a test either opens a second page for him or changes the store directly, so that
 * the open page goes stale and has to catch up. Form and list content is sought within
 * `top(page)`, while dialogs, pickers and messages are mostly sought on the whole page. The steps
 * within a test build on each other and cannot be reordered.
 */
import type { Page } from '@playwright/test'
import type { PlatformServer } from '../server/app'
import { dayText } from '../server/format'
import { ServiceOrderStatus } from '../src/types/serviceOrders'
import { expect, test, top } from './app'

const [customer, workman, rival] = ['13800000001', '13800000004', '13800000011']
/**
 * Returns the first order with this title, so a title used here has to be unique in the store. The
 * `!` checks nothing at run time: an unknown title gives undefined and fails at the first property
 * read.
 */
const need = ({ world }: PlatformServer, title: string) =>
  world.serviceOrders.all().find(order => order.title === title)!
const card = (page: Page, title: string) => top(page).locator('.order-card').filter({ hasText: title })
/**
 * Without `exact` a name would also match any longer button name that contains it.
 */
const button = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true })
const field = (page: Page, label: string) => top(page).locator('.form-field').filter({ hasText: label })
const confirm = (page: Page) => page.locator('.van-dialog').getByRole('button', { name: '确认' }).click()
/**
 * Refused calls are in the log as well, and the tests rely on its order: index 0 is the earliest
 * call to that path.
 */
const sent = ({ log }: PlatformServer, path: string) => log.filter(call => call.path.endsWith(path))

// The position lies in Changsha, the city the first test expects in 所在区域 without choosing one.
test.use({ permissions: ['geolocation'], geolocation: { latitude: 28.1941, longitude: 112.9826 } })

test('a need is published, a workman offers, the customer chooses him, and each sees the next step', async ({
  open,
  openBeside,
  platform,
}) => {
  const page = await open('/packages/service/publishNeeds/publishNeeds', customer)
  await top(page).getByRole('tab', { name: '竞价' }).click()
  await expect(field(page, '所在区域')).toContainText('长沙市')
  await field(page, '服务类型').getByRole('button').click()
  await page.getByRole('button', { name: '确认' }).click()
  await field(page, '截止时间').getByRole('button').click()
  await page.getByRole('button', { name: '确认' }).click()
  // An amount with a leading zero is turned down: 012 brings the message and keeps the form open,
  // so that 120 can be typed over it.
  await field(page, '服务预算').getByRole('textbox').fill('012')
  await field(page, '服务概述').getByRole('textbox').fill('给鱼缸换水')
  await button(page, '提交').click()
  await expect(top(page).getByText('服务费用小数位仅须保留两位')).toBeVisible()
  await field(page, '服务预算').getByRole('textbox').fill('120')
  await field(page, '联系人').getByRole('button').click()
  await page.getByPlaceholder('请输入姓名').fill('林晓雨')
  await page.getByPlaceholder('服务商/工匠用该电话取得联系').fill(customer)
  await page.getByRole('button', { name: '确定' }).click()
  await button(page, '提交').click()
  await expect(top(page).getByRole('tab', { name: '待付款' })).toHaveAttribute('aria-selected', 'true')

  const other = await openBeside('/packages/service/acceptance/acceptance', workman)
  await top(other).locator('.task-tiles').getByText('去看看').click()
  await top(other).getByRole('tab', { name: '竞价' }).click()
  await card(other, '给鱼缸换水').getByRole('button', { name: '去报价' }).click()
  await top(other).getByLabel('报价金额').fill('100')
  await top(other).getByText('其它', { exact: true }).click()
  await top(other).getByRole('textbox', { name: '费用类型' }).fill('材料费')
  await top(other).getByText('诚意金').click()
  // An added fee row left empty blocks the offer. Once it is deleted the same form goes through,
  // so having no row at all is fine.
  await top(other).getByText('新增费用项', { exact: true }).click()
  await button(other, '确定').click()
  await expect(top(other).getByText('请填写完整费用项').first()).toBeVisible()
  await button(other, '删除').first().click()
  await button(other, '确定').click()
  await expect(card(other, '给鱼缸换水').getByRole('button', { name: '查看报价' })).toBeVisible()
  // What was typed beside "其它" counts only while that is chosen.
  expect(JSON.parse(sent(platform, '/needs/offerPrice')[0].body.remarks)).toMatchObject({ payType: '诚意金' })

  await top(page).getByRole('tab', { name: '待报价' }).click()
  await card(page, '给鱼缸换水').getByRole('button', { name: '报价详情' }).click()
  // Confirming with nobody chosen must only bring the message and leave the offers open for the
  // steps below.
  await button(page, '确定').click()
  await expect(page.getByText('请选择师傅')).toBeVisible()
  // Another offer comes while the first one is read.
  await top(page).getByText('报价明细').click()
  await expect(top(page).getByText('报价时间')).toBeVisible()
  const { serviceOrders, people } = platform.world
  const offer = { orderId: need(platform, '给鱼缸换水').orderId, offerPrice: '90', remarks: '{}', feeList: [] }
  serviceOrders.offer(people.byPhone(rival)!, offer)
  // The rival's offer went straight into the store, so the page has heard nothing of it. Going
  // back has to fetch the offers again for the count to rise from 1 to 2.
  await page.goBack()
  await expect(top(page).getByText('已报价 2/不限')).toBeVisible()
  await top(page).getByRole('radio', { name: '王师傅' }).click()
  await button(page, '确定').click()
  await top(page).getByRole('tab', { name: '待付款' }).click()
  // A single expected text also demands a single element: a second button on the card would fail
  // here.
  await expect(card(page, '给鱼缸换水').getByRole('button')).toHaveText('去支付')
})

test('who comes back to his orders sees what has been done meanwhile', async ({ open, platform }) => {
  const { serviceOrders } = platform.world
  const page = await open('/packages/service/dispatchOrder/dispatchOrder?current=3', customer)
  await top(page).locator('.order-card').filter({ hasText: '待预约' }).first().click()
  await expect(top(page).getByText('订单编号')).toBeVisible()
  await top(page).locator('.person-row').first().click()
  await expect(page).toHaveURL(/workerDetail/)
  // Today the hour of a booking may be over.
  const time = dayText(Date.now() + 86_400_000)
  // Which order `first()` opened is not known here, so every order of the customer that waits for
  // a booking and is not on hold gets booked. That serves both checks below: the opened order has
  // moved on, and the list has run empty. Inside the loop `workman` is the order's own workman and
  // hides the phone number of the same name.
  for (const { orderId, member, workman, status, hold } of serviceOrders.all())
    if (member.phone === customer && status === ServiceOrderStatus.SERVICE_WAIT_BOOK && !hold)
      serviceOrders.book(workman!.member, { orderId, time, remarks: '' })
  // The first step back leads from the workman to the order and the second from the order to the
  // list. Each of the two has to show the new state without a reload.
  await page.goBack()
  await expect(top(page).getByText('待上门')).toBeVisible()
  await page.goBack()
  await expect(top(page).getByText('没有待预约的订单')).toBeVisible()
})

test('a need like a former one keeps its place and its specs, whatever the phone says', async ({ open, platform }) => {
  const { orderId } = need(platform, '新房开荒保洁')
  const page = await open(`/packages/service/publishNeeds/publishNeeds?orderId=${orderId}`, customer)
  await top(page).getByText('新增物品', { exact: true }).click()
  for (const [label, text] of [
    ['物品名', '玻璃刮'],
    ['物品规格', '长 "1" 米'],
    ['物品数量', '2'],
  ])
    await field(page, label).first().getByRole('textbox').fill(text)
  await field(page, '物品图片').getByRole('button', { name: '添加' }).click()
  // The wait starts before the click and is awaited after it, because a listener added later could
  // miss the event.
  const picker = page.waitForEvent('filechooser')
  await page.getByText('从相册中选择').click()
  await (await picker).setFiles('public/static/logo.png')
  await expect(field(page, '物品图片').getByRole('button', { name: '删除' })).toBeVisible()
  // Only the first call is refused. The form has to keep its entries, since the second body is
  // compared with the first below.
  platform.faults.set('/mall/artisan/needs/publish', { refuse: '请稍后再试', times: 1 })
  await button(page, '提交').click()
  await expect(page.getByText('请稍后再试')).toBeVisible()
  // Published once, though its answer gets lost.
  await page.route('**/needs/publish', async call => {
    // This request goes to the server without passing the route again, so the need is published.
    // The abort then shows the page a network failure in place of the answer.
    await call.fetch()
    await call.abort()
  })
  await button(page, '提交').click()
  await expect(top(page).getByRole('tab', { name: '待付款' })).toBeVisible()

  const [refused, taken] = sent(platform, '/needs/publish').map(({ body }) => body)
  expect(taken).toEqual(refused)
  // The address has to come from the former need and not from the position set for the browser.
  expect(taken).toMatchObject({ address: need(platform, '新房开荒保洁').site.address, tenderLimit: 0 })
  expect(taken).not.toHaveProperty('orderId')
  // Specs travel as JSON inside a string, so the quotes in the typed text must be escaped on the
  // way and come back unchanged.
  expect(JSON.parse(taken.goods[0].goodsSku)).toEqual([{ key: '规格', value: '长 "1" 米' }])
})

test('a need that somebody else was quicker to take leaves the list, and who comes back finds his place', async ({
  open,
  platform,
}) => {
  const { serviceOrders, people } = platform.world
  const [me, other] = [workman, rival].map(phone => people.byPhone(phone)!)
  const shared = serviceOrders
    .all()
    .find(
      order =>
        order.status === 1 && order.named.length && [me, other].every(member => serviceOrders.isOpenTo(order, member)),
    )!
  const page = await open('/packages/service/acceptanceList/acceptanceList?title=待接单', workman)
  const cards = top(page).locator('.order-card')
  // A locator is evaluated anew at each use, so `row` means whichever card with 接单 stands first at
  // that moment. The next check makes sure that this is the order the rival is about to take.
  const row = cards.filter({ has: page.getByRole('button', { name: '接单' }) }).first()
  await expect(row).toContainText(shared.title)
  const count = await cards.count()
  serviceOrders.answer(other, { orderId: shared.orderId, accepted: 1 })
  await row.getByRole('button', { name: '接单' }).click()
  await confirm(page)
  await expect(page.getByText('手慢了，订单已被其他师傅接走')).toBeVisible()
  // The number stays the same although one order has left, because the first page is fetched again
  // and a later order fills the gap. That makes two calls: one on opening, one after the refusal.
  await expect(cards).toHaveCount(count)
  await expect.poll(() => sent(platform, '/needs/delivery').length).toBe(2)

  await cards.last().scrollIntoViewIfNeeded()
  await expect(cards).toHaveCount(count * 2)
  // This is the fourth card of the second page: with 10 cards to a page, index 13. Its place
  // exists only if both pages are there again on return.
  await cards
    .nth(count + 3)
    .locator('h3')
    .click()
  await expect(top(page).getByText('服务须知')).toBeVisible()
  await top(page).getByRole('button', { name: '返回' }).click()
  await expect(cards.nth(count + 3)).toBeInViewport()
  // Two calls came before, the second page made a third, and coming back fetches both pages again:
  // 2 + 1 + 2 = 5.
  await expect.poll(() => sent(platform, '/needs/delivery').length).toBe(5)
  await expect(cards).toHaveCount(count * 2)
})
