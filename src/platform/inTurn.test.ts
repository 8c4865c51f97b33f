/*
 * Checks the order of taps, presses and drags, first with real delays and then with fake time for
 * work that never ends. Both tests share the module's one queue, so the first waits until all its
 * work is settled.
 */
import { expect, test, vi } from 'vitest'
import { inTurn } from './inTurn'

const after = (time: number) => new Promise((resolve) => setTimeout(resolve, time))

test('taps and presses take effect in the order of the fingers, whatever each of them takes', async () => {
  const order: string[] = []
  const slow = (name: string, time: number) => async () => {
    await after(time)
    order.push(name)
  }
  // One tap rejects on purpose, and the next must still run.
  await Promise.allSettled([
    inTurn.press(slow('choose a tool', 30)),
    inTurn.tap(slow('first corner', 20)),
    inTurn.tap(() => Promise.reject(new Error('Nothing there'))),
    inTurn.tap(slow('second corner', 0)),
    inTurn.press(slow('submit', 10)),
    inTurn.tap(slow('next corner', 0)),
  ])
  expect(order).toEqual(['choose a tool', 'first corner', 'second corner', 'submit', 'next corner'])
})

test('work without an end holds up neither the map nor the other buttons for long', async () => {
  vi.useFakeTimers()
  void inTurn.press(() => new Promise(() => {}))
  const drag = vi.fn()
  const tap = vi.fn()
  const stop = vi.fn()
  void inTurn.drag(drag)
  void inTurn.tap(tap)
  void inTurn.press(stop)
  // Past the drag's 3 seconds, but not the 10 that a tap waits for a press.
  await vi.advanceTimersByTimeAsync(5000)
  expect(drag).toHaveBeenCalledOnce()
  expect(tap).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(6000)
  expect(tap).toHaveBeenCalledOnce()
  expect(stop).toHaveBeenCalledOnce()
  vi.useRealTimers()
})
