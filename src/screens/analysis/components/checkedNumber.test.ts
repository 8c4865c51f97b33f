/*
 * Runs typed texts through `checkedNumber` in four ranges, with '5' as the first value that a
 * round bracket falls back to.
 */
import { expect, test } from 'vitest'
import { checkedNumber } from './checkedNumber'

test.each([
  ['[0, 360]', { 400: '360', '-5': '0', abc: '0', '': '', 12.5: '12.5', 360: '360', '-': '0' }],
  ['(0, 10)', { 0: '5', 10: '5', 10.5: '5', '-1': '5', 3: '3' }],
  ['[0, )', { '1e9': '1e9', '-1': '0' }],
  ['', { abc: '', '-7.5': '-7.5', ' ': '' }],
])('in %s a typed number ends as it may', (range, cases) => {
  for (const [typed, kept] of Object.entries(cases)) expect(checkedNumber(typed, range, '5')).toBe(kept)
})
