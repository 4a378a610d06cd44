/*
 * Plays the administrator's desk, often with a second browser for the applicant or a rival
 * administrator. The tests filter the cards by kind, decide on them, and compare the list on the
 * screen with what still waits in the world. Several look at the moments when the two differ: an
 * answer that is lost, a card that has changed since it was drawn, a ruling that somebody else has
 * made first. Verdicts are checked in the world as well, because a card that disappears does not
 * prove what was stored.
 */
import type { Page } from '@playwright/test'
import { expect, look, test, top } from './app'

const admin = '13800000009'
/** Whose applications are in review. */
const applicant = '13800000022'
const desk = '/packages/me/auditing/auditing'
const cards = (page: Page) => top(page).locator('.audit-card')
const confirm = (page: Page) => page.getByRole('button', { name: '确认', exact: true }).click()

/**
 * Sets the filter and returns once the first card carries the tag of that kind. Without this wait,
 * a caller could count or decide on cards of the list from before. It needs at least one card of
 * the kind.
 */
async function only(page: Page, kind: string) {
  await top(page).getByRole('button', { name: '筛选', exact: true }).click()
  const sheet = page.locator('.van-popup:visible')
  await sheet.getByText(kind, { exact: true }).click()
  await sheet.getByRole('button', { name: '确定' }).click()
  await expect(cards(page).first().locator('.tag')).toHaveText(kind)
}

// Call the first three cards A, B and C. A reason is typed for A and used for B, so C moves up to
// second place. Then A is passed with its answer lost, C becomes the first, and C is passed as
// well. That makes three decisions, hence `all.length - 3` at the end.
test('an administrator decides one after the other, and nothing that waits is skipped', async ({ open, platform }) => {
  // Asked again whenever it is called, while `all` keeps the state from before the first verdict
  // to count from.
  const waiting = () => platform.world.desks.get('COUPON')!.waiting()
  const all = waiting()
  const page = await open(desk, admin)
  await only(page, '优惠券')
  // These are inner texts, with the line breaks of the layout. The comparisons below therefore ask
  // for `useInnerText`, as the plain text content would differ.
  const [first, , third] = await cards(page).allInnerTexts()

  await cards(page).first().getByText('不通过').click()
  const reason = page.getByPlaceholder('请说明不通过的原因')
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('请说明不通过的原因', { exact: true })).toBeVisible()
  await reason.fill('面额与活动不符')
  await page.getByRole('button', { name: '关闭' }).click()
  // One text serves all cards until it has been sent.
  await cards(page).nth(1).getByText('不通过').click()
  await expect(reason).toHaveValue('面额与活动不符')
  await page.getByRole('button', { name: '确定' }).click()
  // B is gone and C has taken its place directly behind A, so no waiting card was skipped when the
  // list closed up.
  await expect(cards(page).nth(1)).toHaveText(third, { useInnerText: true })
  await expect(reason).toBeHidden()

  // The verdict stands, its answer is lost, and the list tells.
  await page.route(
    '**/mall/user/audit',
    async route => {
      await route.fetch()
      await route.abort()
    },
    { times: 1 },
  )
  await cards(page).first().getByText('通过', { exact: true }).click()
  await confirm(page)
  await expect(cards(page).first()).toHaveText(third, { useInnerText: true })
  // Guards the checks above: if A and C read the same, finding C's text in first place would prove
  // nothing.
  expect(first).not.toBe(third)
  const told = all.flatMap(({ memberId }) => platform.world.notices.platformOf(memberId))
  // One member can have several applications waiting, and his notices are then collected several
  // times over. The set counts each notice once, so exactly one refusal has gone out, although the
  // sheet was opened on two cards.
  expect(new Set(told.filter(({ content }) => content.includes('面额与活动不符'))).size).toBe(1)

  await cards(page).first().getByText('通过', { exact: true }).click()
  await confirm(page)
  await expect.poll(() => waiting().length).toBe(all.length - 3)
  // The whole block is tried again until it passes. The short limit inside it lets a failed count
  // lead quickly to another scroll, which brings further cards into the list.
  await expect(async () => {
    await cards(page).last().scrollIntoViewIfNeeded()
    await expect(cards(page)).toHaveCount(all.length - 3, { timeout: 500 })
  }).toPass()
})

test('an applicant is refused with a reason, corrects it, passes, and works without a new login', async ({
  open,
  openBeside,
  platform,
}) => {
  const { people, qualifications, applications, notices } = platform.world
  const member = people.byPhone(applicant)!
  const centre = await openBeside('/packages/me/workerCenter/workerCenter', applicant)
  // A locator is looked up anew at each use, so this one also serves after the reloads below.
  const state = top(centre).getByRole('heading', { level: 2 }).first()
  await expect(state).toHaveText('审核中')

  // The slow overview of the first registration must not stand under the chosen one.
  platform.faults.set('/mall/user/stat/overview', { delay: 1000, times: 1 })
  const { id: adminId } = qualifications.registration(member.id, 'merchant')!
  const page = await open(
    `/packages/me/userDetail/userDetail?role=admin&userId=${member.id}&adminId=${adminId}&userType=7`,
    admin,
  )
  const chosen = top(page).locator('.chosen')
  await expect(chosen).toContainText('本地商家')
  const decide = async (verdict: string) => {
    await top(page).getByRole('button', { name: '处理服务商' }).click()
    await page.getByText(verdict, { exact: true }).click()
  }
  await decide('不通过')
  await page.getByPlaceholder('请说明不通过的原因').fill('头像不清晰')
  await look(page)
  await page.getByRole('button', { name: '确定' }).click()
  await expect(chosen).toContainText(/服务商\s*未通过/)
  expect(notices.platformOf(member.id)[0].content).toContain('头像不清晰')
  await expect(top(page).getByText('资质经验')).toBeVisible()
  await expect(top(page).getByText('店铺信息')).toBeHidden()

  await centre.reload()
  await expect(state).toHaveText('未通过')
  // From here to the two decisions below, the test works on the world directly and not through the
  // pages, which leaves the registration to be decided in the browser.
  applications.goOn(member)
  qualifications.identities.decide(qualifications.identityOf(member.id)!.id, true)
  qualifications.experiences.decide(qualifications.experienceOf(member.id, 'workman')!.id, true)
  // He has read of the one that was refused: first he sees that another one waits.
  for (const state of ['待审核', '审核通过']) {
    // The same verdict is given twice: after the first the chosen entry shows 待审核, after the
    // second 审核通过. Inside this loop `state` is that word and hides the locator of the same name.
    await decide('通过')
    await confirm(page)
    await expect(chosen).toContainText(state)
  }
  // A reload keeps the stored login, so the centre has to show the new role with the token from
  // before.
  await centre.reload()
  await expect(top(centre).getByText('服务接单')).toBeVisible()
  expect(qualifications.registration(member.id, 'merchant')!.verifyStatus).toBe(2)
})

test('refunds, appeals, brands, posts and accounts are decided in one sitting', async ({ open, platform }) => {
  const { afterSales, desks } = platform.world
  const page = await open(desk, admin)
  for (const [kind, type, verdict] of [
    ['商品退款', 'PRODUCT_ORDER_REFUND', '同意'],
    ['服务退款', 'SERVICE_ORDER_REFUND', '同意'],
    ['品牌', 'BRAND', '通过'],
    ['文章', 'COLLEGE_ARTICLE', '通过'],
    ['结算账户', 'BANK', '通过'],
  ] as const) {
    await only(page, kind)
    // Counted in the world and not on the screen, as the list may show just a part of what waits.
    const before = desks.get(type)!.waiting().length
    await cards(page).first().getByText(verdict, { exact: true }).click()
    await confirm(page)
    // Waiting for the count also makes sure that the verdict has arrived before the filter is
    // changed for the next kind.
    await expect.poll(() => desks.get(type)!.waiting().length, kind).toBe(before - 1)
  }

  await only(page, '商品申诉')
  const [{ orderId }] = desks.get('ORDER_APPEAL')!.waiting()
  const before = await cards(page).count()
  await cards(page).first().getByText('处理').click()
  await top(page).getByPlaceholder('请详细说明处理结果').fill('凭证属实，支持退款')
  // Sending an appeal takes two calls, the ruling and then the refund. The fault hits the second,
  // so after the first tap the ruling is stored and the refund is not. The log below must
  // therefore hold a single ruling after two taps.
  platform.faults.set('/mall/order/return/apply', { refuse: '退款通道繁忙', times: 1 })
  const send = top(page).getByRole('button', { name: '确定' })
  await send.click()
  await expect(page.getByText('退款通道繁忙')).toBeVisible()
  // The ruling stands; only the refund is asked for again.
  await send.click()
  await expect(cards(page)).toHaveCount(before - 1)
  expect(platform.log.filter(({ path }) => path.endsWith('resolve/appeal'))).toHaveLength(1)
  expect(afterSales.all[0]).toMatchObject({ order: { sn: orderId }, isRuled: true, description: '凭证属实，支持退款' })
})

test('what has changed under an open card is read again before it is decided on', async ({
  open,
  openBeside,
  platform,
}) => {
  const { people, qualifications } = platform.world
  const owner = people.byPhone('13800000004')!
  const promise = { type: 'SERVICE_SERVE_PROMISE', name: '免费上门', status: 1, role: 'workman' } as const
  const { id } = qualifications.promises.save(owner, { ...promise, describe: '不收上门费' })
  const desks = [await open(desk, admin), await openBeside(desk, '13800000010')]
  const card = (page: Page) => cards(page).filter({ hasText: '免费上门' })
  for (const page of desks) await expect(card(page)).toContainText('不收上门费')
  // Saved under the same id, this changes the promise while both desks still show the old
  // description.
  qualifications.promises.save(owner, { ...promise, describe: '收上门费' }, id)

  const [first, second] = desks
  await card(first).getByText('不通过').click()
  await first.getByPlaceholder('请说明不通过的原因').fill('与实际不符')
  await first.getByRole('button', { name: '确定' }).click()
  await expect(first.getByText('该承诺已修改，请刷新后查看')).toBeVisible()
  await expect(card(first)).toContainText('描述 :\n收上门费', { useInnerText: true })
  // The reason is not typed again: it outlived the refused verdict, and the world holds it at the
  // end.
  await card(first).getByText('不通过').click()
  await first.getByRole('button', { name: '确定' }).click()
  await expect(card(first)).toHaveCount(0)

  await card(second).getByText('通过', { exact: true }).click()
  await confirm(second)
  await expect(second.getByText('该承诺已审批，请刷新后查看')).toBeVisible()
  await expect(card(second)).toHaveCount(0)
  // The second administrator wanted to pass what the first had refused. The refusal and its reason
  // stand.
  expect(qualifications.promises.own(owner, id)).toMatchObject({ verifyStatus: 0, rejectDescribe: '与实际不符' })
})

test('of two rulings on an appeal the second is refused, and is told so', async ({ open, openBeside, platform }) => {
  // The last one that waits, to match `cards(page).last()` below.
  const appeal = platform.world.desks.get('ORDER_APPEAL')!.waiting().at(-1)
  const desks = [await open(desk, admin), await openBeside(desk, '13800000010')]
  for (const page of desks) {
    await only(page, '商品申诉')
    await cards(page).last().getByText('处理').click()
    await top(page).getByPlaceholder('请详细说明处理结果').fill('维持商家的决定')
  }
  const [first, second] = desks
  await top(first).getByText('否', { exact: true }).click()
  await top(first).getByRole('button', { name: '确定' }).click()
  await expect(cards(first).first()).toBeVisible()
  // The second administrator leaves the choice as the form offers it and does not pick 否 like the
  // first.
  await top(second).getByRole('button', { name: '确定' }).click()
  await expect(second.locator('.van-toast')).toHaveText('售后申请已处理，请刷新后查看')
  await expect(second.getByText('操作成功')).toHaveCount(0)
  await expect(cards(second).first()).toBeVisible()
  expect(platform.world.desks.get('ORDER_APPEAL')!.waiting()).not.toContainEqual(appeal)
  // Neither ruling may lead to a refund: the first said 否, and the second was refused before any
  // refund was asked for.
  expect(platform.log.filter(({ path }) => path.endsWith('return/apply'))).toHaveLength(0)
})

test('of a buyer from another region an administrator is offered nothing that he may not open', async ({ open }) => {
  const page = await open(desk, '13800000012')
  await only(page, '商品退款')
  await cards(page).getByRole('button', { name: '林晓雨' }).first().click()
  await expect(top(page).getByText('该用户由其他区域管理')).toBeVisible()
  // Checked after the message has appeared; on a page that is still loading, the missing text
  // would prove nothing.
  await expect(top(page).getByText('实名信息')).toHaveCount(0)
})

test('an administrator agrees to a return, which goes to the seller and not to him', async ({ open, platform }) => {
  const { afterSales, people } = platform.world
  const seller = people.byPhone('13800000006')!
  const application = afterSales.all.find(
    ({ order, kind, status }) => order.shop.memberId === seller.id && kind === 0 && status === 2,
  )!
  const page = await open(
    `/packages/me/afterSalesDetail/afterSalesDetail?role=admin&applyId=${application.id}`,
    '13800000012',
  )
  await top(page).getByRole('button', { name: '同意退货' }).click()
  await confirm(page)
  await expect(top(page).getByRole('button', { name: '同意退款' })).toBeVisible()
  // The address for the return has to be one of the seller's own, although the administrator is
  // the one who agreed.
  expect(seller.addresses).toContainEqual(application.returnTo)
})
