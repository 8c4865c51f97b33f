/*
 * Checks with small numbers where each method sets its breaks, and which error comes when values
 * allow no classes. A row holds the title, method, values, number of classes and expected breaks.
 */
import { expect, test } from 'vitest'
import { RangeMode } from '../codes/RangeMode'
import { classBreaks } from './classBreaks'

const { EQUALINTERVAL, SQUAREROOT, STDDEVIATION, LOGARITHM, QUANTILE } = RangeMode

// In the rows for deviations the average is 10 and the step 30. Four classes take 10, 40 and 70.
// For nine, half steps would find just 25, 55 and 85, so the whole steps win with four breaks, 100
// among them.
test.each([
  ['equal steps', EQUALINTERVAL, [0, 3, 12], 4, [3, 6, 9]],
  [
    'steps that end short',
    EQUALINTERVAL,
    [0, 38],
    11,
    [3.45, 6.91, 10.36, 13.82, 17.27, 20.73, 24.18, 27.64, 31.09, 34.55],
  ],
  ['tiny values', EQUALINTERVAL, [0, 3e-9], 3, [1e-9, 2e-9]],
  ['gaps and endless values left out', EQUALINTERVAL, [Number.NaN, 0, Infinity, 10], 2, [5]],
  ['roots on both sides of 0', SQUAREROOT, [-100, 100], 4, [-25, 0, 25]],
  ['powers', LOGARITHM, [1, 10_000], 4, [10, 100, 1000]],
  ['as many values in each', QUANTILE, [1, 2, 3, 4, 50, 600], 3, [3, 50]],
  ['as many values in each, after one that many share', QUANTILE, [0, 0, 0, 0, 0, 0, 1, 2, 3, 4], 3, [1, 3]],
  ['as many values in each, before one that many share', QUANTILE, [1, 2, 3, 3, 3, 3, 3, 3], 3, [2, 3]],
  [
    'deviations, as many of those inside the data as are wanted',
    STDDEVIATION,
    [0, 0, 0, 0, 0, 0, 0, 0, 0, 100],
    4,
    [10, 40, 70],
  ],
  [
    'deviations, all that lie inside the data',
    STDDEVIATION,
    [0, 0, 0, 0, 0, 0, 0, 0, 0, 100],
    9,
    [10, 40, 70, 100],
  ],
])('divides by %s', (_, method, values, count, breaks) => {
  expect(classBreaks(values, method, count)).toEqual(breaks)
})

test.each([
  ['NoValues', EQUALINTERVAL, [Number.NaN]],
  ['AllEqual', EQUALINTERVAL, [7, 7]],
  ['NotPositive', LOGARITHM, [0, 5, 7]],
  ['TooFewValues', QUANTILE, [1, 1, 1, 2]],
])('says %s when values allow no classes', (name, method, values) => {
  // Compares the name and leaves the message free. In the quantile row two breaks fall on 2, so
  // the gap is 0.
  expect(() => classBreaks(values, method, 4)).toThrow(expect.objectContaining({ name }))
})
