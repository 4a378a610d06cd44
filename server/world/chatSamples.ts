/** Talks of the sample accounts: short ones with many people, long ones among themselves. */
import type { RoleName } from '../../src/types/user'
import { at, hour, minute } from '../clock'
import type { World } from './parts'
import type { Member } from './people'
import { neighbours, sampleAccounts } from './peopleSamples'
import { pictureOf } from './pictureSamples'
import { idInRole, mainRole } from './roles'

/** The customer's lines begin with ">". In braces stand the goods, the order, or what a picture shows. */
const smallTalk = [
  ['> 您好，请问这款还有货吗？', '您好，有货的，今天下单明天就能送到。'],
  ['> 明天上午可以过来吗？', '可以的，我九点到，请保持电话畅通。'],
  ['> 已经收到货了，很满意，谢谢！', '不客气，欢迎下次再来！', '> <enjoy>weixiao</enjoy>'],
  ['> 请问可以开发票吗？', '可以，下单时填写发票抬头就行。'],
  ['> 周末营业到几点？', '周末营业到晚上九点半。', '> <enjoy>ok</enjoy>'],
  ['> 能不能便宜一点？我要三件。', '三件给您包邮，再送一份小礼品。'],
  ['> 地址写错了，麻烦帮我改一下。', '好的，已经帮您改好了。'],
]
/**
 * Keyed by the main role of the other party. The order of the keys counts: it decides which
 * partner comes first in `fillChats`, and so who gets the long history and how many lines stay
 * unread.
 */
const longTalks: Partial<Record<RoleName, string[]>> = {
  business: [
    '> {goods}',
    '> 这款适合送人吗？重量 <5kg 的有没有？',
    '有礼盒装，您看看实物图。{月饼礼盒 礼盒}',
    '<tags>现货,当天发出,坏果包赔</tags>',
    '> 你好，这一单今天能送到吗？',
    '> {order}',
    '您好，已经在路上了，下午三点前送到。',
    '> <enjoy>ok</enjoy>',
    '{娃娃菜}',
    '娃娃菜今早刚摘的，给您多放了一棵。',
  ],
  workman: [
    '> 厨房水管漏水，就是这个位置。{水管维修}',
    '看到了，是软管老化，换一根就好。',
    '可以的，我九点到，请保持电话畅通。',
  ],
  seller: ['> 有没有适合老人吃的？', '这款很多老顾客回购。', '{goods}'],
  admin: ['> 发票抬头开错了怎么办？', '可以重开。请在订单里点申请发票，填写正确的抬头。'],
  merchant: ['> 今晚六点，四个人，有包间吗？', '有的，给您留了靠窗那间。', '> <enjoy>ok</enjoy>'],
  designer: ['> 客厅想做开放式厨房。{户型图}', '平面图画好了，您看看厨房的位置合不合适。'],
}

/**
 * Goods and orders must be filled before, because the scripts point to them. All talks are first
 * gathered in `said` and sent only at the end, in order of time across all conversations.
 */
export function fillChats({ people, goods, orders, chats }: World) {
  const said: { from: number; to: number; content: string; time: number; read: boolean }[] = []

  const wares = goods.forSale()
  /** `age` in hours; the older its lines, the further they lie apart. */
  function talk(customer: Member, other: Member, script: string[], { age = 0, unread = 0 }) {
    // The other side speaks under the id of its main role, the customer under his own member id.
    const otherId = idInRole(other, mainRole(other))
    // May be undefined; then the filter below drops the lines with {order}, so no message shows an
    // empty order.
    const order = orders.all.find(({ memberId, shop }) => memberId === customer.id && shop.memberId === other.id)
    // Someone without goods for sale gets one of the others by his id. At least one product must
    // be for sale, as `product.id` is read for every line, with {goods} or not.
    const product = wares.find(({ memberId }) => memberId === other.id) ?? wares[other.id % wares.length]
    // {order} and {goods} are replaced first, so that the last pattern, which takes whatever
    // stands in braces, meets only picture subjects.
    const filled = script
      .filter(line => order || !line.includes('{order}'))
      .map(line =>
        line
          .replace('{order}', `<order>${order?.bill.billOrderId},${order?.id}</order>`)
          .replace('{goods}', `<shareProducts>${product.id}</shareProducts>`)
          .replace(/\{(.+)\}/, (_, subjects: string) => {
            // Several subjects are parted by spaces: {月饼礼盒 礼盒} becomes one images tag with two
            // pictures joined by a comma.
            const photos = subjects.split(' ').map(subject => pictureOf(subject))
            return `<images>${photos.join()}</images>`
          }),
      )
    // `left` is 1 for the last line, and its square is the distance in minutes: the first of ten
    // lines lies 100 minutes back, the second 81, the last one minute. With `unread` at 2 the last
    // two lines stay unread, except those of the customer, which are always read.
    filled.forEach((line, index) => {
      const isCustomers = line.startsWith('> ')
      const left = filled.length - index
      said.push({
        from: isCustomers ? customer.id : otherId,
        to: isCustomers ? otherId : customer.id,
        content: isCustomers ? line.slice(2) : line,
        time: Date.now() - age * hour - left * left * minute,
        read: isCustomers || left > unread,
      })
    })
  }

  const own = sampleAccounts(people)
  const others = neighbours(people)
  for (const [number, account] of own.entries())
    others.slice(0, 24).forEach((other, place) => {
      // Shifting by the account's number lets two neighbouring accounts begin with different
      // scripts; after seven places the scripts repeat.
      const script = smallTalk[(place + number) % smallTalk.length]
      talk(account, other, script, { age: 9 + place * 5, unread: place < 2 ? 1 : 0 })
    })
  const partners = Object.entries(longTalks).flatMap(([role, script]) =>
    own.filter(other => mainRole(other) === role).map(other => ({ other, script })),
  )
  for (const [number, customer] of own.filter(one => mainRole(one) === 'member').entries())
    partners.forEach(({ other, script }, place) => {
      // Several pages long with the first, the shop: there pages are read back.
      const before = place ? [] : [...smallTalk, ...smallTalk].flat()
      // From the fifth partner on the list gives undefined, and the default in `talk` makes that 0
      // unread.
      talk(customer, other, [...before, ...script], { age: place + number * 2, unread: [2, 1, 0, 1][place] })
    })

  // `send` appends and stamps the message with `now()`, while `between` and `latest` rely on the
  // order of appending. Hence the sorting, oldest first, and the call inside `at`. A message
  // starts as unread, so the flag is set on what `send` returns.
  for (const { from, to, content, time, read } of said.sort((one, other) => one.time - other.time))
    at(time, () => (chats.send(from, to, content).read = read))
}
