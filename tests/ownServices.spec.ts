/*
 * Follows a workman's service from its form through audit and booking to a change of price, then
 * edits an existing one. The first test moves between his page, an auditor's desk and two
 * customers, and each step needs the one before: a refusal before the mending, a pass before the
 * booking. The service found in the server's world is kept and read again later, so it shows what
 * each step really stored. Several answers are lost on purpose, to see that the page recovers
 * without publishing twice.
 */
import type { Page } from '@playwright/test'
import { expect, look, loseAnswer, test, top } from './app'
import { addPicture, field } from './fields'
import { asWritten } from '../server/world/shelves'

test.use({ permissions: ['geolocation'], geolocation: { latitude: 28.235, longitude: 112.931 } })
const workman = '13800000004'
/**
 * Exact names matter for the calendar: "5" would otherwise also match 15 and 25.
 */
const button = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true })
const tick = (page: Page, name: string) => top(page).getByText(name, { exact: true }).click()
const fill = (page: Page, label: string, text: string) => field(page, label).getByRole('textbox').fill(text)
/** Turns the wheels of the picker in sight. */
async function turn(page: Page, ...values: string[]) {
  await look(page)
  // The first value belongs to the first wheel, the second to the next: "居家服务" is tapped in column
  // 0 and "家具安装" in column 1. Only visible columns count, so a picker that is out of sight does
  // not shift them.
  for (const [column, value] of values.entries())
    await page.locator('.van-picker-column:visible').nth(column).getByText(value, { exact: true }).click()
  await page.locator('.van-picker__confirm:visible').click()
  await look(page)
}

test('a new service is refused, mended and passed; customers book its days alone, at the price of that moment', async ({
  open,
  openBeside,
  platform,
}) => {
  test.slow()
  const { services } = platform.world
  const page = await open('/packages/me/releaseManage/releaseManage?role=workman', workman)
  await button(page, '发布服务').click()
  // Nobody typed this: the address comes from the position granted to the browser above.
  await expect(field(page, '地址').getByRole('textbox')).toHaveValue(/岳麓区/)
  await tick(page, '上门')
  await fill(page, '标题', '阳台花园设计')
  await fill(page, '内容描述', '上门测量阳台，设计花架与灌溉。')
  await field(page, '分类').getByText('请选择服务类别').click()
  await turn(page, '居家服务', '家具安装')
  await addPicture(page, '展示图')
  await tick(page, '需要预约')

  await button(page, '点击配置可预约的日期').click()
  await look(page)
  // Closing without confirming must drop this choice, so 7 may not turn up in the result.
  await button(page, '7').click()
  await button(page, '关闭').click()
  await button(page, '点击配置可预约的日期').click()
  await look(page)
  // Days are kept in the order of the taps, and a second tap takes a day away: 12, 5, 3 and 3
  // again leave "12,5".
  for (const day of ['12', '5', '3', '3']) await button(page, day).click()
  await button(page, '确定').click()
  await expect(button(page, '12,5')).toBeVisible()

  await button(page, '点击配置可预约的时间点').click()
  await look(page)
  // Both rounds choose 01. The second is turned down as a repeat, so slot 2 stays empty, and
  // confirming then complains about exactly that slot.
  for (const _ of [1, 2]) {
    await tick(page, '新增时间段')
    await button(page, '请选择时间点').last().click()
    await turn(page, '01')
  }
  await expect(page.locator('.van-toast')).toHaveText('请勿重复新增相同时段')
  await button(page, '确定').click()
  await expect(page.locator('.van-toast')).toHaveText('请设置时间段2的值')
  await button(page, '请选择时间点').click()
  await turn(page, '02')
  await button(page, '确定').click()
  await expect(button(page, '01:00,02:00')).toBeVisible()

  await tick(page, '固定价格')
  await tick(page, '单个')
  await button(page, '提交').click()
  await expect(top(page).getByText('请详细描述服务内容，至少30个字')).toBeVisible()
  // The first description had 15 characters with its punctuation, below the 30 asked for; this one
  // has 36.
  await fill(page, '内容描述', '上门测量阳台，设计花架与灌溉，送一份植物养护手册，按季节换上合适的花草。')
  // The answer is lost, the service is not, and there is one; so it is with a SKU.
  await loseAnswer(page, '/mall/service/publish')
  await button(page, '提交').click()
  const card = top(page).locator('.sale-card').first()
  await expect(card).toContainText('阳台花园设计')
  await expect(card).toContainText('待审核')
  await expect(card.getByRole('switch')).toBeDisabled()

  // Anything beyond the first match would be a second copy, published because the answer was lost.
  const [service, ...others] = services.all().filter(({ serviceName }) => serviceName === '阳台花园设计')
  expect(others).toEqual([])
  await card.getByRole('button', { name: '改价/库存' }).click()
  for (const [name, price] of [
    ['小阳台', '380'],
    ['大阳台', '680.5'],
  ]) {
    await look(page)
    await button(page, '添加').click()
    await fill(page, '型号', name)
    await fill(page, '描述', '含设计图')
    await addPicture(page, '图片')
    await fill(page, '价格', price)
    await button(page, '请选择单位').click()
    await turn(page, '次')
    await loseAnswer(page, '/mall/service/publish/sku')
    await button(page, '提交').click()
    await expect(top(page).getByRole('heading', { name })).toBeVisible()
  }
  // Prices are typed as text and stored as numbers.
  expect(service.skus.map(({ skuData, price }) => [skuData, price])).toEqual([
    ['小阳台', 380],
    ['大阳台', 680.5],
  ])

  const desk = await openBeside('/packages/me/auditing/auditing', '13800000008')
  const waiting = top(desk).locator('.audit-card').filter({ hasText: '阳台花园设计' })
  await waiting.getByRole('button', { name: '不通过' }).click()
  await look(desk)
  await top(desk).getByRole('textbox').last().fill('图片模糊')
  await button(desk, '确定').click()
  await expect(waiting).toBeHidden()

  await page.goto('/#/packages/message/systemMessage/systemMessage')
  await expect(top(page).getByText('您的服务「阳台花园设计」未通过审核：图片模糊')).toBeVisible()
  await button(page, '去处理').first().click()
  await expect(card).toContainText('图片模糊')
  await card.getByRole('button', { name: '编辑' }).click()
  await expect(top(page).getByText('12,5')).toBeVisible()
  await addPicture(page, '展示图')
  await button(page, '提交').click()
  await expect(card).toContainText('待审核')
  // The pictures are one string parted by commas. Two entries show that the new one was added and
  // the old one kept.
  expect(service.albumPics.split(',')).toHaveLength(2)
  // The dates and times were not touched in the edit, so they must come through it unchanged.
  expect(service.booking).toEqual({ configDates: '12,5', configTimes: '01:00,02:00' })

  await desk.reload()
  // Exact again, since "不通过" contains "通过".
  await waiting.getByRole('button', { name: '通过', exact: true }).click()
  await look(desk)
  await desk.locator('.van-dialog').getByRole('button', { name: '确认' }).click()
  await expect(waiting).toBeHidden()

  const customer = await openBeside('/packages/service/searchServiceProduct/searchServiceProduct', '13800000002')
  await top(customer).getByRole('textbox').first().fill('阳台花园')
  await button(customer, '搜索').click()
  await top(customer).getByText('阳台花园设计').first().click()
  await top(customer).getByText('大阳台').click()
  await tick(customer, '请选择预约时间')
  await look(customer)
  const days = customer.locator('.booking-sheet section').nth(1).locator('[aria-disabled=false]')
  // The calendar shows the days in their natural order, although they were stored as "12,5".
  await expect(days).toHaveText(['5', '12'])
  await days.first().click()
  await button(customer, '02:00').click()
  await button(customer, '确定').click()
  await button(customer, '立即预约').click()
  await expect(top(customer).locator('.total')).toHaveText('￥680.5')
  await look(customer)
  await button(customer, '确认').click()
  await customer.locator('.van-dialog').getByRole('button', { name: '确认' }).click()
  await customer.frameLocator('iframe').getByRole('button', { name: '立即支付' }).click()
  await expect(top(customer).getByText('请选择预约时间')).toBeVisible()

  // What it costs changes at once, without an audit, for whoever comes next.
  const { serviceId } = service
  await page.goto(`/#/packages/me/skuManage/skuManage?serviceId=${serviceId}`)
  await top(page).getByText('大阳台').click()
  // The SKU opens for reading, and submitting is possible only after choosing to edit it.
  await expect(button(page, '提交')).toBeDisabled()
  await button(page, '更多').click()
  await page.getByRole('menuitem', { name: '编辑' }).click()
  // A leading zero does not pass the check of the price, so nothing is saved until it reads 720.
  await fill(page, '价格', '0720')
  await button(page, '提交').click()
  await expect(top(page).getByText('服务费用小数位仅须保留两位')).toBeVisible()
  await fill(page, '价格', '720')
  await button(page, '提交').click()
  const next = await openBeside(
    `/packages/service/workerProductDetail/workerProductDetail?serviceId=${serviceId}`,
    '13800000001',
  )
  await expect(top(next).getByText('￥720')).toBeVisible()
  // The paid order keeps the price of its moment, in hundredths: 680.5 became 68050 and stays so,
  // although the service now shows 720.
  expect(platform.world.serviceOrders.all()[0]).toMatchObject({ title: '阳台花园设计', fees: [{ amount: 68050 }] })
})

test('an edit changes what it shows, a switch stands as the server has it', async ({ open, platform }) => {
  const service = platform.world.services.all().find(({ workman: { member } }) => member.phone === workman)!
  // Noted before the edit: the form has to send back whatever was not changed just as it was.
  const { albumPics, booking, templateId, place, skus } = service
  const page = await open('/packages/me/releaseManage/releaseManage?role=workman', workman)
  await top(page).getByRole('textbox').fill(service.serviceName)
  await button(page, '搜索').click()
  const card = top(page).locator('.sale-card')
  await expect(card).toHaveCount(1)
  const onSale = card.getByRole('switch')
  platform.faults.set('/mall/service/putoff', { refuse: '稍后再试', times: 1 })
  await onSale.click()
  await expect(page.locator('.van-toast')).toHaveText('稍后再试')
  // A refused change must put the switch back to what the server still holds.
  await expect(onSale).toBeChecked()

  await card.getByRole('button', { name: '编辑' }).click()
  await expect(top(page).getByText('审核通过')).toBeVisible()
  // Waits until the form has loaded the two templates already chosen, before anything is changed
  // and submitted.
  await expect(field(page, '申请表配置').getByRole('checkbox', { checked: true })).toHaveCount(2)
  await fill(page, '标题', '厨房深度保洁')
  // The answer is lost: the form finds what was changed, and leads back all the same.
  await loseAnswer(page, '/mall/service/publish')
  await button(page, '提交').click()
  await look(page)
  await page.locator('.van-dialog').getByRole('button', { name: '确认' }).click()
  // The list still searches for the old title, which the renamed service no longer matches, so an
  // empty result is the right one here.
  await expect(top(page).getByText('没有符合条件的内容')).toBeVisible()
  expect(asWritten(service)).toMatchObject({ serviceName: '厨房深度保洁', albumPics, booking, templateId, place, skus })
})
