/*
 * Checks the arithmetic behind the picture view and the pager with plain numbers.
 */
import { expect, test } from 'vitest'
import { fitted, heldZoom, pageAt, zoomedAt } from './zoom'

test.each([
  ['too wide', [400, 300], [200, 600], [200, 150]],
  ['too high', [300, 400], [600, 200], [150, 200]],
  ['small', [40, 30], [200, 600], [40, 30]],
])('a picture that is %s shows whole', (_, [width, height], [pageWidth, pageHeight], [shown, high]) => {
  expect(fitted({ width, height }, { width: pageWidth, height: pageHeight })).toEqual({
    width: shown,
    height: high,
  })
})

test('what lies under the fingers stays under them', () => {
  // Across, 50 + (0 - 50) * 2 = -50; down, -20 + (0 + 20) * 2 = 20.
  const zoom = zoomedAt({ scale: 1, x: 0, y: 0 }, 2, { x: 50, y: -20 })
  expect(zoom).toEqual({ scale: 2, x: -50, y: 20 })
  // 2 * 9 would be 18, so the upper limit holds.
  expect(zoomedAt(zoom, 9, { x: 0, y: 0 }).scale).toBe(3)
})

test.each([
  ['no farther than its edge', { scale: 2, x: 500, y: 0 }, { scale: 2, x: 100, y: 0 }],
  ['not at all while it is small', { scale: 0.5, x: 30, y: 30 }, { scale: 0.5, x: 0, y: 0 }],
])('a picture moves %s', (_, zoom, held) => {
  // At scale 2 the width of 400 exceeds the page by 200, 100 to each side.
  expect(heldZoom(zoom, { width: 200, height: 100 }, { width: 200, height: 400 })).toEqual(held)
})

test.each([
  [0, 0],
  [199, 0],
  [200, 1],
  [1200, 2],
  [-50, 0],
])('a pager of three pages moved by %i shows page %i', (offset, page) => {
  // Half a page rounds up to the next, and 1200 / 400 = 3 is held to the last index, 2.
  expect(pageAt(offset, 400, 3)).toBe(page)
})
