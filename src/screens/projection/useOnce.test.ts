/*
 * Presses at 0, 3000 and 5500 ms while the work takes 5000. The second falls into the work; the
 * third comes 500 ms after it, within the pause of 1500, so it runs only after false.
 */
import { expect, test, vi } from 'vitest'
import { pressOnce } from './useOnce'

test.each([
  ['closes the page', true, 1],
  ['leaves it open', false, 2],
])('work that %s runs once however long it takes', async (_, answer, runs) => {
  vi.useFakeTimers()
  const once = pressOnce()
  const work = vi.fn(async () => {
    await new Promise((resolve) => setTimeout(resolve, 5000))
    return answer
  })
  void once(work)
  await vi.advanceTimersByTimeAsync(3000)
  void once(work)
  expect(work).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(2500)
  void once(work)
  expect(work).toHaveBeenCalledTimes(runs)
  vi.useRealTimers()
})
