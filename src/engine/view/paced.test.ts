/*
 * Checks on a fake clock which state each paced run sees.
 */
import { expect, test, vi } from 'vitest'
import { paced } from './paced'

test('of many quick calls the first runs at once and the last is never lost', () => {
  vi.useFakeTimers()
  let state = 0
  const seen: number[] = []
  const call = paced(() => seen.push(state), 300)
  for (state = 1; state <= 10; state++) {
    call()
    vi.advanceTimersByTime(50)
  }
  state = 99
  vi.advanceTimersByTime(1000)
  // The second run comes at 300 ms, in the sixth step; the third at 600 ms, after 99 was set.
  expect(seen).toEqual([1, 6, 99])
  vi.useRealTimers()
})
