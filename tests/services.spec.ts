/*
 * Checks what has to outlast a change of page or a failed request: a picked district, a post whose
 * answer was lost, and a picture whose upload was refused. The first test judges the requests
 * themselves, read from the server's log through `asked`. The other two arrange the failure before
 * the action it is meant for, then look at the store or the page to see that nothing was doubled
 * or lost.
 */
import type { PlatformServer } from '../server/app'
import { expect, look, loseAnswer, test, top } from './app'

/**
 * Gives one entry for each call to exactly this path, in the order of the log. A call without the
 * key counts too, as undefined.
 */
const asked = ({ log }: PlatformServer, path: string, key: string) =>
  log.filter(call => call.path === path).map(({ query }) => query[key])

test('a picked district holds for the tab and its further pages, and leads into categories and results', async ({
  open,
  platform,
}) => {
  const page = await open('/pages/service/service', '13800000004')
  await expect(top(page).getByText('接单')).toBeVisible()
  await top(page).getByText('请开启定位', { exact: true }).click()
  await page.locator('.van-picker-column').last().getByText('天心区').click()
  await page.getByRole('button', { name: '确认' }).click()
  await expect(top(page).locator('.area')).toContainText('天心区')
  const cards = top(page).locator('.service-card')
  await cards.first().waitFor()
  // Cards are placed as the foot of the list comes near.
  await cards.first().hover()
  // One turn of the wheel may come too early to reach the foot of the list, so scrolling and
  // checking are repeated together until page 2 has been asked for.
  await expect(async () => {
    await page.mouse.wheel(0, 2000)
    expect(asked(platform, '/mall/service/recommend', 'pageNum')).toContain('2')
  }).toPass()
  // Calls made before the district was picked may carry another region, so they are cut off. From
  // the first 430103 on, a single different value would make the set larger and fail the test. If
  // 430103 was never asked for, `indexOf` gives -1, the slice keeps only the last call, and the
  // test fails too.
  const regions = asked(platform, '/mall/service/recommend', 'region')
  expect(new Set(regions.slice(regions.indexOf('430103')))).toEqual(new Set(['430103']))

  await page.goto(
    page.url().replace(/#.*/, '#/packages/service/searchServiceProduct/searchServiceProduct?region=430103'),
  )
  // The first AUTO is the list's own call on opening. A second tap on 价格 turns the direction
  // round, and going to 综合 forgets it, so the last tap starts with PRICEDOWN again.
  for (const name of ['价格', '价格', '综合', '价格']) await top(page).getByRole('tab', { name }).click()
  await expect
    .poll(() => asked(platform, '/mall/service/list', 'sortType'))
    .toEqual(['AUTO', 'PRICEDOWN', 'PRICEUP', 'AUTO', 'PRICEDOWN'])
})

test('what is published twice is one post, until a kind is chosen for the next; both stand among its author’s own', async ({
  open,
  platform,
}) => {
  const page = await open('/packages/service/localhsotUpManage/localhsotUpManage', '13800000002')
  // Only the growth is checked, so the test does not depend on how many posts the store starts
  // with.
  const before = platform.world.localPosts.all().length
  await top(page).getByRole('button', { name: '发布' }).click()
  const field = (label: string) => top(page).locator('.active-form .van-field').filter({ hasText: label })
  async function write(title: string) {
    await top(page).getByRole('button', { name: '信息类型' }).click()
    await page.getByRole('button', { name: '二手闲置' }).last().click()
    await field('标题').getByRole('textbox').fill(title)
    await field('详细内容').getByRole('textbox').fill('搬家转让，自提。')
    await field('联系电话').getByRole('textbox').fill('13800000002')
    await field('图片').getByRole('button', { name: '添加' }).click()
    const picker = page.waitForEvent('filechooser')
    await page.getByText('从相册中选择').click()
    await (await picker).setFiles('public/static/logo.png')
    await expect(field('图片').getByRole('button', { name: '删除' })).toBeVisible()
  }
  await write('九成新书架')
  // Has to be in place before the submission it is meant for. The page must report success all the
  // same.
  await loseAnswer(page, '/mall/activeform/submit')
  await top(page).getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('提交成功')).toBeVisible()

  // The kind is not chosen again here, so this submission changes the post just made: after two
  // submissions the store has grown by one.
  await top(page).getByText('二手闲置信息表').click()
  await field('标题').getByRole('textbox').fill('九成新书架，可送货')
  await top(page).getByRole('button', { name: '提交' }).click()
  await expect(top(page).getByRole('button', { name: '提交' })).toBeHidden()
  expect(platform.world.localPosts.all()).toHaveLength(before + 1)

  // `write` begins by choosing a kind, and that makes the next submission a post of its own: the
  // growth is now two.
  await write('双人沙发')
  await loseAnswer(page, '/mall/activeform/submit')
  await top(page).getByRole('button', { name: '提交' }).click()
  await expect(top(page).getByRole('button', { name: '提交' })).toBeHidden()
  expect(platform.world.localPosts.all()).toHaveLength(before + 2)
  await top(page).getByRole('button', { name: '返回' }).click()
  await expect(top(page).getByText('双人沙发')).toBeVisible()
  await expect(top(page).getByText('九成新书架，可送货')).toBeVisible()
})

test('a picture that did not get through can be sent again after a look at another page', async ({
  open,
  platform,
}) => {
  const { people, chats } = platform.world
  const [me, friend] = ['13800000002', '13800000001'].map(phone => people.byPhone(phone)!)
  const page = await open('/packages/service/localhostInfoUp/localhostInfoUp', me.phone)
  await top(page).getByRole('button', { name: '信息类型' }).click()
  await page.getByRole('button', { name: '二手闲置' }).click()
  platform.faults.set('/mall/oss/upload', { refuse: '空间已满', times: 1 })
  await top(page).getByRole('button', { name: '添加' }).click()
  const picker = page.waitForEvent('filechooser')
  await page.getByText('从相册中选择').click()
  await (await picker).setFiles('public/static/logo.png')
  await expect(top(page).getByText('点击重传')).toBeVisible()

  // Setting the hash changes the page inside the running app. A full load would drop the picked
  // file, which the retry below still needs.
  await page.evaluate(() => (location.hash = '/packages/me/setting/setting'))
  await look(page)
  // His counters tell that something has changed: the form is asked for again.
  chats.send(friend.id, me.id, '在吗')
  // The wait is set up before going back, since the answer could otherwise arrive unnoticed.
  const loaded = page.waitForResponse(/template/)
  await page.goBack()
  await loaded
  await look(page)
  // `force` skips Playwright's checks that the element is stable and not covered by another. The
  // retry succeeds because only one upload was set to be refused.
  await top(page).getByText('点击重传').click({ force: true })
  await expect(top(page).getByText('点击重传')).toBeHidden()
  await expect(top(page).getByRole('button', { name: '删除' })).toBeVisible()
})
