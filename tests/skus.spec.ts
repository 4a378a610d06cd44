import { readFileSync } from 'node:fs'
import type { World } from '../server/world'
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'
import { expect, look, loseAnswer, test, top } from './app'
import { field, upload } from './fields'

const brand = '13800000006'
const shopper = '13800000001'
const scarf = ({ goods, people }: World) =>
  goods.forSale().find(({ shop, skus }) => shop.memberId === people.byPhone(brand)!.id && skus.length > 1)!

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
  sku.stock = 0
  await field(page, '销售价').getByRole('textbox').fill('1')
  await submit.click()
  await expect(field(page, '成本价')).toContainText('销售价必须大于等于成本价')
  await field(page, '销售价').getByRole('textbox').fill('888.5')
  await submit.click()
  await expect(top(page).locator('.card').first()).toContainText('库存 0￥888.5')
  expect(sku).toMatchObject({ price: 88850, stock: 0 })

  sku.stock = 3
  const buyer = await openBeside(`/packages/mall/goodsDetail/goodsDetail?id=${goods.id}`, shopper)
  await buyer.getByText('选择', { exact: true }).click()
  await expect(buyer.getByText('￥888.5').first()).toBeVisible()
})

test('a SKU is added once though the answer was lost, with a value for some attributes', async ({ open, platform }) => {
  const goods = scarf(platform.world)
  const count = goods.skus.length
  const page = await open(`/packages/me/skuManage/skuManage?productId=${goods.id}`, brand)
  await top(page).getByRole('button', { name: '添加' }).click()
  await top(page).getByRole('button', { name: '提交' }).click()
  await expect(field(page, '规格')).toContainText('请输入SKU名称')
  await top(page).getByText('点击设置SKU规格').click()
  await look(page)
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('点击选择SKU规格类型')).toBeVisible()
  await page.getByRole('radio', { name: '服装' }).first().click()
  await page.getByRole('button', { name: '确定' }).click()
  await look(page)
  await page.getByRole('radio', { name: '蓝色' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await look(page)
  for (const [label, value] of Object.entries({ 销售价: '30', 成本价: '12.5', 库存: '007' }))
    await field(page, label).getByRole('textbox').fill(value)
  await upload(page, () => field(page, '图片').locator('.upload-tile, button').first().click())
  await loseAnswer(page, '/mall/product/add/sku')
  await top(page).getByRole('button', { name: '提交' }).click()
  await expect(top(page).locator('.card')).toHaveCount(count + 1)
  expect(goods.skus.at(-1)).toMatchObject({ data: [{ key: '颜色', value: '蓝色' }], price: 3000, cost: 1250, stock: 7 })
})

test('a reader finds the sign of a SKU in its barcode, and the sign opens the goods', async ({ open, platform }) => {
  const goods = scarf(platform.world)
  const page = await open(`/packages/me/skuManage/skuManage?productId=${goods.id}`, brand)
  await top(page).getByRole('button', { name: '条形码' }).nth(1).click()
  await expect(page.locator('.van-image-preview img').first()).toBeVisible()
  await look(page)
  // As it stands on the screen, with the dark around it.
  const [code] = await readBarcodes(new Blob([new Uint8Array(await page.screenshot())]), { formats: ['Code128'] })
  expect(code?.text).toBe(goods.skus[1].sign)
  await page.goto(`/#/packages/mall/goodsDetail/goodsDetail?id=${code.text}`)
  await expect(top(page).getByRole('heading', { name: goods.name })).toBeVisible()
})
