import { reactive, ref } from 'vue'
import { usePagedList } from '../../core/pagedList'
import { Refusal, type Reply } from '../../core/request'
import type { PageResult } from '../../types/request'
import { kinds, type Choice, type ChoiceKind, type ChoiceQuery } from './kinds'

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

/** Records of a kind, below those that the server can't know of. `query` is read at every load. */
export const useChoices = (kind: () => ChoiceKind, query: () => ChoiceQuery, first: () => Choice[] = () => []) =>
  usePagedChoices(async (keywords, pageNum) => {
    const page = await kinds[kind()]({ ...query(), keywords, pageNum })
    if (page instanceof Refusal || pageNum > 1) return page
    const above = first()
    return { ...page, list: [...above, ...page.list], total: page.total + above.length }
  })
