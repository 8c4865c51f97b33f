/*
 * Replays a series of ticks through `withTick`, each starting from the groups the last one
 * returned.
 */
import { expect, test } from 'vitest'
import { type TickedGroup, withTick } from './ticked'

test('keeps the ticked datasets by datasource, in the order of their ticks', () => {
  // Harbour grows to 2, 0, 5 and then loses 2; clearing in the unknown Trees adds no group.
  const ticks = [
    ['Harbour', 2, true],
    ['Roads', 0, true],
    ['Harbour', 0, true],
    ['Roads', 0, false],
    ['Harbour', 5, true],
    ['Harbour', 2, false],
    ['Trees', 1, false],
  ] as const
  const groups = ticks.reduce<TickedGroup[]>(
    (last, [name, index, flag]) => withTick(last, name, index, flag),
    [],
  )
  expect(groups).toEqual([
    { datasourceName: 'Harbour', data: [0, 5] },
    { datasourceName: 'Roads', data: [] },
  ])
})
