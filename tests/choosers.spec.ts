/*
 * Drives choosers, wheels, forms and bottom sheets in a real page and checks them against the
 * platform behind it. A test opens a named piece through openPiece, with its starting values
 * packed into the same string, and works it by the texts and roles a user would find. What comes
 * of it is read in two places: the JSON that the piece prints on the page, and platform.log, which
 * tells whether a call arrived. Faults and changes to platform.world are set up before the tap
 * that is to meet them, as a tap sends its request at once.
 */
import type { Page } from '@playwright/test'
import type { PlatformServer } from '../server/app'
import { expect, galleryTest as test, look, top } from './app'

const everybody = '13800000011'
/**
 * The label must match in full: a cell that shows 新芙蓉贸易有限公司 contains 公司 as well and would
 * otherwise be taken for the field of that name.
 */
const line = (page: Page, label: string) =>
  top(page)
    .locator('.van-cell')
    .filter({ has: page.getByText(label, { exact: true }) })
/**
 * The look-up runs anew at each use, so one locator serves whichever sheet is open, and toBeHidden
 * holds once none is left.
 */
const sheet = (page: Page) => page.locator('.van-popup--bottom:visible')
/**
 * Gives the calls logged up to this moment and does not wait. Where a call may still be on its
 * way, the caller has to wrap this in expect.poll.
 */
const asked = (platform: PlatformServer, path: string) => platform.log.filter(call => call.path === path)

test('one record is chosen: found on a later page, cleared by a second tap, cancelled in silence', async ({
  openPiece,
  platform,
}) => {
  const { people, qualifications } = platform.world
  const own = qualifications.companies.records.filter(({ memberId }) => memberId === people.byPhone(everybody)!.id)
  // The member's last record is handed over as the chosen one, so its name has to be found beyond
  // the first page of the list.
  const last = own.at(-1)!
  const page = await openPiece(`choosers&last=${last.id}`, everybody)
  const field = line(page, '公司').getByRole('button')
  await expect(field).toHaveText(last.qualiName)
  // Lists in which nothing is chosen wait until they are opened.
  expect(asked(platform, '/mall/user/my/shops')).toEqual([])

  await field.click()
  await sheet(page).getByText(own[0].qualiName).click()
  await sheet(page).getByRole('button', { name: '取消' }).click()
  await expect(sheet(page)).toBeHidden()
  await expect(field).toHaveText(last.qualiName)
  // The reports are printed as JSON that begins with the kind, so this start being absent shows
  // that cancelling reported nothing.
  await expect(page.getByText('["company"')).toHaveCount(0)

  await field.click()
  // The tick from before the cancel is still in the sheet, although the field kept its old value.
  // The next tap is therefore the second one on the same radio, and clears it.
  await expect(sheet(page).getByRole('radio', { name: own[0].qualiName })).toBeChecked()
  await sheet(page).getByText(own[0].qualiName).click()
  await sheet(page).getByRole('button', { name: '确定' }).click()
  // A cleared choice is still a report, with empty strings in place of the record's values, and
  // the field falls back to its prompt.
  await expect(page.getByText('["company","","",""]')).toBeVisible()
  await expect(field).toHaveText('请选择')
})

test('a list that found no line is told of, and is there once the line is back', async ({ openPiece, context }) => {
  const page = await openPiece('choosers', everybody)
  // What the piece loads by itself must be done before the line is cut, so that the failure
  // belongs to the tap that follows.
  await page.waitForLoadState('networkidle')
  const search = () => sheet(page).getByRole('button', { name: '搜索' }).click()
  // The first time its file is missing too.
  for (const ask of [() => line(page, '公司').getByRole('button').click(), search]) {
    await context.setOffline(true)
    await ask()
    await expect(page.locator('.van-toast')).toHaveText('网络异常，请稍候再试')
    // Nothing is tapped after this, so the rows have to arrive without the user asking again.
    await context.setOffline(false)
    await expect(sheet(page).getByRole('radio').first()).toBeVisible()
    // The second round expects the same words. A toast left over from the first would satisfy it
    // before the search had failed.
    await expect(page.locator('.van-toast')).toBeHidden()
  }
})

test('several are ticked: the newest search wins, ticks outlive it, and both buttons report them', async ({
  openPiece,
  platform,
}) => {
  const path = '/mall/product/list'
  const article = platform.world.school.articles.find(({ goodsIds }) => goodsIds.length === 4)!
  // The array turns into text with commas, so the four ids travel in one parameter.
  const page = await openPiece(`choosers&article=${article.id}&goods=${article.goodsIds}`, everybody)
  // The form does not know what the article is tied to: the server does.
  await expect(line(page, '关联商品').getByRole('button', { name: '预览' })).toHaveCount(4)
  const { name } = platform.world.goods.byId(article.goodsIds[0])!
  await expect(line(page, '已知编号')).toContainText(name)
  // One unreadable record must not take the others with it.
  await page.route(`**${path}?*`, async route => {
    const reply = await route.fetch()
    const body = await reply.json()
    // Only the first record of a reply is spoilt, with JSON that breaks off. The condition lets an
    // empty list through, which the search for nothing further down depends on.
    if (body.data?.list[0]) body.data.list[0].spuData = '[{"key'
    await route.fulfill({ response: reply, json: body })
  })
  await line(page, '活动福利').getByRole('button', { name: '选择' }).click()
  const rows = sheet(page).getByRole('checkbox', { name: '￥' })
  await rows.nth(0).click()
  await rows.nth(1).click()
  // Bringing the last row into view makes the list fetch its next page. Index 10 is the eleventh
  // row, so more than ten must be there before it can be tapped.
  await rows.last().scrollIntoViewIfNeeded()
  await expect.poll(() => rows.count()).toBeGreaterThan(10)
  await rows.nth(10).click()
  // Rows 0, 1 and 10 already make three, so this fourth tick is refused with a message and the box
  // stays empty.
  await rows.nth(11).click()
  await expect(page.getByText('最多选择3项')).toBeVisible()
  await expect(rows.nth(11)).not.toBeChecked()
  const ticked = await rows.nth(10).locator('.name').innerText()

  const search = async (keywords: string) => {
    await sheet(page).getByPlaceholder('请输入关键字搜索').fill(keywords)
    await sheet(page).getByRole('button', { name: '搜索' }).click()
  }
  // The delay is spent on one call, the search that finds nothing. The search after it is answered
  // at once and so overtakes it.
  platform.faults.set(path, { delay: 600, times: 1 })
  // Listening starts before the search is sent, or its reply could pass unnoticed. The keywords
  // are encoded as they appear in the address.
  const late = page.waitForResponse(reply => reply.url().includes(encodeURIComponent('没有这样的商品')))
  await search('没有这样的商品')
  // The first search must have reached the platform before the second is typed, otherwise the
  // delay could fall on the wrong one.
  await expect.poll(() => asked(platform, path).at(-1)!.query.keywords).toBe('没有这样的商品')
  await search(ticked)
  await expect(rows.first()).toBeChecked()
  await late
  // The same check as before the late reply: now it shows that the empty result did not replace
  // the newer one.
  await expect(rows.first()).toBeChecked()

  await sheet(page).getByText('已选').click()
  // The list is still narrowed to one name, yet the view of what is chosen holds the ticks from
  // both pages.
  await expect(rows).toHaveCount(3)
  await sheet(page).getByRole('button', { name: '取消' }).click()
  // Unlike the choice of one record, cancelling reports here too: the three ids arrive, with false
  // as the last value.
  await expect(page.getByText(/^\["product",\["\d+","\d+","\d+"\],false\]$/)).toBeVisible()
  await expect(line(page, '活动福利').getByRole('button', { name: '预览' })).toHaveCount(3)

  await line(page, '可用店铺').getByText('不限/全选').click()
  await expect(sheet(page).getByRole('checkbox').last()).toBeChecked()
  await sheet(page).getByRole('button', { name: '确定' }).click()
  // An unlimited choice is reported as the word All, not as a list of the ids that happened to be
  // loaded.
  await expect(page.getByText('["shop","All"]')).toBeVisible()
})

test('the columns of a tree follow the choice, a month ends with its last day, clearing gives 0', async ({
  openPiece,
}) => {
  const page = await openPiece('picker', everybody)
  const column = (place: number) => sheet(page).locator('.van-picker-column').nth(place)
  // Waits until the sheet is gone, because the locator takes any visible one: a sheet still
  // closing could be mistaken for the next.
  const confirm = async () => {
    await sheet(page).getByText('确认').click()
    await expect(sheet(page)).toBeHidden()
  }
  await page.getByText('选择分类').click()
  await column(0).getByText('蔬菜').click()
  // The text of a column is that of its entries run together, here 叶菜 and 根茎, so this also shows
  // that no entry of another branch is left.
  await expect(column(1)).toHaveText('叶菜根茎')
  await column(1).getByText('根茎').click()
  await expect(column(2)).toHaveText('莲藕')
  // The third column is not touched: its one entry, 莲藕, counts as chosen, and the report ends in
  // 321.
  await confirm()
  await expect(page.getByText(',321]')).toBeVisible()
  await page.getByText('选择分类').click()
  await column(0).getByText('鲜花').click()
  // A branch without children empties the columns after it, and the choice then ends at the first
  // level, with 2. An id left from the earlier choice would show up here.
  await expect(column(1)).toBeEmpty()
  await confirm()
  await expect(page.getByText(',2]')).toBeVisible()

  await line(page, '日期').getByText('2024-01-31').click()
  await column(1).getByText('02月').click()
  await confirm()
  // February has no 31st, so the day falls back to the last one there is. In 2024, a leap year,
  // that is the 29th.
  await expect(line(page, '日期')).toContainText('2024-02-29')
  await line(page, '证件').getByRole('button', { name: '清除' }).click()
  // The cleared field reports the number 0, not an empty string, and the date chosen before stays
  // as it was.
  await expect(page.getByText(/^\["2024-02-29","",0,/)).toBeVisible()
})

test('a record is changed only when it has loaded, after a warning, and only a success leads back', async ({
  openPiece,
  platform,
}) => {
  const { accounts, companies } = platform.world.qualifications
  const passed = companies.records.find(
    ({ memberId, verifyStatus }) => memberId === platform.world.people.byPhone(everybody)!.id && verifyStatus === 1,
  )!
  const saved = () => asked(platform, '/mall/user/add/company')
  const page = await openPiece('edit-form', everybody)
  await expect(line(page, passed.qualiName)).toBeVisible()
  // Refuses the first loading of the record alone. The page then has to show the message and offer
  // no submit button, since there is nothing loaded to change.
  platform.faults.set('/mall/user/my/company', { refuse: '请稍候', times: 1 })
  await top(page).getByText(passed.qualiName).click()
  await expect(top(page).getByText('请稍候')).toBeVisible()
  await expect(top(page).getByText('提交')).toHaveCount(0)
  await top(page).getByRole('button', { name: '重新加载' }).click()
  await expect(top(page).getByText('审核通过')).toBeVisible()
  const name = top(page).getByPlaceholder('请填写企业名称')
  // A loaded record is shown locked. It opens for typing once 编辑 is chosen from the menu.
  await expect(name).not.toBeEditable()

  const choose = async (action: string) => {
    await top(page).getByRole('button', { name: '更多' }).click()
    await page.locator('.van-popover').getByText(action).click()
  }
  // Fits only a form whose fields are in order, as it waits for the warning. The faulty form below
  // is therefore submitted by its button directly.
  const submit = async (answer: string) => {
    await top(page).getByRole('button', { name: '提交' }).click()
    await expect(page.getByText('修改后将重新审核')).toBeVisible()
    await page.getByRole('button', { name: answer }).click()
  }
  await choose('编辑')
  await name.fill('')
  await top(page).getByPlaceholder('请填写社会信用代码').fill('123')
  await top(page).getByRole('button', { name: '提交' }).click()
  await expect(top(page).getByText('请填写企业名称', { exact: true })).toBeVisible()
  await expect(top(page).getByText('请正确填写18位社会信用代码')).toBeVisible()
  // Both messages come from the page itself: with a field empty and a code of three characters, no
  // call goes out.
  expect(saved()).toEqual([])

  await name.fill('新芙蓉贸易有限公司')
  await top(page).getByPlaceholder('请填写社会信用代码').fill(passed.qualificationNo)
  await submit('取消')
  platform.faults.set('/mall/user/add/company', { refuse: '名称已被占用', times: 1 })
  await submit('确认')
  await expect(page.getByText('名称已被占用')).toBeVisible()
  await expect(name).toHaveValue('新芙蓉贸易有限公司')
  // One call, the refused one. The submission answered with 取消 just before has left no trace in
  // the log.
  expect(saved()).toHaveLength(1)
  await submit('确认')
  // The fault is used up, so this time the change is saved, and the list is back with the new name
  // in it.
  await expect(line(page, '新芙蓉贸易有限公司')).toContainText('2')

  // Nothing rests on it any more.
  for (const shop of platform.world.shops.records) if (shop.companyId === passed.id) shop.companyId = 0
  for (const account of accounts.records) if (account.relQualId === passed.id) account.relQualId = undefined
  await top(page).getByText('新芙蓉贸易有限公司').click()
  await choose('删除')
  await page.getByRole('button', { name: '确认' }).click()
  // The list is awaited by something it does show. The absence checked next would also be true of
  // a page that is still changing.
  await expect(top(page).getByText('添加公司')).toBeVisible()
  await expect(top(page).getByText('新芙蓉贸易有限公司')).toHaveCount(0)
})

test('fields that are open at once keep the question, and a closed record can only be looked at', async ({
  openPiece,
  platform,
}) => {
  const { companies } = platform.world.qualifications
  const { id } = companies.records.find(
    ({ memberId, verifyStatus }) => memberId === platform.world.people.byPhone(everybody)!.id && verifyStatus === 1,
  )!
  const page = await openPiece(`company-form&open=1&id=${id}`, everybody)
  const name = top(page).getByPlaceholder('请填写企业名称')
  // The record has to be loaded before the name is filled in, so that the typing changes it rather
  // than coming before it.
  await expect(top(page).getByText('审核通过')).toBeVisible()
  await name.fill('新芙蓉贸易有限公司')
  await top(page).getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('修改后将重新审核')).toBeVisible()
  await page.getByRole('button', { name: '取消' }).click()
  expect(asked(platform, '/mall/user/add/company')).toEqual([])

  await page.goto(`/#/packages/me/setting/setting?piece=company-form&open=1&closed=1&id=${id}`)
  // A goto that changes only what follows the # does not load the document again, so the reload is
  // what starts the piece afresh with closed=1.
  await page.reload()
  await expect(top(page).getByText('审核通过')).toBeVisible()
  // Both open=1 and closed=1 are given: closed wins, and the menu that leads to editing is gone as
  // well.
  await expect(name).not.toBeEditable()
  await expect(top(page).getByRole('button', { name: '更多' })).toHaveCount(0)
})

test('what is typed in a sheet reaches the page by its button alone, and survives a refusal', async ({
  openPiece,
  platform,
}) => {
  const page = await openPiece('sheets', everybody)
  const record = page.locator('.stored')
  // Kept as it stands before any typing, to compare with after the sheet is closed without its
  // button.
  const before = (await record.textContent())!
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
  const name = sheet(page).getByPlaceholder('请输入名称')
  const part = sheet(page).getByPlaceholder('请输入配件名')

  await press('修改')
  await name.fill('中号')
  await part.fill('袋子')
  await press('关闭')
  await expect(sheet(page)).toBeHidden()
  await expect(record).toHaveText(before)
  await press('修改')
  // The sheet starts again from the stored values, so 中号 and 袋子 from the abandoned attempt must
  // not come back.
  await expect(name).toHaveValue('小号')
  await expect(part).toHaveValue('盒子')
  await name.fill('')
  await press('确定')
  // This finds the message and not the field, since getByText does not look at placeholders.
  await expect(sheet(page).getByText('请输入名称')).toBeVisible()
  await name.fill('大号')
  await part.fill('袋子')
  // The keyboard's own key leads from field to field, and after the last one to the button.
  await name.press('Enter')
  await expect(name).not.toBeFocused()
  await expect(sheet(page)).toBeVisible()
  // 确定 is not pressed in this round: Enter in the last field has to store the record, and the
  // price nobody touched stays 32.9.
  await part.press('Enter')
  await expect(record).toHaveText('{"name":"大号","price":"32.9","parts":[{"name":"袋子"}]}')

  const path = '/mall/product/shop/add/freight'
  const freight = sheet(page).getByPlaceholder('请填写运费名称')
  platform.faults.set(path, { refuse: '名称已被占用', times: 1 })
  await press('添加运费')
  await freight.fill('省外')
  await press('确定')
  await expect(page.getByText('名称已被占用')).toBeVisible()
  await expect(freight).toHaveValue('省外')
  await press('确定')
  await expect(sheet(page)).toBeHidden()
  // The refused call and its repetition make two. The sheet kept what was typed, so nothing had to
  // be entered again.
  expect(asked(platform, path)).toHaveLength(2)
})

test('what is done less often asks first, and a sheet on the bar leaves the bar free', async ({ openPiece }) => {
  const page = await openPiece('kit', everybody)
  const entry = (name: string) => page.locator('.van-popover').getByText(name)
  const bar = page.locator('.bottom-bar')
  await bar.getByRole('button', { name: '更多' }).click()
  await entry('已结束').click()
  // 更多 is not tapped again in between, so the popover has to stay open after 已结束 for this entry to
  // be reachable.
  await entry('删除').click()
  await expect(page.getByText('确认删除?')).toBeVisible()
  await expect(page.locator('.van-toast')).toHaveCount(0)
  await page.getByRole('button', { name: '确认' }).click()
  await expect(page.locator('.van-toast')).toHaveText('已删除')
  await bar.getByRole('button', { name: '购物车' }).click()
  await expect(sheet(page)).toBeVisible()
  await look(page)
  // A click waits until its target can receive it, so a sheet lying over the bar would make this
  // fail instead of closing the sheet.
  await bar.getByRole('button', { name: '购物车' }).click()
  await expect(sheet(page)).toBeHidden()
})

test('what is typed into stays above the keyboard', async ({ openPiece }) => {
  const page = await openPiece('company-form', everybody)
  const last = page.getByPlaceholder('请填写法人代表')
  await last.click()
  // Stands in for the keyboard: the window gets lower while the field has the focus.
  await page.setViewportSize({ width: 390, height: 400 })
  await expect(last).toBeInViewport({ ratio: 1 })
  const bar = (await page.locator('.pagefooter-cpn > div').boundingBox())!
  // Being in the viewport is not enough, as the bar at the foot could cover the field. Its top
  // must lie more than 20 pixels above that of the bar; the poll allows for scrolling.
  await expect.poll(async () => (await last.boundingBox())!.y + 20 < bar.y).toBe(true)
})

test('what repeats in a form folds to one line, and a fault opens the card it is in', async ({ openPiece }) => {
  const page = await openPiece('long-form', everybody)
  const card = (title: string) => page.getByRole('group').filter({ hasText: title })
  const names = page.getByPlaceholder('请输入费用项名称')
  await expect(card('费用项2')).toContainText('厨房去油污 ￥88')
  // Look-ups by placeholder count hidden fields too, so an index follows the order of the cards
  // whether they are folded or not.
  await expect(names.nth(1)).toBeHidden()
  await page.getByRole('button', { name: '新增费用项' }).click()
  await card('费用项3').getByText('费用项3').click()
  await expect(names.nth(2)).toBeHidden()
  // The third card is folded and empty. Submitting has to unfold it, or its message could not be
  // seen.
  await page.getByRole('button', { name: '确定' }).click()
  await expect(card('费用项3').getByText('请输入单价')).toBeVisible()
  await names.nth(2).fill('擦\n玻璃')
  await page.getByPlaceholder('请输入单价').nth(2).fill('60')

  // The editor keeps the focus while the button is tapped.
  await page.locator('.ql-editor').fill('新')
  // What was typed stays with its card when the one before it goes.
  await card('费用项1').getByRole('button', { name: '删除' }).click()
  await page.getByRole('button', { name: '确认' }).click()
  // The cards are numbered anew after a removal: what was 2 and 3 is now 1 and 2.
  await expect(card('费用项3')).toHaveCount(0)
  await page.getByRole('button', { name: '确定' }).click()
  // The names come in card order without the removed one, and the line break typed into 擦玻璃 is
  // gone.
  await expect(page.locator('.van-toast').getByText('厨房去油污、擦玻璃、<p>新</p>')).toBeVisible()
})
