/*
 * Checks that class values turn into three colour bands.
 */
import { expect, test } from 'vitest'
import { inClassColors } from './inClassColors'

test('the cells of a classified grid get the colours of their classes', () => {
  const classes = [
    { value: 1, color: '#00FF80', name: 'Wood' },
    { value: 2, color: null, name: 'Unseen' },
  ]
  const bands = [Float32Array.of(1, 2, 3, Number.NaN)]
  const none = Number.NaN
  // Value 3 has no class and becomes black; the class without a colour becomes NaN, as does the
  // empty cell.
  expect(inClassColors({ width: 4, height: 1, bands, ranges: [[1, 3]], classes }).bands).toEqual([
    Float32Array.of(0, none, 0, none),
    Float32Array.of(255, none, 0, none),
    Float32Array.of(128, none, 0, none),
  ])
})
