/*
 * Walks through the local service pages as a visitor does: by tabs, districts, dates and offers.
 * Many checks are made on the requests instead of the screen: asked() records what goes to the
 * list and top addresses, and each reading empties the record. Because of that, the order of
 * readings matters, and a reading can serve just to clear the past. Where special offers are
 * needed, a route replaces the server's list with altered copies of a real one.
 */
import type { Page } from '@playwright/test'
import { expect, hold, look, test, top } from './app'
import type { PageUrl } from '../src/core/pages'

/**
 * The page's name stands twice in its path. Region 430102 is 芙蓉区, the district the tests start
 * from; 岳麓区 is 430104.
 */
const category = (page: string, name: string) =>
  `/packages/localService/${page}/${page}?name=${name}&region=430102&regionText=芙蓉区` as PageUrl
/** What the page has asked the server for, since the last look. */
function asked(page: Page) {
  const calls: string[] = []
  page.on('request', request => {
    const { pathname, search } = new URL(request.url())
    // The first 14 characters are /mall/service/, so a call is kept as list?pageNum=1 and so on,
    // with its Chinese readable.
    if (/service\/(list|top)/.test(pathname)) calls.push(decodeURIComponent(pathname.slice(14) + search))
  })
  // splice(0) hands out all calls and leaves the same array empty for the listener to fill again.
  return () => calls.splice(0)
}

/** In the sheet that is open. */
const chooseDistrict = async (page: Page, name: string) => {
  // The third column holds the districts, after two wider levels.
  await page.locator('.van-picker-column').nth(2).getByText(name, { exact: true }).click()
  await page.getByRole('button', { name: '确认' }).click()
}

test('tabs and chips ask for the same offers again; another district shows its own, below the same best ones', async ({
  open,
  page,
}) => {
  // Listening begins before the page opens, or its first requests would be missed.
  const calls = asked(page)
  await open(category('labelScenicSpots', '景点游玩'))
  const screen = top(page)
  const offers = screen.locator('.service-card')
  await expect(offers.first()).toBeVisible()
  const first = 'list?pageNum=1&serveTypeName=景点游玩&region=430102'
  expect(calls()).toEqual([first, 'top?1=1&region=430102&serveTypeName=景点游玩'])
  // From far down another tab leads to the first of its offers.
  await offers.nth(9).scrollIntoViewIfNeeded()
  await screen.getByRole('tab', { name: '周边好去处' }).click()
  await expect(offers.first()).toBeInViewport()
  // Scrolling to the tenth offer asked for the second page: replace changes only the first match,
  // pageNum=1 into pageNum=2. This reading also clears the request made by the tab.
  expect(calls()[0]).toBe(first.replace('=1&', '=2&'))
  // Kept to compare after the change of district.
  const best = await screen.locator('.offers-block').first().innerText()
  expect(best).toContain('top 10')

  await screen.getByRole('tab', { name: '走进大自然' }).click()
  await expect(screen.getByRole('button', { name: '交通方便' })).toBeHidden()
  await screen.getByRole('tab', { name: '为您推荐' }).click()
  await screen.getByRole('button', { name: '交通方便' }).click()
  await expect(offers.first()).toBeVisible()
  // Two tabs and one chip, three requests, all equal to the very first: neither tab nor chip shows
  // in the query.
  expect(calls()).toEqual([first, first, first])

  await screen.getByText('芙蓉区').click()
  await chooseDistrict(page, '岳麓区')
  await expect(screen.locator('.area-choice')).toContainText('岳麓区')
  // The region becomes 430104, and only the list is asked for again, not the best offers.
  await expect.poll(calls).toEqual([first.replace('102', '104')])
  expect(await screen.locator('.offers-block').first().innerText()).toBe(best)

  // Exact, since top 10 contains top 1 as well.
  await screen.getByText('top 1', { exact: true }).click()
  await expect(page).toHaveURL(/workerProductDetail\?serviceId=\d+/)
  await expect(top(page).getByText(/^距您/)).toBeVisible()

  // Beside its buttons the mask of a long press is the card.
  await page.goBack()
  await expect(page).toHaveURL(/labelScenicSpots/)
  const card = screen.locator('.waterfall-card').first()
  await card.scrollIntoViewIfNeeded()
  await hold(page, card)
  await look(page)
  await card.click({ position: { x: 10, y: 10 } })
  await expect(page).toHaveURL(/workerProductDetail\?serviceId=\d+/)
  await page.goBack()
  // The mask of the long press must not be there again on coming back.
  await expect(page.getByText('不感兴趣')).toHaveCount(0)
})

test('a visitor finds a bath for his dog, from the index of all categories on', async ({ open, page }) => {
  await open('/packages/localService/allCategories/allCategories?region=430102&regionText=芙蓉区')
  await top(page).getByRole('button', { name: '宠物' }).click()
  // The encoded letters are 芙, the start of the district: the index passes its region on to the
  // category.
  await expect(page).toHaveURL(/labelPet\?region=430102&regionText=%E8%8A%99/)
  await expect(top(page).getByText('人气星店')).toHaveCount(1)
  // A coupon is taken on the spot.
  await top(page).getByRole('button', { name: '立即领取' }).click()
  await expect(top(page).getByRole('button', { name: '立即使用' })).toHaveCount(2)
  await look(page)
  await top(page).getByRole('button', { name: '洗澡' }).click()
  await look(page)
  await top(page)
    .getByText(/^洗澡・/)
    .first()
    .click()
  await expect(top(page).getByText('团购', { exact: true })).toBeVisible()
  await expect(top(page).getByRole('button', { name: '抢购' }).first()).toBeVisible()
})

test('blocks keep their place while their offers are on the way, and prices sort both ways', async ({
  open,
  page,
  platform,
}) => {
  // The best offers come 1500 ms late, which leaves time to measure the page without them.
  platform.faults.set('/mall/service/top', { delay: 1500, times: 1 })
  const calls = asked(page)
  await open(category('labelFitnessExercise', '运动健身'))
  const screen = top(page)
  const tabs = screen.getByRole('button', { name: '上新' })
  await expect(tabs).toBeVisible()
  // Measured while the block above is still waiting. The same box after the prices have come shows
  // that the block had kept room for them.
  const before = await tabs.boundingBox()
  await expect(screen.locator('.offers-block').getByText('￥').first()).toBeVisible()
  expect(await tabs.boundingBox()).toEqual(before)

  // Clears the calls made so far, so that each press below is answered by exactly one.
  calls()
  // The first press sorts from dear to cheap, the second turns it round.
  for (const sort of ['PRICEDOWN', 'PRICEUP']) {
    await screen.getByRole('button', { name: '价格' }).click()
    await expect.poll(calls).toEqual([expect.stringContaining(`sortType=${sort}`)])
  }
})

test('a page that slid in draws its pictures as small as by its own address', async ({ open, page }) => {
  await open('/packages/localService/allCategories/allCategories?region=430102')
  await top(page).getByRole('button', { name: '酒吧' }).click()
  const kind = top(page).locator('.kinds').getByRole('button', { name: '酒吧' })
  // Asked repeatedly, because the page is still sliding in and its box may be missing at first.
  await expect.poll(async () => (await kind.boundingBox())?.height).toBeLessThan(60)
})

test('a room is looked for from one day to another', async ({ open, page }) => {
  // Months count from 0, so this is 4 January 2027. Fixed before the page opens, it makes the 8th
  // a Friday and leaves the chosen days in the future.
  await page.clock.setFixedTime(new Date(2027, 0, 4, 9))
  await open(category('labelHotelHomestay', '酒店民宿'))
  const screen = top(page)
  await screen.getByText('入住时间').click()
  await look(page)
  // Exact, or 8 would also find 18 and 28.
  const day = (name: string) => page.locator('.van-calendar__day').getByText(name, { exact: true })
  await day('8').click()
  // One day is not yet a stay; the button waits for the second.
  await expect(page.getByRole('button', { name: '确定' })).toBeDisabled()
  await day('10').click()
  await page.getByRole('button', { name: '确定' }).click()
  // From the 8th to the 10th is two nights.
  await expect(screen.getByText('共2晚')).toBeVisible()
  await expect(screen.getByText('1月8日 周五')).toBeVisible()
  await look(page)
  await screen.getByText('我的位置').click()
  await chooseDistrict(page, '岳麓区')
  await expect(screen.locator('.stay-form')).toContainText('岳麓区')
  await expect(screen.locator('.service-card').first()).toBeVisible()
  // All that is found there are places to stay.
  await screen.getByRole('button', { name: '开始查找' }).click()
  // The encoded name is 酒店民宿, and the region is the district chosen last.
  await expect(page).toHaveURL(/workerProductDetailLabel\?name=%E9%85%92%E5%BA%97%E6%B0%91%E5%AE%BF&region=430104/)
})

test('an offer opens its own page, and one from the menu of a shop that shop', async ({ open, page, platform }) => {
  const { services } = platform.world
  const [whole] = services.all().filter(services.isPublic)
  // Two copies of one public offer. The second is given a shopId, and by that its card must lead
  // to the shop, with the offer's id along.
  const list = [
    { ...services.view(whole), serviceId: 1, serviceName: '洗衣粉' },
    { ...services.view(whole), serviceId: 2, serviceName: '盒饭', shopId: 17 },
  ]
  await page.route('**/mall/service/list*', route => route.fulfill({ json: { code: 200, data: { list, total: 2 } } }))
  await open(category('labelSupermarket', '超市便利'))
  for (const [name, url] of [
    ['洗衣粉', /workerProductDetail\?serviceId=1&/],
    ['盒饭', /localShop\?shopId=17&serviceId=2/],
  ] as const) {
    await top(page).locator('.service-card').filter({ hasText: name }).click()
    await expect(page).toHaveURL(url)
    await page.goBack()
    await look(page)
  }
})

test('all cars are those of the last search, whatever place was chosen since', async ({ open, page, platform }) => {
  const calls = asked(page)
  await open(category('labelCarRental', '租车'))
  await expect(top(page).locator('.service-card').first()).toBeVisible()
  await top(page).getByText('取车地点').click()
  await chooseDistrict(page, '岳麓区')
  await expect(top(page).locator('.rental-form')).toContainText('岳麓区')
  await top(page).locator('.service-card').nth(5).scrollIntoViewIfNeeded()
  // More cars are loaded by scrolling after the new district was chosen, yet no request may name
  // it before the search is pressed.
  await expect.poll(() => calls().some(call => call.includes('430104'))).toBe(false)
  // A refused search tells so and leaves a way to ask again.
  platform.faults.set('/mall/service/list', { refuse: '系统繁忙', times: 1 })
  await look(page)
  await top(page).getByRole('button', { name: '查询', exact: true }).click()
  await top(page)
    .getByRole('button', { name: /重试|重新/ })
    .click()
  await expect(top(page).locator('.service-card').first()).toBeVisible()
  // The refused search and its repetition, both for the new district.
  expect(calls().filter(call => call.includes('region=430104')).length).toBe(2)
})

test('a driver for a friend is called with a phone number that can be one', async ({ open, page }) => {
  await open(category('labelSubstituteDriving', '代驾'))
  await top(page).getByRole('tab', { name: '帮朋友叫' }).click()
  await look(page)
  const confirm = page.getByRole('button', { name: '确定' })
  // An empty field has a message of its own, different from that for a wrong number.
  await confirm.click()
  await expect(page.getByText('请输入手机号码')).toBeVisible()
  // Ten digits, one short of a mobile number.
  await page.getByPlaceholder('请输入手机号码').fill('1380000000')
  await confirm.click()
  await expect(page.getByText('请输入正确的手机号码')).toBeVisible()
  await page.getByPlaceholder('请输入手机号码').fill('13800000001')
  await page.getByText('我来支付', { exact: true }).click()
  await confirm.click()
  await expect(top(page).locator('.friend')).toHaveText('帮13800000001代叫|我来支付')
})

test('offers that leave something out stand beside the others, and one without an id leads nowhere', async ({
  open,
  page,
  platform,
}) => {
  const { services } = platform.world
  const [whole] = services.all().filter(services.isPublic)
  // Later spreads win: first the whole offer, then the gaps, last what the row gives. A row that
  // names no range therefore has none.
  const offer = (serviceName: string, given: object) => ({
    ...services.view(whole),
    ...{ serviceName, skus: null, range: null, servicePlace: 2 },
    ...given,
  })
  const list = [
    offer('带编号', { serviceId: 1, servicePlace: '2', range: '1.2km' }),
    offer('无编号', { serviceId: null, servicePlace: null }),
    offer('也没有编号', { serviceId: undefined }),
  ]
  await page.route('**/mall/service/list*', route => route.fulfill({ json: { code: 200, data: { list, total: 3 } } }))
  await open('/packages/localService/labelKeepCar/labelKeepCar?name=养车用车')
  const cards = top(page).locator('.service-row')
  await expect(cards).toHaveCount(3)
  // The price per person shows on the first and third card, whose place is 2, and not on the
  // second, whose place is null.
  await expect(cards.filter({ hasText: '￥99/人' })).toHaveCount(2)
  await expect(cards.filter({ hasText: '/人' })).toHaveCount(2)
  // Only the first card was given a range.
  await expect(cards.filter({ hasText: '距您' })).toHaveCount(1)
  // The card whose id is null: a click must leave the visitor on this page.
  await cards.nth(1).click()
  await look(page)
  await expect(page).toHaveURL(/labelKeepCar/)
})
