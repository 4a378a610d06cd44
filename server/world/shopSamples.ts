/** The sample shops and those who own them. */
import { VerifyStatus } from '../../src/types/options'
import { day } from '../clock'
import { seeded } from '../random'
import { found } from '../refused'
import type { Audited } from './audits'
import { brandTable, shopTable } from './goodsTableSamples'
import { introduction } from './introductionSamples'
import type { World } from './parts'
import type { Member } from './people'
import { isSampleAccount, neighbours } from './peopleSamples'
import { pictureNamed, pictureOf } from './pictureSamples'
import type { Shop } from './shops'

/** Which sample account owns which shops; everybody else has one. */
const sampleOwners: [phone: string, shopNames: RegExp][] = [
  ['13800000006', /^湘味坊/],
  ['13800000011', /^(果然鲜水果铺|湘礼特产)$/],
]
/**
 * Single spaces part the entries of a row, so no name in a table can hold a space, and two spaces
 * in a row would give an empty entry.
 */
const rowsOf = (table: string) =>
  table
    .trim()
    .split('\n')
    .map(line => line.split(' '))
/**
 * A row gives its groups, its photos and its region, then as many shop names as it likes; groups
 * and photos are each joined by a slash.
 */
const sampleShops = rowsOf(shopTable).flatMap(([groups, photos, region, ...names]) => {
  const photoNames = photos.split('/')
  // The photos go round within a row: with two of them, the shops at places 0, 1 and 2 get the
  // first, the second and the first again.
  return names.map((name, place) => ({
    name,
    groups: groups.split('/'),
    region,
    photo: pictureNamed(`shops/${photoNames[place % photoNames.length]}`),
  }))
})

export const poolBrands = rowsOf(brandTable).flatMap(([group, ...names]) =>
  names.map(name => ({ name, group, logo: pictureOf(name) })),
)

/** What a shop's goods can be called: by its owner's own brands first, then by those that make what it sells. */
const brandsOf = ({ name, groups, photo }: (typeof sampleShops)[number]) => [
  ...poolBrands.filter(brand => name.startsWith(brand.name)).map(brand => ({ ...brand, isOwn: true })),
  { name, logo: photo, isOwn: true },
  ...poolBrands
    .filter(brand => groups.includes(brand.group) && !name.startsWith(brand.name))
    .map(brand => ({ ...brand, isOwn: false })),
]

/** The brands of all the sample shops that somebody owns. */
export function brandsOfOwner(owner: Member, owners: Map<string, Member>) {
  // Owners are compared as objects, so the map has to hold the very members that are passed in
  // here.
  const brands = sampleShops.filter(({ name }) => owners.get(name) === owner).flatMap(brandsOf)
  // One entry stays for each name. It keeps the place of the first one but the values of the last,
  // `isOwn` included.
  return [...new Map(brands.map(brand => [brand.name, brand])).values()]
}

/** Gives each sample shop its owner, who holds the role that goes with it. */
export function appointShopOwners({ ids, people }: World) {
  // The filter runs once, before anybody becomes a shop owner below, and gives a list of its own
  // that can be used up.
  const others = neighbours(people).filter(({ roles }) => roles.length === 1)
  return new Map(
    sampleShops.map(({ name }) => {
      const phone = sampleOwners.find(([, shopNames]) => shopNames.test(name))?.[0]
      // `shift` runs only where no listed phone leads to a member, and takes each neighbour off
      // the list, so nobody gets a second shop this way.
      const owner = (phone && people.byPhone(phone)) || found(others.shift(), '店主')
      // An owner of several shops comes by here once for each; the check keeps his first
      // `businessId` and adds the role once.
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
  // All shops draw from this one sequence, so a draw that is added, dropped or moved shifts the
  // values of those after it.
  const random = seeded(11)
  const byGroup = new Map<string, Shop[]>()

  for (const sample of sampleShops) {
    const { name, groups, region, photo } = sample
    // Counts the shops already there and picks the special cases below: 14 and 30 wait for their
    // audit, 6 and 13 have no company.
    const number = shops.records.length
    const owner = owners.get(name)!
    const fitting = brandsOf(sample)
    // Looks only at what has passed by now, so the owner's companies and brands have to be there
    // before his shop; otherwise it gets company 0 and no brands.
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
      photo,
      tel: owner.phone,
      address: `${regions.path(region, '')}${random.pick(['人民路', '解放路', '芙蓉路', '韶山路'])}${random.between(1, 300)}号`,
      lal: `28.${random.between(150, 230)},112.${random.between(940, 999)}`,
      region,
      companyId: number % 7 === 6 ? 0 : (passed(qualifications.companies)[0]?.id ?? 0),
      brandIds: passed(qualifications.brands)
        .filter(brand => fitting.some(({ name }) => name === brand.name))
        .slice(0, 2)
        .map(brand => brand.id),
      categoryIds: [],
      closedReason: name === '甜蜜零食铺' ? '店铺盘点中，暂停营业，请稍后再来' : '',
      tag: random.pick(['回头客多', '本地老店', '品质优选', '发货快']),
      views: random.between(800, 90000),
      openTime,
    }
    // Goes straight into the records with its state already set, and raises `number` for the next
    // shop by one.
    shops.records.push(shop)
    // Who has one shop is known by its name.
    const face = { nickName: name, icon: shop.photo, describe: introduction({ nickname: name }, 'business', number) }
    if (!isSampleAccount(owner)) Object.assign(found(qualifications.registration(owner.id, 'business')), face)
    // Where returned goods go.
    if (!owner.addresses.length)
      people.saveAddress(owner, { name: owner.nickname, phone: owner.phone, region, detailAddress: shop.address })
    // A shop for '全部' joins just the groups that earlier shops have brought in, so its row has to
    // come after theirs. Setting a key that exists adds none, so the loop over the keys ends.
    for (const group of groups[0] === '全部' ? byGroup.keys() : groups)
      byGroup.set(group, [...(byGroup.get(group) ?? []), shop])
  }
  return byGroup
}
