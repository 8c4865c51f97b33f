/*
 * Plays two taps against a made-up screen, which may change between them, and checks whether the
 * second counts as stray.
 */
import { expect, test } from 'vitest'
import { strayTouches } from './strayTap'

/** Two buttons above each other, beside the open map. */
const buttons = (x: number, y: number) => (x < 60 ? (y < 600 ? 'Zoom in' : 'Zoom out') : null)
const list = () => 'FieldMap'
const map = () => null

// At 601 the finger is 16 lower, on 'Zoom out'. The first tap had already found that button at
// 609, within 12, so the tap is meant.
test.each([
  ['a double tap that hits what the first tap opened', list, {}, true],
  ['a double tap that hits the map where a button was', map, {}, true],
  ['a double tap on one button', buttons, {}, false],
  ['a quick tap on the button beside it', buttons, { clientY: 601 }, false],
  ['a quick tap on the map beside a button', buttons, { clientX: 61 }, false],
  ['a later tap', list, { timeStamp: 1400 }, false],
  ['a quick tap elsewhere', list, { clientX: 90 }, false],
])('%s', (_, then, second, expected) => {
  let shown: (x: number, y: number) => string | null = buttons
  // Looks `shown` up at each call, so the later swap takes effect.
  const isStray = strayTouches((x, y) => shown(x, y))
  const first = { timeStamp: 1000, clientX: 40, clientY: 585 }
  expect(isStray(first)).toBe(false)
  shown = then
  expect(isStray({ ...first, timeStamp: 1150, ...second })).toBe(expected)
})
