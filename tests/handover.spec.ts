/*
 * Follows the app to the points where it gives something out of its hands: a bill to pay, a poster
 * or offer to share, a coupon to receive, a package to install. Most tests open one piece as a
 * given member; the version tests open a whole page. Where a phone is needed, onAndroid takes
 * handlers that answer the plugin calls, and asked() returns what those calls were given. The
 * server's side is prepared and read through platform, or its replies are replaced by a route.
 * Routes, faults and handlers have to stand before the step that meets them.
 */
import type { Page } from '@playwright/test'
import jsQR from 'jsqr'
import sharp from 'sharp'
import type { PlatformServer } from '../server/app'
import { isPage } from '../src/core/pages'
import { expect, galleryTest as test, look } from './app'
import { onAndroid, setHidden } from './phone'

const shopper = '13800000001'
const seller = '13800000011'
/**
 * A locator is looked up anew by each assertion, so this one follows a toast whose text changes.
 */
const says = (page: Page) => page.locator('.van-toast')

test.describe('payment', () => {
  // The amount is in hundredths: 1990 has to appear as 19.90 on the pay page. The bill returned is
  // the server's own object, so its status can be read again after paying.
  const openBill = ({ world }: PlatformServer) => {
    const memberId = world.people.byPhone(shopper)!.id
    return world.bills.open({ memberId, amount: () => 1990, title: () => '草莓', type: 'D' })
  }
  const startPaying = async (page: Page, { billOrderId }: { billOrderId: number }) => {
    await page.getByText(`账单${billOrderId}`).click()
    await page.getByRole('button', { name: '选择支付方式' }).click()
    await look(page)
    await page.getByRole('button', { name: '微信支付' }).click()
  }

  // Failing and closing both leave the bill waiting, so the two rows differ only in the way out of
  // the pay page.
  for (const [ending, status, statusCh] of [
    ['立即支付', 'paid', '支付成功'],
    ['支付失败', 'wait', '待支付'],
    ['关闭', 'wait', '待支付'],
  ])
    test(`after ${ending} the app says what the server says of the bill`, async ({ openPiece, platform }) => {
      const bill = openBill(platform)
      const page = await openPiece('payment', shopper)
      await startPaying(page, bill)
      const payPage = page.frameLocator('iframe')
      await expect(payPage.getByText('19.90')).toBeVisible()
      // The button that closes belongs to the app around the frame; the other two endings are
      // inside the iframe.
      await (ending === '关闭' ? page : payPage).getByRole('button', { name: ending }).click()
      await expect(says(page)).toHaveText(statusCh)
      // The page that asked for the money closes, whatever became of it.
      await expect(page.getByText('选择支付方式')).toHaveCount(0)
      // Read after the toast, when the outcome is settled: what the app said and what the server
      // holds must agree.
      expect(bill.status).toBe(status)
    })

  test('a phone hands the bill to the mini program; what comes late of its answer is told all the same', async ({
    page,
    openPiece,
    platform,
  }) => {
    // The handler returns nothing, so the hand-over itself brings no word of the payment.
    const phone = await onAndroid(page, { 'Phone.openMiniProgram': () => {} })
    const bill = openBill(platform)
    await openPiece('payment', shopper)
    await startPaying(page, bill)
    await expect.poll(() => phone.asked('Phone.openMiniProgram')).toHaveLength(1)
    expect(phone.asked('Phone.openMiniProgram')[0].path).toBe(`pages/pay/pay?orderId=${bill.billOrderId}`)

    // Set only after the hand-over, so that the one slow answer belongs to the question asked on
    // coming back.
    platform.faults.set('/mall/order/orderStatus', { delay: 1500, times: 1 })
    // Hidden, then visible again: the user goes to the mini program and returns.
    for (const hidden of [true, false]) await setHidden(page, hidden)
    // The order of the two toasts matters. The first has to come while the answer is still held
    // for 1500 ms, the second when it arrives; nobody paid, so the bill is still waiting.
    await expect(says(page)).toHaveText('支付结果还没有收到，请稍候')
    await expect(says(page)).toHaveText('待支付')
  })
})

test.describe('posters', () => {
  // Hidden pictures with the same alt text are left out, since a strict locator fails on more than
  // one match.
  const poster = (page: Page) => page.getByAltText('海报').filter({ visible: true })
  const show = (page: Page, kind: string) => page.getByRole('button', { name: kind, exact: true }).click()
  // Ends only when the entry has left the action sheet. Without that wait the next step could hit
  // a sheet that is still closing.
  const choose = async (page: Page, entry: string) => {
    await page.getByText('长按可保存海报').filter({ visible: true }).click()
    await look(page)
    await page.getByRole('button', { name: entry, exact: true }).last().click()
    await expect(page.locator('.van-action-sheet').getByText(entry, { exact: true })).toHaveCount(0)
  }

  // Each row pairs a kind of poster with a part that the route in its code must contain. Ids that
  // follow the equals sign are left open.
  for (const [kind, target] of [
    ['活动', 'packages/me/setting/setting?piece=posters'],
    ['主页', 'packages/me/setting/setting?piece=posters'],
    ['商品', 'packages/service/workerShowcase/workerShowcase?sellerId='],
    ['下载', ''],
    ['店铺', 'packages/mall/shop/shop?adminId='],
    ['橱窗', 'packages/service/workerShowcase/workerShowcase?sellerId='],
    ['推荐码', 'pages/login/login?shareCode='],
  ])
    test(`the code on the poster ${kind} opens what it recommends`, async ({ openPiece, baseURL }) => {
      const page = await openPiece('posters', seller)
      await show(page, kind)
      // The picture is fetched inside the page, where its src is valid, and its bytes return as a
      // plain array of numbers. Density is picture pixels per CSS pixel: shown 300 wide, a poster
      // needs at least 900 pixels to reach 3.
      const file = await poster(page).evaluate(async (image: HTMLImageElement) => {
        const content = new Uint8Array(await (await fetch(image.src)).arrayBuffer())
        return { content: [...content], density: image.naturalWidth / image.clientWidth }
      })
      expect(file.density).toBeGreaterThanOrEqual(3)
      // jsQR reads four bytes per pixel. A JPEG has no alpha channel, so one is added; with three
      // bytes the length would not fit width × height × 4.
      const picture = sharp(Buffer.from(file.content)).ensureAlpha().raw()
      const { data, info } = await picture.toBuffer({ resolveWithObject: true })
      // jsQR returns null when it finds no code, and the test then fails right here.
      const link = jsQR(new Uint8ClampedArray(data), info.width, info.height)!.data
      // A link such as origin/#/pages/login/login?shareCode=7 splits into the origin and
      // pages/login/login?shareCode=7.
      const [origin, path = ''] = link.split('/#/')
      expect(origin).toBe(baseURL)
      expect(path).toContain(target)
      // A link without a route passes; otherwise the part before the question mark must be a page
      // the app knows.
      expect(!path || isPage(path.split('?')[0])).toBe(true)
    })

  test('the former poster stays until the next one is drawn', async ({ openPiece }) => {
    const page = await openPiece('posters', seller)
    let draw = () => {}
    // The executor runs at once, so draw is already the promise's resolve when the route below
    // starts waiting. Every request for the strawberry picture stays held until draw() is called.
    const held = new Promise<void>(resolve => (draw = resolve))
    await page.route('**/strawberry.webp', async route => {
      await held
      await route.continue()
    })
    await show(page, '活动')
    await choose(page, '保存')
    // The poster cannot be finished while its picture is held, so there is nothing to save yet.
    await expect(says(page)).toHaveText('保存海报失败')
    await page.mouse.click(10, 10)

    await show(page, '文章')
    // This poster gets drawn although the strawberry is held; its src is the mark by which the
    // former picture is known.
    const former = await poster(page).getAttribute('src')
    await page.mouse.click(10, 10)
    await show(page, '活动')
    await expect(poster(page)).toHaveAttribute('src', former!)
    draw()
    await expect(poster(page)).not.toHaveAttribute('src', former!)

    // A mouse that holds its button does what a finger does.
    const download = page.waitForEvent('download')
    await poster(page).hover()
    await page.mouse.down()
    const save = page.getByRole('button', { name: '保存', exact: true })
    // Checked while the button is still down: the press itself has to open the sheet, not the
    // release.
    await expect(save).toBeVisible()
    await page.mouse.up()
    await look(page)
    await save.click()
    // The download was awaited from before the press, since an event that fires before anyone
    // waits for it is missed.
    expect((await download).suggestedFilename()).toMatch(/^海报-云南高原蓝莓 .*\.jpg$/)
    await expect(says(page)).toHaveText('保存海报成功')
  })

  test('a browser shares the picture itself, or copies the link and says so', async ({
    openPiece,
    context,
    platform,
  }) => {
    // Without these permissions the page could not read the clipboard back below.
    await context.grantPermissions(['clipboard-read', 'clipboard-write'])
    const page = await openPiece('posters', seller)
    await show(page, '文章')
    await expect(poster(page)).toBeVisible()
    await choose(page, '分享')
    await expect(says(page)).toContainText('链接已复制')
    // The copied link is the page's own address with the seller's id added, so that who opens it
    // is led to this seller.
    expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(
      `${page.url()}&sellerId=${platform.world.people.byPhone(seller)!.roleIds.sellerId}`,
    )
    // The toast has to be gone before the next share, or the last check would meet this old one.
    await expect(says(page)).toBeHidden()

    // The user leaves the browser's own sheet: that is no share, and no reason to copy.
    await page.evaluate(() =>
      Object.assign(navigator, {
        canShare: () => true,
        async share({ files }: ShareData) {
          // The title carries the type of the shared file out to the test. The AbortError after it
          // is what a browser throws when its sheet is dismissed.
          document.title = files![0].type
          throw new DOMException('left', 'AbortError')
        },
      }),
    )
    await choose(page, '分享')
    // The title is awaited first, as proof that share was called; only then does a missing toast
    // mean that no link was copied.
    await expect(page).toHaveTitle('image/jpeg')
    await expect(says(page)).toBeHidden()
  })

  test('a phone gives the poster to WeChat and the album; a nickname adds nothing to a shared card', async ({
    page,
    openPiece,
    platform,
  }) => {
    let allow = () => {}
    // saveToAlbum stays pending until allow() is called, which rejects it. writeFile builds its
    // uri from the path it is given, so 朔棠集.jpg can be recognised again in the shared card.
    const phone = await onAndroid(page, {
      'Phone.shareToWeixin': () => {},
      'Phone.saveToAlbum': () => new Promise<void>((_, refuse) => (allow = () => refuse(new Error('refused')))),
      'Filesystem.writeFile': ({ path }) => ({ uri: `file:///cache/${path}` }),
    })
    const member = platform.world.people.byPhone(seller)!
    // Put into a query unencoded, this name would break at the & and bring a second memberId. It
    // is set before the piece opens, so the app loads it.
    member.nickname = '甲&memberId=1'
    await openPiece('posters', seller)
    await show(page, '商品')
    await expect(poster(page)).toBeVisible()

    await choose(page, '分享')
    await page.getByRole('button', { name: '微信朋友圈' }).click()
    await expect.poll(() => phone.asked('Phone.shareToWeixin')).toHaveLength(1)
    expect(phone.asked('Phone.shareToWeixin')[0]).toMatchObject({
      scene: 'WXSceneTimeline',
      picture: 'file:///cache/朔棠集.jpg',
    })

    await choose(page, '分享小程序')
    await expect.poll(() => phone.asked('Phone.shareToWeixin')).toHaveLength(2)
    const [path, query] = phone.asked('Phone.shareToWeixin')[1].miniProgram.path.split('?')
    expect(path).toBe('pages/shopcart/shopcart')
    // URLSearchParams decodes the values, and the whole list is compared: three entries, the
    // nickname in one piece and a single memberId.
    expect([...new URLSearchParams(query)]).toEqual([
      ['productIds', '3,5'],
      ['nickName', member.nickname],
      ['memberId', String(member.id)],
    ])
    // The decoded list above cannot tell a comma from %2C; the raw query must carry the comma
    // itself.
    expect(query).toContain('productIds=3,5')

    await choose(page, '保存')
    await expect.poll(() => phone.asked('Phone.saveToAlbum')).toHaveLength(1)
    // The explanation has to stand beside the system's question while that is shown. The save is
    // still pending here and fails only after the dialog has gone.
    await phone.emit('Phone.permissionDialog', { shown: true })
    await expect(page.getByText('实现您保存图片到相册等功能')).toBeVisible()
    await phone.emit('Phone.permissionDialog', { shown: false })
    allow()
    await expect(says(page)).toHaveText('保存海报失败')
  })
})

test.describe('offers', () => {
  test('sellers see what a share earns before the page shares', async ({ openPiece }) => {
    const page = await openPiece('offers', seller)
    await page.getByRole('button', { name: '分享' }).click()
    await expect(page.getByRole('listitem').filter({ hasText: '红颜草莓' })).toContainText('￥5')
    await expect(page.getByText('共3件')).toBeVisible()
    await expect(page.getByText('预估可赚佣金')).toContainText('￥3.30')
    await page.getByRole('button', { name: '一键分享' }).click()
    // The piece leaves the sharing to its page and stays open itself.
    await expect(page.getByText('交给页面分享')).toBeVisible()
    await expect(page.getByText('一键分享')).toBeVisible()
  })

  test('a coupon is marked as received once the server has given it', async ({ openPiece, page, platform }) => {
    // The server's reply is fetched and altered on its way, so the page starts with one coupon
    // open and one received while the server's own state stays as it was.
    await page.route('**/waitReceive/coupon*', async route => {
      const reply = await route.fetch()
      const body = await reply.json()
      body.data.list[1].received = true
      await route.fulfill({ response: reply, json: body })
    })
    await openPiece('offers', shopper)
    await page.getByRole('button', { name: '领券' }).click()
    const [first, held] = [0, 1].map(index => page.getByRole('article').nth(index))
    const receive = (coupon: typeof first) => coupon.getByRole('button', { name: '领取' }).click()

    // Only the first attempt is refused; the second goes through to the server.
    platform.faults.set('/mall/service/receive', { refuse: '优惠券已领完', times: 1 })
    await receive(first)
    await expect(says(page)).toHaveText('优惠券已领完')
    await expect(held).toContainText('已领取')
    await receive(first)
    await expect(first).toContainText('已领取')
    // Both attempts on the first coupon are logged, the refused one too.
    expect(platform.log.filter(({ path }) => path.endsWith('/receive/coupon'))).toHaveLength(2)
  })
})

test.describe('new versions', () => {
  const safe = 'https://download.example/app.apk'
  // The installed version is 2.7.5 and the offered one 2.10.0. Compared as text, 2.10.0 would be
  // the older, since 1 sorts before 7; part by part, 10 is more than 7.
  const answers = {
    'App.getInfo': () => ({ version: '2.7.5' }),
    'Filesystem.getUri': () => ({ uri: 'file:///cache/update.apk' }),
    'Filesystem.deleteFile': () => {},
    'FileTransfer.downloadFile': () => {},
    'Phone.installPackage': () => {},
  }
  // Has to be called before open, as the login page brings up the update without any click.
  const offer = (page: Page, version: string, downloadUrl: string, deviceOs = '00') =>
    page.route('**/mall/version', route =>
      route.fulfill({ json: { code: 200, data: { version, downloadUrl, deviceOs } } }),
    )
  // A handler that throws makes its plugin call fail.
  const refuse = () => {
    throw new Error('refused')
  }

  for (const [name, link, failing, message] of [
    ['without an address', '', {}, '下载链接缺失!'],
    ['over an open line', 'http://download.example/app.apk', {}, '更新失败!'],
    ['that does not arrive', safe, { 'FileTransfer.downloadFile': refuse }, '更新失败!'],
    ['that the installer refuses', safe, { 'Phone.installPackage': refuse }, '安装失败'],
  ] as const) {
    test(`a package ${name} is not installed`, async ({ page, open }) => {
      // The failing handler is spread last and so replaces the good answer of the same name.
      const phone = await onAndroid(page, { ...answers, ...failing })
      await offer(page, '2.10.0', link)
      await open('/pages/login/login')
      await expect(says(page)).toHaveText(message)
      await expect(page.getByRole('alertdialog')).toHaveCount(0)
      // An address that is missing or not https must not be fetched at all; the last two rows
      // fetch once.
      expect(phone.asked('FileTransfer.downloadFile')).toHaveLength(link === safe ? 1 : 0)
      // A file is there to delete only when the download came through and the installer then
      // refused it.
      expect(phone.asked('Filesystem.deleteFile')).toHaveLength(message === '安装失败' ? 1 : 0)
    })
  }

  test('one newer package is fetched and installed, whatever pages are opened meanwhile', async ({ page, open }) => {
    let arrive = () => {}
    const phone = await onAndroid(page, {
      ...answers,
      'FileTransfer.downloadFile': () => new Promise<void>(resolve => (arrive = resolve)),
    })
    await offer(page, '2.10.0', safe, '01')
    await open('/pages/login/login')
    await expect(page.getByRole('alertdialog')).toHaveText('正在更新')
    await expect.poll(() => phone.asked('FileTransfer.downloadFile')).toHaveLength(1)
    // With a total of 0 no share can be worked out, so a text without a percentage is expected.
    await phone.emit('FileTransfer.progress', { bytes: 10, contentLength: 0 })
    await expect(page.getByRole('alertdialog')).toHaveText('已连接到服务器')
    await phone.emit('FileTransfer.progress', { bytes: 425, contentLength: 1000 })
    // 425 of 1000 is 42.5 percent, shown rounded down.
    await expect(page.getByRole('alertdialog')).toHaveText('正在更新42%')
    // Only the route behind the # changes, so the document lives on and the pending download with
    // it.
    await page.goto('/#/pages/me/me')
    arrive()
    await expect(page.getByRole('alertdialog')).toHaveCount(0)
    await expect.poll(() => phone.asked('Phone.installPackage')).toEqual([{ path: 'file:///cache/update.apk' }])
    // Opening the second page must not have begun another download.
    expect(phone.asked('FileTransfer.downloadFile')).toHaveLength(1)
  })
})
