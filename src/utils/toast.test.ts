/*
 * Runs toasts on a fake clock and checks which messages are listed at each moment.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { shown, Toast } from './toast'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.runAllTimers()
  vi.useRealTimers()
})

const texts = () => shown.now().map(({ text }) => text)

test('a message goes after its time, and a newer one does not wait for it', () => {
  Toast.show('Saved')
  vi.advanceTimersByTime(1500)
  Toast.show('No network', { duration: Toast.DURATION.TOAST_LONG })
  // Even without a delay a timer adds the message, so the clock must run once.
  vi.advanceTimersByTime(0)
  expect(texts()).toEqual(['Saved', 'No network'])
  expect(shown.now()[1]).toMatchObject({ position: 100, shadow: true, animation: true })
  // Now at 2100: the first ended at 2000, the second stays until 5000.
  vi.advanceTimersByTime(600)
  expect(texts()).toEqual(['No network'])
  vi.advanceTimersByTime(2900)
  expect(texts()).toEqual([])
})
