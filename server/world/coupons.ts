/** Coupons: what the platform and its shops issue, and what members hold of them. */
import dayjs from 'dayjs'
import { CouponType, type CouponFilter, type CouponForm, type CouponScope } from '../../src/types/coupons'
import { VerifyStatus } from '../../src/types/options'
import { keepsShop, type RoleName } from '../../src/types/user'
import { now } from '../clock'
import { typedAmount } from '../amounts'
import { cents, timeText } from '../format'
import { Refused } from '../refused'
import { sum } from '../sums'
import type { Audited } from './audits'
import { createShelf } from './shelves'
import type { Member } from './people'
import { isForPlatform } from './roles'
import type { World } from './parts'

interface CouponData extends Omit<Required<CouponForm>, 'id' | 'availScope'> {
  scope: CouponScope
  /** Switched off by its owner. */
  userStatus: boolean
}
export type IssuedCoupon = Audited & CouponData

export interface HeldCoupon {
  id: number
  memberId: number
  coupon: IssuedCoupon
  used: boolean
}

/** What a coupon is checked against: goods or a service, in a cart or on a page. */
export interface CouponLine {
  productId?: number
  serviceId?: number
  shopId?: number
  /** Who sells it. */
  ownerId: number
  /** Price times quantity, in cents. */
  amount: number
}

/** The time in some days from now, as text. */
export const dateText = (days: number) => timeText(dayjs(now()).add(days, 'day').toDate())
export const expired = (coupon: IssuedCoupon) => coupon.validEndDate < dateText(0)
export const hasBegun = (coupon: IssuedCoupon) => coupon.validStartDate <= dateText(0)

const walletTabs: Record<CouponFilter, (held: HeldCoupon) => boolean> = {
  UNUSE: ({ used, coupon }) => !used && !expired(coupon),
  USED: ({ used }) => used,
  INVALIDING: ({ used, coupon }) => !used && !expired(coupon) && coupon.validEndDate < dateText(3),
  INVALID: ({ used, coupon }) => !used && expired(coupon),
}

/** Whether a part of a scope holds something; where nothing is chosen, it holds all. */
const isAmong = (chosen = 'All', id?: number) => /^(All)?$/.test(chosen) || chosen.split(',').includes(`${id}`)
/**
 * A shop's coupon is good in its owner's shops only, and a brand's for no meals of his; one that names goods or services
 * leaves out the other kind.
 */
export function covers({ scope, role, memberId }: IssuedCoupon, line: Omit<CouponLine, 'amount'>) {
  const isOtherTrade = role === 'business' ? line.serviceId : line.productId
  if (role !== 'admin' && (line.ownerId !== memberId || isOtherTrade)) return false
  const kind = line.serviceId ? 'service' : 'product'
  if (scope.product || scope.service ? !scope[kind] : !scope.shop) return false
  // The page of a shop asks for whatever counts for some of its goods.
  const id = line.serviceId ?? line.productId
  return (!id || isAmong(scope[kind], id)) && isAmong(scope.shop, line.shopId)
}

/** Divides cents by weight so that no cent is lost. */
function share(amount: number, weights: number[]) {
  let [left, weight] = [amount, sum(weights)]
  return weights.map(one => {
    const part = weight ? Math.round((left * one) / weight) : 0
    left -= part
    weight -= one
    return part
  })
}

/** Why a coupon can't be used. */
type Obstacle =
  | { why: 'used' | 'expired' | 'closed' | 'notBegun' | 'otherGoods' }
  /** What has to be paid for the goods that it covers, and how much of that is missing; in cents. */
  | { why: 'belowThreshold'; threshold: number; missing: number }

const amountCovered = (coupon: IssuedCoupon, lines: CouponLine[]) =>
  sum(lines, line => (covers(coupon, line) ? line.amount : 0))

const scopeKinds = ['shop', 'product', 'service'] as const

/** A limit as it was typed; 0 is none. */
function limit(typed: unknown, name: string) {
  if (!/^\d{1,9}$/.test(String(typed ?? 0))) throw new Refused(`${name}必须是不小于0的整数`)
  return Number(typed ?? 0)
}

function readForm(form: CouponForm, old?: CouponData): CouponData {
  const isDiscount = form.role === 'seller'
  const scope = JSON.parse(form.availScope || '{}') as CouponScope
  const end = new Date(form.validEndDate ?? '')
  if (Number.isNaN(+end)) throw new Refused('请选择优惠券失效时间')
  const off = typedAmount(form.discount, '减额')
  // A discount begins with its first save, whatever the clock of the phone says.
  const start = isDiscount ? old?.validStartDate : form.validStartDate
  const coupon = {
    name: String(form.name ?? '').slice(0, 20),
    type: Number(form.type ?? CouponType.COUPON_FIXED) as CouponType,
    sales: typedAmount(form.sales || 0, '满额') / 100,
    discount: off / 100,
    validStartDate: timeText(start ? new Date(start) : now()),
    validEndDate: timeText(end),
    role: form.role as RoleName,
    getLimit: limit(form.getLimit, '每个用户可领数量'),
    amountLimit: limit(form.amountLimit, '发放数量'),
    availType: form.availType ?? 1,
    scope: Object.fromEntries(scopeKinds.filter(kind => scope[kind]).map(kind => [kind, String(scope[kind])])),
    userStatus: old?.userStatus ?? false,
  }
  if (!coupon.name) throw new Refused('请输入优惠券名称')
  if (!off) throw new Refused('减额必须大于0')
  if (isDiscount && (off >= 1000 || off % 10)) throw new Refused('折扣必须小于10，最多一位小数')
  if (!isDiscount && off % 100) throw new Refused('减额必须是整数')
  if (!isDiscount && !Object.keys(coupon.scope).length) throw new Refused('请选择可用范围')
  if (coupon.type === CouponType.COUPON_THRESHOLD && !(coupon.sales >= coupon.discount))
    throw new Refused('满额不可小于减额')
  if (!(coupon.validStartDate < coupon.validEndDate)) throw new Refused('失效时间不可早于生效时间')
  return coupon
}

export function createCoupons({ ids, desks, notices, qualifications: { runs }, shops }: World) {
  const held: HeldCoupon[] = []
  const shelf = createShelf<CouponData>(ids, desks, notices, {
    type: 'COUPON',
    name: '优惠券',
    notice: 'info',
    role: ({ role }) => role,
    url: ({ id, role }) => `/packages/me/addCoupon/addCoupon?id=${id}&role=${role}`,
    /** What a promoter does with his own commission is for nobody to audit. */
    waits: ({ role }, editor) => role !== 'seller' && !isForPlatform(editor),
    title: ({ name }) => name,
    values: coupon => [
      { key: '名称', value: coupon.name },
      { key: '优惠', value: `${coupon.sales ? `满${coupon.sales}元` : '无门槛'}减${coupon.discount}元` },
      { key: '有效期', value: `${coupon.validStartDate} ~ ${coupon.validEndDate}` },
    ],
  })

  const heldOf = (coupon: IssuedCoupon, memberId?: number) =>
    held.filter(one => one.coupon === coupon && (memberId === undefined || one.memberId === memberId))

  /** The shops in which alone a coupon counts, first of all those that buyers find; the platform's counts in all. */
  function shopsOf({ scope, role, memberId }: IssuedCoupon) {
    const meant = shops.records.filter(
      shop => shop.memberId === memberId && shop.role === role && isAmong(scope.shop, shop.id),
    )
    const run = meant.filter(shops.isRun)
    return run.length ? run : meant
  }
  /**
   * Its issuer still has the role for it and, if that keeps shops, one in which it counts; what administrators issue is
   * the platform's, and good without them.
   */
  const isBacked = (coupon: IssuedCoupon) =>
    coupon.role === 'admin' || (keepsShop(coupon.role) ? shopsOf(coupon).some(shops.isRun) : runs(coupon))
  const isOpen = (coupon: IssuedCoupon) =>
    coupon.verifyStatus === VerifyStatus.VERIFY_PASSED && !coupon.userStatus && !expired(coupon) && isBacked(coupon)

  /** What keeps a held coupon from being used for these lines; undefined where it can be. */
  function obstacleOf({ coupon, used }: HeldCoupon, lines: CouponLine[]): Obstacle | undefined {
    if (used) return { why: 'used' }
    if (expired(coupon)) return { why: 'expired' }
    if (!isBacked(coupon)) return { why: 'closed' }
    if (!hasBegun(coupon)) return { why: 'notBegun' }
    if (!lines.some(line => covers(coupon, line))) return { why: 'otherGoods' }
    // Nothing can be taken off what is free.
    const threshold = coupon.type === CouponType.COUPON_FIXED ? 1 : cents(coupon.sales)
    const missing = threshold - amountCovered(coupon, lines)
    return missing > 0 ? { why: 'belowThreshold', threshold, missing } : undefined
  }

  /** What a held coupon takes off these lines, in cents. */
  const takesOff = (held: HeldCoupon, lines: CouponLine[]) =>
    obstacleOf(held, lines) ? 0 : Math.min(cents(held.coupon.discount), amountCovered(held.coupon, lines))

  /** How many more of a coupon a member may receive; "without limit" ends at 99. */
  function left(coupon: IssuedCoupon, memberId = 0) {
    if (!isOpen(coupon) || coupon.role === 'seller') return 0
    const inAll = coupon.amountLimit ? coupon.amountLimit - heldOf(coupon).length : 99
    const forMember = coupon.getLimit ? coupon.getLimit - heldOf(coupon, memberId).length : 99
    return Math.max(0, Math.min(inAll, forMember))
  }

  /** Who of these members would go without, were each to get one more. */
  const goWithout = (coupon: IssuedCoupon, memberIds: number[]) =>
    memberIds.filter(
      (id, place) => !left(coupon, id) || (coupon.amountLimit && heldOf(coupon).length + place >= coupon.amountLimit),
    )

  function grant(coupon: IssuedCoupon, memberId: number, used = false) {
    held.push({ id: ids.next(), memberId, coupon, used })
  }

  /**
   * What these coupons of a member take off each line, in cents: all that he was told, and only at the shops for whose
   * goods each counts. Refuses when that can't be.
   */
  function discount(member: Member, heldIds: number[], lines: CouponLine[]) {
    const left = lines.map(({ amount }) => amount)
    /** Answers what is still to be taken off. */
    function take(off: number, isMeant: (line: CouponLine) => boolean) {
      const from = left.map((amount, place) => (isMeant(lines[place]) ? amount : 0))
      const taken = Math.min(off, sum(from))
      share(taken, from).forEach((part, place) => (left[place] -= part))
      return off - taken
    }
    const chosen = [...new Set(heldIds)].map(id => {
      const one = held.find(one => one.id === id && one.memberId === member.id)
      const off = one ? takesOff(one, lines) : 0
      if (!one || !off) throw new Refused('优惠券不可用，请重新选择')
      return { off, coupon: one.coupon, covered: amountCovered(one.coupon, lines) }
    })
    // Those that count for little leave the rest to the others.
    chosen.sort((one, other) => one.covered - other.covered)
    const rests = chosen.map(({ coupon, off }) => ({ coupon, rest: take(off, line => covers(coupon, line)) }))
    for (const { coupon, rest } of rests) {
      const owners = lines.filter(line => covers(coupon, line)).map(({ ownerId }) => ownerId)
      if (take(rest, ({ ownerId }) => owners.includes(ownerId)) && sum(left))
        throw new Refused('所选优惠券超过了可抵扣的商品金额，请少选一张')
    }
    return lines.map(({ amount }, place) => amount - left[place])
  }

  /** Of each group one coupon counts: the best that can be used with those of the groups before, and loses nothing. */
  function suggested(member: Member, groups: HeldCoupon[][], lines: CouponLine[]) {
    const chosen: HeldCoupon[] = []
    function isPossible(held: HeldCoupon) {
      const together = [...chosen, held]
      const off = sum(together, one => takesOff(one, lines))
      try {
        const ids = together.map(({ id }) => id)
        return sum(discount(member, ids, lines)) === off
      } catch {
        return false
      }
    }
    for (const group of groups) chosen.push(...[group.find(isPossible) ?? []].flat())
    return chosen
  }

  return {
    issued: shelf.records,
    find: shelf.find,
    byId: shelf.byId,
    heldOf,
    left,
    goWithout,
    shopsOf,
    isBacked,
    isOpen,
    grant,
    own: shelf.own,
    obstacleOf,
    takesOff,
    /** Adds or changes a coupon. What members may hold already stays as it is. */
    issue(owner: Member, form: CouponForm) {
      const old = form.id ? shelf.own(owner, form.id) : undefined
      if (old?.verifyStatus === VerifyStatus.VERIFY_PASSED && old.role !== 'seller')
        throw new Refused('优惠券已通过审核，不能修改')
      return shelf.save(owner, readForm(form, old), form.id)
    },
    remove(owner: Member, id: number) {
      if (heldOf(shelf.own(owner, id)).length) throw new Refused('优惠券已有人领取，不能删除')
      shelf.remove(owner, id)
    },

    receive(member: Member, id: number) {
      const coupon = shelf.byId(id)
      if (!isOpen(coupon)) throw new Refused('优惠券已停止领取')
      if (!left(coupon, member.id)) throw new Refused(left(coupon) ? '您已领取过该优惠券' : '优惠券已领完')
      grant(coupon, member.id)
    },
    /** What was received last comes first. */
    wallet: (member: Member, tab: CouponFilter = 'UNUSE') =>
      held.filter(one => one.memberId === member.id && walletTabs[tab](one)).reverse(),
    /** What the platform offers a member who has not taken it yet. */
    waiting: (member: Member) =>
      shelf.records.filter(
        coupon => coupon.role === 'admin' && left(coupon, member.id) && !heldOf(coupon, member.id).length,
      ),
    /** What can be received for goods or in a shop, and what the member has of it; the shop's own coupons first. */
    offered: (line: Omit<CouponLine, 'amount'>, member?: Member) =>
      shelf.records
        .filter(
          coupon =>
            covers(coupon, line) &&
            isOpen(coupon) &&
            (left(coupon, member?.id) || (member && heldOf(coupon, member.id).some(one => !one.used))),
        )
        .sort((one, other) => Number(one.role === 'admin') - Number(other.role === 'admin')),

    /** The member's coupons that take something off these lines, the best ones first. */
    usable: (member: Member, lines: CouponLine[]) =>
      held
        .filter(one => one.memberId === member.id && takesOff(one, lines) > 0)
        .sort((one, other) => takesOff(other, lines) - takesOff(one, lines)),
    discount,
    suggested,
    /** Spends them, all or none, and answers what they take off. */
    use(member: Member, heldIds: number[], lines: CouponLine[]) {
      const off = sum(discount(member, heldIds, lines))
      held.filter(({ id }) => heldIds.includes(id)).forEach(one => (one.used = true))
      return off
    },
    /** Those of them that count for some of these lines. */
    countingFor: (heldIds: number[], lines: CouponLine[]) =>
      held
        .filter(({ id, coupon }) => heldIds.includes(id) && lines.some(line => covers(coupon, line)))
        .map(({ id }) => id),
    /** Gives them back when the orders that they were spent on are cancelled. */
    giveBack: (heldIds: number[]) => held.filter(({ id }) => heldIds.includes(id)).forEach(one => (one.used = false)),
  }
}
export type Coupons = ReturnType<typeof createCoupons>
