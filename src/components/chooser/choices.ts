import { reactive, ref } from 'vue'
import { usePagedList } from '../../core/pagedList'
import { Refusal } from '../../core/request'
import { kinds, type Choice, type ChoiceKind, type ChoiceQuery } from './kinds'

/** The rows of a chooser, page by page, below those that the server can't know of. `query` is read at every load. */
export function useChoices(kind: () => ChoiceKind, query: () => ChoiceQuery, first: () => Choice[] = () => []) {
  const keywords = ref('')
  const list = usePagedList<Choice>(async pageNum => {
    const page = await kinds[kind()]({ ...query(), keywords: keywords.value.trim(), pageNum })
    if (page instanceof Refusal || pageNum > 1) return page
    const above = first()
    return { list: [...above, ...page.list], total: page.total + above.length }
  })
  return reactive({
    keywords,
    list,
    search() {
      list.clear()
      return list.reload()
    },
  })
}
export type Choices = ReturnType<typeof useChoices>
