/*
 * Taps places on a test map and checks the lengths, areas and angles that reach the listener, for
 * a map in degrees and for one in web Mercator.
 */
import { expect, test } from 'vitest'
import { Action } from '../codes/Action'
import { editorOf } from '../edit/Editor'
import { openTestMap } from '../edit/testMap'
import { webMercator } from '../geometry/crs'
import type { Measurement } from '../measure/measure'
import { createMeasuringOperations } from './measuring'

test('tells each result, also after undo and redo, and begins anew with the same listener', async () => {
  const map = await openTestMap([])
  const told: string[] = []
  const listen = ({ curPoint, curResult }: Measurement) =>
    told.push(`${curPoint.index}: ${curResult?.toFixed(6)}`)
  const { measureLength, measureArea, measureAngle } = createMeasuringOperations(map.session)
  await measureLength(listen)
  // The third tap repeats the second place and tells nothing: the results go from index 1 straight
  // to index 2.
  await map.tap([0, 0], [0.01, 0], [0.01, 0], [0.01, 0.01])
  await map.session.history.undo()
  await map.session.history.redo()
  // Setting the action tells nothing by itself; the next tap starts at index 0 again, through the
  // listener given at first.
  await editorOf(map.session).setAction(Action.MEASURELENGTH)
  await map.tap([0, 0])
  // Along the equator 0.01 degrees are 6378137 × π / 180 × 0.01 = 1113.194908 metres.
  expect(told).toEqual([
    '0: 0.000000',
    '1: 1113.194908',
    '2: 2218.937666',
    '1: 1113.194908',
    '2: 2218.937666',
    '0: 0.000000',
  ])

  const results: Measurement[] = []
  await measureArea((result) => results.push(result))
  await map.tap([0, 0], [0.01, 0], [0.01, 0.01], [0, 0.01])
  expect(results.at(-1)?.curResult).toBeCloseTo(1230907, -1)
  await measureAngle((result) => results.push(result))
  await map.tap([0, 0], [0.01, 0])
  expect(results.at(-1)?.curAngle).toBeCloseTo(90, 9)
})

test('a map in web Mercator measures the same', async () => {
  const map = await openTestMap([])
  map.session.change((document) => ({ ...document, crs: webMercator }))
  const results: Measurement[] = []
  await createMeasuringOperations(map.session).measureLength((result) => results.push(result))
  await map.tap([12956475.533, 4851421.175], [12957588.728, 4851421.175])
  // The taps are 1113.195 map units apart, which near 40 degrees north is only about 855.2 metres
  // of ground.
  expect(results.at(-1)?.curResult).toBeCloseTo(855.2, 1)
})
