/*
 * Runs `usePagedList` against small in-memory lists to check paging after removals, and hiding.
 */
import { expect, test, vi } from 'vitest'
import { usePagedList } from './pagedList'

vi.mock('./request', () => ({ Refusal: class {} }))
vi.mock('./listCache', () => ({}))
vi.mock('../platform/prompts', () => ({}))

test('what moves up after rows were taken out joins those that are held, which keep their ticks', async () => {
  const server = Array.from({ length: 25 }, (_, id): { id: number; ticked?: boolean } => ({ id }))
  const list = usePagedList(
    async pageNum => ({
      list: server.slice(pageNum * 10 - 10, pageNum * 10).map(row => ({ ...row })),
      total: server.length,
    }),
    undefined,
    'id',
  )
  await list.reload()
  list.rows[9].ticked = true
  for (const row of list.rows.slice(0, 9)) list.remove(row)
  server.splice(0, 9)

  // Nine rows gone from pages of 10 give 1 + 1 - ceil(9 / 10) = 1, so page 1 is asked again: row 9
  // is known and skipped, 10 to 18 join.
  await list.next()
  expect(list.rows).toEqual([{ id: 9, ticked: true }, ...server.slice(1, 10)])
  // Page 2 brings the last six, 19 to 24; 10 + 6 received then meets the total of 16.
  await list.next()
  expect(list.rows.map(({ id }) => id)).toEqual(server.map(({ id }) => id))
  expect(list.hasMore).toBe(false)
})

test('what the user does not want to see stays away until he reloads', async () => {
  const list = usePagedList(async () => [{ id: 1 }, { id: 2 }])
  await list.reload()
  list.hide(({ id }) => id === 1)
  // A refresh still applies the hiding rule; only the reload below drops it.
  await list.refresh()
  expect(list.rows).toEqual([{ id: 2 }])
  await list.reload()
  expect(list.rows).toHaveLength(2)
})
