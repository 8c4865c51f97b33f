/*
 * Plays two touches, the second 150 ms after the first unless a case says otherwise, and checks
 * whether the second counts as stray.
 */
import { expect, test } from 'vitest'
import { strayTouches } from './strayTap'

/**
 * `closest` answers with the name, so equal names count as the same control.
 */
const on = (name: string) => ({ closest: () => name }) as unknown as EventTarget

test.each([
  ['a double tap that hits what the first tap opened', {}, true],
  ['a double tap on one button', { target: on('Open Map') }, false],
  ['a later tap', { timeStamp: 1400 }, false],
  ['a quick tap elsewhere', { clientX: 90 }, false],
])('%s', (_, second, expected) => {
  // Each case starts anew, since the function remembers the touch before.
  const isStray = strayTouches()
  const first = { timeStamp: 1000, clientX: 40, clientY: 600, target: on('Open Map') }
  expect(isStray(first)).toBe(false)
  expect(isStray({ ...first, timeStamp: 1150, target: on('FieldMap'), ...second })).toBe(expected)
})
