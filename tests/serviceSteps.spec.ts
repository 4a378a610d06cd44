/*
 * Takes single orders through their whole course with the customer's and the workman's pages open
 * side by side. One side acts, then `see` refreshes the other and checks its state and its exact
 * set of buttons. `orderIn` picks a fitting order from the server's store to start with, and the
 * other helpers hold the steps that recur, such as paying or adding a photo. Each step needs the
 * status left by the one before, so their order matters.
 */
import type { Page } from '@playwright/test'
import type { PlatformServer } from '../server/app'
import { ServiceOrderStatus as Status } from '../src/types/serviceOrders'
import { expect, look, pullDown, test, top } from './app'

const [customer, workman, administrator] = ['13800000001', '13800000004', '13800000009']
test.use({ permissions: ['geolocation'], geolocation: { latitude: 28.1941, longitude: 112.9826 } })

/** The customer's order with the workman that stands there, and what it has been through. */
const orderIn = (
  { world }: PlatformServer,
  status: Status,
  isFit: (steps: number[], due?: number) => boolean = () => true,
) =>
  world.serviceOrders.all().find(
    order =>
      order.status === status &&
      order.member.phone === customer &&
      order.workman?.member.phone === workman &&
      isFit(
        order.flows.map(({ curFlow }) => curFlow),
        order.due,
      ),
  )!
const customersPage = '/packages/service/userOrderDispathDetail/userOrderDispathDetail' as const
const workmansPage = '/packages/service/workermanOrderacceptanceDetail/workermanOrderacceptanceDetail' as const
const sent = ({ log }: PlatformServer, path: string) => log.filter(call => call.path.endsWith(path))

const button = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true })
const tap = (page: Page, name: string) => button(page, name).click()
const confirm = (page: Page) => page.locator('.van-dialog').getByRole('button', { name: '确认' }).click()
const state = (page: Page) => top(page).locator('.state-head h2')
/** The other side sees a step once he pulls his page down. */
async function see(page: Page, text: string, ...buttons: string[]) {
  await pullDown(page)
  await expect(state(page)).toHaveText(text)
  // The list is compared by number and order, so a button too many fails as well. Called without
  // names, it demands that the bar has no button.
  await expect(top(page).locator('.bottom-bar').getByRole('button')).toHaveText(buttons)
}
/**
 * Returns as soon as the payment is clicked in the frame, not when it has been booked, so callers
 * wait for the next state themselves.
 */
async function pay(page: Page) {
  await tap(page, '去支付')
  await page.frameLocator('iframe').getByRole('button', { name: '立即支付' }).click()
}
/**
 * Returns only when the picture can be deleted again, that is, when it stands in the form. Callers
 * can therefore submit right after it.
 */
async function photograph(page: Page) {
  const picker = page.waitForEvent('filechooser')
  await tap(page, '添加')
  await page.getByText('从相册中选择').click()
  await (await picker).setFiles('public/static/logo.png')
  await expect(top(page).getByRole('button', { name: /^删除/ })).toBeVisible()
}
/**
 * Confirms whatever the picker stands at when it opens. It finds the field by its placeholder, so
 * it works only while nothing has been chosen there.
 */
async function chooseToday(page: Page, placeholder: string) {
  await top(page).getByText(placeholder).click()
  await page.getByRole('button', { name: '确认' }).click()
}

test('a chosen workman is paid, comes twice and is reviewed, and each side sees only its own steps', async ({
  open,
  openBeside,
  platform,
}) => {
  // Triples the time limit, as the many steps on two pages would strain the usual one.
  test.slow()
  // Takes an order with a single flow step behind it and a `due` that is neither missing nor 0.
  const order = orderIn(platform, Status.SERVICE_WAIT_PAY, (steps, due) => steps.length === 1 && !!due)
  const buyer = await open(`${customersPage}?orderId=${order.orderId}`, customer)
  const worker = await openBeside(`${workmansPage}?orderId=${order.orderId}`, workman)
  await see(worker, '待付款')
  await pay(buyer)
  await expect(state(buyer)).toHaveText('待预约')

  await see(worker, '待预约', '预约服务')
  await tap(worker, '预约服务')
  await look(worker)
  // Sent without a time first: the form has to name what is missing and stay open.
  await tap(worker, '确定')
  await expect(top(worker).getByText('请选择时间').first()).toBeVisible()
  await chooseToday(worker, '请选择预约时间')
  await top(worker).getByPlaceholder('请输入备注信息').fill('到前电话联系')
  await tap(worker, '确定')
  await expect(button(worker, '服务登记')).toBeVisible()

  await see(buyer, '待上门', '申请退款')
  await tap(worker, '服务登记')
  await look(worker)
  await tap(worker, '确定')
  await expect(top(worker).getByText('请拍摄凭证')).toBeVisible()
  await photograph(worker)
  await tap(worker, '确定')
  await expect(button(worker, '服务完成')).toBeVisible()
  // `remarks` is JSON in a string, and the `remarks` inside it is the typed note, empty because
  // none was entered. The picture has to be a path on the server, not a local address of the
  // browser.
  const { remarks, pic } = sent(platform, '/flow/locateCheckIn')[0].body
  expect(JSON.parse(remarks)).toMatchObject({ region: '430102', district: '芙蓉区', remarks: '' })
  expect(pic).toMatch(/^\/mall\/oss\/\S+png$/)

  // A second visit is another round of the same order: once the customer has confirmed and paid
  // it, the order returns to 待预约, and booking and registering are gone through again.
  await tap(worker, '二次服务')
  await top(worker).getByLabel('报价金额').fill('90')
  await chooseToday(worker, '请选择服务时间')
  await tap(worker, '确定')
  await expect(state(worker)).toHaveText('二次服务待确认')
  await see(buyer, '二次服务待确认', '申请退款', '服务完成', '确认二次服务')
  await tap(buyer, '确认二次服务')
  await confirm(buyer)
  await pay(buyer)
  await expect(state(buyer)).toHaveText('待预约')

  await see(worker, '待预约', '预约服务')
  await tap(worker, '预约服务')
  await chooseToday(worker, '请选择预约时间')
  await tap(worker, '确定')
  await tap(worker, '服务登记')
  await photograph(worker)
  await tap(worker, '确定')
  await tap(worker, '服务完成')
  await photograph(worker)
  await tap(worker, '确定')
  await expect(state(worker)).toHaveText('待验收')

  await see(buyer, '待验收', '申请退款', '确认完成')
  await tap(buyer, '确认完成')
  await confirm(buyer)
  await tap(buyer, '去写评价')
  await look(buyer)
  await tap(buyer, '发布')
  await expect(buyer.getByText('请输入评价', { exact: true })).toBeVisible()
  await top(buyer).getByPlaceholder('请输入评价').fill('两次都准时')
  await top(buyer).getByRole('radio').last().click()
  // Five words are tapped but the body below holds four: 会再约 is missing, so a fifth choice is not
  // taken. The score of 5 comes from the last radio button.
  for (const word of ['专业', '态度好', '价格公道', '干净整洁', '会再约']) await tap(buyer, word)
  await tap(buyer, '发布')
  // A further review has to start empty and not with the text just published.
  await buyer.getByRole('button', { name: '追加评价' }).click()
  await expect(top(buyer).getByPlaceholder('请输入评价')).toHaveValue('')
  expect(sent(platform, '/order/comment')[0].body).toMatchObject({ tag: '专业,态度好,价格公道,干净整洁', score: 5 })

  await see(worker, '已完成', '查看评价')
  await tap(worker, '查看评价')
  await look(worker)
  await top(worker).getByPlaceholder('请输入评价').fill('谢谢')
  // The first sending is refused, and the reply must still stand in the field so that it can be
  // sent again without retyping.
  platform.faults.set('/mall/artisan/comment/reply', { refuse: '请稍后再试', times: 1 })
  await tap(worker, '发布')
  await expect(worker.getByText('请稍后再试')).toBeVisible()
  await expect(top(worker).getByPlaceholder('请输入评价')).toHaveValue('谢谢')
  await tap(worker, '发布')
  await expect(state(worker)).toBeVisible()
  expect(platform.world.serviceOrders.reviewsOf(order)[0].replyContent).toBe('谢谢')
})

test('a refund is refused, appealed against and ruled on, once each, though answers get lost on the way', async ({
  open,
  openBeside,
  platform,
}) => {
  test.slow()
  const order = orderIn(platform, Status.SERVICE_WAIT_BOOK, steps => steps.length === 2)
  const buyer = await open(`${customersPage}?orderId=${order.orderId}`, customer)
  await tap(buyer, '申请退款')
  await top(buyer).getByPlaceholder('请填写申请退款原因或说明').fill('时间冲突')
  await tap(buyer, '确定')
  await expect(state(buyer)).toHaveText('退款中')

  const worker = await openBeside(`${workmansPage}?orderId=${order.orderId}`, workman)
  await see(worker, '退款中', '拒绝', '同意退款', '售后详情')
  await tap(worker, '拒绝')
  await top(worker).getByPlaceholder('请输入拒绝原因').fill('已经出发')
  // The rejection is carried out on the server, but the page gets a network failure for an answer.
  // It still has to arrive at 待预约, the state the order had before the refund was asked for.
  await worker.route('**/refund/reject', async call => {
    await call.fetch()
    await call.abort()
  })
  await tap(worker, '确定')
  await expect(state(worker)).toHaveText('待预约')

  // He asks anew only once an appeal is lost.
  await see(buyer, '待预约', '售后详情')
  await tap(buyer, '售后详情')
  await look(buyer)
  await tap(buyer, '申诉')
  await top(buyer).getByPlaceholder('请填写原因或说明').fill('并没有出发')
  await photograph(buyer)
  await tap(buyer, '确定')
  await expect(state(buyer)).toContainText('申诉')
  await see(worker, '申诉中', '售后详情')

  // The order was looked up before the refund existed, so this relies on `order` being the
  // server's live record. Its first refund is the one asked for above.
  const [{ id }] = order.refunds
  const judge = await openBeside(
    `/packages/service/components/serviceList/stateApplyRefundModal?orderId=${order.orderId}&memberId=${order.member.id}&applyId=${id}`,
    administrator,
  )
  await top(judge).getByPlaceholder('请详细说明处理结果').fill('师傅没有出发')
  // Without a chosen item nothing may be sent: the log must hold a single ruling at the end.
  await tap(judge, '确定')
  await expect(top(judge).getByText('请选择退款项').last()).toBeVisible()
  await top(judge).getByRole('checkbox').click()
  // The ruling has given the fee back already.
  platform.faults.set('/mall/artisan/apply/refund', { refuse: '退款通道繁忙', times: 1 })
  // The ruling succeeds and the refund call is the one set to fail. The form has to close all the
  // same, and the ruling must not be sent a second time.
  await tap(judge, '确定')
  await expect(top(judge).getByPlaceholder('请详细说明处理结果')).toBeHidden()
  expect(sent(platform, '/resolve/appeal')).toHaveLength(1)
  await see(worker, '已取消', '售后详情')
})
