/*
 * Checks the pure rules behind the album grid: what a tap does to a selection, how a duration
 * reads and how many columns fit.
 */
import { expect, test } from 'vitest'
import { columnsIn, shownDuration, withTapped } from './selection'

const item = (name: string) => ({ filename: name, uri: `/Quorvi/Common/Images/${name}` })
/**
 * One item per letter, so 'ab' is a selection of two.
 */
const names = (text: string) => [...text].map(item)

test.each([
  ['adds', '', 'a', 2, 'a'],
  ['puts back', 'ab', 'a', 2, 'b'],
  ['replaces the only one', 'a', 'b', 1, 'b'],
  ['is refused beyond the limit', 'ab', 'c', 2, undefined],
  ['is refused where nothing may be chosen', '', 'a', 0, undefined],
])('a tap %s', (_, before, tapped, maxSize, after) => {
  expect(withTapped(names(before), item(tapped), maxSize)).toEqual(after === undefined ? after : names(after))
})

// Rounding comes before the split, so 59.6 never reads 00:60.
test.each([
  [5, '00:05'],
  [59.6, '01:00'],
  [119.6, '02:00'],
  [6001, '100:01'],
])('%d seconds read %s', (seconds, text) => {
  expect(shownDuration(seconds)).toBe(text)
})

// 1000 × 600: rows of 200, and 1000 / 200 is 5.
test.each([
  [390, 844, 4],
  [1000, 600, 5],
])('a window of %i × %i has %i photos side by side', (width, height, columns) => {
  expect(columnsIn({ width, height }, 4)).toBe(columns)
})
