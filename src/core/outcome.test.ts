/*
 * Checks that `done` tells a made change from one that was refused, not made or lost, and that the
 * success toast comes only when `stands` has confirmed a lost call.
 */
import { expect, test, vi } from 'vitest'
import { toast } from '../platform/prompts'
import { done } from './outcome'
import type { Reply } from './request'

const { Refusal } = vi.hoisted(() => ({ Refusal: class {} }))
vi.mock('./request', () => ({ Refusal }))
vi.mock('../platform/prompts', () => ({ toast: vi.fn() }))

const refused = Promise.resolve(new Refusal() as Reply<number>)
/**
 * A function, since a promise rejected while the table is built would count as unhandled before
 * its case runs.
 */
const lost = () => Promise.reject<Reply<number>>(new Error('no answer'))
const [yes, no] = [true, false].map(stands => async () => stands)
test.each<[string, () => Promise<Reply<number>>, (() => Promise<boolean>) | undefined, boolean]>([
  ['made', async () => 1, no, true],
  ['not made, and the server says so', async () => 0, yes, false],
  ['refused, since another one has made it', () => refused, yes, false],
  ['made, though the answer got lost', lost, yes, true],
  ['lost, and nobody looks', lost, undefined, false],
])('a change that was %s', async (_, call, stands, made) => {
  vi.mocked(toast).mockClear()
  expect(await done(call(), stands)).toBe(made)
  // The first case passes `no` and expects 0 toasts: a reply of 1 settles it without asking
  // `stands`.
  expect(vi.mocked(toast)).toHaveBeenCalledTimes(Number(made && stands === yes))
})
