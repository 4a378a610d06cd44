/*
 * Orders services as a shopper, from the choice of a time to the payment, for several kinds: a
 * combination with forms, a visit at home, an examination, a bed and a room. The tests first walk
 * into the refusals, such as no time, a taken time or a missing form, and check that a refusal
 * leaves no half-made order behind. What was really sent is read from the log through `orders`,
 * and what came of it from the world. Some of them prepare a service or place a rival order in the
 * world, because the sample data does not bring about those situations by itself. The last two are
 * about what a page keeps through a login or a lost answer.
 */
import dayjs from 'dayjs'
import type { Page } from '@playwright/test'
import type { PlatformServer } from '../server/app'
import { expect, logIn, look, loseAnswer, test, top } from './app'

// Holds for all tests in here: the browser grants the position without asking and reports this
// point. The map choice and the district test build on it.
test.use({ permissions: ['geolocation'], geolocation: { latitude: 28.235, longitude: 112.931 } })
const shopper = '13800000001'
const button = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true })
const toast = (page: Page, text: string) => expect(page.locator('.van-toast')).toHaveText(text)
/**
 * Gives the bodies of all calls that tried to place an order, refused ones included, in the order
 * in which they were logged. A test can therefore tell a refusal by the server from one that the
 * page made without calling.
 */
const orders = ({ log }: PlatformServer) =>
  log.filter(call => call.path === '/mall/service/generate/order').map(call => call.body)
/**
 * The label has no leading zeros, so the fifth of March is 3月5日. The search stays inside the
 * sheet, as the page below it may show days of its own.
 */
const pickDay = (page: Page, day: dayjs.Dayjs) =>
  page
    .locator('.booking-sheet')
    .getByRole('button', { name: day.format('M月D日'), exact: true })
    .first()
    .click()
/**
 * Three steps: 确认 on the page, the same word again in the dialog, and the payment inside its
 * frame. Tests that expect the order itself to be refused do the first two by hand.
 */
async function payOrder(page: Page) {
  await button(page, '确认').click()
  await page.locator('.van-dialog').getByRole('button', { name: '确认' }).click()
  await page.frameLocator('iframe').getByRole('button', { name: '立即支付' }).click()
}

test('a combination is ordered for a free time, with its forms, and its workman reads them', async ({
  open,
  platform,
}) => {
  const { services, people, serviceOrders } = platform.world
  const service = services.all().find(({ isCombination }) => isCombination)!
  const page = await open(
    `/packages/service/workerProductDetail/workerProductDetail?serviceId=${service.serviceId}`,
    shopper,
  )
  await top(page).getByText('厨房保洁').click()

  // Somebody else has the first time of tomorrow, and nothing that is refused counts.
  const tomorrow = dayjs().add(1, 'day')
  await button(page, '立即预约').click()
  await toast(page, '请先预约时间')
  const sheet = page.locator('.booking-sheet')
  await pickDay(page, tomorrow)
  // A day without an hour is no time yet, so the same message has to come again.
  await button(page, '确定').click()
  await toast(page, '请先预约时间')
  await button(page, '09:00').click()
  await button(page, '确定').click()
  await toast(page, '预约已满，请重新选择')
  await button(page, '关闭').click()
  // The hour that was refused must not be kept as if it had been chosen: the page still asks for a
  // time.
  await expect(top(page).getByText('请选择预约时间')).toBeVisible()
  await top(page).getByText('请选择预约时间').click()
  await pickDay(page, tomorrow.add(1, 'day'))
  await button(page, '14:00').click()
  await button(page, '确定').click()
  await expect(sheet).toBeHidden()
  // Day and hour are joined by a comma on the page and in the call. The stored order has a space
  // there, hence the replacement further down.
  const time = `${tomorrow.add(1, 'day').format('YYYY-MM-DD')},14:00`
  await expect(top(page).getByText(time)).toBeVisible()

  await button(page, '立即预约').click()
  await toast(page, '请填写申请信息：入户信息表')
  // Bound to the form that is open, as both forms belong to the same page and could have fields of
  // similar names.
  const field = (label: string) => top(page).locator('.active-form .van-field').filter({ hasText: label })
  const submit = async () => {
    await button(page, '提交').click()
    await toast(page, '提交成功')
  }
  await top(page).getByText('入户信息表').click()
  await field('楼层').getByRole('textbox').fill('6层')
  await top(page).getByRole('radio', { name: '有电梯' }).click()
  await submit()
  await button(page, '立即预约').click()
  await toast(page, '请填写申请信息：看护/保洁清洗申请表')
  await top(page).getByText('看护/保洁清洗申请表').click()
  await field('联系人').getByRole('textbox').fill('林晓雨')
  await field('联系电话').getByRole('textbox').fill(shopper)
  await button(page, '选择位置').click()
  await page.getByText('岳麓区人民广场').click()
  const address = field('服务地址').getByRole('textbox')
  // Adds a building to the address that came from the map and does not replace it. The order
  // further down must still carry the point of that place.
  await address.fill(`${await address.inputValue()}5栋`)
  await submit()

  await button(page, '全部').click()
  for (const name of ['卫生间保洁', '玻璃清洗']) await top(page).getByRole('checkbox', { name }).click()
  await button(page, '确定').click()
  await button(page, '立即预约').click()
  await expect(top(page).getByText('服务订单确认')).toBeVisible()
  await expect(top(page).getByText(time)).toBeVisible()
  await top(page).getByText('入户信息表').click()
  await expect(field('楼层').getByRole('textbox')).toHaveValue('6层')
  await expect(top(page).getByText('服务地址')).toContainText('岳麓区人民广场')
  // Raises the first of the two chosen parts to 2 and leaves the second at 1. The call below has
  // the same numbers: `2 - index` gives 2 for index 0 and 1 for index 1.
  await button(page, '增加').first().click()
  await expect(top(page).locator('.total')).toHaveText('￥259.7')
  await payOrder(page)

  // The time is his now, and free for nobody.
  await expect(top(page).getByText('请选择预约时间')).toBeVisible()
  // Compared in full, so a further field in the call would fail the test. Amount and key are only
  // checked for their type.
  expect(orders(platform)).toEqual([
    {
      serviceId: service.serviceId,
      bookingTime: time,
      skus: service.skus.slice(1, 3).map(({ skuId }, index) => ({ skuId, quantity: 2 - index })),
      payAmount: expect.any(Number),
      orderKey: expect.any(String),
    },
  ])
  const placed = serviceOrders
    .all()
    .find(order => order.bookingTime === time.replace(',', ' ') && order.member === people.byPhone(shopper))
  expect(placed?.workman).toBe(service.workman)
  // One answer from each form: the floor comes from the first and the name from the second, so
  // neither form was lost on the way to the order.
  expect(placed?.answers?.map(({ value }) => value)).toEqual(expect.arrayContaining(['6层', '林晓雨']))

  // The point on the map holds for a door of that place, and not for another one.
  expect(placed?.site.lal).toMatch(/^28\./)
  await top(page).getByText('看护/保洁清洗申请表').click()
  await address.fill('韶山路1号')
  await submit()
  expect(platform.world.forms.given(service.serviceId, people.byPhone(shopper)!.id).at(-1)?.lal).toBe('')
})

test('who is visited at home chooses where, and the workman reads it', async ({ open, openBeside, platform }) => {
  const { services, people } = platform.world
  // The conditions pick a service that asks for neither a time nor a form, so that the address is
  // the one thing missing when it is ordered.
  const service = services
    .all()
    .find(
      service =>
        services.isOffered(service) &&
        service.servicePlace === 2 &&
        !service.templateId &&
        !service.isBooking &&
        !service.isTending &&
        !service.workman.closedFor,
    )!
  const customer = people.byPhone(shopper)!
  // Takes the addresses out of the member himself and keeps them for later. This must happen
  // before the page is opened, since `open` copies his addresses into the browser's storage.
  const addresses = customer.addresses.splice(0)
  const page = await open(
    `/packages/service/workerProductSkuDetail/workerProductSkuDetail?serviceId=${service.serviceId}&skuId=${service.skus[0].skuId}`,
    shopper,
  )
  await button(page, '立即预订').click()
  await look(page)
  await button(page, '确认').click()
  await toast(page, '请选择服务地址')
  await expect(top(page).getByText('暂无收货地址~')).toBeVisible()
  await button(page, '返回').click()

  // The same objects go back into the same list, so the ids that are compared below still hold.
  customer.addresses.push(...addresses)
  const office = addresses[1]
  await top(page).getByText('请选择服务地址').click()
  await top(page).getByText(office.phone).nth(1).click()
  await expect(top(page).locator('.address-text')).toContainText(office.phone)

  // The price has risen since it was read: nothing is ordered, and the page below tells the new one.
  service.skus[0].price = 4321
  await button(page, '确认').click()
  await page.locator('.van-dialog').getByRole('button', { name: '确认' }).click()
  await toast(page, '价格有变化，请重新下单')
  await expect(top(page).getByText('4321').first()).toBeVisible()
  await button(page, '立即预订').click()
  await top(page).locator('.address-text').click()
  await top(page).getByText(office.phone).nth(1).click()
  await payOrder(page)
  await expect(top(page).getByText('相关推荐')).toBeVisible()
  // Two calls in all: the one refused for its price, of which nothing more is asked, and the one
  // with the chosen address and the new price.
  expect(orders(platform)).toMatchObject([{}, { addressId: office.addressId, payAmount: 4321 }])

  const [{ orderId }] = platform.world.serviceOrders.all()
  const workman = await openBeside(
    `/packages/service/workermanOrderacceptanceDetail/workermanOrderacceptanceDetail?orderId=${orderId}`,
    service.workman.member.phone,
  )
  await expect(top(workman).getByText(office.detailAddress).first()).toBeVisible()
})

test('an examination is ordered with who comes to it, and its number stands in no address', async ({
  open,
  platform,
}) => {
  const { services } = platform.world
  const service = services.all().find(service => services.isOf(service, '入职体检'))!
  const page = await open(
    `/packages/service/workerProductSkuDetail/workerProductSkuDetail?serviceId=${service.serviceId}&skuId=${service.skus[0].skuId}`,
    shopper,
  )
  await top(page).locator('.day-chip').first().click()
  await look(page)
  // Forced, because Playwright would otherwise hold the tap back until the button counts as ready
  // for it. The test wants the tap on a day that cannot be booked, and the message that answers
  // it.
  await page
    .locator('.booking-sheet')
    .getByRole('button', { name: dayjs().format('M月D日'), exact: true })
    .click({ force: true })
  await toast(page, '不可预约今日')
  const day = dayjs().add(3, 'day')
  await pickDay(page, day)
  await button(page, '确定').click()

  const fill = (placeholder: string, text: string) => top(page).getByPlaceholder(placeholder).fill(text)
  await fill('请填写您的姓名', '林父')
  // As long as the number that is accepted below, so its length alone does not make it a valid
  // one.
  await fill('请输入您的手机号', '12345678901')
  await fill('请输入您的证件号', 'E12345678')
  await fill('请输入您的年龄', '61')
  await button(page, '确认').click()
  await expect(top(page).getByText('请输入正确的手机号')).toBeVisible()
  await fill('请输入您的手机号', '13900000000')
  await button(page, '未婚').click()
  await button(page, '确认').click()
  await toast(page, '请先勾选同意')
  await top(page).getByRole('checkbox').click()
  await button(page, '确认').click()
  await expect(top(page).getByText('服务订单确认')).toBeVisible()

  // Who thinks again does not get past the form, and finds it as he filled it in.
  await button(page, '返回').click()
  await button(page, '立即预约').click()
  await expect(top(page).getByPlaceholder('请输入您的证件号')).toHaveValue('E12345678')
  // Consent is asked for anew although the other fields were kept. Had the tick been kept too,
  // this tap would take it away and 确认 would be refused.
  await top(page).getByRole('checkbox').click()
  await button(page, '确认').click()

  // What he told is kept nowhere: after a reload he is asked again.
  await expect(top(page).getByText('服务订单确认')).toBeVisible()
  expect(page.url()).not.toContain('E12345678')
  // The details live in the page's memory alone, so the reload leads back to an empty form. They
  // are therefore typed again in full before the order can be paid.
  await page.reload()
  await fill('请填写您的姓名', '林父')
  await fill('请输入您的手机号', '13900000000')
  await fill('请输入您的证件号', 'E12345678')
  await fill('请输入您的年龄', '61')
  await button(page, '未婚').click()
  await top(page).getByRole('checkbox').click()
  await button(page, '确认').click()
  await expect(top(page).getByText('服务订单确认')).toBeVisible()
  await payOrder(page)
  await expect(top(page).getByText('可约时间')).toBeVisible()
  // Here the time is a day without an hour. `isMatrimony` is false because 未婚 was tapped.
  expect(orders(platform)).toMatchObject([
    {
      bookingTime: day.format('YYYY-MM-DD'),
      appointment: { name: '林父', phone: '13900000000', type: 1, carId: 'E12345678', sex: 0, isMatrimony: false },
    },
  ])
})

test('a bed is booked for a date that nobody else has, and one of it', async ({ open, platform }) => {
  const { services, people, serviceOrders, bills } = platform.world
  const service = services
    .all()
    .find(
      service =>
        services.isOf(service, '酒店民宿') &&
        service.booking?.configTimes &&
        service.skus[1] &&
        !service.workman.closedFor,
    )!
  const [{ skuId }, room] = service.skus
  // Makes the service a combination in the world, so that the second kind of room can be ticked in
  // the list of parts.
  service.isCombination = 1
  const { serviceId } = service
  // Gives "1,2,3" and so on up to 31: every day of the month can be booked, so the test does not
  // depend on the day on which it runs.
  service.booking!.configDates = Array.from({ length: 31 }, (_, day) => day + 1).join()
  const [taken, wanted] = [1, 2].map(days => dayjs().add(days, 'day'))
  const other = people.byPhone('13800000002')!
  // Books and pays for the same room as another member, directly in the world. It serves twice:
  // before the page is opened for the day that is shown as taken, and later for the day that the
  // shopper has already chosen.
  function order(day: dayjs.Dayjs) {
    const bookingTime = `${day.format('YYYY-MM-DD')},09:00`
    const { bill } = serviceOrders.submit(other, { serviceId, skus: [{ skuId: room.skuId, quantity: 1 }], bookingTime })
    bills.pay(bill!.billOrderId, other)
  }
  order(taken)
  const page = await open(
    `/packages/service/workerProductSkuDetail/workerProductSkuDetail?serviceId=${serviceId}&skuId=${skuId}`,
    shopper,
  )
  await button(page, '全部').click()
  await top(page).getByRole('checkbox', { name: room.skuData }).click()
  await button(page, '确定').click()
  await top(page).getByText('请选择预约时间').click()
  await look(page)
  await page
    .locator('.booking-sheet')
    .getByRole('button', { name: taken.format('M月D日'), exact: true })
    .first()
    .click({ force: true })
  await toast(page, '这一天已被预订')
  await pickDay(page, wanted)
  // The other member books 09:00 and the shopper 14:00. He is refused all the same, because a bed
  // is taken for the whole date and not for an hour.
  await button(page, '14:00').click()
  await button(page, '确定').click()
  await button(page, '立即预约').click()
  await expect(top(page).getByText('限购1件')).toBeVisible()
  await expect(button(page, '增加')).toHaveClass(/disabled/)

  // Somebody else was quicker.
  order(wanted)
  await look(page)
  await button(page, '确认').click()
  await page.locator('.van-dialog').getByRole('button', { name: '确认' }).click()
  await toast(page, '预约已满，请重新选择')
  // The refused time is dropped, and he has to choose again.
  await expect(top(page).getByText('请选择预约时间')).toBeVisible()
})

test('a room is booked by day and hour', async ({ open, platform }) => {
  const { services } = platform.world
  const service = services.all().find(service => services.isOf(service, 'KTV'))!
  // Attaches a form to the service, so that the room also asks for 入户信息表 before it is ordered.
  service.templateId = 'form-entry'
  const page = await open(
    `/packages/service/workerProductDetail/workerProductDetail?serviceId=${service.serviceId}&name=KTV`,
    shopper,
  )
  const day = dayjs().add(1, 'day')
  // The second tab is tomorrow, which is the day that the label below is built from.
  await top(page).getByRole('tab').nth(1).click()
  await button(page, '预定').first().click()
  await button(page, '立即支付').click()
  await toast(page, '请预约时间')
  await button(page, '10:30').click()
  await button(page, '立即支付').click()
  // `day.day()` counts from 0 for Sunday, and so do the characters: a Wednesday gives 3 and with
  // it 三. For a Wednesday on the fifth of March the label reads 3-5 周三-10:30.
  const label = `${day.format('M-D')} 周${'日一二三四五六'[day.day()]}-10:30`
  await expect(top(page).getByText(label)).toBeVisible()
  await button(page, '确认').click()
  await toast(page, '请填写申请信息：入户信息表')
  await top(page).getByText('入户信息表').click()
  await top(page).locator('.van-field').filter({ hasText: '楼层' }).getByRole('textbox').fill('6层')
  await top(page).getByRole('radio', { name: '有电梯' }).click()
  await button(page, '提交').click()
  await expect(button(page, '提交')).toBeHidden()
  // What he has told stays there, to be read and changed.
  await expect(top(page).getByText('已填写')).toBeVisible()
  // What he changes there goes with the order, also without a tap on 提交.
  await top(page).getByText('入户信息表').click()
  await top(page).locator('.van-field').filter({ hasText: '楼层' }).getByRole('textbox').fill('9层')
  await payOrder(page)
  await expect(top(page).getByText('相关推荐')).toBeVisible()
  // One call in all: the missing time and the missing form were both caught on the page, before
  // anything was sent.
  expect(orders(platform)).toMatchObject([
    { bookingTime: label, skus: [{ skuId: service.skus[0].skuId, quantity: 1 }] },
  ])
  // 9层 was typed after the form had been submitted with 6层. Finding it in the stored answers shows
  // that paying also sends an open change.
  expect(platform.world.serviceOrders.all().some(({ answers }) => answers?.some(({ value }) => value === '9层'))).toBe(
    true,
  )
})

test('a form that was answered earlier is so after a login, and what was typed before it stays', async ({
  open,
  platform,
}) => {
  const { serviceId, skus } = platform.world.services.all().find(({ isCombination }) => isCombination)!
  const page = await open(
    `/packages/service/workerProductSkuDetail/workerProductSkuDetail?serviceId=${serviceId}&skuId=${skus[0].skuId}`,
    shopper,
  )
  const field = (label: string) => top(page).locator('.active-form .van-field').filter({ hasText: label })
  await top(page).getByText('入户信息表').click()
  await field('楼层').getByRole('textbox').fill('6层')
  await top(page).getByRole('radio', { name: '有电梯' }).click()
  await button(page, '提交').click()
  await expect(top(page).getByText('已填写')).toBeVisible()

  // This ends the login for good: `open` leaves its mark in the session storage, which is not
  // cleared, so the reload does not write the token back.
  await page.evaluate(() => localStorage.clear())
  await page.reload()
  await top(page).getByText('看护/保洁清洗申请表').click()
  await field('联系人').getByRole('textbox').fill('林晓雨')
  await expect(top(page).getByText('已填写')).toHaveCount(0)
  // A visitor who asks for 客服 is sent to the login page, which makes this the way to log in from
  // here without leaving the half-filled form for good.
  await button(page, '客服').click()
  await logIn(page, shopper)
  // Exactly one: the form submitted earlier counts as filled in again, while the other holds typed
  // text that has not been sent.
  await expect(top(page).getByText('已填写')).toHaveCount(1)
  await expect(field('联系人').getByRole('textbox')).toHaveValue('林晓雨')
})

test('a district whose answer got lost is asked for again, and the known one stays', async ({ open, page }) => {
  // `page` is the very page that `open` uses, so the trap can be set before the first address is
  // loaded.
  await loseAnswer(page, '/mall/user/region?*')
  await open('/packages/service/searchService/searchService?isShowTab=1', shopper)
  await expect(page.getByText('网络异常')).toBeVisible()
  await top(page).getByText('找工匠').click()
  await button(page, '立即开启').click()
  await expect(top(page).getByText('岳麓区')).toBeVisible()

  // The first trap was spent on one call, so a second one is needed for the next page.
  await loseAnswer(page, '/mall/user/region?*')
  await page.goto('/#/packages/service/localhost/localhost')
  await expect(page.getByText('网络异常')).toBeVisible()
  // A failed question must not wipe out the district that is already stored.
  expect(await page.evaluate(() => localStorage.region)).toContain('430104')
})
