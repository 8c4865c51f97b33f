/*
 * Checks `thinned` with a gap of 2, on items in neighbouring cells and one without a finite place.
 */
import { expect, test } from 'vitest'
import { thinned } from './thinned'

test('what lies too near to one that came before waits behind it', () => {
  const at = (x: number, y = 0) => ({ place: [x, y] })
  // 10.5 falls in the cell beside that of 9.5. 12 is only 1.5 from 10.5, but that one wasn't kept,
  // so it stays.
  const [first, near, beyond, next, nowhere] = [at(9.5), at(10.5), at(12), at(-0.5, 12), at(Number.NaN)]
  expect(thinned([first, near, beyond, next, nowhere], 2)).toEqual([
    { item: first, behind: [near] },
    { item: beyond, behind: [] },
    { item: next, behind: [] },
  ])
})
