/*
 * Follows activities from both sides: an administrator publishes and edits them and gives gifts,
 * while a guest fills in forms and joins. The first test keeps two pages open side by side and
 * reloads one where it has to see what the other did. The second starts from records that the test
 * server already holds and compares them after the edit. Both read the server's records through
 * platform.world to check what the pages can't show.
 */
import type { Page } from '@playwright/test'
import { expect, look, loseAnswer, test, top } from './app'
import { ActivityStatus } from '../src/types/activities'
import { addPicture, field } from './fields'

const shopper = '13800000001'
const administrator = '13800000009'

const button = (page: Page, name: string | RegExp) => top(page).getByRole('button', { name, exact: true })
/**
 * Searched on the whole page, and the last match is taken, for a page below may have a button of
 * that name too.
 */
const confirm = (page: Page) => page.getByRole('button', { name: '确认' }).last().click()
/**
 * Picks one entry in the chooser of a form field. The sheet is looked up on the page and not
 * inside the field, and :visible leaves out sheets that are closed but still in the document.
 */
async function choose(page: Page, label: string | RegExp, name: string | RegExp) {
  await field(page, label).locator('.choice-field button, .choice-pictures button').last().click()
  const sheet = page.locator('.chooser-sheet:visible')
  await look(page)
  await sheet.getByText(name).first().click()
  await sheet.getByRole('button', { name: '确定' }).click()
}

test('an activity is published, begun and joined form by form; its publisher reads the answers and gives a coupon', async ({
  open,
  openBeside,
  platform,
}) => {
  const { coupons, people } = platform.world
  const guest = people.byPhone(shopper)!
  const page = await open('/packages/me/activityAdmin/activityAdmin', administrator)
  // The kinds do not arrive with the form, but once their wheel is opened.
  platform.faults.set('/mall/user/serve/types', { refuse: '服务器繁忙', times: 1 })
  await button(page, '添加').click()
  await look(page)
  // Sent while still empty, to bring up the message about the description.
  await button(page, '提交').click()
  await expect(field(page, '活动描述')).toContainText('请详细描述活动内容，至少30个字')
  await field(page, '活动名称').getByRole('textbox').fill('江边晨跑')
  // With its punctuation this text has exactly 30 characters, the least that the message above
  // allows.
  await field(page, '活动描述')
    .locator('.ql-editor')
    .fill('每周六早上六点半在江边集合，一起慢跑五公里，跑完一起吃早饭。')
  await field(page, '分类').locator('.choice-field button').click()
  await look(page)
  await page.locator('.van-picker__confirm:visible').click()
  for (const form of ['亲子活动报名表', '安全信息表']) await top(page).getByText(form).click()
  await addPicture(page, '展示图')
  await addPicture(page, '图文详情')
  await button(page, '提交').click()
  // A locator searches anew at each use, so card still finds the activity after its state changes
  // and after the reload further down.
  const card = top(page).locator('.audited-card').filter({ hasText: '江边晨跑' })
  await expect(card).toContainText('活动未开始')
  // Somebody who does not tell where he is.
  const theirs = await openBeside('/packages/me/activityUser/activityUser', shopper)
  await top(theirs).getByText('江边晨跑').click()
  // The guest can open an activity that has not begun, but not join it.
  await expect(button(theirs, '活动未开始')).toBeDisabled()

  await card.getByRole('button', { name: '更多' }).click()
  await look(page)
  // exact keeps 开始 from also matching the longer 活动未开始.
  await page.getByText('开始', { exact: true }).click()
  await confirm(page)
  await expect(card).toContainText('活动进行中')

  // This page was loaded before the activity began and shows the new state after a reload.
  await theirs.reload()
  await button(theirs, '我要参与').click()
  const form = (name: string) => top(theirs).locator('.form').filter({ hasText: name })
  const answer = (name: string, label: string, text: string) =>
    form(name).getByRole('textbox', { name: label }).fill(text)
  await answer('亲子活动报名表', '联系人', '小雨妈妈')
  await answer('亲子活动报名表', '联系电话', '13912345678')
  await form('亲子活动报名表').getByRole('button', { name: '提交' }).click()
  // One of the two forms is sent, so half is done.
  await expect(top(theirs).getByText('50%')).toBeVisible()
  await button(theirs, /^确认/).click()
  // Joining is refused while a form is open, and the message names that form.
  await expect(theirs.getByText('请填写申请信息：安全信息表')).toBeVisible()
  // Leaving and coming back shows that the first form was kept by itself: it is marked as filled
  // in, and only the second is still to be answered.
  await theirs.goBack()
  await button(theirs, '我要参与').click()
  await expect(form('亲子活动报名表')).toContainText('已填写')
  await answer('安全信息表', '紧急联系人', '外婆')
  await answer('安全信息表', '紧急联系电话', '13812345678')
  // Set up before the click it is meant for. The form is sent with a single click, and the 50%
  // must still go away.
  await loseAnswer(theirs, '/mall/activeform/submit')
  await form('安全信息表').getByRole('button', { name: '提交' }).click()
  await expect(top(theirs).getByText('50%')).toBeHidden()
  // With both forms sent the same button now leads to a question, as the answers can be given only
  // once.
  await button(theirs, '确认').click()
  await expect(theirs.getByText('信息只能填写一次，请确认无误')).toBeVisible()
  await confirm(theirs)
  await expect(button(theirs, '已参与')).toBeDisabled()

  // The administrator's page still has the figures from before the guest joined.
  await page.reload()
  await card.getByText('1人参与').click()
  await top(page).getByText(guest.nickname).click()
  await expect(page.getByText('小雨妈妈')).toBeVisible()
  await expect(page.getByRole('button', { name: '拨打13912345678' })).toBeVisible()
  await page.getByRole('button', { name: '关闭' }).click()
  await button(page, '礼品').click()
  await button(page, '添加').click()
  await field(page, '礼品名称').getByRole('textbox').fill('晨跑早餐')
  await choose(page, '活动', '江边晨跑')
  await choose(page, '优惠券', /今日福利减8元/)
  await choose(page, '用户', guest.nickname)
  await button(page, '提交').click()
  const gift = top(page).locator('.audited-card').filter({ hasText: '晨跑早餐' })
  await gift.getByRole('button', { name: '查看' }).click()
  await expect(top(page).getByText(guest.nickname)).toBeVisible()
  // The gift must have put the coupon into the guest's wallet on the server, not merely into the
  // list on the page.
  expect(coupons.wallet(guest).map(({ coupon }) => coupon.name)).toContain('今日福利减8元')
})

test('an edited activity keeps its forms and pictures, and a gift for another one none of its guests', async ({
  open,
  platform,
}) => {
  const { activities } = platform.world
  // A record that is public and has not begun, so that the edit starts from an approved activity.
  const waiting = activities.records.find(
    one => one.onlineStatus === ActivityStatus.ACTIVITY_WAITING && activities.isPublic(one),
  )!
  // Copied out before the edit: waiting is the server's own record, whose name is seen to change
  // below, so comparing it with itself later would prove nothing.
  const { serviceName, templateId, albumPics, detailHtml, description } = waiting
  const page = await open(`/packages/me/addActivity/addActivity?serviceId=${waiting.id}`, administrator)
  await expect(top(page).getByText('审核通过')).toBeVisible()
  await field(page, '活动名称').getByRole('textbox').fill(`${serviceName}（加场）`)
  await button(page, '提交').click()
  // Waits for the save to reach the record; the comparison after it would otherwise pass on the
  // unedited one.
  await expect.poll(() => waiting.serviceName).toContain('加场')
  // The form was sent with just the name touched, so whatever it failed to load or send back would
  // show up here as changed.
  expect(waiting).toMatchObject({ templateId, albumPics, detailHtml, description })

  // A gift that has been given to somebody, so the form has a user to lose.
  const gift = activities.gifts.find(({ given }) => given.length)!
  // The other activity has participants of its own. An empty user field afterwards thus comes from
  // the change of activity, not from a lack of people to choose.
  const other = activities.records.find(one => one.id !== gift.serviceId && activities.participants(one).length)!
  await page.goto(`/#/packages/me/addGift/addGift?giftId=${gift.id}`)
  await button(page, '更多').click()
  await look(page)
  await page.getByText('编辑', { exact: true }).click()
  await expect(field(page, '用户').locator('img')).toHaveCount(1)
  await choose(page, /^活动$/, other.serviceName)
  // The user chosen before belongs to the former activity and must not be carried over.
  await expect(field(page, '用户').locator('img')).toHaveCount(0)
  // Sending now has to stop at the empty field, so no gift goes out without a user.
  await button(page, '提交').click()
  await expect(field(page, '用户')).toContainText('请选择用户')
})
