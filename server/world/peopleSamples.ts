/** The sample accounts and their neighbours, and who of them follows whom, and when each was here last. */
import type { RoleName } from '../../src/types/user'
import { at, hour, minute } from '../clock'
import { seeded } from '../random'
import type { World } from './parts'
import { hash, type Member, type People } from './people'
import { pictureNamed } from './pictureSamples'
import { idInRole, isPromoter, mainRole } from './roles'

/** The accounts, all with the password below. The README lists them. */
const samplePassword = 'abc123'
/** Every test has a world of its own, and each hash takes its time. */
export const sampleHash = hash(samplePassword)
/**
 * The order matters: the first row becomes the account with the largest circle in `fillFollows`.
 * The role `member` is not listed because `addMember` puts it before the others; a row with any
 * further role starts as identified and signed.
 */
const accountTable: [phone: string, nickname: string, face: string, door: string, ...roles: RoleName[]][] = [
  ['13800000001', '林晓雨', 'girl', '八一路228号芙蓉苑3栋502'],
  ['13800000002', '周子涵', 'woman-curly-hair', '蔡锷中路91号2单元801', 'vip'],
  ['13800000003', '陈家好物', 'cat', '五一大道389号1206', 'seller'],
  ['13800000004', '王师傅', 'mechanic', '韭菜园路17号304', 'workman'],
  ['13800000005', '设计师阿宁', 'woman-long-hair', '东牌楼街56号2楼', 'designer'],
  ['13800000006', '湘味坊品牌', 'fox', '解放西路168号湘味坊仓库', 'business'],
  ['13800000007', '巷口小馆', 'cook', '定王台路9号', 'merchant'],
  ['13800000008', '芙蓉区管理员', 'office-man', '朝阳街21号区政务中心', 'regionAdmin'],
  ['13800000009', '平台管理员', 'office-woman', '五一大道456号19楼', 'admin'],
  ['13800000010', '运营小组', 'penguin', '五一大道456号18楼', 'marketAdmin'],
  [
    '13800000011',
    '赵全能 & 家人',
    'man-short-hair',
    '人民西路75号6栋1101',
    'vip',
    'seller',
    'workman',
    'business',
    'merchant',
  ],
]
/** Of all members the accounts alone have a password. */
export const isSampleAccount = ({ passwordHash }: Member) => !!passwordHash
/**
 * Read from the password at each call, so it finds nobody before `fillPeople` has run.
 */
export const sampleAccounts = (people: People) => people.members.filter(isSampleAccount)
export const neighbours = (people: People) => people.members.filter(member => !isSampleAccount(member))

/**
 * Twenty surnames and twelve given names, stepped through together, repeat only after 60 turns,
 * which is just how many neighbours are made. Another length of either list can bring the same
 * full name twice.
 */
const surnames = [...'李王张刘陈杨黄赵周吴徐孙朱马胡郭林何高梁']
const givenNames = ['欣怡', '浩然', '梓轩', '雨桐', '建国', '淑芬', '明', '静', '小军', '丽华', '思远', '佳怡']
const women = ['欣怡', '雨桐', '淑芬', '静', '丽华', '佳怡']
/** What they show of themselves, by gender. */
const faces: Record<number, string[]> = {
  1: ['man-short-hair', 'panda', 'office-man', 'builder', 'man-with-beard', 'dog', 'boy'],
  2: ['woman-long-hair', 'nurse', 'rabbit', 'office-woman', 'student', 'woman-curly-hair', 'farmer'],
}

export function fillPeople({ people, regions }: World) {
  for (const [phone, nickname, face, door, ...roles] of accountTable) {
    const member = people.addMember(phone, nickname, roles)
    // Set directly, since `setPassword` would compute the slow hash again for each account.
    member.passwordHash = sampleHash
    member.icon = pictureNamed(`avatars/${face}`)
    member.gender = /girl|woman/.test(face) ? 2 : 1
    // The first address saved becomes the usual one, as the book is still empty then, and
    // `homeDistrict` reads it too. The second leaves that as it is.
    for (const [region, street, house] of [
      ['430102', 1, door],
      ['430104', 2, '麓山南路18号'],
    ] as const) {
      // `street` is a place in the list of towns, not an id; a district with too few towns would
      // fail on the next line.
      const town = regions.towns(region)[street]
      const detailAddress = regions.path(region, '') + town.name + house
      people.saveAddress(member, { name: nickname, phone, region, town: town.id, detailAddress })
    }
  }

  for (let index = 0; index < 60; index++) {
    const givenName = givenNames[(index * 5) % givenNames.length]
    const name = surnames[index % surnames.length] + givenName
    // The largest number is 10000000 + 59 × 7919 = 10467221, still eight digits, so the slice cuts
    // nothing and no two phones are equal.
    const phone = `139${String(10000000 + index * 7919).slice(0, 8)}`
    const member = people.addMember(phone, name, index % 4 === 0 ? ['workman'] : [])
    member.gender = women.includes(givenName) ? 2 : 1
    // Both lists of faces hold seven names. With a shorter one the name would end in "undefined",
    // and `pictureNamed` throws.
    member.icon = pictureNamed(`avatars/${faces[member.gender][index % 7]}`)
  }
}

/** Everybody has a circle of his own; that of the first account fills pages. */
export function fillFollows({ people, follows }: World) {
  const chance = seeded(17)
  // May pick somebody twice, or the member himself.
  const some = (least: number, most: number) =>
    Array.from({ length: chance.between(least, most) }, () => chance.pick(people.members))
  const [first] = sampleAccounts(people)
  const pairs = people.members.flatMap(member => {
    const circle = isSampleAccount(member) ? some(member === first ? 30 : 12, 34) : some(1, 9)
    const fans = isSampleAccount(member) ? some(8, 40) : isPromoter(member) ? some(5, 30) : []
    // Every third of them follows back.
    const friends = circle.filter(() => !chance.between(0, 2))
    // Each pair is follower first, then the one followed; friends and fans are therefore turned
    // round.
    return [...circle.map(other => [member, other]), ...[...friends, ...fans].map(fan => [fan, member])]
  })
  // One hour for each pair: the last falls on start + (n − 1) hours, two hours ago, so none lies
  // in the future.
  const start = Date.now() - (pairs.length + 1) * hour
  pairs
    .map(pair => ({ pair, turn: chance.between(0, 1e6) }))
    .sort((one, other) => one.turn - other.turn)
    .forEach(({ pair: [follower, other] }, place) => {
      if (follower === other) return
      // Runs in the order of time, after the shuffle has mixed the circles.
      at(start + place * hour, () => follows.follow(follower.id, other.id, idInRole(other, mainRole(other))))
    })
}

export function fillLogins({ people, logins }: World) {
  // Goes from the last member to the first, so the oldest login is noted first: index 70 came 3290
  // minutes ago, the first account just now.
  for (const [index, member] of [...people.members.entries()].reverse())
    at(Date.now() - index * 47 * minute, () => logins.note(member))
}
