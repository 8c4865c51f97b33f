/*
 * Checks the reading of photo tags against bytes that taggedPicture builds, in both byte orders,
 * and then that content with zeros, cut-off tags or none gives an empty object rather than an
 * error.
 */
import { expect, test } from 'vitest'
import { pictureTags } from './pictureTags'
import { taggedPicture } from './testPicture'

test.each([true, false])('a photo says where and when it was taken (little end first: %s)', (little) => {
  const { place, time } = pictureTags(
    taggedPicture([-70.25, -33.5], '2027:01:31 17:05:09', undefined, little),
  )
  expect(place).toEqual([expect.closeTo(-70.25, 6), expect.closeTo(-33.5, 6)])
  expect(time).toBe('2027-01-31 17:05:09')
})

// Sixty bytes leave 48 after the 12 of the head, so reading the place directory at 60 throws a
// RangeError, which becomes {}.
test.each([
  ['a camera without a signal', taggedPicture([0, 0], '0000:00:00 00:00:00')],
  ['tags that were cut off', taggedPicture([7, 47], '2027:01:31 17:05:09').subarray(0, 60)],
  ['a picture without tags', Uint8Array.of(0xff, 0xd8, 0xff, 0xd9)],
  ['something else', new TextEncoder().encode('<svg/>')],
  ['nothing', new Uint8Array()],
])('%s says neither', (_, content) => {
  expect(pictureTags(content)).toEqual({})
})
