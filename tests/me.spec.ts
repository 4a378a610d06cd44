/*
 * Checks the personal page for visitors and for people with different roles: the way through the
 * login, open bills, earnings and the own face. What the page shows is compared with
 * platform.world, which is read again after a step when the server's state may have changed.
 * Refused calls show that the page keeps what it had until the server agrees.
 */
import { expect, logOut, test, top } from './app'

const allRounder = '13800000011'

test('a visitor is led to the login alone, and from there back to what he wanted', async ({ open, page }) => {
  await open('/pages/me/me')
  const me = top(page)
  await expect(me.getByRole('button', { name: '服务商' })).not.toContainText('去入驻')
  // Each way ends at the login, and one step back must give the same page again, ready for the
  // next.
  for (const way of ['头像', '服务商', '收货地址', '联系客服']) {
    await me.getByRole('button', { name: way }).click()
    await expect(top(page).getByText('欢迎登录')).toBeVisible()
    await page.goBack()
    await expect(me.getByText('点击登录')).toBeVisible()
  }
})

test('who needs help talks to customer service', async ({ open, page, platform }) => {
  await open('/pages/me/me', allRounder)
  await top(page).getByRole('button', { name: '联系客服' }).click()
  // The closing & makes the whole id count: without it, 12 would also match 123.
  await expect(page).toHaveURL(new RegExp(`senderId=${platform.world.people.byPhone('13800000009')!.roleIds.adminId}&`))
})

test('a bill leaves the stack once the server has cancelled it, and all go with their user', async ({
  open,
  page,
  platform,
}) => {
  await open('/pages/me/me', allRounder)
  const me = top(page)
  const bills = me.locator('.bill')
  const { id } = platform.world.people.byPhone(allRounder)!
  // Filters the server's bills afresh on each call, so a cancelled one drops out.
  const waiting = () => platform.world.bills.all().filter(bill => bill.memberId === id && bill.status === 'wait')
  const [first, second] = waiting()
  // Amounts are stored in hundredths, and just the whole yuan are compared: 1990 gives 19.
  const yuan = ({ amount }: typeof first) => String(Math.floor(amount / 100))
  // The last element is the top of the stack and shows the oldest entry of the waiting list.
  await expect(bills.last()).toContainText(yuan(first))

  const cancel = async (answer: string) => {
    await bills.last().getByRole('button', { name: '取消支付' }).click()
    await page.getByRole('button', { name: answer }).click()
  }
  // Three tries follow: one taken back in the dialog, one refused by the server and one that
  // succeeds. The bill may go after the third alone.
  await cancel('再考虑一下')
  platform.faults.set('/mall/bill/cancel', { refuse: '账单正在支付', times: 1 })
  await cancel('确认')
  await expect(page.getByText('账单正在支付')).toBeVisible()
  await expect(bills.last()).toContainText(yuan(first))
  await cancel('确认')
  await expect(bills.last()).toContainText(yuan(second))
  expect(waiting()).not.toContain(first)

  // The badge has to be seen first, or its absence after the logout would prove nothing.
  await expect(me.locator('.badge').first()).toBeVisible()
  await logOut(page)
  for (const gone of [bills, me.locator('.badge'), me.getByText('收益'), me.getByText('数据看板')])
    await expect(gone).toHaveCount(0)
  await expect(me.getByRole('button', { name: '我的关注' })).toHaveText('0我的关注')
})

test('earnings are shown when the user wants to see them, and as new as he wants', async ({
  open,
  openBeside,
  page,
  platform,
}) => {
  const merchant = await openBeside('/pages/me/me', '13800000007')
  await expect(merchant.getByRole('button', { name: '历史提现' })).toHaveText(/^历史提现[\d,]+\.\d\d$/)

  await open('/pages/me/me', allRounder)
  const card = top(page).locator('.profit')
  await expect(card.getByText('更新')).toBeVisible()
  await card.getByRole('button', { name: '账单' }).click()
  // While the amounts are hidden, a tap on the bills stays on this page; once they are shown, it
  // leads to the statistics.
  await expect(card.getByText('****')).toBeVisible()
  await card.getByRole('button', { name: '显示金额' }).click()
  const bills = card.getByRole('button', { name: '账单' })
  await expect(bills).toHaveText(/^账单[\d,]+\.\d\d$/)

  const asked = () => platform.log.filter(({ path }) => path === '/mall/user/profit').length
  const before = asked()
  platform.faults.set('/mall/user/profit', { refuse: '稍后再试' })
  await card.getByRole('button', { name: '刷新收益' }).click()
  await expect(page.getByText('稍后再试')).toBeVisible()
  // The tap asks the server exactly once, and the amounts from before survive the refusal.
  expect(asked()).toBe(before + 1)
  await expect(bills).toHaveText(/^账单[\d,]+\.\d\d$/)
  await bills.click()
  await expect(page).toHaveURL(/billStatistics\?allMount=\d/)
})

test('without a line the own face is the copy on the phone', async ({ open, page, platform }) => {
  const { icon } = platform.world.people.byPhone(allRounder)!
  // Puts a copy under the key of the face's url before the page starts, while the url itself is
  // blocked below.
  await page.addInitScript(key => (localStorage[key] = '/static/logo.png'), `savedPictures ${icon}`)
  await page.route(`**${icon}`, route => route.abort())
  await open('/pages/me/me', allRounder)
  await expect(top(page).getByRole('button', { name: '头像' }).locator('img')).toHaveAttribute(
    'src',
    '/static/logo.png',
  )
})
