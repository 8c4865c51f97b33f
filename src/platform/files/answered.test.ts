/*
 * Checks on a fake clock that 20 unanswered seconds reject a call, while an answer after 15 gets
 * through.
 */
import { expect, test, vi } from 'vitest'
import { answered } from './answered'

test('a call that the browser forgets fails, one that takes its time does not', async () => {
  vi.useFakeTimers()
  const slow = answered('/slow', new Promise((answer) => setTimeout(() => answer('there'), 15_000)))
  const lost = answered('/lost', new Promise(() => {}))
  // Attached before the clock moves, so the rejection meets a handler.
  const failure = expect(lost).rejects.toMatchObject({
    code: 'no-answer',
    message: expect.stringMatching('/lost'),
  })
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await slow).toBe('there')
  await failure
  vi.useRealTimers()
})
