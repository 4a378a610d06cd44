import { reactive, ref } from 'vue'
import { usePagedList } from '../../core/pagedList'
import { Refusal, type Reply } from '../../core/request'
import type { PageResult } from '../../types/request'
import type { RoleName } from '../../types/user'
import { app } from '../app'

/** `store/choices.ts` tells here what the app's lists are called. */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface ChoiceLists {}
export type ChoiceKind = ChoiceLists extends { kind: infer Kind } ? Kind : never

/** What a list may be narrowed by; each takes what it knows. */
export interface ChoiceQuery {
  role?: RoleName | ''
  memberId?: number
  adminId?: number
  /** Shops whose goods are listed, separated by commas. */
  shopIds?: string
  /** The activity whose participants, or the service whose SKUs are listed. */
  serviceId?: number
  /** The record for which is chosen: the server marks what is tied to it, and sends only that with a flag of 1. */
  checkType?: string
  checkTypeId?: number
  checkFlag?: 0 | 1
}

export interface Choice {
  id: number | string
  name: string
  picture?: string
  price?: number
  /** Lines under the name. */
  notes: string[]
  /** Tied to the record for which is chosen. */
  checked: boolean
}

/** What a chooser lists, page by page, and the keyword that narrows it. */
export function usePagedChoices(
  load: (keywords: string, pageNum: number) => Promise<Reply<Pick<PageResult<Choice>, 'list' | 'total'>>>,
) {
  const keywords = ref('')
  const list = usePagedList<Choice>(pageNum => load(keywords.value.trim(), pageNum))
  return reactive({
    keywords,
    list,
    search: list.restart,
  })
}
export type Choices = ReturnType<typeof usePagedChoices>

/** Records of a kind, with those on top that the server doesn't know (`first`). `query` is read at every load. */
export const useChoices = (kind: () => ChoiceKind, query: () => ChoiceQuery, first: () => Choice[] = () => []) =>
  usePagedChoices(async (keywords, pageNum) => {
    const page = await app().choices(kind(), { ...query(), keywords, pageNum })
    if (page instanceof Refusal || pageNum > 1) return page
    const above = first()
    return { ...page, list: [...above, ...page.list], total: page.total + above.length }
  })
