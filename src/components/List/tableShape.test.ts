/*
 * Checks `tableShape` case by case: each line holds a name, the item count, whether the device
 * lies across, the props and the expected shape.
 */
import { expect, test } from 'vitest'
import { tableShape } from './tableShape'

/**
 * Gives 4 × 6 = 24 places, so 24 and 25 items test both sides of the limit.
 */
const usual = { column: 4, numberOfRows: 6, type: 'table', isAutoType: true } as const

test.each([
  ['upright', 10, false, usual, { scrolls: false, perRow: 4 }],
  ['across', 10, true, usual, { scrolls: false, perRow: 2 }],
  ['full', 24, true, usual, { scrolls: false, perRow: 4 }],
  ['more than find a place', 25, true, usual, { scrolls: true, perRow: 4 }],
  ['more, but kept still', 25, true, { ...usual, isAutoType: false }, { scrolls: false, perRow: 5 }],
  ['without rows', 3, true, { ...usual, numberOfRows: 0 }, { scrolls: true, perRow: 4 }],
] as const)('%s', (_, count, isAcross, props, shape) => {
  expect(tableShape(count, isAcross, props)).toEqual(shape)
})
