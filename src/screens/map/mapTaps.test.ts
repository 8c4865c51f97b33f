/*
 * Plays a double tap and then a lone tap on the handlers of `mapTaps` with fake timers, and
 * watches a flag that stands for what is around the map.
 */
import { expect, test, vi } from 'vitest'
import type { GestureEvent } from '@/bridge/EngineBridge'
import { mapTaps } from './mapTaps'

// A single tap waits 200 ms. At 100 the second tap cancels it; at 280 it has already toggled, and
// the double tap toggles back.
test.each([100, 280])('a double tap with %i ms between leaves all around the map as it was', (pause) => {
  vi.useFakeTimers()
  let isFull = false
  const taps = mapTaps(() => {
    isFull = !isFull
  })
  const event = { screenPoint: { x: 10, y: 10 } } as GestureEvent
  taps.singleTapHandler?.(event)
  vi.advanceTimersByTime(pause)
  taps.doubleTapHandler?.(event)
  vi.advanceTimersByTime(1000)
  expect(isFull).toBe(false)
  taps.singleTapHandler?.(event)
  vi.advanceTimersByTime(1000)
  expect(isFull).toBe(true)
  vi.useRealTimers()
})
