/*
 * Counts how often the page is looked at, under fake timers and with a bare event target as the
 * page.
 */
import { expect, test, vi } from 'vitest'
import { untilScrolled } from './untilScrolled'

test('a message follows the page, but not what a finger scrolls by below it', () => {
  vi.useFakeTimers()
  const [page, looks] = [new EventTarget(), vi.fn()]
  const end = untilScrolled(looks, page)
  const looksAfter = (event: string) => {
    looks.mockClear()
    page.dispatchEvent(new Event(event))
    vi.advanceTimersByTime(400)
    return looks.mock.calls.length
  }
  // A look comes every 150 ms, so 400 ms hold two. `focusin` adds one at once, which makes three.
  expect(['click', 'touchmove', 'click', 'focusin'].map(looksAfter)).toEqual([2, 0, 0, 3])
  end()
  expect(looksAfter('focusin')).toBe(0)
  vi.useRealTimers()
})
