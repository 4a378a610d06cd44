/*
 * Drives the goods desk in a browser and checks it against the server's own world, which the tests
 * read and sometimes change directly through platform.world. The first test carries one product
 * through publishing, refusal, correction, approval, purchase, a dearer price and removal from
 * sale, with the owner, an administrator and two buyers on pages of their own. The others cover
 * the filters of the list, a list that fails to load, actions refused once by platform.faults, and
 * publishing for another's shop. Order matters: later steps work on what earlier ones left in the
 * world.
 */
import type { Page } from '@playwright/test'
import { expect, look, loseAnswer, test, top } from './app'
import { chooseInPopup, field, upload } from './fields'

const owner = '13800000006'
const shopper = '13800000001'
const desk = '/packages/me/goodsReleaseManage/goodsReleaseManage?role=business'
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })
/**
 * Sheets can lie on one another, and the last visible one in the document is taken. When the
 * bulk-setting sheet closes, the same call finds the specification sheet beneath it, so two
 * confirmations in a row press two different buttons.
 */
const sheet = (page: Page) => page.locator('.van-popup--bottom:visible').last()

/** Chooses the first record of a list, or the one of this name. */
async function choose(page: Page, label: string, name: string | RegExp = /./) {
  await field(page, label).getByRole('button').click()
  await look(page)
  // With no name given the pattern fits any radio whose name is not empty, so the first record is
  // taken.
  await sheet(page).getByRole('radio', { name }).first().click()
  await button(page, '确定').click()
  await look(page)
}

/** Chooses a SKU on the page of its goods. */
async function take(page: Page, sku: string, action: string | RegExp) {
  const sheet = page.locator('.sku-selector').filter({ visible: true })
  await top(page).getByRole('button', { name: action }).click()
  await sheet.getByRole('button', { name: sku }).click()
  await look(page)
  // The action is pressed twice, on the page to open the selector and here to carry it out with
  // the chosen SKU. The selector must then be gone before the caller goes on.
  await sheet.getByRole('button', { name: action }).click()
  await expect(sheet).toHaveCount(0)
}

test('a scarf is published once on a bad line, refused, changed and passed, bought, made dearer, and taken off sale', async ({
  open,
  openBeside,
  platform,
}) => {
  test.setTimeout(120_000)
  const { goods } = platform.world
  const name = '湘绣羊绒围巾'
  const page = await open(desk, owner)
  await button(page, '发布商品').click()
  await look(page)
  // A locator is looked up at each use, so this one serves the first form, the corrected one and
  // later the price form, whichever is on top.
  const submit = top(page).getByRole('button', { name: '提交' })
  await submit.click()
  await expect(field(page, '商品主图')).toContainText('请上传展示图')
  for (const label of ['商品主图', '详情图'])
    await upload(page, () => field(page, label).getByRole('button', { name: '添加' }).click())
  await field(page, '商品名').getByRole('textbox').fill(name)
  await field(page, '分类').getByRole('button').click()
  await look(page)
  await page.locator('.van-picker-column').first().getByText('服饰鞋包').click()
  await page.locator('.van-picker-column').nth(1).getByText('箱包配饰').click()
  await look(page)
  await button(page, '确认').click()
  await expect(field(page, '分类')).toContainText('服饰鞋包/箱包配饰')
  await choose(page, '品牌')
  await choose(page, '店铺')
  await choose(page, '运费', '全城配送')
  await expect(field(page, '运费')).toContainText('全城配送')

  await field(page, '商品规格').getByRole('button').click()
  await look(page)
  await sheet(page).getByRole('radio', { name: '服装' }).first().click()
  // Without white, two colours with three sizes each remain, so 2 × 3 = 6 tags are expected below,
  // ordered by colour and then by size.
  await sheet(page).getByRole('button', { name: '删除白色' }).click()
  await button(page, '批量设置').click()
  await look(page)
  await sheet(page).getByPlaceholder('请填写销售价格').fill('129')
  await sheet(page).getByPlaceholder('请填写成本价格').fill('60')
  await sheet(page).getByPlaceholder('请填写库存').fill('20')
  await upload(page, () => sheet(page).getByRole('button', { name: '添加' }).first().click())
  await look(page)
  await sheet(page).getByRole('button', { name: '确定' }).click()
  await look(page)
  await sheet(page).getByRole('button', { name: '确定' }).click()
  await expect(field(page, '商品规格').locator('.tag')).toHaveText([
    '黑色/M',
    '黑色/L',
    '黑色/XL',
    '蓝色/M',
    '蓝色/L',
    '蓝色/XL',
  ])

  // This must be set up before the submit whose answer it concerns. The product should be stored
  // although the page gets no answer, and the count in goods.records below shows that no second
  // copy was made.
  await loseAnswer(page, '/mall/product/add')
  await submit.click()
  const card = top(page).locator('.sale-card', { hasText: name })
  const onSale = card.getByRole('switch')
  await top(page).getByRole('tab', { name: '待审核' }).click()
  await expect(card).toHaveCount(1)
  await expect(onSale).toBeDisabled()
  expect(goods.records.filter(one => one.name === name)).toHaveLength(1)

  const admin = await openBeside('/packages/me/auditing/auditing', '13800000009')
  const waiting = top(admin).locator('.card', { hasText: name })
  await waiting.getByText(name).click()
  await expect(top(admin).getByRole('heading', { name })).toBeVisible()
  await top(admin).getByRole('button', { name: '返回' }).click()
  await waiting.getByRole('button', { name: '不通过' }).click()
  await admin.getByPlaceholder('请说明不通过的原因').fill('主图模糊')
  await look(admin)
  await button(admin, '确定').click()
  await expect(waiting).toHaveCount(0)

  await chooseInPopup(page, '未通过')
  await expect(card).toContainText('主图模糊')
  await card.getByRole('button', { name: '编辑' }).click()
  const pictures = field(page, '商品主图')
  await pictures.getByRole('button', { name: '删除' }).click()
  await look(page)
  await button(page, '确认').click()
  await look(page)
  await upload(page, () => pictures.getByRole('button', { name: '添加' }).click())
  await expect(page.getByRole('progressbar')).toHaveCount(0)
  await submit.click()
  await expect(card).toHaveCount(0)
  // The administrator's list was loaded before the correction, so it has to be loaded again to
  // show the product waiting once more.
  await admin.reload()
  // The exact match is needed: 通过 is also part of 不通过, and a loose one would find both buttons.
  await waiting.getByRole('button', { name: '通过', exact: true }).click()
  await look(admin)
  await button(admin, '确认').click()
  await expect(waiting).toHaveCount(0)
  await top(page).getByRole('tab', { name: '出售中' }).click()
  await expect(onSale).toBeChecked()

  const { id, skus } = goods.records.find(one => one.name === name)!
  const buyer = await openBeside(`/packages/mall/goodsDetail/goodsDetail?id=${id}`, shopper)
  await take(buyer, '蓝色+M', /购买$/)
  await expect(top(buyer).getByText('蓝色+M')).toBeVisible()
  await top(buyer).getByRole('button', { name: '支付' }).click()
  const payPage = buyer.frameLocator('iframe')
  await payPage.getByRole('button', { name: '立即支付' }).click()
  await expect(buyer.getByRole('heading', { name: '支付成功' })).toBeVisible()
  // The SKUs stand in the order of the tags above, so index 3 is 蓝色/M: 20 - 1 = 19, the others
  // untouched. The payment heading is awaited first because this reads the stock once, without
  // retrying.
  expect(skus.map(({ stock }) => stock)).toEqual([20, 20, 20, 19, 20, 20])

  await card.getByRole('button', { name: '改价/库存' }).click()
  await top(page).locator('.card', { hasText: '蓝色+M' }).click()
  await top(page).getByRole('button', { name: '更多' }).click()
  await look(page)
  await page.getByRole('menuitem', { name: '编辑' }).click()
  await field(page, '销售价').getByRole('textbox').fill('159')
  await submit.click()
  await expect(top(page).locator('.card', { hasText: '蓝色+M' })).toContainText('￥159')
  await top(page).getByRole('button', { name: '返回' }).click()

  const next = await openBeside(`/packages/mall/goodsDetail/goodsDetail?id=${id}`, '13800000011')
  await take(next, '蓝色+M', '加入购物车')
  await next.goto('/#/packages/mall/cart/cart')
  const line = top(next).locator('.cart-line', { hasText: name })
  await expect(line).toContainText('￥159')
  await onSale.click()
  await expect(onSale).not.toBeChecked()
  await next.reload()
  await expect(line).toContainText('下架')
  expect(goods.search({ keywords: name, pageNum: 1 })).toEqual([])
})

test('a desk shows what narrows it, and how to undo it', async ({ open, platform }) => {
  const page = await open(desk, owner)
  // Takes the latest list request from the log and needs one to exist, so a visible row is awaited
  // before the first use. Query values are strings, which is why pageNum is compared with '2'.
  const asked = () => platform.log.findLast(call => call.path === '/mall/product/list')!.query
  const rows = page.locator('.sale-card')
  await expect(page.getByRole('tab', { name: '出售中' })).toHaveAttribute('aria-selected', 'true')
  await expect(rows.first()).toBeVisible()
  expect(asked()).toMatchObject({ selectType: 'PUTON', role: 'business' })

  // The next pages keep the filter, and a new one begins at the first row.
  await rows.nth(9).scrollIntoViewIfNeeded()
  await expect.poll(() => rows.count()).toBeGreaterThan(10)
  expect(asked()).toMatchObject({ selectType: 'PUTON', pageNum: '2' })
  // Until a tab is chosen words are looked for among all goods.
  await page.getByPlaceholder('关键字搜索').fill('辣')
  await page.getByRole('button', { name: '搜索' }).click()
  await expect(page.getByRole('tab', { name: '全部' })).toHaveAttribute('aria-selected', 'true')
  await expect.poll(asked).toMatchObject({ keywords: '辣' })
  expect(asked()).not.toHaveProperty('selectType')
  await page.getByRole('button', { name: '清空' }).click()
  await page.getByRole('tab', { name: '全部' }).click()
  // Ratio 1 asks for the whole first row to be in view, so the list must be back at its top after
  // the scrolling.
  await expect(rows.first()).toBeInViewport({ ratio: 1 })

  await chooseInPopup(page, '通过', '仅私域')
  await expect(rows).toHaveCount(1)
  // It takes the place of the tab, under which some filters would find nothing.
  expect(asked()).toMatchObject({ verifyStatus: '1', pubStatus: '0' })
  expect(asked()).not.toHaveProperty('selectType')
  await page.getByPlaceholder('关键字搜索').fill('没有这样的商品')
  await page.getByRole('button', { name: '搜索' }).click()
  await page.getByRole('button', { name: '清除筛选' }).click()
  await expect.poll(() => rows.count()).toBeGreaterThan(1)
  expect(asked()).not.toHaveProperty('verifyStatus')
  expect(asked()).not.toHaveProperty('keywords')
})

test('a list that could not load is asked again by the user, not by itself', async ({ open, platform }) => {
  // Without a times value the refusal lasts until clear is called, so the first retry fails as
  // well.
  platform.faults.set('/mall/product/list', { refuse: '请稍候' })
  const page = await open(desk, owner)
  const asked = () => platform.log.filter(call => call.path === '/mall/product/list').length
  const again = page.getByRole('button', { name: '重新加载' })
  await expect(again).toBeVisible()
  await again.click()
  await expect(again).toBeVisible()
  // One request from opening the page and one from the click make 2; a retry by the page itself
  // would raise the count.
  expect(asked()).toBe(2)
  platform.faults.clear()
  await again.click()
  await expect(page.locator('.sale-card').first()).toBeVisible()
})

test('a switch, the freight and the library of goods stand as the server has them', async ({
  open,
  openBeside,
  platform,
}) => {
  const { goods, people, freights, mall } = platform.world
  const ownerId = people.byPhone(owner)!.id
  const page = await open(desk, owner)
  const card = page.locator('.sale-card').first()
  // The owner's first saleable record is expected to be the first card; the text check below
  // confirms this before page and record are compared.
  const item = goods.records.find(one => one.shop.memberId === ownerId && goods.isSaleable(one))!
  await expect(card).toContainText(item.name)
  const onSale = card.getByRole('switch')
  const count = () => page.getByRole('tab', { name: '出售中' }).innerText()
  const before = await count()
  // Only the next call is refused: the first click must leave the switch on, and the second one
  // goes through.
  platform.faults.set(`/mall/product/putoff/${item.id}`, { refuse: '稍后再试', times: 1 })
  await onSale.click()
  await expect(page.getByText('稍后再试')).toBeVisible()
  await expect(onSale).toBeChecked()
  await onSale.click()
  await expect(onSale).not.toBeChecked()
  await expect.poll(count).not.toBe(before)
  expect(goods.isSaleable(item)).toBe(false)

  const pick = async (from: Page, entry: string, name?: string) => {
    await from.locator('.sale-card').first().getByRole('button', { name: '更多' }).click()
    await look(from)
    await from.getByText(entry, { exact: true }).click()
    await look(from)
    // With no name nothing is confirmed and the sheet stays open, so that the caller can look at
    // it.
    if (name) await sheet(from).getByRole('radio', { name }).click()
    if (name) await button(from, '确定').click()
    await look(from)
  }
  const [first, second] = freights.of(ownerId)
  // Clearing the freight in the world gives a known start. The first choice is then refused once,
  // so only the second one may end up stored.
  item.freightId = undefined
  platform.faults.set('/mall/product/update/freight', { refuse: '稍后再试', times: 1 })
  await pick(page, '运费配置', first.name)
  await pick(page, '运费配置', second.name)
  expect(item.freightId).toBe(second.id)
  await pick(page, '运费配置')
  await expect(sheet(page).getByRole('radio', { checked: true })).toContainText(second.name)
  await sheet(page).getByText('已选').click()
  await expect(sheet(page).getByRole('radio')).toHaveCount(1)

  const admin = await openBeside('/packages/me/goodsReleaseManage/goodsReleaseManage?role=admin', '13800000009')
  const [library] = mall.libraries.filter(({ id }) => goods.forSale()[0].libraryId !== id)
  const tag = admin.locator('.sale-card').first().locator('.tag.grey')
  // innerText can hold line breaks between the tags that textContent, which toHaveText reads, does
  // not have, so whitespace is removed before the two are compared.
  const shown = await admin.locator('.sale-card').first().locator('.tags').innerText()
  platform.faults.set(`/mall/product/addRegionLib/${goods.forSale()[0].id}`, { refuse: '稍后再试', times: 1 })
  await pick(admin, '收录地方馆', library.name)
  await expect(admin.locator('.sale-card').first().locator('.tags')).toHaveText(shown.replace(/\s+/g, ''))
  await pick(admin, '收录地方馆', library.name)
  await expect(tag).toHaveText(library.name)
})

test('an administrator publishes for any shop that he looks after, with what its owner has set up', async ({
  open,
  platform,
}) => {
  const { people, shops, qualifications, freights } = platform.world
  const { id } = people.byPhone(owner)!
  const page = await open('/packages/me/goodsRelease/goodsRelease?role=admin', '13800000012')
  await choose(page, '品牌')
  await field(page, '店铺').getByRole('button').click()
  const offered = sheet(page).getByRole('radio')
  // allInnerTexts does not wait, so without a visible radio here an empty list could pass the
  // check below.
  await expect(offered.first()).toBeVisible()
  const selling = shops.records.filter(shop => shop.role === 'business' && shops.isRun(shop))
  // The check goes one way: each offered name must be a running business shop, but not every such
  // shop has to be offered.
  expect(selling.map(({ name }) => name)).toEqual(expect.arrayContaining(await offered.allInnerTexts()))
  await offered.filter({ hasText: shops.mainOf(id).name }).click()
  await button(page, '确定').click()
  await look(page)
  await field(page, '运费').getByRole('button').click()
  await expect(sheet(page).getByRole('radio')).toContainText(freights.of(id).map(({ name }) => name))
  await button(page, '取消').click()
  await look(page)
  await field(page, '商品承诺').getByRole('button').click()
  const promise = qualifications.promises.records.find(
    one => one.memberId === id && one.type === 'PRODUCT_SERVE_PROMISE',
  )!
  await expect(sheet(page).getByRole('checkbox', { name: promise.name })).toBeVisible()
  await button(page, '取消').click()
  await look(page)
  // The brand was chosen before the shop and must be gone now, since the brands offered next are
  // those of the shop's owner.
  await expect(field(page, '品牌')).toContainText('请选择')
  await field(page, '品牌').getByRole('button').click()
  const own = qualifications.brands.records.filter(({ memberId }) => memberId === id)
  // Given an array, toHaveText wants the same number in the same order: of twelve own brands just
  // the first ten would be expected.
  await expect(sheet(page).getByRole('radio')).toHaveText(own.slice(0, 10).map(({ name }) => name))
  await sheet(page).getByRole('radio').first().click()
  await button(page, '确定').click()
  await look(page)
  // The same shop once more takes nothing of its own along.
  await field(page, '店铺').getByRole('button').click()
  // Confirming without picking anything keeps the same shop, so the brand chosen above must
  // survive this time.
  await button(page, '确定').click()
  await look(page)
  await expect(field(page, '品牌')).toContainText(own[0].name)
})
