/*
 * Checks that numbers appear without the digits that only storage or computing adds, in labels and
 * in the legend alike.
 */
import { expect, test } from 'vitest'
import { valueLegend } from './classLegend'
import { wordsOf } from './wordsOf'

// Stored in single precision, 12.3 is really 12.30000019…, while 12951744.464123 needs all its
// digits.
test.each([
  [40 / 11, '3.636364'],
  [Math.fround(12.3), '12.3'],
  [12951744.464123, '12951744.464123'],
  [68, '68'],
  [Number.NaN, ''],
])('%d has no more digits on the map than in the table: "%s"', (value, words) => {
  expect(wordsOf({ numbers: Float64Array.of(value) })).toEqual([words])
})

test('a computed value has as few in the legend', () => {
  const item = { value: 40 / 11, color: '#FF0000', visible: true }
  expect(valueLegend({ items: [item], scheme: { kind: 'distinct', colors: [] } })[0]?.title).toBe('3.636364')
})
