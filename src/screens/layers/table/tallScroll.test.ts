/*
 * Checks the scroll arithmetic on both sides of the height limit: 300 rows make 13,800 units and
 * scroll plainly, a million make 46,000,000 and need `above` as well.
 */
import { expect, test } from 'vitest'
import { contentHeight, placeFor, type ScrollPlace, scrolledTo } from './tallScroll'

const view = 700
const rowsAt = ({ top, above }: ScrollPlace) => top + above

test.each([
  ['300 rows', 300 * 46],
  ['a million rows', 1e6 * 46],
])('every row of %s can be reached, by finger and by scroll bar', (_, full) => {
  const measures = { full, view }
  const bottom = contentHeight(full) - view
  expect(rowsAt(scrolledTo(bottom, { top: 0, above: 0 }, measures))).toBe(full - view)
  expect(rowsAt(scrolledTo(0, placeFor(full, measures), measures))).toBe(0)

  for (const height of [0, 46, full / 3, full - view]) {
    const place = placeFor(height, measures)
    expect(place.top).toBeLessThanOrEqual(bottom)
    expect(rowsAt(place)).toBeCloseTo(height, 6)
  }

  // A fling in small steps moves the rows one to one, and stops at the end.
  let place = placeFor(full / 2, measures)
  // A step of 40 is less than the view of 700, so it counts as a finger's movement and `above` is
  // kept; 100 steps make 4000.
  for (let step = 0; step < 100; step++) place = scrolledTo(place.top + 40, place, measures)
  expect(rowsAt(place)).toBeCloseTo(Math.min(full / 2 + 4000, full - view), 6)
})
