/*
 * Follows a user through the start of the app, the ways to log in, an expired login and a logout.
 * The platform's faults refuse, delay or drop calls, and its log and world supply codes and show
 * what arrived. Much of it is about what outlives a login: what was typed or open waits for the
 * same member, while for another one, or after a logout, it must be gone from the page, the
 * storage and the browser's history. Several tests use a second tab, which shares localStorage
 * with the first. A fault has to be set before the step that is to meet it.
 */
import type { Page } from '@playwright/test'
import type { PlatformServer } from '../server/app'
import { expect, logIn, logOut, look, pullDown, test, top } from './app'
import { setHidden } from './phone'

test('a newcomer sees the guide once, then the mall, and may look at every tab', async ({ page }) => {
  await page.goto('/')
  await page.getByRole('button', { name: '跳过' }).click()
  await expect(page.getByRole('button', { name: '商城' })).toHaveAttribute('aria-current', 'page')
  // Nobody is logged in here, so none of these tabs may send the newcomer to the login.
  for (const tab of ['服务', '消息', '商学院', '我的']) {
    await page.getByRole('button', { name: tab, exact: true }).click()
    await expect(page.getByRole('button', { name: tab, exact: true })).toHaveAttribute('aria-current', 'page')
  }
  await expect(page.getByText('点击登录')).toBeVisible()
  // The prompt is there again right after the reload, without another click on 跳过: the guide isn't
  // shown a second time.
  await page.reload()
  await expect(page.getByText('点击登录')).toBeVisible()
})

test('where a browser keeps nothing of a site, the app runs until it is closed', async ({ page }) => {
  // Runs before the page's own scripts at each load. The getter throws, so even touching
  // window.localStorage fails, not just reading a key from it.
  await page.addInitScript(() =>
    Object.defineProperty(window, 'localStorage', {
      get() {
        throw new DOMException('Access is denied for this document.', 'SecurityError')
      },
    }),
  )
  await page.goto('/#/pages/me/me')
  await page.getByText('点击登录').click()
  await logIn(page, '13800000001')
  await expect(top(page).getByText('林晓雨')).toBeVisible()
})

test('a page has its title and its way back before its file is here', async ({ open }) => {
  const page = await open('/pages/me/me', '13800000001')
  // The Promise runs its callback at once and puts its resolve here. The empty function only gives
  // the variable a value until then.
  let arrive = () => {}
  const file = new Promise<void>(resolve => (arrive = resolve))
  // Set after 我的 has loaded, so it holds back only what is requested from now on. Once arrive has
  // been called, the promise stays resolved and later requests pass straight through.
  await page.route(/assets\/me-.*js/, route => file.then(() => route.continue()))
  await page.getByText('收货地址').click()
  await expect(top(page).getByRole('heading', { name: '收货地址' })).toBeVisible()
  await expect(top(page).getByRole('status', { name: '加载中' })).toBeVisible()
  await look(page)
  // Going back must work while the file is still missing, and the page that was left must not push
  // itself in front later.
  await top(page).getByRole('button', { name: '返回' }).click()
  await expect(top(page).getByText('林晓雨')).toBeVisible()
  await look(page)
  await page.getByText('收货地址').click()
  // Called after the second opening, so the address page fills in while it is waiting in view.
  arrive()
  await expect(top(page).getByText('八一路228号芙蓉苑3栋502')).toBeVisible()
})

test('whoever has the app open while a newer one takes its place gets on with that', async ({ open }) => {
  const page = await open('/pages/me/me', '13800000001')
  const isOld = (url: URL) => url.pathname.startsWith('/assets/me-')
  // Stands for a server where the old files are gone: they answer 404, and the start page names
  // another script.
  await page.route(isOld, route => route.fulfill({ status: 404 }))
  await page.route('/', route => route.fulfill({ body: '<script type="module" src="/assets/newer.js"></script>' }))
  await page.getByText('收货地址').click()
  await expect(page.getByText('应用已更新，重新打开就能继续')).toBeVisible()
  // Has to come before the click, or the reopened app would get the replaced start page again.
  await page.unrouteAll()
  await page.getByRole('button', { name: '重新打开' }).click()
  await expect(top(page).getByText('八一路228号芙蓉苑3栋502')).toBeVisible()
})

test('a login by password survives a restart and a logout leaves nothing behind', async ({ open, platform }) => {
  const page = await open('/pages/me/me')
  await page.getByText('点击登录').click()
  await page.getByPlaceholder('请输入手机号码').fill('13800000011')
  // This password isn't judged until the box is ticked: the first click only brings the request to
  // agree, the second one the refusal.
  await page.getByPlaceholder('请输入密码').fill('wrong1')
  await page.getByRole('button', { name: '登录', exact: true }).click()
  await expect(page.getByText('请勾选同意协议')).toBeVisible()
  await page.getByRole('checkbox').click()
  await page.getByRole('button', { name: '登录', exact: true }).click()
  await expect(page.getByText('账号或密码错误')).toBeVisible()

  await page.getByPlaceholder('请输入密码').fill('abc123')
  await page.getByRole('button', { name: '登录', exact: true }).click()
  await expect(page.getByText('赵全能 & 家人')).toBeVisible()
  await expect(page.getByText('创客', { exact: true })).toBeVisible()
  await page.reload()
  await expect(page.getByText('赵全能 & 家人')).toBeVisible()

  await logOut(page)
  // Exactly these two keys may outlast a logout. A new key that is kept across logouts has to be
  // added here.
  expect(await page.evaluate(() => Object.keys(localStorage).sort())).toEqual(['launchFlag', 'mark'])
  // A query easily ends up in logs and histories, so the password must not occur in one.
  expect(platform.log.some(call => JSON.stringify(call.query).includes('abc123'))).toBe(false)
})

test('two expired calls open one login page, and the login leads back', async ({ open, platform }) => {
  // Enough for the calls that 我的 makes at its start to fail together; still only one login page
  // may open.
  platform.faults.set('/mall/user/', { expire: true, times: 3 })
  const page = await open('/pages/me/me', '13800000001')
  await expect(page.getByText('欢迎登录')).toHaveCount(1)
  await expect(page.getByText('登录已过期，请重新登录')).toBeVisible()
  await page.getByPlaceholder('请输入手机号码').fill('13800000001')
  await page.getByPlaceholder('请输入密码').fill('abc123')
  await page.getByRole('checkbox').click()
  // Any expiry not used up yet would otherwise hit the calls after the new login.
  platform.faults.clear()
  await page.getByRole('button', { name: '登录', exact: true }).click()
  await expect(page.getByText('林晓雨')).toBeVisible()
  await expect(page.getByText('欢迎登录')).toHaveCount(0)
})

test('a first login through another provider binds a proved phone number', async ({ open, platform }) => {
  const page = await open('/pages/login/login')
  await page.getByRole('checkbox').click()
  await page.getByRole('button', { name: '微信登录' }).click()
  await page.frameLocator('iframe').getByText('阿远').click()

  await expect(page.getByText('请绑定手机号码')).toBeVisible()
  const binding = top(page)
  await binding.getByPlaceholder('请输入手机号码').fill('13900001111')
  await expect(binding.getByAltText('图形验证码')).toBeVisible()
  // The picture has to be visible first, for only then has its request been logged. The last such
  // call counts, as its device number belongs to the picture now shown.
  const device = platform.log.findLast(call => call.path === '/mall/checkcode')!.query.deviceNo
  await binding.getByPlaceholder('请输入图形验证码').fill(platform.world.codes.answerOf(device)!)
  await binding.getByText('获取验证码').click()
  // The countdown shows that the message went out; before that there might be no code to read from
  // the world.
  await expect(page.getByText(/^\d+s$/)).toBeVisible()
  await binding.getByPlaceholder('请输入短信验证码').fill(platform.world.codes.smsCodeOf('13900001111')!)
  await binding.getByRole('button', { name: '确认' }).click()
  await expect(page.getByRole('button', { name: '商城' })).toHaveAttribute('aria-current', 'page')
  await page.getByRole('button', { name: '我的' }).click()
  // The new member is named after the last four digits of 13900001111.
  await expect(page.getByText('用户1111')).toBeVisible()
})

test('a new text message begins with empty cells, and a code that found no line is sent once that is back', async ({
  open,
  page,
  platform,
}) => {
  const { codes } = platform.world
  const phone = '13800000001'
  // Makes a picture under a name of the test's own, so that its answer can go into the address
  // together with the matching cid.
  codes.picture('mine')
  // Must come before the page is opened, so that the countdown runs on this clock and can be moved
  // forward.
  await page.clock.install()
  await open(`/packages/login/code/code?phone=${phone}&checkCode=${codes.answerOf('mine')}&cid=mine`)
  const cells = top(page).getByLabel('短信验证码')
  await expect(top(page).getByText('秒后重新获取验证码')).toBeVisible()
  // Three digits are an unfinished code, so nothing is sent, and the cells have something to lose
  // when a new message is ordered.
  await cells.fill('123')
  await page.clock.fastForward(61_000)
  await top(page).getByText('点击重新发送').click()
  await expect(cells).toHaveValue('')
  await expect(top(page).getByText('秒后重新获取验证码')).toBeVisible()

  await page.context().setOffline(true)
  // A complete code is sent without a button. Offline it can't arrive, and the page must keep it.
  await cells.fill(codes.smsCodeOf(phone)!)
  await expect(top(page).getByText('登录没有完成，点击重试')).toBeVisible()
  // Nothing is clicked after this: the return of the line alone must finish the login.
  await page.context().setOffline(false)
  await expect(page).toHaveURL(/mall\/mall/)
  expect(await page.evaluate(() => localStorage.token)).toBeTruthy()
})

test('what a login asks users to agree to can be read', async ({ open }) => {
  const page = await open('/pages/login/login')
  await page.getByText('隐私政策').click()
  await expect(page.frameLocator('iframe').getByText('我们不会向无关的第三方出售')).toBeVisible()
  // The address to preview comes from the link, so it can be anything. A javascript: one has to
  // end in the message instead of being opened.
  await page.evaluate(() => (location.hash = '/packages/me/rulesPreview/rulesPreview?url=javascript:alert(1)'))
  await expect(top(page).getByText('这个页面打不开')).toBeVisible()
})

test('a login leads back to what was being bought, and a declined one to where there is something to see', async ({
  open,
  platform,
}) => {
  // The second option is chosen below, so there must be two SKUs, and stock for each, or the
  // button might not lead to the login.
  const goods = platform.world.goods.forSale().find(({ skus }) => skus.length > 1 && skus.every(({ stock }) => stock))!
  const page = await open(`/packages/mall/goodsDetail/goodsDetail?id=${goods.id}`)
  await top(page).getByRole('button', { name: '加入购物车' }).click()
  const sheet = top(page).locator('.sku-selector')
  await sheet.locator('.option').nth(1).click()
  await sheet.getByRole('button', { name: '加入购物车' }).click()
  await expect(top(page).getByText('欢迎登录')).toBeVisible()

  // Declining returns to the goods with the sheet still open and the choice kept, which is why the
  // next click needs no new choice.
  await top(page).getByRole('button', { name: '返回', exact: true }).click()
  await sheet.getByRole('button', { name: '加入购物车' }).click()
  await expect(top(page).getByText('欢迎登录')).toBeVisible()
  // The boards are slow, and nobody waits for them.
  platform.faults.set('/mall/user/profit', { delay: 20000 })
  await logIn(page, '13800000011')
  await sheet.getByRole('button', { name: '加入购物车' }).click()
  await expect(sheet).toBeHidden()
  // The second option was chosen before the login, so the call must carry the id of skus[1] after
  // it.
  expect(platform.log.findLast(({ path }) => path === '/mall/cart/add')?.body).toMatchObject({
    skuId: goods.skus[1].id,
  })
  // The login still lies ahead in the browser's history.
  await page.goForward()
  await expect(page).toHaveURL(/goodsDetail/)
})

test('tabs that are opened together for the first time leave each other where they are', async ({ open, context }) => {
  // Both tabs read the same time, so nothing taken from the clock can tell them apart.
  await context.clock.setFixedTime(new Date())
  const page = await open('/packages/mall/hotProduct/hotProduct')
  const second = await context.newPage()
  // It doesn't see yet what the first has stored.
  await second.addInitScript(() => localStorage.removeItem('mark'))
  await second.goto(page.url())
  await expect(top(second).getByRole('heading').first()).toBeVisible()
  // Acts as if the first tab came to the front after the second one has started. It must not take
  // the second for a reason to begin anew.
  await setHidden(page, false)
  await look(page)
  await expect(page).toHaveURL(/hotProduct/)
})

const shopper = '13800000001'
const allRounder = '13800000011'
/**
 * A locator is looked up at each use, so this one finds the field again after a login or in a
 * reopened page.
 */
const opinion = (page: Page) => top(page).getByPlaceholder('请输入意见或建议')
/** He writes to the platform, whose server then ends his login. */
async function expireWhileWriting(page: Page, { faults }: PlatformServer) {
  // Expects 我的 on top and leaves the login page there, with the text typed but not accepted.
  // Callers look for the same words afterwards.
  await top(page).getByText('反馈建议').click()
  await opinion(page).fill('钥匙在垫子下')
  // Only one call fails, so a second attempt after the login could go through.
  faults.set('/mall/feedback', { expire: true, times: 1 })
  await top(page).getByRole('button', { name: '确定' }).click()
  await expect(top(page).getByText('欢迎登录')).toBeVisible()
}

test('after an expired login the same member goes on where he was, and for another one the app begins anew', async ({
  open,
  platform,
}) => {
  const page = await open('/pages/me/me', shopper)
  await expireWhileWriting(page, platform)
  await logIn(page, shopper)
  await expect(opinion(page)).toHaveValue('钥匙在垫子下')

  // The same expiry again, but now another member logs in: the page and its text must go.
  platform.faults.set('/mall/feedback', { expire: true, times: 1 })
  await top(page).getByRole('button', { name: '确定' }).click()
  await logIn(page, allRounder)
  await expect(top(page).getByText('赵全能 & 家人')).toBeVisible()
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain('林晓雨')
  // Neither way through the browser's history leads to what the former one had open.
  await page.goForward()
  await expect(page).toHaveURL(/me\/me$/)
  await top(page).getByText('反馈建议').click()
  await expect(opinion(page)).toHaveValue('')
})

test('nothing in the history of the browser leads to what was open before a logout', async ({ open, platform }) => {
  const goods = platform.world.goods.forSale()[0]
  const page = await open(`/packages/mall/goodsDetail/goodsDetail?id=${goods.id}`, shopper)
  await top(page).getByRole('button', { name: '加入购物车' }).click()
  await expect(top(page).locator('.sku-selector')).toBeVisible()
  // The open sheet has its own step in the history: the first way back closes it and stays on the
  // goods.
  await page.goBack()
  await expect(top(page).locator('.sku-selector')).toBeHidden()
  await look(page)
  await top(page).getByRole('button', { name: '返回', exact: true }).click()
  await top(page).getByRole('button', { name: '我的', exact: true }).click()
  await logOut(page)
  // Back and forward again: the goods page from before the logout must not turn up on the way.
  await page.goBack()
  await page.goForward()
  await expect(page).toHaveURL(/me\/me$/)
})

test('what was open in an earlier start of the app, or in a tab that slept, is 我的 after a logout', async ({
  open,
  context,
  baseURL,
}) => {
  const at = `${baseURL}/#`
  const [mine, book, settings] = [
    '/pages/me/me',
    '/packages/me/address/address',
    '/packages/me/setting/setting',
  ] as const
  const page = await open(book, shopper)
  const address = top(page).getByText('八一路228号')
  await expect(address.first()).toBeVisible()
  // The empty page between makes the second goto a full load. Without it only the hash would
  // change and the same start of the app would go on.
  const bookmark = async (url: string) => {
    await page.goto('about:blank')
    await page.goto(at + url)
  }
  // The history becomes address page, blank, settings, address page, and further down blank and
  // 我的. The last step here changes only the hash, so settings and the second address page belong
  // to one start. Going back after the logout passes blank, two former pages, blank and one more
  // former page, which is the order of the list in the loop.
  await bookmark(settings)
  await page.goto(at + book)
  await expect(address.first()).toBeVisible()
  // A region with an exact place in it. After the logout only the code and the district may be
  // left, without street and latitude.
  await page.evaluate(() =>
    localStorage.setItem('region', '{"region":"430102","district":"芙蓉区","street":"八一路","latitude":28.2}'),
  )

  const sleeping = await context.newPage()
  // Registered before the app's scripts, so it swallows the storage events before they get there.
  // The tab learns nothing of the logout, as if it slept.
  await sleeping.addInitScript(() => addEventListener('storage', event => event.stopImmediatePropagation(), true))
  await sleeping.goto(at + mine)
  await top(sleeping).getByText('收货地址').click()
  await expect(top(sleeping).getByText('八一路228号').first()).toBeVisible()

  await bookmark(mine)
  await logOut(page)
  expect(await page.evaluate(() => JSON.parse(localStorage.region))).toEqual({ region: '430102', district: '芙蓉区' })
  // Over an empty page each time.
  for (const url of ['about:blank', at + mine, at + mine, 'about:blank', at + mine]) {
    await page.goBack()
    await expect(page).toHaveURL(url)
    if (url !== 'about:blank') await expect(top(page).getByText('点击登录')).toBeVisible()
  }
  // Over the blank page to what was the settings page, and with the third step to what was the
  // second address page. Both have become 我的.
  await page.goForward()
  await page.goForward()
  await expect(top(page).getByText('点击登录')).toBeVisible()
  await page.goForward()
  await expect(page).toHaveURL(at + mine)
  // An address that bears no mark is a link.
  await page.goto(at + settings)
  await expect(top(page).getByRole('heading', { name: '设置' })).toBeVisible()
  // The page must also hold after a reload, when the app starts again on the same history entry.
  await page.reload()
  await expect(page).toHaveURL(at + settings)

  // Storage events never reach this tab, so it has to notice the logout when it comes into view.
  await setHidden(sleeping, false)
  await expect(top(sleeping).getByText('点击登录')).toBeVisible()
  await expect(sleeping).toHaveURL(at + mine)
  await sleeping.goForward()
  await expect(sleeping).toHaveURL(at + mine)
})

test('what a member has filled in and chosen waits for him while his login has expired', async ({ open, platform }) => {
  const { services } = platform.world
  const service = services.all().find(service => services.isOf(service, '入职体检'))!
  const form = `/packages/localService/physicalAppointment/physicalAppointment?serviceId=${service.serviceId}&skuIds=${service.skus[0].skuId}`
  const page = await open('/pages/me/me', shopper)
  // Changing the hash keeps the app running, so what it holds in memory survives; a goto from
  // elsewhere might load it anew.
  const openForm = () => page.evaluate(url => void (location.hash = url), form)
  const number = top(page).getByPlaceholder('请输入您的证件号')
  // Also submits. With a login this leads to the order confirmation, without one to the login
  // page, so the caller checks where it ended.
  async function fillIn(name: string, carId: string) {
    await top(page).getByPlaceholder('请填写您的姓名').fill(name)
    await top(page).getByPlaceholder('请输入您的手机号').fill('13900000000')
    await number.fill(carId)
    await top(page).getByPlaceholder('请输入您的年龄').fill('61')
    await top(page).getByRole('checkbox').click()
    await top(page).getByRole('button', { name: '确认', exact: true }).click()
  }
  await page.evaluate(() => localStorage.setItem('userSetting', '{"bgPhoto":"/static/logo.png"}'))
  await openForm()
  await fillIn('林父', 'E12345678')
  await expect(top(page).getByText('服务订单确认')).toBeVisible()
  await top(page).getByRole('button', { name: '返回', exact: true }).click()
  await expect(top(page).getByText('反馈建议')).toBeVisible()
  await expireWhileWriting(page, platform)

  await openForm()
  // While the login has expired, nobody is known to be the member, so the number he typed stays
  // hidden. It returns once he has logged in.
  await expect(number).toHaveValue('')
  await page.goBack()
  await logIn(page, shopper)
  await expect(opinion(page)).toBeVisible()
  await openForm()
  await expect(number).toHaveValue('E12345678')

  // What was typed meanwhile holds for who logs in.
  await page.goBack()
  await look(page)
  platform.faults.set('/mall/feedback', { expire: true, times: 1 })
  await top(page).getByRole('button', { name: '确定' }).click()
  await expect(top(page).getByText('欢迎登录')).toBeVisible()
  await openForm()
  // Typed without a login. After it, E87654321 must be in the form and not the E12345678 kept from
  // before.
  await fillIn('林母', 'E87654321')
  await logIn(page, shopper)
  await expect(top(page).getByText('服务订单确认')).toBeVisible()
  await openForm()
  await expect(number).toHaveValue('E87654321')
})

test('a page that has sent its user to the login offers him all that is his', async ({ open }) => {
  // Opened without a login, so the page is built before the member is known. What depends on his
  // role must appear afterwards without a reload.
  const page = await open('/packages/me/deposit/deposit?role=business')
  await expect(top(page).getByText('欢迎登录')).toBeVisible()
  await logIn(page, '13800000006')
  await expect(top(page).getByRole('button', { name: '充值' })).toBeVisible()
})

test('all tabs of a browser share one login, and each goes on or begins anew with it', async ({
  open,
  context,
  baseURL,
  platform,
}) => {
  const page = await open('/pages/me/me', shopper)
  const second = await context.newPage()
  await second.goto(`${baseURL}/#/pages/me/me`)
  await expect(top(second).getByText('林晓雨')).toBeVisible()
  await expireWhileWriting(page, platform)
  // This tab made no call of its own that failed; it follows the expiry met by the first one.
  await expect(top(second).getByText('点击登录')).toBeVisible()
  await top(second).getByText('点击登录').click()
  await logIn(second, shopper)
  // The same member logged in over there, so this tab goes on with the text. After a logout and a
  // login by another member it shows that one instead.
  await expect(opinion(page)).toHaveValue('钥匙在垫子下')

  await logOut(second)
  await expect(top(page).getByText('点击登录')).toBeVisible()
  await top(second).getByText('点击登录').click()
  await logIn(second, allRounder)
  await expect(top(page).getByText('赵全能 & 家人')).toBeVisible()
})

test('a line that breaks is no wrong password, and nobody is half logged in', async ({ open, platform }) => {
  const page = await open('/pages/me/me')
  await page.getByText('点击登录').click()
  // A login takes more than the password call. If the one for the user's data breaks, the token
  // already received must not stay behind.
  for (const path of ['/mall/login/byPass', '/mall/user/ssoinfo']) {
    platform.faults.set(path, { drop: true })
    await logIn(page, '13800000001')
    await expect(page.getByText('网络异常，请稍候再试')).toBeVisible()
    // Waits until the message is gone, or the next round would take the old one for its own.
    await expect(page.getByText('网络异常，请稍候再试')).toBeHidden()
    platform.faults.clear()
    expect(await page.evaluate(() => localStorage.getItem('token'))).toBeNull()
  }
  await logIn(page, '13800000001')
  await expect(top(page).getByText('林晓雨')).toBeVisible()
})

test('who waits for the rest of an answer is told so after half a minute', async ({ open, page, platform }) => {
  // Taken before the replacement below, which hands it the requests that aren't to hang.
  const { fetch } = platform
  const pages = {
    '/pages/mall/mall': '/mall/categories/0',
    '/packages/me/address/address': '/mall/user/address',
  } as const
  // Sends the beginning of an answer and never ends. The status arrives in good time, so a limit
  // that covers only the wait for it wouldn't help. A stream can be read once, hence a new one for
  // each request.
  const half = () => new ReadableStream({ start: body => body.enqueue(new TextEncoder().encode('{"code":200,')) })
  platform.fetch = request =>
    Object.values<string>(pages).includes(new URL(request.url).pathname) ? new Response(half()) : fetch(request)
  await page.clock.install()
  for (const url of Object.keys(pages) as (keyof typeof pages)[]) {
    await open(url, shopper)
    // The request may start only after the clock has been moved, and its half minute then lies
    // still ahead. Moving the clock again at each try covers that, and the short timeout keeps the
    // tries quick.
    await expect(async () => {
      await page.clock.fastForward(30_000)
      await expect(page.getByText('请求超时')).toBeVisible({ timeout: 500 })
    }).toPass()
    await expect(page.getByText('请求超时')).toBeHidden()
  }
})

test('after a start on a dead line the mall is there with the first pull', async ({ open, page, platform }) => {
  // Longer than the half minute after which the app gives up, so the call surely runs into the
  // limit.
  platform.faults.set('/mall/categories/0', { delay: 60_000 })
  await page.clock.install()
  await open('/pages/mall/mall')
  // The goods are shown although the categories still hang: one slow call must not hold up the
  // rest.
  await expect(top(page).getByText('￥').first()).toBeVisible()
  await page.clock.fastForward(30_000)
  await expect(page.getByText('请求超时')).toBeVisible()
  // Cleared only after the first request has failed, so 生鲜果蔬 can come only from the pull.
  platform.faults.clear()
  await pullDown(page)
  await expect(top(page).getByText('生鲜果蔬')).toBeVisible()
})
