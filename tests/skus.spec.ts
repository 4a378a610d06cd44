/*
 * Drives the pages where a brand keeps its SKUs, and the sheet that makes them for new goods, in a
 * real browser. The tests hold the server's own world in hand: they pick goods from it, change it
 * behind the page's back and compare it with what the page has sent. Prices are typed in yuan and
 * stored in hundredths. Answers are lost or refused on purpose, so that sending again has to end
 * in one stored result.
 */
import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import type { World } from '../server/world'
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'
import { expect, look, loseAnswer, test, top } from './app'
import { field, upload } from './fields'

const brand = '13800000006'
const shopper = '13800000001'
/**
 * Goods of the brand with at least two SKUs; the barcode test relies on there being a second one.
 * What comes back is the server's own object, so a later change on either side shows in it.
 */
const scarf = ({ goods, people }: World) =>
  goods.forSale().find(({ shop, skus }) => shop.memberId === people.byPhone(brand)!.id && skus.length > 1)!

// Has to run before the first readBarcodes. The reader gets its module as bytes and needn't fetch
// it. The path counts from the working directory, so the tests must start where node_modules lies.
prepareZXingModule({
  overrides: {
    wasmBinary: readFileSync('node_modules/zxing-wasm/dist/reader/zxing_reader.wasm').buffer as ArrayBuffer,
  },
})

test('a price rises at once, and what was sold meanwhile stays sold', async ({ open, openBeside, platform }) => {
  const goods = scarf(platform.world)
  const [sku] = goods.skus
  const page = await open(`/packages/me/skuManage/skuManage?productId=${goods.id}`, brand)
  await top(page).locator('.card').first().click()
  const submit = top(page).getByRole('button', { name: '提交' })
  await expect(submit).toBeDisabled()
  await top(page).getByRole('button', { name: '更多' }).click()
  await look(page)
  await page.getByText('编辑', { exact: true }).click()
  // Sold out on the server while the form is open with the figures it was opened with. Saving the
  // price must not write the former stock back.
  sku.stock = 0
  await field(page, '销售价').getByRole('textbox').fill('1')
  await submit.click()
  // A price of 1 is below the cost, so the form refuses it and stays open for the next try.
  await expect(field(page, '成本价')).toContainText('销售价必须大于等于成本价')
  await field(page, '销售价').getByRole('textbox').fill('888.5')
  // Arranged before the click, since it has to be in place when the request goes out.
  await loseAnswer(page, '/mall/product/add/sku')
  await submit.click()
  await expect(top(page).locator('.card').first()).toContainText('库存 0￥888.5')
  // 888.5 yuan are 88850 in the store, and the stock is still the 0 set above.
  expect(sku).toMatchObject({ price: 88850, stock: 0 })

  sku.stock = 3
  const buyer = await openBeside(`/packages/mall/goodsDetail/goodsDetail?id=${goods.id}`, shopper)
  await buyer.getByText('选择', { exact: true }).click()
  await expect(buyer.getByText('￥888.5').first()).toBeVisible()
})

test('a SKU is added once though the answer was lost, with a value for some attributes', async ({ open, platform }) => {
  const goods = scarf(platform.world)
  // Counted now, because goods.skus is the live list and grows with the new SKU.
  const count = goods.skus.length
  const page = await open(`/packages/me/skuManage/skuManage?productId=${goods.id}`, brand)
  await top(page).getByRole('button', { name: '添加' }).click()
  await look(page)
  await top(page).getByRole('button', { name: '提交' }).click()
  await expect(field(page, '规格')).toContainText('请输入SKU名称')
  await top(page).getByText('点击设置SKU规格').click()
  await look(page)
  await page.getByRole('button', { name: '确定' }).click()
  // Confirming without a choice keeps the sheet open and asks for a set.
  await expect(page.getByText('点击选择SKU规格类型')).toBeVisible()
  await page.getByRole('radio', { name: '服装' }).first().click()
  await page.getByRole('button', { name: '确定' }).click()
  await look(page)
  // Only a colour is picked and the size is left out, so the stored SKU has a single entry in its
  // data.
  await page.getByRole('radio', { name: '蓝色' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await look(page)
  // The values test how typed text is read: 12.5 becomes 1250, and 007 becomes a stock of 7.
  for (const [label, value] of Object.entries({ 销售价: '30', 成本价: '12.5', 库存: '007' }))
    await field(page, label).getByRole('textbox').fill(value)
  await upload(page, () => field(page, '图片').locator('.upload-tile, button').first().click())
  await loseAnswer(page, '/mall/product/add/sku')
  await top(page).getByRole('button', { name: '提交' }).click()
  // One card more, not two: repeating the request whose answer was lost must not add the SKU
  // again.
  await expect(top(page).locator('.card')).toHaveCount(count + 1)
  expect(goods.skus.at(-1)).toMatchObject({ data: [{ key: '颜色', value: '蓝色' }], price: 3000, cost: 1250, stock: 7 })
})

test('a reader finds the sign of a SKU in its barcode, and the sign opens the goods', async ({ open, platform }) => {
  const goods = scarf(platform.world)
  const page = await open(`/packages/me/skuManage/skuManage?productId=${goods.id}`, brand)
  // The second card's button, which is why the text is compared with skus[1] below.
  await top(page).getByRole('button', { name: '条形码' }).nth(1).click()
  await expect(page.locator('.van-image-preview img').first()).toBeVisible()
  await look(page)
  // As it stands on the screen, with the dark around it.
  const [code] = await readBarcodes(new Blob([new Uint8Array(await page.screenshot())]), { formats: ['Code128'] })
  // Where no barcode is found, code is undefined, and this line fails with a readable comparison
  // before code.text is used.
  expect(code?.text).toBe(goods.skus[1].sign)
  // The sign stands where the id of the goods normally does, and the page must accept both.
  await page.goto(`/#/packages/mall/goodsDetail/goodsDetail?id=${code.text}`)
  await expect(top(page).getByRole('heading', { name: goods.name })).toBeVisible()
})

test.describe('the SKUs of new goods', () => {
  // Sheets lie on top of each other, and the last visible one is the one in use. The helpers below
  // look it up anew at each step, so they follow when a sheet opens or closes.
  const sheet = (page: Page) => page.locator('.van-popup--bottom:visible').last()
  const button = (page: Page, name: string) => sheet(page).getByRole('button', { name, exact: true })
  const rows = (page: Page) => sheet(page).locator('.sku-rows > .row')
  async function openMatrix(page: Page) {
    await look(page)
    await field(page, '商品规格').getByRole('button').click()
    await look(page)
  }
  // The second lookup of the sheet finds the small one for the value, which the click on 添加规格值 has
  // opened.
  async function addValue(page: Page, value: string) {
    await sheet(page).getByText('添加规格值').first().click()
    await look(page)
    await sheet(page).getByRole('textbox').fill(value)
    await button(page, '确定').click()
  }

  test('a new value joins the stored ones, and what was changed and set stays', async ({ open, platform }) => {
    const { attributeSets, people } = platform.world
    const colours = attributeSets.of(people.byPhone(brand)!.id).find(({ name }) => name === '服装')!.attributes[0]
    const page = await open('/packages/me/goodsRelease/goodsRelease?role=business', brand)
    await openMatrix(page)
    await sheet(page).getByRole('radio', { name: '服装' }).first().click()
    // Three colours times three sizes. Without 黑色 and XL two of each are left, which makes the
    // four rows below.
    await expect(rows(page)).toHaveCount(9)
    // Renames the first colour for these goods only; the check of colours.values at the end still
    // finds 白色.
    await sheet(page).getByRole('textbox', { name: '颜色1' }).fill('红')
    for (const value of ['黑色', 'XL']) await button(page, `删除${value}`).click()
    await expect(rows(page)).toHaveText([/^红\/M/, /^红\/L/, /^蓝色\/M/, /^蓝色\/L/])

    await button(page, '确定').click()
    await expect(page.getByText('请设置蓝色/L')).toBeVisible()
    await rows(page).first().click()
    await look(page)
    for (const [hint, typed] of Object.entries({ 请填写销售价格: '39.9', 请填写成本价格: '20', 请填写库存: '9' }))
      await sheet(page).getByPlaceholder(hint).fill(typed)
    await upload(page, () => button(page, '添加').first().click())
    await look(page)
    await button(page, '确定').click()
    await expect(rows(page).first()).toContainText('￥39.9')

    // Refuses once. The sheet keeps the typed value, so the later click on 确定 sends it again
    // without typing.
    platform.faults.set('/mall/product/add/attribute', { refuse: '系统繁忙', times: 1 })
    await look(page)
    await addValue(page, '藏青')
    await expect(page.getByText('系统繁忙')).toBeVisible()
    expect(colours.values).not.toContain('藏青')
    await loseAnswer(page, '/mall/product/add/attribute/category/attr')
    await button(page, '确定').click()
    // Three colours times two sizes make six rows. The new ones come last, and the first still has
    // its price of 39.9.
    await expect(rows(page)).toHaveText([/^红\/M.*39.9/, /^红\/L/, /^蓝色\/M/, /^蓝色\/L/, /^藏青\/M/, /^藏青\/L/])
    // The exact list shows that 藏青 was stored once despite the lost answer, and that neither the
    // renaming nor the deletions reached the stored set.
    expect(colours.values).toEqual(['白色', '黑色', '蓝色', '藏青'])
  })

  test('a set without attributes leads to where they are added', async ({ open, platform }) => {
    const { attributeSets, people } = platform.world
    // Saved before the page opens, so that the page can offer it. It has no attributes, hence
    // nothing to build rows from.
    attributeSets.saveSet(people.byPhone(brand)!.id, 0, '辣度')
    const page = await open('/packages/me/goodsRelease/goodsRelease?role=business', brand)
    await openMatrix(page)
    await sheet(page).getByRole('radio', { name: '辣度' }).click()
    await button(page, '规格管理').click()
    await expect(page).toHaveURL(/myProductCategory$/)
  })
})
