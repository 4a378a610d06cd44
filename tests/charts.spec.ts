/*
 * Holds the charts of the statistics pages against what was chosen, tapped or answered. Expected
 * figures come from the card itself at an earlier moment, from the answers that the browser
 * received, or from the world. Routes delay or cut off single requests, to show what stands on the
 * page meanwhile. Waiting for a request or an answer is set up before the action that causes it,
 * since it would otherwise be missed.
 */
import { expect, fingerOn, look, test, top } from './app'

const [workman, brand, administrator] = ['13800000004', '13800000006', '13800000009']

test('figures of a period never stand under the word of another', async ({ open, page }) => {
  // The answers come in the wrong order.
  await page.route(/da\/general\/board.*timeScope=2/, async route => {
    // The answer is fetched at once and only its delivery waits. In these 2.5 seconds the next
    // period is chosen and answered.
    const response = await route.fetch()
    await new Promise(resolve => setTimeout(resolve, 2500))
    await route.fulfill({ response })
  })
  await open('/packages/me/statistic/statistic?role=admin', administrator)
  const card = top(page).locator('.metric', { hasText: '交易额' })
  await expect(card).toContainText('今日')
  const today = await card.innerText()

  for (const period of ['近七天', '近1月']) {
    await top(page).getByLabel('筛选').click()
    await look(page)
    await page.getByRole('button', { name: period }).click()
    const answered = page.waitForRequest(/da\/general\/board.*timeScope/)
    await page.getByRole('button', { name: '确定' }).click()
    // The period travels as timeScope alone, without dates of its own.
    expect((await answered).url()).not.toContain('startTime')
    // The answer is still held back, so the card has to keep both the old word and the old
    // figures.
    if (period === '近七天') expect(await card.innerText()).toBe(today)
    await look(page)
  }
  await expect(card).toContainText('近1月')
  await expect(top(page).getByText('近1月交易额（右轴）')).toBeVisible()
  const month = await card.innerText()
  // As long as the delay above, so that the late answer has arrived by now. It must not replace
  // the figures of the period chosen last.
  await page.waitForTimeout(2500)
  expect(await card.innerText()).toBe(month)

  await top(page).getByRole('button', { name: '交易量' }).click()
  await look(page)
  await page.getByRole('button', { name: '订单量' }).click()
  await expect(top(page).getByText('近1月订单量（右轴）')).toBeVisible()
  await top(page).getByRole('button', { name: '岳麓区' }).click()
  await expect(top(page).getByRole('heading', { name: '岳麓区' })).toBeVisible()
  await expect(top(page).getByText('入驻情况')).toBeVisible()
})

test('a workman taps his second-best service and reads which it is', async ({ open, page, platform }) => {
  await open('/packages/me/serverOrderStatistics/serverOrderStatistics', workman)
  const bars = top(page).locator('.chart-card', { hasText: '服务TOP10排名' })
  const rank = bars.locator('svg text').getByText('2', { exact: true }).last()
  await expect(rank).toBeVisible()
  await look(page)
  // Scrolling comes before measuring: the box is given relative to the window, and a later scroll
  // would make the click miss.
  await bars.scrollIntoViewIfNeeded()
  const { x, y, width } = (await rank.boundingBox())!
  const answered = page.waitForResponse(/service\/pub\/detail/)
  // Above the bar: the whole column counts.
  await page.mouse.click(x + width / 2, y - 60)
  const { data } = await (await answered).json()
  await expect(page.getByText(data.serviceName)).toBeVisible()
  // The detail that was answered has to be a service of this very workman.
  expect(platform.world.services.byId(data.serviceId).workman.member.phone).toBe(workman)
})

test('the ring names what is tapped, and a chart that failed is asked for again', async ({ open, page }) => {
  let isDown = true
  // The flag is read at each request, so this one route first cuts the connection and later lets
  // the same request through.
  await page.route('**/mall/order/time/group*', route => (isDown ? route.abort() : route.continue()))
  await open('/packages/me/orderStatistics/orderStatistics?role=business', brand)
  const ring = top(page).locator('.chart-card', { hasText: '订单统计' })
  await expect(ring.locator('.middle')).toContainText('已发货')
  await ring.getByRole('button', { name: '已完成' }).click()
  await expect(ring.locator('.middle')).toContainText('已完成')

  const trend = top(page).locator('.chart-card', { hasText: '交易走势' })
  await expect(trend.getByText('没有加载成功')).toBeVisible()
  isDown = false
  await trend.getByRole('button', { name: '重新加载' }).click()
  await expect(trend.locator('svg')).toBeVisible()
})

test('a curve that is moved tells the figures of the area on which the finger ends, and stays there', async ({
  open,
  page,
}) => {
  // The pattern ends after selectType=1, so a request with further parameters is not taken for
  // this one.
  const answered = page.waitForResponse(/da\/general\/trend\?selectType=1$/)
  await open('/packages/me/statistic/statistic?role=admin', administrator)
  const { categories, series } = (await (await answered).json()).data
  const chart = top(page).locator('.chart-card', { hasText: '交易量' })
  await expect(chart.locator('svg text').getByText('望城区')).toBeVisible()
  const { x, y } = (await chart.locator('.canvas').boundingBox())!
  const touch = await fingerOn(page)
  await touch('touchStart', x + 250, y + 80)
  // Eight steps of 23.75 are 190 pixels to the left, from x + 250 to x + 60, at the same height.
  for (let step = 1; step <= 8; step++) {
    await touch('touchMove', x + 250 - step * 23.75, y + 80)
    await page.waitForTimeout(30)
  }
  await touch('touchEnd')
  await expect(chart.locator('svg text').getByText('长沙县')).toBeVisible()
  await look(page)
  // The text splits into area, a second word that is skipped, and the total.
  const [area, , total] = (await chart.locator('.canvas > div').last().innerText()).split(/\s+/)
  // The total loses its comma, 12,345 becoming 12345, and is compared with the value at the place
  // that the area has among the categories.
  expect(Number(total.replace(',', ''))).toBe(series[0].data[categories.indexOf(area)])

  await chart.getByRole('button', { name: '交易量' }).click()
  await look(page)
  await page.getByRole('button', { name: '订单量' }).click()
  await expect(top(page).getByText('今日订单量（右轴）')).toBeVisible()
  // 长沙县 came into view by the move, so seeing it under the other figure shows that the chart did
  // not jump back.
  await expect(top(page).locator('svg text').getByText('长沙县')).toBeVisible()
})
