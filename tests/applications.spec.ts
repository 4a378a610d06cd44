/*
 * Takes a workman's application through the browser from the first form to 已提交, then lets somebody
 * who already holds the role change a paper. The hub is the centre of the first test: a row is
 * opened, its form is sent, and 已填写 is awaited on that row before the next one is opened. Faults
 * are laid in the server just before the tap that is to meet them, and the tap is repeated once
 * they are used up. What the pages do not tell, such as the answer to the picture code, comes from
 * the world and the log of the platform.
 */
import type { Page } from '@playwright/test'
import { expect, look, test, top } from './app'
import { field, upload } from './fields'
import { asWritten } from '../server/world/shelves'

/**
 * `as const` keeps the template type of the address instead of widening it to string, since `open`
 * takes a PageUrl.
 */
const hub = (role: string, userType: number) =>
  `/packages/me/registerInfo/registerInfo?userType=${userType}&role=${role}&applyFlows=[{"step":0}]` as const
const row = (page: Page, title: string) => top(page).locator('.menu-row', { hasText: title })
const isFilled = (page: Page, title: string) => expect(row(page, title).getByText('已填写')).toBeVisible()
const fill = (page: Page, label: string, text: string) => field(page, label).getByRole('textbox').fill(text)

/** Writes on the board with a finger. */
async function write(page: Page) {
  const { x, y } = (await page.getByLabel('签名区域').boundingBox())!
  await page.mouse.move(x + 60, y + 60)
  await page.mouse.down()
  // Twelve steps send moves along the way, so the board gets a stroke of many points and not a
  // single jump.
  await page.mouse.move(x + 200, y + 150, { steps: 12 })
  await page.mouse.up()
}

test('a member fills in all that a workman needs, over refusals and a line that is cut, and his application goes off', async ({
  open,
  platform,
}) => {
  // Triples the time limit, because all the forms are filled in within this one test.
  test.slow()
  const { world, faults } = platform
  const member = world.people.byPhone('13800000001')!
  const page = await open(hub('workman', 5), member.phone)
  await row(page, '实名信息').click()
  await expect(page.getByText('请先填写基本信息')).toBeVisible()

  await row(page, '基本信息').click()
  await top(page).getByRole('button', { name: '请选择所在地区' }).click()
  await page.getByRole('button', { name: '确认' }).click()
  await top(page).getByRole('button', { name: '请选择入驻的云仓基地' }).click()
  await page.getByRole('radio', { name: '芙蓉区云仓' }).first().click()
  await page.getByRole('button', { name: '确定' }).click()
  await fill(page, '联系地址', '八一路228号')
  await top(page).getByRole('button', { name: '保存' }).click()
  await expect(field(page, '联系电话')).toContainText('请输入联系电话')
  await fill(page, '联系电话', member.phone)
  // Used up by the next save: that one is refused with this text, and the same tap on 保存
  // afterwards goes through with the form as it stands.
  faults.set('/mall/user/apply/basic', { refuse: '名称已被使用', times: 1 })
  await top(page).getByRole('button', { name: '保存' }).click()
  await expect(page.getByText('名称已被使用')).toBeVisible()
  await top(page).getByRole('button', { name: '保存' }).click()
  await isFilled(page, '基本信息')

  await row(page, '实名信息').click()
  await fill(page, '姓名', '林晓雨')
  await fill(page, '身份证号码', '430102199003074511')
  // Filling in the name once more takes the focus off the number, and the complaint about the
  // number is expected after that.
  await fill(page, '姓名', '林晓雨')
  await expect(field(page, '身份证号码')).toContainText('请输入正确身份证号')
  // The last digit is a check digit. The weighted sum of the first seventeen is 249, which leaves
  // 7 when divided by 11, and 7 stands for the digit 5. The number above ends in 1 and so has to
  // fail.
  await fill(page, '身份证号码', '430102199003074515')
  for (const side of ['人像面', '国徽面'])
    await upload(page, () => field(page, side).getByRole('button', { name: '上传照片' }).click())
  await expect(top(page).getByText('重新上传')).toHaveCount(2)
  faults.set('/mall/user/apply/real', { drop: true, times: 1 })
  await top(page).getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('网络')).toBeVisible()
  // A call that is cut off must not cost the member what he typed: the second 提交 sends the same
  // form without filling it in again.
  await expect(field(page, '姓名').getByRole('textbox')).toHaveValue('林晓雨')
  await top(page).getByRole('button', { name: '提交' }).click()
  await isFilled(page, '实名信息')

  await row(page, '资质经验').click()
  await field(page, '服务类型').getByRole('button', { name: '请选择' }).click()
  await page.getByRole('button', { name: '确认' }).click()
  await upload(page, () => field(page, '形象照片').getByRole('button', { name: '添加' }).click())
  await fill(page, '个人介绍', '做事仔细')
  await fill(page, '工作年限', '6')
  // The picture has to be up before the form is saved, so the test waits until no progress bar is
  // left.
  await expect(page.getByRole('progressbar')).toHaveCount(0)
  await top(page).getByRole('button', { name: '保存' }).click()
  await isFilled(page, '资质经验')

  await row(page, '结算账户').click()
  for (const [label, text] of Object.entries({
    持卡人: '林晓雨',
    银行卡号: '6217002920108000018',
    开户行: '中国银行',
    开户行地区: '中国银行芙蓉支行',
    预留手机: member.phone,
  }))
    await top(page).getByRole('textbox', { name: label, exact: true }).fill(text)
  // A function and not a value: it looks up the latest picture call in the log whenever it is
  // asked, so after a refused code it does not stay with the picture from before.
  const picture = () => platform.log.findLast(({ path }) => path === '/mall/checkcode')!.query.deviceNo
  const code = field(page, '图形验证码').getByRole('textbox')
  await code.fill('0000')
  await top(page).getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('图形验证码错误')).toBeVisible()
  await expect(code).toHaveValue('')
  // The answer can still be missing at this moment, and the line below asserts that it is there.
  await expect.poll(() => world.codes.answerOf(picture())).toBeDefined()
  await code.fill(world.codes.answerOf(picture())!)
  await top(page).getByRole('button', { name: '提交' }).click()
  await isFilled(page, '结算账户')

  await row(page, '合同').click()
  const contract = (name: string) => top(page).locator('.card', { hasText: name })
  await contract('入驻协议').getByRole('button', { name: '同意并签名' }).click()
  await look(page)
  await page.getByRole('button', { name: '确认' }).click()
  await expect(page.getByText('请先签名')).toBeVisible()
  await write(page)
  faults.set('/mall/user/contract/write', { refuse: '请稍后再试', times: 1 })
  await page.getByRole('button', { name: '确认' }).click()
  await expect(page.getByText('请稍后再试')).toBeVisible()
  await page.getByRole('button', { name: '确认' }).click()
  await expect(contract('入驻协议')).toContainText('已签名')
  // The wait begins before the tap and is awaited after it; begun later, it could miss a chooser
  // that is already open.
  const picker = page.waitForEvent('filechooser')
  await contract('合作合同').getByRole('button', { name: '上传' }).click()
  const scan = { name: '合同扫描.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF-1.4') }
  await (await picker).setFiles(scan)
  await expect(contract('合作合同')).toContainText('已上传：合同扫描.pdf')

  // Back by the arrow, the hub knows all the same.
  await top(page).getByRole('button', { name: '返回' }).click()
  await isFilled(page, '合同')
  // The first required rule stays unread, while the others are marked as read directly in the
  // world. Reading that one in the browser is then what completes the row, and with it the
  // application.
  const [last, ...rules] = world.school.required('workman')
  for (const rule of rules) rule.readers.add(member.id)
  await row(page, '规则学习').click()
  const rule = top(page).locator('.rule-row', { hasText: last.name })
  await expect(rule.getByLabel('未读')).toBeVisible()
  await rule.click()
  await expect(top(page).locator('canvas').first()).toBeVisible()
  await top(page).getByRole('button', { name: '返回' }).click()
  // The row has to be back before its mark is looked at, because `toBeHidden` also passes when
  // there is no such element at all.
  await expect(rule).toBeVisible()
  await expect(rule.getByLabel('未读')).toBeHidden()
  await look(page)
  await top(page).getByRole('button', { name: '返回' }).click()
  await isFilled(page, '规则学习')
  await expect(top(page).getByRole('heading', { name: '已提交' })).toBeVisible()
})

test('who holds a role changes a paper that has passed, from a centre whose guide is gone, and pays no fee that was taken back', async ({
  open,
  openBeside,
  platform: {
    world: { people, school, deposits, qualifications },
  },
}) => {
  const workman = people.byPhone('13800000004')!
  // Emptied in place, so the world itself loses its articles; a new array would change nothing but
  // a name here.
  school.articles.length = 0
  const fee = { adminId: workman.roleIds.workmanId, depositType: 1, deposit: 100000, comment: '' }
  deposits.charge(fee as never)
  const page = await open('/packages/me/workerCenter/workerCenter', workman.phone)
  await top(page).getByText('入驻资料').click()
  await row(page, '资质经验').click()
  await top(page).getByRole('button', { name: '更多' }).click()
  await page.getByRole('menuitem', { name: '编辑' }).click()
  await fill(page, '个人介绍', '改做月嫂')
  await top(page).getByRole('button', { name: '保存' }).click()
  await page.getByRole('button', { name: '确认' }).click()
  await row(page, '费用信息').click()
  await expect(top(page).getByText('100000')).toBeVisible()
  expect(asWritten(qualifications.experienceOf(workman.id, 'workman'))).toMatchObject({
    detail: '改做月嫂',
    verifyStatus: 2,
  })

  const desk = await openBeside('/packages/me/fee/fee', '13800000009')
  await top(desk).getByRole('button', { name: '处理保证金' }).first().click()
  await desk.getByRole('menuitem', { name: '撤回' }).click()
  await desk.getByRole('button', { name: '确认' }).click()
  await expect(top(desk).locator('.fee', { hasText: '100000' })).toContainText('已撤回')
  // The workman's page was drawn before the fee was taken back. After the reload the fee is still
  // listed, but as 已撤回.
  await page.reload()
  await expect(top(page).locator('.fee', { hasText: '100000' })).toContainText('已撤回')
})
