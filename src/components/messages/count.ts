/** The title of a page of notices, with how many are unread as its opener knew it. */
export const noticeTitle = (title: string, count: number | undefined) =>
  count === undefined ? title : `${title}(${count > 99 ? '99+' : count})`
