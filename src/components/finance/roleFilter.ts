import { payload } from '../../core/outcome'
import type { Reply } from '../../core/request'
import type { SearchFilter, TimeRange } from '../../kit/filter/filter'
import type { RoleTotal } from '../../types/finance'

/** The roles in which somebody has earned, each with its sum in the asked range, as a filter over his earnings. */
export function roleFilter(totals: (range: TimeRange) => Promise<Reply<RoleTotal[]>>) {
  /** A role that was offered once can be chosen: it stays, with what it has earned in the new range. */
  const names = new Map<number, string>()
  let groups: SearchFilter[] = []
  return async (range: TimeRange) => {
    const roles = await payload(totals(range))
    if (!roles) return groups
    for (const { adminId, userTypeCh } of roles) names.set(adminId, userTypeCh)
    const sums = new Map(roles.map(({ adminId, profit }) => [adminId, profit]))
    const dataList = [...names].map(([value, name]) => ({ name: `${name} ￥${sums.get(value) ?? 0}`, value }))
    groups = dataList.length ? [{ name: '角色', nameEnglish: 'adminId', dataList }] : []
    return groups
  }
}
