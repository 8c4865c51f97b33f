/*
 * Checks how an element takes over a shape held under an id. The table hands one geometry at a
 * time to a fresh element and compares both the yes or no and what the element then gives back.
 * The last test gives a point in another coordinate system and expects it in the map's degrees.
 */
import { expect, test } from 'vitest'
import { openTestMap } from '@/engine/edit/testMap'
import { webMercator } from '@/engine/geometry/crs'
import type { Geometry, Line } from '@/engine/geometry/types'
import { createCollectingObjects } from './collectingObjects'
import { HeldObjects } from './HeldObjects'

const corners: Line = [
  [0, 0],
  [4, 0],
  [4, 4],
]
const open: Geometry = { type: 'LineString', coordinates: corners }
/**
 * The ring repeats its first corner. An element keeps the three corners without the repeat and
 * closes the ring again when it is read, so an open line and this region end up equal.
 */
const region: Geometry = { type: 'Polygon', coordinates: [[...corners, [0, 0]]] }
/**
 * The second ring counts as a hole, even though it is the same as the first.
 */
const withHole: Geometry = { type: 'Polygon', coordinates: [region.coordinates[0]!, region.coordinates[0]!] }

test.each<[form: 'Point' | 'Line' | 'Polygon', shape: string, given: Geometry, taken: Geometry | null]>([
  ['Polygon', 'an open line', open, region],
  ['Polygon', 'a region', region, region],
  ['Polygon', 'a region with a hole', withHole, null],
  ['Polygon', 'two corners', { type: 'LineString', coordinates: corners.slice(1) }, null],
  ['Line', 'an open line', open, open],
  ['Point', 'an open line', open, null],
])('an element takes the whole of a shape or says no: %s, %s', async (form, _, given, taken) => {
  const held = new HeldObjects((await openTestMap([])).session)
  const objects = createCollectingObjects(held, {} as never)
  const made = objects[`JSElement${form}`]
  const id = await made.createObj()
  expect(await made.fromGeometry(id, held.shapes.hold({ id: 0, geometry: given, crs: null }))).toBe(
    taken !== null,
  )
  // An element that refused is still empty, and an empty element gives null as its geometry, so
  // one comparison serves both outcomes.
  expect(held.shapes.of(await objects.JSCollectorElement.getGeometry(id)).geometry).toEqual(taken)
})

test('a stored shape lies in an element where it does on the map', async () => {
  const held = new HeldObjects((await openTestMap([])).session)
  const { JSElementPoint, JSCollectorElement } = createCollectingObjects(held, {} as never)
  const id = await JSElementPoint.createObj()
  const geometry: Geometry = { type: 'Point', coordinates: [111319.49, 0] }
  await JSElementPoint.fromGeometry(id, held.shapes.hold({ id: 0, geometry, crs: webMercator }))
  // One degree along the equator is 6378137 × π / 180 ≈ 111319.49 metres, hence x = 1.
  expect((await JSCollectorElement.getGeoPoints(id))[0]!.x).toBeCloseTo(1, 6)
})
