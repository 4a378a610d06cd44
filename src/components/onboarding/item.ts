/** What all items of a role application have in common: whose they are, and how their records are read. */
import { adapt } from '../../core/outcome'
import { roleName, useQuery } from '../../core/page'
import type { Reply } from '../../core/request'
import { useUserStore } from '../../store/user'
import { appliedRoles } from '../../types/onboarding'
import { roleOfType, type RoleName, type UserType } from '../../types/user'
import { parseJson } from '../../utils/json'
import type { PathTag } from '../../kit/choose/path-tags.vue'

/** An administrator opens the item of another member by his `memberId`. */
export function useItem() {
  const { userType = 6, memberId } = useQuery({ userType: Number, memberId: Number })
  const foreign = !!memberId && memberId !== useUserStore().userInfo.memberId
  return {
    userType: userType as UserType,
    memberId,
    foreign,
    /** For items that the server never leaves empty: another member's that has no id is none to begin with. */
    begun: <Row extends object>(call: Promise<Reply<Row>>, id: keyof Row): Promise<Reply<Row | null>> =>
      adapt(call, row => (foreign && !row?.[id] ? null : row)),
  }
}

/** The role that a record is for. Administrators see a member's by his `userType`, whatever their own `role` is. */
export function useItemRole(): RoleName | '' {
  const { role = '', userType } = useQuery({ role: roleName, userType: Number })
  const named = roleOfType(userType)
  if (named === 'vip') return ''
  if (named === 'regionAdmin') return 'admin'
  return named && appliedRoles.includes(named) ? named : role
}

/** Categories as shops hold them: JSON text of a list of records {id: path}. */
export const categoryTags = (relCategories?: string): PathTag[] =>
  parseJson<Record<string, string>[]>(relCategories, []).flatMap(pair =>
    Object.entries(pair ?? {}).map(([id, text]) => ({ id: Number(id), text })),
  )
