/** The sample coupons, and who holds them. */
import { CouponType, type CouponScope } from '../../src/types/coupons'
import { VerifyStatus } from '../../src/types/options'
import { hour } from '../clock'
import type { Ids } from '../ids'
import { dateText, type Coupons, type IssuedCoupon } from './coupons'
import type { World } from './parts'
import type { Member } from './people'
import { isSampleAccount, neighbours, sampleAccounts } from './peopleSamples'
import { isPromoter } from './roles'

/** How much has to be spent, and what comes off then. */
const sampleSteps = [0, 39, 99, 199, 299, 499, 999, 1999].map((sales, step) => [
  sales,
  [3, 5, 8, 20, 35, 60, 120, 260][step],
])

/**
 * The date alone, as `series` adds its own times to it.
 */
const day = (days: number) => dateText(days).split(' ')[0]

/** A series of coupons of one owner: the more is spent, the more comes off. */
const issuing = (ids: Ids, coupons: Coupons) =>
  function series(
    owner: Member,
    name: string,
    scope: CouponScope,
    [start, end]: [number, number],
    more: Partial<IssuedCoupon> = {},
  ) {
    // From the first second of the first day to the last second of the last, so both days count in
    // full.
    const [validStartDate, validEndDate] = [`${day(start)} 00:00:00`, `${day(end)} 23:59:59`]
    // Eight coupons, one for each step. The first has no threshold and is therefore of the fixed
    // type; the third takes off 8 once 99 is spent.
    return sampleSteps.map(([sales, discount]): IssuedCoupon => {
      // The creation time lies before both now and the start, by as many hours as the discount: 3
      // hours for the first step, 260 for the last. So a series that starts tomorrow isn't created
      // in the future, and its coupons differ in age. `more` is spread last and overrides any
      // default above it.
      const coupon: IssuedCoupon = {
        id: ids.next(),
        memberId: owner.id,
        name: `${name}减${discount}元`,
        type: sales ? CouponType.COUPON_THRESHOLD : CouponType.COUPON_FIXED,
        sales,
        discount,
        validStartDate,
        validEndDate,
        role: 'admin',
        getLimit: 1,
        amountLimit: 0,
        availType: scope.service ? 3 : 1,
        scope,
        userStatus: false,
        verifyStatus: VerifyStatus.VERIFY_PASSED,
        rejectDescribe: '',
        createTime: new Date(Math.min(Date.now(), +new Date(validStartDate)) - discount * hour),
        ...more,
      }
      // The stored object itself is returned, so what a caller changes on it later, as for the
      // promoters below, changes the issued coupon.
      coupons.issued.push(coupon)
      return coupon
    })
  }

/**
 * Needs the people to be filled in, since it goes through their roles.
 */
export function fillCoupons({ ids, people, coupons }: World) {
  const series = issuing(ids, coupons)
  const platform = people.platform()
  const [goods, services]: CouponScope[] = [{ product: 'All' }, { service: 'All' }]
  series(platform, '今日福利', goods, [-1, 30])
  series(platform, '到家服务', services, [-1, 30])
  series(platform, '周末安心修', services, [-1, 30])
  // One of each may be given out, and the platform itself takes it, which leaves none for others.
  series(platform, '已抢光', goods, [-3, 20], { amountLimit: 1 }).forEach(coupon => coupons.grant(coupon, platform.id))
  // Six series, 48 coupons for each sample account: three still run, the last of them for two more
  // days, and three ended 9, 10 and 11 days ago.
  const wallet = [
    ...series(platform, '会员日', goods, [-2, 25]),
    ...series(platform, '家政节', services, [-2, 25]),
    ...series(platform, '限时购', services, [-8, 2]),
    ...['春季', '夏季', '秋季'].flatMap((name, index) => series(platform, name, goods, [-99, -9 - index])),
  ]
  // These 24 are granted with `true` as the third argument, unlike those of the wallet.
  const used = ['新人礼', '开学季', '国庆'].flatMap(name => series(platform, name, goods, [-60, -20]))
  for (const member of sampleAccounts(people)) {
    wallet.forEach(coupon => coupons.grant(coupon, member.id))
    used.forEach(coupon => coupons.grant(coupon, member.id, true))
  }
  for (const owner of people.members.filter(({ roles }) => roles.includes('business'))) {
    const ofShop = { role: 'business', amountLimit: 500 } as const
    series(owner, '店铺', goods, [-5, 40], ofShop)
    // Other shops have only the running series; sample accounts also get one that is over, one
    // with `userStatus` set and one that starts tomorrow and awaits its check.
    if (!isSampleAccount(owner)) continue
    series(owner, '往期', goods, [-90, -30], ofShop)
    series(owner, '停用', goods, [-5, 40], { ...ofShop, userStatus: true })
    series(owner, '新品', goods, [1, 40], { ...ofShop, verifyStatus: VerifyStatus.VERIFY_PENDING })
  }

  // Promoters give up some of their commission: 3.5 is 35 % of it.
  const discounts = { role: 'seller', type: CouponType.COUPON_FIXED, sales: 0 } as const
  // The running period comes first, because promoters who are no sample accounts get only that
  // one. The periods don't overlap: the oldest ends 51 days ago, the next begins 50 days ago.
  const times: [number, number][] = [
    [-9, 60],
    [-50, -20],
    [-90, -51],
  ]
  for (const promoter of people.members.filter(isPromoter))
    for (const days of times.slice(0, isSampleAccount(promoter) ? 3 : 1))
      series(promoter, '让利', goods, days).forEach((coupon, step) => {
        // The eight steps run from 3 to 6.5 by halves; step 1 gives 3.5 and the name 让利3.5折.
        const discount = 3 + step / 2
        // Overwrites the amounts that `series` has put in, while id, dates and owner stay. Each
        // coupon gets its own copy of the scope, as `goods` is one object shared by all the series
        // above.
        Object.assign(coupon, discounts, { name: `让利${discount}折`, discount, scope: { ...goods } })
      })
}

/** Whom the coupons of shops have reached by now, and what the platform has refused. */
export function fillCouponNews({ ids, people, coupons }: World) {
  const series = issuing(ids, coupons)
  for (const owner of sampleAccounts(people).filter(({ roles }) => roles.includes('business'))) {
    // `fillCoupons` must have run before, or nothing is found here. The series is stored in the
    // order of its steps, so this is the coupon without a threshold, 店铺减3元.
    const first = coupons.issued.find(({ memberId, name }) => memberId === owner.id && name.startsWith('店铺'))!
    const visitors = neighbours(people)
    // Of up to 24 neighbours, those at places 1, 4, 7 and so on to 22 get it with `true` as the
    // third argument: eight of the 24.
    visitors.slice(0, 24).forEach(({ id }, place) => coupons.grant(first, id, place % 3 === 1))
    series(owner, '清仓', { product: 'All' }, [-2, 30], {
      role: 'business',
      verifyStatus: VerifyStatus.VERIFY_FAILED,
      rejectDescribe: '优惠力度与店铺公告不符，请核对减额',
    })
  }
}
