/** The sample adverts, and the accounts from which sellers stream. */
import { VerifyStatus } from '../../src/types/options'
import { hour } from '../clock'
import { livePlatforms, liveSubjects } from './broadcasts'
import type { World } from './parts'
import { pictureNamed, pictureOf } from './pictureSamples'

/**
 * Each name gives three adverts, one for each pair in the loop below, so eight names make 24. A
 * name is also the key by which `pictureOf` is asked for the picture, without the place that the
 * advert's own name carries in brackets.
 */
const advertNames = '春茶上新 果园直供 家电清洗节 邻里美食周 开学季 周末亲子 新店开业 鲜花速递'.split(' ')

/** Who streams: from the towns of the province, about the first subject in six ways, about the others in one each. */
const towns = '长沙 岳麓 浏阳 宁乡 湘潭 株洲 衡阳 岳阳'.split(' ')
/**
 * Six stalls for eight towns: the loop below runs to 48 = 6 × 8 and takes the stall from
 * `Math.floor(index / 8)`. A longer loop, or fewer stalls, would read past the end and fail when
 * the pair is unpacked.
 */
const freshStalls: [name: string, picture: string][] = [
  ['果园', 'orchard'],
  ['菜园子', 'vegetable-market'],
  ['鱼档', 'fish-shop'],
  ['鲜果铺', 'fruit-shop'],
  ['粮油铺', 'grain-shop'],
  ['果摊', 'fruit-stall'],
]
/**
 * In the order of `liveSubjects` from the second on: subject 1 reads entry 0, subject 5 entry 4. A
 * new subject there needs an entry here.
 */
const otherStreams: typeof freshStalls = [
  ['家居仓', 'home-shop'],
  ['衣橱', 'clothes-shop'],
  ['寻味记', 'noodle-house'],
  ['手艺人', 'hardware-shop'],
  ['带娃日常', 'toy-shop'],
]

/**
 * Needs the people to be there already, with at least one seller or business among them. Records
 * go straight into the lists, past the checks and shortening in `saveAdvert` and `saveLive`.
 */
export function fillBroadcasts({ ids, people, broadcasts }: World) {
  const administrator = people.platform()
  for (const name of advertNames)
    for (const [place, status] of [
      ['首页', 1],
      ['频道页', 1],
      ['往期', 0],
    ] as const)
      broadcasts.adverts.push({
        adId: ids.next(),
        member: administrator,
        name: `${name}（${place}）`,
        pic: pictureOf(name),
        url: '',
        status,
      })

  const streamers = people.members.filter(member => member.roles.some(role => role === 'seller' || role === 'business'))
  for (let index = 0; index < 48; index++) {
    // The refused ones are among those of the two brand owners, who have a notice of it.
    const place = index % 8 > 3 ? 1 + (Math.floor(index / 8) % 2) : index
    // Even numbers all go to the first streamer, odd ones to the streamer at `place`. Thus 7 goes
    // to streamer 1 and 15 to streamer 2.
    const member = index % 2 ? streamers[place % streamers.length] : streamers[0]
    // In each run of eight, remainder 6 is pending and 7 refused; 0 to 5 give a negative place in
    // the list, hence undefined, and count as passed.
    const verifyStatus =
      [VerifyStatus.VERIFY_PENDING, VerifyStatus.VERIFY_FAILED][(index % 8) - 6] ?? VerifyStatus.VERIFY_PASSED
    // Multiples of five alone leave the first subject: 5 gives 5, 10 gives 4, 25 gives 1, while 30
    // comes back to 0.
    const subject = index % 5 ? 0 : index % liveSubjects.length
    const [name, photo] = subject ? otherStreams[subject - 1] : freshStalls[Math.floor(index / towns.length)]
    // Number 0 is three hours old and each next one five hours older, so pushing keeps the newest
    // first. A room address goes to every third account, but only a passed one is online: number 6
    // is pending, so it has an address and stays offline.
    broadcasts.lives.records.push({
      id: ids.next(),
      memberId: member.id,
      createTime: new Date(Date.now() - (index * 5 + 3) * hour),
      platformId: livePlatforms[index % livePlatforms.length].value,
      subjectIds: liveSubjects[subject].value,
      name: `${towns[index % towns.length]}${name}`,
      pic: pictureNamed(`shops/${photo}`),
      profile: `https://live.example.com/u/${index + 1}`,
      description: '每晚八点开播，产地好货看得见。',
      verifyStatus,
      rejectDescribe: verifyStatus === VerifyStatus.VERIFY_FAILED ? '分享链接无法打开' : '',
      online: verifyStatus === VerifyStatus.VERIFY_PASSED && index % 3 === 0,
      url: index % 3 === 0 ? `https://live.example.com/room/${index + 1}` : '',
    })
  }
}
