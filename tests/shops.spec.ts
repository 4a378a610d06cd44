/*
 * Follows shops through application, change and verdict, with owners and administrators each on
 * their own page. The tests keep hold of records in `platform.world.shops` and read them again
 * after the page has acted, so they rely on these being the live records and copy whatever they
 * want to compare with later. Changes by somebody who has no page open are made on the store
 * directly. Where the server acts after a click, the checks wait by polling or for a sign on the
 * page.
 */
import { expect, look, test, top } from './app'
import { field, upload } from './fields'

const brand = '13800000006'
const merchant = '13800000007'
const administrator = '13800000009'
/** Administrators of the brand's base and of another one. */
const [own, other] = ['13800000012', '13800000008']
test.use({ permissions: ['geolocation'], geolocation: { latitude: 28.235, longitude: 112.931 } })

test('a brand opens a branch and gives a category up; the administrator of its region alone sees and passes it', async ({
  open,
  openBeside,
  platform,
}) => {
  test.slow()
  const { shops } = platform.world
  const page = await open('/packages/me/myShop/myShop?role=business', brand)
  await top(page).getByRole('button', { name: '创建店铺' }).click()
  const submit = top(page).getByRole('button', { name: '提交' })
  await look(page)
  // The empty form is submitted first, so that each required field has to show its own message.
  await submit.click()
  for (const [label, missing] of [
    ['店铺名称', '请填写店铺名称'],
    ['形象照', '请设置形象照'],
    ['商品分类', '请选择至少一个分类'],
    ['品牌', '请选择至少一个品牌'],
  ])
    await expect(field(page, label)).toContainText(missing)

  await field(page, '店铺名称').getByRole('textbox').fill('湘味坊梅溪湖店')
  await field(page, '联系电话').getByRole('textbox').fill('13800000006')
  await field(page, '地址').getByRole('textbox').fill('长沙市开福区芙蓉中路一段88号')
  await upload(page, () => field(page, '形象照').getByRole('button', { name: '添加' }).click())
  // Each number in `path` is the place to click in the column of the same index: 1, 0 takes the
  // second entry on the left and then the first one beside it. `:visible` leaves out the columns
  // of pickers that are not shown.
  const wheel = async (label: string, ...path: number[]) => {
    await look(page)
    await field(page, label).getByRole('button', { name: '请选择' }).click()
    await look(page)
    for (const [column, place] of path.entries())
      await page.locator('.van-picker-column:visible').nth(column).getByRole('button').nth(place).click()
    await look(page)
    await page.getByRole('button', { name: '确认' }).click()
  }
  // The last one is chosen already.
  for (const path of [
    [0, 0],
    [0, 1],
    [1, 0],
    [0, 1],
  ])
    await wheel('商品分类', ...path)
  // Four rounds leave three categories, since the last repeats the second. The fourth option is
  // the button for choosing.
  await expect(field(page, '商品分类').locator('.option')).toHaveCount(4)
  await wheel('品牌', 0)
  await submit.click()
  const card = (name: string) => top(page).locator('.audited-card', { hasText: name })
  await expect(card('湘味坊梅溪湖店')).toContainText('审核中')
  const shop = shops.records.find(({ name }) => name === '湘味坊梅溪湖店')!
  // The record itself changes with the edit below, so without a copy it would be compared with
  // itself.
  const before = structuredClone(shop)
  // 430105 is 开福区, the district named in the typed address. `{ length: 3 }` checks only how many
  // entries there are.
  expect(before).toMatchObject({ region: '430105', categoryIds: { length: 3 }, brandIds: { length: 1 } })

  await card('湘味坊梅溪湖店').click()
  await top(page).getByRole('button', { name: '编辑' }).click()
  await expect(top(page).getByText('审核中')).toBeVisible()
  await look(page)
  // Takes out the middle one of three, so that a mistake about the place or the order shows: a, b,
  // c must become a, c.
  await field(page, '商品分类').getByRole('button', { name: /^删除/ }).nth(1).click()
  await submit.click()
  // This button shows that the change has gone through. Comparing the record earlier could meet
  // its old state.
  await expect(top(page).getByRole('button', { name: '进入店铺' })).toBeVisible()
  const {
    categoryIds: [first, , third],
  } = before
  // These two may change with a save, so they are made equal on both sides. Everything else apart
  // from the categories has to be as before.
  const edited = { createTime: 0, revision: 0 }
  expect({ ...shop, ...edited }).toEqual({ ...before, ...edited, categoryIds: [first, third] })

  const elsewhere = await openBeside('/packages/me/auditing/auditing', other)
  // Waits until this administrator's list has a card. On a list still loading, the missing shop
  // would prove nothing.
  await expect(top(elsewhere).locator('.audit-card').first()).toBeVisible()
  await expect(elsewhere.getByText('湘味坊梅溪湖店')).toHaveCount(0)
  const desk = await openBeside('/packages/me/auditing/auditing', own)
  await top(desk)
    .locator('.audit-card', { hasText: '湘味坊梅溪湖店' })
    .getByRole('button', { name: '通过', exact: true })
    .click()
  await desk.getByRole('button', { name: '确认' }).click()
  // The approval reaches the server some time after the click, so the record is asked repeatedly.
  await expect.poll(() => shop.verifyStatus).toBe(1)
  await expect(desk.getByText('湘味坊梅溪湖店')).toHaveCount(0)
})

test('an administrator refuses a shop with a reason, and the tabs count anew', async ({ open, platform }) => {
  const page = await open('/packages/me/myShop/myShop?role=admin', administrator)
  const tab = (name: string) => top(page).getByRole('tab', { name })
  // Reads the number out of the tab's text, so the test does not depend on how many shops start
  // out refused: from 2 it has to go to 3.
  const refused = Number((await tab('未通过').textContent())!.match(/\d+/)![0])
  const card = top(page).locator('.audited-card', { hasText: '湘味坊河西店' })
  await tab('待审核').click()
  await card.getByRole('button').click()
  await look(page)
  await page.getByText('不通过', { exact: true }).click()
  await page.getByPlaceholder('请说明不通过的原因').fill('地址与执照不符')
  await page.getByRole('button', { name: '确定' }).click()
  await expect(card).toHaveCount(0)
  await expect(tab('未通过')).toContainText(String(refused + 1))
  await tab('未通过').click()
  await expect(card).toContainText('地址与执照不符')
  // Takes the latest verdict from the log, as earlier ones may be there too.
  expect(platform.log.findLast(({ path }) => path === '/mall/user/audit')?.body).toMatchObject({
    type: 'SHOP',
    agree: 0,
  })

  // A shop that runs on as it had passed says that only its change was refused.
  const { people, shops } = platform.world
  const running = shops.records.find(shops.isRun)!
  shops.save(people.byId(running.memberId), { ...running, address: '五一广场' }, running.id)
  // The revision is read only after the save, so it belongs to the changed shop that is being
  // refused.
  shops.decide(running.id, false, '地址不符', running.revision)
  // The store was changed without the page's doing, so it has to load again to show the verdict.
  await page.reload()
  await tab('未通过').click()
  await expect(top(page).locator('.audited-card', { hasText: running.name })).toContainText('修改未通过')
})

test("an administrator is offered the brands of a shop's owner, and a merchant's shop keeps its services", async ({
  open,
  platform,
}) => {
  const { shops, people } = platform.world
  const shop = shops.applied(people.byPhone(merchant)!.id, 'merchant')!
  // Copied, because the saved record is compared with it after the edit.
  const kinds = [...shop.categoryIds]
  const page = await open(
    `/packages/me/addShop/addShop?shopId=${shop.id}&memberId=${shop.memberId}&role=admin`,
    administrator,
  )
  // The extra option is the button for choosing. A merchant's shop has no field for brands, as the
  // next check shows.
  await expect(field(page, '经营类目').locator('.option')).toHaveCount(kinds.length + 1)
  await expect(field(page, '品牌')).toHaveCount(0)
  await field(page, '店铺名称').getByRole('textbox').fill('巷口小馆总店')
  await top(page).getByRole('button', { name: '提交' }).click()
  await expect.poll(() => shop.name).toBe('巷口小馆总店')
  // Only the name was edited, so saving must send the categories back as they were.
  expect(shop.categoryIds).toEqual(kinds)

  const branded = shops.mainOf(people.byPhone(brand)!.id)
  // The page still belongs to the administrator, yet the picker has to offer 湘味坊, a brand of the
  // shop's owner, whose id is in the address.
  await page.goto(`/#/packages/me/addShop/addShop?shopId=${branded.id}&memberId=${branded.memberId}&role=admin`)
  await field(page, '品牌').getByRole('button', { name: '请选择' }).click()
  await expect(page.locator('.van-picker-column:visible').last()).toContainText('湘味坊')
  await expect(field(page, '公司')).toContainText('公司')
})
