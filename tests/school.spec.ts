/*
 * Takes members through the school of the shop: its rules, articles with comments, their own
 * posts, and documents. The tests act on the page and then compare what it shows with the log of
 * the platform, which holds the path, query and body of calls. Failures are arranged just before
 * the step they are meant for, either as faults of the platform or by blocking requests in the
 * browser. A fault with a number of times lets a later attempt through.
 */
import type { ArticleForm } from '../src/types/school'
import { expect, loseAnswer, test, top } from './app'

const member = '13800000001'

test('rules are narrowed by tab, words, role or category, and stand without a line as they were last', async ({
  open,
  platform,
}) => {
  const page = await open('/pages/businessSchoolRule/businessSchoolRule', member)
  const asked = () => platform.log.filter(({ path }) => path === '/mall/college/rules').map(({ query }) => query)
  const rows = top(page).locator('.rule-row')
  await expect(rows.first()).toBeVisible()

  const box = top(page).getByRole('search')
  await top(page).getByRole('tab', { name: '全部规则' }).click()
  await box.getByRole('textbox').fill('规范')
  await box.getByRole('button', { name: '搜索' }).click()
  // The box is emptied once the words are sent, but they still hold: the second page, asked for by
  // scrolling, carries them too.
  await expect(box.getByRole('textbox')).toHaveValue('')
  await expect.poll(() => asked().at(-1)).toMatchObject({ keywords: '规范', pageNum: '1' })
  await rows.last().scrollIntoViewIfNeeded()
  await expect.poll(() => asked().at(-1)).toMatchObject({ keywords: '规范', pageNum: '2' })

  await top(page).getByRole('button', { name: '创客' }).click()
  await expect.poll(() => asked().at(-1)).toMatchObject({ role: 'seller' })
  // A role takes the place of the words instead of narrowing them further.
  expect(asked().at(-1)?.keywords).toBeUndefined()
  await top(page).getByRole('button', { name: '选择' }).click()
  await page.getByRole('button', { name: '服务规则' }).click()
  // The popup is closed, not confirmed, so the category tapped in it must not reach the next
  // request, while the role stays.
  await page.locator('.van-popup').getByRole('button', { name: '关闭' }).click()
  await top(page).getByRole('tab', { name: '必读规则' }).click()
  await expect.poll(() => asked().at(-1)).toMatchObject({ role: 'seller', selectType: 'NEED' })
  expect(asked().at(-1)?.subjectId).toBeUndefined()

  const first = await rows.first().locator('h3').textContent()
  await page.waitForTimeout(2500) // The copy is written two seconds after the load.
  // From here on the rules get no answer, so the heading noted above can only come from the copy
  // that the page kept.
  platform.faults.set('/mall/college/rules', { drop: true })
  await page.reload()
  await expect(rows.first()).toContainText(first!)
})

test('a reader likes an article, comments, and answers an answer', async ({ open, platform }) => {
  const page = await open('/pages/businessSchoolRule/businessSchoolRule', member)
  await page.getByRole('button', { name: '知识库' }).click()
  await top(page).locator('.card').first().click()
  const like = top(page).getByRole('button', { name: '点赞' })
  // The number is read from the button itself, so the test does not depend on how often the
  // article was liked: with 3 it must stay 3 after the refusal and become 4 after the second tap.
  const count = Number(await like.textContent())
  platform.faults.set('/mall/college/article/thumbup', { refuse: '太快了', times: 1 })
  await like.click()
  await expect(page.getByText('太快了')).toBeVisible()
  await expect(like).toHaveText(String(count))
  await like.click()
  await expect(like).toHaveText(String(count + 1))

  await loseAnswer(page, '/mall/college/article/comment')
  await top(page).getByRole('textbox').fill('很有用')
  await top(page).getByRole('button', { name: '发布' }).click()
  await expect(page.getByText('发布成功')).toBeVisible()
  await expect(top(page).locator('.comment-item').first()).toContainText('很有用')

  await top(page).locator('.comment-item', { hasText: '1回复' }).first().getByText('1回复').click()
  const thread = page.locator('.van-popup')
  await thread.getByRole('button', { name: '回复' }).first().click()
  // The pattern asks for two spaces after the word, which tells the box for answering an answer
  // from other boxes in the thread.
  await thread.getByPlaceholder(/^回复 {2}/).fill('同意')
  await thread.getByRole('button', { name: '发布' }).click()
  await expect(thread.locator('.comment-item', { hasText: '同意' }).getByAltText('回复')).toBeVisible()
})

test('a changed post keeps its goods, asks before it goes through the audit again, and survives a refusal', async ({
  open,
  platform,
}) => {
  const page = await open('/packages/me/post/post?role=seller&userType=3', '13800000003')
  const visible = top(page).getByRole('switch').first()
  platform.faults.set('/mall/college/pub/article/', { refuse: '请稍后再试', times: 1 })
  await visible.click()
  await expect(page.getByText('请稍后再试')).toBeVisible()
  // The tap was refused, so the switch has to stand where it stood before.
  await expect(visible).toBeChecked()

  const post = top(page).locator('.card', { hasText: '审核通过' }).first()
  await post.locator('h3').click()
  await expect(top(page).getByText('关联商品')).toBeVisible()
  await top(page).getByRole('button', { name: '更多' }).click()
  await page.getByText('编辑').click()
  const name = top(page).getByRole('textbox').first()
  await name.fill('开店第一周')
  platform.faults.set('/mall/college/add/article', { refuse: '内容太短', times: 1 })
  // The form is sent twice with nothing filled in between. The first round meets the refusal, and
  // the second succeeds only if the page has kept what was written.
  for (const answer of ['内容太短', '']) {
    await top(page).getByRole('button', { name: '提交' }).click()
    await page.getByRole('button', { name: '确认' }).click()
    if (answer) await expect(page.getByText(answer)).toBeVisible()
  }
  await expect(top(page).locator('.card', { hasText: '开店第一周' })).toContainText('待审核')
  const sent = platform.log.filter(({ path }) => path === '/mall/college/add/article').at(-1)!.body as ArticleForm
  // The ids travel as one string with commas, so '4,9' counts as two. More than one shows that the
  // goods of the post were not lost by editing its name.
  expect(sent.productIds!.split(',').length).toBeGreaterThan(1)
})

test('a document of which something does not arrive says so, and is loaded again', async ({ open, page, platform }) => {
  const [{ id, name }] = platform.world.school.rules
  const parts = ['**/assets/pdf.worker*', '**/pdf/cmaps/**']
  for (const part of parts) await page.route(part, route => route.abort())
  await open(
    `/packages/service/businessSchoolRuleDetails/businessSchoolRuleDetails?id=${id}&name=${name}&url=/documents/rule/${id}.pdf`,
    member,
  )
  // Both parts are blocked at first and given back one at a time. After the first round the worker
  // arrives but the character maps still do not, so the message has to appear again; after the
  // second the document can be drawn.
  for (const part of parts) {
    await expect(top(page).getByText('文件没有打开')).toBeVisible()
    await page.unroute(part)
    await top(page).getByRole('button', { name: '重新加载' }).click()
  }
  await expect(top(page).locator('canvas').first()).toBeVisible()
  await expect(top(page).getByText('文件没有打开')).toBeHidden()
})
