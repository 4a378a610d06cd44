/** Shops and those who own them. */
import type { RoleName } from '../../src/types/user'
import type { Ids } from '../ids'
import { VerifyStatus } from '../../src/types/options'
import { found } from '../refused'
import { seeded } from '../random'
import { createShelf, pictures, type Audited, type AuditDesks } from './audits'
import { shopTable } from './goodsTable'
import type { Notices } from './notices'
import type { Member, People } from './people'
import { pictureNamed } from './pictures'
import type { Qualifications } from './qualifications'
import type { Regions } from './regions'

interface ShopData {
  /** The role that runs it: a brand sells goods, a local merchant services. */
  role: 'business' | 'merchant'
  /** 1 an enterprise, 0 an individual business. */
  organization: 0 | 1
  name: string
  photo: string
  tel: string
  address: string
  lal: string | null
  region: string
  companyId: number
  brandIds: number[]
  /** Goods categories, or service types of a local merchant. */
  categoryIds: number[]
  /** Certification: 0 none, 1 certified, 2 in review. */
  identify: 0 | 1 | 2
  /** Why it does not sell at the moment; empty while it does. */
  closedReason: string
  tag: string
  views: number
  /** Changing a shop leaves it as it was. */
  openTime: Date
}
export type Shop = Audited & ShopData

/** Which sample account owns which shops; everybody else has one. */
const sampleOwners: [phone: string, shopNames: RegExp][] = [
  ['13800000006', /^湘味坊/],
  ['13800000011', /^(果然鲜水果铺|湘礼特产)$/],
]
const lines = shopTable.trim().split('\n')

/** Gives each sample shop its owner, who holds the role that goes with it. */
export function appointShopOwners(ids: Ids, people: People) {
  const others = people.members.filter(member => member.roles.length === 1 && !member.passwordHash)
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

export function createShops(
  ids: Ids,
  people: People,
  regions: Regions,
  desks: AuditDesks,
  notices: Notices,
  qualifications: Qualifications,
  owners: Map<string, Member>,
) {
  const random = seeded(11)
  const adminId = ({ memberId, role }: Shop) => people.byId(memberId)?.roleIds[`${role}Id`] ?? memberId
  const shelf = createShelf<ShopData>(ids, desks, notices, {
    type: 'SHOP',
    name: '店铺',
    notice: 'SHOP',
    url: shop =>
      shop.role === 'merchant'
        ? `/packages/me/registerInfo/serviceShopInfo/serviceShopInfo?userType=7&memberId=${shop.memberId}`
        : `/packages/me/shopDetails/shopDetails?shopId=${shop.id}&adminId=${adminId(shop)}&role=admin`,
    values(shop) {
      const company = qualifications.companies.records.find(({ id }) => id === shop.companyId)
      return [
        { key: '店铺名称', value: shop.name },
        { key: '联系电话', value: shop.tel },
        { key: '企业名称', value: company?.qualiName ?? '' },
        { key: '地址', value: shop.address },
        { key: '图片', value: pictures(shop.photo, company?.qualificationPic) },
      ]
    },
  })
  /** The shops that sell a group of goods. */
  const byGroup = new Map<string, Shop[]>()

  for (const line of lines) {
    const [groups, photos, region, ...names] = line.split(' ')
    const photoNames = photos.split('/')
    const shops = names.map((name, place) => {
      const number = shelf.records.length
      const owner = owners.get(name)!
      const passed = <T extends Audited>({ records }: { records: T[] }) =>
        records.filter(({ memberId, verifyStatus }) => memberId === owner.id && verifyStatus === 1)
      const openTime = new Date(Date.now() - random.between(60, 900) * 86400000)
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
        address: `${regions.path(region).replaceAll(',', '')}${random.pick(['人民路', '解放路', '芙蓉路', '韶山路'])}${random.between(1, 300)}号`,
        lal: `28.${random.between(150, 230)},112.${random.between(940, 999)}`,
        region,
        companyId: number % 7 === 6 ? 0 : (passed(qualifications.companies)[0]?.id ?? 0),
        brandIds: passed(qualifications.brands)
          .slice(0, 2)
          .map(brand => brand.id),
        categoryIds: [],
        identify: number % 5 === 4 ? 2 : 1,
        closedReason: name === '甜蜜零食铺' ? '店铺盘点中，暂停营业，请稍后再来' : '',
        tag: random.pick(['回头客多', '本地老店', '品质优选', '发货快']),
        views: random.between(800, 90000),
        openTime,
      }
      shelf.records.push(shop)
      // Where returned goods go.
      if (!owner.addresses.length)
        people.saveAddress(owner, { name: owner.nickname, phone: owner.phone, region, detailAddress: shop.address })
      return shop
    })
    for (const group of groups === '全部' ? byGroup.keys() : groups.split('/'))
      byGroup.set(group, [...(byGroup.get(group) ?? []), ...shops])
  }

  return {
    ...shelf,
    byGroup,
    adminId,
    byId: (id: number) => shelf.records.find(shop => shop.id === id),
    /** The one that belongs to the application for a role: the first that was opened. */
    applied: (memberId: number, role: RoleName) =>
      shelf.records.findLast(shop => shop.memberId === memberId && shop.role === role),
    of: (memberId: number) => shelf.records.filter(shop => shop.memberId === memberId),
    /** Why nothing can be bought there now; empty when it can. */
    closed: (shop: Shop) =>
      shop.verifyStatus === VerifyStatus.VERIFY_PASSED ? shop.closedReason : '店铺审核中，暂未营业',
  }
}
export type Shops = ReturnType<typeof createShops>
