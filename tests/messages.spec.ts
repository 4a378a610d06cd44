/*
 * Plays out conversations and notices in a real browser against a test platform whose inside the
 * tests can reach. The first three tests follow one talk between a shopper and a brand, the last
 * three go from a system notice to the record it is about. Trouble is set up through
 * platform.faults before the step that should meet it, platform.log tells which calls reached the
 * server, and platform.world gives the records themselves. Each expectation about a talk leans on
 * one order: rows stand newest first in the page.
 */
import { VerifyStatus } from '../src/types/options'
import { expect, look, test, top } from './app'

const [shopper, brand] = ['13800000001', '13800000006']

test('two people talk: what one sends the other sees, and nothing typed is lost when the server refuses', async ({
  open,
  openBeside,
  platform,
}) => {
  test.slow()
  const page = await open('/pages/message/message', shopper)
  await top(page).getByText('湘味坊品牌').click()
  const input = top(page).getByPlaceholder('请输入')
  // The newest message is the first row, so mine.first() means whatever this side sent last, and
  // it points to another row after each send.
  const mine = top(page).locator('.chat-row.own')
  await expect(mine.first()).toBeVisible()

  // With times: 1 the refusal is used up by the first tap, so the same button with the same text
  // succeeds on the second.
  platform.faults.set('/mall/user/sendMessage', { refuse: '对方暂时不能接收消息', times: 1 })
  // The text holds a piece that HTML would take for a tag. Finding it word for word, here and
  // later on the other phone, shows that it is drawn as text and not as markup.
  await input.fill('3 < 5，<order> 也能发')
  await top(page).getByRole('button', { name: '发送' }).click()
  await expect(page.getByText('对方暂时不能接收消息')).toBeVisible()
  await expect(input).toHaveValue('3 < 5，<order> 也能发')
  await top(page).getByRole('button', { name: '发送' }).click()
  await expect(mine.getByText('3 < 5，<order> 也能发')).toBeVisible()
  await expect(input).toHaveValue('')

  // A tap on an emoji sends it at once as a message of its own, so the half-written draft has to
  // stay in the input.
  await input.fill('还没写完')
  await top(page).getByRole('button', { name: '表情' }).click()
  // Without exact, Playwright would accept any button whose name merely contains "ok".
  await top(page).getByRole('button', { name: 'ok', exact: true }).click()
  await expect(mine.first().getByAltText('表情')).toBeVisible()
  await expect(input).toHaveValue('还没写完')

  const link = async () => {
    await top(page).getByRole('button', { name: '更多' }).click()
    await top(page).getByRole('button', { name: '链接' }).click()
  }
  await link()
  await look(page)
  await page.locator('.link-message .pane').first().getByRole('button', { name: '发送' }).first().click()
  await expect(mine.first().locator('.chat-goods')).toBeVisible()
  await link()
  await top(page).getByRole('tab', { name: '订单' }).click()
  // Panes are told apart by position: the first is the one the chooser opens on, the last holds
  // the orders.
  const orders = page.locator('.link-message .pane').last()
  await expect(orders.getByRole('button', { name: '发送' }).first()).toBeVisible()
  await top(page).getByPlaceholder('关键字搜索').fill('没有这样的商品')
  await top(page).getByRole('button', { name: '搜索' }).click()
  await expect(orders).toContainText('这里还没有可以发送的内容')
  // Another tab begins without the words, and so does this one afterwards.
  await top(page).getByRole('tab', { name: '收藏' }).click()
  await expect(top(page).getByPlaceholder('关键字搜索')).toHaveValue('')
  await top(page).getByRole('tab', { name: '订单' }).click()
  await orders.getByRole('button', { name: '发送' }).first().click()
  await expect(mine.first().getByText('订单号')).toBeVisible()

  const other = await openBeside('/pages/message/message', brand)
  const talk = top(other).locator('.talk', { hasText: '林晓雨' })
  // The order card was sent last, so the preview in the list of talks names that kind of message
  // instead of quoting text.
  await expect(talk).toContainText('[订单]')
  await expect(talk.locator('.unread')).toHaveText(/\d/)
  await talk.click()
  await expect(top(other).getByText('3 < 5，<order> 也能发')).toBeVisible()
  // Who comes back to the talk reads what was answered meanwhile.
  await mine.locator('.chat-goods').first().click()
  // The shopper must really be away from the talk before the answer is written, or coming back to
  // it would prove nothing.
  await expect(page).toHaveURL(/goodsDetail/)
  await top(other).getByPlaceholder('请输入').fill('今天就发货')
  await top(other).getByRole('button', { name: '发送' }).click()
  await expect(top(other).locator('.chat-row.own').getByText('今天就发货')).toBeVisible()
  await page.goBack()
  await expect(top(page).getByText('今天就发货')).toBeVisible()
  await top(other).getByRole('button', { name: '返回' }).click()
  await expect(talk.locator('.unread')).toHaveCount(0)
})

// The number of sendMessage calls tells the failures apart: 0 after the failed upload, 1 after the
// picture is sent again, and 2 after the text whose answer got lost. A third would mean that
// something was sent twice, or sent too early.
test('what did not arrive waits to be sent again, and what did is not sent twice', async ({ open, platform }) => {
  const page = await open('/pages/message/message', shopper)
  await top(page).getByText('湘味坊品牌').click()
  const mine = top(page).locator('.chat-row.own')
  await expect(mine.first()).toBeVisible()
  const sent = () => platform.log.filter(({ path }) => path === '/mall/user/sendMessage').length

  // A picture is uploaded before its message is sent. Losing the upload therefore leaves a row
  // marked as not sent, and no call to sendMessage.
  platform.faults.set('/mall/oss/upload', { drop: true, times: 1 })
  await top(page).getByRole('button', { name: '更多' }).click()
  await top(page).getByText('图片', { exact: true }).click()
  await look(page)
  // Start waiting before the tap: the event comes as a result of it, and a listener added
  // afterwards could miss it.
  const chooser = page.waitForEvent('filechooser')
  await page.getByText('从相册中选择').click()
  await (await chooser).setFiles('public/static/logo.png')
  await expect(mine.first()).toContainText('没有发出')
  const input = top(page).getByPlaceholder('请输入')
  await input.fill('还没写完')
  await page.goBack()
  // The talk now fails to load as well, so the unsent picture, the older row and the draft checked
  // below must come from what the app kept.
  platform.faults.set('/mall/user/message/detail', { drop: true, times: 1 })
  await top(page).getByText('湘味坊品牌').click()
  await expect(top(page).getByText('没有加载成功')).toBeAttached()
  await expect(mine.nth(1)).toBeVisible()
  await expect(input).toHaveValue('还没写完')
  expect(sent()).toBe(0)
  await mine.first().getByRole('button', { name: '重发' }).click()
  await expect(mine.first()).not.toContainText(/没有发出|发送中/)
  expect(sent()).toBe(1)

  await input.fill('nihao')
  // Enter during composition belongs to the input method, which uses it to accept a word. If it
  // sent the message, "nihao" would add a call and the last count would be 3.
  await input.dispatchEvent('keydown', { key: 'Enter', isComposing: true })
  // fetch() lets the server receive and store the message, then abort() makes the page see a
  // broken connection. The route serves one call, so a second attempt would reach the server
  // unhindered and be counted.
  await page.route('**/sendMessage', async call => (await call.fetch(), call.abort()), { times: 1 })
  await input.fill('在吗')
  await input.press('Enter')
  await expect(mine.first()).toContainText('在吗')
  await expect(page.getByText('操作成功')).toBeVisible()
  await expect(input).toHaveValue('')
  expect(sent()).toBe(2)
})

test('older messages come above, the place is kept, and the talk opens again with the newest', async ({
  open,
  platform,
}) => {
  const page = await open('/pages/message/message', shopper)
  await top(page).getByText('湘味坊品牌').click()
  const rows = top(page).locator('.chat-row')
  await expect(rows.first()).toBeVisible()
  const before = await rows.count()
  // Older rows are added behind this one in the page, so its index stays valid while the list
  // grows.
  const oldest = rows.nth(before - 1)
  await oldest.scrollIntoViewIfNeeded()
  await expect.poll(() => rows.count()).toBeGreaterThan(before)
  await expect(oldest).toBeInViewport()

  // Each try scrolls to the oldest row to bring in more. More than 10 are needed, or the count of
  // 10 at the end would not show that the talk starts afresh.
  await expect(async () => {
    await rows.last().scrollIntoViewIfNeeded()
    expect(await rows.count()).toBeGreaterThan(10)
  }).toPass()
  const newest = await rows.first().innerText()
  await page.goBack()
  // The server's answer is held back for 20 seconds, so rows that appear sooner are the ones kept
  // from before.
  platform.faults.set('/mall/user/message/detail', { delay: 20_000 })
  await top(page).getByText('湘味坊品牌').click()
  // The text was read with innerText, which treats line breaks and hidden parts unlike
  // textContent, so the comparison has to use the same.
  await expect(rows.first()).toHaveText(newest, { useInnerText: true })
  await expect(rows).toHaveCount(10)
})

test('a notice about what was refused leads to just that, and good news stays so', async ({ open, platform }) => {
  const { people, shops, school, goods, services } = platform.world
  const owner = people.byPhone('13800000011')!
  const { id } = owner
  const isHis = ({ memberId }: { memberId: number }) => memberId === id
  const [dishes, article, item] = [
    shops.applied(id, 'merchant')!,
    school.articles.find(isHis)!,
    goods.records.find(isHis)!,
  ]
  // He serves in two roles, and this belongs to the second.
  const [serveTypeId] = dishes.categoryIds
  // The form holds just some of the fields, hence the cast to never, which gets it past the type
  // check.
  const form = { serviceName: '牛肉粉', albumPics: dishes.photo, serveTypeId, role: 'merchant' }
  const meal = services.save(owner, form as never)
  for (const [type, record] of [
    ['SERVICE', meal],
    ['SHOP', dishes],
    ['COLLEGE_ARTICLE', article],
    ['PRODUCT', item],
  ] as const)
    for (const passes of [true, false]) {
      record.verifyStatus = VerifyStatus.VERIFY_PENDING
      // Every record is first passed and then refused, so each has one notice of either kind and
      // ends up refused. Setting it back to pending first gives the second decision an undecided
      // record too.
      platform.world.desks.get(type)!.verdict!.decide(record.id, passes, '请补充')
    }
  const page = await open('/packages/message/systemMessage/systemMessage', '13800000011')
  for (const { name } of [dishes, article, item, { name: meal.serviceName }]) {
    const notices = top(page).locator('.card', { hasText: name })
    await expect(notices.filter({ hasText: '已通过审核' }).first().getByAltText('已处理')).toBeVisible()
    await notices.filter({ hasText: '请补充' }).first().getByRole('button', { name: '去处理' }).click()
    const [field, row] = [top(page).getByRole('textbox').first(), top(page).locator('.card', { hasText: '请补充' })]
    await expect(field).toHaveValue(name)
    // For the product and the service the reason must also stand on a card with that name; for the
    // shop and the article the name in the first field is enough.
    if ([item.name, meal.serviceName].includes(name)) await expect(row).toContainText(name)
    await page.goBack()
  }
})

test('a notice about a refused account or experience opens that record, of whichever role', async ({
  open,
  platform,
}) => {
  const { people, qualifications } = platform.world
  const { id } = people.byPhone('13800000005')!
  const [account, experience] = [
    qualifications.accountOf(id, 'designer')!,
    qualifications.experienceOf(id, 'designer')!,
  ]
  // decide is taken off its object and called alone, so it must not depend on "this".
  for (const [{ decide }, record] of [
    [qualifications.accounts, account],
    [qualifications.experiences, experience],
  ] as const) {
    record.verifyStatus = 2
    decide(record.id, false, '请补充')
  }
  const page = await open('/packages/message/systemMessage/systemMessage', '13800000005')
  for (const [kind, shown] of [
    ['资质经验', experience.detail],
    ['结算账户', account.bankNo],
  ]) {
    const notice = top(page).locator('.card', { hasText: kind }).first()
    await notice.getByRole('button', { name: '去处理' }).click()
    // What an input holds is not part of the page's text, so the values are read from the
    // elements. evaluateAll does not wait for anything, hence the poll until the form is filled.
    await expect
      .poll(() =>
        top(page)
          .getByRole('textbox')
          .evaluateAll(inputs => inputs.map(one => (one as HTMLInputElement).value)),
      )
      .toContain(shown)
    await page.goBack()
  }
})

test('a notice of the platform leads to where it is handled, and counts fall once it was read', async ({ open }) => {
  const page = await open('/pages/message/message', '13800000011')
  const tile = top(page).getByRole('button', { name: '系统消息' })
  // The badge has to be there at first, or its absence at the end would say nothing.
  await expect(tile.locator('b')).toBeVisible()
  await tile.click()
  await expect(top(page).getByText(/系统消息\(\d+\)/)).toBeVisible()
  await top(page).getByRole('button', { name: '去处理' }).first().click()
  await expect(page).not.toHaveURL(/systemMessage/)
  await page.goBack()
  await top(page).getByRole('button', { name: '返回' }).click()
  await expect(tile.locator('b')).toHaveCount(0)
})
