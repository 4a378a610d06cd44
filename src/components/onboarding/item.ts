/** What all items of a role application have in common: whose they are, and how their records are read. */
import { useQuery } from '../../core/page'
import { useUserStore } from '../../store/user'
import type { UserType } from '../../types/user'
import { parseJson } from '../../utils/json'
import type { PathTag } from '../picker/path-tags.vue'

/** An administrator opens the item of another member by his `memberId`. */
export function useItem() {
  const { userType = 6, memberId } = useQuery({ userType: Number, memberId: Number })
  return {
    userType: userType as UserType,
    memberId,
    foreign: !!memberId && memberId !== useUserStore().userInfo.memberId,
  }
}

/** Categories as shops hold them: JSON text of a list of records {id: path}. */
export const categoryTags = (relCategories?: string): PathTag[] =>
  parseJson<Record<string, string>[]>(relCategories, []).flatMap(pair =>
    Object.entries(pair ?? {}).map(([id, text]) => ({ id: Number(id), text })),
  )
