/** The sample accounts and their neighbours. */
import type { RoleName } from '../../src/types/user'
import type { People } from './people'
import type { Regions } from './regions'

/** The sample accounts, all with the password below. The README lists them. */
export const samplePassword = 'abc123'
const sampleAccounts: [phone: string, nickname: string, ...roles: RoleName[]][] = [
  ['13800000001', '林晓雨'],
  ['13800000002', '周子涵', 'vip'],
  ['13800000003', '陈家好物', 'seller'],
  ['13800000004', '王师傅', 'workman'],
  ['13800000005', '设计师阿宁', 'designer'],
  ['13800000006', '湘味坊品牌', 'business'],
  ['13800000007', '巷口小馆', 'merchant'],
  ['13800000008', '芙蓉区管理员', 'regionAdmin'],
  ['13800000009', '平台管理员', 'admin'],
  ['13800000010', '运营小组', 'marketAdmin'],
  ['13800000011', '赵全能 & 家人', 'vip', 'seller', 'workman', 'business', 'merchant'],
]
const surnames = [...'李王张刘陈杨黄赵周吴徐孙朱马胡郭林何高梁']
const givenNames = ['欣怡', '浩然', '梓轩', '雨桐', '建国', '淑芬', '明', '静', '小军', '丽华', '思远', '佳怡']

export function fillPeople(people: People, regions: Regions) {
  for (const [phone, nickname, ...roles] of sampleAccounts) {
    const member = people.addMember(phone, nickname, roles)
    people.setPassword(member, samplePassword)
    for (const [region, street, door] of [
      ['430102', 1, '八一路228号芙蓉苑3栋502'],
      ['430104', 2, '麓山南路18号'],
    ] as const) {
      const town = regions.towns(region)[street]
      const detailAddress = regions.path(region).replaceAll(',', '') + town.name + door
      people.saveAddress(member, { name: nickname, phone, region, town: town.id, detailAddress })
    }
  }
  for (let index = 0; index < 60; index++) {
    const name = surnames[index % surnames.length] + givenNames[(index * 5) % givenNames.length]
    people.addMember(`139${String(10000000 + index * 7919).slice(0, 8)}`, name, index % 4 === 0 ? ['workman'] : [])
  }
}
