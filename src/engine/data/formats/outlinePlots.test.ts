/*
 * Checks what becomes of plot symbols when a file is made ready for other formats. Two symbols and
 * an ordinary line go into a data file in memory, which is closed and then opened again through
 * its stored handle. There outlinePlots changes the table in place, and reading the features back
 * shows the new shapes.
 */
import { expect, test } from 'vitest'
import { DatasetType } from '../../codes/DatasetType'
import { wgs84 } from '../../geometry/crs'
import type { Geometry, Line } from '../../geometry/types'
import { plotGeometry } from '../../plot/plotGeometry'
import type { ShapeName } from '../../plot/shapes'
import { DataFiles } from '../DataFiles'
import type { DataHandle } from '../storage/DataHandle'
import { memoryStore } from '../storage/memoryStore'
import { eachFeature } from './eachFeature'
import { outlinePlots } from './outlinePlots'
import { withDatasource } from './withDatasource'

const path = '/Plan.pqb'
const way: Line = [
  [0, 0],
  [10, 0],
]

test('a format that knows no plot symbols gets what the map shows of them, and all else as it is', async () => {
  const stored = new Map<string, DataHandle>()
  const data = new DataFiles(memoryStore(stored))
  await data.createDatasource(path)
  await data.openDatasource(path)
  await data.createDataset(path, { name: 'Plan', type: DatasetType.CAD, crs: wgs84 })
  // Both symbols share the control line, so only the shape name makes them differ.
  const plot = (shape: ShapeName) => ({
    geometry: plotGeometry({ shape }, way),
    style: { plot: { library: 'Lines', code: 1, points: [2, 50] as const, shape } },
    values: {},
  })
  const line: Geometry = { type: 'LineString', coordinates: way }
  await data.append({ path, dataset: 'Plan' }, [
    plot('attack'),
    plot('front'),
    { geometry: line, values: {} },
  ])
  await data.closeDatasource(path)

  const shapes = await withDatasource(stored.get(path)!, (file) => {
    outlinePlots(file, file.tables[0]!)
    return [...eachFeature(file, file.tables[0]!)].map(({ geometry }) => geometry!)
  })
  // Closed outlines make a polygon, open ones several lines; the last object has no plot in its
  // style and stays untouched.
  expect(shapes.map(({ type }) => type)).toEqual(['Polygon', 'MultiLineString', 'LineString'])
  const [arrow] = (shapes[0] as Geometry & { type: 'Polygon' }).coordinates
  expect(arrow).toContainEqual([10, 0])
  // The control line lies wholly on y = 0, so a point above 0.5 must come from the drawn arrow.
  expect(Math.max(...arrow!.map(([, y]) => y!))).toBeGreaterThan(0.5)
})
