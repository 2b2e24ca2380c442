/*
 * Runs `answerOf` on a fake clock, with and without signs of life.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { answerOf } from './patience'

const MINUTE = 60_000

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a reply may come in for longer than a silent one is waited for', async () => {
  const lasting = (heard: () => void) =>
    new Promise<string>(resolve => {
      // The silences last 4 minutes each, under the limit of 5; unheard, the same reply is given
      // up at minute 5.
      for (const minutes of [4, 8]) setTimeout(heard, minutes * MINUTE)
      setTimeout(() => resolve('all photos'), 12 * MINUTE)
    })
  const replies = Promise.allSettled([answerOf(lasting), answerOf(() => lasting(() => {}))])
  await vi.advanceTimersByTimeAsync(12 * MINUTE)
  expect(await replies).toMatchObject([{ value: 'all photos' }, { status: 'rejected' }])
})
