import { payload } from '../../core/outcome'
import type { Reply } from '../../core/request'
import type { SearchFilter } from '../../kit/filter/filter'
import type { RoleTotal } from '../../types/finance'

/** The roles in which somebody has earned, each with its sum, as a filter over his bookings. */
export async function roleFilter(totals: Promise<Reply<RoleTotal[]>>): Promise<SearchFilter[]> {
  const roles = (await payload(totals)) ?? []
  const dataList = roles.map(({ adminId, userTypeCh, profit }) => ({
    name: `${userTypeCh} ￥${profit}`,
    value: adminId,
  }))
  return dataList.length ? [{ name: '角色', nameEnglish: 'adminId', dataList }] : []
}
