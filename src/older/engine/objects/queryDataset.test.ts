/*
 * Asks one set of named shapes, laid once in degrees and once in Web Mercator, for the objects
 * that lie in a given way to a small square. The datasets are opened once and the tests only read
 * them, so no test depends on another. The later tests look at points, unknown modes, order,
 * groups and conditions on the first dataset alone. Answers are compared as names, and their order
 * counts.
 */
import { beforeAll, expect, test } from 'vitest'
import { DatasetType } from '@/engine/codes/DatasetType'
import { FieldType } from '@/engine/codes/FieldType'
import { SpatialQueryMode as Mode } from '@/engine/codes/SpatialQueryMode'
import { plainField } from '@/engine/data/plainField'
import { fieldPath, openTestMap, type TestMap } from '@/engine/edit/testMap'
import { transformer, webMercator, wgs84 } from '@/engine/geometry/crs'
import { mapPositions } from '@/engine/geometry/mapPositions'
import type { Geometry } from '@/engine/geometry/types'
import { type DatasetQuery, queryDataset } from './queryDataset'

const square = (left: number, bottom: number, right: number, top: number): Geometry => ({
  type: 'Polygon',
  coordinates: [
    [
      [left, bottom],
      [right, bottom],
      [right, top],
      [left, top],
      [left, bottom],
    ],
  ],
})
const asked = square(0, 0, 0.01, 0.01)
/**
 * The edges carry the cases: "neighbour" shares only the line x = 0.01 with the asked square,
 * "overlapping" shares the corner from 0.008 to 0.01, and "crossing" has one end outside and one
 * inside.
 */
const shapes: Record<string, Geometry> = {
  same: asked,
  inner: square(0.002, 0.002, 0.004, 0.004),
  outer: square(-0.01, -0.01, 0.02, 0.02),
  neighbour: square(0.01, 0, 0.02, 0.01),
  overlapping: square(0.008, 0.008, 0.012, 0.012),
  crossing: {
    type: 'LineString',
    coordinates: [
      [-0.005, 0.005],
      [0.005, 0.005],
    ],
  },
  far: square(0.05, 0.05, 0.06, 0.06),
}

let map: TestMap
beforeAll(async () => {
  const way = transformer(wgs84, webMercator)!
  const fields = [plainField('Name', FieldType.TEXT), plainField('Size', FieldType.INT32)]
  const objects = Object.entries(shapes).map(([Name, geometry]) => ({
    geometry,
    values: { Name, Size: Name.length },
  }))
  // The same shapes in another system make the query convert the asked square first, and converted
  // edges must still count as touching or equal.
  const elsewhere = objects.map((each) => ({ ...each, geometry: mapPositions(each.geometry, way) }))
  map = await openTestMap([
    { name: 'Here', type: DatasetType.CAD, fields, objects },
    { name: 'Elsewhere', type: DatasetType.CAD, fields, objects: elsewhere, crs: webMercator },
  ])
})
/**
 * The asked shapes name no system (`crs: null`), so the last argument says that they are in
 * degrees.
 */
const found = async (dataset: string, query: DatasetQuery) => {
  const features = await queryDataset(map.session.data, { path: fieldPath, dataset }, query, wgs84)
  return features.map(({ values }) => values.Name)
}

test.each<[keyof typeof Mode, string[]]>([
  ['NONE', Object.keys(shapes)],
  ['IDENTITY', ['same']],
  ['DISJOINT', ['far']],
  ['INTERSECT', ['same', 'inner', 'outer', 'neighbour', 'overlapping', 'crossing']],
  ['TOUCH', ['neighbour']],
  ['OVERLAP', ['overlapping']],
  ['CROSS', ['crossing']],
  ['WITHIN', ['same', 'outer']],
  ['CONTAIN', ['same', 'inner']],
])('%s, whichever system the objects are in', async (mode, names) => {
  const query = { spatialQueryObject: { geometry: asked, crs: null }, spatialQueryMode: Mode[mode] }
  expect([await found('Here', query), await found('Elsewhere', query)]).toEqual([names, names])
})

test('any shape is compared with, and a mode that there isn’t is refused', async () => {
  const at = (coordinates: number[]) => ({ geometry: { type: 'Point' as const, coordinates }, crs: null })
  // Without a mode the point has to meet the objects: it lies on the right edge of "same", on the
  // left edge of "neighbour" and within "outer", while "inner" ends at 0.004.
  expect(await found('Here', { spatialQueryObject: at([0.01, 0.002]) })).toEqual([
    'same',
    'outer',
    'neighbour',
  ])
  const wrong = found('Here', { spatialQueryObject: at([0, 0]), spatialQueryMode: 8 })
  await expect(wrong).rejects.toThrow('8')
})

test('objects come in the wanted order, one of each group, and a condition still holds', async () => {
  // Size is the length of the name, so "neighbour" (9) and "overlapping" (11) fall out.
  const attributeFilter = 'Size < 9'
  const [far, same, inner, outer] = ['far', 'same', 'inner', 'outer']
  expect(await found('Here', { attributeFilter, orderBy: ['Size desc', 'Name'] })).toEqual([
    'crossing',
    inner,
    outer,
    same,
    far,
  ])
  // Without `orderBy` the groups come by their own field, upwards: 3, 4, 5, 8. "inner" and "outer"
  // both have 5, and the first stands for both. The field is found whatever its capitals.
  expect(await found('Here', { attributeFilter, groupBy: ['size'] })).toEqual([far, same, inner, 'crossing'])
  // A sort term is taken as the name of a field, so a condition in its place fails instead of
  // being worked out.
  await expect(found('Here', { orderBy: ['1=1'] })).rejects.toThrow('1=1')
})
