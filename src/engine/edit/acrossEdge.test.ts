/** Where a map begins anew, behind 180° of longitude, objects are touched and edited as anywhere else. */
import { beforeAll, expect, test } from 'vitest'
import { Action } from '../codes/Action'
import { geos } from '../geometry/geos'
import { isRegion } from '../geometry/region'
import { regionArea } from '../geometry/regionArea'
import type { Geometry, Line } from '../geometry/types'
import { type Editor, editorOf } from './Editor'
import { DatasetType, openTestMap, type TestMap } from './testMap'

// Runs once, ahead of all the tests here; Vitest waits if a promise comes back.
beforeAll(geos)

/** A square of 0.01° with the edge in its middle, as data have it. Its south-eastern corner is the second one. */
const parcel: Line = [
  [179.995, 0],
  [-179.995, 0],
  [-179.995, 0.01],
  [179.995, 0.01],
  [179.995, 0],
]

async function field(center: number): Promise<{ map: TestMap; editor: Editor }> {
  const objects: Geometry[] = [{ type: 'Polygon', coordinates: [parcel] }]
  const map = await openTestMap([{ name: 'Parcels', type: DatasetType.REGION, objects }])
  map.session.view!.moveTo({ center: [center, 0] })
  return { map, editor: editorOf(map.session) }
}

/** In hundredths of the parcel. */
const sizes = async (map: TestMap) => {
  // Whole and pieces go through the same area function, so only their ratio counts, rounded to
  // full hundredths. An object without a region geometry counts as 0.
  const whole = regionArea({ type: 'Polygon', coordinates: [parcel] })
  const shares = (await map.objects('Parcels')).map(({ geometry }) =>
    geometry && isRegion(geometry) ? Math.round((100 * regionArea(geometry)) / whole) : 0,
  )
  // Largest first, so that the expected numbers don't depend on the order in which the dataset
  // lists the pieces.
  return shares.sort((a, b) => b - a)
}

test.each([
  ['from the west', 180.001],
  ['from the east', -180.001],
])('a parcel is selected and edited %s', async (_, center) => {
  const { map, editor } = await field(center)
  // Writes a place in the same run of longitudes as the view's centre: an x of 0.003 becomes
  // 180.003 with the first centre and -179.997 with the second, which is one and the same
  // meridian.
  const at = (x: number, y: number) => [Math.sign(center) * 180 + x, y]
  await editor.setAction(Action.SELECT)
  await map.tap(at(0.003, 0.005))
  expect(editor.subject?.feature.id).toBe(1)

  await editor.setAction(Action.VERTEXEDIT)
  // The drag begins on the second corner, as 180.005 is the -179.995 of the data, and goes 0.01°
  // east, hence the -179.985 below.
  await map.drag(at(0.005, 0), at(0.015, 0))
  await editor.submit()
  const [{ geometry }] = await map.objects('Parcels')
  const [ring] = geometry!.coordinates as Line[]
  expect(ring[1]![0]).toBeCloseTo(-179.985, 9)
  // All others are what they were, to the last digit.
  expect(ring.filter((_, n) => n !== 1)).toEqual(parcel.filter((_, n) => n !== 1))
})

// The parcel runs from 179.995 to 180.005. A cut at 180.001 leaves 0.006° and 0.004° of its 0.01°
// width, so 60 and 40; a hole of 0.002° by 0.002° takes 4 hundredths and leaves 96.
test.each<[string, number, (map: TestMap) => Promise<unknown>, number[]]>([
  ['is split', Action.SPLIT_BY_LINE, (map) => map.tap([180.001, -0.001], [180.001, 0.011]), [60, 40]],
  [
    'gets a hole',
    Action.DRAWREGION_HOLLOW_REGION,
    (map) => map.drag([179.999, 0.002], [180.001, 0.002], [180.001, 0.004], [179.999, 0.004]),
    [96],
  ],
  ['moves whole', Action.MOVE_GEOMETRY, (map) => map.drag([180.001, 0.005], [180.011, 0.005]), [100]],
])('a parcel on both sides %s', async (_, action, work, expected) => {
  const { map, editor } = await field(180)
  await editor.appoint('Parcels@Field', 1)
  await editor.setAction(action)
  await work(map)
  await editor.submit()
  expect(await sizes(map)).toEqual(expected)
  const xs = (await map.objects('Parcels')).flatMap(({ geometry }) =>
    (geometry!.coordinates as Line[]).flat().map(([x]) => x!),
  )
  // The gestures run beyond 180, but stored longitudes must not: the moved parcel's far side at
  // 180.015 has to be written as -179.985.
  expect(Math.max(...xs.map(Math.abs))).toBeLessThanOrEqual(180)
})
