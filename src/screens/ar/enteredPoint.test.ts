/*
 * Checks that zeros and out-of-range coordinates give undefined, while the outermost corner comes
 * back as the same point.
 */
import { expect, test } from 'vitest'
import { enteredPoint } from './enteredPoint'

test.each([
  [{ x: 0, y: 0 }, false],
  [{ x: 10, y: 500 }, false],
  [{ x: -181, y: 50 }, false],
  [{ x: -180, y: -90 }, true],
])('%j is a place on the earth: %s', (point, isOne) => {
  expect(enteredPoint({ getLatitudeAndLongitude: () => point })).toEqual(isOne ? point : undefined)
})
