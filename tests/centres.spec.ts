/*
 * Drives the centre page of five roles in a browser and holds it against the platform's world,
 * which the tests read and change directly, beside the page. Every test opens a centre with a
 * phone number and then compares texts, buttons or the address of the page on top. One table gives
 * the menu of each role, entry by entry, with the address behind it. The tests for administrators
 * with fewer rights take entries out of that same table. Whatever has to be refused is set as a
 * fault on a path before the action that is to meet it.
 */
import type { Page } from '@playwright/test'
import type { PageUrl } from '../src/core/pages'
import { expect, hold, pullDown, test, top } from './app'

/**
 * With satisfies, each path is checked as a PageUrl while the five keys stay literal. The table of
 * menus is typed by these keys, so a role that is added here does not compile until it has a menu
 * there.
 */
const centres = {
  workman: '/packages/me/workerCenter/workerCenter',
  merchant: '/packages/me/merchantCenter/merchantCenter',
  seller: '/packages/me/sellerCenter/sellerCenter',
  business: '/packages/me/brandCenter/brandCenter',
  admin: '/packages/me/auditCenter/auditCenter',
} satisfies Record<string, PageUrl>

/**
 * In the menu tests this phone serves workman, seller and business, the roles without a phone of
 * their own.
 */
const allRounder = '13800000011'
const administrator = '13800000009'
const merchant = '13800000007'

/** The address of the page on top, its query as it reads. */
const address = (page: Page) => decodeURIComponent(page.url().split('#/packages/')[1])
/**
 * Polls, because the address changes some time after the click. The whole string is compared: one
 * parameter more, or the same ones in another order, fails.
 */
const goesTo = (page: Page, url: string) => expect.poll(() => address(page)).toBe(url)
/**
 * Gives the address in its decoded form, as address() reads it. hub(2, 'business', 0, 1) ends in
 * applyFlows=[{"step":0},{"step":1}], so the order of the steps counts too.
 */
const hub = (userType: number, role: string, ...steps: number[]) =>
  `me/registerInfo/registerInfo?userType=${userType}&role=${role}&applyFlows=${JSON.stringify(steps.map(step => ({ step })))}`

// The constant tuple keeps role a key of centres; as a plain string it could not index them.
for (const [step, role, button, note] of [
  [1, 'workman', '审核中', '请等待审核'],
  [2, 'merchant', '审核中', '我们将在1-7个工作日内完成审核，请耐心等待'],
  [5, 'seller', '账户已禁用', '已禁用'],
] as const)
  test(`an application at step ${step} tells how it stands, and offers nothing`, async ({ open, page }) => {
    // The last digit of the phone is the step: step 5 signs in with 13800000025. A new row
    // therefore needs an applicant in the world whose phone ends in its step.
    await open(centres[role], `1380000002${step}`)
    // Exact, since at step 5 the note 已禁用 is also part of 账户已禁用 on the button, and a loose match
    // would find both.
    await expect(top(page).getByText(note, { exact: true })).toBeVisible()
    await expect(top(page).locator('.bottom-bar').getByRole('button', { name: button })).toBeDisabled()
  })

test('who applies reads the guide first', async ({ open, page }) => {
  await open(centres.merchant, '13800000020')
  const known = page.getByRole('button', { name: '我已知晓入驻流程' })
  // The first round closes the guide while it still counts; the second shows that the count starts
  // again at 3s instead of going on from where it was.
  for (const round of ['opened', 'opened again']) {
    await top(page).getByRole('button', { name: '立即入驻' }).click()
    // The locator finds the button by a part of its name, so it holds through the whole countdown.
    // This check compares the full text, with the seconds in front.
    await expect(known, round).toHaveText('3s我已知晓入驻流程')
    await expect(page.getByText('成为本地商家只需四步')).toBeVisible()
    await expect(known).toHaveText('2s我已知晓入驻流程')
    await expect(known).toBeDisabled()
    // Closed in the first round only. The second leaves the guide open, so that the count can run
    // out below.
    if (round === 'opened') await page.getByRole('button', { name: '关闭' }).click()
  }
  // Waits out the seconds that are left; a click before that would meet a disabled button.
  await expect(known).toBeEnabled()
  await known.click()
  await goesTo(page, hub(7, 'merchant', 0))
})

test('who has lost a role still gets to the orders that he took on in it', async ({ open, page, platform }) => {
  const { people, qualifications } = platform.world
  const owner = people.byPhone('13800000006')!
  const { id, revision } = qualifications.registration(owner.id, 'business')!
  // The role is taken away in the world before the page opens, so the centre meets the loss on its
  // first load. The decision carries the revision that was just read, or 0 where there is none.
  qualifications.registrations.decide(id, false, '证照过期', revision ?? 0)
  await open(centres.business, owner.phone)
  await expect(top(page).getByText('还要处理的订单')).toBeVisible()
  // Any digit will do: the entry has to carry a count, whatever its value.
  await expect(top(page).getByRole('button', { name: '发票管理' })).toContainText(/\d/)
  await top(page).getByRole('button', { name: '商品订单' }).click()
  await goesTo(page, 'me/productOrder/productOrder?role=business')
  await top(page).getByRole('tab', { name: '待发货' }).click()
  await expect(top(page).getByRole('article').first()).toContainText('待发货')
})

test('a refused applicant reads what to do, goes on at once, and finds his centre open when he returns', async ({
  open,
  page,
  platform: { world },
}) => {
  const member = world.people.byPhone('13800000024')!
  await open(centres.business, member.phone)
  await expect(top(page).getByText('请修改信息')).toBeVisible()
  await top(page).getByRole('button', { name: '继续填写' }).click()
  // Four steps are expected in the query, 0, 1, 2 and 4, in this order.
  await goesTo(page, hub(2, 'business', 0, 1, 2, 4))
  // The function registration is called below without its object, so it has to work without this.
  const { registration, registrations } = world.qualifications
  world.applications.goOn(member)
  // His papers are another matter.
  const { id } = Object.assign(registration(member.id, 'business')!, { isGranted: true })
  // The grant falls while another page covers the centre. The centre can only show it by asking
  // again when he returns.
  registrations.decide(id, true)
  await top(page).getByRole('button', { name: '返回' }).click()
  await expect(top(page).getByText('经营数据')).toBeVisible()
})

test('a centre that does not answer can be asked again, and what it showed stays when a refresh is refused', async ({
  open,
  page,
  platform,
}) => {
  // One refusal only: the first load fails and the reload below gets its answer.
  platform.faults.set('/mall/user/apply/flows', { refuse: '稍后再试', times: 1 })
  await open(centres.business, allRounder)
  // Having no answer must not read as being disabled.
  await expect(page.getByText('账户已禁用')).toHaveCount(0)
  await top(page).getByRole('button', { name: '重新加载' }).click()
  const order = top(page).getByRole('button', { name: '商品订单' })
  // Waits for a count, and the next line for the other parts, so that the text kept in before is
  // that of a filled page. Taken earlier, it would differ from the later text merely because
  // figures had still come in.
  await expect(order).toHaveText(/\d/)
  for (const part of ['更多数据', '库存', '赵全能 & 家人']) await expect(top(page).getByText(part)).toBeVisible()
  const before = await top(page).innerText()

  // Without times the refusal is not limited to one request, so asking again in the background
  // would not help the page either.
  platform.faults.set('/mall/user/business/', { refuse: '系统繁忙' })
  await pullDown(page)
  await expect(page.getByText('系统繁忙')).toBeVisible()
  // Read once the message is there, that is, after the refresh has failed. The comparison takes in
  // every text of the page, counts included.
  expect(await top(page).innerText()).toBe(before)
})

/**
 * Shared by four roles. The seller has only two of these entries and lists them himself.
 */
const ownMenu = (role: string, userType: number) => ({
  公司信息: `me/myCompany/myCompany?role=${role}`,
  我的直播: `me/liveBroadcast/liveBroadcast?role=${role}`,
  推广中心: `me/post/post?role=${role}&userType=${userType}`,
})
/**
 * Shared by workman and merchant. BALANCE is filled in by the test, because the deposit is known
 * only from the world at that moment.
 */
const atWork = (role: string) => ({
  服务管理: `me/releaseManage/releaseManage?role=${role}`,
  服务订单: `me/serverOrder/serverOrder?role=${role}`,
  售后处理: `me/afterSaleService/afterSaleService?role=${role}`,
  发票管理: `mall/manageBillCenter/manageBillCenter?role=${role}`,
  我的保证金: `me/deposit/deposit?role=${role}&depositBalance=BALANCE`,
  我的客户: `me/historyUserCustomersManage/historyUserCustomersManage?role=${role}`,
  规则学习: `me/registerInfo/rulesInfo/rulesInfo?role=${role}`,
})

/** What each menu leads to, entry by entry, with the exact query. */
const menus: Record<keyof typeof centres, Record<string, string>> = {
  workman: {
    ...atWork('workman'),
    ...ownMenu('workman', 5),
    服务接单: 'service/acceptance/acceptance?role=workman',
    服务承诺: 'me/myPromise/myPromise?role=workman',
  },
  merchant: { ...atWork('merchant'), ...ownMenu('merchant', 7) },
  seller: {
    推广中心: 'me/post/post?role=seller&userType=3',
    规则学习: 'me/registerInfo/rulesInfo/rulesInfo?role=seller',
    发票管理: 'mall/manageBillCenterAdmin/manageBillCenterAdmin?role=seller',
    我的直播: 'me/liveBroadcast/liveBroadcast?role=seller',
  },
  business: {
    商品管理: 'me/goodsReleaseManage/goodsReleaseManage?role=business',
    商品订单: 'me/productOrder/productOrder?role=business',
    售后处理: 'me/afterSaleService/afterSaleService?role=business',
    我的店铺: 'me/myShop/myShop?role=business',
    商品承诺: 'me/myPromise/myPromise?role=business',
    运费配置: 'me/freight/freight',
    我的品牌: 'me/myBrand/myBrand?role=business',
    商品规格: 'me/myProductCategory/myProductCategory',
    优惠券: 'me/coupon/coupon?role=business',
    发票管理: 'mall/manageBillCenter/manageBillCenter?role=business',
    规则学习: 'me/registerInfo/rulesInfo/rulesInfo?role=business',
    我的保证金: 'me/deposit/deposit?role=business&depositBalance=BALANCE',
    ...ownMenu('business', 2),
  },
  admin: {
    商品管理: 'me/goodsReleaseManage/goodsReleaseManage?role=admin',
    店铺管理: 'me/myShop/myShop?role=admin',
    品牌管理: 'me/myBrand/myBrand?role=admin',
    品牌池: 'me/brandPool/brandPool',
    退货原因: 'me/reason/reason?role=admin',
    服务管理: 'me/releaseManage/releaseManage?role=admin',
    本地资讯: 'service/localhsotUpManage/localhsotUpManage?role=admin',
    服务订单: 'me/serverOrder/serverOrder?role=admin',
    商品订单: 'me/productOrder/productOrder?role=admin',
    售后处理: 'me/afterSaleService/afterSaleService?role=admin',
    发票管理: 'mall/manageBillCenterAdmin/manageBillCenterAdmin?role=admin',
    入驻用户: 'me/historyUserCustomersManage/historyUserCustomersManage?role=admin',
    审批管理: 'me/auditing/auditing',
    访客日志: 'me/loginLog/loginLog',
    合同管理: 'me/contractMange/contractMange?role=admin',
    活动管理: 'me/activityAdmin/activityAdmin',
    礼品管理: 'me/gift/gift',
    优惠券: 'me/coupon/coupon?role=admin',
    广告管理: 'me/Ad/Ad',
    专辑管理: 'me/album/album',
    承诺: 'me/myPromise/myPromise?role=admin',
    我的保证金: 'me/deposit/deposit?role=admin&depositBalance=BALANCE',
    费用管理: 'me/fee/fee?role=admin',
    结算申请: 'me/withdrawApply/withdrawApply',
    数据看板: 'me/statistic/statistic?role=admin',
    退款单: 'me/refundManage/refundManage?role=admin',
    支付管理: 'me/bill/bill?role=admin',
    账单: 'me/profitManage/profitManage?role=admin',
    保证金: 'me/areaDepositManage/areaDepositManage?role=admin',
    提现管理: 'me/cashedManage/cashedManage?role=admin',
    ...ownMenu('admin', 1),
  },
}

// The seller's menu in the table has no 我的保证金, so here the entry can only come from what he owes.
test('a promoter finds his deposit as long as he has to give back a commission', async ({ open, page, platform }) => {
  const { people, ledger, deposits } = platform.world
  const [entry] = ledger.of(people.byPhone('13800000003')!)
  // Empties the list in place, so that the deposits themselves lose their movements. A new array
  // in a local variable would change nothing in the world.
  deposits.movements.length = 0
  // A copy of his first entry with a negative amount and an open place is put in front; the entry
  // that it was copied from stays as it is.
  ledger.entries.unshift({ ...entry, amount: -9_000_000, place: 'open' })
  await open(centres.seller, '13800000003')
  await top(page).getByText('我的保证金').click()
  await expect(top(page).getByText('退款欠款')).toBeVisible()
})

/** The texts of the entries, without their counts. */
const entries = (page: Page) =>
  top(page)
    .locator('.centre-menu .tile')
    .evaluateAll(tiles =>
      tiles.map(tile =>
        [...tile.childNodes].find(({ nodeType, data }: any) => nodeType === 3 && data.trim())!.textContent!.trim(),
      ),
    )

// Object.entries gives its keys as plain strings; the cast brings back the roles, which centres
// needs as its index.
for (const [role, targets] of Object.entries(menus) as [keyof typeof centres, Record<string, string>][])
  test(`each entry of the ${role}'s menu opens its page with what that needs`, async ({ open, page, platform }) => {
    await page.emulateMedia({ reducedMotion: 'reduce' })
    // Only admin and merchant are found in the object. For the other roles the lookup gives
    // undefined, and allRounder steps in.
    const phone = { admin: administrator, merchant }[role as string] ?? allRounder
    await open(centres[role], phone)
    const menu = top(page).locator('.centre-menu')
    // The counts come with the balance of the deposit.
    if (role !== 'seller') await expect(menu.locator('.badge').getByText(/\d/).first()).toBeVisible()
    // Both sides are sorted, so the order on the page is free, but an entry that is missing, extra
    // or doubled fails. It polls because entries() reads the tiles at once, without waiting for
    // them.
    await expect.poll(async () => (await entries(page)).toSorted()).toEqual(Object.keys(targets).toSorted())
    const member = platform.world.people.byPhone(phone)!
    // From hundredths to whole units, as the query has it: 12345 becomes 123.45 and 12300 becomes
    // 123, without zeros at the end.
    const balance = platform.world.deposits.balance(member, role) / 100
    for (const [text, url] of Object.entries(targets)) {
      // The name of a button may hold a count before or after the text, or 充值 before it: "99+
      // 商品订单" and "商品订单 12" both match. The anchors matter for the administrator, where 保证金 would
      // otherwise also find 我的保证金.
      await menu.getByRole('button', { name: new RegExp(`^(\\d+\\+?|充值)?\\s*${text}(\\s*\\d+)?$`) }).click()
      await goesTo(page, url.replace('BALANCE', String(balance)))
      await page.goBack()
      await expect(menu).toBeVisible()
    }
  })

// The texts are split at spaces and have to be spelt as in the table. A word that is not there
// removes nothing, and the test then expects an entry too many.
for (const [phone, missing] of [
  ['13800000008', '访客日志 合同管理 优惠券 结算申请 数据看板 退款单 支付管理 账单 保证金 提现管理'],
  [
    '13800000010',
    '本地资讯 访客日志 我的直播 活动管理 礼品管理 优惠券 专辑管理 我的保证金 退款单 支付管理 账单 提现管理',
  ],
])
  test(`an administrator with fewer rights sees less of the menu: ${phone}`, async ({ open, page }) => {
    await open(centres.admin, phone)
    await expect(top(page).locator('.centre-menu')).toBeVisible()
    // Whole words are compared, so 保证金 in the first list leaves 我的保证金 in the menu.
    const shown = Object.keys(menus.admin).filter(text => !missing.split(' ').includes(text))
    await expect.poll(async () => (await entries(page)).toSorted()).toEqual(shown.toSorted())
  })

test('a promoter sees what he has earned, and keeps or drops goods once the server agrees', async ({
  open,
  page,
  platform,
}) => {
  // This has to be the collection that the world itself uses: it is emptied here and its size is
  // read after the clicks.
  const kept = platform.world.goods.favourites(platform.world.people.byPhone(allRounder)!.id)
  kept.clear()
  await open(centres.seller, allRounder)
  const centre = top(page)
  // A locator looks anew each time it is used. Once the first goods are dropped, it stands for
  // those that moved up, which is why the name is kept apart.
  const first = centre.locator('.waterfall .goods-card').first()
  const name = await first.locator('h3').innerText()

  platform.faults.set('/mall/product/favorite/', { refuse: '稍后再试', times: 1 })
  await first.getByRole('button', { name: '收藏' }).click()
  await expect(page.getByText('稍后再试')).toBeVisible()
  // After the refusal the heart must not stay pressed; the same click is then repeated and
  // succeeds.
  await expect(first.getByRole('button', { pressed: false })).toBeVisible()
  await first.getByRole('button', { name: '收藏' }).click()
  await expect(page.getByText('收藏成功')).toBeVisible()
  await expect(first.getByRole('button', { pressed: true })).toBeVisible()
  // Exactly one, so the refused attempt has left nothing behind.
  expect(kept.size).toBe(1)

  platform.faults.set('/mall/user/product/notIntention', { refuse: '系统繁忙', times: 1 })
  await first.scrollIntoViewIfNeeded()
  await hold(page, centre.locator('.waterfall-card').first())
  await centre.getByRole('button', { name: '不感兴趣' }).click()
  await expect(page.getByText('系统繁忙')).toBeVisible()
  await expect(first.locator('h3')).toHaveText(name)
  // Clicked without holding the card again: after a refusal the choice has to be still open.
  await centre.getByRole('button', { name: '不感兴趣' }).click()
  await expect(first.locator('h3')).not.toHaveText(name)

  // The period runs from day 01 at 00:00:00 to a day's last second. The pattern leaves year, month
  // and last day open, so that it holds whenever the test runs.
  await centre.getByRole('button', { name: '本月预估' }).click()
  await expect
    .poll(() => address(page))
    .toMatch(/billWater\?startTime=\d{4}-\d\d-01 00:00:00&endTime=.* 23:59:59&tagSelect=\d+$/)
})
