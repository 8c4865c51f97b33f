import { expect, test } from 'vitest'
import { strayTaps } from './strayTap'

const on = (name: string) => ({ closest: () => name }) as unknown as EventTarget

test.each([
  ['a double tap that hits what the first tap opened', {}, true],
  ['a double tap on one button', { target: on('Open Map') }, false],
  ['a later tap', { timeStamp: 1400 }, false],
  ['a quick tap elsewhere', { clientX: 90 }, false],
  ['a key', { detail: 0 }, false],
])('%s', (_, second, isStray) => {
  const taps = strayTaps()
  const first = { timeStamp: 1000, clientX: 40, clientY: 600, detail: 1, target: on('Open Map') }
  expect(taps(first)).toBe(false)
  expect(taps({ ...first, timeStamp: 1150, target: on('FieldMap'), ...second })).toBe(isStray)
})
