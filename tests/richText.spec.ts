/*
 * Works the rich-text piece on its own, through its toolbar, editor, HTML source box and article.
 * The first test writes with the tools and expects the same HTML once it has been loaded back in;
 * the second loads HTML from elsewhere and compares what the article shows. The picture upload is
 * delayed so that it ends after the focus has left the editor.
 */
import { expect, galleryTest as test } from './app'

const shopper = '13800000001'

test('what is written reads back the same, and a picture that arrives late is not lost', async ({
  openPiece,
  platform,
}) => {
  const page = await openPiece('rich-text', shopper)
  const html = page.getByRole('textbox', { name: '源码' })
  const text = page.locator('.ql-editor')
  const tool = (name: string) => page.getByRole('toolbar').getByRole('button', { name, exact: true }).click()
  const line = async (words: string) => {
    await page.keyboard.type(words)
    await page.keyboard.press('Enter')
  }

  await text.click()
  await tool('加粗')
  await page.keyboard.type('周末  花市')
  await tool('加粗')
  await page.keyboard.press('Enter')
  await tool('项目列表')
  await line('花')
  await tool('增加缩进')
  await line('玫瑰')
  await tool('减少缩进')
  await tool('编号列表')
  await line('先看')
  // Enter on the empty last item ends the numbered list, so the centred date does not become part
  // of it.
  await page.keyboard.press('Enter')
  await tool('居中')
  await tool('日期')
  await tool('分割线')

  platform.faults.set('/mall/oss/upload', { delay: 300 })
  // The wait for the file chooser starts before the click that opens it; otherwise the event could
  // be missed.
  const chooser = page.waitForEvent('filechooser')
  await tool('图片')
  await (await chooser).setFiles('server/pictures/goods/strawberry.webp')
  await html.focus()
  // Two typed spaces come out as a non-breaking and a plain one. The lookaheads accept alt and
  // style in either order, and month and day carry no leading zero: 3/5 fits, 03/05 does not.
  const written = new RegExp(
    '^<p><strong>周末&nbsp; 花市</strong></p><ul><li>花<ul><li>玫瑰</li></ul></li></ul><ol><li>先看</li></ol>' +
      '<p style="text-align: center;">\\d{4}/[1-9]\\d?/[1-9]\\d?</p><hr[^>]*><p[^>]*>' +
      '<img (?=.*alt="图像")(?=.*max-width: 100%)[^>]*src="/mall/oss/[^"]+"[^>]*></p>$',
  )
  await expect(html).toHaveValue(written)

  await page.getByRole('button', { name: '载入' }).click()
  await text.click()
  await html.focus()
  await expect(html).toHaveValue(written)

  await tool('清空')
  await page.getByRole('button', { name: '取消' }).click()
  await expect(text).toContainText('花市')
  await tool('清空')
  await page.getByRole('button', { name: '确定' }).click()
  await expect(html).toHaveValue('')

  await page.getByRole('button', { name: '只读' }).click()
  await expect(text).toHaveAttribute('contenteditable', 'false')
  await expect(page.getByRole('toolbar')).toBeHidden()
})

test('text of others keeps its form and nothing that could harm', async ({ openPiece }) => {
  const page = await openPiece('rich-text')
  const cases = [
    ['<p>好<script>hacked()</script></p>', '<p>好</p>'],
    ['<img src="x.png" onerror="hacked()">', '<img src="x.png">'],
    ['<img src="data:image/svg+xml,<svg onload=hacked()>">', '<img>'],
    ['<a href="java\tscript:hacked()">看</a>', /^<a (?!.*href).*>看<\/a>$/],
    ['<a href="//elsewhere.example/">看</a>', /^<a (?!.*href).*>看<\/a>$/],
    ['<a href="https://example.com/">看</a>', /^<a .*href="https:\/\/example.com\/".*>看<\/a>$/],
    ['<svg><style><img src=x onerror=hacked()></style></svg>', '<img src="x">'],
    ['<math><mi><mglyph><style><!--</style><img title="--&gt;&lt;img src=1 onerror=hacked()&gt;">', /^(<img>)?$/],
    ['<iframe srcdoc="<script>parent.hacked()</script>"></iframe>', ''],
    ['<form action="https://example.com"><input name="pin"><button>付款</button></form>', '付款'],
    ['<div id="app" class="van-overlay">盖</div>', '<div>盖</div>'],
    ['<div style="position:fixed;inset:0;color:red">盖</div>', '<div style="color: red;">盖</div>'],
    ['<p style="margin-top:-900px;background:url(//example.com/seen)">移</p>', /^<p (?!.*(margin|url)).*>移<\/p>$/],
    ['<p style="text-align:center">中</p>', '<p style="text-align:center">中</p>'],
  ] as const
  // Markup that manages to call hacked() changes the title, which the check after the loop would
  // notice.
  await page.evaluate(() => Object.assign(window, { hacked: () => (document.title = 'hacked') }))
  for (const [html, shown] of cases) {
    await page.getByRole('textbox', { name: '源码' }).fill(html)
    await page.getByRole('button', { name: '载入' }).click()
    const article = page.getByRole('article')
    // A string must equal the article's HTML exactly, while a pattern leaves room for added
    // attributes. The source passed as second argument names the case that fails.
    if (typeof shown === 'string') await expect.poll(() => article.innerHTML(), html).toBe(shown)
    else await expect.poll(() => article.innerHTML(), html).toMatch(shown)
  }
  await expect(page).not.toHaveTitle('hacked')
})
