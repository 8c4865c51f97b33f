import { beforeEach, expect, test, vi } from 'vitest'
import { markProposal, markText } from './markText'

beforeEach(() => void vi.useFakeTimers())

/**
 * Acts as a field that always has the focus, so the delayed second selection isn't skipped for
 * lack of it.
 */
const fieldWith = (value: string) =>
  Object.assign(new EventTarget(), { value, select: vi.fn(), matches: () => true })

// The empty event name reaches no listener, so the timer runs; 'input' cancels it.
test.each([
  ['a tap puts the cursor into it', '', 2],
  ['a key comes at once', 'input', 1],
])('a text is marked so that it is typed over, even if %s', (_, event, times) => {
  const field = fieldWith('100')
  markText({ target: field })
  field.dispatchEvent(new Event(event))
  vi.runAllTimers()
  expect(field.select).toHaveBeenCalledTimes(times)
})

test('a name is marked until its user has typed one, and again when another is proposed', () => {
  const field = fieldWith('Field_1')
  // Plays one visit: focus, perhaps typing, then blur.
  const isMarked = (typed = field.value) => {
    field.select.mockClear()
    markProposal({ target: field })
    field.value = typed
    field.dispatchEvent(new Event('blur'))
    return field.select.mock.calls.length > 0
  }
  expect([isMarked(), isMarked('Depth'), isMarked('Depths'), isMarked()]).toEqual([true, true, false, false])
  field.value = 'Depths_1'
  expect(isMarked()).toBe(true)
})
