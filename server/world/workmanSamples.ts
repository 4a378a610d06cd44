/** The sample workmen: what they offer, and what customers have said of them. */
import { hour } from '../clock'
import { timeText } from '../format'
import { seeded } from '../random'
import type { World } from './parts'
import { isSampleAccount, neighbours } from './peopleSamples'
import { isWorkman, type WorkmanRecord } from './workmen'

export const districts = ['430102', '430103', '430104', '430105', '430111', '430112']
const surnames = [...'钱冯褚卫蒋沈韩杨秦许吕施']
const introductions = [
  '从业十二年，持证上岗，工具齐全，先检查后报价，做完满意再付尾款。',
  '本地团队，随叫随到，周末不休息。收费透明，不加价。',
  '细心负责，服务过上千个家庭，老人孩子都放心。',
]
const praise = [
  '师傅准时到，做事很细心，垃圾也带走了。',
  '价格公道，说多少就是多少，推荐！',
  '第二次找他了，还是一样靠谱。',
  '有点堵车晚到了十分钟，活儿干得不错。',
  '解释得很清楚，没有推销多余的东西。',
  '一般吧，能用，就是沟通慢了点。',
]

export function hireWorkmen({ people }: World) {
  // Counting starts at the workmen already there, so 32 is a total and a world that has as many
  // gets none. The count also keeps the phone numbers apart: 31 gives 20000000 + 190681, still
  // eight digits after the prefix.
  for (let count = people.members.filter(isWorkman).length; count < 32; count++) {
    const name = `${surnames[count % surnames.length]}师傅`
    people.addMember(`137${20000000 + count * 6151}`, name, ['workman'])
  }
}

export function fillWorkmen({ ids, people, types, workmen }: World) {
  const chance = seeded(7)
  const kinds = types[''].flatMap(type => type.childs!.map(kind => kind.id))
  const [firstKind] = kinds
  const dispatched = types.DISPATCH.flatMap(type => type.childs!.map(kind => kind.id))

  // These are the kept records themselves, since `of` stores each one whose role is held, so
  // writing to them here lasts.
  workmen.all().forEach((record, index) => {
    const isSample = isSampleAccount(record.member)
    // Places wrap round the list and may meet: with 12 kinds, index + 7 and index + 19 are the
    // same one. The set below drops such repeats.
    const others = [index, index + 7, index + 19].map(place => kinds[place % kinds.length])
    // Most clean homes, which is what the search for workmen begins with.
    record.kinds = isSample ? [...dispatched] : [...new Set(index % 8 ? [firstKind, ...others] : others)]
    record.region = districts[index % districts.length]
    record.detail = introductions[index % introductions.length]
    // Index 4, 9, 14 and so on stay unidentified. This is set on the member, so his records in
    // several roles share it and the last one decides.
    record.member.realIdentify = index % 5 !== 4
    if (index === 6) record.closedFor = '师傅休假中，暂不接单'
  })
  /** Sample reviews of a workman by others. */
  function praised(record: WorkmanRecord, count: number) {
    // Without himself, so that nobody reviews his own work.
    const others = neighbours(people)
      .slice(0, 51)
      .filter(member => member !== record.member)
    for (let index = 0; index < count; index++) {
      const author = chance.pick(others)
      const time = new Date(Date.now() - chance.between(1, 200) * hour * 6)
      // Tied to the order of `praise`: place 5, the lukewarm text, scores 3, the others 4 or 5.
      const place = chance.between(0, praise.length - 1)
      workmen.reviews.push({
        id: ids.next(),
        workmanId: record.workmanId,
        memberId: author.id,
        userPhoto: author.icon,
        userName: author.nickname,
        score: place > 4 ? 3 : chance.between(4, 5),
        createTime: timeText(time),
        content: praise[place],
        pic: [],
        tag: chance.pick(['准时上门,专业', '态度好', '价格公道,干净整洁', '']),
        replyContent: index % 4 === 0 ? '感谢支持，有需要随时联系！' : '',
      })
    }
  }
  // The first two get 24 reviews, the rest 3 to 7: index 4 gets 7, index 5 gets 3.
  workmen.all().forEach((record, index) => praised(record, index < 2 ? 24 : 3 + (index % 5)))
  // Newest first, because `card` shows the first review as the latest. Times are compared as text,
  // so their format has to sort chronologically.
  workmen.reviews.sort((one, other) => other.createTime.localeCompare(one.createTime))
}
