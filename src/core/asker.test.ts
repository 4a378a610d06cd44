/*
 * Runs two page loads at once, their calls interleaved by timers, and checks that each call counts
 * for its own page and step.
 */
import { expect, test } from 'vitest'
import { askAs, attempt, currentAsker, nowAnswered } from './asker'
import type { Screen } from './stack'

const line = (time = 5) => new Promise(resolve => setTimeout(resolve, time))

test('a page asks for all that follows from its answers, whatever others ask meanwhile', async () => {
  const asked: string[] = []
  const nameOf = ({ screen, again }: ReturnType<typeof currentAsker>) => `${screen?.path} ${again?.()}`
  async function call(name: string) {
    const asker = currentAsker()
    asked.push(`${name}: ${nameOf(asker)}`)
    await line()
    // Comes last, so that whoever awaits this call goes on before the timer set here forgets the
    // asker.
    nowAnswered(asker)
  }
  const load = (path: string) =>
    askAs({ screen: { path } as Screen, again: () => 'hook' }, async () => {
      const list = attempt(
        () => 'list',
        async () => {
          await call('rows')
          await Promise.all([call('prices')])
        },
      )
      // Asked before rows is answered: attempt puts the hook back once its step first awaits.
      await call('record')
      await call('more')
      await list
    })
  await Promise.all([load('a'), load('b')])
  for (const path of ['a', 'b'])
    expect(asked.filter(line => line.includes(` ${path} `))).toEqual([
      `rows: ${path} list`,
      `record: ${path} hook`,
      `prices: ${path} list`,
      `more: ${path} hook`,
    ])

  // The last answer's timer has yet to fire when both loads end.
  await line()
  expect(currentAsker()).toEqual({})
})
