/*
 * Drives measuring through a fake scene: the test calls report as the scene would, and looks at
 * what was drawn and shown.
 */
import { beforeEach, expect, test } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import { store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { measuredText } from '../measuredText'
import { redo, startMeasuring, undo } from './measuring'

let report: (point: object) => void
let shown: unknown[]
let drawn: string[][]

beforeEach(async () => {
  shown = []
  drawn = []
  fakeService('OScene', {
    setMeasureLineAnalyst({ callback }: { callback: typeof report }) {
      // Keeps the callback that startMeasuring hands over, so a test can report points by hand.
      report = callback
    },
    displayDistanceOrArea: (points: string[]) => drawn.push(points),
  })
  GLOBAL.openWorkspace = true
  // Empties the toolbar's data, which outlives a single test.
  ToolbarDispatcher.setData()
  ToolbarDispatcher.setParams({ showMeasureResult: (_, result) => void shown.push(result) })
  await startMeasuring('MAP3D_TOOL_DISTANCEMEASURE')
})

/**
 * Lengths are running totals: a has 0, b has 10 and c has 20.
 */
const [a, b, c] = [1, 2, 3].map((x) => ({ x, length: (x - 1) * 10 }))
const texts = (...points: unknown[]) => points.map((point) => JSON.stringify(point))

test('points are taken back one by one, once the scene has drawn the last step', async () => {
  // The second b is the same text as the first, so only two points are kept, though its result is
  // still shown.
  for (const point of [a, b, b]) report(point!)
  await undo()
  // Does nothing, as the first undo has not been answered yet. Hence a single drawing with a
  // alone.
  await undo()
  expect(drawn).toEqual([texts(a)])
  // x is 0, so no point is added, but the report ends the step and the next undo works.
  report({ x: 0, length: 0 })
  await undo()
  expect(drawn).toEqual([texts(a), []])
  expect(shown).toEqual(['0m', '10.000000m', '10.000000m', '0m'])
  expect(store.getState().toolbarStatus).toEqual({ canUndo: false, canRedo: true })
})

test('a point that returns comes after the new ones', async () => {
  for (const point of [a, b]) report(point!)
  await undo()
  // c ends the undo and joins a, while b stays among the points taken back. redo then appends b,
  // which gives a, c, b.
  report(c!)
  await redo()
  expect(drawn.at(-1)).toEqual(texts(a, c, b))
})

test.each([
  [12.3456789, '12.345679m'],
  [-1, '0m'],
  ['?', '0m'],
])('a result of %s reads %s', (value, text) => {
  expect(measuredText(value, 'm')).toBe(text)
})
