/*
 * Checks how taps and strokes turn into the coordinates of one object, and how a list of steps
 * moves back and forth. The first part needs no editor or map, since plain step objects go
 * straight into `drawnGeometry`.
 */
import { expect, test } from 'vitest'
import { type DrawnKind, type DrawnStep, drawnGeometry } from './drawing'
import { Steps } from './Steps'

const taps = (...positions: number[][]): DrawnStep[] =>
  positions.map((position) => ({ positions: [position] }))
const stroke: DrawnStep = {
  positions: [
    [5, 5],
    [6, 6],
    [7, 5],
  ],
  apart: true,
}

test.each<[string, DrawnKind, DrawnStep[], unknown]>([
  ['a point is where the last tap was', 'point', taps([1, 1], [2, 2]), [2, 2]],
  ['one tap is no line', 'line', taps([1, 1]), undefined],
  ['neither are two taps on the same place', 'line', taps([1, 1], [1, 1]), undefined],
  [
    'taps and a stroke elsewhere are two lines',
    'line',
    [...taps([0, 0], [1, 0]), stroke],
    [
      [
        [0, 0],
        [1, 0],
      ],
      stroke.positions,
    ],
  ],
  ['two corners are no region', 'region', taps([0, 0], [1, 0]), undefined],
  [
    'a region is closed',
    'region',
    taps([0, 0], [1, 0], [1, 1]),
    [
      [
        [0, 0],
        [1, 0],
        [1, 1],
        [0, 0],
      ],
    ],
  ],
])('%s', (_, kind, steps, coordinates) => {
  // A drawing that is no object yet gives null, which the optional chaining turns into the
  // undefined of the table.
  expect(drawnGeometry(kind, steps)?.coordinates).toEqual(coordinates)
})

test('steps go back and forth, and a new one ends the future', async () => {
  const steps = new Steps<string>()
  for (const each of ['a', 'b', 'c']) steps.add(each)
  expect([await steps.undo(), await steps.undo(), steps.done, steps.index, steps.count]).toEqual([
    true,
    true,
    ['a'],
    0,
    3,
  ])
  expect([await steps.redo(2), steps.done.length]).toEqual([true, 3])
  // Index 2 is the last step, so redo fails; -1 stands before the first step, and from there undo
  // has nowhere to go.
  expect([await steps.redo(), await steps.undo(-1), await steps.undo()]).toEqual([false, true, false])
  // With nothing done, the new step replaces all three undone ones.
  steps.add('d')
  expect([steps.done, await steps.redo()]).toEqual([['d'], false])
})
