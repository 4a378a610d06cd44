import { useQuery, useScreen } from '../../core/page'
import { windowOf } from '../../core/pages'

/** The title of a page of notices, with how many are unread as its opener knew it. */
export function useNoticeTitle() {
  const { title = '' } = windowOf(useScreen().path)
  const { count } = useQuery({ count: Number })
  return count === undefined ? title : `${title}(${count > 99 ? '99+' : count})`
}
