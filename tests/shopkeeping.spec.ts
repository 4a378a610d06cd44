/*
 * Manages a seller's delivery fees and attribute sets through their forms, then compares the lists
 * on the page with the server's records. The two accounts are not interchangeable: `brand` starts
 * with a full list of fee templates, so adding one is tried with `seller`. Each test creates the
 * entry it later changes or deletes, except the one about the limit, which only needs the full
 * list.
 */
import { expect, look, loseAnswer, test, top } from './app'
import { field } from './fields'

/** Has ten templates, as many as the list takes. */
const brand = '13800000006'
const seller = '13800000011'

test('what delivery costs is named for districts, and changed or deleted later', async ({ open, platform }) => {
  const page = await open('/packages/me/freight/freight', seller)
  await top(page).getByRole('button', { name: '添加' }).click()
  const submit = top(page).getByRole('button', { name: '提交' })
  // The pattern wants a label that ends in 运费, which tells the fee from 运费区域.
  const [name, regions, fee] = ['名称', '运费区域', /运费$/].map(label => field(page, label))
  // Confirms the picker as it opens, without turning it, so that two calls choose the same
  // district.
  const pick = async () => {
    await regions.getByRole('button', { name: '请添加配送区域' }).click()
    await look(page)
    await page.getByRole('button', { name: '确认' }).click()
  }
  await name.getByRole('textbox').fill('夜间加急')
  await submit.click()
  await expect(regions).toContainText('请选择需增加运费的区域')
  await pick()
  await look(page)
  // The same district again is no second one.
  await pick()
  // Exactly two options may stand here, the one district and the button that adds more.
  await expect(regions.locator('.option')).toHaveText([/-/, '请添加配送区域'])
  for (const wrong of ['0', '1.5']) {
    await fee.getByRole('textbox').fill(wrong)
    await submit.click()
    await expect(fee).toContainText('运费必须是大于0的正整数')
  }
  // A leading zero is accepted here and dropped: 012 becomes ￥12, whereas 0 and 1.5 were refused
  // above.
  await fee.getByRole('textbox').fill('012')
  await loseAnswer(page, '/mall/product/shop/add/freight')
  await submit.click()
  const row = top(page).getByRole('button', { name: '夜间加急' })
  await expect(row).toContainText('￥12')
  // The answer to the submission was lost, so this makes sure that the template was not added
  // twice.
  await expect(row).toHaveCount(1)

  const { freights, goods } = platform.world
  // Ties one product to the new template directly in the store. The warning below takes its count
  // of 1 from this.
  goods.forSale()[0].freightId = freights.records.find(({ name }) => name === '夜间加急')!.id
  await row.click()
  // An existing template that has been opened but not changed cannot be submitted.
  await expect(submit).toBeDisabled()
  await top(page).getByRole('button', { name: '更多' }).click()
  await look(page)
  await page.getByText('删除', { exact: true }).click()
  await expect(page.getByText('有1件商品使用该运费，删除后将包邮，确认删除?')).toBeVisible()
  await page.getByRole('button', { name: '确认' }).click()
  // Waits for another template first: a list that has not loaded yet has no such row either, and
  // the next check would pass too soon.
  await expect(top(page).getByRole('button', { name: '全城配送' })).toBeVisible()
  await expect(row).toHaveCount(0)
  expect(platform.world.freights.records.some(({ name }) => name === '夜间加急')).toBe(false)
})

test('the list takes ten templates', async ({ open }) => {
  const page = await open('/packages/me/freight/freight', brand)
  await expect(top(page).locator('.menu-row')).toHaveCount(10)
  await top(page).getByRole('button', { name: '添加' }).click()
  await expect(page.getByText('只能添加十条')).toBeVisible()
})

test('a seller names a set of attributes, gives them values, and drops it again', async ({ open, platform }) => {
  const page = await open('/packages/me/myProductCategory/myProductCategory', brand)
  const add = top(page).getByRole('button', { name: '添加' })
  await add.click()
  await field(page, '名称').getByRole('textbox').fill('腊味')
  await top(page).getByRole('button', { name: '确定' }).click()
  // The exact match matters once the set is renamed, because 湘西腊味 contains 腊味.
  const row = (name: string) => top(page).locator('article', { has: page.getByText(name, { exact: true }) })
  const choose = async (name: string, action: string) => {
    await row(name).getByRole('button').click()
    await look(page)
    await page.getByText(action, { exact: true }).click()
  }
  await choose('腊味', '编辑')
  await expect(field(page, '名称').getByRole('textbox')).toHaveValue('腊味')
  await field(page, '名称').getByRole('textbox').fill('湘西腊味')
  await top(page).getByRole('button', { name: '确定' }).click()

  await row('湘西腊味').click()
  await add.click()
  const submit = top(page).getByRole('button', { name: '提交' })
  const values = field(page, '新增属性')
  const write = async (text: string) => {
    await values.getByRole('button', { name: '添加' }).click()
    await look(page)
    await page.getByPlaceholder('属性值').fill(text)
    await page.getByRole('button', { name: '确定' }).click()
    await look(page)
  }
  await field(page, '属性名').getByRole('textbox').fill('净重')
  await submit.click()
  await expect(values).toContainText('请至少新增一个属性')
  // Nothing is no value, and a comma separates two.
  for (const text of ['500g', ' ', '1kg,2kg', '500g']) await write(text)
  // Four entries leave three values: 500g is taken, the blank is not, 1kg,2kg becomes two, and the
  // second 500g adds nothing. The fourth option is the button.
  await expect(values.locator('.option')).toHaveText(['500g', '1kg', '2kg', '添加'])
  // The remaining values keep their order and are shown joined by a comma.
  await values.getByRole('button', { name: '删除1kg' }).click()
  await submit.click()
  await expect(top(page).getByRole('button', { name: '净重' })).toContainText('500g,2kg')

  await top(page).getByRole('button', { name: '返回' }).click()
  await choose('湘西腊味', '删除')
  await page.getByRole('button', { name: '确认' }).click()
  await expect(row('湘西腊味')).toHaveCount(0)
  expect(platform.world.attributeSets.records.some(({ name }) => name === '湘西腊味')).toBe(false)
})
