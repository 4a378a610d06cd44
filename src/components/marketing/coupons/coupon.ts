import { CouponType, type Coupon, type CouponScope } from '../../../types/coupons'
import { parseJson } from '../../../utils/json'

/** What a coupon is called where there is room for a few letters only. */
export const couponLabel = ({ type, sales, discount }: Pick<Coupon, 'type' | 'sales' | 'discount'>) =>
  type === CouponType.COUPON_FIXED ? `无门槛${discount}` : `满${sales}-${discount}`

const scopeNames = { shop: '店铺', product: '商品', service: '服务' } satisfies Record<keyof CouponScope, string>

/** What a promoter gives up of his commission: `discount` counts tenths, "8.5折". */
export const isDiscount = ({ role }: Pick<Coupon, 'role'>) => role === 'seller'

/** Where a coupon counts: "不限店铺 部分商品". A discount is always one on goods. */
export function scopeText({ availScope, role }: Pick<Coupon, 'availScope' | 'role'>) {
  const scope = parseJson<CouponScope>(availScope, {})
  return (Object.keys(scopeNames) as (keyof CouponScope)[])
    .filter(kind => scope[kind] || (kind === 'product' && isDiscount({ role })))
    .map(kind => `${scope[kind] === 'All' ? '不限' : '部分'}${scopeNames[kind]}`)
    .join(' ')
}
