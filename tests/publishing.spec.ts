import type { Page } from '@playwright/test'
import { expect, look, loseAnswer, test, top } from './app'
import { field, upload } from './fields'

const owner = '13800000006'
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })
const sheet = (page: Page) => page.locator('.van-popup--bottom:visible').last()

/** Chooses the first record of a list, or the one of this name. */
async function choose(page: Page, label: string, name: string | RegExp = /./) {
  await field(page, label).getByRole('button').click()
  await look(page)
  await sheet(page).getByRole('radio', { name }).first().click()
  await button(page, '确定').click()
  await look(page)
}

test('goods whose saving was not answered are published once', async ({ open, platform }) => {
  const { goods } = platform.world
  const page = await open('/packages/me/goodsRelease/goodsRelease?role=business', owner)
  const submit = top(page).getByRole('button', { name: '提交' })
  await submit.click()
  await expect(field(page, '商品主图')).toContainText('请上传展示图')
  for (const label of ['商品主图', '详情图'])
    await upload(page, () => field(page, label).getByRole('button', { name: '添加' }).click())
  await field(page, '商品名').getByRole('textbox').fill('湘绣羊绒围巾')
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

  await loseAnswer(page, '/mall/product/add')
  await submit.click()
  await expect(page.getByText('操作成功')).toBeVisible()
  expect(goods.records.filter(({ name }) => name === '湘绣羊绒围巾')).toHaveLength(1)
})
