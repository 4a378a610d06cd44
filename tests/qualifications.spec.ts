/*
 * Fills in the papers that companies, brands, shops and workmen hand in, and checks both the
 * messages on the page and what the server stored. Records are read from platform.world by the id
 * of the member who owns them. Faults are set shortly before the step they concern: a refusal, a
 * dropped request, a lost answer or a slow upload. Whether typed text and uploaded pictures stay
 * with the form, the brand or the kind of business they belong to is what several of these steps
 * lead up to.
 */
import { expect, loseAnswer, test, top } from './app'
import { field, upload } from './fields'
import { asWritten } from '../server/world/shelves'

const business = '13800000006'
const applicant = '13800000020'
test.use({ permissions: ['geolocation'], geolocation: { latitude: 28.235, longitude: 112.931 } })

test('a company is told what its papers must show, and keeps what was typed when it is refused', async ({
  open,
  platform,
}) => {
  const page = await open('/packages/me/myCompany/myCompany?role=business', business)
  await top(page).getByRole('button', { name: '添加' }).click()
  for (const paper of ['请上传个体工商营业执照', '请上传银行开户许可证'])
    await upload(page, async () => {
      await top(page).getByRole('button', { name: paper }).click()
      await page.getByRole('button', { name: '我知道啦' }).click()
    })
  await field(page, '企业名称').getByRole('textbox').fill('岳麓山茶业有限公司')
  await field(page, '法人代表').getByRole('textbox').fill('罗湘')
  const code = field(page, '社会信用代码')
  // Only 17 characters are typed, one short of the 18 required, so the form must refuse them.
  // Later K makes 18, and the 9 after it must be dropped.
  await code.getByRole('textbox').fill('91430102MA4L3XWF7')
  const submit = top(page).getByRole('button', { name: '提交' })
  await submit.click()
  await expect(code).toContainText('请正确填写18位社会信用代码')

  await code.getByRole('textbox').pressSequentially('K9')
  await expect(code.getByRole('textbox')).toHaveValue('91430102MA4L3XWF7K')
  // Nothing is typed again between the two submits that follow, so the second can succeed only if
  // the form kept its values after the refusal.
  platform.faults.set('/mall/user/add/company', { refuse: '企业名称已存在', times: 1 })
  await submit.click()
  await expect(page.getByText('企业名称已存在')).toBeVisible()
  await submit.click()
  await expect(top(page).locator('.audited-card').first()).toContainText('岳麓山茶业有限公司')
  await expect(top(page).locator('.audited-card').first()).toContainText('待审核')
})

test('a brand comes from the pool with its logo, or is named by its shop', async ({ open, platform }) => {
  const [first] = platform.world.qualifications.brandPool
  const page = await open('/packages/me/myBrand/myBrand?role=business', business)
  await top(page).getByRole('button', { name: '添加' }).click()
  await field(page, '品牌池').getByRole('button').click()
  await page.getByRole('radio', { name: first.name }).first().click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(field(page, 'logo图片').locator('img').first()).toHaveAttribute('src', first.logo)
  const submit = top(page).getByRole('button', { name: '提交' })
  await submit.click()
  await expect(field(page, '资质证照')).toContainText('请上传授权资质')

  // An own brand begins empty, and needs no authorisation.
  await page.getByRole('radio', { name: '自有' }).click()
  await expect(field(page, '品牌名称').getByRole('textbox')).toHaveValue('')
  // The logo taken from the pool must be gone together with the name, or the own brand would be
  // sent with a picture of another.
  await expect(field(page, 'logo图片').locator('img[src*=pictures]')).toHaveCount(0)
  await field(page, '品牌名称').getByRole('textbox').fill('岳麓手作')
  await upload(page, () => field(page, 'logo图片').getByRole('button', { name: '添加' }).click())
  await expect(page.getByRole('progressbar')).toHaveCount(0)
  await submit.click()
  await expect(top(page).locator('.audited-card').first()).toContainText('岳麓手作')
  expect(platform.log.findLast(({ path }) => path === '/mall/user/add/brand')?.body).toMatchObject({
    brandId: 0,
    proxy: 0,
    name: '岳麓手作',
    qualificationPic: '',
  })
})

test('a shop is applied for over a line that is cut, and comes back as it was filled in', async ({
  open,
  platform,
}) => {
  test.slow()
  const { people, qualifications } = platform.world
  const [poolBrand] = qualifications.brandPool
  const page = await open('/packages/me/registerInfo/shopInfo/shopInfo?userType=2&role=business', applicant)
  const fill = (label: string, text: string) => field(page, label).getByRole('textbox').fill(text)
  // Brands repeat the same labels, so the index tells which field of that label is meant, counted
  // from 0 in document order.
  const addPicture = (label: string, at = 0) =>
    upload(page, () => field(page, label).nth(at).getByRole('button', { name: '添加' }).click())
  const save = top(page).getByRole('button', { name: '保存' })
  const brands = top(page).locator('details')

  await fill('店铺名称', '湘味坊粮油')
  await save.click()
  await expect(page.getByText('请添加至少一个品牌')).toBeVisible()
  await fill('联系电话', '13800000020')
  await top(page).getByRole('button', { name: '选择位置' }).click()
  await page.getByText('岳麓区人民广场').click()
  await addPicture('店铺LOGO')
  // The picker is confirmed twice on the same choice; the single delete button afterwards shows
  // that a category is not added twice.
  for (let again = 0; again < 2; again++) {
    await field(page, '经营类目').getByRole('button', { name: '请选择' }).click()
    await page.getByRole('button', { name: '确认' }).click()
  }
  await expect(field(page, '经营类目').getByRole('button', { name: '删除' })).toHaveCount(1)

  // Three brands, of which the first goes while the picture of the second is on its way: it stays with its own.
  for (let brand = 0; brand < 3; brand++) await top(page).getByRole('button', { name: '新增品牌' }).click()
  await brands.nth(1).getByRole('radio', { name: '自有' }).click()
  await brands.nth(1).getByRole('textbox').fill('辣妹子手作')
  platform.faults.set('/mall/oss/upload', { delay: 700, times: 1 })
  await addPicture('logo图片')
  // Removing the first brand shifts the others: the old second becomes index 0 and the old third
  // index 1, while the delayed upload is still running. A picture tied to the index instead of the
  // brand would land on the wrong one.
  await brands.nth(0).getByRole('button', { name: '删除' }).click()
  await expect(brands).toHaveCount(2)
  await addPicture('授权资质')
  await brands.nth(1).getByRole('button', { name: '请选择品牌' }).click()
  await page.getByRole('radio', { name: poolBrand.name }).first().click()
  await page.getByRole('button', { name: '确定' }).click()
  await addPicture('授权资质', 1)

  await fill('企业名称', '湘味坊食品有限公司')
  await addPicture('营业执照')
  await addPicture('银行开户证照')
  await fill('社会信用代码', '91430102MA4L3XWF7K')
  await fill('注册地址', '解放东路186号')
  await fill('法人代表', '罗湘')
  await expect(page.getByRole('progressbar')).toHaveCount(0)

  // The request is dropped once, so the page can only report the network, and the company name
  // must still be there for the next try.
  platform.faults.set('/mall/user/apply/shop', { drop: true, times: 1 })
  await save.click()
  await expect(page.getByText('网络')).toBeVisible()
  await expect(field(page, '企业名称').getByRole('textbox')).toHaveValue('湘味坊食品有限公司')
  // It arrives now, and the app finds out by itself.
  await loseAnswer(page, '/mall/user/apply/shop')
  await save.click()
  await expect(page.getByText('保存成功!')).toBeVisible()

  const { id } = people.byPhone(applicant)!
  const stored = qualifications.brands.records.filter(({ memberId }) => memberId === id)
  // Two brands are stored, the pool brand first although it stands second in the form. The closing
  // false shows that the own brand did not end up with the pool's logo.
  expect(stored.map(({ proxy, name, logo }) => [proxy, name, logo === poolBrand.logo])).toEqual([
    [1, poolBrand.name, true],
    [0, '辣妹子手作', false],
  ])
  await page.goto('/#/packages/me/registerInfo/shopInfo/shopInfo?userType=2&role=business')
  // Changing the fragment alone does not load the document again. The reload drops what the page
  // held in memory, so the value checked next must come from what was saved.
  await page.reload()
  await expect(field(page, '法人代表').getByRole('textbox')).toHaveValue('罗湘')
  // Open until the application goes off.
  await expect(save).toBeVisible()
})

test('who changes from an enterprise to a business of his own fills in its papers anew', async ({ open, platform }) => {
  const page = await open(
    '/packages/me/registerInfo/serviceShopInfo/serviceShopInfo?userType=7&role=merchant',
    applicant,
  )
  await field(page, '店铺名称').getByRole('textbox').fill('巷口小馆')
  await field(page, '注册地址').getByRole('textbox').fill('解放东路186号')
  await upload(page, async () => {
    await top(page).getByRole('button', { name: '请上传银行开户许可证' }).click()
    await page.getByRole('button', { name: '我知道啦' }).click()
  })
  await expect(top(page).getByRole('button', { name: '请上传银行开户许可证' })).toBeHidden()
  // Choosing 企业 at this point must leave the address as it is, unlike the change to 个体 further
  // down.
  await page.getByRole('radio', { name: '企业' }).click()
  await expect(field(page, '注册地址').getByRole('textbox')).toHaveValue('解放东路186号')

  // A paper that is still on its way belongs to the enterprise.
  platform.faults.set('/mall/oss/upload', { delay: 700, times: 1 })
  await upload(page, async () => {
    await top(page).getByRole('button', { name: '请上传个体工商营业执照' }).click()
    await page.getByRole('button', { name: '我知道啦' }).click()
  })
  // The wait is set up before the switch so that the answer cannot be missed, and awaited after
  // it, so the paper arrives when the form already stands for the other kind. Without it the later
  // count of 0 could be reached before the upload had ended.
  const stored = page.waitForResponse(/oss\/upload/)
  await page.getByRole('radio', { name: '个体' }).click()
  await stored
  await expect(field(page, '经营场所').getByRole('textbox')).toHaveValue('')
  await expect(field(page, '负责人')).toBeVisible()
  await expect(top(page).getByRole('button', { name: '请上传银行开户许可证' })).toBeVisible()
  await expect(top(page).getByRole('button', { name: '证照.png' })).toHaveCount(0)
  await expect(field(page, '店铺名称').getByRole('textbox')).toHaveValue('巷口小馆')
})

test('a workman offers three kinds of service at most; only he can begin the record', async ({
  open,
  openBeside,
  platform,
}) => {
  const url = '/packages/me/registerInfo/experienceInfo/experienceInfo?userType=5'
  const page = await open(url, applicant)
  const kinds = field(page, '服务类型')
  for (let kind = 0; kind < 4; kind++) {
    // Four different kinds are tried, at index 0 to 3; the fourth brings the message below and
    // three stay.
    await kinds.getByRole('button', { name: '请选择' }).click()
    await page.locator('.van-picker-column').last().getByRole('button').nth(kind).click()
    await page.getByRole('button', { name: '确认' }).click()
  }
  await expect(page.getByText('最多选择3个')).toBeVisible()
  await expect(kinds.getByRole('button', { name: '删除' })).toHaveCount(3)

  const { id } = platform.world.people.byPhone(applicant)!
  const administrator = await openBeside(`${url}&memberId=${id}&role=admin`, '13800000009')
  // This text is awaited first, because a missing save button would also be true of a page that
  // has not loaded yet.
  await expect(administrator.getByText('还没有填写')).toBeVisible()
  await expect(administrator.getByRole('button', { name: '保存' })).toHaveCount(0)
})

test('a regional administrator changes the company of a member: once it is filled in, he is asked, and it waits again', async ({
  open,
  platform,
}) => {
  const { people, qualifications } = platform.world
  const { id: memberId } = people.byPhone(business)!
  const company = qualifications.companies.records.find(one => one.memberId === memberId && one.verifyStatus === 1)!
  const page = await open(
    `/packages/me/addCompany/addCompany?qualiId=${company.id}&memberId=${memberId}&role=admin`,
    '13800000012',
  )
  await top(page).getByRole('button', { name: '更多' }).click()
  await page.getByText('编辑').click()
  const name = field(page, '企业名称')
  await name.getByRole('textbox').fill('')
  await top(page).getByRole('button', { name: '提交' }).click()
  await expect(name).toContainText('请填写企业名称')
  // With the name empty the question must not appear, so the fields are checked before the
  // administrator is asked to confirm.
  await expect(page.getByText('是否继续？')).toBeHidden()
  await name.getByRole('textbox').fill('湘味坊食品有限公司')
  await top(page).getByRole('button', { name: '提交' }).click()
  await page.getByRole('button', { name: '确认' }).click()
  // The record was picked with verifyStatus 1 and is the server's own object. The poll waits until
  // the change is written: status 2, still under the same member.
  await expect
    .poll(() => asWritten(company))
    .toMatchObject({ qualiName: '湘味坊食品有限公司', verifyStatus: 2, memberId })
})
