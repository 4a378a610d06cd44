/** The sample shops and those who own them. */
import { VerifyStatus } from '../../src/types/options'
import { day } from '../clock'
import { seeded } from '../random'
import { found } from '../refused'
import type { Audited } from './audits'
import { shopTable } from './goodsTable'
import { introduction } from './introductions'
import type { World } from './parts'
import type { Member } from './people'
import { isSampleAccount, neighbours } from './peopleSamples'
import { pictureNamed } from './pictures'
import type { Shop } from './shops'

/** Which sample account owns which shops; everybody else has one. */
const sampleOwners: [phone: string, shopNames: RegExp][] = [
  ['13800000006', /^湘味坊/],
  ['13800000011', /^(果然鲜水果铺|湘礼特产)$/],
]
const lines = shopTable.trim().split('\n')

/** Gives each sample shop its owner, who holds the role that goes with it. */
export function appointShopOwners({ ids, people }: World) {
  const others = neighbours(people).filter(({ roles }) => roles.length === 1)
  const names = lines.flatMap(line => line.split(' ').slice(3))
  return new Map(
    names.map(name => {
      const phone = sampleOwners.find(([, shopNames]) => shopNames.test(name))?.[0]
      const owner = (phone && people.byPhone(phone)) || found(others.shift(), '店主')
      if (!owner.roles.includes('business')) {
        owner.roles.push('business')
        owner.roleIds.businessId = ids.next()
        owner.realIdentify = true
      }
      return [name, owner]
    }),
  )
}

/** Opens the sample shops, and tells which of them sell each group of goods. */
export function fillShops({ ids, people, regions, qualifications, shops }: World, owners: Map<string, Member>) {
  const random = seeded(11)
  const byGroup = new Map<string, Shop[]>()

  for (const line of lines) {
    const [groups, photos, region, ...names] = line.split(' ')
    const photoNames = photos.split('/')
    const opened = names.map((name, place) => {
      const number = shops.records.length
      const owner = owners.get(name)!
      const passed = <T extends Audited>({ records }: { records: T[] }) =>
        records.filter(
          ({ memberId, verifyStatus }) => memberId === owner.id && verifyStatus === VerifyStatus.VERIFY_PASSED,
        )
      const openTime = new Date(Date.now() - random.between(60, 900) * day)
      const shop: Shop = {
        id: ids.next(),
        memberId: owner.id,
        verifyStatus: number % 16 === 14 ? VerifyStatus.VERIFY_PENDING : VerifyStatus.VERIFY_PASSED,
        rejectDescribe: '',
        createTime: openTime,
        role: 'business',
        organization: 1,
        name,
        photo: pictureNamed(`shops/${photoNames[place % photoNames.length]}`),
        tel: owner.phone,
        address: `${regions.path(region, '')}${random.pick(['人民路', '解放路', '芙蓉路', '韶山路'])}${random.between(1, 300)}号`,
        lal: `28.${random.between(150, 230)},112.${random.between(940, 999)}`,
        region,
        companyId: number % 7 === 6 ? 0 : (passed(qualifications.companies)[0]?.id ?? 0),
        brandIds: passed(qualifications.brands)
          .slice(0, 2)
          .map(brand => brand.id),
        categoryIds: [],
        closedReason: name === '甜蜜零食铺' ? '店铺盘点中，暂停营业，请稍后再来' : '',
        tag: random.pick(['回头客多', '本地老店', '品质优选', '发货快']),
        views: random.between(800, 90000),
        openTime,
      }
      shops.records.push(shop)
      // Who has one shop is known by its name.
      const face = { nickName: name, icon: shop.photo, describe: introduction({ nickname: name }, 'business', number) }
      if (!isSampleAccount(owner)) Object.assign(found(qualifications.registration(owner.id, 'business')), face)
      // Where returned goods go.
      if (!owner.addresses.length)
        people.saveAddress(owner, { name: owner.nickname, phone: owner.phone, region, detailAddress: shop.address })
      return shop
    })
    for (const group of groups === '全部' ? byGroup.keys() : groups.split('/'))
      byGroup.set(group, [...(byGroup.get(group) ?? []), ...opened])
  }
  return byGroup
}
