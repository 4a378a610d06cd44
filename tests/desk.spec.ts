/** What a finger does, done with a mouse or with keys alone, where there is no touch. */
import type { Locator, Page } from '@playwright/test'
import { expect, look, test, top } from './app'

// Holds for the tests of the whole file: without touch, the pages have to answer to mouse and
// keys, in a wide window.
test.use({ isMobile: false, hasTouch: false, viewport: { width: 1280, height: 800 } })
const shopper = '13800000001'

async function drag(page: Page, what: Locator, x: number, y = 0) {
  await what.hover()
  // The box is read after hover, which may have scrolled the element into view. Its middle is
  // where the pointer now rests, and the move in six steps gives the page a movement to follow
  // rather than one jump.
  const { x: left, y: high, width, height } = (await what.boundingBox())!
  const [fromX, fromY] = [left + width / 2, high + height / 2]
  await page.mouse.down()
  await page.mouse.move(fromX + x, fromY + y, { steps: 6 })
  await page.mouse.up()
}

test('a mouse turns pictures, draws rows along and pulls a page down, and opens nothing by that', async ({
  open,
  platform,
}) => {
  const page = await open('/pages/mall/mall', shopper)
  const home = page.url()
  const pavilions = top(page).locator('.pavilion-pages')
  await expect(pavilions).toContainText('1/3')
  // Negative x draws to the left and brings the next picture, positive x the one before.
  await drag(page, pavilions.locator('.pager'), -120)
  await expect(pavilions).toContainText('2/3')
  await drag(page, pavilions.locator('.pager'), 120)
  await expect(pavilions).toContainText('1/3')
  const asked = () => platform.log.filter(({ path }) => path === '/mall/categories/0').length
  // Other things may have asked for the categories already, so the pull is proved by the number
  // growing, not by its value.
  const before = asked()
  await drag(page, top(page).locator('.new-and-picked'), 0, 220)
  await expect.poll(asked).toBeGreaterThan(before)
  // A drag ends with the button released over a link or picture. The unchanged address shows that
  // this did not count as a click.
  expect(page.url()).toBe(home)

  const [{ id }] = platform.world.goods.forSale()
  await page.goto(`/#/packages/mall/goodsDetail/goodsDetail?id=${id}`)
  await look(page)
  const album = top(page).locator('.picture-album')
  const preview = page.locator('.van-image-preview')
  await drag(page, album, -150)
  await expect(album).toContainText('2/2')
  await expect(preview).toBeHidden()
  await look(page)
  // A plain click does open the preview, at the picture to which the album was dragged.
  await album.click()
  await expect(preview).toContainText('2 / 2')
  await page.keyboard.press('ArrowLeft')
  await expect(preview).toContainText('1 / 2')
  await page.keyboard.press('Escape')
  await expect(preview).toBeHidden()
  // Escape closes the preview alone: the page with the album is still there.
  await expect(album).toBeVisible()
  // Whoever begins on words marks them.
  await drag(page, top(page).getByText(platform.world.goods.forSale()[0].description).first(), 40, 40)
  // A drag that starts on text must leave a selection, so the page may not take every movement of
  // the mouse for itself.
  expect(await page.evaluate(() => String(getSelection()))).not.toBe('')
})

test('a wheel is dragged, and turned by that of the mouse and by keys', async ({ open }) => {
  const page = await open('/packages/me/addCoupon/addCoupon?role=business', '13800000006')
  await top(page).locator('.form-field', { hasText: '生效时间' }).locator('.choice-field .text').click()
  const minutes = page.locator('.van-picker-column:visible').last()
  const chosen = minutes.locator('.van-picker-column__item--selected')
  // parseInt drops a leading zero and the unit behind the number, so 07分 becomes 7.
  const first = Number(await chosen.innerText().then(parseInt))
  /** Down or up, so that the hour's end is never in the way. */
  const way = first < 30 ? 1 : -1
  // The optional zero and the non-digit after the number make the match exact: from 7, one step
  // down is found as 08, but not as 80.
  const isOn = (steps: number) => expect(chosen).toHaveText(new RegExp(`^0?${first + way * steps}\\D`))
  await chosen.hover()
  // One notch of the wheel is one step, and the arrow key below adds the second.
  await page.mouse.wheel(0, way * 100)
  await isOn(1)
  await chosen.focus()
  await page.keyboard.press(way > 0 ? 'ArrowDown' : 'ArrowUp')
  await isOn(2)
  // The wheel follows the finger, so pulling up raises the value: the drag goes against the sign
  // of the step. How far it turns is left open, and just the change is checked.
  await drag(page, chosen, 0, -way * 100)
  await expect(chosen).not.toHaveText(new RegExp(`^0?${first + way * 2}\\D`))
})

test('somebody logs in, searches and buys with the keys alone', async ({ open, platform }) => {
  const page = await open('/pages/login/login')
  const { keyboard } = page
  /** Goes on until the focus is there. */
  async function reach(what: Locator) {
    // Waits for the element first. Each round then presses Tab once and looks briefly for the
    // focus, so the number of stops in between does not matter.
    await expect(what).toBeVisible()
    await expect(async () => {
      await keyboard.press('Tab')
      await expect(what).toBeFocused({ timeout: 1 })
    }).toPass({ intervals: [1] })
  }
  const button = (name: string | RegExp) => top(page).getByRole('button', { name })

  await reach(top(page).getByRole('checkbox', { name: '同意协议' }))
  await keyboard.press('Space')
  await reach(top(page).getByPlaceholder('请输入手机号码'))
  await keyboard.type(shopper)
  await keyboard.press('Tab')
  await keyboard.type('abc123')
  await keyboard.press('Enter')

  await reach(button('关键字搜索'))
  await keyboard.press('Enter')
  await reach(top(page).getByPlaceholder('搜索商品'))
  await keyboard.type('牛奶')
  await keyboard.press('Enter')
  await reach(top(page).locator('.goods-card', { hasText: '牛奶' }).first())
  await keyboard.press('Enter')
  await reach(button('购买'))
  await keyboard.press('Enter')
  const sheet = page.locator('.sku-selector:visible')
  const buy = sheet.getByRole('button', { name: '立即购买' })
  await reach(buy)
  // The focus stays in the sheet, and is back at the button once that is closed.
  await keyboard.press('Tab')
  // This needs one focused element inside the visible popup, so it fails if Tab has let the focus
  // out to the page behind.
  await expect(page.locator('.van-popup:visible :focus')).toHaveText('')
  await keyboard.press('Escape')
  await expect(sheet).toBeHidden()
  await reach(button('购买'))
  await keyboard.press('Enter')
  await reach(buy)
  await keyboard.press('Enter')
  await reach(button('支付'))
  await keyboard.press('Enter')
  await reach(page.frameLocator('iframe').getByRole('button', { name: '立即支付' }))
  await keyboard.press('Enter')
  await expect(page.getByRole('heading', { name: '支付成功' })).toBeVisible()
  // The heading alone could be shown without a payment, so the platform's bills are asked as well.
  const { bills, people } = platform.world
  expect(
    bills.all().some(({ memberId, status }) => memberId === people.byPhone(shopper)!.id && status === 'paid'),
  ).toBe(true)
})

test('a key pressed while a page slides in moves nothing beside its place', async ({ open }) => {
  const page = await open('/pages/me/me', shopper)
  await page.mouse.move(5, 5)
  await expect(top(page).getByText('个人中心')).toBeVisible()
  await look(page)
  // Changing the hash from a script returns at once, so the keys below fall into the time when the
  // new page is sliding in.
  await page.evaluate(() => (location.hash = '/packages/me/setting/setting'))
  for (let count = 0; count < 4; count++) {
    await page.keyboard.press('Tab')
    // Browsers scroll a focused element into view. If that element is still beside the screen, the
    // body itself is moved sideways, and this value leaves 0.
    expect(await page.evaluate(() => document.body.scrollLeft)).toBe(0)
  }
})
