/*
 * Plays both sides of an invoice in two pages at once, the second opened with openBeside. In the
 * first test a buyer applies and a shop uploads; in the second the platform invoices orders and
 * the shop finds the result. The server's world supplies the orders to look for, so the tests rest
 * on its data and not on fixed ids. Each test is one long chain: later counts depend on what was
 * chosen or sent before.
 */
import type { Page } from '@playwright/test'
import { InvoiceStatus } from '../src/types/invoices'
import { expect, look, test, top } from './app'

const [shopper, promoted, administrator] = ['13800000001', '13800000006', '13800000009']
const picture = {
  name: '发票.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNkYPhfDwAChwGA60e6kgAAAABJRU5ErkJggg==',
    'base64',
  ),
}

async function choosePicture(page: Page) {
  await top(page).getByRole('button', { name: '添加' }).click()
  // The wait for the file chooser begins before the click that opens it; afterwards the event
  // could already have passed.
  const picker = page.waitForEvent('filechooser')
  await page.getByText('从相册中选择').click()
  await (await picker).setFiles(picture)
}
const button = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true })
/**
 * Not exact, because a tab's text carries a count behind its name.
 */
const tab = (page: Page, name: string) => top(page).getByRole('tab', { name })

test('a buyer asks for an invoice, withdraws, asks again with another phone, and saves what the shop uploads', async ({
  open,
  openBeside,
  platform: { world, faults },
}) => {
  // Triples the time allowed, for the many steps on two pages.
  test.slow()
  const [buyer, seller] = [shopper, promoted].map(phone => world.people.byPhone(phone)!)
  const asked = world.invoices.applications.find(
    ({ order, status }) =>
      order.memberId === buyer.id && order.shop.memberId === seller.id && status === InvoiceStatus.INVOICE_WAITING,
  )!
  // Withdrawn before the page opens, so that the order can be applied for again.
  world.invoices.withdraw(buyer, asked)
  const { id, sn, bill } = asked.order
  const page = await open(`/packages/me/orderDetail/orderDetail?billOrderId=${bill.billOrderId}&orderId=${id}`, shopper)
  const choose = async (name: string) => {
    await look(page)
    await button(page, '更多').click()
    await page.getByRole('menuitem', { name }).click()
  }

  await choose('申请发票')
  await button(page, '提交申请').click()
  await choose('查看发票')
  await button(page, '撤销').click()
  await page.getByRole('button', { name: '确认' }).click()

  await choose('申请发票')
  const phone = top(page).getByLabel('联系电话')
  await phone.fill('12345')
  await button(page, '提交申请').click()
  await expect(page.getByText('请输入正确联系方式')).toBeVisible()
  // A refused number stays in the field to be corrected.
  await expect(phone).toHaveValue('12345')
  await phone.fill('13912345678')
  await button(page, '提交申请').click()
  await choose('查看发票')
  await expect(button(page, '撤销')).toBeVisible()
  // The newest application stands first.
  expect(world.invoices.applications[0].header.billReceiverPhone).toBe('13912345678')

  const shop = await openBeside('/packages/mall/manageBillCenter/manageBillCenter?role=business', promoted)
  // The label is cut off and the rest read as a number: 已开票3 gives 3, and a bare label gives 0.
  const count = async (name: string) => Number((await tab(shop, name).textContent())!.replace(name, ''))
  await expect(tab(shop, '待开票')).toBeVisible()
  // Taken before the upload, as the start for the plus one and minus one below.
  const [done, waiting] = [await count('已开票'), await count('待开票')]
  await tab(shop, '待开票').click()
  await top(shop).locator('.card', { hasText: sn }).getByText('申请时间').click()
  // The connection drops once. Pressing the picture's name then sends the same file again, without
  // another choice.
  faults.set('/mall/oss/upload', { drop: true, times: 1 })
  await choosePicture(shop)
  await expect(top(shop).getByText('点击重传')).toBeVisible()
  await button(shop, picture.name).click()
  await expect(top(shop).getByText('点击预览')).toBeVisible()
  // A refused submission must keep the uploaded picture, so the second press needs no new upload.
  faults.set('/mall/order/apply/bill/update', { refuse: '请稍后再试', times: 1 })
  await button(shop, '确定').click()
  await expect(shop.getByText('请稍后再试')).toBeVisible()
  await expect(top(shop).getByText('点击预览')).toBeVisible()
  await button(shop, '确定').click()
  await expect(tab(shop, '已开票')).toContainText(String(done + 1))
  await expect(tab(shop, '待开票')).toContainText(String(waiting - 1))

  // The buyer's page was opened before the upload; it leaves the invoice and enters again to see
  // the new state.
  await top(page).getByRole('button', { name: '返回' }).click()
  await choose('查看发票')
  const download = page.waitForEvent('download')
  await button(page, '下载').click()
  expect((await download).suggestedFilename()).toMatch(/^发票-.+元\.\w+$/)
  await expect(page.getByText('下载成功')).toBeVisible()
})

test('the platform invoices chosen orders of two pages, which their shop finds, and which are gone from the choice', async ({
  open,
  openBeside,
  platform: { world },
}) => {
  test.slow()
  const { businessId } = world.people.byPhone(promoted)!.roleIds
  const { adminId } = world.people.byPhone(administrator)!.roleIds
  // Read before anything is invoiced; the places used below are positions in this list.
  const { supplies } = world.suppliedInvoices.waiting(adminId, businessId)[0]
  const page = await open('/packages/mall/manageBillCenterAdmin/manageBillCenterAdmin?role=admin', administrator)
  await top(page).getByText('湘味坊品牌').click()
  await button(page, '确定').click()
  await expect(page.getByText('请上传发票')).toBeVisible()

  await top(page).getByText('选择开票订单').click()
  const box = (place: number) => top(page).getByRole('checkbox', { name: supplies[place].sn })
  for (const place of [0, 1, 2]) await box(place).click()
  // Bringing the tenth order into view makes the list load its next page, where the twelfth
  // stands.
  await box(9).scrollIntoViewIfNeeded()
  await box(11).click()
  // Places 0, 1, 2 and 11 were ticked and 1 is taken back, which leaves three.
  await box(1).click()
  await button(page, '去开票').click()
  await expect(top(page).getByText(`已选择3/${supplies.length}`)).toBeVisible()

  // What was chosen before stands there again, and stays unticked once it was.
  await top(page).getByText('选择开票订单').click()
  // Now 0 and 11 remain, one from each loaded page.
  await box(2).click()
  await box(9).scrollIntoViewIfNeeded()
  await expect(box(11)).toBeChecked()
  await expect(box(2)).not.toBeChecked()
  await button(page, '去开票').click()
  await choosePicture(page)
  await expect(top(page).getByText('点击预览')).toBeVisible()
  await button(page, '确定').click()
  // The two invoiced orders are no longer offered.
  await expect(top(page).getByText(`共${supplies.length - 2}个订单`)).toBeVisible()

  const brand = await openBeside('/packages/mall/manageBillCenter/manageBillCenter?role=business', promoted)
  await tab(brand, '我的发票').click()
  await top(brand).getByText('等2个订单').first().click()
  await top(brand).getByText('开票时间').click()
  for (const place of [0, 11]) await expect(top(brand).getByText(supplies[place].sn)).toBeVisible()
  // Exactly the two chosen orders, and no card for those that were unticked.
  await expect(top(brand).locator('.card')).toHaveCount(2)
})
