/*
 * Plays whole stories of promotion, from a promoter's showcase, cart, poster or invitation to
 * another user who follows him, buys or registers. The promoter and the other user have pages of
 * their own, from open and openBeside, and both work on the same platform.world. Links travel
 * between them through the clipboard, and income is read before and after a purchase so that the
 * difference belongs to this sale. The steps build on one another: marks, carts and follows have
 * to be in place before the other user arrives.
 */
import type { Page } from '@playwright/test'
import type { PageUrl } from '../src/core/pages'
import { expect, logIn, look, loseAnswer, slide, test, top } from './app'

const [shopper, seller] = ['13800000001', '13800000003']
const desk = '/packages/service/workerShowcaseManage/workerShowcaseManage'
const button = (page: Page, name: string | RegExp) => top(page).getByRole('button', { name, exact: true })
/**
 * Changing the hash moves the running app to another page without loading it anew, and void keeps
 * the assigned text from being sent back to the test.
 */
const go = (page: Page, url: string) => page.evaluate(hash => void (location.hash = hash), url)

test('a reader finds the promoter behind an article, follows him and buys in his showcase, which he sees everywhere', async ({
  open,
  openBeside,
  platform,
}) => {
  // Triples the time limit, because two pages go through marking, sharing, following and a
  // payment.
  test.slow()
  const { people, promoters, goods, shops, school, follows } = platform.world
  const promoter = people.byPhone(seller)!
  const { sellerId } = promoter.roleIds
  const own = platform.world.goods.favourites(promoter.id)
  // Clears earlier marks, so that the two goods recommended below are the whole carousel, which is
  // counted as 2 later on.
  for (const entry of own.values()) Object.assign(entry, { isTop: false, isRecommended: false })
  // The goods are bought without detours, so they have to be saleable, in stock and from a shop
  // that is not closed. They need a commission rate too, or the promoter's income would not rise.
  const wares = promoters
    .showcase(promoter)
    .map(entry => entry.goods)
    .filter(
      one =>
        goods.isSaleable(one) && !one.warehouse && !shops.closed(one.shop) && one.commissionRate && one.skus[0].stock,
    )
  const [wanted, second] = wares
  const before = promoters.income(promoter)

  const page = await open(desk, seller)
  const row = (name: string) => top(page).locator('.next-swipe-action').filter({ hasText: name })
  async function mark({ name }: typeof wanted, ...acts: string[]) {
    for (const act of acts) {
      // The buttons lie beside the row and come out by sliding. Every act starts with a slide of
      // its own, and the row is found by name, so it does not matter if a mark has moved it.
      await slide(page, row(name), 180)
      await row(name).getByRole('button', { name: act, exact: true }).click()
      await expect(row(name).locator('.tag').getByText(act)).toBeVisible()
      await look(page)
    }
  }
  await mark(wanted, '置顶', '推荐')
  await mark(second, '推荐')
  await row(second.name).getByRole('checkbox').click()
  await row(wanted.name).getByRole('checkbox').click()
  await button(page, '分享').last().click()
  // Without this permission the test could not read the clipboard below.
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await page.getByRole('button', { name: '一键分享' }).click()
  await expect(page.getByText('链接已复制')).toBeVisible()
  // The link names the promoter by the id of his seller role, whereas follows go by his member id.
  expect(await page.evaluate(() => navigator.clipboard.readText())).toContain(
    `/#/packages/service/workerShowcase/workerShowcase?sellerId=${sellerId}`,
  )

  const { id } = school.articles.find(article => article.member === promoter && school.isOpenTo(article))!
  const reader = await openBeside(`/packages/service/contentDetail/contentDetail?articleId=${id}`, shopper)
  await top(reader).locator('.person-row').first().click()
  await expect(top(reader).getByText('TA的粉丝')).toBeVisible()
  // Its answer is lost, and he is followed all the same.
  await loseAnswer(reader, '/mall/artisan/workman/follow')
  await button(reader, '关注').click()
  await expect(button(reader, '已关注')).toBeVisible()
  await button(reader, '看看橱窗').click()
  await expect(top(reader).locator('.carousel article')).toHaveCount(2)
  // One of the goods was marked 置顶, so it has to come before the others that show a price.
  await expect(
    top(reader)
      .locator('.top-goods, .card')
      .filter({ hasText: /到手价/ })
      .first(),
  ).toContainText(wanted.name)
  await top(reader).locator('.waterfall .goods-card').filter({ hasText: wanted.name }).click()
  await button(reader, '购买').click()
  // Pages that lie underneath may hold a sheet of their own, so the visible one is taken.
  const sheet = reader.locator('.sku-selector').filter({ visible: true })
  await look(reader)
  await sheet.getByRole('button', { name: '立即购买' }).click()
  await top(reader).getByRole('button', { name: '支付' }).click()
  // The payment stands in an iframe, which a locator of the page does not enter by itself.
  await reader.frameLocator('iframe').getByRole('button', { name: '立即支付' }).click()
  await expect(reader.getByRole('heading', { name: '支付成功' })).toBeVisible()

  // Income is counted in hundredths and shown in whole units: a rise of 1250 becomes 12.5, and the
  // order has to read +12.5.
  const profit = (promoters.income(promoter) - before) / 100
  expect(profit).toBeGreaterThan(0)
  await go(page, '/packages/me/popularize/popularize')
  const order = top(page).locator('article').filter({ hasText: '林晓雨' }).first()
  await expect(order).toContainText(wanted.name)
  await expect(order).toContainText(`+${profit}`)

  // Who is followed stands on the list, and stays there as long as it is open.
  expect(follows.isFollowing(people.byPhone(shopper)!.id, promoter.id)).toBe(true)
  await go(reader, `/packages/me/followFansList/followFansList?text=${encodeURIComponent('我的关注')}`)
  const followed = top(reader).locator('.person').filter({ hasText: promoter.nickname })
  await followed.getByRole('button').click()
  await expect(followed.getByRole('button', { name: '关注', exact: true })).toBeVisible()
  expect(follows.isFollowing(people.byPhone(shopper)!.id, promoter.id)).toBe(false)
})

test('friends open what a promoter shares, wherever he does, and buy on his account', async ({
  open,
  openBeside,
  platform,
}) => {
  test.slow()
  const { people, promoters, goods, carts, shops, follows } = platform.world
  const [promoter, friend] = [seller, shopper].map(phone => people.byPhone(phone)!)
  const [wanted, second] = goods
    .forSale()
    .filter(one => !one.warehouse && !shops.closed(one.shop) && one.skus[0].stock > 1 && one.skus[0].price > 5000)
  // The choice above does not ask for a commission, so the goods to be bought get one here, before
  // anything is shared.
  Object.assign(wanted, { commissionRate: 10 })
  for (const one of [second, wanted]) carts.put(promoter.id, one, one.skus[0], 1)

  const page = await open('/packages/mall/cart/cart', seller)
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  const copied = async (press: () => Promise<unknown>) => {
    await press()
    await expect(page.getByText('链接已复制')).toBeVisible()
    const link = await page.evaluate(() => navigator.clipboard.readText())
    // Waits until the message has gone. Otherwise the next copy would find the old message still
    // there and might read the clipboard too early.
    await expect(page.getByText('链接已复制')).toBeHidden()
    // Keeps what follows the #, which is the address that go and openBeside take:
    // /#/pages/login/login?shareCode=5 becomes /pages/login/login?shareCode=5.
    return link.split('#')[1] as PageUrl
  }
  const fromCart = async (name: string) => {
    await top(page).getByRole('checkbox', { name }).click()
    await button(page, '分享').click()
    await look(page)
    const link = await copied(() => page.getByRole('button', { name: '一键分享' }).click())
    // Going back leaves the share view, so that the next checkbox can be reached.
    await page.goBack()
    await look(page)
    return link
  }
  const fromPoster = async (entry: string) => {
    await button(page, '分享').click()
    await look(page)
    await page.getByText('长按可保存海报').filter({ visible: true }).click()
    await look(page)
    // The button that opened the poster can bear the same name as the one on it, so the last match
    // is pressed.
    return copied(() => page.getByRole('button', { name: entry, exact: true }).last().click())
  }
  const one = await fromCart(wanted.name)
  // The first one is still ticked.
  const both = await fromCart(second.name)
  await go(page, `/packages/mall/goodsDetail/goodsDetail?id=${second.id}`)
  const card = await fromPoster('分享小程序')
  await go(page, `/packages/mall/shop/shop?adminId=${shops.adminId(second.shop)}&shopId=${second.shop.id}`)
  const shop = await fromPoster('分享')
  await go(page, '/packages/me/popularizeShare/popularizeShare')
  expect(await fromPoster('分享')).toBe(`/pages/login/login?shareCode=${people.shareCode(promoter)}`)

  // The friend has an account, but not yet a login here.
  const before = promoters.income(promoter)
  // This follow belongs to the friend's account. When 已关注 appears after the login, the goods page
  // has taken notice of who he is.
  follows.follow(friend.id, wanted.shop.memberId, shops.adminId(wanted.shop))
  const visitor = await openBeside(one)
  await expect(top(visitor).getByRole('heading', { name: wanted.name })).toBeVisible()
  await button(visitor, '购买').click()
  await logIn(visitor, shopper)
  await expect(button(visitor, '已关注')).toBeVisible()
  await button(visitor, '购买').click()
  const sheet = visitor.locator('.sku-selector').filter({ visible: true })
  await look(visitor)
  await sheet.getByRole('button', { name: '立即购买' }).click()
  await top(visitor).getByRole('button', { name: '支付' }).click()
  await visitor.frameLocator('iframe').getByRole('button', { name: '立即支付' }).click()
  await expect(visitor.getByRole('heading', { name: '支付成功' })).toBeVisible()
  // The price depends on buyer and seller, so the expected commission is worked out for this
  // friend and this promoter. Income has to rise by exactly that amount.
  const { commission } = platform.world.prices(wanted, wanted.skus[0], friend, promoter.roleIds.sellerId)
  expect(promoters.income(promoter) - before).toBe(commission)

  // A chat message is the fourth way to recommend the second goods, beside the cart link, the
  // poster and the shop.
  platform.world.chats.send(promoter.id, friend.id, `<shareProducts>${second.id}</shareProducts>`)
  const talk = `/packages/message/chatMessage/chatMessage?senderId=${promoter.id}&receiverId=${friend.id}`
  // The flag tells whether the link opens the goods themselves. The other three lead to a list or
  // a talk, where the goods have to be picked first.
  for (const [link, isPage] of [
    [both, false],
    [card, true],
    [shop, false],
    [talk, false],
  ] as const) {
    await go(visitor, link)
    // What is found by the shop's own search is recommended too.
    if (link === shop) await top(visitor).locator('.search-link').click()
    if (!isPage) await top(visitor).locator('article').filter({ hasText: second.name }).first().click()
    await button(visitor, '加入购物车').click()
    await look(visitor)
    // Counts pieces instead of entries, because the same goods are added in every round and may
    // share one entry.
    const pieces = () => carts.of(friend.id).reduce((sum, { quantity }) => sum + quantity, 0)
    const count = pieces()
    await sheet.getByRole('button', { name: '加入购物车' }).click()
    // The count below is read once, without polling, so the sheet has to be closed first.
    await expect(sheet).toBeHidden()
    expect(pieces()).toBe(count + 1)
    // Looks at the newest entry in every round, so each of the four ways has to credit the
    // promoter by itself.
    expect(carts.of(friend.id)[0]).toMatchObject({ goods: second, promoterId: promoter.roleIds.sellerId })
  }
})

test('who opens an invitation, looks around and then registers stands on the list of its owner', async ({
  open,
  openBeside,
  platform,
}) => {
  const { people, codes } = platform.world
  // No account has this number yet. Its last four digits come back in the name 用户2222 on the
  // owner's list.
  const phone = '13900002222'
  const page = await open(`/pages/login/login?shareCode=${people.shareCode(people.byPhone(seller)!)}`)
  await button(page, '返回').click()
  await expect(page).toHaveURL(/mall\/mall/)
  // The reload empties the app's memory, and the login page opened next has no shareCode in its
  // address. The invitation therefore has to be kept in the browser's storage or on the server.
  await page.reload()
  await page.goto('/#/pages/login/login')
  await button(page, '短信登录').click()
  await top(page).getByPlaceholder('请输入手机号码').fill(phone)
  // The picture may be asked for more than once, so the latest request decides which deviceNo
  // counts. Before the first request this gives an empty text, and the poll goes on until an
  // answer is known.
  const asked = () => platform.log.findLast(({ path }) => path === '/mall/checkcode')?.query.deviceNo ?? ''
  await expect.poll(() => codes.answerOf(asked())).toBeDefined()
  await top(page).getByPlaceholder('请输入图形验证码').fill(codes.answerOf(asked())!)
  await top(page).getByRole('checkbox').click()
  await button(page, '获取短信验证码').click()
  await expect.poll(() => codes.smsCodeOf(phone)).toBeDefined()
  await top(page).getByLabel('短信验证码').fill(codes.smsCodeOf(phone)!)
  // No button is pressed after the code is filled in, so the complete code alone has to create the
  // account.
  await expect.poll(() => people.byPhone(phone)).toBeDefined()

  const owner = await openBeside('/packages/me/popularizeUser/popularizeUser', seller)
  await expect(top(owner).locator('.person-row').first()).toContainText('用户2222')
})

test('only what the server has taken out leaves the showcase, the ticks and what is shared', async ({
  open,
  platform,
}) => {
  const page = await open(desk, seller)
  const rows = top(page).locator('.next-swipe-action')
  const name = (index: number) => rows.nth(index).locator('h3').innerText()
  await expect(rows.first()).toBeVisible()
  // The names are noted now, because the indexes shift as soon as a row is gone.
  const [first, second] = [await name(0), await name(1)]
  for (const index of [0, 1]) await rows.nth(index).getByRole('checkbox').click()
  await expect(top(page).getByText('全选(2)')).toBeVisible()
  await button(page, '管理').click()
  await button(page, '更多').click()
  await look(page)
  // Two goods are ticked and one call is refused, so one is deleted while the other has to stay,
  // still ticked.
  platform.faults.set('/mall/product/cancel/favorite', { refuse: '系统繁忙', times: 1 })
  await page.getByText('删除', { exact: true }).last().click()
  await page.getByRole('button', { name: '确认' }).click()
  await expect(page.getByText('系统繁忙')).toBeVisible()
  await expect(top(page).getByText('全选(1)')).toBeVisible()
  // Either of the two may be the refused one, so the check accepts both names and asks for exactly
  // one row.
  await expect(rows.filter({ hasText: first }).or(rows.filter({ hasText: second }))).toHaveCount(1)

  // The second of two taps is not meant for the goods, which slide back under the finger.
  await look(page)
  await slide(page, rows.first(), 180)
  await look(page)
  // Measured while the row stands open, since the goods cover this place again once it slides
  // back.
  const { x, y } = (await rows.first().locator('.buttons').boundingBox())!
  // Each pause follows its tap, so the second tap comes about 120 ms after the first, at the same
  // point. The address must not change, or the tap has opened the goods.
  for (const pause of [120, 0]) {
    await page.touchscreen.tap(x + 75, y + 40)
    await page.waitForTimeout(pause)
  }
  await look(page)
  await expect(page).toHaveURL(/workerShowcaseManage$/)

  // A short slide closes again, and a tap opens the goods and no buttons.
  await slide(page, rows.first(), 60)
  // While the row is closed, inert keeps the hidden buttons from being pressed or focused.
  await expect(rows.first().locator('.buttons')).toHaveAttribute('inert')
  await look(page)
  await rows.first().locator('h3').click()
  // Goods opened from the showcase carry the sellerId along in their address.
  await expect(page).toHaveURL(/goodsDetail\?id=\d+&sellerId=\d+/)
})
