/** What becomes of an article, and what its author hears of it. */
import { expect, test } from 'vitest'
import type { PageResult } from '../src/types/request'
import type { Article } from '../src/types/school'
import type { UserCount } from '../src/types/user'
import { createServer } from './app'
import { callsTo } from './testing'
import type { Member } from './world/people'

const server = createServer()
const calls = callsTo(server)

// The article goes through its whole life here: sent in, passed, changed, liked, taken back and
// deleted. The steps share one world, so their order matters.
test('an article is read as it has passed while its change waits, and its author can take it back without the role', async () => {
  const { school, people } = server.world
  const [author, reader] = ['04', '01'].map(end => people.byPhone(`138000000${end}`)!)
  const subjectId = school.labels[0].subjectId
  const form = { name: '怎么通下水道', content: '<p>先关水</p>', subjectId, role: 'workman' }
  const articleId = await calls.ask(author, 'POST', '/mall/college/add/article', form)
  const article = `/mall/college/article?articleId=${articleId}`
  await calls.refused(reader, 'GET', article)
  // The status is set by hand in place of a verdict; from here on the reader may open it.
  Object.assign(school.byId(articleId), { verifyStatus: 1 })

  // With an `articleId` the same route changes the article instead of adding one. The new text
  // waits with status 2, and until it has passed the author alone reads it.
  await calls.ask(author, 'POST', '/mall/college/add/article', { ...form, articleId, content: '<p>先开水</p>' })
  const read = (member: Member) => calls.ask<Article>(member, 'GET', article)
  // The count is 1 although the reader has asked twice: his refused call above was no view.
  expect(await read(reader)).toMatchObject({ content: '<p>先关水</p>', verifyStatus: 1, viewCounts: 1 })
  expect(await read(author)).toMatchObject({ content: '<p>先开水</p>', verifyStatus: 2 })
  const listed = await calls.ask<PageResult<Article>>(reader, 'GET', '/mall/college/subject/articles?pageSize=1')
  expect(listed.list).toMatchObject([{ articleId, content: '<p>先关水</p>', viewCounts: 2 }])

  // Who likes it twice is told once, and not at all once he has taken it back.
  const told = async () =>
    (await calls.ask<PageResult<object>>(author, 'GET', '/mall/user/message/interaction/detail?interType=THUMBUP'))
      .total
  // Other likes may have been told before, so the loop counts from here: one more, none, one more,
  // and still one more after the repeated like.
  const before = await told()
  const like = (path: string) => calls.ask(reader, 'POST', `/mall/college/article/${path}thumbup/${articleId}`)
  for (const [path, count] of [
    ['', 1],
    ['cancel/', 0],
    ['', 1],
    ['', 1],
  ] as const) {
    await like(path)
    expect(await told(), path).toBe(before + count)
  }

  // Posts count as former ones once their author has lost the role in which he wrote them: 0
  // before `endRole`, more after it.
  const counted = async () => (await calls.ask<UserCount>(author, 'GET', '/mall/user/statistic')).formerPosts
  expect(await counted()).toBe(0)
  people.endRole(author, 'workman')
  expect(await counted()).toBeGreaterThan(0)
  // He is no workman any more, yet both calls succeed, since the article is still his.
  await calls.ask(author, 'POST', `/mall/college/pub/article/${articleId}/0`)
  await calls.ask(author, 'PUT', `/mall/college/del/article/${articleId}`)
  await calls.refused(reader, 'GET', article)
})
