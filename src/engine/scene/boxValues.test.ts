/*
 * Checks that box values survive the way to 0–360 angles and back, and which places count as
 * inside.
 */
import { expect, test } from 'vitest'
import { fromValues, isInBox, toValues } from './boxValues'

const box = { X: -74, Y: -33.5, Z: 20, zRot: 0, length: 100, width: 40, height: 30 }

test('others count angles from 0 to 360, and get the same box back', () => {
  expect(toValues(box)).toMatchObject({ X: 286, Y: 326.5 })
  expect(fromValues(toValues(box))).toEqual(box)
  expect(fromValues({ ...box, X: undefined })).toBeNull()
})

/** 40 m east of the box's middle. */
const east = -74 + 40 / 92_900

// At 40 m east a place is within half the length, 50, but beyond half the width, 20; heights run
// from 20 to 50.
test.each([
  ['within its length', 0, east, 25, true],
  ['outside after a quarter turn', 90, east, 25, false],
  ['below its floor', 0, east, 19, false],
  ['above its roof', 0, east, 51, false],
])('a place is %s', (_, zRot, x, z, isIn) => {
  expect(isInBox({ ...box, zRot }, [x, -33.5, z])).toBe(isIn)
})
