/** The sample articles with their readers' comments, and the rules that role holders learn. */
import { appliedRoles } from '../../src/types/onboarding'
import { VerifyStatus } from '../../src/types/options'
import type { RuleLabel } from '../../src/types/school'
import { roleTable } from '../../src/types/user'
import { at, hour } from '../clock'
import { seeded } from '../random'
import type { World } from './parts'
import { neighbours, sampleAccounts } from './peopleSamples'
import { pictureNamed } from './pictureSamples'
import { mainRole } from './roles'
import type { StoredArticle } from './school'

/**
 * Fills the school with labels, 132 articles, an introduction for each role that can be applied
 * for, and a tree of rule labels with rules under its leaves. The constants hold the texts;
 * fillSchool combines them by remainders of a running index and leaves numbers, readers and
 * remarks to one seeded generator. Members must exist beforehand, because authors and readers are
 * looked up once at the start. Labels come before the articles that point to them, and articles
 * before their comments and before the guides, which copy the first article.
 */
const labelNames =
  '开店入门 选品技巧 拍照修图 定价策略 打包发货 客服话术 活动策划 数据分析 拉新裂变 服务技能 工匠故事 生鲜保鲜 花卉养护 家居清洁 直播带货 财税知识 平台公告 案例分享'.split(
    ' ',
  )
const topics: [name: string, picture: string, ...paragraphs: string[]][] = [
  [
    '新手开店第一周要做的五件事',
    'open-a-shop',
    '先把店铺名称、头像和营业时间填完整，买家才敢下单。',
    '首批商品不必多，十件以内，把图片和描述做扎实。',
  ],
  [
    '水果怎么挑才新鲜',
    'choose-fresh-fruit',
    '看果蒂、闻香气、掂分量，三步就能避开大多数坑。',
    '到货后先散热再入库，损耗能少一半。',
  ],
  [
    '用手机拍出干净的商品图',
    'take-good-pictures',
    '靠窗的自然光最好，关掉闪光灯，背景用一张白纸。',
    '每件商品至少四张：正面、细节、尺寸对比、使用场景。',
  ],
  [
    '定价不是越低越好',
    'set-prices',
    '把成本、运费和售后都算进去，再看同类商品的价格带。',
    '用组合装提高客单价，比直接降价更稳。',
  ],
  [
    '打包发货的省钱细节',
    'pack-and-ship',
    '纸箱选三种尺寸就够，空隙用碎纸填满。',
    '易碎品贴两面标签，破损率会明显下降。',
  ],
  [
    '回复买家的三个黄金时间',
    'talk-with-buyers',
    '咨询一分钟内、发货后、签收次日，是最容易留下好评的时刻。',
    '先解决问题，再解释原因。',
  ],
  [
    '一场周末促销怎么策划',
    'plan-a-sale',
    '提前三天预热，周五晚上开始，周日晚上收尾。',
    '主推一款引流，两款利润，别把所有商品都打折。',
  ],
  [
    '看懂后台的四个数字',
    'read-your-figures',
    '访客、转化、客单价、复购，哪个掉了就先补哪个。',
    '每周固定一天复盘，比每天盯着看更有用。',
  ],
  [
    '邀请好友的正确方式',
    'invite-friends',
    '先把自己用过的好物分享出去，再发邀请链接。',
    '真实的使用体验比文案更打动人。',
  ],
  [
    '成为五星工匠的日常',
    'become-a-workman',
    '提前十分钟到，鞋套和垃圾袋随身带。',
    '做完请客户一起检查，拍照留存，再提交验收。',
  ],
  ['厨房去油污的顺序', 'clean-the-kitchen', '从上到下：烟机、墙面、灶台、地面。', '热水配小苏打，先敷十分钟再擦。'],
  ['鲜花多养一周的办法', 'care-for-flowers', '斜剪根部两厘米，水只加到三分之一。', '每两天换一次水，远离空调出风口。'],
]
const remarks = [
  '学到了，明天就试试。',
  '说得很实在，感谢分享！',
  '请问小店也适用吗？',
  '图片能再多一点就好了。',
  '已经按这个方法做了，有效果。',
]

/**
 * Area, then subject, then its points separated by spaces. The points become the leaves of the
 * label tree, so a point can't contain a space itself.
 */
const ruleTree: Record<string, Record<string, string>> = {
  交易规则: {
    商品发布: '标题规范 图片规范 价格规范',
    订单履约: '发货时效 物流跟踪 虚假发货',
    售后处理: '退货退款 举证要求 申诉流程',
  },
  服务规则: { 接单服务: '接单时效 上门规范 报价规范', 质量保障: '验收标准 质保期限 投诉处理' },
  营销规则: { 活动报名: '报名条件 价格要求', 推广分享: '佣金结算 违规推广' },
  账户规则: { 入驻审核: '资质要求 资料更新', 违规处罚: '扣分标准 处罚公示' },
}
const ruleText = (area: string, subject: string, point: string) => [
  `第一条 为规范${area}，保障交易双方的权益，制定本细则。`,
  `第二条 本细则适用于平台内与${subject}有关的全部行为，其中${point}按下列要求执行。`,
  `第三条 信息应当真实、准确、完整；发生变化时，应在二十四小时内更新。`,
  `第四条 违反${point}要求的，平台将视情节给予提醒、限制展示或扣除保证金的处理。`,
  '第五条 对处理结果有异议的，可以提交申诉，由平台裁定。',
]
/**
 * The guides say in their text that there are four steps, so the number of entries has to match.
 */
const applicationSteps = [
  '填写基本信息并完成实名认证',
  '上传资质，签署合作协议',
  '学习平台规则',
  '提交审核，1-7个工作日内答复',
]

/** Each topic comes back in another light. */
const editions = [
  ...['', '新手问答', '进阶技巧', '避坑指南', '店主访谈', '节日特辑'],
  ...['冬季版', '案例拆解', '常见误区', '一图看懂', '实用清单'],
]

export function fillSchool({ ids, people, goods, school }: World) {
  // Articles, comments and rules all draw from this one sequence, so an added or dropped draw
  // changes what everything after it gets.
  const chance = seeded(41)
  const others = neighbours(people)
  const readers = others.slice(0, 59).map(({ id }) => id)
  // Cuts one stretch out of the readers. It starts at 9 or before and ends at 10 or after, so it
  // has somebody in it as long as there are ten readers.
  const someReaders = (most: number) => new Set(readers.slice(chance.between(0, 9), chance.between(10, most)))
  const goodsIds = goods.forSale().map(({ id }) => id)

  // Ids run from 1 in the order of the names; the articles below work out their labelId from that.
  school.labels.push(...labelNames.map((name, index) => ({ subjectId: index + 1, name })))
  const authors = ['13800000003', '13800000004', '13800000006', '13800000009', '13800000011'].map(phone =>
    people.byPhone(phone)!,
  )
  // `number` is the place among all neighbours, not among those who are kept. If nobody were kept,
  // the older articles would find no member and reading its id would throw.
  const writers = others.filter(
    ({ roles }, number) => roles.length > 1 && (number % 5 === 4 || roles.includes('seller')),
  )
  // 132 is 12 topics times 11 editions. Index 30 is topic 6 in round 2, so its name ends in
  // “进阶技巧”. Beyond 131 there is no edition left and plain names would come twice.
  for (let index = 0; index < 132; index++) {
    const [name, picture, ...paragraphs] = topics[index % topics.length]
    const round = Math.floor(index / topics.length)
    // What is older was written by neighbours too.
    const member = index % 3 && index > 60 ? writers[index % writers.length] : authors[index % authors.length]
    const pic = pictureNamed(`articles/${picture}`)
    // Steps of 17 hours outweigh the odd seconds, which stay below an hour, so articles are pushed
    // newest first. Index 1 is 19 hours, 21 minutes and 37 seconds old.
    const createTime = new Date(Date.now() - (index * 17 + 2) * hour - ((index * 1297) % 3600) * 1000)
    // Of twenty articles, remainder 17 waits and 18 is refused. Other remainders point outside the
    // pair, before or after it, and fall back to passed.
    const verifyStatus =
      [VerifyStatus.VERIFY_PENDING, VerifyStatus.VERIFY_FAILED][(index % 20) - 17] ?? VerifyStatus.VERIFY_PASSED
    const article: StoredArticle = {
      id: ids.next(),
      member,
      memberId: member.id,
      role: mainRole(member),
      // The first label fills several pages.
      labelId: index % 4 === 0 ? 1 : (index % school.labels.length) + 1,
      name: editions[round] ? `${name}：${editions[round]}` : name,
      content: `<p>${paragraphs[0]}</p><p><img src="${pic}"></p><p>${paragraphs[1]}</p>`,
      pic: index % 5 === 4 ? '' : pic,
      goodsIds: index % 3 === 0 ? goodsIds.slice(index, index + 4) : [],
      createTime,
      views: chance.between(30, 3000),
      likes: someReaders(45),
      favourites: someReaders(25),
      verifyStatus,
      rejectDescribe: verifyStatus === VerifyStatus.VERIFY_FAILED ? '内容与分类不符，请调整后重新提交' : '',
      isPublic: index % 6 !== 5,
    }
    school.articles.push(article)
    // The first two get 24 comments, enough to fill a long list. Counting down makes the times
    // below go up, so comments are written oldest first.
    for (let place = index < 2 ? 24 : chance.between(0, 4); place > 0; place--) {
      // The newest article is only two hours old, hence its smaller factor: its last comment comes
      // 29 × 0.05 = 1.45 hours after it, still in the past. With 0.5 it would lie in the future.
      const time = +createTime + (30 - place) * hour * (index ? 0.5 : 0.05)
      const author = chance.pick(others.slice(0, 50))
      // Places 1, 5, 9 and so on answer the first comment listed for this article; 0 means that
      // there is nothing to answer, as when place 1 is the only one.
      const parentId = place % 4 === 1 ? (school.comments.find(other => other.articleId === article.id)?.id ?? 0) : 0
      const content = chance.pick(remarks)
      at(time, () => school.write(author, { articleId: article.id, content, parentId }))
    }
  }

  const administrator = people.platform()
  for (const role of appliedRoles) {
    // Date, views, label and status come from the first article, which is public and passed. The
    // two sets must be new: copied along, they would be the same objects, and a like for one would
    // count for all.
    const guide: StoredArticle = {
      ...school.articles[0],
      id: ids.next(),
      member: administrator,
      memberId: administrator.id,
      role: 'admin',
      name: `${roleTable[role].name}入驻指南`,
      content: `<p>成为${roleTable[role].name}只需四步：</p><ol>${applicationSteps.map(step => `<li>${step}</li>`).join('')}</ol><p>入驻时不收保证金。需要保证金的身份，在通过后到“我的保证金”中充值。</p>`,
      pic: pictureNamed(role === 'workman' ? 'articles/become-a-workman' : 'articles/open-a-shop'),
      goodsIds: [],
      likes: new Set(),
      favourites: new Set(),
    }
    school.articles.push(guide)
    school.introductions.push([role, guide.id])
  }

  // One counter numbers all three levels, so an id is unique in the whole tree: 交易规则 is 1, 商品发布 2,
  // 标题规范 3.
  let lastLabel = 0
  const labelled = (among: RuleLabel[], name: string) => {
    const label = { id: ++lastLabel, name, childs: [] as RuleLabel[] }
    among.push(label)
    return label
  }
  for (const [area, subjects] of Object.entries(ruleTree)) {
    const areaLabel = labelled(school.ruleLabels, area)
    for (const [subject, points] of Object.entries(subjects)) {
      const subjectLabel = labelled(areaLabel.childs, subject)
      for (const point of points.split(' ')) {
        const labelId = ++lastLabel
        subjectLabel.childs.push({ id: labelId, name: point })
        // One rule per role under each leaf. Under label 3 the first role's rule is 3 × 31 × 4 =
        // 372 hours old, and each further role's is four hours older.
        appliedRoles.forEach((role, index) =>
          school.rules.push({
            id: ids.next(),
            name: `${point}：${role === 'business' ? '通用要求' : `${roleTable[role].name}须知`}`,
            labelId,
            role,
            createTime: new Date(Date.now() - (labelId * 31 + index) * hour * 4),
            isRequired: (labelId + index) % 2 === 0,
            readers: someReaders(40),
            favourites: new Set(),
            paragraphs: ruleText(area, subject, point),
          }),
        )
      }
    }
  }
  school.rules.sort((one, other) => +other.createTime - +one.createTime)
  // The first sample account has read some already.
  school.rules.filter((_, index) => index % 3 === 0).forEach(rule => rule.readers.add(sampleAccounts(people)[0].id))
}
