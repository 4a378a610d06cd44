import type { PageResult } from '../types/request'
import { payload } from './outcome'
import { usePage } from './page'
import type { Reply } from './request'

type List<Row> = () => Promise<Reply<PageResult<Row> | Row[]>>
/** The rows of a list's first page, or of all of it; undefined without an answer. */
export async function firstRows<Row>(load: List<Row>) {
  const reply = await payload(load())
  return reply && ('list' in reply ? reply.list : reply)
}

/**
 * For pages that make a record: an answer that got lost does not tell whether it was made. `const newPost =
 * useNewcomer(() => getPosts(1), 'articleId')`, then `await newPost()` is the post that the user's list, whose newest
 * rows come first, has gained since the page was opened.
 */
export function useNewcomer<Row extends object>(load: List<Row>, id: keyof Row) {
  const rows = () => firstRows(load)
  let earlier: Set<unknown> | undefined
  usePage({
    onLoad() {
      void rows().then(list => (earlier = list && new Set(list.map(row => row[id]))))
    },
  })
  return async (isIt: (row: Row) => boolean = () => true) =>
    earlier && (await rows())?.find(row => !earlier!.has(row[id]) && isIt(row))
}
