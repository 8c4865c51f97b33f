/*
 * Checks that a dragged circle lies on the side the finger went to.
 */
import { expect, test } from 'vitest'
import { draggedCircle } from './shapes'

test.each([
  ['down to the right', { x: 140, y: 120 }, { x: 120, y: 120, radius: 20 }],
  ['up to the left', { x: 90, y: 40 }, { x: 70, y: 70, radius: 30 }],
  ['straight up', { x: 100, y: 60 }, { x: 120, y: 80, radius: 20 }],
  ['nowhere', { x: 100, y: 100 }, { x: 100, y: 100, radius: 0 }],
])('a circle dragged %s lies there', (_, end, circle) => {
  // Up to the left, the ways are 10 and 60: the longer gives radius 30, and the middle is 100 - 30
  // = 70 both ways.
  expect(draggedCircle({ x: 100, y: 100 }, end)).toEqual(circle)
})
